#include "uilib/controls/labels/Group.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuGroup, CButton)

BEGIN_MESSAGE_MAP(CZavuGroup, CButton)
ON_WM_ENABLE()
ON_MESSAGE(WM_SETTEXT, OnSetText)
END_MESSAGE_MAP()

void CZavuGroup::OnEnable(BOOL enable) {
    CButton::OnEnable(enable);
    RedrawInParent();
}

LRESULT CZavuGroup::OnSetText(WPARAM, LPARAM) {
    const LRESULT result = Default();
    RedrawInParent();
    return result;
}

void CZavuGroup::Paint(CDC& dc) {
    // No picture of the whole area: what stands in the frame has been painted already.
    OnDraw(&dc);
}

void CZavuGroup::FillAround(CDC* dc) {
    // Parents that leave their controls out when they paint leave out all that is in the frame.
    CRect own;
    GetWindowRect(&own);
    const int state = dc->SaveDC();
    for (HWND other = ::GetWindow(m_hWnd, GW_HWNDFIRST); other; other = ::GetWindow(other, GW_HWNDNEXT)) {
        CRect place;
        ::GetWindowRect(other, &place);
        const bool isAround = place.PtInRect(own.TopLeft()) && place.PtInRect(own.BottomRight() - CSize(1, 1));
        if (!isAround && (::GetWindowLong(other, GWL_STYLE) & WS_VISIBLE) != 0) {
            ScreenToClient(&place);
            dc->ExcludeClipRect(&place);
        }
    }
    GlobalData().DrawParentBackground(this, dc, nullptr);
    dc->RestoreDC(state);
}

void CZavuGroup::OnDraw(CDC* dc) {
    CRect rect;
    GetClientRect(&rect);
    CString caption;
    GetWindowText(caption);
    const CZavuSelectedFont font(dc, *this);

    FillAround(dc);

    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const COLORREF color = !IsWindowEnabled()      ? look->GetDisabledTextColor()
                           : m_clrText != CLR_NONE ? m_clrText
                                                   : GlobalData().clrBarText;
    const COLORREF former = dc->SetTextColor(color);
    dc->SetBkMode(TRANSPARENT);
    look->OnDrawGroupBox(dc, this, rect, caption);
    dc->SetTextColor(former);
}
