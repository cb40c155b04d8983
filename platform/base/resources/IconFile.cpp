/*
 * Picks one PNG picture out of an icon or cursor container, and builds such containers from
 * pictures. Both ways share one layout: a file header, a directory entry for each picture, then
 * the PNG data that the entries point to by offset and size. Reading takes a picture's size from
 * its PNG header, not from its directory entry. The picture found is a view into the caller's
 * data, which must outlive it.
 */
#include "platform/base/resources/IconFile.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace {

struct FileHeader {
    std::uint16_t reserved;
    std::uint16_t kind;
    std::uint16_t count;
};
constexpr std::uint16_t kIcon = 1;
constexpr std::uint16_t kCursor = 2;

/// Only cursors have a hotspot; in icons its place holds planes and colour depth.
struct DirectoryEntry {
    std::uint8_t width;  ///< 0 for 256
    std::uint8_t height;
    std::uint8_t colors;
    std::uint8_t reserved;
    std::uint16_t hotspotX;
    std::uint16_t hotspotY;
    std::uint32_t size;
    std::uint32_t offset;
};
static_assert(sizeof(FileHeader) == 6 && sizeof(DirectoryEntry) == 16);

// Copies the record out, since its place in the data need not be aligned. The offset is checked
// first, so that the subtraction cannot wrap below zero.
template <class Record>
std::optional<Record> ReadAt(std::span<const std::byte> data, std::size_t offset) {
    if (offset > data.size() || data.size() - offset < sizeof(Record)) {
        return std::nullopt;
    }
    Record record;
    std::memcpy(&record, data.data() + offset, sizeof record);
    return record;
}

int ReadBigEndian(std::span<const std::byte, 4> bytes) {
    std::uint32_t value = 0;
    for (const std::byte byte : bytes) {
        // The first byte is the highest: 0, 0, 1, 0 gives 256.
        value = value << 8 | std::to_integer<std::uint32_t>(byte);
    }
    return static_cast<int>(value);
}

}  // namespace

std::optional<PictureSize> GetPngSize(std::span<const std::byte> png) {
    // The header chunk must come first, so width and height lie at bytes 16 and 20.
    constexpr unsigned char kStart[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n', 0, 0, 0, 13, 'I', 'H', 'D', 'R'};
    if (png.size() < sizeof kStart + 8 || std::memcmp(png.data(), kStart, sizeof kStart) != 0) {
        return std::nullopt;
    }
    return PictureSize{ReadBigEndian(png.subspan<sizeof kStart, 4>()),
                       ReadBigEndian(png.subspan<sizeof kStart + 4, 4>())};
}

std::optional<IconPicture> FindIconPicture(std::span<const std::byte> data, int width) {
    const auto header = ReadAt<FileHeader>(data, 0);
    if (!header || header->reserved != 0 || (header->kind != kIcon && header->kind != kCursor)) {
        return std::nullopt;
    }
    std::optional<IconPicture> best;
    for (std::size_t i = 0; i < header->count; ++i) {
        const auto entry = ReadAt<DirectoryEntry>(data, sizeof(FileHeader) + i * sizeof(DirectoryEntry));
        if (!entry || entry->offset > data.size() || entry->size > data.size() - entry->offset) {
            // A picture found before a damaged entry still counts.
            break;
        }
        const std::span<const std::byte> png = data.subspan(entry->offset, entry->size);
        const std::optional<PictureSize> size = GetPngSize(png);
        if (!size) {
            continue;
        }
        // Below the wanted width a wider picture wins; from there on, only a narrower one that
        // still suffices. For 32 with pictures of 16, 48, 32 and 64, the best goes from 16 to 48
        // to 32 and stays. Of equal widths the first is kept.
        const bool better = !best || (best->width < width ? size->width > best->width
                                                          : size->width >= width && size->width < best->width);
        if (better) {
            best = IconPicture{png, size->width, size->height};
            if (header->kind == kCursor) {
                best->hotspotX = entry->hotspotX;
                best->hotspotY = entry->hotspotY;
            }
        }
    }
    return best;
}

std::vector<std::byte> PackIcon(std::span<const IconPicture> pictures, bool isCursor) {
    constexpr std::uint16_t kPlanes = 1;
    constexpr std::uint16_t kBitsPerPixel = 32;
    const FileHeader header{0, isCursor ? kCursor : kIcon, static_cast<std::uint16_t>(pictures.size())};
    // `place` walks the directory while `end` walks the picture data. Two pictures of 100 and 200
    // bytes get the offsets 38 and 138, and the whole has 338 bytes.
    std::size_t place = sizeof header;
    std::size_t end = sizeof header + pictures.size() * sizeof(DirectoryEntry);
    std::vector<std::byte> data(end);
    std::memcpy(data.data(), &header, sizeof header);
    for (const IconPicture& picture : pictures) {
        DirectoryEntry entry{};
        // A width of 256 becomes 0 here, as the directory wants it.
        entry.width = static_cast<std::uint8_t>(picture.width);
        entry.height = static_cast<std::uint8_t>(picture.height);
        entry.hotspotX = isCursor ? static_cast<std::uint16_t>(picture.hotspotX) : kPlanes;
        entry.hotspotY = isCursor ? static_cast<std::uint16_t>(picture.hotspotY) : kBitsPerPixel;
        entry.size = static_cast<std::uint32_t>(picture.png.size());
        entry.offset = static_cast<std::uint32_t>(end);
        std::memcpy(data.data() + place, &entry, sizeof entry);
        data.insert(data.end(), picture.png.begin(), picture.png.end());
        place += sizeof entry;
        end += picture.png.size();
    }
    return data;
}
