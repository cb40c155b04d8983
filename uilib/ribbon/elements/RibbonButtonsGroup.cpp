/*
 * Keeps a row of ribbon buttons as one element: it owns them, lays them out and passes on to them
 * most of what it is told or asked. GetRegularSize adds up their widths, and OnAfterChangeRect
 * later hands out rectangles from left to right within the space the group was given. A button
 * without room gets an empty rectangle, which drawing and hit testing then pass over. Searches go
 * through FirstOf and end at the first button with an answer, while changes of parent, mode or
 * visibility go to the whole row. The group may also bring its own images, which its buttons draw
 * through DrawSubItemImage.
 */
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"

#include <algorithm>
#include <utility>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/themes/VisualManager.h"

// MFC can then create a group from its runtime class, for which it needs a constructor without
// arguments.
IMPLEMENT_DYNCREATE(CZavuRibbonButtonsGroup, CZavuBaseRibbonElement)

/// The first answer that is not null.
template <class Answer>
CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::FirstOf(Answer answer) const {
    // Buttons are asked in their order in the row, so the one nearer the front wins, and those
    // after it are not asked.
    for (const auto& button : arButtons) {
        if (CZavuBaseRibbonElement* const element = answer(*button)) {
            return element;
        }
    }
    return nullptr;
}

// ---- its buttons ----

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::AddButton(std::unique_ptr<CZavuBaseRibbonElement> element) {
    // The plain pointer is taken before ownership moves into the list, as element is empty
    // afterwards. It stays valid as long as the group keeps the button. The argument must not be
    // null, because it is used right away.
    CZavuBaseRibbonElement* const added = element.get();
    added->Attach(GetHosts());
    added->pParentGroup = this;
    // SetBackstageMode reaches just the buttons present at the time, so one added later has to
    // catch up here.
    if (IsBackstageMode()) {
        added->SetBackstageMode();
    }
    arButtons.push_back(std::move(element));
    RequestLayout();
    return added;
}

void CZavuRibbonButtonsGroup::RemoveAll() {
    // This destroys the buttons, so pointers handed out by AddButton are no longer valid.
    arButtons.clear();
    RequestLayout();
}

// Compares addresses among the direct buttons; an element nested inside one of them gives -1.
int CZavuRibbonButtonsGroup::GetButtonIndex(const CZavuBaseRibbonElement* element) const {
    const auto found = std::find_if(arButtons.begin(), arButtons.end(),
                                    [element](const auto& button) { return button.get() == element; });
    return found == arButtons.end() ? -1 : static_cast<int>(found - arButtons.begin());
}

void CZavuRibbonButtonsGroup::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyFrom(source);
    // The old buttons go before the source is examined, so copying from something other than a
    // group leaves this one empty.
    arButtons.clear();
    const auto* const group = dynamic_cast<const CZavuRibbonButtonsGroup*>(&source);
    if (!group) {
        return;
    }
    for (const auto& button : group->arButtons) {
        // A button that yields no copy is left out, which can make the copy shorter than its
        // source. SetOriginal checks for that.
        if (auto copy = button->Clone()) {
            copy->pParentGroup = this;
            arButtons.push_back(std::move(copy));
        }
    }
    imagesNormal = group->imagesNormal;
    imagesHot = group->imagesHot;
    imagesDisabled = group->imagesDisabled;
}

void CZavuRibbonButtonsGroup::SetOriginal(CZavuBaseRibbonElement* element) {
    CZavuBaseRibbonElement::SetOriginal(element);
    const auto* const group = dynamic_cast<const CZavuRibbonButtonsGroup*>(element);
    // Copies and originals are paired by position, the third with the third. With different counts
    // the pairs could be wrong, so then no button is linked. A null element also ends here, as the
    // cast gives null.
    if (!group || group->arButtons.size() != arButtons.size()) {
        return;
    }
    for (std::size_t index = 0; index < arButtons.size(); ++index) {
        arButtons[index]->SetOriginal(group->arButtons[index].get());
    }
}

