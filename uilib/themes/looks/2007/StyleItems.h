#pragma once

#include "uilib/foundation/ToolTipParams.h"
#include "uilib/foundation/images/ControlRenderer.h"
#include "uilib/grid/view/GridColors.h"

/// Most skins have these states, in this order.
enum SkinState { kSkinNormal, kSkinHot, kSkinPressed, kSkinDisabled, kSkinStates };

inline int SkinStateOf(bool isDisabled, bool isPressed, bool isHot) {
    return isDisabled ? kSkinDisabled : isPressed ? kSkinPressed : isHot ? kSkinHot : kSkinNormal;
}

/// What a style document gives the 2007 look beyond the colours of the earlier looks. As it is made it holds nothing:
/// no pictures, and CLR_NONE wherever drawing can do without a colour.
struct CZavuStyleItems2007 {
    /// A gradient and the frame around it.
    struct Shades {
        COLORREF start = CLR_NONE;
        COLORREF finish = CLR_NONE;
        COLORREF border = CLR_NONE;
    };
    struct TextColors {
        COLORREF normal = CLR_NONE;
        COLORREF highlighted = CLR_NONE;
        COLORREF disabled = CLR_NONE;

        COLORREF Of(bool isDisabled, bool isHot) const { return isDisabled ? disabled : isHot ? highlighted : normal; }
    };
    struct FieldColors {
        COLORREF border = CLR_NONE;
        COLORREF borderHighlighted = CLR_NONE;
        COLORREF borderPressed = CLR_NONE;
        COLORREF borderDisabled = CLR_NONE;
        COLORREF selection = CLR_NONE;

        COLORREF BorderOf(bool isDisabled, bool isPressed, bool isHot) const {
            return isDisabled ? borderDisabled : isPressed ? borderPressed : isHot ? borderHighlighted : border;
        }
    };
    /// The button of a combo box: its skin, or else its colours.
    struct DropButton {
        CZavuControlRenderer skin;
        Shades normal, highlighted, pressed, disabled;

        const Shades& Of(bool isDisabled, bool isPressed, bool isHot) const {
            return isDisabled ? disabled : isPressed ? pressed : isHot ? highlighted : normal;
        }
    };
    struct Tabs {
        CZavuControlRenderer skin[2];  ///< for a strip at the top, and at the bottom
        COLORREF face = CLR_NONE, black = CLR_NONE, dark = CLR_NONE;
        COLORREF darkShadow = CLR_NONE, light = CLR_NONE, highlight = CLR_NONE;
        COLORREF textActive = CLR_NONE, textInactive = CLR_NONE, textHighlighted = CLR_NONE;
    };
    struct TaskCaption {
        Shades normal, highlighted;  ///< from dark to light
        TextColors text;
    };
    /// The corner of a grid's headers.
    struct GridCorner {
        Shades back, sign;
        COLORREF borderHighlighted = CLR_NONE;
        COLORREF borderShadow = CLR_NONE;
    };
    enum CaptionSize { kNormalCaption, kSmallCaption };

    // ---- frames; pairs are by `CaptionSize` ----

    CSize m_sizeCaptionButton[2];
    BOOL m_bCaptionTextCenter = FALSE;
    CZavuControlRenderer m_ctrlSysBtnBack[2], m_ctrlSysBtnCloseBack[2];
    CZavuToolBarImages m_imgSysBtnClose[2], m_imgSysBtnRestore[2], m_imgSysBtnMaximize[2];
    CZavuToolBarImages m_imgSysBtnMinimize[2], m_imgSysBtnHelp[2];
    COLORREF m_clrAppCaptionActiveStart = CLR_NONE, m_clrAppCaptionActiveFinish = CLR_NONE;
    COLORREF m_clrAppCaptionInactiveStart = CLR_NONE, m_clrAppCaptionInactiveFinish = CLR_NONE;
    COLORREF m_clrAppCaptionActiveText = CLR_NONE, m_clrAppCaptionInactiveText = CLR_NONE;
    COLORREF m_clrAppCaptionActiveTitleText = CLR_NONE, m_clrAppCaptionInactiveTitleText = CLR_NONE;
    CZavuControlRenderer m_ctrlMainBorder, m_ctrlMDIChildBorder, m_ctrlDialogBorder;
    CZavuControlRenderer m_ctrlMainBorderCaption, m_ctrlMainBorderAppCaption;
    COLORREF m_clrMainClientArea = CLR_NONE;
    COLORREF m_clrDlgBackground = CLR_NONE, m_clrDlgButtonsArea = CLR_NONE;

