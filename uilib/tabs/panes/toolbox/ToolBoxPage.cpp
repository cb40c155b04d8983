/*
 * Keeps a page's tools, places them in rows, draws them and turns mouse, keyboard and screen
 * reader input into a selection. Changes only mark the placement as stale; PlaceTools makes up for
 * it when the page is painted or a tool is looked up, so a tool's rectangle should be read after
 * one of these. Rows are shifted either by whole rows, in m_nScrollPosition, or by the pixels that
 * the host cuts off, in m_nVertOffset, which wins when it is positive. SetSelectedTool changes the
 * selection quietly, while SelectTool also tells the host, whichever of the two kinds it is.
 */
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/toolbox/ToolBox.h"
#include "uilib/tabs/panes/toolbox/ToolBoxEx.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"

IMPLEMENT_DYNCREATE(CZavuToolBoxPage, CZavuControlBar)

BEGIN_MESSAGE_MAP(CZavuToolBoxPage, CZavuControlBar)
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_CANCELMODE()
ON_WM_CONTEXTMENU()
ON_WM_SYSCOLORCHANGE()
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedTipText)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
END_MESSAGE_MAP()

namespace {

// Tested as a bit of `types` in OnUpdateToolTips.
constexpr UINT kToolTipType = 0x80;
/// Above the first row and below the last.
constexpr int kMargin = 4;
// Added once to the width and once to the height of an image, before scaling.
constexpr int kGridPadding = 12;
// Added to the taller of image and text, before scaling.
constexpr int kListPadding = 4;
constexpr LPCTSTR kPageDescription = u"Toolbox Page";

}  // namespace

CZavuToolBoxPage* CZavuToolBoxPage::CreateIn(CWnd* parent, LPCTSTR name, UINT id) {
    // It deletes itself also when its window cannot be made.
    auto* const page = new CZavuToolBoxPage;
    if (!page->Create(nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, CRect(), parent, id)) {
        return nullptr;
    }
    page->SetWindowText(name);
    // Called directly, so that the tooltip control can be there before the first tool is added.
    page->OnUpdateToolTips(kToolTipType, 0);
    return page;
}

void CZavuToolBoxPage::OnDestroy() {
    // Goes before the base handles the message, while the page's window still exists.
    CZavuToolTipManager::DeleteToolTip(m_pToolTip);
    CZavuControlBar::OnDestroy();
}

// ---- tools ----

BOOL CZavuToolBoxPage::SetImages(UINT bitmapId, CSize imageSize) {
    // Id and size are kept even if loading fails. The size stays unscaled; GetDrawnImageSize
    // scales it at each use.
    m_nImagesId = bitmapId;
    m_sizeImage = imageSize;
    m_Images.Clear();
    m_Images.SetImageSize(imageSize);
    const BOOL isLoaded = m_Images.LoadFromResourceId(bitmapId);
    // The cells depend on the image size, so a new strip moves the tools and may change the height
    // the page needs.
    OnToolsChanged();
    return isLoaded;
}

void CZavuToolBoxPage::OnSysColorChange() {
    Default();
    // 0 means that no strip has been set.
    if (m_nImagesId != 0) {
        m_Images.OnSysColorChange();
        Invalidate();
    }
}

CSize CZavuToolBoxPage::GetDrawnImageSize() const {
    return {GlobalData().ScaleRounded(m_sizeImage.cx), GlobalData().ScaleRounded(m_sizeImage.cy)};
}

int CZavuToolBoxPage::AddTool(LPCTSTR label, int image) {
    // Ids are one above the index, so the first tool has id 1 and index 0.
    const int id = GetToolCount() + 1;
    m_Tools.push_back(std::make_unique<CZavuToolBoxButton>(*this, label, image, id));
    if (m_pToolTip) {
        // The tool has no place yet. PlaceTools hands its rectangle to the tooltip later, once it
        // differs from the empty one.
        const CRect nowhere;
        m_pToolTip->AddTool(this, LPSTR_TEXTCALLBACK, &nowhere, static_cast<UINT_PTR>(id));
    }
    OnToolsChanged();
    return id - 1;
}

