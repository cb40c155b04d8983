/*
 * Turns a table description into the text that a reader's output is compared with; expectedRows
 * asks for rows until table.rows returns false, and gives nothing if no such function is set.
 */
#include "tests/support/Expected.h"

namespace support {

std::string expectedRow(const Table& table, const Row& row, std::uint64_t index) {
    std::string line;
    std::size_t cell = 0;
    for (const Column& column : table.columns) {
        if (!column.computed.empty()) {
            continue;
        }
        // A dropped column still has its cell, so the count moves on before the column is left
        // out.
        const Cell& value = row[cell++];
        if (!column.isDropped) {
            line += index < column.addedAtRow ? Cell().canonical() : value.canonical();
            line += '\t';
        }
    }
    return line;
}

std::vector<std::string> expectedRows(const Table& table) {
    std::vector<std::string> lines;
    Row row(table.columns.size());
    for (std::uint64_t i = 0; table.rows && table.rows(i, row); ++i) {
        lines.push_back(expectedRow(table, row, i));
    }
    return lines;
}

}  // namespace support
