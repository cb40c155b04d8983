#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/base/text/String.h"

class CZavuRibbonCategory;
class CZavuRibbonPanel;

/// A panel that the user added.
struct CZavuRibbonCustomPanel {
    int nKey = 0;
    CString strName;
};

/// A category that the user added.
struct CZavuRibbonCustomCategory {
    int nKey = 0;
    CString strName;
    std::vector<std::unique_ptr<CZavuRibbonCustomPanel>> arPanels;
};

/// What the user has changed of a ribbon: hidden, renamed, moved and added categories and panels. They are known by
/// their keys, so that it holds when the ribbon is built anew. What has no key is never changed.
class CZavuRibbonCustomizeState {
public:
    /// -1: it has none.
    static int GetPanelKey(const CZavuRibbonPanel* panel);

    BOOL IsCategoryHidden(const CZavuRibbonCategory* category) const;
    BOOL IsPanelHidden(const CZavuRibbonPanel* panel) const;
    // FALSE: the user has given it no name.
    BOOL GetCategoryName(const CZavuRibbonCategory* category, CString& name) const;
    BOOL GetPanelName(const CZavuRibbonPanel* panel, CString& name) const;
    /// -1: the user has not moved it.
    int GetPanelOrder(const CZavuRibbonPanel* panel) const;
    /// A category's panels as the user wants them. Those that were not moved stand as the program has them.
    std::vector<CZavuRibbonPanel*> GetPanelsInOrder(const std::vector<CZavuRibbonPanel*>& panels) const;

    CZavuRibbonCustomCategory* FindUserCategory(int key) const;
    static BOOL LookupName(const std::map<int, CString>& names, int key, CString& name);

    std::vector<int> arHiddenCategories;
    std::map<int, CString> mapCategoryNames;
    std::vector<std::unique_ptr<CZavuRibbonCustomCategory>> arUserCategories;
    std::vector<int> arHiddenPanels;
    std::map<int, int> mapPanelOrder;  ///< the positions that the user has given
    std::map<int, CString> mapPanelNames;
    std::map<int, std::unique_ptr<CZavuRibbonCustomPanel>> mapUserPanels;

private:
    std::map<int, int> GetAllPositions(const std::vector<CZavuRibbonPanel*>& panels) const;
};