CZavuToolBoxButton* CZavuToolBoxPage::GetTool(int index) const {
    // Callers read m_rect from the result, so an outstanding placement is done first. They also
    // use the null for an index such as -1 as their range test.
    PlaceTools();
    return ItemOf(m_Tools, index);
}

CZavuToolBoxButton* CZavuToolBoxPage::FindToolByID(int id) const {
    PlaceTools();
    const auto found = std::ranges::find_if(m_Tools, [id](const auto& tool) { return tool->m_nID == id; });
    return found != m_Tools.end() ? found->get() : nullptr;
}

void CZavuToolBoxPage::SetMode(int mode) {
    m_nMode = mode;
    OnToolsChanged();
}

void CZavuToolBoxPage::OnToolsChanged() {
    // The page goes first, then the toolbox around it, since the height that the page needs may
    // have changed.
    RecalcLayout();
    if (m_pToolBoxEx) {
        m_pToolBoxEx->RecalcLayout();
    }
}

BOOL CZavuToolBoxPage::SetSelectedTool(int index) {
    if (index >= GetToolCount()) {
        return FALSE;
    }
    // Anything below -1 counts as -1, which clears the selection; an index past the end was
    // refused above and changes nothing.
    const int former = std::exchange(m_nSelected, std::max(index, -1));
    // Going from 2 to 5 clears and redraws tool 2, then marks and redraws tool 5. Choosing the
    // same tool again redraws nothing, and -1 has no tool to mark.
    for (const int changed : {former, m_nSelected}) {
        if (GetTool(changed) && former != m_nSelected) {
            GetTool(changed)->m_bSelected = changed == m_nSelected;
            RedrawTool(changed);
        }
    }
    return TRUE;
}

BOOL CZavuToolBoxPage::SelectTool(int index) {
    // A click beside the tools arrives as -1: it leaves the selection alone and the host is not
    // told.
    if (!GetTool(index)) {
        return FALSE;
    }
    // The page is up to date before the host hears of it, so code in OnClickTool can already read
    // the new selection.
    SetSelectedTool(index);
    if (m_pToolBox) {
        m_pToolBox->OnClickTool(m_pToolBox->GetPageNumber(this), index);
    } else if (m_pToolBoxEx) {
        m_pToolBoxEx->OnClickTool(m_pToolBoxEx->GetPageNumber(this), index);
    }
    return TRUE;
}

void CZavuToolBoxPage::HighlightTool(int index) {
    m_nHot = GetTool(index) ? index : -1;
    for (int each = 0; each < GetToolCount(); ++each) {
        // The exchange yields the former state, so just the tools whose state changes are redrawn.
        if (std::exchange(GetTool(each)->m_bHot, each == index) != (each == index)) {
            RedrawTool(each);
        }
    }
}

