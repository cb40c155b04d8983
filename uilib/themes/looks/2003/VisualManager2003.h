/*
 * Declares a look that keeps a palette of colours, pens and brushes and paints bars, menus, panes,
 * tabs, controls, grids, planners and ribbons with it. The palette is made on construction and
 * remade by OnUpdateSystemColors(), through private steps that depend on each other's results. The
 * overrides then read the members and turn to the base look where this one has nothing of its own.
 * Some results also go into the shared GlobalData(), so code outside the class sees them.
 */
#pragma once

#include <vector>

#include "uilib/themes/looks/xp/VisualManagerXP.h"

/// The look of soft gradients and rounded toolbars. Its colours come from the system's theme where that is one of the
/// three standard schemes, else from the system's colours. With few colours or high contrast it is the XP look.
///
/// It sets the bar colours of `GlobalData()`, which keep its values until the next look.
class CZavuVisualManager2003 : public CZavuVisualManagerXP {
    // Lets the framework create the look from its run-time class, which needs a constructor
    // without arguments.
    DECLARE_DYNCREATE(CZavuVisualManager2003)

public:
    // Makes the palette at once, so creating an object already changes the shared bar colours.
    CZavuVisualManager2003();

    // Shared by all objects of the class. ClassifyTheme() reads it, so a change shows after the
    // next OnUpdateSystemColors().
    static inline BOOL m_bAlwaysClassifyTheme = TRUE;   ///< even when the main window has no theme
    static inline BOOL m_bThemedStatusBar = TRUE;       ///< the system's theme draws status bars
    // When FALSE, the palette is mixed from the system's colours, even under the blue, olive or
    // silver scheme. It too takes effect with the next update.
    static inline BOOL m_bStandardSchemeColors = TRUE;  ///< FALSE: no theme counts as a standard scheme

    // ---- what this look adds ----

    /// What the gradients are mixed from.
    virtual COLORREF GetBaseThemeColor();
    /// The end of a toolbar, with the sign for customizing and the one for buttons that do not fit.
    virtual void OnDrawCustomizeButton(CDC* dc, CRect rect, BOOL horizontal, int state, BOOL canCustomize,
                                       BOOL hasMoreButtons);
    /// CLR_NONE outside the standard schemes.
    virtual COLORREF GetHighlightGradientColor() { return m_clrHighlightMenuItem; }
    virtual COLORREF GetPlannerColorDarker(COLORREF color);
    virtual COLORREF GetPlannerViewBackgroundColor(CZavuPlannerView* view);
    virtual COLORREF GetPlannerViewWorkingColor(CZavuPlannerView* view);
    virtual COLORREF GetPlannerViewNonWorkingColor(CZavuPlannerView* view);
    /// Sets the bar colours of `GlobalData()`.
    virtual void UpdateThemeDerivedColors();
    /// The system's own colour where there is no theme.
    COLORREF GetThemeSysColor(HTHEME theme, int index) const;

    // ---- colours and measures ----

