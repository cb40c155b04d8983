#pragma once

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "tests/support/Bytes.h"
#include "tests/support/Description.h"

namespace support {

/// Sets the last word of the header of a block or a stream so that the XOR of all is 0.
void sealHeader(char* header, std::size_t size);

/// The texts of a descriptor block. They follow its fixed fields, which point to them.
class BlockFields {
public:
    explicit BlockFields(std::string_view type, std::size_t size);

    template <typename T>
    void set(std::size_t offset, T value) {
        put<T>(bytes_.data() + offset, value);
    }
    void setBytes(std::size_t offset, std::string_view bytes) {
        std::copy(bytes.begin(), bytes.end(), bytes_.data() + offset);
    }
    void setText(std::size_t offset, std::string_view utf8);

    std::string& bytes() { return bytes_; }

private:
    std::string bytes_;
};

/// Five bytes, most significant bit first.
std::string packedDate(const Date& date);

/// One file of a backup: descriptor blocks, each with its chain of streams.
///
/// Blocks can be written again at their place, for what is known only at the end of a set.
class MediaFile {
public:
    explicit MediaFile(const std::filesystem::path& path);
    ~MediaFile();
    MediaFile(const MediaFile&) = delete;
    MediaFile& operator=(const MediaFile&) = delete;

    std::uint64_t position() const { return position_; }
    void moveTo(std::uint64_t position) { position_ = position; }
    /// 512 bytes, or 4096 in the files of newer servers. All sets of a file share it.
    std::uint32_t sectorSize() const { return sectorSize_; }
    void setSectorSize(std::uint32_t size) { sectorSize_ = size; }

    /// Begins a block at the current position.
    void begin(BlockFields& fields);
    void stream(std::string_view id, std::string_view data, std::uint16_t mediaAttributes = 0);
    /// A filler after which the data of the next stream, behind its two filler bytes, starts on a sector.
    void alignNext();
    /// Only the header of a stream whose data is written elsewhere.
    void streamHeader(std::string_view id, std::uint64_t length, std::uint16_t mediaAttributes);
    /// Ends the block; the next one starts at a multiple of `boundary`, counted from the last filemark.
    void end(std::uint32_t boundary = 1024);
    void filemark();

    void writeAt(std::uint64_t offset, std::string_view bytes);

    /// Blocks count from the start of their set.
    void startSet() {
        setStart_ = position_;
        blockNumber_ = 0;
    }
    /// A block is written a second time: under its first number.
    void rewriteAs(std::uint32_t blockNumber) { blockNumber_ = blockNumber; }
    std::uint32_t blockNumber() const { return blockNumber_; }

    std::vector<std::uint64_t> setOffsets;

private:
    void flush();

    int handle_ = -1;
    std::uint32_t sectorSize_ = 512;
    std::uint64_t position_ = 0;
    std::uint64_t setStart_ = 0;
    std::uint64_t afterFilemark_ = 0;
    std::uint32_t blockNumber_ = 0;
    std::uint64_t bufferStart_ = 0;
    std::string buffer_;
    std::uint64_t size_ = 0;
};

}  // namespace support
