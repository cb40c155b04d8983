/*
 * Turns a ribbon element's live state into plain flags once, so that the skin code decides from
 * one snapshot, and draws the two parts of a split button from a pair of image numbers.
 */
#include "uilib/themes/looks/2007/RibbonButtonState.h"

#include "uilib/foundation/images/ControlRenderer.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"

// The flags are set in the order in which the header declares them, and some read earlier ones:
// isDisabled needs looksDisabled, isPressed needs isMenuItem and isHot needs isFocused. Keep those
// first there.
RibbonButtonState::RibbonButtonState(CZavuBaseRibbonElement& element)
    : isMenuItem(element.IsMenuMode()),
      looksDisabled(element.IsDisabled()),
      isDisabled(looksDisabled && !element.HasMenu() && !element.IsFocused()),
      isFocused(element.IsFocused()),
      isDropped(element.IsDroppedDown()),
      isPressed(element.IsPressed() && !isMenuItem),
      isChecked(element.IsChecked()),
      isHot(element.IsHighlighted() || isFocused),
      isGrouped(element.nGroupLocation != CZavuBaseRibbonElement::NotInGroup && element.bGroupLook &&
                !(element.pParentGroup && element.pParentGroup->IsQuickAccessToolbar())) {
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&element);
    isCollapsedPanel = button && button->IsDefaultPanelButton() && !element.bQuickAccessCopy && !element.bSearchResult;
    // For an element that is no button this stays false, which also keeps the two lines below from
    // using the null pointer.
    isSplit = button && !button->rectMenu.IsRectEmpty();
    isCommandHot = isSplit && button->IsCommandAreaHighlighted();
    isMenuHot = isSplit && button->IsMenuAreaHighlighted();
}

void SplitStates::Draw(CDC* dc, const CZavuRibbonButton& button, const CZavuControlRenderer& commandSkin,
                       const CZavuControlRenderer& menuSkin) const {
    if (command != kNone) {
        commandSkin.Draw(dc, button.rectCommand, command);
    }
    if (menu != kNone) {
        menuSkin.Draw(dc, button.rectMenu, menu);
    }
}
