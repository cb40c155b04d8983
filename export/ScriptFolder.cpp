#include "export/ScriptFolder.h"

#include <cstdio>
#include <ctime>

#include "engine/values/Unicode.h"
#include "export/BulkFile.h"
#include "export/CommitBatch.h"
#include "export/LoadingSteps.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

constexpr std::u16string_view byteOrderMark = u"\uFEFF";

std::string dateText(const engine::DateTime& date, const char* format) {
    char text[64];
    std::snprintf(text, sizeof text, format, date.year, date.month, date.day, date.hour, date.minute, date.second);
    return text;
}

std::u16string titleOf(const engine::BackupSet& set) {
    const std::u16string title = u"Database " + set.databaseName + (set.name.empty() ? u"" : u", backup " + set.name);
    return set.date.year == 0
               ? title
               : title + u", as of " + engine::toUtf16(dateText(set.date, "%04d-%02d-%02d %02d:%02d:%02d"));
}

std::filesystem::path makeFolder(const std::filesystem::path& parent, const std::filesystem::path& backup,
                                 const engine::DateTime& asOf) {
    const std::time_t now = std::time(nullptr);
    std::tm day{};
    localtime_r(&now, &day);
    char date[16];
    std::strftime(date, sizeof date, "%Y-%m-%d", &day);
    std::string name = "Recovered_BAK_" + backup.stem().string() + "_" + date;
    if (asOf.year != 0) {
        name += dateText(asOf, "_as-of-%04d-%02d-%02d-%02d%02d%02d");
    }
    for (int number = 1;; ++number) {
        const std::filesystem::path path = parent / (number == 1 ? name : name + "_" + std::to_string(number));
        std::error_code error;
        if (std::filesystem::create_directory(path, error)) {
            return path;
        }
        if (error) {
            throw TargetLost(error.message() + ": the folder " + path.string() + " can't be created.");
        }
    }
}

// Numbers by which each script asks for the one before it.
constexpr int schemaScript = steps::scriptsBegin;

int dataScript(int number) {
    return schemaScript - 1 - number;
}

std::string dataName(int number) {
    return "Data" + std::to_string(number) + ".sql";
}

}  // namespace

ScriptFolder::ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup, Options options)
    : options_(options), path_(makeFolder(parent, backup, options.asOf)) {}

void ScriptFolder::begin(const engine::Database& database) {
    title_ = titleOf(database.set());
    const engine::Collation& collation = database.catalogue().collation;
    collation_ = collation.number != 0 ? collation.name() : "";
}

std::unique_ptr<ScriptFile> ScriptFolder::open(const std::string& name, int before, std::string_view nameBefore) const {
    auto file = std::make_unique<ScriptFile>(path_ / name);
    file->write(byteOrderMark);
    writeBatch(*file, sessionOptions);
    for (const std::u16string& batch :
         steps::beginScript(engine::toUtf16(path_.filename().string()), before, nameBefore)) {
        writeBatch(*file, batch);
    }
    return file;
}

void ScriptFolder::writeBatch(ScriptFile& file, std::u16string_view statement) {
    writeAsIs(file, batchForScript(statement));
}

void ScriptFolder::writeAsIs(ScriptFile& file, std::u16string_view statement) {
    file.write(std::u16string(statement) + std::u16string(batchEnd));
}

ScriptFile& ScriptFolder::fileOf(Part part) {
    if (part == Part::Schema) {
        if (!schema_) {
            schema_ = open("Schema.sql", 0, {});
        }
        return *schema_;
    }
    if (!objects_) {
        const int files = static_cast<int>(dataFiles_.size()) + (data_ ? 1 : 0);
        if (files != 0) {
            objects_ = open(std::string(CommitBatch::objectScript), dataScript(files - 1), dataName(files - 1));
        } else {
            objects_ = open(std::string(CommitBatch::objectScript), schema_ ? schemaScript : 0, "Schema.sql");
        }
        for (const auto& [name, script] : numbers_) {
            write(*objects_, {name}, script);
        }
    }
    return *objects_;
}

