// How the library's buttons are drawn and measured.

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/base/text/Ampersands.h"
#include "platform/controls/common/Face.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

namespace {

CRect ClientRectOf(const CWnd& window) {
    CRect rect;
    window.GetClientRect(&rect);
    return rect;
}

// DT_CALCRECT draws nothing and lets DrawText resize the rectangle instead. With DT_WORDBREAK the
// given width is where lines wrap; without it only the line breaks in the text count, and the
// result may be wider than asked. The caller has to select the font first.
CSize MeasureLines(CDC* dc, const CString& text, int width, UINT format) {
    CRect rect(0, 0, width, 0);
    dc->DrawText(text, &rect, format | DT_CALCRECT);
    return rect.Size();
}

/// By so many lines of a border.
void Shrink(CRect& rect, int lines) {
    // DeflateRect takes its amount off each side, so two lines cost the rectangle four line widths
    // in both directions.
    rect.DeflateRect(lines * LineWidth(), lines * LineWidth());
}

bool HasLines(const CString& text) {
    return text.Find(u'\n') >= 0;
}

}  // namespace

// A check box or radio button with BS_PUSHLIKE answers false, and is therefore framed, filled and
// measured for focus like a push button.
bool CZavuButton::IsCheckLike() const {
    return (m_bCheckBox || m_bRadioButton) && (GetStyle() & BS_PUSHLIKE) == 0;
}

int CZavuButton::GetImageHorzMargin() const {
    return GlobalData().Scale(10);
}

int CZavuButton::GetVertMargin() const {
    return GlobalData().Scale(5);
}

// Empty while the text is turned off, so placing, drawing and measuring all treat the button as
// one without a caption. The window text itself stays as it is.
CString CZavuButton::Caption() const {
    CString text;
    if (m_bDrawText) {
        GetWindowText(text);
    }
    return text;
}

void CZavuButton::SetDrawText(BOOL draw, BOOL redraw) {
    m_bDrawText = draw;
    if (redraw && m_hWnd) {
        Repaint();
    }
}

// Returns the font that was in the DC before. The caller selects it back when it has finished
// measuring or drawing.
CFont* CZavuButton::SelectFont(CDC* dc) {
    return CFont::FromHandle(static_cast<HFONT>(::SelectObject(*dc, FontOf(*this))));
}

// ---- being asked to paint ----

UINT CZavuButton::ItemState() const {
    // Stands in for the state that DrawItem gets from the system. It never holds ODS_SELECTED;
    // when painting starts here, a press shows through m_bPushed and m_bHighlighted instead.
    return (::GetFocus() == m_hWnd ? ODS_FOCUS : 0) | (IsWindowEnabled() ? 0 : ODS_DISABLED);
}

void CZavuButton::DrawItem(LPDRAWITEMSTRUCT item) {
    DoDrawItem(CDC::FromHandle(item->hDC), item->rcItem, item->itemState);
}

void CZavuButton::OnPaint() {
    // Decided before CPaintDC exists: its BeginPaint validates the update region, and the base
    // class would then find nothing left to paint.
    if (!IsSelfPainted()) {
        CButton::OnPaint();
        return;
    }
    CPaintDC dc(this);
    DoDrawItem(&dc, ClientRectOf(*this), ItemState());
}

LRESULT CZavuButton::OnPrintClient(WPARAM context, LPARAM parts) {
    // The sender brings its own DC, so there is no BeginPaint here. Without PRF_CLIENT the client
    // area was not asked for.
    if ((parts & PRF_CLIENT) == 0 || !IsSelfPainted()) {
        return Default();
    }
    DoDrawItem(CDC::FromHandle(reinterpret_cast<HDC>(context)), ClientRectOf(*this), ItemState());
    return 0;
}

void CZavuButton::OnDrawParentBackground(CDC* dc, CRect rect) {
    GlobalData().DrawParentBackground(this, dc, &rect);
}