void CZavuToolBoxPage::RedrawTool(int index) {
    if (m_hWnd && GetTool(index)) {
        // Painted at once, unlike after LayoutTools, which only invalidates.
        RedrawWindow(&GetTool(index)->m_rect, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}

// ---- layout ----

CSize CZavuToolBoxPage::GetCellSize() const {
    if (IsGrid()) {
        // An image of 16 by 16 gives a cell of 28 by 28 at 100 %.
        return GetDrawnImageSize() + CSize(GlobalData().Scale(kGridPadding), GlobalData().Scale(kGridPadding));
    }
    CRect client;
    GetClientRect(&client);
    // A row is as wide as the page. With images 16 high and text 15 high it is 16 + 4 = 20 high at
    // 100 %.
    return {client.Width(),
            std::max<int>(GetDrawnImageSize().cy, GlobalData().nTextHeightHorz) + GlobalData().Scale(kListPadding)};
}

int CZavuToolBoxPage::GetColumnCount() const {
    CRect client;
    GetClientRect(&client);
    // A grid 100 wide with cells of 28 has 3 columns. One narrower than a cell has 0, so whoever
    // divides by the result must guard against that.
    return IsGrid() ? client.Width() / GetCellSize().cx : 1;
}

int CZavuToolBoxPage::GetRequiredHeight() const {
    const int columns = GetColumnCount();
    // Rounded up: 10 tools in 3 columns take (10 + 2) / 3 = 4 rows, which with cells 28 high and
    // both margins need 4 * 28 + 8 = 120 pixels. Without a column just the margins remain.
    const int rows = columns > 0 ? (GetToolCount() + columns - 1) / columns : 0;
    return rows * GetCellSize().cy + 2 * GlobalData().Scale(kMargin);
}

int CZavuToolBoxPage::GetTopOfRows() const {
    // Negative once the first row has moved out: scrolled by 2 rows of 20, the rows start at 4 -
    // 40 = -36. With 30 pixels cut off they start at -26.
    return GlobalData().Scale(kMargin) - (m_nVertOffset > 0 ? m_nVertOffset : m_nScrollPosition * GetCellSize().cy);
}

int CZavuToolBoxPage::GetRowsBelow() const {
    if (!m_hWnd) {
        return 0;
    }
    CRect client;
    GetClientRect(&client);
    // A row that ends at the window's edge counts as below it.
    const int seen = std::max<int>(0, client.bottom - GetTopOfRows() - 1) / GetCellSize().cy;
    const int columns = std::max(GetColumnCount(), 1);
    return std::max(0, (GetToolCount() + columns - 1) / columns - seen);
}

void CZavuToolBoxPage::LayoutTools() {
    // Without a window there is no client area to place tools in; the placement is left to a later
    // call.
    if (m_hWnd) {
        m_bPlaced = false;
        Invalidate();
    }
}

void CZavuToolBoxPage::PlaceTools() const {
    // The flag is set before the work is done, so a second call returns at once until LayoutTools
    // clears it.
    if (!m_hWnd || std::exchange(m_bPlaced, true)) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    const CSize cell = GetCellSize();
    const int columns = std::max(GetColumnCount(), 1);
    const int top = GetTopOfRows();
    for (int index = 0; index < GetToolCount(); ++index) {
        // In 3 columns, tool 7 lands in column 7 % 3 = 1 and row 7 / 3 = 2.
        const CRect place(CPoint(index % columns * cell.cx, top + index / columns * cell.cy), cell);
        // With an offset, a row that is partly cut off at the top keeps its place, as the host
        // cuts by pixels. When scrolling by rows, a row must fit completely.
        const bool isOutOfView = (m_nVertOffset > 0 ? place.bottom : place.top) < 0 || place.bottom > client.bottom;
        CZavuToolBoxButton& tool = *m_Tools[static_cast<std::size_t>(index)];
        // An empty rectangle marks a tool out of view: no point hits it, and ScrollIntoView takes
        // it as the sign to scroll.
        const CRect former = std::exchange(tool.m_rect, isOutOfView ? CRect() : place);
        // The tooltip control is told of real changes only, which spares a call for each tool that
        // stays where it was.
        if (m_pToolTip && tool.m_rect != former) {
            m_pToolTip->SetToolRect(const_cast<CZavuToolBoxPage*>(this), static_cast<UINT_PTR>(tool.m_nID),
                                    &tool.m_rect);
        }
    }
}

void CZavuToolBoxPage::RecalcLayout() {
    if (m_nVertOffset <= 0) {
        m_nScrollPosition = 0;
    }
    LayoutTools();
    // The scroll buttons of the toolbox belong to its active page, so a change in another page
    // leaves them alone.
    if (m_pToolBox && m_pToolBox->GetPage(m_pToolBox->GetActivePage()) == this) {
        m_pToolBox->UpdateScrollButtons();
    }
}

void CZavuToolBoxPage::OnSize(UINT kind, int width, int height) {
    CZavuControlBar::OnSize(kind, width, height);
    RecalcLayout();
}

void CZavuToolBoxPage::SetVertOffset(int pixels) {
    m_nVertOffset = pixels;
    // Not RecalcLayout, which would also reset the scroll position when the offset is 0.
    LayoutTools();
}

bool CZavuToolBoxPage::ScrollRow(bool down) {
    // The position moves by one row at a time and stays between 0 and the last row that still has
    // something below it.
    if (down ? GetRowsBelow() == 0 : m_nScrollPosition == 0) {
        return false;
    }
    m_nScrollPosition += down ? 1 : -1;
    LayoutTools();
    return true;
}

BOOL CZavuToolBoxPage::OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) {
    // Negative when the movement goes up, which brings later rows into view. A pan of -50 with
    // rows of 20 makes 2 steps.
    const int distance = to.y - from.y;
    const int rows = m_pToolBox ? std::abs(distance) / GetCellSize().cy : 0;
    for (int row = 0; row < rows; ++row) {
        if (distance < 0 ? GetRowsBelow() == 0 : m_nScrollPosition == 0) {
            // At the end of the rows the whole distance is reported, not just the part that was
            // left over.
            overPan.cy = distance;
            break;
        }
        m_pToolBox->OnScroll(distance < 0);
    }
    // TRUE also when the page was at its end from the start; FALSE for less than one row, or
    // without a CZavuToolBox as host.
    return rows > 0;
}

void CZavuToolBoxPage::DoPaint(CDC* target) {
    // The tools draw at their rectangles, which may be stale since the last change.
    PlaceTools();
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    CRect client;
    GetClientRect(&client);
    CZavuMemDC buffer(*target, this);
    CDC* const dc = &buffer.GetDC();
    // Destroyed after the image pass but before the buffer, so the font and colours chosen below
    // are put back while the context still exists.
    const CZavuSavedDC saved(dc);
    look.OnFillBarBackground(dc, this, client, client, FALSE);
    const CZavuImagePass pass(&m_Images, GetDrawnImageSize(), look.GetImageDrawStateOption());
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(GlobalData().clrWindowText);
    dc->SelectObject(&GlobalData().fontRegular);
    for (const auto& tool : m_Tools) {
        tool->OnDraw(dc);
    }
}

// ---- mouse and keys ----

int CZavuToolBoxPage::HitTest(CPoint point) const {
    CPoint screen = point;
    ClientToScreen(&screen);
    // Asked of the system, since the rectangles know nothing of other windows on top.
    if (::WindowFromPoint(screen) != m_hWnd) {
        return -1;
    }
    PlaceTools();
    const auto hit = std::ranges::find_if(m_Tools, [&](const auto& tool) { return tool->m_rect.PtInRect(point); });
    return hit != m_Tools.end() ? static_cast<int>(hit - m_Tools.begin()) : -1;
}

void CZavuToolBoxPage::OnMouseMove(UINT keys, CPoint point) {
    CZavuControlBar::OnMouseMove(keys, point);
    const int hot = HitTest(point);
    // HighlightTool goes through all tools, so it is spared while the mouse stays on the same one.
    if (hot != m_nHot) {
        HighlightTool(hot);
    }
    // Without a hot tool there is nothing to clear when the mouse leaves.
    if (hot >= 0) {
        TrackMouseLeave(this);
    }
}

void CZavuToolBoxPage::OnMouseLeave() {
    HighlightTool(-1);
    CZavuControlBar::OnMouseLeave();
}

void CZavuToolBoxPage::OnCancelMode() {
    HighlightTool(-1);
    CZavuControlBar::OnCancelMode();
}

void CZavuToolBoxPage::OnLButtonDown(UINT, CPoint point) {
    Default();
    PressTool(HitTest(point));
}

/// The arrows go on from there.
BOOL CZavuToolBoxPage::PressTool(int index) {
    if (!windows::FocusByPress(*this, *this)) {
        return FALSE;
    }
    // Clears the hot look first, so that the tool is not drawn hot and selected at once.
    HighlightTool(-1);
    return SelectTool(index);
}

void CZavuToolBoxPage::OnContextMenu(CWnd* window, CPoint screen) {
    HighlightTool(-1);
    CPoint place = screen;
    if (screen == CPoint(-1, -1)) {
        // From the keyboard it is the menu of the selected tool.
        const CZavuToolBoxButton* const selected = GetTool(m_nSelected);
        // Without a selected tool the menu opens at the page's top left corner.
        place = selected ? selected->m_rect.CenterPoint() : CPoint();
        ClientToScreen(&place);
    } else {
        CPoint point = screen;
        ScreenToClient(&point);
        // A right click selects without a command to the owner. Beside the tools it clears the
        // selection, and the host is asked with -1.
        SetSelectedTool(HitTest(point));
    }
    const bool isShown = m_pToolBox ? m_pToolBox->OnShowToolboxMenu(place, this, m_nSelected)
                                    : m_pToolBoxEx && m_pToolBoxEx->OnShowToolboxMenu(place, this, m_nSelected);
    if (!isShown) {
        CZavuControlBar::OnContextMenu(window, screen);
    }
}

BOOL CZavuToolBoxPage::PreTranslateMessage(MSG* message) {
    // The tooltip sees the message first, before one of the steps below can swallow it.
    RelayInputToToolTip(m_pToolTip, message);
    auto* const tabs = dynamic_cast<CZavuOutlookWnd*>(GetParent());
    // A surrounding tab window comes before the page's own keys, so a key that it uses does not
    // move the selection.
    if (tabs && (tabs->IsLatePress(*message) || tabs->TranslatePageKey(*message))) {
        return TRUE;
    }
    return (message->message == WM_KEYDOWN && !windows::IsSpent(*message) && TranslateKey(message->wParam)) ||
           CZavuBaseControlBar::PreTranslateMessage(message);
}

bool CZavuToolBoxPage::TranslateKey(WPARAM key) {
    int step = 0;
    // Left and Right are mapped to the reading direction here, so that below -1 means the previous
    // tool and 1 the next.
    switch (InReadingDirection(*this, static_cast<UINT>(key))) {
        case VK_RETURN:
        case VK_SPACE:
            // With nothing selected this is false, and the key goes on to the base class.
            return SelectTool(m_nSelected);
        case VK_UP:
            step = -GetColumnCount();
            break;
        case VK_DOWN:
            step = GetColumnCount();
            break;
        case VK_LEFT:
            step = -1;
            break;
        case VK_RIGHT:
            step = 1;
            break;
        default:
            return false;
    }
    // The first arrow key selects tool 0, whatever its direction. After that, Down in 3 columns
    // goes from 4 to 7; with only 6 tools there is no 7 and the selection stays.
    const int next = m_nSelected < 0 ? 0 : m_nSelected + step;
    if (GetTool(next)) {
        // Moves the selection without telling the host; that waits for Enter or Space.
        SetSelectedTool(next);
        ScrollIntoView(next);
        NotifyAccessibilityFocus(next);
    }
    // True even when the selection could not move, so an arrow key at the edge goes no further.
    return true;
}

void CZavuToolBoxPage::ScrollIntoView(int index) {
    const int row = index / std::max(GetColumnCount(), 1);
    if (m_pToolBoxEx) {
        const CSize cell = GetCellSize();
        // The position is that in the whole page, margin included: row 2 with cells 20 high starts
        // at 4 + 40 = 44.
        m_pToolBoxEx->ScrollToPart(*this, GlobalData().Scale(kMargin) + row * cell.cy, cell.cy);
    }
    // GetTool places the tools anew after each step, so the emptiness of the rectangle is current.
    // The loop also ends at the tool's own row, or when a step has not moved the page.
    for (int former = -1; m_pToolBox && GetTool(index)->m_rect.IsRectEmpty() && m_nScrollPosition != row &&
                          m_nScrollPosition != former;) {
        former = m_nScrollPosition;
        m_pToolBox->OnScroll(row > m_nScrollPosition);
    }
}

// ---- tooltips ----

LRESULT CZavuToolBoxPage::OnUpdateToolTips(WPARAM types, LPARAM) {
    if ((types & kToolTipType) && CZavuToolTipManager::CreateToolTip(m_pToolTip, this, kToolTipType)) {
        for (const auto& tool : m_Tools) {
            // A newly made control knows no tools. They are registered with their present
            // rectangles, because PlaceTools passes on later changes only.
            m_pToolTip->AddTool(this, LPSTR_TEXTCALLBACK, &tool->m_rect, static_cast<UINT_PTR>(tool->m_nID));
        }
    }
    return 0;
}

BOOL CZavuToolBoxPage::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    // A list shows the labels itself.
    if (!IsGrid() || !m_pToolTip || header->hwndFrom != m_pToolTip->m_hWnd || CZavuPopupMenus::GetActiveMenu()) {
        return FALSE;
    }
    // The tip carries the id given in AddTool, not the index.
    const CZavuToolBoxButton* const tool = FindToolByID(static_cast<int>(header->idFrom));
    return tool && CZavuCaptionButtons::AnswerToolTip(header, tool->m_strLabel);
}

