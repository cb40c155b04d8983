#pragma once

#include <memory>

#include "platform/app/core/Wnd.h"
#include "platform/base/objects/List.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/grid/GridTypes.h"

class CZavuButton;
class CZavuGridFilter;
struct ZAVU_FILTER_COLUMN_INFO;

struct ZAVU_GRID_FILTER_PARAM {
    int nColumn = -1;
    CString strFilter;
};

/// The part of a grid that hides rows: by the texts of the filter bar, by the values chosen in a column's popup, and by
/// a function of the owner's. Rows are asked at each layout, and only then.
class CZavuGridFiltering {
public:
    static constexpr UINT kClearFilterBarCommand = 101;
    static constexpr UINT kApplyFilterCommand = 102;

    virtual BOOL IsRowFiltered(const CZavuGridRow* row) const;

    // ---- filter buttons in the header ----

    /// Answers TRUE for a row to hide.
    using FilterCallback = BOOL (*)(const CZavuGridRow* row, LPARAM parameter);
    void EnableFilter(BOOL enable = TRUE, FilterCallback callback = nullptr, LPARAM parameter = 0);
    virtual BOOL IsFilterEnabled(int column) const;
    virtual BOOL CanFilterColumn(int column) const;
    /// Tells the owner, then opens the popup if there is to be one.
    virtual void OnHeaderFilterButtonClick(int column, CRect button);

    /// Also turns the buttons on. The first popup of the menu resource stands above the values; `command` is sent to
    /// the owner for OK, in the place of filtering at once.
    void EnableFilterPopup(BOOL enable = TRUE, UINT menuId = 0, UINT command = 0);
    BOOL IsFilterPopupEnabled() const { return m_bPopup; }
    /// What the popups have chosen; null until they are turned on.
    CZavuGridFilter* GetFilter() const { return m_pFilter.get(); }
    virtual CZavuGridFilter* CreateFilter();
    /// Each text of the column once.
    virtual int GetColumnValueList(int column, CStringList& values, BOOL sorted = TRUE, BOOL shownOnly = FALSE);
    /// The filter's record stands in for a null one, the column's values for an empty list, and the place of its button
    /// for (-1, -1).
    BOOL ShowFilterPopup(HMENU menu, UINT command, int column, ZAVU_FILTER_COLUMN_INFO* record,
                         const CStringList& values, CPoint screen = CPoint(-1, -1));
    void CloseFilterPopup();

    // ---- the filter bar ----

    void EnableFilterBar(BOOL enable = TRUE, LPCTSTR prompt = nullptr);
    BOOL IsFilterBarEnabled() const { return m_bBar; }
    /// Only rows whose text in the column contains this one stay.
    virtual void ApplyColumnFilter(int column, const CString& text);
    virtual void ClearFilterBar();
    /// -1: all were cleared.
    virtual void OnFilterBarChanged(int column);
    /// Both answer TRUE for what is hidden.
    virtual BOOL IsRowMatchingFilterBar(const CZavuGridRow* row) const;
    virtual BOOL FilterItemText(CZavuGridItem* item, int column, const CString& text) const;

    void SetFilterBarFocus(int column);
    virtual void SetFilterBarFocusColumn(int column);
    virtual void FocusNextFilterEdit(BOOL backwards);
    /// The column owns it.
    virtual CWnd* CreateFilterBarEdit(int column, const CString& prompt);
    virtual void RepositionFilterBarEdits();

    // ---- among the parts of the grid ----

    /// One whose items the filters read; -1: none.
    int GetFirstFilteredColumn() const;
    /// By its text in the filter bar, or by its list of values.
    bool IsColumnFiltered(int column) const;
    bool HasFilterBarFocus() const { return m_bBar && m_nFocusColumn >= 0; }
    void UpdateFilterBarFonts();

protected:
    explicit CZavuGridFiltering(CZavuGridCtrl& grid);
    ~CZavuGridFiltering();

    /// Makes the boxes that are missing, or takes all away.
    /// Of this column and those behind it.
    void UpdateFilterBarWindows(int first = 0);
    void ShiftFilterColumns(int inserted);
    void ForgetColumnFilters();
    void ResetFiltering();
    /// What the filter bar's button does: all columns show all their values again.
    void ClearFilters();
    /// The focus goes back to the box that had it. False: none had.
    bool RestoreFilterBarFocus();

private:
    void StyleEdit(CWnd& edit) const;
    /// Without a filter it is empty. It takes the corner of the row header or, without one, the end of the bar.
    CRect GetClearButtonRect() const;

    CZavuGridCtrl& m_Grid;
    bool m_bButtons = false;
    FilterCallback m_pCallback = nullptr;
    LPARAM m_lParameter = 0;

    bool m_bPopup = false;
    UINT m_nPopupMenu = 0;
    UINT m_nPopupCommand = 0;
    std::unique_ptr<CZavuGridFilter> m_pFilter;
    CZavuWeakPtr<CWnd> m_Popup;  ///< deletes itself

    bool m_bBar = false;
    CString m_strPrompt;
    std::vector<ZAVU_GRID_FILTER_PARAM> m_Texts;
    bool m_bClearing = false;
    int m_nFocusColumn = -1;
    std::unique_ptr<CZavuButton> m_pClearButton;
    mutable CString m_strRoom;  ///< for the texts of items
};
