#include "platform/app/frames/FormView.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/Document.h"
#include "platform/base/resources/DialogTemplate.h"
#include "platform/base/resources/Resource.h"
#include "platform/controls/dialogs/Dialog.h"

IMPLEMENT_DYNAMIC(CFormView, CScrollView)

BEGIN_MESSAGE_MAP(CFormView, CScrollView)
ON_WM_CREATE()
END_MESSAGE_MAP()

BOOL CFormView::Create(LPCTSTR, LPCTSTR, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                       CCreateContext* context) {
    const HINSTANCE module = AfxFindResourceHandle(m_lpszTemplateName, RT_DIALOG);
    auto form = LoadDialogTemplate(module, m_lpszTemplateName);
    if (!form) {
        PostNcDestroy();
        return FALSE;
    }
    form->style &= ~(WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_VISIBLE | DS_MODALFRAME);
    form->style |= WS_CHILD | WS_CLIPCHILDREN | WS_HSCROLL | WS_VSCROLL | DS_CONTROL;
    form->extendedStyle |= WS_EX_CONTROLPARENT;
    CRect whole(0, 0, form->width, form->height);
    context_ = context;
    const BOOL isMade = CreateDlgIndirect(*form, parent, module);
    context_ = nullptr;
    if (!isMade) {
        return FALSE;
    }
    ::MapDialogRect(m_hWnd, &whole);
    SetDlgCtrlID(static_cast<int>(id));
    SetWindowPos(nullptr, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top,
                 SWP_NOZORDER | SWP_NOACTIVATE);
    SetScrollSizes(MM_TEXT, whole.Size());
    ShowWindow(style & WS_VISIBLE ? SW_SHOWNA : SW_HIDE);
    return TRUE;
}

int CFormView::OnCreate(LPCREATESTRUCT create) {
    if (CWnd::OnCreate(create) == -1) {
        return -1;
    }
    // A dialog's window does not carry the context that other views get theirs from.
    if (context_ && context_->m_pCurrentDoc) {
        context_->m_pCurrentDoc->AddView(this);
    }
    return 0;
}

void CFormView::OnInitialUpdate() {
    UpdateData(FALSE);
    CScrollView::OnInitialUpdate();
}

BOOL CFormView::PreTranslateMessage(MSG* message) {
    return CScrollView::PreTranslateMessage(message) || PreTranslateInput(message);
}
