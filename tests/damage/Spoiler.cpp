/*
 * Damages the bytes of a backup in ways drawn by chance and returns a text that says what was done
 * and where. spoil and spoilStarts work on one file alone, with sizes and places drawn by
 * pieceSize and place, or from lists. befall also mixes in bytes from another day's file. All of
 * them change the bytes they are given, so a caller that needs the original must keep a copy.
 */
#include "tests/damage/Spoiler.h"

#include <algorithm>
#include <iterator>

namespace damage {

namespace {

// The names below are found by the value of the deed and must stay in the same order; their number
// also limits the draw.
enum class Deed { Missing, Cut, Encrypted, EncryptedInTurns, Zeroed, Exchanged, Doubled };
constexpr const char* names[] = {"missing", "cut", "encrypted", "encrypted in turns", "zeroed", "exchanged", "doubled"};

constexpr std::size_t sizes[] = {1, 13, 512, 4096, 8192, 24576, 65536, 204800, 524288, 1 << 20, 2 << 20};

}  // namespace

// Units are counted from start_, not from the start of the file. With start_ 1000 and a unit of
// 512, offset 2100 becomes 1000 + 2 * 512 = 2024. Anything before start_ is moved up to it.
std::size_t Spoiler::aligned(std::size_t offset) const {
    return offset <= start_ ? start_ : start_ + (offset - start_) / unit_ * unit_;
}

std::size_t Spoiler::pieceSize(std::size_t limit) {
    const std::size_t size = std::min(sizes[below(std::size(sizes))], limit);
    // Rounded down to whole units, but never to none: with a unit of 4096, a size of 13 becomes
    // 4096, even where that is over the limit.
    return std::max(size / unit_, std::size_t{1}) * unit_;
}

// Prefers the places where damage hurts: the start, the end and the boundary between two sets. Two
// draws of six go to the boundary; where there is none, they fall through to any place.
std::size_t Spoiler::place(std::size_t size, std::size_t limit, std::size_t boundary) {
    switch (below(6)) {
        case 0:
            return 0;
        case 1:
            return limit - std::min(size, limit);
        case 2:
        case 3:
            if (boundary != 0) {
                // The piece begins at most its own size before the boundary, so it reaches over it
                // or touches it.
                return std::min(boundary - std::min(below(size + 1), boundary), limit);
            }
            [[fallthrough]];
        default:
            return below(limit);
    }
}

std::string Spoiler::spoil(std::string& bytes, std::size_t boundary) {
    const auto deed = static_cast<Deed>(below(std::size(names)));
    const std::size_t size = pieceSize(bytes.size() / 5 * 2);
    std::size_t at = place(size, bytes.size(), boundary);
    // Aligning can lead behind the end of a short file, so the cases below hold the place to the
    // file's size.
    at = unit_ == 1 ? at : aligned(at);
    const auto encrypt = [&](std::size_t begin) {
        for (std::size_t i = begin; i < std::min(begin + size, bytes.size()); ++i) {
            bytes[i] = static_cast<char>(chance_());
        }
    };
    std::string what = names[static_cast<std::size_t>(deed)];
    what += ' ' + std::to_string(size) + " at " + std::to_string(at);
    switch (deed) {
        case Deed::Missing:
            bytes.erase(std::min(at, bytes.size()), size);
            break;
        case Deed::Cut:
            // Between two sets nothing would be missing from the first.
            bytes.resize(std::min(at + (at == boundary ? 1 : 0), bytes.size()));
            break;
        case Deed::Encrypted:
            encrypt(at);
            break;
        case Deed::EncryptedInTurns:
            // The step is at least 8192: a size of 512 leaves 7680 bytes alone in each turn, while
            // 65536 changes with as many untouched bytes.
            for (; at < bytes.size(); at += 2 * std::max<std::size_t>(size, 4096)) {
                encrypt(at);
            }
            break;
        case Deed::Zeroed:
            std::fill_n(bytes.begin() + static_cast<std::ptrdiff_t>(std::min(at, bytes.size())),
                        std::min(size, bytes.size() - std::min(at, bytes.size())), '\0');
            break;
        case Deed::Exchanged: {
            std::size_t other = below(bytes.size());
            other = unit_ == 1 ? other : aligned(other);
            const auto [first, second] = std::minmax(at, other);
            // The pieces must not overlap. For places 100 and 130 and a size of 512 only 30 bytes
            // are exchanged, and for equal places none.
            const std::size_t length = std::min({size, second - first, bytes.size() - std::min(second, bytes.size())});
            std::swap_ranges(bytes.begin() + static_cast<std::ptrdiff_t>(first),
                             bytes.begin() + static_cast<std::ptrdiff_t>(first + length),
                             bytes.begin() + static_cast<std::ptrdiff_t>(second));
            what += " with " + std::to_string(other);
            break;
        }
        case Deed::Doubled:
            at = std::min(at, bytes.size());
            bytes.insert(at, bytes.substr(at, size));
            break;
    }
    return what;
}

std::string Spoiler::spoilStarts(std::string& bytes, std::size_t boundary) {
    // From the blocks that begin a backup up to a good part of its pages.
    constexpr std::size_t pieces[] = {4096, 8192, 24576, 65536, 204800, 524288, 1 << 20};
    // Half the boundary is the limit, so a piece beginning at most its size before the boundary
    // can't overlap the start. With a boundary of 100000, the size is at most 50000 and the place
    // at least 50000. The boundary must lie within the file.
    const std::size_t size = std::min(pieces[below(std::size(pieces))], boundary / 2);
    const std::size_t at = std::min(boundary - below(size + 1), bytes.size() - size);
    const auto start = bytes.begin();
    const auto piece = start + static_cast<std::ptrdiff_t>(at);
    const auto length = static_cast<std::ptrdiff_t>(size);
    const std::string where = std::to_string(size) + " at " + std::to_string(at);
    if (below(2) == 0) {
        std::swap_ranges(start, start + length, piece);
        return "exchanged the start with " + where;
    }
    const std::size_t zeroed = pieces[below(4)];
    bytes.erase(piece, piece + length);
    // Zeros end where the missing piece was, so what has moved up behind it stays whole.
    std::fill_n(bytes.begin(), std::min(zeroed, at), '\0');
    return "missing " + where + ", zeroed " + std::to_string(zeroed) + " at 0";
}

const char* Spoiler::nameOf(Mishap mishap) {
    // In the order of Mishap, whose value is the index.
    constexpr const char* all[] = {"old blocks", "old rest", "inserted", "repeated seam", "lost page", "cut"};
    return all[static_cast<std::size_t>(mishap)];
}

/// One that differs in the two, of the size that disks and copies have, or any.
std::string Spoiler::replaceBlock(std::string& bytes, const std::string& otherDay) {
    constexpr std::size_t blocks[] = {4096, 8192, 16384, 65536, 65536, 131072, 262144, 1 << 20};
    const std::size_t end = std::min(bytes.size(), otherDay.size());
    std::size_t size = 0, at = 0;
    for (int attempt = 0; attempt < 100; ++attempt) {
        size = std::min(blocks[below(std::size(blocks))], end);
        at = below(end - size + 1);
        if (below(4) != 0) {
            // Three draws of four begin at a multiple of the size, or of 65536 for larger blocks:
            // 4096 bytes drawn at 10000 go to 8192. Rounding down keeps the block within both
            // files.
            at = at / std::min<std::size_t>(size, 65536) * std::min<std::size_t>(size, 65536);
        }
        // Equal bytes would do no damage, so another place is drawn. After 100 attempts the last
        // one is used even if it changes nothing.
        if (bytes.compare(at, size, otherDay, at, size) != 0) {
            break;
        }
    }
    bytes.replace(at, size, otherDay, at, size);
    return std::to_string(size) + " at " + std::to_string(at);
}

std::string Spoiler::befall(Mishap mishap, std::string& bytes, const std::string& otherDay,
                            const std::vector<std::size_t>& catalogue) {
    constexpr std::size_t page = 8192, extent = 65536;
    // The catalogue must not be empty. Its first place serves as the start of the pages, and both
    // files must reach beyond it.
    const std::size_t first = catalogue.front();
    std::string what = nameOf(mishap);
    switch (mishap) {
        case Mishap::OldBlocks:
            // The division gives 1 only when 3 is drawn, so three draws of four replace a single
            // block and the others one to four.
            for (std::size_t blocks = 1 + below(4) / 3 * below(4); blocks > 0; --blocks) {
                what += ' ' + replaceBlock(bytes, otherDay);
            }
            return what;
        case Mishap::OldRest: {
            const std::size_t at = first + below(std::min(bytes.size(), otherDay.size()) - first);
            // The end comes from the other day as well, so the file takes on its length.
            bytes.replace(at, bytes.npos, otherDay, at, otherDay.npos);
            return what + " from " + std::to_string(at);
        }
        case Mishap::Inserted: {
            std::size_t at = first + below(bytes.size() - first - extent);
            // Two draws of three insert at a page's start, counted from the first place, so the
            // pages behind move by a whole extent and stay whole.
            at = below(3) == 0 ? at : first + (at - first) / page * page;
            const bool isZeros = below(2) == 0;
            bytes.insert(at, isZeros ? std::string(extent, '\0') : bytes.substr(at, extent));
            return what + (isZeros ? " zeros at " : " a copy at ") + std::to_string(at);
        }
        case Mishap::Seam: {
            const std::size_t at = first + page + below(bytes.size() - first - page);
            const std::size_t size = 1 + below(page - 1);
            // The last bytes before the seam come again, fewer than a page, so all that follows no
            // longer lies at page steps.
            bytes.insert(at, bytes.substr(at - size, size));
            return what + " of " + std::to_string(size) + " at " + std::to_string(at);
        }
        case Mishap::LostPage: {
            const std::size_t at = catalogue[below(catalogue.size())];
            const bool isZeros = below(2) == 0;
            std::generate_n(bytes.begin() + static_cast<std::ptrdiff_t>(at), page,
                            [&] { return isZeros ? '\0' : static_cast<char>(chance_()); });
            return what + " at " + std::to_string(at);
        }
        case Mishap::Cut:
            // Between three and nearly nine tenths remain: of 1000 bytes, 300 to 899.
            bytes.resize(bytes.size() / 10 * 3 + below(bytes.size() / 10 * 6));
            return what + " at " + std::to_string(bytes.size());
    }
    return what;
}

}  // namespace damage
