/*
 * Paints bars, menus, panes, tabs, controls, grids and the ribbon from one palette, kept in
 * protected members that derived looks share. OnUpdateSystemColors fills the palette, first from
 * the constructor and then on each later call, and the drawing methods take their colours from
 * there. A hot or pressed state is turned into a brush by HighlightBrush, painted by
 * OnFillHighlightedItem and framed by DrawHighlight. Filling and framing are often separate
 * methods, which must judge the state of an item alike. Many fills return the text colour that
 * suits the ground they leave behind.
 */
#pragma once

#include "uilib/themes/VisualManager.h"

/// The flat look: light menus with a shaded margin for their images, and what is hot or pressed filled with a blend of
/// the system's highlight colour inside a thin frame. All later looks derive from it and set its colours.
class CZavuVisualManagerXP : public CZavuVisualManager {
    // Creation by class name needs a constructor that can be called without arguments, which the
    // default of `temporary` provides.
    DECLARE_DYNCREATE(CZavuVisualManagerXP)

public:
    // Leaves the palette ready for use, as it ends with OnUpdateSystemColors of this class.
    explicit CZavuVisualManagerXP(BOOL temporary = FALSE);

    // ---- what this look adds ----

    /// An area that is selected in a list of the customization.
    virtual void OnFillSelectedArea(CDC* dc, CRect rect);
    virtual void OnDrawCaptionButtonGlyph(CDC* dc, CZavuCaptionButton* captionButton, int glyph, BOOL active,
                                          BOOL disabled, CPoint topLeft);
    /// A half that is neither hot nor pressed.
    virtual void OnFillSpinButton(CDC* dc, CZavuSpinButtonCtrl* spinCtrl, CRect rect, BOOL disabled);
    /// Makes the two brushes of grippers.
    virtual void CreateGrayPatternBrush();
    /// Widens a button whose menu is open, so that it runs into the menu.
    virtual void ExtendDroppedButtonRect(CZavuToolbarMenuButton* menuButton, CRect& rect);
    /// What the light colours are mixed from.
    virtual COLORREF GetMenuItemBackgroundColor();
    /// Fills all that is hot, pressed or checked. Derived looks tell these states by the brush; null draws nothing.
    virtual void OnFillHighlightedItem(CDC* dc, CRect rect, CBrush* brush, CZavuToolbarButton* button);
    /// A glossy frame for an `ElementState`; nothing for any other.
    static void DrawStateHighlight(CDC* dc, int left, int top, int right, int bottom, int state);

    // ---- colours and measures ----

