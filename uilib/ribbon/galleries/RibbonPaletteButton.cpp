/*
 * Shows numbered items as a scrolling gallery in the ribbon, or as a plain button with a
 * drop-down; IsButtonMode decides which, for size, layout, drawing and hit tests alike. Groups are
 * recorded as names and start indexes, and CreateIcons turns them into elements when they are
 * needed. Adding or clearing items empties arIcons, so that the list is built anew.
 * OnAfterChangeRect works out rows and columns, and RepositionIcons places the items according to
 * nScrollRow. A chosen item goes to SelectItem, which keeps it under the command's ID, where the
 * next opening of the drop-down finds it.
 */
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"

#include <algorithm>

#include "platform/windows/accessibility/Accessible.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonLabel.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/galleries/res/resource.h"
#include "uilib/ribbon/keys/ChosenElement.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNCREATE(CZavuRibbonPaletteButton, CZavuRibbonButton)

namespace {

// Scroll up, scroll down and more, which CreateIcons puts at the end of arIcons in this order.
// Layout and menu count on that.
constexpr int kSideButtons = 3;
constexpr CSize kNoSize(0, 0);

/// Where the border of a gallery lies.
CRect BorderOf(CRect place) {
    using Element = CZavuBaseRibbonElement;
    place.DeflateRect(Element::Scaled(1), Element::Scaled(3));
    place.right -= Element::Scaled(2);
    return place;
}

}  // namespace

CZavuRibbonPaletteButton::CZavuRibbonPaletteButton() {
    bIsDefaultCommand = FALSE;
}

CZavuRibbonPaletteButton::CZavuRibbonPaletteButton(UINT id, LPCTSTR text, int smallImage, int largeImage)
    : CZavuRibbonButton(id, text, smallImage, largeImage) {
    bIsDefaultCommand = FALSE;
}

CZavuRibbonPaletteButton::~CZavuRibbonPaletteButton() = default;

void CZavuRibbonPaletteButton::OnGone() {
    CZavuRibbonButton::OnGone();
    windows::Life::LeaveAll(arIcons);
}

// ---- items ----

void CZavuRibbonPaletteButton::Clear() {
    // Otherwise the next opening would select an index that belonged to the former items.
    mapSelectedItems.erase(GetID());
    arIcons.clear();
    arGroupNames.clear();
    arGroupStarts.clear();
    arToolTips.clear();
    imagesItems.Clear();
    nScrollRow = nMaxScrollRow = nIcons = 0;
    RequestLayout();
}

void CZavuRibbonPaletteButton::SetItemSize(CSize size) {
    imagesItems.SetImageSize(size);
    RequestLayout();
}

void CZavuRibbonPaletteButton::AddGroup(LPCTSTR name, int count) {
    // Without images there is nothing to draw unless the items are owner-drawn, so the flag has to
    // be set before a group is added; otherwise the group is dropped.
    if (!bOwnerDrawItems) {
        return;
    }
    arGroupNames.emplace_back(name);
    // The count so far is the index of the group's first item: groups of 5 and 3 start at 0 and 5,
    // and nIcons ends at 8.
    arGroupStarts.push_back(nIcons);
    nIcons += count;
    arIcons.clear();
    RequestLayout();
}

void CZavuRibbonPaletteButton::AddGroup(LPCTSTR name, const CZavuToolBarImages& images) {
    // Taken before nIcons grows. The first images decide the item size for the whole gallery.
    const bool isFirst = nIcons == 0;
    if (isFirst) {
        imagesItems.SetImageSize(images.GetImageSize());
    }
    arGroupNames.emplace_back(name);
    arGroupStarts.push_back(nIcons);
    for (int image = 0; image < images.GetCount(); ++image) {
        imagesItems.AddPicture(images.GetPicture(image));
    }
    // The factor leads from the scale of the images to that of the screen: images made for 100 %
    // grow by 1.5 on a screen at 150 %.
    if (isFirst) {
        // Not before, as it needs pictures; later ones follow it.
        imagesItems.SmoothResize(GlobalData().GetDPIScale() / images.GetScale());
    }
    nIcons += images.GetCount();
    arIcons.clear();
    RequestLayout();
}

