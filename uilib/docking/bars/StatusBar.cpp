/*
 * Draws a line of panes and keeps their texts, styles and progress. No places are stored:
 * GetItemRect works a pane's rectangle out anew from m_panes, the client area and the size grip,
 * and painting, repainting and the extended area ask it. The setters therefore just change the
 * data and invalidate one pane or, when widths may shift, the whole bar. Update handlers reach the
 * same setters through PaneUpdate, and WM_SETTEXT does so through OnSetText. A press on the grip
 * is handed over to the sizing of the top-level frame.
 */
#include "uilib/docking/bars/StatusBar.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/Input.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuStatusBar, CZavuControlBar)

BEGIN_MESSAGE_MAP(CZavuStatusBar, CZavuControlBar)
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_WM_LBUTTONDOWN()
ON_WM_SETCURSOR()
END_MESSAGE_MAP()

namespace {

constexpr int kTextMargin = 5;
constexpr int kPaneGap = 2;

/// Passes on to a pane what an update handler says.
class PaneUpdate : public CCmdUI {
public:
    PaneUpdate(CZavuStatusBar& bar, int index) : m_bar(bar), m_nPane(index) {
        m_nIndex = static_cast<UINT>(index);
        m_nID = bar.GetItemID(index);
    }

    void Enable(BOOL on) override {
        m_bEnableChanged = TRUE;
        const UINT style = m_bar.GetPaneStyle(m_nPane);
        m_bar.SetPaneStyle(m_nPane,
                           on ? style & ~CZavuStatusBarState::kDisabled : style | CZavuStatusBarState::kDisabled);
    }
    // A check becomes the kPopOut bit. The other bits stay as they were, here and in Enable,
    // because the style is read back first.
    void SetCheck(int check) override {
        const UINT style = m_bar.GetPaneStyle(m_nPane);
        m_bar.SetPaneStyle(m_nPane,
                           check ? style | CZavuStatusBarState::kPopOut : style & ~CZavuStatusBarState::kPopOut);
    }
    void SetRadio(BOOL on) override { SetCheck(on); }
    void SetText(LPCTSTR text) override { m_bar.SetPaneText(m_nPane, text); }

private:
    CZavuStatusBar& m_bar;
    int m_nPane;
};

}  // namespace

BOOL CZavuStatusBar::Create(CWnd* parent, DWORD style, UINT id) {
    if (!Create(nullptr, style | CBRS_ALIGN_BOTTOM, CRect(), parent, id, 0)) {
        return FALSE;
    }
    AddBarToDockSite(this);
    return TRUE;
}

// ---- panes ----

BOOL CZavuStatusBar::SetIndicators(const UINT* ids, int count) {
    // The former panes go, with their colours, widths and progress. A negative count leaves none,
    // and id 0 makes a pane without text.
    m_panes.assign(static_cast<std::size_t>(std::max(count, 0)), {});
    for (int index = 0; index < count; ++index) {
        PaneData& pane = Pane(index);
        pane.id = ids[index];
        pane.state.style = index == 0 ? kStretch | kNoBorders : 0;
        if (pane.id != 0 && !pane.text.LoadString(pane.id)) {
            return FALSE;
        }
    }
    m_nFirstExtended = -1;
    Invalidate();
    return TRUE;
}

// Of several panes with the same id, the first one is found.
int CZavuStatusBar::CommandToIndex(UINT id) const {
    const auto pane = std::ranges::find(m_panes, id, &PaneData::id);
    return pane == m_panes.end() ? -1 : static_cast<int>(pane - m_panes.begin());
}

void CZavuStatusBar::Repaint(int index, BOOL now) {
    CRect place;
    GetItemRect(index, &place);
    InvalidateRect(&place);
    if (now) {
        // Busy programs tell here how far they are.
        UpdateWindow();
    }
}

BOOL CZavuStatusBar::SetPaneInfo(int index, UINT id, UINT style, int width) {
    if (!Has(index)) {
        return FALSE;
    }
    Pane(index).id = id;
    Pane(index).state.style = style;
    return SetPaneWidth(index, width);
}

BOOL CZavuStatusBar::SetPaneWidth(int index, int width) {
    if (Has(index)) {
        Pane(index).width = width;
        Invalidate();
    }
    return Has(index);
}

