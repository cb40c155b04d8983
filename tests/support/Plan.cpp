/*
 * Works out the ids, page owners, row formats, indexes and constraints for all that a database
 * description lists. The constructor does the whole job in a fixed order: server tables, modules,
 * user types, tables, and then the links between them, because objectId finds only what is already
 * in objects_. addTable and addServerTable each build a PlannedTable and move it into tables_ when
 * it is complete. Ids come from running counters, so an object added earlier shifts the ids of
 * those after it. Planned entries point into the description, which has to outlive them.
 */
#include "tests/support/Plan.h"

#include <algorithm>
#include <stdexcept>

#include "tests/support/SystemTables.h"

namespace support {

namespace {

// The same value as unit index 256 shifted by 48, so rowsets of user tables are numbered in the
// form that PageOwner::unitId gives.
constexpr std::int64_t firstUserRowset = 1LL << 56;
constexpr std::uint16_t userUnits = 256;
constexpr std::int32_t firstDroppedColumn = 0x4000001;
constexpr std::uint32_t serverNamed = 0x4, disabled = 0x100, notTrusted = 0x400, ansiNulls = 0x40000,
                        quotedIdentifiers = 0x80000;

/// Tables whose rows are found by number alone, because the others are found through them.
bool isRootTable(std::int32_t id) {
    return id == 3 || id == 4 || id == 5 || id == 7 || id == 8 || id == 13;
}

// A leading '-' in a key's column list marks a descending column and is not part of the name.
std::string_view columnName(std::string_view part) {
    return part.starts_with('-') ? part.substr(1) : part;
}

// Passes over dropped columns, so a name that was used again means the living column. Expects the
// name without its '-'.
std::int32_t columnId(const std::vector<PlannedColumn>& columns, std::string_view name) {
    for (const PlannedColumn& column : columns) {
        if (column.column->name == name && !column.column->isDropped) {
            return column.id;
        }
    }
    throw std::invalid_argument("no column " + std::string(name));
}

}  // namespace

Plan::Plan(const Database& database, Storage& storage) : database_(database), schemas_(database.schemas) {
    for (const SystemTable& system : systemTables(database)) {
        // The planned table keeps pointers to this one and its columns, so elements of
        // serverTables_ must stay where they are while more are added.
        Table& table = serverTables_.emplace_back();
        table.name = system.name();
        table.schema = isServer2000() ? "dbo" : "sys";
        table.columns = system.columns();
        for (Column& column : table.columns) {
            // Set on the column, since columnsOf would otherwise fall back on the collation of the
            // database.
            column.collation = database.catalogueCollation;
        }
        table.isSystem = true;
        addServerTable(system.id(), table, storage);
    }
    // Before the user types, whose bound defaults and rules are looked up among the objects, and
    // before the tables, although a module may name one as its parent.
    addModules();
    for (const UserType& type : database.userTypes) {
        // User types count from 257 in the order of the description. They have to be complete
        // before the first addTable, because columnsOf looks for column types among them.
        PlannedUserType planned{&type, static_cast<std::int32_t>(257 + userTypes_.size()),
                                SqlType::parse(type.type, database.collation), objectId(type.boundDefault),
                                objectId(type.boundRule)};
        planned.base.userType = planned.id;
        userTypes_.push_back(planned);
    }
    for (const Table& table : database.tables) {
        addTable(table, storage);
    }
    // A second pass, once all tables have ids, so that a foreign key or a reference can name a
    // table that comes later in the description.
    for (const PlannedTable& table : tables_) {
        addForeignKeys(table);
        for (const std::string& used : table.table->references) {
            references_.push_back({table.id, objectId(used), true});
        }
    }
    for (const Module& module : database.modules) {
        const std::int32_t id = objectId(module.schema + "." + module.name);
        if (!module.columns.empty()) {
            views_.push_back({id, columnsOf(module.columns)});
        }
        for (const std::string& used : module.references) {
            // The text is searched as it is written: the words count in capitals with one space
            // between them.
            references_.push_back({id, objectId(used), module.text.find("WITH SCHEMABINDING") != std::string::npos});
        }
        if (!module.table.empty()) {
            for (PlannedObject& object : objects_) {
                // addModules could not set this, as the tables had no ids then. Other objects keep
                // the parent they have.
                object.parent = object.id == id ? objectId(module.table) : object.parent;
            }
        }
    }
}

std::int32_t Plan::schemaId(std::string_view name) const {
    if (name == "dbo") {
        return 1;
    }
    if (name == "sys") {
        return 4;
    }
    const auto found = std::find(schemas_.begin(), schemas_.end(), name);
    if (found == schemas_.end()) {
        throw std::invalid_argument("no schema " + std::string(name));
    }
    // Further schemas count from 5 in the order of the description: with "sales" and "hr", "hr" is
    // 6.
    return static_cast<std::int32_t>(5 + (found - schemas_.begin()));
}

std::int32_t Plan::schemaOfParts(const Table& table) const {
    // The table behind a table type goes to "sys" together with its keys and constraints, whatever
    // schema the type itself names.
    return schemaId(table.isType ? "sys" : table.schema);
}

// Takes "name" for an object in dbo or "schema.name" for any listed schema, and gives the first
// match in the order in which objects were added. An empty name means no object and gives 0; an
// unknown one throws.
std::int32_t Plan::objectId(std::string_view name) const {
    if (name.empty()) {
        return 0;
    }
    for (const PlannedObject& object : objects_) {
        // Compares the whole name first, so an object in dbo with a dot in its name is found as
        // well.
        if (object.name == name && object.schema == 1) {
            return object.id;
        }
        const std::size_t dot = name.find('.');
        if (dot != name.npos && object.name == name.substr(dot + 1)) {
            const std::string_view schema = name.substr(0, dot);
            // Tested before schemaId is called, which would throw for a part before the dot that
            // is no schema and so end the search early.
            const bool isKnown =
                schema == "dbo" || std::find(schemas_.begin(), schemas_.end(), schema) != schemas_.end();
            if (isKnown && object.schema == schemaId(schema)) {
                return object.id;
            }
        }
    }
    throw std::invalid_argument("no object " + std::string(name));
}

PlannedTable& Plan::serverTable(std::string_view name) {
    // The name has to be that of a server table, as the result of the search is used directly.
    return *std::find_if(tables_.begin(), tables_.end(),
                         [&](const PlannedTable& t) { return t.isServerTable && t.table->name == name; });
}

std::int32_t Plan::nextObjectId() {
    // The server's own way: a step that spreads the ids, so that they do not ascend with time.
    lastObjectId_ = (lastObjectId_ + 16'000'057) % 0x7FFF'FFFF;
    // The remainder keeps ids below 0x7FFFFFFF: from 2147480000 the next one is 15996410.
    return static_cast<std::int32_t>(lastObjectId_);
}

std::int32_t Plan::addObject(PlannedObject object) {
    // Server tables bring their own id; an id of 0 asks for a new one.
    object.id = object.id ? object.id : nextObjectId();
    objects_.push_back(std::move(object));
    return objects_.back().id;
}

// Makes the objects alone. Views, references and parents need the ids of tables and follow at the
// end of the constructor.
void Plan::addModules() {
    for (const Module& module : database_.modules) {
        PlannedObject object;
        object.name = module.name;
        object.schema = schemaId(module.schema);
        object.type = module.type;
        object.text = module.text;
        object.numbered = module.numbered;
        object.isSystem = module.isSystem;
        object.status =
            ansiNulls | (module.hasQuotedIdentifiers ? quotedIdentifiers : 0) | (module.isDisabled ? disabled : 0);
        object.isEncrypted = module.isEncrypted;
        addObject(std::move(object));
    }
}

// Gives each column its id and its type. The result points to the elements of `columns`, so the
// caller's vector must stay in place.
std::vector<PlannedColumn> Plan::columnsOf(const std::vector<Column>& columns) const {
    std::vector<PlannedColumn> planned;
    std::int32_t id = 0;
    std::int32_t droppedId = firstDroppedColumn;
    for (const Column& column : columns) {
        PlannedColumn next{&column, 0, {}, 0, 0};
        const std::uint32_t collation = column.collation ? column.collation : database_.collation;
        const auto user = std::find_if(userTypes_.begin(), userTypes_.end(),
                                       [&](const PlannedUserType& t) { return t.type->name == column.type; });
        if (user != userTypes_.end()) {
            // A user type brings its base type, parsed with the collation of the database, along
            // with its bound default and rule; a collation on the column has no effect here.
            next.type = user->base;
            next.defaultId = user->defaultId;
            next.ruleId = user->ruleId;
        } else {
            next.type = SqlType::parse(column.type, collation);
        }
        // A dropped column leaves a hole in the numbers.
        ++id;
        // Three columns with the second one dropped get 1, 0x4000001 and 3.
        next.id = column.isDropped ? droppedId++ : id;
        planned.push_back(next);
    }
    return planned;
}

// Lists the columns in the order in which rows store them. `clustered` has the key's column names,
// perhaps with a '-', and is empty for a table without one; `isUnique` tells whether that key
// needs no uniquifier.
RowFormat Plan::formatOf(const PlannedTable& planned, const std::vector<std::string>& clustered, bool isUnique) const {
    std::vector<StoredColumn> stored;
    std::size_t cell = 0;
    for (const PlannedColumn& column : planned.columns) {
        // Computed columns are not stored and have no cell, so they must not move the cell count.
        if (!column.column->computed.empty()) {
            continue;
        }
        StoredColumn next{.type = column.type, .id = column.id, .isNullable = column.column->isNullable};
        next.isDropped = column.column->isDropped;
        next.addedAtRow = column.column->addedAtRow;
        next.isSparse = column.column->isSparse;
        // This version stands for databases that have short decimals switched on.
        next.isShortDecimal =
            database_.version == 612 && (next.type.id == type_id::decimal || next.type.id == type_id::numeric);
        // Fixed before the sort below, so that each column still finds its value in a row given in
        // the order of the description.
        next.cell = cell++;
        next.nullBit =
            isServer2000() ? static_cast<std::int16_t>(&column - planned.columns.data() + 1) : std::int16_t{0};
        const auto key = std::find_if(clustered.begin(), clustered.end(),
                                      [&](const std::string& name) { return columnName(name) == column.column->name; });
        if (key != clustered.end()) {
            // Counts from 1, as 0 stands for a column outside the key.
            next.keyPosition = static_cast<std::int16_t>(key - clustered.begin() + 1);
        }
        stored.push_back(next);
    }
    if (!isServer2000()) {
        // The clustered key stands first, in its own order.
        std::stable_sort(stored.begin(), stored.end(), [](const StoredColumn& a, const StoredColumn& b) {
            // Columns outside the key share the highest rank and, the sort being stable, keep
            // their order: a, b, c with the key c, a become c, a, b.
            const auto rank = [](const StoredColumn& c) { return c.keyPosition ? c.keyPosition : 0x7FFF; };
            return rank(a) < rank(b);
        });
        if (!clustered.empty() && !isUnique) {
            StoredColumn uniquifier{.type = SqlType::parse("int", 0), .id = 0, .isNullable = false};
            // It is last in the key although it is stored first. Its cell is the one behind those
            // of the other columns, so a row for such a table needs one value more.
            uniquifier.keyPosition = static_cast<std::int16_t>(clustered.size() + 1);
            uniquifier.cell = cell;
            stored.insert(stored.begin(), uniquifier);
        }
    }
    return RowFormat(std::move(stored));
}

void Plan::addServerTable(std::int32_t id, const Table& table, Storage& storage) {
    // The rows of a root table belong to "unit = table id"; others have index 1 in front.
    const std::uint16_t index = isServer2000() || isRootTable(id) ? 0 : 1;
    // The unit id follows from both numbers: table 5 has index 0 and gets 5 << 16 = 327680.
    const PageOwner rows{index, static_cast<std::uint32_t>(id)};
    const PageOwner large{255, static_cast<std::uint32_t>(id)};
    PlannedTable planned{
        &table, id,  columnsOf(table.columns), {}, RowFormat({}), {{storage, rows}, {storage, large}, {storage, large}},
        0,      true};
    // No key is passed, so the columns stay in the order of the description and no uniquifier is
    // added, although an index on the first column is listed below.
    planned.format = formatOf(planned, {}, true);
    PlannedIndex clustered{.id = 1, .name = "clst", .isUnique = true, .columns = {{1, false}}};
    // Rows and rowset share one number here, while user tables draw theirs from separate counters.
    clustered.rowset = static_cast<std::int64_t>(rows.unitId());
    planned.indexes.push_back(clustered);
    tables_.push_back(std::move(planned));
    addObject({.id = id, .name = table.name, .schema = schemaId(table.schema), .type = "S", .isSystem = true});
}

void Plan::addTable(const Table& table, Storage& storage) {
    // Comes first, because owners on Server 2000 and the parents of keys and constraints need the
    // id.
    const std::int32_t id = addObject({.name = table.isType ? "TT_" + table.name + "_0A1B2C3D" : table.name,
                                       .schema = schemaOfParts(table),
                                       .type = table.isType ? "TT" : "U",
                                       .isSystem = table.isSystem});
    const auto unit = [&](std::uint16_t oldIndex) {
        // Server 2000 derives the owner from the table id, so large and overflow values share one.
        // Otherwise `oldIndex` is ignored and each call takes a new unit, which gives the table
        // three.
        return isServer2000() ? PageOwner{oldIndex, static_cast<std::uint32_t>(id)} : PageOwner{userUnits, ++lastUnit_};
    };
    const PageOwner rows = unit(0);
    const PageOwner large = unit(255);
    const PageOwner overflow = unit(255);
    PlannedTable planned{&table,
                         id,
                         columnsOf(table.columns),
                         {},
                         RowFormat({}),
                         {{storage, rows}, {storage, large}, {storage, overflow}},
                         0,
                         false};

    std::vector<std::string> clustered = table.clusteredOn;
    for (const Key& key : table.keys) {
        // clusteredOn wins over keys; without it the first clustered key decides, and later ones
        // change nothing.
        clustered = key.isClustered && clustered.empty() ? key.columns : clustered;
    }
    // Only an index from clusteredOn can hold duplicates, so it alone asks for a uniquifier. A
    // table without any clustered index has an empty list and gets none either.
    planned.format = formatOf(planned, clustered, table.clusteredOn.empty());
    addKeys(planned);
    addConstraints(planned);
    tables_.push_back(std::move(planned));
}

// Builds the index list with the holder of the rows in front: id 1 for a clustered index,
// otherwise the untouched entry with id 0. Each key also becomes an object below the table, while
// the index from clusteredOn does not.
void Plan::addKeys(PlannedTable& planned) {
    const Table& table = *planned.table;
    const auto rowset = [&] { return firstUserRowset + (++lastRowset_ << 16); };
    const auto parts = [&](const std::vector<std::string>& names) {
        std::vector<PlannedIndex::Part> columns;
        for (const std::string& name : names) {
            columns.push_back({columnId(planned.columns, columnName(name)), name.starts_with('-')});
        }
        return columns;
    };
    std::int32_t nextId = 2;
    PlannedIndex holder;  // of the rows
    if (!table.clusteredOn.empty()) {
        holder = {.id = 1, .name = "IX_" + table.name, .columns = parts(table.clusteredOn)};
    }
    for (const Key& key : table.keys) {
        // Id 1 goes to the first clustered key if nothing holds the rows yet; others count from 2.
        // A clustered key and two more get 1, 2 and 3, and a single key that is not clustered gets
        // 2.
        PlannedIndex index{.id = key.isClustered && holder.id == 0 ? 1 : nextId++, .name = key.name, .isUnique = true};
        index.isPrimary = key.isPrimary;
        index.isConstraint = true;
        index.columns = parts(key.columns);
        addObject({.name = key.name,
                   .schema = schemaOfParts(table),
                   .type = key.isPrimary ? "PK" : "UQ",
                   .parent = planned.id});
        if (index.id == 1) {
            holder = std::move(index);
        } else {
            planned.indexes.push_back(std::move(index));
        }
    }
    planned.indexes.insert(planned.indexes.begin(), std::move(holder));
    // Numbered after the holder is in front, so it has the lowest rowset of its table.
    for (PlannedIndex& index : planned.indexes) {
        index.rowset = rowset();
    }
}

void Plan::addConstraints(PlannedTable& planned) {
    const Table& table = *planned.table;
    const std::int32_t schema = schemaOfParts(table);
    for (PlannedColumn& column : planned.columns) {
        if (!column.column->defaultValue.empty()) {
            // Replaces a default that came with the user type. This has to happen before the table
            // is moved into tables_.
            column.defaultId = addObject({.name = "DF__" + table.name + "__" + column.column->name,
                                          .schema = schema,
                                          .type = "D",
                                          .parent = planned.id,
                                          .column = column.id,
                                          .status = serverNamed,
                                          .text = column.column->defaultValue});
        }
        if (!column.column->check.empty()) {
            addObject({.name = "CK__" + table.name + "__" + column.column->name,
                       .schema = schema,
                       .type = "C",
                       .parent = planned.id,
                       .column = column.id,
                       .status = serverNamed,
                       .text = column.column->check});
        }
    }
    for (const Check& check : table.checks) {
        // Belongs to the table as a whole, so unlike the checks above it names no column and is
        // not marked as named by the server.
        addObject({.name = check.name, .schema = schema, .type = "C", .parent = planned.id, .text = check.expression});
    }
}

// Looks up the other table and its columns, so it may run only when all tables are in tables_. The
// referenced name has to be that of a table.
void Plan::addForeignKeys(const PlannedTable& planned) {
    for (const ForeignKey& key : planned.table->foreignKeys) {
        PlannedForeignKey next{.table = planned.id, .referenced = objectId(key.referenced)};
        const auto other = std::find_if(tables_.begin(), tables_.end(),
                                        [&](const PlannedTable& t) { return t.id == next.referenced; });
        for (const std::string& name : key.columns) {
            next.columns.push_back(columnId(planned.columns, name));
        }
        for (const std::string& name : key.referencedColumns) {
            next.referencedColumns.push_back(columnId(other->columns, name));
        }
        // Packs the actions above the flags: onDelete from bit 14, onUpdate from bit 12. An
        // onDelete of 1 on a disabled key gives 0x4000 + 0x100 = 0x4100.
        const std::uint32_t status = static_cast<std::uint32_t>(key.onDelete) << 14 |
                                     static_cast<std::uint32_t>(key.onUpdate) << 12 | (key.isDisabled ? disabled : 0) |
                                     (key.isNotTrusted ? notTrusted : 0);
        // The object carries the first of the key's columns, so a key needs at least one; the full
        // lists stay in foreignKeys_.
        next.id = addObject({.name = key.name,
                             .schema = schemaId(planned.table->schema),
                             .type = "F",
                             .parent = planned.id,
                             .column = next.columns.front(),
                             .status = status});
        foreignKeys_.push_back(std::move(next));
    }
}

}  // namespace support
