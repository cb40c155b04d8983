/*
 * Takes a page out of a branch of the tree, searching the branches below only when this one does
 * not hold it.
 */
#include "uilib/controls/sheets/PropSheetCategory.h"

#include <algorithm>

IMPLEMENT_DYNAMIC(CZavuPropSheetCategory, CObject)

bool CZavuPropSheetCategory::RemovePage(const CPropertyPage* page, HTREEITEM item) {
    // Cleared in each branch that the search visits, whether or not the page is there.
    if (m_hLastSelected == item) {
        m_hLastSelected = nullptr;
    }
    return std::erase(m_Pages, page) > 0 ||
           std::ranges::any_of(m_SubCategories, [&](const auto& below) { return below->RemovePage(page, item); });
}
