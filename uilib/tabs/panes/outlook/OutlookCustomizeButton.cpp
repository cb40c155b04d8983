/*
 * Adds the navigation pane's commands to the menu of a customize button and gives it a face and an
 * accessible name of its own. The menu comes from the base class and is only changed here, so
 * whatever else the base puts into it stays above the added commands.
 */
#include "uilib/tabs/panes/outlook/OutlookCustomizeButton.h"

#include <algorithm>

#include "uilib/docking/CaptionButtons.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/res/resource.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNCREATE(CZavuOutlookCustomizeButton, CCustomizeButton)

CZavuPopupMenu* CZavuOutlookCustomizeButton::CreatePopupMenu() {
    // The order here is the order in the menu.
    constexpr std::pair<UINT, UINT> kItems[] = {{CZavuOutlookWnd::kShowMoreCommand, IDS_ZAVU_SHOW_MORE_BUTTONS},
                                                {CZavuOutlookWnd::kShowFewerCommand, IDS_ZAVU_SHOW_FEWER_BUTTONS},
                                                {CZavuOutlookWnd::kOptionsCommand, IDS_ZAVU_NAVIGATION_OPTIONS}};
    CZavuPopupMenu* const popup = CCustomizeButton::CreatePopupMenu();
    if (!popup) {
        return nullptr;
    }
    // This entry has to go before the items are counted: if it was the only one, the menu is then
    // empty and gets no separator at its top.
    if (HasCustomizeCommand()) {
        popup->RemoveItem(popup->GetMenuBar()->CommandToIndex(static_cast<UINT>(m_nCustomizeCommand)));
    }
    if (popup->GetMenuItemCount() > 0) {
        popup->InsertSeparator();
    }
    for (const auto& [command, text] : kItems) {
        popup->InsertItem(CZavuToolbarMenuButton(command, nullptr, -1, LibraryString(text)));
    }
    return popup;
}

BOOL CZavuOutlookCustomizeButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    const BOOL isFilled = CCustomizeButton::FillAccessibilityData(bar, data);
    // Set after the base class has filled the data, so that this name is the one that stays. A
    // text such as "Options..." is told as "Options", without the dots.
    data.name = WithoutMnemonics(LibraryString(IDS_ZAVU_NAVIGATION_OPTIONS));
    data.name.TrimRight(u'.');
    return isFilled;
}

void CZavuOutlookCustomizeButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL, BOOL, BOOL highlighted,
                                         BOOL, BOOL) {
    // While its menu is open the button stays filled as if highlighted, even when the mouse has
    // moved into the menu.
    FillInterior(dc, place, highlighted || IsDroppedDown());
    const int state = IsDroppedDown() ? kPressed : highlighted ? kHighlighted : kNormal;
    const int colorSet = CZavuMenuImages::GetSetForBackground(
        CZavuVisualManager::GetInstance()->GetToolbarButtonTextColor(this, state), FALSE);
    const CSize glyph = CZavuMenuImages::Size();
    // The two glyphs are centred as one block: in a height of 30, glyphs 9 high start at (30 - 18)
    // / 2 = 6 and 15. In a button that is too small they start at its left or top edge instead of
    // before it.
    const CPoint at(place.left + std::max<int>((place.Width() - glyph.cx) / 2, 0),
                    place.top + std::max<int>((place.Height() - 2 * glyph.cy) / 2, 0));
    CZavuMenuImages::Draw(dc, CZavuMenuImages::kMoreButtons, at, colorSet);
    CZavuMenuImages::Draw(dc, CZavuMenuImages::kArrowDown, at + CSize(0, glyph.cy), colorSet);
}
