/*
 * Encodes rows in a compressed record layout and shares repeated values among the rows of a page.
 * A row first becomes a list of fields holding its shortened values, and these become the bytes of
 * a record. In between, the fields of several rows may be passed through the sharing step, which
 * rewrites them in place and returns the block that the rewritten fields refer to. That step has
 * to come before the records are built, because it replaces values with prefixes and entry
 * numbers.
 */
#include "tests/support/CompressedFormat.h"

#include <algorithm>
#include <map>

#include "tests/support/Bytes.h"
#include "tests/support/Scsu.h"

namespace support {

namespace {

constexpr std::size_t columnsPerGroup = 30;
constexpr std::size_t largestShort = 8;
constexpr std::size_t largestInRow = 8000;
constexpr std::uint16_t outsideFlag = 0x8000;
// Values of one to eight bytes take the codes 2 to 9, that is emptyCode plus their size.
constexpr std::uint8_t nullCode = 0, emptyCode = 1, longCode = 10, setBitCode = 11, entryCode = 12, wideEntryCode = 13;

/// Fewest bytes, most significant first, with the sign bit turned around so that order is kept.
std::string shortNumber(std::string_view stored) {
    // The last stored byte is the most significant, so its sign fills the wide value before the
    // low bytes are copied over it.
    __int128 value = static_cast<signed char>(stored.back()) < 0 ? -1 : 0;
    std::memcpy(&value, stored.data(), stored.size());
    if (value == 0) {
        return {};
    }
    std::size_t size = 1;
    // Grows until the value fits as a signed number: 300 needs two bytes and comes out as 81 2C,
    // -1 needs one and comes out as 7F. Zero has already left as an empty string.
    while (value < -(__int128{1} << (8 * size - 1)) || value >= __int128{1} << (8 * size - 1)) {
        ++size;
    }
    std::string out;
    for (std::size_t i = size; i-- > 0;) {
        out += static_cast<char>(value >> 8 * i);
    }
    out[0] = static_cast<char>(out[0] ^ 0x80);
    return out;
}

std::string withoutTrailing(std::string bytes, char filler) {
    // When nothing but filler is found, npos plus one wraps to 0 and the result is empty.
    bytes.resize(bytes.find_last_not_of(filler) + 1);
    return bytes;
}

std::size_t groupsOf(std::size_t columns) {
    // The last group is not counted: 30 columns give 0, 31 give 1, 61 give 2. There must be at
    // least one column, since zero would wrap around.
    return (columns - 1) / columnsPerGroup;
}

void appendCount(std::string& out, std::size_t count) {
    // Up to 127 takes one byte; above that the high byte comes first with its top bit set, so 300
    // becomes 81 2C. The count must stay below 0x8000.
    if (count > 0x7F) {
        out += static_cast<char>(0x80 | count >> 8);
    }
    out += static_cast<char>(count);
}

}  // namespace

/// Sign and exponent in one byte, then ten bits for three digits.
std::string shortDecimal(std::string_view stored, int scale) {
    unsigned __int128 value = 0;
    // The first stored byte is the sign, the rest the magnitude without its decimal point.
    std::memcpy(&value, stored.data() + 1, stored.size() - 1);
    std::string digits;
    for (; value; value /= 10) {
        digits.insert(digits.begin(), static_cast<char>('0' + static_cast<int>(value % 10)));
    }
    if (digits.empty()) {
        return {};
    }
    // The power of ten of the leading digit, taken before trailing zeros are cut: 10.50 with scale
    // 2 has the digits 1050 and exponent 1. The result is C1 1A 40.
    const int exponent = static_cast<int>(digits.size()) - 1 - scale;
    digits = withoutTrailing(digits, '0');
    std::string out(1, static_cast<char>((stored[0] ? 0x80 : 0) | (exponent + 64)));
    std::uint32_t bits = 0;
    int count = 0;
    for (std::size_t i = 0; i < digits.size(); i += 3) {
        std::string group = digits.substr(i, 3);
        // A last group that is too short is filled on the right, so a lone 5 counts as 500.
        group.resize(3, '0');
        bits = bits << 10 | static_cast<std::uint32_t>(std::stoi(group));
        // Bits that do not fill a byte wait for the next group; those already written may fall out
        // at the top of the unsigned number.
        for (count += 10; count >= 8; count -= 8) {
            out += static_cast<char>(bits >> (count - 8));
        }
    }
    if (count) {
        out += static_cast<char>(bits << (8 - count));
    }
    return withoutTrailing(out, '\0');
}

std::string CompressedFormat::shortenValue(const SqlType& type, const std::string& stored) const {
    switch (type.id) {
        case type_id::tinyInt:
            return withoutTrailing(stored, '\0');
        case type_id::smallInt:
        case type_id::integer:
        case type_id::bigInt:
        case type_id::money:
        case type_id::smallMoney:
        case type_id::dateTime:
        case type_id::smallDateTime:
        case type_id::date:
        case type_id::time:
        case type_id::dateTime2:
        case type_id::dateTimeOffset:
            return shortNumber(stored);
        case type_id::decimal:
        case type_id::numeric:
            return shortDecimal(stored, type.scale);
        case type_id::floating:
        case type_id::real:
            // Turned around so that the low-order bytes come last, where zeros can be cut: a
            // double 1.0 shrinks to 3F F0.
            return withoutTrailing({stored.rbegin(), stored.rend()}, '\0');
        case type_id::character:
            return withoutTrailing(stored, ' ');
        case type_id::binary:
        case type_id::uniqueIdentifier:
            return withoutTrailing(stored, '\0');
        case type_id::timestamp:
            // Here leading zeros go instead; a value of nothing but zeros becomes empty.
            return stored.substr(std::min(stored.find_first_not_of('\0'), stored.size()));
        case type_id::nchar:
        case type_id::nvarChar: {
            std::string text = stored;
            // Padding is cut in whole UTF-16 units, and only for the fixed-length type; trailing
            // spaces of nvarchar belong to the value.
            while (type.id == type_id::nchar && text.ends_with(std::string_view(" \0", 2))) {
                text.resize(text.size() - 2);
            }
            if (!packsUnicode_ || type.mayBeLarge()) {
                return text;
            }
            std::string packed = packUnicode(text);
            // Plain UTF-16 has an even length, so an odd one marks packed text. A packed form of 4
            // bytes is made 5, and is used only if that is still shorter than the plain text.
            if (packed.size() % 2 == 0) {
                packed += '\x10';
            }
            return packed.size() < text.size() ? packed : text;
        }
        default:
            return stored;
    }
}

CompressedFormat::Fields CompressedFormat::shorten(const Row& row, std::uint64_t rowIndex,
                                                   const LargeValueStore& large) const {
    Fields fields;
    for (const StoredColumn& column : format_.columns()) {
        // The row is older than this column, so its record simply ends early. This relies on the
        // columns being listed in the order they were added.
        if (column.addedAtRow > rowIndex) {
            break;
        }
        const Cell& cell = row[column.cell];
        Field& field = fields.emplace_back();
        // A null in a column with id 0 is not left as null but becomes an empty value below.
        if (cell.isNull() && column.id != 0) {
            continue;
        }
        field.kind = Field::Kind::Bytes;
        if (cell.isNull()) {
            continue;
        }
        // Filled cells must go out before encoding, which would otherwise need the whole value in
        // memory.
        if (column.type.isOldLarge() || cell.kind() == Cell::Kind::Filled) {
            field = {Field::Kind::Outside, large(column.type, cell)};
            continue;
        }
        const std::string stored = column.type.encode(cell);
        if (column.type.id == type_id::bit) {
            // A bit lives entirely in its code; a clear one is an empty value.
            field.kind = stored[0] ? Field::Kind::SetBit : Field::Kind::Bytes;
        } else if (column.type.mayBeLarge() && stored.size() > largestInRow) {
            // The bytes are already encoded, so they are handed on as a stored cell.
            field = {Field::Kind::Outside, large(column.type, Cell::stored(stored))};
        } else {
            field.bytes = shortenValue(column.type, stored);
        }
    }
    return fields;
}

// Gathers the parts of the record in separate strings during one pass over the fields, then joins
// them: header, column count, codes, short data and, if there is any, long data with its table of
// ends.
std::string CompressedFormat::record(const Fields& fields, const Options& options) const {
    constexpr std::uint8_t compressed = 0x1, versionTag = 0x2, hasLong = 0x20;
    const std::uint8_t kind = options.kind == RecordKind::GhostRow ? 3 : 0;
    std::string codes((fields.size() + 1) / 2, '\0');
    std::string shortData;
    std::string shortSizes;
    std::string longData;
    std::string longCounts;
    std::vector<std::uint16_t> longEnds;
    std::size_t groupStart = 0;
    std::size_t longStart = 0;
    bool hasOutside = false;
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const Field& field = fields[i];
        std::uint8_t code = nullCode;
        if (field.kind == Field::Kind::SetBit) {
            code = setBitCode;
        } else if (field.kind == Field::Kind::Entry) {
            code = field.entry < 256 ? entryCode : wideEntryCode;
            // The bytes are little-endian, so the first alone holds an entry number below 256.
            shortData += raw(static_cast<std::uint16_t>(field.entry)).substr(0, code == entryCode ? 1 : 2);
        } else if (field.kind == Field::Kind::Outside || field.bytes.size() > largestShort) {
            code = longCode;
            longData += field.bytes;
            const bool isOutside = field.kind == Field::Kind::Outside;
            hasOutside = hasOutside || isOutside;
            // Ends add up over the long values: sizes 10 and 20 give 10 and 30. The top bit marks
            // a value stored outside, so the long data must stay below 0x8000 bytes.
            longEnds.push_back(static_cast<std::uint16_t>(longData.size() | (isOutside ? outsideFlag : 0)));
        } else if (field.kind == Field::Kind::Bytes) {
            code = static_cast<std::uint8_t>(emptyCode + field.bytes.size());
            shortData += field.bytes;
        }
        // Two codes share a byte, the earlier column in the low half.
        codes[i / 2] = static_cast<char>(codes[i / 2] | code << (i % 2 ? 4 : 0));
        if ((i + 1) % columnsPerGroup == 0) {
            // At most 30 values of 8 bytes each make 240, which fits in one byte.
            shortSizes += static_cast<char>(shortData.size() - groupStart);
            longCounts += static_cast<char>(longEnds.size() - longStart);
            groupStart = shortData.size();
            longStart = longEnds.size();
        }
    }
    // Drops the entry of a last group that came out exactly full: 60 columns wrote two, but one is
    // expected.
    shortSizes.resize(groupsOf(fields.size()));
    longCounts.resize(groupsOf(fields.size()));

