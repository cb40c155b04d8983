/*
 * Turns mouse and keyboard input on a ribbon panel into moves of a highlight that is kept by the
 * RibbonPointer of the parent window, not by the panel. The mouse methods pass events on and do
 * nothing where the window has no pointer. OnKey offers a key to the highlighted element first,
 * then lets FindKeyAction name a target, an activation or a finished answer. The target must
 * become hot before ActivateHot runs, because that reads the element back from the pointer.
 * ShowPopup opens the panel as a menu below an element or below the collapsed button.
 */
#include <algorithm>
#include <iterator>

#include "platform/app/drawing/Dc.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/Redraw.h"
#include "uilib/ribbon/RibbonPointer.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/keys/ChosenElement.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/PopupCorner.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/Labels.h"

namespace {

// The category is asked before the menu bar. Null means that neither leads to a ribbon, so callers
// test the result.
CZavuRibbonBar* BarOf(const CZavuRibbonPanel& panel) {
    if (panel.pParentCategory && panel.pParentCategory->pParentRibbonBar) {
        return panel.pParentCategory->pParentRibbonBar;
    }
    return panel.pParentMenuBar ? panel.pParentMenuBar->GetRibbonBar() : nullptr;
}

bool IsPaletteItem(const CZavuBaseRibbonElement* element) {
    return dynamic_cast<const CZavuRibbonPaletteIcon*>(element) != nullptr;
}

}  // namespace

// ---- the mouse: the window's pointer has it ----

RibbonPointer* CZavuRibbonPanel::GetPointer() const {
    return RibbonPointer::In(GetParentWnd());
}

void CZavuRibbonPanel::Highlight(BOOL highlight, CPoint point) {
    if (RibbonPointer* const pointer = GetPointer()) {
        // Taking the highlight away is a move to kNowhere; the point is then ignored.
        pointer->Move(highlight ? point : RibbonPointer::kNowhere);
    }
}

CZavuBaseRibbonElement* CZavuRibbonPanel::MouseButtonDown(CPoint point) {
    RibbonPointer* const pointer = GetPointer();
    return pointer ? pointer->Press(point) : nullptr;
}

void CZavuRibbonPanel::MouseButtonUp(CPoint point) {
    if (RibbonPointer* const pointer = GetPointer()) {
        pointer->Release(point);
    }
}

