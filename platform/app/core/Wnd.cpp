/*
 * Implements the part of CWnd that looks through the window tree, changes styles, filters
 * messages, places windows, asks for help and scrolls. Most methods pass `m_hWnd` to the system
 * and turn handles back into objects, with `FromHandle`, which makes an object where there is
 * none, or with `FromHandlePermanent`, which may answer null. Messages are offered to a window and
 * then to its parents before dispatch, and help requests climb in the same direction. The
 * scrolling methods first ask `ScrollBarOf` which window really holds the bar.
 */
#include "platform/app/core/Wnd.h"

#include "platform/app/controls/ScrollBar.h"
#include "platform/app/core/KeyOrder.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/core/WindowHandlingMessage.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/transfer/Clipboard.h"

IMPLEMENT_DYNCREATE(CWnd, CCmdTarget)

const CWnd& CWnd::wndTop = PlaceInOrder(HWND_TOP);
const CWnd& CWnd::wndBottom = PlaceInOrder(HWND_BOTTOM);
const CWnd& CWnd::wndTopMost = PlaceInOrder(HWND_TOPMOST);
const CWnd& CWnd::wndNoTopMost = PlaceInOrder(HWND_NOTOPMOST);

// Wraps one of the special values for the order of windows in a CWnd, so that callers can pass it
// where a window to stand behind is expected.
const CWnd& CWnd::PlaceInOrder(HWND place) {
    // Never destroyed: the handle is no window's.
    auto* const object = new CWnd;
    object->m_hWnd = place;
    return *object;
}

// ---- the tree ----

CWnd* CWnd::GetOwner() const {
    return m_hWndOwner ? FromHandle(m_hWndOwner) : GetParent();
}

// Searches in depth. If a splitter and its first pane both have number 5, the splitter is found
// first, the search goes on inside it, and the pane is the answer.
CWnd* CWnd::GetDescendantWindow(int id, BOOL onlyPermanent) const {
    // Its own child comes before whatever lies deeper, such as the bars of the documents in it. But a splitter has the
    // number of its first pane, and it is the pane that is meant.
    const HWND own = ::GetDlgItem(m_hWnd, id);
    if (own) {
        CWnd* const found = FromHandle(own)->GetDescendantWindow(id, onlyPermanent);
        // With `onlyPermanent` this may be null although the window exists; then the search goes
        // on among the other children.
        CWnd* const object = found ? found : onlyPermanent ? FromHandlePermanent(own) : FromHandle(own);
        if (object) {
            return object;
        }
    }
    for (HWND child = ::GetTopWindow(m_hWnd); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        // `own` has been searched above already.
        if (CWnd* const found = child == own ? nullptr : FromHandle(child)->GetDescendantWindow(id, onlyPermanent)) {
            return found;
        }
    }
    return nullptr;
}

CWnd* CWnd::GetTopLevelParent() const {
    return FromHandle(::GetAncestor(m_hWnd, GA_ROOTOWNER));
}

// Climbs to the top-level window first, then from owner to owner until one has none.
CWnd* CWnd::GetTopLevelOwner() const {
    HWND window = ::GetAncestor(m_hWnd, GA_ROOT);
    while (const HWND owner = ::GetWindow(window, GW_OWNER)) {
        window = owner;
    }
    return FromHandle(window);
}

// Also true while a dialog owned by the same top window is the active one. Without an active
// window in this thread the answer is FALSE.
BOOL CWnd::IsTopParentActive() const {
    const HWND active = ::GetActiveWindow();
    return active && ::GetAncestor(active, GA_ROOTOWNER) == ::GetAncestor(m_hWnd, GA_ROOTOWNER);
}

void CWnd::ActivateTopParent() {
    if (!IsTopParentActive()) {
        ::SetForegroundWindow(::GetAncestor(m_hWnd, GA_ROOTOWNER));
    }
}

