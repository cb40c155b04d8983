#pragma once

#include <map>
#include <memory>
#include <vector>

#include "uilib/foundation/ToolBarImages.h"
#include "uilib/ribbon/elements/RibbonButton.h"

class CZavuRibbonPaletteIcon;
class CZavuRibbonPanelMenuBar;

/// A gallery: images to choose from, some of which show in the ribbon, and all in a drop-down, grouped under captions.
/// Where there is no room it is a button with that drop-down. All galleries of a command have one selected item.
class CZavuRibbonPaletteButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonPaletteButton)

public:
    /// The selected item by the gallery's command.
    static inline std::map<UINT, int> mapSelectedItems;

    CZavuRibbonPaletteButton();
    /// The images are those of the button that a gallery becomes.
    CZavuRibbonPaletteButton(UINT id, LPCTSTR text, int smallImage = -1, int largeImage = -1);
    ~CZavuRibbonPaletteButton() override;
    void OnGone() override;

    // ---- items ----

    /// Removes all of them.
    virtual void Clear();
    /// Adds an item for each image; all have one size, at 100 %. An empty name has no caption.
    void AddGroup(LPCTSTR name, const CZavuToolBarImages& images);
    /// Adds items that the gallery draws itself; nothing unless `bOwnerDrawItems`.
    void AddGroup(LPCTSTR name, int count);
    /// Of items that the gallery draws itself, in pixels.
    void SetItemSize(CSize size);
    void SetItemToolTip(int index, LPCTSTR text);
    void SelectItem(int index);
    int GetSelectedItem() const { return nSelected; }
    /// For the handler of a gallery's command: the item that was chosen last, in whichever copy. -1: none yet.
    static int GetChosenItem(UINT id);

    /// A menu item in the drop-down: above the images, or below them.
    void AddSubItem(std::unique_ptr<CZavuBaseRibbonElement> item, int index, BOOL above);
    using CZavuRibbonButton::AddSubItem;

    /// What the drop-down shows: menu items, captions and items.
    void GetMenuItems(std::vector<CZavuBaseRibbonElement*>& items);
    void RedrawIcons();

    // ---- sizes ----

    virtual CSize GetIconSize() const;
    virtual CSize GetItemSize() const { return GetIconSize(); }
    /// With the space around it.
    CSize GetCellSize() const;
    int GetRowHeight() const { return GetCellSize().cy; }
    int GetItemMargin() const { return bSmallIcons ? 0 : Scaled(4); }
    /// It shows as a button and not as a gallery.
    virtual BOOL IsButtonMode() const;

    // ---- what derived galleries change ----

    /// FALSE: the click does nothing.
    virtual BOOL OnBeforeIconClick(CZavuRibbonPaletteIcon*) { return TRUE; }
    virtual void OnClickPaletteIcon(CZavuRibbonPaletteIcon* icon);
    /// Its check box was clicked.
    virtual void OnIconSelected(CZavuRibbonPaletteIcon*) {}
    virtual CString GetIconToolTip(const CZavuRibbonPaletteIcon* icon) const;
    virtual CString GetIconDescription(const CZavuRibbonPaletteIcon* icon) const;
    /// An element of the drop-down was clicked. TRUE: that was all.
    virtual BOOL OnClickPaletteSubItem(CZavuBaseRibbonElement*, CZavuRibbonPanelMenuBar*) { return FALSE; }
    /// The ribbon shows no context menu over its drop-down, and the arrow keys stay in it.
    virtual BOOL IsMenuModeRestricted() const { return FALSE; }
    virtual BOOL IsColorButton() const { return FALSE; }
    /// An item's content; CLR_NONE: in its own colours.
    virtual void OnDrawPalette(CDC* dc, CRect rect, int image, CZavuRibbonPaletteIcon* icon, COLORREF textColor);

    // ---- as a button ----

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CSize GetRegularSize(CDC* dc) override;
    CSize GetCompactSize(CDC* dc) override;
    BOOL HasLargeMode() const override;
    void SetInitialMode(BOOL oneRow) override;
    void OnAfterChangeRect(CDC* dc) override;
    CZavuBaseRibbonElement* HitTest(CPoint point) override;
    BOOL HasMenu() const override;
    /// The gallery has a command of its own: its items send it.
    BOOL HasOnlyMenu() const override { return FALSE; }
    BOOL HasSubItems() const override { return nIcons > 0; }
    void OnShowPopupMenu() override;
    BOOL IsPanelOptionSet() const override { return bPanelOption; }
    void SetParentRibbonBar(CZavuRibbonBar* bar) override;
    void SetParentCategory(CZavuRibbonCategory* category) override;
    void SetParentMenu(CZavuRibbonPanelMenuBar* menu) override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    BOOL CanReduceWidth() const override;
    void ReduceWidth() override;
    CZavuBaseRibbonElement* GetPressed() override;
    CZavuBaseRibbonElement* GetDroppedDown() override;
    CZavuBaseRibbonElement* GetHighlighted() override;
    CRect GetKeyTipRect(CDC* dc, BOOL menu) override;
    BOOL OnKeyTip(BOOL menu) override;
    void GetVisibleElements(std::vector<CZavuBaseRibbonElement*>& elements) override;
    void OnRTLChanged(BOOL rightToLeft) override;
    void OnSetFocus(BOOL focused) override;
    void OnEnable(BOOL enabled) override;

    /// Captions and items as they are shown, then the three small buttons. Empty until it is first laid out.
    CZavuOwnRibbonElements arIcons;
    std::vector<CString> arGroupNames;
    std::vector<int> arGroupStarts;  ///< the first item of each group
    BOOL bButtonMode = FALSE;        ///< shows as a button, also where a gallery would have room
    CZavuToolBarImages imagesItems;
    int nColumns = 0;  ///< how many columns show in the ribbon
    int nIconsInRow = kMostIconsInRow;
    int nRows = 0;
    BOOL bSmallIcons = FALSE;  ///< three rows without space between the items
    int nScrollRow = 0;
    int nMaxScrollRow = 0;
    int nSelected = 0;
    int nPanelColumns = -1;  ///< of the drop-down; 0 or less: as fits
    std::vector<CString> arToolTips;
    BOOL bOwnerDrawItems = FALSE;
    BOOL bDrawItemFrame = TRUE;    ///< around items that are drawn by the gallery
    BOOL bItemCheckBoxes = FALSE;  ///< each item has one, beside the selection
    int nIcons = 0;
    BOOL bReducedToButton = FALSE;

protected:
    static constexpr int kMostIconsInRow = 6;
    static constexpr int kFewestIconsInRow = 3;

    void CreateIcons();
    CZavuRibbonPaletteIcon* GetMoreButton() const;

private:
    void RepositionIcons();

    BOOL bResetColumns = FALSE;
};
