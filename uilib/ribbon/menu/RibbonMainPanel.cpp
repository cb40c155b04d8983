/*
 * Lays out, draws and searches the application menu or the command column of the backstage view.
 * One list, arElements, holds the commands, then the element on the right, the bottom row and last
 * the search results; the counters mark where each group ends. RecalcWidths measures through
 * Reposition, which places column, right element and bottom row in that order, as each needs the
 * extent of the one before. A search appends copies to the list and runs Reposition again inside
 * the unchanged outline.
 */
#include "uilib/ribbon/menu/RibbonMainPanel.h"

#include <algorithm>
#include <set>

#include "platform/base/text/Ampersands.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/menu/RibbonRecentFilesList.h"
#include "uilib/ribbon/menu/RibbonSearchBox.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNCREATE(CZavuRibbonMainPanel, CZavuRibbonPanel)

namespace {

/// In the backstage view, a command that acts at once; the others show a page.
bool IsPlainBackstageCommand(const CZavuBaseRibbonElement& element) {
    return element.IsBackstageMode() && !element.HasSubItems();
}

/// On both sides of such a command, before it is scaled.
constexpr int kBackstageMargin = 6;

// An element without room has an empty rectangle, so this also keeps it from being drawn.
bool Meets(const CRect& first, const CRect& second) {
    CRect common;
    return common.IntersectRect(&first, &second) != FALSE;
}

}  // namespace

CZavuRibbonMainPanel::CZavuRibbonMainPanel() {
    bMenuMode = TRUE;
}

// ---- its elements ----

int CZavuRibbonMainPanel::GetCommandCount() const {
    // Also the index just behind the last command. Of 12 elements with 2 at the bottom, 3 search
    // results and one on the right, 6 are commands.
    return std::max(0, GetCount() - nBottomElements - nSearchResults - (pElemOnRight ? 1 : 0));
}

void CZavuRibbonMainPanel::Add(std::unique_ptr<CZavuBaseRibbonElement> element) {
    // Goes behind the last command but before the right element, the bottom row and the results,
    // so that the groups stay in order.
    Insert(std::move(element), GetCommandCount());
}

BOOL CZavuRibbonMainPanel::InsertSeparator(int index) {
    return index >= 0 && Insert(std::make_unique<CZavuRibbonSeparator>(TRUE), index);
}

void CZavuRibbonMainPanel::SetRightElement(std::unique_ptr<CZavuBaseRibbonElement> element, int width) {
    if (pElemOnRight) {
        arElements.erase(arElements.begin() + GetIndex(pElemOnRight));
    }
    // Counted before pElemOnRight is set, since GetCommandCount takes one off for it. With 3
    // commands and 2 elements at the bottom this gives 3; afterwards it would give 2 and put the
    // element before the last command.
    const int place = GetCommandCount();
    pElemOnRight = element.get();
    Insert(std::move(element), place);
    nRightWidth = width;
}

void CZavuRibbonMainPanel::AddToBottom(std::unique_ptr<CZavuBaseRibbonElement> element) {
    auto* const searchBox = dynamic_cast<CZavuRibbonSearchBox*>(element.get());
    // Only the first search box is remembered; a further one is laid out like any other element of
    // the row.
    if (searchBox && !pSearchBox) {
        pSearchBox = searchBox;
    }
    // The new element goes before the results, and the counter rises only after that, so both
    // groups stay whole.
    Insert(std::move(element), GetCount() - nSearchResults);
    ++nBottomElements;
}

void CZavuRibbonMainPanel::RemoveAll() {
    // The counters describe the list and have to go with it, or the next Add would compute a wrong
    // place.
    nBottomElements = 0;
    nSearchResults = 0;
    CZavuRibbonPanel::RemoveAll();
}

