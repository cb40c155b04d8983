#include "platform/app/frames/SplitterWnd.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/KeyOrder.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/controls/common/Face.h"
#include "platform/windows/input/ReadingDirection.h"

IMPLEMENT_DYNAMIC(CSplitterWnd, CWnd)

BEGIN_MESSAGE_MAP(CSplitterWnd, CWnd)
ON_WM_SIZE()
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_SETCURSOR()
ON_WM_LBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_KEYDOWN()
ON_WM_KILLFOCUS()
ON_WM_GETDLGCODE()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
END_MESSAGE_MAP()

namespace {

/// At 100 %.
constexpr int kBarWidth = 6;
constexpr int kKeyStep = 10;
/// What a pane keeps when nobody asked for more, so that it can be found again.
constexpr int kSmallestPane = 20;

int BarWidth() {
    return controls::Scale(kBarWidth);
}

int StartOf(const auto& lanes, int index) {
    int start = 0;
    for (int lane = 0; lane < index; ++lane) {
        start += lanes[static_cast<std::size_t>(lane)].actual + BarWidth();
    }
    return start;
}

/// Each lane gets what it wants as far as there is room, the last one the rest.
void Distribute(auto& lanes, int room) {
    room -= BarWidth() * (static_cast<int>(lanes.size()) - 1);
    int neededBehind = 0;
    for (const auto& lane : lanes) {
        neededBehind += lane.smallest;
    }
    for (auto& lane : lanes) {
        neededBehind -= lane.smallest;
        const int most = std::max(room - neededBehind, 0);
        lane.actual = &lane == &lanes.back() ? std::max(room, 0) : std::clamp(lane.wanted, 0, most);
        room -= lane.actual;
    }
}

}  // namespace

// ---- making ----

BOOL CSplitterWnd::CreateStatic(CWnd* parent, int rows, int columns, DWORD style, UINT id) {
    const Lane lane = {controls::Scale(kSmallestPane), 0, 0};
    m_rows.assign(static_cast<std::size_t>(rows), lane);
    m_columns.assign(static_cast<std::size_t>(columns), lane);
    return CWnd::Create(nullptr, nullptr, style | WS_CLIPCHILDREN, CRect(), parent, id);
}

BOOL CSplitterWnd::CreateView(int row, int column, CRuntimeClass* viewClass, SIZE size, CCreateContext* context) {
    Lane& rowLane = m_rows[static_cast<std::size_t>(row)];
    Lane& columnLane = m_columns[static_cast<std::size_t>(column)];
    rowLane.wanted = std::max<int>(size.cy, rowLane.smallest);
    columnLane.wanted = std::max<int>(size.cx, columnLane.smallest);

    auto* const view = static_cast<CWnd*>(viewClass->CreateObject());
    // A view whose window can't be made has deleted itself.
    if (!view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(CPoint(), size), this,
                      static_cast<UINT>(IdFromRowCol(row, column)), context)) {
        return FALSE;
    }
    RecalcLayout();
    return TRUE;
}

// ---- panes ----

BOOL CSplitterWnd::IsChildPane(CWnd* window, int* row, int* column) const {
    HWND pane = window->m_hWnd;
    while (pane && ::GetParent(pane) != m_hWnd) {
        pane = ::GetParent(pane);
    }
    const int place = pane ? ::GetDlgCtrlID(pane) - static_cast<int>(AFX_IDW_PANE_FIRST) : -1;
    if (place < 0 || place / 16 >= GetRowCount() || place % 16 >= GetColumnCount()) {
        return FALSE;
    }
    if (row) {
        *row = place / 16;
    }
    if (column) {
        *column = place % 16;
    }
    return TRUE;
}

CWnd* CSplitterWnd::GetActivePane(int* row, int* column) const {
    CFrameWnd* const frame = GetParentFrame();
    CWnd* pane = frame ? frame->GetActiveView() : nullptr;
    if (!pane || !IsChildPane(pane, row, column)) {
        pane = GetFocus();
    }
    return pane && IsChildPane(pane, row, column) ? pane : nullptr;
}

