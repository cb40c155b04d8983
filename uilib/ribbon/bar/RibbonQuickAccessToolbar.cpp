/*
 * Keeps a row of command copies in arButtons, with the customize button, if there is one, in last
 * place. Changes to the row renumber the key tips, which depend on an item's place. After a
 * layout, items left with an empty rectangle are handed to the customize button, which lists them
 * in its popup. That list points into arButtons, so it is also rebuilt when items are removed or
 * replaced. The answers to screen readers are worked out from the elements that show at the moment
 * of the call.
 */
#include "uilib/ribbon/bar/RibbonQuickAccessToolbar.h"

#include <algorithm>

#include "platform/app/drawing/Dc.h"
#include "platform/base/objects/Archive.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonQuickAccessCustomizeButton.h"
#include "uilib/ribbon/elements/ElementAnswers.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonQuickAccessToolbar, CZavuRibbonButtonsGroup)

namespace {

/// Of the item at that place, counted from 0.
CString KeyTipOf(int index) {
    // Index 0 gives "1" and 8 gives "9"; 9 to 17 count down from "09" to "01"; 18 to 43 run from
    // "0a" to "0z". From 44 on the string stays empty.
    CString keys;
    if (index < 9) {
        keys.Format(u"%d", index + 1);
    } else if (index < 18) {
        keys.Format(u"0%d", 18 - index);
    } else if (index < 44) {
        keys.Format(u"0%c", u'a' + (index - 18));
    }
    return keys;
}

// Collected anew for each call, so a child number holds only as long as the same elements show.
CZavuRibbonElements ChildrenOf(CZavuRibbonQuickAccessToolbar& toolbar) {
    CZavuRibbonElements elements;
    toolbar.GetVisibleElements(elements);
    return elements;
}

}  // namespace

// ---- its items ----

CZavuRibbonQuickAccessCustomizeButton* CZavuRibbonQuickAccessToolbar::GetCustomizeButton() const {
    // Looks at the last place alone: an item pushed behind the button would make this answer null,
    // and later insertions would then no longer go before it.
    return arButtons.empty() ? nullptr : dynamic_cast<CZavuRibbonQuickAccessCustomizeButton*>(arButtons.back().get());
}

// Leaves the key tips as they are, so that SetCommands can insert many items and number them once.
// The callers have to run RebuildKeys afterwards.
void CZavuRibbonQuickAccessToolbar::Insert(std::unique_ptr<CZavuBaseRibbonElement> item) {
    item->Attach(GetHosts());
    item->pParentGroup = this;
    // Before the customize button, which must stay last: with two items and the button, the new
    // one gets index 2 and the button moves to 3.
    arButtons.insert(GetCustomizeButton() ? arButtons.end() - 1 : arButtons.end(), std::move(item));
    RequestLayout();
}

void CZavuRibbonQuickAccessToolbar::Add(CZavuBaseRibbonElement* element) {
    // An element that yields no copy leaves the row unchanged.
    if (auto copy = element->CreateQuickAccessCopy()) {
        Insert(std::move(copy));
        RebuildKeys();
    }
}

BOOL CZavuRibbonQuickAccessToolbar::Remove(CZavuBaseRibbonElement* element) {
    const int index = GetButtonIndex(element);
    if (index < 0 || element == GetCustomizeButton()) {
        return FALSE;
    }
    // Holds the item until the method returns, so that it is destroyed only after the row, the key
    // tips and the hidden items no longer refer to it.
    const std::unique_ptr<CZavuBaseRibbonElement> item = std::move(arButtons[index]);
    arButtons.erase(arButtons.begin() + index);
    RebuildKeys();
    RebuildHiddenItems();
    return TRUE;
}

void CZavuRibbonQuickAccessToolbar::SetCommands(const std::vector<UINT>& commands) {
    // Taken out before RemoveAll, which would otherwise destroy it, and put back first, so that
    // Insert finds it and places the new items in front of it.
    auto customizeButton = GetCustomizeButton() ? std::move(arButtons.back()) : nullptr;
    RemoveAll();
    if (customizeButton) {
        arButtons.push_back(std::move(customizeButton));
    }
    for (const UINT command : commands) {
        if (command == 0) {
            auto separator = std::make_unique<CZavuRibbonSeparator>();
            // Set by hand, as this separator is made here and not copied from an element of the
            // ribbon.
            separator->bQuickAccessCopy = TRUE;
            Insert(std::move(separator));
        } else if (CZavuBaseRibbonElement* const element =
                       pRibbonBar ? pRibbonBar->FindByID(command, FALSE, TRUE) : nullptr) {
            element->AddToQuickAccessToolbar(this);
        }
    }
    RebuildKeys();
    RebuildHiddenItems();
}

std::vector<UINT> CZavuRibbonQuickAccessToolbar::GetCommands() const {
    std::vector<UINT> commands;
    for (const auto& item : arButtons) {
        // The customize button is no command of the user's. SetCommands keeps it by itself, so the
        // list can be passed back there as it is.
        if (item.get() != GetCustomizeButton()) {
            commands.push_back(item->IsSeparator() ? 0 : item->nID);
        }
    }
    return commands;
}

