/*
 * Extends the 2003 look with one that paints from a style document instead of fixed colours. The
 * static calls pick a style and a module; OnUpdateSystemColors then drops the old content, and
 * LoadStyle has LoadStyleXML fetch the document and ParseStyleXML read it section by section into
 * the inherited style items and the fields below. From then on the drawing overrides can use what
 * was read, with CanDrawStyleImages and CanDraw as the gates. A derived look joins in through
 * GetEdition, ChooseStyle and the virtual readers, but it shares the static module and picture
 * prefix with this one.
 */
#pragma once

#include <optional>

#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/2007/StyleItems.h"

// A forward declaration is enough here even for the readers below that take a CZavuStyleReader by
// value, because a mere declaration may name an incomplete type. Code that defines or calls them
// needs the full class.
class CZavuStyleReader;
class CZavuTagManager;
struct RibbonButtonState;

/// The look of skins, which also draws the frames of windows. Its colours and pictures come from a style document, a
/// resource of the kind "STYLE_XML"; the library's own are made by `tools/stylegen`, and a program's go before them.
///
/// Without a document, with few colours or with high contrast it is the 2003 look. So is each part whose picture is
/// missing.
class CZavuVisualManager2007 : public CZavuVisualManager2003, protected CZavuStyleItems2007 {
    // Lets the framework create the look from its runtime class, which needs the default
    // constructor below. The same runtime class is what SetResourceHandle passes on so that
    // ChooseModule can tell whether the current look is of this kind.
    DECLARE_DYNCREATE(CZavuVisualManager2007)

public:
    // The values are indices into the name table of GetStyleResourceName, so both must keep the
    // same order: StyleAqua is 2 and leads to "AQUA_IDX_VAD_OFFICE2007_STYLE".
    enum Style { StyleBlue = 0, StyleBlack = 1, StyleAqua = 2, StyleSilver = 3 };

    /// It loads nothing before the first `OnUpdateSystemColors`.
    CZavuVisualManager2007() = default;
    /// The choice of the style stays.
    ~CZavuVisualManager2007() override;

    // ---- styles ----

    /// While this look is the current one, loads the style, and answers FALSE when there is no such document. Windows
    /// follow with the next `SetManagerClass`. The path is not read.
    static BOOL SetStyle(int style, LPCTSTR path = nullptr);
    // The number last accepted, which need not be loaded: SetStyle only stores it while another
    // look is current. When SetStyle answers FALSE, the former number is still here.
    static int GetStyle() { return m_Style; }
    /// The module that documents and pictures are looked for in first. A current look loads anew.
    static void SetResourceHandle(HINSTANCE module);
    /// Forgets the module and the style.
    static void FreeStyleResources();
    // Builds a name without checking that such a resource exists. A number outside the enumeration
    // is not refused but gives the name without a colour prefix.
    static CString GetStyleResourceName(int style);
    /// The name of a picture of the loaded style.
    static CString MakeResourceID(const CString& name) { return m_strImagePrefix + name; }

    /// A style is loaded, and the screen can show it.
    BOOL CanDrawStyleImages() const;
    // The single way to a fresh load: ChooseModule calls it on the current look after a change of
    // module. It restores the global colours if a document was loaded, then runs CleanUp, the 2003
    // look's own update and LoadStyle, in that order. With few colours the last step is left out.
    void OnUpdateSystemColors() override;
    /// Drops all that the style gave.
    virtual void CleanUp();

    // ---- what this look adds ----

    /// Whether the buttons of a maximized document, on the menu bar, have the small signs.
    virtual BOOL IsMenuBarSysButtonSmall() { return FALSE; }
    /// Two lines through the middle.
    virtual void DrawSeparatorWithPens(CDC* dc, CRect rect, CPen& first, CPen& second, BOOL horizontal);
    // Passes m_penSeparator and m_penSeparator2 on to DrawSeparatorWithPens, so overriding that
    // method changes this one as well.
    virtual void DrawSeparatorLine(CDC* dc, CRect rect, BOOL horizontal);
    virtual void DrawFrameCaptionButton(CDC* dc, CRect rect, UINT sysCommand, int state, BOOL small, BOOL active,
                                        BOOL isOfMDIChild, BOOL enabled);
    /// `prefix`: the document stands before the title. Leaves the place of the last part in `rect`.
    virtual void DrawFrameCaptionText(CDC* dc, CRect& rect, const CString& title, const CString& document, BOOL prefix,
                                      BOOL active, BOOL isRTL, BOOL center, BOOL onGlass = FALSE, int glowSize = 0,
                                      COLORREF glowColor = CLR_NONE);
    /// `caption` reaches over the frame's upper border.
    virtual void DrawFrameCaption(CDC* dc, CRect caption, DWORD style, DWORD exStyle, const CString& title,
                                  const CString& document, HICON icon, BOOL prefix, BOOL active, BOOL center,
                                  const CObList& captionButtons);