void CSplitterWnd::SetActivePane(int row, int column, CWnd* window) {
    CWnd* const pane = window ? window : GetPane(row, column);
    CFrameWnd* const frame = GetParentFrame();
    auto* const view = dynamic_cast<CView*>(pane);
    if (frame && view) {
        frame->SetActiveView(view);
    }
    if (!::IsChild(pane->m_hWnd, ::GetFocus())) {
        pane->SetFocus();
    }
}

void CSplitterWnd::ActivateNext(BOOL previous) {
    int row = 0;
    int column = 0;
    GetActivePane(&row, &column);
    const int count = GetRowCount() * GetColumnCount();
    const int next = (row * GetColumnCount() + column + (previous ? count - 1 : 1)) % count;
    SetActivePane(next / GetColumnCount(), next % GetColumnCount());
}

// ---- sizes ----

void CSplitterWnd::GetRowInfo(int row, int& size, int& smallest) const {
    size = m_rows[static_cast<std::size_t>(row)].actual;
    smallest = m_rows[static_cast<std::size_t>(row)].smallest;
}

void CSplitterWnd::SetRowInfo(int row, int size, int smallest) {
    Lane& lane = m_rows[static_cast<std::size_t>(row)];
    lane.smallest = smallest;
    lane.wanted = size;
}

void CSplitterWnd::GetColumnInfo(int column, int& size, int& smallest) const {
    size = m_columns[static_cast<std::size_t>(column)].actual;
    smallest = m_columns[static_cast<std::size_t>(column)].smallest;
}

void CSplitterWnd::SetColumnInfo(int column, int size, int smallest) {
    Lane& lane = m_columns[static_cast<std::size_t>(column)];
    lane.smallest = smallest;
    lane.wanted = size;
}

void CSplitterWnd::RecalcLayout() {
    CRect client;
    GetClientRect(&client);
    if (client.IsRectEmpty()) {
        return;
    }
    Distribute(m_rows, client.Height());
    Distribute(m_columns, client.Width());
    HDWP batch = ::BeginDeferWindowPos(GetRowCount() * GetColumnCount());
    for (int row = 0; row < GetRowCount(); ++row) {
        for (int column = 0; column < GetColumnCount(); ++column) {
            if (const HWND pane = ::GetDlgItem(m_hWnd, IdFromRowCol(row, column))) {
                batch = ::DeferWindowPos(batch, pane, nullptr, StartOf(m_columns, column), StartOf(m_rows, row),
                                         m_columns[static_cast<std::size_t>(column)].actual,
                                         m_rows[static_cast<std::size_t>(row)].actual, SWP_NOZORDER | SWP_NOACTIVATE);
            }
        }
    }
    ::EndDeferWindowPos(batch);
    Invalidate();
}

void CSplitterWnd::OnSize(UINT kind, int width, int height) {
    CWnd::OnSize(kind, width, height);
    RecalcLayout();
}

// ---- bars ----

CRect CSplitterWnd::BarRect(const Bar& bar) const {
    CRect rect;
    GetClientRect(&rect);
    if (bar.isVertical) {
        rect.left = StartOf(m_columns, bar.index + 1) - BarWidth();
        rect.right = rect.left + BarWidth();
    } else {
        rect.top = StartOf(m_rows, bar.index + 1) - BarWidth();
        rect.bottom = rect.top + BarWidth();
    }
    return rect;
}

std::vector<CSplitterWnd::Bar> CSplitterWnd::Bars() const {
    std::vector<Bar> bars;
    for (int column = 0; column + 1 < GetColumnCount(); ++column) {
        bars.push_back({true, column});
    }
    for (int row = 0; row + 1 < GetRowCount(); ++row) {
        bars.push_back({false, row});
    }
    return bars;
}

CSplitterWnd::Bar CSplitterWnd::HitTest(CPoint point) const {
    for (const Bar& bar : Bars()) {
        if (BarRect(bar).PtInRect(point)) {
            return bar;
        }
    }
    return {};
}

