// How elements are copied, found and listed.

#include <algorithm>
#include <iterator>

#include "platform/app/core/Ids.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/ribbon/bar/RibbonQuickAccessToolbar.h"
#include "uilib/ribbon/elements/BaseRibbonElement.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonCommandsListBox.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"
#include "uilib/toolbars/commands/CommandIds.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

/// A command that the user may pick from a list.
bool IsListed(UINT id) {
    return IsRealCommand(id) && !(id >= ID_FILE_MRU_FILE1 && id <= ID_FILE_MRU_FILE16) &&
           !CZavuToolbarButton::lstProtectedCmds.contains(id) && !IsUserToolCommand(id) && !IsUserToolsEntry(id);
}

CString InUpperCase(CString text) {
    return text.MakeUpper();
}

void TakeIfEmpty(CString& mine, const CString& other) {
    if (mine.IsEmpty()) {
        mine = other;
    }
}

}  // namespace

// ---- copies ----

void CZavuBaseRibbonElement::CopyFrom(const CZavuBaseRibbonElement& source) {
    nID = source.nID;
    dwData = source.dwData;
    sizeExtra = source.sizeExtra;
    bMenuMode = source.bMenuMode;
    nFlags = source.nFlags;
    bTextBesideImage = source.bTextBesideImage;
    strText = source.strText;
    strKeys = source.strKeys;
    strMenuKeys = source.strMenuKeys;
    pParentCategory = source.pParentCategory;
    pParentGroup = source.pParentGroup;
    strToolTip = source.strToolTip;
    strDescription = source.strDescription;
    bQuickAccessCopy = source.bQuickAccessCopy;
    bVisible = source.bVisible;
    bMenuItemLook = source.bMenuItemLook;
    bRadio = source.bRadio;
    bAlwaysLarge = source.bAlwaysLarge;
    bGalleryItem = source.bGalleryItem;
    bLoadToolTip = source.bLoadToolTip;
    bShortcutInToolTip = source.bShortcutInToolTip;
    bBackstageMode = source.bBackstageMode;
    pNotifyTarget = source.pNotifyTarget;
    // These get no update from the frame.
    if (nID >= kFirstWindowListCommand) {
        bChecked = source.bChecked;
    }
}

void CZavuBaseRibbonElement::CopyMissingFrom(const CZavuBaseRibbonElement& source) {
    nID = nID != 0 ? nID : source.nID;
    dwData = dwData != 0 ? dwData : source.dwData;
    TakeIfEmpty(strText, source.strText);
    TakeIfEmpty(strKeys, source.strKeys);
    TakeIfEmpty(strToolTip, source.strToolTip);
    TakeIfEmpty(strDescription, source.strDescription);
    pParentCategory = source.pParentCategory;
    pParentGroup = source.pParentGroup;
}

void CZavuBaseRibbonElement::Replace(std::unique_ptr<CZavuBaseRibbonElement>& former,
                                     std::unique_ptr<CZavuBaseRibbonElement> element, BOOL copyAll) {
    if (copyAll) {
        element->CopyFrom(*former);
    } else {
        element->CopyMissingFrom(*former);
    }
    element->Attach(former->GetHosts());
    element->pParentGroup = former->pParentGroup;
    element->rect = former->rect;
    former = std::move(element);
    former->RequestLayout();
}

std::unique_ptr<CZavuBaseRibbonElement> CZavuBaseRibbonElement::Clone() const {
    std::unique_ptr<CZavuBaseRibbonElement> copy(
        static_cast<CZavuBaseRibbonElement*>(GetRuntimeClass()->CreateObject()));
    if (copy) {
        copy->CopyFrom(*this);
    }
    return copy;
}

void CZavuBaseRibbonElement::SetOriginal(CZavuBaseRibbonElement* element) {
    pOriginal = element && element->pOriginal ? element->pOriginal.Get() : element;
}

std::unique_ptr<CZavuBaseRibbonElement> CZavuBaseRibbonElement::CreateQuickAccessCopy() {
    auto copy = Clone();
    if (copy) {
        copy->SetOriginal(this);
        copy->bQuickAccessCopy = TRUE;
    }
    return copy;
}

std::unique_ptr<CZavuBaseRibbonElement> CZavuBaseRibbonElement::CreateLabeledCopy() {
    auto copy = Clone();
    if (!copy) {
        return copy;
    }
    copy->pParentGroup = nullptr;
    copy->bMenuItemLook = FALSE;
    if (copy->strText.IsEmpty()) {
        copy->SetText(AsLabel(copy->strToolTip));
    }
    TakeIfEmpty(copy->strToolTip, WithoutMnemonics(strText));
    return copy;
}

