/*
 * Lays out, paints and hit-tests the part of a window outside its client area: border, caption,
 * buttons and scroll bars. The sizes follow from the styles alone; ShrinkToClient takes them off
 * the window, and ScrollBarRect puts the bars next to the client area that is left. Painting and
 * HitTestFrame use the same rectangle functions, so a change there moves both picture and target.
 * HandleFrameMouse turns hit codes into WM_SYSCOMMAND messages. Where HasDesktopFrame holds, the
 * caption is not painted here, but its height still counts in all sizes.
 */
#include "platform/windows/frames/Frame.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/frames/ScrollBarFace.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/painting/SolidFill.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

namespace {

/// Corners are easier to grab than the border's thickness allows.
constexpr int kCornerGrip = 16;

// WS_CAPTION is made of WS_BORDER and WS_DLGFRAME, so both bits must be there; a simple test would
// also accept a plain border.
bool HasCaption(DWORD style) {
    return (style & WS_CAPTION) == WS_CAPTION;
}

int CaptionHeight(DWORD exStyle) {
    return GetSystemMetrics((exStyle & WS_EX_TOOLWINDOW) ? SM_CYSMCAPTION : SM_CYCAPTION);
}

// The thickest kind wins and they don't add up, except for the two thin lines at the end. As
// WS_CAPTION contains WS_DLGFRAME, a window with a caption but no sizing border gets the dialog
// frame of 3.
int BorderThickness(DWORD style, DWORD exStyle) {
    if (style & WS_THICKFRAME) {
        return GetSystemMetrics(SM_CXFRAME);
    }
    if ((style & WS_DLGFRAME) || (exStyle & WS_EX_DLGMODALFRAME)) {
        return GetSystemMetrics(SM_CXDLGFRAME);
    }
    return ((style & WS_BORDER) ? 1 : 0) + ((exStyle & WS_EX_STATICEDGE) ? 1 : 0);
}

/// A frame of one pixel; the rectangle shrinks to what is inside.
void FrameOnce(HDC context, CRect& rect, COLORREF color) {
    // The stock brush takes on any colour, so no brush has to be made and deleted for each line.
    SetDCBrushColor(context, color);
    FrameRect(context, rect, static_cast<HBRUSH>(GetStockObject(DC_BRUSH)));
    rect.DeflateRect(1, 1);
}

struct CaptionButton {
    int hitCode;
    DWORD style;  ///< windows of this style have the button
};
/// From the right.
constexpr CaptionButton kCaptionButtons[] = {
    {HTCLOSE, WS_SYSMENU}, {HTMAXBUTTON, WS_MAXIMIZEBOX}, {HTMINBUTTON, WS_MINIMIZEBOX}};

bool HasButton(const Window& window, const CaptionButton& button) {
    // On a child without a system menu the last two bits mean group and tab stop.
    const bool boxes = (window.style & WS_SYSMENU) && !(window.exStyle & WS_EX_TOOLWINDOW);
    // The close button needs only the system menu; the other two need it as well as their own
    // style, and a tool window doesn't get them.
    return (window.style & button.style) && (button.hitCode == HTCLOSE || boxes);
}

/// The button that brought a state leads out of it again.
bool Restores(const Window& window, int hitCode) {
    return (hitCode == HTMAXBUTTON && (window.style & WS_MAXIMIZE)) ||
           (hitCode == HTMINBUTTON && (window.style & WS_MINIMIZE));
}

/// The caption without its borders, counted from the window's corner.
CRect CaptionRect(const Window& window) {
    const int border = BorderThickness(window.style, window.exStyle);
    return {border, border, window.Width() - border, border + CaptionHeight(window.exStyle)};
}

// Counts from the right and skips missing buttons, so the others move up. In a window 400 wide
// with a border of 4 and a caption of 23, a button is 34 wide: close takes 362 to 396, maximize
// 328 to 362. A button that the window lacks gives an empty rectangle, which DrawCaption relies
// on.
CRect ButtonRect(const Window& window, int hitCode) {
    const CRect caption = CaptionRect(window);
    const int width = (window.exStyle & WS_EX_TOOLWINDOW) ? caption.Height() : caption.Height() * 3 / 2;
    int right = caption.right;
    for (const CaptionButton& button : kCaptionButtons) {
        if (!HasButton(window, button)) {
            continue;
        }
        if (button.hitCode == hitCode) {
            return {right - width, caption.top, right, caption.bottom};
        }
        right -= width;
    }
    return {};
}

void DrawGlyph(HDC context, const CRect& button, int hitCode, bool restores, COLORREF color) {
    // The box gets an odd size, so that it has a middle pixel: a height of 23 gives half 4 and a
    // box of 9, and the smallest is 7.
    const int half = std::max(button.Height() / 5, 3);
    const CPoint center = button.CenterPoint();
    const CRect box(center.x - half, center.y - half, center.x + half + 1, center.y + half + 1);
    const HPEN pen = CreatePen(PS_SOLID, 1, color);
    const HGDIOBJ oldPen = SelectObject(context, pen);
    const HGDIOBJ oldBrush = SelectObject(context, GetStockObject(NULL_BRUSH));
    if (hitCode == HTCLOSE) {
        MoveToEx(context, box.left, box.top, nullptr);
        // LineTo leaves out its end point, so the lines aim one pixel past the box.
        LineTo(context, box.right, box.bottom);
        MoveToEx(context, box.left, box.bottom - 1, nullptr);
        LineTo(context, box.right, box.top - 1);
    } else if (hitCode == HTMINBUTTON && !restores) {
        MoveToEx(context, box.left, center.y, nullptr);
        LineTo(context, box.right, center.y);
    } else if (restores) {
        // Two overlapping windows: the front one whole, and of the rear one only the edges that
        // stick out above and to the right.
        Rectangle(context, box.left, box.top + 2, box.right - 2, box.bottom);
        MoveToEx(context, box.left + 2, box.top + 2, nullptr);
        LineTo(context, box.left + 2, box.top);
        LineTo(context, box.right - 1, box.top);
        LineTo(context, box.right - 1, box.bottom - 3);
        LineTo(context, box.right - 3, box.bottom - 3);
    } else {
        Rectangle(context, box.left, box.top, box.right, box.bottom);
    }
    // The old objects go back first, since a pen must not be deleted while it is selected.
    SelectObject(context, oldBrush);
    SelectObject(context, oldPen);
    DeleteObject(pen);
}

void DrawCaption(HDC context, const Window& window) {
    const bool active = window.drawnActive;
    const CRect caption = CaptionRect(window);
    const COLORREF background = GetSysColor(active ? COLOR_ACTIVECAPTION : COLOR_INACTIVECAPTION);
    const COLORREF foreground = GetSysColor(active ? COLOR_CAPTIONTEXT : COLOR_INACTIVECAPTIONTEXT);
    FillSolid(context, caption, background);
    CRect text = caption;
    text.left += caption.Height() / 4;
    for (const CaptionButton& button : kCaptionButtons) {
        const CRect rect = ButtonRect(window, button.hitCode);
        if (!rect.IsRectEmpty()) {
            DrawGlyph(context, rect, button.hitCode, Restores(window, button.hitCode), foreground);
            // The buttons come from right to left, so in the end the text stops at the leftmost
            // one.
            text.right = rect.left;
        }
    }
    const HGDIOBJ oldFont = SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(context, TRANSPARENT);
    SetTextColor(context, foreground);
    DrawText(context, window.text, window.text.GetLength(), text,
             DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    SelectObject(context, oldFont);
}

// Gives HTNOWHERE unless the point is on the border itself; the larger corner grip only decides
// whether a border point means a corner. With a border of 4, (10, 2) is the top left corner and
// (40, 2) the top edge.
int HitTestSizingBorder(const CRect& whole, POINT point, int border) {
    const int corner = std::max(kCornerGrip, border);
    const bool left = point.x < whole.left + border;
    const bool right = point.x >= whole.right - border;
    const bool top = point.y < whole.top + border;
    const bool bottom = point.y >= whole.bottom - border;
    if (!left && !right && !top && !bottom) {
        return HTNOWHERE;
    }
    const bool nearLeft = point.x < whole.left + corner;
    const bool nearRight = point.x >= whole.right - corner;
    const bool nearTop = point.y < whole.top + corner;
    const bool nearBottom = point.y >= whole.bottom - corner;
    // In a window narrower than two grips a point can be near both sides; then left wins, and top
    // before bottom.
    if (nearTop && (nearLeft || nearRight)) {
        return nearLeft ? HTTOPLEFT : HTTOPRIGHT;
    }
    if (nearBottom && (nearLeft || nearRight)) {
        return nearLeft ? HTBOTTOMLEFT : HTBOTTOMRIGHT;
    }
    return left ? HTLEFT : right ? HTRIGHT : top ? HTTOP : HTBOTTOM;
}

/// Below the caption, so that the mouse is released on no item.
void OpenIconMenu(HWND handle) {
    // The client area's corner, in screen coordinates as the message expects them.
    POINT corner{};
    ClientToScreen(handle, &corner);
    SendMessage(handle, WM_SYSCOMMAND, SC_MOUSEMENU,
                MAKELPARAM(static_cast<DWORD_PTR>(corner.x), static_cast<DWORD_PTR>(corner.y)));
    // A second click on the icon closes the menu, and would open it again. As a double click it does more.
    MSG press;
    // Looks before it removes, so that a click on another part of the frame stays in the queue.
    if (PeekMessage(&press, handle, WM_NCLBUTTONDOWN, WM_NCLBUTTONDOWN, PM_NOREMOVE) && press.wParam == HTSYSMENU) {
        PeekMessage(&press, handle, WM_NCLBUTTONDOWN, WM_NCLBUTTONDOWN, PM_REMOVE);
    }
}

}  // namespace

// A window without `top`, a tool window, a floating one or one that keeps the program's frame gets
// its caption from DrawCaption, if it has one.
bool HasDesktopFrame(const Window& window) {
    return window.top && !window.top->programFrame && !window.top->floating && HasCaption(window.style) &&
           !(window.exStyle & WS_EX_TOOLWINDOW);
}

// Left, top, right and bottom; scroll bars are not included. A sizable window with caption and
// client edge has 4 + 2 = 6 at the sides and 6 + 23 = 29 at the top, at 96 dots an inch.
RECT FrameSizes(DWORD style, DWORD exStyle) {
    const int side = BorderThickness(style, exStyle) + ((exStyle & WS_EX_CLIENTEDGE) ? GetSystemMetrics(SM_CXEDGE) : 0);
    return {side, side + (HasCaption(style) ? CaptionHeight(exStyle) : 0), side, side};
}

void ShrinkToClient(const Window& window, RECT& rect) {
    const RECT frame = FrameSizes(window.style, window.exStyle);
    CRect client = rect;
    client.DeflateRect(&frame);
    // A minimized window has an empty client area at the usual corner.
    if (window.style & WS_MINIMIZE) {
        client.right = client.left;
        client.bottom = client.top;
    }
    const int barWidth = GetSystemMetrics(SM_CXVSCROLL);
    const int barHeight = GetSystemMetrics(SM_CYHSCROLL);
    // A bar takes its room only if the client area is large enough for it. The vertical one may
    // use up the whole width, while the horizontal one must leave at least a row.
    if ((window.style & WS_VSCROLL) && client.Width() >= barWidth) {
        ((window.exStyle & WS_EX_LEFTSCROLLBAR) ? client.left : client.right) +=
            (window.exStyle & WS_EX_LEFTSCROLLBAR) ? barWidth : -barWidth;
    }
    if ((window.style & WS_HSCROLL) && client.Height() > barHeight) {
        client.bottom -= barHeight;
    }
    // Frames larger than the window would turn the rectangle inside out; it becomes empty instead.
    client.right = std::max(client.left, client.right);
    client.bottom = std::max(client.top, client.bottom);
    rect = client;
}

// Builds on window.client, from which ShrinkToClient has already taken the bars' room, so the bars
// lie directly outside it. Empty if the window lacks the style.
RECT ScrollBarRect(const Window& window, int bar) {
    const CRect client = window.client;
    if (bar == SB_HORZ && (window.style & WS_HSCROLL)) {
        return {client.left, client.bottom, client.right, client.bottom + GetSystemMetrics(SM_CYHSCROLL)};
    }
    if (bar == SB_VERT && (window.style & WS_VSCROLL)) {
        const int width = GetSystemMetrics(SM_CXVSCROLL);
        const int left = (window.exStyle & WS_EX_LEFTSCROLLBAR) ? client.left - width : client.right;
        return {left, client.top, left + width, client.bottom};
    }
    return {};
}

// The order decides where areas overlap: the sizing border comes before the caption, so the
// topmost strip resizes, and the buttons come before the caption that they lie on. What is left,
// such as a fixed border or the corner between the bars, is HTBORDER.
int HitTestFrame(const Window& window, POINT screen) {
    CPoint point(CPoint(screen) - WindowOrigin(window));
    const CRect whole(0, 0, window.Width(), window.Height());
    if (!whole.PtInRect(point)) {
        return HTNOWHERE;
    }
    if (ClientPlaceOf(window).PtInRect(point)) {
        return HTCLIENT;
    }
    const int border = BorderThickness(window.style, window.exStyle);
    // A maximized or minimized window is not resized by its edges, so they fall through to the
    // tests below.
    if ((window.style & WS_THICKFRAME) && !(window.style & (WS_MAXIMIZE | WS_MINIMIZE))) {
        if (const int edge = HitTestSizingBorder(whole, point, border); edge != HTNOWHERE) {
            return edge;
        }
    }
    // The edges above were tested as they are seen. Caption, buttons and bars are laid out
    // unmirrored, so the point is flipped for them: in a width of 400, x 399 becomes 0.
    if (window.IsMirrored()) {
        point.x = whole.right - 1 - point.x;
    }
    if (HasCaption(window.style) && CaptionRect(window).PtInRect(point)) {
        for (const CaptionButton& button : kCaptionButtons) {
            if (ButtonRect(window, button.hitCode).PtInRect(point)) {
                return button.hitCode;
            }
        }
        return HTCAPTION;
    }
    if (CRect(ScrollBarRect(window, SB_VERT)).PtInRect(point)) {
        return HTVSCROLL;
    }
    if (CRect(ScrollBarRect(window, SB_HORZ)).PtInRect(point)) {
        return HTHSCROLL;
    }
    return HTBORDER;
}

// `rect` shrinks with each ring that is painted, so the steps must go from the outside in and take
// up the same room as FrameSizes.
void PaintFrameInto(HWND handle, HDC context) {
    const Window* window = Find(handle);
    if (!window) {
        return;
    }
    const COLORREF face = GetSysColor(COLOR_BTNFACE);
    CRect rect(0, 0, window->Width(), window->Height());
    const int border = BorderThickness(window->style, window->exStyle);
    if (border > 0) {
        const bool active = HasCaption(window->style) && window->drawnActive;
        // Only the outermost line shows whether the window is active, and only with a caption; the
        // rest of the border has the face colour.
        FrameOnce(context, rect, GetSysColor(active ? COLOR_WINDOWFRAME : COLOR_BTNSHADOW));
        for (int i = 1; i < border; ++i) {
            FrameOnce(context, rect, face);
        }
    }
    if (HasCaption(window->style) && !HasDesktopFrame(*window)) {
        DrawCaption(context, *window);
    }
    // Left out even where the desktop draws the caption, as the client edge lies below it in
    // either case.
    if (HasCaption(window->style)) {
        rect.top += CaptionHeight(window->exStyle);
    }
    if (window->exStyle & WS_EX_CLIENTEDGE) {
        // Two rings, to match the SM_CXEDGE of 2 that FrameSizes adds for this style.
        FrameOnce(context, rect, GetSysColor(COLOR_BTNSHADOW));
        FrameOnce(context, rect, GetSysColor(COLOR_WINDOW));
    }
    for (const int bar : {SB_HORZ, SB_VERT}) {
        const RECT barRect = ScrollBarRect(*window, bar);
        if (!IsRectEmpty(&barRect)) {
            const ScrollBarData& data = window->scrollBars[bar];
            DrawScrollBar(context, {barRect, bar == SB_VERT, data}, data, ScrollPart::None);
        }
    }
    // The square where the two bars meet belongs to neither, and would keep old pixels.
    if ((window->style & WS_HSCROLL) && (window->style & WS_VSCROLL)) {
        const CRect vertical = ScrollBarRect(*window, SB_VERT);
        const CRect horizontal = ScrollBarRect(*window, SB_HORZ);
        FillSolid(context, {vertical.left, horizontal.top, vertical.right, horizontal.bottom}, face);
    }
}

void PaintFrame(HWND handle) {
    const HDC context = GetWindowDC(handle);
    if (context) {
        PaintFrameInto(handle, context);
        ReleaseDC(handle, context);
    }
}

bool IsCaptionButton(const Window& window, int hitCode) {
    // On windows without the button the same codes mean buttons of the program's own.
    const auto button = std::ranges::find(kCaptionButtons, hitCode, &CaptionButton::hitCode);
    return button != std::end(kCaptionButtons) && HasCaption(window.style) && HasButton(window, *button);
}

// A button acts on release, not on press, so the press is remembered between calls in one static
// object, together with its window. Scroll bars, moving and sizing start their command at once.
LRESULT HandleFrameMouse(HWND handle, UINT message, int hitCode, POINT screen) {
    using WindowAndButton = std::pair<HWND, int>;
    static MousePress<WindowAndButton> buttonPress;
    const Window* window = Find(handle);
    if (!window) {
        return 0;
    }
    // Each branch calls this last and doesn't read `window` afterwards, since the program may
    // destroy the window while it handles the command.
    const auto command = [&](UINT number) {
        SendMessage(handle, WM_SYSCOMMAND, number,
                    MAKELPARAM(static_cast<DWORD_PTR>(screen.x), static_cast<DWORD_PTR>(screen.y)));
    };
    if (message == WM_NCLBUTTONUP) {
        if (buttonPress.Release({handle, hitCode})) {
            // Restores is asked before the buttons' own meaning, so the maximize button of a
            // maximized window sends SC_RESTORE.
            command(hitCode == HTCLOSE           ? SC_CLOSE
                    : Restores(*window, hitCode) ? SC_RESTORE
                    : hitCode == HTMINBUTTON     ? SC_MINIMIZE
                                                 : SC_MAXIMIZE);
        }
        return 0;
    }
    const bool isDouble = message == WM_NCLBUTTONDBLCLK;
    // Comes before the test for a double click, so that the second of two quick clicks on a button
    // counts as a press too.
    if (IsCaptionButton(*window, hitCode)) {
        buttonPress.Note(handle, {handle, hitCode});
    } else if (hitCode == HTSYSMENU) {
        isDouble ? command(SC_CLOSE) : OpenIconMenu(handle);
    } else if (hitCode == HTVSCROLL || hitCode == HTHSCROLL) {
        // The low four bits of a system command are free for details; here they carry the hit code
        // and so tell which bar was pressed.
        command((hitCode == HTVSCROLL ? SC_VSCROLL : SC_HSCROLL) | static_cast<UINT>(hitCode));
    } else if (hitCode == HTCAPTION && isDouble && (window->style & WS_MAXIMIZEBOX) && (window->style & WS_SYSMENU)) {
        command((window->style & (WS_MAXIMIZE | WS_MINIMIZE)) ? SC_RESTORE : SC_MAXIMIZE);
    } else if (hitCode == HTCAPTION) {
        // Only top-level windows can be active; a child with a caption is just moved.
        if (window->IsTopLevel()) {
            Activate(handle, ActivationCause::Mouse);
        }
        command(SC_MOVE | HTCAPTION);
    } else if (hitCode >= HTSIZEFIRST && hitCode <= HTSIZELAST) {
        // Sizing commands number the edges from 1, in the order of the hit codes: HTLEFT, the
        // first, gives 1.
        command(SC_SIZE | static_cast<UINT>(hitCode - HTSIZEFIRST + 1));
    }
    return 0;
}

}  // namespace windows

