#pragma once

#include <functional>

#include "uilib/toolbars/buttons/ToolbarButton.h"

class CZavuDropDownList;
class CZavuPopupMenu;
class CZavuPopupMenuBar;

/// A button that carries a menu. Its bar decides what it is: on a toolbar a button with an arrow, on the menu bar a
/// title, in a popup an item. The items of its menu are of its own class, plain commands too.
class CZavuToolbarMenuButton : public CZavuToolbarButton {
    DECLARE_SERIAL(CZavuToolbarMenuButton)

public:
    using Items = CZavuOwnedList<CZavuToolbarMenuButton>;

    /// The frame is asked for an item's image even when one has been drawn.
    static inline BOOL bAlwaysAskFrame = FALSE;

    CZavuToolbarMenuButton() = default;
    /// The menu, which may be null, is copied and stays the caller's.
    CZavuToolbarMenuButton(UINT command, HMENU menu, int image, LPCTSTR text = nullptr, BOOL userImage = FALSE);
    ~CZavuToolbarMenuButton() override;
    void OnGone() override;

    // ---- the menu ----

    /// Replaces the items, and answers how many there are. A handle that is no menu leaves none.
    virtual int CreateFromMenu(HMENU menu);
    /// A new menu of the items, which the caller owns. Null for a plain command.
    virtual HMENU CreateMenu() const;
    virtual BOOL IsEmptyMenuAllowed() const { return FALSE; }
    virtual BOOL IsTearOffMenu() const { return nTearOffId != 0; }
    /// The number of the bar that the menu becomes when it is torn off; 0: it cannot be.
    virtual void SetTearOff(UINT id);
    /// Also in sub-menus, with the separators that are of no use without them.
    void RemoveItems(const std::function<bool(CZavuToolbarMenuButton&)>& isUnwanted);
    void RemoveItems(UINT command) {
        RemoveItems([command](const CZavuToolbarMenuButton& item) { return item.nCommandId == command; });
    }
    /// What it says of itself beside its text, for ::AppendMenu.
    UINT GetMenuFlags() const;

    // ---- its popup ----

    /// Beside the button, which lies in `window`; null: in its parent. FALSE: it is open already, or cannot be opened.
    virtual BOOL OpenPopupMenu(CWnd* window = nullptr);
    /// A popup without a window yet, which deletes itself with its window. Null: nothing opens.
    virtual CZavuPopupMenu* CreatePopupMenu();
    virtual void OnAfterCreatePopupMenu() {}
    /// While its popup is open, the mouse does not switch to the bar's other menus.
    virtual BOOL IsExclusive() const { return FALSE; }

    // ---- as an item ----

    /// TRUE: it has dealt with the click, and the menu stays open.
    virtual BOOL OnClickMenuItem() { return FALSE; }
    /// The item is split: it has a command beside its sub-menu.
    virtual BOOL HasCommandArea() const { return FALSE; }
    /// FALSE for the one that shows a child window's system menu.
    virtual BOOL IsRegularMenuButton() const { return TRUE; }
    /// With `contentOnly` neither highlight nor frames are drawn.
    void DrawMenuItem(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL customizing, BOOL highlighted,
                      BOOL grayDisabled, BOOL contentOnly = FALSE);
    /// In the middle of the rectangle, as large as a small icon where that fits.
    static void DrawMenuItemIcon(CDC* dc, const CRect& place, HICON icon);
    /// How far separators keep from the edges of their menu.
    static void GetMenuTextOffsets(int& left, int& right);
    CRect GetImageRect() const;

    void CopyFrom(const CZavuToolbarButton& source) override;
    BOOL CompareWith(const CZavuToolbarButton& other) const override;
    void Serialize(CArchive& archive) override;
    BOOL OnBeforeDrag() override;
    void OnAltDragDrop() override;
    void ResetImageToDefault() override;
    void SetRadio() override;
    BOOL IsDroppedDown() const override { return pOpenPopup != nullptr; }
    void OnMove() override;
    void OnChangeParentWnd(CWnd* parent) override;
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;
    int OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) override;
    BOOL OnClick(CWnd* bar, BOOL delayed = TRUE) override;
    void OnCancelMode() override;
    BOOL OnContextHelp(CWnd* bar) override { return OnClick(bar, FALSE); }
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    Items subItems;
    BOOL bShowArrow = FALSE;
    BOOL bMenuItemMode = FALSE;  ///< its bar is that of a popup
    CZavuPopupMenu* pOpenPopup = nullptr;
    BOOL bDefaultItem = FALSE;
    BOOL bArrowClicked = FALSE;  ///< the last click was for the menu, not for the command
    BOOL bLastHorizontal = TRUE;
    BOOL bClosePending = FALSE;  ///< the mouse has left it, and its popup is about to close
    BOOL bPureMenu = FALSE;      ///< it only opens its menu, though it has a command
    UINT nTearOffId = 0;
    BOOL bRadio = FALSE;
    CZavuWeakPtr<CWnd> pMenuMessageWnd;  ///< gets the commands of its popup
    BOOL bPaletteMode = FALSE;           ///< its popup is a grid of images
    int nPaletteRows = 1;
    BOOL bQuickCustomizeItem = FALSE;  ///< it opens the menu that adds and removes buttons
    BOOL bOpenAtSide = FALSE;          ///< on a toolbar: right of the button instead of below
    // As they were drawn last.
    CRect rectArrow;
    CRect rectSplit;

protected:
    /// Has a command of its own, which a click beside the arrow runs.
    bool HasOwnCommand() const { return IsRealCommand(nCommandId) && !bPureMenu; }
    /// Closes the popup without its parents. False: it stays, since one of its commands is being run.
    bool ClosePopup();

private:
    class ItemPainter;

    CZavuPopupMenuBar* GetPopupBar() const;
    CZavuDropDownList* GetDropDownList() const;
    std::unique_ptr<CZavuToolbarMenuButton> ImportItem(HMENU menu, int position, UINT defaultCommand) const;
    bool AppendTo(HMENU menu) const;
    void LoadItems(CArchive& archive);
    bool IsClickForMenu(CWnd* bar, BOOL delayed);
    CPoint PlacePopup(CWnd* window, CZavuPopupMenu& popup) const;
    CRect GetRectWithShadow() const;
    UINT StyleOfContent() const;
    void DrawArrow(CDC* dc, BOOL horizontal, BOOL customizing, BOOL highlighted, CSize glyph);
    void DrawBorders(CDC* dc, const CRect& place, CRect content, BOOL horizontal, BOOL highlighted);
};
