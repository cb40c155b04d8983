/*
 * Ties an edit control to one grid column by index; the grid is held by reference and must outlive
 * the box.
 */
#pragma once

#include "uilib/controls/edits/Edit.h"
#include "uilib/grid/GridTypes.h"

/// The box of one column in the filter bar.
class CZavuGridFilterEdit : public CZavuEdit {
    DECLARE_DYNAMIC(CZavuGridFilterEdit)

public:
    CZavuGridFilterEdit(CZavuGridCtrl& grid, int column) : m_nColumn(column), m_Grid(grid) {}

    // Not fixed: UpdateFilterBarWindows writes the new index after a column insertion.
    int m_nColumn;

protected:
    void OnSetFocus(CWnd* former);
    UINT OnGetDlgCode();
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnChar(UINT character, UINT repeat, UINT flags);
    BOOL OnChange();
    DECLARE_MESSAGE_MAP()

private:
    CZavuGridCtrl& m_Grid;
};
