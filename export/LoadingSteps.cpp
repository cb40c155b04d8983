/*
 * Builds the T-SQL that stands around the statements of a script; nothing here talks to a server,
 * the methods return text. A step runs as begin, its statements with proceed between them, done
 * and end; rows go through beginRows, then beginStretch, unlessDone, their statement, stretchDone
 * and end. The texts pass their state on in three places: the rows of the steps table, an open
 * transaction, which means that there is work to do, and NOEXEC, which passes over what follows.
 * Behind the steps, countRows and report settle what was lost, and finish removes the table.
 */
#include "export/LoadingSteps.h"

#include <algorithm>
#include <initializer_list>

#include "export/ObjectScripts.h"
#include "export/ShortLines.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

using namespace steps;

constexpr std::u16string_view dbo = u"dbo";

/// A statement that can't be run at all leaves its transaction open.
constexpr std::u16string_view undoRefused = u"IF @@ERROR <> 0 AND @@TRANCOUNT > 0 ROLLBACK TRANSACTION\r\n";

/// In one go: large tables have such texts by the thousand, and the thread that writes them sets the pace.
std::u16string join(std::initializer_list<std::u16string_view> parts) {
    std::size_t size = 0;
    for (const std::u16string_view part : parts) {
        size += part.size();
    }
    std::u16string text;
    text.reserve(size);
    for (const std::u16string_view part : parts) {
        text += part;
    }
    return text;
}

std::u16string number(int step) {
    // The sign is put on afterwards, since the conversion is unsigned: -1000 gives "1000" and then
    // "-1000".
    const std::u16string digits = decimal(static_cast<std::uint64_t>(step < 0 ? -step : step));
    return step < 0 ? u'-' + digits : digits;
}

std::u16string quit(std::u16string_view message) {
    // State 127 makes sqlcmd leave the script at once. The message goes in as it is, so it must
    // hold no single quote, and no percent sign, which RAISERROR would read as a format.
    return u"\r\n    RAISERROR (N'" + std::u16string(message) + u"', 16, 127)";
}

/// Fits one line, also as bytes: these batches ask for the error before them, so they can't be run from their own.
std::u16string shortName(std::u16string_view name) {
    constexpr std::size_t longest = 200;
    return quotedText(inOneLine(name.substr(0, longest)));
}

/// A step whose work was refused has no transaction any more.
std::u16string commitWith(std::u16string_view note) {
    // Has to follow the last statement of the step directly, since @@ERROR speaks only of the
    // statement before it. After a refusal the transaction is rolled back, @@TRANCOUNT is 0, and
    // the note is not written.
    return join({undoRefused, u"IF @@TRANCOUNT > 0\r\nBEGIN\r\n    ", note, u"\r\n    COMMIT TRANSACTION\r\nEND"});
}

std::u16string property(std::u16string_view mark) {
    return u"N'Recovered " + std::u16string(mark) + u'\'';
}

std::u16string isLoaded(std::u16string_view mark) {
    return u"EXISTS (SELECT * FROM sys.extended_properties WHERE [name] = " + property(mark) + u')';
}

}  // namespace

// The row text is built from table_, which therefore has to be declared before it in the class.
LoadingSteps::LoadingSteps(std::u16string_view name)
    : name_(name), table_(quotedName(dbo, name)), rowOfStep_(u"FROM " + table_ + u" WHERE [step] = ") {}

LoadingSteps LoadingSteps::besideObjectsOf(const engine::Catalogue& catalogue) {
    LoadingSteps steps;
    // Holds steps by reference, so each round of the loop tests the name just made: RecoverySteps,
    // then RecoverySteps2, RecoverySteps3. A table left by an unfinished load doesn't count as
    // taken.
    const auto isTaken = [&](const engine::Object& object) {
        return isSameName(object.name, steps.name_) && catalogue.schemaName(object.schema) == dbo &&
               !isLeftBehind(catalogue, object.id);
    };
    for (int number = 2; std::ranges::any_of(catalogue.objects, isTaken); ++number) {
        steps = LoadingSteps(LoadingSteps().name_ + decimal(static_cast<std::uint64_t>(number)));
    }
    return steps;
}

