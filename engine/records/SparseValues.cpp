/*
 * Finds the packed sparse values among a record's variable columns and checks their ends before
 * one is read. A record without them is sound and has a count of 0.
 */
#include "engine/records/SparseValues.h"

namespace engine {

namespace {

constexpr std::uint16_t sparseForm = 5;  // other columns kept apart begin otherwise
constexpr std::size_t headLength = 4;    // form and count
constexpr std::size_t entryLength = 2;   // of an id and of an end
constexpr std::uint16_t outsideFlag = 0x8000;

}  // namespace

bool SparseValues::areIn(const Record::Variable& variable) {
    return variable.isOutside && numberAt<std::uint16_t>(variable.bytes, 0) == sparseForm;
}

SparseValues::SparseValues(const Record& record) {
    // Searched from the back, as they are packed into the last column. The way back of a forwarded
    // row is already left out of variableCount().
    for (std::size_t number = record.variableCount(); number > 0 && count_ == 0; --number) {
        const Record::Variable variable = record.variable(number);
        if (areIn(variable)) {
            bytes_ = variable.bytes;
            count_ = numberAt<std::uint16_t>(bytes_, 2);
        }
    }
    if (count_ == 0) {
        return;
    }
    // The last value ends where they all do, which tells what the ends count from.
    std::size_t before = headLength + 2 * entryLength * count_;
    // endsFrom_ is still 0 here, so endAt() gives the stored number. Two values of 3 and 5 bytes
    // start at 4 + 2 * 2 * 2 = 12 and end at 20: a last end of 20 counts from the start, one of 8
    // from the first value.
    endsFrom_ = endAt(count_ - 1) == bytes_.size() ? 0 : before;
    isSound_ = before <= bytes_.size() && endAt(count_ - 1) == bytes_.size();
    for (std::size_t index = 0; isSound_ && index < count_; ++index) {
        const std::size_t end = endAt(index);
        // Ends must not fall, or value() would compute a negative length.
        isSound_ = end >= before && end <= bytes_.size();
        before = end;
    }
}

std::size_t SparseValues::endAt(std::size_t index) const {
    const auto end = numberAt<std::uint16_t>(bytes_, headLength + entryLength * (count_ + index));
    return endsFrom_ + (end & ~outsideFlag);
}

std::int32_t SparseValues::columnOf(std::size_t index) const {
    return numberAt<std::uint16_t>(bytes_, headLength + entryLength * index);
}

Record::Variable SparseValues::value(std::size_t index) const {
    const std::size_t begin = index == 0 ? headLength + 2 * entryLength * count_ : endAt(index - 1);
    const auto stored = numberAt<std::uint16_t>(bytes_, headLength + entryLength * (count_ + index));
    return {bytes_.substr(begin, endAt(index) - begin), (stored & outsideFlag) != 0};
}

}  // namespace engine