BOOL CZavuRibbonButtonsGroup::ReplaceByID(UINT id, std::unique_ptr<CZavuBaseRibbonElement>& element) {
    for (auto& button : arButtons) {
        if (button->nID == id) {
            // The new element takes over the slot of the old one, so the order of the row stays as
            // it was. Ownership moves on a match; the loop itself leaves the caller's pointer
            // alone until then.
            Replace(button, std::move(element));
            return TRUE;
        }
        // If the button itself does not match, the search goes on inside it before the next button
        // is tried. One replacement ends the whole search, even if the same ID occurs again.
        if (button->ReplaceByID(id, element) || button->ReplaceSubItemByID(id, element, TRUE)) {
            return TRUE;
        }
    }
    return FALSE;
}

// ---- images ----

CSize CZavuRibbonButtonsGroup::GetImageSize() const {
    // A size of zero tells a button that the group has no images, and the button then turns to its
    // category.
    return imagesNormal.GetCount() > 0 ? imagesNormal.GetImageSize() : CSize(0, 0);
}

CZavuToolBarImages* CZavuRibbonButtonsGroup::DrawSubItemImage(CDC* dc, CRect place, CZavuBaseRibbonElement* element,
                                                              int image) {
    const bool isDisabled = element->IsDisabled();
    const bool hasDisabled = imagesDisabled.GetCount() > 0;
    // A disabled button uses the disabled images if there are any. Failing that, it is treated
    // like the others: hot images when highlighted, normal ones otherwise.
    CZavuToolBarImages& images = isDisabled && hasDisabled                              ? imagesDisabled
                                 : element->IsHighlighted() && imagesHot.GetCount() > 0 ? imagesHot
                                                                                        : imagesNormal;
    if (images.PrepareDrawImage()) {
        // Fading is asked for only when no disabled images exist, since those already show the
        // state. EndDrawImage belongs to a successful PrepareDrawImage and is therefore inside the
        // condition.
        images.Draw(dc, place.left + Scaled(1), place.top, image, FALSE, isDisabled && !hasDisabled);
        images.EndDrawImage();
    }
    return &images;
}

// ---- layout ----

/// On a panel it keeps some space beside it.
int CZavuRibbonButtonsGroup::GetSpacing() const {
    // On the quick access toolbar, on the status bar and in a popup menu the group takes no extra
    // space.
    const bool isOnPanel = !IsQuickAccessToolbar() && !bOnStatusBar && !pParentMenu;
    return isOnPanel ? Scaled(CZavuVisualManager::GetInstance()->GetRibbonGroupExtraSpacing()) : 0;
}

int CZavuRibbonButtonsGroup::GetIndent() const {
    return IsQuickAccessToolbar() ? Scaled(2) : 0;
}

/// Their borders, and so their widths, depend on it.
void CZavuRibbonButtonsGroup::UpdateLocations() {
    for (const auto& button : arButtons) {
        button->nGroupLocation = InsideGroup;
    }
    // Three buttons become first, inside and last. With a single button front and back are the
    // same, so the second assignment has the final say and marks it as alone.
    if (!arButtons.empty()) {
        arButtons.front()->nGroupLocation = FirstInGroup;
        arButtons.back()->nGroupLocation = arButtons.size() == 1 ? AloneInGroup : LastInGroup;
    }
}

CSize CZavuRibbonButtonsGroup::GetRegularSize(CDC* dc) {
    // The locations have to be set before measuring, because the widths depend on them.
    UpdateLocations();
    CSize size(0, 0);
    for (const auto& button : arButtons) {
        button->SetInitialMode(TRUE);
        button->OnCalcTextSize(dc);
        const CSize part = button->GetSize(dc);
        // Widths add up and the tallest button sets the height: 20 by 22 and 30 by 24 with a
        // spacing of 4 on both sides give 58 by 24.
        size.cx += part.cx;
        size.cy = std::max(size.cy, part.cy);
    }
    size.cx += bOnStatusBar ? Scaled(2) : 0;
    size.cx += 2 * GetSpacing();
    return size;
}

