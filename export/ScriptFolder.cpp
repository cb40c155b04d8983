#include "export/ScriptFolder.h"

#include <ctime>

#include "engine/values/Unicode.h"
#include "export/BulkFile.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

constexpr std::u16string_view byteOrderMark = u"\uFEFF";

constexpr std::string_view bulkScript = "Bulk.sql";
constexpr std::u16string_view bulkProcedure = u"[dbo].[LoadRecoveredBulkFiles]";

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

/// The head of commit.bat. Names and the password pass through variables and the loader's own environment variable, so
/// that no character in them is taken for a command, and nothing of them is stored.
constexpr std::string_view commitHead =
    "@echo off\r\n"
    "rem Loads the scripts of this folder into an empty database:\r\n"
    "rem     commit.bat SERVER DATABASE [LOGIN [PASSWORD]]\r\n"
    "rem What is not given is asked for. Without a login, the Windows account is used.\r\n"
    "setlocal EnableExtensions DisableDelayedExpansion\r\n"
    "set \"server=%~1\"\r\n"
    "set \"database=%~2\"\r\n"
    "set \"login=%~3\"\r\n"
    "set \"password=%~4\"\r\n"
    "if defined password set \"OSQLPASSWORD=%password%\"\r\n"
    "if defined server goto haveServer\r\n"
    "set /p \"server=Server: \"\r\n"
    "set /p \"login=Login (empty for the Windows account): \"\r\n"
    ":haveServer\r\n"
    "if not defined database set /p \"database=Database: \"\r\n"
    "set \"account=-E\"\r\n"
    "if not defined login goto haveAccount\r\n"
    "set account=-U \"%login%\"\r\n"
    "if not defined OSQLPASSWORD set /p \"OSQLPASSWORD=Password: \"\r\n"
    ":haveAccount\r\n"
    "pushd \"%~dp0\"\r\n";

/// One script; the first that fails ends the run.
std::string loadScript(std::string_view name) {
    const std::string file(name);
    return "set \"script=" + file + "\"\r\necho " + file +
           "\r\nosql %account% -S \"%server%\" -d \"%database%\" -n -b -I -i \"" + file +
           "\"\r\nif errorlevel 1 goto failed\r\n";
}

/// The server opens the bulk files itself, by the path that it is told.
constexpr std::string_view loadBulkFiles =
    "set \"script=the bulk files\"\r\n"
    "set \"folder=%~dp0\"\r\n"
    "set \"folder=%folder:'=''%\"\r\n"
    "osql %account% -S \"%server%\" -d \"%database%\" -n -b -I -Q \"EXEC [dbo].[LoadRecoveredBulkFiles] N'%folder%'; "
    "DROP PROCEDURE [dbo].[LoadRecoveredBulkFiles]\"\r\n"
    "if errorlevel 1 goto bulkFailed\r\n";

constexpr std::string_view commitEnd =
    "echo Done.\r\n"
    "popd\r\n"
    "exit /b 0\r\n"
    ":bulkFailed\r\n"
    "echo The server reads the bulk files (*.dat) itself, from this folder's path on its own machine.\r\n"
    "echo If it runs on another machine, copy this folder there and start commit.bat there.\r\n"
    ":failed\r\n"
    "echo Stopped: %script% could not be loaded.\r\n"
    "popd\r\n"
    "exit /b 1\r\n";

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

void ScriptFolder::run(Part part, std::u16string_view statement) {
    std::unique_ptr<ScriptFile>& file = part == Part::Schema ? schema_ : objects_;
    if (!file) {
        file = open(part == Part::Schema ? "Schema.sql" : "Object.sql");
    }
    writeBatch(*file, statement);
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
        bulkStatements_.push_back(u"EXEC (" + quotedText(u"BULK INSERT " + name + u" FROM '") + u" + @folder + N'" +
                                  file + u".dat'' WITH (FORMATFILE = ''' + @folder + N'" + file + u".fmt''" +
                                  (rows.hasIdentity ? u", KEEPIDENTITY" : u"") + u", KEEPNULLS, TABLOCK)')");
        return true;
    }

    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + name;
    const bool isNameMisread = isMisread(name);  // values never are
    bool isTableOpen = false;
    const auto closeTable = [&] {
        if (isTableOpen && rows.hasIdentity) {
            writeBatch(*data_, identityInsert + u" OFF");
        }
        isTableOpen = false;
    };
    const bool isWhole = writeRows(
        rows.database, rows.scripts, rows.table,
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
            if (isNameMisread) {
                batch.text = batchForScript(batch.text);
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
    std::unique_ptr<ScriptFile> file = open(std::string(bulkScript));
    const std::u16string name(bulkProcedure);
    writeBatch(*file, u"IF OBJECT_ID(" + quotedText(name) + u") IS NOT NULL\r\n    DROP PROCEDURE " + name);
    std::u16string text = u"CREATE PROCEDURE " + name + u" @folder nvarchar(4000) AS\r\n" +
                          u"SET @folder = REPLACE(@folder, N'''', N'''''')";
    for (const std::u16string& statement : bulkStatements_) {
        (text += lineBreak) += statement;
    }
    writeBatch(*file, text);
    file->complete();
}

void ScriptFolder::finish(bool isComplete) {
    const bool isDataWhole = isComplete || !data_;
    if (schema_) {
        schema_->complete();
    }
    if (data_ && isDataWhole) {
        completeData();
    }
    if (!bulkStatements_.empty()) {
        writeBulkScript();
    }
    if (objects_ && isComplete) {
        objects_->complete();
    }
    writeCommitBatch(isComplete);
}

void ScriptFolder::writeCommitBatch(bool isComplete) {
    std::string text(commitHead);
    if (schema_) {
        text += loadScript("Schema.sql");
    }
    for (const std::string& file : dataFiles_) {
        text += loadScript(file);
    }
    if (!bulkStatements_.empty()) {
        text += loadScript(bulkScript) + std::string(loadBulkFiles);
    }
    if (objects_ && isComplete) {
        text += loadScript("Object.sql");
    }
    if (!isComplete) {
        text += "echo The saving was stopped before its end: these scripts are not the whole database.\r\n";
    }
    text += commitEnd;
    ScriptFile file(path_ / "commit.bat");
    file.write(text);
    file.complete();
}

}  // namespace exporting
