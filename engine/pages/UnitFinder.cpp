#include "engine/pages/UnitFinder.h"

#include <algorithm>
#include <string>

#include "engine/values/ValueText.h"

namespace engine {

namespace {

constexpr std::size_t sampleCount = 100;

/// Pages may be lost, and the server's count is not always exact.
bool isNearly(std::int64_t found, std::int64_t counted) {
    return counted == LostRowset::unknownCount || (found >= counted / 2 && found - counted <= counted / 10);
}

/// Whether the record has a possible value where the column lies.
bool holds(const Record& record, const StoredColumn& column) {
    if (column.isDropped || column.nullBit > record.columnCount() || record.isNull(column.nullBit)) {
        return true;
    }
    ColumnType type;
    type.id = static_cast<TypeId>(column.typeId);
    type.precision = column.precision;
    type.scale = column.scale;
    std::string text;
    if (column.offset > 0) {
        return type.id == TypeId::Bit ||
               appendText(text, type, record.fixedBytes(static_cast<std::size_t>(column.offset), column.length));
    }
    const Record::Variable value = record.variable(static_cast<std::size_t>(-column.offset));
    const bool isText = type.id == TypeId::NVarChar || type.id == TypeId::NText;
    return value.isOutside || ((column.length == 0 || value.bytes.size() <= column.length) &&
                               (!isText || value.bytes.size() % sizeof(char16_t) == 0));
}

}  // namespace

UnitFinder::UnitFinder(const SystemRecords& records, const std::unordered_set<UnitId>& known) : records_(records) {
    for (const UnitId id : records.units()) {
        if (!known.contains(id)) {
            units_.push_back(look(records, id));
        }
    }
}

UnitFinder::Found UnitFinder::look(const SystemRecords& records, UnitId id) {
    Found unit;
    unit.id = id;
    records.look(id, [&unit](const Record& record, RecordId place) {
        ++unit.rows;
        unit.fixedEnd = std::max(unit.fixedEnd, record.fixedEnd());
        unit.columns = std::max<std::size_t>(unit.columns, record.columnCount());
        unit.variables = std::max<std::size_t>(unit.variables, record.variableCount());
        if (unit.samples.size() < sampleCount) {
            unit.samples.push_back(place);
        }
    });
    return unit;
}

void UnitFinder::find(std::span<LostRowset> lost, const std::function<void()>& tell) {
    // First those with the very number of rows, then, among what is left, those with about as many.
    for (const bool isExact : {true, false}) {
        const auto mayBe = [&](const LostRowset& one, const Found& unit) {
            const bool isRight = isExact ? unit.rows == one.rowCount : isNearly(unit.rows, one.rowCount);
            return !unit.isTaken && one.rowset->rows.id == 0 && one.rowCount != 0 && isRight &&
                   fits(records_, unit, *one.rowset);
        };
        for (bool hasChanged = true; hasChanged;) {
            hasChanged = false;
            for (LostRowset& one : lost) {
                tell();
                const auto isItsUnit = [&](const Found& unit) { return mayBe(one, unit); };
                const auto unit = std::find_if(units_.begin(), units_.end(), isItsUnit);
                if (unit == units_.end() || std::find_if(unit + 1, units_.end(), isItsUnit) != units_.end() ||
                    std::count_if(lost.begin(), lost.end(),
                                  [&](const LostRowset& other) { return mayBe(other, *unit); }) != 1) {
                    continue;
                }
                one.rowset->rows.id = unit->id;
                one.rowset->isGuessed = true;
                unit->isTaken = hasChanged = true;
            }
        }
    }
}

bool UnitFinder::agree(const SystemRecords& records, const Rowset& rowset) {
    const Found unit = look(records, ownerOf(rowset.rows.id));
    return unit.rows == 0 || fits(records, unit, rowset);
}

bool UnitFinder::fits(const SystemRecords& records, const Found& unit, const Rowset& rowset) {
    std::size_t columns = 0;
    std::size_t variables = 0;
    for (const StoredColumn& column : rowset.columns) {
        columns = std::max<std::size_t>(columns, column.nullBit);
        variables = std::max<std::size_t>(variables, column.offset < 0 ? static_cast<std::size_t>(-column.offset) : 0);
    }
    if (unit.fixedEnd != rowset.fixedEnd(columns) || unit.columns != columns || unit.variables > variables) {
        return false;
    }
    return std::all_of(unit.samples.begin(), unit.samples.end(), [&](RecordId place) {
        bool isRight = false;
        records.read(place, [&](const Record& record) {
            isRight = std::all_of(rowset.columns.begin(), rowset.columns.end(),
                                  [&](const StoredColumn& column) { return holds(record, column); });
        });
        return isRight;
    });
}

}  // namespace engine
