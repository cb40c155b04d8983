#include "export/LoadingSteps.h"

#include <initializer_list>

#include "export/ShortLines.h"
#include "export/SqlText.h"

namespace exporting::steps {

namespace {

constexpr std::u16string_view table = u"[dbo].[RecoverySteps]";
constexpr std::u16string_view rowOfStep = u"FROM [dbo].[RecoverySteps] WHERE [step] = ";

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
    const std::u16string digits = decimal(static_cast<std::uint64_t>(step < 0 ? -step : step));
    return step < 0 ? u'-' + digits : digits;
}

std::u16string rowOf(int step) {
    return join({rowOfStep, number(step)});
}

std::u16string isNoted(int step) {
    return join({u"EXISTS (SELECT * ", rowOfStep, number(step), u")"});
}

std::u16string isDone(int step) {
    return join({u"EXISTS (SELECT * ", rowOfStep, number(step), u" AND [isDone] = 1)"});
}

std::u16string insert(int step, bool isDone, std::u16string_view name) {
    return join({u"INSERT INTO ", table, u" VALUES (", number(step), isDone ? u", 1, " : u", 0, ", name, u", 0)"});
}

std::u16string quit(std::u16string_view message) {
    return u"\r\n    RAISERROR (N'" + std::u16string(message) + u"', 16, 127)";
}

/// Fits one line, also as bytes: these batches ask for the error before them, so they can't be run from their own.
std::u16string shortName(std::u16string_view name) {
    constexpr std::size_t longest = 200;
    return quotedText(inOneLine(name.substr(0, longest)));
}

/// A step whose work was refused has no transaction any more.
std::u16string commitWith(std::u16string_view note) {
    return join({undoRefused, u"IF @@TRANCOUNT > 0\r\nBEGIN\r\n    ", note, u"\r\n    COMMIT TRANSACTION\r\nEND"});
}

std::u16string property(std::u16string_view mark) {
    return u"N'Recovered " + std::u16string(mark) + u'\'';
}

std::u16string isLoaded(std::u16string_view mark) {
    return u"EXISTS (SELECT * FROM sys.extended_properties WHERE [name] = " + property(mark) + u')';
}

}  // namespace

std::u16string sessionOptions(bool hasTransactions) {
    return std::u16string(exporting::sessionOptions) + u"\r\nSET IMPLICIT_TRANSACTIONS OFF\r\nSET XACT_ABORT " +
           (hasTransactions ? u"ON" : u"OFF");
}

std::vector<std::u16string> beginScript(const Opening& opening) {
    std::vector<std::u16string> batches;
    const std::u16string isMissing = u"IF OBJECT_ID(N'" + std::u16string(table) + u"') IS NULL";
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
    batches.push_back(isMissing + u"\r\n    CREATE TABLE " + std::u16string(table) +
                      u" ([step] int NOT NULL PRIMARY KEY, [isDone] bit NOT NULL, [name] nvarchar(4000) NOT NULL, "
                      u"[lostRows] bigint NOT NULL)");
    batches.push_back(isMissing + quit(u"No table can be created in this database."));
    if (!opening.mark.empty()) {
        const std::u16string name = u"N'" + opening.mark + u'\'';
        batches.push_back(u"IF NOT " + isNoted(whoseSteps) + u"\r\n    " + insert(whoseSteps, true, name));
        batches.push_back(
            u"IF NOT EXISTS (SELECT * " + rowOf(whoseSteps) + u" AND [name] = " + name + u')' +
            quit(u"The table RecoverySteps is left from other scripts. Load these to their end, or drop it."));
    }
    if (opening.before != 0) {
        batches.push_back(
            u"IF NOT " + isNoted(opening.before) +
            quit(engine::toUtf16(opening.nameBefore) + u" has not come to its end. Load these scripts once more."));
    }
    batches.push_back(u"IF " + isNoted(opening.script) + u"\r\n    DELETE " + rowOf(opening.script));
    return batches;
}

std::u16string endScript(int script) {
    return u"IF NOT " + isNoted(script) + u"\r\n    " + insert(script, true, u"N''");
}

std::vector<std::u16string> begin(int step, std::u16string_view name) {
    return {u"IF NOT " + isDone(step) + u"\r\nBEGIN\r\n    DELETE " + rowOf(step) + u"\r\n    " +
                insert(step, false, shortName(name)) + u"\r\n    BEGIN TRANSACTION\r\nEND",
            u"IF NOT " + isNoted(step) + quit(u"The table RecoverySteps takes no more rows.") + u"\r\n" + unlessDone()};
}

std::u16string unlessDone() {
    return u"IF @@TRANCOUNT = 0 SET NOEXEC ON";
}