void CZavuRibbonButtonsGroup::OnAfterChangeRect(CDC* dc) {
    CZavuBaseRibbonElement::OnAfterChangeRect(dc);
    // Buttons may have been added or removed since the last measuring, so the locations are set
    // again before the widths are asked for.
    UpdateLocations();
    CZavuRibbonBar* const bar = GetRibbonBar();
    const bool isToolbar = IsQuickAccessToolbar();
    // Without a ribbon bar the toolbar is treated as lying below the caption.
    const bool isBelowCaption = isToolbar && !(bar && bar->IsQuickAccessToolbarOnTop());
    const int top = rect.top + (isBelowCaption ? Scaled(2) : bOnStatusBar ? 1 : 0);
    // One pixel stays free at the bottom on the toolbar and the status bar. A status bar group
    // from 0 to 22 has its buttons from 1 to 21.
    const int height = rect.bottom - top - (isToolbar || bOnStatusBar ? 1 : 0);

    CRect area = rect;
    area.DeflateRect(GetSpacing(), 0);
    // On the quick access toolbar the last button is set apart, and its width is reserved before
    // the others are placed, so that they cannot push it out.
    const CZavuBaseRibbonElement* const customize = isToolbar && !arButtons.empty() ? arButtons.back().get() : nullptr;
    if (customize) {
        area.right -= arButtons.back()->GetSize(dc).cx;
    }
    int x = area.left + GetIndent();
    bool isCut = false;
    const int count = static_cast<int>(arButtons.size());
    for (int index = 0; index < count; ++index) {
        CZavuBaseRibbonElement& button = *arButtons[index];
        button.bGroupLook = !button.pRibbonBar || button.pRibbonBar->IsGroupLookAllowed(&button, this);
        // Emptied first, so that a button which finds no place below stays hidden instead of
        // keeping its old one.
        button.rect.SetRectEmpty();
        if (!rect.IsRectEmpty()) {
            const int width = button.GetSize(dc).cx;
            if (&button == customize) {
                // This button follows the last one placed rather than sticking to the right edge.
                // In an area from 0 to 100 with an indent of 2, a reserve of 12 and three buttons
                // of 40, two fit up to 82, the third would pass 88 and is hidden, and this one
                // covers 82 to 94.
                button.rect = CRect(CPoint(x, area.top), CSize(width, height - 1));
            } else if (x + width <= area.right && !(isCut && button.IsSeparator())) {
                button.rect = CRect(CPoint(x, top), CSize(width, height));
                x += width;
            } else {
                isCut = true;
            }
        }
        // Hidden buttons are told as well, since their rectangle has changed too.
        button.OnAfterChangeRect(dc);
    }
}

bool CZavuRibbonButtonsGroup::IsSwitchedOff() const {
    const CZavuRibbonBar* const bar = GetRibbonBar();
    // The toolbar is off while the backstage view is open, other groups only if they ask for it.
    // OnDraw applies this to the drawing and leaves the buttons' own flags as they were.
    return (IsQuickAccessToolbar() || bDisableInBackstage) && bar && bar->bBackstageViewActive;
}

void CZavuRibbonButtonsGroup::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    const COLORREF color = CZavuVisualManager::GetInstance()->GetRibbonButtonsGroupTextColor(dc, this, rect);
    // CLR_NONE means that the theme has no colour of its own, and so there is nothing to restore
    // at the end.
    const COLORREF former = color == CLR_NONE ? CLR_NONE : dc->SetTextColor(color);
    const bool isOff = IsSwitchedOff();
    for (const auto& button : arButtons) {
        if (button->rect.IsRectEmpty()) {
            continue;
        }
        // The size is asked before the text is swapped out. A button with an image is drawn
        // without its label in a group; the text comes back after the drawing, so searches by text
        // still find it.
        const bool hasImage = button->GetImageSize(SmallImage) != CSize(0, 0);
        const CZavuScopedValue disabled(button->bDisabled, button->bDisabled || isOff);
        const CZavuScopedValue label(button->strText, hasImage ? CString() : button->strText);
        button->OnDraw(dc);
    }
    if (former != CLR_NONE) {
        dc->SetTextColor(former);
    }
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::HitTest(CPoint point) {
    // PtInRect is false for an empty rectangle, so hidden buttons cannot be hit.
    return FirstOf([point](CZavuBaseRibbonElement& button) { return button.rect.PtInRect(point) ? &button : nullptr; });
}

