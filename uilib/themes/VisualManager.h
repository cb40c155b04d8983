#pragma once

#include <map>

#include "platform/base/objects/List.h"
#include "uilib/themes/ControlState.h"
#include "uilib/themes/LookRecords.h"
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
class CZavuRibbonBar;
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
class CZavuRibbonStatusBar;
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
struct ZAVU_GRID_COLOR_DATA;

/// The look: every part of the library's windows is painted, coloured and measured by the one current object of this
/// class. This class itself is the classic look; others derive from it and change what they draw differently.
///
/// Operations take the device context first, draw at once, and keep nothing they are given. Rectangles are theirs to
/// change. CLR_NONE as a colour, given or answered, means the default. A `state` of a button is a `ButtonState`. Where
/// a control is no toolbar but borrows the look of its buttons, the button is null.
///
/// The classic drawing is in `looks/classic`, one file for each family of windows.
class CZavuVisualManager : public CZavuWinXPThemeManager {
    DECLARE_DYNCREATE(CZavuVisualManager)

public:
    enum ButtonState { kStateNormal = 0, kStatePressed = 1, kStateHighlighted = 2 };
    enum ElementState { kElementPressed = 0x1, kElementHot = 0x40, kElementFocused = 0x800 };

    /// A temporary look only draws for who made it; any other becomes the current one if there is none.
    explicit CZavuVisualManager(BOOL temporary = FALSE);
    ~CZavuVisualManager() override;

    /// The current look, made when there is none. Ask each time: the look may change between two calls.
    static CZavuVisualManager* GetInstance();
    /// Replaces the look and redraws all windows. Null is the classic look; a class that is no look changes nothing.
    static void SetManagerClass(CRuntimeClass* look);
    /// Windows that are told of a new look with ROVA_CHANGEVISUALMANAGER, and redrawn.
    static void AddWindow(HWND window);
    static void RemoveWindow(HWND window);
    /// Flat captions and grippers of bars.
    void SetBarLookFlag(BOOL on);

    // ---- the system's colours and styles ----

    /// The global colours have changed: makes the look's own from them.
    virtual void OnUpdateSystemColors();
    virtual BOOL IsWinXPThemeInUse();
    /// Translucent frames, which this system does not have.
    virtual BOOL IsDwmCompositionEnabled();
    virtual BOOL IsCustomFrameBorders();
    virtual BOOL IsOwnerDrawFrameBorder();
    virtual BOOL IsOwnerDrawDialogBackground();
    /// For a program's own look and controls; the library doesn't ask.
    virtual BOOL IsDefaultWinXPColors();
    /// `m_bExtendedLook`. For a program's own look and controls, as the one before.
    virtual BOOL IsExtendedLookEnabled();

    // ---- colours shared by many windows ----

    virtual COLORREF GetHighlightFillColor(CWnd* window, BOOL focused);
    virtual COLORREF GetHighlightFillTextColor(CWnd* window, BOOL focused);
    virtual COLORREF GetSelectionFrameColor(CWnd* window);
    virtual HBRUSH GetWindowBackgroundBrush(CWnd* window);
    virtual COLORREF GetWindowForegroundColor(CWnd* window);
    virtual COLORREF GetAlternateRowColor(CWnd* window);
    virtual COLORREF GetAlternateRowTextColor(CWnd* window);
    virtual COLORREF GetNeutralGrayColor(CWnd* window);
    virtual BOOL IsNeutralGrayUsed(CWnd* window);
    virtual void OnFillLightArea(CDC* dc, CWnd* window, CRect rect);
    /// For a program's own look and controls, which agree on what it is. The library's looks answer null.
    virtual CObject* GetWindowExtraObject(CWnd* window);

    // ---- bars ----