    // The shades of a planner, from its base colour.
    static COLORREF CalcPlannerHourLineColor(COLORREF base, BOOL working, BOOL hourLine);
    // Like the other planner shades here it is static, so it has no look at hand whose loaded
    // fields it could read; the base colour has to come from the caller.
    static COLORREF CalcPlannerWorkingColor(COLORREF base);
    static COLORREF CalcPlannerNonWorkingColor(COLORREF base, BOOL isDayView);
    static COLORREF CalcPlannerSelectionColor(COLORREF base);
    static COLORREF CalcPlannerSeparatorColor(COLORREF base);

    // ---- colours and measures ----

    BOOL IsOwnerDrawFrameBorder() override { return IsOwnerDrawFrameCaption(); }
    // This and the next two answers follow CanDrawStyleImages and can therefore change while the
    // program runs, for instance when a load fails or the screen loses its full colours. Callers
    // should ask again rather than keep the answer.
    BOOL IsHighlightHotTabThemed() override { return CanDrawStyleImages(); }
    BOOL IsRibbonDisabledKeyTipTranslucent() override { return CanDrawStyleImages(); }
    BOOL IsStaticControlThemed(CZavuStatic*) override { return CanDrawStyleImages(); }
    // Fixed, unlike the answers around it: it stays FALSE even while a style is loaded.
    BOOL IsOwnerDrawMenuCheck() override { return FALSE; }
    // Looks at the chosen number alone and not at m_bLoaded, so black answers TRUE even when its
    // document could not be loaded.
    BOOL IsRibbonHighlightPanel() override { return m_Style == StyleBlack; }
    // The limit is kUsualStyleType: a document of type 19 gives 0, one of type 20 gives 13. Before
    // a load the type is 20, so the answer is 13 then too.
    int GetRibbonQATExtraWidth() override { return IsOldStyleType() ? 0 : 13; }
    int GetRibbonPanelSpacing() override { return 3; }
    int GetPlannerRowExtraHeight() override { return 3; }
    // Depends on the screen and not on the document: 2 needs full colours and layered windows
    // together, and 1 is the answer when either is absent.
    int GetSmartDockingTheme() override;
    // Answers the disabled colour of toolbar buttons from the loaded style, or the 2003 look's
    // colour when no style can be shown.
    COLORREF GetDisabledTextColor() override;
    // Copies the style's parameters over the whole of `params` and ignores `type`. When the
    // document gave none, the 2003 look answers, and it does get the type.
    BOOL GetToolTipParams(ToolTipParams& params, UINT type) override;
    // Callers must pass the look's own brush members, because the gradient is picked by comparing
    // addresses: m_brHighlight, m_brHighlightChecked or m_brHighlightDn. Any other brush goes to
    // the 2003 look, except on a chevron dropped from a bar, which takes the pressed shades. One
    // missing shade of a pair is enough for the 2003 look to take over.
    void OnFillHighlightedItem(CDC* dc, CRect rect, CBrush* brush, CZavuToolbarButton* button) override;

    // ---- frames and dialogs ----

    BOOL OnSetFrameWindowRegion(CWnd* window, CSize size) override;
    // These hooks are marked override, so a signature that drifts away from the 2003 look's is a
    // compile error instead of a hook that silently stops being called.
    void OnActivateApplication(CWnd* frame, BOOL active) override;
    BOOL OnNcActivateWindow(CWnd* window, BOOL active) override;
    BOOL IsOwnerDrawFrameCaption() override;
    CSize GetNcCaptionButtonSize(BOOL small) override;
    CFont* GetBoldFont() override;
    COLORREF GetWindowTextColorFor(BOOL active, BOOL titlePart) override;
    BOOL OnNcPaintFrame(CWnd* window, const CObList& captionButtons, CRect limit) override;
    CBrush* GetDialogBackgroundBrush(CWnd* window) override;
    void OnDrawDialogSizeGrip(CDC* dc, CWnd* window, CRect rect) override;
    // `drawLine` is a reference, so the method can tell the caller whether the line is still to be
    // drawn.
    void OnFillPropertySheetHeader(CDC* dc, CZavuPropertySheet* sheet, CRect rect, BOOL& drawLine) override;
    BOOL OnEraseMDIClientArea(CDC* dc, CRect rect) override;

    // ---- bars and their buttons ----