void CSplitterWnd::MoveBar(const Bar& bar, int size) {
    std::vector<Lane>& lanes = LanesOf(bar);
    const auto index = static_cast<std::size_t>(bar.index);
    Lane& before = lanes[index];
    Lane& behind = lanes[index + 1];
    const int both = before.actual + behind.actual;
    const int wanted = std::clamp(size, std::min(before.smallest, both), std::max(both - behind.smallest, 0));
    if (wanted == before.actual) {
        return;
    }
    before.wanted = wanted;
    behind.wanted = both - wanted;
    RecalcLayout();
    // The panes follow the bar while the mouse is still moving.
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_ALLCHILDREN);
}

void CSplitterWnd::BeginTracking(const Bar& bar) {
    tracked_ = bar;
    const std::vector<Lane>& lanes = LanesOf(bar);
    const auto index = static_cast<std::size_t>(bar.index);
    wantedBefore_ = {lanes[index].wanted, lanes[index + 1].wanted};
    InvalidateRect(BarRect(bar));
}

void CSplitterWnd::EndTracking(bool keep) {
    const Bar bar = std::exchange(tracked_, {});
    if (bar.index < 0) {
        return;
    }
    press_.End();
    if (!keep) {
        std::vector<Lane>& lanes = LanesOf(bar);
        const auto index = static_cast<std::size_t>(bar.index);
        std::tie(lanes[index].wanted, lanes[index + 1].wanted) = wantedBefore_;
        RecalcLayout();
    }
    Invalidate();
}

void CSplitterWnd::OnLButtonDown(UINT, CPoint point) {
    const Bar bar = HitTest(point);
    if (bar.index < 0) {
        return;
    }
    const CRect rect = BarRect(bar);
    grip_ = bar.isVertical ? point.x - rect.left : point.y - rect.top;
    press_.Begin(*this);
    BeginTracking(bar);
}

void CSplitterWnd::OnMouseMove(UINT, CPoint point) {
    if (press_ && tracked_.index >= 0) {
        const int start = StartOf(LanesOf(tracked_), tracked_.index);
        MoveBar(tracked_, (tracked_.isVertical ? point.x : point.y) - grip_ - start);
    }
}

void CSplitterWnd::OnLButtonUp(UINT, CPoint) {
    EndTracking(true);
}

void CSplitterWnd::OnCancelMode() {
    EndTracking(false);
}

BOOL CSplitterWnd::OnSetCursor(CWnd* window, UINT hit, UINT message) {
    CPoint point;
    ::GetCursorPos(&point);
    ScreenToClient(&point);
    const Bar bar = HitTest(point);
    if (window != this || bar.index < 0) {
        return CWnd::OnSetCursor(window, hit, message);
    }
    ::SetCursor(::LoadCursor(nullptr, bar.isVertical ? IDC_SIZEWE : IDC_SIZENS));
    return TRUE;
}

// ---- keyboard: F8 goes to the bars, unless a frame has work for it; arrows move them, Enter keeps, Esc puts back ----

BOOL CSplitterWnd::PreTranslateMessage(MSG* message) {
    const bool isPlain = ::GetKeyState(VK_SHIFT) >= 0 && ::GetKeyState(VK_CONTROL) >= 0;
    if (message->message == WM_KEYDOWN && message->wParam == VK_F8 && isPlain && !Bars().empty()) {
        return PreTranslateInFrames(GetParentFrame(), message) || DoKeyboardSplit();
    }
    return CWnd::PreTranslateMessage(message);
}

BOOL CSplitterWnd::DoKeyboardSplit() {
    const std::vector<Bar> bars = Bars();
    if (bars.empty()) {
        return FALSE;
    }
    const auto current = std::ranges::find(bars, tracked_);
    const bool isLast = current == bars.end() || current + 1 == bars.end();
    GiveKeyboardTo(isLast ? bars.front() : *(current + 1));
    return TRUE;
}