BOOL CZavuStatusBar::SetPaneStyle(int index, UINT style) {
    // Update handlers may set the same style again and again, so only a real change repaints. It
    // repaints the whole bar, since a change of kStretch moves the other panes.
    if (Has(index) && std::exchange(Pane(index).state.style, style) != style) {
        Invalidate();
    }
    return Has(index);
}

BOOL CZavuStatusBar::SetPaneText(int index, LPCTSTR text, BOOL update) {
    if (Has(index) && Pane(index).text != text) {
        // Measured before the text changes. A pane with a width of its own keeps it, and only its
        // rectangle is repainted; otherwise its neighbours may have to move.
        const int formerWidth = WidthOf(Pane(index));
        Pane(index).text = text;
        if (WidthOf(Pane(index)) != formerWidth) {
            Invalidate();
        }
        Repaint(index, update);
    }
    return Has(index);
}

BOOL CZavuStatusBar::SetPaneTextColor(int index, COLORREF color) {
    if (Has(index)) {
        Pane(index).state.textColor = color;
        Repaint(index, FALSE);
    }
    return Has(index);
}

BOOL CZavuStatusBar::EnablePaneProgressBar(int index, int total, BOOL showText, COLORREF bar, COLORREF barEnd,
                                           COLORREF text) {
    if (!Has(index)) {
        return FALSE;
    }
    PaneData& pane = Pane(index);
    // A negative total counts as 0, which DrawPane and SetPaneProgress take as no progress. A new
    // call starts again from 0.
    pane.total = std::max(total, 0);
    pane.current = 0;
    pane.showsText = showText;
    pane.bar = bar;
    pane.barEnd = barEnd;
    pane.barText = text;
    Repaint(index, FALSE);
    return TRUE;
}

BOOL CZavuStatusBar::SetPaneProgress(int index, int current, BOOL update) {
    if (!Has(index) || Pane(index).total == 0) {
        return FALSE;
    }
    Pane(index).current = std::clamp(current, 0, Pane(index).total);
    Repaint(index, update);
    return TRUE;
}

// ---- places ----

int CZavuStatusBar::WidthOf(const PaneData& pane) const {
    int width = pane.width;
    // Measured in the font that DoPaint selects. Before the window exists, a pane without a width
    // of its own counts as its margins alone.
    if (width <= 0 && m_hWnd) {
        CClientDC dc(const_cast<CZavuStatusBar*>(this));
        CFont* const former = dc.SelectObject(&GlobalData().fontRegular);
        width = dc.GetTextExtent(pane.text).cx;
        dc.SelectObject(former);
    }
    // A pane's own width is meant without margins: 100 becomes 110 where Scale leaves 5 as it is.
    // DrawPane takes the same margins off again.
    return width + 2 * GlobalData().Scale(kTextMargin);
}

CRect CZavuStatusBar::GetSizeGrip() const {
    const CFrameWnd* const frame = GetTopLevelFrame();
    CRect grip;
    // Otherwise the rectangle stays empty. It then contains no point and has no width, so the
    // callers need no test of their own.
    if (frame && (frame->GetStyle() & WS_THICKFRAME) && !frame->IsZoomed()) {
        GetClientRect(&grip);
        grip.left = std::max<LONG>(grip.left, grip.right - ::GetSystemMetrics(SM_CXVSCROLL));
    }
    return grip;
}

void CZavuStatusBar::GetItemRect(int index, RECT* rect) const {
    CRect client;
    GetClientRect(&client);
    int fixed = 0;
    int stretching = 0;
    for (const PaneData& pane : m_panes) {
        (pane.state.style & kStretch ? stretching : fixed) +=
            pane.state.style & kStretch ? 1 : WidthOf(pane) + GlobalData().Scale(kPaneGap);
    }
    // The stretching panes share what the fixed ones leave. A client width of 500, a grip of 16
    // and two fixed panes of 60 with gaps of 2 leave 360: one stretching pane gets 358, two get
    // 178 each.
    const int room = std::max(0, client.Width() - GetSizeGrip().Width() - fixed);
    int left = client.left;
    CRect place;
    // The left edge of a pane follows from those before it, so the walk starts at the first. The
    // division is reached only by a stretching pane, so `stretching` is not 0 there.
    for (int before = 0; before <= index && Has(before); ++before) {
        const bool stretches = (Pane(before).state.style & kStretch) != 0;
        const int width = stretches ? room / stretching - GlobalData().Scale(kPaneGap) : WidthOf(Pane(before));
        place = CRect(left, client.top + 1, left + std::max(width, 0), client.bottom - 1);
        left = place.right + GlobalData().Scale(kPaneGap);
    }
    *rect = place;
}

