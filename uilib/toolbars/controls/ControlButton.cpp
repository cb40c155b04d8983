#include "uilib/toolbars/controls/ControlButton.h"

#include <algorithm>

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Peers.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"

int CZavuControlButton::UsualWidth() {
    return GlobalData().Scale(150);
}

void CZavuControlButton::Initialize() {
    m_bOnHorizontalBar = true;
    m_bHot = false;
    m_nContextMenuId = 0;
    m_clrPrompt = CLR_NONE;
}

void CZavuControlButton::SetHotState(BOOL hot) {
    if (std::exchange(m_bHot, hot != FALSE) != (hot != FALSE)) {
        Redraw();
    }
}

void CZavuControlButton::OnSize(int width) {
    m_nWidth = width;
    rect.right = rect.left + width;
    OnMove();
}

void CZavuControlButton::SetStyle(UINT style) {
    CZavuToolbarButton::SetStyle(style);
    EnableWindow(!LooksDisabled(CZavuToolBar::bCustomizeMode));
}

// ---- copies and saved state ----

void CZavuControlButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuControlButton*>(&source)) {
        m_nWidth = other->m_nWidth;
        m_nContextMenuId = other->m_nContextMenuId;
        m_strPrompt = other->m_strPrompt;
        m_clrPrompt = other->m_clrPrompt;
    }
}

void CZavuControlButton::OnAddToCustomizePage() {
    for (const CZavuControlButton* const live : ButtonsOfCommand<CZavuControlButton>(nCommandId, this)) {
        if (live->IsKindOf(GetRuntimeClass())) {
            CopyFrom(*live);
            return;
        }
    }
}

void CZavuControlButton::LoadWidth(CArchive& archive) {
    constexpr int kWidest = 0x7FFF;
    archive >> m_nWidth;
    if (m_nWidth < 0 || m_nWidth > kWidest) {
        throw CArchiveException(CArchiveException::badIndex);
    }
    m_nWidth = std::min(m_savedScale.Convert(m_nWidth), kWidest);
    rect.right = rect.left + m_nWidth;
}

bool CZavuControlButton::IsStoredSince(int version) {
    return !GetAppWorkspace() || CZavuToolBar::HasDataVersion(version);
}

bool CZavuControlButton::IsPromptStored() {
    return IsStoredSince(21 << 16);
}

// ---- drawing ----

HBRUSH CZavuControlButton::OnCtlColor(CDC* dc, UINT) {
    COLORREF text = GlobalData().clrWindowText;
    COLORREF ground = GlobalData().clrWindow;
    const HBRUSH brush = CZavuVisualManager::GetInstance()->GetToolbarComboEditColors(
        dynamic_cast<CZavuToolbarComboBoxButton*>(this), text, ground);
    dc->SetTextColor(text);
    dc->SetBkColor(ground);
    return brush;
}

void CZavuControlButton::MeasureLabel(CDC* dc, int height) {
    CRect label;
    if (HasLabel()) {
        label.SetRect(0, 0, m_nWidth, height);
        dc->DrawText(strText, &label, DT_CALCRECT | DT_WORDBREAK | DT_CENTER);
    }
    sizeText = label.Size();
}

int CZavuControlButton::GetCenteredTop(int controlHeight) const {
    return rect.top + std::max<int>(0, (rect.Height() - sizeText.cy - controlHeight) / 2);
}

void CZavuControlButton::DrawLabel(CDC* dc, CRect place, int controlBottom, BOOL highlighted) {
    if (HasLabel()) {
        const int state = DrawState(highlighted);
        const COLORREF color = CZavuVisualManager::GetInstance()->GetToolbarButtonTextColor(this, state);
        dc->SetTextColor(color);
        place.top = (controlBottom + place.bottom - sizeText.cy) / 2;
        DrawButtonText(dc, strText, place, DT_CENTER | DT_WORDBREAK, color, state);
    }
}

CRect CZavuControlButton::DrawLineWithBox(CDC* dc, const CRect& line, BOOL selected, int narrowest, int inset) {
    const int used = CZavuToolbarButton::OnDrawOnCustomizeList(dc, line, selected) + GlobalData().Scale(10);
    CRect box = line;
    box.left = box.right - std::max(GlobalData().Scale(narrowest), line.Width() - used);
    box.DeflateRect(inset, inset);
    dc->FillSolidRect(box, GlobalData().clrWindow);
    dc->Draw3dRect(box, GlobalData().clrBarShadow, GlobalData().clrBarShadow);
    return box;
}

BOOL CZavuControlButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    CZavuToolbarButton::FillAccessibilityData(bar, data);
    data.state = STATE_SYSTEM_FOCUSABLE | (HasFocus() ? STATE_SYSTEM_FOCUSED : 0) |
                 (IsDisabled() ? STATE_SYSTEM_UNAVAILABLE : 0);
    return TRUE;
}