void CZavuRibbonMainPanel::CopyFrom(const CZavuRibbonPanel& source) {
    CZavuRibbonPanel::CopyFrom(source);
    const auto& panel = static_cast<const CZavuRibbonMainPanel&>(source);
    nBottomElements = panel.nBottomElements;
    nTopOffset = panel.nTopOffset;
    pMainButton = panel.pMainButton;
    nMinCommandWidth = panel.nMinCommandWidth;
    bSearchEnabledOnly = panel.bSearchEnabledOnly;
    nRightWidth = panel.nRightWidth;
    // Pointers into the source's list are of no use here. The index there finds the matching
    // element in this panel's own list, which is why the base has to copy the elements first.
    pElemOnRight = panel.pElemOnRight ? GetElement(panel.GetIndex(panel.pElemOnRight)) : nullptr;
    pSearchBox =
        panel.pSearchBox ? dynamic_cast<CZavuRibbonSearchBox*>(GetElement(panel.GetIndex(panel.pSearchBox))) : nullptr;
    // It is filled anew when it is laid out.
    if (auto* const files = dynamic_cast<CZavuRibbonRecentFilesList*>(pElemOnRight.Get())) {
        files->RemoveAll();
    }
}

// ---- layout ----

void CZavuRibbonMainPanel::RecalcWidths(CDC* dc, int /*height*/) {
    if (pSearchBox) {
        pSearchBox->SetEditText(CString());
    }
    arWidths.clear();
    nWidthIndex = 0;
    constexpr int kAnySize = 32767;
    {
        // While this is set, Reposition neither cuts nor scrolls nor moves child windows: it only
        // finds out how much room is wanted. There is one width, so arWidths gets a single entry.
        const CZavuScopedValue measuring(bInWidthCalc, TRUE);
        Reposition(dc, CRect(0, 0, kAnySize, kAnySize));
    }
    arWidths.push_back(nContentWidth);
    bKeepGeometry = FALSE;
}

void CZavuRibbonMainPanel::Reposition(CDC* dc, const CRect& place) {
    const bool isBackstage = IsBackstageViewPanel();
    // With bKeepGeometry set, the outline from the last full layout stays, and only the elements
    // within it are placed anew.
    if (!bKeepGeometry) {
        rectMenuElements = place - CPoint(nScrollOffsetHorz, 0);
        if (!isBackstage) {
            rectMenuElements.DeflateRect(nHorzMargin, nVertMargin);
            rectMenuElements.top += nTopOffset;
        }
    }
    int bottom = RepositionColumn(dc, place);
    if (pElemOnRight && !bSearchMode) {
        RepositionRightElement(dc);
    }
    // Undoes what RepositionColumn added: with y at 200 and a margin of 2 it set the edge at 203
    // below the top, and 203 - 2 - 1 is 200 again. If the right element has pushed the edge to
    // 303, the result is 300.
    if (!isBackstage) {
        // What stands beside the commands may be higher than they are.
        bottom = std::max<int>(bottom, rectMenuElements.bottom - place.top - nVertMargin - 1);
    }
    // Without a bottom row, one line of text is left free in its place.
    if (nBottomElements == 0) {
        bottom += GlobalData().nTextHeightHorz;
    } else if (!bSearchMode) {
        // RepositionBottom gives a coordinate of the window, whereas bottom counts from the top of
        // the place.
        bottom = RepositionBottom(dc, place) - place.top;
    }
    if (!isBackstage && !bInWidthCalc) {
        // A bottom of 650 with a margin of 2 in a place 600 high lacks 52, and all of that comes
        // off the command area. With the geometry kept, rectMenuElements is already the shortened
        // one, so cutting again would shrink it twice.
        if (const int missing = bottom + nVertMargin - place.Height(); missing > 0 && !bKeepGeometry) {
            CutFromBelow(missing);
            bottom -= missing;
        }
        if (!bSearchMode) {
            // Comes after the cut, as it needs the final lower edge of the commands. During a
            // search the commands are hidden and there is nothing to scroll.
            ScrollCommands(place);
        }
    }
    if (!bInWidthCalc) {
        // Windows go where their elements lie: while it is only measured, that is still the ribbon.
        for (auto* const element : PointersTo(arElements)) {
            element->OnAfterChangeRect(dc);
        }
    }
    nContentHeight = bottom + nScrollOffsetVert;
    if (bKeepGeometry) {
        return;
    }
    rect = place;
    // The backstage view keeps the whole place; a menu shrinks to its content.
    if (isBackstage) {
        nContentWidth = place.Width();
        rectMenuElements.bottom = rect.bottom + GlobalData().Scale(3);
    } else {
        rect.bottom = rect.top + bottom + nVertMargin;
        rect.right = rect.left + nContentWidth + nHorzMargin;
    }
}

