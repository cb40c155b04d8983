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
constexpr char markOfFirstSector = 0x10;

/// Of the block that begins here; 0 where it is not sound. Databases may do without checksums.
std::size_t lengthOfBlock(std::string_view bytes) {
    const std::size_t length = numberAt<std::uint16_t>(bytes, lengthOffset);
    if (length % sectorSize != 0 || length > bytes.size()) {
        return 0;
    }
    const auto kept = numberAt<std::uint32_t>(bytes, checksumOffset);
    return kept == 0 || kept == checksumOf(bytes.data(), length / sectorSize, checksumOffset) ? length : 0;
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

LogBlocks::LogBlocks(const InputFile& file, const std::vector<PageRun>& pieces, const LogRange& range, Pulse& pulse)
    : file_(file), pieces_(pieces), end_(range.end), pulse_(pulse), next_{range.begin.part, range.begin.block, 1} {}

bool LogBlocks::next() {
    while (next_ < end_ && fill()) {
        pulse_.beat();
        const std::string_view rest = std::string_view(buffer_).substr(at_);
        const LogPosition place = logPositionAt(rest, placeOffset);
        // What the server noted of its rows may look like the head of a block, but for the mark.
        const bool isHead = (rest.front() & markOfFirstSector) != 0 && place >= next_;
        const bool isNext = isHead && (place == next_ || isStartOfPart(place, next_.part + 1));
        const std::size_t length = isHead ? lengthOfBlock(rest) : 0;
        if (!isNext && length == 0) {
            at_ += sectorSize;
            continue;
        }
        if (!isNext || length == 0) {
            return false;  // a later block, or the next one destroyed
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
