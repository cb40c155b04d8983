/*
 * Fills, searches and paints an owner-drawn list box whose lines stand for ribbon elements.
 * AddElement stores the text as the line's string and the element as its data; DrawItem later
 * reads both back, paints the background and leaves the rest to the element. The pointers are not
 * owned here, and a line may have none.
 */
#include "uilib/ribbon/elements/RibbonCommandsListBox.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/BaseRibbonElement.h"
#include "uilib/ribbon/elements/res/resource.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNAMIC(CZavuRibbonCommandsListBox, CListBox)

namespace {

constexpr int kImageMargin = 2;

int GetLineHeight() {
    // An image 16 high with margins of 2 needs 20, so a text 15 high gets a line of 20; a higher
    // text decides by itself.
    const int image = CZavuBaseRibbonElement::ScaledImageSize(CZavuBaseRibbonElement::SmallImage).cy;
    return std::max(GlobalData().nTextHeightHorz, image + 2 * CZavuBaseRibbonElement::Scaled(kImageMargin));
}

}  // namespace

CZavuRibbonCommandsListBox::CZavuRibbonCommandsListBox(CZavuRibbonBar* ribbonBar) : pRibbonBar(ribbonBar) {}

int CZavuRibbonCommandsListBox::AddElement(CZavuBaseRibbonElement* element, const CString& text) {
    const int line = AddString(text);
    // AddString answers a negative number when it fails; that goes back to the caller and no data
    // is set.
    if (line >= 0) {
        SetItemDataPtr(line, element);
    }
    return line;
}

CZavuBaseRibbonElement* CZavuRibbonCommandsListBox::GetElement(int line) const {
    // The range test matters because GetCurSel answers -1 without a selection, and DrawItem can be
    // called with an item of -1 for an empty list.
    return line >= 0 && line < GetCount() ? static_cast<CZavuBaseRibbonElement*>(GetItemDataPtr(line)) : nullptr;
}

int CZavuRibbonCommandsListBox::FindCommand(UINT id) const {
    // Searching from the end finds the last of several lines with the same command, and runs down
    // to -1 when there is none.
    int line = GetCount() - 1;
    while (line >= 0 && (!GetElement(line) || GetElement(line)->nID != id)) {
        --line;
    }
    return line;
}

CString CZavuRibbonCommandsListBox::GetSeparatorText() const {
    return LibraryString(IDS_ZAVU_SEPARATOR);
}

BOOL CZavuRibbonCommandsListBox::PreCreateWindow(CREATESTRUCT& create) {
    // An owner-drawn list keeps its strings only with LBS_HASSTRINGS; without it GetText in
    // DrawItem would not get the text back.
    create.style |= LBS_OWNERDRAWFIXED | LBS_HASSTRINGS;
    return CListBox::PreCreateWindow(create);
}

void CZavuRibbonCommandsListBox::MeasureItem(LPMEASUREITEMSTRUCT item) {
    item->itemHeight = static_cast<UINT>(GetLineHeight());
}

void CZavuRibbonCommandsListBox::DrawItem(LPDRAWITEMSTRUCT item) {
    CDC* const dc = CDC::FromHandle(item->hDC);
    CZavuBaseRibbonElement* const element = GetElement(static_cast<int>(item->itemID));
    const CRect line(item->rcItem);
    const bool isSelected = (item->itemState & ODS_SELECTED) != 0;
    dc->FillSolidRect(&line, isSelected ? GlobalData().clrHilite : GlobalData().clrWindow);
    if (!element) {
        return;
    }
    const CZavuSavedDC saved(dc);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(isSelected ? GlobalData().clrTextHilite : GlobalData().clrWindowText);
    CString text;
    GetText(static_cast<int>(item->itemID), text);
    // The space before the text is as wide as the line is high, which leaves a square for the
    // image.
    element->OnDrawOnList(dc, text, line.Height(), line, isSelected, FALSE);
}
