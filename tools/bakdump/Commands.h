#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/container/BackupFile.h"

struct Arguments {
    std::vector<std::filesystem::path> files;
    std::string table;  // "schema.name"
    bool isAdvanced = false;

    /// Throws `Refused`.
    engine::BackupFile open(const std::filesystem::path& file) const {
        return engine::BackupFile(file, nullptr, engine::scanFor(isAdvanced));
    }
};

// Each prints to standard output and answers the exit status.

int printSets(const Arguments& arguments);
int printExpected(const Arguments& arguments);
int printRows(const Arguments& arguments);
/// The first of the files is the folder to save into.
int saveScripts(const Arguments& arguments);