    // ---- bars ----

    CZavuToolBarImages m_imgGripper, m_imgTear;
    CZavuControlRenderer m_ctrlToolBarBtn, m_ctrlMenuBarBtn;
    TextColors m_textToolBarBtn, m_textMenuBarBtn;
    COLORREF m_clrMenuBarGradientLight = CLR_NONE, m_clrMenuBarGradientDark = CLR_NONE;
    COLORREF m_clrMenuBarGradientVertLight = CLR_NONE, m_clrMenuBarGradientVertDark = CLR_NONE;
    CZavuControlRenderer m_ctrlStatusBarBack, m_ctrlStatusBarBackExt;
    CZavuToolBarImages m_imgStatusBarPaneBorder, m_imgStatusBarSizeBox;
    COLORREF m_clrStatusBarText = CLR_NONE, m_clrStatusBarTextDisabled = CLR_NONE;
    COLORREF m_clrExtendedStatusBarTextDisabled = CLR_NONE;
    COLORREF m_clrCaptionBarText = CLR_NONE, m_clrCaptionBarTextMessage = CLR_NONE;

    // ---- menus ----

    TextColors m_textMenu;
    COLORREF m_clrSeparator1 = CLR_NONE, m_clrSeparator2 = CLR_NONE;
    COLORREF m_clrMenuGroupText = CLR_NONE;
    CZavuControlRenderer m_ctrlPopupBorder, m_ctrlPopupResizeBar;
    CZavuToolBarImages m_imgPopupResizeBarIconHV, m_imgPopupResizeBarIconHVT, m_imgPopupResizeBarIconV;
    CZavuControlRenderer m_ctrlMenuItemBack, m_ctrlMenuItemShowAll, m_ctrlMenuButtonBorder;
    CZavuControlRenderer m_ctrlMenuHighlighted[2];  ///< enabled, disabled
    CZavuControlRenderer m_ctrlMenuScrollBtn[2];    ///< at the top, at the bottom
    CZavuToolBarImages m_imgMenuItemCheck, m_imgMenuItemRadio, m_imgMenuItemPin;

    // ---- controls ----

    FieldColors m_edit, m_combo;
    DropButton m_comboBtn;
    Shades m_headerNormal, m_headerHighlighted, m_headerPressed;
    COLORREF m_clrHeaderNormalText = CLR_NONE, m_clrHeaderHighlightedText = CLR_NONE, m_clrHeaderPressedText = CLR_NONE;
    // Lying and standing; each on a frame, and elsewhere.
    CZavuControlRenderer m_ctrlScrollBarBack[2][2], m_ctrlScrollBarItem[2][2];
    CZavuControlRenderer m_ctrlScrollBarThumbBack[2][2], m_ctrlScrollBarThumbIcon[2][2];
    CZavuControlRenderer m_ctrlSliderThumb[6];  ///< pointing down, lying, up; right, standing, left
    CZavuControlRenderer m_ctrlCalculatorBtn;
    COLORREF m_clrCalculatorText = CLR_NONE, m_clrCalculatorTextExtended = CLR_NONE, m_clrCalculatorTextUser = CLR_NONE;
    COLORREF m_clrPopupGradientLight = CLR_NONE, m_clrPopupGradientDark = CLR_NONE;
    ToolTipParams m_paramsToolTip;
    BOOL m_bToolTipParams = FALSE;

    // ---- tabs and panes ----

