/*
 * Fills a list with pinned paths, a separator and the recent files, and opens what is clicked.
 * Each row's text holds a name, a line break and the folder with its closing separator;
 * GetItemPath rebuilds the path from that, and drawing splits it into two lines. The icons live in
 * a vector parallel to the rows, so whatever adds or removes a row must do the same there. Clicks
 * ask the backstage view to close by a posted message, because this box goes with it.
 */
#include "uilib/ribbon/backstage/RecentFilesListBox.h"

#include <algorithm>

#include "platform/app/core/FileIcons.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/windows/queue/RunLater.h"
#include "uilib/docking/DockSite.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/ribbon/backstage/RibbonBackstageView.h"
#include "uilib/ribbon/menu/RecentFileButton.h"

IMPLEMENT_DYNAMIC(CZavuRecentFilesListBox, CZavuListBox)

BEGIN_MESSAGE_MAP(CZavuRecentFilesListBox, CZavuListBox)
ON_WM_MOUSEMOVE()
ON_WM_DESTROY()
END_MESSAGE_MAP()

namespace {

/// Behind the last separator; 0 when there is none.
int NameStart(const CString& path) {
    // For "C:\Docs\a.txt" the last separator is at 7, so the name starts at 8. A failed search
    // gives -1 and thus 0.
    return std::max(path.ReverseFind(u'/'), path.ReverseFind(u'\\')) + 1;
}

int IconSide() {
    constexpr int kSide = 32;
    return GlobalData().ScaleRounded(kSide);
}

/// Adds the template's kind of file. The first one's extension is the default.
void AppendDocTemplateFilter(CString& filter, const CDocTemplate& kind, CString& defaultExtension) {
    CString name;
    CString extension;
    kind.GetDocString(name, CDocTemplate::filterName);
    kind.GetDocString(extension, CDocTemplate::filterExt);
    if (name.IsEmpty() || extension.IsEmpty()) {
        return;
    }
    if (defaultExtension.IsEmpty()) {
        // Drops the dot: ".txt" becomes "txt".
        defaultExtension = extension.Mid(1);
    }
    // A template named "Text" with ".txt" adds "Text|*.txt|". The closing bar lets the next pair
    // follow directly, and the caller ends the whole with a double bar.
    filter += name + u"|*" + extension + u'|';
}

void AskForFile(const CString& folder, CWnd* owner) {
    CWinApp* const program = AfxGetApp();
    if (!program) {
        return;
    }
    CString filter;
    CString extension;
    for (POSITION position = program->GetFirstDocTemplatePosition(); position;) {
        AppendDocTemplateFilter(filter, *program->GetNextDocTemplate(position), extension);
    }
    CFileDialog dialog(TRUE, extension, nullptr, OFN_HIDEREADONLY | OFN_FILEMUSTEXIST,
                       filter + u"All Files (*.*)|*.*||", owner);
    dialog.m_ofn.lpstrTitle = u"Open";
    dialog.m_ofn.lpstrInitialDir = folder;
    if (dialog.DoModal() == IDOK) {
        program->OpenDocumentFile(dialog.GetPathName());
    }
}

}  // namespace

CZavuRecentFilesListBox::~CZavuRecentFilesListBox() {
    DestroyIcons();
}

void CZavuRecentFilesListBox::DestroyIcons() {
    // The vector is emptied before its icons are destroyed, so the destructor can run after
    // OnDestroy without freeing an icon twice.
    for (const HICON icon : std::exchange(arFileIcons, {})) {
        if (icon) {
            ::DestroyIcon(icon);
        }
    }
}

void CZavuRecentFilesListBox::OnDestroy() {
    CZavuListBox::OnDestroy();
    DestroyIcons();
}

// ---- rows ----

void CZavuRecentFilesListBox::SetFoldersMode(BOOL folders) {
    // Before the window exists the mode is just stored, and the first FillList applies it.
    if (std::exchange(bFoldersMode, folders) != folders && m_hWnd) {
        FillList();
    }
}

