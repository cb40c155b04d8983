#pragma once

#include <optional>
#include <vector>

#include "engine/Pulse.h"
#include "engine/container/BackupFile.h"
#include "engine/pages/ExtentPages.h"

namespace engine {

/// The pages that a server changed after the checkpoint of a backup set, ascending: a restore brings the copied pages
/// up to date by the log behind them, so that names them all. Reads that part of the log as a whole.
///
/// Nothing where the backup doesn't have it, or not sound: then any page may have been changed. Throws `Stopped`.
std::optional<std::vector<ExtentPages>> loggedPages(const InputFile& file, const BackupSet& set, Pulse& pulse);

}  // namespace engine
