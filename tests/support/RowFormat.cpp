/*
 * Turns the cells of a row into the bytes of its record. The constructor settles once where each
 * column lies: at a fixed offset, in a shared bit byte, in a numbered variable slot or among the
 * sparse values. For a row, `build` then writes the fixed part, the NULL bits and the variable
 * part in that order; `addVariable` fills the slots, and `moveOut` shortens them before their ends
 * are written. The record and the slots are members that the next call uses again, so one object
 * builds one record at a time.
 */
#include "tests/support/RowFormat.h"

#include <algorithm>

#include "tests/support/Bytes.h"
#include "tests/support/CompressedFormat.h"

namespace support {

namespace {

// Checked before the version tag is appended, so those 14 bytes come on top.
constexpr std::size_t largestRecord = 8060;
constexpr std::size_t largestInRow = 8000;
constexpr std::size_t rowOverflowLink = 24;
constexpr std::size_t smallestRecord = 9;  // room for a stub
// The kind sits below these in the status byte: the highest one, 6, shifted by one gives 0x0C and
// can't touch 0x10.
constexpr std::uint8_t hasNullBits = 0x10, hasVariable = 0x20, hasVersionTag = 0x40;
// Shares two bytes with the end of a variable column, which works as long as ends stay below
// 0x8000.
constexpr std::uint16_t outsideFlag = 0x8000;

/// Fills what the server leaves as it was: NULL columns of fixed length, spare bits.
constexpr char garbage = '\x5A';

/// The sparse columns of one row that have a value.
struct SparseValues {
    std::uint16_t count = 0;
    std::string ids{};
    // Counted from the first value, as the length of what stands before it is known only when all
    // columns are in.
    std::vector<std::size_t> ends{};
    std::string values{};

    void add(const StoredColumn& column, const Cell& cell) {
        if (!cell.isNull()) {
            ++count;
            append<std::uint16_t>(ids, static_cast<std::uint16_t>(column.id));
            values += column.type.encode(cell);
            ends.push_back(values.size());
        }
    }

