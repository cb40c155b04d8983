/*
 * Turns a plan into the rows of the newer system tables, where what the older generation kept in
 * one row is spread over several tables. Schemas, filegroups, types, objects and references are
 * written first, then for each table its columns, storage, later values and indexes, and last the
 * columns of the views. Object ids tie the logical rows together, while the rowset of the first
 * index ties the record layout to the allocation units. The version of the database decides which
 * of two forms the layout takes.
 */
#include "tests/support/Bytes.h"
#include "tests/support/SystemRows.h"

namespace support {

namespace {

constexpr std::uint8_t inRowData = 1, largeData = 2, overflowData = 3;
constexpr std::uint32_t shippedObject = 0x1;
constexpr std::int32_t textClass = 1, computedClass = 2;

// An integer in the form of a sql_variant: the type, a byte of 1, then the four bytes of the
// value.
std::string variantInt(std::int32_t value) {
    return raw<std::uint8_t>(type_id::integer) + '\1' + raw(value);
}

// The whole text goes into one row, however long it is. The number in value tells how to read it:
// 2 for one byte per character, 0 for UTF-16. Class, object and sub-id together say what the text
// belongs to.
void addText(SystemTable& values, std::int32_t valueClass, std::int32_t object, std::int32_t sub,
             const StoredText& text) {
    values.add({{"valclass", valueClass},
                {"objid", object},
                {"subobjid", sub},
                {"value", Cell::stored(variantInt(text.isNarrow ? 2 : 0))},
                {"imageval", Cell::stored(text.bytes)}});
}

/// The declared type in one number, as the column layout holds it.
std::int32_t typeInfo(const SqlType& type) {
    switch (type.id) {
        case type_id::decimal:
        case type_id::numeric:
            // The type is in the lowest byte, precision in the second and scale in the third. For
            // decimal(10,2) the part above the type is 0x20A00.
            return type.id | type.precision << 8 | type.scale << 16;
        case type_id::time:
        case type_id::dateTime2:
        case type_id::dateTimeOffset:
            // These types have no precision to record, so the scale moves down into the second
            // byte: a scale of 7 adds 0x700.
            return type.id | type.scale << 8;
        default:
            break;
    }
    // Only types whose length is declared carry it: varchar(50) adds 0x3200. A length of -1 adds
    // nothing, because shifting a negative number would set all the bits above the type.
    const bool hasLength = type.isVariable() || type.isText() || type.id == type_id::binary;
    return type.id | (hasLength && type.length > 0 ? type.length << 8 : 0);
}

// Gathers the properties of a column as independent bits. An int identity that refuses null has
// 0x1 and 0x4, together 0x5; a nullable varchar has only 0x2.
std::int32_t columnStatus(const PlannedColumn& column) {
    constexpr std::int32_t notNull = 0x1, keepsBlanks = 0x2, identity = 0x4, rowGuid = 0x8, computed = 0x10,
                           sparse = 0x1000000;
    const Column& c = *column.column;
    return (c.isNullable ? 0 : notNull) | (column.type.isVariable() || column.type.isText() ? keepsBlanks : 0) |
           (c.identity ? identity : 0) | (c.isRowGuid ? rowGuid : 0) | (c.computed.empty() ? 0 : computed) |
           (c.isSparse ? sparse : 0);
}

// Serves tables and views alike, since nothing in these rows depends on the record layout. Dropped
// columns are left out here, although the layout of the table may still have them.
void addColumns(std::vector<SystemTable>& tables, std::int32_t object, const std::vector<PlannedColumn>& columns) {
    SystemTable& rows = tableNamed(tables, "syscolpars");
    for (const PlannedColumn& column : columns) {
        if (column.column->isDropped) {
            continue;
        }
        // Float and real get a scale of 0 here, whatever their type object says.
        const bool hasPlaces = column.type.id != type_id::floating && column.type.id != type_id::real;
        rows.add({{"id", object},
                  {"colid", column.id},
                  {"name", column.column->name},
                  {"xtype", column.type.id},
                  {"utype", column.type.userType},
                  {"length", column.type.length},
                  {"prec", column.type.precision},
                  {"scale", hasPlaces ? column.type.scale : 0},
                  {"collationid", static_cast<std::int32_t>(column.type.collation)},
                  {"status", columnStatus(column)},
                  {"maxinrow", column.type.length},
                  {"dflt", column.defaultId},
                  {"chk", column.ruleId},
                  {"idtval", identityValue(column)}});
        // Filed under computedClass with the column id as sub-id, so it can't be mistaken for the
        // text of the object itself, which has textClass.
        if (!column.column->computed.empty()) {
            addText(tableNamed(tables, "sysobjvalues"), computedClass, object, column.id,
                    storedText(column.column->computed));
        }
    }
}

// Describes one stored column in two rows. They meet in the rowset and in column.order: the first
// leads from the column id to that order, the second from the order to type and place. The rowset
// id also serves as hobtid, so both rows have to be given the same one.
void addLayout2005(std::vector<SystemTable>& tables, std::int64_t rowset, const StoredColumn& column) {
    tableNamed(tables, "sysrowsetcolumns")
        .add({{"rowsetid", rowset},
              {"rowsetcolid", column.id},
              {"hobtcolid", column.order},
              {"maxinrowlen", column.type.length}});
    tableNamed(tables, "syshobtcolumns")
        .add({{"hobtid", rowset},
              {"hobtcolumnid", column.order},
              {"status", column.isNullable ? 0 : 0x20},
              {"ordkey", column.keyPosition},
              {"xtype", column.type.id},
              {"length", column.type.length},
              {"prec", column.type.precision},
              {"scale", column.type.scale},
              {"collationid", static_cast<std::int32_t>(column.type.collation)},
              {"offsetleaf", column.offset},
              {"offsetint", column.keyPosition},
              {"bitposleaf", column.bit},
              {"nullbitleaf", column.nullBit}});
}

// The later form, which needs a single row for each stored column. Type, length, precision and
// scale are packed into ti by typeInfo, and dropped columns stay visible through a status bit.
void addLayout2008(std::vector<SystemTable>& tables, std::int64_t rowset, const StoredColumn& column) {
    constexpr std::int32_t notNull = 0x80, dropped = 0x2, uniquifier = 0x10;
    // The upper half is the place in the index levels above the leaves.
    const auto both = [&](std::int16_t leaf) {
        // The leaf value passes through 16 unsigned bits first, because a negative one would
        // otherwise fill the upper half with ones. A leaf of -1 with key position 1 gives 0x1FFFF.
        return static_cast<std::int32_t>(static_cast<std::uint16_t>(leaf) |
                                         static_cast<std::uint32_t>(column.keyPosition) << 16);
    };
    // A stored column with id 0 is the uniquifier, which has no counterpart among the declared
    // columns. A length of -1 is given as at most 8000 bytes in the row; for other lengths
    // maxinrowlen is 0.
    tableNamed(tables, "sysrscols")
        .add({{"rsid", rowset},
              {"rscolid", column.id},
              {"hbcolid", column.order},
              {"ti", typeInfo(column.type)},
              {"cid", static_cast<std::int32_t>(column.type.collation)},
              {"ordkey", column.keyPosition},
              {"maxinrowlen", column.type.length == -1 ? 8000 : 0},
              {"status",
               (column.isNullable ? 0 : notNull) | (column.isDropped ? dropped : 0) | (column.id ? 0 : uniquifier)},
              {"offset", both(column.offset)},
              {"nullbit", both(column.nullBit)},
              {"bitpos", column.bit}});
}

// Used pages include the allocation maps, data pages don't: 20 pages under one map give pcused 21
// and pcdata 20. A unit that has taken no page is still described, with empty page ids and counts
// of 0.
void addUnit(SystemTable& units, const AllocationUnit& unit, std::uint8_t type, std::int64_t rowset) {
    units.add({{"auid", static_cast<std::int64_t>(unit.owner().unitId())},
               {"type", type},
               {"ownerid", rowset},
               {"fgid", 1},
               {"pgfirst", Cell::stored(unit.firstPage().stored())},
               {"pgroot", Cell::stored(unit.firstPage().stored())},
               {"pgfirstiam", Cell::stored(unit.firstMap().stored())},
               {"pcused", unit.usedPages()},
               {"pcdata", unit.pageCount()},
               {"pcreserved", unit.usedPages()}});
}

// Writes a rowset for each index, but layout and allocation units only for the first one, which is
// the one that leads to the rows. The table must therefore have at least one index entry; a heap
// has one with id 0.
void addStorage(std::vector<SystemTable>& tables, const PlannedTable& table, std::uint16_t version) {
    const std::int64_t rowset = table.indexes.front().rowset;
    for (const PlannedIndex& index : table.indexes) {
        const bool hasRows = &index == &table.indexes.front();
        tableNamed(tables, "sysrowsets")
            .add({{"rowsetid", index.rowset},
                  {"ownertype", 1},
                  {"idmajor", table.id},
                  {"idminor", index.id},
                  {"numpart", 1},
                  {"rcrows", table.rows},
                  {"cmprlevel", hasRows ? static_cast<int>(table.table->compression) : 0},
                  {"maxnullbit", table.format.columns().size()},
                  {"minleaf", table.format.fixedEnd()}});
    }
    // Versions below 655 have the layout in two tables, from 655 on it is in one.
    for (const StoredColumn& column : table.format.columns()) {
        (version < 655 ? addLayout2005 : addLayout2008)(tables, rowset, column);
    }
    // Whether a unit is listed depends on the column types and not on the pages taken. The number
    // of rows is thus the same before and after the tables are written.
    bool mayHaveLarge = false;
    bool mayOverflow = false;
    for (const StoredColumn& column : table.format.columns()) {
        mayHaveLarge = mayHaveLarge || column.type.mayBeLarge();
        // A variable column counts as able to overflow when it is longer than 24 bytes and not of
        // a large type: a length of 24 doesn't, 25 does. One such column is enough.
        mayOverflow = mayOverflow || (column.type.isVariable() && !column.type.mayBeLarge() && column.type.length > 24);
    }
    SystemTable& units = tableNamed(tables, "sysallocunits");
    addUnit(units, table.units.rows, inRowData, rowset);
    if (mayHaveLarge) {
        addUnit(units, table.units.large, largeData, rowset);
    }
    // Server tables get no overflow unit, even when a column is long enough for one.
    if (mayOverflow && !table.isServerTable) {
        addUnit(units, table.units.overflow, overflowData, rowset);
    }
}

// Stores a later value as a sql_variant, filed under the rowset and not under the table id.
// Columns whose later value is null get no row.
void addLaterValues(std::vector<SystemTable>& tables, const PlannedTable& table) {
    for (const PlannedColumn& column : table.columns) {
        if (column.column->laterValue.isNull()) {
            continue;
        }
        std::string variant = raw<std::uint8_t>(column.type.id) + '\1';
        // Text needs its length and collation between the header and the value. For other types
        // the encoded value follows the two header bytes directly.
        if (column.type.isText()) {
            variant += raw(static_cast<std::uint16_t>(column.type.length)) + raw(column.type.collation);
        }
        tableNamed(tables, "sysseobjvalues")
            .add({{"valclass", 1},
                  {"id", table.indexes.front().rowset},
                  {"subid", column.id},
                  {"value", Cell::stored(variant + column.type.encode(column.column->laterValue))}});
    }
}

void addTableTypes(Plan& plan, std::vector<SystemTable>& tables) {
    constexpr std::int32_t tableType = 243, tableOfType = 36;
    // Numbering starts behind as many ids as there are user types: with three of them the first
    // table type is 260 and the next 261. Tables that are no types don't use up a number.
    auto id = static_cast<std::int32_t>(257 + plan.userTypes().size());
    for (const PlannedTable& table : plan.tables()) {
        if (table.table->isType) {
            tableNamed(tables, "sysscalartypes")
                .add({{"id", id},
                      {"schid", plan.schemaId(table.table->schema)},
                      {"name", table.table->name},
                      {"xtype", tableType},
                      {"length", -1}});
            // Leads from the type to the table object that holds its columns. The id is raised
            // only here, after both rows have used it, so this row has to come second.
            tableNamed(tables, "syssingleobjrefs")
                .add({{"class", tableOfType}, {"depid", id++}, {"indepid", table.id}});
        }
    }
}

// Describes the indexes as such, while addStorage describes where they lie; the two meet in the
// rowset. A unique clustered primary key has the status 0x1, 0x2, 0x8 and 0x20, together 0x2B. The
// entry of a heap, with id 0, has no statistics bit.
void addIndexes(std::vector<SystemTable>& tables, const PlannedTable& table) {
    constexpr std::int32_t isIndex = 0x1, hasStatistics = 0x2, unique = 0x8, primary = 0x20, uniqueConstraint = 0x40;
    constexpr std::int32_t columnOfIndex = 0x3, descending = 0x4;
    for (const PlannedIndex& index : table.indexes) {
        const std::int32_t kind = index.isPrimary ? primary : index.isConstraint ? uniqueConstraint : 0;
        tableNamed(tables, "sysidxstats")
            .add({{"id", table.id},
                  {"indid", index.id},
                  {"name", index.name.empty() ? Cell() : Cell(index.name)},
                  {"status", isIndex | (index.id ? hasStatistics : 0) | (index.isUnique ? unique : 0) | kind},
                  {"type", index.id < 2 ? index.id : 2},
                  {"rowset", index.rowset}});
        // Counts the key columns from 1 in the order of the index, which may differ from their
        // order in the table: the column itself is in intprop. A descending part has status 7, an
        // ascending one 3.
        std::int32_t position = 0;
        for (const PlannedIndex::Part& part : index.columns) {
            ++position;
            tableNamed(tables, "sysiscols")
                .add({{"idmajor", table.id},
                      {"idminor", index.id},
                      {"subid", position},
                      {"status", columnOfIndex | (part.isDescending ? descending : 0)},
                      {"intprop", part.column},
                      {"tinyprop1", position}});
        }
    }
    if (!table.isServerTable) {
        // Statistics that the server made for itself are no index.
        constexpr std::int32_t automatic = 0x2000;
        // The id is the number of indexes plus 7, so a table with two indexes gets 9. The row
        // lacks the isIndex bit and has no rowset, which is how it differs from the rows above.
        tableNamed(tables, "sysidxstats")
            .add({{"id", table.id},
                  {"indid", static_cast<std::int32_t>(table.indexes.size()) + 7},
                  {"name", "_WA_Sys_00000001_" + std::to_string(table.id)},
                  {"status", automatic | hasStatistics}});
    }
}

void addObjects(const Plan& plan, std::vector<SystemTable>& tables) {
    for (const PlannedObject& object : plan.objects()) {
        tableNamed(tables, "sysschobjs")
            .add({{"id", object.id},
                  {"name", object.name},
                  {"nsid", object.schema},
                  {"status", object.status | (object.isSystem ? shippedObject : 0)},
                  {"type", paddedTypeCode(object.type)},
                  {"pid", object.parent},
                  {"pclass", 1},
                  {"intprop", object.column}});
        // A procedure is number 1 of its group, so its text has sub-id 1; the text of any other
        // object has 0.
        if (!object.text.empty()) {
            addText(tableNamed(tables, "sysobjvalues"), textClass, object.id, object.type == "P" ? 1 : 0,
                    storedText(object));
        }
        // Further procedures of the group follow on number 1: the first in the list gets sub-id 2,
        // the second 3.
        for (std::size_t i = 0; i < object.numbered.size(); ++i) {
            addText(tableNamed(tables, "sysobjvalues"), textClass, object.id, static_cast<std::int32_t>(i + 2),
                    storedText(object.numbered[i]));
        }
        if (object.type == "FN") {
            // The value it returns: a column without a name, in a record without variable columns.
            tableNamed(tables, "syscolpars")
                .add({{"id", object.id}, {"number", 1}, {"xtype", 56}, {"utype", 56}, {"length", 4}, {"prec", 10}});
        }
    }
}

// A foreign key gives one row for the table it points to and two for each pair of columns, so a
// key over two columns has five. Both column lists must have the same length, since one index runs
// through them.
void addReferences(const Plan& plan, std::vector<SystemTable>& tables) {
    constexpr std::int32_t toTable = 27, ownColumn = 28, otherColumn = 29;
    SystemTable& single = tableNamed(tables, "syssingleobjrefs");
    for (const PlannedForeignKey& key : plan.foreignKeys()) {
        single.add({{"class", toTable}, {"depid", key.id}, {"indepid", key.referenced}, {"indepsubid", 1}});
        for (std::size_t i = 0; i < key.columns.size(); ++i) {
            // The two rows of a pair share depsubid, which counts from 1. Without it the columns
            // of a longer key couldn't be matched.
            single.add({{"class", ownColumn},
                        {"depid", key.id},
                        {"depsubid", i + 1},
                        {"indepid", key.table},
                        {"indepsubid", key.columns[i]}});
            single.add({{"class", otherColumn},
                        {"depid", key.id},
                        {"depsubid", i + 1},
                        {"indepid", key.referenced},
                        {"indepsubid", key.referencedColumns[i]}});
        }
    }
    for (const PlannedReference& reference : plan.references()) {
        // One row for each column that is used; the object itself has column 0.
        for (const std::int32_t column : {0, 1}) {
            // Each reference names the object and its column 1, whatever the object is. Class 1
            // marks a bound reference, class 0 one that isn't.
            tableNamed(tables, "sysmultiobjrefs")
                .add({{"class", reference.isBound ? 1 : 0},
                      {"depid", reference.from},
                      {"indepid", reference.to},
                      {"indepsubid", column},
                      {"status", 2}});
        }
    }
}

// Built-in types go to schema 4, which addSchemas names sys; user types go to their own schema and
// also carry nullability, default and rule. The id of a built-in type is its user type number,
// because sysname shares its xtype with nvarchar.
void addTypes(const Plan& plan, std::vector<SystemTable>& tables) {
    SystemTable& types = tableNamed(tables, "sysscalartypes");
    for (const char* name : systemTypes(plan)) {
        const SqlType type = SqlType::parse(name, plan.database().collation);
        types.add({{"id", type.userType},
                   {"schid", 4},
                   {"name", name},
                   {"xtype", type.id},
                   {"length", type.length},
                   {"prec", type.precision},
                   {"scale", type.scale}});
    }
    for (const Plan::PlannedUserType& user : plan.userTypes()) {
        types.add({{"id", user.id},
                   {"schid", plan.schemaId(user.type->schema)},
                   {"name", user.type->name},
                   {"xtype", user.base.id},
                   {"length", user.base.length},
                   {"prec", user.base.precision},
                   {"scale", user.base.scale},
                   {"collationid", static_cast<std::int32_t>(user.base.collation)},
                   {"status", user.type->isNullable ? 0 : 1},
                   {"dflt", user.defaultId},
                   {"chk", user.ruleId}});
    }
}

// Each schema is entered twice under one id, as an object of class 50 and as an owner of type S.
// The ids 1, 3 and 4 are taken by the fixed schemas, so the plan must not give them to others.
void addSchemas(const Plan& plan, std::vector<SystemTable>& tables) {
    constexpr std::int32_t schemaClass = 50;
    const auto add = [&](std::int32_t id, const std::string& name) {
        tableNamed(tables, "sysclsobjs").add({{"class", schemaClass}, {"id", id}, {"name", name}, {"type", "  "}});
        tableNamed(tables, "sysowners").add({{"id", id}, {"name", name}, {"type", "S"}});
    };
    add(1, "dbo");
    add(3, "INFORMATION_SCHEMA");
    add(4, "sys");
    for (const std::string& schema : plan.schemas()) {
        add(plan.schemaId(schema), schema);
    }
}

// Id 1 is the filegroup to which addUnit assigns all allocation units. The one for memory is only
// listed: no unit here refers to it.
void addFilegroups(const Plan& plan, std::vector<SystemTable>& tables) {
    constexpr std::int32_t filegroupClass = 31;
    SystemTable& table = tableNamed(tables, "sysclsobjs");
    table.add({{"class", filegroupClass}, {"id", 1}, {"name", "PRIMARY"}, {"type", "FG"}});
    if (plan.database().hasMemoryFilegroup) {
        table.add({{"class", filegroupClass}, {"id", 2}, {"name", "Memory"}, {"type", "FX"}});
    }
}

}  // namespace

// The table types have to get their ids from the same count of user types on each call, so the
// plan should not gain types between two calls. Otherwise the order of the steps decides only the
// order in which rows are added, as none of them reads the rows of another.
void describeDatabase2005(Plan& plan, std::vector<SystemTable>& tables) {
    addSchemas(plan, tables);
    addFilegroups(plan, tables);
    addTypes(plan, tables);
    addTableTypes(plan, tables);
    addObjects(plan, tables);
    addReferences(plan, tables);
    for (const PlannedTable& table : plan.tables()) {
        addColumns(tables, table.id, table.columns);
        addStorage(tables, table, plan.database().version);
        addLaterValues(tables, table);
        addIndexes(tables, table);
    }
    // Views have no storage, so columns are all that is written for them besides their entry among
    // the objects.
    for (const Plan::PlannedView& view : plan.views()) {
        addColumns(tables, view.id, view.columns);
    }
}

}  // namespace support
