/*
 * Keeps controls in proportion to a layout area by a linear rule: a place or size is a fixed base
 * plus a percentage of the area's present size. Adding an anchor works the base out from where the
 * control stands at that moment, so the host window, the control and a non-empty area must exist
 * by then. AdjustLayout later evaluates the rule afresh for the anchors and moves the windows in
 * one batch. As nothing is derived from the previous layout, rounding errors do not add up over
 * many sizes.
 */
#include "uilib/controls/dialogs/StaticLayout.h"

#include <algorithm>
#include <cmath>

#include "platform/controls/boxes/ComboBoxMessages.h"
#include "uilib/controls/WindowClass.h"

IMPLEMENT_DYNCREATE(CZavuStaticLayout, CZavuControlsLayout)

namespace {

/// Leaves only the directions that have a share, and the shares that have a direction.
void DropIdleParts(int& directions, CSize& ratio) {
    // The calculations use the shares without looking at the directions, so an unwanted share has
    // to be 0. Both directions with shares of 100 and 0 become Horizontal alone; Horizontal with
    // 100 and 100 keeps only the first share.
    ratio = {directions & CZavuStaticLayout::Horizontal ? ratio.cx : 0,
             directions & CZavuStaticLayout::Vertical ? ratio.cy : 0};
    directions =
        (ratio.cx != 0 ? CZavuStaticLayout::Horizontal : 0) | (ratio.cy != 0 ? CZavuStaticLayout::Vertical : 0);
}

double Share(int percent, int length) {
    return percent * (length / 100.0);
}

/// A control must come back to the very pixel where it was, whatever the rounding of the shares.
int WholePixels(double place) {
    // A place of 20 that comes out as 19.9999999 would otherwise be cut to 19. Floor, unlike a
    // cast alone, also rounds negative places in the same direction.
    constexpr double kRoundingError = 1e-6;
    return static_cast<int>(std::floor(place + kRoundingError));
}

}  // namespace

BOOL CZavuStaticLayout::AddAnchor(UINT id, int moveType, int sizeType, CSize moveRatio, CSize sizeRatio) {
    const HWND control = m_pHostWnd ? ::GetDlgItem(*m_pHostWnd, static_cast<int>(id)) : nullptr;
    return AddAnchorByHandle(control, moveType, sizeType, moveRatio, sizeRatio);
}

BOOL CZavuStaticLayout::AddAnchorByHandle(HWND control, int moveType, int sizeType, CSize moveRatio, CSize sizeRatio) {
    // A null handle fails here too, so AddAnchor needs no test of its own for an unknown id.
    return m_pHostWnd && ::IsChild(*m_pHostWnd, control) &&
           AddAnchorItem({.window = control,
                          .moveType = moveType,
                          .sizeType = sizeType,
                          .moveRatio = moveRatio,
                          .sizeRatio = sizeRatio});
}

BOOL CZavuStaticLayout::FindAnchor(HWND control, XWndItem& item) const {
    const auto found = std::ranges::find(m_anchors, control, &XWndItem::window);
    if (found == m_anchors.end()) {
        return FALSE;
    }
    item = *found;
    return TRUE;
}

BOOL CZavuStaticLayout::AddAnchorItem(XWndItem item) {
    if (XWndItem known; FindAnchor(item.window, known)) {
        return FALSE;
    }
    // The order counts: the control first loses directions it cannot use, then the shares that go
    // with them are cleared, and only then is the base computed from the final shares.
    AdjustAnchorForControl(item);
    DropIdleParts(item.moveType, item.moveRatio);
    DropIdleParts(item.sizeType, item.sizeRatio);
    if (!ComputeAnchorBase(item)) {
        return FALSE;
    }
    m_anchors.push_back(item);
    return TRUE;
}

void CZavuStaticLayout::AdjustAnchorForControl(XWndItem& item) const {
    // The height of a combo box that opens is that of its list.
    const CString windowClass = WindowClassOf(item.window);
    const auto style = static_cast<DWORD>(::GetWindowLong(item.window, GWL_STYLE));
    // CBS_DROPDOWNLIST covers both bits of the combo box type and so serves as the mask. A simple
    // combo box shows its list permanently and may grow in height.
    if ((windowClass.CompareNoCase(u"ComboBox") == 0 || windowClass == u"ComboBoxEx32") &&
        (style & CBS_DROPDOWNLIST) != CBS_SIMPLE) {
        item.sizeType &= ~Vertical;
    }
}

void CZavuStaticLayout::GetControlRect(CRect& rect, HWND control) const {
    ::GetWindowRect(control, &rect);
    CWnd::FromHandle(::GetParent(control))->ScreenToClient(&rect);
}

BOOL CZavuStaticLayout::ComputeAnchorBase(XWndItem& item) const {
    CRect area;
    GetLayoutArea(area);
    if (area.IsRectEmpty()) {
        return FALSE;
    }
    CRect place;
    GetControlRect(place, item.window);
    // A control at 200 in an area 400 wide that moves by 50 percent gets the base 200 - 200 = 0,
    // and stands at 250 once the area is 500 wide. Bases may be negative.
    item.baseX = place.left - area.left - Share(item.moveRatio.cx, area.Width());
    item.baseY = place.top - area.top - Share(item.moveRatio.cy, area.Height());
    item.baseWidth = place.Width() - Share(item.sizeRatio.cx, area.Width());
    item.baseHeight = place.Height() - Share(item.sizeRatio.cy, area.Height());
    return TRUE;
}

UINT CZavuStaticLayout::CalcAnchoredRect(const XWndItem& item, CRect& rect) const {
    CRect area;
    GetLayoutArea(area);
    if (area.IsRectEmpty()) {
        GetControlRect(rect, item.window);
        return SWP_NOMOVE | SWP_NOSIZE;
    }
    rect = CRect(CPoint(area.left + WholePixels(item.baseX + Share(item.moveRatio.cx, area.Width())),
                        area.top + WholePixels(item.baseY + Share(item.moveRatio.cy, area.Height()))),
                 CSize(WholePixels(item.baseWidth + Share(item.sizeRatio.cx, area.Width())),
                       WholePixels(item.baseHeight + Share(item.sizeRatio.cy, area.Height()))));
    // A part without a direction keeps its flag, so the window is not touched there even though
    // rect is filled in.
    return (item.moveType == None ? SWP_NOMOVE : 0) | (item.sizeType == None ? SWP_NOSIZE : 0);
}

void CZavuStaticLayout::AdjustLayout() {
    if (m_anchors.empty()) {
        return;
    }
    HDWP batch = ::BeginDeferWindowPos(static_cast<int>(m_anchors.size()));
    for (const XWndItem& item : m_anchors) {
        CRect rect;
        // A control that has been destroyed meanwhile is treated like one that need not change,
        // and its anchor stays in the list.
        const UINT fixed = ::IsWindow(item.window) ? CalcAnchoredRect(item, rect) : SWP_NOMOVE | SWP_NOSIZE;
        if (fixed != (SWP_NOMOVE | SWP_NOSIZE)) {
            // DeferWindowPos may hand back a different handle, so the batch is taken over from
            // each call.
            batch = ::DeferWindowPos(batch, item.window, nullptr, rect.left, rect.top, rect.Width(), rect.Height(),
                                     fixed | SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOCOPYBITS | SWP_NOOWNERZORDER);
        }
    }
    ::EndDeferWindowPos(batch);
}