using namespace windows;

BOOL UseDesktopFrame(HWND handle, BOOL use) {
    Window* window = Find(handle);
    if (!window || !window->top) {
        return FALSE;
    }
    // The field has the opposite sense of `use`. Without a change the costly steps are skipped,
    // and the result is still TRUE.
    if (window->top->programFrame != !use) {
        window->top->programFrame = !use;
        RefreshOnDisplay(*window);
        // Neither moves nor sizes the window; SWP_FRAMECHANGED alone has the client area worked
        // out again for the new frame.
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
        // The surface now begins at another corner of the window.
        RedrawWindow(handle, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    }
    return TRUE;
}

BOOL UseFloatingWindow(HWND handle, BOOL use) {
    Window* window = Find(handle);
    if (!window || !window->top) {
        return FALSE;
    }
    // HasDesktopFrame depends on this flag, so the display has to be refreshed after it is set,
    // not before.
    window->top->floating = use != FALSE;
    RefreshOnDisplay(*window);
    return TRUE;
}

// The way back from client area to window, without scroll bars; the unnamed menu parameter has no
// effect. With only WS_CAPTION, (0, 0, 300, 200) becomes (-3, -26, 303, 203) at 96 dots an inch.
BOOL AdjustWindowRectEx(RECT* rect, DWORD style, BOOL, DWORD exStyle) {
    const RECT frame = FrameSizes(style, exStyle);
    *rect = {rect->left - frame.left, rect->top - frame.top, rect->right + frame.right, rect->bottom + frame.bottom};
    return TRUE;
}
