#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "export/LoadingSteps.h"
#include "export/ScriptFile.h"
#include "export/ScriptTarget.h"

namespace exporting {

/// A new folder of script files that bring a database back, and "commit.bat" that loads them with `osql`.
///
/// "Schema.sql" has schemas, types and tables, "Data0.sql" and on the rows, "Bulk.sql" with its ".dat" and ".fmt"
/// files the tables with large values, "Object.sql" all else, and "Result.sql" tells what the server refused (see
/// LoadingSteps.h). "ErrorLog.txt" is there when the log has a line.
///
/// What fails in the middle is taken back: half a table or object would leave its transaction open, and all that
/// follows would be undone.
class ScriptFolder : public ScriptTarget {
public:
    struct Options {
        /// A data file that has grown to this size is followed by a new one.
        std::uint64_t dataFileSize = 256 * 1024 * 1024;
        /// Of the backup set; stands in the folder's name unless its year is 0. For files that hold others as well.
        engine::DateTime asOf{};
    };

    /// Makes a folder of its own below `parent`, named after the backup file and the day. Throws `TargetLost`.
    ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup, Options options);
    ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup)
        : ScriptFolder(parent, backup, Options()) {}

    const std::filesystem::path& path() const { return path_; }

    void begin(const engine::Database& database) override;
    /// Refuses nothing: what a refused statement costs is told when the scripts are loaded.
    bool make(Part part, const Made& made, const Script& script, ErrorLog& log) override;
    void run(Part part, std::u16string_view object, std::u16string_view statement) override;
    bool writeTable(const TableRows& rows) override;
    void wake(const std::vector<const engine::Object*>& triggers, ErrorLog& log) override;
    void finish(bool isComplete, ErrorLog& log) override;

private:
    class RowFiler;

    /// A script that notes what it makes.
    struct Making {
        std::unique_ptr<ScriptFile> file;
        int script = 0;
        int nextStep = 0;
    };

    std::unique_ptr<ScriptFile> open(const std::string& name, const LoadingSteps::Opening& opening) const;
    std::u16string textOf(const LoadingSteps::Opening& opening) const;
    /// The opening of a script that comes behind all data files.
    LoadingSteps::Opening behindData(int script) const;
    /// The opening of a script that comes behind the bulk files, too.
    LoadingSteps::Opening behindRows(int script) const;
    Making& schema();
    Making& objects();
    void write(Making& making, const Made& made, const Script& script);
    void writeBatch(Making& making, std::u16string_view statement);
    /// For a statement that asks for the error before it, and so can't be run from its bytes.
    void writeAsIs(Making& making, std::u16string_view statement);
    void complete(Making& making);
    void openData();
    void completeData();
    bool writeBulkTable(const TableRows& rows, int step);
    void writeBulkScript(const std::u16string& mark);
    void writeResultScript(bool hasObjects, const std::u16string& mark);
    void remember(std::u16string_view content);
    void copyLog(const ErrorLog& log) const;
    void writeFile(std::string_view name, std::string_view bytes) const;

    const Options options_;
    LoadingSteps steps_;
    std::filesystem::path path_;
    std::u16string title_;   // what the folder holds
    std::string collation_;  // of the database; empty where it has no known name
    Making schema_;
    Making objects_;
    std::unique_ptr<ScriptFile> data_;
    std::u16string tablesInData_;  // names of the tables whose rows end in that file
    /// Holds the place of what is written at the end, without which nothing could be loaded: a disk that gets full
    /// before costs only what had no room.
    std::unique_ptr<ScriptFile> room_;
    std::vector<std::string> dataFiles_;                      // complete ones
    std::vector<std::vector<std::u16string>> bulkTables_;     // the batches that load each complete bulk file
    std::vector<std::pair<std::u16string, Script>> numbers_;  // for tables whose rows are loaded before
    std::vector<const engine::Object*> sleeping_;             // triggers to be enabled behind all else
    int nextRows_ = steps::rowsBegin;
    std::size_t contents_ = 0;                               // tells these scripts from others
    std::unordered_map<const engine::Object*, int> madeIn_;  // steps
};

}  // namespace exporting