bool LoadingSteps::isLeftBehind(const engine::Catalogue& catalogue, engine::ObjectId id) {
    const engine::Object* const object = catalogue.find(id);
    // Only the beginning of the name is compared, because besideObjectsOf may have added a number.
    if (!object || object->type != engine::ObjectType::Table || !object->name.starts_with(LoadingSteps().name_)) {
        return false;
    }
    std::u16string columns;
    for (const engine::Column& column : catalogue.columnsOf(id)) {
        columns += column.name + u' ';
        appendType(columns, column.type);
        columns += u' ';
    }
    // Must agree with the CREATE TABLE in beginScript in names, types and order; after a change
    // there alone, left tables would no longer be recognized.
    return columns == u"step int isDone bit name nvarchar(4000) lostRows bigint ";
}

// Begins with FROM, so it serves behind DELETE as well as behind SELECT.
std::u16string LoadingSteps::rowOf(int step) const {
    return join({rowOfStep_, number(step)});
}

// True once a step has a row, even if its work was refused; isDone asks for the success too.
std::u16string LoadingSteps::isNoted(int step) const {
    return join({u"EXISTS (SELECT * ", rowOfStep_, number(step), u")"});
}

std::u16string LoadingSteps::isDone(int step) const {
    return join({u"EXISTS (SELECT * ", rowOfStep_, number(step), u" AND [isDone] = 1)"});
}

// VALUES goes by position, so this depends on the column order of the CREATE TABLE. The name is a
// finished SQL literal with its quotes, and the last 0 is [lostRows].
std::u16string LoadingSteps::insert(int step, bool isDone, std::u16string_view name) const {
    return join({u"INSERT INTO ", table_, u" VALUES (", number(step), isDone ? u", 1, " : u", 0, ", name, u", 0)"});
}

// Implicit transactions would be opened by ordinary statements, and the tests of @@TRANCOUNT would
// take them for a step at work.
std::u16string LoadingSteps::sessionOptions(bool hasTransactions) {
    return std::u16string(exporting::sessionOptions) + u"\r\nSET IMPLICIT_TRANSACTIONS OFF\r\nSET XACT_ABORT " +
           (hasTransactions ? u"ON" : u"OFF");
}

// The batches depend on their order. With a mark, an earlier complete load is refused first,
// unless the database has been emptied. Then the table is made if missing, and looked for again.
// The mark is written only where none is noted, so the comparison behind it finds a foreign one:
// if A is left behind and B is loading, nothing is inserted, B doesn't match, and the script ends.
std::vector<std::u16string> LoadingSteps::beginScript(const Opening& opening) const {
    std::vector<std::u16string> batches;
    const std::u16string isMissing = u"IF OBJECT_ID(N'" + table_ + u"') IS NULL";
    if (!opening.mark.empty()) {
        const std::u16string isLoadedBefore = isMissing + u" AND " + isLoaded(opening.mark);
        // Who has emptied the database since wants them again.
        batches.push_back(isLoadedBefore +
                          u"\r\n    AND NOT EXISTS (SELECT * FROM sys.objects WHERE [is_ms_shipped] = 0)"
                          u"\r\n    AND NOT EXISTS (SELECT * FROM sys.types WHERE [is_user_defined] = 1)"
                          u"\r\n    EXEC sp_dropextendedproperty @name = " +
                          property(opening.mark) + u", @level0type = N'SCHEMA', @level0name = N'dbo'");
        batches.push_back(isLoadedBefore + quit(u"These scripts were loaded into this database before. To load them "
                                                u"again, use an empty one."));
    }
    batches.push_back(isMissing + u"\r\n    CREATE TABLE " + table_ +
                      u" ([step] int NOT NULL PRIMARY KEY, [isDone] bit NOT NULL, [name] nvarchar(4000) NOT NULL, "
                      u"[lostRows] bigint NOT NULL)");
    batches.push_back(isMissing + quit(u"No table can be created in this database."));
    if (!opening.mark.empty()) {
        const std::u16string name = u"N'" + opening.mark + u'\'';
        batches.push_back(u"IF NOT " + isNoted(whoseSteps) + u"\r\n    " + insert(whoseSteps, true, name));
        batches.push_back(
            u"IF NOT EXISTS (SELECT * " + rowOf(whoseSteps) + u" AND [name] = " + name + u')' +
            quit(u"The table " + name_ + u" is left from other scripts. Load these to their end, or drop it."));
    }
    if (opening.before != 0) {
        batches.push_back(
            u"IF NOT " + isNoted(opening.before) +
            quit(engine::toUtf16(opening.nameBefore) + u" has not come to its end. Load these scripts once more."));
    }
    // The script counts as unfinished again until endScript, so a repeat that breaks off holds
    // back a script that names it in before.
    batches.push_back(u"IF " + isNoted(opening.script) + u"\r\n    DELETE " + rowOf(opening.script));
    return batches;
}