BOOL CZavuBaseRibbonElement::AddToQuickAccessToolbar(CZavuRibbonQuickAccessToolbar* toolbar) {
    toolbar->Add(this);
    return TRUE;
}

BOOL CZavuBaseRibbonElement::CanBeAddedToQuickAccessToolbar() const {
    return HasCommand() && !IsUserToolCommand(nID) && !IsUserToolsEntry(nID) && !IsStandardCommand(nID);
}

// ---- searching ----

CZavuBaseRibbonElement* CZavuBaseRibbonElement::Find(const CZavuBaseRibbonElement* element) {
    return element == this ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::FindByID(UINT id) {
    return nID == id ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::FindByIDNonMenu(UINT id) {
    return nID == id && !bMenuMode ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::FindByData(DWORD_PTR data) {
    return dwData == data ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::FindByOriginal(const CZavuBaseRibbonElement* original) {
    return original && pOriginal.Get() == original ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::GetPressed() {
    return IsPressed() ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::GetDroppedDown() {
    return IsDroppedDown() ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::GetHighlighted() {
    return IsHighlighted() ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::GetFocused() {
    return IsFocused() ? this : nullptr;
}

void CZavuBaseRibbonElement::GetElements(CZavuRibbonElements& elements) {
    elements.push_back(this);
}

void CZavuBaseRibbonElement::GetVisibleElements(CZavuRibbonElements& elements) {
    if (!rect.IsRectEmpty()) {
        elements.push_back(this);
    }
}

void CZavuBaseRibbonElement::GetElementsByID(UINT id, CZavuRibbonElements& elements) {
    if (nID == id) {
        elements.push_back(this);
    }
}

void CZavuBaseRibbonElement::GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD) {
    const CString wanted = InUpperCase(text);
    if (HasCommand() &&
        (InUpperCase(WithoutMnemonics(strText)).Find(wanted) >= 0 || InUpperCase(strToolTip).Find(wanted) >= 0)) {
        elements.push_back(this);
    }
}

void CZavuBaseRibbonElement::GetItemIDsList(std::vector<UINT>& ids) const {
    if (HasCommand() && std::find(ids.begin(), ids.end(), nID) == ids.end()) {
        ids.push_back(nID);
    }
}

// ---- lists of commands ----

CString CZavuBaseRibbonElement::GetListText() {
    UpdateTooltipInfo();
    return strToolTip.IsEmpty() ? WithoutMnemonics(strText) : strToolTip;
}

int CZavuBaseRibbonElement::AddToListBox(CZavuRibbonCommandsListBox* list, BOOL) {
    if (!IsListed(nID) || (list->FindCommand(nID) >= 0 && !(HasMenu() && list->bAllowMenuDuplicates))) {
        return -1;
    }
    return list->AddElement(this, GetListText());
}

CZavuGridRow* CZavuBaseRibbonElement::AddToGrid(CZavuGridCtrl* grid, CZavuGridRow* parent) {
    if (!IsListed(nID) || IsSeparator()) {
        return nullptr;
    }
    const auto isSame = [this](const CZavuGridRow* row) {
        const auto* const element = reinterpret_cast<const CZavuBaseRibbonElement*>(row->GetData());
        return element && element->nID == nID;
    };
    CZavuGridRowList siblings;
    if (parent) {
        parent->CollectSubItems(siblings);
    } else {
        std::copy_if(grid->GetAllRows().begin(), grid->GetAllRows().end(), std::back_inserter(siblings),
                     [](const CZavuGridRow* row) { return !row->GetTreeParent(); });
    }
    if (std::any_of(siblings.begin(), siblings.end(), isSame)) {
        return nullptr;
    }
    std::unique_ptr<CZavuGridRow> row(grid->CreateRow(grid->GetColumnCount()));
    row->SetData(reinterpret_cast<DWORD_PTR>(this));
    if (CZavuGridItem* const item = row->GetItem(0)) {
        item->SetValue(_variant_t(GetListText()), FALSE);
    }
    if (!parent) {
        grid->AddRow(row.get(), FALSE);
    } else if (!parent->AddSubItem(row.get(), FALSE)) {
        return nullptr;
    }
    return row.release();
}

void CZavuBaseRibbonElement::OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL, BOOL) {
    if (bDefaultListImage) {
        const CRect image(line.left, line.top, line.left + textOffset, line.bottom);
        CZavuVisualManager::GetInstance()->OnDrawDefaultRibbonImage(dc, image, FALSE, FALSE, FALSE);
    }
    line.left += textOffset;
    DrawTextOnList(dc, text, line);
}

void CZavuBaseRibbonElement::DrawTextOnList(CDC* dc, const CString& text, CRect place) {
    constexpr int kGap = 3;
    place.DeflateRect(Scaled(kGap), 0);
    dc->DrawText(text, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}