    void OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) override;
    // Where a rectangle comes by value, as here, trimming it stays inside the method. Where a hook
    // takes a CRect&, the change reaches the caller and shifts whatever it draws next.
    void OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) override;
    void OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) override;
    void OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;
    void OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;
    void OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect arrow, int state,
                                BOOL horizontalBar) override;
    COLORREF GetToolbarButtonTextColor(CZavuToolbarButton* button, int state) override;

    // ---- popup menus ----

    void OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) override;
    void OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) override;
    void OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags) override;
    void OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted, BOOL pressed,
                                BOOL disabled) override;
    // `textColor` comes by reference: an override may replace it when the ground it paints needs
    // another text colour, and may leave the caller's value alone otherwise.
    void OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, COLORREF& textColor) override;
    COLORREF GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* menuButton) override;
    COLORREF GetMenuItemTextColor(CZavuToolbarMenuButton* menuButton, BOOL highlighted, BOOL disabled) override;
    void OnDrawMenuItemHighlight(CDC* dc, CRect rect) override;
    COLORREF OnDrawMenuLabel(CDC* dc, CRect rect) override;
    void OnDrawMenuCheck(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted,
                         BOOL radio) override;
    void OnDrawMenuSplitLine(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted,
                             BOOL disabled) override;
    CSize GetMenuImageSize(BOOL pinned) override;
    void OnDrawMenuArrow(CDC* dc, CRect rect, BOOL pinned, BOOL dark, BOOL highlighted, BOOL pressed,
                         BOOL disabled) override;
    int GetShowAllMenuItemHeight(CDC* dc, CSize defaultSize) override;
    void OnDrawShowAllMenuItem(CDC* dc, CRect rect, int state) override;
    void OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style, BOOL highlighted) override;

    // ---- panes ----

    COLORREF OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption, CRect buttons) override;
    // Two results come back: the brush as the answer and a line colour through the pointer.
    CBrush* GetBarSeparatorBrush(CWnd* bar, COLORREF* lineColor) override;
    COLORREF OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame, BOOL active) override;
    void OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* miniFrame, CRect border, CRect borderSizes) override;
    void OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style) override;
    COLORREF GetStatusBarPaneTextColor(CWnd* statusBar, const CZavuPaneState& pane) override;
    void OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect) override;
    COLORREF GetCaptionBarTextColor(CZavuCaptionBar* captionBar) override;
    void OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) override;
    COLORREF OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed, BOOL highlighted,
                                    BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) override;
    void OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed, COLORREF& textColor) override;
    // Takes the rectangle by reference, unlike the fill above, so shrinking it here also shrinks
    // what the caller has left to draw in.
    void OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) override;
    void OnDrawOutlookBarSplitter(CDC* dc, CRect rect) override;
    void OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) override;
    void OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                 BOOL canCollapse) override;
    void OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted, BOOL selected) override;
    void OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) override;
    void OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) override;

    // ---- tabs ----

    void GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor, COLORREF& highlightColor,
                           COLORREF& faceColor, COLORREF& darkShadowColor, COLORREF& lightColor, CBrush*& face,
                           CBrush*& darkShadow) override;
    COLORREF GetTabTextColor(CZavuBaseTabWnd* tabWnd, int tab, BOOL active) override;
    int GetTabStripStartOffset(CZavuBaseTabWnd* tabWnd) override;
    BOOL OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) override;
    void OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) override;
    void OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) override;
    void OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) override;
    void OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) override;
    // The rectangle is the caller's own; a change made while drawing the border is seen by the
    // caller afterwards.
    void OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                               CZavuBaseTabWnd* tabWnd) override;
    void OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, int glyph, BOOL highlighted, BOOL pressed,
                         BOOL disabled) override;

    // ---- controls ----

    BOOL OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) override;
    CSize GetCheckRadioDefaultSize() override;
    // `check` is an int while the radio button's `checked` is a BOOL, so it has room for a third,
    // undetermined state. Do not reduce it to a yes or no on the way.
    BOOL DrawCheckBoxThemed(CDC* dc, CRect rect, BOOL highlighted, int check, BOOL enabled, BOOL pressed) override;
    BOOL DrawRadioButtonThemed(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled,
                               BOOL pressed) override;
    void OnDrawGroupBox(CDC* dc, CZavuControlState* group, CRect rect, const CString& caption) override;
    void OnDrawControlFrameExtra(CDC* dc, CZavuStatic* control, CRect rect, BOOL horizontal) override;
    void OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL onGlass) override;
    void OnDrawEditBorder(CDC* dc, CRect rect, BOOL disabled, BOOL highlighted,
                          CZavuToolbarEditBoxButton* editButton) override;
    BOOL OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state, COLORREF& textColor) override;
    void OnDrawClearButton(CDC* dc, CZavuButtonState* button, CRect rect) override;
    void OnFillSpinButton(CDC* dc, CZavuSpinButtonCtrl* spinCtrl, CRect rect, BOOL disabled) override;
    void OnDrawSpinButtons(CDC* dc, CRect rect, int stateBits, BOOL horizontal, CZavuSpinButtonCtrl* spinCtrl) override;
    BOOL OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton* key, int state, int command,
                                CZavuCalculator* calculator) override;
    COLORREF GetCalculatorButtonTextColor(BOOL userCommand, int command) override;
    BOOL OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory,
                                 CZavuCalculator* calculator) override;
    void OnDrawComboBorder(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                           CZavuToolbarComboBoxButton* comboButton) override;
    void OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                               CZavuToolbarComboBoxButton* comboButton) override;
    void OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                  CZavuDateTimeCtrl* dateTimeCtrl) override;
    COLORREF OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect, BOOL highlighted,
                               BOOL selected) override;
    COLORREF OnFillComboBoxItem(CDC* dc, CZavuComboBox* comboBox, int item, CRect rect, BOOL highlighted,
                                BOOL selected) override;
    HBRUSH GetListControlFillBrush(CZavuListCtrl* listCtrl) override;
    COLORREF GetListControlTextColor(CZavuListCtrl* listCtrl) override;
    COLORREF GetTreeControlFillColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled) override;
    COLORREF GetTreeControlTextColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled) override;
    // Here the header state comes before the device context, against the order of the other hooks,
    // and `rect` is the caller's own.
    void OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed,
                                BOOL highlighted) override;
    COLORREF GetHeaderCtrlTextColor(CZavuHeaderState* header, BOOL pressed, BOOL highlighted) override;
    void OnFillPopupAreaBackground(CDC* dc, CRect rect) override;
    COLORREF OnErasePopupAreaButton(CDC* dc, CRect rect, CZavuButtonState* button) override;
    COLORREF GetPopupAreaCaptionTextColor(CWnd* window, BOOL active) override;

    // ---- scroll bars, sliders and progress ----

    BOOL IsOwnerDrawScrollBar() override;
    void OnScrollBarFillBackground(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal, BOOL highlighted,
                                   BOOL pressed, BOOL first, BOOL disabled) override;
    void OnScrollBarDrawThumb(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal, BOOL highlighted,
                              BOOL pressed, BOOL disabled) override;
    void OnScrollBarDrawButton(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal, BOOL highlighted,
                               BOOL pressed, BOOL first, BOOL disabled) override;
    void OnDrawSliderCtrlChannel(CDC* dc, CZavuSliderState* slider, BOOL vertical, CRect rect, BOOL onGlass) override;
    void OnDrawSliderCtrlThumb(CDC* dc, CZavuSliderState* slider, CRect rect, BOOL highlighted, BOOL pressed,
                               BOOL disabled, BOOL vertical, BOOL ticksTopLeft, BOOL ticksBottomRight,
                               BOOL onGlass) override;
    void OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar* progressBar, CRect bar, CRect chunk,
                                 BOOL infinite) override;

    // ---- the grid ----

    BOOL GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) override;
    COLORREF GetGridLeftOffsetColor(CZavuGridCtrl* grid) override;
    COLORREF GetGridHyperlinkColor(BOOL hot) override;
    CBrush* GetGridCaptionRowBrush(CZavuGridCtrl* grid) override;
    void OnFillGridHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;
    BOOL OnDrawGridHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnDrawGridItemButtonFrame(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnFillGridRowHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;
    BOOL OnDrawGridRowHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnFillGridSelectAllAreaBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    BOOL OnDrawGridSelectAllAreaBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) override;
    void OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size, BOOL allSelected) override;
    COLORREF OnFillGridRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) override;
    void OnDrawGridDataBar(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;
    COLORREF OnFillGridGroupByBoxBackground(CDC* dc, CRect rect) override;
    COLORREF OnFillGridGroupByBoxTitle(CDC* dc, CRect rect) override;
    void OnDrawGridGroupByBoxItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect) override;

    // ---- the planner ----

    void GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) override;
    // `theme` is filled for the caller, with `baseColor` as the colour to start from.
    void GetGridColorTheme(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor) override;
    COLORREF GetPlannerViewWorkingColor(CZavuPlannerView* view) override;
    COLORREF GetPlannerViewNonWorkingColor(CZavuPlannerView* view) override;
    // Has the same two flags as CalcPlannerHourLineColor, but is given a view where the static
    // method is given the base colour.
    COLORREF GetPlannerHourLineColor(CZavuPlannerView* view, BOOL working, BOOL hourLine) override;
    COLORREF GetPlannerSelectionColor(CZavuPlannerView* view) override;
    COLORREF GetPlannerSeparatorColor(CZavuPlannerView* view) override;
    COLORREF GetAppointmentDefaultColor(CZavuPlannerView* view, BOOL selected, BOOL timed, DWORD drawFlags) override;
    DWORD GetPlannerDrawFlags() override;
    // It has no device context and answers nothing, so what it is told can only take effect
    // through state that later calls read. It has to be called before the drawing that depends on
    // it.
    void SetPlannerCellFlags(BOOL isToday, BOOL selected) override;
    COLORREF OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected,
                                        BOOL noBottomLine, BOOL stacked) override;
    void OnDrawPlannerCaptionText(CDC* dc, CZavuPlannerView* view, CRect rect, const CString& text, COLORREF textColor,
                                  int align, BOOL highlight) override;
    void OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView* view, CRect rect) override;
    void OnDrawPlannerDayCaptionBorder(CDC* dc, CZavuPlannerView* view, CRect rect) override;
    void OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working) override;
    // Two colours come back: the answer, and `lineColor` through the reference.
    COLORREF OnFillPlannerTimeRuler(CDC* dc, CZavuPlannerView* view, CRect rect, COLORREF& lineColor) override;
    void OnFillPlannerMonthCell(CDC* dc, CZavuPlannerView* view, CRect rect) override;
    void OnFillPlannerAllDayArea(CDC* dc, CZavuPlannerView* view, CRect rect) override;
    void OnDrawPlannerAllDayItemArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected) override;

    // ---- the ribbon: caption, tabs and categories ----

    void OnDrawRibbonCaption(CDC* dc, CZavuRibbonBar* ribbonBar, CRect caption, CRect textArea) override;
    void OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton) override;
    void OnDrawRibbonCaptionButton(CDC* dc, CZavuRibbonCaptionButton* captionButton) override;
    int GetRibbonQATChevronExtra() override;
    COLORREF OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) override;
    COLORREF OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) override;
    void OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect) override;
    void OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow) override;
    void OnDrawRibbonKeyTip(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, const CString& text) override;

    // ---- the ribbon: panels and menus ----

    COLORREF OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption) override;
    void OnDrawRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) override;
    void OnDrawRibbonLaunchButton(CDC* dc, CZavuRibbonLaunchButton* launchButton, CZavuRibbonPanel* panel) override;
    void OnDrawRibbonDefaultPanelButton(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton) override;
    void OnFillRibbonDefaultPanelButtonCaption(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton, CRect rect,
                                               BOOL selected, BOOL highlighted) override;
    COLORREF GetRibbonButtonsGroupTextColor(CDC* dc, CZavuRibbonButtonsGroup* group, CRect rect) override;
    COLORREF OnDrawRibbonSeparatorLine(CDC* dc, CZavuBaseRibbonElement* element, CRect rect) override;
    int GetRibbonPopupBorderSize(CZavuPopupMenu* popupMenu) override;
    void OnFillRibbonStatusBarPane(CDC* dc, CZavuRibbonPanelMenuBar* panelMenuBar, CRect rect) override;
    void OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) override;
    void OnDrawRibbonMainPanelFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) override;
    void OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) override;
    // Besides the answered colour, `darkPin` comes back through the reference, so the caller must
    // read it after the call and not before.
    COLORREF OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin) override;
    void OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button) override;

    // ---- the ribbon: elements ----

    COLORREF OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) override;
    void OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) override;
    COLORREF OnFillRibbonElementAsButton(CDC* dc, CZavuBaseRibbonElement* element) override;
    void OnDrawRibbonElementAsButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) override;
    void OnDrawRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, int glyph, CRect rect) override;
    void OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, CRect rect) override;
    void OnDrawDefaultRibbonImage(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted) override;
    void OnDrawRibbonCheckBox(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                              BOOL highlighted) override;
    void OnDrawRibbonRadioButton(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                                 BOOL highlighted) override;
    COLORREF GetRibbonCheckBoxDisabledTextColor(BOOL disabled) override;
    COLORREF GetRibbonRadioDisabledTextColor(BOOL disabled) override;
    COLORREF GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted, BOOL panelHighlighted,
                                          BOOL disabled) override;
    void OnDrawRibbonGalleryButton(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon) override;
    void OnDrawRibbonPaletteBorder(CDC* dc, CZavuRibbonPaletteButton* gallery, CRect rect) override;
    COLORREF GetRibbonButtonTextColor(CZavuBaseRibbonElement* element) override;
    COLORREF GetRibbonBarTextColor(CZavuRibbonStatusBar* statusBar) override;
    COLORREF OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar* statusBar,
                                      CZavuBaseRibbonElement* element) override;
    void OnDrawRibbonSliderButton(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect, BOOL zoomOut, BOOL highlighted,
                                  BOOL pressed, BOOL disabled) override;
    void OnDrawRibbonSliderChannel(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect) override;
    void OnDrawRibbonSliderThumb(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect, BOOL highlighted, BOOL pressed,
                                 BOOL disabled) override;

