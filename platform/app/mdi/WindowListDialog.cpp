/*
 * Lists the client's visible children and gives back the window of the chosen one. OnInitDialog
 * fills listed_ and the list box in step, so that OnOK can turn the selected index into a handle
 * for Chosen. A double click ends in OnOK as the button does.
 */
#include "platform/app/mdi/WindowListDialog.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/simple/ButtonMessages.h"

namespace {

constexpr int kList = 100;

}  // namespace

BEGIN_MESSAGE_MAP(WindowListDialog, CDialog)
ON_LBN_DBLCLK(kList, OnOK)
END_MESSAGE_MAP()

WindowListDialog::WindowListDialog(HWND client, CWnd* owner) : client_(client) {
    DialogTemplate dialog;
    dialog.title = u"Select Window";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
    dialog.width = 200;
    dialog.height = 140;
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
    // The list has no LBS_SORT: sorting would part its order from that of listed_.
    dialog.controls = {{u"ListBox", kList, {}, kStop | WS_BORDER | WS_VSCROLL | LBS_NOTIFY, 0, 0, 7, 7, 186, 106},
                       {u"Button", IDOK, {u"OK"}, kStop | BS_DEFPUSHBUTTON, 0, 0, 89, 119, 50, 14},
                       {u"Button", IDCANCEL, {u"Cancel"}, kStop, 0, 0, 143, 119, 50, 14}};
    InitModalIndirect(dialog, owner);
}

BOOL WindowListDialog::OnInitDialog() {
    // Goes from the top of the z-order down, so the first entry, which LB_SETCURSEL selects below,
    // is the topmost child listed.
    for (const CWnd* child = FromHandle(::GetTopWindow(client_)); child; child = child->GetNextWindow()) {
        if ((child->GetExStyle() & WS_EX_MDICHILD) && (child->GetStyle() & WS_VISIBLE)) {
            const CString title = windows::TextOf(*child);
            SendDlgItemMessage(kList, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(title.GetString()));
            listed_.push_back(child->m_hWnd);
        }
    }
    SendDlgItemMessage(kList, LB_SETCURSEL);
    return CDialog::OnInitDialog();
}

void WindowListDialog::OnOK() {
    const auto index = static_cast<std::size_t>(SendDlgItemMessage(kList, LB_GETCURSEL));
    // No selection gives LB_ERR, -1, which as size_t is larger than any index and so yields null.
    chosen_ = index < listed_.size() ? listed_[index] : nullptr;
    CDialog::OnOK();
}
