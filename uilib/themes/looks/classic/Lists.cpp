/*
 * Paints the classic list boxes, headers, grids and status bar panes, and supplies colours for
 * these and for list and tree controls. Fills come from the shared brushes of the global data, and
 * many drawing methods return the text colour that goes with the ground they painted. Header and
 * grid methods choose between the bar colours and the button colours through IsBar. Sort arrows
 * and push buttons try the system theme first and are painted by hand when DrawPart reports that
 * it drew nothing. The grid fills build on one another, from area to caption to header.
 */
#include "platform/controls/views/HeaderMessages.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/ProgressShare.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

namespace {

/// Styles of a status bar's panes.
constexpr UINT SBPS_NOBORDERS = 0x0100;
constexpr UINT SBPS_POPOUT = 0x0200;
constexpr UINT SBPS_DISABLED = 0x04000000;

/// What belongs to no control is drawn like a bar.
template <class State>
bool IsBar(const State* control) {
    // The null test has to come first, as it guards the call after it.
    return !control || control->IsInBarColors();
}

}  // namespace

COLORREF CZavuVisualManager::OnFillListBox(CDC* dc, CZavuListBox*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
    return GlobalData().clrWindowText;
}

// An item that is not selected keeps the ground already there, and CLR_NONE says that this look
// sets no text colour for it.
COLORREF CZavuVisualManager::OnFillListBoxItem(CDC* dc, CZavuListBox*, int, CRect rect, BOOL highlighted,
                                               BOOL selected) {
    if (selected) {
        dc->FillRect(&rect, &GlobalData().brHilite);
    }
    if (highlighted) {
        // The focus rectangle is drawn by inversion, so it must follow the fill, and drawing it a
        // second time would erase it.
        dc->DrawFocusRect(&rect);
    }
    return selected ? GlobalData().clrTextHilite : CLR_NONE;
}

HBRUSH CZavuVisualManager::GetListControlFillBrush(CZavuListCtrl*) {
    return GlobalData().brWindow;
}

// Starts from GetListControlFillBrush instead of the global data, so that an override there
// carries over to this colour. The brush should be a solid one, because lbColor has no meaning for
// a pattern. If GetObject fails, the zeroed structure leads to black.
COLORREF CZavuVisualManager::GetListControlFillColor(CZavuListCtrl* listCtrl) {
    // Of whatever brush a derived look gives, a trace darker.
    LOGBRUSH brush{};
    ::GetObject(GetListControlFillBrush(listCtrl), sizeof brush, &brush);
    // A white channel of 255 comes out at about 247.
    constexpr double kDarker = 0.97;
    return CZavuDrawManager::ScaleColorChannels(brush.lbColor, kDarker, kDarker, kDarker);
}

COLORREF CZavuVisualManager::GetListControlTextColor(CZavuListCtrl*) {
    return GlobalData().clrWindowText;
}

COLORREF CZavuVisualManager::GetTreeControlLineColor(CZavuTreeCtrl*, BOOL, BOOL, BOOL) {
    return CLR_DEFAULT;
}

void CZavuVisualManager::OnFillHeaderCtrlBackground(CZavuHeaderState* header, CDC* dc, CRect rect) {
    dc->FillRect(&rect, IsBar(header) ? &GlobalData().brBarFace : &GlobalData().brBtnFace);
}

