#pragma once

#include "platform/base/objects/List.h"
#include "uilib/themes/ControlState.h"
#include "uilib/themes/WinXPThemeManager.h"

class CImageList;
class CToolTipCtrl;
class CZavuAppBarWnd;
class CZavuAutoHideButton;
class CZavuBaseControlBar;
class CZavuBaseRibbonElement;
class CZavuBaseTabWnd;
class CZavuCalculator;
class CZavuCaptionBar;
class CZavuCaptionButton;
class CZavuComboBox;
class CZavuDateTimeCtrl;
class CZavuDockingBarScrollButton;
class CZavuGridCtrl;
class CZavuListBox;
class CZavuListCtrl;
class CZavuMiniFrameWnd;
class CZavuOutlookWnd;
class CZavuPlannerView;
class CZavuPopupMenu;
class CZavuPropertySheet;
class CZavuRecentFileButton;
class CZavuRibbonButtonsGroup;
class CZavuRibbonCaptionButton;
class CZavuRibbonCategory;
class CZavuRibbonCategoryScroll;
class CZavuRibbonColorButton;
class CZavuRibbonContextCaption;
class CZavuRibbonDefaultPanelButton;
class CZavuRibbonEditCtrl;
class CZavuRibbonLabel;
class CZavuRibbonLaunchButton;
class CZavuRibbonMainButton;
class CZavuRibbonMainPanel;
class CZavuRibbonPaletteButton;
class CZavuRibbonPaletteIcon;
class CZavuRibbonPanel;
class CZavuRibbonPanelMenuBar;
class CZavuRibbonProgressBar;
class CZavuRibbonSeparator;
class CZavuRibbonTab;
class CZavuScrollBar;
class CZavuSlider;
class CZavuSpinButtonCtrl;
class CZavuStatic;
class CZavuTabButton;
class CZavuTasksPaneGroup;
class CZavuTasksPaneTask;
class CZavuToolBar;
class CZavuToolbarButton;
class CZavuToolbarComboBoxButton;
class CZavuToolbarEditBoxButton;
class CZavuToolbarMenuButton;
class CZavuTreeCtrl;
struct ToolTipParams;
struct ZAVU_CALENDAR_COLORS;
struct ZAVU_GRID_COLOR_DATA;
struct ZAVU_GRID_COLOR_THEME;

// The plain answers do not depend on what is asked about; the arguments have names all the same.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// The look: every part of the library's windows is painted, coloured and measured by the one current object of this
/// class. This class itself is the classic look; others derive from it and change what they draw differently.
///
/// Operations take the device context first, draw at once, and keep nothing they are given. Rectangles are theirs to
/// change. CLR_NONE as a colour, given or answered, means the default. A `state` of a button is 0 normal, 1 pressed,
/// 2 under the mouse.
class CZavuVisualManager : public CZavuWinXPThemeManager {
    DECLARE_DYNCREATE(CZavuVisualManager)

public:
    /// A temporary look only draws for who made it; any other becomes the current one if there is none.
    explicit CZavuVisualManager(BOOL temporary = FALSE);
    ~CZavuVisualManager() override;

    /// The current look, made when there is none. Ask each time: the look may change between two calls.
    static CZavuVisualManager* GetInstance();
    /// Replaces the look and redraws all windows. Null is the classic look; a class that is no look changes nothing.
    static void SetManagerClass(CRuntimeClass* look);
    /// Top-level windows that are told of a new look with ROVA_CHANGEVISUALMANAGER, and redrawn.
    static void AddWindow(HWND window);
    static void RemoveWindow(HWND window);
    /// Flat captions and grippers of bars.
    void SetBarLookFlag(BOOL on);

    // ---- the system's colours and styles ----

    /// The global colours have changed: makes the look's own from them.
    virtual void OnUpdateSystemColors();
    virtual BOOL IsWinXPThemeInUse() { return FALSE; }
    /// Translucent frames, which this system does not have.
    virtual BOOL IsDwmCompositionEnabled() { return FALSE; }
    virtual BOOL IsCustomFrameBorders() { return FALSE; }
    virtual BOOL IsOwnerDrawFrameBorder() { return FALSE; }
    virtual BOOL IsOwnerDrawDialogBackground() { return FALSE; }

    // ---- colours shared by many windows ----

    virtual COLORREF GetHighlightFillColor(CWnd* window, BOOL focused);
    virtual COLORREF GetHighlightFillTextColor(CWnd* window, BOOL focused);
    virtual COLORREF GetSelectionFrameColor(CWnd* window) { return CLR_NONE; }
    virtual HBRUSH GetWindowBackgroundBrush(CWnd* window);
    virtual COLORREF GetWindowForegroundColor(CWnd* window);
    virtual COLORREF GetAlternateRowColor(CWnd* window) { return CLR_NONE; }
    virtual COLORREF GetAlternateRowTextColor(CWnd* window) { return CLR_NONE; }
    virtual COLORREF GetNeutralGrayColor(CWnd* window);
    virtual BOOL IsNeutralGrayUsed(CWnd* window) { return TRUE; }
    virtual void OnFillLightArea(CDC* dc, CWnd* window, CRect rect);