// Ground first, then text and picture, then the focus, all into the DC of the buffer. Each way of
// drawing the ground also reduces rect to what is left inside, and the later steps rely on that
// smaller rectangle.
void CZavuButton::DoDrawItem(CDC* target, CRect rect, UINT itemState) {
    CZavuMemDC buffer(*target, this);
    CDC* const dc = &buffer.GetDC();
    // OnDraw prefers this colour to m_clrText, so one left over from an earlier painting would win
    // even when the look draws no frame this time.
    m_clrLookText = CLR_NONE;
    bool isFaceDrawn = false;
    // A transparent button takes neither branch. It falls through to OnFillBackground, which lets
    // the parent's background show.
    if (IsCheckLike() && !m_bTransparent) {
        rect = DrawMark(dc, rect);
        isFaceDrawn = true;
    } else if (m_bVisualManagerStyle && !m_bTransparent &&
               CZavuVisualManager::GetInstance()->OnDrawPushButtonFrame(dc, rect, this, m_clrLookText)) {
        TintFace(dc, rect, itemState);
        Shrink(rect, 2);
        isFaceDrawn = true;
    }
    if (!isFaceDrawn) {
        OnFillBackground(dc, rect);
        OnDrawBorder(dc, rect, itemState);
    }
    OnDraw(dc, rect, itemState);
    // ODS_NOFOCUSRECT can come only through DrawItem, because ItemState does not set it.
    if ((itemState & ODS_FOCUS) && !(itemState & ODS_NOFOCUSRECT) && m_bDrawFocus) {
        OnDrawFocusRect(dc, rect);
    }
}

// ---- the ground ----

CRect CZavuButton::DrawMark(CDC* dc, CRect rect) {
    GlobalData().DrawParentBackground(this, dc, nullptr);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CSize size = look->GetCheckRadioDefaultSize();
    // BS_VCENTER is BS_TOP and BS_BOTTOM together, so it serves as the mask for all three. A
    // button of one line is always centred, to match the DT_VCENTER that OnDraw uses for its text;
    // a multiline one without any of these bits is centred too.
    const DWORD vertical = (GetStyle() & BS_MULTILINE) ? GetStyle() & BS_VCENTER : BS_VCENTER;
    const int left = m_bTextLeft ? rect.right - size.cx : rect.left;
    const int top = vertical == BS_TOP      ? rect.top
                    : vertical == BS_BOTTOM ? rect.bottom - size.cy
                                            : rect.top + (rect.Height() - size.cy) / 2;
    // In a rectangle 20 high, a mark 13 high that is centred starts (20 - 13) / 2 = 3 below the
    // top.
    const CRect mark(CPoint(left, top), size);

    const BOOL isEnabled = IsWindowEnabled();
    const BOOL isHot = m_bHighlighted && isEnabled;
    // A press counts only while the mouse is over the button, so dragging off it takes the pressed
    // look away before the release.
    const BOOL isPressed = m_bPushed && isHot;
    // The system's own theme only where the look has no say.
    if (m_bCheckBox) {
        // Indeterminate goes before checked when both are set.
        const int check = m_bIndeterminate ? 2 : m_bChecked ? 1 : 0;
        // With m_bVisualManagerStyle the themed call is not even tried. Otherwise it goes first,
        // and the look draws the mark only if that call reports failure.
        if (m_bVisualManagerStyle || !look->DrawCheckBoxThemed(dc, mark, isHot, check, isEnabled, isPressed)) {
            look->OnDrawCheckBoxEx(dc, mark, check, isHot, isPressed, isEnabled);
        }
    } else {
        // A radio button shows as checked from the press on, before its state has changed.
        const BOOL isChecked = m_bChecked || isPressed;
        if (m_bVisualManagerStyle || !look->DrawRadioButtonThemed(dc, mark, isHot, isChecked, isEnabled, isPressed)) {
            look->OnDrawRadioButton(dc, mark, isChecked, isHot, isPressed, isEnabled);
        }
    }

    const int gap = GlobalData().Scale(2);
    // What remains is for the text. With a rectangle from 0 to 100, a mark 13 wide and a gap of 2,
    // text on the left gets 2 to 85 and text on the right gets 15 to 100.
    if (m_bTextLeft) {
        rect.right = mark.left - gap;
        rect.left += gap;
    } else {
        rect.left = mark.right + gap;
    }
    return rect;
}