// Places either the commands or the search results one below the other and gives the y behind the
// last, counted from the top of the place.
int CZavuRibbonMainPanel::RepositionColumn(CDC* dc, const CRect& place) {
    const bool isBackstage = IsBackstageViewPanel();
    const int commands = GetCommandCount();
    // Results start at the top of the kept area. The scroll offset is in pixels only for the
    // backstage view; in a menu it counts commands and is applied later by ScrollCommands.
    int y = bSearchMode ? rectMenuElements.top - place.top : nTopOffset - (isBackstage ? nScrollOffsetVert : 0);
    if (bSearchMode) {
        for (int i = 0; i < commands; ++i) {
            // An empty rectangle hides a command from drawing and hit tests while the results
            // stand in its place.
            arElements[i]->rect.SetRectEmpty();
        }
    }
    const int first = bSearchMode ? GetCount() - nSearchResults : 0;
    const int end = bSearchMode ? GetCount() : commands;
    const int backstageMargin = GlobalData().Scale(kBackstageMargin);
    const int gap = isBackstage ? GlobalData().Scale(2) : 0;
    int width = nMinCommandWidth;
    for (int i = first; i < end; ++i) {
        CZavuBaseRibbonElement& element = *arElements[i];
        if (element.IsBackstageMode() && element.HasSubItems()) {
            element.nBackstagePadding = kBackstageMargin;
        }
        element.OnCalcTextSize(dc);
        element.SetLayoutFlag(TRUE);
        CSize size = element.GetSize(dc);
        // An element of no size takes no room, not even the gap.
        if (size == CSize(0, 0)) {
            element.rect.SetRectEmpty();
            continue;
        }
        const bool isPlain = IsPlainBackstageCommand(element);
        // Both margins count for the width of the column but are taken off the element itself
        // below: a size of 80 with margins of 6 asks for 92 and is placed 80 wide, 6 further in.
        size.cx += isPlain ? 2 * backstageMargin : 0;
        element.rect = CRect(CPoint(place.left + nHorzMargin - nScrollOffsetHorz, place.top + y + nVertMargin), size);
        // Results that do not fit are hidden, not scrolled. As y goes on growing, those after the
        // first hidden one are hidden too.
        if (bSearchMode && element.rect.bottom > rectMenuElements.bottom) {
            element.rect.SetRectEmpty();
        } else if (isPlain) {
            element.rect.DeflateRect(backstageMargin, 0);
        }
        width = std::max<int>(width, size.cx);
        y += size.cy + gap;
    }
    width += 2 * nHorzMargin;

    if (!bKeepGeometry) {
        rectMenuElements.right = rectMenuElements.left + width;
        if (isBackstage) {
            rectMenuElements.right += 2 * nHorzMargin;
        } else {
            rectMenuElements.bottom = place.top + y + nVertMargin;
            rectMenuElements.InflateRect(1, 1);
        }
        nContentWidth = width + 2 * nHorzMargin;
    }

    const int imageWidth = pParentCategory ? pParentCategory->GetImageSize(TRUE).cx : 0;
    // A second pass, because the common width is known only after all elements are measured. With
    // a width of 200 and margins of 6, a plain backstage command that starts 6 in gets 188 and so
    // ends 6 before the edge.
    for (int i = first; i < end; ++i) {
        CZavuBaseRibbonElement& element = *arElements[i];
        if (element.rect.IsRectEmpty()) {
            continue;
        }
        element.rect.right =
            bSearchMode ? rectMenuElements.right
                        : element.rect.left + width - (IsPlainBackstageCommand(element) ? 2 * backstageMargin : 0);
        // Separators start behind the images.
        if (imageWidth > 0 && dynamic_cast<CZavuRibbonSeparator*>(&element)) {
            element.rect.left += imageWidth + GlobalData().Scale(4);
        }
    }
    return y;
}