// The rectangle is passed by reference and tells the caller where the header's content goes, so a
// change to it here is also a change to the layout.
void CZavuVisualManager::OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed, BOOL) {
    CWnd* window = header ? header->GetControlWnd() : nullptr;
    if (window && window->GetSafeHwnd() && (window->GetStyle() & HDS_FILTERBAR) != 0) {
        dc->FillRect(&rect, &GlobalData().brBtnFace);
    }
    // Both edge colours must come from the same family, or the border would not match the ground
    // of OnFillHeaderCtrlBackground.
    const COLORREF shadow = IsBar(header) ? GlobalData().clrBarShadow : GlobalData().clrBtnShadow;
    const COLORREF light = IsBar(header) ? GlobalData().clrBarHilite : GlobalData().clrBtnHilite;
    CRect border = rect;
    // When pressed, both colours are the shadow, so the raised effect disappears. The copy keeps
    // the frame drawing away from the caller's rectangle.
    DrawFrame(dc, border, pressed ? shadow : light, shadow);
    // Moves the content one pixel right and down while the header is held down.
    if (pressed) {
        rect.left += 1;
        rect.top += 1;
    }
}

void CZavuVisualManager::OnDrawHeaderCtrlSortArrow(CZavuHeaderState*, CDC* dc, CRect rect, BOOL up) {
    DrawSortArrow(dc, rect, up);
}

// The widened rectangle is for the theme part alone; the fallback glyph is centred in the
// rectangle that was passed in.
void CZavuVisualManager::DrawSortArrow(CDC* dc, CRect rect, BOOL ascending, BOOL) {
    CRect themed = rect;
    // The theme part gets room of at least one and a half times the height. With a height of 10
    // the wanted width is 15, so a rectangle 9 wide grows by 7 on each side to 23 and keeps its
    // centre.
    const int width = rect.Height() * 3 / 2;
    if (rect.Width() < width) {
        themed.InflateRect(width / 2, 0);
    }
    if (!DrawPart(m_hThemeHeader, dc, HP_HEADERSORTARROW, ascending ? HSAS_SORTEDUP : HSAS_SORTEDDOWN, themed)) {
        CZavuMenuImages::DrawCentered(dc, ascending ? CZavuMenuImages::kLargeArrowUp : CZavuMenuImages::kLargeArrowDown,
                                      rect);
    }
}

void CZavuVisualManager::OnDrawGridExpandBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) {
    DrawScaledFrame(dc, rect, boxColor);
    // Keeps the sign inside the frame just drawn, at any line width.
    rect.DeflateRect(LineWidth(), LineWidth());
    DrawFoldSign(dc, rect, !opened, GlobalData().clrBarText);
}

// The item must not be null. Being disabled wins over being selected: the ground is still the
// selection's, but the text is grayed.
COLORREF CZavuVisualManager::OnFillGridListSelection(CDC* dc, const CZavuListItemState* item, CZavuListState*,
                                                     CRect rect, BOOL selected) {
    dc->FillRect(&rect, selected ? &GlobalData().brHilite : &GlobalData().brBarFace);
    if (!item->IsItemEnabled()) {
        return GlobalData().clrGrayedText;
    }
    return selected ? GlobalData().clrTextHilite : GlobalData().clrBarText;
}

COLORREF CZavuVisualManager::GetGridListFaceColor(CZavuListState* control) {
    return IsBar(control) ? GlobalData().clrBarFace : GlobalData().clrBtnFace;
}

COLORREF CZavuVisualManager::GetGridListLineColor(CZavuListState* control) {
    return IsBar(control) ? GlobalData().clrBarDkShadow : GlobalData().clrBtnDkShadow;
}

void CZavuVisualManager::OnDrawStatusBarPaneBorder(CDC* dc, CWnd*, CRect rect, UINT, UINT style) {
    // SBPS_NOBORDERS wins over SBPS_POPOUT; a pane with neither is drawn sunken.
    if ((style & SBPS_NOBORDERS) == 0) {
        (style & SBPS_POPOUT) != 0 ? DrawRaised(dc, rect) : DrawSunken(dc, rect);
    }
}

// A disabled pane is grayed even if it has a colour of its own; CLR_NONE in the pane stands for
// the usual button text.
COLORREF CZavuVisualManager::GetStatusBarPaneTextColor(CWnd*, const CZavuPaneState& pane) {
    if ((pane.style & SBPS_DISABLED) != 0) {
        return GlobalData().clrGrayedText;
    }
    return pane.textColor == CLR_NONE ? GlobalData().clrBtnText : pane.textColor;
}

