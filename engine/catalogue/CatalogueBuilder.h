#pragma once

#include <functional>
#include <map>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/catalogue/CatalogueReader.h"
#include "engine/catalogue/SystemTables.h"
#include "engine/pages/UnitFinder.h"

namespace engine {

/// Fills a catalogue from the system tables. What all servers have in common is done here; the derived builders know
/// how their servers keep storage, keys and texts.
///
/// Each record stands for itself: a damaged one costs what it tells and nothing else.
class CatalogueBuilder {
public:
    static std::unique_ptr<CatalogueBuilder> forLayout(Layout layout, const SystemRecords& records,
                                                       const BackupSet& set);
    virtual ~CatalogueBuilder() = default;

    StoredCatalogue build(Progress* progress);

protected:
    CatalogueBuilder(const SystemRecords& records, Layout layout, const BackupSet& set);

    /// The index behind a primary key or unique constraint, or what keeps the rows themselves.
    struct KeyIndex {
        std::int32_t id = 0;  // 0 = heap, 1 = clustered
        bool isPrimary = false;
        std::u16string name;
        std::vector<KeyColumn> columns;
    };
    struct ReferenceParts {
        ObjectId referenced = 0;
        std::vector<std::int32_t> columns;
        std::vector<std::int32_t> referencedColumns;
    };
    using KeyIndexes = std::unordered_map<ObjectId, std::vector<KeyIndex>>;  // by table
    using ReferencesByKey = std::unordered_map<ObjectId, ReferenceParts>;    // by foreign key
    using TablesOfTypes = std::unordered_map<std::int32_t, ObjectId>;        // by table type

    virtual void readStorage() = 0;
    virtual KeyIndexes readKeyIndexes() = 0;
    virtual ReferencesByKey readReferenceParts() = 0;
    virtual TablesOfTypes readTablesOfTypes() { return {}; }
    virtual Unit usualUnit(ObjectId systemTable) const = 0;

    void walk(const Unit& unit, const SystemRecords::Visit& visit) { records_.walk(unit, visit); }
    /// Through the storage read before, or where the server always puts this table.
    void walk(ObjectId systemTable, const SystemRecords::Visit& visit);

    /// A server's count of rows, or `unknownCount` where the database has no room for so many.
    std::int64_t credible(std::int64_t rowCount) const;
    static constexpr std::int64_t unknownCount = LostRowset::unknownCount;

    void addRowset(ObjectId table, Rowset rowset, std::int64_t rowCount);
    /// A rowset with rows of a table, though nothing tells of which.
    void addOwnerless(Rowset rowset) { ownerless_.push_back(std::move(rowset)); }

    const SystemRecords& records() const { return records_; }
    /// To be called between small units of work. Throws `Stopped`.
    void tell() const;

private:
    /// What only this builder needs to know of an object.
    struct Details {
        std::uint32_t status = 0;
        std::int32_t column = 0;
    };
    const Details& details(ObjectId object) const;

    void readObjects();
    void readSchemas();
    void readUserTypes();
    void findTablesOfTypes();
    void readColumns();
    void readReferences();
    void readTexts();
    void readExpressions();
    void makeConstraints();
    void keepNamesApart();
    void addNamelessTables();
    ObjectId addNamelessTable(ObjectId id);
    ObjectId unusedId() const;
    void placeOwnerless();
    ObjectId tableOf(const Rowset& rowset) const;
    void completeColumns();
    void doubtLayouts();
    void makeKeys();
    void forbidNulls(const Key& key);
    void restoreLayouts();
    bool restoreLayout(Rowset& rowset, const std::vector<Column>& columns, const std::vector<KeyIndex>& indexes,
                       std::size_t lostCount) const;
    void makeForeignKeys();
    ColumnType typeOf(const Record& record, const TypePlaces& places) const;
    void readCollation();
    Collation collation(std::uint32_t number) const;

    const SystemRecords& records_;
    const Layout layout_;
    const SystemTables& tables_;
    const BackupSet& set_;
    StoredCatalogue result_;
    std::uint32_t defaultCollation_ = 0;             // as columns store it; 0 = not known
    std::unordered_map<ObjectId, Details> details_;  // of every object met, those left out of the catalogue included
    std::vector<Rowset> ownerless_;
    KeyIndexes keyIndexes_;
    std::map<std::pair<ObjectId, std::int32_t>, StoredText> expressions_;  // of computed columns
    Progress* progress_ = nullptr;
    std::uint64_t steps_ = 0;
};

}  // namespace engine
