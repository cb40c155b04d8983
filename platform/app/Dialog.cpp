#include "platform/app/Dialog.h"

#include "platform/app/Handlers.h"
#include "platform/app/WinThread.h"
#include "platform/base/Resource.h"

IMPLEMENT_DYNAMIC(CDialog, CWnd)

BEGIN_MESSAGE_MAP(CDialog, CWnd)
ON_MESSAGE(WM_INITDIALOG, HandleInitDialog)
ON_COMMAND(IDOK, OnOK)
ON_COMMAND(IDCANCEL, OnCancel)
END_MESSAGE_MAP()

CDialog::~CDialog() {
    if (m_hWnd) {
        DestroyWindow();
    }
}

BOOL CDialog::Create(LPCTSTR name, CWnd* parent) {
    m_lpszTemplateName = name;
    const HINSTANCE module = AfxFindResourceHandle(name, RT_DIALOG);
    const auto dialog = LoadDialogTemplate(module, name);
    return dialog && CreateIndirect(*dialog, parent, module);
}

BOOL CDialog::CreateIndirect(const DialogTemplate& dialog, CWnd* parent, HINSTANCE module) {
    return CreateDlgIndirect(dialog, parent ? parent : AfxGetMainWnd(), module);
}

BOOL CDialog::InitModalIndirect(const DialogTemplate& dialog, CWnd* parent) {
    template_ = std::make_unique<DialogTemplate>(dialog);
    m_pParentWnd = parent;
    return TRUE;
}

HWND CDialog::FindOwner() const {
    const CWnd* const wanted = m_pParentWnd ? m_pParentWnd : AfxGetMainWnd();
    const HWND window = wanted ? wanted->m_hWnd : ::GetActiveWindow();
    return window ? ::GetLastActivePopup(::GetAncestor(window, GA_ROOT)) : nullptr;
}

INT_PTR CDialog::DoModal() {
    const HINSTANCE module = template_ ? AfxGetResourceHandle() : AfxFindResourceHandle(m_lpszTemplateName, RT_DIALOG);
    auto dialog = template_ ? std::optional(*template_) : LoadDialogTemplate(module, m_lpszTemplateName);
    if (!dialog) {
        return -1;
    }
    dialog->style &= ~WS_VISIBLE;

    // Before the dialog is made, so that nothing starts meanwhile in the window behind it.
    const HWND owner = FindOwner();
    const bool disabledOwner = owner && owner != ::GetDesktopWindow() && ::IsWindowEnabled(owner);
    if (disabledOwner) {
        ::EnableWindow(owner, FALSE);
    }
    m_nModalResult = -1;
    m_nFlags |= WF_CONTINUEMODAL;
    if (CreateDlgIndirect(*dialog, FromHandle(owner), module)) {
        // It may have ended itself in its first message.
        if (m_nFlags & WF_CONTINUEMODAL) {
            RunModalLoop(MLF_SHOWONIDLE | ((dialog->style & DS_NOIDLEMSG) ? MLF_NOIDLEMSG : 0));
        }
        if (m_hWnd) {
            SetWindowPos(nullptr, 0, 0, 0, 0, SWP_HIDEWINDOW | SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE | SWP_NOZORDER);
        }
    }
    m_nFlags &= ~WF_CONTINUEMODAL;
    if (disabledOwner) {
        ::EnableWindow(owner, TRUE);
    }
    if (owner && ::GetActiveWindow() == m_hWnd) {
        ::SetActiveWindow(owner);
    }
    DestroyWindow();
    return m_nModalResult;
}

void CDialog::EndDialog(int result) {
    if (m_nFlags & (WF_MODALLOOP | WF_CONTINUEMODAL)) {
        EndModalLoop(result);
    }
    ::EndDialog(m_hWnd, result);
}

LRESULT CDialog::HandleInitDialog(WPARAM, LPARAM) {
    PreInitDialog();
    return OnInitDialog();
}

BOOL CDialog::OnInitDialog() {
    if (!UpdateData(FALSE)) {
        EndDialog(-1);
        return FALSE;
    }
    return TRUE;
}

void CDialog::OnOK() {
    if (UpdateData(TRUE)) {
        EndDialog(IDOK);
    }
}

void CDialog::OnCancel() {
    EndDialog(IDCANCEL);
}

BOOL CDialog::PreTranslateMessage(MSG* message) {
    if (CWnd::PreTranslateMessage(message)) {
        return TRUE;
    }
    // Only input: the rest finds its way by itself.
    const bool isInput = (message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST) ||
                         (message->message >= WM_MOUSEFIRST && message->message <= WM_MOUSELAST);
    return isInput && IsDialogMessage(message);
}

BOOL CDialog::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    if (CWnd::OnCmdMsg(id, code, extra, info)) {
        return TRUE;
    }
    // Commands that the dialog does not know may be the program's; what its controls say is not.
    constexpr UINT kFirstCommand = 0x8000;
    constexpr UINT kFirstFrameworkString = 0xF000;
    if ((code != CN_COMMAND && code != CN_UPDATE_COMMAND_UI) || id < kFirstCommand || id >= kFirstFrameworkString) {
        return FALSE;
    }
    CWnd* const owner = GetParent();
    if (owner && owner->OnCmdMsg(id, code, extra, info)) {
        return TRUE;
    }
    CWinThread* const thread = AfxGetThread();
    return thread && thread->OnCmdMsg(id, code, extra, info);
}
