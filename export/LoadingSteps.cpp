#include "export/LoadingSteps.h"

#include "export/ShortLines.h"
#include "export/SqlText.h"

namespace exporting::steps {

namespace {

constexpr std::u16string_view table = u"[dbo].[RecoverySteps]";

std::u16string number(int step) {
    return (step < 0 ? u"-" : u"") + decimal(static_cast<std::uint64_t>(step < 0 ? -step : step));
}

std::u16string rowOf(int step) {
    return u"FROM " + std::u16string(table) + u" WHERE [step] = " + number(step);
}

std::u16string isDone(int step) {
    return u"EXISTS (SELECT * " + rowOf(step) + u" AND [isDone] = 1)";
}

std::u16string insert(int step, bool isDone, std::u16string_view name) {
    return u"INSERT INTO " + std::u16string(table) + u" VALUES (" + number(step) + (isDone ? u", 1, " : u", 0, ") +
           std::u16string(name) + u", 0)";
}

/// Fits one line, also as bytes: these batches ask for the error before them, so they can't be run from their own.
std::u16string shortName(std::u16string_view name) {
    constexpr std::size_t longest = 200;
    return quotedText(inOneLine(name.substr(0, longest)));
}

}  // namespace

std::vector<std::u16string> beginScript(std::u16string_view folder, int before, std::string_view nameBefore) {
    const std::u16string isMissing = u"IF OBJECT_ID(N'" + std::u16string(table) + u"') IS NULL\r\n    ";
    std::vector<std::u16string> batches = {
        isMissing + u"CREATE TABLE " + std::u16string(table) +
            u" ([step] int NOT NULL PRIMARY KEY, [isDone] bit NOT NULL, [name] nvarchar(4000) NOT NULL, "
            u"[lostRows] bigint NOT NULL)",
        isMissing + u"RAISERROR (N'No table can be created in this database.', 16, 127)"};
    const std::u16string name = shortName(folder);
    batches.push_back(u"IF NOT " + isDone(whoseSteps) + u"\r\n    " + insert(whoseSteps, true, name));
    batches.push_back(u"IF NOT EXISTS (SELECT * " + rowOf(whoseSteps) + u" AND [name] = " + name +
                      u")\r\n    RAISERROR (N'The table RecoverySteps is left from other scripts. Load these to their "
                      u"end, or drop it.', 16, 127)");
    if (before != 0) {
        batches.push_back(u"IF NOT " + isDone(before) + u"\r\n    RAISERROR (N'" + engine::toUtf16(nameBefore) +
                          u" has not come to its end. Load these scripts once more.', 16, 127)");
    }
    return batches;
}

std::u16string endScript(int script) {
    return u"IF NOT " + isDone(script) + u"\r\n    " + insert(script, true, u"N''");
}

std::u16string begin(int step, std::u16string_view name) {
    return u"IF " + isDone(step) + u"\r\n    SET NOEXEC ON\r\nELSE\r\nBEGIN\r\n    DELETE " + rowOf(step) +
           u"\r\n    " + insert(step, false, shortName(name)) + u"\r\nEND";
}

std::u16string proceed() {
    return u"IF @@ERROR <> 0 SET NOEXEC ON";
}

std::u16string instead(int step, std::u16string_view name, std::u16string_view statement) {
    // The statement comes last: whether it was refused too is asked next.
    return u"IF @@ERROR <> 0\r\nBEGIN\r\nDELETE " + rowOf(step) + u"\r\n" + insert(step, false, shortName(name)) +
           u"\r\n" + batchForScript(statement) + u"\r\nEND";
}

std::u16string done(int step) {
    return u"IF @@ERROR = 0 UPDATE " + std::u16string(table) + u" SET [isDone] = 1 WHERE [step] = " + number(step);
}

std::u16string end() {
    return u"SET NOEXEC OFF";
}

std::u16string beginRows(int table, std::u16string_view quotedTable, int step) {
    // With too long a line it would be run from its bytes, and what it switches off be on again at once.
    return inShortLines(u"IF NOT " + isDone(table) + u" OR " + isDone(step) +
                        u"\r\n    OR EXISTS (SELECT * FROM sys.triggers WHERE [parent_id] = OBJECT_ID(" +
                        quotedText(quotedTable) + u"))\r\n    SET NOEXEC ON\r\nELSE\r\n    " +
                        insert(step, true, u"N''"));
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

std::u16string retryRows(std::u16string_view quotedTable, int first, int last) {
    return u"IF NOT EXISTS (SELECT * FROM " + std::u16string(quotedTable) + u") DELETE FROM " + std::u16string(table) +
           u" WHERE [step] BETWEEN " + number(first) + u" AND " + number(last);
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

std::u16string forget() {
    return u"DROP TABLE " + std::u16string(table);
}

}  // namespace exporting::steps
