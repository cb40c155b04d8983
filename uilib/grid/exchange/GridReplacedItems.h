#pragma once

#include <memory>
#include <vector>

#include "uilib/grid/items/GridItem.h"
#include "uilib/grid/rows/GridRows.h"

/// While it lives, it keeps what a paste into the grid takes away, so that all of it can come back when the paste is
/// refused halfway.
///
/// The owner hears of each pasted item, and may remove and add rows at that. The next row may lie at the address of one
/// that went, so the grid tells of each removal.
class CZavuGridReplacedItems final : public CZavuGridRows::RemovalListener {
public:
    explicit CZavuGridReplacedItems(CZavuGridCtrl& grid);
    ~CZavuGridReplacedItems() override;

    /// The item stays, but is about to be emptied.
    void KeepValue(const CZavuGridItem& item);
    /// The owner hears of each item that comes back, as it heard of the one in its place.
    void PutBack();

    // ---- told by the grid ----

    /// Another has taken its place.
    void OnItemReplaced(std::unique_ptr<CZavuGridItem> item);
    void OnRowRemoved(CZavuGridRow* row) override;

private:
    /// What one item was before. Without a column it notes that the row itself was removed at this time.
    struct Change {
        CZavuGridRow* row = nullptr;
        int rowId = -1;
        int column = -1;
        std::unique_ptr<CZavuGridItem> item;  ///< null: only its value was taken
        _variant_t value;
    };

    CZavuGridCtrl& m_Grid;
    CZavuGridReplacedItems* m_pOuter;  ///< of a paste during which the owner has begun this one
    std::vector<Change> m_Changes;
    bool m_bReturning = false;
};
