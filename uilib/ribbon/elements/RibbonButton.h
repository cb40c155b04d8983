#pragma once

#include "uilib/ribbon/elements/BaseRibbonElement.h"
#include "uilib/ribbon/elements/SharedHandle.h"

/// A button with an image and a label. With sub-items or a menu it drops them down, from a part of its own unless
/// `bIsDefaultCommand` is cleared. Most other elements derive from it.
class CZavuRibbonButton : public CZavuBaseRibbonElement {
    DECLARE_DYNCREATE(CZavuRibbonButton)

public:
    /// How lists of commands show it, and what it is on the quick access toolbar.
    enum ListStyle { PlainStyle, CheckBoxStyle, RadioButtonStyle };

    CZavuRibbonButton();
    /// The images are those of the category, or of the buttons group; -1: none.
    CZavuRibbonButton(UINT id, LPCTSTR text, int smallImage = -1, int largeImage = -1,
                      BOOL alwaysShowDescription = FALSE);
    /// A button whose only image is a small icon.
    CZavuRibbonButton(UINT id, HICON icon, LPCTSTR text, BOOL autoDestroy = FALSE, BOOL alphaBlend = FALSE);
    ~CZavuRibbonButton() override;
    void OnGone() override;

    // ---- the menu ----

    /// -1 appends. Answers the sub-item.
    CZavuBaseRibbonElement* AddSubItem(std::unique_ptr<CZavuBaseRibbonElement> item, int index = -1);
    void RemoveAllSubItems();
    /// Shown when there are no sub-items. With `autoDestroy` it goes with the last of the button and its copies.
    void SetMenu(HMENU menu, BOOL autoDestroy = FALSE) { hMenu = CZavuSharedMenu(menu, autoDestroy); }
    /// Lists the windows of documents anew.
    void FillWindowsList();

    // ---- what derived classes change ----

    virtual BOOL IsDefaultPanelButton() const { return FALSE; }
    virtual BOOL IsMainButton() const { return FALSE; }
    /// It opens its menu from everywhere, and its own command is never sent.
    virtual BOOL HasOnlyMenu() const { return HasMenu() && !bIsDefaultCommand; }
    virtual BOOL IsCommandAreaHighlighted() const { return bCommandAreaHot && IsHighlighted(); }
    virtual BOOL IsMenuAreaHighlighted() const { return bMenuAreaHot && IsHighlighted(); }
    virtual BOOL HasEditBox() const { return bHasEditBox; }
    virtual void OnClick(CPoint point);
    virtual BOOL CanShowImage() const { return TRUE; }
    /// Of the image that it shows now.
    virtual CSize GetCurrentImageSize(BOOL& isSmall) const;
    virtual void DrawImageAsEnabled(CDC* dc, ImageKind kind, CRect place);
    /// The label below the image, on two lines if it has blanks, with the arrow. Answers its size, and draws nothing
    /// with `measure`.
    CSize DrawBottomText(CDC* dc, BOOL measure);
    virtual BOOL CanUseDefaultMenuLook() const { return TRUE; }
    /// Answers the colour of the text; CLR_NONE: the context's.
    virtual COLORREF OnFillBackground(CDC* dc);
    virtual void OnDrawBorder(CDC* dc);
    virtual BOOL HasImage(ImageKind kind) const;
    virtual void OnDrawMenuArrow(CDC* dc, CRect place);
    virtual int GetHorzMargin() const;
    virtual void SetMargin(CSize margin) { szMargin = margin; }

    // ---- as an element ----

    void SetText(LPCTSTR text) override;
    void SetDescription(LPCTSTR text) override;
    CString GetToolTipText() const override;
    BOOL HasMenu() const override;
    BOOL HasSubItems() const override { return !arSubItems.empty(); }
    BOOL IsAlwaysLarge() const override;
    BOOL HasLargeMode() const override;
    BOOL HasIntermediateMode() const override;
    BOOL HasCompactMode() const override;
    void SetExtraSize(CSize size) override;
    /// Each size also sets `szMargin`, with which the button is laid out and drawn in that form. So the last one to be
    /// asked for is that of the form that it gets, as by `GetSize`.
    CSize GetRegularSize(CDC* dc) override;
    CSize GetCompactSize(CDC* dc) override;
    CSize GetIntermediateSize(CDC* dc) override;
    BOOL CanBeStretched() const override;
    void OnCalcTextSize(CDC* dc) override;
    void CleanUpSizes() override;
    void OnAfterChangeRect(CDC* dc) override;
    CSize GetImageSize(ImageKind kind) const override;
    void DrawImage(CDC* dc, ImageKind kind, CRect place) override;
    CSize GetTipImageSize() const override;
    BOOL DrawTipImage(CDC* dc, CRect place) override;
    HICON GetIcon(BOOL large) override;
    void OnDraw(CDC* dc) override;
    void OnChangeVisualManager() override;

    void SetParentRibbonBar(CZavuRibbonBar* bar) override;
    void SetParentCategory(CZavuRibbonCategory* category) override;
    void SetParentMenu(CZavuRibbonPanelMenuBar* menu) override;
    void SetMenuMode() override;
    CZavuBaseRibbonElement* GetBackstageSubItem() const override;

