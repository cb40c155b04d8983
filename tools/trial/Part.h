#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/text/String.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"

namespace trial {

/// A window whose messages go to a virtual function. It ends with its window or its window with it, whichever is first.
class Part {
public:
    struct Place {
        HWND parent = nullptr;
        CRect rect;
        DWORD style = WS_CHILD | WS_VISIBLE;
        DWORD exStyle = 0;
        int id = 0;
    };
    Part(const char16_t* className, const char16_t* text, const Place& place);
    virtual ~Part();
    Part(const Part&) = delete;
    Part& operator=(const Part&) = delete;

    HWND Window() const { return window_; }

protected:
    virtual LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam);
    /// Draws into the whole client area.
    virtual void Paint(HDC context, const CRect& client) = 0;

private:
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    HWND window_ = nullptr;
};

CString TextOf(HWND window);
void FillWith(HDC context, const CRect& area, COLORREF color);
void DrawLabel(HDC context, CRect area, const CString& text, UINT format = DT_CENTER | DT_VCENTER | DT_SINGLELINE);

}  // namespace trial
