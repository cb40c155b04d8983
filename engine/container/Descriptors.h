#pragma once

#include <string_view>

#include "engine/container/BackupFile.h"

/// What a backup's blocks and streams tell of it. Nothing guards most of these bytes: what makes no sense stays as it
/// is in `set`. All of them name the same date.
namespace engine {

/// The block "SSET": all but what the configuration has. The set `lacksBlocks` where it is destroyed.
void readStart(std::string_view block, BackupSet& set);

/// The block "VOLB" repeats the date, and "ESET" the number and the date.
void readVolume(std::string_view block, BackupSet& set);
void readEnd(std::string_view block, BackupSet& set);

/// The stream "MQCI", the configuration: a chain of records, each with its id and the length that leads to the next.
void readConfiguration(std::string_view stream, BackupSet& set);

/// The stream "RAID": over how many files the backups behind it are spread. False where it is destroyed.
bool readFamily(std::string_view stream, BackupSet& set);

}  // namespace engine
