#include "uilib/controls/edits/FolderPicker.h"

#include <memory>

#include "platform/app/core/Wnd.h"
#include "platform/base/files/FileSystem.h"
#include "uilib/controls/SafeHwnd.h"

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

BOOL CZavuFolderPicker::PickFolder(CString& folder, CWnd* parent, LPCTSTR start, LPCTSTR title, UINT flags,
                                   int* imageIndex) {
    BROWSEINFO info{};
    info.hwndOwner = SafeHwnd(parent);
    info.lpszTitle = title;
    info.ulFlags = flags;
    info.lpfn = start && *start ? &OnBrowseCallback : nullptr;
    info.lParam = reinterpret_cast<LPARAM>(start);
    info.iImage = -1;
    const std::unique_ptr<ITEMIDLIST, ItemListDeleter> chosen(::SHBrowseForFolder(&info));
    WCHAR path[MAX_PATH];
    if (!chosen || !::SHGetPathFromIDList(chosen.get(), path)) {
        return FALSE;
    }
    folder = path;
    if (imageIndex) {
        *imageIndex = info.iImage;
    }
    return TRUE;
}
