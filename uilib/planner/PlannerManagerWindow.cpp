// The planner as a window: its life, painting, input, tooltips, and its answers to screen readers.

#include <algorithm>

#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/accessibility/ReaderRequests.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/PlannerManagerView.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/views/PlannerViewDay.h"

namespace {

constexpr UINT kScrollBarId = 1;
constexpr UINT kHeaderScrollBarId = 3;
// In the answers below the planner has at most one child, the selected appointment, whatever
// number of appointments it shows. That child has this number, which therefore serves as the child
// count too.
constexpr LONG kSelectedChild = 1;

bool IsSelf(const VARIANT& child) {
    return child.vt == VT_I4 && child.lVal == CHILDID_SELF;
}

// The planner and its child get the same number here, so the child is checked only for its form.
HRESULT AnswerFor(const VARIANT& child, LONG number, VARIANT* answer) {
    return child.vt != VT_I4 && child.lVal != CHILDID_SELF ? E_INVALIDARG : AnswerNumber(number, answer);
}

}  // namespace

// The tooltip may ask under the number of any of its tools, hence the whole range from 0 to
// 0xFFFF. `OnNeedToolTipText` tells by the sender whether the request is its own.
BEGIN_MESSAGE_MAP(CZavuPlannerManagerCtrl, CZavuWnd)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(WM_GETFONT, OnGetFont)
ON_MESSAGE(WM_SETREDRAW, OnSetRedraw)
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_WM_ENABLE()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_WM_SETCURSOR()
ON_WM_LBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_RBUTTONDOWN()
ON_WM_CONTEXTMENU()
ON_WM_MOUSEWHEEL()
ON_WM_VSCROLL()
ON_WM_GETDLGCODE()
ON_WM_KEYDOWN()
ON_WM_CANCELMODE()
ON_WM_CAPTURECHANGED()
ON_WM_TIMER()
ON_WM_TIMECHANGE()
ON_MESSAGE(WM_FINISHTYPING, OnFinishTyping)
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXTW, 0, 0xFFFF, OnNeedToolTipText)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
END_MESSAGE_MAP()

// ---- life ----

BOOL CZavuPlannerManagerCtrl::Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
    return CZavuWnd::Create(GlobalData().RegisterWindowClass(u"ZAVUPlannerManagerCtrl"), u"", style, rect, parent, id);
}

BOOL CZavuPlannerManagerCtrl::PreCreateWindow(CREATESTRUCT& create) {
    create.style |= WS_CLIPCHILDREN;
    // `OnCreate` already works with the current view, so the views must exist before the window
    // does. If they cannot be made, FALSE stops the creation.
    return (m_pCurrentView || CreateViews()) && CZavuWnd::PreCreateWindow(create);
}

int CZavuPlannerManagerCtrl::OnCreate(LPCREATESTRUCT create) {
    if (CZavuWnd::OnCreate(create) == -1) {
        return -1;
    }
    // Both bars start with an empty rectangle and so show nothing until a layout gives them a
    // place.
    m_wndScrollBar.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, CRect(), this, kScrollBarId);
    m_wndHeaderScrollBar.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, CRect(), this, kHeaderScrollBarId);
    m_DropTarget.Register(this);
    CreateToolTip();
    QueryAppointments();
    AdjustLayout(FALSE);
    return 0;
}

// The order counts: a drag and an open text are ended while the view and the window still exist,
// and the base class comes last.
void CZavuPlannerManagerCtrl::OnDestroy() {
    CancelTracking();
    View().StopEditAppointment();
    View().OnDeactivate(this);
    CZavuToolTipManager::DeleteToolTip(m_pToolTip);
    // The count also tells `PreTranslateMessage` and `OnNeedToolTipText` that `m_pToolTip` may be
    // used, so it must be 0 once the tooltip is deleted.
    m_nToolTipCount = 0;
    m_DropTarget.Revoke();
    DropSelection();
    ClearQuery();
    EmptyOwnStorages();
    UpdateCalendarMarks();
    // A view's own method may have led to this call and still be running, so the views are set
    // aside here instead of being destroyed. From here on `m_pCurrentView` is null, which the
    // answers to screen readers check.
    m_RetiredViews = std::exchange(m_pViews, {});
    m_pCurrentView = nullptr;
    CZavuWnd::OnDestroy();
}

void CZavuPlannerManagerCtrl::OnSize(UINT type, int width, int height) {
    CZavuWnd::OnSize(type, width, height);
    AdjustLayout();
}

