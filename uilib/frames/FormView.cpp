#include "uilib/frames/FormView.h"

#include "platform/app/core/Handlers.h"

IMPLEMENT_DYNAMIC(CZavuFormView, CFormView)

BEGIN_MESSAGE_MAP(CZavuFormView, CFormView)
ON_WM_SIZE()
END_MESSAGE_MAP()

void CZavuFormView::AdjustLayoutArea(CRect& area) const {
    const CPoint scrolled = GetScrollPosition();
    area.right += scrolled.x;
    area.bottom += scrolled.y;
    area.OffsetRect(-scrolled.x, -scrolled.y);
}

void CZavuFormView::OnInitialUpdate() {
    m_layout.Create(this);
    m_layout.SetMinSize(GetTotalSize());
    CFormView::OnInitialUpdate();
}

void CZavuFormView::OnSize(UINT kind, int width, int height) {
    CFormView::OnSize(kind, width, height);
    m_layout.AdjustLayout();
}
