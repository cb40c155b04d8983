// Frames of windows, and the grounds of dialogs.

#include <algorithm>

#include "platform/app/mdi/MDIChildWnd.h"
#include "uilib/controls/SafeHwnd.h"
#include "uilib/controls/dialogs/CaptionButton.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

namespace {

// The height of the title bar alone, without the border above it; callers add BordersOf
// themselves.
int CaptionHeightOf(DWORD exStyle) {
    return ::GetSystemMetrics(exStyle & WS_EX_TOOLWINDOW ? SM_CYSMCAPTION : SM_CYCAPTION);
}

/// A maximized window whose frame is drawn here has none.
CSize BordersOf(DWORD style) {
    return style & WS_MAXIMIZE ? CSize(0, 0) : CZavuGlobalUtils::GetSystemBordersByStyle(style);
}

// WS_CAPTION is two bits, WS_BORDER and WS_DLGFRAME together. The whole mask has to match, as a
// window with a mere thin border would pass a test for non-zero.
bool HasCaption(const CWnd* window) {
    return (window->GetStyle() & WS_CAPTION) == WS_CAPTION;
}

// One button can stand for two commands: kMaximize on a maximized window gives SC_RESTORE, so that
// GetCaptionGlyph picks the restore glyph. An unknown hit code gives 0, for which there is no
// glyph.
UINT CommandOf(UINT hitCode, DWORD style) {
    switch (hitCode) {
        case CZavuFrameCaptionButton::kClose:
            return SC_CLOSE;
        case CZavuFrameCaptionButton::kMaximize:
            return style & WS_MAXIMIZE ? SC_RESTORE : SC_MAXIMIZE;
        case CZavuFrameCaptionButton::kMinimize:
            return style & WS_MINIMIZE ? SC_RESTORE : SC_MINIMIZE;
        case CZavuFrameCaptionButton::kHelp:
            return SC_CONTEXTHELP;
        default:
            return 0;
    }
}

struct CaptionText {
    CString title;  ///< also has the hyphen between title and document
    CString document;
    BOOL isDocumentFirst = FALSE;
};

// Splits the window text so that both parts can have colors of their own. With the title "Editor",
// the text "Editor - Notes" becomes "Editor - " and "Notes"; with FWS_PREFIXTITLE, "Notes -
// Editor" becomes "Notes" and " - Editor". Joined in drawing order, the parts always give the full
// text again.
CaptionText CaptionTextOf(const CWnd* window) {
    CString text;
    window->GetWindowText(text);
    const auto* const frame = dynamic_cast<const CFrameWnd*>(window);
    // Only a frame with FWS_ADDTOTITLE has its text put together from title and document. The text
    // of any other window counts as title as a whole.
    if (!frame || !(window->GetStyle() & FWS_ADDTOTITLE)) {
        return {text, {}};
    }
    const CString& title = frame->GetTitle();
    const BOOL isDocumentFirst = (window->GetStyle() & FWS_PREFIXTITLE) != 0;
    // An empty title would match any text below, and the hyphen's three characters would then be
    // cut from the document: "Notes" would become "Not" and "es".
    if (title.IsEmpty()) {
        return {{}, text, isDocumentFirst};
    }
    if ((isDocumentFirst ? text.Right(title.GetLength()) : text.Left(title.GetLength())) != title) {
        // The program has set a text of its own.
        return {text, {}};
    }
    constexpr int kHyphen = 3;
    // With no document open the text may be the title alone. "Editor" then gives 6 rather than 9,
    // and the document comes out empty instead of getting a negative length.
    const int length = std::min(title.GetLength() + kHyphen, text.GetLength());
    return isDocumentFirst ? CaptionText{text.Right(length), text.Left(text.GetLength() - length), TRUE}
                           : CaptionText{text.Left(length), text.Mid(length)};
}

}  // namespace

// ---- the window ----

