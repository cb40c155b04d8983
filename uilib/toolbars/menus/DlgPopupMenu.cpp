#include "uilib/toolbars/menus/DlgPopupMenu.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/toolbars/MenuSite.h"

IMPLEMENT_DYNAMIC(CZavuDlgPopupMenu, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CZavuDlgPopupMenu, CZavuPopupMenu)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_WINDOWPOSCHANGING()
END_MESSAGE_MAP()

CSize CZavuDlgPopupMenuBar::CalcSize(BOOL vertical) {
    const CSize size = CZavuPopupMenuBar::CalcSize(vertical);
    return {std::max<int>(size.cx, m_nDialogWidth), size.cy};
}

CZavuDlgPopupMenu::CZavuDlgPopupMenu(std::unique_ptr<CZavuClosePopupDialogImpl> closer, CRuntimeClass* dialogClass,
                                     UINT dialogId)
    : m_pCloser(std::move(closer)) {
    // An animation shows a picture of the bar, and the dialog is not in that.
    m_bNoAnimation = TRUE;
    SetDialog(dialogClass, dialogId);
}

void CZavuDlgPopupMenu::SetDialog(CRuntimeClass* dialogClass, UINT dialogId) {
    const bool isDialog = dialogClass && dialogClass->IsDerivedFrom(RUNTIME_CLASS(CZavuDialog));
    m_pDialog.reset(isDialog ? static_cast<CZavuDialog*>(dialogClass->CreateObject()) : nullptr);
    m_nDialogId = dialogId;
    SetMenuLogo(0, logoBottom, FALSE);
}

CWnd* CZavuDlgPopupMenu::GetParentButtonRect(RECT* rect) {
    return m_pCloser ? m_pCloser->GetParentRect(*rect) : CZavuPopupMenu::GetParentButtonRect(rect);
}

int CZavuDlgPopupMenu::OnCreate(LPCREATESTRUCT create) {
    // So much of a resizable popup's height is not the user's to set.
    const int fixedHeight = GlobalData().Scale(18);
    if (CZavuPopupMenu::OnCreate(create) == -1 || !m_pDialog || !m_pDialog->Create(m_nDialogId, this)) {
        return -1;
    }
    m_pDialog->ShowWindow(SW_SHOWNOACTIVATE);
    m_pDialog->SetFont(&GlobalData().fontRegular);
    m_pDialog->SetOwner(TopLevelFrameOf(this));
    CRect dialog;
    m_pDialog->GetWindowRect(&dialog);
    m_bar.m_nDialogWidth = dialog.Width();
    nLogoSize = dialog.Height();
    if (bResizable) {
        EnableResize(CSize(std::max<int>(sizeFinal.cx, dialog.Width()), sizeFinal.cy + dialog.Height() - fixedHeight));
    }
    // The place that was found for the empty popup says nothing about this size.
    ptLocation = ptOrigin;
    RecalcLayout();
    return 0;
}

void CZavuDlgPopupMenu::RecalcLayout(BOOL notify) {
    CZavuPopupMenu::RecalcLayout(notify);
    if (m_bar.m_hWnd) {
        m_bar.ShowWindow(SW_HIDE);
    }
    if (m_pDialog && m_pDialog->m_hWnd) {
        const CRect place = GetInnerRect();
        m_pDialog->SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), kPlaceOnly);
    }
}

void CZavuDlgPopupMenu::OnWindowPosChanging(WINDOWPOS* position) {
    if (bSizing && !(position->flags & SWP_NOSIZE)) {
        CRect now;
        GetWindowRect(&now);
        nLogoSize += position->cy - now.Height();
        m_bar.m_nDialogWidth += position->cx - now.Width();
    }
    CZavuPopupMenu::OnWindowPosChanging(position);
}

void CZavuDlgPopupMenu::OnDestroy() {
    if (const auto closer = std::move(m_pCloser)) {
        closer->OnPopupDestroyed();
    }
    if (m_pDialog && m_pDialog->m_hWnd) {
        m_pDialog->DestroyWindow();
    }
    CZavuPopupMenu::OnDestroy();
}