void CZavuRibbonPaletteButton::SetItemToolTip(int index, LPCTSTR text) {
    const auto place = static_cast<std::size_t>(index);
    // Items have to be added before their tooltips; an index outside them is ignored. The cast of
    // a negative index above does no harm, as it is not used then.
    if (index >= 0 && index < nIcons) {
        // Grows as far as this item and never shrinks; GetIconToolTip gives an empty text for
        // items past the end.
        arToolTips.resize(std::max(arToolTips.size(), place + 1));
        arToolTips[place] = text;
    }
}

void CZavuRibbonPaletteButton::AddSubItem(std::unique_ptr<CZavuBaseRibbonElement> item, int index, BOOL above) {
    // Set here because the item is handed over in the next step.
    item->bGalleryItem = above;
    CZavuRibbonButton::AddSubItem(std::move(item), index);
}

// Builds captions, items and side buttons in the order they are shown, unless the list is already
// there. Groups starting at 0 and 5 with 8 items give a caption, items 0 to 4, a caption, items 5
// to 7 and three buttons, 13 elements in all. A place in arIcons is therefore no item index;
// nIndex of the icon is.
void CZavuRibbonPaletteButton::CreateIcons() {
    if (!arIcons.empty()) {
        return;
    }
    std::size_t group = 0;
    for (int index = 0; index < nIcons; ++index) {
        // Moves to the next group once its start is reached, so arGroupStarts has to be in rising
        // order.
        if (group < arGroupStarts.size() && arGroupStarts[group] == index) {
            const CString& name = arGroupNames[group++];
            auto caption = std::make_unique<CZavuRibbonLabel>(name);
            // Not by `SetText`, which takes blanks away.
            caption->strText = name.IsEmpty() ? name : u"   " + name;
            caption->bMenuCaption = TRUE;
            caption->dwData = reinterpret_cast<DWORD_PTR>(caption.get());
            arIcons.push_back(std::move(caption));
        }
        arIcons.push_back(std::make_unique<CZavuRibbonPaletteIcon>(this, index));
        arIcons.back()->bChecked = index == nSelected;
    }
    for (const int button :
         {CZavuRibbonPaletteIcon::kScrollUp, CZavuRibbonPaletteIcon::kScrollDown, CZavuRibbonPaletteIcon::kMore}) {
        arIcons.push_back(std::make_unique<CZavuRibbonPaletteIcon>(this, button));
    }
    // Icons made late have missed the earlier calls that set the parents, so they get the
    // gallery's hosts here.
    for (const auto& icon : arIcons) {
        icon->Attach(GetHosts());
    }
}

CZavuRibbonPaletteIcon* CZavuRibbonPaletteButton::GetMoreButton() const {
    // Relies on the more button being the last one created.
    return arIcons.empty() ? nullptr : dynamic_cast<CZavuRibbonPaletteIcon*>(arIcons.back().get());
}

void CZavuRibbonPaletteButton::GetMenuItems(CZavuRibbonElements& items) {
    CreateIcons();
    for (const auto& item : arSubItems) {
        items.push_back(item.get());
    }
    // The side buttons belong to the gallery in the ribbon and are left out. The sum avoids size()
    // - kSideButtons, which would wrap around for a shorter list.
    for (std::size_t index = 0; index + kSideButtons < arIcons.size(); ++index) {
        items.push_back(arIcons[index].get());
    }
}

void CZavuRibbonPaletteButton::RedrawIcons() {
    // With the drop-down open its menu bar is redrawn as a whole, and the icons in the ribbon are
    // left alone.
    const CZavuBaseRibbonElement* const opener = GetDroppedDown();
    if (opener && opener->pPopupMenu) {
        opener->pPopupMenu->GetMenuBar()->RedrawWindow();
        return;
    }
    for (auto* const icon : PointersTo(arIcons)) {
        icon->Redraw();
    }
}

// ---- the selection ----

int CZavuRibbonPaletteButton::GetChosenItem(UINT id) {
    const auto chosen = mapSelectedItems.find(id);
    return chosen == mapSelectedItems.end() ? -1 : chosen->second;
}

void CZavuRibbonPaletteButton::SelectItem(int index) {
    nSelected = index;
    // Kept by command ID, so OnShowPopupMenu can select the item again; -1 counts as no choice
    // there.
    mapSelectedItems[GetID()] = index;
    for (const auto& element : arIcons) {
        if (auto* const icon = dynamic_cast<CZavuRibbonPaletteIcon*>(element.get())) {
            // Side buttons are never checked, and captions have dropped out by the cast.
            icon->bChecked = icon->IsItem() && icon->nIndex == index;
        }
    }
    Redraw();
}