BOOL CZavuVisualManager2007::OnSetFrameWindowRegion(CWnd* window, CSize size) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager2003::OnSetFrameWindowRegion(window, size);
    }
    if (!SafeHwnd(window) || !m_bLoaded || dynamic_cast<CZavuRibbonBar*>(window)) {
        return FALSE;
    }
    const bool isMenu = IsPopupMenu(window);
    // A region set while the window was smaller would stay and go on clipping it, so it is taken
    // away when the window is maximized.
    if (!isMenu && window->IsZoomed()) {
        window->SetWindowRgn(nullptr, TRUE);
        return TRUE;
    }
    // Width and height of the ellipse that rounds a corner, thus about twice the radius.
    const int corner = isMenu ? 3 : 9;
    const bool isDialog = IsDialog(window);
    CRgn region;
    // The region is created within these conditions. Dialogs without a caption stay rectangular;
    // for all others the rounded region is made first, and the rest of the condition only decides
    // whether its lower corners are squared.
    if (isDialog && !HasCaption(window)) {
        region.CreateRectRgn(0, 0, size.cx + 1, size.cy + 1);
    } else if (region.CreateRoundRectRgn(0, 0, size.cx + 1, size.cy + 1, corner, corner) &&
               (isDialog || dynamic_cast<CMDIChildWnd*>(window))) {
        CRgn body;
        // Full width from below the upper corners to the bottom. Joined to the rounded region, it
        // leaves dialogs and MDI children round at the top only, while menus and main frames keep
        // four round corners.
        body.CreateRectRgn(0, corner, size.cx, size.cy);
        region.CombineRgn(&region, &body, RGN_OR);
    }
    if (!region.GetSafeHandle()) {
        return FALSE;
    }
    // Once set, the region belongs to the system. Without Detach the destructor of CRgn would
    // delete it while the window uses it.
    window->SetWindowRgn(static_cast<HRGN>(region.Detach()), TRUE);
    return TRUE;
}

// Keeps the activation of each window by its handle and repaints the frame at once.
void CZavuVisualManager2007::OnActivateApplication(CWnd* frame, BOOL active) {
    if (SafeHwnd(frame)) {
        // Nobody tells of windows that have gone.
        std::erase_if(m_mapWindowActivation, [](const auto& entry) { return !::IsWindow(entry.first); });
        // A disabled window, such as one behind a modal dialog, counts as inactive even if it is
        // reported active. The entry has to be written before WM_NCPAINT goes out, because
        // SendMessage returns only after the frame has handled it.
        m_mapWindowActivation[frame->m_hWnd] = active && frame->IsWindowEnabled();
        frame->SendMessage(WM_NCPAINT);
    }
}

BOOL CZavuVisualManager2007::OnNcActivateWindow(CWnd* window, BOOL active) {
    if (!SafeHwnd(window)) {
        return FALSE;
    }
    // WF_STAYACTIVE keeps a frame looking active while the activation is elsewhere. The qualified
    // name calls this class's own version, even if a derived class overrides it.
    CZavuVisualManager2007::OnActivateApplication(window, active || (window->m_nFlags & WF_STAYACTIVE));
    return TRUE;
}

// Both skins are needed, as OnNcPaintFrame draws caption and borders in one go. If either is
// missing, the base class paints the whole frame.
BOOL CZavuVisualManager2007::IsOwnerDrawFrameCaption() {
    return CanDraw(m_ctrlMainBorderAppCaption) && m_ctrlMainBorder.IsValid();
}

CSize CZavuVisualManager2007::GetNcCaptionButtonSize(BOOL small) {
    return m_sizeCaptionButton[small ? kSmallCaption : kNormalCaption];
}

// The font stays the property of this object or of the global data; callers select it and must not
// delete it.
CFont* CZavuVisualManager2007::GetBoldFont() {
    return CanDrawStyleImages() && m_fontCaption.GetSafeHandle() ? &m_fontCaption : &GlobalData().fontBold;
}

