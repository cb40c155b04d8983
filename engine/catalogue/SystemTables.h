#pragma once

#include <cstdint>
#include <string>

#include "engine/Database.h"
#include "engine/catalogue/Catalogue.h"
#include "engine/records/Record.h"

namespace engine {

/// Where a system table keeps one of its columns.
struct Place {
    std::int16_t at = 0;    // offset of a fixed column, number of a variable one
    std::uint8_t size = 0;  // bytes of a fixed column; 0 = variable

    /// One byte is unsigned, all others are signed. 0 for a place that the table doesn't have.
    std::int64_t number(const Record& record) const;
    std::string_view bytes(const Record& record) const;
    /// Of a name. More than a server takes for one is damage, and left out.
    std::u16string text(const Record& record) const;
};

constexpr Place fixedAt(std::int16_t offset, std::uint8_t size) {
    return {offset, size};
}

constexpr Place variable(std::int16_t number) {
    return {number, 0};
}

/// The columns that describe a type stand in several tables.
struct TypePlaces {
    Place type, length, precision, scale, collation;
};

// The tables that all servers have in common, each with the places of its columns.

struct ObjectTable {
    ObjectId table;
    Place id, schema, parent, type, status, column, name;
    // In `status`; 0 = not known
    std::uint32_t systemFlag, disabledFlag, notTrustedFlag, serverNameFlag, deleteActions, updateActions;
    std::uint32_t ansiNullsFlag, quotedIdentifierFlag, disabledTriggerFlag;
};

struct ColumnTable {
    ObjectId table;
    Place object, number, id, userType, nullability, status, defaultId, ruleId, name, identity;
    TypePlaces type;
    std::uint32_t identityFlag, rowGuidFlag, computedFlag, sparseFlag, columnSetFlag;  // in `status`
};

struct UserTypeTable {
    ObjectId table;
    Place id, schema, nullability, defaultId, ruleId, name;
    TypePlaces type;
};

struct SchemaTable {
    ObjectId table;
    Place kind, id, name, type;
    std::int64_t schemaKind, filegroupKind;  // in `kind`
};

/// `references.object`'s text names `references.named`.
struct ReferenceTable {
    ObjectId table;
    Place kind, object, named;
    std::int64_t boundKind;  // in `kind`: what is named can't be dropped. 0 = found by its name each time
};

/// Texts of objects and expressions of computed columns, in one or more pieces.
struct TextTable {
    ObjectId table;
    Place kind, object, part, piece, form, text;
    std::int64_t textKind, expressionKind;  // in `kind`; equal: an expression is what belongs to a table
    std::int64_t firstPiece;
};

struct SystemTables {
    ObjectTable objects;
    ColumnTable columns;
    UserTypeTable userTypes;
    SchemaTable schemas;
    ReferenceTable references;
    TextTable texts;
};

const SystemTables& systemTables(Layout layout);

}  // namespace engine
