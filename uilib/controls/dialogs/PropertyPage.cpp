/*
 * Makes a property page take its header, layout and background from the sheet around it, and
 * behave as a plain page where that sheet is of another kind. Handlers look the sheet up through
 * GetHost and share their work between m_Impl and the CPropertyPage base. Creation picks the
 * layout class, OnInitDialog then settles the style, the minimum size and the room for the header,
 * and later sizes lead to a new layout and a new m_rectHeader. Erasing the background is what
 * draws the header, so a changed rectangle posts a message that invalidates it.
 */
#include "uilib/controls/dialogs/PropertyPage.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "uilib/controls/dialogs/PageHost.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/VisualManager.h"

namespace {

/// Posted, so that the header is painted when the sizing has settled.
constexpr UINT kRedrawHeader = 0x7EB;

}  // namespace

IMPLEMENT_DYNCREATE(CZavuPropertyPage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuPropertyPage, CPropertyPage)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_ACTIVATE()
ON_WM_NCACTIVATE()
ON_WM_NCPAINT()
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_WM_LBUTTONDOWN()
ON_MESSAGE(kRedrawHeader, OnRedrawHeader)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
ON_WM_DESTROY()
END_MESSAGE_MAP()

// ---- life ----

CZavuPropertyPage::CZavuPropertyPage(UINT id, UINT captionId) : CPropertyPage(id, captionId) {}

// Null before the window exists and when the parent is not a CZavuPageHost, so callers have to
// test the answer. Nothing is cached; it follows the present parent.
CZavuPageHost* CZavuPropertyPage::GetHost() const {
    return m_hWnd ? dynamic_cast<CZavuPageHost*>(GetParent()) : nullptr;
}

int CZavuPropertyPage::OnCreate(LPCREATESTRUCT create) {
    if (CPropertyPage::OnCreate(create) == -1) {
        return -1;
    }
    const CZavuPageHost* const host = GetHost();
    if (!host) {
        return 0;
    }
    // The page gets the same class of layout as the sheet. This happens during creation, so the
    // layout is there when OnInitDialog sets its minimum size.
    if (const CZavuControlsLayout* const layout = host->GetDlgImpl().GetLayout()) {
        m_Impl.EnableLayout(TRUE, layout->GetRuntimeClass(), FALSE);
    }
    return m_Impl.OnCreate();
}

BOOL CZavuPropertyPage::OnInitDialog() {
    const BOOL setsFocus = CPropertyPage::OnInitDialog();
    m_Impl.OnInitDialog();
    const CZavuPageHost* const host = GetHost();
    if (!host) {
        return setsFocus;
    }
    m_bGlassPage = host->GetArrangement().glassHeaderHeight > 0;
    // This has to come before the white background is decided, because that decision asks
    // IsVisualManagerStyle.
    if (m_bGlassPage && GlobalData().IsHighContrast()) {
        m_Impl.EnableVisualManagerStyle(TRUE, FALSE);
    }
    if (!m_Impl.IsBackstageMode()) {
        m_Impl.m_bWhiteBackground = m_bGlassPage && !IsVisualManagerStyle();
    }
    // The size at this moment becomes the smallest one the layout works with.
    if (CZavuControlsLayout* const layout = m_Impl.GetLayout()) {
        CRect client;
        GetClientRect(&client);
        layout->SetMinSize(client.Size());
    }
    // A header of one pixel only stands for the wizard's line.
    if (GetHeaderHeight() > 1) {
        MoveControlsDown(GetHeaderHeight());
    }
    UpdateHeaderRect();
    return setsFocus;
}

BOOL CZavuPropertyPage::OnSetActive() {
    if (CZavuPageHost* const host = GetHost()) {
        host->OnActivatePage(this);
    }
    AdjustControlsLayout();
    return CPropertyPage::OnSetActive();
}

