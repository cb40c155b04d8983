/*
 * Turns a plan into the rows of the older system tables, such as sysobjects, syscolumns and
 * sysindexes. Users and types come first, then objects with their texts, foreign keys and
 * dependencies, and last the columns and indexes of each table and the columns of each view. Rows
 * refer to one another by the ids that the plan has given out. Places in the files come from the
 * allocation units of a table, which report an empty page id as long as they have taken no page.
 */
#include "tests/support/Bytes.h"
#include "tests/support/SystemRows.h"

namespace support {

namespace {

constexpr std::uint32_t shippedObject = 0x8000'0000;

// The table is null for a view, which has columns but no record layout. Dropped columns get no row
// here, though the numbers of the columns after them stay as they are, since colid is taken from
// the plan and not counted.
void addColumns(std::vector<SystemTable>& tables, const PlannedTable* table, std::int32_t object,
                const std::vector<PlannedColumn>& columns) {
    constexpr std::int32_t notNull = 0x1, identity = 0x1, computed = 0x4;
    for (const PlannedColumn& column : columns) {
        if (column.column->isDropped) {
            continue;
        }
        std::int32_t offset = 0;
        std::int32_t bit = 0;
        // Looks for the stored column with the same id to learn its place in the record. A view,
        // or a column that the layout doesn't have, keeps 0 for both offset and bit.
        for (const StoredColumn& stored : table ? table->format.columns() : std::vector<StoredColumn>{}) {
            if (stored.id == column.id) {
                offset = stored.offset;
                bit = stored.bit;
            }
        }
        tableNamed(tables, "syscolumns")
            .add({{"id", object},
                  {"xtype", column.type.id},
                  {"typestat", column.column->isNullable ? 0 : notNull},
                  {"xusertype", column.type.userType},
                  {"length", column.type.length},
                  {"xprec", column.type.precision},
                  {"xscale", column.type.scale},
                  {"colid", column.id},
                  {"xoffset", offset},
                  {"bitpos", bit},
                  {"colstat",
                   (column.column->identity ? identity : 0) | (column.column->computed.empty() ? 0 : computed)},
                  {"cdefault", column.defaultId},
                  {"domain", column.ruleId},
                  {"colorder", column.id},
                  {"offset", offset},
                  {"collationid", static_cast<std::int32_t>(column.type.collation)},
                  {"name", column.column->name},
                  {"autoval", identityValue(column)}});
    }
}

/// Long texts are cut into pieces of 4000 characters.
void addText(std::vector<SystemTable>& tables, std::int32_t object, std::int32_t number, const StoredText& text,
             bool isEncrypted) {
    constexpr std::int32_t encrypted = 0x1, narrow = 0x2;
    // Counted in bytes: 4000 characters take 4000 bytes when narrow and 8000 in UTF-16.
    const std::size_t piece = text.isNarrow ? 4000 : 8000;
    std::int32_t position = 0;
    // The pieces are numbered from 1 in colid. A narrow text of 9000 bytes gives three rows with
    // 4000, 4000 and 1000 bytes, and an empty text gives none. Noise has been laid over an
    // encrypted text before it is cut, so it runs on from one piece to the next.
    for (std::size_t at = 0; at < text.bytes.size(); at += piece) {
        tableNamed(tables, "syscomments")
            .add({{"id", object},
                  {"number", number},
                  {"colid", ++position},
                  {"status", (isEncrypted ? encrypted : 0) | (text.isNarrow ? narrow : 0)},
                  {"ctext", Cell::stored(text.bytes.substr(at, piece))}});
    }
}

/// The columns of an index: 32 bytes for each, followed by the server's own row locator.
std::string keysOf(const PlannedTable& table, const PlannedIndex& index) {
    constexpr std::size_t entrySize = 32, columnAt = 16, kindAt = 30;
    std::string keys;
    const auto add = [&](std::int32_t column, std::uint16_t kind) {
        std::string entry(entrySize, '\0');
        // Column numbers start at 1 and are used as places here, so table.columns must hold column
        // n at n - 1.
        const SqlType& type = table.columns[static_cast<std::size_t>(column - 1)].type;
        entry[0] = static_cast<char>(type.id);
        put<std::uint16_t>(entry.data() + 4, static_cast<std::uint16_t>(type.length));
        put<std::uint16_t>(entry.data() + columnAt, static_cast<std::uint16_t>(column));
        put<std::uint16_t>(entry.data() + kindAt, kind);
        keys += entry;
    };
    for (const PlannedIndex::Part& part : index.columns) {
        add(part.column, 0);
    }
    // Indexes above 1 end with an entry for column 1 of kind 1, the locator. Index 2 over the
    // columns 3 and 2 thus has three entries and 96 bytes, while index 1 over the same columns has
    // 64.
    if (index.id > 1) {
        add(1, 1);
    }
    return keys;
}

// Gives each index a row, and one more to the large values if the table can have them. The status
// joins independent bits: a unique clustered primary key has 0x2, 0x10 and 0x800, together 0x812.
void addIndexes(std::vector<SystemTable>& tables, const PlannedTable& table) {
    constexpr std::int32_t unique = 0x2, clustered = 0x10, primary = 0x800, uniqueConstraint = 0x1000;
    constexpr std::int32_t largeIndex = 255;
    SystemTable& indexes = tableNamed(tables, "sysindexes");
    for (const PlannedIndex& index : table.indexes) {
        // Only the first index leads to pages; the others get an empty page id for first, root and
        // FirstIAM. The comparison is by address, so the loop variable has to remain a reference.
        const bool hasRows = &index == &table.indexes.front();
        const PageId none;
        const std::int32_t kind = index.isPrimary ? primary : index.isConstraint ? uniqueConstraint : 0;
        indexes.add({{"id", table.id},
                     {"status", (index.isUnique ? unique : 0) | (index.id == 1 ? clustered : 0) | kind},
                     {"first", Cell::stored((hasRows ? table.units.rows.firstPage() : none).stored())},
                     {"indid", index.id},
                     {"root", Cell::stored((hasRows ? table.units.rows.firstPage() : none).stored())},
                     {"minlen", table.format.fixedEnd()},
                     {"keycnt", index.columns.size()},
                     {"groupid", 1},
                     {"dpages", table.units.rows.pageCount()},
                     {"rowcnt", table.rows},
                     {"FirstIAM", Cell::stored((hasRows ? table.units.rows.firstMap() : none).stored())},
                     {"keys", Cell::stored(keysOf(table, index))},
                     {"name", index.id == 0 ? table.table->name : index.name}});
    }
    // One row with indid 255 serves all large columns, since they share one allocation unit; hence
    // the break after the first such column. A server table gets the row only when large pages
    // have been taken, any other table as soon as a column type may be large.
    if (table.units.large.pageCount() || !table.isServerTable) {
        for (const StoredColumn& column : table.format.columns()) {
            if (column.type.mayBeLarge()) {
                indexes.add({{"id", table.id},
                             {"first", Cell::stored(table.units.large.firstPage().stored())},
                             {"indid", largeIndex},
                             {"root", Cell::stored(table.units.large.firstPage().stored())},
                             {"FirstIAM", Cell::stored(table.units.large.firstMap().stored())},
                             {"name", "t" + table.table->name}});
                break;
            }
        }
    }
}

void addForeignKeys(const Plan& plan, std::vector<SystemTable>& tables) {
    // Two bytes for each column, filled with zeros to a fixed 32, which is room for 16 columns. A
    // key over two columns uses 4 bytes and leaves 28 of zeros.
    const auto list = [](const std::vector<std::int32_t>& columns) {
        std::string ids;
        for (const std::int32_t column : columns) {
            append<std::uint16_t>(ids, static_cast<std::uint16_t>(column));
        }
        ids.resize(32);
        return Cell::stored(ids);
    };
    for (const PlannedForeignKey& key : plan.foreignKeys()) {
        tableNamed(tables, "sysreferences")
            .add({{"constid", key.id},
                  {"fkeyid", key.table},
                  {"rkeyid", key.referenced},
                  {"rkeyindid", 1},
                  {"keycnt", key.columns.size()},
                  {"forkeys", list(key.columns)},
                  {"refkeys", list(key.referencedColumns)}});
    }
}

void addTypes(const Plan& plan, std::vector<SystemTable>& tables) {
    SystemTable& types = tableNamed(tables, "systypes");
    for (const char* name : systemTypes(plan)) {
        const SqlType type = SqlType::parse(name, plan.database().collation);
        types.add({{"xtype", type.id},
                   {"xusertype", type.userType},
                   {"length", type.length},
                   {"xprec", type.precision},
                   {"xscale", type.scale},
                   {"uid", 1},
                   {"name", name}});
    }
    // User types carry the numbers of their base type next to their own id and schema, and status
    // 1 when they refuse null. The built-in types above belong to uid 1, which is dbo.
    for (const Plan::PlannedUserType& user : plan.userTypes()) {
        types.add({{"xtype", user.base.id},
                   {"status", user.type->isNullable ? 0 : 1},
                   {"xusertype", user.id},
                   {"length", user.base.length},
                   {"xprec", user.base.precision},
                   {"xscale", user.base.scale},
                   {"tdefault", user.defaultId},
                   {"domain", user.ruleId},
                   {"uid", plan.schemaId(user.type->schema)},
                   {"collationid", static_cast<std::int32_t>(user.base.collation)},
                   {"name", user.type->name}});
    }
}

}  // namespace

// The steps only add rows and don't read what an earlier step has added. A new step can stand
// anywhere, as long as the tables it names exist.
void describeDatabase2000(Plan& plan, std::vector<SystemTable>& tables) {
    SystemTable& users = tableNamed(tables, "sysusers");
    users.add({{"uid", 1}, {"name", "dbo"}});
    for (const std::string& schema : plan.schemas()) {
        users.add({{"uid", plan.schemaId(schema)}, {"name", schema}});
    }
    addTypes(plan, tables);
    for (const PlannedObject& object : plan.objects()) {
        tableNamed(tables, "sysobjects")
            .add({{"id", object.id},
                  {"name", object.name},
                  {"xtype", paddedTypeCode(object.type)},
                  {"uid", object.schema},
                  {"info", object.column},
                  {"status", object.status | (object.isSystem ? shippedObject : 0)},
                  {"parent_obj", object.parent}});
        // The text of a procedure has number 1, that of other objects 0. Objects without a text
        // get no row in syscomments.
        if (!object.text.empty()) {
            addText(tables, object.id, object.type == "P" ? 1 : 0, storedText(object), object.isEncrypted);
        }
    }
    addForeignKeys(plan, tables);
    for (const PlannedReference& reference : plan.references()) {
        tableNamed(tables, "sysdepends").add({{"id", reference.from}, {"depid", reference.to}, {"depnumber", 1}});
    }
    for (const PlannedTable& table : plan.tables()) {
        addColumns(tables, &table, table.id, table.columns);
        addIndexes(tables, table);
        // The expression of a computed column is stored under the id of its table, with the column
        // id as number. That keeps several expressions of one table apart.
        for (const PlannedColumn& column : table.columns) {
            if (!column.column->computed.empty()) {
                addText(tables, table.id, column.id, storedText(column.column->computed), false);
            }
        }
    }
    for (const Plan::PlannedView& view : plan.views()) {
        addColumns(tables, nullptr, view.id, view.columns);
    }
}

}  // namespace support
