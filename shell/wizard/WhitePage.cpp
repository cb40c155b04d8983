#include "shell/wizard/WhitePage.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "shell/wizard/WSBKPZedaduvo.h"

IMPLEMENT_DYNAMIC(CWhitePage, CZavuPropertyPage)

BEGIN_MESSAGE_MAP(CWhitePage, CZavuPropertyPage)
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

CWhitePage::CWhitePage(UINT id) : CZavuPropertyPage(id, 0) {
    m_psp.dwFlags |= PSP_USETITLE;
    m_psp.pszTitle = u"SQL Backup Zedaduvo";
}

CWSBKPZedaduvo& CWhitePage::Wizard() const {
    return *static_cast<CWSBKPZedaduvo*>(GetParentSheet());
}

void CWhitePage::OnPaint() {
    CPaintDC dc(this);
    ::FillRect(dc, &dc.m_ps.rcPaint, ::GetSysColorBrush(COLOR_WINDOW));
}

BOOL CWhitePage::OnEraseBkgnd(CDC*) {
    return TRUE;
}

HBRUSH CWhitePage::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH usual = CZavuPropertyPage::OnCtlColor(dc, control, kind);
    if (kind != CTLCOLOR_STATIC && kind != CTLCOLOR_BTN) {
        return usual;
    }
    dc->SetBkMode(TRANSPARENT);
    return ::GetSysColorBrush(COLOR_WINDOW);
}
