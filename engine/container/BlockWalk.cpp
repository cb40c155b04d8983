#include "engine/container/BlockWalk.h"

#include <algorithm>

#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr std::size_t firstStreamOffset = 8;  // in a block's header: where its streams begin
constexpr std::size_t addressOffset = 20;
constexpr std::uint64_t addressUnit = 1024;
constexpr std::size_t streamLengthOffset = 8;  // in a stream's header
constexpr std::uint64_t streamAlignment = 4;

constexpr std::string_view blockTypes[] = {"TAPE", "SFMB", "SSET", "VOLB", "MSCI", "MSDA", "MSTL", "MSLS", "ESET"};
constexpr std::string_view streamIds[] = {"SPAD", "APAD", "RAID", "MQCI", "MQDA", "MQTL", "CSUM", "OTCP", "TSMP"};

/// Headers are written so that all their words together give 0. So do zeros, and whatever else fills an erased disk:
/// these have no name.
bool isWhole(std::string_view bytes, std::size_t length) {
    if (bytes.size() < length || !BlockWalk::isNamed(bytes)) {
        return false;
    }
    std::uint16_t sum = 0;
    for (std::size_t i = 0; i < length; i += sizeof sum) {
        sum ^= numberAt<std::uint16_t>(bytes, i);
    }
    return sum == 0;
}

/// Up to where its streams begin. Only a file mark may be as long as the largest unit of tapes, and then says 0.
std::size_t lengthOf(std::string_view block) {
    const std::size_t length = numberAt<std::uint16_t>(block, firstStreamOffset);
    return length == 0 && block.starts_with("SFMB") ? 0x10000 : length;
}

bool isWholeBlock(std::string_view bytes) {
    return isWhole(bytes, BlockWalk::blockHeaderLength) && lengthOf(bytes) >= BlockWalk::blockHeaderLength;
}

}  // namespace

bool BlockWalk::isNamed(std::string_view bytes) {
    const std::string_view name = bytes.substr(0, nameLength);
    const auto isInNames = [](char one) { return (one >= 'A' && one <= 'Z') || (one >= '0' && one <= '9'); };
    return name.size() == nameLength && std::ranges::all_of(name, isInNames) &&
           name.substr(0, nameLength / 2) != name.substr(nameLength / 2);
}

bool BlockWalk::isBlock(std::string_view bytes) {
    return std::ranges::count(blockTypes, bytes.substr(0, nameLength)) != 0 && isWholeBlock(bytes);
}

bool BlockWalk::isStream(std::string_view bytes) {
    return std::ranges::count(streamIds, bytes.substr(0, nameLength)) != 0 && isWhole(bytes, streamHeaderLength);
}

bool BlockWalk::nextBlock() {
    if (isDamaged_) {
        return false;
    }
    block_ = read(next_, blockHeaderLength);
    if (!isWholeBlock(block_)) {
        isDamaged_ = block_.size() == blockHeaderLength;
        return false;
    }
    const std::size_t length = lengthOf(block_);
    block_ = read(next_, length);
    next_ += length;
    hasStreams_ = type() != "SFMB";
    return block_.size() == length;
}

std::uint64_t BlockWalk::placeInSet() const {
    return numberAt<std::uint64_t>(block_, addressOffset) * addressUnit;
}

std::optional<BlockWalk::Stream> BlockWalk::nextStream() {
    if (!hasStreams_) {
        return std::nullopt;
    }
    const std::string_view header = read(next_, streamHeaderLength);
    if (!isWhole(header, streamHeaderLength)) {
        isDamaged_ = header.size() == streamHeaderLength;
        hasStreams_ = false;
        return std::nullopt;
    }
    Stream stream{std::string(header.substr(0, nameLength)), next_ + streamHeaderLength,
                  numberAt<std::uint64_t>(header, streamLengthOffset)};
    stream.there = std::min(stream.length, file_.size() - stream.offset);
    hasStreams_ = stream.id != "SPAD";
    // Counted from the stream's own header: where the file lacks bytes before it, that is not aligned any more.
    next_ += (streamHeaderLength + stream.there + streamAlignment - 1) / streamAlignment * streamAlignment;
    return stream;
}

void BlockWalk::resume(std::uint64_t position, bool isStream) {
    next_ = position;
    hasStreams_ = isStream;
    isDamaged_ = false;
}

std::string_view BlockWalk::read(std::uint64_t offset, std::size_t length) {
    pulse_.beat();
    // Most headers stand close to each other, and disks read so many bytes at once.
    constexpr std::uint64_t unit = 4096;
    const std::uint64_t end = offset + length;
    if (offset < nearOffset_ || end > nearOffset_ + near_.size()) {
        nearOffset_ = offset;
        near_ = file_.read(offset, (end + unit - 1) / unit * unit - offset);
    }
    return std::string_view(near_).substr(offset - nearOffset_, length);
}

}  // namespace engine