    // ---- bars ----

    /// An empty `clip` means the whole bar.
    virtual void OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) {}
    /// Leaves the client area in `rect`.
    virtual void OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect) {}
    /// `horizontalBar`: the bar lies, its gripper stands.
    virtual void OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) {}
    /// `horizontalBar`: the bar lies, the line stands.
    virtual void OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) {}
    /// Answers the colour of the text.
    virtual COLORREF OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption, CRect buttons) {
        return CLR_NONE;
    }
    virtual void OnDrawBarCaptionText(CDC* dc, CZavuBaseControlBar* bar, BOOL active, const CString& text, CRect rect) {
    }
    virtual int GetDockingBarCaptionExtraHeight() { return 0; }
    virtual BOOL IsDockingCaptionUpperCase() { return FALSE; }
    virtual BOOL IsLargeCaptionFont() { return FALSE; }
    /// `image` is a sign of `CZavuMenuImages`; -1: the button knows.
    virtual void OnDrawCaptionButton(CDC* dc, CZavuCaptionButton* captionButton, BOOL active, BOOL horizontal,
                                     BOOL maximized, BOOL disabled, int image) {}
    virtual CSize GetButtonExtraBorder() { return {}; }
    virtual CSize GetCaptionButtonExtraBorder() { return {}; }
    virtual void OnDrawDockingBarScrollButton(CDC* dc, CZavuDockingBarScrollButton* scrollButton) {}
    virtual void OnDrawSlider(CDC* dc, CZavuSlider* slider, CRect rect, BOOL autoHide) {}
    virtual void OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd* appBar, CRect border, CRect borderSizes) {}
    virtual void OnDrawAppBarCaption(CDC* dc, CZavuAppBarWnd* appBar, CRect caption, const CString& text) {}
    /// `lineColor` may be null.
    virtual CBrush* GetBarSeparatorBrush(CWnd* bar, COLORREF* lineColor);

    // ---- auto-hide buttons ----

    virtual void OnFillAutoHideButton(CDC* dc, CRect rect, CZavuAutoHideButton* autoHideButton) {}
    virtual void OnDrawAutoHideButtonBorder(CDC* dc, CRect bounds, CRect borderSizes,
                                            CZavuAutoHideButton* autoHideButton) {}
    virtual COLORREF GetAutoHideButtonTextColor(CZavuAutoHideButton* autoHideButton) { return CLR_NONE; }
    virtual int GetAutoHideButtonMargin() { return 0; }
    /// Whether the strips overlap.
    virtual BOOL GetAutoHideButtonOption() { return FALSE; }

    // ---- floating frames and docking marks ----

    virtual BOOL IsMiniFrameCaptionBold(CZavuMiniFrameWnd* miniFrame) { return TRUE; }
    virtual COLORREF OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame, BOOL active) {
        return CLR_NONE;
    }
    virtual void OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* miniFrame, CRect border, CRect borderSizes) {}
    virtual void OnDrawFloatingToolbarBorder(CDC* dc, CWnd* toolbar, CRect border, CRect borderSizes) {}
    virtual int GetSmartDockingTheme() { return 1; }
    virtual void GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor) {}
    virtual COLORREF GetShadowWindowColor() { return CLR_NONE; }
    /// `color`: the colour of the shadow. -1 is its own default.
    virtual int GetFrameShadowParam(BOOL color) { return -1; }

    // ---- the caption bar ----

    virtual void OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, COLORREF borderColor,
                                            BOOL flat) {}
    virtual void OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) {}
    virtual COLORREF GetCaptionBarTextColor(CZavuCaptionBar* captionBar) { return CLR_NONE; }
    virtual int GetCaptionBarMargin() { return 4; }
    virtual COLORREF OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                            BOOL highlighted, BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) {
        return CLR_NONE;
    }
    virtual void OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                              BOOL highlighted, BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) {}
    virtual void OnDrawCaptionBarCloseButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                             BOOL highlighted, COLORREF textColor) {}

    // ---- the outlook bar ----

    virtual void OnDrawOutlookBarFrame(CDC* dc, CRect rect) {}
    virtual void OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) {}
    virtual BOOL IsOutlookBarSplitterVisible(CZavuOutlookWnd* outlookBar) { return TRUE; }
    virtual int GetOutlookBarSplitterSize() { return 8; }
    virtual void OnDrawOutlookBarSplitter(CDC* dc, CRect rect) {}
    virtual void OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed, COLORREF& textColor) {}
    virtual void OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) {}

    // ---- popup menus ----

    virtual void OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) {}
    /// What the shadow covers is kept in the two bitmaps.
    virtual void OnDrawMenuShadow(CDC* dc, CRect client, CRect exclude, int depth, int minBrightness, int maxBrightness,
                                  CBitmap* savedBottom, CBitmap* savedRight, BOOL isRTL) {}
    virtual CRect GetPopupMenuBorders();
    virtual int GetPopupMenuBorderSize() { return m_nMenuBorderSize; }
    virtual BOOL GetPopupMenuCustomFrame() { return FALSE; }
    /// Between a menu and the one that it opens.
    virtual int GetSubMenuOffset() { return 1; }
    virtual COLORREF OnDrawMenuLabel(CDC* dc, CRect rect) { return CLR_NONE; }
    virtual void OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) {}
    virtual void OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags) {}
    virtual void OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted, BOOL pressed,
                                        BOOL disabled) {}
    virtual void OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style, BOOL highlighted) {}
    virtual int GetShowAllMenuItemHeight(CDC* dc, CSize defaultSize);
    virtual void OnDrawShowAllMenuItem(CDC* dc, CRect rect, int state);

    // ---- menu items ----

    /// The ground of the whole item under the mouse.
    virtual void OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, COLORREF& textColor) {}
    virtual BOOL IsHighlightWholeMenuItem() { return FALSE; }
    virtual COLORREF GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* menuButton) { return CLR_NONE; }
    virtual COLORREF GetMenuItemTextColor(CZavuToolbarMenuButton* menuButton, BOOL highlighted, BOOL disabled) {
        return CLR_NONE;
    }
    /// Marks a run of rarely used items.
    virtual void OnDrawMenuItemHighlight(CDC* dc, CRect rect) {}
    virtual void OnDrawMenuImageRectBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {}
    virtual int GetMenuImageMargin() { return 2; }
    virtual BOOL IsOwnerDrawMenuCheck() { return FALSE; }
    virtual void OnDrawMenuCheck(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted,
                                 BOOL radio) {}
    virtual void OnDrawMenuSplitLine(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted,
                                     BOOL disabled) {}
    virtual CSize GetMenuImageSize(BOOL pinned) { return {}; }
    /// The pin of a list's row.
    virtual void OnDrawMenuArrow(CDC* dc, CRect rect, BOOL pinned, BOOL dark, BOOL highlighted, BOOL pressed,
                                 BOOL disabled) {}
    virtual COLORREF OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected) { return CLR_NONE; }
    virtual void OnDrawMenuArrowOnCustomizeList(CDC* dc, CRect rect, BOOL selected) {}

    // ---- toolbar buttons and their pictures ----

    virtual void OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {}
    virtual void OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {}
    /// The line before the arrow; `horizontalBar`: it stands.
    virtual void OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect arrow, int state,
                                        BOOL horizontalBar) {}
    /// A colour set of `CZavuMenuImages`.
    virtual int GetMenuButtonArrowColorSet(CZavuToolbarMenuButton* menuButton, BOOL highlighted, UINT styleBits,
                                           BOOL disabled) {
        return 0;
    }
    virtual COLORREF GetToolbarButtonTextColor(CZavuToolbarButton* button, int state) { return CLR_NONE; }
    virtual BOOL IsButtonImageEnabled(CZavuToolbarButton* button, int state) { return FALSE; }
    virtual BOOL IsOffsetPressedButton() { return TRUE; }
    virtual COLORREF GetToolbarImageShadowColor() { return CLR_NONE; }
    virtual BOOL GetImageDrawStateOption() { return FALSE; }
    virtual COLORREF GetDisabledTextColor();
    virtual COLORREF GetPromptTextColor();
    virtual BOOL IsToolbarRoundShape(CZavuToolBar* toolbar) { return FALSE; }
    virtual BOOL IsToolbarCtlColorHandled() { return FALSE; }
    virtual int GetToolbarSeparatorWidth() { return 2; }
    virtual void OnFillCustomizeMenuButton(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {}
    virtual BOOL IsPropertySheetThemed() { return TRUE; }

    // ---- tabs ----

    virtual BOOL OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) { return FALSE; }
    virtual void OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {}
    virtual void OnDrawTabsAreaBorder(CDC* dc, CZavuBaseTabWnd* tabWnd, CRect rect, COLORREF frameColor, CPen* pen) {}
    virtual void OnDrawTabsBorderLine(CDC* dc, CZavuBaseTabWnd* tabWnd, BOOL vertical, CRect rect, CBrush* brush,
                                      CPen* pen) {}
    virtual void OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {}
    virtual void OnDrawTabContent(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd,
                                  COLORREF textColor) {}
    /// CLR_NONE: the tab window's own.
    virtual COLORREF GetTabTextColor(CZavuBaseTabWnd* tabWnd, int tab, BOOL active) { return CLR_NONE; }
    virtual BOOL IsColoredTab(CZavuBaseTabWnd* tabWnd, int tab) { return FALSE; }
    virtual BOOL IsHighlightHotTab() { return FALSE; }
    virtual BOOL IsHighlightHotTabThemed() { return FALSE; }
    virtual BOOL IsTabActiveBorderDrawn() { return TRUE; }
    virtual BOOL IsRedrawOnTabActivation() { return FALSE; }
    virtual int GetTabExtraHeight(CZavuBaseTabWnd* tabWnd) { return 0; }
    virtual int GetTabStripStartOffset(CZavuBaseTabWnd* tabWnd) { return 0; }
    virtual int GetTabsAreaIndent(CZavuBaseTabWnd* tabWnd) { return 0; }
    virtual void GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor,
                                   COLORREF& highlightColor, COLORREF& faceColor, COLORREF& darkShadowColor,
                                   COLORREF& lightColor, CBrush*& face, CBrush*& darkShadow) {}
    /// A colour set of `CZavuMenuImages`; -1: the tab window chooses.
    virtual int GetTabButtonStyle(CZavuBaseTabWnd* tabWnd, CZavuTabButton* tabButton) { return -1; }
    virtual void OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) {}
    virtual void OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                                       CZavuBaseTabWnd* tabWnd) {}
    virtual void OnDrawTabResizeBar(CDC* dc, CZavuBaseTabWnd* tabWnd, CRect bar, int thickness, CRect marker) {}
    virtual COLORREF GetTabResizeBarColor(CZavuBaseTabWnd* tabWnd) { return CLR_NONE; }
    /// -1: the tab window's own.
    virtual int GetMDITabsDefaultBorderWidth() { return -1; }
    /// The width of a border; -1: 2.
    virtual int GetDockingTabsStyle(BOOL flag) { return -1; }
    virtual BOOL GetDockingTabsOption() { return TRUE; }
    virtual BOOL OnEraseMDIClientArea(CDC* dc, CRect rect) { return FALSE; }

    // ---- the tasks pane ----

    virtual void OnFillTasksPaneBackground(CDC* dc, CRect rect) {}
    virtual void OnDrawTasksPaneFrame(CDC* dc, CRect rect) {}
    virtual void OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) {}
    virtual void OnDrawTasksGroupAreaBorder(CDC* dc, CRect rect, BOOL special, BOOL noTitle) {}
    virtual void OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                         BOOL canCollapse) {}
    virtual void OnDrawTasksGroupIcon(CDC* dc, CZavuTasksPaneGroup* group, int horzOffset, BOOL highlighted,
                                      BOOL pressed, BOOL canCollapse) {}
    virtual void OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted, BOOL selected) {
    }
    virtual void OnDrawTasksPaneFocusRect(CDC* dc, CRect rect) {}
    virtual void OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) {}

    // ---- borders and grounds of controls ----

    /// Paints the bar that the control lies on. FALSE when it lies on something else. `clip` may be null.
    virtual BOOL OnFillControlParentBackground(CWnd* control, CDC* dc, const CRect* clip) { return FALSE; }
    /// The frame inside a control's edges, two pixels wide.
    virtual void OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL onGlass);
    /// Draws into the window's frame by itself.
    virtual void OnDrawControlBorderNC(CWnd* window);
    /// The same in the system's colours.
    virtual void OnDrawControlBorderSys(CDC* dc, CRect rect, CWnd* window, BOOL onGlass);
    virtual void OnDrawControlBorderRaised(CDC* dc, CWnd* window, CRect rect);
    virtual void OnDrawControlBorderThin(CDC* dc, CWnd* window, CRect rect);
    virtual int OnDrawControlText(CDC* dc, const CString& text, CRect rect, UINT format, int glowSize,
                                  COLORREF textColor);

    // ---- buttons ----

    virtual BOOL OnDrawPushButtonThemed(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState) { return FALSE; }
    /// TRUE: the look has drawn the whole frame.
    virtual BOOL OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) {
        return FALSE;
    }
    virtual BOOL IsPushButtonFocusRectDrawn(CZavuButtonState* button) { return TRUE; }
    virtual BOOL IsEmbossDisabledButtonText() { return TRUE; }
    virtual CSize GetCheckRadioDefaultSize();
    virtual void OnDrawCheckBox(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled);
    /// `check`: 0 off, 1 on, 2 neither.
    virtual void OnDrawCheckBoxEx(CDC* dc, CRect rect, int check, BOOL highlighted, BOOL pressed, BOOL enabled);
    virtual void OnDrawRadioButton(CDC* dc, CRect rect, BOOL checked, BOOL highlighted, BOOL pressed, BOOL enabled);
    virtual void OnDrawGroupBox(CDC* dc, CZavuControlState* group, CRect rect, const CString& caption);
    /// Whether etched lines are drawn by the next operation.
    virtual BOOL IsStaticControlThemed(CZavuStatic* control) { return FALSE; }
    virtual void OnDrawControlFrameExtra(CDC* dc, CZavuStatic* control, CRect rect, BOOL horizontal) {}
    virtual COLORREF GetStaticTextColor();
    virtual BOOL OnFillPushButtonInterior(CDC* dc, CRect rect, CZavuButtonState* button);
    virtual BOOL OnDrawPushButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button);

    // ---- edits and their buttons ----

    virtual HBRUSH GetEditCtrlBackgroundBrush(CZavuControlState* edit);
    virtual COLORREF GetEditCtrlTextColor(CZavuControlState* edit);
    /// TRUE: the edit draws the text or picture of the button itself.
    virtual BOOL OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state, COLORREF& textColor);
    virtual void OnDrawClearButton(CDC* dc, CZavuButtonState* button, CRect rect);
    /// Bits: 1 and 2 the first and second button pressed, 4 and 8 under the mouse, 16 disabled.
    virtual void OnDrawSpinButtons(CDC* dc, CRect rect, int stateBits, BOOL horizontal, CZavuSpinButtonCtrl* spinCtrl);
    /// TRUE: the calculator draws the text itself.
    virtual BOOL OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton* key, int state, int command,
                                        CZavuCalculator* calculator);
    virtual COLORREF GetCalculatorButtonTextColor(BOOL userCommand, int command);
    virtual BOOL OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory,
                                         CZavuCalculator* calculator);
    virtual COLORREF GetCalculatorDisplayTextColor() { return CLR_NONE; }

    // ---- combo boxes ----

    virtual void OnDrawComboBorder(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                   CZavuToolbarComboBoxButton* comboButton);
    virtual void OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                       CZavuToolbarComboBoxButton* comboButton);
    virtual void OnFillComboBoxEdit(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                    CZavuToolbarComboBoxButton* comboButton);
    virtual COLORREF GetComboBoxTextColor(CZavuToolbarComboBoxButton* comboButton, BOOL disabled, BOOL dropped,
                                          BOOL highlighted);
    virtual COLORREF OnFillComboBoxItem(CDC* dc, CZavuComboBox* comboBox, int item, CRect rect, BOOL highlighted,
                                        BOOL selected);
    /// TRUE: the look has drawn it.
    virtual BOOL OnDrawComboBoxText(CDC* dc, CZavuComboBox* comboBox) { return FALSE; }
    virtual void OnDrawEditBorder(CDC* dc, CRect rect, BOOL disabled, BOOL highlighted,
                                  CZavuToolbarEditBoxButton* editButton);
    virtual HBRUSH GetToolbarComboEditColors(CZavuToolbarComboBoxButton* comboButton, COLORREF& textColor,
                                             COLORREF& backColor);
    virtual BOOL OnDrawComboDropButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted) {
        return FALSE;
    }
    virtual BOOL OnDrawComboBorderThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted) {
        return FALSE;
    }

    // ---- dates ----

    virtual void OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                          CZavuDateTimeCtrl* dateTimeCtrl);
    virtual void GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) {}

    // ---- lists, trees and headers ----

    virtual COLORREF OnFillListBox(CDC* dc, CZavuListBox* listBox, CRect rect);
    /// CLR_NONE: the list's own text colour, and nothing was filled.
    virtual COLORREF OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect, BOOL highlighted,
                                       BOOL selected);
    virtual HBRUSH GetListControlFillBrush(CZavuListCtrl* listCtrl);
    virtual COLORREF GetListControlFillColor(CZavuListCtrl* listCtrl);
    virtual COLORREF GetListControlTextColor(CZavuListCtrl* listCtrl);
    /// Of an item, or of the whole tree with three times FALSE. CLR_NONE: the tree's own.
    virtual COLORREF GetTreeControlFillColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled) {
        return CLR_NONE;
    }
    virtual COLORREF GetTreeControlTextColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled) {
        return CLR_NONE;
    }
    virtual COLORREF GetTreeControlLineColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled);
    virtual void OnFillHeaderCtrlBackground(CZavuHeaderState* header, CDC* dc, CRect rect);
    /// Moves `rect` for the content of a pressed item.
    virtual void OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed, BOOL highlighted);
    virtual COLORREF GetHeaderCtrlTextColor(CZavuHeaderState* header, BOOL pressed, BOOL highlighted) {
        return CLR_NONE;
    }
    virtual void OnDrawHeaderCtrlSortArrow(CZavuHeaderState* header, CDC* dc, CRect rect, BOOL up);
    virtual void OnDrawGridExpandBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor);
    virtual COLORREF OnFillGridListSelection(CDC* dc, const CZavuListItemState* item, CZavuListState* control,
                                             CRect rect, BOOL selected);
    virtual COLORREF GetGridListFaceColor(CZavuListState* control);
    virtual COLORREF GetGridListLineColor(CZavuListState* control);

    // ---- status bars and progress ----

    virtual void OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style);
    virtual COLORREF GetStatusBarPaneTextColor(CWnd* statusBar, const CZavuPaneState& pane);
    virtual void OnDrawStatusBarProgress(CDC* dc, CWnd* statusBar, CRect rect, int total, int current,
                                         COLORREF barColor, COLORREF barEndColor, COLORREF textColor, BOOL showText);
    /// Every progress bar; `progressBar` is null for those outside a ribbon.
    virtual void OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar* progressBar, CRect bar, CRect chunk,
                                         BOOL infinite);

    // ---- scroll bars and sliders ----

    virtual BOOL IsOwnerDrawScrollBar() { return FALSE; }
    virtual void OnScrollBarFillBackground(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                           BOOL highlighted, BOOL pressed, BOOL first, BOOL disabled) {}
    virtual void OnScrollBarDrawThumb(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal, BOOL highlighted,
                                      BOOL pressed, BOOL disabled) {}
    virtual void OnScrollBarDrawButton(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                       BOOL highlighted, BOOL pressed, BOOL first, BOOL disabled) {}
    virtual void OnDrawSliderCtrlChannel(CDC* dc, CZavuSliderState* slider, BOOL vertical, CRect rect, BOOL onGlass);
    virtual void OnDrawSliderCtrlThumb(CDC* dc, CZavuSliderState* slider, CRect rect, BOOL highlighted, BOOL pressed,
                                       BOOL disabled, BOOL vertical, BOOL ticksTopLeft, BOOL ticksBottomRight,
                                       BOOL onGlass);
    virtual void OnDrawSliderCtrlTicks(CDC* dc, CZavuSliderState* slider, CRect rect, BOOL vertical, BOOL topLeft,
                                       BOOL onGlass);
    virtual void OnDrawSliderCtrlArrowThumb(CDC* dc, CZavuSliderState* slider, CRect rect, BOOL selectionStart,
                                            BOOL vertical, BOOL topLeft, BOOL onGlass);

    // ---- tooltips ----

    /// `type`: one kind of tooltip, or -1 for any.
    virtual BOOL GetToolTipParams(ToolTipParams& params, UINT type);
    /// May change both colours.
    virtual void OnFillToolTip(CDC* dc, CToolTipCtrl* toolTip, CRect rect, COLORREF& textColor, COLORREF& borderColor);
    virtual CSize GetToolTipBorderSize(CToolTipCtrl* toolTip);
    virtual COLORREF GetToolTipFrameColor();

    // ---- frames and dialogs ----

    virtual BOOL IsOwnerDrawFrameCaption() { return FALSE; }
    virtual BOOL OnSetFrameWindowRegion(CWnd* window, CSize size) { return FALSE; }
    virtual void OnActivateApplication(CWnd* frame, BOOL active) {}
    virtual BOOL OnNcActivateWindow(CWnd* window, BOOL active) { return FALSE; }
    /// TRUE: the look has painted it. An empty `limit` means the whole frame.
    virtual BOOL OnNcPaintFrame(CWnd* window, const CObList& captionButtons, CRect limit) { return FALSE; }
    /// 0: the system's own.
    virtual CSize GetNcCaptionButtonSize(BOOL small = FALSE) { return {}; }
    virtual BOOL OnNcLayoutCaptionButtons(CWnd* window, const CObList& captionButtons, CRect caption) { return FALSE; }
    virtual COLORREF GetWindowTextColorFor(BOOL active, BOOL titlePart);
    virtual CFont* GetBoldFont();
    virtual BOOL OnFillDialogBackground(CDC* dc, CWnd* window, CRect rect);
    virtual CBrush* GetDialogBackgroundBrush(CWnd* window);
    virtual BOOL IsDialogBackgroundPlain() { return TRUE; }
    /// The ground of backstage pages.
    virtual void OnEraseDialogBackground(CDC* dc, CWnd* window, CRect rect);
    virtual void OnDrawDialogSizeGrip(CDC* dc, CWnd* window, CRect rect);
    virtual void OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect);
    /// `drawLine` stays TRUE where a line belongs under the header.
    virtual void OnFillPropertySheetHeader(CDC* dc, CZavuPropertySheet* sheet, CRect rect, BOOL& drawLine);
    virtual UINT GetWizardBackButtonImageId(BOOL large);

    // ---- the grid ----

    virtual BOOL GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) { return TRUE; }
    virtual void GetGridColorTheme(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor) {}
    virtual void OnFillGridBackground(CDC* dc, CRect rect) {}
    virtual void OnDrawGridDataBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect) {}
    virtual void OnFillGridHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) {}
    virtual BOOL OnDrawGridHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) { return FALSE; }
    virtual void OnDrawGridSortArrow(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL ascending) {}
    virtual void OnFillGridRowHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) {}
    virtual BOOL OnDrawGridRowHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) { return FALSE; }
    virtual void OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size, BOOL allSelected) {}
    virtual void OnFillGridSelectAllAreaBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {}
    virtual BOOL OnDrawGridSelectAllAreaBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) { return FALSE; }
    virtual COLORREF GetGridLeftOffsetColor(CZavuGridCtrl* grid) { return CLR_NONE; }
    virtual COLORREF OnFillGridRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) {
        return CLR_NONE;
    }
    virtual COLORREF OnFillGridItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected, BOOL activeItem,
                                    BOOL sortedColumn) {
        return CLR_NONE;
    }
    virtual COLORREF GetGridItemSortedColor(CZavuGridCtrl* grid) { return CLR_NONE; }
    virtual void OnDrawGridSelectionBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL hot) {}
    virtual void OnDrawGridExpandingBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) {}
    virtual COLORREF OnFillGridGroupBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) { return CLR_NONE; }
    virtual BOOL IsGridGroupUnderlineDrawn() { return TRUE; }
    virtual void OnDrawGridGroupUnderline(CZavuGridCtrl* grid, CDC* dc, CRect rect) {}
    virtual COLORREF OnFillGridCaptionRow(CZavuGridCtrl* grid, CDC* dc, CRect rect) { return CLR_NONE; }
    virtual void OnDrawGridDataBar(CZavuGridCtrl* grid, CDC* dc, CRect rect) {}
    virtual void GetGridColorScaleColors(CZavuGridCtrl* grid, COLORREF& lowColor, COLORREF& middleColor,
                                         COLORREF& highColor) {}
    virtual COLORREF OnFillGridGroupByBoxBackground(CDC* dc, CRect rect) { return CLR_NONE; }
    virtual COLORREF OnFillGridGroupByBoxTitle(CDC* dc, CRect rect) { return CLR_NONE; }
    virtual COLORREF GetGridGroupByBoxLineColor() { return CLR_NONE; }
    virtual void OnDrawGridGroupByBoxItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect) {}
    virtual COLORREF OnDrawGridColumnChooserItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) {
        return CLR_NONE;
    }
    virtual COLORREF GetReportCtrlGroupTextColor() { return CLR_NONE; }
    virtual COLORREF OnFillReportCtrlRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected,
                                                   BOOL group) {
        return CLR_NONE;
    }

    // ---- the planner ----

    virtual DWORD GetPlannerDrawFlags() { return 0; }
    virtual int GetPlannerRowExtraHeight() { return 0; }
    virtual COLORREF GetPlannerTodayColor() { return CLR_NONE; }
    virtual COLORREF GetPlannerSelectionColor(CZavuPlannerView* view) { return CLR_NONE; }
    virtual COLORREF GetPlannerSeparatorColor(CZavuPlannerView* view) { return CLR_NONE; }
    virtual COLORREF GetPlannerHourLineColor(CZavuPlannerView* view, BOOL working, BOOL hourLine) { return CLR_NONE; }
    /// Told before a day's cell is drawn.
    virtual void SetPlannerCellFlags(BOOL isToday, BOOL selected) {}
    /// TRUE before the names of the days, FALSE before their cells.
    virtual void SetPlannerMonthDrawing(BOOL headerRow) {}
    virtual void OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView* view, CRect rect) {}
    virtual void OnDrawPlannerDayCaptionBorder(CDC* dc, CZavuPlannerView* view, CRect rect) {}
    virtual void OnDrawPlannerCaptionText(CDC* dc, CZavuPlannerView* view, CRect rect, const CString& text,
                                          COLORREF textColor, int align, BOOL highlight) {}
    virtual COLORREF OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                BOOL selected, BOOL noBottomLine, BOOL stacked) {
        return CLR_NONE;
    }
    virtual void OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working) {}
    virtual void OnFillPlannerMonthCell(CDC* dc, CZavuPlannerView* view, CRect rect) {}
    virtual void OnFillPlannerAllDayArea(CDC* dc, CZavuPlannerView* view, CRect rect) {}
    virtual void OnDrawPlannerAllDayItemArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected) {
    }
    virtual COLORREF OnFillPlannerTimeRuler(CDC* dc, CZavuPlannerView* view, CRect rect, COLORREF& lineColor) {
        return CLR_NONE;
    }
    virtual void OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView* view, CRect rect) {}
    virtual COLORREF GetAppointmentDefaultColor(CZavuPlannerView* view, BOOL selected, BOOL timed, DWORD drawFlags) {
        return CLR_NONE;
    }
    /// The colours come in as the appointment's own, or CLR_DEFAULT.
    virtual void GetAppointmentColors(CZavuPlannerView* view, BOOL selected, BOOL timed, DWORD drawFlags,
                                      COLORREF& fillColor, COLORREF& fillColor2, COLORREF& frameColor,
                                      COLORREF& frameColor2, COLORREF& textColor) {}

    // ---- the ribbon: caption, tabs and categories ----

    virtual BOOL IsRibbon2010Style() { return FALSE; }
    virtual BOOL IsRibbonSimplifiedLook() { return FALSE; }
    virtual BOOL IsRibbonTextUpperCase() { return FALSE; }
    virtual void SetMainButtonColor(COLORREF color) {}
    virtual void OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton) {}
    virtual void OnDrawRibbonCaptionButton(CDC* dc, CZavuRibbonCaptionButton* captionButton) {}
    virtual int GetRibbonQATExtraWidth() { return 0; }
    virtual int GetRibbonQATChevronExtra() { return 0; }
    virtual COLORREF OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) { return CLR_NONE; }
    virtual void OnDrawRibbonContextCategoryText(CDC* dc, CZavuRibbonContextCaption* contextCaption,
                                                 const CString& text, CRect rect, BOOL glass, BOOL maximized) {}
    virtual void OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect) {}
    virtual void OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow) {}
    virtual int GetRibbonCategoryPanelGap(CZavuRibbonCategory* category) { return 0; }
    virtual CSize GetRibbonMinimizeButtonImageSize() { return {}; }
    virtual void OnDrawRibbonMinimizeButtonImage(CDC* dc, CZavuBaseRibbonElement* element, BOOL secondImage) {}
    virtual void OnDrawRibbonKeyTip(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, const CString& text) {}
    virtual BOOL IsRibbonDisabledKeyTipTranslucent() { return FALSE; }

    // ---- the ribbon: panels and menus ----

    virtual COLORREF OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption) {
        return CLR_NONE;
    }
    virtual void OnDrawRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) {}
    virtual int GetRibbonPanelSpacing() { return 3; }
    virtual void OnDrawRibbonLaunchButton(CDC* dc, CZavuRibbonLaunchButton* launchButton, CZavuRibbonPanel* panel) {}
    virtual void OnDrawRibbonDefaultPanelButton(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton) {}
    virtual void OnDrawRibbonDefaultPanelButtonContent(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton) {}
    virtual void OnFillRibbonDefaultPanelButtonCaption(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton, CRect rect,
                                                       BOOL selected, BOOL highlighted) {}
    virtual int GetRibbonGroupExtraSpacing() { return 0; }
    virtual BOOL IsRibbonGroupSeparatorDrawn() { return FALSE; }
    virtual void OnDrawRibbonGroupSeparator(CDC* dc, CRect rect) {}
    virtual COLORREF GetRibbonButtonsGroupTextColor(CDC* dc, CZavuRibbonButtonsGroup* group, CRect rect) {
        return CLR_NONE;
    }
    virtual void OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator* separator, CRect rect) {}
    virtual int GetRibbonPopupBorderSize(CZavuPopupMenu* popupMenu) { return m_nMenuBorderSize; }
    virtual void OnFillRibbonStatusBarPane(CDC* dc, CZavuRibbonPanelMenuBar* panelMenuBar, CRect rect) {}
    virtual void OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) {}
    virtual void OnDrawRibbonMainPanelFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) {}
    virtual void OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) {}
    virtual COLORREF OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin) { return CLR_NONE; }
    virtual void OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button) {}
    virtual BOOL IsRibbonBackstageOverlay() { return FALSE; }
    virtual void OnDrawRibbonBackstageSeparator(CDC* dc, CRect rect) {}

    // ---- the ribbon: elements ----

    virtual COLORREF OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) { return CLR_NONE; }
    virtual void OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {}
    virtual CFont* GetRibbonButtonFont() { return nullptr; }
    virtual void OnDrawRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, int glyph, CRect rect) {}
    virtual void OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, CRect rect) {}
    virtual void OnDrawDefaultRibbonImage(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted) {}
    virtual void OnDrawRibbonLabel(CDC* dc, CZavuRibbonLabel* label, CRect rect) {}
    virtual void OnDrawRibbonCheckBox(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                                      BOOL highlighted) {}
    virtual COLORREF GetRibbonCheckBoxDisabledTextColor(BOOL disabled) { return CLR_NONE; }
    virtual void OnDrawRibbonRadioButton(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                                         BOOL highlighted) {}
    virtual COLORREF GetRibbonRadioDisabledTextColor(BOOL disabled) { return CLR_NONE; }
    virtual COLORREF GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted, BOOL panelHighlighted,
                                                  BOOL disabled) {
        return CLR_NONE;
    }
    virtual COLORREF GetRibbonEditTextColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted, BOOL disabled) {
        return CLR_NONE;
    }
    virtual void OnDrawRibbonGalleryButton(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon) {}
    virtual void OnDrawRibbonPaletteIconGlyph(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon, int glyph, CRect rect) {}
    virtual void OnDrawRibbonPaletteBorder(CDC* dc, CZavuRibbonPaletteButton* gallery, CRect rect) {}
    virtual void OnDrawRibbonColorPaletteBox(CDC* dc, CZavuRibbonColorButton* colorButton, CZavuRibbonPaletteIcon* icon,
                                             COLORREF color, CRect rect, BOOL topEdge, BOOL bottomEdge,
                                             BOOL highlighted, BOOL checked, BOOL disabled) {}

    // ---- options that bars and menus read ----

    BOOL m_bBarLook = FALSE;
    BOOL m_bFlatMenuButtons = FALSE;
    BOOL m_bHotImageShadow = FALSE;  ///< under the picture of the button under the mouse
    BOOL m_bEmbossedDisabledImages = TRUE;
    BOOL m_bFadedInactiveImages = FALSE;
    BOOL m_bFillCheckedButtons = TRUE;
    BOOL m_bMarkHighlightedMenuItems = FALSE;
    int m_nMenuShadowDepth = 6;
    int m_nMenuBorderSize = 2;

    // ---- sizes of the tasks pane, where it has none of its own ----

    int m_nTasksPaneVertMargin = 12;
    int m_nTasksPaneHorzMargin = 12;
    int m_nTasksGroupVertOffset = 15;
    int m_nTasksGroupCaptionHeight = 25;
    int m_nTasksGroupCaptionHorzOffset = 13;
    int m_nTasksGroupCaptionVertOffset = 7;
    int m_nTasksSpacing = 0;
    int m_nTasksGroupPadding = 0;
    int m_nTasksHorzOffset = 12;
    int m_nTasksIconHorzOffset = 5;
    int m_nTasksIconVertOffset = 4;

protected:
    COLORREF m_clrHighlightFill = 0;
    COLORREF m_clrHighlightFillText = 0;
    COLORREF m_clrHighlightFillAlt = 0;  ///< of windows without the focus
    COLORREF m_clrHighlightFillTextAlt = 0;
    COLORREF m_clrBarShadow = 0;
    COLORREF m_clrBarText = 0;
    CBrush m_brBarShadow;

private:
    static void RedrawAll();
};

#pragma GCC diagnostic pop
