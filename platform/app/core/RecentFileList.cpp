/*
 * Keeps the paths of recent files, newest first, and moves them between the program's profile,
 * where they stand as File1, File2 and so on, and a menu. `Add` changes only the list in memory;
 * `WriteList` has to follow for the change to last.
 */
#include "platform/app/core/RecentFileList.h"

#include <algorithm>

#include "platform/app/core/Ids.h"
#include "platform/app/core/Menu.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/text/Ampersands.h"

namespace {

constexpr LPCTSTR kSection = u"Recent File List";

CString EntryName(std::size_t index) {
    CString name;
    name.Format(u"File%d", static_cast<int>(index) + 1);
    return name;
}

}  // namespace

void CRecentFileList::Add(LPCTSTR path) {
    // Copied before the erasing, because `path` may point into a string of this very list.
    const CString added(path);
    std::erase(files_, added);
    files_.insert(files_.begin(), added);
    files_.resize(std::min(files_.size(), size_));
}

void CRecentFileList::ReadList() {
    files_.clear();
    for (std::size_t index = 0; index < size_; ++index) {
        const CString path = AfxGetApp()->GetProfileString(kSection, EntryName(index));
        // Gaps close up: with only File1 and File3 stored, the second becomes index 1.
        if (!path.IsEmpty()) {
            files_.push_back(path);
        }
    }
}

void CRecentFileList::WriteList() const {
    // Runs to the full size, not to the number of files: the null value deletes entries that a
    // longer list has left behind.
    for (std::size_t index = 0; index < size_; ++index) {
        AfxGetApp()->WriteProfileString(kSection, EntryName(index),
                                        index < files_.size() ? files_[index].GetString() : nullptr);
    }
}

CString CRecentFileList::GetMenuLabel(int index) const {
    constexpr int kLongestPath = 60;
    CString path = (*this)[index];
    if (const int name = path.ReverseFind(u'/'); name > 0 && path.GetLength() > kLongestPath) {
        // The last folders tell files of one name apart. The name is always whole.
        const int folder = path.Find(u'/', path.GetLength() - kLongestPath);
        path = u"..." + path.Mid(folder < 0 ? name : folder);
    }
    CString label;
    // Only one key can be pressed.
    label.Format(index < 9 ? u"&%d %s" : u"%d %s", index + 1, AsLabel(path));
    return label;
}

void CRecentFileList::UpdateMenu(CCmdUI* ui) const {
    CMenu* const menu = ui->m_pMenu;
    if (!menu || ui->m_pSubMenu) {
        return;
    }
    if (files_.empty()) {
        ui->Enable(FALSE);
        return;
    }
    // Removes what the last update put in; otherwise the files would stand there twice.
    for (UINT id = ID_FILE_MRU_FILE1; id <= ID_FILE_MRU_FILE16; ++id) {
        menu->DeleteMenu(id, MF_BYCOMMAND);
    }
    UINT position = ui->m_nIndex;
    for (int index = 0; index < std::min(GetSize(), kMostInMenu); ++index) {
        menu->InsertMenu(position++, MF_BYPOSITION, ID_FILE_MRU_FILE1 + static_cast<UINT>(index), GetMenuLabel(index));
    }
    // A caller that walks the items by `m_nIndex` goes on behind the new ones: three files put in
    // at 5 leave 7 here.
    ui->m_nIndex = position - 1;
    ui->m_nIndexMax = menu->GetMenuItemCount();
    ui->m_bEnableChanged = TRUE;
}