void CZavuVisualManager::OnDrawStatusBarProgress(CDC* dc, CWnd* statusBar, CRect rect, int total, int current,
                                                 COLORREF barColor, COLORREF barEndColor, COLORREF textColor,
                                                 BOOL showText) {
    // No share can be worked out of a total of zero, so nothing is painted at all.
    if (total == 0) {
        return;
    }
    const ProgressShare share(current, total);
    CRect done = rect;
    done.right = done.left + share.Of(rect.Width());
    // Without an end colour the gradient runs from barColor to itself, which is a plain fill.
    CZavuDrawManager(*dc).FillGradient(done, barColor, barEndColor == CLR_NONE ? barColor : barEndColor, FALSE);
    if (!showText) {
        return;
    }
    // Each half of the text in the colour that is readable there.
    constexpr UINT kFormat = DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX;
    // RestoreDC below takes back the text colours, the background mode and the clipping together,
    // so the caller's context is unchanged.
    const int state = dc->SaveDC();
    dc->SetBkMode(TRANSPARENT);
    // A pane with no style and no colour gives the normal status bar text, including that of an
    // override.
    dc->SetTextColor(GetStatusBarPaneTextColor(statusBar, {0, CLR_NONE}));
    dc->DrawText(share.Text(), &rect, kFormat);
    // The second pass uses the same rectangle and format, so its letters fall exactly on the first
    // ones. The clipping limits it to the finished part, and a letter that straddles the edge is
    // shown in both colours.
    dc->IntersectClipRect(&done);
    dc->SetTextColor(textColor == CLR_NONE ? GlobalData().clrTextHilite : textColor);
    dc->DrawText(share.Text(), &rect, kFormat);
    dc->RestoreDC(state);
}

void CZavuVisualManager::OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar*, CRect bar, CRect chunk, BOOL) {
    chunk.DeflateRect(LineWidth(), LineWidth());
    // Deflating can leave nothing: with a line width of 1, a chunk 2 pixels wide shrinks to 0 and
    // is skipped. The frame is drawn either way.
    if (!chunk.IsRectEmpty()) {
        dc->FillRect(&chunk, &GlobalData().brHilite);
    }
    DrawScaledFrame(dc, bar, GlobalData().clrBarShadow, GlobalData().clrBarHilite);
}

// Hands back two colours, the ground in backColor and the text as the result; both go with the
// window brush used here.
COLORREF CZavuVisualManager::OnFillGridListBackground(CDC* dc, CZavuListState*, CRect rect, COLORREF& backColor) {
    dc->FillRect(&rect, &GlobalData().brWindow);
    backColor = GlobalData().clrWindow;
    return GlobalData().clrWindowText;
}

void CZavuVisualManager::OnFillGridListArea(CDC* dc, CZavuListState* control, CRect rect) {
    dc->FillRect(&rect, IsBar(control) ? &GlobalData().brBarFace : &GlobalData().brBtnFace);
}

COLORREF CZavuVisualManager::OnFillGridListCaption(CDC* dc, CZavuListState* control, CRect rect) {
    // The qualified name bypasses overrides, so a derived look that changes only the area does not
    // change the caption.
    CZavuVisualManager::OnFillGridListArea(dc, control, rect);
    return IsBar(control) ? GlobalData().clrBarShadow : GlobalData().clrBtnShadow;
}

COLORREF CZavuVisualManager::OnFillGridListHeader(CDC* dc, CZavuListState* control, CRect rect) {
    // Qualified as well: an override of the caption does not reach the header.
    return CZavuVisualManager::OnFillGridListCaption(dc, control, rect);
}

