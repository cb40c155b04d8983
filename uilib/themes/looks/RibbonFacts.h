#pragma once

#include <array>

#include "platform/app/drawing/Dc.h"

class CZavuBaseRibbonElement;
class CZavuRibbonBar;
class CZavuRibbonButton;
class CZavuRibbonContextCaption;
class CZavuRibbonTab;

// What several looks read and draw of the ribbon.

struct RibbonTabFacts {
    bool isActive = false;  ///< its category is the active one, and the panels show
    bool isHot = false;
    int color = 0;        ///< of its context; 0: none
    int compression = 0;  ///< how much of a line between the tabs is to be seen, in percent
};
RibbonTabFacts FactsOf(CZavuRibbonTab& tab, BOOL active);
/// Open at the foot. The corners are those of a closed shape too.
std::array<CPoint, 8> RibbonTabOutline(const CRect& rect);

struct RibbonButtonFacts {
    bool isHot = false;  ///< focused; or under the mouse or with its menu open, and not disabled
    bool isChecked = false;
    bool isPressed = false;  ///< pressed, or its menu is open; never for an item of a menu
    bool isMenuItem = false;
    bool isSplit = false;  ///< a command and a menu
    bool isCommandHot = false;
    bool isMenuHot = false;
};
RibbonButtonFacts FactsOf(CZavuBaseRibbonElement& element);
/// A command of the backstage view, and the view shows its page.
bool IsCommandOfShownPage(const CZavuBaseRibbonElement& element);

/// Where the tabs below the caption stand; empty when there are none.
CRect GetContextTabs(const CZavuRibbonContextCaption& caption);
/// The ground of an edit: its box without the label.
CRect GetEditBox(const CZavuRibbonButton& edit);
/// The line between a button's command and its menu, without the end point.
std::array<CPoint, 2> GetSplitLine(const CZavuRibbonButton& button);

/// The frame's icon, where the application button does not stand in for it. Narrows `textArea`.
void DrawRibbonCaptionIcon(CDC* dc, const CZavuRibbonBar& ribbonBar, const CRect& caption, CRect& textArea);
/// A sign for SC_CLOSE and its like; -1 for any other command.
int GlyphOfSysCommand(UINT sysCommand);
/// That which points out of the ribbon on that side, as the eye sees it.
int ScrollGlyph(const CDC& dc, bool isLeft);
