// The sub-items of ribbon buttons: what their menus show, and what copies, searches and lists make of them.

#include <algorithm>

#include "uilib/foundation/OwnedList.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/grid/rows/GridRow.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/elements/RibbonCheckBox.h"
#include "uilib/ribbon/elements/RibbonRadioButton.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/toolbars/commands/Labels.h"

// ---- sub-items come and go ----

CZavuBaseRibbonElement* CZavuRibbonButton::AddSubItem(std::unique_ptr<CZavuBaseRibbonElement> item, int index) {
    const BOOL hadMenu = HasMenu();
    CZavuBaseRibbonElement* const added = InsertSubItem(std::move(item), index);
    if (!hadMenu) {
        RequestLayout();
    }
    return added;
}

CZavuBaseRibbonElement* CZavuRibbonButton::InsertSubItem(std::unique_ptr<CZavuBaseRibbonElement> item, int index) {
    CZavuBaseRibbonElement* const added = item.get();
    added->SetExtraSize(sizeExtra);
    const bool isInside = index >= 0 && index < static_cast<int>(arSubItems.size());
    arSubItems.insert(isInside ? arSubItems.begin() + index : arSubItems.end(), std::move(item));
    if (IsBackstageMode()) {
        added->SetBackstageMode();
    }
    AdoptSubItem(*added);
    added->OnAddToParentMenu(this);
    return added;
}

/// A button without a large form looks like an item of an ordinary menu.
void CZavuRibbonButton::AdoptSubItem(CZavuBaseRibbonElement& item) {
    // Menus show copies. Only the page of a command of the backstage view shows itself.
    item.Attach({pRibbonBar, pParentCategory, &item == GetBackstageSubItem() ? pParentMenu.Get() : nullptr});
    item.bMenuItemLook = !item.HasLargeMode() && !bRibbonLookInMenus;
}

void CZavuRibbonButton::RemoveAllSubItems() {
    arSubItems.clear();
    RequestLayout();
}

void CZavuRibbonButton::FillWindowsList() {
    constexpr int kMostWindows = 9;
    const BOOL hadMenu = HasMenu();
    erase_if(arSubItems, [](const auto& item) { return item->bWindowsMenuItem; });
    nWindowsMenuItems = 0;
    auto* const frame = dynamic_cast<CZavuMDIFrameWnd*>(GetTopLevelFrame());
    if (!frame) {
        return;
    }
    const auto add = [this](std::unique_ptr<CZavuBaseRibbonElement> item) {
        CZavuBaseRibbonElement* const added = InsertSubItem(std::move(item), -1);
        added->bMenuItemLook = added->bWindowsMenuItem = TRUE;
        ++nWindowsMenuItems;
        return added;
    };
    int examined = 0;
    for (HWND window = ::GetWindow(frame->m_hWndMDIClient, GW_CHILD); window && examined < kMostWindows;
         window = ::GetWindow(window, GW_HWNDNEXT)) {
        ++examined;
        auto* const child = dynamic_cast<CZavuMDIChildWnd*>(CWnd::FromHandlePermanent(window));
        if (!child || !child->CanShowOnWindowsList()) {
            continue;
        }
        if (examined == 1) {
            add(std::make_unique<CZavuRibbonSeparator>(TRUE));
        }
        const CString title = windows::TextOf(*child);
        CString label;
        label.Format(u"&%d %s", examined, AsLabel(title));
        CZavuBaseRibbonElement* const item = add(std::make_unique<CZavuRibbonButton>(AFX_IDM_FIRST_MDICHILD, label));
        item->dwData = reinterpret_cast<DWORD_PTR>(window);
        item->bChecked = child == frame->MDIGetActive();
    }
    UINT command = 0;
    CString text;
    const BOOL isAlwaysShown = frame->GetWindowsDialogCommand(command, text);
    if (command != 0 && (isAlwaysShown || examined == kMostWindows)) {
        add(std::make_unique<CZavuRibbonButton>(command, text));
    }
    if (HasMenu() != hadMenu) {
        RequestLayout();
    }
}

