#include "engine/container/LandmarkSearch.h"

#include <algorithm>
#include <array>

#include "engine/container/BlockWalk.h"
#include "engine/container/ExtentMap.h"
#include "engine/pages/PageStore.h"
#include "engine/records/PageFlaw.h"

namespace engine {

namespace {

/// Mostly the next landmark is near, or far away.
constexpr std::size_t firstRead = 4 * 1024, largestRead = 512 * 1024;
/// Unused pages hold any old content of the disk, bits of backups too: a landmark among pages counts only when they
/// don't go on within so many.
constexpr std::uint64_t pagesToGoOn = 16;
/// After so many places without a page, what follows is a find of its own.
constexpr std::uint64_t longestGap = 512;
constexpr std::uint32_t stride = 32;

/// Of pages, and of the names of blocks and streams: looking for these is faster than looking at each byte.
constexpr std::string_view firstBytes = "\x01TSVME";

/// One header may be chance; a second one nearby with the number that follows from it is not. Often it stands in the
/// next extent: small tables have one page in each.
template <typename PageAfter>
bool isFollowed(PageId first, const PageAfter& pageAfter) {
    for (std::uint32_t distance = 1; first && distance <= pagesPerExtent; ++distance) {
        if (pageAfter(distance) == PageId{first.file, first.page + distance}) {
            return true;
        }
    }
    return false;
}

}  // namespace

std::optional<Landmark> LandmarkSearch::from(std::uint64_t offset, std::uint64_t end) {
    std::size_t length = firstRead;
    end = std::min(end, file_.size());
    for (std::uint64_t at = offset; at < end; at += length, length = std::min(2 * length, largestRead)) {
        const std::optional<Landmark> found = within(at, length);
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

std::optional<Landmark> LandmarkSearch::resumedWithinLast(const Landmark& pages) {
    const std::uint64_t last = pages.offset + pages.length - pageSize;
    std::array<char, 2 * pageSize + claimLength> buffer;
    const std::string_view bytes(buffer.data(), file_.read(last, buffer.data(), buffer.size()));
    const PageId id = claimedPage(file_, last);
    if (!id || hasChecksum(bytes.data())) {
        return std::nullopt;
    }
    std::size_t again = 0;
    for (std::size_t at = 1; at + claimLength <= bytes.size(); ++at) {
        again = claimedPage(bytes.data() + at) == id ? at : again;
    }
    // What goes on and on with the same bytes is no page.
    const bool isWhole = again != 0 && again < pageSize && again + pageSize <= bytes.size();
    return isWhole ? std::optional(followPages(last + again)) : std::nullopt;
}

std::optional<Landmark> LandmarkSearch::within(std::uint64_t begin, std::size_t length) {
    pulse_.beat();
    buffer_.resize(length + extentSize + claimLength);
    const std::string_view bytes(buffer_.data(), file_.read(begin, buffer_.data(), buffer_.size()));
    if (BlockWalk::isStream(bytes)) {
        return Landmark{Landmark::Kind::Stream, begin};
    }
    const auto claimed = [&](std::size_t at) {
        return at + claimLength <= bytes.size() ? claimedPage(bytes.data() + at) : PageId{};
    };
    const auto kindAt = [&](std::size_t at) -> std::optional<Landmark::Kind> {
        const std::string_view rest = bytes.substr(at);
        if (rest[0] == 1) {
            constexpr char typesEnd = 20;  // of pages: to sum up whatever follows a 1 would take long
            const PageId id = claimed(at);
            const auto pageAfter = [&](std::uint32_t distance) { return claimed(at + distance * pageSize); };
            const bool isPage =
                isFollowed(id, pageAfter) || (id && rest[1] > 0 && rest[1] < typesEnd && isGuarded(begin + at, id));
            return isPage ? std::optional(Landmark::Kind::Pages) : std::nullopt;
        }
        if (BlockWalk::isBlock(rest)) {
            return Landmark::Kind::Block;
        }
        return rest.starts_with("MQDA") && BlockWalk::isStream(rest) ? std::optional(Landmark::Kind::Stream)
                                                                     : std::nullopt;
    };
    std::optional<Landmark> found;
    std::size_t end = std::min(length, bytes.size());  // what comes later is of no interest
    for (const char first : firstBytes) {
        for (std::size_t at = bytes.substr(0, end).find(first); at < end;
             at = bytes.substr(0, end).find(first, at + 1)) {
            if (const auto kind = kindAt(at)) {
                found = Landmark{*kind, begin + at};
                end = at;
            }
        }
    }
    return found;
}

bool LandmarkSearch::beginsPages(std::uint64_t offset) const {
    const PageId id = claimedPage(file_, offset);
    const auto pageAfter = [&](std::uint32_t distance) { return claimedPage(file_, offset + distance * pageSize); };
    return isFollowed(id, pageAfter) || isGuarded(offset, id);
}

/// Whether the page's own sum bears it out: a table of one page may be all that an extent has.
bool LandmarkSearch::isGuarded(std::uint64_t offset, PageId id) const {
    std::array<char, pageSize> page;
    return id && file_.read(offset, page.data(), page.size()) == page.size() && hasChecksum(page.data()) &&
           PageStore::check(page.data(), id);
}

Landmark LandmarkSearch::followPages(std::uint64_t begin) {
    const PageId first = claimedPage(file_, begin);
    PageId last = first;
    std::uint64_t end = begin + pageSize;
    std::optional<Landmark> next;
    std::uint64_t searched = end;  // up to there, nothing but `next` was found
    for (std::uint64_t at = end; at < file_.size(); at += pageSize) {
        pulse_.beat();
        // Mostly nothing is left out for a long way, and the pages between need no look.
        if (const PageId ahead{last.file, last.page + stride};
            at == end && last.page % pagesPerExtent == 0 && claimedPage(file_, at + (stride - 1) * pageSize) == ahead) {
            at += (stride - 1) * pageSize;
            last = ahead;
            end = at + pageSize;
            continue;
        }
        const PageId id = claimedPage(file_, at);
        const bool isInPlace = id && (id.page - first.page - (at - begin) / pageSize) % pagesPerExtent == 0;
        // Behind bytes that are missing or too many, anything stands where a page should say its number.
        const bool isNext = id == PageId{last.file, last.page + static_cast<std::uint32_t>((at - end) / pageSize) + 1};
        // Behind another landmark, lower ones are what a newer server repeats, or the next backup's.
        if (isInPlace && (!next || at < next->offset || id > last) && (isNext || beginsPages(at))) {
            last = id;
            end = at + pageSize;
            searched = next ? at : searched;
            next.reset();
            continue;
        }
        if (!next && at >= searched) {
            next = within(at, extentSize);
            searched = at + extentSize;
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