void CSplitterWnd::GiveKeyboardTo(const Bar& bar) {
    if (GetFocus() != this) {
        focusBefore_ = ::GetFocus();
        SetFocus();
    }
    EndTracking(true);
    BeginTracking(bar);
    ::NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, FocusedItem() + 1);
}

void CSplitterWnd::OnKeyDown(UINT key, UINT, UINT) {
    if (tracked_.index < 0) {
        return;
    }
    const int size = LanesOf(tracked_)[static_cast<std::size_t>(tracked_.index)].actual;
    const int step = controls::Scale(::GetKeyState(VK_CONTROL) < 0 ? 1 : kKeyStep);
    switch (InReadingDirection(m_hWnd, key)) {
        case VK_LEFT:
        case VK_UP:
            MoveBar(tracked_, size - step);
            break;
        case VK_RIGHT:
        case VK_DOWN:
            MoveBar(tracked_, size + step);
            break;
        case VK_RETURN:
        case VK_ESCAPE:
            EndTracking(key == VK_RETURN);
            ::SetFocus(focusBefore_);
            break;
        default:
            break;
    }
}

UINT CSplitterWnd::OnGetDlgCode() {
    return DLGC_WANTARROWS | DLGC_WANTALLKEYS;
}

void CSplitterWnd::OnKillFocus(CWnd*) {
    EndTracking(true);
}

// ---- painting ----

BOOL CSplitterWnd::OnEraseBkgnd(CDC*) {
    return TRUE;
}

void CSplitterWnd::OnPaint() {
    CPaintDC dc(this);
    for (const Bar& bar : Bars()) {
        OnDrawSplitter(&dc, BarRect(bar), bar.isVertical, bar == tracked_);
    }
}

void CSplitterWnd::OnDrawSplitter(CDC* dc, const CRect& bar, BOOL isVertical, BOOL isActive) {
    const COLORREF face = ::GetSysColor(COLOR_BTNFACE);
    dc->FillSolidRect(&bar, isActive ? controls::Mix(face, ::GetSysColor(COLOR_HIGHLIGHT), 40) : face);
    const COLORREF edge = controls::Mix(face, ::GetSysColor(COLOR_BTNSHADOW), 40);
    if (isVertical) {
        dc->FillSolidRect(bar.left, bar.top, 1, bar.Height(), edge);
        dc->FillSolidRect(bar.right - 1, bar.top, 1, bar.Height(), edge);
    } else {
        dc->FillSolidRect(bar.left, bar.top, bar.Width(), 1, edge);
        dc->FillSolidRect(bar.left, bar.bottom - 1, bar.Width(), 1, edge);
    }
}

// ---- screen readers ----

controls::AccessibleItem CSplitterWnd::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const Bar bar = Bars()[static_cast<std::size_t>(item)];
    CString size;
    size.Format(u"%d", LanesOf(bar)[static_cast<std::size_t>(bar.index)].actual);
    return {.role = ROLE_SYSTEM_SEPARATOR,
            .state = STATE_SYSTEM_FOCUSABLE | (bar == tracked_ ? STATE_SYSTEM_FOCUSED : 0),
            .name = u"Divider",
            .value = size,
            .place = BarRect(bar)};
}

int CSplitterWnd::FocusedItem() const {
    const std::vector<Bar> bars = Bars();
    const auto focused = std::ranges::find(bars, tracked_);
    return focused == bars.end() ? kSelf : static_cast<int>(focused - bars.begin());
}

LRESULT CSplitterWnd::OnGetObject(WPARAM, LPARAM lParam) {
    return lParam == OBJID_CLIENT ? AnswerWithItems(m_hWnd) : Default();
}

// ---- what panes say belongs to the frame ----

BOOL CSplitterWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
    return CWnd::OnCommand(wParam, lParam) || GetParent()->SendMessage(WM_COMMAND, wParam, lParam) != 0;
}

BOOL CSplitterWnd::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
    if (!CWnd::OnNotify(wParam, lParam, result)) {
        *result = GetParent()->SendMessage(WM_NOTIFY, wParam, lParam);
    }
    return TRUE;
}