/// On a low screen the row at the foot stays in reach, and the commands above it scroll.
void CZavuRibbonMainPanel::CutFromBelow(int height) {
    rectMenuElements.bottom -= height;
    // The right element loses height from its lower end, while the bottom row below moves up
    // whole.
    if (pElemOnRight) {
        pElemOnRight->rect.bottom -= height;
    }
    const int end = GetCount() - nSearchResults;
    for (int i = end - nBottomElements; i < end; ++i) {
        arElements[i]->rect.OffsetRect(0, -height);
    }
}

/// Commands that have no room lie outside the window, in their order, where the keyboard finds them.
void CZavuRibbonMainPanel::ScrollCommands(const CRect& place) {
    CZavuRibbonElements commands;
    for (int i = 0; i < GetCommandCount(); ++i) {
        if (!arElements[i]->rect.IsRectEmpty()) {
            commands.push_back(arElements[i].get());
        }
    }
    bMoreBelow = FALSE;
    if (commands.empty()) {
        return;
    }
    const int top = commands.front()->rect.top;
    // In a menu the offset is the number of commands scrolled away. The clamp keeps at least the
    // last one in view.
    const int first = std::clamp(nScrollOffsetVert, 0, static_cast<int>(std::ssize(commands)) - 1);
    const int scrolledAway = commands[first]->rect.top - top;
    // Commands 20 high at 100, 120, 140, 160 and 180, a place from 90 to 200, a lower edge at 165
    // and one command scrolled away: the first moves by -30 to end at 90, just above the window.
    // The next three move by -20 to 100, 120 and 140. The last would end at 180, past 165, so it
    // moves by 20 to start at 200, just below the window.
    int distance = place.top - top - scrolledAway;
    for (int i = 0; i < std::ssize(commands); ++i) {
        CRect& own = commands[i]->rect;
        if (i == first) {
            distance = -scrolledAway;
        }
        // Only the first command that does not fit sets the new distance. Those after it keep the
        // same one and so stay in a row below the window.
        if (!bMoreBelow && i >= first && own.bottom + distance > rectMenuElements.bottom) {
            bMoreBelow = TRUE;
            distance = std::max(place.bottom, rectMenuElements.bottom) - own.top;
        }
        own.OffsetRect(0, distance);
    }
}

/// Those that have no room lie below the row at the foot.
bool CZavuRibbonMainPanel::IsInList(const CZavuBaseRibbonElement* element) const {
    // Only a list that really scrolls counts; otherwise the answer is false for every element,
    // commands included.
    const int index = bMoreBelow || nScrollOffsetVert > 0 ? GetIndex(element) : -1;
    return index >= 0 && index < GetCommandCount();
}

void CZavuRibbonMainPanel::RepositionRightElement(CDC* dc) {
    auto* const files = dynamic_cast<CZavuRibbonRecentFilesList*>(pElemOnRight.Get());
    // Filled only while empty, so that later layouts keep the buttons there are.
    if (files && files->arButtons.empty()) {
        files->FillList();
    }
    pElemOnRight->SetInitialMode(FALSE);
    pElemOnRight->OnCalcTextSize(dc);
    const CSize size = pElemOnRight->GetSize(dc);
    const int width = std::max<int>(GlobalData().Scale(nRightWidth), size.cx);
    // The command area grows to the height of a taller neighbour, and Reposition reads its bottom
    // from there.
    if (rectMenuElements.Height() < size.cy && !IsBackstageViewPanel() && !bKeepGeometry) {
        rectMenuElements.bottom = rectMenuElements.top + size.cy;
    }
    CRect& place = pElemOnRight->rect;
    place =
        CRect(rectMenuElements.right, rectMenuElements.top, rectMenuElements.right + width, rectMenuElements.bottom);
    if (!files) {
        place.DeflateRect(0, 1);
    }
    if (!bKeepGeometry) {
        // RepositionBottom aligns to this total width, so it has to run afterwards.
        nContentWidth += width;
    }
}