    std::string out(1, static_cast<char>(compressed | kind << 2 | (longEnds.empty() ? 0 : hasLong) |
                                         (options.hasVersionTag ? versionTag : 0)));
    appendCount(out, fields.size());
    out += codes;
    out += shortSizes;
    out += shortData;
    if (!longEnds.empty()) {
        out += static_cast<char>(1 | (hasOutside ? 2 : 0));
        append<std::uint16_t>(out, static_cast<std::uint16_t>(longEnds.size()));
        for (const std::uint16_t end : longEnds) {
            append<std::uint16_t>(out, end);
        }
        out += longCounts;
        out += longData;
    }
    if (options.hasVersionTag) {
        out.append(14, '\x5A');
    }
    return out;
}

// Works in three passes over the rows: choose anchors, express values relative to them, then
// replace repeated results with entry numbers. The returned block holds the flags, row count, part
// ends, anchor record and dictionary.
std::string CompressedFormat::shareValues(std::vector<Fields>& rows) const {
    constexpr std::uint8_t hasAnchor = 0x2, hasDictionary = 0x4;
    constexpr std::size_t worthAnEntry = 3;
    // The longest value of a column serves as its anchor.
    Fields anchor(format_.columns().size());
    for (const Fields& row : rows) {
        // Goes by the size of the row, since older rows may have fewer fields than there are
        // columns.
        for (std::size_t i = 0; i < row.size(); ++i) {
            if (row[i].kind == Field::Kind::Bytes && format_.columns()[i].type.id != type_id::bit &&
                row[i].bytes.size() > std::max<std::size_t>(anchor[i].bytes.size(), 1)) {
                anchor[i] = row[i];
            }
        }
    }
    std::map<std::string, std::size_t> uses;
    for (Fields& row : rows) {
        for (std::size_t i = 0; i < row.size(); ++i) {
            Field& field = row[i];
            const std::string& shared = anchor[i].bytes;
            if (field.kind != Field::Kind::Bytes || format_.columns()[i].type.id == type_id::bit) {
                continue;
            }
            if (anchor[i].kind != Field::Kind::Null) {
                if (field.bytes == shared) {
                    // Empty now means equal to the anchor. A value that was really empty gets a
                    // zero count instead, so the two stay distinct.
                    field.bytes.clear();
                } else {
                    const auto end =
                        std::mismatch(field.bytes.begin(), field.bytes.end(), shared.begin(), shared.end());
                    const auto same = static_cast<std::size_t>(end.first - field.bytes.begin());
                    std::string value;
                    // With the anchor Berlin, Bern becomes the count 3 followed by n.
                    appendCount(value, same);
                    value.append(field.bytes, same);
                    field.bytes = std::move(value);
                }
            }
            // Counted in the form just written, over all columns together; values shorter than
            // three bytes add nothing and so never become entries.
            uses[field.bytes] += field.bytes.size() >= worthAnEntry;
        }
    }
    std::vector<std::string> entries;
    for (auto& [value, count] : uses) {
        if (count > 1) {
            // From here on the map holds the entry's number instead of its count, or all ones for
            // values that stay in the rows.
            count = entries.size();
            entries.push_back(value);
        } else {
            count = ~std::size_t{0};
        }
    }
    for (Fields& row : rows) {
        for (std::size_t i = 0; i < row.size(); ++i) {
            const auto use = row[i].kind == Field::Kind::Bytes ? uses.find(row[i].bytes) : uses.end();
            if (use != uses.end() && use->second != ~std::size_t{0} && format_.columns()[i].type.id != type_id::bit) {
                row[i] = {Field::Kind::Entry, {}, use->second};
            }
        }
    }

    const std::string anchorRow = record(anchor, {});
    std::string dictionary;
    append<std::uint16_t>(dictionary, static_cast<std::uint16_t>(entries.size()));
    std::string values;
    for (const std::string& entry : entries) {
        values += entry;
        // Ends are measured from the start of the values, not of the dictionary: entries of 3 and
        // 4 bytes give 3 and 7.
        append<std::uint16_t>(dictionary, static_cast<std::uint16_t>(values.size()));
    }
    dictionary += values;

    std::string out(1, static_cast<char>(hasAnchor | (entries.empty() ? 0 : hasDictionary)));
    append<std::uint16_t>(out, static_cast<std::uint16_t>(rows.size()));
    // Where each part ends.
    const std::size_t anchorEnd = out.size() + (entries.empty() ? 2 : 4) + anchorRow.size();
    // Counted from the start of the block, end fields included: an anchor record of 20 bytes ends
    // at 25, or at 27 when a dictionary adds its own end.
    append<std::uint16_t>(out, static_cast<std::uint16_t>(anchorEnd));
    if (!entries.empty()) {
        append<std::uint16_t>(out, static_cast<std::uint16_t>(anchorEnd + dictionary.size()));
    }
    out += anchorRow;
    if (!entries.empty()) {
        out += dictionary;
    }
    return out;
}

}  // namespace support
