#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/PaintDc.h"
#include "tests/hands/User.h"
#include "tests/uilib/foundation/Canvas.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

/// A window on the screen that writes down what its controls tell it.
class Host : public CWnd {
public:
    static constexpr COLORREF kGround = RGB(250, 240, 230);

    Host() {
        static const CBrush* const ground = new CBrush(kGround);
        CreateEx(0, AfxRegisterWndClass(0, nullptr, *ground), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 400, 300),
                 nullptr, 0);
    }

    struct Scroll {
        int code;
        int position;
        bool operator==(const Scroll&) const = default;
    };
    std::vector<UINT> clicks;  ///< numbers of the controls
    std::vector<Scroll> scrolls;
    std::function<void()> onClick;
    std::function<void()> onScroll;

protected:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message == WM_COMMAND && HIWORD(wParam) == BN_CLICKED) {
            clicks.push_back(LOWORD(wParam));
            if (onClick) {
                onClick();
            }
        } else if (message == WM_HSCROLL || message == WM_VSCROLL) {
            scrolls.push_back({LOWORD(wParam), HIWORD(wParam)});
            if (onScroll) {
                onScroll();
            }
        }
        return CWnd::OnWndMsg(message, wParam, lParam, result);
    }

private:
    static constexpr int BN_CLICKED = 0;
};

inline LPARAM At(CPoint point) {
    return MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
}

/// What the control looks like now.
inline std::vector<COLORREF> PixelsOf(CWnd& control) {
    CRect rect;
    control.GetClientRect(&rect);
    Canvas canvas(rect.Width(), rect.Height(), RGB(255, 0, 255));
    control.SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(canvas.m_hDC), PRF_CLIENT);
    std::vector<COLORREF> pixels;
    for (int y = 0; y < rect.bottom; ++y) {
        for (int x = 0; x < rect.right; ++x) {
            pixels.push_back(canvas.GetPixel(x, y));
        }
    }
    return pixels;
}

/// What is seen of the control in its host, from left to right whichever way the control counts. As its last painting
/// has left it.
inline std::vector<COLORREF> PaintedOf(CWnd& control) {
    CWnd* const host = control.GetParent();
    CRect rect;
    control.GetWindowRect(&rect);
    host->ScreenToClient(&rect);
    CClientDC dc(host);
    std::vector<COLORREF> pixels;
    for (int y = rect.top; y < rect.bottom; ++y) {
        for (int x = rect.left; x < rect.right; ++x) {
            pixels.push_back(dc.GetPixel(x, y));
        }
    }
    return pixels;
}

/// The same after it was painted anew.
inline std::vector<COLORREF> SeenOf(CWnd& control) {
    control.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_ERASE | RDW_UPDATENOW);
    return PaintedOf(control);
}