// Lays the button's own face colour over a frame the look has drawn. The rectangle is a copy, so
// the caller still has to shrink its own. With 8 bits per pixel or fewer the colour is left out.
void CZavuButton::TintFace(CDC* dc, CRect rect, UINT itemState) {
    if (m_clrFace == CLR_NONE || GlobalData().nBitsPerPixel <= 8) {
        return;
    }
    const bool isActive = m_bHighlighted || m_bChecked || (itemState & ODS_FOCUS);
    // A hot, checked or focused button keeps the two border lines of the look untinted; an idle
    // one is tinted up to its edge.
    if (isActive) {
        Shrink(rect, 2);
    }
    CZavuDrawManager(*dc).HighlightRect(rect, isActive ? 20 : 50, CLR_NONE, 0, m_clrFace);
}

void CZavuButton::OnFillBackground(CDC* dc, const CRect& rect) {
    if (m_bTransparent) {
        GlobalData().DrawParentBackground(this, dc, nullptr);
    } else if (m_clrFace == CLR_NONE) {
        dc->FillRect(&rect, &GlobalData().brBtnFace);
    } else {
        dc->FillSolidRect(&rect, m_clrFace);
    }
    // The highlight of a checked button goes away while it is held down under the mouse.
    if (m_bChecked && m_bHighlightChecked && !(m_bPushed && m_bHighlighted)) {
        CZavuDrawManager(*dc).HighlightRect(rect);
    }
}

// Every border style takes two lines off rect, even the one that draws nothing, so changing the
// style does not move the content. Only the push offset comes on top of that.
void CZavuButton::OnDrawBorder(CDC* dc, CRect& rect, UINT itemState) {
    if (m_nBorderStyle == BorderNone) {
        Shrink(rect, 2);
        return;
    }
    // The press may be known from the button's own mouse handling or from the system's item state,
    // and a checked button stays down without either.
    const bool isPressed = (m_bPushed && m_bHighlighted) || (itemState & ODS_SELECTED) || m_bChecked;
    if (m_nBorderStyle == BorderSystem && !m_bVisualManagerStyle) {
        controls::DrawButtonFace(*dc, rect,
                                 {.isEnabled = !(itemState & ODS_DISABLED),
                                  .isHot = m_bHighlighted != FALSE,
                                  .isPressed = isPressed,
                                  .isFocused = (itemState & ODS_FOCUS) != 0,
                                  .isDefault = m_bDefaultButton != FALSE});
        Shrink(rect, 2);
        return;
    }
    const CZavuGlobalData& data = GlobalData();
    // When the theme has drawn the button, all the frames below are skipped, but rect is still
    // shrunk.
    const bool isDrawn =
        IsThemed() && CZavuVisualManager::GetInstance()->OnDrawPushButtonThemed(dc, rect, this, itemState);
    const bool isDeep = m_nBorderStyle == Border3D || m_nBorderStyle == BorderSystem;
    CRect border = rect;
    // Not pressed, a deep border has two raised frames, and a default button one in the window
    // frame's colour besides. A semi-flat border has one frame and gets the second while hot; a
    // flat one has none until it is hot.
    if (!isDrawn && m_bDefaultButton && isDeep) {
        DrawScaledFrame(dc, border, data.clrWindowFrame, data.clrWindowFrame);
    }
    if (!isDrawn && isPressed) {
        DrawScaledFrame(dc, border, data.clrBtnDkShadow, data.clrBtnHilite);
        if (m_nBorderStyle != BorderFlat) {
            DrawScaledFrame(dc, border, data.clrBtnShadow, data.clrBtnLight);
        }
    } else if (!isDrawn && (m_nBorderStyle != BorderFlat || m_bHighlighted)) {
        DrawScaledFrame(dc, border, data.clrBtnHilite, data.clrBtnDkShadow);
        if (isDeep || (m_nBorderStyle == BorderSemiFlat && m_bHighlighted)) {
            DrawScaledFrame(dc, border, data.clrBtnLight, data.clrBtnShadow);
        }
    }
    Shrink(rect, 2);
    // Only left and top move, while right and bottom stay. An offset of 2 therefore shifts
    // left-aligned content by 2 and centred content by 1.
    if (isPressed && (!IsThemed() || data.IsHighContrast())) {
        rect.left += m_sizePushOffset.cx;
        rect.top += m_sizePushOffset.cy;
    }
}

