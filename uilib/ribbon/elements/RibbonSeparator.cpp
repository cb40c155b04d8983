/*
 * Draws the line between ribbon elements and gives it a row in the list of commands. One flag
 * holds the direction; copies take it over, and being added to a parent menu makes the line
 * horizontal. Drawing has three cases: a copy in the quick access toolbar, a plain line, and a
 * line between menu rows that starts beside the images.
 */
#include "uilib/ribbon/elements/RibbonSeparator.h"

#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonCommandsListBox.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonSeparator, CZavuBaseRibbonElement)

CSize CZavuRibbonSeparator::GetRegularSize(CDC*) {
    return {Scaled(4), Scaled(4)};
}

void CZavuRibbonSeparator::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyFrom(source);
    const auto* const separator = dynamic_cast<const CZavuRibbonSeparator*>(&source);
    // A source that is no separator makes this one vertical; the old direction is not kept.
    bIsHorz = separator && separator->bIsHorz;
}

int CZavuRibbonSeparator::AddToListBox(CZavuRibbonCommandsListBox* list, BOOL) {
    return list->AddElement(this, u" " + list->GetSeparatorText());
}

void CZavuRibbonSeparator::OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL, BOOL) {
    line.left += textOffset;
    DrawTextOnList(dc, text, line);
}

void CZavuRibbonSeparator::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CPoint center = rect.CenterPoint();
    if (bQuickAccessCopy) {
        look->OnDrawRibbonSeparatorEx(dc, this,
                                      {center.x - 1, rect.top + Scaled(3), center.x + 1, rect.bottom - Scaled(3)});
        return;
    }
    auto* const bar = dynamic_cast<CZavuBaseControlBar*>(GetParentWnd());
    // The calls below need a control bar, so under another kind of window nothing is drawn.
    if (!bar) {
        return;
    }
    // One pixel thick; a standing line stops short of both ends.
    CRect line = bIsHorz ? CRect(rect.left, center.y, rect.right, center.y + 1)
                         : CRect(center.x, rect.top + Scaled(5), center.x + 1, rect.bottom - Scaled(5));
    if (!bMenuItemLook || !pParentMenu) {
        look->OnDrawSeparator(dc, bar, line, !bIsHorz);
        return;
    }
    // It leaves the column of images free.
    line.left += CZavuToolBar::GetMenuImageSize().cx + 2 * look->GetMenuImageMargin() + Scaled(2);
    const CZavuScopedValue hasColumn(pParentMenu->bPaletteItems, FALSE);
    look->OnDrawSeparator(dc, bar, line, !bIsHorz);
}
