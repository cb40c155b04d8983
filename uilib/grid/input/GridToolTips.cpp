#include "uilib/grid/input/GridToolTips.h"

#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/grid/GridCtrl.h"

namespace {

constexpr UINT_PTR kHeaderTool = 1;
constexpr int kWidestTip = 640;

bool IsKeyOrButton(UINT message) {
    constexpr UINT kMessages[] = {WM_KEYDOWN,     WM_SYSKEYDOWN, WM_LBUTTONDOWN, WM_LBUTTONUP,
                                  WM_RBUTTONDOWN, WM_RBUTTONUP,  WM_MBUTTONDOWN, WM_MBUTTONUP};
    return std::ranges::find(kMessages, message) != std::end(kMessages);
}

}  // namespace

// ---- the header's tooltip ----

void CZavuGridToolTips::CreateHeaderToolTip() {
    if (CZavuToolTipManager::CreateToolTip(m_pHeaderTip, &m_Grid, kToolTipType)) {
        const CRect header = m_Grid.GetHeaderRect();
        m_pHeaderTip->SetMaxTipWidth(GlobalData().Scale(kWidestTip));
        m_pHeaderTip->AddTool(&m_Grid, LPSTR_TEXTCALLBACK, &header, kHeaderTool);
    }
}

void CZavuGridToolTips::UpdateHeaderToolRect() {
    if (m_pHeaderTip) {
        m_pHeaderTip->SetToolRect(&m_Grid, kHeaderTool, &m_Grid.GetHeaderRect());
    }
}

void CZavuGridToolTips::PopHeaderToolTip() {
    if (m_pHeaderTip) {
        m_pHeaderTip->SendMessage(TTM_POP);
    }
}

BOOL CZavuGridToolTips::AnswerTipText(NMHDR* header) const {
    if (!m_pHeaderTip || header->hwndFrom != m_pHeaderTip->m_hWnd || header->idFrom != kHeaderTool ||
        CZavuPopupMenus::GetActiveMenu()) {
        return FALSE;
    }
    // The tooltip reads it after this returns.
    static CString text;
    text.Empty();
    const CPoint point = m_Grid.GetCursorInClient();
    GridHeaderArea area{};
    const int column =
        m_Grid.GetColumnsInfoConst().HitTestColumn(point, FALSE, CZavuGridColumnsInfo::GetEdgeMargin(), &area);
    if (column >= 0 && area == GridHeaderArea::Button) {
        GetHeaderItemToolTip(column, text);
    } else if (column >= 0 && area == GridHeaderArea::Caption) {
        GetColumnHeaderToolTip(column, point, text);
    }
    if (!text.IsEmpty()) {
        reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = text.GetBuffer();
    }
    return !text.IsEmpty();
}

void CZavuGridToolTips::GetColumnHeaderToolTip(int column, CPoint point, CString& text) const {
    m_Grid.GetColumnsInfoConst().GetColumnToolTip(column, point, text);
}

void CZavuGridToolTips::GetHeaderItemToolTip(int, CString& text) const {
    text.Empty();
}

// ---- the tip in an item's place ----

void CZavuGridToolTips::CreateInplaceToolTip() {
    m_InplaceTip.Create(&m_Grid);
}

void CZavuGridToolTips::HideInplaceToolTip() {
    if (IsInplaceToolTipShown()) {
        m_InplaceTip.Deactivate();
    }
}

void CZavuGridToolTips::LeaveInplaceToolTip() {
    if (!m_Grid.GetChildRect(m_InplaceTip).PtInRect(m_Grid.GetCursorInClient())) {
        HideInplaceToolTip();
    }
}

void CZavuGridToolTips::TrackInplaceToolTip(CPoint point) {
    if (m_Grid.IsBusy() || CZavuPopupMenus::GetActiveMenu() ||
        (IsInplaceToolTipShown() && m_Grid.GetChildRect(m_InplaceTip).PtInRect(point))) {
        return;
    }
    CPoint screen = point;
    m_Grid.ClientToScreen(&screen);
    CZavuGridItemID id;
    CZavuGridItem* item = nullptr;
    const bool mayShow = m_Grid.m_Options.inPlaceToolTips && !m_Grid.IsOverColumnChooser(screen);
    CZavuGridRow* row = mayShow ? m_Grid.HitTestRow(point, id, item) : nullptr;
    CString text;
    CRect rect;
    if (item && !item->IsInPlaceEditing()) {
        CZavuGridItem* shown = item->IsMerged() ? item->GetMergedMainItem() : item;
        text = shown->GetValueTooltip();
        rect = shown->GetValueTooltipRect();
    } else if (row && !item) {
        rect = row->GetNameTooltipRect();
        text = point.x >= rect.left ? row->GetNameTooltip() : CString();
        if (text.IsEmpty()) {
            text = row->GetValueTooltip();
            rect = row->GetRect();
        }
    }
    if (text.IsEmpty() || rect.IsRectEmpty()) {
        return HideInplaceToolTip();
    }
    m_Grid.ClientToScreen(&rect);
    m_InplaceTip.m_nMargin = CZavuGridItem::GetTextMargin();
    m_InplaceTip.m_bMultiLine = row->GetLineCount() > 1;
    m_InplaceTip.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(m_Grid.GetTextFont()));
    m_InplaceTip.Track(rect, text);
}

// ---- both ----

void CZavuGridToolTips::RelayToToolTips(MSG* message) {
    const UINT kind = message->message;
    if (m_pHeaderTip && (IsKeyOrButton(kind) || kind == WM_MOUSEMOVE)) {
        m_pHeaderTip->RelayEvent(message);
    }
    if (IsKeyOrButton(kind) || (kind >= WM_NCLBUTTONDOWN && kind <= WM_NCMBUTTONUP)) {
        HideInplaceToolTip();
    } else if (kind == WM_MOUSEMOVE && message->hwnd == m_Grid.m_hWnd &&
               !(message->wParam & (MK_LBUTTON | MK_RBUTTON | MK_MBUTTON))) {
        TrackInplaceToolTip(CPoint(message->lParam));
    }
}

void CZavuGridToolTips::DestroyToolTips() {
    CZavuToolTipManager::DeleteToolTip(m_pHeaderTip);
    m_InplaceTip.DestroyWindow();
}