    std::string packed() const {
        // The length is given because the literal holds a zero byte.
        std::string bytes("\5\0", 2);
        append<std::uint16_t>(bytes, count);
        bytes += ids;
        // Two values of 4 and 3 bytes: header and ids take 8, the two ends 4, so the values begin
        // at 12 and the ends read 16 and 19.
        const std::size_t begin = bytes.size() + 2 * ends.size();
        for (const std::size_t end : ends) {
            append<std::uint16_t>(bytes, static_cast<std::uint16_t>(begin + end));
        }
        return bytes + values;
    }
};

}  // namespace

RowFormat::RowFormat(std::vector<StoredColumn> columns) : columns_(std::move(columns)) {
    // Starts full, so that the first bit column takes a new byte.
    std::int16_t bits = 8;
    std::int16_t bitOffset = 0;
    std::int16_t order = 0;
    bool hasSparse = false;
    for (StoredColumn& column : columns_) {
        if (column.isSparse) {
            hasSparse = true;
            continue;
        }
        column.order = ++order;
        column.nullBit = column.nullBit ? column.nullBit : order;
        // The uniquifier and short decimals get a variable slot whatever their type. Slots count
        // -1, -2 and so on, which can't be mixed up with fixed offsets, as those begin at 4.
        if (column.type.isVariable() || column.isShortDecimal || column.id == 0) {
            column.offset = static_cast<std::int16_t>(-static_cast<std::int16_t>(++variableCount_));
            continue;
        }
        // Bit columns share a byte even with others between them: bit, int, bit gives byte 4 bit
        // 0, bytes 5 to 8, then byte 4 bit 1.
        if (column.type.id == type_id::bit) {
            if (bits == 8) {
                bits = 0;
                bitOffset = static_cast<std::int16_t>(fixedEnd_++);
            }
            column.offset = bitOffset;
            column.bit = static_cast<std::uint8_t>(bits++);
            continue;
        }
        column.offset = static_cast<std::int16_t>(fixedEnd_);
        fixedEnd_ = static_cast<std::uint16_t>(fixedEnd_ + column.type.length);
    }
    // All sparse columns together take one more slot, the last.
    variables_.resize(variableCount_ + hasSparse);
}

const std::string& RowFormat::build(const Row& row, const Options& options, const LargeValueStore& large) {
    auto status = static_cast<std::uint8_t>(static_cast<std::uint8_t>(options.kind) << 1);
    std::size_t present = 0;
    std::size_t fixedEnd = 4;
    // Measures before anything is written: a column added at row 100 is missing from rows 0 to 99,
    // so their fixed part and their column count may be smaller.
    for (const StoredColumn& column : columns_) {
        if (column.addedAtRow <= options.rowIndex && !column.isSparse) {
            // Old servers leave places for computed columns.
            present = std::max(present + 1, static_cast<std::size_t>(column.nullBit));
            if (column.offset > 0) {
                const std::int32_t size = column.type.id == type_id::bit ? 1 : column.type.length;
                fixedEnd = std::max(fixedEnd, static_cast<std::size_t>(column.offset + size));
            }
        }
    }
    record_.assign(fixedEnd, garbage);
    std::string nulls((present + 7) / 8, garbage);
    for (Variable& variable : variables_) {
        variable.bytes.clear();
        variable.isOutside = false;
        variable.column = nullptr;
    }
    SparseValues sparse;
    for (const StoredColumn& column : columns_) {
        if (column.addedAtRow > options.rowIndex) {
            continue;
        }
        if (column.isSparse) {
            sparse.add(column, row[column.cell]);
            continue;
        }
        const Cell& cell = row[column.cell];
        const auto nullBit = static_cast<std::size_t>(column.nullBit - 1);
        const int mask = 1 << nullBit % 8;
        // An empty uniquifier is not NULL: the first row of a key has none.
        const bool isNull = cell.isNull() && column.id != 0;
        // Needs clearing as well as setting, since the bytes begin as garbage. Null bit 9 has
        // index 8, thus mask 1 in the second byte.
        nulls[nullBit / 8] = static_cast<char>(isNull ? nulls[nullBit / 8] | mask : nulls[nullBit / 8] & ~mask);
        if (cell.isNull()) {
            continue;
        }
        if (column.offset < 0) {
            addVariable(column, cell, large);
            continue;
        }
        const auto at = static_cast<std::size_t>(column.offset);
        if (column.type.id == type_id::bit) {
            const int bit = 1 << column.bit;
            const bool isSet = column.type.encode(cell)[0] != 0;
            record_[at] = static_cast<char>(isSet ? record_[at] | bit : record_[at] & ~bit);
        } else if (cell.kind() == Cell::Kind::Number && column.type.id != type_id::money &&
                   column.type.id != type_id::smallMoney && column.type.length <= 8 &&
                   (column.type.id == type_id::integer || column.type.id == type_id::bigInt ||
                    column.type.id == type_id::smallInt || column.type.id == type_id::tinyInt)) {
            const std::int64_t number = cell.number();
            // Takes the low bytes of the number, which come first on a little-endian machine: a
            // smallint of 300 becomes 2C 01.
            std::memcpy(record_.data() + at, &number, static_cast<std::size_t>(column.type.length));
        } else {
            const std::string bytes = column.type.encode(cell);
            std::copy(bytes.begin(), bytes.end(), record_.data() + at);
        }
    }
    put<std::uint16_t>(record_.data() + 2, static_cast<std::uint16_t>(fixedEnd));
    if (present > 0) {  // a row of nothing but sparse columns has neither count nor bits
        status |= hasNullBits;
        append<std::uint16_t>(record_, static_cast<std::uint16_t>(present));
        record_ += nulls;
    }

    if (sparse.count != 0) {
        // Marked as outside so that `moveOut` passes over it, which it must: this slot has no
        // column to take a type from.
        variables_.back() = {.bytes = sparse.packed(), .isOutside = true};
    }
    // Empty columns at the end are left out.
    const std::string backPointer =
        options.kind == RecordKind::Forwarded ? std::string("\0\4", 2) + options.stub.stored() : "";
    // Lengths 3, 0, 2, 0 leave three entries; the empty one in the middle stays and repeats the
    // end before it.
    std::size_t count = variables_.size();
    while (count > 0 && variables_[count - 1].bytes.empty()) {
        --count;
    }
    if (count > 0 || !backPointer.empty()) {
        status |= hasVariable;
        moveOut(record_.size() + 2 + 2 * count, large);
        const std::size_t entries = count + !backPointer.empty();
        append<std::uint16_t>(record_, static_cast<std::uint16_t>(entries));
        // Ends count from the start of the record. With 11 bytes so far and values of 3 and 5, the
        // count brings it to 13, the values begin at 17 and the ends are 20 and 25.
        std::size_t end = record_.size() + entries * 2;
        for (std::size_t i = 0; i < count; ++i) {
            end += variables_[i].bytes.size();
            append<std::uint16_t>(record_,
                                  static_cast<std::uint16_t>(end | (variables_[i].isOutside ? outsideFlag : 0)));
        }
        if (!backPointer.empty()) {
            append<std::uint16_t>(record_, static_cast<std::uint16_t>((end + backPointer.size()) | outsideFlag));
        }
        for (std::size_t i = 0; i < count; ++i) {
            record_ += variables_[i].bytes;
        }
        record_ += backPointer;
    }
    // A lone NULL varchar makes 4 + 2 + 1 = 7 bytes and gets two more. This only ever lengthens
    // the record.
    record_.resize(std::max(record_.size(), smallestRecord), garbage);
    if (options.hasVersionTag) {
        status |= hasVersionTag;
        record_.append(14, garbage);
    }
    // Written last, when all flags are known; the fixed part has at least 4 bytes, so both places
    // exist.
    record_[0] = static_cast<char>(status);
    record_[1] = 0;
    return record_;
}

void RowFormat::addVariable(const StoredColumn& column, const Cell& cell, const LargeValueStore& large) {
    Variable& variable = variables_[static_cast<std::size_t>(-column.offset - 1)];
    variable.column = &column;
    const bool isFilled = cell.kind() == Cell::Kind::Filled;
    // Old large types go outside whatever their length, even when empty; a filled cell does so
    // when its number is above 0.
    if (column.type.isOldLarge() || (isFilled && cell.number() > 0)) {
        variable.bytes = large(column.type, cell);
        variable.isOutside = true;
        return;
    }
    variable.bytes = isFilled ? "" : column.type.encode(cell);
    if (column.isShortDecimal) {
        variable.bytes = shortDecimal(variable.bytes, column.type.scale);
    }
    // Exactly 8000 bytes still stay in the row here, though `moveOut` may send them away later.
    if (column.type.mayBeLarge() && variable.bytes.size() > largestInRow) {
        variable.bytes = large(column.type, Cell::stored(std::move(variable.bytes)));
        variable.isOutside = true;
    }
}

/// A row that is too long for a page gives its longest values away.
void RowFormat::moveOut(std::size_t recordSize, const LargeValueStore& large) {
    for (const Variable& variable : variables_) {
        recordSize += variable.bytes.size();
    }
    // Values of 5000 and 4000 bytes in a record of 9020: the first goes, and if its link takes 24
    // bytes, 4044 remain and the second stays.
    while (recordSize > largestRecord) {
        const auto longest =
            std::max_element(variables_.begin(), variables_.end(), [](const Variable& a, const Variable& b) {
                return (a.isOutside ? 0 : a.bytes.size()) < (b.isOutside ? 0 : b.bytes.size());
            });
        // Nothing is gained by moving a value no longer than its link. The break also keeps empty
        // slots, which may have no column, from being used below.
        if (longest->isOutside || longest->bytes.size() <= rowOverflowLink) {
            break;
        }
        recordSize -= longest->bytes.size();
        longest->bytes = large(longest->column->type, Cell::stored(std::move(longest->bytes)));
        longest->isOutside = true;
        recordSize += longest->bytes.size();
    }
}

std::string RowFormat::stub(RowId target) {
    std::string record(1, static_cast<char>(static_cast<int>(RecordKind::Stub) << 1));
    record += target.stored();
    return record;
}

}  // namespace support