    void OnUpdateSystemColors() override;
    // The window colour of the open window theme, or the system's window colour if there is no
    // such theme.
    COLORREF GetMenuItemBackgroundColor() override;
    // Answers the dark end of the pressed or the hot gradient. The update gives both the same
    // value, so the two states look alike unless a derived class separates them.
    COLORREF GetActiveCaptionGradientColor(BOOL pressed) override;
    // A blend of both toolbar colours, or the button highlight when there are few colours.
    COLORREF GetToolbarImageShadowColor() override { return m_clrImageShadow; }
    // Shares the colour of highlighted menu items, so it too is CLR_NONE outside the standard
    // schemes and callers must be ready for that.
    COLORREF GetReportCtrlGroupTextColor() override { return m_clrHighlightMenuItem; }
    // Two fixed greys with full colours, independent of the scheme. With few colours it answers
    // the bar face and shadow.
    void GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor) override;
    COLORREF GetSmartDockingHighlightColor() override;
    // The type has no influence on the answer. With full colours the balloon gets an icon, a
    // description, round corners and a bold label, but no separator.
    BOOL GetToolTipParams(ToolTipParams& params, UINT type) override;
    // Tells whether a window theme is open, which also holds for themes that are not a standard
    // scheme.
    BOOL IsWinXPThemeInUse() override { return m_hThemeWindow != nullptr; }
    // TRUE when both the hot and the pressed gradient have equal ends, as they do after
    // TakePlainColors().
    BOOL IsToolbarLookFlat() override;
    BOOL IsOffsetPressedButton() override { return FALSE; }
    // DrawOverlappingTab() in turn paints the highlighted tab with GetHotColor().
    BOOL IsHighlightHotTab() override { return TRUE; }
    BOOL GetDockingTabsOption() override { return FALSE; }
    int GetToolbarSeparatorWidth() override { return 1; }
    // Uses the plain bar background in high contrast, where the gradient colour could hide the
    // content, and frames the area in the menu border colour.
    void OnFillSelectedArea(CDC* dc, CRect rect) override;
    // The brush says which state is meant. A null brush or few colours lead to the base look.
    void OnFillHighlightedItem(CDC* dc, CRect rect, CBrush* brush, CZavuToolbarButton* button) override;

    // ---- bars and their buttons ----

    void OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) override;
    void OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect) override;
    BOOL IsToolbarRoundShape(CZavuToolBar* toolbar) override;
    void OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) override;
    void OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) override;
    void OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;
    void OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;

    // ---- popup menus ----

    void OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) override;
    void OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) override;
    void OnDrawMenuItemHighlight(CDC* dc, CRect rect) override;
    int GetShowAllMenuItemHeight(CDC* dc, CSize defaultSize) override;
    void OnDrawShowAllMenuItem(CDC* dc, CRect rect, int state) override;
    COLORREF OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected) override;

    // ---- panes ----

    COLORREF OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption, CRect buttons) override;
    void OnFillAutoHideButton(CDC* dc, CRect rect, CZavuAutoHideButton* autoHideButton) override;
    void OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, COLORREF borderColor,
                                    BOOL flat) override;
    void OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style) override;
    void OnDrawStatusBarProgress(CDC* dc, CWnd* statusBar, CRect rect, int total, int current, COLORREF barColor,
                                 COLORREF barEndColor, COLORREF textColor, BOOL showText) override;
    void OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect) override;
    void OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed, COLORREF& textColor) override;
    void OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) override;
    void OnDrawOutlookBarSplitter(CDC* dc, CRect rect) override;
    void OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) override;
    void OnFillTasksPaneBackground(CDC* dc, CRect rect) override;
    void OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                 BOOL canCollapse) override;
    void OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted, BOOL selected) override;
    void OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) override;
    void OnDrawTasksGroupAreaBorder(CDC* dc, CRect rect, BOOL special, BOOL noTitle) override;
    void OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) override;

    // ---- tabs ----

    void OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) override;
    // Draws overlapping slanted tabs itself when full colours are available and leaves the other
    // shapes to the base.
    void OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) override;
    // May leave a tab unpainted: an inactive one without its own colour shows the strip unless the
    // style or m_bFillAllTabs asks for a fill.
    void OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) override;
    // Answers TRUE once the background is painted. Flat tabs, property sheets and few colours get
    // the base's answer.
    BOOL OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) override;
    // The references are filled by the base and then partly replaced. Overlapping tabs and systems
    // without a standard scheme keep the base's values.
    void GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor, COLORREF& highlightColor,
                           COLORREF& faceColor, COLORREF& darkShadowColor, COLORREF& lightColor, CBrush*& face,
                           CBrush*& darkShadow) override;
    // Accepts a null button, which is then treated as one without a highlight.
    void OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) override;
    // The item state and the tab window are ignored. The button itself tells whether it gets an
    // outline.
    void OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                               CZavuBaseTabWnd* tabWnd) override;

    // ---- controls ----

    BOOL OnDrawPushButtonThemed(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState) override;
    BOOL OnFillPushButtonInterior(CDC* dc, CRect rect, CZavuButtonState* button) override;
    BOOL OnDrawPushButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState) override;
    void OnDrawCheckBoxEx(CDC* dc, CRect rect, int check, BOOL highlighted, BOOL pressed, BOOL enabled) override;
    void OnDrawRadioButton(CDC* dc, CRect rect, BOOL checked, BOOL highlighted, BOOL pressed, BOOL enabled) override;
    void OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL onGlass) override;
    BOOL OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state, COLORREF& textColor) override;
    BOOL OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton* key, int state, int command,
                                CZavuCalculator* calculator) override;
    BOOL OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory,
                                 CZavuCalculator* calculator) override;
    void OnDrawComboBorder(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                           CZavuToolbarComboBoxButton* comboButton) override;
    void OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                               CZavuToolbarComboBoxButton* comboButton) override;
    BOOL OnDrawComboDropButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted) override;
    BOOL OnDrawComboBorderThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted) override;
    void GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) override;
    void OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed,
                                BOOL highlighted) override;
    void OnDrawHeaderCtrlSortArrow(CZavuHeaderState* header, CDC* dc, CRect rect, BOOL up) override;
    COLORREF GetHeaderCtrlTextColor(CZavuHeaderState* header, BOOL pressed, BOOL highlighted) override;
    void OnDrawGridExpandBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) override;
    COLORREF OnFillGridListSelection(CDC* dc, const CZavuListItemState* item, CZavuListState* control, CRect rect,
                                     BOOL selected) override;
    COLORREF GetGridListFaceColor(CZavuListState* control) override;
    COLORREF GetGridListLineColor(CZavuListState* control) override;
    void OnFillPopupAreaBackground(CDC* dc, CRect rect) override;
    void OnDrawPopupAreaBorder(CDC* dc, CRect rect) override;
    void OnDrawPopupAreaCaption(CDC* dc, CRect rect, CWnd* window, int corner) override;
    COLORREF GetPopupAreaCaptionTextColor(CWnd* window, BOOL active) override;
    COLORREF OnErasePopupAreaButton(CDC* dc, CRect rect, CZavuButtonState* button) override;
    void OnFillPopupAreaParentBackground(CDC* dc, CRect rect, CZavuButtonState* button) override;
    void OnDrawPopupAreaButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button) override;

    // ---- the grid and the planner ----

    BOOL GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) override;
    void GetGridColorTheme(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor) override;
    CBrush* GetGridCaptionRowBrush(CZavuGridCtrl* grid) override;
    void OnDrawGridExpandingBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) override;
    void OnFillGridHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;
    BOOL OnDrawGridHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    BOOL OnDrawGridRowHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size, BOOL allSelected) override;
    void OnFillGridSelectAllAreaBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    BOOL OnDrawGridSelectAllAreaBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnDrawGridGroupUnderline(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;
    void OnDrawGridDataBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;
    void OnDrawGridItemButtonFrame(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnFillGridCellSolidEx(CZavuGridCtrl* grid, CDC* dc, CRect rect, COLORREF color, double ratio) override;
    COLORREF GetPlannerHourLineColor(CZavuPlannerView* view, BOOL working, BOOL hourLine) override;
    void OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working) override;
    COLORREF OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected,
                                        BOOL noBottomLine, BOOL stacked) override;
    void OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView* view, CRect rect) override;

    // ---- the ribbon ----

    COLORREF OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) override;
    COLORREF OnFillRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) override;
    COLORREF GetRibbonButtonsGroupTextColor(CDC* dc, CZavuRibbonButtonsGroup* group, CRect rect) override;
    COLORREF OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) override;
    COLORREF OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar* statusBar,
                                      CZavuBaseRibbonElement* element) override;
    void GetRibbonSliderColors(const ZAVU_RIBBON_SLIDER* slider, BOOL highlighted, BOOL pressed, BOOL disabled,
                               COLORREF& lineColor, COLORREF& fillColor) override;
    void OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar* progressBar, CRect bar, CRect chunk,
                                 BOOL infinite) override;
    void OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator* separator, CRect rect) override;

