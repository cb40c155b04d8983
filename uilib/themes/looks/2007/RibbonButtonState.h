#pragma once

class CDC;
class CZavuBaseRibbonElement;
class CZavuControlRenderer;
class CZavuRibbonButton;

/// A button of the ribbon, as its skins tell its states apart.
struct RibbonButtonState {
    explicit RibbonButtonState(CZavuBaseRibbonElement& element);

    /// Its menu is open, and it is no item of a menu itself.
    bool IsOpen() const { return isDropped && !isMenuItem; }
    bool IsHalfHot() const { return isCommandHot || isMenuHot; }

    bool isMenuItem;  ///< of a panel that is shown as a menu
    bool looksDisabled;
    bool isDisabled;  ///< disabled, with neither a menu nor the focus
    bool isFocused;
    bool isDropped;
    bool isPressed;
    bool isChecked;
    bool isHot;  ///< under the mouse or focused
    bool isCollapsedPanel;
    bool isGrouped;  ///< its borders are joined to those of its neighbours; not on the quick access toolbar
    bool isSplit;    ///< into a part for the command and one for the menu
    bool isCommandHot;
    bool isMenuHot;
};

/// The states in which the two skins of a split button are drawn.
struct SplitStates {
    static constexpr int kNone = -1;

    void Draw(CDC* dc, const CZavuRibbonButton& button, const CZavuControlRenderer& commandSkin,
              const CZavuControlRenderer& menuSkin) const;

    int command;
    int menu;
};