BOOL CZavuRibbonButton::ReplaceSubItemByID(UINT id, std::unique_ptr<CZavuBaseRibbonElement>& element, BOOL copyAll) {
    for (auto& item : arSubItems) {
        if (item->nID == id) {
            Replace(item, std::move(element), copyAll);
            AdoptSubItem(*item);
            return TRUE;
        }
        if (item->ReplaceSubItemByID(id, element, copyAll)) {
            return TRUE;
        }
    }
    return FALSE;
}

// ---- what reaches the sub-items too ----

void CZavuRibbonButton::SetParentRibbonBar(CZavuRibbonBar* bar) {
    CZavuBaseRibbonElement::SetParentRibbonBar(bar);
    for (const auto& item : arSubItems) {
        item->SetParentRibbonBar(bar);
    }
}

void CZavuRibbonButton::SetParentCategory(CZavuRibbonCategory* category) {
    CZavuBaseRibbonElement::SetParentCategory(category);
    // Whether one has a large form depends on the category's images.
    for (const auto& item : arSubItems) {
        AdoptSubItem(*item);
    }
}

void CZavuRibbonButton::SetParentMenu(CZavuRibbonPanelMenuBar* menu) {
    CZavuBaseRibbonElement::SetParentMenu(menu);
    if (CZavuBaseRibbonElement* const inside = GetBackstageSubItem()) {
        inside->SetParentMenu(menu);
    }
}

void CZavuRibbonButton::SetMenuMode() {
    CZavuBaseRibbonElement::SetMenuMode();
    for (const auto& item : arSubItems) {
        item->SetMenuMode();
    }
}

void CZavuRibbonButton::OnChangeVisualManager() {
    CZavuBaseRibbonElement::OnChangeVisualManager();
    for (auto* const item : PointersTo(arSubItems)) {
        item->OnChangeVisualManager();
    }
}

CZavuBaseRibbonElement* CZavuRibbonButton::GetBackstageSubItem() const {
    return IsBackstageMode() && !arSubItems.empty() ? arSubItems.front().get() : nullptr;
}

// ---- copies ----

void CZavuRibbonButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    arSubItems.clear();
    hMenu = {};
    hIcon = {};
    hIconSmall = {};
    CZavuBaseRibbonElement::CopyFrom(source);
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&source);
    if (!button) {
        return;
    }
    nSmallImageIndex = button->nSmallImageIndex;
    nLargeImageIndex = button->nLargeImageIndex;
    if (bSearchResult) {
        return;
    }
    hMenu = button->hMenu;
    bRightAlignMenu = button->bRightAlignMenu;
    bIsDefaultCommand = button->bIsDefaultCommand;
    szMargin = button->szMargin;
    hIcon = button->hIcon;
    hIconSmall = button->hIconSmall;
    bAlphaBlendIcon = button->bAlphaBlendIcon;
    bSmallIconOnly = button->bSmallIconOnly;
    bHasEditBox = button->bHasEditBox;
    bAlwaysShowDescription = button->bAlwaysShowDescription;
    bSubItemsPrivate = button->bSubItemsPrivate;
    bIsWindowsMenu = button->bIsWindowsMenu;
    nWindowsMenuItems = button->nWindowsMenuItems;
    for (const auto& item : button->arSubItems) {
        if (std::unique_ptr<CZavuBaseRibbonElement> copy = item->Clone()) {
            copy->bWindowsMenuItem = item->bWindowsMenuItem;
            arSubItems.push_back(std::move(copy));
        }
    }
    nWrapIndex = button->nWrapIndex;
    arSpacePositions = button->arSpacePositions;
    nListStyle = button->nListStyle;
}

void CZavuRibbonButton::CopyMissingFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyMissingFrom(source);
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&source);
    if (button && nSmallImageIndex == -1 && nLargeImageIndex == -1) {
        nSmallImageIndex = button->nSmallImageIndex;
        nLargeImageIndex = button->nLargeImageIndex;
    }
}

void CZavuRibbonButton::SetOriginal(CZavuBaseRibbonElement* element) {
    CZavuBaseRibbonElement::SetOriginal(element);
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(element);
    if (!button || button->arSubItems.size() != arSubItems.size()) {
        return;
    }
    for (std::size_t index = 0; index < arSubItems.size(); ++index) {
        arSubItems[index]->SetOriginal(button->arSubItems[index].get());
    }
}