LRESULT CZavuPlannerManagerCtrl::OnSetFont(WPARAM font, LPARAM) {
    View();
    // The font goes to all the views, while `OnGetFont` reads it from the current one. A view
    // shown later must not come up with another font.
    for (const auto& view : m_pViews) {
        view->SetFont(reinterpret_cast<HFONT>(font));
    }
    return 0;
}

LRESULT CZavuPlannerManagerCtrl::OnGetFont(WPARAM, LPARAM) {
    return reinterpret_cast<LRESULT>(View().GetFont());
}

CScrollBar* CZavuPlannerManagerCtrl::GetScrollBarCtrl(int bar) const {
    // Null for the horizontal bar, and also while the vertical one has no window yet.
    return bar != SB_HORZ && m_wndScrollBar.m_hWnd ? &m_wndScrollBar : nullptr;
}

CScrollBar* CZavuPlannerManagerCtrl::GetHeaderScrollBarCtrl(int bar) const {
    return bar != SB_HORZ && m_wndHeaderScrollBar.m_hWnd ? &m_wndHeaderScrollBar : nullptr;
}

// ---- painting ----

void CZavuPlannerManagerCtrl::Redraw() {
    if (m_hWnd) {
        // While redrawing is paused the window is only marked, so that several changes in a row
        // end in a single painting. Screen readers hear of the new state only when it has been
        // painted at once.
        RedrawWindow(nullptr, nullptr, m_bRedrawPaused ? RDW_INVALIDATE : RDW_INVALIDATE | RDW_UPDATENOW);
        if (!m_bRedrawPaused) {
            TellAccessibleFocus();
        }
    }
}

LRESULT CZavuPlannerManagerCtrl::OnSetRedraw(WPARAM redraw, LPARAM) {
    // The default handling must come first: as long as redrawing is off, Windows ignores an
    // attempt to mark the window.
    const LRESULT result = Default();
    if (redraw) {
        // What has changed meanwhile marked nothing, and `Redraw` leaves out the scroll bars.
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
    }
    return result;
}

void CZavuPlannerManagerCtrl::OnPaint() {
    // The layout must be up to date before anything is drawn. The inner block then ends the
    // painting before the edited appointment is placed, so that no paint DC is open while that
    // happens.
    View().UpdateLayoutIfNeeded();
    {
        CPaintDC dc(this);
        OnDraw(&dc);
    }
    View().PlaceEditedAppointment();  // the place for its text is known now
}

LRESULT CZavuPlannerManagerCtrl::OnPrintClient(WPARAM dc, LPARAM flags) {
    if (flags & PRF_CLIENT) {
        View().UpdateLayoutIfNeeded();
        OnDraw(CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    }
    return 0;
}

CRect CZavuPlannerManagerCtrl::PaintedRect() const {
    CRect rect;
    GetClientRect(&rect);
    // Only the right edge comes from the view, so what lies above, below or to the left of it is
    // painted too. With a client area 500 wide and a view that ends at 483, the strip from 483 on
    // is left out.
    rect.right = View().GetViewRect().right;
    return rect;
}

void CZavuPlannerManagerCtrl::OnDraw(CDC* dc) {
    CZavuMemDC buffer(*dc, PaintedRect());
    // Locals are destroyed in reverse order, so the font object goes while the buffer and its DC
    // are still there. Keep it declared after the buffer.
    const CZavuViewFont font(&buffer.GetDC(), View().GetFont());
    buffer.GetDC().SetBkMode(TRANSPARENT);
    OnDrawPlanner(&buffer.GetDC());
}

void CZavuPlannerManagerCtrl::OnDrawPlanner(CDC* dc) {
    View().OnPaint(dc, PaintedRect());
    // This comes after the view has painted, because the tint lies over the finished picture.
    if (!IsWindowEnabled()) {
        CZavuDrawManager(*dc).HighlightRect(PaintedRect(), 50, CLR_NONE, 0, GlobalData().clrBtnFace);
    }
}

void CZavuPlannerManagerCtrl::OnEnable(BOOL enable) {
    CZavuWnd::OnEnable(enable);
    CancelTracking();
    ApplySettings();
}

// ---- the capture ----

void CZavuPlannerManagerCtrl::StartCapture() {
    // For callers that have no mouse message at hand: the cursor's present place counts as the
    // start.
    const CPoint point = CursorIn(*this);
    StartCapture(point);
}

void CZavuPlannerManagerCtrl::StartCapture(CPoint point) {
    // A second start during a drag would overwrite the point where it began.
    if (m_bCaptured || !m_hWnd) {
        return;
    }
    m_ptCaptureStart = m_ptCaptureCurrent = point;
    View().StartCapture();
    m_press.Begin(m_hWnd);
    // The flag is set last. Until then `CancelTracking` does nothing, so a capture message that
    // arrives during `Begin` cannot end the press that is just starting.
    m_bCaptured = true;
}

void CZavuPlannerManagerCtrl::StopCapture() {
    // The flag is cleared before `End`: giving up the capture sends WM_CAPTURECHANGED, and
    // `CancelTracking` must then find nothing left to undo. It also makes a second call harmless.
    if (std::exchange(m_bCaptured, false)) {
        m_press.End();
        View().StopCapture();
    }
}

/// A resize is undone.
void CZavuPlannerManagerCtrl::CancelTracking() {
    if (m_bCaptured) {
        // The appointment is restored first, while the view still has its capture; `StopCapture`
        // ends that.
        View().RestoreCapturedAppointment();
        StopCapture();
    }
}

void CZavuPlannerManagerCtrl::OnCancelMode() {
    CancelTracking();
    CZavuWnd::OnCancelMode();
}

void CZavuPlannerManagerCtrl::OnCaptureChanged(CWnd* next) {
    if (next != this) {
        CancelTracking();
    }
}

LRESULT CZavuPlannerManagerCtrl::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    // This covers the messages from WM_LBUTTONDBLCLK to WM_MOUSEHWHEEL: the other buttons and both
    // wheels. Moving, pressing and releasing the left button have lower numbers and leave the drag
    // alone. The message is still handled in the usual way afterwards.
    const bool isOtherButton = message > WM_LBUTTONUP && message <= WM_MOUSEHWHEEL;
    if (isOtherButton || (message == WM_KEYDOWN && (wParam == VK_ESCAPE || wParam == VK_CANCEL))) {
        CancelTracking();
    }
    return CZavuWnd::WindowProc(message, wParam, lParam);
}