std::u16string LoadingSteps::endScript(int script) const {
    return u"IF NOT " + isNoted(script) + u"\r\n    " + insert(script, true, u"N''");
}

// Puts a finished note in place of the step, so that begin opens no transaction and the statements
// are passed over. The old row goes first because [step] is the primary key.
std::u16string LoadingSteps::skipWhere(int step, std::u16string_view isThere) const {
    // It may have been refused before, and made by hand since.
    return join({u"IF ", isThere, u" AND NOT ", isDone(step), u"\r\nBEGIN\r\n    DELETE ", rowOf(step), u"\r\n    ",
                 insert(step, true, u"N''"), u"\r\nEND"});
}

// The note is written as not done before the transaction opens, so a rollback of the work leaves
// it for report. For a step done earlier no transaction opens, and the second batch switches
// execution off.
std::vector<std::u16string> LoadingSteps::begin(int step, std::u16string_view name) const {
    return {
        u"IF NOT " + isDone(step) + u"\r\nBEGIN\r\n    DELETE " + rowOf(step) + u"\r\n    " +
            insert(step, false, shortName(name)) + u"\r\n    BEGIN TRANSACTION\r\nEND",
        u"IF NOT " + isNoted(step) + quit(u"The table " + name_ + u" takes no more rows.") + u"\r\n" + unlessDone()};
}

std::u16string LoadingSteps::unlessDone() {
    return u"IF @@TRANCOUNT = 0 SET NOEXEC ON";
}

// The rollback comes first: it brings @@TRANCOUNT to 0, which the second half takes as the sign to
// pass over the rest.
std::u16string LoadingSteps::proceed() {
    return std::u16string(undoRefused) + unlessDone();
}

// Starts a new transaction with a note of its own, marked as not done. For step 100000005 its
// number is 300000005, still below those of rows. If the plainer form works, the step gets done
// and this note stays to name what is lacking. If that is refused too, the rollback takes this
// note along, and the step itself counts as refused.
std::u16string LoadingSteps::instead(int step, std::u16string_view name, std::u16string_view statement) const {
    // The statement comes last: whether it was refused too is asked next.
    return u"IF @@ERROR <> 0\r\nBEGIN\r\nIF @@TRANCOUNT > 0 ROLLBACK TRANSACTION\r\nBEGIN TRANSACTION\r\n" +
           insert(plainFormsBegin + step, false, shortName(name)) + u"\r\n" + batchForScript(statement) + u"\r\nEND";
}

std::u16string LoadingSteps::done(int step) const {
    return commitWith(u"UPDATE " + table_ + u" SET [isDone] = 1 WHERE [step] = " + number(step));
}

std::u16string LoadingSteps::end() {
    // The server still obeys this SET while NOEXEC is on. Without it, later steps would be passed
    // over too.
    return u"SET NOEXEC OFF";
}

// The old note goes first, so the question is asked anew on each load: a table that has got
// triggers since takes no more rows. The new note is written as done, so report passes over it.
std::u16string LoadingSteps::beginRows(int table, std::u16string_view quotedTable, int rows) const {
    return u"IF " + isNoted(rows) + u"\r\n    DELETE " + rowOf(rows) + u"\r\nIF " + isDone(table) +
           u"\r\n    AND NOT EXISTS (SELECT * FROM sys.triggers WHERE [parent_id] = OBJECT_ID(" +
           quotedText(quotedTable) + u"))\r\n    " + insert(rows, true, u"N''");
}

std::u16string LoadingSteps::unlessTaken(int rows) const {
    return u"IF NOT " + isNoted(rows) + u" SET NOEXEC ON";
}

// Opens no transaction for rows that are in already, so unlessDone skips their statement.
std::u16string LoadingSteps::beginStretch(int rows, int step) const {
    return join({u"IF ", isNoted(rows), u" AND NOT ", isNoted(step), u"\r\n    BEGIN TRANSACTION"});
}

// Unlike in begin, nothing is noted beforehand: a refused stretch leaves no row, can be tried
// again by the next load, and shows only in the number from countRows.
std::u16string LoadingSteps::stretchDone(int step) const {
    return commitWith(insert(step, true, u"N''"));
}

std::u16string LoadingSteps::beginBulk(int table) const {
    return u"IF NOT " + isDone(table) + u" SET NOEXEC ON";
}

