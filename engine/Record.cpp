#include "engine/Record.h"

namespace engine {

namespace {

constexpr std::uint8_t hasNullBitsFlag = 0x10;
constexpr std::uint8_t hasVariableFlag = 0x20;
constexpr std::uint16_t outsideFlag = 0x8000;
constexpr std::size_t headLength = 4;

}  // namespace

PageId pageIdAt(std::string_view bytes, std::size_t offset) {
    return {numberAt<std::uint16_t>(bytes, offset + 4), numberAt<std::uint32_t>(bytes, offset)};
}

Record::Record(std::string_view bytes) : bytes_(bytes) {
    if (bytes.size() < headLength) {
        return;
    }
    const auto status = static_cast<std::uint8_t>(bytes[0]);
    if (kind() == Kind::Stub) {
        isSound_ = true;  // nothing but a pointer
        return;
    }
    fixedEnd_ = numberAt<std::uint16_t>(bytes, 2);
    std::size_t at = fixedEnd_;
    if (at < headLength || at + 2 > bytes.size()) {
        return;
    }
    columnCount_ = numberAt<std::uint16_t>(bytes, at);
    at += 2;
    hasNullBits_ = status & hasNullBitsFlag;
    if (hasNullBits_) {
        at += (columnCount_ + 7) / 8;
    }
    if (status & hasVariableFlag) {
        if (at + 2 > bytes.size()) {
            return;
        }
        variableCount_ = numberAt<std::uint16_t>(bytes, at);
        variableEnds_ = at + 2;
        at = variableEnds_ + 2 * std::size_t{variableCount_};
    }
    isSound_ = at <= bytes.size();
}

std::string_view Record::fixedBytes(std::size_t offset, std::size_t length) const {
    if (offset > fixedEnd_ || fixedEnd_ - offset < length) {
        return {};
    }
    return bytes_.substr(offset, length);
}

Record::Variable Record::variable(std::size_t number) const {
    if (number == 0 || number > variableCount_) {
        return {};
    }
    const auto endOf = [this](std::size_t index) { return numberAt<std::uint16_t>(bytes_, variableEnds_ + 2 * index); };
    const std::size_t begin =
        number == 1 ? variableEnds_ + 2 * std::size_t{variableCount_} : endOf(number - 2) & ~outsideFlag;
    const std::uint16_t end = endOf(number - 1);
    const std::size_t last = end & ~outsideFlag;
    if (last < begin || last > bytes_.size()) {
        return {};
    }
    return {bytes_.substr(begin, last - begin), (end & outsideFlag) != 0};
}

bool Record::isNull(std::size_t nullBit) const {
    if (!hasNullBits_ || nullBit == 0 || nullBit > columnCount_) {
        return false;
    }
    const std::size_t bit = nullBit - 1;
    return (static_cast<std::uint8_t>(bytes_[fixedEnd_ + 2 + bit / 8]) >> (bit % 8)) & 1;
}

}  // namespace engine