    void OnUpdateSystemColors() override;
    // This answer and the similar ones below read the palette when they are called, so they follow
    // a change of the system colours without further work.
    COLORREF GetToolTipFrameColor() override { return m_clrSeparator; }
    COLORREF GetImageFaceColor() override { return m_clrHighlight; }
    // The same choice that HighlightBrush makes for buttons, so a caption and a button in the same
    // state match.
    COLORREF GetActiveCaptionGradientColor(BOOL pressed) override { return HighlightColor(pressed); }
    COLORREF GetTabResizeBarColor(CZavuBaseTabWnd*) override { return m_clrSeparator; }
    COLORREF GetAutoHideButtonTextColor(CZavuAutoHideButton*) override;
    void GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor) override;
    // Hands out the member itself, which the manager goes on owning. OnUpdateSystemColors renews
    // it, so the caller should not keep it selected into a device context beyond its drawing.
    CBrush* GetGridCaptionRowBrush(CZavuGridCtrl*) override { return &m_brBarBkgnd; }
    CBrush* GetBarSeparatorBrush(CWnd*, COLORREF* lineColor) override;
    BOOL IsHighlightWholeMenuItem() override { return TRUE; }
    BOOL IsGridHeaderItemFlat() override { return TRUE; }
    BOOL IsPushButtonFocusRectDrawn(CZavuButtonState*) override { return FALSE; }
    BOOL IsPropertySheetThemed() override { return FALSE; }
    int GetMenuImageMargin() override;
    int GetSubMenuOffset() override { return 0; }

    // ---- bars and their buttons ----

    void OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) override;
    void OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect) override;
    void OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) override;
    void OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) override;
    void OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;
    void OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;
    void OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect arrow, int state,
                                BOOL horizontalBar) override;
    COLORREF GetToolbarButtonTextColor(CZavuToolbarButton* button, int state) override;
    BOOL IsButtonImageEnabled(CZavuToolbarButton* button, int state) override;

    // ---- popup menus ----

    void OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) override;
    void OnDrawMenuShadow(CDC* dc, CRect client, CRect exclude, int depth, int minBrightness, int maxBrightness,
                          CBitmap* savedBottom, CBitmap* savedRight, BOOL isRTL) override;
    void OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) override;
    void OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags) override;
    void OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted, BOOL pressed,
                                BOOL disabled) override;
    void OnDrawMenuItemHighlight(CDC* dc, CRect rect) override;
    COLORREF OnDrawMenuLabel(CDC* dc, CRect rect) override;
    void OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, COLORREF& textColor) override;
    COLORREF GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* menuButton) override;
    void OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style, BOOL highlighted) override;
    COLORREF OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected) override;
    void OnDrawMenuArrowOnCustomizeList(CDC* dc, CRect rect, BOOL selected) override;

    // ---- panes ----

    COLORREF OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption, CRect buttons) override;
    void OnDrawCaptionButton(CDC* dc, CZavuCaptionButton* captionButton, BOOL active, BOOL horizontal, BOOL maximized,
                             BOOL disabled, int image) override;
    void OnDrawDockingBarScrollButton(CDC* dc, CZavuDockingBarScrollButton* scrollButton) override;
    COLORREF OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame, BOOL active) override;
    void OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* miniFrame, CRect border, CRect borderSizes) override;
    void OnDrawFloatingToolbarBorder(CDC* dc, CWnd* toolbar, CRect border, CRect borderSizes) override;
    void OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd* appBar, CRect border, CRect borderSizes) override;
    void OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style) override;
    void OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) override;
    COLORREF OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed, BOOL highlighted,
                                    BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) override;
    void OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed, BOOL highlighted,
                                      BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) override;
    void OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                 BOOL canCollapse) override;
    void OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted, BOOL selected) override;
    void OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) override;
    void OnDrawTasksGroupAreaBorder(CDC* dc, CRect rect, BOOL special, BOOL noTitle) override;
    void OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) override;

    // ---- tabs ----

    void OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) override;
    void OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) override;
    // OnDrawTab calls this for the active tab of its plain rectangular tabs, so a derived look can
    // change the fill and keep the edges. Inactive tabs without a colour of their own are left as
    // they are.
    void OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) override;
    // This look does not use `disabled`: such a button is drawn by its other states.
    void OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, int glyph, BOOL highlighted, BOOL pressed,
                         BOOL disabled) override;
    // `tabWnd` and `tabButton` may both be null here. The button is then given the plain bar face.
    void OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) override;
    // Draws nothing for a button that is not lit. `itemState` is not used, as the state is asked
    // of the button itself.
    void OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                               CZavuBaseTabWnd* tabWnd) override;

    // ---- controls ----

    BOOL OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) override;
    void OnDrawControlBorderRaised(CDC* dc, CWnd* window, CRect rect) override;
    void OnDrawControlBorderThin(CDC* dc, CWnd* window, CRect rect) override;
    void OnDrawEditBorder(CDC* dc, CRect rect, BOOL disabled, BOOL highlighted,
                          CZavuToolbarEditBoxButton* editButton) override;
    BOOL OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state, COLORREF& textColor) override;
    void OnDrawClearButton(CDC* dc, CZavuButtonState* button, CRect rect) override;
    void OnDrawSpinButtons(CDC* dc, CRect rect, int stateBits, BOOL horizontal, CZavuSpinButtonCtrl* spinCtrl) override;
    BOOL OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton* key, int state, int command,
                                CZavuCalculator* calculator) override;
    BOOL OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory,
                                 CZavuCalculator* calculator) override;
    void OnDrawComboBorder(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                           CZavuToolbarComboBoxButton* comboButton) override;
    void OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                               CZavuToolbarComboBoxButton* comboButton) override;
    void OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                  CZavuDateTimeCtrl* dateTimeCtrl) override;
    void GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) override;
    COLORREF OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect, BOOL highlighted,
                               BOOL selected) override;
    COLORREF OnFillComboBoxItem(CDC* dc, CZavuComboBox* comboBox, int item, CRect rect, BOOL highlighted,
                                BOOL selected) override;
    COLORREF GetGridListFaceColor(CZavuListState* control) override;
    COLORREF GetGridListLineColor(CZavuListState* control) override;

    // ---- popup windows and states ----

    void OnFillPopupAreaBackground(CDC* dc, CRect rect) override;
    void OnDrawPopupAreaBorder(CDC* dc, CRect rect) override;
    void OnDrawPopupAreaCaption(CDC* dc, CRect rect, CWnd* window, int corner) override;
    void OnFillPopupAreaParentBackground(CDC* dc, CRect rect, CZavuButtonState* button) override;
    void OnDrawPopupAreaButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button) override;
    void OnDrawStateFrame(CDC* dc, CObject* owner, CObject* element, CRect rect, int state, COLORREF color) override;
    void OnDrawStateFrameAlt(CDC* dc, CObject* owner, CObject* element, CRect rect, int state, COLORREF color) override;
    void OnFillStateRect(CDC* dc, CObject* element, CRect rect, int state, COLORREF color) override;
    void OnDrawStateText(CDC* dc, CObject* element, const CString& text, CRect rect, int state,
                         COLORREF color) override;
    void OnDrawStateArrow(CDC* dc, CObject* owner, CObject* element, CRect rect, int direction,
                          COLORREF color) override;
    void OnDrawStateArrowAlt(CDC* dc, CObject* element, CRect rect, int direction, COLORREF color) override;

    // ---- the grid and the planner ----

    BOOL GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) override;
    void OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size, BOOL allSelected) override;
    void OnDrawGridSelectionBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL hot) override;
    COLORREF OnDrawGridColumnChooserItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) override;
    COLORREF OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected,
                                        BOOL noBottomLine, BOOL stacked) override;
    void OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView* view, CRect rect) override;

    // ---- the ribbon ----

    void OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow) override;
    COLORREF OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption) override;
    void OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator* separator, CRect rect) override;
    void OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) override;
    void OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) override;
    COLORREF OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) override;
    // Belongs after OnFillRibbonButton, whose fill covers the same edge pixels. Both take the
    // state from FactsOf and the area from PaintedParts, which keeps them in step.
    void OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) override;
    COLORREF OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin) override;
    // Belongs after OnFillRecentFileButton, and frames the same area that was filled there.
    void OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button) override;
    void OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, CRect rect) override;
    // Draws the separator at the right edge in any state, and the highlight only when the element
    // is highlighted. The text colour returned suits whichever ground results.
    COLORREF OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar* statusBar,
                                      CZavuBaseRibbonElement* element) override;
    // Neither the button, the icon nor `disabled` has a part in the drawing here. Highlighted and
    // checked cells look the same.
    void OnDrawRibbonColorPaletteBox(CDC* dc, CZavuRibbonColorButton* colorButton, CZavuRibbonPaletteIcon* icon,
                                     COLORREF color, CRect rect, BOOL topEdge, BOOL bottomEdge, BOOL highlighted,
                                     BOOL checked, BOOL disabled) override;
    // Sets both colours in any state, so the caller need not give them a value first.
    void GetRibbonSliderColors(const ZAVU_RIBBON_SLIDER* slider, BOOL highlighted, BOOL pressed, BOOL disabled,
                               COLORREF& lineColor, COLORREF& fillColor) override;

