#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/catalogue/ObjectType.h"
#include "engine/values/Value.h"

namespace engine {

using ObjectId = std::int32_t;
using SchemaId = std::int32_t;

struct Object {
    ObjectId id = 0;
    SchemaId schema = 0;
    ObjectId parent = 0;  // 0 = none
    ObjectType type = ObjectType::Other;
    bool isSystem = false;  // shipped with the server
    std::u16string name;    // empty when it is lost
    // The session's options under which a view, procedure, function or trigger was made belong to its meaning.
    bool hasAnsiNulls = true;
    bool hasQuotedIdentifiers = true;
    bool isDisabled = false;  // of a trigger

    /// Its keys, constraints and defaults. A trigger stands for itself.
    bool isPartOfTable() const { return parent != 0 && type != ObjectType::Trigger; }
};

struct Identity {
    // Decimal digits, since an identity column may be a decimal(38). Where they are lost: 1, 1 and no last one.
    std::string seed;
    std::string increment;
    std::string last;
    bool isUnused = false;  // no number was given out yet: `last` is the seed
};

struct Column {
    std::int32_t id = 0;
    std::u16string name;  // never empty, and the only one of its table
    ColumnType type;
    bool hasMadeName = false;  // its own is lost
    bool isDoubtful = false;   // what tells of it comes from a damaged page
    bool isNullable = true;
    bool isRowGuid = false;
    bool isComputed = false;
    bool isPersisted = false;  // a computed column whose values are stored
    bool isSparse = false;     // stored only where it is not NULL
    bool isColumnSet = false;  // all sparse columns together as xml; nothing is stored for it
    std::optional<Identity> identity;
    std::u16string computed;    // the expression of a computed column; empty when it is lost
    std::int32_t userType = 0;  // id of a user data type, else 0
    ObjectId defaultId = 0;     // its default constraint, or a stand-alone default bound to it
    ObjectId ruleId = 0;        // a stand-alone rule bound to it
};

struct UserType {
    std::int32_t id = 0;
    SchemaId schema = 0;
    std::u16string name;  // never empty
    bool hasMadeName = false;
    ColumnType type;
    bool isNullable = true;
    ObjectId defaultId = 0;
    ObjectId ruleId = 0;
    /// Of a table type: the object that has its columns, keys and constraints. 0 when that is lost.
    ObjectId table = 0;
};

struct KeyColumn {
    std::int32_t column = 0;
    bool isDescending = false;
};

/// A primary key or unique constraint.
struct Key {
    ObjectId id = 0;
    ObjectId table = 0;
    bool isPrimary = false;
    bool isClustered = false;
    std::vector<KeyColumn> columns;  // empty when they are lost
};

struct ForeignKey {
    enum class Action : std::uint8_t { None, Cascade, SetNull, SetDefault };

    ObjectId id = 0;
    ObjectId table = 0;
    ObjectId referenced = 0;
    std::vector<std::int32_t> columns;
    std::vector<std::int32_t> referencedColumns;
    Action onDelete = Action::None;
    Action onUpdate = Action::None;
    bool isDisabled = false;
    bool isNotTrusted = false;
};

/// A check or default constraint, or a stand-alone default. Its expression is the object's text.
struct Constraint {
    ObjectId id = 0;
    ObjectId table = 0;       // 0 = stand-alone
    std::int32_t column = 0;  // 0 = of the whole table
    bool isDisabled = false;
    bool isNotTrusted = false;
    bool hasServerName = false;  // the server made the name
};

struct ObjectText {
    enum class State : std::uint8_t { Readable, Encrypted, Lost };

    State state = State::Lost;
    std::u16string text;  // as typed, with its own line ends; what is left of a lost one
    /// Of "NAME;2" and on: procedures that share a name and are one object.
    std::vector<ObjectText> numbered;
};

/// What a database says about itself: one model for all versions of the server.
///
/// Filled once by the reader of the version at hand, then never changed.
struct Catalogue {
    std::vector<Object> objects;  // in catalogue order, which is by id
    std::map<SchemaId, std::u16string> schemas;
    std::vector<UserType> userTypes;                            // by id
    std::unordered_map<ObjectId, std::vector<Column>> columns;  // tables, views and table functions; by column id
    std::unordered_map<ObjectId, std::uint64_t> rowCounts;      // as the server last counted them; none where lost
    std::vector<Key> keys;
    std::vector<ForeignKey> foreignKeys;
    std::vector<Constraint> checks;
    std::vector<Constraint> defaults;
    std::unordered_map<ObjectId, std::vector<ObjectId>> references;  // object -> objects that its text names
    Collation collation;                                             // of the database
    bool mayHaveTablesInMemory = false;  // there is a filegroup for them, and their rows are on no page

    /// What of the database is never read, as a plain sentence in UTF-8. Empty as a rule.
    std::string_view neverRead() const;

    const Object* find(ObjectId id) const;
    /// Exact match; the first in catalogue order.
    const Object* find(std::u16string_view schema, std::u16string_view name) const;
    /// "dbo" when the schema's name is lost.
    std::u16string_view schemaName(SchemaId id) const;
    bool isSchemaLost(SchemaId id) const;
    // How many objects and user types have lost their name, or seem to stand in "dbo" for having lost their schema's.
    std::size_t countNameless() const;
    std::size_t countWithoutSchema() const;
    const std::vector<Column>& columnsOf(ObjectId table) const;
    const UserType* userType(std::int32_t id) const;
};

}  // namespace engine