protected:
    /// The plain fill of what is under the mouse.
    COLORREF GetHotColor() const {
        // CLR_NONE marks the absence of a menu colour and must not reach a fill, so it is replaced
        // by the inherited highlight.
        return m_clrHighlightMenuItem == CLR_NONE ? m_clrHighlight : m_clrHighlightMenuItem;
    }
    // Serves other surfaces that should look like a toolbar, such as the strip of tabs at the
    // bottom of a window.
    void FillLikeToolBar(CDC* dc, const CRect& rect) const;
    /// Paints the strip of tabs that lies under one of its buttons.
    void FillStripUnderButton(CDC* dc, const CRect& rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd);
    /// Shortens a gripper or separator of a toolbar to the height of its images. Other bars leave it as it is.
    static void FitToImages(CZavuBaseControlBar* bar, CRect& rect, BOOL horizontalBar);
    /// Cells of that size, in a row along the gripper's inner edge.
    static std::vector<CRect> PlaceGripperDots(CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar, CSize cell);

    // Written by ClassifyTheme(). It can differ from the system's own answer: with
    // m_bStandardSchemeColors FALSE, olive is stored as WinXpTheme_NonStandard.
    WinXpTheme m_WinXPTheme = WinXpTheme_None;
    // Derived from m_WinXPTheme and set together with it. Change neither alone, as the mixing
    // steps test both.
    BOOL m_bIsStandardWinXPTheme = FALSE;
    BOOL m_bGripperHighlight = TRUE;  ///< each dot has a light one beside it
    // FALSE gives tabs one flat, somewhat brightened colour instead of a blend. OnFillTab() and
    // FillOverlappingTab() read it while drawing, so no palette update is needed.
    BOOL m_bGradientTabs = TRUE;

    // Mixed with full colours alone. TakePlainColors() leaves the former value, so test the number
    // of colours before reading it. Inactive tabs and the task pane start from it.
    COLORREF m_clrBarGradientDark = 0;
    // Also becomes the light toolbar colour, except in the olive and silver schemes, which mix
    // their own.
    COLORREF m_clrBarGradientLight = 0;
    // The source of the bottom line. With few colours it is the button shadow.
    COLORREF m_clrToolBarGradientDark = 0;
    COLORREF m_clrToolBarGradientLight = 0;
    // Equal to the light toolbar colour after mixing. It has its own member so that vertical bars
    // can differ.
    COLORREF m_clrToolBarGradientVertLight = 0;
    // The toolbar's dark colour scaled by 98. In standard schemes the highlight border and gripper
    // dots are the same colour scaled by 40, and separators by 81.
    COLORREF m_clrToolBarGradientVertDark = 0;
    COLORREF m_clrImageShadow = 0;
    // In a standard scheme this value is copied to the caption bar and to the shared dark shadow,
    // so a change reaches well beyond the button.
    COLORREF m_clrCustomizeButtonGradientDark = 0;
    COLORREF m_clrCustomizeButtonGradientLight = 0;
    // Also the base of both expand box pens when there are full colours, scaled by 210 for the
    // light one and 75 for the dark one.
    COLORREF m_clrToolBarBottomLine = 0;
    // Made from m_clrToolBarBottomLine at the end of an update with full colours. A later change
    // to the colour alone does not reach the pen.
    CPen m_penBottomLine;
    // Renewed on both paths of the update, with the shared bar highlight as its colour.
    CPen m_penSeparatorLight;
    COLORREF m_clrGripperDots = 0;
    // In a standard scheme equal to the light customize button colour. Elsewhere it stays close to
    // the dark end, so that white text remains readable.
    COLORREF m_clrCaptionBarGradientLight = 0;
    COLORREF m_clrCaptionBarGradientDark = 0;
    // Holds the shared bar face as it was at the last update with full colours.
    CBrush m_brFace;

    // CLR_NONE is a valid state and means that menu items have no special colour. Compare with it
    // before painting.
    COLORREF m_clrHighlightMenuItem = CLR_NONE;
    // The hot gradient. Equal ends here and in the pressed pair are what makes the toolbar look
    // flat.
    COLORREF m_clrHighlightGradientLight = 0;
    COLORREF m_clrHighlightGradientDark = 0;
    COLORREF m_clrHighlightDnGradientLight = 0;
    // Takes the dark end of the hot gradient, so the two states differ just in their light ends.
    COLORREF m_clrHighlightDnGradientDark = 0;
    // Here the names run crosswise: the light end is the dark end of the hot gradient, and the
    // dark end comes from the light end of the pressed one, scaled by 120.
    COLORREF m_clrHighlightCheckedGradientLight = 0;
    COLORREF m_clrHighlightCheckedGradientDark = 0;

    // Background of the whole pane. Both ends are the window colour when there are few colours.
    COLORREF m_clrTaskPaneGradientDark = 0;
    COLORREF m_clrTaskPaneGradientLight = 0;
    COLORREF m_clrTaskPaneGroupCaptionDark = 0;
    COLORREF m_clrTaskPaneGroupCaptionLight = 0;
    // Captions of special groups. Without an explorer bar theme they follow the customize button,
    // and in the blue scheme with such a theme they follow the toolbar.
    COLORREF m_clrTaskPaneGroupCaptionSpecialDark = 0;
    COLORREF m_clrTaskPaneGroupCaptionSpecialLight = 0;
    // Set to the same value as its dark partner wherever the update assigns it, so the area inside
    // a group is plain.
    COLORREF m_clrTaskPaneGroupAreaLight = 0;
    COLORREF m_clrTaskPaneGroupAreaDark = 0;
    // With an explorer bar theme it is also the light end of ordinary captions, before the blue
    // scheme makes its own changes.
    COLORREF m_clrTaskPaneGroupBorder = 0;
    // Has to be renewed after MixTasksPaneColors(), which may replace the border colour with the
    // theme's.
    CPen m_penTaskPaneGroupBorder;

    // Holds no GDI object after TakePlainColors(), so it can be used for painting just with full
    // colours.
    CBrush m_brGridCaptionRow;
    CPen m_penGridExpandBoxLight;
    CPen m_penGridExpandBoxDark;
    // The inherited pressed highlight with full colours, otherwise the system's highlight.
    COLORREF m_clrGridSelectedMarker = 0;
    // A fixed colour in standard schemes and the inherited highlight elsewhere. TakePlainColors()
    // does not set it.
    COLORREF m_clrPlannerHighlightFill = 0;
    COLORREF m_clrPlannerHighlightLine = 0;
    // Follows m_clrPlannerHighlightLine and is made anew at the end of each update with full
    // colours.
    CPen m_penPlannerHighlightLine;

