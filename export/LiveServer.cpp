/*
 * Sends statements straight to a server over one ODBC connection and sorts its errors by what they
 * cost: one statement, the rest of a table, or the whole target. Statements go through execute,
 * which sets the session options first, and send, which repeats deadlocked batches and throws.
 * Rows come from writeTable through writeAll, whose callback hands batches to insertRows or
 * insert. isHalfMade_ decides whether a stop by the user takes effect at once or after a short
 * rest, and progress_ collects what the log tells about the table at work.
 */
#include "export/LiveServer.h"

#include <algorithm>

#include "engine/Errors.h"
#include "engine/values/Unicode.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

/// When the server refuses so many rows one after the other, the next ones would only fill the log.
constexpr std::size_t hopelessCount = 500;

/// What another row, or a part of these, would meet as well: the table is gone, may not be written or numbered, locks
/// or memory have run out, disk or database are full, or it is read-only.
constexpr int errorsOfTables[] = {208, 229, 544, 701, 802, 1101, 1105, 1204, 1222, 1827, 3906, 8101, 9002, 40544};

/// Two sessions waited for each other, and this one gave way: nothing was done.
constexpr int deadlock = 1205;
// The first try counts, so a batch is repeated at most three times.
constexpr int mostTries = 4;

/// How long all that is still to be done may take after the user has stopped.
constexpr std::chrono::seconds longestRest{5};

/// The server takes no more rows of this table.
class TableRefused : public StatementFailed {
public:
    using StatementFailed::StatementFailed;
};

}  // namespace

/// Statements that belong together. Ends with them, however that comes.
class LiveServer::TogetherScope {
public:
    // With isBegun, the statements have to be finished from the outset; otherwise the flag waits
    // for run to set it after a first success.
    TogetherScope(LiveServer& server, bool isBegun) : server_(server) { server_.isHalfMade_ = isBegun; }
    ~TogetherScope() { server_.isHalfMade_ = false; }
    TogetherScope(const TogetherScope&) = delete;
    TogetherScope& operator=(const TogetherScope&) = delete;

private:
    LiveServer& server_;
};

LiveServer::LiveServer(data::OdbcConnection& connection, KeepGoing keepGoing)
    : connection_(connection), keepGoing_(std::move(keepGoing)) {}

void LiveServer::execute(std::u16string_view statement) {
    // The flag is set only after the options went through, so a failed attempt is made again. A
    // new session starts without them, which is why reconnect clears it.
    if (!hasOptions_) {
        send(sessionOptions);
        hasOptions_ = true;
    }
    send(rowsForDriver(statement));
}

void LiveServer::send(std::u16string_view batch) {
    for (int tries = 1;; ++tries) {
        try {
            if (!connection_.execute(batch, isHalfMade_ ? patience() : keepGoing_)) {
                throw engine::Stopped();
            }
            return;
        } catch (const data::DatabaseError& error) {
            // Closing matters beyond this call: shownProgress takes a closed connection as the
            // sign that the rows last sent are in doubt.
            if (error.isConnectionLost()) {
                connection_.close();
                throw TargetLost("The connection to the server is lost. " + connection_.report(error));
            }
            // TableRefused is a StatementFailed too, so whoever treats them differently must catch
            // it first.
            if (std::ranges::count(errorsOfTables, error.code()) != 0) {
                throw TableRefused(error.what());
            }
            // Only a deadlock gets past this, and only in tries 1 to 3; the fourth is reported
            // like any other refusal.
            if (error.code() != deadlock || tries == mostTries) {
                throw StatementFailed(error.what());
            }
        }
    }
}

KeepGoing LiveServer::patience() {
    if (!keepGoing_) {
        return {};
    }
    // The deadline is set when the user's callback first says no, and then kept, so all statements
    // still to come share the five seconds: if the first takes three, two are left for the others.
    // The callback holds this object and must not outlive it.
    return [this] {
        if (keepGoing_()) {
            return true;
        }
        const auto now = std::chrono::steady_clock::now();
        endOfPatience_ = endOfPatience_.value_or(now + longestRest);
        return now < *endOfPatience_;
    };
}

