/*
 * Spoils one sample backup, opens it and either reads the tables of each set or saves its scripts,
 * holding the results against what the engine promises. walkSpoilt applies the changes before the
 * file is opened, then hands each set to readSet, which goes on to readTable or save. Counts
 * gather in one Outcome passed by reference, so what was counted before a refusal or a stop is
 * kept. Refusals and stops end in untilCleanEnd; a broken promise passes through it to the caller.
 */
#include "tests/fuzz/road/Road.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/Database.h"
#include "engine/Errors.h"
#include "engine/values/ValueText.h"
#include "export/Saver.h"
#include "export/ScriptFolder.h"
#include "tests/fuzz/road/SampleBackups.h"
#include "tests/fuzz/road/ScriptCheck.h"
#include "tests/support/TemporaryFolder.h"

namespace fuzz {

namespace {

using engine::Database;
using engine::ObjectId;
using engine::RowPosition;
using Positions = std::vector<RowPosition>;

void promise(bool isKept, const char* what) {
    if (!isKept) {
        throw std::logic_error(what);
    }
}

// Answers false at the given call of advance: with 3 the calls give true, true, false. begin
// resets nothing, so the count runs on through the phases. With 0 the first call already goes to
// -1, so no early stop comes.
class StopAt : public engine::Progress {
public:
    explicit StopAt(int report) : left_(report) {}

    void begin(Phase, std::uint64_t) override {}
    bool advance(std::uint64_t) override { return --left_ != 0; }

private:
    int left_;
};

void readValues(const engine::RowCursor& cursor, Outcome& outcome) {
    constexpr std::size_t limit = 1 << 20;
    promise(cursor.columns().size() == cursor.values().size(), "each value has its column");
    std::string text;
    for (std::size_t i = 0; i < cursor.values().size(); ++i) {
        // Reset for each value, or a reason left by an earlier one would satisfy the check below.
        const char* why = nullptr;
        text.clear();
        if (!engine::appendText(text, cursor.columns()[i]->type, cursor.values()[i], limit, why)) {
            promise(why != nullptr, "a value that can't be read has a reason");
            ++outcome.losses;
        }
    }
}

void appendPositions(Positions& positions, const Database& database, ObjectId table, RowPosition start,
                     RowPosition end) {
    for (const auto cursor = database.rows(table, start, end); cursor->next();) {
        positions.push_back(cursor->position());
    }
}

void readTable(const Database& database, ObjectId table, Outcome& outcome) {
    // Taken before the first read, since the state can change while rows are read or split; ranges
    // are compared with the whole table only if it didn't.
    const bool wasAdvanced = database.isAdvanced();
    Positions all;
    for (const auto cursor = database.rows(table); cursor->next();) {
        all.push_back(cursor->position());
        readValues(*cursor, outcome);
    }
    outcome.rows += all.size();

    Positions starts = database.split(table, 3);
    // Pages that only a pass over everything finds may lie before those that were read without one.
    if (!all.empty() && database.isAdvanced() == wasAdvanced) {
        if (starts.empty()) {
            // Without a split, the middle row serves as the only border: five rows are cut at
            // all[2].
            starts.push_back(all[all.size() / 2]);
        }
        Positions joined;
        RowPosition start = 0;
        for (const RowPosition end : starts) {
            // Each end becomes the next start, so borders a and b give 0 to a, a to b and, after
            // the loop, b to 0, where 0 leaves that side open.
            appendPositions(joined, database, table, std::exchange(start, end), end);
        }
        appendPositions(joined, database, table, start, 0);
        promise(joined == all, "ranges give the rows of the whole table");
    }
    // Sorted only now, as the comparison above depends on the order in which the rows came.
    std::ranges::sort(all);
    promise(std::ranges::adjacent_find(all) == all.end(), "each row comes once");
}

void save(const Database& database) {
    // Declared first so that it is destroyed last, after the saver and the log.
    const support::TemporaryFolder parent;
    exporting::ScriptFolder folder(parent.path(), "spoilt.bak");
    exporting::ErrorLog log(parent / "ErrorLog.txt");
    exporting::Saver saver(database, folder, log, {}, {});
    saver.saveEverything();
    saver.finish();
    for (const auto& file : std::filesystem::directory_iterator(folder.path())) {
        promise(log.isStopped() || file.path().extension() != ".unfinished", "a save ends with whole files");
        if (file.path().extension() == ".sql") {
            checkScript(file.path());
        }
    }
}

void readSet(const engine::BackupFile& file, std::size_t set, const Reading& reading, Outcome& outcome) {
    constexpr int layouts = 4;
    StopAt progress(reading.stopAt);
    // StopAt is made anew for each set and outlives the database that is given its address. A
    // layout of 6 becomes 6 % 4 - 1 = 1, and 4 becomes -1.
    const auto database = Database::open(file, set,
                                         {.layout = static_cast<engine::Layout>(reading.layout % layouts - 1),
                                          .advanced = reading.has(Reading::Advanced),
                                          .progress = &progress});
    if (reading.has(Reading::Saves)) {
        save(*database);
        return;
    }
    for (const engine::Object& object : database->catalogue().objects) {
        if (object.isSystem == reading.has(Reading::SystemTables)) {
            database->text(object.id);
            readTable(*database, object.id, outcome);
            const engine::TableCondition condition = database->condition(object.id);
            promise(!condition.hasLoss() || !condition.text().empty(), "a table's loss is told");
        }
    }
    for (const engine::Loss& loss : database->losses()) {
        promise(!loss.why.empty() && loss.pages + loss.records != 0, "a loss has a size and a reason");
        outcome.losses += loss.pages + loss.records;
    }
}

template <typename Work>
void untilCleanEnd(Work work) {
    try {
        work();
    } catch (const engine::Refused&) {
        // A plain sentence for the user.
    } catch (const engine::Stopped&) {
        // Asked for.
    }
}

}  // namespace

Outcome walkSpoilt(const Input& input) {
    PatchedBackup& backup = sampleBackup(input.reading.sample);
    backup.apply(input.changes, !input.reading.has(Reading::BreaksSums));
    Outcome outcome;
    untilCleanEnd([&] {
        const engine::BackupFile file(backup.path(), nullptr, engine::scanFor(input.reading.has(Reading::Advanced)));
        for (std::size_t set = 0; set < file.sets().size(); ++set) {
            // Caught for each set, so a refusal of one still lets the next be read.
            untilCleanEnd([&] { readSet(file, set, input.reading, outcome); });
        }
    });
    return outcome;
}

}  // namespace fuzz
