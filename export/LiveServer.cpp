#include "export/LiveServer.h"

#include "engine/Errors.h"
#include "engine/values/Unicode.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

/// When the server refuses each of so many rows, the next ones would only fill the log.
constexpr std::size_t hopelessCount = 500;

}  // namespace

LiveServer::LiveServer(data::OdbcConnection& connection, KeepGoing keepGoing)
    : connection_(connection), keepGoing_(std::move(keepGoing)) {}

void LiveServer::execute(std::u16string_view statement) {
    if (!hasOptions_) {
        send(sessionOptions);
        hasOptions_ = true;
    }
    send(rowsForDriver(statement));
}

void LiveServer::send(std::u16string_view batch) {
    try {
        if (!connection_.execute(batch, keepGoing_)) {
            throw engine::Stopped();
        }
    } catch (const data::DatabaseError& error) {
        if (error.isConnectionLost()) {
            throw TargetLost("The connection to the server is lost. " + connection_.report(error));
        }
        throw StatementFailed(error.what());
    }
}

void LiveServer::run(Part, std::u16string_view, std::u16string_view statement) {
    execute(batchForDriver(statement));
}

std::size_t LiveServer::insertRows(const RowBatch& batch, std::size_t first, std::size_t end, const TableRows& rows) {
    constexpr std::size_t separator = 3;  // ",\r\n"
    const std::u16string_view text = batch.text;
    const std::size_t start = batch.rows[first];
    const std::size_t stop = end < batch.rows.size() ? batch.rows[end] - separator : text.size();
    const std::u16string_view part = text.substr(start, stop - start);
    try {
        execute(std::u16string(text.substr(0, batch.rows.front())) + std::u16string(part));
        return end - first;
    } catch (const StatementFailed& failure) {
        if (end - first == 1) {
            rows.report(u"Row " + excerpt(part) + u": " + engine::toUtf16(failure.what()));
            return 0;
        }
    }
    const std::size_t middle = first + (end - first) / 2;
    return insertRows(batch, first, middle, rows) + insertRows(batch, middle, end, rows);
}

bool LiveServer::writeTable(const TableRows& rows) {
    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + rows.scripts.quotedName(rows.table);
    if (rows.hasIdentity) {
        execute(identityInsert + u" ON");
    }
    bool isLargeRowLost = false;
    bool isHopeless = false;
    const bool isWhole = writeRows(
        rows.database, rows.scripts, rows.table, Reader::Server,
        [&](RowBatch& batch) {
            for (const std::u16string& problem : batch.problems) {
                rows.report(problem);
            }
            const bool isSkipped = isLargeRowLost && batch.kind != RowBatch::Kind::Rows;
            isLargeRowLost = isLargeRowLost && batch.kind == RowBatch::Kind::Step;
            if (isSkipped) {
                return true;
            }
            if (batch.kind == RowBatch::Kind::Rows) {
                const std::size_t count = batch.rows.size();
                isHopeless = insertRows(batch, 0, count, rows) == 0 && count >= hopelessCount;
                return !isHopeless;
            }
            try {
                execute(batch.text);
            } catch (const StatementFailed& failure) {
                isLargeRowLost = batch.kind == RowBatch::Kind::Step;
                rows.report(u"A row with a large value: " + engine::toUtf16(failure.what()));
            }
            return !isHopeless;
        },
        rows.keepGoing);
    if (isHopeless) {
        rows.report(u"The server takes none of these rows: the rest of the table is left out.");
    }
    if (!isWhole && !isHopeless) {
        return false;
    }
    if (rows.hasIdentity) {
        execute(identityInsert + u" OFF");
    }
    return true;
}

void LiveServer::finish(bool, const ErrorLog&) {}

}  // namespace exporting
