#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

enum class ObjectType : std::uint8_t {
    Other,  // synonyms, queues, what runs code outside the database, …
    Table,
    SystemTable,
    TableType,  // what has the columns, keys and constraints of a table type
    View,
    Procedure,
    ReplicationFilter,
    ExtendedProcedure,
    ScalarFunction,
    InlineFunction,
    TableFunction,
    Trigger,
    PrimaryKey,
    UniqueKey,
    ForeignKey,
    Check,
    Default,  // a column's, or one that stands alone
    Rule,
};

/// From the server's code, which has two characters: "U ", "PK", …
ObjectType objectType(std::string_view code);

constexpr bool hasRows(ObjectType type) {
    return type == ObjectType::Table || type == ObjectType::SystemTable;
}

constexpr bool isFunction(ObjectType type) {
    return type == ObjectType::ScalarFunction || type == ObjectType::InlineFunction ||
           type == ObjectType::TableFunction;
}

/// A primary key or a unique constraint.
constexpr bool isKey(ObjectType type) {
    return type == ObjectType::PrimaryKey || type == ObjectType::UniqueKey;
}

}  // namespace engine