CZavuBaseRibbonElement* CZavuRibbonQuickAccessToolbar::FindCopy(const CZavuBaseRibbonElement* element) const {
    // A copy is traced back to its original first, so that asking with a copy or with its original
    // leads to the same item.
    const CZavuBaseRibbonElement* const original = element->pOriginal ? element->pOriginal.Get() : element;
    // An item of a gallery stands for the gallery, and several buttons may have one command.
    const UINT command = original->GetNotifyID();
    for (const auto& item : arButtons) {
        // HasCommand keeps items without a command from matching just because their IDs agree.
        const bool isSameCommand = item->HasCommand() && item->nID == command;
        if (item.get() == element || (item->bQuickAccessCopy && (item->pOriginal == original || isSameCommand))) {
            return item.get();
        }
    }
    return nullptr;
}

void CZavuRibbonQuickAccessToolbar::RelinkCopies() {
    for (const auto& item : arButtons) {
        // Copies that still have an original are passed over; a search by command could link them
        // to another element with the same one.
        if (pRibbonBar && item->bQuickAccessCopy && !item->pOriginal && item->HasCommand()) {
            item->SetOriginal(pRibbonBar->FindByID(item->nID, FALSE, TRUE));
        }
    }
}

void CZavuRibbonQuickAccessToolbar::RebuildKeys() {
    int index = 0;
    for (const auto& item : arButtons) {
        // A separator takes up a place too: a button, a separator and a button get the keys "1",
        // "2" and "3".
        if (item.get() != GetCustomizeButton()) {
            item->SetKeys(KeyTipOf(index++));
        }
    }
}

void CZavuRibbonQuickAccessToolbar::RebuildHiddenItems() {
    CZavuRibbonQuickAccessCustomizeButton* const button = GetCustomizeButton();
    if (!button) {
        return;
    }
    button->arHiddenItems.clear();
    for (const auto& item : arButtons) {
        // An empty rectangle is the sign that the layout found no room, so this is meaningful only
        // after the items have been placed.
        if (item.get() != button && item->rect.IsRectEmpty()) {
            button->arHiddenItems.emplace_back(item.get());
        }
    }
    // The button joins its own list only if something is hidden, so that the popup still offers
    // it. A toolbar that itself lies in a menu leaves it out.
    if (!button->arHiddenItems.empty() && !pParentMenu) {
        button->arHiddenItems.emplace_back(button);
    }
}

// ---- layout ----

bool CZavuRibbonQuickAccessToolbar::IsOnCaption() const {
    return pRibbonBar && pRibbonBar->IsQuickAccessToolbarOnTop();
}

/// How far the last button stands from the others.
int CZavuRibbonQuickAccessToolbar::GetCustomizeDistance() const {
    // IsOnCaption is false without a ribbon bar, so it has to come before the call through
    // pRibbonBar.
    const bool isApart = arButtons.size() > 1 && IsOnCaption() && !pRibbonBar->IsMainButtonTabStyle();
    return isApart ? Scaled(CZavuVisualManager::GetInstance()->GetRibbonQATExtraWidth()) : 0;
}

CSize CZavuRibbonQuickAccessToolbar::GetRegularSize(CDC* dc) {
    constexpr int kLeastExtraWidth = 5;
    constexpr int kUsualExtraWidth = 6;
    CSize size = CZavuRibbonButtonsGroup::GetRegularSize(dc);
    if (IsOnCaption() && arButtons.size() > 1) {
        const int extra = CZavuVisualManager::GetInstance()->GetRibbonQATExtraWidth();
        // An extra width of up to 5 is replaced by 6, while 8 stays 8, both before scaling. The
        // sum on the right makes sure that the gap which OnAfterChangeRect puts before the last
        // button has room.
        size.cx +=
            std::max(Scaled(extra > kLeastExtraWidth ? extra : kUsualExtraWidth), GetIndent() + GetCustomizeDistance());
    }
    size.cy += IsOnCaption() ? 1 : Scaled(2) + 1;
    return size;
}

