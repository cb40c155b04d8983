#include "platform/app/dialogs/Dialog.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/DialogInit.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/input/Interruption.h"

IMPLEMENT_DYNAMIC(CDialog, CWnd)

namespace {

/// Such dialogs stand in the middle of their owner.
bool HasNoPlace(const DialogTemplate& dialog) {
    constexpr DWORD kPlaced = WS_CHILD | DS_ABSALIGN | DS_CENTER | DS_CENTERMOUSE;
    return dialog.x == 0 && dialog.y == 0 && !(dialog.style & kPlaced);
}

}  // namespace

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
    centers_ = HasNoPlace(dialog);
    return CreateDlgIndirect(dialog, parent ? parent : AfxGetMainWnd(), module);
}

BOOL CDialog::InitModalIndirect(const DialogTemplate& dialog, CWnd* parent) {
    template_ = std::make_unique<DialogTemplate>(dialog);
    m_pParentWnd = parent;
    return TRUE;
}

INT_PTR CDialog::DoModal() {
    const HINSTANCE module = template_ ? AfxGetResourceHandle() : AfxFindResourceHandle(m_lpszTemplateName, RT_DIALOG);
    auto dialog = template_ ? std::optional(*template_) : LoadDialogTemplate(module, m_lpszTemplateName);
    if (!dialog) {
        return -1;
    }
    centers_ = HasNoPlace(*dialog);
    std::optional<windows::Interruption> interruption;
    interruption_ = comesUnasked_ || !windows::IsCalledFor() ? &interruption.emplace() : nullptr;
    const INT_PTR answer = RunModalDialog(*dialog, m_pParentWnd, module);
    interruption_ = nullptr;
    return answer;
}

int CDialog::RunModalLoop(DWORD flags) {
    if (interruption_) {
        // What is pressed before it can be seen is not for it.
        ShowWindow(SW_SHOWNORMAL);
        UpdateWindow();
        interruption_->Begin(m_hWnd);
    }
    return CWnd::RunModalLoop(flags);
}

void CDialog::EndDialog(int result) {
    if (m_nFlags & (WF_MODALLOOP | WF_CONTINUEMODAL)) {
        EndModalLoop(result);
    }
    ::EndDialog(m_hWnd, result);
}

LRESULT CDialog::HandleInitDialog(WPARAM, LPARAM) {
    if (!m_hWnd) {
        return FALSE;  // a derived class has closed it in answer to this very message
    }
    PreInitDialog();
    CRect before;
    GetWindowRect(&before);
    const BOOL givesFocus = OnInitDialog();
    CRect after;
    if (centers_ && ::IsWindow(m_hWnd) && ::GetWindowRect(m_hWnd, &after) && after.TopLeft() == before.TopLeft()) {
        CenterWindow();
    }
    return givesFocus;
}

BOOL CDialog::OnInitDialog() {
    if (!ExecuteDlgInit(m_hWnd, m_lpszTemplateName) || !UpdateData(FALSE)) {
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
    return CWnd::PreTranslateMessage(message) || PreTranslateInput(message);
}

BOOL CDialog::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    return CWnd::OnCmdMsg(id, code, extra, info) || RouteToProgram(id, code, extra, info);
}