// The host is told after the base class has run, whatever the base class answered.
BOOL CZavuPropertyPage::OnApply() {
    const BOOL isApplied = CPropertyPage::OnApply();
    if (CZavuPageHost* const host = GetHost()) {
        host->OnPageApplied();
    }
    return isApplied;
}

void CZavuPropertyPage::OnDestroy() {
    m_Impl.OnDestroy();
    CPropertyPage::OnDestroy();
}

// ---- size ----

int CZavuPropertyPage::GetHeaderHeight() const {
    // Answers 0 without a host, and also when the host shows the caption in its own header, so
    // that no room is made on the page.
    const CZavuPageHost* const host = GetHost();
    return host && !host->GetArrangement().captionInHeader ? host->GetArrangement().headerHeight : 0;
}

// Shifts the direct children from where they are now, so a second call would shift them again.
// With a header of 40, a control at 12 goes to 52.
void CZavuPropertyPage::MoveControlsDown(int distance) {
    for (CWnd* control = GetWindow(GW_CHILD); control; control = control->GetWindow(GW_HWNDNEXT)) {
        CRect place;
        control->GetWindowRect(&place);
        ScreenToClient(&place);
        // The loop walks the z-order, so SWP_NOZORDER keeps the chain intact under it. SWP_NOSIZE
        // makes the two zeros count for nothing.
        control->SetWindowPos(nullptr, place.left, place.top + distance, 0, 0,
                              SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

void CZavuPropertyPage::AdjustLayoutArea(CRect& area) const {
    // Only the bottom gives way: a page 300 high with a header of 40 leaves 260 to lay out. The
    // shift itself is already in the controls' places through MoveControlsDown.
    area.bottom -= GetHeaderHeight();
    // In a child sheet the page is as wide as the sheet, and reaches out of it by the width of the navigation.
    if (const CZavuPageHost* const host = GetHost(); host && (GetParent()->GetStyle() & WS_CHILD) != 0) {
        area.right -= host->GetArrangement().navBarWidth;
    }
}

void CZavuPropertyPage::UpdateHeaderRect() {
    m_rectHeader.SetRectEmpty();
    if (GetHeaderHeight() <= 0) {
        return;
    }
    GetClientRect(&m_rectHeader);
    m_rectHeader.bottom = m_rectHeader.top + GetHeaderHeight();
    // A header height above 0 implies a host, so GetHost is not null here.
    if (GetHost()->GetArrangement().navBarWidth > 0) {
        CRect sheet;
        GetParent()->GetClientRect(&sheet);
        GetParent()->MapWindowPoints(this, &sheet);
        // Beside a navigation bar the header ends at the sheet's right edge, taken in page
        // coordinates: in a sheet 600 wide with the page starting at 150, that is 450.
        m_rectHeader.right = sheet.right;
    }
}

void CZavuPropertyPage::OnSize(UINT kind, int width, int height) {
    CPropertyPage::OnSize(kind, width, height);
    // While the host's arrangement is not ready the controls stay put; OnSetActive lays them out
    // later. Without a host there is nothing to wait for.
    if (const CZavuPageHost* const host = GetHost(); !host || host->GetArrangement().isLayoutReady) {
        AdjustControlsLayout();
    }
    const CRect former = m_rectHeader;
    UpdateHeaderRect();
    // Comparing with the former rectangle avoids a repaint when the header has neither moved nor
    // changed its size.
    if (!m_rectHeader.IsRectEmpty() && m_rectHeader != former) {
        PostMessage(kRedrawHeader);
    }
}

// ---- painting ----

void CZavuPropertyPage::EnableVisualManagerStyle(BOOL enable, const std::vector<UINT>* excludedIds) {
    m_Impl.EnableVisualManagerStyle(enable, FALSE, excludedIds);
}

LRESULT CZavuPropertyPage::OnChangeVisualManager(WPARAM, LPARAM) {
    if (IsVisualManagerStyle()) {
        m_Impl.UpdateNonClientArea();
    }
    return 0;
}

void CZavuPropertyPage::OnNcPaint() {
    if (!IsVisualManagerStyle()) {
        CPropertyPage::OnNcPaint();
    }
}

// False means that nothing was painted and the base class has to erase. High contrast keeps the
// page from being filled with white.
bool CZavuPropertyPage::FillBackground(CDC* dc) {
    if (IsVisualManagerStyle()) {
        return m_Impl.FillBackground(dc);
    }
    if (!m_bGlassPage || GlobalData().IsHighContrast()) {
        return false;
    }
    CRect client;
    GetClientRect(&client);
    dc->FillSolidRect(&client, RGB(255, 255, 255));
    return true;
}

BOOL CZavuPropertyPage::OnEraseBkgnd(CDC* dc) {
    const BOOL isFilled = FillBackground(dc) || CPropertyPage::OnEraseBkgnd(dc);
    // The header comes after the fill, which would otherwise cover it. A header of one pixel has
    // no content to draw.
    if (CZavuPageHost* const host = GetHost(); host && GetParentSheet() && m_rectHeader.Height() > 1) {
        const CZavuSavedDC saved(dc);
        dc->SetTextColor(IsVisualManagerStyle() ? CZavuVisualManager::GetInstance()->GetStaticTextColor()
                                                : GlobalData().clrBtnText);
        host->OnDrawPageHeader(dc, GetParentSheet()->GetPageIndex(this), m_rectHeader);
    }
    return isFilled;
}

LRESULT CZavuPropertyPage::OnRedrawHeader(WPARAM, LPARAM) {
    // InvalidateRect also asks for erasing, and it is OnEraseBkgnd that draws the header.
    // UpdateWindow has it done at once instead of with the next paint.
    InvalidateRect(&m_rectHeader);
    UpdateWindow();
    return 0;
}

HBRUSH CZavuPropertyPage::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH brush = IsVisualManagerStyle() || m_bGlassPage ? m_Impl.OnCtlColor(dc, control, kind) : nullptr;
    // A null brush from m_Impl means it has no wish for this control, and the base class chooses.
    return brush ? brush : CPropertyPage::OnCtlColor(dc, control, kind);
}

// ---- input ----

void CZavuPropertyPage::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    m_Impl.OnActivate(state, other);
    CPropertyPage::OnActivate(state, other, minimized);
}

BOOL CZavuPropertyPage::OnNcActivate(BOOL active) {
    m_Impl.OnNcActivate(active);
    // Goes straight to DefWindowProc and not through the base class's handler.
    return static_cast<BOOL>(DefWindowProc(WM_NCACTIVATE, static_cast<WPARAM>(active), 0));
}

BOOL CZavuPropertyPage::PreTranslateMessage(MSG* message) {
    return m_Impl.PreTranslateMessage(message) || CPropertyPage::PreTranslateMessage(message);
}

// A command that m_Impl takes does not reach the base class.
BOOL CZavuPropertyPage::OnCommand(WPARAM wParam, LPARAM lParam) {
    return m_Impl.OnCommand(wParam, lParam) || CPropertyPage::OnCommand(wParam, lParam);
}

void CZavuPropertyPage::OnLButtonDown(UINT keys, CPoint point) {
    const CZavuPageHost* const host = GetHost();
    if (!host || !host->GetDlgImpl().m_bDragByClientArea) {
        CPropertyPage::OnLButtonDown(keys, point);
        return;
    }
    // WM_NCLBUTTONDOWN carries screen coordinates. Sent to the parent as a hit on its caption, the
    // click drags the whole sheet by the page's surface.
    ClientToScreen(&point);
    GetParent()->SendMessage(WM_NCLBUTTONDOWN, HTCAPTION,
                             MAKELPARAM(static_cast<WORD>(point.x), static_cast<WORD>(point.y)));
}
