#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "tests/support/Description.h"
#include "tests/support/RowFormat.h"
#include "tests/support/TableWriter.h"

namespace support {

/// An object as the catalogue lists it, whatever the version.
struct PlannedObject {
    std::int32_t id = 0;
    std::string name{};
    std::int32_t schema = 1;
    std::string type{};  // "U", "PK", …
    std::int32_t parent = 0;
    std::int32_t column = 0;  // of a check or default of one column
    std::uint32_t status = 0;
    std::string text{};
    std::vector<std::string> numbered{};
    bool isSystem = false;
    bool isEncrypted = false;
};

struct PlannedColumn {
    const Column* column = nullptr;
    std::int32_t id = 0;
    SqlType type{};
    std::int32_t defaultId = 0;
    std::int32_t ruleId = 0;
};

struct PlannedIndex {
    std::int32_t id = 0;  // 0 heap, 1 clustered, 2 and up others
    std::string name{};
    bool isUnique = false;
    bool isPrimary = false;
    bool isConstraint = false;
    struct Part {
        std::int32_t column = 0;
        bool isDescending = false;
    };
    std::vector<Part> columns{};
    std::int64_t rowset = 0;
};

struct PlannedForeignKey {
    std::int32_t id = 0;
    std::int32_t table = 0;
    std::int32_t referenced = 0;
    std::vector<std::int32_t> columns{};
    std::vector<std::int32_t> referencedColumns{};
};

struct PlannedReference {
    std::int32_t from = 0;
    std::int32_t to = 0;
    bool isBound = false;  // what is named can't be dropped
};

/// A table, its own columns and its place in the files; system tables are tables like others.
struct PlannedTable {
    const Table* table = nullptr;
    std::int32_t id = 0;
    std::vector<PlannedColumn> columns{};
    std::vector<PlannedIndex> indexes{};  // the first one holds the rows
    RowFormat format;
    TableUnits units;
    std::uint64_t rows = 0;
    bool isServerTable = false;
};

/// Gives every name of a description its number, before anything is written.
class Plan {
public:
    Plan(const Database& database, Storage& storage);

    const Database& database() const { return database_; }
    bool isServer2000() const { return database_.version < 590; }

    std::int32_t schemaId(std::string_view name) const;
    const std::vector<std::string>& schemas() const { return schemas_; }
    const std::vector<PlannedObject>& objects() const { return objects_; }
    const std::vector<PlannedForeignKey>& foreignKeys() const { return foreignKeys_; }
    const std::vector<PlannedReference>& references() const { return references_; }
    std::deque<PlannedTable>& tables() { return tables_; }
    PlannedTable& serverTable(std::string_view name);

    struct PlannedUserType {
        const UserType* type = nullptr;
        std::int32_t id = 0;
        SqlType base{};
        std::int32_t defaultId = 0;
        std::int32_t ruleId = 0;
    };
    const std::vector<PlannedUserType>& userTypes() const { return userTypes_; }

    struct PlannedView {
        std::int32_t id = 0;
        std::vector<PlannedColumn> columns{};
    };
    const std::vector<PlannedView>& views() const { return views_; }

    /// Of an object, by "schema.name" or a name in dbo; 0 when there is none.
    std::int32_t objectId(std::string_view name) const;

private:
    /// What makes up a table type stands among the server's own objects.
    std::int32_t schemaOfParts(const Table& table) const;
    std::int32_t nextObjectId();
    std::int32_t addObject(PlannedObject object);
    void addModules();
    void addTable(const Table& table, Storage& storage);
    void addServerTable(std::int32_t id, const Table& table, Storage& storage);
    void addKeys(PlannedTable& planned);
    void addForeignKeys(const PlannedTable& planned);
    void addConstraints(PlannedTable& planned);
    std::vector<PlannedColumn> columnsOf(const std::vector<Column>& columns) const;
    RowFormat formatOf(const PlannedTable& planned, const std::vector<std::string>& clustered, bool isUnique) const;

    const Database& database_;
    std::vector<std::string> schemas_;
    std::vector<PlannedObject> objects_;
    std::vector<PlannedUserType> userTypes_;
    std::deque<PlannedTable> tables_;
    std::vector<PlannedForeignKey> foreignKeys_;
    std::vector<PlannedReference> references_;
    std::vector<PlannedView> views_;
    std::deque<Table> serverTables_;
    std::uint32_t lastObjectId_ = 229'575'856;
    std::int64_t lastRowset_ = 0x20;
    std::uint32_t lastUnit_ = 0x60;
};

}  // namespace support