void CZavuRibbonPaletteButton::OnClickPaletteIcon(CZavuRibbonPaletteIcon* icon) {
    if (icon->nIndex == CZavuRibbonPaletteIcon::kMore) {
        return;
    }
    if (!icon->IsItem()) {
        const int step = icon->nIndex == CZavuRibbonPaletteIcon::kScrollDown ? 1 : -1;
        // A step past either end leaves the row where it is.
        nScrollRow = std::clamp(nScrollRow + step, 0, nMaxScrollRow);
        RepositionIcons();
        Redraw();
        return;
    }
    const int index = icon->nIndex;
    SelectItem(index);
    // An empty rectangle means that the item is not in view. Its row is scrolled to the top as far
    // as possible: item 17 in 5 columns is in row 3, and with nMaxScrollRow 2 the gallery stops at
    // row 2. In button mode nColumns is 0, which would also break the division.
    if (icon->rect.IsRectEmpty() && nColumns > 0) {
        nScrollRow = std::min(index / nColumns, nMaxScrollRow);
        RepositionIcons();
        Redraw();
    }
    // The gallery that this one is a copy of shows the same.
    if (auto* const original = dynamic_cast<CZavuRibbonPaletteButton*>(pOriginal.Get())) {
        original->SelectItem(index);
    }
}

CString CZavuRibbonPaletteButton::GetIconToolTip(const CZavuRibbonPaletteIcon* icon) const {
    if (icon->nIndex == CZavuRibbonPaletteIcon::kMore) {
        return LibraryString(IDS_ZAVU_GALLERY_MORE);
    }
    if (icon->IsItem()) {
        const auto index = static_cast<std::size_t>(icon->nIndex);
        return index < arToolTips.size() ? arToolTips[index] : CString();
    }
    CString text;
    if (nRows == 1) {
        text.Format(LibraryString(IDS_ZAVU_GALLERY_ROW), nScrollRow + 1, nMaxScrollRow + nRows);
    } else {
        // Rows count from 1 for the reader: nScrollRow 2 with 3 rows shown and nMaxScrollRow 4
        // gives the numbers 3, 5 and 7.
        text.Format(LibraryString(IDS_ZAVU_GALLERY_ROWS), nScrollRow + 1, nScrollRow + nRows, nMaxScrollRow + nRows);
    }
    return text;
}

CString CZavuRibbonPaletteButton::GetIconDescription(const CZavuRibbonPaletteIcon* icon) const {
    return icon->IsItem() ? CString() : GetDescription();
}

// ---- gallery or button ----

BOOL CZavuRibbonPaletteButton::IsButtonMode() const {
    // One of these is enough. A gallery without items counts as a button too, so there is
    // something to draw and click.
    return bQuickAccessCopy || bToolbarRow || bButtonMode || bReducedToButton || bSearchResult || pParentGroup ||
           nIcons == 0 || bMenuMode || IsMenuMode();
}

BOOL CZavuRibbonPaletteButton::HasLargeMode() const {
    return !bMenuMode && (!bButtonMode || CZavuRibbonButton::HasLargeMode());
}

BOOL CZavuRibbonPaletteButton::HasMenu() const {
    return nIcons > 0 && !IsBackstageMode();
}

void CZavuRibbonPaletteButton::SetInitialMode(BOOL oneRow) {
    CZavuRibbonButton::SetInitialMode(oneRow);
    // Just noted here: GetRegularSize first has to find out from the item height whether the icons
    // are small.
    bResetColumns = TRUE;
    bReducedToButton = FALSE;
}

BOOL CZavuRibbonPaletteButton::CanReduceWidth() const {
    return !bButtonMode && !bMenuMode && !bReducedToButton;
}

// Each call takes one column away. At the fewest columns, or at once with small icons, the gallery
// turns into a button, and CanReduceWidth then refuses further steps.
void CZavuRibbonPaletteButton::ReduceWidth() {
    if (bSmallIcons || nIconsInRow <= kFewestIconsInRow) {
        bReducedToButton = TRUE;
    } else {
        --nIconsInRow;
    }
}

