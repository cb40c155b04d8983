/*
 * Shows a tree view in the colours of the current visual manager while m_bLookStyle is set, and in
 * the system's otherwise. Colours of the whole control are set when the window appears, when the
 * flag is sent and when the look changes. Rows get theirs during custom draw, because they depend
 * on selection, focus and the disabled state. The border goes over the default one, on screen and
 * in print.
 */
#include "uilib/controls/lists/TreeCtrl.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/lists/LookBorder.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuTreeCtrl, CTreeCtrl)

BEGIN_MESSAGE_MAP(CZavuTreeCtrl, CTreeCtrl)
ON_WM_CREATE()
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetLookStyle)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnLookChanged)
ON_NOTIFY_REFLECT(NM_CUSTOMDRAW, OnCustomDraw)
ON_WM_NCPAINT()
ON_MESSAGE(WM_PRINT, OnPrint)
END_MESSAGE_MAP()

int CZavuTreeCtrl::OnCreate(LPCREATESTRUCT create) {
    if (CTreeCtrl::OnCreate(create) == -1) {
        return -1;
    }
    if (m_bLookStyle) {
        ApplyLookColors();
    }
    return 0;
}

void CZavuTreeCtrl::PreSubclassWindow() {
    CTreeCtrl::PreSubclassWindow();
    if (m_bLookStyle) {
        ApplyLookColors();
    }
}

LRESULT CZavuTreeCtrl::OnSetLookStyle(WPARAM on, LPARAM) {
    m_bLookStyle = static_cast<BOOL>(on);
    ApplyLookColors();
    return 0;
}

LRESULT CZavuTreeCtrl::OnLookChanged(WPARAM, LPARAM) {
    ApplyLookColors();
    return 0;
}

void CZavuTreeCtrl::ApplyLookColors() {
    // The flag may be set before there is a window; OnCreate and PreSubclassWindow apply it later.
    if (!m_hWnd) {
        return;
    }
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    // CLR_NONE hands ground and text back to the system's colours; for the lines CLR_DEFAULT does
    // that.
    SetBkColor(m_bLookStyle ? look.GetTreeControlFillColor(this, FALSE, FALSE, FALSE) : CLR_NONE);
    SetTextColor(m_bLookStyle ? look.GetTreeControlTextColor(this, FALSE, FALSE, FALSE) : CLR_NONE);
    SetLineColor(m_bLookStyle ? look.GetTreeControlLineColor(this, FALSE, FALSE, FALSE) : CLR_DEFAULT);
    // RDW_FRAME repaints the border too, through OnNcPaint, so it changes together with the
    // colours.
    RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
}

void CZavuTreeCtrl::OnCustomDraw(NMHDR* header, LRESULT* result) {
    auto& draw = *reinterpret_cast<NMTVCUSTOMDRAW*>(header);
    *result = CDRF_DODEFAULT;
    // Without CDRF_NOTIFYITEMDRAW the control would not report single rows, and PrepareItem would
    // never run.
    if (m_bLookStyle && draw.nmcd.dwDrawStage == CDDS_PREPAINT) {
        *result = CDRF_NOTIFYITEMDRAW | CDRF_NOTIFYPOSTPAINT;
    } else if (m_bLookStyle && draw.nmcd.dwDrawStage == CDDS_ITEMPREPAINT) {
        PrepareItem(draw);
    }
}

void CZavuTreeCtrl::PrepareItem(NMTVCUSTOMDRAW& draw) {
    const bool isDisabled = !IsWindowEnabled();
    const auto item = reinterpret_cast<HTREEITEM>(draw.nmcd.dwItemSpec);
    const UINT marks = isDisabled ? 0 : GetItemState(item, TVIS_SELECTED | TVIS_DROPHILITED);
    // A drop target counts as focused wherever the keyboard is. A selected row without focus looks
    // selected only under TVS_SHOWSELALWAYS.
    const bool isFocused = (marks & TVIS_DROPHILITED) || ((marks & TVIS_SELECTED) && GetFocus() == this);
    const bool isSelected = isFocused || ((marks & TVIS_SELECTED) && (GetStyle() & TVS_SHOWSELALWAYS));
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    // CLR_NONE from the look keeps the colour that the control has chosen.
    if (const COLORREF fill = look.GetTreeControlFillColor(this, isSelected, isFocused, isDisabled); fill != CLR_NONE) {
        draw.clrTextBk = fill;
    }
    if (const COLORREF text = look.GetTreeControlTextColor(this, isSelected, isFocused, isDisabled); text != CLR_NONE) {
        draw.clrText = text;
    }
}

void CZavuTreeCtrl::OnNcPaint() {
    Default();
    if (m_bLookStyle) {
        lists::PaintLookBorder(*this);
    }
}

LRESULT CZavuTreeCtrl::OnPrint(WPARAM dc, LPARAM parts) {
    const LRESULT result = Default();
    return m_bLookStyle && lists::PrintLookBorder(*this, dc, parts) ? 0 : result;
}
