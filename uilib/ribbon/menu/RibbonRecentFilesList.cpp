/*
 * Fills, lays out and draws a column of buttons for recent files, with the caption as its first
 * entry. A layout that finds the column empty fills it: pinned paths first, then the program's own
 * list without the paths already there. Each label is numbered by its place in the column, and
 * these numbers are what the keys are later matched against.
 */
#include "uilib/ribbon/menu/RibbonRecentFilesList.h"

#include <algorithm>

#include "platform/app/core/Ids.h"
#include "platform/app/core/WinApp.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/menu/RecentFileLabel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNCREATE(CZavuRibbonRecentFilesList, CZavuRibbonButtonsGroup)

namespace {

/// Without the folder, when that is the current one.
CString DisplayNameOf(const CString& path) {
    CString folder;
    ::GetCurrentDirectory(MAX_PATH, folder.GetBuffer(MAX_PATH));
    folder.ReleaseBuffer();
    const int length = folder.GetLength() + 1;
    const bool isInFolder = path.GetLength() > length && path.Left(length - 1).CompareNoCase(folder) == 0 &&
                            (path[length - 1] == u'\\' || path[length - 1] == u'/');
    return isInFolder ? path.Mid(length) : path;
}

/// The first ten can be chosen by a digit.
CString LabelOf(int number, CString name) {
    // The name is converted before the prefix is added, so AsLabel never gets the ampersand that
    // marks the digit.
    name = AsLabel(name);
    CString label;
    if (number < 10) {
        label.Format(u"&%d %s", number, name);
    } else {
        // The tenth file answers to 0, as in "1&0 name"; from the eleventh on there is no number.
        label = (number == 10 ? u"1&0 " : u"") + name;
    }
    return label;
}

}  // namespace

CZavuRibbonRecentFilesList::CZavuRibbonRecentFilesList(LPCTSTR caption, BOOL showPins) : bShowPins(showPins) {
    SetText(caption);
}

bool CZavuRibbonRecentFilesList::HasFile(const CString& path) const {
    // Case doesn't matter, and entries that are not file buttons, such as the caption, are passed
    // over.
    return std::ranges::any_of(arButtons, [&](const auto& button) {
        const auto* const file = dynamic_cast<const CZavuRecentFileButton*>(button.get());
        return file && file->GetPath().CompareNoCase(path) == 0;
    });
}

void CZavuRibbonRecentFilesList::AddFile(const CString& path, UINT id, BOOL pinned) {
    auto button = std::make_unique<CZavuRecentFileButton>();
    // The caption is the first of the buttons.
    button->SetText(LabelOf(static_cast<int>(arButtons.size()), DisplayNameOf(path)));
    button->SetID(id);
    button->SetToolTipText(path);
    button->bHasPin = bShowPins;
    button->bPinned = pinned;
    AddButton(std::move(button));
}

void CZavuRibbonRecentFilesList::FillList() {
    RemoveAll();
    AddButton(std::make_unique<CZavuRecentFileLabel>(strText));
    if (const CZavuAppWorkspace* const workspace = bShowPins ? GetAppWorkspace() : nullptr) {
        for (const CString& path : workspace->GetPinnedItems(TRUE)) {
            AddFile(path, CZavuRecentFileButton::kOpenByPath, TRUE);
        }
    }
    const CWinApp* const program = AfxGetApp();
    const CRecentFileList* const files = program ? program->m_pRecentFileList.get() : nullptr;
    for (int i = 0; files && i < files->GetSize(); ++i) {
        const CString& path = (*files)[i];
        // Pinned files were added before, so one that is also recent appears once, at its pinned
        // place.
        if (!path.IsEmpty() && !HasFile(path)) {
            // The commands behind those of recent files mean something else.
            const UINT id = ID_FILE_MRU_FILE1 + i;
            // The id follows the index in the program's list, not the number in the label, so
            // skipped entries don't shift it: index 15 gets the sixteenth command, index 16
            // kOpenByPath.
            AddFile(path, id <= ID_FILE_MRU_FILE16 ? id : CZavuRecentFileButton::kOpenByPath, FALSE);
        }
    }
}

CSize CZavuRibbonRecentFilesList::GetRegularSize(CDC* dc) {
    constexpr int kWidth = 300;
    CSize size(GlobalData().Scale(kWidth), 2 * Scaled(2));
    for (const auto& button : arButtons) {
        button->OnCalcTextSize(dc);
        size.cy += button->GetSize(dc).cy;
    }
    return size;
}

void CZavuRibbonRecentFilesList::OnAfterChangeRect(CDC* dc) {
    if (arButtons.empty()) {
        FillList();
    }
    int y = rect.top + Scaled(2);
    for (const auto& button : arButtons) {
        button->OnCalcTextSize(dc);
        const int height = button->GetSize(dc).cy;
        // On a low screen the last ones have no room.
        button->rect = y + height <= rect.bottom ? CRect(rect.left + 1, y, rect.right - 1, y + height) : CRect();
        button->OnAfterChangeRect(dc);
        // The position moves on even for a button without room. With 20 high buttons from 102 and
        // a bottom of 150, the third would end at 162 and gets an empty rectangle.
        y += height;
    }
}

void CZavuRibbonRecentFilesList::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButtonsGroup::CopyFrom(source);
    bShowPins = static_cast<const CZavuRibbonRecentFilesList&>(source).bShowPins;
}

void CZavuRibbonRecentFilesList::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    for (const auto& button : arButtons) {
        button->OnDraw(dc);
    }
}

BOOL CZavuRibbonRecentFilesList::OnProcessKey(UINT character) {
    for (const auto& element : arButtons) {
        auto* const button = dynamic_cast<CZavuRibbonButton*>(element.get());
        if (button && !button->IsDisabled() && character != 0 && MnemonicOf(button->strText) == character) {
            // The menu, and this list with it, may be gone then.
            button->OnClick(button->rect.TopLeft());
            return TRUE;
        }
    }
    return FALSE;
}