// ---- sizes ----

CSize CZavuRibbonPaletteButton::GetIconSize() const {
    return bOwnerDrawItems || imagesItems.GetCount() > 0 ? imagesItems.GetImageSize() : kNoSize;
}

CSize CZavuRibbonPaletteButton::GetCellSize() const {
    return GetItemSize() + CSize(2 * GetItemMargin(), 2 * GetItemMargin());
}

CSize CZavuRibbonPaletteButton::GetRegularSize(CDC* dc) {
    constexpr int kSmallestSmallImage = 16;
    const CSize item = GetItemSize();
    const int smallHeight = pParentCategory ? pParentCategory->GetImageSize(FALSE).cy : Scaled(kSmallestSmallImage);
    // Small means at most one and a half times the small image: with 16 pixels the limit is 24, so
    // an item of 22 is small and one of 32 is not.
    bSmallIcons = smallHeight * 3 / 2 >= item.cy;
    // The exchange uses the flag up even when the icons are small; the columns then stay as they
    // were.
    if (std::exchange(bResetColumns, FALSE) && !bSmallIcons) {
        // The popup of a panel is as small as can be; that of a whole category has the ribbon's width.
        nIconsInRow = pParentMenu && !pParentMenu->GetCategory() ? kFewestIconsInRow : kMostIconsInRow;
    }
    constexpr int kFewestRows = 3;
    const CSize large = pParentCategory ? pParentCategory->GetImageSize(TRUE) : kNoSize;
    // Items of 16 beside large images of 32 give 4 rows, and there are never fewer than 3. The
    // test keeps an item height of 0 out of the division.
    const int rows = item.cy > 0 ? std::max<int>(kFewestRows, large.cy * 2 / item.cy) : kFewestRows;
    // Just small icons are stacked in several rows; larger ones get the height of a single row.
    const int height = bSmallIcons ? rows * item.cy + Scaled(6) : item.cy + Scaled(18);
    if (IsButtonMode()) {
        CSize size = CZavuRibbonButton::GetRegularSize(dc);
        if (bReducedToButton) {
            // With more room it is a gallery again, and the ribbon as high as before.
            size.cy = std::max<int>(size.cy, height);
        }
        return size;
    }
    CreateIcons();
    // Small icons are counted without the margin that GetCellSize adds, so fewer than nIconsInRow
    // may fit once the layout divides by the cell.
    const int cellWidth = bSmallIcons ? item.cx : GetCellSize().cx;
    return {cellWidth * nIconsInRow + GetTextOffset() + Scaled(12), height};
}

CSize CZavuRibbonPaletteButton::GetCompactSize(CDC* dc) {
    return IsButtonMode() ? CZavuRibbonButton::GetCompactSize(dc) : CZavuRibbonButton::GetRegularSize(dc);
}

// ---- places in the ribbon ----

void CZavuRibbonPaletteButton::OnAfterChangeRect(CDC* dc) {
    CZavuRibbonButton::OnAfterChangeRect(dc);
    // The loop over the side buttons below needs at least three elements in arIcons.
    CreateIcons();
    nScrollRow = nMaxScrollRow = nColumns = nRows = 0;
    const CSize cell = GetCellSize();
    // An item size of zero has to be caught before the divisions by the cell. The empty rectangles
    // keep the icons from being hit while the plain button is shown.
    if (IsButtonMode() || GetItemSize() == kNoSize || rect.IsRectEmpty()) {
        for (const auto& icon : arIcons) {
            icon->rect.SetRectEmpty();
        }
        return;
    }
    const int buttonsWidth = GetTextOffset() + Scaled(6);
    nColumns = (rect.Width() - buttonsWidth) / cell.cx;
    nRows = (rect.Height() - 2 * GetItemMargin()) / cell.cy;
    if (nColumns > 0) {
        // Rounded up to whole rows: 20 items in 6 columns need 4 rows, and with 2 in view there
        // are 2 steps to scroll.
        nMaxScrollRow = std::max((nIcons + nColumns - 1) / nColumns - nRows, 0);
    }
    RepositionIcons();

    const CRect border = BorderOf(rect);
    int y = border.top;
    // The side buttons share the height of the border from top to bottom, and the last one takes
    // what the division leaves: 50 pixels become 16, 16 and 18.
    for (std::size_t index = arIcons.size() - kSideButtons; index < arIcons.size(); ++index) {
        const int bottom = index + 1 == arIcons.size() ? border.bottom : y + border.Height() / kSideButtons;
        arIcons[index]->rect = CRect(border.right - buttonsWidth, y, border.right, bottom);
        arIcons[index]->OnAfterChangeRect(dc);
        y = bottom;
    }
}

