/*
 * Checks the layout of an uncompressed record once, in the constructor, so that the accessors can
 * rely on its offsets. The walk goes from the fixed part over the null bits to the variable
 * columns, and where one part ends the next one starts. Stubs and ghost versions have no such
 * parts: they count as sound, with a size of 0.
 */
#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr std::uint8_t hasNullBitsFlag = 0x10;
constexpr std::uint8_t hasVariableFlag = 0x20;
constexpr std::size_t headLength = 4;
constexpr std::string_view backPointerStart("\0\4", 2);

}  // namespace

PageId pageIdAt(std::string_view bytes, std::size_t offset) {
    return {numberAt<std::uint16_t>(bytes, offset + 4), numberAt<std::uint32_t>(bytes, offset)};
}

RecordId recordIdAt(std::string_view bytes, std::size_t offset) {
    return {pageIdAt(bytes, offset), numberAt<std::uint16_t>(bytes, offset + 6)};
}

LogPosition logPositionAt(std::string_view bytes, std::size_t offset) {
    return {numberAt<std::uint32_t>(bytes, offset), numberAt<std::uint32_t>(bytes, offset + 4),
            numberAt<std::uint16_t>(bytes, offset + 8)};
}

Record::Record(std::string_view bytes) : bytes_(bytes) {
    // The length is tested first because kind() reads the first byte, which empty input doesn't
    // have.
    if (bytes.size() < headLength || kind() == Kind::Index || kind() == Kind::Piece) {
        return;  // pages of rows have none of these two
    }
    const auto status = static_cast<std::uint8_t>(bytes[0]);
    if (kind() == Kind::Stub || kind() == Kind::GhostVersion) {
        isSound_ = true;  // nothing but a pointer: to the row, or into the version store
        return;
    }
    fixedEnd_ = numberAt<std::uint16_t>(bytes, 2);
    std::size_t at = fixedEnd_;
    if (at < headLength) {
        return;
    }
    if (status & hasNullBitsFlag) {
        if (at + 2 > bytes.size()) {
            return;
        }
        columnCount_ = numberAt<std::uint16_t>(bytes, at);
        // Null bits take whole bytes: 9 columns need (9 + 7) / 8 = 2, behind the 2 bytes of the
        // count.
        at += 2 + (columnCount_ + std::size_t{7}) / 8;
    }
    if (status & hasVariableFlag) {
        if (at + 2 > bytes.size()) {
            return;
        }
        variableCount_ = numberAt<std::uint16_t>(bytes, at);
        ownVariables_ = variableCount_;
        variableEnds_ = at + 2;
        at = variableEnds_ + 2 * std::size_t{variableCount_};
        for (std::size_t offset = variableEnds_; offset < variableEnds_ + 2 * std::size_t{variableCount_};
             offset += 2) {
            // An end that lies beyond the bytes reads as 0 and so fails the next test. As ends may
            // not fall, no column gets a negative length, and testing the last one against the
            // size covers them all.
            const std::size_t end = numberAt<std::uint16_t>(bytes, offset) & ~outsideFlag;
            if (end < at) {
                return;
            }
            at = end;
        }
    }
    size_ = at;
    isSound_ = at <= bytes.size();
    // Behind empty columns that were left out, the way back to the stub would be taken for one of them.
    if (isSound_ && kind() == Kind::Forwarded && variable(variableCount_).bytes.starts_with(backPointerStart)) {
        // variableCount_ keeps the full number, since the values start behind all the ends. home()
        // sees from the difference that there is a pointer.
        --ownVariables_;
    }
}

std::optional<RecordId> Record::home() const {
    constexpr std::size_t pointerLength = 8;  // at the end of the record
    return kind() == Kind::Forwarded && ownVariables_ < variableCount_
               ? std::optional(recordIdAt(bytes_, size_ - pointerLength))
               : std::nullopt;
}

}  // namespace engine
