/*
 * Turns the description of a database into pages by sending rows through a TableWriter for each
 * table into one shared Storage. The Plan holds the units and row counts that the steps pass on to
 * each other. The server's tables are written twice, around the user's tables, and the second pass
 * goes over the same units again. Only then are the units and the storage finished, and the totals
 * read.
 */
#include "tests/support/DatabaseWriter.h"

#include "tests/support/Plan.h"
#include "tests/support/SystemRows.h"

namespace support {

namespace {

// Rewinding lets the second pass start at the beginning of the units that the first one filled,
// instead of adding a second set of rows behind them.
void writeServerTables(Plan& plan, std::vector<SystemTable>& rows, Storage& storage) {
    describeDatabase(plan, rows);
    for (SystemTable& table : rows) {
        PlannedTable& planned = plan.serverTable(table.name());
        planned.units.rewind();
        TableWriter writer(storage, planned.units, planned.format,
                           {.traps = {}, .isClustered = true, .isServer2000 = plan.isServer2000()});
        for (const Row& row : table.sortedRows()) {
            writer.add(row);
        }
        writer.finish();
        planned.rows = writer.rows();
    }
}

// The table needs at least one planned index, as the first one decides whether it is clustered. A
// null places pointer means that no places are asked for.
void writeTable(PlannedTable& planned, Storage& storage, std::uint16_t version, RowPlaces* places) {
    TableWriter writer(storage, planned.units, planned.format,
                       {.traps = planned.table->traps,
                        .compression = planned.table->compression,
                        .packsUnicode = version >= 661,
                        .isClustered = planned.indexes.front().id == 1,
                        .isServer2000 = version < 590,
                        .places = places});
    Row row(planned.format.columns().size());
    // One Row serves all calls, so a source has to set each cell that differs from the row before.
    // A table without a source gets no rows but is still finished, with its count set.
    for (std::uint64_t i = 0; planned.table->rows && planned.table->rows(i, row); ++i) {
        writer.add(row);
    }
    writer.finish();
    planned.rows = writer.rows();
}

}  // namespace

// The rows move into the function object and are copied out by index, so the source can be read
// again from 0. Copying the RowSource copies all rows with it.
RowSource rowsOf(std::vector<Row> rows) {
    return [rows = std::move(rows)](std::uint64_t index, Row& row) {
        if (index >= rows.size()) {
            return false;
        }
        row = rows[index];
        return true;
    };
}

WrittenDatabase writeDatabase(const Database& database, PageSink& sink, bool recordPlaces) {
    // Used only if the database names no protection; an explicit None is kept as it is.
    const PageProtection usual = database.version < 590 ? PageProtection::TornBits : PageProtection::Checksum;
    Storage storage(sink, database, database.protection.value_or(usual));
    Plan plan(database, storage);
    std::vector<SystemTable> serverRows = systemTables(database);
    WrittenDatabase written;

    // First for the room, so that the catalogue stands in front of the tables as in a grown database.
    writeServerTables(plan, serverRows, storage);
    for (PlannedTable& table : plan.tables()) {
        if (!table.isServerTable) {
            const std::string name = table.table->schema + "." + table.table->name;
            // The pointer stays good while other tables are added, since a map doesn't move its
            // elements. Without recordPlaces no entry is made at all.
            writeTable(table, storage, database.version, recordPlaces ? &written.places[name] : nullptr);
            written.counts[name] = table.rows;
        }
    }
    // By now writeTable has put the row counts into the plan, so the server's tables are described
    // again with these in place. The units are finished after this pass because it still writes to
    // them.
    writeServerTables(plan, serverRows, storage);
    for (PlannedTable& table : plan.tables()) {
        table.units.finish();
    }
    storage.finish(plan.isServer2000() ? PageId{} : plan.serverTable("sysallocunits").units.rows.firstPage());

    written.extents = storage.extents();
    for (std::size_t file = 0; file < storage.files(); ++file) {
        written.filePages.push_back(storage.pagesOf(file));
        written.fileSizes.push_back(storage.sizeOf(file));
    }
    return written;
}

}  // namespace support