// ---- screen readers ----

BOOL CZavuToolBoxPage::OnSetAccData(LONG child) {
    // Child numbers start at 1; 0 stands for the page itself, finds no tool and ends in FALSE.
    const CZavuToolBoxButton* const tool = GetAccTool(child);
    if (!tool) {
        return FALSE;
    }
    m_AccData.name = tool->m_strLabel;
    m_AccData.description = u"Toolbox Item";
    m_AccData.defaultAction = u"Double-click";
    m_AccData.role = ROLE_SYSTEM_LISTITEM;
    m_AccData.state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE |
                      (tool->m_bSelected ? STATE_SYSTEM_SELECTED : 0) |
                      (tool->m_bSelected && ::GetFocus() == m_hWnd ? STATE_SYSTEM_FOCUSED : 0);
    m_AccData.isHit = TRUE;
    m_AccData.location = tool->m_rect;
    // Tools are placed in client coordinates, while screen readers expect those of the screen.
    ClientToScreen(&m_AccData.location);
    return TRUE;
}

HRESULT CZavuToolBoxPage::get_accParent(IDispatch** parent) {
    // The cast gives both branches a common type, as the two hosts are different classes.
    return AnswerWindow(m_pToolBoxEx ? static_cast<CWnd*>(m_pToolBoxEx) : m_pToolBox, OBJID_WINDOW, parent);
}