bool LiveServer::make(Part part, const Made& made, const Script& script, ErrorLog& log) {
    const TogetherScope together(*this, part == Part::Numbers);  // their tables are there
    try {
        return ScriptTarget::make(part, made, script, log);
    } catch (...) {
        // The scope stands outside the try block, so the flag still tells here whether anything
        // had gone through before the failure.
        if (isHalfMade_) {
            log.add(made.name, part == Part::Numbers
                                   ? u"Look at it: it may be lower than it was."
                                   : u"Look at it: it may be there in part only, or enabled or disabled otherwise "
                                     u"than it was.");
        }
        throw;
    }
}

void LiveServer::run(Part, std::u16string_view, std::u16string_view statement) {
    execute(batchForDriver(statement));
    // Set only after success: a refused first statement leaves nothing that would have to be
    // finished or mentioned in the log.
    isHalfMade_ = true;
}

void LiveServer::reconnect() {
    hasOptions_ = false;
    try {
        if (!connection_.reopen(patience())) {
            throw engine::Stopped();
        }
    } catch (const data::DatabaseError& error) {
        throw TargetLost(error.what());
    }
}

// Tries once more over a new connection when the old one is lost. The first try may have worked
// all the same, which does no harm: enabling an enabled trigger changes nothing.
void LiveServer::wake(const std::vector<const engine::Object*>& triggers, ErrorLog& log) {
    const std::u16string enable = ObjectScripts::switchTriggers(u"ENABLE", triggers);
    const TogetherScope together(*this, true);
    try {
        try {
            execute(batchForDriver(enable));
        } catch (const TargetLost&) {
            reconnect();
            execute(batchForDriver(enable));
        }
    } catch (const std::exception& failure) {
        log.add(namesOf(triggers), u"Still disabled, unlike in the backup. To enable: " + enable + u". " +
                                       engine::toUtf16(failure.what()));
    }
}

// Sends the rows as one INSERT and, if that is refused, each half by itself. A refused INSERT
// leaves none of its rows, so nothing comes in twice. With 8 rows of which number 5, counted from
// 0, is bad: 0-8 fails, 0-4 goes in, 4-8 and 4-6 fail, 4 goes in, 5 is reported, 6-8 goes in. The
// range must not be empty, or the halving would not end.
void LiveServer::insertRows(const RowBatch& batch, std::size_t first, std::size_t end, const TableRows& rows) {
    constexpr std::size_t separator = 3;  // ",\r\n"
    const std::u16string_view text = batch.text;
    const std::size_t start = batch.rows[first];
    // The offsets tell where rows begin, so a row ends one separator before the next: with rows at
    // 100 and 150, the first is 47 characters long.
    const std::size_t stop = end < batch.rows.size() ? batch.rows[end] - separator : text.size();
    const std::u16string_view part = text.substr(start, stop - start);
    try {
        // What stands before the first row is the head of the INSERT, which each part needs again.
        insert(std::u16string(text.substr(0, batch.rows.front())) + std::u16string(part), end - first);
        return;
    } catch (const TableRefused&) {
        throw;
    } catch (const StatementFailed& failure) {
        if (end - first == 1) {
            refuseRow(engine::toUtf16(failure.what()) + u" Row " + excerpt(part), rows);
            return;
        }
    }
    const std::size_t middle = first + (end - first) / 2;
    insertRows(batch, first, middle, rows);
    insertRows(batch, middle, end, rows);
}

void LiveServer::insert(std::u16string_view statement, std::size_t count) {
    // Stays set when the connection is lost, because the server may or may not have kept these
    // rows; a refusal settles it as none.
    progress_.inDoubt = count;
    try {
        execute(statement);
    } catch (const StatementFailed&) {
        progress_.inDoubt = 0;
        throw;
    }
    // This also sets the other two counts to zero, so one success ends a run of refused rows.
    progress_ = {.saved = progress_.saved + count};
}