// ---- text and picture ----

CRect CZavuButton::PlaceLines(const CRect& rect, CSize size) const {
    const DWORD vertical = GetStyle() & BS_VCENTER;
    const int top = vertical == BS_TOP      ? rect.top
                    : vertical == BS_BOTTOM ? rect.bottom - size.cy
                                            : rect.top + std::max<int>(0, (rect.Height() - size.cy) / 2);
    return {rect.left, top, rect.right, top + size.cy};
}

// Divides the rectangle between text and picture. Without pictures the text gets all of it and the
// empty image rectangle tells OnDraw to skip the drawing; without text the picture is centred in
// the whole.
CZavuButton::Content CZavuButton::PlaceContent(const CRect& rect, bool hasText) const {
    const CSize size = m_Images.GetSize();
    Content content = {rect, rect};
    if (size.cx == 0) {
        content.image.SetRectEmpty();
        return content;
    }
    const int halfMargin = GetImageHorzMargin() / 2;
    if (hasText && m_bImageOnTop) {
        // Above the text wins over right of it. A picture 16 high with a margin of 5 gets a strip
        // of 21, and the last step puts it 2 below the top.
        content.image.bottom = content.text.top = rect.top + size.cy + GetVertMargin();
        content.text.bottom -= GetVertMargin();
    } else if (hasText && m_bImageRight) {
        // The mirror image of the next branch: in 0 to 100, with a picture 16 wide and a half
        // margin of 5, the text ends at 79 and the picture takes 79 to 95. On the left the picture
        // takes 5 to 21 and the text starts at 21.
        content.text.right -= halfMargin + size.cx;
        content.image.left = content.text.right;
        content.image.right = rect.right - halfMargin;
    } else if (hasText) {
        content.text.left += halfMargin + size.cx;
        content.image.left = rect.left + halfMargin;
        content.image.right = content.text.left;
    }
    // Beside text the width already fits and only the height is centred. A picture that is too
    // tall keeps its top at the edge.
    content.image.DeflateRect((content.image.Width() - size.cx) / 2,
                              std::max<int>(0, (content.image.Height() - size.cy) / 2));
    return content;
}

