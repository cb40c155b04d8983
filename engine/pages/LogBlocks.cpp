#include "engine/pages/LogBlocks.h"

#include <algorithm>

#include "engine/pages/Checksum.h"
#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr std::size_t lengthOffset = 6, placeOffset = 12, checksumOffset = 24;
constexpr std::size_t longestBlock = 65536;
constexpr std::size_t readAtOnce = 1 << 20;
constexpr std::uint32_t firstBlockOfPart = 16;

/// Databases may do without checksums.
bool isSound(std::string_view block) {
    const auto kept = numberAt<std::uint32_t>(block, checksumOffset);
    return kept == 0 || kept == checksumOf(block.data(), block.size() / sectorSize, checksumOffset);
}

/// The server marks each sector in its first byte, and keeps what stood there at the end of the block.
void restoreSectors(char* block, std::size_t length) {
    for (std::size_t sector = 1; sector < length / sectorSize; ++sector) {
        block[sector * sectorSize] = block[length - 1 - sector];
    }
}

bool isStartOfPart(const LogPosition& place, std::uint32_t part) {
    return place.part == part && place.block == firstBlockOfPart;
}

}  // namespace

LogBlocks::LogBlocks(const InputFile& file, const std::vector<PageRun>& pieces, const LogRange& range)
    : file_(file), pieces_(pieces), end_(range.end), next_{range.begin.part, range.begin.block, 1} {}

bool LogBlocks::next() {
    while (next_ < end_ && fill()) {
        const std::string_view rest = std::string_view(buffer_).substr(at_);
        const LogPosition place = logPositionAt(rest, placeOffset);
        const std::size_t length = numberAt<std::uint16_t>(rest, lengthOffset);
        const bool isBlock = place >= next_ && length != 0 && length % sectorSize == 0 && length <= rest.size() &&
                             isSound(rest.substr(0, length));
        if (!isBlock) {
            at_ += sectorSize;
            continue;
        }
        if (place != next_ && !isStartOfPart(place, next_.part + 1)) {
            return false;
        }
        restoreSectors(buffer_.data() + at_, length);
        block_ = rest.substr(0, length);
        at_ += length;
        next_ = place;
        next_.block += static_cast<std::uint32_t>(length / sectorSize);
        return true;
    }
    isWhole_ = next_ >= end_ || isStartOfPart(end_, next_.part + 1);
    return false;
}

/// Has the next sector in the buffer, and all of the block that may begin there. False behind the last one.
bool LogBlocks::fill() {
    if (buffer_.size() - at_ < longestBlock && piece_ < pieces_.size()) {
        buffer_.erase(0, at_);
        at_ = 0;
        while (buffer_.size() < longestBlock && piece_ < pieces_.size()) {
            const PageRun& piece = pieces_[piece_];
            const std::size_t had = buffer_.size();
            buffer_.resize(had + std::min<std::uint64_t>(readAtOnce, piece.length - piecePart_));
            file_.read(piece.offset + piecePart_, buffer_.data() + had, buffer_.size() - had);
            piecePart_ += buffer_.size() - had;
            if (piecePart_ == piece.length) {
                ++piece_;
                piecePart_ = 0;
            }
        }
    }
    return at_ < buffer_.size();
}

}  // namespace engine
