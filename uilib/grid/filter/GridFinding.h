#pragma once

#include "platform/base/text/String.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/grid/GridTypes.h"

/// What is looked for, and how.
struct ZAVU_GRID_FIND_PARAM {
    enum Scope : DWORD { ByColumns = 0x1, WholeText = 0x2, InItems = 0x10, InDescriptions = 0x20 };

    CString strFind;
    int nStartIndex = 0;  ///< in a row's description
    bool bDown = true;
    bool bMatchCase = true;
    bool bWholeWord = false;
    bool bMatchAtStart = false;
    bool bWholeText = true;
    bool bByColumns = false;
    DWORD dwScope = InItems;
};

/// The part of a grid that looks for texts among the rows that are shown. All grids share the last search.
class CZavuGridFinding {
public:
    /// An open one gets the focus.
    virtual BOOL OpenFindDialog(BOOL findOnly = TRUE);
    virtual void CloseFindDialog();
    /// May change the text that the dialog starts with.
    virtual void OnPrepareFindDialog(CString& text);

    /// Selects the next match after the current item. `flags`: FR_ bits; `scope`: those of the record.
    virtual BOOL Find(const CString& text, DWORD flags, DWORD scope = ZAVU_GRID_FIND_PARAM::InItems);
    // Both tell the owner.
    virtual LRESULT OnFindFound(const CString& text, int row, int column);
    virtual LRESULT OnFindNotFound(const CString& text);

    virtual void GetFindOptions(ZAVU_GRID_FIND_PARAM& request, DWORD flags, DWORD scope) const;
    /// Begins behind `start`, which without a row and a column is the current item, and ends with the grid.
    virtual BOOL FindText(CZavuGridItemID& found, CZavuGridItemID start, const ZAVU_GRID_FIND_PARAM& request);
    // These begin at the place that is given.
    virtual CZavuGridItem* FindInRow(CZavuGridRow* row, int& found, int startColumn,
                                     const ZAVU_GRID_FIND_PARAM& request);
    virtual CZavuGridItem* FindInColumn(int column, CZavuGridItemID& found, int startRow,
                                        const ZAVU_GRID_FIND_PARAM& request);
    virtual BOOL IsTextMatch(CZavuGridItem* item, const ZAVU_GRID_FIND_PARAM& request) const;
    /// In the row's description.
    virtual BOOL MatchItem(CZavuGridRow* row, int& position, int startIndex, const ZAVU_GRID_FIND_PARAM& request) const;

protected:
    explicit CZavuGridFinding(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridFinding() = default;

    /// What the dialog asks for; without one, the last search again.
    void FindNext();
    void DestroyFindDialog();

private:
    bool IsMetHere(const CZavuGridItem& item) const;
    bool IsPlace(const CZavuGridRow& row, int position, const ZAVU_GRID_FIND_PARAM& request) const;
    CZavuGridItemID GetFirstPlace(CZavuGridItemID start, const ZAVU_GRID_FIND_PARAM& request) const;

    CZavuGridCtrl& m_Grid;
    CZavuWeakPtr<CWnd> m_Dialog;
};