void CZavuVisualManager::OnDrawGridListCaptionFrame(CDC* dc, CZavuListState* control, CRect rect) {
    const CZavuGlobalData& data = GlobalData();
    // Called without qualification, so a derived look's caption lies under the ellipse.
    OnFillGridListCaption(dc, control, rect);
    const int unit = LineWidth();
    rect.DeflateRect(2 * unit, 2 * unit);
    CZavuDrawManager(*dc).DrawEllipse(rect, IsBar(control) ? data.clrBarHilite : data.clrWindow, data.clrHilite);
    const COLORREF own = GetGridListDisabledTextColor(control);
    const COLORREF color = own == CLR_NONE ? data.clrGrayedText : own;
    const int x = rect.CenterPoint().x;
    FillSolid(dc, {x, rect.top + 3 * unit, x + unit, rect.top + 4 * unit}, color);
    // The lower stroke begins 6 units from the top and ends 4 from the bottom, so it needs more
    // than 10 units. At 16 units it is 6 long; at 10 or less only the upper dot remains.
    if (rect.Height() > 10 * unit) {
        FillSolid(dc, {x, rect.top + 6 * unit, x + unit, rect.bottom - 4 * unit}, color);
    }
}

void CZavuVisualManager::OnDrawGridListComboButton(CDC* dc, CRect rect, CZavuListState*, BOOL, BOOL, BOOL enabled,
                                                   BOOL pressed, BOOL highlighted) {
    // The ground is filled only for the fallback, as the themed button has already painted its
    // own.
    if (!OnDrawComboDropButtonThemed(dc, rect, !enabled, pressed, highlighted)) {
        dc->FillRect(&rect, &GlobalData().brBtnFace);
        OnDrawComboDropButton(dc, rect, !enabled, pressed, highlighted, nullptr);
    }
}

COLORREF CZavuVisualManager::OnDrawGridListPushButton(CDC* dc, CRect rect, CZavuListState*, BOOL barColors, BOOL,
                                                      BOOL enabled, BOOL pressed, BOOL highlighted) {
    // The first match counts: disabled, then pressed, then highlighted.
    const int state = !enabled ? PBS_DISABLED : pressed ? PBS_PRESSED : highlighted ? PBS_HOT : PBS_NORMAL;
    if (DrawPart(m_hThemeButton, dc, BP_PUSHBUTTON, state, rect)) {
        // CLR_NONE is the answer to fall back on when the theme names no text colour.
        return GetPartColor(m_hThemeButton, BP_PUSHBUTTON, state, TMT_TEXTCOLOR, CLR_NONE);
    }
    CZavuGlobalData& data = GlobalData();
    dc->FillRect(&rect, barColors ? &data.brBarFace : &data.brBtnFace);
    // Without a theme the highlight is not shown; only pressed and normal differ.
    OnDrawButtonBorder(dc, nullptr, rect, pressed ? kStatePressed : kStateNormal);
    return !enabled ? data.clrGrayedText : barColors ? data.clrBarText : data.clrBtnText;
}

// OnDrawGridListCaptionFrame also takes the colour of its strokes from here, and replaces a
// CLR_NONE from an override with the same gray.
COLORREF CZavuVisualManager::GetGridListDisabledTextColor(CZavuListState*) {
    return GlobalData().clrGrayedText;
}

COLORREF CZavuVisualManager::GetGridListGroupTextColor(CZavuListState*) {
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetGridListLinkColor(CZavuListState*) {
    return GlobalData().clrHotLight;
}

// The classic look has no fill of its own for trees and says so with CLR_NONE; the same goes for
// the tree and header text below.
COLORREF CZavuVisualManager::GetTreeControlFillColor(CZavuTreeCtrl*, BOOL, BOOL, BOOL) {
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetTreeControlTextColor(CZavuTreeCtrl*, BOOL, BOOL, BOOL) {
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetHeaderCtrlTextColor(CZavuHeaderState*, BOOL, BOOL) {
    return CLR_NONE;
}