// `point` is in client coordinates. Null means outside the client area; the window itself means
// inside it, but on no visible child. Where children overlap, the topmost wins, as the walk
// follows their order.
CWnd* CWnd::ChildWindowFromPoint(POINT point) const {
    CRect rect;
    GetClientRect(&rect);
    if (!rect.PtInRect(point)) {
        return nullptr;
    }
    for (HWND child = ::GetTopWindow(m_hWnd); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        ::GetWindowRect(child, &rect);
        ScreenToClient(&rect);
        // Tests the child's own style bit, not `IsWindowVisible`, which would fail for all
        // children while a parent is hidden.
        if ((static_cast<DWORD>(::GetWindowLong(child, GWL_STYLE)) & WS_VISIBLE) && rect.PtInRect(point)) {
            return FromHandle(child);
        }
    }
    return FromHandle(m_hWnd);
}

void CWnd::SendMessageToDescendants(UINT message, WPARAM wParam, LPARAM lParam, BOOL deep, BOOL onlyPermanent) {
    // A handler may destroy its window, and the next one with it.
    for (HWND child = ::GetTopWindow(m_hWnd), next; child; child = next) {
        next = ::GetWindow(child, GW_HWNDNEXT);
        if (!onlyPermanent) {
            ::SendMessage(child, message, wParam, lParam);
        } else if (CWnd* const window = FromHandlePermanent(child)) {
            // Calls the object directly instead of sending to the handle; windows without a
            // permanent object are passed over, though their children are still visited.
            AfxCallWndProc(window, child, message, wParam, lParam);
        }
        if (deep && ::IsWindow(child)) {
            FromHandle(child)->SendMessageToDescendants(message, wParam, lParam, deep, onlyPermanent);
        }
        // The remaining children can no longer be reached from a destroyed window, so they do not
        // get the message.
        if (next && !::IsWindow(next)) {
            return;
        }
    }
}

// ---- styles and texts ----

BOOL CWnd::ModifyStyle(DWORD remove, DWORD add, UINT positionFlags) {
    return ModifyStyleBits(GWL_STYLE, remove, add, positionFlags);
}

BOOL CWnd::ModifyStyleEx(DWORD remove, DWORD add, UINT positionFlags) {
    return ModifyStyleBits(GWL_EXSTYLE, remove, add, positionFlags);
}

// A bit in both `remove` and `add` ends up set: 0x5 with remove 0x1 and add 0x3 gives 0x7. FALSE
// means that nothing changed, and then `positionFlags` have no effect either.
BOOL CWnd::ModifyStyleBits(int index, DWORD remove, DWORD add, UINT positionFlags) {
    const auto former = static_cast<DWORD>(::GetWindowLong(m_hWnd, index));
    const DWORD style = (former & ~remove) | add;
    if (style == former) {
        return FALSE;
    }
    ::SetWindowLong(m_hWnd, index, static_cast<LONG>(style));
    if (positionFlags) {
        ::SetWindowPos(m_hWnd, nullptr, 0, 0, 0, 0,
                       SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | positionFlags);
    }
    return TRUE;
}

void CWnd::GetWindowText(CString& text) const {
    text = windows::TextOf(m_hWnd);
}

// A missing control gives an empty text and 0, the same as a control without text.
int CWnd::GetDlgItemText(int id, CString& text) const {
    const CWnd* const control = GetDlgItem(id);
    text.Empty();
    if (control) {
        control->GetWindowText(text);
    }
    return text.GetLength();
}

int CWnd::GetCheckedRadioButton(int first, int last) const {
    for (int id = first; id <= last; ++id) {
        if (IsDlgButtonChecked(id)) {
            return id;
        }
    }
    return 0;
}

// The control only borrows the font, which must live as long as it is used there. Null selects the
// system's font.
void CWnd::SetFont(CFont* font, BOOL redraw) {
    SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(font ? font->m_hObject : nullptr), redraw);
}

// ---- messages ----

BOOL CWnd::WalkPreTranslateTree(HWND stop, MSG* message) {
    const windows::HandlerScope handler(message->message == WM_TIMER);
    if (AskOpenMenu(*message) || !windows::MayReach(*message, windows::KeyStage::Frames)) {
        return TRUE;
    }
    windows::NoteStage(*message, windows::KeyStage::Frames);
    for (HWND window = message->hwnd; window; window = ::GetAncestor(window, GA_PARENT)) {
        CWnd* const object = FromHandlePermanent(window);
        // Stands during the call below, so that `WindowHandlingMessage::Is` can tell that this
        // object is still in use.
        const WindowHandlingMessage handling(object);
        if (object && object->PreTranslateMessage(message)) {
            if (window == message->hwnd) {
                windows::NoteStage(*message, windows::KeyStage::Window);
            }
            return TRUE;
        }
        if (window == stop) {
            break;
        }
    }
    return FALSE;
}