// Fills rows from the right edge leftwards, beginning with the last element, and gives the y below
// the last row. The search box takes the width of the commands at the left of the first row.
int CZavuRibbonMainPanel::RepositionBottom(CDC* dc, const CRect& place) {
    const int gap = GlobalData().Scale(4);
    const int extraWidth = GlobalData().Scale(3);
    const int right = place.left + nContentWidth - nHorzMargin;
    int x = right;
    int y = rectMenuElements.bottom + nVertMargin;
    int left = place.left + nHorzMargin;
    int rowHeight = 0;
    if (pSearchBox) {
        pSearchBox->OnCalcTextSize(dc);
        const int indent =
            pParentCategory
                ? std::max(0, gap - GlobalData().Scale(
                                        CZavuVisualManager::GetInstance()->GetRibbonCategoryPanelGap(pParentCategory)))
                : 0;
        const int width = rectMenuElements.Width() - indent;
        pSearchBox->SetWidth(width, FALSE);
        rowHeight = pSearchBox->GetSize(dc).cy;
        pSearchBox->rect = CRect(CPoint(rectMenuElements.left + indent, y), CSize(width, rowHeight));
        left = rectMenuElements.left + width;
    }
    const int end = GetCount() - nSearchResults;
    for (int i = end - 1; i >= end - nBottomElements; --i) {
        CZavuBaseRibbonElement& element = *arElements[i];
        if (&element == pSearchBox.Get()) {
            continue;
        }
        // Set before measuring, since the look may change the size.
        element.bButtonLook = TRUE;
        element.OnCalcTextSize(dc);
        CSize size = element.GetSize(dc);
        if (size == CSize(0, 0)) {
            element.rect.SetRectEmpty();
            continue;
        }
        size.cx += extraWidth;
        // With right at 400, left at 200 and a gap of 4, a button of 100 takes 300 to 400; the
        // next would start at 196 and so opens a new row. There the left limit goes back to the
        // margin, because the search box stands only in the first row. An element wider than a row
        // is still placed, beyond that limit.
        if (x - size.cx < left) {
            x = right;
            y += rowHeight;
            left = place.left + nHorzMargin;
            rowHeight = 0;
        }
        element.rect = CRect(CPoint(x - size.cx, y), size);
        rowHeight = std::max<int>(rowHeight, size.cy);
        x = element.rect.left - gap;
    }
    return y + rowHeight;
}

CRect CZavuRibbonMainPanel::GetMenuAreaRect() const {
    CRect area = rectMenuElements;
    if (pElemOnRight && !pElemOnRight->rect.IsRectEmpty()) {
        area.right = pElemOnRight->rect.right;
    }
    return area;
}

BOOL CZavuRibbonMainPanel::GetSubMenuLocation(CRect& place) const {
    // On FALSE the caller's rectangle is left as it was.
    if (!pElemOnRight) {
        return FALSE;
    }
    place = pElemOnRight->rect;
    place.DeflateRect(1, 1);
    const bool hasShadow = CZavuPopupMenu::bMenuShadows && !CZavuToolBar::bCustomizeMode && GlobalData().IsHighColor();
    // Room for the shadow of a submenu, so that it too stays over the right element.
    const int room = GlobalData().Scale(3) + (hasShadow ? CZavuVisualManager::GetInstance()->m_nMenuShadowDepth : 0);
    place.right -= room;
    place.bottom -= room;
    return TRUE;
}

// ---- drawing ----

