// What the user ticked goes to script files or a live server.

#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/Path.h"
#include "platform/data/AdoDatabase.h"
#include "shell/dialogs/DlgErrorLog.h"
#include "shell/frame/MainFrame.h"
#include "shell/frame/WorkState.h"
#include "shell/recovery/FileManager.h"
#include "shell/recovery/LogManager.h"

/// An object that belongs to a ticked table.
struct ST_TABLE_DEP_OBJECTS {
    CString name;
    int kind = 0;
    CString table;
};

/// What was ticked in one opened set, in the order in which it is handed over.
struct CMainFrame::SavingSelection {
    OpenedSet* set = nullptr;
    std::vector<CString> userTypes;
    std::vector<CString> tables;
    std::vector<ST_TABLE_DEP_OBJECTS> dependents;
    std::vector<CString> others;

    bool IsEmpty() const { return userTypes.empty() && tables.empty() && others.empty(); }
};

namespace {

constexpr struct {
    LPCTSTR folder;
    exporting::ObjectKind kind;
} kKeyFolders[] = {{u"Primary Keys", exporting::ObjectKind::PrimaryKey},
                   {u"Unique Keys", exporting::ObjectKind::UniqueKey},
                   {u"Constraints", exporting::ObjectKind::Constraint},
                   {u"Table Defaults", exporting::ObjectKind::TableDefault}};

/// Calls `take` for each ticked item right below `parent`.
template <class Take>
void ForEachChecked(const CTreeCtrl& tree, HTREEITEM parent, Take take) {
    for (HTREEITEM item = parent ? tree.GetChildItem(parent) : nullptr; item; item = tree.GetNextSiblingItem(item)) {
        if (tree.GetCheck(item)) {
            take(item);
        }
    }
}

void CollectTableDependents(const CTreeCtrl& tree, HTREEITEM table, std::vector<ST_TABLE_DEP_OBJECTS>& dependents) {
    const CString tableName = tree.GetItemText(table);
    for (HTREEITEM folder = tree.GetChildItem(table); folder; folder = tree.GetNextSiblingItem(folder)) {
        const CString text = tree.GetItemText(folder);
        for (const auto& known : kKeyFolders) {
            if (text == known.folder) {
                ForEachChecked(tree, folder, [&](HTREEITEM item) {
                    dependents.push_back({tree.GetItemText(item), static_cast<int>(known.kind), tableName});
                });
            }
        }
    }
}

}  // namespace

std::vector<CMainFrame::SavingSelection> CMainFrame::CollectSelections() const {
    const CTreeCtrl& tree = Tree();
    std::vector<SavingSelection> selections;
    for (const auto& set : m_sets) {
        SavingSelection selection;
        selection.set = set.get();
        const CDataViewer& viewer = set->viewer;
        ForEachChecked(tree, viewer.m_hUserTypes,
                       [&](HTREEITEM item) { selection.userTypes.push_back(tree.GetItemText(item)); });
        ForEachChecked(tree, viewer.m_hTables, [&](HTREEITEM item) {
            selection.tables.push_back(tree.GetItemText(item));
            CollectTableDependents(tree, item, selection.dependents);
        });
        for (const HTREEITEM category : {viewer.m_hDefaults, viewer.m_hRules, viewer.m_hFunctions, viewer.m_hViews,
                                         viewer.m_hProcedures, viewer.m_hTriggers}) {
            ForEachChecked(tree, category, [&](HTREEITEM item) { selection.others.push_back(tree.GetItemText(item)); });
        }
        if (!selection.IsEmpty()) {
            selections.push_back(std::move(selection));
        }
    }
    return selections;
}