    COLORREF m_clrTabTextActive = CLR_NONE, m_clrTabTextInactive = CLR_NONE, m_clrTabTextHighlighted = CLR_NONE;
    Tabs m_tab3D, m_tabFlat;
    COLORREF m_clrTabFlatInner[2] = {CLR_NONE, CLR_NONE};  ///< inactive, active
    COLORREF m_clrTabFlatOuter[2] = {CLR_NONE, CLR_NONE};
    TaskCaption m_taskCaption, m_taskCaptionSpecial;
    Shades m_taskAreaSpecial;
    CZavuControlRenderer m_ctrlTaskScrollBtn;
    CZavuControlRenderer m_ctrlOutlookBarBack, m_ctrlOutlookPageButton, m_ctrlOutlookSplitter;
    COLORREF m_clrOutlookPageText = CLR_NONE, m_clrOutlookPageTextHighlighted = CLR_NONE;
    COLORREF m_clrOutlookPageTextPressed = CLR_NONE, m_clrOutlookCaptionText = CLR_NONE;

    // ---- the planner and the grid ----

    COLORREF m_clrPlannerTodayCaption1Start = RGB(247, 208, 112), m_clrPlannerTodayCaption1Finish = RGB(251, 230, 148);
    COLORREF m_clrPlannerTodayCaption2Start = RGB(239, 155, 30), m_clrPlannerTodayCaption2Finish = RGB(250, 224, 139);
    COLORREF m_clrPlannerTodayBorder = RGB(238, 147, 17);
    COLORREF m_clrPlannerNcArea = CLR_NONE, m_clrPlannerNcLine = CLR_NONE, m_clrPlannerNcText = CLR_NONE;
    Shades m_gridHeader[2];  ///< at rest, pressed
    GridCorner m_gridCorner[2];
    COLORREF m_clrGridHeaderSeparator = CLR_NONE;
    COLORREF m_clrGridLeftOffset = CLR_NONE, m_clrGridGroupLine = CLR_NONE, m_clrGridGroupSubLine = CLR_NONE;
    ZAVU_GRID_COLOR_DATA m_colorsGrid;

    // ---- the ribbon: its caption, tabs and categories ----

    struct TabTextColors {
        COLORREF normal = CLR_NONE;
        COLORREF highlighted = CLR_NONE;
        COLORREF active = CLR_NONE;  ///< none: as highlighted
        COLORREF disabled = CLR_NONE;

        COLORREF Of(bool isActive, bool isHot) const {
            return active == CLR_NONE ? isActive ? highlighted : normal
                   : isActive         ? active
                   : isHot            ? highlighted
                                      : normal;
        }
    };
    /// Of the categories that come and go with what is selected.
    struct ContextCategoryStyle {
        CZavuControlRenderer ctrlCaption, ctrlBack, ctrlTab, ctrlBtnDefault;
        TabTextColors textTab;
        COLORREF clrCaptionText = CLR_NONE;
    };
    static constexpr int kContextColors = 7;

    CZavuControlRenderer m_ctrlRibbonCaptionQA;  ///< behind a quick access toolbar in the caption
    CZavuControlRenderer m_ctrlRibbonCategoryBack, m_ctrlRibbonCategoryTab, m_ctrlRibbonCategoryTabSep;
    CZavuControlRenderer m_ctrlRibbonCategoryBtnPage[2];  ///< to the left, to the right
    TabTextColors m_textRibbonCategory;
    ContextCategoryStyle m_ctxtCategory[kContextColors];  ///< from red to violet
    CZavuControlRenderer m_ctrlRibbonContextSeparator;

    // ---- the ribbon: panels and menus ----

