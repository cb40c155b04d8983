/*
 * Small windows to try things on: a panel, a button, a text field, a counter, a chip that can be
 * dragged from panel to panel, and a translucent disc. All but the disc are Parts; they handle the
 * messages they care about and leave the rest to Part, which calls their Paint. Their text is kept
 * as the window text alone, so a change means setting that and invalidating the window. The chip
 * knows a panel by its class name, so the name in Chip::Drop must stay the one that Panel
 * registers.
 */
#include "tools/trial/Parts.h"

#include <cmath>

#include "platform/windows/accessibility/WindowAccessible.h"

namespace trial {

namespace {

/// The answer has a reference of its own.
LRESULT GiveOut(WindowAccessible* object) {
    const LRESULT answer = LresultFromObject(object);
    object->Release();
    return answer;
}

}  // namespace

// ---- Panel ----

Panel::Panel(const char16_t* text, const Place& place, COLORREF color)
    : Part(u"TrialPanel", text, place), color_(color) {}

void Panel::Paint(HDC context, const CRect& client) {
    FillWith(context, client, color_);
    FrameRect(context, &client, GetSysColorBrush(COLOR_BTNSHADOW));
    SetTextColor(context, GetSysColor(COLOR_BTNTEXT));
    // The format replaces the centred default, so the label starts in the upper left corner.
    DrawLabel(context, {client.left + 6, client.top + 3, client.right, client.bottom}, TextOf(Window()), DT_LEFT);
}

// ---- PushButton ----

class PushButton::Accessible : public WindowAccessible {
public:
    explicit Accessible(PushButton& button) : WindowAccessible(button.Window()), button_(button) {}

    HRESULT get_accRole(VARIANT, VARIANT* role) override {
        *role = ChildNumber(ROLE_SYSTEM_PUSHBUTTON);
        return S_OK;
    }
    HRESULT get_accDefaultAction(VARIANT, BSTR* action) override {
        *action = SysAllocString(u"Press");
        return S_OK;
    }
    // Runs the action directly, without the pressed look, the focus or the capture that a click
    // brings.
    HRESULT accDoDefaultAction(VARIANT) override {
        button_.action_();
        return S_OK;
    }

private:
    PushButton& button_;
};

PushButton::PushButton(const char16_t* text, const Place& place, std::function<void()> action)
    : Part(u"TrialButton", text, place), action_(std::move(action)) {}

LRESULT PushButton::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        // Part registers its classes with CS_DBLCLKS, so the second press of two quick clicks
        // arrives as a double click. Treating it as a press keeps that click from being lost.
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            pressed_ = true;
            SetFocus(Window());
            SetCapture(Window());
            InvalidateRect(Window(), nullptr, FALSE);
            return 0;
        case WM_LBUTTONUP: {
            CRect client;
            GetClientRect(Window(), &client);
            // Has to be worked out before ReleaseCapture, which sends WM_CAPTURECHANGED and so
            // clears pressed_. The point is in client coordinates and may lie outside, as the
            // capture also brings releases from there.
            const bool hit = pressed_ && client.PtInRect(CPoint(lParam));
            ReleaseCapture();
            if (hit) {
                // Last, because the action may end this window.
                action_();
            }
            return 0;
        }
        // Comes after a normal release and also when another window takes the capture. In the
        // second case a later release finds pressed_ false and does nothing.
        case WM_CAPTURECHANGED:
            pressed_ = false;
            InvalidateRect(Window(), nullptr, FALSE);
            return 0;
        case WM_GETOBJECT:
            return GiveOut(new Accessible(*this));
        case WM_KEYDOWN:
            if (wParam == VK_SPACE || wParam == VK_RETURN) {
                action_();
            }
            return 0;
        // The focus rectangle is part of the picture, so both changes need a repaint.
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            InvalidateRect(Window(), nullptr, FALSE);
            return 0;
        default:
            return Part::OnMessage(message, wParam, lParam);
    }
}

void PushButton::Paint(HDC context, const CRect& client) {
    CRect face = client;
    DrawFrameControl(context, &face, DFC_BUTTON, DFCS_BUTTONPUSH | (pressed_ ? DFCS_PUSHED : 0));
    SetTextColor(context, GetSysColor(COLOR_BTNTEXT));
    DrawLabel(context, client, TextOf(Window()));
    if (GetFocus() == Window()) {
        face.DeflateRect(4, 4);
        DrawFocusRect(context, &face);
    }
}

// ---- TypeField ----

class TypeField::Accessible : public WindowAccessible {
public:
    explicit Accessible(HWND window) : WindowAccessible(window) {}

