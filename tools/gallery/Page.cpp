/*
 * Lays out controls in rows and keeps them together with their click handlers. Sizes are counted
 * at a resolution of 96: Place hands out the next rectangle, scaled to pixels, and moves the
 * cursor on; Keep then takes over the finished control and moves the id on. OnCommand finds the
 * handler by that id.
 */
#include "tools/gallery/Page.h"

#include <algorithm>

#include "platform/app/controls/Static.h"
#include "platform/controls/StandardControls.h"

namespace gallery {

int Page::Scaled(int size) {
    constexpr int kStandardResolution = 96;
    return ::MulDiv(size, ::GetScreenResolution(), kStandardResolution);
}

BOOL Page::Create(CWnd* parent, const CRect& place, UINT id) {
    controls::RegisterStandardControls();
    const LPCTSTR look = AfxRegisterWndClass(0, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    return CreateEx(WS_EX_CONTROLPARENT, look, nullptr, WS_CHILD | WS_VISIBLE, place, parent, id);
}

void Page::Heading(LPCTSTR text) {
    constexpr int kHeight = 18;
    NextRow();
    if (row_ > kMargin) {
        row_ += kGap;
    }
    auto& title = Add<CStatic>(text, kSize.cx - 2 * kMargin, kHeight, SS_NOPREFIX);
    LOGFONT font{};
    ::GetObject(::GetStockObject(DEFAULT_GUI_FONT), sizeof font, &font);
    font.lfWeight = FW_BOLD;
    // SetFont does not take the font over, so the page owns it; `belongings_` is declared before
    // `controls_` and so outlives the title.
    auto& bold = Own<CFont>();
    bold.CreateFontIndirect(&font);
    title.SetFont(&bold);
    NextRow();
}

void Page::NextRow() {
    // An empty row takes no height, so a second call in succession adds no gap.
    if (rowHeight_ > 0) {
        row_ += rowHeight_ + kGap;
    }
    column_ = kMargin;
    rowHeight_ = 0;
}

void Page::Label(LPCTSTR text, int width) {
    constexpr int kHeight = 23;
    Add<CStatic>(text, width, kHeight, SS_CENTERIMAGE);
}

CRect Page::Place(int width, int height) {
    // The first control of a row never wraps, however wide it is. At column 700 a width of 120
    // would reach 820, past 804, and goes to the next row.
    if (column_ > kMargin && column_ + width > kSize.cx - kMargin) {
        NextRow();
    }
    const CRect place(Scaled(column_), Scaled(row_), Scaled(column_ + width), Scaled(row_ + height));
    column_ += width + kGap;
    rowHeight_ = std::max(rowHeight_, height);
    return place;
}

void Page::Keep(std::unique_ptr<CWnd> control) {
    control->SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(::GetStockObject(DEFAULT_GUI_FONT)), TRUE);
    controls_.push_back(std::move(control));
    ++nextId_;
}

void Page::OnClick(const CWnd& control, std::function<void()> action) {
    actions_.emplace_back(control.GetDlgCtrlID(), std::move(action));
}

BOOL Page::OnCommand(WPARAM wParam, LPARAM lParam) {
    constexpr int kClicked = 0;
    const auto action = std::ranges::find(actions_, LOWORD(wParam), &decltype(actions_)::value_type::first);
    // Other notifications, such as a change in an edit, carry a code other than 0 and go to the
    // base class.
    if (HIWORD(wParam) != kClicked || action == actions_.end()) {
        return CWnd::OnCommand(wParam, lParam);
    }
    action->second();
    return TRUE;
}

}  // namespace gallery