    CZavuControlRenderer m_ctrlRibbonPanelBack_T, m_ctrlRibbonPanelBack_B;
    CZavuControlRenderer m_ctrlRibbonContextPanelBack_T, m_ctrlRibbonContextPanelBack_B;
    CZavuControlRenderer m_ctrlRibbonPanelQAT;  ///< behind a quick access toolbar under the ribbon
    TextColors m_textRibbonPanel, m_textRibbonPanelCaption;
    TextColors m_textRibbonContextPanel, m_textRibbonContextPanelCaption;
    CZavuToolBarImages m_imgRibbonPanelSeparator;
    CZavuControlRenderer m_ctrlRibbonMainPanel, m_ctrlRibbonMainPanelBorder, m_ctrlRibbonBtnMainPanel;
    COLORREF m_clrRibbonMainPanelBkgnd = CLR_NONE;
    CZavuControlRenderer m_ctrlRibbonBorderQAT, m_ctrlRibbonBorderFloaty, m_ctrlRibbonBorderPanel;
    CZavuControlRenderer m_ctrlRibbonKeyTip;
    COLORREF m_clrRibbonKeyTipText = CLR_NONE, m_clrRibbonKeyTipTextDisabled = CLR_NONE;

    // ---- the ribbon: buttons, some of which other controls borrow ----

    CZavuControlRenderer m_ctrlRibbonBtnMain;
    CZavuControlRenderer m_ctrlRibbonBtnGroup_S, m_ctrlRibbonBtnGroup_F, m_ctrlRibbonBtnGroup_M, m_ctrlRibbonBtnGroup_L;
    // These have a part for the command and one for the menu.
    CZavuControlRenderer m_ctrlRibbonBtnGroupMenu_F[2], m_ctrlRibbonBtnGroupMenu_M[2], m_ctrlRibbonBtnGroupMenu_L[2];
    CZavuControlRenderer m_ctrlRibbonBtnMenu_H[2], m_ctrlRibbonBtnMenu_V[2];
    CZavuControlRenderer m_ctrlRibbonBtnNormal[2];  ///< small, big
    CZavuControlRenderer m_ctrlRibbonBtnLaunch;
    CZavuToolBarImages m_imgRibbonBtnLaunchIcon;
    // Of a collapsed panel.
    CZavuControlRenderer m_ctrlRibbonBtnDefault, m_ctrlRibbonBtnDefaultIcon;
    CZavuControlRenderer m_ctrlRibbonBtnDefaultQAT, m_ctrlRibbonBtnDefaultQATIcon;
    CZavuToolBarImages m_imgRibbonBtnDefaultImage;  ///< enabled, disabled
    CZavuControlRenderer m_ctrlRibbonBtnCheck, m_ctrlRibbonBtnRadio, m_ctrlRibbonBtnPush, m_ctrlRibbonBtnGroup;
    CZavuControlRenderer m_ctrlRibbonBtnPalette[3];  ///< up, down, menu
    TextColors m_textRibbonBtn;
    COLORREF m_clrRibbonEdit = CLR_NONE, m_clrRibbonEditHighlighted = CLR_NONE;
    COLORREF m_clrRibbonEditPressed = CLR_NONE, m_clrRibbonEditDisabled = CLR_NONE;
    FieldColors m_ribbonEdit;
    DropButton m_ribbonComboBtn;
    COLORREF m_clrRibbonHyperlinkInactive = CLR_NONE, m_clrRibbonHyperlinkActive = CLR_NONE;

    // ---- the ribbon's status bar ----

    CZavuControlRenderer m_ctrlRibbonBtnStatusPane;
    CZavuControlRenderer m_ctrlRibbonSliderThumb[6];  ///< as those of other sliders
    CZavuControlRenderer m_ctrlRibbonSliderBtnPlus, m_ctrlRibbonSliderBtnMinus;
    COLORREF m_clrRibbonStatusbarHyperlinkInactive = CLR_NONE, m_clrRibbonStatusbarHyperlinkActive = CLR_NONE;
    // Lying, standing.
    CZavuControlRenderer m_ctrlRibbonProgressBack[2], m_ctrlRibbonProgressNormal[2], m_ctrlRibbonProgressNormalExt[2];
    CZavuControlRenderer m_ctrlRibbonProgressInfinity[2];
};