    HRESULT get_accRole(VARIANT, VARIANT* role) override {
        *role = ChildNumber(ROLE_SYSTEM_TEXT);
        return S_OK;
    }
    // The window text is this field's value, so the name is a fixed one.
    HRESULT get_accName(VARIANT, BSTR* name) override {
        *name = SysAllocString(u"Text");
        return S_OK;
    }
    HRESULT get_accValue(VARIANT, BSTR* value) override {
        *value = SysAllocString(TextOf(Window()));
        return S_OK;
    }
    HRESULT put_accValue(VARIANT, BSTR value) override {
        SetWindowText(Window(), value);
        InvalidateRect(Window(), nullptr, FALSE);
        return S_OK;
    }
};

TypeField::TypeField(const Place& place) : Part(u"TrialField", u"", place) {}

LRESULT TypeField::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_LBUTTONDOWN:
            SetFocus(Window());
            return 0;
        // A thread's windows share one caret, so it is made when the focus comes and destroyed
        // when it goes. A new caret is hidden until ShowCaret.
        case WM_SETFOCUS:
            CreateCaret(Window(), nullptr, 1, 15);
            PlaceCaret();
            ShowCaret(Window());
            return 0;
        case WM_KILLFOCUS:
            DestroyCaret();
            return 0;
        case WM_GETOBJECT:
            return GiveOut(new Accessible(Window()));
        case WM_CHAR:
            Type(static_cast<WCHAR>(wParam));
            return 0;
        default:
            return Part::OnMessage(message, wParam, lParam);
    }
}

// Backspace takes the last character away, and other control characters, such as Tab or Enter,
// leave the text as it was. Typing always happens at the end, so the caret is placed anew from the
// whole text.
void TypeField::Type(WCHAR character) {
    CString text = TextOf(Window());
    if (character == u'\b') {
        text = text.Left(text.GetLength() - 1);
    } else if (character >= u' ') {
        text += character;
    }
    SetWindowText(Window(), text);
    InvalidateRect(Window(), nullptr, FALSE);
    PlaceCaret();
}

// Measures the text in the font that DrawLabel uses and adds the 5 pixels at which Paint starts
// it: a text 40 wide puts the caret at 45. Font and margin must change in both places together.
void TypeField::PlaceCaret() {
    const HDC context = GetDC(Window());
    SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    const CString text = TextOf(Window());
    SIZE extent{};
    GetTextExtentPoint32(context, text, text.GetLength(), &extent);
    ReleaseDC(Window(), context);
    SetCaretPos(5 + extent.cx, 4);
}

void TypeField::Paint(HDC context, const CRect& client) {
    FillRect(context, &client, GetSysColorBrush(COLOR_WINDOW));
    CRect edge = client;
    DrawEdge(context, &edge, EDGE_SUNKEN, BF_RECT);
    SetTextColor(context, GetSysColor(COLOR_WINDOWTEXT));
    // DT_NOPREFIX shows a typed ampersand as it is. Otherwise it would vanish into an underline
    // and the measured width would no longer fit.
    DrawLabel(context, {client.left + 5, client.top, client.right, client.bottom}, TextOf(Window()),
              DT_LEFT | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

// ---- Ticker ----

Ticker::Ticker(const Place& place) : Part(u"TrialTicker", u"0 ticks", place) {
    // In milliseconds, so the count rises about ten times a second.
    constexpr UINT interval = 100;
    SetTimer(Window(), 1, interval, nullptr);
}

LRESULT Ticker::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_TIMER) {
        return Part::OnMessage(message, wParam, lParam);
    }
    CString text;
    text.Format(u"%d ticks", ++ticks_);
    SetWindowText(Window(), text);
    InvalidateRect(Window(), nullptr, FALSE);
    return 0;
}

void Ticker::Paint(HDC context, const CRect& client) {
    FillRect(context, &client, GetSysColorBrush(COLOR_INFOBK));
    SetTextColor(context, GetSysColor(COLOR_INFOTEXT));
    DrawLabel(context, client, TextOf(Window()));
}

// ---- Chip ----

Chip::Chip(const char16_t* text, const Place& place) : Part(u"TrialChip", text, place) {}

