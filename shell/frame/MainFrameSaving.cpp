// What the user ticked goes to script files or a live server.

#include "export/Saver.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/Path.h"
#include "platform/data/AdoDatabase.h"
#include "shell/dialogs/DlgErrorLog.h"
#include "shell/frame/MainFrame.h"
#include "shell/frame/WorkState.h"
#include "shell/recovery/FileManager.h"
#include "shell/recovery/LogManager.h"

/// What was ticked in one opened set, by its ids.
struct CMainFrame::SavingSelection {
    OpenedSet* set = nullptr;
    std::vector<int> userTypes;
    std::vector<engine::ObjectId> objects;

    bool IsEmpty() const { return userTypes.empty() && objects.empty(); }
};

namespace {

/// Of the items right below `parent`.
std::vector<HTREEITEM> CheckedItems(const CTreeCtrl& tree, HTREEITEM parent) {
    std::vector<HTREEITEM> items;
    for (HTREEITEM item = parent ? tree.GetChildItem(parent) : nullptr; item; item = tree.GetNextSiblingItem(item)) {
        if (tree.GetCheck(item)) {
            items.push_back(item);
        }
    }
    return items;
}

void CollectChecked(const CTreeCtrl& tree, HTREEITEM parent, std::vector<int>& ids) {
    for (const HTREEITEM item : CheckedItems(tree, parent)) {
        ids.push_back(static_cast<int>(tree.GetItemData(item)));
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
        CollectChecked(tree, viewer.m_hUserTypes, selection.userTypes);
        CollectChecked(tree, viewer.m_hTables, selection.objects);
        // Keys, constraints and defaults of ticked tables, which have folders of their own.
        for (const HTREEITEM table : CheckedItems(tree, viewer.m_hTables)) {
            for (HTREEITEM folder = tree.GetChildItem(table); folder; folder = tree.GetNextSiblingItem(folder)) {
                CollectChecked(tree, folder, selection.objects);
            }
        }
        for (const HTREEITEM category : {viewer.m_hDefaults, viewer.m_hRules, viewer.m_hFunctions, viewer.m_hViews,
                                         viewer.m_hProcedures, viewer.m_hTriggers}) {
            CollectChecked(tree, category, selection.objects);
        }
        std::erase_if(selection.objects, [&](engine::ObjectId id) {
            const engine::Object* const object = set->parser->GetCatalogue().find(id);
            return !object || !exporting::Saver::isSaved(*object);
        });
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

    // After a stop, too: what is not saved by it has to be named.
    for (const int type : selection.userTypes) {
        parser.SaveUserType(type);
    }
    for (const engine::ObjectId object : selection.objects) {
        parser.SaveObject(object);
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
