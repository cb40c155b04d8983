#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Pulse.h"
#include "engine/container/InputFile.h"

namespace engine {

/// Steps through a backup file from descriptor block to descriptor block, and within each from stream to stream.
/// Stops at the first header that is not whole, and where the file ends.
class BlockWalk {
public:
    static constexpr std::size_t blockHeaderLength = 52;
    static constexpr std::size_t nameLength = 4;  // of a block, a stream, or a record of the configuration
    static constexpr std::size_t streamHeaderLength = 22;

    /// Whether these bytes begin with a name: capitals or digits, and not one thing over and over.
    static bool isNamed(std::string_view bytes);
    /// Whether these bytes begin with the whole header of a block, or a stream, of a kind that servers write.
    static bool isBlock(std::string_view bytes);
    static bool isStream(std::string_view bytes);

    struct Stream {
        std::string id;
        std::uint64_t offset = 0;  // of its data
        std::uint64_t length = 0;  // as announced
        std::uint64_t there = 0;   // as far as the file goes
    };

    BlockWalk(const InputFile& file, Pulse& pulse) : file_(file), pulse_(pulse) {}

    /// False when there is none: see `isDamaged`.
    bool nextBlock();
    std::string_view block() const { return block_; }
    std::string_view type() const { return block().substr(0, nameLength); }
    /// How far from the start of its set the block was written; 0 for those that begin and end a set.
    std::uint64_t placeInSet() const;

    /// The next stream of the block. Nothing after the last one, or when the walk has ended.
    std::optional<Stream> nextStream();

    /// Whether the walk ended at a header that is not whole, and not with the file.
    bool isDamaged() const { return isDamaged_; }
    /// Of the header that comes next, or at which the walk ended.
    std::uint64_t position() const { return next_; }
    /// Goes on at the header of a block, or of a stream.
    void resume(std::uint64_t position, bool isStream);

private:
    /// Fewer bytes where the file ends. Throws `Stopped`.
    std::string_view read(std::uint64_t offset, std::size_t length);

    const InputFile& file_;
    Pulse& pulse_;
    std::string near_;  // what was read last
    std::uint64_t nearOffset_ = 0;
    std::string block_;
    std::uint64_t next_ = 0;
    bool hasStreams_ = false;
    bool isDamaged_ = false;
};

}  // namespace engine
