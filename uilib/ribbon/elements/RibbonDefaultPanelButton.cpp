/*
 * Makes one button stand for a whole ribbon panel: pressing it, clicking it or using its key tip
 * leads to OnShowPopupMenu, which has the panel open its popup. An empty rect means that the
 * button is not laid out, and then accessibility data describes the panel instead and there is no
 * tooltip. The link to the panel may be null, so it is tested before use. Copies share the panel
 * and take their image from the button they were copied from.
 */
#include "uilib/ribbon/elements/RibbonDefaultPanelButton.h"

#include "platform/base/text/Ampersands.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonDefaultPanelButton, CZavuRibbonButton)

CZavuRibbonDefaultPanelButton::CZavuRibbonDefaultPanelButton(CZavuRibbonPanel* panel) : pParentPanel(panel) {}

BOOL CZavuRibbonDefaultPanelButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    if (!CZavuRibbonButton::SetACCData(parent, data)) {
        return FALSE;
    }
    if (pParentPanel && rect.Size() == CSize(0, 0)) {
        // It stands for the panel, which shows its elements.
        data.role = ROLE_SYSTEM_TOOLBAR;
        data.value = u"group";
        data.state = STATE_SYSTEM_NORMAL;
        data.defaultAction.Empty();
        // The panel's rect is in client coordinates, while accessibility wants the screen's;
        // without a window it stays unconverted.
        data.location = pParentPanel->rect;
        if (parent && parent->m_hWnd) {
            parent->ClientToScreen(&data.location);
        }
        return TRUE;
    }
    data.role = ROLE_SYSTEM_BUTTONDROPDOWNGRID;
    data.state |= STATE_SYSTEM_HASPOPUP | (IsDroppedDown() ? STATE_SYSTEM_PRESSED : 0);
    data.defaultAction = IsDroppedDown() ? u"Close" : u"Open";
    return TRUE;
}

CString CZavuRibbonDefaultPanelButton::GetToolTipText() const {
    return rect.IsRectEmpty() ? CString() : WithoutMnemonics(strText);
}

CSize CZavuRibbonDefaultPanelButton::GetImageSize(ImageKind) const {
    // The kind is ignored: this button has only a small image, and DrawImage draws its icon in
    // that size too.
    return ScaledImageSize(SmallImage);
}

void CZavuRibbonDefaultPanelButton::DrawImage(CDC* dc, ImageKind kind, CRect place) {
    // A copy passes the drawing to its original, so the icon set there is the one shown; the chain
    // ends at a button without such an original.
    if (auto* const original = dynamic_cast<CZavuRibbonDefaultPanelButton*>(pOriginal.Get())) {
        original->DrawImage(dc, kind, place);
        return;
    }
    if (!hIcon) {
        CZavuVisualManager::GetInstance()->OnDrawDefaultRibbonImage(dc, place, FALSE, FALSE, FALSE);
        return;
    }
    const CSize size = ScaledImageSize(SmallImage);
    const CPoint center = place.CenterPoint();
    const CWnd* const window = GetParentWnd();
    // In a window with right-to-left layout the device context mirrors what is drawn; DI_NOMIRROR
    // keeps the icon the right way round.
    const bool isMirrored = window && window->m_hWnd && (window->GetExStyle() & WS_EX_LAYOUTRTL);
    ::DrawIconEx(*dc, center.x - size.cx / 2, center.y - size.cy / 2, hIcon, size.cx, size.cy, 0, nullptr,
                 DI_NORMAL | (isMirrored ? DI_NOMIRROR : 0));
}

void CZavuRibbonDefaultPanelButton::OnShowPopupMenu() {
    if (pParentPanel && !pParentPanel->IsBackstageViewPanel()) {
        pParentPanel->ShowPopup(this);
    }
}

void CZavuRibbonDefaultPanelButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    // A source of another type has no panel to give, so the present one stays.
    const auto* const button = dynamic_cast<const CZavuRibbonDefaultPanelButton*>(&source);
    if (!button) {
        return;
    }
    pParentPanel = button->pParentPanel;
    if (pParentPanel) {
        // The text comes from the panel and replaces the one just copied, so that the copy bears
        // the panel's display name.
        CZavuRibbonButton::SetText(AsLabel(pParentPanel->GetDisplayName()));
    }
}

int CZavuRibbonDefaultPanelButton::AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) {
    // The main panel is not offered as a command; -1 says that no line was added.
    return pParentPanel && pParentPanel->IsMainPanel() ? -1 : CZavuRibbonButton::AddToListBox(list, deep);
}

void CZavuRibbonDefaultPanelButton::OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line,
                                                 BOOL selected, BOOL highlighted) {
    CRect label = line;
    label.left += textOffset;
    DrawTextOnList(dc, text, label);
    CZavuVisualManager::GetInstance()->OnFillRibbonDefaultPanelButtonCaption(dc, this, line, selected, highlighted);
}

void CZavuRibbonDefaultPanelButton::OnDraw(CDC* dc) {
    CZavuVisualManager::GetInstance()->OnDrawRibbonDefaultPanelButton(dc, this);
}

BOOL CZavuRibbonDefaultPanelButton::OnKeyTip(BOOL) {
    // While the panel shows its elements there is nothing to open from here, so the key tip does
    // nothing. A copy on the quick access toolbar opens the popup all the same.
    const bool isShown = pParentPanel && !pParentPanel->rect.IsRectEmpty() && !pParentPanel->IsCollapsed();
    if (IsDisabled() || (isShown && !bQuickAccessCopy)) {
        return FALSE;
    }
    OnShowPopupMenu();
    // This must follow the opening, as the item is chosen in the menu that pPopupMenu then refers
    // to.
    CZavuRibbonPanelMenu::ChooseFirstItem(pPopupMenu);
    return FALSE;
}

void CZavuRibbonDefaultPanelButton::OnLButtonDown(CPoint point) {
    // Calls the base element directly and passes over CZavuRibbonButton's handling; the popup
    // opens on the press, without waiting for the release.
    CZavuBaseRibbonElement::OnLButtonDown(point);
    OnShowPopupMenu();
}

void CZavuRibbonDefaultPanelButton::OnClick(CPoint) {
    OnShowPopupMenu();
}