protected:
    CRect GetCommandImageStrip(CRect line);
    // Gives the brush that belongs to HighlightColor for the same argument. The pair has to stay
    // matched, because text is chosen by the colour while the ground is painted with the brush.
    CBrush* HighlightBrush(bool pressed) { return pressed ? &m_brHighlightDn : &m_brHighlight; }
    COLORREF HighlightColor(bool pressed) const { return pressed ? m_clrHighlightDn : m_clrHighlight; }
    /// Of a button; `usual` is its colour at rest.
    COLORREF TextColorOnHighlight(bool pressed, COLORREF usual) const;
    /// `OnFillHighlightedItem`, and the frame around it.
    void DrawHighlight(CDC* dc, const CRect& rect, CBrush* brush, CZavuToolbarButton* button = nullptr);
    /// The ground of a tab window in a dialog or with labels only. False, and nothing drawn, for any other.
    bool FillDialogTabs(CDC* dc, const CRect& rect, CZavuBaseTabWnd* tabWnd);
    /// The part of a run of menu items that has their images.
    CRect GetImageColumn(CRect items);
    /// Lets a separator of a popup menu start behind the images.
    void IndentMenuSeparator(CZavuBaseControlBar* bar, CRect& rect, int rightMargin);
    /// Where a popup menu's bar has its images; empty when it has none.
    static CRect GetGutter(const CWnd* bar, CRect client);
    /// The menu that the button on a bar has opened; null when there is none.
    static CZavuPopupMenu* GetDroppedMenu(CZavuToolbarButton* button);
    /// The menu's shadow goes on round the button that it hangs from.
    void DrawDroppedButtonShadow(CDC* dc, const CRect& rect, const CZavuPopupMenu& menu);

    // The stripes of this one lie and those of the next stand. The patterns are monochrome, so
    // OnUpdateSystemColors has no need to renew them.
    CBrush m_brGripperHorz;  ///< patterns, made when first needed
    CBrush m_brGripperVert;
    // A colour with a brush of the same name is only half of a pair: OnUpdateSystemColors makes
    // the brush from it. A derived look that sets the colour later must renew the brush too, or
    // fills and text will disagree.
    COLORREF m_clrBarBkgnd = 0;  ///< of toolbars, and of the images in menus
    CBrush m_brBarBkgnd;
    // A darker shade of the bar ground when colours are mixed. Otherwise it is the button face on
    // black high contrast, and the light bar colour elsewhere.
    COLORREF m_clrMenuRarelyUsed = 0;
    CBrush m_brMenuRarelyUsed;
    // Mostly the window colour with a little of the bar face. The highlight colours are mixed on
    // top of it, so a change here shifts hot, pressed and checked as well.
    COLORREF m_clrMenuLight = 0;
    CBrush m_brMenuLight;
    // Has no colour of its own but is made from m_clrBarBkgnd, so menu and button meet without a
    // seam.
    CBrush m_brMenuConnect;  ///< where a menu is open to its button
    // For tabs that bring no text colour themselves. Property sheets do not use it.
    COLORREF m_clrInactiveTabText = 0;
    // There is no colour member beside it. MixColors makes it from a lightened bar face and
    // TakeSystemColors from the button face, so either one has to renew it.
    CBrush m_brTabBack;
    // The fill of what is hot.
    COLORREF m_clrHighlight = 0;
    CBrush m_brHighlight;
    // The fill of what is pressed, and of a checked ribbon button under the mouse. With few
    // colours and no high contrast it equals m_clrHighlight, and hot and pressed differ by nothing
    // in their fill.
    COLORREF m_clrHighlightDn = 0;
    CBrush m_brHighlightDn;
    // For a ribbon button that is checked while the mouse is elsewhere. In high contrast it is the
    // full highlight colour.
    COLORREF m_clrHighlightChecked = 0;
    CBrush m_brHighlightChecked;
    // Also the light side of the frame round a lit tab button, unless the tabs are flat.
    COLORREF m_clrGripper = 0;
    // Serves separators, the frame of tooltips and the resize bar of tabs, so a change shows in
    // all of these.
    COLORREF m_clrSeparator = 0;
    CPen m_penSeparator;
    // The bar shadow when colours are mixed, and the button shadow when they are not.
    COLORREF m_clrPaneBorder = 0;
    // Also frames a selected area and is the shadow of the docking markers.
    COLORREF m_clrMenuBorder = 0;
    // The frame round what is hot, pressed or checked. With mixed colours it is the system's
    // highlight colour undiluted, or a darker shade of it if that is very light, as the frame
    // would be lost otherwise.
    COLORREF m_clrHighlightBorder = 0;
    CPen m_penHighlightBorder;
    // Like m_brTabBack it has no colour member, and is renewed in both MixColors and
    // TakeSystemColors.
    CBrush m_brFloatToolBarBorder;
    // A setting and no part of the palette. OnUpdateSystemColors leaves it alone, so a derived
    // look can set it once and keep it when the colours change.
    BOOL m_bConnectMenuToParent = TRUE;
    // Taken straight from the system's hot light colour, whichever way the rest of the palette was
    // made.
    COLORREF m_clrTaskHotText = 0;
    COLORREF m_clrScrollButtonFace = 0;
    // Taken from the bar shadow by OnUpdateSystemColors itself, unlike the face, which differs
    // between mixed and plain colours.
    COLORREF m_clrScrollButtonBorder = 0;

private:
    // Sets the same members as TakeSystemColors. A new colour has to be added to both, or it would
    // keep its old value when the system goes from one kind of scheme to the other.
    void MixColors();
    // Runs when the system has no full colours, and tells high contrast and a black scheme apart
    // by itself.
    void TakeSystemColors();
    /// What a button on a bar or in a menu is filled with; null for nothing.
    CBrush* GetButtonBrush(const CZavuToolbarButton* button, int state);
    COLORREF FillListItem(CDC* dc, const CRect& rect, BOOL highlighted, BOOL selected);
    void FillMenuJoints(CDC* dc, CZavuPopupMenu& menu, const CRect& inside);
    // As the gripper brushes are monochrome, the colours of stripes and ground can differ from
    // call to call.
    void FillWithGripperPattern(CDC* dc, const CRect& rect, bool lyingStripes, COLORREF stripes, COLORREF ground);
};