int CZavuRecentFilesListBox::AddItem(const CString& path, UINT command, BOOL pinned) {
    if (path.IsEmpty()) {
        return -1;
    }
    const CString folder = path.Left(NameStart(path));
    CString name = path.Mid(folder.GetLength());
    if (bFoldersMode) {
        // The closing separator goes first, or the name would be empty: "C:\Docs\" becomes
        // "C:\Docs" and then "Docs". A root such as "C:\" gives "C:".
        name = folder.Left(folder.GetLength() - 1);
        name = name.Mid(NameStart(name));
    }
    const CString text = name + u'\n' + folder;
    // The text contains the folder, so files of the same name in different folders both get a row.
    // In folders mode, files of one folder give equal texts and share a single row.
    if (FindStringExact(-1, text) >= 0) {
        return -1;
    }
    const int row = AddString(text);
    SetItemData(row, command);
    SetItemPinned(row, pinned, FALSE);
    SHFILEINFO info{};
    ::SHGetFileInfo(bFoldersMode ? folder : path, 0, &info, sizeof info, SHGFI_ICON | SHGFI_SHELLICONSIZE);
    // Stored even when the shell found no icon and the handle is null, so that the index stays
    // equal to the row.
    arFileIcons.push_back(info.hIcon);
    return row;
}

void CZavuRecentFilesListBox::AddAndSelect(const CString& path, UINT command, BOOL pinned, LPCTSTR selectedPath) {
    const int row = AddItem(path, command, pinned);
    if (row >= 0 && selectedPath && GetItemPath(row) == selectedPath) {
        SetCurSel(row);
    }
}

void CZavuRecentFilesListBox::FillList(LPCTSTR selectedPath) {
    ResetContent();
    m_nHotItem = -1;
    // Room for two lines of text and half a line of gaps, but never less than the icon needs: a
    // text height of 16 gives 40, against 36 for an unscaled icon with its margin.
    SetItemHeight(
        0, static_cast<UINT>(std::max(GlobalData().nTextHeightHorz * 5 / 2, IconSide() + GlobalData().Scale(4))));
    DestroyIcons();

    if (const CZavuAppWorkspace* const workspace = GetAppWorkspace()) {
        // Pinned paths go in first, so AddItem turns away their duplicates among the recent files.
        // They have no command and are opened by path.
        for (const CString& path : workspace->GetPinnedItems(!bFoldersMode)) {
            AddAndSelect(path, 0, TRUE, selectedPath);
        }
    }
    if (GetCount() > 0) {
        AddSeparatorRow();
        arFileIcons.push_back(nullptr);
    }
    const CWinApp* const program = AfxGetApp();
    const CRecentFileList* const files = program ? program->m_pRecentFileList.get() : nullptr;
    for (int i = 0; files && i < files->GetSize(); ++i) {
        // The commands behind those of recent files mean something else.
        const UINT id = ID_FILE_MRU_FILE1 + static_cast<UINT>(i);
        // The seventeenth file, i = 16, would already lie past the last command, so it gets 0 and
        // is opened by path.
        AddAndSelect((*files)[i], id <= ID_FILE_MRU_FILE16 ? id : 0, FALSE, selectedPath);
    }
    // A separator with nothing behind it is taken out again, together with its empty icon entry.
    if (const int last = GetCount() - 1; last >= 0 && IsCaptionItem(last)) {
        DeleteString(static_cast<UINT>(last));
        arFileIcons.pop_back();
    }
}

CString CZavuRecentFilesListBox::GetItemPath(int index) const {
    CString text;
    GetText(index, text);
    const int line = text.Find(u'\n');
    // A text without a line break, such as a separator's, is returned as it is. Otherwise "a.txt",
    // a break and "C:\Docs\" give "C:\Docs\a.txt", or just the folder in folders mode.
    if (line < 0) {
        return text;
    }
    const CString folder = text.Mid(line + 1);
    return bFoldersMode ? folder : folder + text.Left(line);
}

// ---- the user ----

void CZavuRecentFilesListBox::OnClickPin(int index) {
    const BOOL pin = !IsItemPinned(index);
    if (CZavuAppWorkspace* const workspace = GetAppWorkspace()) {
        // The path is copied before FillList discards the rows. The row may move to another place
        // in the list, so it is found and selected again by its path.
        const CString path = GetItemPath(index);
        workspace->PinItem(!bFoldersMode, path, pin);
        FillList(path);
    } else {
        SetItemPinned(index, pin);
    }
}

