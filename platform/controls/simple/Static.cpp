/*
 * Shows a text, a picture, a filled or framed rectangle or a line, as the type bits of the
 * window's style say. Handle keeps the one piece of state, the picture's handle, and Paint picks
 * the drawing by Kind each time, so no drawing mode is stored. A new picture passes through
 * FitToPicture, which may resize the window to it, and PictureSize serves both that and the
 * drawing, so the two agree. TextFormatOf turns style bits into DrawText flags and depends on
 * nothing else.
 */
#include "platform/controls/simple/Static.h"

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"

namespace controls {

LRESULT Static::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCCREATE:
            if (HasStyle(SS_SUNKEN)) {
                ::SetWindowLong(Window(), GWL_EXSTYLE,
                                ::GetWindowLong(Window(), GWL_EXSTYLE) | static_cast<LONG>(WS_EX_STATICEDGE));
            }
            return Default(message, wParam, lParam);
        case WM_CREATE: {
            const auto& create = *reinterpret_cast<const CREATESTRUCT*>(lParam);
            // For a picture control the window name is no caption but the name of the resource to
            // load; without a name the control starts empty and waits for STM_SETIMAGE or
            // STM_SETICON.
            if (IsPicture() && create.lpszName) {
                LoadPicture(create.lpszName, create.hInstance);
            }
            return 0;
        }
        case WM_GETDLGCODE:
            return DLGC_STATIC;
        case WM_NCHITTEST:
            // HTTRANSPARENT hands the mouse to the window below in the same thread. Without
            // SS_NOTIFY no click from the mouse arrives here, which is why the button cases notify
            // without testing the style.
            return HasStyle(SS_NOTIFY) ? HTCLIENT : HTTRANSPARENT;
        case WM_LBUTTONDOWN:
            Notify(STN_CLICKED);
            return 0;
        case WM_LBUTTONDBLCLK:
            Notify(STN_DBLCLK);
            return 0;
        case WM_ENABLE:
            Invalidate();
            // Unlike clicks, this message comes whatever the style is, so SS_NOTIFY has to be
            // tested here.
            if (HasStyle(SS_NOTIFY)) {
                Notify(wParam ? STN_ENABLE : STN_DISABLE);
            }
            return 0;
        case WM_SETTEXT: {
            // The new text must be stored before the redraw, since PaintText reads it back through
            // Text().
            const LRESULT result = Default(message, wParam, lParam);
            // At once: it often says what the program is about to do for a while.
            ::RedrawWindow(Window(), nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
            return result;
        }
        case STM_SETICON:
            return SetPicture(reinterpret_cast<HANDLE>(wParam));
        // The handle travels in lParam here but in wParam for STM_SETICON. The image type in
        // wParam is not looked at: the style alone decides how the handle is used.
        case STM_SETIMAGE:
            return SetPicture(reinterpret_cast<HANDLE>(lParam));
        case STM_GETICON:
        case STM_GETIMAGE:
            return reinterpret_cast<LRESULT>(picture_);
        default:
            return Default(message, wParam, lParam);
    }
}

// ---- pictures ----

void Static::LoadPicture(LPCTSTR name, HINSTANCE module) {
    picture_ = Kind() == SS_ICON ? static_cast<HANDLE>(::LoadIcon(module, name))
                                 : static_cast<HANDLE>(::LoadBitmap(module, name));
    FitToPicture();
}

// Swaps the handle and gives the former one back without destroying it, so the sender can free it.
// A null picture clears the control, and the window then keeps its last size.
LRESULT Static::SetPicture(HANDLE picture) {
    const HANDLE former = picture_;
    picture_ = picture;
    FitToPicture();
    Invalidate();
    return reinterpret_cast<LRESULT>(former);
}

// A bitmap is measured by itself, while an icon counts as the system's icon size whatever its own
// is, and DrawIconEx stretches it to that. The zeroed struct makes the answer 0 by 0 if GetObject
// fails.
SIZE Static::PictureSize() const {
    BITMAP bitmap{};
    if (Kind() == SS_BITMAP) {
        ::GetObject(picture_, sizeof bitmap, &bitmap);
        return {bitmap.bmWidth, bitmap.bmHeight};
    }
    return {::GetSystemMetrics(SM_CXICON), ::GetSystemMetrics(SM_CYICON)};
}

