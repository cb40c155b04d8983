/*
 * Settles what the header leaves open: the sizes that hang on precision or scale, which types are
 * texts or may lie outside their record, and the code page that goes with a collation.
 */
#include "engine/values/Value.h"

namespace engine {

std::uint8_t fixedSize(TypeId id, int precision, int scale) {
    constexpr std::uint8_t dateSize = 3;
    constexpr std::uint8_t zoneSize = 2;
    // A day has 8,640,000 units at scale 2, which fit in three bytes, 864,000,000 at scale 4,
    // which fit in four, and ten times that at scale 5, which need five.
    const std::uint8_t timeSize = scale <= 2 ? 3 : scale <= 4 ? 4 : 5;
    switch (id) {
        case TypeId::Decimal:
        case TypeId::Numeric:
            // A sign byte and one to four words of four bytes: precision 18 takes 1 + 8 = 9.
            return precision <= 9 ? 5 : precision <= 19 ? 9 : precision <= 28 ? 13 : 17;
        case TypeId::Time:
            return timeSize;
        case TypeId::DateTime2:
            return timeSize + dateSize;
        case TypeId::DateTimeOffset:
            return timeSize + dateSize + zoneSize;
        default:
            return fixedSize(id);
    }
}

bool isText(TypeId id) {
    switch (id) {
        case TypeId::Char:
        case TypeId::VarChar:
        case TypeId::Text:
        case TypeId::NChar:
        case TypeId::NVarChar:
        case TypeId::NText:
            return true;
        default:
            return false;
    }
}

void ColumnType::setCollation(const Collation& own) {
    constexpr std::uint16_t western = 1252;
    const std::uint16_t known = own.codePage();
    collation = own;
    codePage = known != 0 ? known : western;
}

bool ColumnType::isLarge() const {
    switch (id) {
        case TypeId::Text:
        case TypeId::NText:
        case TypeId::Image:
        case TypeId::Xml:
            return true;
        default:
            return length == -1 || isClr(id);
    }
}

}  // namespace engine
