#pragma once

#include "platform/app/controls/ListBox.h"
#include "uilib/grid/GridTypes.h"

class CZavuGridColumnsInfo;

/// Lists a grid's hidden columns as buttons, from which they are dragged to the header. Enter or Space puts the
/// selected one back.
class CZavuGridColumnListBox : public CListBox {
    DECLARE_DYNAMIC(CZavuGridColumnListBox)

public:
    explicit CZavuGridColumnListBox(CZavuGridColumnsInfo& columns) : m_Columns(columns) {}

    void SetOwnerGrid(CZavuGridCtrl* grid) { m_pGrid = grid; }
    void Fill();
    int GetEntryHeight() const;
    bool m_bThemed = false;

    void DrawItem(LPDRAWITEMSTRUCT item) override;
    void MeasureItem(LPMEASUREITEMSTRUCT item) override;

protected:
    BOOL OnEraseBkgnd(CDC* dc);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    DECLARE_MESSAGE_MAP()

private:
    int ColumnOf(int entry) const;

    CZavuGridColumnsInfo& m_Columns;
    CZavuGridCtrl* m_pGrid = nullptr;
    COLORREF m_clrText = CLR_NONE;
};
