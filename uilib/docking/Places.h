#pragma once

// Short questions about where windows are, which all of docking asks.

#include <algorithm>
#include <bit>
#include <memory>

#include "platform/app/core/Wnd.h"
#include "uilib/docking/DockTypes.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/settings/StoredRect.h"

namespace docking {

inline CRect ScreenRectOf(const CWnd* window) {
    CRect rect;
    window->GetWindowRect(&rect);
    return rect;
}

inline CRect ClientRectOf(const CWnd* window) {
    CRect rect;
    window->GetClientRect(&rect);
    return rect;
}

// Without a window the rectangle stays as it is.
inline CRect ToClient(const CWnd* window, CRect rect) {
    if (window) {
        window->ScreenToClient(&rect);
    }
    return rect;
}

inline CRect ToScreen(const CWnd* window, CRect rect) {
    if (window) {
        window->ClientToScreen(&rect);
    }
    return rect;
}

inline CRect RectInParent(const CWnd* window) {
    return ToClient(window->GetParent(), ScreenRectOf(window));
}

/// The client area, counted from the window's corner.
inline CRect ClientRectInWindow(const CWnd* window) {
    return ClientRectOf(window) - ToClient(window, ScreenRectOf(window)).TopLeft();
}

/// By the window's own style bit, whatever its parents are.
inline bool IsShown(const CWnd* window) {
    return window && (window->GetStyle() & WS_VISIBLE) != 0;
}

inline bool IsMirrored(const CWnd* window) {
    return window && (window->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
}

inline bool IsControlKeyDown() {
    return ::GetAsyncKeyState(VK_CONTROL) < 0;
}

/// An object of a class that the program may have replaced. Null when that is not of the kind that is needed.
template <class Kind>
std::unique_ptr<Kind> MakeObject(const CRuntimeClass* objectClass) {
    std::unique_ptr<CObject> object(objectClass ? objectClass->CreateObject() : nullptr);
    return std::unique_ptr<Kind>(dynamic_cast<Kind*>(object.get()) ? static_cast<Kind*>(object.release()) : nullptr);
}

inline CString TextOf(const CWnd* window) {
    return windows::TextOf(*window);
}

inline bool IsOneSide(DWORD alignment) {
    return (alignment & ~CBRS_ALIGN_ANY) == 0 && std::has_single_bit(alignment);
}

/// Alignments name sides of the screen. This is the same side in the client coordinates of a window.
inline DWORD ClientSide(DWORD alignment, bool mirrored) {
    alignment &= CBRS_ALIGN_ANY;
    return mirrored && (alignment & CBRS_ORIENT_VERT) ? alignment ^ CBRS_ORIENT_VERT : alignment;
}

/// The extent of a rectangle away from a side.
inline int ThicknessAt(const CRect& rect, DWORD side) {
    return (side & CBRS_ORIENT_HORZ) ? rect.Height() : rect.Width();
}

/// The strip of a rectangle that lies along one of its sides.
inline CRect StripAt(CRect rect, DWORD side, int thickness) {
    if (side & CBRS_ALIGN_LEFT) {
        rect.right = rect.left + thickness;
    } else if (side & CBRS_ALIGN_TOP) {
        rect.bottom = rect.top + thickness;
    } else if (side & CBRS_ALIGN_BOTTOM) {
        rect.top = rect.bottom - thickness;
    } else {
        rect.left = rect.right - thickness;
    }
    return rect;
}

/// A distance from a side towards the middle.
inline CSize Inwards(DWORD side, int distance) {
    distance = (side & (CBRS_ALIGN_LEFT | CBRS_ALIGN_TOP)) ? distance : -distance;
    return (side & CBRS_ORIENT_HORZ) ? CSize(0, distance) : CSize(distance, 0);
}

inline CSize AtLeast(CSize size, CSize minimum) {
    return {std::max(size.cx, minimum.cx), std::max(size.cy, minimum.cy)};
}

inline bool HasFocusInside(const CWnd* window) {
    const HWND focus = ::GetFocus();
    return focus && (focus == window->m_hWnd || ::IsChild(window->m_hWnd, focus));
}

inline DWORD OppositeSide(DWORD side) {
    return (side & CBRS_ALIGN_ANY) ^ ((side & CBRS_ORIENT_HORZ) ? CBRS_ORIENT_HORZ : CBRS_ORIENT_VERT);
}

/// What is left of a rectangle without that strip; never less than nothing.
inline CRect WithoutStrip(const CRect& rect, DWORD side, int thickness) {
    side = (side & CBRS_ALIGN_ANY) ? side : CBRS_ALIGN_RIGHT;
    return StripAt(rect, OppositeSide(side), std::max(ThicknessAt(rect, side) - thickness, 0));
}

}  // namespace docking
