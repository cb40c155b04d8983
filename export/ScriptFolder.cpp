#include "export/ScriptFolder.h"

#include <ctime>

#include "engine/values/Unicode.h"
#include "export/BulkFile.h"
#include "export/CommitBatch.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

constexpr std::u16string_view byteOrderMark = u"\uFEFF";

std::filesystem::path makeFolder(const std::filesystem::path& parent, const std::filesystem::path& backup) {
    const std::time_t now = std::time(nullptr);
    std::tm day{};
    localtime_r(&now, &day);
    char date[16];
    std::strftime(date, sizeof date, "%Y-%m-%d", &day);
    const std::string name = "Recovered_BAK_" + backup.stem().string() + "_" + date;
    for (int number = 1;; ++number) {
        const std::filesystem::path path = parent / (number == 1 ? name : name + "_" + std::to_string(number));
        std::error_code error;
        if (std::filesystem::create_directory(path, error)) {
            return path;
        }
        if (error) {
            throw TargetLost("The folder " + path.string() + " can't be created: " + error.message() + ".");
        }
    }
}

// The script of objects goes on behind a failure. After each of its batches, one more notes whether that failed; the
// last names all that did, and ends the loading program with an exit code, as an error of state 127 does.
constexpr std::u16string_view beforeObjects = u"CREATE TABLE #NotCreated ([name] nvarchar(300) NOT NULL)";
constexpr std::u16string_view afterObjects =
    u"DECLARE @name nvarchar(300)\r\n"
    u"SELECT @name = MIN([name]) FROM #NotCreated\r\n"
    u"WHILE @name IS NOT NULL\r\n"
    u"BEGIN\r\n"
    u"    PRINT N'Not created: ' + @name\r\n"
    u"    SELECT @name = MIN([name]) FROM #NotCreated WHERE [name] > @name\r\n"
    u"END\r\n"
    u"IF EXISTS (SELECT * FROM #NotCreated)\r\n"
    u"    RAISERROR (N'Not all objects could be created.', 16, 127)";

/// Short enough for one line, also as bytes: run from its bytes, this batch would not see the error before it.
std::u16string afterObject(std::u16string_view object) {
    constexpr std::size_t longestName = 200;
    return u"IF @@ERROR <> 0 INSERT INTO #NotCreated VALUES (" + quotedText(inOneLine(object.substr(0, longestName))) +
           u')';
}

}  // namespace

ScriptFolder::ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup, Options options)
    : options_(options), path_(makeFolder(parent, backup)) {}

std::unique_ptr<ScriptFile> ScriptFolder::open(const std::string& name) const {
    auto file = std::make_unique<ScriptFile>(path_ / name);
    file->write(byteOrderMark);
    writeBatch(*file, sessionOptions);
    return file;
}

void ScriptFolder::writeBatch(ScriptFile& file, std::u16string_view statement) {
    file.write(batchForScript(statement) + std::u16string(batchEnd));
}

void ScriptFolder::run(Part part, std::u16string_view object, std::u16string_view statement) {
    if (part == Part::Schema) {
        if (!schema_) {
            schema_ = open("Schema.sql");
        }
        writeBatch(*schema_, statement);
        return;
    }
    if (!objects_) {
        objects_ = open(std::string(CommitBatch::objectScript));
        writeBatch(*objects_, beforeObjects);
    }
    writeBatch(*objects_, statement);
    writeBatch(*objects_, afterObject(object));
}

void ScriptFolder::openData() {
    if (!data_) {
        data_ = open("Data" + std::to_string(dataFiles_.size()) + ".sql");
    }
}

void ScriptFolder::completeData() {
    data_->complete();
    dataFiles_.push_back(data_->path().filename().string());
    data_.reset();
}

