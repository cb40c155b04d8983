#pragma once

#include <array>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/Database.h"
#include "engine/LossList.h"
#include "engine/pages/DataPages.h"
#include "engine/pages/PageSlots.h"
#include "engine/pages/PageStore.h"
#include "engine/records/CompressedRecord.h"
#include "engine/records/LargeReader.h"
#include "engine/records/LateChanges.h"
#include "engine/records/Record.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// What a cursor needs to know of its table. All of it outlives the cursor.
struct TableSource {
    ObjectId id = 0;
    const std::vector<Rowset>* rowsets = nullptr;
    const std::vector<Column>* columns = nullptr;
    /// Nothing where no page was changed late.
    std::shared_ptr<const LateChanges> late{};
};

/// Hears how many rows a cursor gave, once it has come to its end.
using AtEnd = std::function<void(std::uint64_t rows)>;

/// Walks a table's pages, rowset by rowset, each in page order, and takes the rows apart.
class TableCursor final : public RowCursor {
public:
    TableCursor(const PageStore& store, LossList& losses, TurnAdvanced turnAdvanced, const TableSource& table,
                RowPosition start, RowPosition end, Progress* progress, AtEnd atEnd);

    bool next() override;
    RowPosition position() const override;
    const std::vector<Value>& values() const override { return values_; }
    const std::vector<const Column*>& columns() const override { return columns_; }

private:
    enum class Place : std::uint8_t { Nowhere, Fixed, Bit, Variable, ShortDecimal, Sparse, Field, Encrypted, Unknown };

    /// Where one column lies in the records of the current rowset.
    struct Plan {
        Place place = Place::Nowhere;
        std::uint8_t bit = 0;
        std::uint16_t offset = 0;  // or number of the variable column
        std::uint16_t length = 0;
        std::uint16_t nullBit = 0;
        std::uint16_t field = 0;             // in a compressed record
        const std::string* later = nullptr;  // the value of rows that are older than the column
    };

    bool nextRow();
    bool isAtEnd() const;
    /// Whether a newer copy of the current row stands on another page.
    bool isOutdated();
    std::size_t rowsetOf(PageId page) const;
    void enterRowset(std::size_t index);
    Plan planFor(const Column& column, const Rowset& rowset) const;
    /// Steps to the next data page; when allocation turns out broken, again after a pass over everything.
    bool stepPage();
    bool nextPage();
    bool readRecord(std::string_view bytes);
    /// To be asked of each slot in turn: the ones before speak for it, or against it.
    bool isSoundOnDamagedPage(std::uint16_t slot);
    bool readFromDamagedPage();
    bool readPlain(std::string_view bytes);
    bool readMoved(std::string_view stub);
    void readColumns(const Record& record);
    bool isElsewhere(const Record& moved);
    bool loadOther(PageId page);
    bool readCompressed(std::string_view bytes);
    /// Of a row that is older than the column.
    Value laterValue(std::size_t column);
    void readSparse(const Record& record);
    Value ofVariable(std::size_t column, const Record::Variable& variable);
    Value outside(std::size_t column, std::string_view pointer);
    Value wholeDecimal(std::size_t column, std::string_view compact);

    const PageStore& store_;
    LossList& losses_;
    const TurnAdvanced turnAdvanced_;
    const TableSource table_;
    AtEnd atEnd_;
    std::uint64_t given_ = 0;
    Pulse pulse_;
    std::vector<const Column*> columns_;
    std::unordered_map<std::int32_t, std::size_t> sparse_;  // from the ids of sparse columns to their places
    std::vector<Value> values_;
    std::vector<std::string> decimals_;                // of each column that keeps them in fewer bytes
    std::vector<std::unique_ptr<LargeReader>> large_;  // of each column that has needed one
    LargeWalk largeWalk_;

    std::unique_ptr<RowKeys> keys_;                      // of the current rowset
    std::unique_ptr<std::array<char, pageSize>> other_;  // a page to which a moved row leads
    PageId otherId_;

    std::size_t rowset_ = 0;
    std::vector<Plan> plans_;
    std::size_t knownPlaces_ = 0;  // how many columns a record can have, as far as the catalogue knows
    bool hasToldOfColumns_ = false;
    bool hasToldOfLostValue_ = false;
    std::unique_ptr<CompressedRecords> compressed_;
    std::vector<StoredField> fields_;

    std::unique_ptr<DataPages> pages_;
    PageId from_;  // the next page is not before this one
    bool isFromUnlisted_ = false;
    const char* page_ = nullptr;
    PageId pageId_;
    bool mayBeOutdated_ = false;  // some rows of the page may have newer copies elsewhere
    PageSlots records_;
    std::uint16_t slot_ = 0;
    std::uint16_t nextSlot_ = 0;
    std::uint16_t slots_ = 0;
    // On a damaged page:
    RecordId lastSound_;
    std::size_t taken_ = 0;  // bytes of its records

    RecordId end_;  // file 0 = to the end
    std::size_t endRowset_ = 0;
};

/// Positions that cut a table into up to `parts` ranges of about equal size. Throws `Contradiction` or `Stopped`.
std::vector<RowPosition> splitTable(const PageStore& store, const std::vector<Rowset>& rowsets, std::size_t parts,
                                    Progress* progress);

}  // namespace engine
