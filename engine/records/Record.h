#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <string_view>
#include <type_traits>

#include "engine/pages/LogPosition.h"
#include "engine/pages/PageId.h"

namespace engine {

/// Little-endian number at `offset`, or `missing` where the bytes end before it does.
template <typename Number>
Number numberAt(std::string_view bytes, std::size_t offset, Number missing = Number{}) {
    static_assert(std::is_integral_v<Number>);
    if (offset > bytes.size() || bytes.size() - offset < sizeof(Number)) {
        return missing;
    }
    Number number;
    std::memcpy(&number, bytes.data() + offset, sizeof number);
    return number;
}

/// The 6 bytes of a page pointer.
PageId pageIdAt(std::string_view bytes, std::size_t offset);
/// The 8 bytes of a pointer to a record.
RecordId recordIdAt(std::string_view bytes, std::size_t offset);
/// The 10 bytes of a place in the log.
LogPosition logPositionAt(std::string_view bytes, std::size_t offset);

/// What a row that has moved leaves behind: a pointer to it behind the first byte.
constexpr std::size_t stubLength = 9;

/// One record in the ordinary (not compressed) format. Looks at bytes it does not own; every access is checked.
class Record {
public:
    enum class Kind : std::uint8_t { Row, Forwarded, Stub, Index, Piece, GhostIndex, GhostRow, GhostVersion };

    /// The bytes from the record's start to the end of the page's record area.
    explicit Record(std::string_view bytes);

    /// Whether its own counts and offsets agree with each other. Nothing else may be asked of a broken record.
    bool isSound() const { return isSound_; }
    Kind kind() const { return kindOf(bytes_); }
    /// `bytes` must not be empty.
    static Kind kindOf(std::string_view bytes) {
        return static_cast<Kind>((static_cast<std::uint8_t>(bytes[0]) >> 1) & 7);
    }
    /// Rows and forwarded rows: taking these two and nothing else gives each row once.
    bool isLive() const { return kind() == Kind::Row || (kind() == Kind::Forwarded && !isDeletedForwarded()); }

    /// The fixed column at this offset; `missing` when the record is older than the column.
    template <typename Number>
    Number fixed(std::size_t offset, Number missing = Number{}) const {
        return numberAt<Number>(bytes_.substr(0, fixedEnd_), offset, missing);
    }
    std::string_view fixedBytes(std::size_t offset, std::size_t length) const;

    struct Variable {
        std::string_view bytes;
        bool isOutside = false;  // `bytes` only points to the value: see `SystemRecords::value`
    };
    /// The variable column with this number, from 1. Left out = empty.
    Variable variable(std::size_t number) const;

    /// Where a forwarded row has left its stub; nothing where it doesn't tell.
    std::optional<RecordId> home() const;

    std::size_t fixedEnd() const { return fixedEnd_; }
    /// How many bytes its columns take, from the record's start. 0 for a stub.
    std::size_t size() const { return size_; }
    /// Without the one by which a forwarded row points back.
    std::uint16_t variableCount() const { return ownVariables_; }
    /// 0 when the table had nothing but sparse columns.
    std::uint16_t columnCount() const { return columnCount_; }
    /// Null bits count from 1. False beyond `columnCount()`.
    bool isNull(std::size_t nullBit) const;

private:
    static constexpr std::uint16_t outsideFlag = 0x8000;

    /// A deleted one keeps its kind: the second byte tells, where the first one says that the second counts.
    bool isDeletedForwarded() const { return (bytes_[0] & 0x80) != 0 && (bytes_[1] & 0x01) != 0; }

    std::string_view bytes_;
    std::uint16_t fixedEnd_ = 0;
    std::uint16_t columnCount_ = 0;
    std::uint16_t variableCount_ = 0;
    std::uint16_t ownVariables_ = 0;
    std::size_t variableEnds_ = 0;  // offset of the end offsets
    std::size_t size_ = 0;
    bool isSound_ = false;
};

// Called for every value of a table.

inline std::string_view Record::fixedBytes(std::size_t offset, std::size_t length) const {
    if (offset > fixedEnd_ || fixedEnd_ - offset < length) {
        return {};
    }
    return bytes_.substr(offset, length);
}

inline Record::Variable Record::variable(std::size_t number) const {
    if (number == 0 || number > ownVariables_) {
        return {};
    }
    const auto endOf = [this](std::size_t index) { return numberAt<std::uint16_t>(bytes_, variableEnds_ + 2 * index); };
    const std::size_t begin =
        number == 1 ? variableEnds_ + 2 * std::size_t{variableCount_} : endOf(number - 2) & ~outsideFlag;
    const std::uint16_t end = endOf(number - 1);
    return {bytes_.substr(begin, (end & ~outsideFlag) - begin), (end & outsideFlag) != 0};
}

inline bool Record::isNull(std::size_t nullBit) const {
    if (nullBit == 0 || nullBit > columnCount_) {
        return false;
    }
    const std::size_t bit = nullBit - 1;
    return (static_cast<std::uint8_t>(bytes_[fixedEnd_ + 2 + bit / 8]) >> (bit % 8)) & 1;
}

}  // namespace engine
