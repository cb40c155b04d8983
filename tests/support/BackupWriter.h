#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

#include "tests/support/DatabaseWriter.h"
#include "tests/support/Description.h"
#include "tests/support/LogBlock.h"

namespace support {

class MediaFile;

/// Where the page data of a set lies.
struct WrittenSet {
    WrittenDatabase database;
    struct Run {
        std::uint64_t offset = 0;  // of the first page
        std::uint64_t length = 0;
    };
    /// One list for each file of a striped backup.
    std::vector<std::vector<Run>> runs;
    /// The second copy of the first pages, where the version has one.
    Run repeated;
    /// The blocks of the log in which the server notes what it changes while the backup runs.
    struct LogBlock {
        std::uint64_t offset = 0;
        LogPlace place;
    };
    std::vector<LogBlock> log;
};

/// Writes backup files: one set after the other, in one file or striped over several.
///
/// Pages go straight to the disk, so that a backup may be larger than the memory. The same description always gives
/// the same bytes.
class BackupWriter {
public:
    explicit BackupWriter(const std::filesystem::path& file);
    /// A striped backup: each file gets a share of the pages in turn.
    explicit BackupWriter(const std::vector<std::filesystem::path>& files);
    ~BackupWriter();

    /// Remember for every row on which pages it lies (see WrittenDatabase::places).
    void recordPlaces() { recordPlaces_ = true; }

    const WrittenSet& addFull(const Database& database, const SetOptions& options = {});
    /// What has changed between two states of a database. `baseSet` is the number of the set that holds the first
    /// one, 0 when it is in another file.
    const WrittenSet& addDifferential(const Database& base, const Database& now, int baseSet,
                                      const SetOptions& options = {});
    const WrittenSet& addLog(const Database& database, const SetOptions& options = {});

private:
    struct Content;
    class StripedSink;

    const WrittenSet& addSet(const Database& database, const SetOptions& options, Content& content);

    std::vector<std::unique_ptr<MediaFile>> files_;
    std::vector<std::unique_ptr<WrittenSet>> sets_;
    bool recordPlaces_ = false;
};

}  // namespace support