bool ScriptFolder::writeTable(const TableRows& rows) {
    if (!rows.database.rows(rows.table.id)->next()) {
        return true;
    }
    const std::u16string name = rows.scripts.quotedName(rows.table);
    if (BulkFile::suits(rows.database.catalogue(), rows.table)) {
        const std::string number = std::to_string(bulkStatements_.size());
        if (!BulkFile(path_, "Bulk" + number, rows).write()) {
            return false;
        }
        const std::u16string file = u"Bulk" + engine::toUtf16(number);
        // A file is loaded whole or not at all, so a second run can tell which are left.
        bulkStatements_.push_back(u"IF NOT EXISTS (SELECT * FROM " + name + u")\r\n    EXEC (" +
                                  quotedText(u"BULK INSERT " + name + u" FROM '") + u" + @folder + N'" + file +
                                  u".dat'' WITH (FORMATFILE = ''' + @folder + N'" + file + u".fmt''" +
                                  (rows.hasIdentity ? u", KEEPIDENTITY" : u"") +
                                  u", KEEPNULLS, MAXERRORS = 0, TABLOCK)')");
        return true;
    }

    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + name;
    bool isTableOpen = false;
    const auto closeTable = [&] {
        if (isTableOpen && rows.hasIdentity) {
            writeBatch(*data_, identityInsert + u" OFF");
        }
        isTableOpen = false;
    };
    const bool isWhole = writeRows(
        rows.database, rows.scripts, rows.table, Reader::Loader,
        [&](RowBatch& batch) {
            if (data_ && data_->size() >= options_.dataFileSize && batch.kind == RowBatch::Kind::Rows) {
                closeTable();
                completeData();
            }
            openData();
            if (!isTableOpen && rows.hasIdentity) {
                writeBatch(*data_, identityInsert + u" ON");
            }
            isTableOpen = true;
            for (const std::u16string& problem : batch.problems) {
                rows.report(problem);
            }
            batch.text += batchEnd;
            data_->write(batch.text);
            return true;
        },
        rows.keepGoing);
    if (isWhole) {
        closeTable();
    }
    return isWhole;
}

void ScriptFolder::writeBulkScript() {
    std::unique_ptr<ScriptFile> file = open(std::string(CommitBatch::bulkScript));
    const std::u16string name = engine::toUtf16(CommitBatch::bulkProcedure);
    writeBatch(*file, u"IF OBJECT_ID(" + quotedText(name) + u") IS NOT NULL\r\n    DROP PROCEDURE " + name);
    std::u16string text = u"CREATE PROCEDURE " + name + u" @folder nvarchar(4000) AS\r\n" +
                          u"SET @folder = REPLACE(@folder, N'''', N'''''')";
    for (const std::u16string& statement : bulkStatements_) {
        (text += lineBreak) += statement;
    }
    writeBatch(*file, text);
    file->complete();
}

void ScriptFolder::finish(bool isComplete, const ErrorLog& log) {
    CommitBatch commit;
    if (schema_) {
        schema_->complete();
        commit.scripts.push_back(schema_->path().filename().string());
    }
    if (data_ && isComplete) {
        completeData();
    }
    commit.scripts.insert(commit.scripts.end(), dataFiles_.begin(), dataFiles_.end());
    commit.hasBulkFiles = !bulkStatements_.empty();
    if (commit.hasBulkFiles) {
        writeBulkScript();
    }
    commit.hasObjects = objects_ && isComplete;
    if (commit.hasObjects) {
        writeBatch(*objects_, afterObjects);
        objects_->complete();
    }
    if (!log.isClean()) {
        commit.saving = isComplete ? CommitBatch::Saving::Lossy : CommitBatch::Saving::Stopped;
    }
    copyLog(log);
    writeFile("commit.bat", commit.text());
}

/// Where the log lies, it may not outlive the program.
void ScriptFolder::copyLog(const ErrorLog& log) const {
    std::u16string lines = ErrorLog::read(log.path());
    if (lines.empty() && !log.lastLine().empty()) {  // it could not be written
        lines = log.lastLine() + std::u16string(lineBreak);
    }
    std::error_code ignored;
    if (!lines.empty() && !std::filesystem::equivalent(log.path(), path_ / CommitBatch::logFile, ignored)) {
        writeFile(CommitBatch::logFile, engine::toUtf8(lines));
    }
}

void ScriptFolder::writeFile(std::string_view name, std::string_view bytes) const {
    ScriptFile file(path_ / name);
    file.write(bytes);
    file.complete();
}

}  // namespace exporting