// ---- what reaches all buttons ----

void CZavuRibbonButtonsGroup::OnGone() {
    CZavuBaseRibbonElement::OnGone();
    windows::Life::LeaveAll(arButtons);
}

void CZavuRibbonButtonsGroup::SetExtraSize(CSize size) {
    for (const auto& button : arButtons) {
        button->SetExtraSize(size);
    }
}

void CZavuRibbonButtonsGroup::OnShow(BOOL show) {
    for (auto* const button : PointersTo(arButtons)) {
        button->OnShow(show);
    }
}

void CZavuRibbonButtonsGroup::SetParentRibbonBar(CZavuRibbonBar* bar) {
    // The group changes first and its buttons follow, so that both refer to the same bar. The same
    // order holds for the category and the menu below.
    CZavuBaseRibbonElement::SetParentRibbonBar(bar);
    for (const auto& button : arButtons) {
        button->SetParentRibbonBar(bar);
    }
}

void CZavuRibbonButtonsGroup::SetParentCategory(CZavuRibbonCategory* category) {
    CZavuBaseRibbonElement::SetParentCategory(category);
    for (const auto& button : arButtons) {
        button->SetParentCategory(category);
    }
}

void CZavuRibbonButtonsGroup::SetParentMenu(CZavuRibbonPanelMenuBar* menu) {
    CZavuBaseRibbonElement::SetParentMenu(menu);
    for (const auto& button : arButtons) {
        button->SetParentMenu(menu);
    }
}

void CZavuRibbonButtonsGroup::CleanUpSizes() {
    // The group has no stored total to clear here, because GetRegularSize adds up the widths anew.
    for (const auto& button : arButtons) {
        button->CleanUpSizes();
    }
}

void CZavuRibbonButtonsGroup::SetBackstageMode() {
    CZavuBaseRibbonElement::SetBackstageMode();
    // Buttons added after this call get the mode from AddButton.
    for (const auto& button : arButtons) {
        button->SetBackstageMode();
    }
}

void CZavuRibbonButtonsGroup::SetMenuMode() {
    CZavuBaseRibbonElement::SetMenuMode();
    for (const auto& button : arButtons) {
        button->SetMenuMode();
    }
}

void CZavuRibbonButtonsGroup::OnRTLChanged(BOOL rightToLeft) {
    for (auto* const button : PointersTo(arButtons)) {
        button->OnRTLChanged(rightToLeft);
    }
}

void CZavuRibbonButtonsGroup::OnChangeVisualManager() {
    for (auto* const button : PointersTo(arButtons)) {
        button->OnChangeVisualManager();
    }
}

void CZavuRibbonButtonsGroup::OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) {
    for (auto* const button : PointersTo(arButtons)) {
        button->OnUpdateCmdUI(cmdUI, target, disableIfNoHandler);
    }
}

void CZavuRibbonButtonsGroup::AddToKeyTips(CZavuRibbonKeyTips& keyTips) {
    for (const auto& button : arButtons) {
        button->AddToKeyTips(keyTips);
    }
}

/// The keyboard goes to them, not to the group.
void CZavuRibbonButtonsGroup::GetElements(CZavuRibbonElements& elements) {
    for (const auto& button : arButtons) {
        button->GetElements(elements);
    }
}

void CZavuRibbonButtonsGroup::GetVisibleElements(CZavuRibbonElements& elements) {
    for (const auto& button : arButtons) {
        button->GetVisibleElements(elements);
    }
}