void CZavuRibbonPanel::CancelMode() {
    if (RibbonPointer* const pointer = GetPointer()) {
        pointer->CallOff();
    }
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetHighlighted() const {
    const RibbonPointer* const pointer = GetPointer();
    CZavuBaseRibbonElement* const hot = pointer ? pointer->GetHot() : nullptr;
    // The pointer serves the whole window and may rest on an element outside this panel, which
    // must count as no highlight here. A panel in a menu bar accepts whatever is hot.
    const bool isOwn = pParentMenuBar || HasElement(hot) || hot == &launchButton || hot == &collapsedButton;
    return hot && isOwn ? hot : nullptr;
}

// ---- the keyboard ----

void CZavuRibbonPanel::SetFocused(CZavuBaseRibbonElement* element) {
    RibbonPointer* const pointer = GetPointer();
    CZavuBaseRibbonElement* const former = GetFocused();
    // Both must match before the call is dropped: if the mouse has since led the highlight
    // elsewhere, the element that has the focus still needs to be chosen again.
    if (!pointer || (element == former && element == pointer->GetHot())) {
        return;
    }
    // The former element gives up the keys before the next is chosen. Choosing the same element
    // again leaves them with it.
    if (former && former != element) {
        GiveKeys(*former, false);
    }
    pointer->Choose(element);
}

void CZavuRibbonPanel::ChooseFirstCommand() {
    CZavuBaseRibbonElement* first = GetFirstTabStop();
    // A first tab stop that is no plain command item is passed over for the first visible one that
    // is and has a place on screen. If there is none, the highlight stays where it was.
    if (first && !first->IsPlainCommandItem()) {
        CZavuRibbonElements elements;
        GetVisibleElements(elements);
        const auto found = std::ranges::find_if(elements, [](const CZavuBaseRibbonElement* element) {
            return element->IsTabStop() && element->IsPlainCommandItem() && !element->rect.IsRectEmpty();
        });
        first = found == elements.end() ? nullptr : *found;
    }
    if (first) {
        MoveHotTo(first);
    }
}

/// What a key asks for.
struct CZavuRibbonPanel::KeyAction {
    // Becomes hot before anything is activated. Null leaves the highlight where it is.
    CZavuBaseRibbonElement* target = nullptr;
    // Applies to what is hot after the move: with a target, that element is fired; without one,
    // the element that was hot already.
    bool activates = false;
    /// TRUE or FALSE, when nothing more is to be done.
    std::optional<BOOL> answer = std::nullopt;
};

BOOL CZavuRibbonPanel::OnKey(UINT key) {
    if (arElements.empty()) {
        return FALSE;
    }
    // An element that uses the key itself ends the matter, so arrows need not leave it.
    if (GetHighlighted() && GetHighlighted()->OnNavigateKey(key)) {
        return TRUE;
    }
    const KeyAction action = FindKeyAction(key);
    if (action.answer) {
        return *action.answer;
    }
    if (action.target) {
        MoveHotTo(action.target);
    }
    // The highlight is read again because MoveHotTo may just have changed it. If it is no button,
    // the key counts as handled only when there was a target.
    if (action.activates && dynamic_cast<CZavuRibbonButton*>(GetHighlighted())) {
        ActivateHot();
        return TRUE;
    }
    return action.target != nullptr;
}

// Not a mere lookup: it may open a submenu, close this one or let an element process a letter. In
// those cases `answer` is set, so that OnKey does nothing further.
CZavuRibbonPanel::KeyAction CZavuRibbonPanel::FindKeyAction(UINT key) {
    switch (key) {
        case VK_RETURN:
        case VK_SPACE:
            return {.activates = true};
        case VK_HOME:
        case VK_END:
            // Outside a menu the empty action makes OnKey return FALSE, which leaves Home and End
            // to the caller.
            if (bMenuMode) {
                return {key == VK_HOME ? GetFirstTabStop() : GetLastTabStop()};
            }
            return {};
        case VK_RIGHT:
            // In a menu, Right opens the closed submenu of the hot button and chooses its first
            // item; OnKey then returns FALSE. Otherwise the key falls through the Left case, whose
            // test it fails, to the search for a neighbour.
            if (auto* const button = dynamic_cast<CZavuRibbonButton*>(GetHighlighted());
                bMenuMode && button && button->HasMenu() && !button->IsDroppedDown()) {
                button->OnShowPopupMenu();
                CZavuRibbonPanelMenu::ChooseFirstItem(button->pPopupMenu);
                return {.answer = FALSE};
            }
            [[fallthrough]];
        case VK_LEFT:
            // Left looks for a neighbour only when there is no submenu to leave.
            if (bMenuMode && key == VK_LEFT && LeaveSubMenu()) {
                return {.answer = TRUE};
            }
            [[fallthrough]];
        case VK_TAB:
        case VK_UP:
        case VK_DOWN:
            return {FindNextByKey(key)};
        default:
            return bMenuMode ? FindByMnemonic(key) : KeyAction{};
    }
}

/// False: the panel is not in a menu that was opened from another.
bool CZavuRibbonPanel::LeaveSubMenu() {
    if (GetHighlighted() && GetHighlighted()->IsMenuModeExempt()) {
        return false;
    }
    CZavuPopupMenu* const popup = pParentMenuBar ? pParentMenuBar->GetPopup() : nullptr;
    // A popup without a parent is the outermost menu, which Left must not close.
    if (!popup || !popup->GetParentPopupMenu()) {
        return false;
    }
    // The key tips step back before CloseMenu, while the panel they belong to is still open.
    if (CZavuRibbonBar* const bar = BarOf(*this); bar && bar->pKeyTipsParent == this) {
        bar->ShowPreviousKeyTips();
    }
    popup->CloseMenu(FALSE);
    return true;
}

CZavuBaseRibbonElement* CZavuRibbonPanel::FindNextByKey(UINT key) {
    CZavuBaseRibbonElement* const hot = GetHighlighted();
    // With nothing hot, the keys that go forward enter at the first tab stop and the others at the
    // last.
    if (!hot) {
        return key == VK_RIGHT || key == VK_DOWN || key == VK_TAB ? GetFirstTabStop() : GetLastTabStop();
    }
    // Must come before the candidates are gathered, so that the search works with the scrolled
    // positions.
    ScrollPaletteByKey(key);
    CZavuRibbonElements candidates;
    GetVisibleElements(candidates);
    if (bNavigateFromEdit) {
        std::erase_if(candidates, [](const CZavuBaseRibbonElement* element) { return !element->bSearchResult; });
    }
    CRect area = rect;
    if (bMenuMode && (key == VK_UP || key == VK_DOWN)) {
        // Rows that are scrolled away lie outside.
        for (const CZavuBaseRibbonElement* const element : candidates) {
            area.UnionRect(&area, &element->rect);
        }
    }
    int scroll = 0;
    CZavuBaseRibbonElement* next = nullptr;
    // Inside a gallery the arrows try its own icons first. Tab skips this and searches all
    // candidates.
    if (IsInList(hot) && key != VK_TAB) {
        // The menu below is nearer than the next group where a row is not full.
        CZavuRibbonElements items;
        std::ranges::copy_if(candidates, std::back_inserter(items),
                             [this](const CZavuBaseRibbonElement* element) { return IsInList(element); });
        next = CZavuRibbonBar::FindNextFocusedElement(key, items, area, hot, FALSE, FALSE, scroll);
    }
    if (!next) {
        next = CZavuRibbonBar::FindNextFocusedElement(key, candidates, area, hot, FALSE, FALSE, scroll);
        // Up or Down that enters a gallery from outside takes an icon from the nearest row instead
        // of the one the general search found, if there is such an icon.
        if (next && IsInList(next) && !IsInList(hot) && (key == VK_UP || key == VK_DOWN)) {
            CZavuBaseRibbonElement* const nearest = FindInNearestRow(candidates, key == VK_DOWN);
            next = nearest ? nearest : next;
        }
    }
    // Outside a menu, and while moving through search results, null is a valid result: there is no
    // wrapping, and OnKey returns FALSE.
    if (next || !bMenuMode || bNavigateFromEdit) {
        return next;
    }
    if (key == VK_LEFT || key == VK_RIGHT) {
        next = FindInNextColumn(candidates, key == VK_RIGHT);
    }
    // At the edge of a menu, Down wraps round to the first tab stop and Up to the last.
    return next ? next : key == VK_DOWN ? GetFirstTabStop() : GetLastTabStop();
}

/// The nearest in height. Null: nothing stands on that side.
CZavuBaseRibbonElement* CZavuRibbonPanel::FindInNextColumn(const CZavuRibbonElements& candidates,
                                                           bool toTheRight) const {
    const CRect& from = GetHighlighted()->rect;
    // Pairs compare by height first, then by distance. From an item with its right edge at 100 and
    // its middle at 30, an element at left 102, middle 50 gives (20, 2) and one at left 140,
    // middle 32 gives (2, 40), so the second wins. A negative distance means the wrong side or an
    // overlap and is refused.
    const auto order = [&](const CZavuBaseRibbonElement* element) {
        const int distance = toTheRight ? element->rect.left - from.right : from.left - element->rect.right;
        return std::pair(std::abs(element->rect.CenterPoint().y - from.CenterPoint().y), distance);
    };
    CZavuBaseRibbonElement* nearest = nullptr;
    for (CZavuBaseRibbonElement* const element : candidates) {
        if (element->IsTabStop() && order(element).second >= 0 && (!nearest || order(element) < order(nearest))) {
            nearest = element;
        }
    }
    return nearest;
}

/// From a menu item, which is as wide as the popup, into the list. Its first row, or its last, may be short, or may
/// have been scrolled away. Null: the list stands beside the item.
CZavuBaseRibbonElement* CZavuRibbonPanel::FindInNearestRow(const CZavuRibbonElements& candidates, bool below) const {
    const CRect& from = GetHighlighted()->rect;
    const int middle = from.CenterPoint().x;
    // The row decides, then the distance between the middles. Bottoms are negated so that the
    // lowest row wins on the way up: 80 and 120 become -80 and -120, and 120 is chosen.
    const auto order = [=](const CZavuBaseRibbonElement* element) {
        return std::pair(below ? element->rect.top : -element->rect.bottom,
                         std::abs(element->rect.CenterPoint().x - middle));
    };
    CZavuBaseRibbonElement* nearest = nullptr;
    for (CZavuBaseRibbonElement* const element : candidates) {
        const bool isBeside = element->rect.right <= from.left || element->rect.left >= from.right;
        if (IsInList(element) && element->IsTabStop() && !isBeside && (!nearest || order(element) < order(nearest))) {
            nearest = element;
        }
    }
    return nearest;
}

bool CZavuRibbonPanel::IsInList(const CZavuBaseRibbonElement* element) const {
    return IsPaletteItem(element);
}

/// The next row of a gallery comes into view before the arrow looks for it.
void CZavuRibbonPanel::ScrollPaletteByKey(UINT key) {
    CWnd* const window = GetParentWnd();
    const auto* const icon = dynamic_cast<const CZavuRibbonPaletteIcon*>(GetHighlighted());
    if (!pPaletteButton || !icon || !window || !pScrollBarVert || !pScrollBarVert->GetSafeHwnd()) {
        return;
    }
    const CRect shown = GetPaletteRect();
    const int height = icon->rect.Height();
    const int position = pScrollBarVert->GetScrollPos();
    // Scrolls by one row when the next is not fully shown and a whole row is left to scroll. With
    // rows of 20, a hot bottom of 95 and a view that ends at 100, 115 lies outside; at a limit of
    // 60 it scrolls from position 40 but not from 50.
    if (key == VK_DOWN && icon->rect.bottom + height > shown.bottom &&
        position <= pScrollBarVert->CWnd::GetScrollLimit(SB_CTL) - height) {
        ScrollPalette(-height, TRUE);
    } else if (key == VK_UP && icon->rect.top - height < shown.top && position >= height) {
        ScrollPalette(height, TRUE);
    } else {
        return;
    }
    window->RedrawWindow(&shown, nullptr, kRedrawNow);
    pScrollBarVert->SetScrollPos(nScrollOffsetVert);
}

CZavuRibbonPanel::KeyAction CZavuRibbonPanel::FindByMnemonic(UINT key) {
    // A character key can stand for several letters, which are tried in turn. Other keys are tried
    // by their own code.
    const std::u16string letters =
        IsCharacterKey(key) ? MnemonicsMeantBy(key) : std::u16string(1, static_cast<WCHAR>(key));
    for (const WCHAR letter : letters) {
        // For one letter, all elements may process the key themselves before any label is
        // compared.
        for (CZavuBaseRibbonElement* const element : PointersTo(arElements)) {
            if (element->OnProcessKey(letter)) {
                return {.answer = TRUE};
            }
        }
        for (const auto& element : arElements) {
            if (MnemonicOf(element->strText) == letter) {
                // A disabled match ends the search with an empty action; later elements with the
                // same letter are not tried.
                return element->IsDisabled() ? KeyAction{} : KeyAction{element.get(), true};
            }
        }
    }
    return {};
}

void CZavuRibbonPanel::MoveHotTo(CZavuBaseRibbonElement* element) {
    RibbonPointer* const pointer = GetPointer();
    // `element` must not be null, since it is dereferenced for scrolling. If it is hot already,
    // nothing scrolls either.
    if (!pointer || element == pointer->GetHot()) {
        return;
    }
    pointer->Choose(element);
    ScrollTo(*element);
}

void CZavuRibbonPanel::ScrollTo(CZavuBaseRibbonElement& element) {
    // A panel can point to a category that does not list it. Then the category does not scroll,
    // and a gallery scrolls its own icons.
    if (pParentCategory && pParentCategory->GetPanelIndex(this) >= 0) {
        pParentCategory->EnsureVisible(&element);
    } else if (pPaletteButton) {
        MakePaletteItemVisible(&element);
    }
    ScrollRowsTo(element);
}

/// In a menu that is too long for the screen.
void CZavuRibbonPanel::ScrollRowsTo(const CZavuBaseRibbonElement& target) {
    auto* const popup = pParentMenuBar ? dynamic_cast<CZavuRibbonPanelMenu*>(pParentMenuBar->GetPopup()) : nullptr;
    if (!popup || !popup->bScrolling) {
        return;
    }
    // The loops below depend on this order: the rows are placed anew from the new first row, then
    // the popup updates its scrolling state, which the loop conditions ask for. `target` is a
    // reference, so its rect is tested afresh.
    const auto scroll = [&](int rows) {
        pParentMenuBar->nFirstVisibleRow += rows;
        pParentMenuBar->AdjustLocations();
        popup->AdjustScrolling();
    };
    CRect client;
    pParentMenuBar->GetClientRect(&client);
    const int first = pParentMenuBar->nFirstVisibleRow;
    while (target.rect.bottom > client.bottom && popup->IsScrollDownAvailable()) {
        scroll(1);
        pParentMenuBar->GetClientRect(&client);
    }
    // Runs second, so for an element taller than the client area the top edge wins.
    while (target.rect.top < client.top && popup->IsScrollUpAvailable()) {
        scroll(-1);
        pParentMenuBar->GetClientRect(&client);
    }
    // One redraw covers all the steps, and none is made if the first row is the same as before.
    if (pParentMenuBar->nFirstVisibleRow != first) {
        pParentMenuBar->RedrawWindow(nullptr, nullptr, kRedrawNow);
    }
}

void CZavuRibbonPanel::ActivateHot() {
    // Must not be null here; OnKey makes sure by its cast to a button.
    CZavuBaseRibbonElement* const hot = GetHighlighted();
    if (pParentMenuBar) {
        pParentMenuBar->CloseOpenTimer();
    }
    // Tested before IsDisabled, so a disabled element with a menu still opens it.
    if (hot->HasMenu()) {
        hot->OnShowPopupMenu();
        CZavuRibbonPanelMenu::ChooseFirstItem(hot->pPopupMenu);
        return;
    }
    if (hot->IsDisabled()) {
        return;
    }
    // The keyboard focus of the ribbon is ended before the click runs the command.
    if (CZavuRibbonBar* const bar = BarOf(*this); bar && bar->pKeyTipsParent == this) {
        bar->DeactivateKeyboardFocus(TRUE);
    }
    if (auto* const button = dynamic_cast<CZavuRibbonButton*>(hot)) {
        button->OnClick(button->rect.TopLeft());
    }
    // The ribbon has kept it since key tips or arrows led here.
    windows::ReturnKeyboard();
}

// ---- the popup ----

CZavuRibbonPanelMenu* CZavuRibbonPanel::ShowPopup(CZavuBaseRibbonElement* element) {
    CZavuBaseRibbonElement* const opener = element ? element : &collapsedButton;
    CWnd* const window = opener->GetParentWnd();
    if (!window || !window->GetSafeHwnd()) {
        return nullptr;
    }
    // A quick access copy is not scrolled to, as it stands outside the category's panels.
    if (pParentCategory && !opener->bQuickAccessCopy) {
        pParentCategory->EnsureVisible(opener);
    }
    // Without widths the panel has not been measured yet, which is made up for here, before the
    // menu is created.
    if (arWidths.empty()) {
        CClientDC dc(window);
        const CZavuSelectedFont font(&dc, *window);
        RecalcWidths(&dc, pParentCategory ? pParentCategory->GetMaxHeight(&dc) : GetHeight(&dc));
    }
    // Worked out after EnsureVisible, which can move the opener.
    const CPoint corner = PopupCornerBelow(*window, opener->rect);
    auto* const menu = new CZavuRibbonPanelMenu(this);
    menu->SetParentRibbonElement(opener);
    return menu->Create(window, corner.x, corner.y, nullptr) ? menu : nullptr;
}
