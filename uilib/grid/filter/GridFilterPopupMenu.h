#pragma once

#include "uilib/grid/GridTypes.h"
#include "uilib/grid/filter/BaseFilterPopupMenu.h"
#include "uilib/grid/filter/GridFilter.h"

/// The filter popup of one column of a grid. The record and the grid outlive it.
class CZavuGridFilterPopupMenu : public CZavuBaseFilterPopupMenu {
    DECLARE_DYNAMIC(CZavuGridFilterPopupMenu)

public:
    CZavuGridFilterPopupMenu(UINT command, const CStringList& values, ZAVU_FILTER_COLUMN_INFO* record,
                             CZavuGridCtrl* grid)
        : CZavuBaseFilterPopupMenu(command, values), m_pRecord(record), m_pGrid(grid) {}

    BOOL IsAll() const override { return m_pRecord->bAll; }
    void SetAll(BOOL all) override;
    BOOL IsValueChecked(const CString& text) const override { return m_pRecord->values.contains(text); }
    void AddValue(const CString& text) override { m_pRecord->values.insert(text); }
    /// The grid's own command goes to the grid.
    void OnApply(CWnd* target, UINT command) override;
    CWnd* GetParentButtonRect(RECT* rect) override;

    CRect m_Button;  ///< of the column's header, a click on which closes the popup; empty: none

private:
    ZAVU_FILTER_COLUMN_INFO* m_pRecord;
    CZavuGridCtrl* m_pGrid;
};