void CZavuStatusBar::SetExtendedPanes(int first) {
    m_nFirstExtended = first;
    Invalidate();
}

BOOL CZavuStatusBar::GetExtendedArea(CRect& area) const {
    // SetExtendedPanes takes any number, so the index is tested here. The area then runs to the
    // right end of the client area, grip included.
    if (!Has(m_nFirstExtended)) {
        return FALSE;
    }
    CRect first;
    GetItemRect(m_nFirstExtended, &first);
    GetClientRect(&area);
    area.left = first.left;
    return TRUE;
}

CSize CZavuStatusBar::CalcFixedLayout(BOOL, BOOL) {
    constexpr int kPadding = 4;
    return {kUnlimitedLength, GlobalData().nTextHeightHorz + GlobalData().Scale(kPadding)};
}

// ---- the corner by which the frame is sized ----

void CZavuStatusBar::OnLButtonDown(UINT keys, CPoint point) {
    if (!GetSizeGrip().PtInRect(point)) {
        CZavuControlBar::OnLButtonDown(keys, point);
        return;
    }
    ClientToScreen(&point);
    // In a mirrored window, client x runs from the right, so the grip appears at the lower left.
    // SC_SIZE plus a WMSZ_ code starts sizing by that corner, and the point goes along in screen
    // coordinates.
    const WPARAM corner = docking::IsMirrored(this) ? WMSZ_BOTTOMLEFT : WMSZ_BOTTOMRIGHT;
    // There is a frame here: without one the grip would be empty and the press would have gone to
    // the base class.
    GetTopLevelFrame()->SendMessage(WM_SYSCOMMAND, SC_SIZE + corner,
                                    MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
}

BOOL CZavuStatusBar::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    // WM_SETCURSOR carries no position, so the cursor is asked for it.
    const CPoint point = CursorIn(*this);
    if (!GetSizeGrip().PtInRect(point)) {
        return CZavuControlBar::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(::LoadCursor(nullptr, docking::IsMirrored(this) ? IDC_SIZENESW : IDC_SIZENWSE));
    return TRUE;
}

// ---- what it shows ----

void CZavuStatusBar::DrawPane(CDC* dc, int index) {
    const PaneData& pane = Pane(index);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    CRect place;
    GetItemRect(index, &place);
    look->OnDrawStatusBarPaneBorder(dc, this, place, pane.id, pane.state.style);
    if (pane.total > 0) {
        place.DeflateRect(1, 1);
        // A pane shows either progress or text. CLR_NONE for the bar becomes the highlight colour
        // here, while barEnd and barText go to the look as they are.
        look->OnDrawStatusBarProgress(dc, this, place, pane.total, pane.current,
                                      pane.bar == CLR_NONE ? COLORREF{GlobalData().clrHilite} : pane.bar, pane.barEnd,
                                      pane.barText, pane.showsText);
        return;
    }
    place.DeflateRect(GlobalData().Scale(kTextMargin), 0);
    dc->SetTextColor(look->GetStatusBarPaneTextColor(this, pane.state));
    dc->DrawText(pane.text, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CZavuStatusBar::DoPaint(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnFillBarBackground(dc, this, client, client, FALSE);
    CFont* const former = dc->SelectObject(&GlobalData().fontRegular);
    dc->SetBkMode(TRANSPARENT);
    for (int index = 0; index < GetCount(); ++index) {
        DrawPane(dc, index);
    }
    dc->SelectObject(former);
    if (const CRect grip = GetSizeGrip(); !grip.IsRectEmpty()) {
        look->OnDrawSizeGripGlyph(dc, this, grip);
    }
}

void CZavuStatusBar::OnUpdateCmdUI(CFrameWnd* target, BOOL) {
    for (int index = 0; index < GetCount(); ++index) {
        // FALSE whatever the caller asks: a pane without an update handler must not be disabled
        // for that.
        PaneUpdate(*this, index).DoUpdate(target, FALSE);
    }
}

LRESULT CZavuStatusBar::OnSetText(WPARAM, LPARAM text) {
    SetPaneText(0, reinterpret_cast<LPCTSTR>(text));
    // Screen readers read the window's own text.
    return Default();
}