void CZavuRibbonPaletteButton::RepositionIcons() {
    const CSize cell = GetCellSize();
    CRect area = rect;
    area.DeflateRect(0, GetItemMargin());
    // Height that is left over beside whole rows is split evenly above and below.
    area.top += std::max<int>((area.Height() - cell.cy * nRows) / 2, 0);
    int row = 0;
    int column = 0;
    // Captions are skipped and take up no cell, so in the ribbon the groups run on without a
    // break.
    for (const auto& element : arIcons) {
        auto* const icon = dynamic_cast<CZavuRibbonPaletteIcon*>(element.get());
        if (!icon) {
            continue;
        }
        icon->bFirstColumn = icon->bLastColumn = icon->bFirstRow = icon->bLastRow = FALSE;
        if (!icon->IsItem()) {
            // The scroll buttons are disabled at their end of the rows, so this has to run after
            // every change of nScrollRow.
            icon->bDisabled = bDisabled || (icon->nIndex == CZavuRibbonPaletteIcon::kScrollUp && nScrollRow == 0) ||
                              (icon->nIndex == CZavuRibbonPaletteIcon::kScrollDown && nScrollRow >= nMaxScrollRow);
            continue;
        }
        // Item 14 in 6 columns is in row 2, column 2; with nScrollRow 1 it appears in the second
        // row in view.
        const int shownRow = row - nScrollRow;
        if (shownRow < 0 || shownRow >= nRows || nColumns == 0) {
            // An empty rectangle marks the item as out of view; HitTest and OnClickPaletteIcon go
            // by it.
            icon->rect.SetRectEmpty();
        } else {
            icon->rect = CRect(CPoint(area.left + cell.cx * column + Scaled(2), area.top + shownRow * cell.cy), cell);
            icon->bFirstColumn = column == 0;
            icon->bLastColumn = column + 1 == nColumns;
            icon->bFirstRow = shownRow == 0;
            icon->bLastRow = shownRow + 1 == nRows;
        }
        // After the rectangle has been set, and for hidden items too.
        icon->UpdateCheckRect();
        if (++column >= nColumns) {
            column = 0;
            ++row;
        }
    }
}

// ---- drawing ----

void CZavuRibbonPaletteButton::OnDraw(CDC* dc) {
    if (IsButtonMode()) {
        CZavuRibbonButton::OnDraw(dc);
        return;
    }
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager::GetInstance()->OnDrawRibbonPaletteBorder(dc, this, BorderOf(rect));
    // The images are prepared once around the whole loop, as the icons may draw from them through
    // OnDrawPalette. EndDrawImage may follow just a preparation that worked.
    const BOOL isPrepared = imagesItems.GetCount() > 0 && imagesItems.PrepareDrawImage(GetIconSize());
    for (const auto& icon : arIcons) {
        icon->OnDraw(dc);
    }
    if (isPrepared) {
        imagesItems.EndDrawImage();
    }
}

void CZavuRibbonPaletteButton::OnDrawPalette(CDC* dc, CRect place, int image, CZavuRibbonPaletteIcon*, COLORREF) {
    // Owner-drawn items are left to a derived class, as the colour button does it.
    if (!bOwnerDrawItems) {
        place.DeflateRect(GetItemMargin(), GetItemMargin());
        imagesItems.Draw(dc, place.left, place.top, image, FALSE, IsDisabled());
    }
}

// ---- the drop-down ----