// ---- place ----

void CWnd::MapRect(HWND from, HWND to, RECT* rect) {
    ::MapWindowPoints(from, to, reinterpret_cast<POINT*>(rect), 2);
    // Mapping between a mirrored window and one that is not exchanges the sides: 10 to 50 may
    // become 190 to 150, which would be a negative width.
    if (rect->left > rect->right) {
        std::swap(rect->left, rect->right);
    }
}

BOOL CWnd::GetWindowPlacement(WINDOWPLACEMENT* placement) const {
    placement->length = sizeof *placement;
    return ::GetWindowPlacement(m_hWnd, placement);
}

// Centers on `alternate`, else on the parent or owner, and keeps the window inside `area`. For a
// child all is in client coordinates of its parent; for others it is in screen coordinates, within
// the work area of the monitor.
void CWnd::CenterWindow(CWnd* alternate) {
    const bool isChild = (GetStyle() & WS_CHILD) != 0;
    HWND center = HandleOf(alternate);
    if (!center) {
        center = isChild ? ::GetParent(m_hWnd) : ::GetWindow(m_hWnd, GW_OWNER);
    }

    CRect area;
    CRect around;
    if (isChild) {
        ::GetClientRect(::GetParent(m_hWnd), &area);
        ::GetClientRect(center, &around);
        MapRect(center, ::GetParent(m_hWnd), &around);
    } else {
        MONITORINFO monitor = {sizeof monitor, {}, {}, 0};
        ::GetMonitorInfo(::MonitorFromWindow(center ? center : m_hWnd, MONITOR_DEFAULTTOPRIMARY), &monitor);
        area = monitor.rcWork;
        around = area;
        // A hidden or minimized window has no useful place, so the work area serves as the center
        // instead.
        if (center && ::IsWindowVisible(center) && !::IsIconic(center)) {
            ::GetWindowRect(center, &around);
        }
    }

    CRect own;
    GetWindowRect(&own);
    // Around 100 to 500, a window 200 wide gets (600 - 200) / 2 = 200 and so reaches to 400.
    const int x = (around.left + around.right - own.Width()) / 2;
    const int y = (around.top + around.bottom - own.Height()) / 2;
    // The lower limit is applied last. A window 1000 wide in an area from 0 to 800 would get -200,
    // and is put at 0, so that its left and top edges stay in reach.
    SetWindowPos(nullptr, std::max<int>(area.left, std::min<int>(x, area.right - own.Width())),
                 std::max<int>(area.top, std::min<int>(y, area.bottom - own.Height())), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// Grows `client` in place to the whole window, without room for a menu. With `adjustBorder` the
// sunken client edge is not counted.
void CWnd::CalcWindowRect(RECT* client, UINT adjust) {
    const DWORD exStyle = adjust == adjustBorder ? GetExStyle() & ~WS_EX_CLIENTEDGE : GetExStyle();
    ::AdjustWindowRectEx(client, GetStyle(), FALSE, exStyle);
}

BOOL CWnd::OpenClipboard() {
    return ::OpenClipboard(m_hWnd);
}

// ---- tips and help ----

INT_PTR CWnd::OnToolHitTest(CPoint point, TOOLINFO* tool) const {
    const CWnd* const child = ChildWindowFromPoint(point);
    if (!child || child->m_hWnd == m_hWnd) {
        return -1;
    }
    if (tool) {
        tool->hwnd = m_hWnd;
        tool->uId = reinterpret_cast<UINT_PTR>(child->m_hWnd);
        // Added to the flags that are there, so the caller must have initialized them.
        tool->uFlags |= TTF_IDISHWND;
        tool->lpszText = LPSTR_TEXTCALLBACK;
    }
    return child->GetDlgCtrlID();
}

void CWnd::PrepareForHelp() {
    ::SendMessage(::GetAncestor(m_hWnd, GA_ROOTOWNER), WM_EXITHELPMODE, 0, 0);
    SendMessage(WM_CANCELMODE);
    // Read only now, as the cancelling above may already have released the capture.
    if (const HWND holder = ::GetCapture()) {
        ::SendMessage(holder, WM_CANCELMODE, 0, 0);
    }
}

void CWnd::WinHelp(DWORD_PTR data, UINT command) {
    if (data == 0 && command == HELP_CONTEXT) {
        return;  // there is no such topic
    }
    PrepareForHelp();
    if (CWinApp* const app = AfxGetApp()) {
        app->WinHelp(data, command);
    }
}

void CWnd::HtmlHelp(DWORD_PTR data, UINT command) {
    PrepareForHelp();
    if (CWinApp* const app = AfxGetApp()) {
        app->HtmlHelp(data, command);
    }
}

// Asks the window with the capture, then the one with the focus, then this one, each followed by
// its parents. The first answer that is not zero ends the search; without one the help index
// opens.
void CWnd::OnHelp() {
    for (const HWND first : {::GetCapture(), ::GetFocus(), m_hWnd}) {
        for (HWND window = first; window; window = ::GetParent(window)) {
            if (::SendMessage(window, WM_COMMANDHELP, 0, 0)) {
                return;
            }
        }
    }
    WinHelp(0, HELP_INDEX);
}

// ---- scrolling ----

std::pair<HWND, int> CWnd::ScrollBarOf(int bar) const {
    const CScrollBar* const control = bar == SB_HORZ || bar == SB_VERT ? GetScrollBarCtrl(bar) : nullptr;
    return control && control->m_hWnd ? std::pair<HWND, int>(control->m_hWnd, SB_CTL) : std::pair(m_hWnd, bar);
}

// Fills in `cbSize` itself, but `fMask` and the values must come from the caller. The position
// that the system answers is dropped.
BOOL CWnd::SetScrollInfo(int bar, SCROLLINFO* info, BOOL redraw) {
    const auto [window, number] = ScrollBarOf(bar);
    info->cbSize = sizeof *info;
    ::SetScrollInfo(window, number, info, redraw);
    return TRUE;
}

BOOL CWnd::GetScrollInfo(int bar, SCROLLINFO* info, UINT mask) {
    const auto [window, number] = ScrollBarOf(bar);
    info->cbSize = sizeof *info;
    info->fMask = mask;
    return ::GetScrollInfo(window, number, info);
}

int CWnd::SetScrollPos(int bar, int position, BOOL redraw) {
    const auto [window, number] = ScrollBarOf(bar);
    return ::SetScrollPos(window, number, position, redraw);
}

int CWnd::GetScrollPos(int bar) const {
    const auto [window, number] = ScrollBarOf(bar);
    return ::GetScrollPos(window, number);
}

// The highest position that scrolling can reach, which is below the maximum when there is a page:
// range 0 to 99 with page 10 gives 99 - 9 = 90. Page 0 takes nothing off, and a page larger than
// the range gives the minimum.
int CWnd::GetScrollLimit(int bar) {
    SCROLLINFO info{};
    GetScrollInfo(bar, &info, SIF_RANGE | SIF_PAGE);
    return std::max(info.nMin, info.nMax - std::max(static_cast<int>(info.nPage) - 1, 0));
}

void CWnd::SetScrollRange(int bar, int minimum, int maximum, BOOL redraw) {
    const auto [window, number] = ScrollBarOf(bar);
    ::SetScrollRange(window, number, minimum, maximum, redraw);
}

void CWnd::GetScrollRange(int bar, int* minimum, int* maximum) const {
    const auto [window, number] = ScrollBarOf(bar);
    ::GetScrollRange(window, number, minimum, maximum);
}

BOOL CWnd::EnableScrollBar(int bar, UINT arrows) {
    const auto [window, number] = ScrollBarOf(bar);
    return ::EnableScrollBar(window, static_cast<UINT>(number), arrows);
}

BOOL CWnd::EnableScrollBarCtrl(int bar, BOOL enable) {
    return EnableScrollBar(bar, enable ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH);
}
