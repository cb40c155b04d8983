#include "uilib/controls/edits/FolderPicker.h"

#include <memory>

#include "platform/app/core/Wnd.h"
#include "platform/base/files/FileSystem.h"

namespace {

int OnBrowseCallback(HWND dialog, UINT message, LPARAM, LPARAM start) {
    if (message == BFFM_INITIALIZED) {
        ::SendMessage(dialog, BFFM_SETSELECTION, TRUE, start);
    }
    return 0;
}

struct ItemListDeleter {
    void operator()(ITEMIDLIST* list) const { ::CoTaskMemFree(list); }
};

}  // namespace

BOOL CZavuFolderPicker::PickFolder(CString& folder, CWnd* parent, LPCTSTR title, UINT flags) {
    BROWSEINFO info{};
    info.hwndOwner = parent->GetSafeHwnd();
    info.lpszTitle = title;
    info.ulFlags = flags;
    info.lpfn = folder.IsEmpty() ? nullptr : &OnBrowseCallback;
    info.lParam = reinterpret_cast<LPARAM>(folder.GetString());
    const std::unique_ptr<ITEMIDLIST, ItemListDeleter> chosen(::SHBrowseForFolder(&info));
    WCHAR path[MAX_PATH];
    if (!chosen || !::SHGetPathFromIDList(chosen.get(), path)) {
        return FALSE;
    }
    folder = path;
    return TRUE;
}
