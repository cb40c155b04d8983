/*
 * Connects the system's drag and drop to a window. `Link` turns screen points into client points
 * and asks `OnDragScroll` first, then `OnDragEnter` or `OnDragOver`; `Allowed` fits the answer to
 * what the source permits. `m_lpDataObject` and `m_nTimerID` last from one move to the next and
 * are reset when the drag leaves or drops. Handlers may destroy the window, so the handle is
 * tested after them before more is asked of it.
 */
#include "platform/app/transfer/OleDropTarget.h"

#include <utility>

#include "platform/app/frames/View.h"
#include "platform/base/time/Clock.h"

IMPLEMENT_DYNAMIC(COleDropTarget, CCmdTarget)

namespace {

// Two of these, one in each byte, make 0xFFFF, which is `kNotScrolling`.
constexpr BYTE kNoScrollCode = 0xFF;

/// A target that wants what the source forbids gets the mildest thing that the source allows.
DROPEFFECT Allowed(DROPEFFECT wanted, DROPEFFECT allowed) {
    // The scroll flag is no operation that a source permits, so it is set aside and added again at
    // the end.
    const DROPEFFECT scroll = wanted & DROPEFFECT_SCROLL;
    wanted &= ~DROPEFFECT_SCROLL;
    if (wanted & allowed) {
        return (wanted & allowed) | scroll;
    }
    // A move becomes a copy if the source allows that: wanted move, allowed copy and link, gives
    // copy. A link that is not allowed gives nothing.
    return (wanted == DROPEFFECT_MOVE ? allowed & DROPEFFECT_COPY : DROPEFFECT_NONE) | scroll;
}

/// Which way the window's bar would scroll for a pointer at this position.
BYTE ScrollCode(CWnd& window, int bar, int position, int low, int high) {
    int minimum = 0;
    int maximum = 0;
    window.GetScrollRange(bar, &minimum, &maximum);
    const bool hasBar =
        (window.GetStyle() & (bar == SB_HORZ ? WS_HSCROLL : WS_VSCROLL)) || window.GetScrollBarCtrl(bar);
    // At the end of its range a bar doesn't scroll, so the view can take the drop there. SB_LINEUP
    // and SB_LINEDOWN have the values of SB_LINELEFT and SB_LINERIGHT and so serve both bars.
    if (hasBar && position < low && window.GetScrollPos(bar) > minimum) {
        return SB_LINEUP;
    }
    return hasBar && position >= high && window.GetScrollPos(bar) < window.GetScrollLimit(bar) ? BYTE{SB_LINEDOWN}
                                                                                               : kNoScrollCode;
}

}  // namespace

BOOL COleDropTarget::Register(CWnd* window) {
    // One object serves one window at a time. `m_hWnd` is set only after success, so `Revoke`
    // leaves alone a registration that isn't its own.
    Revoke();
    if (!window || ::RegisterDragDrop(window->m_hWnd, &link_) != S_OK) {
        return FALSE;
    }
    m_hWnd = window->m_hWnd;
    return TRUE;
}

void COleDropTarget::Revoke() {
    if (m_hWnd) {
        ::RevokeDragDrop(std::exchange(m_hWnd, nullptr));
    }
    m_lpDataObject = nullptr;
}

DROPEFFECT COleDropTarget::OnDragEnter(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point) {
    auto* const view = dynamic_cast<CView*>(window);
    return view ? view->OnDragEnter(data, keyState, point) : DROPEFFECT_NONE;
}

DROPEFFECT COleDropTarget::OnDragOver(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point) {
    auto* const view = dynamic_cast<CView*>(window);
    return view ? view->OnDragOver(data, keyState, point) : DROPEFFECT_NONE;
}

BOOL COleDropTarget::OnDrop(CWnd* window, COleDataObject* data, DROPEFFECT effect, CPoint point) {
    auto* const view = dynamic_cast<CView*>(window);
    return view && view->OnDrop(data, effect, point);
}

DROPEFFECT COleDropTarget::OnDropEx(CWnd* window, COleDataObject* data, DROPEFFECT effect, DROPEFFECT allowed,
                                    CPoint point) {
    auto* const view = dynamic_cast<CView*>(window);
    // For another window this answer sends `Drop` on to `OnDrop`, which then decides.
    return view ? view->OnDropEx(data, effect, allowed, point) : kNotHandled;
}

void COleDropTarget::OnDragLeave(CWnd* window) {
    if (auto* const view = dynamic_cast<CView*>(window)) {
        view->OnDragLeave();
    }
}

