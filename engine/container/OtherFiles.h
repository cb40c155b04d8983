#pragma once

#include "engine/container/InputFile.h"

namespace engine {

constexpr const char* databaseFileRefusal =
    "This is a database file, not a backup of one. Use a backup of the database, usually a file ending in .bak.";

/// Throws `Refused`, in words that help, for what people take for a backup and no scan can read.
void refuseOtherFiles(const InputFile& file);

}  // namespace engine