protected:
    // ---- reading a document; each section's reader answers FALSE for an empty text ----

    /// FALSE when there is no document for the chosen style.
    virtual BOOL LoadStyleXML(CZavuTagManager& document);
    /// What lies in the tag "STYLE". FALSE when it is of another version.
    virtual BOOL ParseStyleXML(CZavuTagManager& style);
    // LoadStyle keeps ParseStyleXML's answer in m_bLoaded, so a document of another version leaves
    // CanDrawStyleImages at FALSE and the look draws as the 2003 one.
    virtual BOOL ParseStyleXMLVersion(const CString& text);
    // The section readers are virtual one by one, so a derived look can replace the reading of one
    // section and keep the others.
    virtual BOOL ParseStyleXMLGlobals(const CString& text);
    virtual BOOL ParseStyleXMLMainWnd(const CString& text);
    virtual BOOL ParseStyleXMLMenu(const CString& text);
    virtual BOOL ParseStyleXMLBars(const CString& text);
    virtual BOOL ParseStyleXMLEdit(const CString& text);
    virtual BOOL ParseStyleXMLCombo(const CString& text);
    virtual BOOL ParseStyleXMLTaskPane(const CString& text);
    virtual BOOL ParseStyleXMLTabs(const CString& text);
    virtual BOOL ParseStyleXMLHeader(const CString& text);
    virtual BOOL ParseStyleXMLRibbon(const CString& text);
    virtual BOOL ParseStyleXMLPlanner(const CString& text);
    virtual BOOL ParseStyleXMLGrid(const CString& text);
    virtual BOOL ParseStyleXMLOutlook(const CString& text);
    virtual BOOL ParseStyleXMLPopup(const CString& text);
    virtual BOOL ParseStyleXMLSlider(const CString& text);
    virtual BOOL ParseStyleXMLCalculator(const CString& text);

    // Parts of the ribbon's section that other editions have apart. An empty reader is a section that is not there.
    virtual void ReadRibbonPanelBack(CZavuStyleReader back);
    // May be handed an empty reader, so it must cope with every entry being absent.
    virtual void ReadRibbonButtons(CZavuStyleReader buttons);
    virtual void ReadRibbonContextCategory(CZavuStyleReader category);

    /// The documents that a look reads.
    struct Edition {
        // ChooseStyle compares it with the number it was given. A look derived from this class
        // with another number is therefore not reloaded by this class's SetStyle, even though the
        // cast there succeeds.
        int number;  ///< of their version
        // LoadStyle puts it into m_nStyleType before parsing, so the type of an earlier document
        // does not linger and a document that names none keeps this one.
        int usualType;
        CString resourceName;  ///< of the chosen one
    };
    // Composed anew at each call from the static choice, so it follows SetStyle at once.
    // LoadStyle, LoadStyleXML and ChooseStyle all go through it, which makes an override enough to
    // point a derived look at its own documents.
    virtual Edition GetEdition() const;
    /// Makes `style` the `chosen` one of the look with that version, and loads it if that look is the current one.
    static BOOL ChooseStyle(int number, int& chosen, int style, const CString& resourceName);
    // Stores the handle whatever look is current, but reloads only if the handle changed and the
    // current look is of the kind `look` or derived from it. Passing the same handle twice does
    // nothing, which is why ChooseStyle forgets the module first.
    static void ChooseModule(const CRuntimeClass* look, HINSTANCE module);

    // ---- for drawing ----

    template <class Picture>
    bool CanDraw(const Picture& picture) const {
        // Both halves are needed: a valid picture may still belong to a style that the screen
        // cannot show, and a loaded style may lack this one picture. Drawing code should ask this
        // for the very picture it is about to use.
        return picture.IsValid() && CanDrawStyleImages();
    }
    // The bound itself is not old: type 19 answers true and type 20 false.
    bool IsOldStyleType() const { return m_nStyleType < kUsualStyleType; }
    /// One of the states that lie under each other in a strip's only image.
    static void DrawRow(CDC* dc, const CZavuToolBarImages& images, const CRect& rect, int row);
    /// Answers whether the button is lit.
    static bool DrawPushButtonSkin(CDC* dc, const CRect& rect, CZavuButtonState* button,
                                   const CZavuControlRenderer& skin);
    virtual void DrawPopupSeparator(CDC* dc, CZavuBaseControlBar* bar, const CRect& rect, BOOL horizontal);
    /// Whether a quick access toolbar that lies in the caption has a ground of its own there.
    virtual bool HasQuickAccessBand(const CZavuRibbonBar& ribbonBar) const;
    virtual void DrawQuickAccessBand(CDC* dc, const CZavuRibbonBar& ribbonBar, const CRect& textArea, BOOL active);
    int GetBandTop(const CZavuRibbonBar& ribbonBar, const CRect& band) const;
    void DrawTabSeparator(CDC* dc, const CRect& rect, int percent) const;
    /// Null for 0, which is no colour of a context.
    const ContextCategoryStyle* GetContextStyle(int color) const;
    /// Not so on the quick access toolbar's popup.
    bool IsPanelOfContext(const CZavuRibbonPanel& panel) const;
    void DrawRibbonMainPanel(CDC* dc, const CZavuRibbonMainPanel& panel, CRect rect);
    /// FALSE: each button of a group has the borders of one alone.
    virtual BOOL JoinsGroupedButtons() const { return TRUE; }
    /// Answers the colour of the text.
    COLORREF FillMenuLabel(CDC* dc, const CRect& rect);
    void DrawTodayCaption(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL noBorder, BOOL stacked) const;

    // Serves as the usual type of this edition, as the start value of m_nStyleType and as the
    // bound of IsOldStyleType. Raising it alone would therefore change which documents count as
    // old.
    static constexpr int kUsualStyleType = 20;
    // One value for the whole program. Destroying the look leaves it alone, so the next instance
    // loads the same style; FreeStyleResources sets it back to blue.
    static inline int m_Style = StyleBlue;
    // LoadStyle fills it by a search when it is null. Null also makes ChooseStyle load a number
    // that equals the chosen one, which it would otherwise take as done.
    static inline HINSTANCE m_hinstStyleResources = nullptr;  ///< null: not chosen yet
    // Emptied together with the module, so a name from MakeResourceID holds only for the style it
    // was made under and should not be kept over a change.
    static inline CString m_strImagePrefix;
    /// While both are set, a document's colours and pictures are shifted from the one towards the other.
    static inline COLORREF m_clrRecolorBase = CLR_NONE;
    // LoadStyle hands both colours to CZavuTagManager before reading and resets the pair there
    // afterwards, so a change to them shows only with the next load.
    static inline COLORREF m_clrRecolorTarget = CLR_NONE;

    // LoadStyle sets it from the parser's answer and CleanUp clears it. LoadStyle itself does not
    // clear it on failure, so it relies on CleanUp having run before.
    BOOL m_bLoaded = FALSE;
    // CleanUp does not reset it; after a failed load it keeps the former value, while m_bLoaded
    // tells that nothing is loaded.
    int m_nStyleType = kUsualStyleType;
    // This font and the brushes and pens after it are deleted by name in CleanUp. A new GDI member
    // has to be added to that list, or the next load would meet one that still has its handle.
    CFont m_fontCaption;
    CBrush m_brMainClientArea;
    CBrush m_brDlgBackground;
    CBrush m_brMenuGroupBackground;
    CBrush m_brBarLight;  ///< the ground of lists
    // The second line of a separator; the first uses m_penSeparator, which does not belong to the
    // list that CleanUp deletes.
    CPen m_penSeparator2;
    CPen m_penBottomLineLight;