// ---- the mouse ----

void CZavuPlannerManagerCtrl::WatchDate(const std::function<void()>& step) {
    // Runs a step that may move the dates and reports a change once, however many times they moved
    // in between. Both the date and the start are compared, since either can change alone. The
    // step can also destroy the window, and then nothing is reported.
    const COleDateTime date = GetDate();
    const COleDateTime start = GetDateStart();
    step();
    if (m_hWnd && (GetDate() != date || GetDateStart() != start)) {
        OnDateChanged();
    }
}

BOOL CZavuPlannerManagerCtrl::OnSetCursor(CWnd* window, UINT hitTest, UINT message) {
    // Over a child window, such as a scroll bar, the view is not asked.
    return (window == this && View().OnSetCursor(window, hitTest, message)) ||
           CZavuWnd::OnSetCursor(window, hitTest, message);
}

/// True: the click is used up.
bool CZavuPlannerManagerCtrl::OnCaptionClick(int hit, CPoint point) {
    const bool isIcon = hit == ZAVU_PLANNER_HT_ICON_UP || hit == ZAVU_PLANNER_HT_ICON_DOWN;
    const bool isWeek = hit == ZAVU_PLANNER_HT_WEEK_CAPTION;
    if (!isIcon && !isWeek && hit != ZAVU_PLANNER_HT_DAY_CAPTION) {
        return false;
    }
    // The date is taken before the owner is told, as the owner may change what lies at the point.
    // For a week caption it is the first day of that week: row 2 gives the start date plus 14
    // days.
    const COleDateTime date = isWeek
                                  ? dates::AddDays(GetDateStart(), View().GetWeekFromPoint(point) * dates::kDaysPerWeek)
                                  : View().GetDateFromPoint(point);
    const UINT message = isIcon   ? ZAVU_PLANNER_ICONUPDOWN_CLICK
                         : isWeek ? ZAVU_PLANNER_WEEKCAPTION_CLICK
                                  : ZAVU_PLANNER_DAYCAPTION_CLICK;
    // Only the icons send their hit code, since both share one message; the captions send 0.
    if (Notify(message, isIcon ? hit : 0) != 0) {
        return true;
    }
    // In views with rows of time, an icon scrolls to the hidden appointment and uses up the click.
    // A caption does not, so the press goes on to the view.
    if (IsDayLike(m_Type)) {
        if (isIcon) {
            View().ShowNearestHidden(point, hit == ZAVU_PLANNER_HT_ICON_UP);
        }
        return isIcon;
    }
    {
        // The type and the date change one after the other. The pause keeps the state in between
        // off the screen, and it must end before the `Redraw` below, which would otherwise only
        // mark the window.
        const CZavuScopedValue paused(m_bRedrawPaused, true);
        // In the other views an icon opens its day just as the day's caption does.
        if (!isWeek) {
            SetType(ZAVU_PLANNER_TYPE_DAY);
            SetDate(date);
        } else if (m_bWeekAsDays) {
            // The last day is part of the interval, so a week ends 6 days after its first day.
            SetDateInterval(date, dates::AddDays(date, dates::kDaysPerWeek - 1));
        } else {
            ShowWeek(date);
            OnDateChanged();
        }
    }
    Redraw();
    return true;
}