    void OnLButtonDown(CPoint point) override;
    void OnLButtonUp(CPoint point) override;
    void OnMouseMove(CPoint point) override;
    /// One that has only a menu needs no handler for its command.
    void OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) override;
    void OnShowPopupMenu() override;
    void ClosePopupMenu() override;
    CRect GetKeyTipRect(CDC* dc, BOOL menu) override;
    BOOL OnKeyTip(BOOL menu) override;

    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void CopyMissingFrom(const CZavuBaseRibbonElement& source) override;
    void SetOriginal(CZavuBaseRibbonElement* element) override;
    std::unique_ptr<CZavuBaseRibbonElement> CreateQuickAccessCopy() override;
    BOOL ReplaceSubItemByID(UINT id, std::unique_ptr<CZavuBaseRibbonElement>& element, BOOL copyAll) override;

    CZavuBaseRibbonElement* FindByID(UINT id) override;
    CZavuBaseRibbonElement* FindByIDNonMenu(UINT id) override;
    CZavuBaseRibbonElement* FindByData(DWORD_PTR data) override;
    void GetElements(CZavuRibbonElements& elements) override;
    void GetElementsByID(UINT id, CZavuRibbonElements& elements) override;
    void GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag = 0) override;
    void GetItemIDsList(std::vector<UINT>& ids) const override;
    int AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) override;
    CZavuGridRow* AddToGrid(CZavuGridCtrl* grid, CZavuGridRow* parent) override;
    void OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                      BOOL highlighted) override;

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    void OnAccDefaultAction() override;
    CPoint GetPressPoint() const override;

    /// Sub-items keep the ribbon's look in menus.
    static inline BOOL bRibbonLookInMenus = FALSE;

    CSize sizeText{0, 0};          ///< on one line, with the description if that shows below
    CSize sizeTextTwoLines{0, 0};  ///< below a large image
    int nSmallImageIndex = -1;
    int nLargeImageIndex = -1;
    CZavuSharedMenu hMenu;
    BOOL bRightAlignMenu = FALSE;
    BOOL bIsDefaultCommand = TRUE;  ///< a button with a menu also has a command of its own
    int nMenuArrowMargin = 2;
    CSize szMargin{3, 3};
    CRect rectMenu;     ///< of a split button, as it was last drawn
    CRect rectCommand;  ///< its other part; of an edit the box
    BOOL bMenuOnBottom = FALSE;
    BOOL bMenuAreaHot = FALSE;
    BOOL bCommandAreaHot = FALSE;
    CZavuSharedIcon hIcon;  ///< its own image, instead of one of the category's
    CZavuSharedIcon hIconSmall;
    BOOL bAlphaBlendIcon = FALSE;
    BOOL bSmallIconOnly = FALSE;
    BOOL bHasEditBox = FALSE;
    BOOL bHideDroppedDown = FALSE;
    BOOL bAlwaysShowDescription = FALSE;  ///< the description stands below the label, which is bold
    BOOL bLargeLayout = FALSE;            ///< the button shows its large image, above the text
    BOOL bSubItemsPrivate = FALSE;        ///< they stay out of lists of commands
    BOOL bIsWindowsMenu = FALSE;          ///< the windows of documents are listed before the menu opens
    int nWindowsMenuItems = 0;
    std::vector<int> arSpacePositions;
    int nWrapIndex = -1;  ///< the blank at which the label goes on below; -1: it has one line
    CZavuOwnRibbonElements arSubItems;
    int nListStyle = PlainStyle;

protected:
    void CommonInit();
    /// The menu has a part of the button to itself, and the rest sends the command.
    bool IsSplit() const;
    /// What a press does that comes from a screen reader: it opens or closes the menu.
    bool OpensByPress() const;
    /// What the joined borders of a buttons group need.
    int GetGroupButtonExtraWidth() const;

private:
    /// Where its parts lie.
    struct Places {
        CRect image;
        CRect arrow;  ///< empty: none beside the text
        bool showsText;
    };

    /// The button that has the images: the original, the ribbon's element with this command, or this one.
    CZavuRibbonButton* GetImageSource() const;
    CSize GetDefaultMargin() const;
    /// As an icon of the quick access toolbar, whatever the size mode.
    bool IsIconOnly() const { return bQuickAccessCopy || bToolbarRow; }
    bool HasArrow() const { return HasMenu() || HasSplitArea(); }
    bool ShowsDescription() const;
    bool HasMenuItemLook() const { return bMenuItemLook && !bQuickAccessCopy && !bLargeLayout && !bSearchResult; }
    CSize MeasureWithDescription(CDC* dc);
    CSize MeasureTwoLines(CDC* dc);
    /// What the arrow behind the second line takes, with the gap before it.
    static int GetArrowRoom();
    /// Also finds `rectMenu` and `rectCommand`.
    Places FindPlaces();
    void DrawAsMenuItem(CDC* dc);
    void DrawFace(CDC* dc);
    void DrawImageIn(CDC* dc, CRect place);
    void DrawLabel(CDC* dc, const Places& places, COLORREF color);
    void DrawIcon(CDC* dc, ImageKind kind, CRect place) const;
    /// Without a layout.
    CZavuBaseRibbonElement* InsertSubItem(std::unique_ptr<CZavuBaseRibbonElement> item, int index);
    void AdoptSubItem(CZavuBaseRibbonElement& item);
};
