// Where the parts of a property sheet lie, and what it paints between them.

#include <algorithm>

#include "platform/app/controls/TabCtrl.h"
#include "platform/app/core/Ids.h"
#include "platform/base/text/Ampersands.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/controls/sheets/res/resource.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr UINT kPlace = SWP_NOZORDER | SWP_NOACTIVATE;
constexpr int kButtonIds[] = {IDOK, ID_WIZBACK, ID_WIZNEXT, ID_WIZFINISH, IDCANCEL, ID_APPLY_NOW, IDHELP};

void Place(CWnd& window, const CRect& rect) {
    window.SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlace);
}

void Enlarge(CWnd& window, CSize by) {
    CRect rect;
    window.GetWindowRect(&rect);
    window.SetWindowPos(nullptr, 0, 0, rect.Width() + by.cx, rect.Height() + by.cy, kPlace | SWP_NOMOVE);
}

}  // namespace

CRect CZavuPropertySheet::RectOf(const CWnd& child) const {
    CRect rect;
    child.GetWindowRect(&rect);
    ScreenToClient(&rect);
    return rect;
}

CRect CZavuPropertySheet::ClientRect() const {
    CRect client;
    GetClientRect(&client);
    return client;
}

// ---- the first layout, which starts from that of the system's sheet ----

void CZavuPropertySheet::Grow(CSize by) {
    if (!IsChildSheet()) {
        Enlarge(*this, by);
    }
}

void CZavuPropertySheet::LayOutWithTabWnd() {
    CTabCtrl& systemTabs = *GetTabControl();
    const CSize page = CPropertySheet::PageArea().Size() + CSize(0, m_nHeaderHeight);
    CRect tabs = RectOf(systemTabs);
    tabs.InflateRect(GlobalData().Scale(2), 0);
    Place(m_wndTab, tabs);
    systemTabs.ModifyStyle(WS_TABSTOP, 0);
    systemTabs.ShowWindow(SW_HIDE);

    // These tabs may need more room than the system's, which the pages must not lose.
    const CSize room = m_wndTab.GetWndArea().Size();
    const CSize missing(std::max<int>(page.cx - room.cx, 0), std::max<int>(page.cy - room.cy, 0));
    Enlarge(m_wndTab, missing);
    Enlarge(*this, missing);
}

void CZavuPropertySheet::LayOutWithNavBar(CWnd& navigation) {
    m_bNavBarFits = m_nNavBarWidth < 0;
    if (m_bNavBarFits) {
        m_nNavBarWidth = CalcNavBarWidth();
    }
    // The system's tabs stay as the pages' frame, with their row above the client area.
    CTabCtrl& systemTabs = *GetTabControl();
    const CRect page = CPropertySheet::PageArea();
    CRect tabs = RectOf(systemTabs);
    tabs.OffsetRect(m_nNavBarWidth - tabs.left, -page.top);
    tabs.bottom += m_nHeaderHeight;
    Grow({m_nNavBarWidth, m_nHeaderHeight - page.top});
    tabs.right = ClientRect().right;
    Place(systemTabs, tabs);
    systemTabs.ModifyStyle(WS_TABSTOP, 0);
    if (IsVisualManagerStyle() || IsChildSheet()) {
        systemTabs.ShowWindow(SW_HIDE);
    }
    m_bPageFrameLine = m_bPageFrameLine || (IsVisualManagerStyle() && !m_bBackstage);
    Place(navigation, GetNavBarRect());
}

CRect CZavuPropertySheet::GetNavBarRect() const {
    CRect rect(0, 0, m_nNavBarWidth, IsChildSheet() ? ClientRect().bottom : RectOf(*GetTabControl()).bottom);
    rect.DeflateRect(1, 1);
    if (!IsVisualManagerStyle()) {
        rect.bottom += m_nLook == LookTree ? 1 : 0;
    } else if (m_nLook == LookTree) {
        rect.DeflateRect(1, 1, 1, 2);
    } else {
        rect.bottom -= m_nLook == LookOutlookBar ? 2 : IsChildSheet() ? 0 : 1;
    }
    rect.left += m_bBackstage ? GlobalData().Scale(10) : 0;
    return rect;
}

