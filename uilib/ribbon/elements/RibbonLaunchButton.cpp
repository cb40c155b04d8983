/*
 * Gives a button two lives, decided by pParentPanel. With a panel it takes no room in the layout,
 * is drawn by the visual manager as part of that panel and puts its key tip at the panel's edge.
 * Without one it measures and draws as an ordinary button.
 */
#include "uilib/ribbon/elements/RibbonLaunchButton.h"

#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNCREATE(CZavuRibbonLaunchButton, CZavuRibbonButton)

BOOL CZavuRibbonLaunchButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    if (!CZavuRibbonButton::SetACCData(parent, data)) {
        return FALSE;
    }
    data.state |= STATE_SYSTEM_HASPOPUP;
    return TRUE;
}

CSize CZavuRibbonLaunchButton::GetRegularSize(CDC* dc) {
    // A panel places it by itself.
    return pParentPanel ? CSize(0, 0) : CZavuRibbonButton::GetRegularSize(dc);
}

void CZavuRibbonLaunchButton::OnDraw(CDC* dc) {
    if (!pParentPanel) {
        CZavuRibbonButton::OnDraw(dc);
    } else if (!rect.IsRectEmpty()) {
        CZavuVisualManager::GetInstance()->OnDrawRibbonLaunchButton(dc, this, pParentPanel);
    }
}

std::unique_ptr<CZavuBaseRibbonElement> CZavuRibbonLaunchButton::CreateLabeledCopy() {
    // The copy is a plain button with no link to the panel, so it is laid out and drawn like any
    // other.
    auto copy = std::make_unique<CZavuRibbonButton>();
    copy->CopyFrom(*this);
    // A button without a text would give a copy without a label, so the tooltip takes its place.
    if (copy->strText.IsEmpty()) {
        copy->SetText(AsLabel(copy->strToolTip));
    }
    return copy;
}

CRect CZavuRibbonLaunchButton::GetKeyTipRect(CDC* dc, BOOL menu) {
    if (!pParentPanel) {
        return CZavuRibbonButton::GetKeyTipRect(dc, menu);
    }
    const CSize size = GetKeyTipText(dc);
    // The tip hangs below the button, flush with the panel's right edge: a tip 14 wide in a panel
    // ending at 200 begins at 186. An empty rect says that there is no tip.
    return size == CSize(0, 0) || rect.IsRectEmpty() ? CRect()
                                                     : CRect({pParentPanel->rect.right - size.cx, rect.bottom}, size);
}

void CZavuRibbonLaunchButton::OnClick(CPoint) {
    // Inside a menu the menu bar handles the click; elsewhere the command is sent from here.
    if (pParentMenu) {
        pParentMenu->OnClickButton(this);
    } else {
        NotifyCommand(FALSE);
    }
}
