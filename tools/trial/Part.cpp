/*
 * Ties an object to a window. The constructor registers the window class on first use and hands
 * the object to CreateWindowEx; Procedure stores it in the window at WM_NCCREATE and from then on
 * passes messages to OnMessage. The tie is cut from either end: by the destructor, or at
 * WM_NCDESTROY when the window goes first.
 */
#include "tools/trial/Part.h"

namespace trial {

Part::Part(const char16_t* className, const char16_t* text, const Place& place) {
    WNDCLASSEX known{};
    known.cbSize = sizeof known;
    if (!GetClassInfoEx(nullptr, className, &known)) {
        known.style = CS_HREDRAW | CS_VREDRAW | CS_DBLCLKS;
        known.lpfnWndProc = Procedure;
        known.hCursor = LoadCursor(nullptr, IDC_ARROW);
        known.lpszClassName = className;
        RegisterClassEx(&known);
    }
    // For a child window this parameter is its identifier; for others it would be a menu handle.
    const bool isChild = (place.style & WS_CHILD) != 0;
    const HMENU id = isChild ? reinterpret_cast<HMENU>(static_cast<UINT_PTR>(place.id)) : nullptr;
    // Procedure sets window_ during this call, so the result is not needed. Messages sent
    // meanwhile reach Part::OnMessage and no override, as the derived object does not exist yet.
    CreateWindowEx(place.exStyle, className, text, place.style, place.rect.left, place.rect.top, place.rect.Width(),
                   place.rect.Height(), place.parent, id, nullptr, this);
}

Part::~Part() {
    if (window_) {
        // By now the derived object is gone. Without this, the messages of DestroyWindow would
        // still be sent to it.
        SetWindowLongPtr(window_, GWLP_USERDATA, 0);
        DestroyWindow(window_);
    }
}

LRESULT Part::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_PAINT: {
            PAINTSTRUCT paint{};
            CRect client;
            GetClientRect(window_, &client);
            Paint(BeginPaint(window_, &paint), client);
            EndPaint(window_, &paint);
            return 0;
        }
        // Claims the background is erased, since Paint covers the whole client area; this avoids
        // flicker.
        case WM_ERASEBKGND:
            return TRUE;
        default:
            return DefWindowProc(window_, message, wParam, lParam);
    }
}

LRESULT Part::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_NCCREATE) {
        auto* part = static_cast<Part*>(reinterpret_cast<const CREATESTRUCT*>(lParam)->lpCreateParams);
        part->window_ = window;
        SetWindowLongPtr(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(part));
    }
    auto* part = reinterpret_cast<Part*>(GetWindowLongPtr(window, GWLP_USERDATA));
    // Some messages come before WM_NCCREATE, when no object is stored yet.
    if (!part || message == WM_NCCREATE) {
        return DefWindowProc(window, message, wParam, lParam);
    }
    if (message == WM_NCDESTROY) {
        part->window_ = nullptr;
        return DefWindowProc(window, message, wParam, lParam);
    }
    return part->OnMessage(message, wParam, lParam);
}

CString TextOf(HWND window) {
    CString text;
    const int length = GetWindowTextLength(window);
    GetWindowText(window, text.GetBuffer(length + 1), length + 1);
    text.ReleaseBuffer();
    return text;
}

void FillWith(HDC context, const CRect& area, COLORREF color) {
    const HBRUSH brush = CreateSolidBrush(color);
    FillRect(context, &area, brush);
    DeleteObject(brush);
}

void DrawLabel(HDC context, CRect area, const CString& text, UINT format) {
    const HGDIOBJ before = SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(context, TRANSPARENT);
    DrawText(context, text, text.GetLength(), &area, format);
    SelectObject(context, before);
}

}  // namespace trial