private:
    // Clears the module and the picture prefix but keeps the style number and reloads nothing. The
    // destructor relies on that to let the choice survive.
    static void ForgetModule();
    // Refreshes the global colours and then rebuilds the menu image colour sets with no colour of
    // their own. It must run before a load and not after, since it wipes what a document wrote
    // there.
    static void RestoreGlobalColors();
    // Expects CleanUp to have run and full colours to be present; OnUpdateSystemColors sees to
    // both. While it runs, the resource module and the recolour pair are switched for the program,
    // and both are put back at its end.
    void LoadStyle();
    // This and the helpers after it take no arguments and answer nothing, so they can only work on
    // state held elsewhere. That makes the moment of their call matter: whatever they read has to
    // be filled in before.
    void DeriveFieldColors();
    void DeriveTabTextColors();
    void DeriveRibbonColors();
    void DeriveGridHeaderColors();
    void DeriveGridCorners();
    void DeriveGridColors();
    void AdoptInEarlierLooks();
    // The helpers that take a reference work on the caller's own reader, while those that take a
    // value are given one of their own.
    void ReadCaption(CZavuStyleReader& caption);
    // `size` is the same key that GetCaptionGlyph takes, so what is stored for one size must be
    // asked for with that size.
    void ReadCaptionButtons(CZavuStyleReader buttons, CaptionSize size);
    void ReadGlyphColors(CZavuStyleReader& menu);
    void ReadToolBar(CZavuStyleReader& toolbar);
    void ReadMenuBar(CZavuStyleReader& menuBar);
    void ReadStatusBar(CZavuStyleReader statusBar);
    void ReadScrollBars(CZavuStyleReader scrollBars);
    void ReadGridHeader(CZavuStyleReader& header);
    void ReadRibbonCategory(CZavuStyleReader category);
    void ReadRibbonPanel(CZavuStyleReader panel);
    void ReadRibbonContext(CZavuStyleReader context);
    void ReadRibbonStatusBar(CZavuStyleReader statusBar);
    void ReadKeyTip(CZavuStyleReader& keyTip);

    /// The skins of a button whose borders are joined to those of its neighbours.
    struct GroupSkins {
        // Plain pointers, which the struct neither owns nor frees. They are meant for the drawing
        // at hand and should not be kept over a reload.
        const CZavuControlRenderer* whole;
        const CZavuControlRenderer* command;
        const CZavuControlRenderer* menu;
    };
    GroupSkins GetGroupSkins(const CZavuBaseRibbonElement& element) const;
    // These answer the colour of the text.
    COLORREF FillCollapsedPanel(CDC* dc, const CZavuBaseRibbonElement& element, const RibbonButtonState& is) const;
    // Gets the button's state ready-made, as do its neighbours, so the ground and the text colour
    // can be chosen from one and the same reading of it.
    COLORREF FillWholeButton(CDC* dc, const CZavuBaseRibbonElement& element, const RibbonButtonState& is) const;
    COLORREF GetRibbonButtonText(const CZavuBaseRibbonElement& element, const RibbonButtonState& is, bool isLit) const;
    /// Null: it has no frame. None: it is an ordinary menu.
    std::optional<const CZavuControlRenderer*> FindRibbonPopupFrame(CZavuPopupMenu* menu) const;
    void DrawRibbonCaptionBack(CDC* dc, const CRect& caption, BOOL active) const;

    /// Of the bar's frame, or of the frame around that.
    static CSize GetBordersAround(const CWnd* bar);
    void DrawWindowTitle(CDC* dc, CWnd* window, CRect rect, BOOL active, BOOL center);
    const CZavuToolBarImages* GetCaptionGlyph(UINT sysCommand, CaptionSize size) const;
    void DrawCaptionBack(CDC* dc, CRect caption, bool hasBar, bool isMaximized, BOOL active);
    void PaintCaption(CDC* dc, CWnd* window, const CRect& caption, const CObList& captionButtons);
    void PaintBorders(CDC* dc, CWnd* window, const CRect& rect);
    void PaintStatusBarBorder(CDC* dc, CWnd* window, CRect rect);
    void DrawStatusBarBack(CDC* dc, CRect rect, int extendedLeft, BOOL active) const;
    bool HasButtonSkins() const;
    void FillStatusBar(CDC* dc, CWnd* bar, CRect client);
    void FillPopupMenuBar(CDC* dc, CWnd* bar, const CRect& client);
    COLORREF FillPaneCaption(CDC* dc, const CRect& rect, BOOL active) const;
    // Answers a reference, so there is no null to test; whether the skin can be drawn is still a
    // question for CanDraw.
    const CZavuControlRenderer& GetTabSkin(const CZavuBaseTabWnd* tabWnd) const;
    void DrawRaisedTab(CDC* dc, CRect rect, BOOL active, bool isHot, const CZavuBaseTabWnd* tabWnd) const;
    // `rect` is a copy, so the answered rectangle is how the caller learns of a change to it.
    // DrawRaisedTab has no such answer, and the two cannot be swapped blindly.
    CRect DrawFlatTab(CDC* dc, CRect rect, BOOL active, bool isHot, const CZavuBaseTabWnd* tabWnd) const;
    void DrawFieldButton(CDC* dc, const CRect& rect, int image) const;
    COLORREF FillSkinnedItem(CDC* dc, CRect rect, int leastHeight, BOOL highlighted, BOOL selected) const;
    // Takes its two colours as one Shades value, a start and a finish, as OnFillHighlightedItem
    // uses them; CLR_NONE in either marks a shade that is absent there.
    void DrawGridHeaderFace(CDC* dc, const CRect& rect, const Shades& shades, int separatorInset) const;

    // Refers to a window that the look does not own. It has to go back to null after the drawing,
    // or it would point to a window that may be gone.
    CWnd* m_pCurrentFrameWnd = nullptr;  ///< while its caption is drawn
};