void ScriptFolder::run(Part part, std::u16string_view, std::u16string_view statement) {
    writeBatch(fileOf(part), statement);
}

bool ScriptFolder::make(Part part, const Made& made, const Script& script, ErrorLog&) {
    if (script.batches.empty()) {
        return true;
    }
    if (part == Part::Numbers) {
        numbers_.emplace_back(made.name, script);
    } else {
        write(fileOf(part), made, script);
    }
    return true;
}

void ScriptFolder::write(ScriptFile& file, const Made& made, const Script& script) {
    if (script.isLeftOut) {
        for (const std::u16string& batch : script.batches) {
            writeBatch(file, batch);
        }
        return;
    }
    const int step = nextStep_++;
    madeIn_[made.object] = step;
    writeBatch(file, steps::begin(step, made.name));
    const std::size_t count = script.batches.size() - (script.restoresOptions ? 1 : 0);
    for (std::size_t i = 0; i < count; ++i) {
        if (i != 0) {
            writeAsIs(file, steps::proceed());
        }
        writeBatch(file, script.batches[i]);
        if (i == 0 && !script.plainForm.empty()) {
            writeAsIs(file, steps::instead(nextStep_++, std::u16string(made.name) + u", " + script.lostByPlainForm,
                                           script.plainForm));
        }
    }
    writeAsIs(file, steps::done(step));
    writeAsIs(file, steps::end());
    if (script.restoresOptions) {
        writeBatch(file, script.batches.back());
    }
    for (const std::u16string& binding : script.bindings) {
        const int bound = nextStep_++;
        writeBatch(file, steps::begin(bound, std::u16string(made.name) + u", bound to a column or type"));
        writeBatch(file, binding);
        writeAsIs(file, steps::done(bound));
        writeAsIs(file, steps::end());
    }
}

void ScriptFolder::openData() {
    if (!data_) {
        const int number = static_cast<int>(dataFiles_.size());
        data_ = number == 0 ? open(dataName(number), schemaScript, "Schema.sql")
                            : open(dataName(number), dataScript(number - 1), dataName(number - 1));
    }
}

void ScriptFolder::completeData() {
    writeBatch(*data_, steps::endScript(dataScript(static_cast<int>(dataFiles_.size()))));
    data_->complete();
    dataFiles_.push_back(data_->path().filename().string());
    data_.reset();
}

bool ScriptFolder::writeBulkTable(const TableRows& rows, int step) {
    const std::string file = "Bulk" + std::to_string(bulkTables_.size());
    BulkFile bulk(path_, file, rows);
    if (!bulk.write()) {
        return false;
    }
    // The folder is known when the scripts are loaded. A variable takes what EXEC can't put together.
    const std::u16string name = rows.scripts.quotedName(rows.table);
    const std::u16string folder = u" + REPLACE([name], N'''', N'''''') + ";
    const std::u16string load =
        u"DECLARE @load nvarchar(max)\r\nSELECT @load = " +
        quotedText(steps::ifEmpty(name) + u"BULK INSERT " + name + u" FROM '") + folder +
        quotedText(engine::toUtf16(file) + u".dat' WITH (FORMATFILE = '") + folder +
        quotedText(engine::toUtf16(file) + u".fmt'" + (rows.hasIdentity ? u", KEEPIDENTITY" : u"") +
                   u", KEEPNULLS, MAXERRORS = 1000000, TABLOCK)") +
        u"\r\n    " + steps::fromBulkFolder() + u"\r\nEXEC (@load)";
    bulkTables_.push_back({steps::beginBulk(step), load, steps::end(), steps::countRows(step, name, bulk.rowCount())});
    return true;
}