void CZavuRibbonButtonsGroup::GetElementsByID(UINT id, CZavuRibbonElements& elements) {
    for (const auto& button : arButtons) {
        button->GetElementsByID(id, elements);
    }
}

void CZavuRibbonButtonsGroup::GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag) {
    for (const auto& button : arButtons) {
        button->GetElementsByText(text, elements, flag);
    }
}

void CZavuRibbonButtonsGroup::GetItemIDsList(std::vector<UINT>& ids) const {
    for (const auto& button : arButtons) {
        button->GetItemIDsList(ids);
    }
}

int CZavuRibbonButtonsGroup::AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) {
    // The result is that of the last button, not the first; an empty group gives -1.
    int line = -1;
    for (const auto& button : arButtons) {
        line = button->AddToListBox(list, deep);
    }
    return line;
}

CZavuGridRow* CZavuRibbonButtonsGroup::AddToGrid(CZavuGridCtrl* grid, CZavuGridRow* parent) {
    // As with the list box, the row of the last button is returned, or null if the group is empty.
    CZavuGridRow* row = nullptr;
    for (const auto& button : arButtons) {
        row = button->AddToGrid(grid, parent);
    }
    return row;
}

BOOL CZavuRibbonButtonsGroup::IsPlainCommandItem() const {
    // An empty group counts as plain, since no button speaks against it. IsTrailingItemPlain
    // answers the other way, because it needs a last button.
    return std::all_of(arButtons.begin(), arButtons.end(),
                       [](const auto& button) { return button->IsPlainCommandItem(); });
}

BOOL CZavuRibbonButtonsGroup::IsTrailingItemPlain() const {
    return !arButtons.empty() && arButtons.back()->IsTrailingItemPlain();
}

// ---- the first button that answers ----

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::GetLastTabStop() {
    // Goes from the back, so that moving backwards with the keyboard enters the group at its end.
    // GetFirstTabStop is the counterpart from the front.
    for (auto button = arButtons.rbegin(); button != arButtons.rend(); ++button) {
        if (CZavuBaseRibbonElement* const element = (*button)->GetLastTabStop()) {
            return element;
        }
    }
    return nullptr;
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::Find(const CZavuBaseRibbonElement* element) {
    CZavuBaseRibbonElement* const found =
        FirstOf([element](CZavuBaseRibbonElement& button) { return button.Find(element); });
    // The buttons come first, and the base class is asked when none of them knows the element,
    // which lets the group itself be found.
    return found ? found : CZavuBaseRibbonElement::Find(element);
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::GetFirstTabStop() {
    return FirstOf([](CZavuBaseRibbonElement& button) { return button.GetFirstTabStop(); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::FindByID(UINT id) {
    // Unlike Find, this does not fall back to the base class, so the group's own ID is not
    // compared. The searches below work the same way.
    return FirstOf([id](CZavuBaseRibbonElement& button) { return button.FindByID(id); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::FindByIDNonMenu(UINT id) {
    return FirstOf([id](CZavuBaseRibbonElement& button) { return button.FindByIDNonMenu(id); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::FindByData(DWORD_PTR data) {
    return FirstOf([data](CZavuBaseRibbonElement& button) { return button.FindByData(data); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::FindByOriginal(const CZavuBaseRibbonElement* original) {
    return FirstOf([original](CZavuBaseRibbonElement& button) { return button.FindByOriginal(original); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::GetPressed() {
    // The group does not look at its own state here, nor in the three methods that follow; null
    // means that no button gave an answer.
    return FirstOf([](CZavuBaseRibbonElement& button) { return button.GetPressed(); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::GetDroppedDown() {
    return FirstOf([](CZavuBaseRibbonElement& button) { return button.GetDroppedDown(); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::GetHighlighted() {
    return FirstOf([](CZavuBaseRibbonElement& button) { return button.GetHighlighted(); });
}

CZavuBaseRibbonElement* CZavuRibbonButtonsGroup::GetFocused() {
    return FirstOf([](CZavuBaseRibbonElement& button) { return button.GetFocused(); });
}
