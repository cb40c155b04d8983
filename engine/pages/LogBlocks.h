#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Pulse.h"
#include "engine/container/BackupFile.h"

namespace engine {

/// Reads the blocks of the transaction log that a backup has, from one place up to another, in their order.
///
/// The server keeps its log in parts. Behind the last block of a part, and at the end of each piece in the backup, may
/// stand anything. In front of the first one stands as much as the longest transaction needs.
class LogBlocks {
public:
    /// The file, the set and the pulse must last as long.
    LogBlocks(const InputFile& file, const std::vector<PageRun>& pieces, const LogRange& range, Pulse& pulse);

    /// Steps to the next block. False at the end, and where one is missing or not sound. Throws `Stopped`.
    bool next();

    /// Valid until `next`.
    std::string_view block() const { return block_; }

    /// Whether `next` has come to the end and none was missing.
    bool isWhole() const { return isWhole_; }

private:
    bool fill();

    const InputFile& file_;
    const std::vector<PageRun>& pieces_;
    const LogPosition end_;
    Pulse& pulse_;
    LogPosition next_;  // where the next block should begin
    std::string buffer_;
    std::size_t at_ = 0;           // in the buffer
    std::size_t piece_ = 0;        // from which the buffer is filled
    std::uint64_t piecePart_ = 0;  // of it that was read
    std::string_view block_;
    bool isWhole_ = false;
};

}  // namespace engine
