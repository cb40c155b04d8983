#include "engine/container/LandmarkSearch.h"

#include <algorithm>
#include <array>

#include "engine/container/BlockWalk.h"
#include "engine/container/ExtentMap.h"

namespace engine {

namespace {

/// Blocks, and the pages of a block's first stream, begin on a sector.
constexpr std::size_t sectorSize = 512;
constexpr std::size_t readAtOnce = 256 * 1024;
/// Unused pages hold any old content of the disk, bits of backups too: a landmark among pages counts only when they
/// don't go on within so many.
constexpr std::uint64_t pagesToGoOn = 16;
/// After so many places without a page, what follows is a find of its own.
constexpr std::uint64_t longestGap = 512;
constexpr std::uint32_t stride = 32;

constexpr PageId firstPage{1, 0};

/// Whether the page after this one is there as well. Where pages need not begin on a sector, much looks like one.
bool isFollowed(std::string_view page) {
    if (page.size() < pageSize + claimLength || page[pageSize] != page[0]) {
        return false;
    }
    const PageId id = claimedPage(page.data());
    return id && claimedPage(page.data() + pageSize) == PageId{id.file, id.page + 1};
}

}  // namespace

std::optional<Landmark> LandmarkSearch::from(std::uint64_t offset) {
    for (std::uint64_t at = offset; at < file_.size(); at += readAtOnce) {
        const std::optional<Landmark> found = within(at, readAtOnce);
        if (!found) {
            continue;
        }
        if (found->kind == Landmark::Kind::Pages) {
            return followPages(found->offset);
        }
        // The pages of later streams need not begin on a sector, but they end where the next stream begins.
        for (std::uint64_t page = offset + (found->offset - offset) % pageSize;
             found->kind == Landmark::Kind::Stream && page < found->offset; page += pageSize) {
            pulse_.beat();
            if (beginsPages(page)) {
                return followPages(page);
            }
        }
        return found;
    }
    return std::nullopt;
}

std::optional<Landmark> LandmarkSearch::within(std::uint64_t begin, std::size_t length) {
    pulse_.beat();
    buffer_.resize(length + pageSize + claimLength);
    const std::string_view bytes(buffer_.data(), file_.read(begin, buffer_.data(), buffer_.size()));
    if (BlockWalk::isStream(bytes)) {
        return Landmark{Landmark::Kind::Stream, begin};
    }
    std::optional<Landmark> found;
    std::size_t end = std::min(length, bytes.size());  // what comes later is of no interest
    const auto look = [&](Landmark::Kind kind, std::string_view sign, auto isIt) {
        const auto next = [&](std::size_t from) { return bytes.substr(0, end + sign.size() - 1).find(sign, from); };
        for (std::size_t at = next(0); at < end; at = next(at + 1)) {
            if (isIt(at)) {
                found = Landmark{kind, begin + at};
                end = at;
            }
        }
    };
    for (const std::string_view type : BlockWalk::blockTypes) {
        look(Landmark::Kind::Block, type, [&](std::size_t at) { return BlockWalk::isBlock(bytes.substr(at)); });
    }
    look(Landmark::Kind::Stream, "MQDA", [&](std::size_t at) { return BlockWalk::isStream(bytes.substr(at)); });
    look(Landmark::Kind::Pages, "\x01", [&](std::size_t at) {
        return (begin + at) % sectorSize == 0 ? bytes.size() - at >= claimLength && beginsPages(begin + at)
                                              : isFollowed(bytes.substr(at));
    });
    return found;
}

PageId LandmarkSearch::pageAt(std::uint64_t offset) const {
    std::array<char, claimLength> header{};
    if (offset + pageSize <= file_.size()) {
        file_.read(offset, header.data(), header.size());
    }
    return claimedPage(header.data());
}

/// One header may be chance; a second one nearby with the number that follows from it is not.
bool LandmarkSearch::beginsPages(std::uint64_t offset) const {
    const PageId first = pageAt(offset);
    for (std::uint32_t distance = 1; first && distance <= pagesPerExtent; ++distance) {
        if (pageAt(offset + distance * pageSize) == PageId{first.file, first.page + distance}) {
            return true;
        }
    }
    return false;
}

Landmark LandmarkSearch::followPages(std::uint64_t begin) {
    const PageId first = pageAt(begin);
    PageId last = first;
    std::uint64_t end = begin + pageSize;
    std::optional<Landmark> next;
    for (std::uint64_t at = end; at < file_.size(); at += pageSize) {
        pulse_.beat();
        // Mostly nothing is left out for a long way, and the pages between need no look.
        if (const PageId ahead{last.file, last.page + stride};
            at == end && last.page % pagesPerExtent == 0 && pageAt(at + (stride - 1) * pageSize) == ahead) {
            at += (stride - 1) * pageSize;
        }
        const PageId id = pageAt(at);
        const bool isInPlace = id && (id.page - first.page - (at - begin) / pageSize) % pagesPerExtent == 0;
        // Behind bytes that are missing or too many, anything stands where a page should say its number.
        const bool isNext = id == PageId{last.file, last.page + static_cast<std::uint32_t>((at - end) / pageSize) + 1};
        if (isInPlace && id != firstPage && (!next || id > last) && (isNext || beginsPages(at))) {
            last = id;
            end = at + pageSize;
            next.reset();
            continue;
        }
        if (!next) {
            next = within(at, pageSize);
        }
        if (next ? at >= next->offset + pagesToGoOn * pageSize : at >= end + longestGap * pageSize) {
            break;
        }
    }
    // Unused pages at the end belong to it, too.
    if (next && next->kind == Landmark::Kind::Stream && (next->offset - begin) % pageSize == 0) {
        end = next->offset;
    }
    return {Landmark::Kind::Pages, begin, end - begin};
}

}  // namespace engine
