/*
 * Finds out from the values themselves which end of a column's compressed dates, times or floats
 * comes first, and restores them to full length. OrderVotes::add expands a value both ways through
 * expandInOrder and lets makesSense judge the results; order then weighs the counts, and its
 * answer goes into later calls of expandInOrder. The expansions append to their output and may
 * leave bytes there even when they answer false.
 */
#include "engine/records/ValueOrder.h"

#include <algorithm>
#include <cstdlib>

#include "engine/records/Record.h"
#include "engine/values/NumberText.h"
#include "engine/values/Value.h"

namespace engine {

namespace {

constexpr std::size_t daySize = 3;
constexpr std::size_t zoneSize = 2;

// At most eight bytes, or the copy would run past `number`. Those that are missing count as zero
// at the high end: 01 02 gives 0x0201, or 513, on a little-endian machine.
std::uint64_t littleEndian(std::string_view bytes) {
    std::uint64_t number = 0;
    std::memcpy(&number, bytes.data(), bytes.size());
    return number;
}

/// 1795 to 2154, or the day that stands for "never".
bool isLikelyDay(std::uint64_t day) {
    // The range is that of days whose highest byte is 0A or 0B, so a day in the wrong order falls
    // into it only when its lowest byte happens to be one of these.
    constexpr std::uint64_t first = 0x0A0000, last = 0x0BFFFF, never = 3652058;  // 9999-12-31
    return (day >= first && day <= last) || day == never;
}

bool isTimeOfDay(std::string_view bytes, int scale) {
    constexpr std::uint64_t secondsPerDay = 24 * 60 * 60;
    constexpr int finestScale = 7;
    return scale <= finestScale && littleEndian(bytes) < secondsPerDay * static_cast<std::uint64_t>(powerOfTen(scale));
}

bool isZone(std::string_view bytes) {
    constexpr int farthest = 14 * 60;
    return std::abs(numberAt<std::int16_t>(bytes, 0)) <= farthest;
}

/// 0, or of a size that people measure in.
template <typename Bits, int exponentAt, int farthest>
bool isLikelyNumber(std::string_view bytes) {
    constexpr int exponentBits = static_cast<int>(8 * sizeof(Bits)) - 1 - exponentAt;
    constexpr int bias = (1 << (exponentBits - 1)) - 1;
    const auto bits = numberAt<Bits>(bytes, 0);
    // Only the exponent counts, without the sign. 1.0 as a Float has 1023 in these bits, which
    // gives 0; with its bytes reversed it has 0 there, which gives -1023 and fails.
    const int exponent = static_cast<int>(bits >> exponentAt & ((Bits{1} << exponentBits) - 1)) - bias;
    return std::abs(exponent) <= farthest;
}

/// `bytes` are those of an ordinary record.
bool makesSense(const StoredColumn& column, std::string_view bytes) {
    if (bytes.find_first_not_of('\0') == bytes.npos) {
        return true;
    }
    const std::size_t timeSize = fixedSize(TypeId::Time, 0, column.scale);
    switch (static_cast<TypeId>(column.typeId)) {
        case TypeId::Date:
            return isLikelyDay(littleEndian(bytes));
        case TypeId::Time:
            return isTimeOfDay(bytes, column.scale);
        case TypeId::DateTimeOffset:
            // The parts are cut by position: time, three bytes of day, zone. A value that is too
            // short could make substr throw, so the column must have passed hasUncertainOrder.
            return isZone(bytes.substr(timeSize + daySize)) && isTimeOfDay(bytes.substr(0, timeSize), column.scale) &&
                   isLikelyDay(littleEndian(bytes.substr(timeSize, daySize)));
        case TypeId::DateTime2:
            return isTimeOfDay(bytes.substr(0, timeSize), column.scale) &&
                   isLikelyDay(littleEndian(bytes.substr(timeSize)));
        case TypeId::SmallDateTime: {
            constexpr std::uint16_t minutesPerDay = 24 * 60;
            return numberAt<std::uint16_t>(bytes, 0) < minutesPerDay;
        }
        case TypeId::Float:
            return isLikelyNumber<std::uint64_t, 52, 100>(bytes);
        case TypeId::Real:
            return isLikelyNumber<std::uint32_t, 23, 24>(bytes);
        default:
            return false;
    }
}

bool isFloating(const StoredColumn& column) {
    const auto type = static_cast<TypeId>(column.typeId);
    return type == TypeId::Float || type == TypeId::Real;
}

}  // namespace

bool hasUncertainOrder(const StoredColumn& column) {
    switch (static_cast<TypeId>(column.typeId)) {
        case TypeId::Date:
        case TypeId::Time:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
        case TypeId::SmallDateTime:
        case TypeId::Float:
        case TypeId::Real:
            // Of any other length the catalogue is wrong, and the value none.
            return column.length == fixedSize(static_cast<TypeId>(column.typeId), column.precision, column.scale);
        default:
            return false;
    }
}

void OrderVotes::add(const StoredColumn& column, std::string_view compact) {
    std::string highFirst;
    std::string asInRows;
    const bool mayBeHighFirst = expandInOrder(highFirst, column, compact, ValueOrder::HighFirst);
    const bool mayBeAsInRows = expandInOrder(asInRows, column, compact, ValueOrder::AsInRows);
    // Such a value can't tell the orders apart. An empty one, for example, is all zeros either
    // way.
    if (mayBeHighFirst && mayBeAsInRows && highFirst == asInRows) {
        return;
    }
    ++all_;
    highFirst_ += mayBeHighFirst && makesSense(column, highFirst) ? 1 : 0;
    asInRows_ += mayBeAsInRows && makesSense(column, asInRows) ? 1 : 0;
}

ValueOrder OrderVotes::order() const {
    constexpr int enough = 4;  // one of so many may be chance
    // The better order needs more than a quarter of the votes: of 100 values 25 are too few, 26
    // enough. A tie, also that of no votes at all, decides nothing.
    if (highFirst_ == asInRows_ || enough * std::max(highFirst_, asInRows_) <= all_) {
        return ValueOrder::Unknown;
    }
    return highFirst_ > asInRows_ ? ValueOrder::HighFirst : ValueOrder::AsInRows;
}

bool expandInOrder(std::string& out, const StoredColumn& column, std::string_view compact, ValueOrder order) {
    if (compact.size() > column.length) {
        return false;
    }
    // Without a known order the value passes only if both agree. `out` may hold earlier bytes, so
    // just the part added here is compared.
    if (order == ValueOrder::Unknown) {
        std::string other;
        const std::size_t begin = out.size();
        return expandInOrder(out, column, compact, ValueOrder::HighFirst) &&
               expandInOrder(other, column, compact, ValueOrder::AsInRows) && out.substr(begin) == other;
    }
    const std::size_t missing = column.length - compact.size();
    // In rows the smallest parts stand first, so the zeros go in front: 3F F0 high first becomes
    // six zeros, then F0 3F, the Float 1.0.
    if (isFloating(column)) {  // the zeros that are left out are those of the smallest parts
        out.append(missing, '\0');
        if (order == ValueOrder::HighFirst) {
            out.append(compact.rbegin(), compact.rend());
        } else {
            out.append(compact);
        }
        return true;
    }
    if (order == ValueOrder::HighFirst) {
        return expandNumber(out, column, compact);
    }
    out.append(compact);
    out.append(missing, '\0');
    // Only a full value, or an empty one for zero, can come in this order.
    return missing == 0 || compact.empty();
}

bool expandNumber(std::string& out, const StoredColumn& column, std::string_view compact) {
    if (compact.size() > column.length) {
        return false;
    }
    if (compact.empty()) {
        out.append(column.length, '\0');
        return true;
    }
    constexpr char signBit = '\x80';
    // The top bit is inverted, so a set one means not negative. The filling below extends the
    // sign: in four bytes 7F becomes FF FF FF FF, or -1, and 81 00 becomes 00 01 00 00, or 256.
    const bool isNegative = (compact[0] & signBit) == 0;
    const std::size_t begin = out.size();
    out.append(compact.rbegin(), compact.rend());
    out.back() = static_cast<char>(out.back() ^ signBit);
    out.resize(begin + column.length, isNegative ? '\xFF' : '\0');
    return true;
}

}  // namespace engine
