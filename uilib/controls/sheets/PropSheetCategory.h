#pragma once

#include <memory>
#include <vector>

#include "platform/base/objects/Object.h"
#include "platform/controls/views/TreeMessages.h"

class CPropertyPage;

/// A branch in the tree of a property sheet's pages.
class CZavuPropSheetCategory : public CObject {
    DECLARE_DYNAMIC(CZavuPropSheetCategory)

public:
    using List = std::vector<std::unique_ptr<CZavuPropSheetCategory>>;

    CZavuPropSheetCategory(LPCTSTR name, int image, int expandedImage, CZavuPropSheetCategory* parent)
        : m_strName(name), m_nImage(image), m_nExpandedImage(expandedImage), m_pParent(parent) {}

    /// Also from its sub-categories. False: none of them has it.
    bool RemovePage(const CPropertyPage* page, HTREEITEM item);

    CString m_strName;
    int m_nImage;
    int m_nExpandedImage;
    CZavuPropSheetCategory* m_pParent;
    HTREEITEM m_hTreeItem = nullptr;
    List m_SubCategories;
    std::vector<CPropertyPage*> m_Pages;
    HTREEITEM m_hLastSelected = nullptr;  ///< its child on the way to the page that was last open below it
};