// The base class lays the items out in a rectangle shortened by the gap; then the last button is
// moved right by that gap. With a toolbar from 0 to 200 and a gap of 10, a button that ends at 190
// ends at 200 afterwards.
void CZavuRibbonQuickAccessToolbar::OnAfterChangeRect(CDC* dc) {
    constexpr int kDistanceBelowRibbon = 6;
    const int distance = GetCustomizeDistance();
    {
        // The last button has to lie within the toolbar all the same.
        CRect narrower = rect;
        // The maximum keeps the width from turning negative when the toolbar is narrower than the
        // gap.
        narrower.right = std::max(rect.left, rect.right - distance);
        const CZavuScopedValue laidOut(rect, narrower);
        CZavuRibbonButtonsGroup::OnAfterChangeRect(dc);
    }
    RebuildHiddenItems();
    rectCommands = rect;
    CZavuRibbonQuickAccessCustomizeButton* const button = GetCustomizeButton();
    if (!button) {
        return;
    }
    CRect place = button->rect;
    // Taken before the button is moved, so the gap does not count as part of the commands.
    rectCommands.right = place.left;
    if (arButtons.size() > 1 && !place.IsRectEmpty()) {
        CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
        if (IsOnCaption()) {
            place.OffsetRect(distance, 0);
            if (look->GetRibbonQATChevronExtra() > 0) {
                place.top -= Scaled(2);
                place.bottom -= 1;
            }
        } else {
            // Moves only if the button stays inside: at a scale of 1 and a right edge of 200, one
            // ending at 190 moves to 196, and one ending at 194 stays.
            if (place.right < rect.right - Scaled(kDistanceBelowRibbon)) {
                place.OffsetRect(Scaled(kDistanceBelowRibbon), 0);
            }
            place.bottom += 1;
        }
    }
    button->rect = place;
    // The rectangle has changed since the base class placed the button, so it has to be told of
    // its final one.
    button->OnAfterChangeRect(dc);
}

// ---- screen readers ----

BOOL CZavuRibbonQuickAccessToolbar::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButtonsGroup::SetACCData(parent, data);
    data.name = strText.IsEmpty() ? CString(u"Quick Access Toolbar") : strText;
    data.value = data.name;
    data.role = ROLE_SYSTEM_TOOLBAR;
    data.state = 0;
    return TRUE;
}

BOOL CZavuRibbonQuickAccessToolbar::OnSetAccData(LONG child) {
    // Cleared first, so that a child number out of range leaves no data of an earlier element
    // behind.
    AccData().Clear();
    const CZavuRibbonElements elements = ChildrenOf(*this);
    return pRibbonBar && pRibbonBar->GetSafeHwnd() && child >= 1 && child <= std::ssize(elements) &&
           elements[child - 1]->SetACCData(pRibbonBar, AccData());
}

HRESULT CZavuRibbonQuickAccessToolbar::get_accParent(IDispatch** parent) {
    return AnswerObject(parent, [this] { return pRibbonBar ? pRibbonBar->GetStdAccessible() : nullptr; });
}

HRESULT CZavuRibbonQuickAccessToolbar::get_accChildCount(LONG* count) {
    return AnswerCount(std::ssize(ChildrenOf(*this)), count);
}

HRESULT CZavuRibbonQuickAccessToolbar::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    return CZavuAccessibleAnswers::accLocation(left, top, width, height, child);
}

HRESULT CZavuRibbonQuickAccessToolbar::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end || start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    // Set before any search, so that the caller does not read an old value if there is no
    // neighbour.
    end->vt = VT_EMPTY;
    if (IsWayAmongChildren(direction, start)) {
        return AnswerNeighbour(direction, start.lVal, static_cast<LONG>(ChildrenOf(*this).size()), end);
    }
    if (!pRibbonBar) {
        return S_FALSE;
    }
    // Beyond the toolbar's own children, the way back leads to the main button, and the way on to
    // the first visible context caption or, without one, to the tab list.
    IDispatch* next = nullptr;
    if (direction == NAVDIR_LEFT || direction == NAVDIR_PREVIOUS) {
        next = pRibbonBar->pMainButton ? pRibbonBar->pMainButton->GetAccessible() : nullptr;
    } else if (direction == NAVDIR_RIGHT || direction == NAVDIR_NEXT) {
        std::vector<CZavuRibbonContextCaption*> captions;
        pRibbonBar->GetVisibleContextCaptions(captions);
        next = captions.empty() ? pRibbonBar->tabList.GetAccessible() : captions.front()->GetAccessible();
    }
    return AnswerNext(end, next);
}

HRESULT CZavuRibbonQuickAccessToolbar::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    // The toolbar itself is the answer unless an element is hit; then only the number is replaced,
    // counted from 1, so the second element gives 2.
    AnswerNumber(CHILDID_SELF, child);
    if (!pRibbonBar || !pRibbonBar->GetSafeHwnd()) {
        return S_OK;
    }
    CPoint point(left, top);
    // The point arrives in screen coordinates, but the elements' rectangles are in those of the
    // bar's window.
    pRibbonBar->ScreenToClient(&point);
    const CZavuRibbonElements elements = ChildrenOf(*this);
    const auto hit = std::ranges::find_if(elements, [&](const auto* item) { return item->rect.PtInRect(point); });
    if (hit != elements.end()) {
        (*hit)->SetACCData(pRibbonBar, AccData());
        child->lVal = static_cast<LONG>(hit - elements.begin()) + 1;
    }
    return S_OK;
}

HRESULT CZavuRibbonQuickAccessToolbar::accDoDefaultAction(VARIANT child) {
    return DoDefaultActionOf(ChildrenOf(*this), child);
}
