#include "uilib/docking/autohide/AutoHideButton.h"

#include "uilib/docking/Places.h"
#include "uilib/docking/autohide/AutoHideToolBar.h"
#include "uilib/docking/bars/DockBarRow.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

int Margin() {
    return GlobalData().Scale(CZavuAutoHideButton::nMarginSize);
}

CSize IconSize() {
    return {GlobalData().cxSmallIcon, GlobalData().cySmallIcon};
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuAutoHideButton, CObject)

BOOL CZavuAutoHideButton::Create(CZavuAutoHideToolBar* toolBar, CZavuDockingControlBar* pane, DWORD alignment) {
    m_pToolBar = toolBar;
    m_pane = pane;
    m_dwAlignment = alignment;
    if (pane) {
        pane->AttachAutoHideButton(toolBar, this);
    }
    m_rect = CRect(CPoint(), GetSize());
    m_bVisible = true;
    return TRUE;
}

bool CZavuAutoHideButton::IsActive() const {
    return m_pToolBar && m_pToolBar->bActiveInGroup;
}

bool CZavuAutoHideButton::IsPaneOut() const {
    return m_pane && IsShown(m_pane) && m_pane->IsFixedSizeMode();
}

void CZavuAutoHideButton::ShowAttachedWindow(BOOL show) {
    CZavuDockingControlBar* const pane = m_pane;
    if (!pane) {
        return;
    }
    if (IsPaneOut() != (show != FALSE)) {
        pane->Slide(show, TRUE);
    }
    // Of a group one keeps its title.
    if (show && m_pToolBar) {
        m_pToolBar->SetActiveInGroup(TRUE);
    }
}

void CZavuAutoHideButton::UnSetAutoHideMode(CZavuDockingControlBar* firstOfGroup) {
    if (CZavuDockingControlBar* const pane = m_pane) {
        pane->LeaveAutoHideMode(firstOfGroup);
    }
}

// ---- measures ----

bool CZavuAutoHideButton::IsOverlapped() {
    return bOverlappedTabs || CZavuVisualManager::GetInstance()->GetAutoHideButtonOption();
}

int CZavuAutoHideButton::GetLookMargin() {
    return GlobalData().Scale(CZavuVisualManager::GetInstance()->GetAutoHideButtonMargin());
}

CString CZavuAutoHideButton::GetTitle() const {
    CString title = TextOf(m_pane);
    if (CZavuVisualManager::GetInstance()->IsDockingCaptionUpperCase()) {
        title.MakeUpper();
    }
    return title;
}

DWORD CZavuAutoHideButton::GetSide() const {
    return ClientSide(m_dwAlignment, IsMirrored(m_pToolBar));
}

CFont* CZavuAutoHideButton::GetFont() const {
    return IsHorizontal() ? &GlobalData().fontRegular : &GlobalData().fontVert;
}

CSize CZavuAutoHideButton::GetTextSize() const {
    const CString title = m_pane && m_pToolBar ? GetTitle() : CString();
    if (title.IsEmpty()) {
        return {};
    }
    CWindowDC dc(m_pToolBar);
    CFont* const former = dc.SelectObject(GetFont());
    CSize size = dc.GetTextExtent(title) + CSize(Margin(), Margin());
    dc.SelectObject(former);
    if (bOverlappedTabs && !IsActive()) {
        size.cx = 0;
    }
    return Turned(size);
}

CSize CZavuAutoHideButton::GetSize(BOOL ignoreRow) const {
    const int frame = Margin() + 2 * nBorderSize;
    if (!m_pane) {
        return {frame, frame};
    }
    const bool overlaps = IsOverlapped();
    const bool hasIcon = m_pane->GetBarIcon(FALSE) != nullptr;
    const CSize icon = hasIcon || overlaps ? Turned(IconSize()) : CSize();
    const CSize text = Turned(GetTextSize());
    int gap = Margin() + (hasIcon ? 1 : nExtraTextOffset);
    if ((hasIcon || overlaps) && text.cx > 0) {
        gap = GlobalData().Scale(overlaps ? nOverlappedTextMargin : nTextMargin) + icon.cx;
    }
    CSize size(frame + (overlaps ? icon.cx : 0) + text.cx + gap, frame + std::max(icon.cy, text.cy) + GetLookMargin());
    if (const CZavuDockBarRow* const row = !ignoreRow && m_pToolBar ? m_pToolBar->pDockBarRow : nullptr) {
        size.cy = std::max<int>(size.cy, row->GetMaxBarThickness() - row->m_nMargin);
    }
    return Turned(size);
}

