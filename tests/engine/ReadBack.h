#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/Database.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/TemporaryFolder.h"

/// What the tests of the engine share: a backup in a folder of its own, and its tables as lines of text.
namespace readback {

using support::TemporaryFolder;

std::unique_ptr<engine::Database> open(const std::filesystem::path& file, bool advanced = false, std::size_t set = 0);

engine::ObjectId tableId(const engine::Database& database, std::u16string_view schema, std::u16string_view name);

/// The rows as `support::expectedRows` gives them, in the order of the cursor. A value that can't be read becomes
/// "<unreadable: why>".
std::vector<std::string> rows(const engine::Database& database, engine::ObjectId table);

/// Sorted, for tables whose order is not the one in which rows were given.
std::vector<std::string> sorted(std::vector<std::string> lines);

}  // namespace readback
