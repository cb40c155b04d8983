#pragma once

#include "uilib/themes/ControlState.h"
#include "uilib/themes/looks/BarKind.h"

class CZavuBaseTabWnd;
class CZavuCalculator;
class CZavuCaptionBar;
class CZavuGridCtrl;
class CZavuMiniFrameWnd;
class CZavuPlannerView;
class CZavuToolbarButton;
class CZavuToolbarComboBoxButton;

// What several looks read of the things they draw.

struct PushButtonFacts {
    bool disabled = false;
    bool focused = false;
    bool hot = false;
    bool pressed = false;  ///< the mouse button is held on it
    bool checked = false;
    bool isDefault = false;
};
/// All false for a button without a window.
PushButtonFacts FactsOf(CZavuButtonState* button);

inline bool IsLit(const CZavuButtonState* button) {
    return button && (button->IsPushed() || button->IsHighlighted());
}

inline bool HasBarColors(const CZavuListState* control) {
    return control && (control->IsDrawnByLook() || control->IsInBarColors());
}

inline bool FollowsLook(const CZavuHeaderState* header) {
    return !header || header->IsDrawnByLook();
}

/// The window, which may be null, is one of the library's that takes its ground from the look.
bool FollowsLook(const CWnd* window);
/// A dialog or a property sheet.
bool IsDialog(const CWnd* window);
bool IsPopupMenu(const CWnd* window);
/// A bar that lies in a dialog that does not follow the look.
bool HasDialogColors(const CWnd* bar);
bool HasDialogColors(const CZavuCalculator* calculator);
/// A page of the outlook bar with a picture of its own behind its buttons.
bool HasBackgroundImage(const CWnd* bar);

/// Not one that only stands for a dialog's box or for a part of the ribbon, which have frames of their own.
bool IsOnToolBar(const CZavuToolbarComboBoxButton* box);

struct ToolButtonFacts {
    UINT style = 0;
    BarKind bar = BarKind::Other;
    bool horizontal = true;
    bool hasMenu = false;
    bool menuItem = false;        ///< the button is an item of a popup menu
    bool droppedFromBar = false;  ///< its menu is open, and it is no item of a menu itself
    bool chevron = false;
    bool looksDisabled = false;
    bool isBeingCustomized = false;  ///< the user may drag it, so the mouse doesn't light it
};
/// The button may be null.
ToolButtonFacts FactsOf(const CZavuToolbarButton* button);

bool HasTabsAtTop(const CZavuBaseTabWnd* tabWnd);
/// Slanted or rounded.
bool HasSlopedTabs(const CZavuBaseTabWnd* tabWnd);
/// Sloped or coloured.
bool HasShapedTabs(const CZavuBaseTabWnd* tabWnd);

/// The tab's own colour, where a user with strong contrasts sees its text and signs on it; else CLR_NONE.
COLORREF ContrastGroundOf(const CZavuBaseTabWnd* tabWnd, int tab);

// The frame may be null.
bool HoldsToolBar(const CZavuMiniFrameWnd* miniFrame);
bool IsTasksPaneFrame(const CZavuMiniFrameWnd* miniFrame);

struct CaptionBarFacts {
    bool isMessageBar = false;
    bool hasDialogColors = false;
    COLORREF background = CLR_NONE;  ///< the program's; CLR_NONE: the look chooses
    COLORREF text = CLR_NONE;
};
/// The bar may be null.
CaptionBarFacts FactsOf(const CZavuCaptionBar* captionBar);
CaptionBarFacts CaptionBarFactsOf(const CWnd* bar);

struct GridFacts {
    bool followsLook = false;
    bool hasFocus = false;
    bool isOutsideDialog = true;
    bool looksDisabled = false;
    bool hasFullHeaderLines = true;  ///< between its columns
};
/// The grid may be null.
GridFacts FactsOf(const CZavuGridCtrl* grid);

struct PlannerFacts {
    bool isMonth = false;
    bool isDayFamily = false;  ///< the day view, or one derived from it
    bool isMulti = false;
    int left = 0;                       ///< where the view begins
    COLORREF background = CLR_DEFAULT;  ///< of its control
};
/// The view may be null.
PlannerFacts FactsOf(const CZavuPlannerView* view);