void CMainFrame::OnSave() {
    if (IsOccupied()) {
        return;
    }
    if (m_sets.empty()) {
        AfxMessageBox(u"No database is opened.");
        return;
    }
    const std::vector<SavingSelection> selections = CollectSelections();
    if (selections.empty()) {
        AfxMessageBox(u"Please choose object(s) to save.");
        return;
    }

    m_connection = std::make_unique<CADODatabase>();
    if (m_dlgSavingMode.DoModal() != IDOK) {
        m_connection.reset();
        return;
    }
    OpenedSet* const shown = m_pSet;
    CString problems;
    bool isAnythingSaved = false;
    bool isClean = true;
    {
        const CWorkScope busy(g_bBusy);
        const CWorkScope saving(g_bSaving);
        m_bAbort = false;
        Tree().EnableWindow(FALSE);
        ShowPager();
        ShowWorkDialog(m_dlgListFillProgress);
        for (const SavingSelection& selection : selections) {
            if (m_bAbort) {
                problems += Tree().GetItemText(selection.set->viewer.m_hRoot) + u":\r\nNothing of this is saved.\r\n";
                continue;
            }
            SaveSelection(selection);
            const CString ofSet = selection.set->parser->GetSavingProblems();
            if (selections.size() > 1 && !ofSet.IsEmpty()) {
                // Sets of one database have the same tables.
                problems += Tree().GetItemText(selection.set->viewer.m_hRoot) + u":\r\n";
            }
            problems += ofSet;
            isAnythingSaved = isAnythingSaved || selection.set->parser->HasSaved();
            isClean = isClean && selection.set->parser->IsSavingClean();
        }
        Tree().EnableWindow(TRUE);
        HideWorkDialog();
    }
    m_pSet = shown;
    ShowPager();
    // Before the result is shown: the server need not wait for the user.
    m_connection.reset();
    if (!isClean) {
        // The dialog's title is the same for all. A folder keeps its log.
        const bool isKept = m_dlgSavingMode.m_nTarget == CDlgSavingMode::kFiles;
        problems = CString(!isAnythingSaved ? u"Nothing is saved:\r\n"
                           : isKept         ? u"Not everything is saved:\r\n"
                                    : u"Not everything is saved. Copy what you need of this list, which goes with "
                                      u"this window:\r\n") +
                   problems;
    }
    CDlgErrorLog(problems, this).DoModal();
}

void CMainFrame::SaveSelection(const SavingSelection& selection) {
    m_pSet = selection.set;
    CMorlithSQLParser& parser = *m_pSet->parser;
    parser.m_pLiveConnection = m_connection.get();
    parser.m_bNoIdentity = m_bNoIdentity;
    parser.m_bSaveToFiles = m_dlgSavingMode.m_nTarget == CDlgSavingMode::kFiles;
    parser.SetOutputFolder(m_dlgSavingMode.m_strFolder);
    parser.BeginSaving();

    const auto save = [&](const CString& name, exporting::ObjectKind kind, const CString& table) {
        // After a stop, too: what is not saved by it has to be named.
        parser.ProcessObject(name, nullptr, nullptr, static_cast<int>(kind), table, true);
    };
    for (const CString& type : selection.userTypes) {
        save(type, exporting::ObjectKind::UserType, {});
    }
    for (const CString& table : selection.tables) {
        save(table, exporting::ObjectKind::Table, {});
    }
    for (const ST_TABLE_DEP_OBJECTS& dependent : selection.dependents) {
        save(dependent.name, static_cast<exporting::ObjectKind>(dependent.kind), dependent.table);
    }
    for (const CString& other : selection.others) {
        save(other, exporting::ObjectKind::Other, {});
    }
    parser.WriteCommitBatch();
    parser.m_pLiveConnection = nullptr;
}

LRESULT CMainFrame::OnConnectServer(WPARAM, LPARAM) {
    if (!m_connection) {
        return 0;
    }
    m_connection->SetConfirm([](const CString& question) {
        return AfxMessageBox(question.GetString(), MB_YESNO | MB_ICONWARNING | MB_DEFBUTTON2) == IDYES;
    });
    CCancellableWork& connecting = m_dlgSavingMode.m_connecting.emplace(m_dlgSavingMode);
    const bool isOpen =
        m_connection->Open(m_dlgSavingMode.GetConnectionString(), [&] { return connecting.GoesOn(); }) != 0;
    m_dlgSavingMode.m_connecting.reset();
    if (isOpen) {
        return 1;
    }
    if (const CString reason = m_connection->GetLastErrorText(); !reason.IsEmpty()) {
        AfxMessageBox(reason.GetString());
    }
    return 0;
}
