#include "engine/catalogue/ObjectType.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace engine {

namespace {

constexpr std::string_view tableCode = "U ";
constexpr std::pair<std::string_view, ObjectType> types[] = {
    {tableCode, ObjectType::Table},
    {"S ", ObjectType::SystemTable},
    {"TT", ObjectType::TableType},
    {"V ", ObjectType::View},
    {"P ", ObjectType::Procedure},
    {"RF", ObjectType::ReplicationFilter},
    {"X ", ObjectType::ExtendedProcedure},
    {"FN", ObjectType::ScalarFunction},
    {"IF", ObjectType::InlineFunction},
    {"TF", ObjectType::TableFunction},
    {"TR", ObjectType::Trigger},
    {"PK", ObjectType::PrimaryKey},
    {"UQ", ObjectType::UniqueKey},
    {"F ", ObjectType::ForeignKey},
    {"C ", ObjectType::Check},
    {"D ", ObjectType::Default},
    {"R ", ObjectType::Rule},
};

/// Whether it is the code of tables, or what a flipped bit makes of that: no other type has such a one.
bool isTableCode(std::string_view code) {
    const auto differences = [&](std::size_t at) {
        return std::popcount(static_cast<std::uint8_t>(code[at] ^ tableCode[at]));
    };
    return code.size() == tableCode.size() && differences(0) + differences(1) <= 1;
}

}  // namespace

ObjectType objectType(std::string_view code) {
    if (isTableCode(code)) {
        return ObjectType::Table;
    }
    const auto* const found = std::ranges::find(types, code, &std::pair<std::string_view, ObjectType>::first);
    return found != std::end(types) ? found->second : ObjectType::Other;
}

}  // namespace engine