void CZavuRibbonMainPanel::DoPaint(CDC* dc) {
    CRect clip;
    dc->GetClipBox(&clip);
    if (!Meets(rect, clip)) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const COLORREF formerColor = dc->GetTextColor();
    // CLR_NONE from the look means that it has no wish, and the colour of the DC stays in use.
    const COLORREF wantedColor = look->OnDrawRibbonPanel(dc, this, rect, CRect(0, 0, 0, 0));
    const COLORREF textColor = wantedColor == CLR_NONE ? formerColor : wantedColor;
    DrawMainButton(dc, GetParentWnd());

    if (IsBackstageViewPanel()) {
        look->OnFillRibbonMainPanel(dc, this, CRect(rectMenuElements.right, rect.top, rect.right, rect.bottom));
    } else {
        if (pElemOnRight) {
            look->OnDrawRibbonMainPanelRecentFrame(dc, this, pElemOnRight->rect);
        }
        look->OnFillRibbonMainPanel(dc, this, rectMenuElements);
        look->OnDrawRibbonMainPanelFrame(dc, this, GetMenuAreaRect());
    }

    for (const auto& element : arElements) {
        if (Meets(element->rect, clip)) {
            // Set again for each element, since drawing the one before may have changed it.
            dc->SetTextColor(textColor);
            element->OnDraw(dc);
        }
        CZavuBaseRibbonElement* const page = element->GetBackstageSubItem();
        // A page lies outside the rectangle of its command, so it is drawn even when the command
        // is clipped away.
        if (page && !page->rect.IsRectEmpty()) {
            page->OnDraw(dc);
        }
    }
    if (!rectWhiteArea.IsRectEmpty()) {
        ::FillRect(*dc, &rectWhiteArea, static_cast<HBRUSH>(::GetStockObject(WHITE_BRUSH)));
    }
    dc->SetTextColor(formerColor);
}

void CZavuRibbonMainPanel::OnDrawMenuBorder(CZavuRibbonPanelMenuBar* menuBar, CDC* dc) {
    if (pMainButton && pMainButton->pRibbonBar && !pMainButton->IsTabStyle()) {
        // The menu lies over part of the button. Drawing the button again here brings it to the
        // front of the border.
        DrawMainButton(dc, menuBar->GetParent());
    }
}

// The button belongs to the bar's window, so its place goes through screen coordinates into those
// of the given window. It is empty without a button, a bar or a window.
CRect CZavuRibbonMainPanel::GetMainButtonRect(CWnd* window) const {
    if (!pMainButton || !pMainButton->pRibbonBar || !window) {
        return {0, 0, 0, 0};
    }
    CRect place = pMainButton->rect;
    pMainButton->pRibbonBar->ClientToScreen(&place);
    window->ScreenToClient(&place);
    return place;
}

void CZavuRibbonMainPanel::DrawMainButton(CDC* dc, CWnd* target) {
    const CRect place = GetMainButtonRect(target);
    // A button below the commands has nothing to share with this window. An empty place also
    // covers a missing button or bar, which the lines below rely on.
    if (place.IsRectEmpty() || place.top > rectMenuElements.bottom) {
        return;
    }
    // The button draws itself at its own rectangle, so that is lent the place in this window until
    // the method returns.
    const CZavuScopedValue moved(pMainButton->rect, place);
    pMainButton->pRibbonBar->DrawApplicationButton(dc);
}

// ---- the mouse ----

CZavuBaseRibbonElement* CZavuRibbonMainPanel::MouseButtonDown(CPoint point) {
    CZavuBaseRibbonElement* const pressed = CZavuRibbonPanel::MouseButtonDown(point);
    // The press may have closed the menu and destroyed this panel. No member may be touched after
    // that.
    if (m_life.IsGone()) {
        return nullptr;
    }
    // A press on the button's picture closes the menu, as if the button itself had been pressed
    // again.
    if (GetMainButtonRect(GetParentWnd()).PtInRect(point)) {
        pMainButton->ClosePopupMenu();
        return nullptr;
    }
    return pressed;
}

// ---- search ----

void CZavuRibbonMainPanel::RemoveSearchResults() {
    // The results are the tail of the list, so taking off their number leaves the other groups
    // alone; the exchange sets the counter to 0 in the same step.
    arElements.erase(arElements.end() - std::exchange(nSearchResults, 0), arElements.end());
}

