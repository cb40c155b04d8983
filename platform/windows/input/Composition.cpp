#include "platform/windows/input/Composition.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/base/text/String.h"
#include "platform/desktop/Display.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/accessibility/WindowAccessible.h"
#include "platform/windows/input/CaretPainting.h"

namespace windows {

namespace {

constexpr LPCTSTR kClassName = u"Composition";
constexpr UINT kOneLine = DT_SINGLELINE | DT_NOPREFIX;

struct Composition {
    HWND window = nullptr;
    CString text;
    int caret = 0;
    HFONT font = nullptr;  ///< the control's own
};
Composition shown;
/// Between a finished character and the news of what is composed after it.
bool isCharacterLatest = false;

int WidthOf(HDC context, const CString& text) {
    RECT extent{};
    DrawText(context, text, text.GetLength(), &extent, kOneLine | DT_CALCRECT);
    return extent.right;
}

/// Underlined, as unfinished text is everywhere.
void Paint(HWND window) {
    PAINTSTRUCT paint;
    const HDC context = BeginPaint(window, &paint);
    RECT client;
    GetClientRect(window, &client);
    FillRect(context, &client, GetSysColorBrush(COLOR_WINDOW));
    const HGDIOBJ formerFont = SelectObject(context, shown.font);
    SetTextColor(context, GetSysColor(COLOR_WINDOWTEXT));
    SetBkMode(context, TRANSPARENT);
    DrawText(context, shown.text, shown.text.GetLength(), &client, kOneLine);
    const int caret = WidthOf(context, shown.text.Left(shown.caret));
    SelectObject(context, formerFont);
    const HBRUSH ink = GetSysColorBrush(COLOR_WINDOWTEXT);
    const RECT line{0, client.bottom - 1, client.right, client.bottom};
    const RECT bar{caret, 0, caret + 1, client.bottom};
    FillRect(context, &line, ink);
    FillRect(context, &bar, ink);
    EndPaint(window, &paint);
}

LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_PAINT) {
        Paint(window);
        return 0;
    }
    return DefWindowProc(window, message, wParam, lParam);
}

void Hide() {
    if (const HWND window = std::exchange(shown.window, nullptr)) {
        DestroyWindow(window);
    }
}

HWND Create(HWND owner) {
    WNDCLASS look{};
    look.style = CS_GLOBALCLASS;
    look.lpfnWndProc = Procedure;
    look.lpszClassName = kClassName;
    RegisterClass(&look);
    return CreateWindowEx(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, kClassName, nullptr,
                          WS_POPUP | WS_DISABLED, 0, 0, 1, 1, owner, nullptr, nullptr, nullptr);
}

/// Over the caret, with room for one behind the text, and not beyond the screen's edge.
CRect PlaceFor(const RECT& caret) {
    const HDC context = GetDC(shown.window);
    const HGDIOBJ formerFont = SelectObject(context, shown.font);
    const int width = WidthOf(context, shown.text) + 1;
    SelectObject(context, formerFont);
    ReleaseDC(shown.window, context);
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    GetMonitorInfo(MonitorFromPoint({caret.left, caret.top}, MONITOR_DEFAULTTONEAREST), &monitor);
    const LONG left = std::max(std::min(caret.left, monitor.rcWork.right - width), monitor.rcWork.left);
    return {CPoint(left, caret.top), CSize(width, caret.bottom - caret.top + 1)};
}

}  // namespace

void ShowComposition(const desktop::TextComposed& composed) {
    isCharacterLatest = false;
    const HWND focus = GetFocus();
    const std::optional<RECT> caret = CaretOnScreen();
    if (composed.text.empty() || !focus || !caret) {
        Hide();
        return;
    }
    constexpr TCHAR kDot = u'\x25CF';
    shown.text =
        IsPassword(focus) ? CString(kDot, static_cast<int>(composed.text.size())) : CString(composed.text.c_str());
    shown.caret = composed.caret;
    const auto font = reinterpret_cast<HFONT>(SendMessage(focus, WM_GETFONT, 0, 0));
    shown.font = font ? font : static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
    if (!IsWindow(shown.window)) {
        shown.window = Create(GetAncestor(focus, GA_ROOT));
    }
    SetWindowText(shown.window, shown.text);
    const CRect place = PlaceFor(*caret);
    SetWindowPos(shown.window, HWND_TOP, place.left, place.top, place.Width(), place.Height(),
                 SWP_NOACTIVATE | SWP_SHOWWINDOW);
    InvalidateRect(shown.window, nullptr, FALSE);
}

void NoteFinishedCharacter() {
    isCharacterLatest = true;
}

void FinishComposition() {
    Hide();
    if (isCharacterLatest) {
        return;
    }
    for (const char16_t unit : desktop::Display::Instance().FinishText()) {
        SendMessage(GetFocus(), WM_CHAR, unit, 1);
    }
}

}  // namespace windows
