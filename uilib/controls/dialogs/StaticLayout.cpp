#include "uilib/controls/dialogs/StaticLayout.h"

#include <algorithm>

#include "platform/controls/boxes/ComboBoxMessages.h"
#include "uilib/controls/WindowClass.h"

IMPLEMENT_DYNCREATE(CZavuStaticLayout, CZavuControlsLayout)

namespace {

constexpr int kPercent = 100;

/// Only the directions that count.
CSize Effective(int directions, CSize ratio) {
    return {directions & CZavuStaticLayout::Horizontal ? ratio.cx : 0,
            directions & CZavuStaticLayout::Vertical ? ratio.cy : 0};
}

/// The height of a combo box that opens is that of its list.
bool HasFixedHeight(HWND control) {
    const CString windowClass = WindowClassOf(control);
    const auto style = static_cast<DWORD>(::GetWindowLong(control, GWL_STYLE));
    return (windowClass.CompareNoCase(u"ComboBox") == 0 || windowClass == u"ComboBoxEx32") &&
           (style & CBS_DROPDOWNLIST) != CBS_SIMPLE;
}

/// In the coordinates in which the control is moved.
CRect PlaceOf(HWND control) {
    CRect place;
    ::GetWindowRect(control, &place);
    CWnd::FromHandle(::GetParent(control))->ScreenToClient(&place);
    return place;
}

}  // namespace

BOOL CZavuStaticLayout::AddAnchor(UINT id, int moveType, int sizeType, CSize moveRatio, CSize sizeRatio) {
    const HWND control = m_pHostWnd ? ::GetDlgItem(*m_pHostWnd, static_cast<int>(id)) : nullptr;
    return AddAnchorByHandle(control, moveType, sizeType, moveRatio, sizeRatio);
}

BOOL CZavuStaticLayout::AddAnchorByHandle(HWND control, int moveType, int sizeType, CSize moveRatio, CSize sizeRatio) {
    CRect area;
    GetLayoutArea(area);
    const bool isKnown = std::ranges::find(anchors_, control, &Anchor::window) != anchors_.end();
    if (!m_pHostWnd || !::IsChild(*m_pHostWnd, control) || isKnown || area.IsRectEmpty()) {
        return FALSE;
    }
    const CSize move = Effective(moveType, moveRatio);
    const CSize size = Effective(HasFixedHeight(control) ? sizeType & ~Vertical : sizeType, sizeRatio);
    const CRect place = PlaceOf(control);
    // Whole numbers: with fractions, a control may come back a pixel away from where it was.
    anchors_.push_back(
        {control,
         move,
         size,
         {place.left * kPercent - move.cx * area.Width(), place.top * kPercent - move.cy * area.Height()},
         {place.Width() * kPercent - size.cx * area.Width(), place.Height() * kPercent - size.cy * area.Height()}});
    return TRUE;
}

void CZavuStaticLayout::AdjustLayout() {
    CRect area;
    GetLayoutArea(area);
    if (area.IsRectEmpty()) {
        return;
    }
    HDWP batch = ::BeginDeferWindowPos(static_cast<int>(anchors_.size()));
    for (const Anchor& anchor : anchors_) {
        const UINT fixed = (anchor.move == CSize() ? SWP_NOMOVE : 0) | (anchor.size == CSize() ? SWP_NOSIZE : 0);
        if (!::IsWindow(anchor.window) || fixed == (SWP_NOMOVE | SWP_NOSIZE)) {
            continue;
        }
        const auto scaled = [](int base, int ratio, int growth) { return (base + ratio * growth) / kPercent; };
        batch =
            ::DeferWindowPos(batch, anchor.window, nullptr, scaled(anchor.basePosition.x, anchor.move.cx, area.Width()),
                             scaled(anchor.basePosition.y, anchor.move.cy, area.Height()),
                             scaled(anchor.baseSize.cx, anchor.size.cx, area.Width()),
                             scaled(anchor.baseSize.cy, anchor.size.cy, area.Height()),
                             fixed | SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOCOPYBITS | SWP_NOOWNERZORDER);
    }
    ::EndDeferWindowPos(batch);
}