private:
    // Bound to the window theme. Button colours for the shared data come from the button theme
    // instead, through GetThemeSysColor().
    COLORREF ThemeColor(int index) const { return GetThemeSysColor(m_hThemeWindow, index); }
    // Needs open theme handles and has to run before the other steps, which branch on its result.
    void ClassifyTheme();
    void TakePlainColors();
    // Runs before the two functions below, because they derive lines and borders from the toolbar
    // colours.
    void MixGradients();
    // These two answer the colour of separators.
    COLORREF MixSchemeColors();
    // Leaves GlobalData() unchanged, whereas MixSchemeColors() replaces the dark shadow and,
    // except in silver, the normal shadow.
    COLORREF MixSystemColors();
    // The last of the mixing steps, as it builds on the toolbar, customize button and shadow
    // colours.
    void MixTasksPaneColors();

    void FillCaptionBar(CDC* dc, const CWnd* bar, const CRect& client) const;
    void FillToolBar(CDC* dc, const CZavuToolBar& toolbar, const CRect& rect, int flatShare) const;
    void FillToolBarFrame(CDC* dc, CZavuToolBar& toolbar, const CRect& client);
    void DrawChevronInFrame(CDC* dc, CZavuToolBar& toolbar, CRect client);
    void FillSharedGradient(CDC* dc, CWnd* bar, CRect client);
    // Paints nothing if the visible part of the tab would be too small. It restores the clip of
    // the device context when done.
    void DrawOverlappingTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd);
    // Fills a rectangle, so the caller must have set the clip to the tab's shape. CLR_NONE is
    // allowed and selects the toolbar colours.
    void FillOverlappingTab(CDC* dc, const CRect& rect, COLORREF color) const;
    COLORREF GetHoursColor(CZavuPlannerView* view, BOOL working);
    void DrawPlannerHighlight(CDC* dc, const CRect& rect, BOOL horizontal) const;
};