void Static::FitToPicture() {
    if (!picture_ || HasStyle(SS_CENTERIMAGE) || HasStyle(SS_REALSIZECONTROL)) {
        return;
    }
    const SIZE size = PictureSize();
    ::SetWindowPos(Window(), nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// ---- painting ----

void Static::Paint(HDC context) {
    const RECT client = Client();
    // UseFont changes the font of a context that is not ours, so the one found is put back at the
    // end.
    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    const HBRUSH ground = AskColors(context, WM_CTLCOLORSTATIC);
    // An owner-drawn control is left unfilled, as its whole area is the parent's to paint. Without
    // a brush the old ground stays.
    if (ground && Kind() != SS_OWNERDRAW) {
        ::FillRect(context, &client, ground);
    }

    const COLORREF line = Mix(::GetSysColor(COLOR_BTNSHADOW), ::GetSysColor(COLOR_BTNFACE), 40);
    switch (Kind()) {
        case SS_OWNERDRAW:
            PaintOwn(context, client);
            break;
        case SS_ICON:
        case SS_BITMAP:
            PaintPicture(context, client);
            break;
        case SS_BLACKRECT:
            ::FillRect(context, &client, ::GetSysColorBrush(COLOR_WINDOWFRAME));
            break;
        case SS_GRAYRECT:
            ::FillRect(context, &client, ::GetSysColorBrush(COLOR_BTNSHADOW));
            break;
        case SS_WHITERECT:
            ::FillRect(context, &client, ::GetSysColorBrush(COLOR_WINDOW));
            break;
        case SS_BLACKFRAME:
            ::FrameRect(context, &client, ::GetSysColorBrush(COLOR_WINDOWFRAME));
            break;
        case SS_GRAYFRAME:
        case SS_ETCHEDFRAME:
            ::FrameRect(context, &client, ::GetSysColorBrush(COLOR_BTNSHADOW));
            break;
        case SS_WHITEFRAME:
            ::FrameRect(context, &client, ::GetSysColorBrush(COLOR_WINDOW));
            break;
        case SS_ETCHEDHORZ:
        case SS_ETCHEDVERT: {
            // The line lies on the top or left edge, one scaled unit thick; the rest of the client
            // area keeps the ground. This brush is created here and must be deleted, unlike the
            // system colour brushes above.
            RECT rule = client;
            (Kind() == SS_ETCHEDHORZ ? rule.bottom : rule.right) = Scale(1);
            const HBRUSH brush = ::CreateSolidBrush(line);
            ::FillRect(context, &rule, brush);
            ::DeleteObject(brush);
            break;
        }
        default:
            PaintText(context, client);
            break;
    }
    ::SelectObject(context, formerFont);
}

void Static::PaintPicture(HDC context, const RECT& client) {
    if (!picture_) {
        return;
    }
    const SIZE size = PictureSize();
    const bool isCentered = HasStyle(SS_CENTERIMAGE);
    // A picture larger than the control gets a negative start and loses the same on both sides: 32
    // wide in 20 gives (20 - 32) / 2 = -6.
    const int x = isCentered ? (client.right - size.cx) / 2 : 0;
    const int y = isCentered ? (client.bottom - size.cy) / 2 : 0;
    if (Kind() == SS_ICON) {
        ::DrawIconEx(context, x, y, static_cast<HICON>(picture_), size.cx, size.cy, 0, nullptr, DI_NORMAL);
        return;
    }
    const HDC source = ::CreateCompatibleDC(context);
    ::SelectObject(source, picture_);
    BITMAP bitmap{};
    ::GetObject(picture_, sizeof bitmap, &bitmap);
    constexpr int kBitsWithAlpha = 32;
    // AC_SRC_ALPHA expects colours already multiplied by their alpha. Bitmaps of other depths have
    // no alpha to blend and are copied as they are.
    if (bitmap.bmBitsPixel == kBitsWithAlpha) {
        ::AlphaBlend(context, x, y, size.cx, size.cy, source, 0, 0, size.cx, size.cy,
                     {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
    } else {
        ::BitBlt(context, x, y, size.cx, size.cy, source, 0, 0, SRCCOPY);
    }
    ::DeleteDC(source);
}

// Works in three steps, each able to override the one before: alignment by type, then ellipsis,
// then vertical centring. For SS_CENTER | SS_ENDELLIPSIS the first gives DT_CENTER | DT_WORDBREAK
// | DT_EXPANDTABS, and the second trades the word break for DT_END_ELLIPSIS | DT_SINGLELINE.
UINT TextFormatOf(DWORD style) {
    UINT format = (style & SS_NOPREFIX) ? DT_NOPREFIX : 0;
    switch (style & SS_TYPEMASK) {
        case SS_CENTER:
            format |= DT_CENTER | DT_WORDBREAK | DT_EXPANDTABS;
            break;
        case SS_RIGHT:
            format |= DT_RIGHT | DT_WORDBREAK | DT_EXPANDTABS;
            break;
        case SS_SIMPLE:
            format |= DT_SINGLELINE;
            break;
        case SS_LEFTNOWORDWRAP:
            format |= DT_EXPANDTABS;
            break;
        default:
            format |= DT_WORDBREAK | DT_EXPANDTABS;
            break;
    }
    switch (style & SS_ELLIPSISMASK) {
        case SS_ENDELLIPSIS:
            format = (format & ~DT_WORDBREAK) | DT_END_ELLIPSIS | DT_SINGLELINE;
            break;
        case SS_PATHELLIPSIS:
            format = (format & ~DT_WORDBREAK) | DT_PATH_ELLIPSIS | DT_SINGLELINE;
            break;
        case SS_WORDELLIPSIS:
            format = (format & ~DT_WORDBREAK) | DT_WORD_ELLIPSIS | DT_SINGLELINE;
            break;
        default:
            break;
    }
    // DrawText heeds DT_VCENTER only together with DT_SINGLELINE, so centring gives up wrapping.
    return (style & SS_CENTERIMAGE) ? (format & ~DT_WORDBREAK) | DT_SINGLELINE | DT_VCENTER : format;
}

// Runs after AskColors in Paint, so the grey of a disabled control wins over any text colour set
// before.
void Static::PaintText(HDC context, RECT client) {
    if (!IsEnabled()) {
        ::SetTextColor(context, ::GetSysColor(COLOR_GRAYTEXT));
    }
    const CString text = Text();
    ::DrawText(context, text.GetString(), text.GetLength(), &client, TextFormatOf(Style()));
}

// The parent paints while SendMessage waits, so the context and the item on the stack need to live
// only that long. Fields not set here stay zero.
void Static::PaintOwn(HDC context, const RECT& client) {
    DRAWITEMSTRUCT item{};
    item.CtlType = ODT_STATIC;
    item.CtlID = static_cast<UINT>(Id());
    item.itemAction = ODA_DRAWENTIRE;
    item.itemState = IsEnabled() ? 0 : ODS_DISABLED;
    item.hwndItem = Window();
    item.hDC = context;
    item.rcItem = client;
    ::SendMessage(Parent(), WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
}

}  // namespace controls
