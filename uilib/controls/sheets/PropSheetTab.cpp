/*
 * Shows the pages of a property sheet as tabs, while the sheet decides which page is open. A
 * user's choice goes through SetActiveTab to the sheet, and the sheet marks the open page through
 * ShowActivePage. While pages change with an animation, OnPaint also draws the sheet's current
 * picture over the tabs.
 */
#include "uilib/controls/sheets/PropSheetTab.h"

#include "uilib/controls/sheets/PropertySheet.h"

BEGIN_MESSAGE_MAP(CZavuPropSheetTab, CZavuTabWnd)
ON_WM_PAINT()
END_MESSAGE_MAP()

CZavuPropSheetTab::CZavuPropSheetTab(CZavuPropertySheet& sheet) : m_sheet(sheet) {
    m_bPropertySheetTab = true;
    m_bAutoDestroy = false;
    m_bAutoSize = false;
    m_bManageVisibility = false;
    m_bTabSwap = false;
}

void CZavuPropSheetTab::AddPage(CWnd* page, LPCTSTR caption, int image) {
    // A page has no window before it is first shown, which the usual way of adding expects.
    InsertRecord(GetTabCount(), caption, image, page, FALSE);
    SetTabsHeight();
    RecalcLayout();
}

int CZavuPropSheetTab::GetTabOfPage(const CWnd* page) const {
    const auto found = std::ranges::find_if(m_Tabs, [page](const auto& tab) { return tab->m_pWnd == page; });
    return found != m_Tabs.end() ? static_cast<int>(found - m_Tabs.begin()) : -1;
}

CSize CZavuPropSheetTab::MeasureRoomAroundPages(int style, const CImageList& images) {
    ModifyTabStyle(style);
    SetImageList(images.GetSafeHandle());
    const int border = GetTabBorderSize();
    // With a border of 1, tabs 24 high and no marker area, this gives 2 * 2 = 4 across and 24 + 0
    // + 2 + 1 = 27 down.
    return {2 * (border + 1), GetTabsHeight() + GetMarkerAreaHeight() + 2 * border + 1};
}

void CZavuPropSheetTab::ShowActivePage(const CWnd* page) {
    const int tab = GetTabOfPage(page);
    if (tab >= 0) {
        // The qualified call only marks the tab. The override below would ask the sheet to change
        // the page once more.
        CZavuTabWnd::SetActiveTab(tab);
        EnsureVisible(tab);
    }
}

BOOL CZavuPropSheetTab::SetActiveTab(int tab) {
    // A tab without a record gives -1 and so FALSE, without asking the sheet.
    const int page = InfoOf(tab) ? m_sheet.GetPageIndex(static_cast<CPropertyPage*>(InfoOf(tab)->m_pWnd)) : -1;
    return page >= 0 && m_sheet.OnUserChoosesPage(page);
}

void CZavuPropSheetTab::OnTabFontChanged() {
    m_sheet.PlaceActivePage();
}

void CZavuPropSheetTab::OnPaint() {
    CZavuTabWnd::OnPaint();
    if (m_sheet.IsPageTransitionRunning()) {
        CRect place;
        GetWindowRect(&place);
        m_sheet.ScreenToClient(&place);
        CClientDC dc(this);
        // The sheet draws in its own coordinates. With this window at (10,5) in the sheet, the
        // point (10,5) lands on (0,0) here.
        dc.SetWindowOrg(place.left, place.top);
        m_sheet.DrawPageTransition(&dc);
    }
}