void CZavuButton::OnDraw(CDC* dc, const CRect& rect, UINT itemState) {
    const CString text = Caption();
    const bool isCheckLike = IsCheckLike();
    // Without m_bGrayDisabled a disabled button keeps the colours and the picture of an enabled
    // one.
    const bool isDisabled = (itemState & ODS_DISABLED) && m_bGrayDisabled;
    Content content = PlaceContent(rect, !text.IsEmpty());
    CFont* const formerFont = SelectFont(dc);
    dc->SetBkMode(TRANSPARENT);

    UINT format = DT_END_ELLIPSIS;
    CRect& area = content.text;
    // DrawText centres vertically only with DT_SINGLELINE, so wrapped text is measured first and
    // its rectangle placed by hand. A note rules this out: the caption above it is kept to one
    // line.
    if ((GetStyle() & BS_MULTILINE) && m_strNote.IsEmpty()) {
        format |= DT_WORDBREAK;
        if (!isCheckLike) {
            area.DeflateRect(GetVertMargin() / 2, GetVertMargin() / 2);
        }
        area = PlaceLines(area, MeasureLines(dc, text, area.Width(), DT_WORDBREAK));
    } else if (isCheckLike || (m_strNote.IsEmpty() && !HasLines(text))) {
        format |= DT_SINGLELINE | DT_VCENTER;
    } else {
        // DT_SINGLELINE is for the caption above a note; OnDrawText takes it off again for the
        // note itself. Text with line breaks but no note is drawn from the top.
        format |= m_strNote.IsEmpty() ? 0 : DT_SINGLELINE;
        area.DeflateRect(0, GetVertMargin() / 2);
    }
    // The gap beside the mark was already taken off in DrawMark.
    const int sideMargin = isCheckLike ? 0 : GetImageHorzMargin() / 2;
    if (m_nAlignment == AlignLeft) {
        area.left += sideMargin;
    } else if (m_nAlignment == AlignRight) {
        format |= DT_RIGHT;
        area.right -= sideMargin;
    } else {
        format |= DT_CENTER;
    }
    if (GetExStyle() & WS_EX_LAYOUTRTL) {
        format |= DT_RTLREADING;
    }

    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    COLORREF color = isCheckLike && m_bVisualManagerStyle ? GlobalData().clrBarText : GlobalData().clrBtnText;
    // The first that applies wins: disabled, hot, the look's colour, the button's own colour, the
    // default.
    if (isDisabled) {
        // The light copy goes one pixel down and right and has to be drawn first, so that the text
        // proper lies over it.
        if (look->IsEmbossDisabledButtonText() && m_strNote.IsEmpty()) {
            CRect shadow = area;
            shadow.OffsetRect(1, 1);
            dc->SetTextColor(GlobalData().clrBtnHilite);
            OnDrawText(dc, shadow, text, format, itemState);
        }
        color = look->GetDisabledTextColor();
    } else if (m_bHighlighted && m_clrTextHot != CLR_NONE) {
        color = m_clrTextHot;
    } else if (m_clrLookText != CLR_NONE) {
        color = m_clrLookText;
    } else if (m_clrText != CLR_NONE) {
        color = m_clrText;
    }
    // This colour is still in the DC when the method returns, and CZavuMenuButton::OnDraw reads it
    // there for its arrow.
    dc->SetTextColor(color);
    // It needs the final rectangle and the button's font in the DC, so it cannot go further up.
    CheckTruncation(dc, area, text, format);
    OnDrawText(dc, area, text, format, itemState);

    if (!content.image.IsRectEmpty()) {
        m_Images.Draw(dc, content.image.TopLeft(), {m_bChecked, m_bHighlighted, isDisabled},
                      !m_bPlainImages && look->GetImageDrawStateOption());
    }
    dc->SelectObject(formerFont);
}

void CZavuButton::CheckTruncation(CDC* dc, const CRect& rect, const CString& text, UINT format) {
    if (!m_bCheckTruncation) {
        return;
    }
    // Measured once per request, not at every painting; the flag has to be set again before the
    // tooltip is looked at anew.
    m_bCheckTruncation = false;
    // DrawText shows "&Open" as "Open", so the mnemonic sign must count neither for the width nor
    // in the tooltip.
    const CString read = WithoutMnemonics(text);
    const bool fits = dc->GetTextExtent(read).cx <= rect.Width();
    SetTooltip((format & DT_SINGLELINE) && !fits ? read.GetString() : nullptr);
}

void CZavuButton::OnDrawText(CDC* dc, const CRect& rect, const CString& text, UINT format, UINT) {
    CRect place = rect;
    if (m_strNote.IsEmpty()) {
        dc->DrawText(text, &place, format);
        return;
    }
    // The large font is for the caption alone. It is put back before the note, which is drawn in
    // the font that OnDraw selected.
    CFont* const formerFont = dc->SelectObject(&GlobalData().fontLarge);
    dc->DrawText(text, &place, format & ~DT_VCENTER);
    const int height = dc->GetTextExtent(text).cy;
    dc->SelectObject(formerFont);
    // With a caption 20 high and a margin of 5 the note begins 25 below the top. It wraps in the
    // width that the caption had.
    place.top += GetVertMargin() + height;
    dc->DrawText(m_strNote, &place, (format & ~(DT_VCENTER | DT_SINGLELINE)) | DT_WORDBREAK);
}

// ---- the focus ----