LRESULT Chip::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_LBUTTONDOWN:
            // The point of the chip, in its own coordinates, that stays under the mouse during the
            // drag.
            grip_ = CPoint(lParam);
            SetCapture(Window());
            BringWindowToTop(Window());
            return 0;
        case WM_MOUSEMOVE:
            if (GetCapture() == Window()) {
                // Finds the new upper left corner. Gripped at (10, 5) with the mouse now at (30,
                // 25), the corner moves by (20, 20); MapWindowPoints then turns this into the
                // parent's coordinates, which SetWindowPos expects for a child.
                CPoint corner(lParam);
                corner.Offset(-grip_.x, -grip_.y);
                MapWindowPoints(Window(), GetParent(Window()), &corner, 1);
                SetWindowPos(Window(), nullptr, corner.x, corner.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
            }
            return 0;
        case WM_LBUTTONUP:
            if (GetCapture() == Window()) {
                Drop();
                ReleaseCapture();
            }
            return 0;
        default:
            return Part::OnMessage(message, wParam, lParam);
    }
}

// Moves the chip to the panel under the mouse, if there is one, without a jump on the screen. The
// place is taken in screen coordinates first, because those stay valid when the parent changes.
void Chip::Drop() {
    CRect place;
    GetWindowRect(Window(), &place);
    POINT under{};
    GetCursorPos(&under);
    // While visible, the chip itself would be the window found under the mouse.
    ShowWindow(Window(), SW_HIDE);
    const HWND target = WindowFromPoint(under);
    WCHAR name[32] = {};
    GetClassName(target, name, 32);
    // If no window is found, the name stays empty and the chip keeps its parent.
    if (CString(name) == u"TrialPanel" && target != GetParent(Window())) {
        SetParent(Window(), target);
    }
    CPoint corner = place.TopLeft();
    // Asks for the parent again, as it may be the new one by now.
    ScreenToClient(GetParent(Window()), &corner);
    // Shows the chip again and, without SWP_NOZORDER, puts it on top of its siblings.
    SetWindowPos(Window(), nullptr, corner.x, corner.y, 0, 0, SWP_NOSIZE | SWP_SHOWWINDOW | SWP_NOACTIVATE);
}

void Chip::Paint(HDC context, const CRect& client) {
    FillWith(context, client, RGB(255, 214, 102));
    FrameRect(context, &client, GetSysColorBrush(COLOR_WINDOWTEXT));
    SetTextColor(context, GetSysColor(COLOR_WINDOWTEXT));
    DrawLabel(context, client, TextOf(Window()));
}

// ---- Disc ----

Disc::Disc(HWND owner, CPoint corner) {
    constexpr int size = 120;
    constexpr int radius = size / 2;
    WNDCLASSEX plain{};
    plain.cbSize = sizeof plain;
    // The default procedure is enough, because UpdateLayeredWindow supplies the picture and
    // nothing is painted on request.
    plain.lpfnWndProc = DefWindowProc;
    plain.lpszClassName = u"TrialDisc";
    // Fails for a second disc, which does no harm: the class is already there for CreateWindowEx.
    RegisterClassEx(&plain);
    window_ = CreateWindowEx(WS_EX_LAYERED | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, u"TrialDisc", u"Disc", WS_POPUP,
                             corner.x, corner.y, size, size, owner, nullptr, nullptr, nullptr);
    BITMAPINFO format{};
    // The negative height puts the top row first, so the pixels can be written in reading order.
    format.bmiHeader = {sizeof(BITMAPINFOHEADER), size, -size, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    const HBITMAP bitmap = CreateDIBSection(nullptr, &format, DIB_RGB_COLORS, &bits, nullptr, 0);
    auto* pixel = static_cast<DWORD*>(bits);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // Adding 0.5 measures from the middle of each pixel, so columns 59 and 60 are equally
            // far from the centre.
            const double distance = std::hypot(x - radius + 0.5, y - radius + 0.5);
            // Denser towards the rim; colours carry the alpha in themselves.
            const DWORD alpha = distance < radius ? static_cast<DWORD>(60 + 160 * distance / radius) : 0;
            *pixel++ = alpha << 24 | (alpha * 0x2E / 255) << 16 | (alpha * 0x86 / 255) << 8 | alpha * 0xC1 / 255;
        }
    }
    const HDC context = CreateCompatibleDC(nullptr);
    const HGDIOBJ before = SelectObject(context, bitmap);
    SIZE extent{size, size};
    POINT origin{};
    BLENDFUNCTION blend{AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    UpdateLayeredWindow(window_, nullptr, nullptr, &extent, context, &origin, 0, &blend, ULW_ALPHA);
    // A bitmap cannot be deleted while it is selected into a context.
    SelectObject(context, before);
    DeleteDC(context);
    DeleteObject(bitmap);
    // The window is shown only once it has its picture, and it does not take the activation.
    ShowWindow(window_, SW_SHOWNOACTIVATE);
}

Disc::~Disc() {
    DestroyWindow(window_);
}

}  // namespace trial
