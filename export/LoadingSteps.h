#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/catalogue/Catalogue.h"

/// What scripts say beside their statements, so that a refused one costs itself and nothing else, and a load that is
/// cut short goes on where it was.
///
/// Each object that a script makes, and each statement that brings rows, is a step with a number. While the scripts are
/// loaded, a table in the database remembers which steps are done. It tells whose rows may come in (those of tables
/// that these scripts made), what is left when they are loaded once more, and at the end what was refused. Then it is
/// dropped, and a property of the schema "dbo" remembers that these scripts are loaded.
///
/// **A step and the note that it is done are one transaction**, and nothing is done outside of one. What is to be
/// passed over is switched off for the session: the loading program sends all, the server runs nothing.
namespace exporting {

namespace steps {

// Which numbers stand for what.
inline constexpr int bulkFolder = -1;       // has the folder of the bulk files for its name
inline constexpr int whoseSteps = -2;       // has the mark of these scripts for its name
inline constexpr int scriptsBegin = -1000;  // downwards: that the script of this number has come to its end
inline constexpr int schemaBegin = 1;       // what "Schema.sql" makes
inline constexpr int objectsBegin = 100'000'000;
inline constexpr int plainFormsBegin = 200'000'000;  // and the number of a step: what its plainer form lacks
inline constexpr int rowsBegin = 1'000'000'000;

}  // namespace steps

class LoadingSteps {
public:
    /// `name` is that of the table, in the schema "dbo".
    explicit LoadingSteps(std::u16string_view name = u"RecoverySteps");
    /// For the scripts of a database, which may have something of the usual name itself.
    static LoadingSteps besideObjectsOf(const engine::Catalogue& catalogue);
    /// Whether an object is such a table. A load that was not finished leaves it in its database, and so in backups.
    static bool isLeftBehind(const engine::Catalogue& catalogue, engine::ObjectId id);

    std::u16string_view tableName() const { return name_; }

    /// What every script begins with. Nothing of it stays on from one script to the next.
    ///
    /// With XACT_ABORT, an error in a transaction undoes all of it. The load of a bulk file lives on its errors: it
    /// passes over the rows that the server refuses.
    static std::u16string sessionOptions(bool hasTransactions);

    struct Opening {
        int script = 0;
        /// The script that must have come to its end, or 0.
        int before = 0;
        std::string nameBefore{};
        /// Where the loading may begin: tells these scripts from others. Those must have left no steps in the database,
        /// and these not be loaded yet.
        std::u16string mark{};
    };
    std::vector<std::u16string> beginScript(const Opening& opening) const;
    std::u16string endScript(int script) const;

    /// Before `begin`, for what nobody has asked for: where `isThere`, a condition, is true, the step has nothing to
    /// do.
    std::u16string skipWhere(int step, std::u16string_view isThere) const;
    /// Before the statements of an object. Until `done` runs, it counts as refused. Ends the script where the server
    /// has not even noted that: others may need what it makes.
    std::vector<std::u16string> begin(int step, std::u16string_view name) const;
    /// Between two statements of a step: what follows a refused one is passed over.
    static std::u16string proceed();
    /// In place of a refused statement, while `name` tells what is lost by that.
    std::u16string instead(int step, std::u16string_view name, std::u16string_view statement) const;
    std::u16string done(int step) const;
    /// Behind whatever may have been passed over.
    static std::u16string end();

    /// Before the rows of a table: notes `rows` where they may come in. That is into a table that step `table` made and
    /// that has no trigger yet.
    std::u16string beginRows(int table, std::u16string_view quotedTable, int rows) const;
    /// Before a statement that is only for a table into which these rows may come.
    std::u16string unlessTaken(int rows) const;
    /// Before and behind the one statement that brings these rows, which comes in once.
    std::u16string beginStretch(int rows, int step) const;
    static std::u16string unlessDone();  // behind `beginStretch`
    std::u16string stretchDone(int step) const;
    /// Before a bulk file, which is loaded whole or not at all: only into such a table, while it is empty.
    std::u16string beginBulk(int table) const;
    /// The second is no batch, but begins the statement that loads: some names can only stand in a text that is run,
    /// and what such a text switches off is on again at its end.
    static std::u16string ifEmpty(std::u16string_view quotedTable);
    /// Tells the server where the bulk files are. The folder comes with its quotes doubled.
    std::u16string setBulkFolder(std::u16string_view folder) const;
    /// The end of a SELECT, which gets that folder as [name].
    std::u16string fromBulkFolder() const;
    /// After all rows of a table: how many of them the server didn't take.
    std::u16string countRows(int table, std::u16string_view quotedTable, std::uint64_t rows) const;

    /// Names all that was refused. The loading program then ends with an exit code, and the next batches are not read.
    std::u16string report(std::u16string_view triggersLeftOff) const;
    /// All is there: forgets the steps, and remembers the mark. `last` is a statement that must come behind all others,
    /// or nothing.
    std::u16string finish(std::u16string_view mark, std::u16string_view title, std::u16string_view last) const;

    /// Is refused unless `finish` has done its work, and nothing was begun since.
    std::u16string checkLoaded(std::u16string_view mark) const;

private:
    std::u16string rowOf(int step) const;
    std::u16string isNoted(int step) const;
    std::u16string isDone(int step) const;
    std::u16string insert(int step, bool isDone, std::u16string_view name) const;

    std::u16string name_;
    std::u16string table_;      ///< quoted, with its schema
    std::u16string rowOfStep_;  ///< "FROM ... WHERE [step] = "
};

}  // namespace exporting