void CZavuRibbonPaletteButton::OnShowPopupMenu() {
    CZavuBaseRibbonElement::OnShowPopupMenu();
    CWnd* const window = GetParentWnd();
    if (!window || !window->m_hWnd) {
        return;
    }
    CreateIcons();
    // Brings back the choice stored for this command before the popup is built.
    if (const int chosen = GetChosenItem(GetID()); chosen >= 0) {
        SelectItem(chosen);
    }
    const bool isMirrored = (window->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    const BOOL isButton = IsButtonMode();
    CRect place = rect;
    window->ClientToScreen(&place);
    // In a mirrored window the drop-down starts at the right edge.
    CPoint at(isMirrored ? place.right : place.left, place.bottom);
    if (IsMenuMode()) {
        // As a row of a menu it opens to the side, not below.
        at = CPoint(isMirrored ? place.left : place.right, place.top);
    } else if (!isButton) {
        // The drop-down covers the gallery.
        at.y = place.top + Scaled(3);
    }
    constexpr int kColumnsOfButton = 4;
    constexpr int kColumnsOfSmallIcons = 10;
    int columns = isButton ? kColumnsOfButton : nIconsInRow;
    // A number set by the program wins, then 10 for small icons. Otherwise a button gets 4 columns
    // and a gallery as many as it has in the ribbon, but no fewer than 4.
    columns = nPanelColumns > 0 ? nPanelColumns : bSmallIcons ? kColumnsOfSmallIcons : std::max(columns, 4);

    auto* const popup = new CZavuRibbonPanelMenu(this);
    popup->wndRibbonBar.bShowAsMenu = TRUE;
    popup->wndRibbonBar.SetPreferredSize(columns * GetCellSize().cx, 0);
    // For a gallery the more button counts as the opener, and GetDroppedDown asks it first;
    // RedrawIcons finds the popup that way.
    CZavuBaseRibbonElement* const opener = isButton ? this : static_cast<CZavuBaseRibbonElement*>(GetMoreButton());
    popup->SetParentRibbonElement(opener);
    CZavuRibbonBar* const bar = GetRibbonBar();
    popup->Create(bar && bar->m_hWnd ? bar : window, at.x, at.y, nullptr);
    bPopupNotified = FALSE;
}

BOOL CZavuRibbonPaletteButton::OnKeyTip(BOOL) {
    return CZavuRibbonButton::OnKeyTip(TRUE);
}

CRect CZavuRibbonPaletteButton::GetKeyTipRect(CDC* dc, BOOL menu) {
    if (IsButtonMode()) {
        return CZavuRibbonButton::GetKeyTipRect(dc, menu);
    }
    const CSize size = GetKeyTipText(dc);
    if (size == kNoSize || rect.IsRectEmpty()) {
        return {0, 0, 0, 0};
    }
    // The key tip hangs on the more button, or on the lower right corner while that button has no
    // place.
    const CZavuRibbonPaletteIcon* const more = GetMoreButton();
    return more && !more->rect.IsRectEmpty()
               ? CRect(CPoint(more->rect.CenterPoint().x, more->rect.bottom - Scaled(3)), size)
               : CRect(CPoint(rect.right - size.cx / 2, rect.bottom - size.cy / 2), size);
}

// ---- its parts ----

namespace {

template <class Answer>
CZavuBaseRibbonElement* FirstOf(const CZavuOwnRibbonElements& icons, Answer answer) {
    // Asks in the order of arIcons and stops at the first answer that is not null.
    for (const auto& icon : icons) {
        if (CZavuBaseRibbonElement* const found = answer(*icon)) {
            return found;
        }
    }
    return nullptr;
}

}  // namespace

CZavuBaseRibbonElement* CZavuRibbonPaletteButton::HitTest(CPoint point) {
    if (IsButtonMode()) {
        return CZavuRibbonButton::HitTest(point);
    }
    // The icon is returned, not the gallery. Icons out of view have empty rectangles, which
    // contain no point.
    return IsDisabled() ? nullptr : FirstOf(arIcons, [point](CZavuBaseRibbonElement& icon) {
        return icon.rect.PtInRect(point) ? &icon : nullptr;
    });
}

CZavuBaseRibbonElement* CZavuRibbonPaletteButton::GetPressed() {
    return IsButtonMode() ? CZavuRibbonButton::GetPressed()
                          : FirstOf(arIcons, [](CZavuBaseRibbonElement& icon) { return icon.GetPressed(); });
}

CZavuBaseRibbonElement* CZavuRibbonPaletteButton::GetDroppedDown() {
    CZavuRibbonPaletteIcon* const more = GetMoreButton();
    return more && more->IsDroppedDown() ? more : CZavuRibbonButton::GetDroppedDown();
}

CZavuBaseRibbonElement* CZavuRibbonPaletteButton::GetHighlighted() {
    return IsButtonMode() ? CZavuRibbonButton::GetHighlighted()
                          : FirstOf(arIcons, [](CZavuBaseRibbonElement& icon) { return icon.GetHighlighted(); });
}

void CZavuRibbonPaletteButton::GetVisibleElements(CZavuRibbonElements& elements) {
    if (IsButtonMode()) {
        CZavuRibbonButton::GetVisibleElements(elements);
        return;
    }
    for (const auto& icon : arIcons) {
        icon->GetVisibleElements(elements);
    }
}

void CZavuRibbonPaletteButton::SetParentRibbonBar(CZavuRibbonBar* bar) {
    CZavuRibbonButton::SetParentRibbonBar(bar);
    // The icons are no sub-items, so the gallery has to pass its parents on to them itself.
    for (const auto& icon : arIcons) {
        icon->SetParentRibbonBar(bar);
    }
}

void CZavuRibbonPaletteButton::SetParentCategory(CZavuRibbonCategory* category) {
    CZavuRibbonButton::SetParentCategory(category);
    for (const auto& icon : arIcons) {
        icon->SetParentCategory(category);
    }
}

void CZavuRibbonPaletteButton::SetParentMenu(CZavuRibbonPanelMenuBar* menu) {
    CZavuRibbonButton::SetParentMenu(menu);
    for (const auto& icon : arIcons) {
        icon->SetParentMenu(menu);
    }
}

void CZavuRibbonPaletteButton::OnRTLChanged(BOOL rightToLeft) {
    CZavuRibbonButton::OnRTLChanged(rightToLeft);
    imagesItems.Mirror();
}

void CZavuRibbonPaletteButton::OnSetFocus(BOOL focused) {
    // The more button shows and reports the focus for the whole gallery; before the icons exist
    // nothing happens.
    if (CZavuRibbonPaletteIcon* const more = GetMoreButton()) {
        more->bFocused = focused;
        more->Redraw();
        if (focused) {
            ReportChosen(*more);
        }
    }
}

void CZavuRibbonPaletteButton::OnEnable(BOOL enabled) {
    for (const auto& icon : arIcons) {
        icon->bDisabled = !enabled;
    }
    // Enabling has switched on both scroll buttons; this disables the one that is at its end
    // again.
    if (enabled && !IsButtonMode() && !rect.IsRectEmpty()) {
        RepositionIcons();
    }
}

// ---- copies and screen readers ----

void CZavuRibbonPaletteButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    const auto* const gallery = dynamic_cast<const CZavuRibbonPaletteButton*>(&source);
    if (!gallery) {
        return;
    }
    // Emptied so that CreateIcons below does not keep icons of the former items.
    arIcons.clear();
    gallery->imagesItems.CopyTo(imagesItems);
    bSmallIcons = gallery->bSmallIcons;
    nSelected = gallery->nSelected;
    bButtonMode = gallery->bButtonMode;
    nPanelColumns = gallery->nPanelColumns;
    nIconsInRow = gallery->nIconsInRow;
    bOwnerDrawItems = gallery->bOwnerDrawItems;
    bDrawItemFrame = gallery->bDrawItemFrame;
    bItemCheckBoxes = gallery->bItemCheckBoxes;
    nIcons = gallery->nIcons;
    arGroupNames = gallery->arGroupNames;
    arGroupStarts = gallery->arGroupStarts;
    arToolTips = gallery->arToolTips;
    // After the counts, groups and selection, all of which it reads.
    CreateIcons();
    // The check boxes are matched by place, which holds just for lists of the same length. If the
    // source has not created its icons yet, none are taken over.
    for (std::size_t index = 0; bItemCheckBoxes && arIcons.size() == gallery->arIcons.size() && index < arIcons.size();
         ++index) {
        auto* const icon = dynamic_cast<CZavuRibbonPaletteIcon*>(arIcons[index].get());
        const auto* const other = dynamic_cast<const CZavuRibbonPaletteIcon*>(gallery->arIcons[index].get());
        if (icon && other) {
            icon->bItemChecked = other->bItemChecked;
        }
    }
}

BOOL CZavuRibbonPaletteButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButton::SetACCData(parent, data);
    data.role = ROLE_SYSTEM_BUTTONDROPDOWNGRID;
    return TRUE;
}