/// A press is for the appointment that lay under the mouse, also if it ends a text that puts the two in another order.
/// The owner, who hears of the text, may still put another one there: then the pressed one is selected, wherever it is
/// now. False: the press is over.
bool CZavuPlannerManagerCtrl::FocusByPress(CPoint point, int button) {
    // An arrow to hidden appointments may lie on one.
    const bool isOnOne = View().HitTest(point) >= ZAVU_PLANNER_HT_APPOINTMENT;
    CZavuAppointment* const seen = isOnOne ? View().GetAppointmentFromPoint(point) : nullptr;
    // Ending a text may replace or remove appointments, so the pressed one is remembered by its
    // original and looked up again later. The pointer `seen` must not be used after the focus has
    // moved.
    const Original pressed = seen ? OriginalOf(*seen) : Original();
    {
        // Places are kept only for a press on an appointment, and only while the focus moves.
        const CZavuScopedValue keepsPlaces(m_bKeepsPlaces, isOnOne);
        if (!windows::FocusByPress(*this, *this, button)) {
            return false;
        }
    }
    CZavuAppointment* const now = Find(pressed);
    // The press goes on as usual if the appointment is no longer shown or still lies under the
    // mouse. Otherwise the view would act on the wrong one, so the right one is selected and the
    // press ends here.
    if (!IsQueried(now) || now == View().GetAppointmentFromPoint(point)) {
        return true;
    }
    MoveToAppointment(now);
    return false;
}

void CZavuPlannerManagerCtrl::OnLButtonDown(UINT flags, CPoint point) {
    // The hit test comes after the change of focus, which may have moved what lies at the point.
    if (!FocusByPress(point, VK_LBUTTON) || OnCaptionClick(View().HitTest(point), point)) {
        return;
    }
    WatchDate(
        [&] { View().OnLButtonDown(flags, point) ? StartCapture(point) : CZavuWnd::OnLButtonDown(flags, point); });
}

void CZavuPlannerManagerCtrl::OnMouseMove(UINT flags, CPoint point) {
    if (m_bCaptured) {
        // `NeedStartDragDrop` takes no point, so the new one must be stored before it is asked.
        m_ptCaptureCurrent = point;
    }
    if (m_bCaptured && (flags & MK_LBUTTON) && NeedStartDragDrop()) {
        StartDragDrop();
    } else if (!View().OnMouseMove(flags, point)) {
        CZavuWnd::OnMouseMove(flags, point);
    }
}

void CZavuPlannerManagerCtrl::OnLButtonUp(UINT flags, CPoint point) {
    // Both times are read before `StopCapture` ends the view's capture. The braces matter: this
    // form of `std::minmax` returns copies, while the one with two arguments would return
    // references to temporaries that are already gone.
    const auto [first, last] = std::minmax({View().GetCaptureStart(), View().GetCaptureCurrent()});
    // A plain click has the same time at both ends and selects no interval, and neither does a
    // resize.
    const bool wasSelecting = m_bCaptured && dates::IsSet(first) && first != last && !View().IsResizing();
    StopCapture();
    if (!View().OnLButtonUp(flags, point)) {
        CZavuWnd::OnLButtonUp(flags, point);
    }
    if (wasSelecting && m_lsSelectedApps.IsEmpty()) {
        // In views with rows the selection ends with the last second of a row: from 9:00:00 to
        // 9:59:59 is reported as 9:00:00 to 10:00:00. Either end may be the earlier one, as the
        // user can drag backwards.
        const auto [from, to] = std::minmax({GetSelectionStart(), GetSelectionEnd()});
        // Rows and days in the strip end where the next begins.
        IsDayLike(m_Type) ? OnSelectTimeInterval(from, dates::AddSeconds(to, 1)) : OnSelectTimeInterval(first, last);
    }
}

void CZavuPlannerManagerCtrl::OnLButtonDblClk(UINT flags, CPoint point) {
    if (!View().OnLButtonDblClk(flags, point)) {
        CZavuWnd::OnLButtonDblClk(flags, point);
    }
    // The owner hears of the double click whether or not the view has used it.
    Notify(ZAVU_PLANNER_LBUTTONDBLCLK, flags, MAKELPARAM(point.x, point.y));
}