// Runs for each new text: old results go, new ones are appended, and the panel is laid out and
// drawn again. A text of fewer than two characters ends the search and brings the commands back.
void CZavuRibbonMainPanel::ShowSearchResults(const CString& text) {
    constexpr int kShortestText = 2;
    CZavuRibbonBar* const bar = pMainButton ? pMainButton->pRibbonBar.Get() : nullptr;
    if (!bar || !pParentMenuBar) {
        return;
    }
    RemoveSearchResults();
    bSearchMode = text.GetLength() >= kShortestText;
    if (bSearchMode) {
        CZavuRibbonElements found;
        bar->GetElementsByText(text, found);
        // An ID is entered only once an element has passed the other tests. A disabled copy of a
        // command therefore does not keep a usable one with the same ID out of the results.
        std::set<UINT> commands;
        for (CZavuBaseRibbonElement* const element : found) {
            const auto* const button = dynamic_cast<const CZavuRibbonButton*>(element);
            if (button && button->HasOnlyMenu()) {
                continue;  // its items are found by themselves
            }
            // A command may stand in several tabs.
            if (bar->IsSearchResultAllowed(element) && (!bSearchEnabledOnly || IsUsable(*element)) &&
                commands.insert(element->GetID()).second) {
                AddSearchResult(*element);
            }
        }
    }
    {
        CClientDC dc(bar);
        const CZavuSelectedFont font(&dc, *bar);
        // The menu keeps its size while the user types, whatever the number of results.
        const CZavuScopedValue keep(bKeepGeometry, TRUE);
        Reposition(&dc, rect);
    }
    if (nSearchResults > 0) {
        // The keys stay in the search box.
        pParentMenuBar->pointer.SetHot(GetElement(GetCount() - nSearchResults));
    }
    if (pParentMenuBar->m_hWnd) {
        pParentMenuBar->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}

bool CZavuRibbonMainPanel::IsUsable(CZavuBaseRibbonElement& element) const {
    const CZavuRibbonBar* const bar = pMainButton->pRibbonBar;
    auto* target = dynamic_cast<CFrameWnd*>(bar->GetTopLevelFrame());
    if (!target) {
        target = dynamic_cast<CFrameWnd*>(GetParentFrameOfWnd(pMainButton->pRibbonBar));
    }
    // The command state is brought up to date first, since an element on a tab that is not shown
    // may hold an old one. Without a frame to ask, the state it has is taken.
    if (target) {
        CZavuRibbonCmdUI update;
        update.m_pOther = pParentMenuBar;
        element.OnUpdateCmdUI(&update, target, TRUE);
    }
    return !element.IsDisabled();
}

void CZavuRibbonMainPanel::AddSearchResult(CZavuBaseRibbonElement& found) {
    // A copy is made because the found element stays in its own panel and has a rectangle there.
    // The class is known only at run time; CreateObject gives null for one that cannot be created
    // dynamically.
    std::unique_ptr<CZavuBaseRibbonElement> copy(
        static_cast<CZavuBaseRibbonElement*>(found.GetRuntimeClass()->CreateObject()));
    if (!copy) {
        return;
    }
    copy->bSearchResult = TRUE;
    copy->CopyFrom(found);
    copy->Attach({found.pRibbonBar, found.pParentCategory, pParentMenuBar});
    copy->SetOriginal(&found);
    // A button that shows only a picture has no text, and a list of results needs one.
    if (copy->strText.IsEmpty()) {
        copy->SetText(AsLabel(copy->strToolTip));
    }
    // Appended at the very end, with the counter raised at once, so the boundaries of the other
    // groups still hold.
    arElements.push_back(std::move(copy));
    ++nSearchResults;
}

BOOL CZavuRibbonMainPanel::OnSearchNavigateKey(UINT key) {
    // FALSE leaves the key to the search box: outside a search that is every key, during one all
    // but these three.
    if (!bSearchMode || (key != VK_UP && key != VK_DOWN && key != VK_RETURN)) {
        return FALSE;
    }
    bNavigateFromEdit = TRUE;
    const BOOL isHandled = OnKey(key);
    bNavigateFromEdit = FALSE;
    return isHandled;
}
