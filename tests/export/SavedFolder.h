#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Database.h"
#include "engine/values/Unicode.h"
#include "export/ScriptFolder.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Damage.h"
#include "tests/support/TemporaryFolder.h"

/// What the tests of saving share.
namespace saved {

/// A backup of the described database, opened.
class Backup {
public:
    explicit Backup(const support::Database& description,
                    const std::function<void(support::Damage& damage)>& spoil = {},
                    engine::Progress* progress = nullptr);

    const engine::Database& database() const { return *database_; }
    const std::filesystem::path& file() const { return file_; }
    const std::filesystem::path& folder() const { return folder_.path(); }

private:
    support::TemporaryFolder folder_;
    std::filesystem::path file_;
    std::unique_ptr<engine::Database> database_;
};

std::u16string readText(const std::filesystem::path& path);

/// The statements of a script, as its loading program takes it apart: at each line "GO". The options that every script
/// begins with are left out, and so is what takes note of what is done and refused.
std::vector<std::u16string> batches(const std::filesystem::path& script);

/// All scripts of a folder in the order in which they are loaded.
std::vector<std::u16string> allBatches(const std::filesystem::path& folder);

/// What a batch runs: itself, or the statement whose bytes it holds.
std::u16string statementOf(const std::u16string& batch);

std::vector<std::string> fileNames(const std::filesystem::path& folder);

/// A folder of scripts, and what was told while it was written.
struct Result {
    std::filesystem::path folder;
    std::uint64_t failures = 0;
    bool isStopped = false;
    bool isTargetLost = false;
    bool hasSaved = false;
    std::u16string log{};

    std::u16string text(const char* file) const { return readText(folder / file); }
    std::string utf8(const char* file) const { return engine::toUtf8(text(file)); }
    std::string bytes(const char* file) const;
    std::string commands() const { return bytes("commit.bat"); }
};

/// Saves all of a backup.
Result save(const Backup& backup, const exporting::KeepGoing& keepGoing = {},
            exporting::ScriptFolder::Options options = {}, exporting::ScriptOptions scripts = {});

/// The first batch that begins so.
std::size_t placeOf(const std::vector<std::u16string>& batches, std::u16string_view start);

support::Table table(std::string name, std::vector<support::Column> columns, std::vector<support::Row> rows);

}  // namespace saved