void CZavuPlannerManagerCtrl::OnRButtonDown(UINT flags, CPoint point) {
    if (!FocusByPress(point, VK_RBUTTON)) {
        return;
    }
    WatchDate([&] {
        if (!View().OnRButtonDown(flags, point)) {
            CZavuWnd::OnRButtonDown(flags, point);
        }
    });
}

/// At the selected appointment, else at the selected time; on the screen.
CPoint CZavuPlannerManagerCtrl::KeyboardMenuPoint() const {
    const CRect& view = View().GetViewRect();
    const CZavuAppointment* const appointment = GetSelectedAppointment();
    CRect rect = appointment ? appointment->GetVisibleDrawRect() : CRect();
    // With nothing selected, or the selected appointment out of sight, the day of the selected
    // time is used.
    if (rect.IsRectEmpty()) {
        const CRect day = View().GetDayRect(std::min(GetSelectionStart(), GetSelectionEnd()));
        // A day outside the view keeps its left and right edges but takes the view's height. If
        // the day begins at 100 and the view's top is 40, the menu opens at (100, 40).
        rect = (day & view).IsRectEmpty() ? CRect(day.left, view.top, day.right, view.bottom) : day;
    }
    // Cut to the view only where the two overlap. An appointment in the strip for whole days may
    // lie outside it, and the cut would leave an empty rectangle.
    if (!(rect & view).IsRectEmpty()) {
        rect &= view;
    }
    ClientToScreen(&rect);
    return rect.TopLeft();
}

void CZavuPlannerManagerCtrl::OnContextMenu(CWnd* window, CPoint point) {
    if (const CWnd* const parent = GetParent()) {
        // Windows sends (-1, -1) when the menu is asked for with the keyboard.
        const CPoint place = point == CPoint(-1, -1) ? KeyboardMenuPoint() : point;
        parent->SendMessage(WM_CONTEXTMENU, reinterpret_cast<WPARAM>(window ? window->m_hWnd : m_hWnd),
                            MAKELPARAM(place.x, place.y));
    }
}

BOOL CZavuPlannerManagerCtrl::OnMouseWheel(UINT flags, short delta, CPoint point) {
    BOOL isHandled = FALSE;
    // The view may scroll to other dates here, so the wheel is watched as keys and presses are.
    WatchDate([&] { isHandled = View().OnMouseWheel(flags, delta, point); });
    return isHandled;
}

void CZavuPlannerManagerCtrl::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
    WatchDate([&] { View().OnVScroll(code, position, bar); });
}

// ---- keys and timers ----

/// In a dialog, Tab goes on to the next control after the last appointment; back it goes at once. Escape ends a drag.
UINT CZavuPlannerManagerCtrl::OnGetDlgCode() {
    // Without appointments, or with the last one selected, Tab is not claimed and the dialog moves
    // the focus on.
    const bool isAtEnd = m_arQueryApps.IsEmpty() ||
                         (!m_lsSelectedApps.IsEmpty() && m_lsSelectedApps.GetTail() == *(m_arQueryApps.end() - 1));
    const UINT tab = isAtEnd || ::GetKeyState(VK_SHIFT) < 0 ? 0 : DLGC_WANTTAB;
    // During a drag all keys are claimed, or the dialog would take Escape for itself and close.
    return DLGC_WANTARROWS | tab | (m_bCaptured ? DLGC_WANTALLKEYS : 0);
}

/// Of several, the last one stays. After the last of all, none is selected.
void CZavuPlannerManagerCtrl::SelectNextAppointment() {
    auto place = m_arQueryApps.begin();
    // With A, B and C in the list: nothing selected gives A, B alone gives C, A and B together
    // give B, and C alone gives none. A selected appointment that is not in the list also gives
    // none.
    if (!m_lsSelectedApps.IsEmpty()) {
        place = std::ranges::find(m_arQueryApps, m_lsSelectedApps.GetTail());
        place += place != m_arQueryApps.end() && m_lsSelectedApps.GetCount() == 1 ? 1 : 0;
    }
    MoveToAppointment(place == m_arQueryApps.end() ? nullptr : *place);
}

void CZavuPlannerManagerCtrl::MoveToAppointment(const CZavuAppointmentPtr& appointment) {
    ClearAppointmentSelection(FALSE);
    SelectAppointment(appointment, TRUE, FALSE);
    EnsureVisible(appointment, TRUE);
    Redraw();
}