    /// An empty `clip` means the whole bar.
    virtual void OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient);
    /// Leaves the client area in `rect`.
    virtual void OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect);
    /// `horizontalBar`: the bar lies, its gripper stands.
    virtual void OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar);
    /// `horizontalBar`: the bar lies, the line stands.
    virtual void OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar);
    /// Answers the colour of the text.
    virtual COLORREF OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption, CRect buttons);
    virtual void OnDrawBarCaptionText(CDC* dc, CZavuBaseControlBar* bar, BOOL active, const CString& text, CRect rect);
    /// Answers the colour of the text.
    virtual COLORREF OnFillInactiveCaption(CDC* dc, CRect rect);
    virtual COLORREF GetActiveCaptionGradientColor(BOOL pressed);
    virtual int GetDockingBarCaptionExtraHeight();
    virtual BOOL IsDockingCaptionUpperCase();
    virtual BOOL IsLargeCaptionFont();
    /// `image` is a sign of `CZavuMenuImages`; -1: the button knows.
    virtual void OnDrawCaptionButton(CDC* dc, CZavuCaptionButton* captionButton, BOOL active, BOOL horizontal,
                                     BOOL maximized, BOOL disabled, int image);
    virtual CSize GetButtonExtraBorder();
    virtual CSize GetCaptionButtonExtraBorder();
    virtual void OnDrawDockingBarScrollButton(CDC* dc, CZavuDockingBarScrollButton* scrollButton);
    virtual void OnDrawSlider(CDC* dc, CZavuSlider* slider, CRect rect, BOOL autoHide);
    virtual void OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd* appBar, CRect border, CRect borderSizes);
    virtual void OnDrawAppBarCaption(CDC* dc, CZavuAppBarWnd* appBar, CRect caption, const CString& text);
    /// `lineColor` may be null.
    virtual CBrush* GetBarSeparatorBrush(CWnd* bar, COLORREF* lineColor);
    /// Fills with the brush of `GetBarSeparatorBrush`, under a line of the colour that goes with it.
    virtual void OnFillBarWithSeparator(CDC* dc, CWnd* window, CRect rect);

    // ---- auto-hide buttons ----

    virtual void OnFillAutoHideButton(CDC* dc, CRect rect, CZavuAutoHideButton* autoHideButton);
    virtual void OnDrawAutoHideButtonBorder(CDC* dc, CRect bounds, CRect borderSizes,
                                            CZavuAutoHideButton* autoHideButton);
    virtual COLORREF GetAutoHideButtonTextColor(CZavuAutoHideButton* autoHideButton);
    virtual COLORREF GetAutoHideButtonBorderColor(CZavuAutoHideButton* autoHideButton);
    virtual int GetAutoHideButtonMargin();
    /// Whether the strips overlap.
    virtual BOOL GetAutoHideButtonOption();

    // ---- floating frames and docking marks ----

    virtual BOOL IsMiniFrameCaptionBold(CZavuMiniFrameWnd* miniFrame);
    virtual COLORREF OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame, BOOL active);
    virtual void OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* miniFrame, CRect border, CRect borderSizes);
    virtual void OnDrawFloatingToolbarBorder(CDC* dc, CWnd* toolbar, CRect border, CRect borderSizes);
    /// 1: markers with hard edges; 2: with soft ones, which need layered windows.
    virtual int GetSmartDockingTheme();
    virtual void GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor);
    virtual COLORREF GetSmartDockingHighlightColor();
    virtual UINT GetSmartDockingMarkerMaskId(BOOL large);
    virtual COLORREF GetShadowWindowColor();
    /// `color`: the colour of the shadow. -1 is its own default.
    virtual int GetFrameShadowParam(BOOL color);

    // ---- the caption bar ----

    virtual void OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, COLORREF borderColor,
                                            BOOL flat);
    virtual void OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect);
    virtual COLORREF GetCaptionBarTextColor(CZavuCaptionBar* captionBar);
    virtual int GetCaptionBarMargin();
    virtual COLORREF OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                            BOOL highlighted, BOOL disabled, BOOL hasDropDown, BOOL isCloseButton);
    virtual void OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                              BOOL highlighted, BOOL disabled, BOOL hasDropDown, BOOL isCloseButton);
    virtual void OnDrawCaptionBarCloseButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                             BOOL highlighted, COLORREF textColor);

    // ---- the outlook bar ----

    virtual void OnDrawOutlookBarFrame(CDC* dc, CRect rect);
    virtual void OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor);
    virtual BOOL IsOutlookBarSplitterVisible(CZavuOutlookWnd* outlookBar);
    virtual int GetOutlookBarSplitterSize();
    virtual void OnDrawOutlookBarSplitter(CDC* dc, CRect rect);
    virtual void OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed, COLORREF& textColor);
    virtual void OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed);

    // ---- popup menus ----

    virtual void OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect);
    /// What the shadow covers is kept in the two bitmaps.
    virtual void OnDrawMenuShadow(CDC* dc, CRect client, CRect exclude, int depth, int minBrightness, int maxBrightness,
                                  CBitmap* savedBottom, CBitmap* savedRight, BOOL isRTL);
    virtual CRect GetPopupMenuBorders();
    virtual int GetPopupMenuBorderSize();
    virtual BOOL GetPopupMenuCustomFrame();
    /// Between a menu and the one that it opens.
    virtual int GetSubMenuOffset();
    virtual COLORREF OnDrawMenuLabel(CDC* dc, CRect rect);
    virtual void OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active);
    virtual void OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags);
    /// Flags 1 and 3: dots in the lower or the upper corner. Any other: a row of them in the middle.
    virtual void OnDrawResizeGripper(CDC* dc, CRect rect, int resizeFlags, COLORREF color);
    virtual void OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted, BOOL pressed,
                                        BOOL disabled);
    virtual void OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style, BOOL highlighted);
    virtual int GetShowAllMenuItemHeight(CDC* dc, CSize defaultSize);
    virtual void OnDrawShowAllMenuItem(CDC* dc, CRect rect, int state);

    // ---- menu items ----

    /// The ground of the whole item under the mouse.
    virtual void OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, COLORREF& textColor);
    virtual BOOL IsHighlightWholeMenuItem();
    virtual COLORREF GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* menuButton);
    virtual COLORREF GetMenuItemTextColor(CZavuToolbarMenuButton* menuButton, BOOL highlighted, BOOL disabled);
    /// Marks a run of rarely used items.
    virtual void OnDrawMenuItemHighlight(CDC* dc, CRect rect);
    virtual void OnDrawMenuImageRectBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state);
    virtual int GetMenuImageMargin();
    virtual BOOL IsOwnerDrawMenuCheck();
    virtual void OnDrawMenuCheck(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted, BOOL radio);
    virtual void OnDrawMenuSplitLine(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted,
                                     BOOL disabled);
    virtual CSize GetMenuImageSize(BOOL pinned);
    /// The pin of a list's row.
    virtual void OnDrawMenuArrow(CDC* dc, CRect rect, BOOL pinned, BOOL dark, BOOL highlighted, BOOL pressed,
                                 BOOL disabled);
    virtual COLORREF OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected);
    virtual void OnDrawMenuArrowOnCustomizeList(CDC* dc, CRect rect, BOOL selected);

    // ---- toolbar buttons and their pictures ----

    virtual void OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state);
    virtual void OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state);
    /// The line before the arrow; `horizontalBar`: it stands.
    virtual void OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect arrow, int state,
                                        BOOL horizontalBar);
    /// A colour set of `CZavuMenuImages`.
    virtual int GetMenuButtonArrowColorSet(CZavuToolbarMenuButton* menuButton, BOOL highlighted, UINT styleBits,
                                           BOOL disabled);
    virtual COLORREF GetToolbarButtonTextColor(CZavuToolbarButton* button, int state);
    virtual BOOL IsButtonImageEnabled(CZavuToolbarButton* button, int state);
    virtual BOOL IsOffsetPressedButton();
    virtual COLORREF GetToolbarImageShadowColor();
    /// Pictures of controls, tabs and panes are shown in grey.
    virtual BOOL GetImageDrawStateOption();
    /// How much larger than they are pictures should be shown; the library doesn't ask.
    virtual double GetImageScale();
    virtual COLORREF GetImageFaceColor();
    virtual COLORREF GetDisabledTextColor();
    virtual COLORREF GetPromptTextColor();
    virtual BOOL IsToolbarRoundShape(CZavuToolBar* toolbar);
    /// Buttons under the mouse have one colour, not a gradient. The library doesn't ask.
    virtual BOOL IsToolbarLookFlat();
    /// Fields on a toolbar get their colours from the button that they belong to.
    virtual BOOL IsToolbarCtlColorHandled();
    virtual int GetToolbarSeparatorWidth();
    virtual void OnFillCustomizeMenuButton(CDC* dc, CZavuToolbarButton* button, CRect rect, int state);
    virtual BOOL IsPropertySheetThemed();

    // ---- tabs ----

    virtual BOOL OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd);
    virtual void OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd);
    virtual void OnDrawTabsAreaBorder(CDC* dc, CZavuBaseTabWnd* tabWnd, CRect rect, COLORREF frameColor, CPen* pen);
    virtual void OnDrawTabsBorderLine(CDC* dc, CZavuBaseTabWnd* tabWnd, BOOL vertical, CRect rect, CBrush* brush,
                                      CPen* pen);
    virtual void OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd);
    virtual void OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active, CZavuBaseTabWnd* tabWnd);
    virtual void OnDrawTabContent(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd,
                                  COLORREF textColor);
    /// CLR_NONE: the tab window's own.
    virtual COLORREF GetTabTextColor(CZavuBaseTabWnd* tabWnd, int tab, BOOL active);
    virtual BOOL IsColoredTab(CZavuBaseTabWnd* tabWnd, int tab);
    /// For an active tab without a colour of its own; CLR_NONE: none.
    virtual COLORREF GetActiveTabBackColor(CZavuBaseTabWnd* tabWnd);
    virtual BOOL IsHighlightHotTab();
    virtual BOOL IsHighlightHotTabThemed();
    virtual BOOL IsTabActiveBorderDrawn();
    /// Tabs of panes look different while their group is active: they are painted again when that changes.
    virtual BOOL IsRedrawOnTabActivation();
    virtual int GetTabExtraHeight(CZavuBaseTabWnd* tabWnd);
    virtual int GetTabStripStartOffset(CZavuBaseTabWnd* tabWnd);
    virtual int GetTabsAreaIndent(CZavuBaseTabWnd* tabWnd);
    virtual void GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor,
                                   COLORREF& highlightColor, COLORREF& faceColor, COLORREF& darkShadowColor,
                                   COLORREF& lightColor, CBrush*& face, CBrush*& darkShadow);
    /// A colour set of `CZavuMenuImages`; -1: the tab window chooses.
    virtual int GetTabButtonStyle(CZavuBaseTabWnd* tabWnd, CZavuTabButton* tabButton);
    virtual void OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, int glyph, BOOL highlighted,
                                 BOOL pressed, BOOL disabled);
    virtual void OnDrawTabCloseButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, BOOL highlighted, BOOL pressed,
                                      BOOL disabled);
    virtual void OnDrawTabScrollButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, BOOL second, BOOL highlighted,
                                       BOOL pressed, BOOL disabled);
    virtual void OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd);
    virtual void OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                                       CZavuBaseTabWnd* tabWnd);
    virtual void OnDrawTabResizeBar(CDC* dc, CZavuBaseTabWnd* tabWnd, CRect bar, int thickness, CRect marker);
    virtual COLORREF GetTabResizeBarColor(CZavuBaseTabWnd* tabWnd);
    /// -1: the tab window's own.
    virtual int GetMDITabsDefaultBorderWidth();
    /// The width of a border; -1: 2.
    virtual int GetDockingTabsStyle(BOOL flag);
    /// The tabs of docked panes have a frame round the shown pane.
    virtual BOOL GetDockingTabsOption();
    virtual BOOL OnEraseMDIClientArea(CDC* dc, CRect rect);

    // ---- the tasks pane ----

    virtual void OnFillTasksPaneBackground(CDC* dc, CRect rect);
    virtual void OnDrawTasksPaneFrame(CDC* dc, CRect rect);
    virtual void OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special);
    virtual void OnDrawTasksGroupAreaBorder(CDC* dc, CRect rect, BOOL special, BOOL noTitle);
    virtual void OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                         BOOL canCollapse);
    virtual void OnDrawTasksGroupIcon(CDC* dc, CZavuTasksPaneGroup* group, int horzOffset, BOOL highlighted,
                                      BOOL pressed, BOOL canCollapse);
    virtual void OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted, BOOL selected);
    virtual void OnDrawTasksPaneFocusRect(CDC* dc, CRect rect);
    virtual void OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted);

    // ---- borders and grounds of controls ----

    /// Paints the bar that the control lies on. FALSE when it lies on something else. `clip` may be null.
    virtual BOOL OnFillControlParentBackground(CWnd* control, CDC* dc, const CRect* clip);
    /// The frame inside a control's edges, two pixels wide.
    virtual void OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL onGlass);
    /// Draws into the window's frame by itself.
    virtual void OnDrawControlBorderNC(CWnd* window);
    /// The same in the system's colours.
    virtual void OnDrawControlBorderSys(CDC* dc, CRect rect, CWnd* window, BOOL onGlass);
    virtual void OnDrawControlBorderSysNC(CWnd* window);
    virtual void OnDrawControlBorderRaised(CDC* dc, CWnd* window, CRect rect);
    virtual void OnDrawControlBorderThin(CDC* dc, CWnd* window, CRect rect);
    virtual void OnFillControlFace(CDC* dc, CWnd* window, CRect rect);
    virtual int OnDrawControlText(CDC* dc, const CString& text, CRect rect, UINT format, int glowSize,
                                  COLORREF textColor);

    // ---- buttons ----

    virtual BOOL OnDrawPushButtonThemed(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState);
    /// TRUE: the look has drawn the whole frame.
    virtual BOOL OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor);
    virtual BOOL IsPushButtonFocusRectDrawn(CZavuButtonState* button);
    virtual BOOL IsEmbossDisabledButtonText();
    virtual CSize GetCheckRadioDefaultSize();
    virtual void OnDrawCheckBox(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled);
    /// `check`: 0 off, 1 on, 2 neither.
    virtual void OnDrawCheckBoxEx(CDC* dc, CRect rect, int check, BOOL highlighted, BOOL pressed, BOOL enabled);
    virtual void OnDrawRadioButton(CDC* dc, CRect rect, BOOL checked, BOOL highlighted, BOOL pressed, BOOL enabled);
    virtual void OnDrawGroupBox(CDC* dc, CZavuControlState* group, CRect rect, const CString& caption);
    /// Whether etched lines are drawn by the next operation.
    virtual BOOL IsStaticControlThemed(CZavuStatic* control);
    virtual void OnDrawControlFrameExtra(CDC* dc, CZavuStatic* control, CRect rect, BOOL horizontal);
    virtual COLORREF GetStaticTextColor();
    virtual BOOL OnFillPushButtonInterior(CDC* dc, CRect rect, CZavuButtonState* button);
    virtual BOOL OnDrawPushButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState = 0);
    virtual COLORREF GetPushButtonTextColor(CZavuButtonState* button);
    /// `button` may be null.
    virtual COLORREF GetLinkButtonTextColor(CWnd* button, BOOL hot);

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
    virtual COLORREF GetCalculatorDisplayTextColor();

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
    virtual BOOL OnDrawComboBoxText(CDC* dc, CZavuComboBox* comboBox);
    virtual void OnDrawEditBorder(CDC* dc, CRect rect, BOOL disabled, BOOL highlighted,
                                  CZavuToolbarEditBoxButton* editButton);
    virtual HBRUSH GetToolbarComboEditColors(CZavuToolbarComboBoxButton* comboButton, COLORREF& textColor,
                                             COLORREF& backColor);
    virtual BOOL OnDrawComboDropButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted);
    virtual BOOL OnDrawComboBorderThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted);

    // ---- dates ----

    virtual void OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                          CZavuDateTimeCtrl* dateTimeCtrl);
    virtual void GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors);

    // ---- lists, trees and headers ----

    virtual COLORREF OnFillListBox(CDC* dc, CZavuListBox* listBox, CRect rect);
    /// CLR_NONE: the list's own text colour, and nothing was filled.
    virtual COLORREF OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect, BOOL highlighted,
                                       BOOL selected);
    virtual HBRUSH GetListControlFillBrush(CZavuListCtrl* listCtrl);
    virtual COLORREF GetListControlFillColor(CZavuListCtrl* listCtrl);
    virtual COLORREF GetListControlTextColor(CZavuListCtrl* listCtrl);
    /// Of an item, or of the whole tree with three times FALSE. CLR_NONE: the tree's own.
    virtual COLORREF GetTreeControlFillColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled);
    virtual COLORREF GetTreeControlTextColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled);
    virtual COLORREF GetTreeControlLineColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled);
    virtual void OnFillHeaderCtrlBackground(CZavuHeaderState* header, CDC* dc, CRect rect);
    /// Moves `rect` for the content of a pressed item.
    virtual void OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed, BOOL highlighted);
    virtual COLORREF GetHeaderCtrlTextColor(CZavuHeaderState* header, BOOL pressed, BOOL highlighted);
    virtual void OnDrawHeaderCtrlSortArrow(CZavuHeaderState* header, CDC* dc, CRect rect, BOOL up);
    void DrawSortArrow(CDC* dc, CRect rect, BOOL ascending, BOOL inHeader = TRUE);
    virtual void OnDrawGridExpandBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor);
    virtual COLORREF OnFillGridListSelection(CDC* dc, const CZavuListItemState* item, CZavuListState* control,
                                             CRect rect, BOOL selected);
    virtual COLORREF GetGridListFaceColor(CZavuListState* control);
    virtual COLORREF GetGridListLineColor(CZavuListState* control);
    virtual COLORREF GetGridListDisabledTextColor(CZavuListState* control);
    virtual COLORREF GetGridListGroupTextColor(CZavuListState* control);
    virtual COLORREF GetGridListLinkColor(CZavuListState* control);
    /// Answers the colour of the text.
    virtual COLORREF OnFillGridListBackground(CDC* dc, CZavuListState* control, CRect rect, COLORREF& backColor);
    virtual void OnFillGridListArea(CDC* dc, CZavuListState* control, CRect rect);
    virtual COLORREF OnFillGridListCaption(CDC* dc, CZavuListState* control, CRect rect);
    virtual COLORREF OnFillGridListHeader(CDC* dc, CZavuListState* control, CRect rect);
    /// A caption with an information mark.
    virtual void OnDrawGridListCaptionFrame(CDC* dc, CZavuListState* control, CRect rect);
    virtual void OnDrawGridListComboButton(CDC* dc, CRect rect, CZavuListState* control, BOOL barColors, BOOL focused,
                                           BOOL enabled, BOOL pressed, BOOL highlighted);
    /// Answers the colour of the text.
    virtual COLORREF OnDrawGridListPushButton(CDC* dc, CRect rect, CZavuListState* control, BOOL barColors,
                                              BOOL focused, BOOL enabled, BOOL pressed, BOOL highlighted);

    // ---- status bars and progress ----

    virtual void OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style);
    virtual COLORREF GetStatusBarPaneTextColor(CWnd* statusBar, const CZavuPaneState& pane);
    virtual void OnDrawStatusBarProgress(CDC* dc, CWnd* statusBar, CRect rect, int total, int current,
                                         COLORREF barColor, COLORREF barEndColor, COLORREF textColor, BOOL showText);
    /// Every progress bar; `progressBar` is null for those outside a ribbon.
    virtual void OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar* progressBar, CRect bar, CRect chunk,
                                         BOOL infinite);

    // ---- scroll bars and sliders ----

    virtual BOOL IsOwnerDrawScrollBar();
    virtual void OnScrollBarFillBackground(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                           BOOL highlighted, BOOL pressed, BOOL first, BOOL disabled);
    virtual void OnScrollBarDrawThumb(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal, BOOL highlighted,
                                      BOOL pressed, BOOL disabled);
    virtual void OnScrollBarDrawButton(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                       BOOL highlighted, BOOL pressed, BOOL first, BOOL disabled);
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

    virtual BOOL IsOwnerDrawFrameCaption();
    virtual BOOL OnSetFrameWindowRegion(CWnd* window, CSize size);
    virtual void OnActivateApplication(CWnd* frame, BOOL active);
    virtual BOOL OnNcActivateWindow(CWnd* window, BOOL active);
    /// As the look was last told; TRUE for a window that it knows nothing of, FALSE for none.
    BOOL IsWindowActive(const CWnd* window) const;
    /// Null stands for the main window. Answers null when the frame has no ribbon.
    static CZavuRibbonBar* GetRibbonBarOfFrame(CWnd* frame);
    /// TRUE: the look has painted it. An empty `limit` means the whole frame.
    virtual BOOL OnNcPaintFrame(CWnd* window, const CObList& captionButtons, CRect limit);
    /// 0: the system's own.
    virtual CSize GetNcCaptionButtonSize(BOOL small = FALSE);
    virtual BOOL OnNcLayoutCaptionButtons(CWnd* window, const CObList& captionButtons, CRect caption);
    virtual COLORREF GetWindowTextColorFor(BOOL active, BOOL titlePart);
    virtual CFont* GetBoldFont();
    virtual BOOL OnFillDialogBackground(CDC* dc, CWnd* window, CRect rect);
    virtual CBrush* GetDialogBackgroundBrush(CWnd* window);
    virtual BOOL IsDialogBackgroundPlain();
    /// The ground of backstage pages.
    virtual void OnEraseDialogBackground(CDC* dc, CWnd* window, CRect rect);
    virtual void OnDrawDialogSizeGrip(CDC* dc, CWnd* window, CRect rect);
    virtual void OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect);
    /// `drawLine` stays TRUE where a line belongs under the header.
    virtual void OnFillPropertySheetHeader(CDC* dc, CZavuPropertySheet* sheet, CRect rect, BOOL& drawLine);
    virtual UINT GetWizardBackButtonImageId(BOOL large);

    // ---- popup windows ----

    virtual void OnFillPopupAreaBackground(CDC* dc, CRect rect);
    virtual void OnDrawPopupAreaBorder(CDC* dc, CRect rect);
    /// An outline with round corners.
    virtual void OnDrawPopupAreaCaption(CDC* dc, CRect rect, CWnd* window, int corner);
    virtual COLORREF GetPopupAreaCaptionTextColor(CWnd* window, BOOL active);
    virtual COLORREF GetPopupAreaLinkColor(CWnd* window, BOOL hot);
    /// Answers the colour of the text.
    virtual COLORREF OnErasePopupAreaButton(CDC* dc, CRect rect, CZavuButtonState* button);
    virtual void OnFillPopupAreaParentBackground(CDC* dc, CRect rect, CZavuButtonState* button);
    virtual void OnDrawPopupAreaButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button);

    // ---- items of other programs' controls, by their `ElementState` ----

    virtual void OnDrawStateFrame(CDC* dc, CObject* owner, CObject* element, CRect rect, int state, COLORREF color);
    virtual void OnDrawStateFrameAlt(CDC* dc, CObject* owner, CObject* element, CRect rect, int state, COLORREF color);
    virtual void OnFillStateRect(CDC* dc, CObject* element, CRect rect, int state, COLORREF color);
    virtual void OnDrawStateText(CDC* dc, CObject* element, const CString& text, CRect rect, int state, COLORREF color);
    /// Points down for a pressed element, else to the right.
    virtual void OnDrawStateArrow(CDC* dc, CObject* owner, CObject* element, CRect rect, int direction, COLORREF color);
    /// A double chevron.
    virtual void OnDrawStateArrowAlt(CDC* dc, CObject* element, CRect rect, int direction, COLORREF color);
    /// With the pen of the context.
    void DrawChevron(CDC* dc, int x, int y);
    /// Free for a program's own look and controls, which agree on what the values mean. TRUE: it has drawn.
    virtual BOOL OnDrawOptionalPart(DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD);

    // ---- the grid ----

    virtual BOOL GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors);
    virtual void GetGridColorTheme(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor);
    virtual void OnFillGridBackground(CDC* dc, CRect rect);
    virtual void OnDrawGridDataBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual void OnFillGridHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual BOOL OnDrawGridHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed);
    virtual BOOL IsGridHeaderItemFlat();
    virtual void OnDrawGridSortArrow(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL ascending);
    virtual void OnFillGridRowHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual BOOL OnDrawGridRowHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed);
    virtual void OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size, BOOL allSelected);
    virtual void OnFillGridSelectAllAreaBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed);
    virtual BOOL OnDrawGridSelectAllAreaBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed);
    virtual COLORREF GetGridLeftOffsetColor(CZavuGridCtrl* grid);
    virtual COLORREF OnFillGridRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected);
    virtual COLORREF OnFillGridItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected, BOOL activeItem,
                                    BOOL sortedColumn);
    virtual COLORREF GetGridItemSortedColor(CZavuGridCtrl* grid);
    virtual void OnDrawGridSelectionBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL hot);
    virtual void OnDrawGridExpandingBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor);
    virtual COLORREF OnFillGridGroupBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual BOOL IsGridGroupUnderlineDrawn();
    virtual void OnDrawGridGroupUnderline(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual COLORREF OnFillGridCaptionRow(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual CBrush* GetGridCaptionRowBrush(CZavuGridCtrl* grid);
    virtual void OnDrawGridDataBar(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual void GetGridColorScaleColors(CZavuGridCtrl* grid, COLORREF& lowColor, COLORREF& middleColor,
                                         COLORREF& highColor);
    virtual COLORREF OnFillGridGroupByBoxBackground(CDC* dc, CRect rect);
    virtual COLORREF OnFillGridGroupByBoxTitle(CDC* dc, CRect rect);
    virtual COLORREF GetGridGroupByBoxLineColor();
    virtual void OnDrawGridGroupByBoxItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect);
    virtual COLORREF OnDrawGridColumnChooserItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected);
    virtual COLORREF GetReportCtrlGroupTextColor();
    virtual COLORREF OnFillReportCtrlRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected, BOOL group);
    virtual void OnFillGridCellSolid(CZavuGridCtrl* grid, CDC* dc, CRect rect, COLORREF color);
    /// `ratio`: the share of the height that a look may draw lighter.
    virtual void OnFillGridCellSolidEx(CZavuGridCtrl* grid, CDC* dc, CRect rect, COLORREF color, double ratio);
    virtual void OnFillGridCellTwoColor(CZavuGridCtrl* grid, CDC* dc, CWnd* window, CRect rect, COLORREF firstColor,
                                        COLORREF secondColor, BOOL first);
    virtual void OnDrawGridItemButtonFrame(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed);
    /// In the font of the window, which may be null.
    virtual void OnDrawGridFilterBox(CWnd* window, CDC* dc, const ZAVU_GRID_FILTER_ELEMENT* element,
                                     const CString& text, BOOL hot);
    /// Answers the colour of the text.
    virtual COLORREF OnFillGridFilterEdit(CDC* dc, CWnd* window, CRect rect);
    virtual COLORREF GetGridHyperlinkColor(BOOL hot);

    // ---- the planner ----

    virtual DWORD GetPlannerDrawFlags();
    virtual int GetPlannerRowExtraHeight();
    virtual COLORREF GetPlannerTodayColor();
    virtual COLORREF GetPlannerSelectionColor(CZavuPlannerView* view);
    virtual COLORREF GetPlannerSeparatorColor(CZavuPlannerView* view);
    virtual COLORREF GetPlannerHourLineColor(CZavuPlannerView* view, BOOL working, BOOL hourLine);
    /// Told before a day's cell is drawn.
    virtual void SetPlannerCellFlags(BOOL isToday, BOOL selected);
    /// TRUE before the names of the days, FALSE before their cells.
    virtual void SetPlannerMonthDrawing(BOOL headerRow);
    virtual void OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView* view, CRect rect);
    virtual void OnDrawPlannerDayCaptionBorder(CDC* dc, CZavuPlannerView* view, CRect rect);
    virtual void OnDrawPlannerCaptionText(CDC* dc, CZavuPlannerView* view, CRect rect, const CString& text,
                                          COLORREF textColor, int align, BOOL highlight);
    virtual COLORREF OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                BOOL selected, BOOL noBottomLine, BOOL stacked);
    virtual void OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working);
    virtual void OnFillPlannerMonthCell(CDC* dc, CZavuPlannerView* view, CRect rect);
    virtual void OnFillPlannerAllDayArea(CDC* dc, CZavuPlannerView* view, CRect rect);
    virtual void OnDrawPlannerAllDayItemArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected);
    virtual COLORREF OnFillPlannerTimeRuler(CDC* dc, CZavuPlannerView* view, CRect rect, COLORREF& lineColor);
    virtual void OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView* view, CRect rect);
    virtual COLORREF GetAppointmentDefaultColor(CZavuPlannerView* view, BOOL selected, BOOL timed, DWORD drawFlags);
    /// The colours come in as the appointment's own, or CLR_DEFAULT.
    virtual void GetAppointmentColors(CZavuPlannerView* view, BOOL selected, BOOL timed, DWORD drawFlags,
                                      COLORREF& fillColor, COLORREF& fillColor2, COLORREF& frameColor,
                                      COLORREF& frameColor2, COLORREF& textColor);

    // ---- the ribbon: caption, tabs and categories ----

    virtual BOOL IsRibbon2010Style();
    /// The frame can also be dragged by the row of tabs.
    virtual BOOL IsRibbonSimplifiedLook();
    virtual BOOL IsRibbonTextUpperCase();
    /// Free for a program's own look; the library doesn't ask.
    virtual BOOL IsRibbonExtraFlag();
    virtual void SetMainButtonColor(COLORREF color);
    virtual void OnDrawRibbonCaption(CDC* dc, CZavuRibbonBar* ribbonBar, CRect caption, CRect textArea);
    /// The ground behind the tabs.
    virtual void OnDrawRibbonBackstageCommand(CDC* dc, CZavuRibbonBar* ribbonBar, CRect rect);
    virtual COLORREF GetRibbonBarTextColor(CZavuRibbonStatusBar* statusBar);
    virtual void OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton);
    virtual void OnDrawRibbonCaptionButton(CDC* dc, CZavuRibbonCaptionButton* captionButton);
    /// Between the quick access toolbar and what follows it in the caption, at 96 pixels an inch.
    virtual int GetRibbonQATExtraWidth();
    /// How far the ground of that toolbar goes on behind its last button.
    virtual int GetRibbonQATChevronExtra();
    virtual COLORREF OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active);
    /// Of the colours 1 to 7 of context categories; CLR_NONE for any other.
    virtual COLORREF GetRibbonContextColor(int colorIndex);
    virtual COLORREF OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption);
    virtual void OnDrawRibbonContextCategoryText(CDC* dc, CZavuRibbonContextCaption* contextCaption,
                                                 const CString& text, CRect rect, BOOL glass, BOOL maximized);
    virtual void OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect);
    virtual void OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow);
    virtual int GetRibbonCategoryPanelGap(CZavuRibbonCategory* category);
    virtual CSize GetRibbonMinimizeButtonImageSize();
    virtual void OnDrawRibbonMinimizeButtonImage(CDC* dc, CZavuBaseRibbonElement* element, BOOL secondImage);
    virtual void OnDrawRibbonKeyTip(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, const CString& text);
    virtual BOOL IsRibbonDisabledKeyTipTranslucent();

    // ---- the ribbon: panels and menus ----

    virtual COLORREF OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption);
    virtual void OnDrawRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect);
    virtual COLORREF OnFillRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect);
    virtual BOOL IsRibbonHighlightPanel();
    virtual int GetRibbonPanelSpacing();
    virtual void OnDrawRibbonLaunchButton(CDC* dc, CZavuRibbonLaunchButton* launchButton, CZavuRibbonPanel* panel);
    virtual void OnDrawRibbonDefaultPanelButton(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton);
    virtual void OnDrawRibbonDefaultPanelButtonContent(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton);
    virtual void OnFillRibbonDefaultPanelButtonCaption(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton, CRect rect,
                                                       BOOL selected, BOOL highlighted);
    virtual int GetRibbonGroupExtraSpacing();
    virtual BOOL IsRibbonGroupSeparatorDrawn();
    virtual void OnDrawRibbonGroupSeparator(CDC* dc, CRect rect);
    virtual COLORREF GetRibbonButtonsGroupTextColor(CDC* dc, CZavuRibbonButtonsGroup* group, CRect rect);
    virtual void OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator* separator, CRect rect);
    virtual COLORREF OnDrawRibbonSeparatorLine(CDC* dc, CZavuBaseRibbonElement* element, CRect rect);
    virtual int GetRibbonPopupBorderSize(CZavuPopupMenu* popupMenu);
    virtual void OnFillRibbonStatusBarPane(CDC* dc, CZavuRibbonPanelMenuBar* panelMenuBar, CRect rect);
    virtual void OnFillRibbonWindowArea(CDC* dc, CZavuRibbonPanelMenuBar* panelMenuBar, CRect rect);
    virtual void OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect);
    virtual void OnDrawRibbonMainPanelFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect);
    virtual void OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect);
    virtual COLORREF OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin);
    virtual void OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button);
    virtual BOOL IsRibbonBackstageOverlay();
    virtual void OnDrawRibbonBackstageSeparator(CDC* dc, CRect rect);
    virtual void OnDrawRibbonBackstageViewPanel(CDC* dc, CRect rect);
    virtual int GetRibbonBackstageSpacing();

    // ---- the ribbon: elements ----

    virtual COLORREF OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element);
    virtual void OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element);
    virtual COLORREF OnFillRibbonElementAsButton(CDC* dc, CZavuBaseRibbonElement* element);
    virtual void OnDrawRibbonElementAsButtonBorder(CDC* dc, CZavuBaseRibbonElement* element);
    /// A pane of the status bar.
    virtual COLORREF OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar* statusBar,
                                              CZavuBaseRibbonElement* element);
    /// For a program's own elements that look like links.
    virtual COLORREF GetRibbonButtonTextColor(CZavuBaseRibbonElement* element);
    virtual CFont* GetRibbonButtonFont();
    virtual void OnDrawRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, int glyph, CRect rect);
    virtual void OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, CRect rect);
    virtual void OnDrawDefaultRibbonImage(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted);
    virtual void OnDrawRibbonLabel(CDC* dc, CZavuRibbonLabel* label, CRect rect);
    virtual void OnDrawRibbonCheckBox(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                                      BOOL highlighted);
    virtual COLORREF GetRibbonCheckBoxDisabledTextColor(BOOL disabled);
    virtual void OnDrawRibbonRadioButton(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                                         BOOL highlighted);
    virtual COLORREF GetRibbonRadioDisabledTextColor(BOOL disabled);
    virtual COLORREF GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted, BOOL panelHighlighted,
                                                  BOOL disabled);
    virtual COLORREF GetRibbonEditTextColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted, BOOL disabled);
    virtual void OnDrawRibbonGalleryButton(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon);
    virtual void OnDrawRibbonPaletteIconGlyph(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon, int glyph, CRect rect);
    virtual void OnDrawRibbonPaletteBorder(CDC* dc, CZavuRibbonPaletteButton* gallery, CRect rect);
    virtual void OnDrawRibbonColorPaletteBox(CDC* dc, CZavuRibbonColorButton* colorButton, CZavuRibbonPaletteIcon* icon,
                                             COLORREF color, CRect rect, BOOL topEdge, BOOL bottomEdge,
                                             BOOL highlighted, BOOL checked, BOOL disabled);
    virtual void GetRibbonSliderColors(const ZAVU_RIBBON_SLIDER* slider, BOOL highlighted, BOOL pressed, BOOL disabled,
                                       COLORREF& lineColor, COLORREF& fillColor);
    virtual void OnDrawRibbonSliderButton(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect, BOOL zoomOut,
                                          BOOL highlighted, BOOL pressed, BOOL disabled);
    virtual void OnDrawRibbonSliderChannel(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect);
    virtual void OnDrawRibbonSliderThumb(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect, BOOL highlighted,
                                         BOOL pressed, BOOL disabled);
    /// Free for a program's own look and elements, like `OnDrawOptionalPart`.
    virtual void OnDrawRibbonExtraPart(DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD,
                                       DWORD);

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
    CPoint m_ptRibbonImageOffset{0, 0};  ///< added to the pictures of ribbon buttons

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
    // ---- what derived looks set ----

    const BOOL m_bTemporary;
    BOOL m_bExtendedLook = FALSE;
    BOOL m_nPopupMenuFrameStyle = FALSE;
    BOOL m_bFillAllTabs = FALSE;  ///< fills plain tabs, too, and not only coloured and slanted ones
    BOOL m_b3DTabOutline = TRUE;  ///< FALSE: all in the colour of shadows
    int m_nRibbonTabOption = 0;   ///< 0: round tabs, else square ones
    int m_nFrameShadowParam1 = -1;
    int m_nFrameShadowParam2 = -1;
    double m_dblImageScale = 1.0;
    COLORREF m_clrShadowWindow = CLR_NONE;
    COLORREF m_clrMainButton = CLR_NONE;

    // ---- what the look was told ----

    int m_nDrawingTab = -1;  ///< the tab whose content is being drawn
    BOOL m_bPlannerCellToday = FALSE;
    BOOL m_bPlannerCellSelected = FALSE;
    BOOL m_bPlannerMonthDrawing = FALSE;
    std::map<HWND, BOOL> m_mapWindowActivation;

    // ---- made from the system's colours ----

    COLORREF m_clrReportRowHighlight = 0;
    COLORREF m_clrPlannerToday = 0;  ///< of working hours
    COLORREF m_clrPlannerLine = 0;
    COLORREF m_clrHighlightFill = 0;
    COLORREF m_clrHighlightFillText = 0;
    COLORREF m_clrHighlightFillAlt = 0;  ///< of windows without the focus
    COLORREF m_clrHighlightFillTextAlt = 0;
    COLORREF m_clrBarShadow = 0;
    COLORREF m_clrBarText = 0;
    CBrush m_brBarShadow;
    CBrush m_brPlannerHatch;  ///< made when first needed

private:
    static void RedrawAll();
};
