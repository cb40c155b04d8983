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
    for (std::size_t number = record.variableCount(); number > 0 && count_ == 0; --number) {
        const Record::Variable variable = record.variable(number);
        if (areIn(variable)) {
            bytes_ = variable.bytes;
            count_ = numberAt<std::uint16_t>(bytes_, 2);
        }
    }
    std::size_t before = headLength + 2 * entryLength * count_;
    for (std::size_t index = 0; isSound_ && index < count_; ++index) {
        const std::size_t end =
            numberAt<std::uint16_t>(bytes_, headLength + entryLength * (count_ + index)) & ~outsideFlag;
        isSound_ = end >= before && end <= bytes_.size();
        before = end;
    }
}

std::optional<Record::Variable> SparseValues::find(std::int32_t column) const {
    std::size_t begin = headLength + 2 * entryLength * count_;
    for (std::size_t index = 0; index < count_; ++index) {
        const auto end = numberAt<std::uint16_t>(bytes_, headLength + entryLength * (count_ + index));
        const std::size_t length = (end & ~outsideFlag) - begin;
        if (numberAt<std::uint16_t>(bytes_, headLength + entryLength * index) == column) {
            return Record::Variable{bytes_.substr(begin, length), (end & outsideFlag) != 0};
        }
        begin += length;
    }
    return std::nullopt;
}

}  // namespace engine