void LiveServer::refuseRow(const std::u16string& problem, const TableRows& rows) {
    rows.report(problem);
    if (++progress_.refusedInSequence == hopelessCount) {
        throw TableRefused("The server takes none of these rows.");
    }
}

std::u16string LiveServer::shownProgress() const {
    // Of what was on its way when the connection ended, the server has all or nothing.
    const bool isInDoubt = progress_.inDoubt != 0 && !connection_.isOpen();
    return shownCount(progress_.saved) + (isInDoubt ? u", and perhaps the next " + decimal(progress_.inDoubt) : u"") +
           u".";
}

bool LiveServer::writeTable(const TableRows& rows) {
    constexpr std::u16string_view advice =
        u" To get the rest, save again into an empty database: a table that is there already gets no rows.";
    progress_ = {};
    try {
        if (writeAll(rows)) {
            return true;
        }
        rows.report(shownProgress() + std::u16string(advice));
        return false;
    } catch (const engine::Stopped&) {
        rows.report(shownProgress() + std::u16string(advice));
        throw;
    } catch (const TargetLost&) {
        rows.report(shownProgress() + std::u16string(advice));
        throw;
    } catch (const std::exception& failure) {
        rows.report(engine::toUtf16(engine::sentenceOf(failure)) + u" The rest of the table is left out. " +
                    shownProgress());
        // True although rows are missing: false is kept for a stop, and this failure costs only
        // the rest of this table.
        return true;
    }
}

bool LiveServer::writeAll(const TableRows& rows) {
    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + rows.scripts.quotedName(rows.table);
    if (rows.hasIdentity) {
        execute(identityInsert + u" ON");
    }
    bool isLargeRowLost = false;
    const auto take = [&](RowBatch& batch) {
        for (const std::u16string& problem : batch.problems) {
            rows.report(problem);
        }
        // A large row comes as steps closed by a LargeRow batch. Once a step is refused, the rest
        // of that row is passed over: step 1 fails, step 2 and the LargeRow are skipped, and the
        // next batch runs again. Ordinary rows are not skipped and end this state as well.
        const bool isSkipped = isLargeRowLost && batch.kind != RowBatch::Kind::Rows;
        isLargeRowLost = isLargeRowLost && batch.kind == RowBatch::Kind::Step;
        if (isSkipped) {
            return true;
        }
        try {
            switch (batch.kind) {
                case RowBatch::Kind::Rows:
                    insertRows(batch, 0, batch.rows.size(), rows);
                    break;
                case RowBatch::Kind::Step:
                    execute(batch.text);
                    break;
                case RowBatch::Kind::LargeRow:
                    insert(batch.text, 1);
                    break;
            }
        } catch (const TableRefused&) {
            throw;
        } catch (const StatementFailed& failure) {
            // Only a refused step has followers to skip; a LargeRow batch is the last of its row.
            isLargeRowLost = batch.kind == RowBatch::Kind::Step;
            refuseRow(engine::toUtf16(failure.what()) + u" A row with a large value is left out.", rows);
        }
        return true;
    };
    const auto closeTable = [&] {
        if (!rows.hasIdentity) {
            return;
        }
        // Its rows are there: who stops now still gets the number that goes on behind them.
        const TogetherScope together(*this, true);
        execute(identityInsert + u" OFF");
    };
    try {
        if (!writeRows(rows.database, rows.scripts, rows.table, Reader::Server, take, rows.keepGoing)) {
            return false;
        }
    } catch (const engine::Stopped&) {
        throw;
    } catch (const TargetLost&) {
        throw;
    } catch (const std::exception&) {
        try {
            closeTable();  // another one can't be opened before
        } catch (const StatementFailed&) {
            // The first failure tells more.
        }
        throw;
    }
    closeTable();
    return true;
}

// The statements ran as they were handed over, so nothing is left to write at the end.
void LiveServer::finish(bool, ErrorLog&) {}

}  // namespace exporting
