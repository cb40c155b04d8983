#include "engine/catalogue/CatalogueBuilder2000.h"

#include <algorithm>

namespace engine {

namespace {

namespace indexes {  // sysindexes
constexpr ObjectId table = 2;
constexpr std::size_t object = 4, status = 8, firstPage = 12, id = 18, rowCount = 44, firstIam = 68;
constexpr Place keys = variable(1), name = variable(2);
constexpr std::int16_t clustered = 1;  // 0 = heap
constexpr std::uint32_t uniqueFlag = 0x2, primaryFlag = 0x800, uniqueConstraintFlag = 0x1000;
constexpr std::size_t keySize = 32, keyColumn = 16, keyIsLocator = 30;
}  // namespace indexes

namespace columns {  // syscolumns
constexpr ObjectId table = 3;
constexpr std::size_t object = 4, type = 8, length = 12, precision = 14, scale = 15, id = 16, offset = 18,
                      bitPosition = 20, number = 32, collation = 38;
}  // namespace columns

namespace references {  // sysreferences
constexpr ObjectId table = 14;
constexpr std::size_t key = 4, referenced = 12;
constexpr Place ownColumns = variable(1), referencedColumns = variable(2);
}  // namespace references

constexpr std::size_t pagePointerSize = 6;

/// Of an index, in their order. What it has beside them leads to the rows.
std::vector<std::int32_t> keyColumns(const Record& index) {
    std::vector<std::int32_t> ids;
    const std::string_view keys = indexes::keys.bytes(index);
    for (std::size_t at = 0; at + indexes::keySize <= keys.size(); at += indexes::keySize) {
        if (numberAt<std::uint16_t>(keys, at + indexes::keyIsLocator) == 0) {
            ids.push_back(numberAt<std::uint16_t>(keys, at + indexes::keyColumn));
        }
    }
    return ids;
}

std::vector<std::int32_t> columnIds(std::string_view bytes) {
    std::vector<std::int32_t> ids;
    for (std::size_t at = 0; at + sizeof(std::uint16_t) <= bytes.size(); at += sizeof(std::uint16_t)) {
        if (const auto id = numberAt<std::uint16_t>(bytes, at); id != 0) {
            ids.push_back(id);
        }
    }
    return ids;
}

}  // namespace

CatalogueBuilder2000::CatalogueBuilder2000(const SystemRecords& records, const BackupSet& set)
    : CatalogueBuilder(records, Layout::Server2000, set) {}

Unit CatalogueBuilder2000::usualUnit(ObjectId systemTable) const {
    return {unitId(static_cast<std::uint32_t>(systemTable)), {}, {}};
}

void CatalogueBuilder2000::readStorage() {
    struct Stored {
        Rowset rowset;
        std::int64_t rowCount = unknownCount;
        std::vector<std::int32_t> keyColumns;  // that tell each row from all others
    };
    std::unordered_map<ObjectId, Stored> tables;
    walk(usualUnit(indexes::table), [&](const Record& record, RecordId place) {
        if (record.fixed<std::uint16_t>(indexes::id) > indexes::clustered) {
            return;
        }
        const auto id = record.fixed<ObjectId>(indexes::object);
        if (record.fixed<std::uint16_t>(indexes::id) == indexes::clustered && tables.contains(id)) {
            return;  // it is being made: a heap is the table until its clustered index is done
        }
        Stored& table = tables[id];
        table.rowset.id = static_cast<std::uint64_t>(id);
        table.rowset.isDoubtful = records().isDoubtful(place);
        table.rowset.rows = {unitId(static_cast<std::uint32_t>(id)),
                             pageIdAt(record.fixedBytes(indexes::firstIam, pagePointerSize), 0),
                             pageIdAt(record.fixedBytes(indexes::firstPage, pagePointerSize), 0), true};
        table.rowCount = credible(record.fixed<std::int64_t>(indexes::rowCount));
        if ((record.fixed<std::uint32_t>(indexes::status) & indexes::uniqueFlag) != 0) {
            table.keyColumns = keyColumns(record);
        }
    });
    const auto ofColumns = tables.find(columns::table);
    walk(ofColumns != tables.end() ? ofColumns->second.rowset.rows : usualUnit(columns::table),
         [&](const Record& record, RecordId) {
             const auto id = record.fixed<ObjectId>(columns::object);
             if (record.fixed<std::int16_t>(columns::number) != 0) {
                 return;  // a parameter
             }
             const auto offset = record.fixed<std::int16_t>(columns::offset);
             if (offset == 0) {  // a computed column, or one of a view
                 if (const auto table = tables.find(id); table != tables.end()) {
                     ++table->second.rowset.emptyPlaces;
                 }
                 return;
             }
             // Pages carry the object's id: rows can be found even where the entry for their storage is lost.
             const auto [table, isNew] = tables.try_emplace(id);
             if (isNew) {
                 table->second.rowset.id = static_cast<std::uint64_t>(id);
                 table->second.rowset.rows = usualUnit(id);
             }
             StoredColumn column;
             column.id = record.fixed<std::int16_t>(columns::id);
             column.order = column.id;
             column.offset = offset;
             column.length =
                 static_cast<std::uint16_t>(std::max<std::int16_t>(record.fixed<std::int16_t>(columns::length), 0));
             column.nullBit = static_cast<std::uint16_t>(column.id);
             column.bitPosition = record.fixed<std::uint8_t>(columns::bitPosition);
             column.typeId = record.fixed<std::uint8_t>(columns::type);
             column.precision = record.fixed<std::uint8_t>(columns::precision);
             column.scale = record.fixed<std::uint8_t>(columns::scale);
             column.collation = record.fixed<std::uint32_t>(columns::collation);
             table->second.rowset.columns.push_back(column);
         });
    for (auto& [id, table] : tables) {
        std::sort(table.rowset.columns.begin(), table.rowset.columns.end(),
                  [](const StoredColumn& one, const StoredColumn& other) { return one.order < other.order; });
        // A part of a key, without its computed columns, is the same in many rows.
        const bool isKeyStored = std::ranges::all_of(table.keyColumns, [&columns = table.rowset.columns](auto column) {
            return std::ranges::count(columns, column, &StoredColumn::id) != 0;
        });
        for (StoredColumn& column : table.rowset.columns) {
            column.isKey = isKeyStored && std::ranges::count(table.keyColumns, column.id) != 0;
        }
        addRowset(id, std::move(table.rowset), table.rowCount);
    }
}

CatalogueBuilder::KeyIndexes CatalogueBuilder2000::readKeyIndexes() {
    KeyIndexes result;
    walk(indexes::table, [&](const Record& record, RecordId) {
        const auto status = record.fixed<std::uint32_t>(indexes::status);
        if ((status & (indexes::primaryFlag | indexes::uniqueConstraintFlag)) == 0) {
            return;
        }
        KeyIndex index;
        index.id = record.fixed<std::uint16_t>(indexes::id);
        index.isPrimary = (status & indexes::primaryFlag) != 0;
        index.name = indexes::name.text(record);
        for (const std::int32_t column : keyColumns(record)) {
            index.columns.push_back({column, false});
        }
        result[record.fixed<ObjectId>(indexes::object)].push_back(std::move(index));
    });
    return result;
}

CatalogueBuilder::ReferencesByKey CatalogueBuilder2000::readReferenceParts() {
    ReferencesByKey result;
    walk(references::table, [&](const Record& record, RecordId) {
        result[record.fixed<ObjectId>(references::key)] = {record.fixed<ObjectId>(references::referenced),
                                                           columnIds(references::ownColumns.bytes(record)),
                                                           columnIds(references::referencedColumns.bytes(record))};
    });
    return result;
}

}  // namespace engine
