#include "export/LiveServer.h"

#include "engine/Errors.h"
#include "engine/Unicode.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

/// When the server refuses each of so many rows, the next ones would only fill the log.
constexpr std::size_t hopelessCount = 500;

}  // namespace

LiveServer::LiveServer(data::OdbcConnection& connection, KeepGoing keepGoing)
    : connection_(connection), keepGoing_(std::move(keepGoing)) {
    execute(sessionOptions);
}

void LiveServer::execute(std::u16string_view statement) {
    try {
        if (!connection_.execute(batchForScript(statement), keepGoing_))
            throw engine::Stopped();
    } catch (const data::DatabaseError& error) {
        if (error.isConnectionLost())
            throw TargetLost("The connection to the server is lost. " + connection_.report(error));
        throw StatementFailed(error.what());
    }
}

void LiveServer::run(Part, std::u16string_view statement) {
    execute(statement);
}

bool LiveServer::insertOneByOne(const RowBatch& batch, const TableRows& rows) {
    const std::u16string_view text = batch.text;
    const std::u16string head(text.substr(0, batch.rows.front()));
    constexpr std::size_t separator = 3;  // ",\r\n"
    constexpr std::size_t excerpt = 60;
    std::size_t accepted = 0;
    for (std::size_t i = 0; i < batch.rows.size(); ++i) {
        const std::size_t end = i + 1 < batch.rows.size() ? batch.rows[i + 1] - separator : text.size();
        const std::u16string_view row = text.substr(batch.rows[i], end - batch.rows[i]);
        try {
            execute(head + std::u16string(row));
            ++accepted;
        } catch (const StatementFailed& failure) {
            rows.report(u"Row " + std::u16string(row.substr(0, excerpt)) + (row.size() > excerpt ? u"…: " : u": ") +
                        engine::toUtf16(failure.what()));
        }
    }
    return accepted != 0 || batch.rows.size() < hopelessCount;
}

bool LiveServer::writeTable(const TableRows& rows) {
    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + rows.scripts.quotedName(rows.table);
    if (rows.hasIdentity)
        execute(identityInsert + u" ON");
    bool isLargeRowLost = false;
    bool isHopeless = false;
    const bool isWhole = writeRows(
        rows.database, rows.scripts, rows.table,
        [&](RowBatch& batch) {
            for (const std::u16string& problem : batch.problems)
                rows.report(problem);
            const bool isSkipped = isLargeRowLost && batch.kind != RowBatch::Kind::Rows;
            isLargeRowLost = isLargeRowLost && batch.kind == RowBatch::Kind::Step;
            if (isSkipped)
                return true;
            try {
                execute(batch.text);
            } catch (const StatementFailed& failure) {
                if (batch.kind == RowBatch::Kind::Rows) {
                    isHopeless = !insertOneByOne(batch, rows);
                } else {
                    isLargeRowLost = batch.kind == RowBatch::Kind::Step;
                    rows.report(u"A row with a large value: " + engine::toUtf16(failure.what()));
                }
            }
            return !isHopeless;
        },
        rows.keepGoing);
    if (isHopeless)
        rows.report(u"The server takes none of these rows: the rest of the table is left out.");
    if (!isWhole && !isHopeless)
        return false;
    if (rows.hasIdentity)
        execute(identityInsert + u" OFF");
    return true;
}

void LiveServer::finish(bool) {}

}  // namespace exporting