std::u16string proceed() {
    return std::u16string(undoRefused) + unlessDone();
}

std::u16string instead(int step, std::u16string_view name, std::u16string_view statement) {
    // The statement comes last: whether it was refused too is asked next.
    return u"IF @@ERROR <> 0\r\nBEGIN\r\nIF @@TRANCOUNT > 0 ROLLBACK TRANSACTION\r\nBEGIN TRANSACTION\r\n" +
           insert(plainFormsBegin + step, false, shortName(name)) + u"\r\n" + batchForScript(statement) + u"\r\nEND";
}

std::u16string done(int step) {
    return commitWith(u"UPDATE " + std::u16string(table) + u" SET [isDone] = 1 WHERE [step] = " + number(step));
}

std::u16string end() {
    return u"SET NOEXEC OFF";
}

std::u16string beginRows(int table, std::u16string_view quotedTable, int rows) {
    return u"IF " + isNoted(rows) + u"\r\n    DELETE " + rowOf(rows) + u"\r\nIF " + isDone(table) +
           u"\r\n    AND NOT EXISTS (SELECT * FROM sys.triggers WHERE [parent_id] = OBJECT_ID(" +
           quotedText(quotedTable) + u"))\r\n    " + insert(rows, true, u"N''");
}

std::u16string unlessTaken(int rows) {
    return u"IF NOT " + isNoted(rows) + u" SET NOEXEC ON";
}

std::u16string beginStretch(int rows, int step) {
    return join({u"IF ", isNoted(rows), u" AND NOT ", isNoted(step), u"\r\n    BEGIN TRANSACTION"});
}

std::u16string stretchDone(int step) {
    return commitWith(insert(step, true, u"N''"));
}

std::u16string beginBulk(int table) {
    return u"IF NOT " + isDone(table) + u" SET NOEXEC ON";
}

std::u16string ifEmpty(std::u16string_view quotedTable) {
    return u"IF NOT EXISTS (SELECT * FROM " + std::u16string(quotedTable) + u") ";
}

std::u16string setBulkFolder(std::u16string_view folder) {
    return u"DELETE " + rowOf(bulkFolder) + u"; " + insert(bulkFolder, true, u"N'" + std::u16string(folder) + u'\'');
}

std::u16string fromBulkFolder() {
    return rowOf(bulkFolder);
}

std::u16string countRows(int step, std::u16string_view quotedTable, std::uint64_t rows) {
    const std::u16string update = u"UPDATE " + std::u16string(table) + u" SET [lostRows] = " + decimal(rows);
    const std::u16string where = u" WHERE [step] = " + number(step);
    return u"IF " + isDone(step) + u"\r\n    " + update + u" - (SELECT COUNT_BIG(*) FROM " +
           std::u16string(quotedTable) + u')' + where + u"\r\nELSE\r\n    " + update + where;
}

std::u16string report(std::u16string_view triggersLeftOff) {
    const std::u16string refused = std::u16string(table) + u" WHERE ([isDone] = 0 OR [lostRows] > 0)";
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
        std::u16string(table) +
        u" WHERE [step] = @step\r\n"
        u"    PRINT @line\r\n"
        u"    SELECT @step = MIN([step]) FROM " +
        refused +
        u" AND [step] > @step\r\n"
        u"END\r\n"
        u"IF EXISTS (SELECT * FROM " +
        refused + u")\r\nBEGIN\r\n";
    if (!triggersLeftOff.empty()) {
        text += u"    PRINT " +
                quotedText(u"These triggers of the database stay disabled: " + inOneLine(triggersLeftOff)) + u"\r\n";
    }
    return text + u"    RAISERROR (N'Not everything could be loaded.', 16, 127)\r\nEND";
}

std::u16string finish(std::u16string_view mark, std::u16string_view title, std::u16string_view last) {
    // A variable takes what an argument can't.
    std::u16string text = u"DECLARE @error int, @title nvarchar(400)\r\nSELECT @title = " + shortName(title) +
                          u"\r\nBEGIN TRANSACTION\r\nDROP TABLE " + std::u16string(table) +
                          u"\r\nEXEC @error = sp_addextendedproperty " + property(mark) +
                          u", @title, N'SCHEMA', N'dbo';\r\n";
    if (!last.empty()) {
        (text += last) += u";\r\n";
    }
    return text + u"IF @error = 0 COMMIT TRANSACTION";
}

std::u16string checkLoaded(std::u16string_view mark) {
    return u"IF NOT " + isLoaded(mark) + u" RAISERROR (N'These scripts are not loaded to their end.', 16, 1)";
}

}  // namespace exporting::steps