int CZavuPropertySheet::HeightAbovePages() const {
    return m_bCaptionInHeader ? std::max(m_nHeaderHeight, m_nGlassHeaderHeight)
                              : m_nHeaderHeight + m_nGlassHeaderHeight;
}

CSize CZavuPropertySheet::RoomBesidePages() {
    CSize room = CPropertySheet::RoomBesidePages();
    if (HasNavBar()) {
        // The system's tabs lie above the client area.
        room = {room.cx + (m_nNavBarWidth < 0 ? CalcNavBarWidth() : m_nNavBarWidth), 0};
    } else if (HasTabWnd()) {
        const CSize tabs = CZavuPropSheetTab(*this).MeasureRoomAroundPages(GetTabStyle(), m_PageImages);
        room = {std::max(room.cx, tabs.cx), std::max(room.cy, tabs.cy)};
    }
    return room + CSize(0, HeightAbovePages());
}

void CZavuPropertySheet::LayOutWithHeader() {
    const int extra = HeightAbovePages();
    if (m_bCaptionInHeader) {
        m_nGlassHeaderHeight = extra;
    }
    if (IsWizard()) {
        m_nFooterHeight = ClientRect().bottom - CPropertySheet::PageArea().bottom;
        // With a header the sheet draws the line itself.
        GetDlgItem(ID_WIZLINE)->ShowWindow(extra > 0 ? SW_HIDE : SW_SHOWNA);
    } else {
        Enlarge(*GetTabControl(), {0, extra});
    }
    Grow({0, extra});
}

int CZavuPropertySheet::GetUsualNavBarWidth() {
    return GlobalData().Scale(100);
}

bool CZavuPropertySheet::HasNavBar() const {
    return (m_nLook == LookOutlookBar || m_nLook == LookTree || m_nLook == LookList) && !IsWizard();
}

int CZavuPropertySheet::GetNavBarWidth() const {
    return HasNavBar() ? std::max(m_nNavBarWidth, 0) : 0;
}

int CZavuPropertySheet::GetTreeIndent() {
    return GlobalData().Scale(19);
}

/// Works before there are any windows, too.
int CZavuPropertySheet::CalcNavBarWidth() {
    constexpr int kPadding = 16;  // for the frames of the control and of its rows, and some air
    constexpr int kBackstagePadding = 72;
    CClientDC dc(this);
    const CZavuSavedDC saved(&dc);
    int imageWidth = 0;
    int imageHeight = 0;
    if (m_PageImages.GetSafeHandle()) {
        ::ImageList_GetIconSize(m_PageImages.GetSafeHandle(), &imageWidth, &imageHeight);
    }
    int widest = 0;
    const bool isTree = m_nLook == LookTree;
    const int beside = m_nLook == LookList ? CZavuListBox::GetWidthBesideText(imageWidth) : imageWidth;
    const int indent = isTree ? GetTreeIndent() : 0;
    const auto consider = [&](const CString& caption, int level) {
        widest = std::max<int>(widest, dc.GetTextExtent(caption).cx + beside + level * indent);
    };
    const auto treeFont = m_wndTree.m_hWnd ? reinterpret_cast<HFONT>(m_wndTree.SendMessage(WM_GETFONT)) : nullptr;
    ::SelectObject(dc, treeFont ? treeFont
                       : isTree ? ::GetStockObject(SYSTEM_FONT)
                                : GlobalData().fontRegular.GetSafeHandle());
    for (int index = 0; index < GetPageCount(); ++index) {
        const auto* const page = dynamic_cast<const CZavuPropertyPage*>(GetPage(index));
        std::vector<const CZavuPropSheetCategory*> above;
        for (auto* category = page ? page->m_pCategory : nullptr; category; category = category->m_pParent) {
            above.insert(above.begin(), category);
        }
        int level = 1;
        for (const CZavuPropSheetCategory* const category : above) {
            consider(indent > 0 ? category->m_strName : CString(), level++);
        }
        consider(WithoutMnemonics(GetPageCaption(index)), level);
    }
    dc.SelectObject(&GlobalData().fontLarge);
    for (const auto& [page, caption] : m_ListCaptions) {
        widest = std::max<int>(widest, dc.GetTextExtent(caption).cx);
    }
    return widest + GlobalData().Scale(kPadding + (m_bBackstage ? kBackstagePadding : 0));
}

