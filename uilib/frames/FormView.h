#pragma once

#include "platform/app/frames/FormView.h"
#include "uilib/controls/dialogs/StaticLayout.h"

/// A form view whose controls can be anchored, so that they use the room of a larger window:
///
///     GetLayout().AddAnchor(IDC_NAME, CZavuStaticLayout::None, CZavuStaticLayout::Horizontal);
///
/// in `OnInitialUpdate`. It does not get smaller than its template: then it scrolls.
class CZavuFormView : public CFormView, public CZavuLayoutHost {
    DECLARE_DYNAMIC(CZavuFormView)

public:
    using CFormView::CFormView;

    CZavuStaticLayout& GetLayout() { return m_layout; }
    void AdjustLayoutArea(CRect& area) const override;
    void OnInitialUpdate() override;

protected:
    void OnSize(UINT kind, int width, int height);
    DECLARE_MESSAGE_MAP()

private:
    CZavuStaticLayout m_layout;
};