DROPEFFECT COleDropTarget::OnDragScroll(CWnd* window, DWORD keyState, CPoint point) {
    auto* const view = dynamic_cast<CView*>(window);
    if (!view) {
        return DROPEFFECT_NONE;
    }
    // A view's own answer replaces all of the scrolling below, including the timing.
    if (const DROPEFFECT own = view->OnDragScroll(keyState, point); own != kNotHandled) {
        return own;
    }
    CRect inner;
    view->GetClientRect(&inner);
    // With an inset of 11 and a client width of 200 the inner part runs from 11 to 189: x = 10
    // scrolls left, and x = 189 already scrolls right.
    inner.DeflateRect(nScrollInset, nScrollInset);
    const UINT codes = MAKEWORD(ScrollCode(*view, SB_HORZ, point.x, inner.left, inner.right),
                                ScrollCode(*view, SB_VERT, point.y, inner.top, inner.bottom));
    const DWORD now = ::GetTickCount();
    // A new direction, or coming back to the edge, starts the first delay again. Passing quickly
    // over the edge therefore scrolls nothing.
    if (std::exchange(m_nTimerID, codes) != codes) {
        m_dwLastTick = now;
        m_nScrollDelay = nScrollDelay;
    }
    if (codes == kNotScrolling) {
        return DROPEFFECT_NONE;
    }
    // The unsigned difference stays right when the tick count wraps around to 0.
    if (now - m_dwLastTick >= m_nScrollDelay) {
        m_dwLastTick = now;
        m_nScrollDelay = nScrollInterval;
        // The view takes its marks away before its pixels move.
        OnDragLeave(view);
        for (const auto& [message, code] :
             {std::pair(WM_HSCROLL, LOBYTE(codes)), std::pair(WM_VSCROLL, HIBYTE(codes))}) {
            if (code != kNoScrollCode) {
                view->SendMessage(message, code);
            }
        }
        // `OnDragLeave` has ended the view's state, so it enters again and can mark the place that
        // is now under the pointer.
        COleDataObject data(m_lpDataObject);
        OnDragEnter(view, &data, keyState, point);
    }
    // `OnDragOver` is skipped while scrolling, so the Ctrl key alone chooses between copy and
    // move. This also holds while the delay is still running.
    return DROPEFFECT_SCROLL | (keyState & MK_CONTROL ? DROPEFFECT_COPY : DROPEFFECT_MOVE);
}

// ---- the layer's side ----

HRESULT COleDropTarget::Link::Ask(Question question, DWORD keyState, POINT point, DROPEFFECT* effect) {
    // Kept apart from `target_`, to test afterwards whether this very window still exists.
    const HWND handle = target_.m_hWnd;
    CWnd* const window = CWnd::FromHandle(handle);
    window->ScreenToClient(&point);
    DROPEFFECT wanted = target_.OnDragScroll(window, keyState, point);
    if (!(wanted & DROPEFFECT_SCROLL) && ::IsWindow(handle)) {
        COleDataObject data(target_.m_lpDataObject);
        wanted = (target_.*question)(window, &data, keyState, point);
    }
    *effect = Allowed(wanted, *effect);
    return S_OK;
}

HRESULT COleDropTarget::Link::DragEnter(IDataObject* data, DWORD keyState, POINT point, DROPEFFECT* effect) {
    // Stored before asking, since `Ask` and the scrolling read it from there.
    target_.m_lpDataObject = data;
    return Ask(&COleDropTarget::OnDragEnter, keyState, point, effect);
}

HRESULT COleDropTarget::Link::DragOver(DWORD keyState, POINT point, DROPEFFECT* effect) {
    return Ask(&COleDropTarget::OnDragOver, keyState, point, effect);
}

HRESULT COleDropTarget::Link::DragLeave() {
    // The next drag then begins with the full first delay.
    target_.m_nTimerID = kNotScrolling;
    target_.m_lpDataObject = nullptr;
    target_.OnDragLeave(CWnd::FromHandle(target_.m_hWnd));
    return S_OK;
}

HRESULT COleDropTarget::Link::Drop(IDataObject* dropped, DWORD keyState, POINT point, DROPEFFECT* effect) {
    target_.m_nTimerID = kNotScrolling;
    target_.m_lpDataObject = nullptr;
    const HWND handle = target_.m_hWnd;
    CWnd* const window = CWnd::FromHandle(handle);
    window->ScreenToClient(&point);
    COleDataObject data(dropped);
    // From here on the source is told that nothing was done, unless a handler below takes the
    // drop. A window that vanishes midway leaves it so.
    const DROPEFFECT allowed = std::exchange(*effect, DROPEFFECT_NONE);
    // The view is asked once more, for the exact place and keys of the drop. The scroll flag is
    // removed because it is no result of a drop.
    const DROPEFFECT wanted = Allowed(target_.OnDragOver(window, &data, keyState, point), allowed) & ~DROPEFFECT_SCROLL;
    if (!::IsWindow(handle)) {
        return S_OK;
    }
    // Asked even when nothing is wanted, so a view can still handle such a drop itself.
    if (const DROPEFFECT done = target_.OnDropEx(window, &data, wanted, allowed, point); done != kNotHandled) {
        *effect = done;
    } else if (wanted == DROPEFFECT_NONE) {
        // No drop follows, so the view has to be told to take its marks away.
        target_.OnDragLeave(window);
    } else if (target_.OnDrop(window, &data, wanted, point)) {
        *effect = wanted;
    }
    return S_OK;
}