void CZavuPlannerManagerCtrl::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    WatchDate([&] {
        // Only the view gets the key turned to the reading direction. The base class and the owner
        // get the key that was pressed.
        if (View().OnKeyDown(InReadingDirection(*this, key), repeats, flags)) {
            return;
        }
        if (key == VK_TAB) {
            SelectNextAppointment();
        }
        CZavuWnd::OnKeyDown(key, repeats, flags);
    });
    // The `return` above leaves only the step, so the owner hears of every key, and of a changed
    // date before it.
    Notify(ZAVU_PLANNER_KEYDOWN, key, MAKELPARAM(repeats, flags));
}

void CZavuPlannerManagerCtrl::OnTimer(UINT_PTR id) {
    if (!View().OnTimer(id)) {
        CZavuWnd::OnTimer(id);
    }
}

void CZavuPlannerManagerCtrl::OnTimeChange() {
    // A changed system clock is handled like a tick of the clock's timer, without waiting for the
    // next one.
    View().OnTimer(CZavuPlannerView::kClockTimer);
}

LRESULT CZavuPlannerManagerCtrl::OnFinishTyping(WPARAM, LPARAM) {
    // An appointment that is gone can still be the view's edited one; its text is not stored.
    if (CZavuAppointment* const appointment = View().GetEditedAppointment(); appointment && !IsGone(appointment)) {
        appointment->GetEditWindow()->Store();
    }
    return 0;
}

// ---- tooltips ----

void CZavuPlannerManagerCtrl::CreateToolTip() {
    constexpr int kWidest = 150;
    // A new tooltip window has no tools yet, so their numbering starts again.
    m_nToolTipCount = 0;
    if (CZavuToolTipManager::CreateToolTip(m_pToolTip, this, kToolTipType)) {
        m_pToolTip->Activate(TRUE);
        m_pToolTip->SetMaxTipWidth(GlobalData().Scale(kWidest));
        m_pToolTip->SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    }
}

LRESULT CZavuPlannerManagerCtrl::OnUpdateToolTips(WPARAM types, LPARAM) {
    if (m_pToolTip && (types & kToolTipType)) {
        // The new tooltip is empty, so the tools must be added to it again.
        CreateToolTip();
        UpdateToolTips();
    }
    return 0;
}

void CZavuPlannerManagerCtrl::ClearToolTips() {
    // Tools are numbered from 1 without gaps, so the count is also the number of the last one, and
    // counting down removes them all.
    for (; m_pToolTip && m_nToolTipCount > 0; --m_nToolTipCount) {
        m_pToolTip->DelTool(this, m_nToolTipCount);
    }
}

void CZavuPlannerManagerCtrl::AddToolTip(const CRect& rect) {
    if (m_pToolTip && !rect.IsRectEmpty()) {
        // The text is asked for only when the tip is about to show, through `OnNeedToolTipText`.
        // So a changed text needs no new tool, but a changed place does.
        m_pToolTip->AddTool(this, LPSTR_TEXTCALLBACK, &rect, ++m_nToolTipCount);
    }
}

void CZavuPlannerManagerCtrl::AddAppointmentToolTips(CZavuAppointment* appointment) {
    for (const CZavuAppointmentDrawStructEx& piece : appointment->GetDrawPieces()) {
        // An appointment may be drawn in several pieces, such as one for each week it spans, and
        // each is judged by itself.
        if (piece.IsVisible() && (m_bToolTipAlways || piece.IsToolTipNeeded())) {
            CRect rect = piece.GetTextRect();
            appointment->AdjustToolTipRect(rect, IsDayLike(m_Type));
            AddToolTip(rect);
        }
    }
}

void CZavuPlannerManagerCtrl::UpdateToolTips() {
    // The old tools go even if tooltips are switched off, or they would stay at their former
    // places.
    ClearToolTips();
    if (!m_bShowToolTip || !m_pToolTip) {
        return;
    }
    View().AddToolTips();
    for (CZavuAppointment* const appointment : m_arQueryApps) {
        AddAppointmentToolTips(appointment);
    }
}

BOOL CZavuPlannerManagerCtrl::PreTranslateMessage(MSG* message) {
    // Keys such as Enter, Escape and Backspace give characters below the space and open no editor.
    const bool isText =
        message->message == WM_KEYDOWN && windows::CharacterTypedBy(static_cast<UINT>(message->wParam)) >= u' ';
    if (isText && message->hwnd == m_hWnd && View().OpenAwaitedEditor()) {
        // The message was meant for the planner. Sent on to the editor that has just opened, its
        // character becomes the first one of the text.
        message->hwnd = ::GetFocus();
    }
    if (m_nToolTipCount > 0) {
        m_pToolTip->RelayEvent(message);
    }
    return CZavuWnd::PreTranslateMessage(message);
}