std::unique_ptr<CZavuBaseRibbonElement> CZavuRibbonButton::CreateQuickAccessCopy() {
    std::unique_ptr<CZavuBaseRibbonElement> copy;
    switch (nListStyle) {
        case PlainStyle:
            return CZavuBaseRibbonElement::CreateQuickAccessCopy();
        case CheckBoxStyle:
            copy = std::make_unique<CZavuRibbonCheckBox>();
            break;
        case RadioButtonStyle:
            copy = std::make_unique<CZavuRibbonRadioButton>();
            break;
        default:
            return nullptr;
    }
    copy->CopyFrom(*this);
    copy->SetOriginal(this);
    copy->bQuickAccessCopy = TRUE;
    return copy;
}

// ---- searches: the button itself, then its sub-items ----

namespace {

template <class Search>
CZavuBaseRibbonElement* FirstHit(CZavuBaseRibbonElement* own, const CZavuOwnRibbonElements& items, Search search) {
    for (std::size_t index = 0; !own && index < items.size(); ++index) {
        own = search(*items[index]);
    }
    return own;
}

}  // namespace

CZavuBaseRibbonElement* CZavuRibbonButton::FindByID(UINT id) {
    return FirstHit(CZavuBaseRibbonElement::FindByID(id), arSubItems,
                    [id](CZavuBaseRibbonElement& item) { return item.FindByID(id); });
}

CZavuBaseRibbonElement* CZavuRibbonButton::FindByIDNonMenu(UINT id) {
    return FirstHit(CZavuBaseRibbonElement::FindByIDNonMenu(id), arSubItems,
                    [id](CZavuBaseRibbonElement& item) { return item.FindByIDNonMenu(id); });
}

CZavuBaseRibbonElement* CZavuRibbonButton::FindByData(DWORD_PTR data) {
    return FirstHit(CZavuBaseRibbonElement::FindByData(data), arSubItems,
                    [data](CZavuBaseRibbonElement& item) { return item.FindByData(data); });
}

void CZavuRibbonButton::GetElements(CZavuRibbonElements& elements) {
    CZavuBaseRibbonElement::GetElements(elements);
    for (const auto& item : arSubItems) {
        item->GetElements(elements);
    }
}

void CZavuRibbonButton::GetElementsByID(UINT id, CZavuRibbonElements& elements) {
    CZavuBaseRibbonElement::GetElementsByID(id, elements);
    for (const auto& item : arSubItems) {
        item->GetElementsByID(id, elements);
    }
}

void CZavuRibbonButton::GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag) {
    CZavuBaseRibbonElement::GetElementsByText(text, elements, flag);
    for (const auto& item : arSubItems) {
        item->GetElementsByText(text, elements, flag);
    }
}

void CZavuRibbonButton::GetItemIDsList(std::vector<UINT>& ids) const {
    CZavuBaseRibbonElement::GetItemIDsList(ids);
    for (const auto& item : arSubItems) {
        item->GetItemIDsList(ids);
    }
}

// ---- lists of commands ----

int CZavuRibbonButton::AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) {
    int line = CZavuBaseRibbonElement::AddToListBox(list, deep);
    for (const auto& item : arSubItems) {
        if (deep && !bSubItemsPrivate && item->nID != 0) {
            line = item->AddToListBox(list, TRUE);
        }
    }
    return line;
}

CZavuGridRow* CZavuRibbonButton::AddToGrid(CZavuGridCtrl* grid, CZavuGridRow* parent) {
    CZavuGridRow* const row = CZavuBaseRibbonElement::AddToGrid(grid, parent);
    if (!row || bSubItemsPrivate || arSubItems.empty()) {
        return row;
    }
    if (parent) {
        row->AllowSubItems();
    }
    for (const auto& item : arSubItems) {
        if (item->nID != 0) {
            item->AddToGrid(grid, parent ? row : nullptr);
        }
    }
    if (row->GetSubItemsCount() > 0) {
        row->Expand(FALSE);
    }
    return row;
}
