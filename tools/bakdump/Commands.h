#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/Database.h"

struct Arguments {
    std::vector<std::filesystem::path> files;
    std::string table;  // "schema.name"
    bool isAdvanced = false;

    /// Throws `Refused`.
    engine::BackupFile open(const std::filesystem::path& file) const {
        return engine::BackupFile(file, nullptr, engine::scanFor(isAdvanced));
    }
};

/// Tells on standard error all that is known to be wrong with a database, and with those of its tables whose rows were
/// read. Answers whether nothing is missing.
bool tellCondition(const engine::Database& database, const std::vector<const engine::Object*>& tables);

// Each prints to standard output and answers the exit status.

int printSets(const Arguments& arguments);
int printPieces(const Arguments& arguments);
int printExpected(const Arguments& arguments);
int printRows(const Arguments& arguments);
/// The first of the files is the folder to save into.
int saveScripts(const Arguments& arguments);