BOOL CZavuPlannerManagerCtrl::OnNeedToolTipText(UINT, NMHDR* header, LRESULT*) {
    // Other tooltips may send their requests here too; FALSE leaves those to others.
    if (m_nToolTipCount == 0 || header->hwndFrom != m_pToolTip->m_hWnd) {
        return FALSE;
    }
    const CPoint point = CursorIn(*this);
    // The text is kept in a member because the tooltip reads it through the pointer after this
    // method has returned.
    m_strToolTip = View().GetToolTipText(point);
    if (m_strToolTip.IsEmpty()) {
        return FALSE;
    }
    reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = const_cast<LPWSTR>(m_strToolTip.GetString());
    m_pToolTip->SendMessage(WM_SETFONT, static_cast<WPARAM>(SendMessage(WM_GETFONT)));
    return TRUE;
}

// ---- screen readers ----

HRESULT CZavuPlannerManagerCtrl::AnswerText(
    const VARIANT& child, BSTR* text, const CString& ofView,
    const std::function<CString(const CZavuAppointment&)>& ofAppointment) const {
    if (!text) {
        return E_INVALIDARG;
    }
    const CZavuAppointment* const appointment = GetSelectedAppointment();
    // A child other than the planner itself stands for the selected appointment, whatever its
    // number. Without a selection the text is empty, which gives a null string and S_FALSE.
    const CString answer = IsSelf(child) ? ofView : appointment ? ofAppointment(*appointment) : CString();
    *text = answer.IsEmpty() ? nullptr : ::SysAllocString(answer);
    return *text ? S_OK : S_FALSE;
}

/// The selected appointment.
HRESULT CZavuPlannerManagerCtrl::get_accChildCount(LONG* count) {
    return AnswerCount(GetSelectedAppointment() ? kSelectedChild : 0, count);
}

HRESULT CZavuPlannerManagerCtrl::get_accChild(VARIANT, IDispatch** object) {
    if (!object) {
        return E_INVALIDARG;
    }
    *object = nullptr;  // an appointment has no object of its own: the planner answers for it
    return S_FALSE;
}

HRESULT CZavuPlannerManagerCtrl::get_accName(VARIANT child, BSTR* name) {
    CString own;
    if (m_pCurrentView) {
        own = m_pCurrentView->GetAccName();
        // A view named "May" gives "Calendar - May", and one without a name just "Calendar".
        own = own.IsEmpty() ? CString(u"Calendar") : u"Calendar" + (u" - " + own);
    }
    return AnswerText(child, name, own, &CZavuAppointment::GetAccName);
}

HRESULT CZavuPlannerManagerCtrl::get_accValue(VARIANT child, BSTR* value) {
    return AnswerText(child, value, m_pCurrentView ? m_pCurrentView->GetAccValue() : CString(),
                      [this](const CZavuAppointment& appointment) { return View().GetAccValueOf(appointment); });
}

HRESULT CZavuPlannerManagerCtrl::get_accDescription(VARIANT child, BSTR* description) {
    return AnswerText(child, description, m_pCurrentView ? m_pCurrentView->GetAccDescription() : CString(),
                      &CZavuAppointment::GetAccDescription);
}

HRESULT CZavuPlannerManagerCtrl::get_accRole(VARIANT child, VARIANT* role) {
    return AnswerFor(child, ROLE_SYSTEM_STATICTEXT, role);
}

HRESULT CZavuPlannerManagerCtrl::get_accState(VARIANT child, VARIANT* state) {
    const HRESULT result = AnswerFor(child, STATE_SYSTEM_READONLY, state);
    VARIANT ofWindow;
    // The window's own states, such as being disabled or hidden, are added to the fixed one.
    if (result == S_OK && CZavuWnd::get_accState({}, &ofWindow) == S_OK) {
        state->lVal |= ofWindow.lVal;
    }
    return result;
}

HRESULT CZavuPlannerManagerCtrl::get_accFocus(VARIANT* child) {
    return child ? DISP_E_MEMBERNOTFOUND : E_INVALIDARG;
}

HRESULT CZavuPlannerManagerCtrl::get_accSelection(VARIANT* children) {
    return children ? DISP_E_MEMBERNOTFOUND : E_INVALIDARG;
}

HRESULT CZavuPlannerManagerCtrl::get_accDefaultAction(VARIANT, BSTR*) {
    return DISP_E_MEMBERNOTFOUND;
}