HRESULT CZavuToolBoxPage::get_accFocus(VARIANT* child) {
    // Without a selection -1 + 1 = 0, which is CHILDID_SELF: the page itself has the focus.
    return ::GetFocus() == m_hWnd ? AnswerNumber(m_nSelected + 1, child) : CZavuControlBar::get_accFocus(child);
}

HRESULT CZavuToolBoxPage::get_accChildCount(LONG* count) {
    return AnswerCount(GetToolCount(), count);
}

HRESULT CZavuToolBoxPage::get_accName(VARIANT child, BSTR* name) {
    // The fixed text serves only a page that has no window.
    return IsNumbered(child) || m_hWnd ? CZavuControlBar::get_accName(child, name) : AnswerName(kPageDescription, name);
}

HRESULT CZavuToolBoxPage::get_accDescription(VARIANT child, BSTR* description) {
    return IsNumbered(child) ? CZavuControlBar::get_accDescription(child, description)
                             : AnswerName(kPageDescription, description);
}

HRESULT CZavuToolBoxPage::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? CZavuControlBar::get_accRole(child, role) : AnswerNumber(ROLE_SYSTEM_LIST, role);
}

HRESULT CZavuToolBoxPage::get_accState(VARIANT child, VARIANT* state) {
    // A visible page reports no state flags of its own; a hidden one leaves the answer to the base
    // class.
    return IsNumbered(child) || !IsWindowVisible() ? CZavuControlBar::get_accState(child, state)
                                                   : AnswerNumber(0, state);
}

HRESULT CZavuToolBoxPage::accSelect(LONG flags, VARIANT child) {
    // Flags that only extend or remove a selection are refused with S_FALSE, as at most one tool
    // is selected.
    const bool selects =
        IsNumbered(child) && GetAccTool(child.lVal) && (flags & (SELFLAG_TAKEFOCUS | SELFLAG_TAKESELECTION));
    return selects && SetSelectedTool(child.lVal - 1) ? S_OK : S_FALSE;
}

HRESULT CZavuToolBoxPage::accHitTest(LONG left, LONG top, VARIANT* child) {
    CPoint point(left, top);
    ScreenToClient(&point);
    // A miss is -1 + 1 = 0, the page itself.
    return AnswerNumber(HitTest(point) + 1, child);
}

HRESULT CZavuToolBoxPage::accDoDefaultAction(VARIANT child) {
    // Takes the same way as a mouse press, focus and host included, whereas accSelect only moves
    // the selection.
    return IsNumbered(child) && GetTool(child.lVal - 1) && PressTool(child.lVal - 1) ? S_OK : S_FALSE;
}