// ---- drawing ----

void CZavuAutoHideButton::OnFillBackground(CDC* dc, CRect rect) {
    CZavuVisualManager::GetInstance()->OnFillAutoHideButton(dc, rect, this);
}

void CZavuAutoHideButton::OnDrawBorder(CDC* dc, CRect bounds, CRect borderSizes) {
    CZavuVisualManager::GetInstance()->OnDrawAutoHideButtonBorder(dc, bounds, borderSizes, this);
}

void CZavuAutoHideButton::OnDraw(CDC* dc) {
    const DWORD side = GetSide();
    const bool overlaps = IsOverlapped();
    m_rect = CRect(CPoint(), GetSize());
    // It is open towards the frame's edge.
    const auto border = [side](DWORD at) { return at == side ? 0 : nBorderSize; };
    const CRect borders(border(CBRS_ALIGN_LEFT), border(CBRS_ALIGN_TOP), border(CBRS_ALIGN_RIGHT),
                        border(CBRS_ALIGN_BOTTOM));
    if (overlaps && m_pToolBar && !m_pToolBar->bFirstInGroup) {
        const CSize size = Turned(m_rect.Size());
        const CRect neighbour = m_rect + Turned(CSize(size.cy / 2 - size.cx, 0));
        OnFillBackground(dc, neighbour);
        OnDrawBorder(dc, neighbour, borders);
    }
    OnFillBackground(dc, m_rect);
    OnDrawBorder(dc, m_rect, borders);
    if (!m_pane) {
        return;
    }
    CRect inner = m_rect;
    inner.DeflateRect(overlaps ? CRect() : borders);
    inner.DeflateRect(Margin(), Margin());
    inner = WithoutStrip(inner, side, std::max(GetLookMargin(), 0));
    const int textMargin = GlobalData().Scale(!overlaps ? nTextMargin : IsHorizontal() ? 5 : 7);
    const int titleStart = DrawIcon(dc, inner, textMargin);
    (IsHorizontal() ? inner.left : inner.top) += titleStart;
    if (!bOverlappedTabs || IsActive()) {
        DrawTitle(dc, inner, textMargin);
    }
}

int CZavuAutoHideButton::DrawIcon(CDC* dc, const CRect& inner, int textMargin) const {
    const HICON icon = m_pane->GetBarIcon(FALSE);
    if (!icon && !IsOverlapped()) {
        return Margin();
    }
    const CSize size = Turned(IconSize());
    const int thickness = Turned(inner.Size()).cy;
    const int along = IsOverlapped() && !bOverlappedTabs ? thickness / 2 + 1 : 0;
    const CRect rect(inner.TopLeft() + Turned(CSize(along, (thickness - size.cy) / 2)), IconSize());
    if (icon) {
        ::DrawIconEx(dc->m_hDC, rect.left, rect.top, icon, rect.Width(), rect.Height(), 0, nullptr, DI_NORMAL);
    } else {
        CZavuVisualManager::GetInstance()->OnDrawDefaultRibbonImage(dc, rect, FALSE, FALSE, FALSE);
    }
    return textMargin + size.cx + along;
}

void CZavuAutoHideButton::DrawTitle(CDC* dc, CRect inner, int textMargin) {
    const int state = dc->SaveDC();
    dc->SetBkMode(TRANSPARENT);
    dc->SelectObject(GetFont());
    dc->SetTextColor(CZavuVisualManager::GetInstance()->GetAutoHideButtonTextColor(this));
    if (IsHorizontal()) {
        dc->DrawText(GetTitle(), &inner, DT_SINGLELINE | DT_VCENTER | DT_CENTER | DT_NOPREFIX);
    } else {
        TEXTMETRIC metrics{};
        dc->GetTextMetrics(&metrics);
        // The lines of turned text run to the left on the screen, and so away from the start of a mirrored toolbar.
        const int margin = (inner.Width() - metrics.tmHeight + 1) / 2;
        inner.left = IsMirrored(m_pToolBar) ? inner.left + margin : inner.right - margin;
        inner.bottom = inner.top + textMargin;
        dc->DrawText(GetTitle(), &inner, DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX);
    }
    dc->RestoreDC(state);
}
