#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "export/ScriptFile.h"
#include "export/ScriptTarget.h"

namespace exporting {

/// A new folder of script files that bring a database back, and "commit.bat" that loads them with `osql`.
///
/// "Schema.sql" has schemas, types and tables, "Data0.sql" and on the rows, "Bulk.sql" with its ".dat" and ".fmt"
/// files the tables with large values, "Object.sql" all else. "ErrorLog.txt" is there when the log has a line.
class ScriptFolder : public ScriptTarget {
public:
    struct Options {
        /// A data file that has grown to this size is followed by a new one.
        std::uint64_t dataFileSize = 256 * 1024 * 1024;
    };

    /// Makes a folder of its own below `parent`, named after the backup file and the day. Throws `TargetLost`.
    ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup, Options options);
    ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup)
        : ScriptFolder(parent, backup, Options()) {}

    const std::filesystem::path& path() const { return path_; }

    void run(Part part, std::u16string_view object, std::u16string_view statement) override;
    bool writeTable(const TableRows& rows) override;
    void finish(bool isComplete, const ErrorLog& log) override;

private:
    std::unique_ptr<ScriptFile> open(const std::string& name) const;
    void openData();
    void completeData();
    static void writeBatch(ScriptFile& file, std::u16string_view statement);
    void writeBulkScript();
    void copyLog(const ErrorLog& log) const;
    void writeFile(std::string_view name, std::string_view bytes) const;

    const Options options_;
    std::filesystem::path path_;
    std::unique_ptr<ScriptFile> schema_;
    std::unique_ptr<ScriptFile> data_;
    std::unique_ptr<ScriptFile> objects_;
    std::vector<std::string> dataFiles_;          // complete ones
    std::vector<std::u16string> bulkStatements_;  // of complete bulk files; the folder stands as @folder in them
};

}  // namespace exporting