CRect CZavuPlannerManagerCtrl::SeenPartOf(const CZavuAppointment& appointment) const {
    // Those of whole days may lie above the hours.
    return appointment.GetVisibleDrawRect() & (appointment.IsLong() ? PaintedRect() : View().GetViewRect());
}

HRESULT CZavuPlannerManagerCtrl::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    if (!left || !top || !width || !height) {
        return E_INVALIDARG;
    }
    if (!m_hWnd) {
        return S_FALSE;
    }
    CRect rect;
    GetWindowRect(&rect);
    // The planner itself has the whole window as its place, already in screen coordinates. An
    // appointment's place is in client coordinates and must be converted.
    if (const CZavuAppointment* const appointment = GetSelectedAppointment(); appointment && !IsSelf(child)) {
        rect = SeenPartOf(*appointment);
        ClientToScreen(&rect);
    }
    std::tie(*left, *top, *width, *height) = std::tuple(rect.left, rect.top, rect.Width(), rect.Height());
    return S_OK;
}

HRESULT CZavuPlannerManagerCtrl::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (child && !m_hWnd) {
        return S_FALSE;
    }
    CPoint point(left, top);
    ScreenToClient(&point);
    const CZavuAppointment* const appointment = GetSelectedAppointment();
    // A point on an appointment that is not selected counts as the planner itself, since only the
    // selected one is a child.
    return AnswerNumber(appointment && appointment->PointInDrawRect(point) ? kSelectedChild : CHILDID_SELF, child);
}

LRESULT CZavuPlannerManagerCtrl::OnGetObject(WPARAM wParam, LPARAM objectId) {
    const bool isForReader = objectId == OBJID_ALLITEMS && m_pCurrentView && GlobalData().bEnableAccessibility;
    return isForReader && IsAccessibilityCompatible() ? AnswerWithAllItems(m_hWnd)
                                                      : CZavuWnd::OnGetObject(wParam, objectId);
}

controls::AccessibleItem CZavuPlannerManagerCtrl::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    // Items are places in the list of queried appointments, counted from 0, unlike the single
    // child in the answers above.
    const CZavuAppointment& appointment = *m_arQueryApps[item];
    const CRect place = SeenPartOf(appointment);
    const bool isFocused = GetFocus() == this && &appointment == GetSelectedAppointment();
    return {.role = ROLE_SYSTEM_STATICTEXT,
            .state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE |
                     (appointment.IsSelected() ? STATE_SYSTEM_SELECTED : 0) | (isFocused ? STATE_SYSTEM_FOCUSED : 0) |
                     (place.IsRectEmpty() ? STATE_SYSTEM_OFFSCREEN : 0),
            .name = appointment.GetAccName(),
            .value = View().GetAccValueOf(appointment),
            .place = place};
}

int CZavuPlannerManagerCtrl::FocusedItem() const {
    // Without a selection nothing is found and the result is -1, which `TellAccessibleFocus`
    // relies on.
    const auto place = std::ranges::find(m_arQueryApps, GetSelectedAppointment());
    return place == m_arQueryApps.end() ? -1 : static_cast<int>(place - m_arQueryApps.begin());
}

void CZavuPlannerManagerCtrl::TellAccessibleFocus() {
    if (!m_pCurrentView) {
        return;
    }
    CZavuAppointment* const selected = GetSelectedAppointment();
    // The state is stored even if the planner lacks the focus, so that the next comparison starts
    // from the latest one and not from an outdated one.
    const Told former = std::exchange(
        m_Told, {selected != nullptr, selected, m_pCurrentView->GetAccName(), m_pCurrentView->GetAccValue()});
    if (GetFocus() != this) {
        return;
    }
    const auto tell = [this](DWORD event, LONG child) {
        GlobalData().NotifyWinEvent(event, m_hWnd, OBJID_CLIENT, child);
    };
    // The former one may be gone, and another have its place in memory.
    if (former.isAppointment != m_Told.isAppointment || former.appointment != selected) {
        // Event children count from 1: the third appointment, item 2, is child 3. Without a
        // selection -1 becomes 0, the planner itself.
        tell(EVENT_OBJECT_FOCUS, FocusedItem() + 1);
    } else if (!selected) {
        // Without an appointment the focus stays on the planner, so only its new name or value is
        // told.
        if (former.view != m_Told.view) {
            tell(EVENT_OBJECT_NAMECHANGE, CHILDID_SELF);
        }
        if (former.interval != m_Told.interval) {
            tell(EVENT_OBJECT_VALUECHANGE, CHILDID_SELF);
        }
    }
}