void CZavuRecentFilesListBox::OnClickItem(int index) {
    if (bFoldersMode) {
        OnOpenRecentFolder(GetItemPath(index));
    } else if (const auto command = static_cast<UINT>(GetItemData(index))) {
        OnOpenRecentCommand(command);
    } else {
        OnOpenRecentFile(GetItemPath(index));
    }
}

BOOL CZavuRecentFilesListBox::OnReturnKey() {
    if (const int row = GetCurSel(); row >= 0) {
        OnClickItem(row);
    }
    // Reported as handled even when no row is selected.
    return TRUE;
}

void CZavuRecentFilesListBox::OnMouseMove(UINT keys, CPoint point) {
    if (m_nPressedItem < 0) {
        CZavuListBox::OnMouseMove(keys, point);
    }
}

void CZavuRecentFilesListBox::CloseBackstage() {
    CWnd* const page = GetParent();
    if (auto* const view = dynamic_cast<CZavuRibbonBackstageView*>(page ? page->GetParent() : nullptr)) {
        // This box, which is handling the click, goes with it.
        view->PostMessage(WM_CLOSE);
    }
}

void CZavuRecentFilesListBox::OnOpenRecentCommand(UINT command) {
    // The frame is looked up while this box is still in place. Both messages are posted, the close
    // first, so the command does not run inside the click.
    CFrameWnd* const frame = GetLeadingFrame(this);
    CloseBackstage();
    if (frame) {
        frame->PostMessage(WM_COMMAND, command);
    }
}

void CZavuRecentFilesListBox::OnOpenRecentFolder(const CString& folder) {
    const CZavuWeakPtr<CWnd> owner = GetLeadingFrame(this);
    CloseBackstage();
    // The dialog must not run inside the click handler of a box that is about to go. The folder is
    // captured by value because the reference would not outlive this call, and the owner weakly
    // because it may be gone by then.
    windows::RunLater([folder, owner] { AskForFile(folder, owner); });
}

void CZavuRecentFilesListBox::OnOpenRecentFile(const CString& path) {
    CloseBackstage();
    CZavuRecentFileButton::OpenFile(path);
}

// ---- drawing ----

void CZavuRecentFilesListBox::OnDrawItem(CDC* dc, CRect rect, int index) {
    if (IsCaptionItem(index)) {
        CZavuListBox::OnDrawItem(dc, rect, index);
        return;
    }
    constexpr int kIconMargin = 3;
    constexpr int kTextMargin = 10;
    // Rows beyond the vector are drawn without an icon, and their text then starts further left.
    if (const HICON icon = index < std::ssize(arFileIcons) ? arFileIcons[index] : nullptr) {
        const int side = IconSide();
        ::DrawIconEx(*dc, rect.left + GlobalData().Scale(kIconMargin),
                     rect.top + std::max(0, (rect.Height() - side) / 2), icon, side, side, 0, nullptr, DI_NORMAL);
        rect.left += side + 1;
    }
    rect.DeflateRect(GlobalData().Scale(kTextMargin), 0);

    CString text;
    GetText(index, text);
    const int line = text.Find(u'\n');
    if (line < 0) {
        dc->DrawText(text, &rect, 0);
        return;
    }
    constexpr UINT kFormat = DT_SINGLELINE | DT_END_ELLIPSIS | DT_NOPREFIX;
    const CString name = text.Left(line);
    const CString folder = text.Mid(line + 1);
    // Measured in the normal font, before the bold one is selected for the name.
    const int folderHeight = dc->GetTextExtent(folder).cy;
    int gap = 0;
    {
        const CZavuSavedDC saved(dc);
        dc->SelectObject(&GlobalData().fontBold);
        // The free height is split into three equal gaps: above, between and below. A row of 40
        // with a name of 16 and a folder of 15 leaves 9, so each gap is 3; if the texts are too
        // tall the gap is 0.
        gap = std::max<int>(0, (rect.Height() - dc->GetTextExtent(name).cy - folderHeight) / 3);
        rect.top += gap;
        // DrawText returns the height of the text, which moves the top down to the second line.
        // The end of the block brings back the normal font for the folder.
        rect.top += dc->DrawText(name, &rect, kFormat);
    }
    rect.top += gap;
    dc->DrawText(folder, &rect, kFormat);
}