// The base class's color is taken as it is when there are no style images, and otherwise goes to
// ColorOr as the alternative to the skin's color.
COLORREF CZavuVisualManager2007::GetWindowTextColorFor(BOOL active, BOOL titlePart) {
    const COLORREF usual = CZavuVisualManager2003::GetWindowTextColorFor(active, titlePart);
    const COLORREF title = active ? m_clrAppCaptionActiveTitleText : m_clrAppCaptionInactiveTitleText;
    const COLORREF document = active ? m_clrAppCaptionActiveText : m_clrAppCaptionInactiveText;
    return CanDrawStyleImages() ? ColorOr(titlePart ? title : document, usual) : usual;
}

// Paints everything outside the client area: first the caption, then the borders below it. An
// empty limit means no limit.
BOOL CZavuVisualManager2007::OnNcPaintFrame(CWnd* window, const CObList& captionButtons, CRect limit) {
    if (!IsOwnerDrawFrameCaption() || !SafeHwnd(window)) {
        return CZavuVisualManager2003::OnNcPaintFrame(window, captionButtons, limit);
    }
    CRect rect;
    window->GetWindowRect(&rect);
    CRect client;
    window->GetClientRect(&client);
    window->ClientToScreen(&client);
    client.NormalizeRect();
    const bool isMirrored = (window->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    // A window DC has its origin at the window's corner, so the client area is moved there from
    // screen coordinates: a window at (100, 50) with its client area at (108, 81) gives (8, 31).
    // In a mirrored window x runs from the right edge, so the distance is measured there.
    client.MoveToXY(isMirrored ? rect.right - client.right : client.left - rect.left, client.top - rect.top);
    rect.MoveToXY(0, 0);

    CWindowDC dc(window);
    const CZavuSavedDC saved(&dc);
    if (!limit.IsRectEmpty()) {
        dc.IntersectClipRect(&limit);
    }
    // Keeps the fills below, which span the whole window, from painting over the client area.
    dc.ExcludeClipRect(&client);

    CRect caption = rect;
    const CZavuRibbonBar* const ribbonBar = GetRibbonBarOfFrame(window);
    const bool hasRibbonCaption = ribbonBar && ribbonBar->IsWindowVisible() && ribbonBar->IsReplaceFrameCaption();
    // The borders are gone and the ribbon bar stands in for the caption, so nothing is left to
    // draw here.
    if (hasRibbonCaption && window->IsZoomed()) {
        return TRUE;
    }
    // For a minimized window the caption remains the whole window. Otherwise it is the upper
    // border plus the title bar, if the client area leaves room for one: with a border of 8 and a
    // title bar of 23 it ends at 31, without a title bar at 8.
    if (!window->IsIconic()) {
        const int border = BordersOf(window->GetStyle()).cy;
        caption.bottom =
            border + (client.top > border && HasCaption(window) ? CaptionHeightOf(window->GetExStyle()) : 0);
    }
    if (hasRibbonCaption) {
        // The ribbon bar draws its caption inside the client area; its height is added so that the
        // ground is laid out over both parts as one.
        caption.bottom += ribbonBar->GetCaptionRect().Height();
        DrawRibbonCaptionBack(&dc, caption, IsWindowActive(window));
    } else {
        PaintCaption(&dc, window, caption, captionButtons);
    }
    if (!window->IsZoomed()) {
        rect.top = caption.bottom;
        // The borders start where the caption ends, and the caption is clipped out so that their
        // skin can't spill over it.
        dc.ExcludeClipRect(&caption);
        PaintBorders(&dc, window, rect);
    }
    return TRUE;
}

void CZavuVisualManager2007::PaintCaption(CDC* dc, CWnd* window, const CRect& caption, const CObList& captionButtons) {
    // DrawFrameCaption gets styles and texts but no window. DrawCaptionBack finds the window in
    // this member, to tell dialogs and to choose their brush, so it must be set before the drawing
    // starts.
    const CZavuScopedValue painted(m_pCurrentFrameWnd, window);
    const CaptionText text = CaptionTextOf(window);
    BOOL isOwnIcon = FALSE;
    const HICON icon = CZavuGlobalUtils::GetWndIcon(window, &isOwnIcon, FALSE);
    DrawFrameCaption(dc, caption, window->GetStyle(), window->GetExStyle(), text.title, text.document, icon,
                     text.isDocumentFirst, IsWindowActive(window), m_bCaptionTextCenter, captionButtons);
    // GetWndIcon tells through isOwnIcon whether the icon has to be destroyed here. That must wait
    // until the caption is drawn.
    if (isOwnIcon) {
        ::DestroyIcon(icon);
    }
}

// Draws the same two-part text as the caption, but in a place of the caller's choice. The
// rectangle is a copy, since DrawFrameCaptionText changes the one it gets.
void CZavuVisualManager2007::DrawWindowTitle(CDC* dc, CWnd* window, CRect rect, BOOL active, BOOL center) {
    const CaptionText text = CaptionTextOf(window);
    CFont* const formerFont = dc->SelectObject(GetBoldFont());
    DrawFrameCaptionText(dc, rect, text.title, text.document, text.isDocumentFirst, active,
                         (window->GetExStyle() & WS_EX_LAYOUTRTL) != 0, center);
    dc->SelectObject(formerFont);
}

// Image 0 is for active windows, 1 for inactive ones. MDI children, and dialogs without a skin of
// their own, use the MDI child border, or the main border if that isn't valid.
void CZavuVisualManager2007::PaintBorders(CDC* dc, CWnd* window, const CRect& rect) {
    const int image = IsWindowActive(window) ? 0 : 1;
    const CZavuControlRenderer& plain = m_ctrlMDIChildBorder.IsValid() ? m_ctrlMDIChildBorder : m_ctrlMainBorder;
    if (!IsDialog(window)) {
        (dynamic_cast<CMDIChildWnd*>(window) ? plain : m_ctrlMainBorder).DrawFrame(dc, rect, image);
        // Has to follow the frame, as it paints over the frame's lower part.
        PaintStatusBarBorder(dc, window, rect);
    } else if (m_ctrlDialogBorder.IsValid()) {
        m_ctrlDialogBorder.DrawFrame(dc, rect, image);
    } else {
        // With no dialog skin, the frame gets the dialog's ground up to an outline one pixel wide.
        // The filled part is then clipped out, so that the plain border shows in the outline only.
        // The top isn't inset, because the caption joins there.
        const CRect inside(rect.left + 1, rect.top, rect.right - 1, rect.bottom - 1);
        dc->FillRect(&inside, GetDialogBackgroundBrush(window));
        dc->ExcludeClipRect(&inside);
        plain.DrawFrame(dc, rect, image);
    }
}

/// The status bar's ground goes on into the frame.
void CZavuVisualManager2007::PaintStatusBarBorder(CDC* dc, CWnd* window, CRect rect) {
    const CWnd* const bar = window->GetDescendantWindow(AFX_IDW_STATUS_BAR);
    const BarKind kind = KindOfBar(bar);
    if ((kind != BarKind::StatusBar && kind != BarKind::RibbonStatusBar) || !bar->IsWindowVisible()) {
        return;
    }
    const CZavuStatusBarState& state = CZavuStatusBarState::Of(bar);
    const CSize border = BordersOf(window->GetStyle());
    CRect client;
    bar->GetClientRect(&client);
    // Measured up from the window's bottom: at 600, with a bar of 22 and a border of 8, the ground
    // starts at 570, or at 578 if IsBottomFrame holds. The client area is clipped out by then, so
    // only the frame beside and below the bar changes.
    rect.top = rect.bottom - client.Height() - (state.IsBottomFrame() ? 0 : border.cy);
    CRect extended;
    // Without an extended area the right edge is passed as its start, which makes
    // DrawStatusBarBack leave it out.
    DrawStatusBarBack(dc, rect,
                      state.GetExtendedArea(extended) ? rect.right - border.cx - extended.Width() : rect.right,
                      IsWindowActive(window));
}

void CZavuVisualManager2007::DrawStatusBarBack(CDC* dc, CRect rect, int extendedLeft, BOOL active) const {
    m_ctrlStatusBarBack.Draw(dc, rect, active ? 0 : 1);
    if (extendedLeft < rect.right) {
        // The extended skin starts earlier by its left corner, so that the corner lies before the
        // area and not in it.
        rect.left = extendedLeft - m_ctrlStatusBarBackExt.GetParams().m_rectCorners.left;
        m_ctrlStatusBarBackExt.Draw(dc, rect, active ? 0 : 1);
    }
}

// ---- the caption ----

void CZavuVisualManager2007::DrawFrameCaption(CDC* target, CRect caption, DWORD style, DWORD exStyle,
                                              const CString& title, const CString& document, HICON icon, BOOL prefix,
                                              BOOL active, BOOL center, const CObList& captionButtons) {
    const int height = CaptionHeightOf(exStyle);
    const CSize border = BordersOf(style);
    // False when the caption is only the upper border, as for a window without a title bar: 8 - 8
    // is less than 23. Then only the ground is drawn, with no icon, buttons or text.
    const bool hasBar = caption.Height() - border.cy >= height;
    CZavuMemDC buffer(*target, caption);
    CDC* const dc = &buffer.GetDC();
    DrawCaptionBack(dc, caption, hasBar, (style & WS_MAXIMIZE) != 0, active);
    if (!hasBar) {
        return;
    }
    const int gap = GlobalData().Scale(4);
    // Placed from the bottom up, since whatever the caption has beyond the title bar is at its
    // top.
    CRect text(caption.left + border.cx + gap / 2, caption.bottom - height - 1, caption.right - border.cx,
               caption.bottom);
    // Tool windows show no icon, and their text starts at the left. An icon of 16 in a bar of 23
    // is put 3 down; one taller than the bar starts at the top.
    if (icon && !(exStyle & WS_EX_TOOLWINDOW)) {
        const CSize size(::GetSystemMetrics(SM_CXSMICON), ::GetSystemMetrics(SM_CYSMICON));
        ::DrawIconEx(*dc, text.left, text.top + std::max<int>(0, (height - size.cy) / 2), icon, size.cx, size.cy, 0,
                     nullptr, DI_NORMAL);
        text.left += size.cx + gap;
    }
    for (POSITION place = captionButtons.GetHeadPosition(); place;) {
        const auto* const button = static_cast<const CZavuCaptionButton*>(captionButtons.GetNext(place));
        // A button counts as pressed only while it also has the focus; without it, it is drawn as
        // normal.
        const int state = !button->m_bHasFocus ? kStateNormal : button->m_bPressed ? kStatePressed : kStateHighlighted;
        DrawFrameCaptionButton(dc, button->GetRect(), CommandOf(button->m_nHitCode, style), state, FALSE, active, FALSE,
                               button->m_bButtonEnabled);
        // The text ends at the leftmost button, whatever the order of the list.
        text.right = std::min(text.right, button->GetRect().left);
    }
    --text.right;
    CFont* const formerFont = dc->SelectObject(GetBoldFont());
    DrawFrameCaptionText(dc, text, title, document, prefix, active, (exStyle & WS_EX_LAYOUTRTL) != 0, center);
    dc->SelectObject(formerFont);
}

// Picks the skin's image by kind of caption and activation, and falls back if the skin has too
// few. Without a bar, an inactive dialog takes image 5 of six; with four images it takes 3, and
// with two it takes 1.
void CZavuVisualManager2007::DrawCaptionBack(CDC* dc, CRect caption, bool hasBar, bool isMaximized, BOOL active) {
    // Two states for each: with a caption bar, without one, and a dialog without one.
    enum { kWithBar = 0, kWithoutBar = 2, kBareDialog = 4 };
    const CZavuControlRenderer& skin = m_ctrlMainBorderAppCaption;
    const bool isBareDialog = !hasBar && skin.GetImageCount() > kBareDialog && IsDialog(m_pCurrentFrameWnd);
    const int image = (isBareDialog                                    ? kBareDialog
                       : !hasBar && skin.GetImageCount() > kWithoutBar ? kWithoutBar
                                                                       : kWithBar) +
                      (active ? 0 : 1);
    const CRect sides = skin.GetParams().m_rectSides;
    if (isMaximized) {
        // The outline and its corners lie beyond the screen.
        caption.InflateRect(sides.left, sides.top, sides.right, 0);
    }
    // In the old styles the skin supplies only the edges, around a gradient in the caption colors.
    // A bare dialog is left out, as its inside gets the dialog's brush.
    if (IsOldStyleType() && !isBareDialog) {
        CRect inside = caption;
        inside.DeflateRect(sides.left, sides.top, sides.right, sides.bottom);
        FillThereAndBack(dc, inside, active ? m_clrAppCaptionActiveStart : m_clrAppCaptionInactiveStart,
                         active ? m_clrAppCaptionActiveFinish : m_clrAppCaptionInactiveFinish, TRUE);
        skin.DrawFrame(dc, caption, image);
        return;
    }
    skin.Draw(dc, caption, image);
    if (isBareDialog) {
        // Leaves an outline of one pixel at the left, top and right. The bottom stays open, so
        // that the ground runs on into the dialog.
        caption.DeflateRect(1, 1, 1, 0);
        dc->FillRect(&caption, GetDialogBackgroundBrush(m_pCurrentFrameWnd));
    }
}

// Returns null for a command without a glyph, 0 from CommandOf included; callers have to test for
// it.
const CZavuToolBarImages* CZavuVisualManager2007::GetCaptionGlyph(UINT sysCommand, CaptionSize size) const {
    switch (sysCommand) {
        case SC_CLOSE:
            return &m_imgSysBtnClose[size];
        case SC_MINIMIZE:
            return &m_imgSysBtnMinimize[size];
        case SC_MAXIMIZE:
            return &m_imgSysBtnMaximize[size];
        case SC_RESTORE:
            return &m_imgSysBtnRestore[size];
        case SC_CONTEXTHELP:
            return &m_imgSysBtnHelp[size];
        default:
            return nullptr;
    }
}

void CZavuVisualManager2007::DrawFrameCaptionButton(CDC* dc, CRect rect, UINT sysCommand, int state, BOOL small,
                                                    BOOL active, BOOL isOfMDIChild, BOOL enabled) {
    const CRect corners = m_ctrlSysBtnBack[kNormalCaption].GetParams().m_rectCorners;
    const CSize glyph = m_imgSysBtnRestore[kNormalCaption].GetImageSize();
    // Measured with the normal size even if small is asked for. With corners of 3 on each side and
    // a glyph 10 wide, a button 15 wide leaves only 9 and takes the small images.
    const bool fits = rect.Width() - corners.left - corners.right >= glyph.cx &&
                      rect.Height() - corners.top - corners.bottom >= glyph.cy;
    const CaptionSize size = small || !fits ? kSmallCaption : kNormalCaption;

    enum { kRowNormal, kRowHot, kRowPressed, kRowPale };
    // Pale is for the state at rest. A highlighted or pressed button takes its own row below, also
    // in an inactive window.
    int row = active && enabled ? kRowNormal : kRowPale;
    // A button at rest gets no ground, so the caption shows through around its glyph.
    if (state != kStateNormal) {
        const bool isClose = sysCommand == SC_CLOSE && m_ctrlSysBtnCloseBack[size].IsValid();
        // Buttons of MDI children use the ribbon's button skin except in the old styles. The close
        // button has a ground of its own only if that skin is valid; otherwise it shares the
        // common one.
        const CZavuControlRenderer& back = isOfMDIChild && !IsOldStyleType() ? m_ctrlRibbonBtnNormal[0]
                                           : isClose                         ? m_ctrlSysBtnCloseBack[size]
                                                                             : m_ctrlSysBtnBack[size];
        back.Draw(dc, rect, state == kStatePressed ? 1 : 0);
        row = state == kStatePressed ? kRowPressed : kRowHot;
    }
    if (const CZavuToolBarImages* const images = GetCaptionGlyph(sysCommand, size)) {
        DrawRow(dc, *images, rect, row);
    }
}

// Measures with the font selected in dc, so callers must select theirs first. The rectangle is
// narrowed to the text, and its left edge ends up at the second part. The unnamed parameters have
// no effect here.
void CZavuVisualManager2007::DrawFrameCaptionText(CDC* dc, CRect& rect, const CString& title, const CString& document,
                                                  BOOL prefix, BOOL active, BOOL isRTL, BOOL center, BOOL, int,
                                                  COLORREF) {
    const int width = dc->GetTextExtent(title).cx + dc->GetTextExtent(document).cx;
    if (width == 0 || rect.right <= rect.left) {
        return;
    }
    // Text that doesn't fit isn't centered, so that its beginning stays visible and the end gets
    // the ellipsis. A text of 100 in a space of 300 moves 100 to the right.
    if (center && width < rect.Width()) {
        rect.left += (rect.Width() - width) / 2;
    }
    rect.right = std::min(rect.left + width, rect.right);

    // From right to left the context is mirrored, so that the first part stands first either way.
    const UINT format = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS | (isRTL ? DT_RTLREADING : 0);
    const auto draw = [&](BOOL isTitle) {
        // If the first part has used up the space, nothing is left for the second and it is
        // skipped.
        if (rect.left < rect.right) {
            DrawColoredText(dc, isTitle ? title : document, rect, format, GetWindowTextColorFor(active, isTitle));
        }
    };
    const int formerMode = dc->SetBkMode(TRANSPARENT);
    // With prefix set, the first call gets FALSE and draws the document, the second TRUE and draws
    // the title. Between them the left edge moves on by the width of the part just drawn.
    draw(!prefix);
    rect.left += dc->GetTextExtent(prefix ? document : title).cx;
    draw(prefix);
    dc->SetBkMode(formerMode);
}

// ---- grounds ----

CBrush* CZavuVisualManager2007::GetDialogBackgroundBrush(CWnd* window) {
    return m_brDlgBackground.GetSafeHandle() ? &m_brDlgBackground
                                             : CZavuVisualManager2003::GetDialogBackgroundBrush(window);
}

// The qualified call reaches the base class's grip for windows that don't follow this look, past
// the override here.
void CZavuVisualManager2007::OnDrawDialogSizeGrip(CDC* dc, CWnd* window, CRect rect) {
    FollowsLook(window) ? OnDrawSizeGripGlyph(dc, nullptr, rect)
                        : CZavuVisualManager2003::OnDrawSizeGripGlyph(dc, nullptr, rect);
}

// The caption's gradient is used only in the 2010 styles and the blue one, and only if its start
// color is set; otherwise the bar colors serve. Both fills leave drawLine as the caller passed it.
void CZavuVisualManager2007::OnFillPropertySheetHeader(CDC* dc, CZavuPropertySheet* sheet, CRect rect, BOOL& drawLine) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2003::OnFillPropertySheetHeader(dc, sheet, rect, drawLine);
    } else if ((IsRibbon2010Style() || m_Style == StyleBlue) && m_clrAppCaptionActiveStart != CLR_NONE) {
        FillThereAndBack(dc, rect, m_clrAppCaptionActiveStart, m_clrAppCaptionActiveFinish, TRUE);
    } else {
        FillThereAndBack(dc, rect, GlobalData().clrBarHilite, GlobalData().clrBarLight, TRUE);
    }
}

// Without a brush for the area the base class decides, and its answer is passed on.
BOOL CZavuVisualManager2007::OnEraseMDIClientArea(CDC* dc, CRect rect) {
    if (!CanDrawStyleImages() || !m_brMainClientArea.GetSafeHandle()) {
        return CZavuVisualManager2003::OnEraseMDIClientArea(dc, rect);
    }
    dc->FillRect(&rect, &m_brMainClientArea);
    return TRUE;
}
