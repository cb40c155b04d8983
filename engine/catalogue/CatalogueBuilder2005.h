#pragma once

#include <map>
#include <unordered_map>
#include <unordered_set>

#include "engine/catalogue/CatalogueBuilder.h"

namespace engine {

/// The system tables of 2005 and all later servers. Only the column layouts moved, with 2008.
class CatalogueBuilder2005 : public CatalogueBuilder {
public:
    CatalogueBuilder2005(const SystemRecords& records, Layout layout, const BackupSet& set);

private:
    using RowsetId = std::uint64_t;
    struct OwnedRowset {
        ObjectId table = 0;
        std::int64_t rowCount = 0;
        bool isHeap = false;
        Rowset rowset;
    };

    void readStorage() override;
    KeyIndexes readKeyIndexes() override;
    ReferencesByKey readReferenceParts() override;
    TablesOfTypes readTablesOfTypes() override;
    Unit usualUnit(ObjectId systemTable) const override;

    void readUnits();
    void readRowsets();
    void readRowsetsOfIndexes();
    void addRowsetsOfUnits();
    void readColumnLayouts();
    void readColumnLayouts2005();
    void findLostUnits();
    void readLaterValues();
    void leaveOutRebuilt();
    void noteDoubt(RowsetId rowset, RecordId record);
    OwnedRowset* ownerOfLayout(RowsetId rowset);
    Unit unitOf(RowsetId rowset) const;

    const Layout layout_;
    std::unordered_map<RowsetId, Unit> units_;
    std::unordered_set<UnitId> knownUnits_;      // those of indexes and large values, too
    std::map<RowsetId, OwnedRowset> rowsets_;    // in the order in which a table's partitions were made
    std::unordered_set<RowsetId> indexRowsets_;  // hold no rows
    std::unordered_set<RowsetId> doubtful_;      // some of what tells of them comes from damaged pages
    bool hasPassedOver_ = false;                 // all pages are filed: what is lost can be looked for
};

}  // namespace engine