// ---- pages ----

CRect CZavuPropertySheet::PageArea() const {
    const CRect client = ClientRect();
    if (m_wndTab.m_hWnd) {
        return m_wndTab.GetWndArea() + RectOf(m_wndTab).TopLeft();
    }
    if (m_nFooterHeight > 0) {
        return {0, m_nGlassHeaderHeight, client.right, client.bottom - m_nFooterHeight};
    }
    return m_bLayoutReady && IsChildSheet() && GetNavBarWidth() > 0 ? client + CSize(GetNavBarWidth(), 0)
                                                                    : CPropertySheet::PageArea();
}

void CZavuPropertySheet::PlacePage(CPropertyPage& page) const {
    Place(page, PageArea());
}

void CZavuPropertySheet::PlaceActivePage() {
    if (GetActivePage() && GetActivePage()->m_hWnd) {
        PlacePage(*GetActivePage());
    }
}

LRESULT CZavuPropertySheet::OnFitWizardPage(WPARAM, LPARAM) {
    if (IsWizard()) {
        PlaceActivePage();
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
    return 0;
}

// ---- a new size ----

void CZavuPropertySheet::OnSize(UINT kind, int width, int height) {
    if (IsPageTransitionRunning()) {
        StopPageTransition();
        OnPageTransitionFinished();
    }
    CPropertySheet::OnSize(kind, width, height);
    m_Impl.LayoutCaptionButtons();
    if (kind != SIZE_MINIMIZED) {
        AdjustControlsLayout();
    }
}

void CZavuPropertySheet::AdjustControlsLayout() {
    m_Impl.AdjustControlsLayout();
    if (m_Impl.GetLayout() && m_bLayoutReady && m_bAutoLayout) {
        RepositionButtons(TRUE);
        FollowClientSize();
    }
}

void CZavuPropertySheet::FollowClientSize() {
    const CSize client = ClientRect().Size();
    const CSize gain = client - std::exchange(m_sizeClient, client);
    Enlarge(m_wndTab.m_hWnd ? static_cast<CWnd&>(m_wndTab) : *GetTabControl(), gain);
    if (GetNavBarWidth() > 0 && GetNavigationControl()) {
        Place(*GetNavigationControl(), GetNavBarRect());
    }
    if (CWnd* const line = GetDlgItem(ID_WIZLINE)) {
        Place(*line, CRect(CPoint(0, PageArea().bottom), CSize(client.cx, RectOf(*line).Height())));
    }
    PlaceActivePage();
    Invalidate();
}

// ---- buttons ----

int CZavuPropertySheet::RepositionButtons(BOOL redraw) {
    // As far from the edges as in the system's sheets, which leave as much above the buttons.
    constexpr int kDialogUnits = 7;
    CRect margin(0, 0, kDialogUnits, kDialogUnits);
    ::MapDialogRect(m_hWnd, &margin);
    std::vector<CWnd*> buttons;
    int right = 0;
    int height = 0;
    for (const int id : kButtonIds) {
        if (id == ID_WIZBACK && m_nGlassHeaderHeight > 0) {
            PlaceBackArrow();
        } else if (CWnd* const button = GetDlgItem(id)) {
            buttons.push_back(button);
            right = std::max<int>(right, RectOf(*button).right);
            height = std::max(height, RectOf(*button).Height());
        }
    }
    const CRect client = ClientRect();
    for (CWnd* const button : buttons) {
        const CRect rect = RectOf(*button);
        Place(*button, rect + CSize(client.right - margin.right - right, client.bottom - margin.bottom - rect.bottom));
        // The pages of a child sheet with a navigation take all its height.
        if (IsChildSheet() && GetNavBarWidth() > 0) {
            button->ShowWindow(SW_HIDE);
        } else if (redraw) {
            button->Invalidate();
        }
    }
    return height;
}

void CZavuPropertySheet::PrepareBackArrow() {
    constexpr double kLeastScaleForLarge = 1.2;
    m_Impl.m_excludedIds.push_back(ID_WIZBACK);
    const bool isLarge = GlobalData().GetDPIScale() >= kLeastScaleForLarge && GlobalData().HasFullColors();
    constexpr CSize kSmall(25, 25);
    constexpr CSize kLarge(32, 32);
    m_BackImages.Clear();
    m_BackImages.SetImageSize(isLarge ? kLarge : kSmall);
    m_BackImages.LoadFromResourceId(CZavuVisualManager::GetInstance()->GetWizardBackButtonImageId(isLarge),
                                    ZavuModule());
    m_BackImages.SmoothResize(GlobalData().GetDPIScale() * kSmall.cx / (isLarge ? kLarge : kSmall).cx);
    m_PlainBackImages.Clear();
    m_PlainBackImages.SetImageSize(kSmall);
    m_PlainBackImages.LoadFromResourceId(IDB_ZAVU_WIZARD_BACK_PLAIN, ZavuModule());
    m_PlainBackImages.SmoothResize(GlobalData().GetDPIScale());
    m_nGlassHeaderHeight = m_BackImages.GetImageSize().cy * 3 / 2;
}

const CZavuToolBarImages& CZavuPropertySheet::GetBackButtonImages() const {
    return m_PlainBackImages.IsValid() && !GlobalData().HasFullColors() ? m_PlainBackImages : m_BackImages;
}

void CZavuPropertySheet::PlaceBackArrow() {
    if (!m_btnBack.m_hWnd) {
        if (!m_btnBack.SubclassDlgItem(ID_WIZBACK, this)) {
            return;
        }
        m_btnBack.SetTooltip(BackButtonName());
        m_btnBack.SetWindowText(u"");
    }
    const CSize size = m_BackImages.GetImageSize();
    Place(m_btnBack, {CPoint(size.cx / 4, (m_nGlassHeaderHeight - size.cy) / 2), size});
}

void CZavuPropertySheet::PostRestyleButtons() {
    if (IsVisualManagerStyle() || m_bCaptionInHeader) {
        PostMessage(kRestyleButtonsMessage);
    }
}

LRESULT CZavuPropertySheet::OnRestyleButtons(WPARAM onlyBackArrow, LPARAM) {
    // The library's buttons stay owner-drawn by themselves when the default one changes; they only show it anew.
    for (const int id : kButtonIds) {
        auto* const button = dynamic_cast<CZavuButton*>(GetDlgItem(id));
        if (button && (!onlyBackArrow || button == &m_btnBack)) {
            button->Invalidate();
        }
    }
    if (!onlyBackArrow && m_bCaptionInHeader) {
        const CRect band(0, 0, ClientRect().right, m_nGlassHeaderHeight);
        InvalidateRect(&band);
    }
    return 0;
}

// ---- painting ----

BOOL CZavuPropertySheet::OnEraseBkgnd(CDC* dc) {
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    BOOL isFilled = TRUE;
    if (m_bBackstage) {
        look.OnEraseDialogBackground(dc, this, ClientRect());
        DrawPageImage(dc, this);
    } else if (!IsVisualManagerStyle() || !look.OnFillDialogBackground(dc, this, ClientRect())) {
        isFilled = CPropertySheet::OnEraseBkgnd(dc);
    }
    const CZavuSavedDC saved(dc);
    DrawFrameLines(dc);
    DrawWizardSeparator(dc);
    DrawGlassHeader(dc);
    return isFilled;
}

void CZavuPropertySheet::DrawFrameLines(CDC* dc) {
    if (!m_bPageFrameLine || !GetActivePage()) {
        return;
    }
    const COLORREF color = GlobalData().clrBarShadow;
    const int y = PageArea().bottom + 1;
    CZavuDrawManager(*dc).DrawLine(0, y, ClientRect().right, y, color);
    if (m_wndTree.m_hWnd) {
        CRect frame = RectOf(m_wndTree);
        frame.InflateRect(1, 1);
        dc->Draw3dRect(&frame, color, color);
    }
}

void CZavuPropertySheet::DrawEtchedLine(CDC* dc, int left, int right, int y) const {
    const CZavuGlobalData& data = GlobalData();
    CZavuDrawManager draw(*dc);
    draw.DrawLine(left, y, right, y, IsVisualManagerStyle() ? data.clrBarShadow : data.clrBtnShadow);
    draw.DrawLine(left, y + 1, right, y + 1, IsVisualManagerStyle() ? data.clrBarHilite : data.clrBtnHilite);
}

void CZavuPropertySheet::DrawWizardSeparator(CDC* dc) {
    if (!IsWizard() || m_nHeaderHeight + m_nGlassHeaderHeight <= 0 || !GetActivePage()) {
        return;
    }
    const CRect page = PageArea();
    if (!IsVisualManagerStyle() && !GlobalData().IsHighContrast() && m_nGlassHeaderHeight > 0) {
        dc->FillSolidRect(0, 0, page.right, page.bottom, RGB(255, 255, 255));
    }
    DrawEtchedLine(dc, page.left, page.right, page.bottom);
}

void CZavuPropertySheet::DrawGlassHeader(CDC* dc) {
    if (m_nGlassHeaderHeight <= 0) {
        return;
    }
    CRect band(0, 0, ClientRect().right, m_nGlassHeaderHeight);
    BOOL drawsLine = TRUE;
    if (IsVisualManagerStyle()) {
        CZavuVisualManager::GetInstance()->OnFillPropertySheetHeader(dc, this, band, drawsLine);
    } else {
        dc->FillRect(&band, &GlobalData().brBtnFace);
    }
    if (drawsLine) {
        // Inside the band, since the page begins right below it.
        DrawEtchedLine(dc, band.left, band.right, band.bottom - 2);
    }
    if (m_nHeaderHeight > 1 && m_bCaptionInHeader && m_btnBack.m_hWnd) {
        band.left = RectOf(m_btnBack).right + GlobalData().Scale(4);
        OnDrawPageHeader(dc, GetActiveIndex(), band);
    }
}

void CZavuPropertySheet::DrawPageImage(CDC* dc, CWnd* window) {
    const auto* const page = dynamic_cast<CZavuPropertyPage*>(GetActivePage());
    if (page && page->m_Impl.m_pPicture && !page->m_Impl.m_rectPicture.IsRectEmpty()) {
        CRect place = page->m_Impl.m_rectPicture;
        page->MapWindowPoints(window, &place);
        page->m_Impl.m_pPicture->DrawInRect(dc, place, 0);
    }
}

void CZavuPropertySheet::OnPaint() {
    if (!IsPageTransitionRunning()) {
        Default();
        return;
    }
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    CPaintDC target(this);
    CZavuMemDC buffer(target, m_rectPages);
    CDC* const dc = &buffer.GetDC();
    if (m_bBackstage) {
        look.OnEraseDialogBackground(dc, nullptr, m_rectPages);
    } else if (!IsVisualManagerStyle() || !look.OnFillDialogBackground(dc, this, m_rectPages)) {
        dc->FillRect(&m_rectPages, &GlobalData().brBarFace);
    }
    DrawPageTransition(dc, buffer.IsMemDC());
}

HBRUSH CZavuPropertySheet::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH brush = m_bCaptionInHeader || IsVisualManagerStyle() ? m_Impl.OnCtlColor(dc, control, kind) : nullptr;
    return brush ? brush : CPropertySheet::OnCtlColor(dc, control, kind);
}
