#pragma once

#include <cstddef>

#include "tests/fuzz/road/PatchedBackup.h"

namespace fuzz {

/// Small backups that between them have every form that the engine reads. Each has few things, since all of it is read
/// for each input.
std::size_t sampleCount();

/// Written when it is first asked for. The index counts around.
PatchedBackup& sampleBackup(std::size_t index);

}  // namespace fuzz