void CZavuButton::OnDrawFocusRect(CDC* dc, const CRect& rect) {
    CRect frame = rect;
    if (!IsCheckLike()) {
        // Some looks show the focus in their own frame; a second one is then left out.
        if (m_bVisualManagerStyle && !CZavuVisualManager::GetInstance()->IsPushButtonFocusRectDrawn(this)) {
            return;
        }
        Shrink(frame, 1);
        if (!IsThemed()) {
            Shrink(frame, 1);
            const COLORREF face = m_clrFace == CLR_NONE ? GlobalData().clrBtnFace : m_clrFace;
            // DrawFocusRect inverts what is under it, so an even line in the face colour is laid
            // down first to keep the dots regular.
            dc->Draw3dRect(&frame, face, face);
        }
        dc->DrawFocusRect(&frame);
        return;
    }

    // A check box or radio button has the focus drawn around its text only, so the placing done in
    // OnDraw is worked out again here.
    const CString text = Caption();
    CFont* const formerFont = SelectFont(dc);
    if (GetStyle() & BS_MULTILINE) {
        const CSize size = MeasureLines(dc, text, rect.Width(), DT_WORDBREAK);
        frame = PlaceLines(rect, size);
        frame.right = frame.left + size.cx;
        frame.left -= 1;
        frame.bottom += (GetStyle() & BS_VCENTER) == BS_BOTTOM ? 0 : 1;
    } else {
        CSize size = dc->GetTextExtent(WithoutMnemonics(text));
        size.cx += m_Images.GetSize().cx > 0 ? GetImageHorzMargin() / 2 + m_Images.GetSize().cx : 0;
        const int room = rect.Width() - size.cx;
        // In a rectangle 100 wide, text 40 wide leaves 60: right-aligned it starts at 60, centred
        // at 30, else at 0.
        const int left = m_nAlignment == AlignRight ? room : m_nAlignment == AlignCenter ? room / 2 : 0;
        frame = CRect(CPoint(rect.left + left, rect.top + (rect.Height() - size.cy) / 2), size);
        // Two units to the side is just the gap that DrawMark left, so the frame reaches the mark
        // without covering it.
        frame.InflateRect(GlobalData().Scale(2), GlobalData().Scale(1));
    }
    dc->SelectObject(formerFont);
    frame.top = std::max(frame.top, rect.top);
    frame.bottom = std::min(frame.bottom, rect.bottom);
    CZavuDrawManager(*dc).DrawDottedRect(frame,
                                         m_bVisualManagerStyle ? GlobalData().clrBarText : GlobalData().clrBtnText);
}

// ---- the size ----

CSize CZavuButton::SizeToContent(BOOL calculateOnly) {
    CClientDC dc(this);
    CFont* const formerFont = SelectFont(&dc);
    const CString text = Caption();
    const int width = ClientRectOf(*this).Width();
    CSize size(0, 0);
    if (!m_strNote.IsEmpty()) {
        const CSize note = MeasureLines(&dc, m_strNote, width, DT_WORDBREAK);
        // The note was measured in the button's font, the caption needs the large one. formerFont
        // still holds what was there at first, so one selection at the end undoes both.
        dc.SelectObject(&GlobalData().fontLarge);
        const CSize caption = dc.GetTextExtent(text);
        size = CSize(std::max(caption.cx, note.cx), caption.cy + note.cy + GetVertMargin());
    } else if (!text.IsEmpty()) {
        size = HasLines(text) ? MeasureLines(&dc, text, width, 0) : dc.GetTextExtent(text);
    }
    dc.SelectObject(formerFont);

    const CSize image = m_Images.GetSize();
    // With margins of 10 and 5, text of 40 x 16 beside a picture of 16 x 16 gives 76 x 26, and
    // below it 60 x 47. Without text one side margin is enough.
    const int sides = GetImageHorzMargin() * (size.cx > 0 ? 2 : 1);
    const int edges = GetVertMargin() * 2;
    if (m_bImageOnTop) {
        const int between = size.cy > 0 ? GetVertMargin() : 0;
        size = CSize(std::max(image.cx, size.cx) + sides, size.cy + image.cy + edges + between);
    } else {
        size = CSize(size.cx + image.cx + sides, std::max(size.cy, image.cy) + edges);
    }
    if (!calculateOnly) {
        SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    return size;
}
