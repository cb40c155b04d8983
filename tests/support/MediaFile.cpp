/*
 * Writes a backup file as descriptor blocks followed by streams, with position_ as the place where
 * the next of them goes. A caller fills a BlockFields, passes it to begin, adds streams and closes
 * the block with end. Bytes pass through one buffer in writeAt, which does not move position_
 * itself. The destructor writes what is still in the buffer.
 */
#include "tests/support/MediaFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <system_error>

#include "tests/support/Bytes.h"
#include "tests/support/Encoding.h"

namespace support {

namespace {

constexpr std::size_t blockHeaderSize = 52;
constexpr std::size_t streamHeaderSize = 22;
constexpr std::size_t fillerBeforePages = 2;
constexpr std::size_t bufferSize = 1 << 20;

std::string streamHeaderBytes(std::string_view id, std::uint64_t length, std::uint16_t mediaAttributes) {
    std::string header(id);
    append<std::uint16_t>(header, 0);
    append<std::uint16_t>(header, mediaAttributes);
    append<std::uint64_t>(header, length);
    // The fields take 16 bytes; the rest becomes zeros, and the last two of them receive the sum.
    header.resize(streamHeaderSize);
    sealHeader(header.data(), header.size());
    return header;
}

std::uint64_t roundUp(std::uint64_t value, std::uint64_t unit) {
    return (value + unit - 1) / unit * unit;
}

}  // namespace

void sealHeader(char* header, std::size_t size) {
    std::uint16_t sum = 0;
    // Leaves out the last word, so a header can be sealed again after a change, whatever sum it
    // had before.
    for (std::size_t i = 0; i + 2 < size; i += 2) {
        sum = static_cast<std::uint16_t>(sum ^ get<std::uint16_t>(header + i));
    }
    put<std::uint16_t>(header + size - 2, sum);
}

BlockFields::BlockFields(std::string_view type, std::size_t size) : bytes_(size, '\0') {
    setBytes(0, type);
}

// Writes the size in bytes and the offset from the start of the block, then puts the text at the
// end. An empty text has offset 0.
void BlockFields::setText(std::size_t offset, std::string_view utf8) {
    const std::string text = utf16(utf8);
    set(offset, static_cast<std::uint16_t>(text.size()));
    set(offset + 2, static_cast<std::uint16_t>(text.empty() ? 0 : bytes_.size()));
    bytes_ += text;
}

// The widths add up to 40 bits, with the year on top. The five low bytes are taken and turned
// around, so the year 2000 begins with 2000 >> 6 = 0x1F.
std::string packedDate(const Date& date) {
    std::uint64_t bits = 0;
    const auto add = [&](int value, int width) { bits = bits << width | static_cast<std::uint64_t>(value); };
    add(date.year, 14);
    add(date.month, 4);
    add(date.day, 5);
    add(date.hour, 5);
    add(date.minute, 6);
    add(date.second, 6);
    std::string bytes = raw(bits).substr(0, 5);
    std::reverse(bytes.begin(), bytes.end());
    return bytes;
}

MediaFile::MediaFile(const std::filesystem::path& path) {
    handle_ = ::open(path.c_str(), O_CREAT | O_TRUNC | O_RDWR | O_CLOEXEC, 0644);
    if (handle_ < 0) {
        throw std::system_error(errno, std::generic_category(), path.string());
    }
}

MediaFile::~MediaFile() {
    flush();
    // Pages that nobody wrote are holes; the last ones must count too.
    [[maybe_unused]] const int result = ::ftruncate(handle_, static_cast<off_t>(std::max(size_, position_)));
    ::close(handle_);
}

// Collects bytes as long as they follow on from the buffer. A jump or a full buffer writes it out
// first, which keeps the order of the calls: a block written again replaces its earlier bytes.
// Bytes longer than the buffer's limit are taken whole.
void MediaFile::writeAt(std::uint64_t offset, std::string_view bytes) {
    if (offset != bufferStart_ + buffer_.size() || buffer_.size() + bytes.size() > bufferSize) {
        flush();
        bufferStart_ = offset;
    }
    buffer_ += bytes;
    size_ = std::max(size_, offset + bytes.size());
}

void MediaFile::flush() {
    // pwrite may take less than it was given, so the loop goes on from where it stopped.
    for (std::size_t done = 0; done < buffer_.size();) {
        const ssize_t written =
            ::pwrite(handle_, buffer_.data() + done, buffer_.size() - done, static_cast<off_t>(bufferStart_ + done));
        if (written < 0) {
            throw std::system_error(errno, std::generic_category(), "writing a backup");
        }
        done += static_cast<std::size_t>(written);
    }
    buffer_.clear();
}

void MediaFile::begin(BlockFields& fields) {
    constexpr std::uint8_t operatingSystem = 14, operatingSystemVersion = 1, wideTexts = 2;
    std::string& bytes = fields.bytes();
    const std::string_view type(bytes.data(), 4);
    const bool isOutsideSet = type == "TAPE" || type == "SSET" || type == "ESET" || type == "SFMB";
    const bool hasTexts = type == "TAPE" || type == "SSET" || type == "VOLB" || type == "MSCI" || type == "MSLS";
    bytes.resize(roundUp(bytes.size(), 4));
    fields.set(8, static_cast<std::uint16_t>(type == "SFMB" ? sectorSize_ : bytes.size()));
    fields.set(10, operatingSystem);
    fields.set(11, operatingSystemVersion);
    if (!isOutsideSet) {
        fields.set(20, (position_ - setStart_) / 1024);
        // Raised before it is stored: the first block after startSet gets 1, and rewriteAs needs
        // the number before the one wanted.
        fields.set(36, ++blockNumber_);
    }
    fields.set(48, hasTexts ? wideTexts : std::uint8_t{0});
    fields.set(50, std::uint16_t{0});
    // Covers the 52 fixed bytes and not the texts behind them; the fields above have to be set by
    // now.
    sealHeader(bytes.data(), blockHeaderSize);
    writeAt(position_, bytes);
    position_ += bytes.size();
}

// Moves past the header alone; the caller writes the data with writeAt and moves the position.
void MediaFile::streamHeader(std::string_view id, std::uint64_t length, std::uint16_t mediaAttributes) {
    writeAt(position_, streamHeaderBytes(id, length, mediaAttributes));
    position_ += streamHeaderSize;
}

void MediaFile::stream(std::string_view id, std::string_view data, std::uint16_t mediaAttributes) {
    streamHeader(id, data.size(), mediaAttributes);
    writeAt(position_, data);
    // The length in the header leaves out this padding. From position 100, five bytes of data end
    // at 127 and the next stream starts at 128.
    const std::uint64_t next = roundUp(position_ + data.size(), 4);
    writeAt(position_ + data.size(), std::string(next - position_ - data.size(), '\0'));
    position_ = next;
}

void MediaFile::alignNext() {
    constexpr std::uint16_t isFiller = 0x80;
    // Counts the filler's own header, the header of the next stream and its two bytes. From
    // position 1000 that is 1046, so the filler takes 490 bytes, the next header starts at 1512
    // and its data at 1536.
    const std::uint64_t earliest = position_ + streamHeaderSize + streamHeaderSize + fillerBeforePages;
    const std::uint64_t pages = roundUp(earliest, sectorSize_);
    stream("APAD", std::string(pages - earliest, '\0'), isFiller);
}

void MediaFile::end(std::uint32_t boundary) {
    // With the last filemark ending at 512 and the position at 1600, 1110 bytes round up to 2048,
    // so the next block starts at 2560 and the padding is 938 bytes long.
    const std::uint64_t next = afterFilemark_ + roundUp(position_ + streamHeaderSize - afterFilemark_, boundary);
    stream("SPAD", std::string(next - position_ - streamHeaderSize, '\0'));
}

void MediaFile::filemark() {
    BlockFields fields("SFMB", blockHeaderSize);
    // Done before begin, which then writes a whole sector; end counts its boundaries from behind
    // it.
    fields.bytes().resize(sectorSize_);
    begin(fields);
    afterFilemark_ = position_;
}

}  // namespace support
