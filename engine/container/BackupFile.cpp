#include "engine/container/BackupFile.h"

#include <algorithm>
#include <optional>
#include <string_view>

#include "engine/Errors.h"
#include "engine/Pulse.h"
#include "engine/container/InputFile.h"
#include "engine/pages/PageId.h"
#include "engine/records/Record.h"
#include "engine/values/Unicode.h"

namespace engine {

namespace {

constexpr std::size_t blockHeaderLength = 52;
constexpr std::size_t streamHeaderLength = 22;
constexpr std::size_t mostSets = 0xFFFF;              // their numbers have no room for more
constexpr std::size_t configurationLimit = 64 << 20;  // thousands of database files fit in a tenth of it

std::uint8_t byteAt(std::string_view bytes, std::size_t offset) {
    return numberAt<std::uint8_t>(bytes, offset);
}

/// A text given as a pair (length, offset), the offset counted from the start of `bytes`.
std::string_view textAt(std::string_view bytes, std::size_t offset) {
    const auto length = numberAt<std::uint16_t>(bytes, offset);
    const auto start = numberAt<std::uint16_t>(bytes, offset + 2);
    return start <= bytes.size() ? bytes.substr(start, length) : std::string_view{};
}

/// 40 bits, most significant first: year 14, month 4, day 5, hour 5, minute 6, second 6.
DateTime dateAt(std::string_view bytes, std::size_t offset) {
    std::uint64_t bits = 0;
    for (std::size_t i = 0; i < 5; ++i) {
        bits = bits << 8 | byteAt(bytes, offset + i);
    }
    const auto field = [bits](int shift, int width) { return static_cast<int>(bits >> shift & ((1 << width) - 1)); };
    return {field(26, 14), field(22, 4), field(17, 5), field(12, 5), field(6, 6), field(0, 6)};
}

Guid guidAt(std::string_view bytes, std::size_t offset) {
    Guid guid{};
    if (offset + guid.size() <= bytes.size()) {
        std::memcpy(guid.data(), bytes.data() + offset, guid.size());
    }
    return guid;
}

/// Headers are written so that all their words together give 0.
bool isWhole(std::string_view header) {
    std::uint16_t sum = 0;
    for (std::size_t i = 0; i < header.size(); i += 2) {
        sum ^= numberAt<std::uint16_t>(header, i);
    }
    return sum == 0;
}

SetKind kindOf(char letter) {
    switch (letter) {
        case 'D':
            return SetKind::Full;
        case 'I':
            return SetKind::Differential;
        case 'L':
            return SetKind::Log;
        case 'F':
            return SetKind::File;
        case 'G':
            return SetKind::FileDifferential;
        case 'P':
            return SetKind::Partial;
        case 'Q':
            return SetKind::PartialDifferential;
        default:
            return SetKind::Unknown;
    }
}

void readDatabaseRecord(std::string_view record, BackupSet& set) {
    constexpr std::uint32_t copyOnlyFlag = 0x400;
    constexpr std::uint32_t utf8Flag = 0x4000000;  // of the default collation
    set.isCopyOnly = numberAt<std::uint32_t>(record, 8) & copyOnlyFlag;
    set.serverVersion = {byteAt(record, 27), byteAt(record, 26), numberAt<std::uint16_t>(record, 24)};
    set.kind = kindOf(static_cast<char>(byteAt(record, 87)));
    set.databaseVersion = numberAt<std::uint16_t>(record, 94);
    set.databaseName = fromStored(textAt(record, 104));
    set.serverName = fromStored(textAt(record, 108));
    set.localeId = numberAt<std::uint32_t>(record, 116);
    set.usesUtf8 = (numberAt<std::uint32_t>(record, 216) & utf8Flag) != 0;
    set.base = guidAt(record, 200);
}

DatabaseFile fileOf(std::string_view record) {
    const auto filegroup = numberAt<std::uint32_t>(record, 36);
    return {.id = static_cast<std::uint16_t>(numberAt<std::uint32_t>(record, 20)),
            .isLog = filegroup == 0,  // the only files without one
            .filegroup = filegroup,
            .pages = numberAt<std::uint32_t>(record, 24),
            .size = numberAt<std::uint64_t>(record, 40),
            .logicalName = fromStored(textAt(record, 48)),
            .physicalName = fromStored(textAt(record, 52))};
}

/// The configuration stream: a chain of records, each with its id and the length that leads to the next.
void readConfiguration(std::string_view bytes, BackupSet& set) {
    const std::size_t start = bytes.find("SCIN");
    if (start == std::string_view::npos) {
        return;
    }
    bytes.remove_prefix(start);
    set.files.clear();
    while (bytes.size() >= 8) {
        const std::string_view id = bytes.substr(0, 4);
        const std::size_t length = numberAt<std::uint32_t>(bytes, 4);
        if (length < 8 || length > bytes.size()) {
            return;
        }
        const std::string_view record = bytes.substr(0, length);
        if (id == "SCIN") {
            readDatabaseRecord(record, set);
        } else if (id == "SFIN") {
            set.files.push_back(fileOf(record));
        }
        bytes.remove_prefix(length);
    }
}

BackupSet startOfSet(std::string_view block) {
    BackupSet set;
    set.number = numberAt<std::uint16_t>(block, 62);
    set.name = fromStored(textAt(block, 64));
    set.description = fromStored(textAt(block, 68));
    set.date = dateAt(block, 88);
    set.isPasswordProtected = numberAt<std::uint16_t>(block, 56) != 0 || numberAt<std::uint16_t>(block, 72) != 0;
    set.id = guidAt(block, 100);
    return set;
}

/// Steps from block to block. Stops at the first header that is not whole, and where the file ends.
class Walk {
public:
    Walk(const InputFile& file, Progress* progress) : file_(file), pulse_(progress) {}