bool ScriptFolder::writeTable(const TableRows& rows) {
    if (!rows.database.rows(rows.table.id)->next()) {
        return true;
    }
    const int step = madeIn_.at(&rows.table);
    if (BulkFile::suits(rows.database, rows.scripts, rows.table)) {
        return writeBulkTable(rows, step);
    }

    const std::u16string name = rows.scripts.quotedName(rows.table);
    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + name;
    const int firstStretch = nextStep_;
    std::uint64_t count = 0;
    bool isTableOpen = false;
    const auto openTable = [&] {
        openData();
        if (!isTableOpen) {
            isTableOpen = true;
            writeBatch(*data_, steps::beginRows(step, name, nextStep_++));
            if (rows.hasIdentity) {
                writeBatch(*data_, identityInsert + u" ON");
            }
        }
    };
    const auto closeTable = [&] {
        if (isTableOpen) {
            isTableOpen = false;
            if (rows.hasIdentity) {
                writeBatch(*data_, identityInsert + u" OFF");
            }
            writeBatch(*data_, steps::end());
        }
    };
    const bool isWhole = writeRows(
        rows.database, rows.scripts, rows.table, Reader::Loader,
        [&](RowBatch& batch) {
            if (data_ && data_->size() >= options_.dataFileSize && batch.kind == RowBatch::Kind::Rows) {
                closeTable();
                completeData();
            }
            openTable();
            for (const std::u16string& problem : batch.problems) {
                rows.report(problem);
            }
            count += batch.kind == RowBatch::Kind::LargeRow ? 1 : batch.rows.size();
            batch.text += batchEnd;
            data_->write(batch.text);
            if (batch.kind == RowBatch::Kind::Step) {
                writeAsIs(*data_, RowScripts::giveUpAfterError);
            }
            return true;
        },
        rows.keepGoing);
    if (isWhole && isTableOpen) {
        closeTable();
        writeBatch(*data_, steps::countRows(step, name, count));
        writeBatch(*data_, steps::retryRows(name, firstStretch, nextStep_ - 1));
    }
    return isWhole;
}

void ScriptFolder::writeBulkScript() {
    std::unique_ptr<ScriptFile> file = open(std::string(CommitBatch::bulkScript), 0, {});
    for (const std::vector<std::u16string>& table : bulkTables_) {
        for (const std::u16string& batch : table) {
            writeBatch(*file, batch);
        }
    }
    file->complete();
}

void ScriptFolder::wake(const std::vector<const engine::Object*>& triggers, ErrorLog&) {
    sleeping_ = triggers;
}

void ScriptFolder::writeResultScript(bool hasObjects) {
    const bool hasSleeping = hasObjects && !sleeping_.empty();
    std::unique_ptr<ScriptFile> file = open(std::string(CommitBatch::resultScript), 0, {});
    writeBatch(*file, steps::report(hasSleeping ? namesOf(sleeping_) : u""));
    writeBatch(*file, steps::forget());
    if (hasSleeping) {
        writeBatch(*file, ObjectScripts::switchTriggers(u"ENABLE", sleeping_));
    }
    file->complete();
}

void ScriptFolder::finish(bool isComplete, const ErrorLog& log) {
    CommitBatch commit;
    commit.title = title_;
    commit.collation = collation_;
    if (schema_) {
        writeBatch(*schema_, steps::endScript(schemaScript));
        schema_->complete();
        commit.scripts.push_back(schema_->path().filename().string());
    }
    if (data_ && isComplete) {
        completeData();
    }
    commit.scripts.insert(commit.scripts.end(), dataFiles_.begin(), dataFiles_.end());
    commit.hasBulkFiles = !bulkTables_.empty();
    if (commit.hasBulkFiles) {
        writeBulkScript();
    }
    if (isComplete && !numbers_.empty()) {
        fileOf(Part::Objects);
    }
    commit.hasObjects = objects_ && isComplete;
    if (commit.hasObjects) {
        objects_->complete();
    }
    writeResultScript(commit.hasObjects);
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
