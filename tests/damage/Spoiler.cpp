#include "tests/damage/Spoiler.h"

#include <algorithm>
#include <iterator>

namespace damage {

namespace {

enum class Deed { Missing, Cut, Encrypted, EncryptedInTurns, Zeroed, Exchanged, Doubled };
constexpr const char* names[] = {"missing", "cut", "encrypted", "encrypted in turns", "zeroed", "exchanged", "doubled"};

constexpr std::size_t sizes[] = {1, 13, 512, 4096, 8192, 24576, 65536, 204800, 524288, 1 << 20, 2 << 20};

}  // namespace

std::size_t Spoiler::aligned(std::size_t offset) const {
    return offset <= start_ ? start_ : start_ + (offset - start_) / unit_ * unit_;
}

std::size_t Spoiler::pieceSize(std::size_t limit) {
    const std::size_t size = std::min(sizes[below(std::size(sizes))], limit);
    return std::max(size / unit_, std::size_t{1}) * unit_;
}

std::size_t Spoiler::place(std::size_t size, std::size_t limit, std::size_t boundary) {
    switch (below(6)) {
        case 0:
            return 0;
        case 1:
            return limit - std::min(size, limit);
        case 2:
        case 3:
            if (boundary != 0) {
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
    std::fill_n(bytes.begin(), std::min(zeroed, at), '\0');
    return "missing " + where + ", zeroed " + std::to_string(zeroed) + " at 0";
}

}  // namespace damage