    bool nextBlock() {
        block_ = read(next_, blockHeaderLength);
        if (block_.size() < blockHeaderLength || !isWhole(block_)) {
            return false;
        }
        const std::size_t length = numberAt<std::uint16_t>(block_, 8);
        if (length < blockHeaderLength) {
            return false;
        }
        block_ = read(next_, length);
        next_ += length;
        hasStreams_ = type() != "SFMB";
        return block_.size() == length;
    }

    std::string_view block() const { return block_; }
    std::string_view type() const { return std::string_view(block_).substr(0, 4); }

    struct Stream {
        std::string id;
        std::uint64_t offset = 0;  // of its data
        std::uint64_t length = 0;  // as announced
        std::uint64_t there = 0;   // as far as the file goes
    };

    /// The next stream of the block. Nothing after the last one, or when the chain is broken: see `isBroken`.
    std::optional<Stream> nextStream() {
        if (!hasStreams_) {
            return std::nullopt;
        }
        const std::string header = read(next_, streamHeaderLength);
        if (header.size() < streamHeaderLength || !isWhole(header)) {
            return broken();
        }
        Stream stream{header.substr(0, 4), next_ + streamHeaderLength, numberAt<std::uint64_t>(header, 8), 0};
        stream.there = std::min(stream.length, file_.size() - stream.offset);
        isBroken_ = stream.there < stream.length;
        hasStreams_ = !isBroken_ && stream.id != "SPAD";
        next_ = (stream.offset + stream.there + 3) & ~std::uint64_t{3};
        return stream;
    }

    bool isBroken() const { return isBroken_; }

    std::string read(std::uint64_t offset, std::uint64_t length) {
        pulse_.beat();
        std::string bytes(static_cast<std::size_t>(length), '\0');
        bytes.resize(file_.read(offset, bytes.data(), bytes.size()));
        return bytes;
    }

private:
    std::optional<Stream> broken() {
        isBroken_ = true;
        return std::nullopt;
    }

    const InputFile& file_;
    Pulse pulse_;
    std::string block_;
    std::uint64_t next_ = 0;
    bool hasStreams_ = false;
    bool isBroken_ = false;
};

/// Refuses what is known not to be readable, in words that help.
void checkStart(std::string_view start) {
    if (start.starts_with("TAPE")) {
        return;
    }
    if (start.starts_with("MSSQLBAK")) {
        throw Refused(
            "This backup is compressed or encrypted and can't be read. Use a backup made without compression.");
    }
    if (start.starts_with(std::string_view("\x01\x0f", 2))) {
        throw Refused(
            "This is a database file, not a backup of one. Use a backup of the database, usually a file ending in "
            ".bak.");
    }
    throw Refused("This is not a SQL Server backup file, or its beginning is damaged.");
}

}  // namespace

BackupFile::BackupFile(const std::filesystem::path& path, Progress* progress) : path_(path) {
    const InputFile file(path);
    Walk walk(file, progress);
    checkStart(walk.read(0, 8));
    bool inSet = false;
    while (walk.nextBlock()) {
        if (walk.type() == "SSET") {
            if (sets_.size() == mostSets) {
                return;
            }
            sets_.push_back(startOfSet(walk.block()));
            inSet = true;
        } else if (walk.type() == "ESET" && inSet) {
            sets_.back().isComplete = true;
            inSet = false;
        }
        while (const auto stream = walk.nextStream()) {
            if (stream->id == "RAID") {
                const std::string family = walk.read(stream->offset, std::min<std::uint64_t>(stream->there, 32));
                stripes_ = std::max<int>(1, numberAt<std::uint16_t>(family, 20));
                stripe_ = std::max<int>(1, numberAt<std::uint16_t>(family, 24));
            } else if (stream->id == "MQCI" && inSet && sets_.back().files.empty()) {
                // The same configuration stands at the end of the set again, for when the first is damaged.
                readConfiguration(walk.read(stream->offset, std::min<std::uint64_t>(stream->there, configurationLimit)),
                                  sets_.back());
            } else if (stream->id == "MQDA" && inSet && stream->there >= pageSize) {
                // What is not a whole page is filler and stands in front. Where the file is cut, the announced length
                // still tells how much that is.
                const std::uint64_t filler = stream->length % pageSize;
                const std::uint64_t length = (stream->there - filler) / pageSize * pageSize;
                sets_.back().pages.push_back({stream->offset + filler, length});
            }
        }
        if (walk.isBroken()) {
            return;
        }
    }
}

}  // namespace engine