std::u16string LoadingSteps::ifEmpty(std::u16string_view quotedTable) {
    return u"IF NOT EXISTS (SELECT * FROM " + std::u16string(quotedTable) + u") ";
}

// A later call replaces the folder. The row is written as done, so it doesn't appear in the
// report.
std::u16string LoadingSteps::setBulkFolder(std::u16string_view folder) const {
    return u"DELETE " + rowOf(bulkFolder) + u"; " + insert(bulkFolder, true, u"N'" + std::u16string(folder) + u'\'');
}

std::u16string LoadingSteps::fromBulkFolder() const {
    return rowOf(bulkFolder);
}

// Counts what is there, not what was refused: if 940 of 1000 rows are in the table, 60 are lost.
// If the table was not made, all 1000 are, and the branch that reads it doesn't run.
std::u16string LoadingSteps::countRows(int step, std::u16string_view quotedTable, std::uint64_t rows) const {
    const std::u16string update = u"UPDATE " + table_ + u" SET [lostRows] = " + decimal(rows);
    const std::u16string where = u" WHERE [step] = " + number(step);
    return u"IF " + isDone(step) + u"\r\n    " + update + u" - (SELECT COUNT_BIG(*) FROM " +
           std::u16string(quotedTable) + u')' + where + u"\r\nELSE\r\n    " + update + where;
}

std::u16string LoadingSteps::report(std::u16string_view triggersLeftOff) const {
    // This condition picks the lines and also decides at the end whether the load failed. The loop
    // goes up from the lowest number without a cursor. A table that was made but lacks 60 rows is
    // listed as "Not complete", with that number behind its name.
    const std::u16string refused = table_ + u" WHERE ([isDone] = 0 OR [lostRows] > 0)";
    std::u16string text =
        u"DECLARE @step int, @line nvarchar(4000)\r\n"
        u"SELECT @step = MIN([step]) FROM " +
        refused +
        u"\r\n"
        u"WHILE @step IS NOT NULL\r\n"
        u"BEGIN\r\n"
        u"    SELECT @line = CASE [isDone] WHEN 1 THEN N'Not complete: ' ELSE N'Not created: ' END + [name] +\r\n"
        u"        CASE WHEN [lostRows] > 0 THEN N' (' + CONVERT(nvarchar(20), [lostRows]) + N' rows are not loaded)' "
        u"ELSE N'' END\r\n"
        u"        FROM " +
        table_ +
        u" WHERE [step] = @step\r\n"
        u"    PRINT @line\r\n"
        u"    SELECT @step = MIN([step]) FROM " +
        refused +
        u" AND [step] > @step\r\n"
        u"END\r\n"
        u"IF EXISTS (SELECT * FROM " +
        refused + u")\r\nBEGIN\r\n";
    // Stands inside the final IF, so it is printed only when something else was refused.
    if (!triggersLeftOff.empty()) {
        text += u"    PRINT " +
                quotedText(u"These triggers of the database stay disabled: " + inOneLine(triggersLeftOff)) + u"\r\n";
    }
    return text + u"    RAISERROR (N'Not everything could be loaded.', 16, 127)\r\nEND";
}

// Dropping the table and setting the property are one transaction, so the steps are not forgotten
// without the mark being kept.
std::u16string LoadingSteps::finish(std::u16string_view mark, std::u16string_view title,
                                    std::u16string_view last) const {
    // A variable takes what an argument can't.
    std::u16string text = u"DECLARE @error int, @title nvarchar(400)\r\nSELECT @title = " + shortName(title) +
                          u"\r\nBEGIN TRANSACTION\r\nDROP TABLE " + table_ +
                          u"\r\nEXEC @error = sp_addextendedproperty " + property(mark) +
                          u", @title, N'SCHEMA', N'dbo';\r\n";
    if (!last.empty()) {
        (text += last) += u";\r\n";
    }
    // The procedure returns 0 on success. Otherwise nothing is committed, and the steps table is
    // back once the transaction is undone.
    return text + u"IF @error = 0 COMMIT TRANSACTION";
}

std::u16string LoadingSteps::checkLoaded(std::u16string_view mark) const {
    // A steps table that is still there means a load that has not finished. State 1, unlike the
    // 127 in quit, doesn't by itself end an sqlcmd script.
    return u"IF OBJECT_ID(N'" + table_ + u"') IS NOT NULL OR NOT " + isLoaded(mark) +
           u" RAISERROR (N'These scripts are not loaded to their end.', 16, 1)";
}

}  // namespace exporting
