#include "engine/container/FoundPages.h"

#include <algorithm>
#include <array>

#include "engine/pages/PageStore.h"

namespace engine {

namespace {

/// Whether `next` begins with pages that stand in the piece right before it as well, byte by byte: the file has these
/// twice, as after a download that was resumed at the wrong place. A few pages are the same in every database.
bool repeats(const InputFile& file, const PageRun& before, const PageRun& next) {
    const ExtentMap there(file, {before});
    const ExtentMap here(file, {next});
    const std::optional<ExtentRun> first = here.probe(0);
    const auto position = first ? there.find(first->first) : std::nullopt;
    if (!position || next.offset > before.offset + before.length + 2 * pageSize) {
        return false;
    }
    std::array<char, pageSize> one;
    std::array<char, pageSize> other;
    int same = 0;
    int different = 0;
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        here.readPage(first->position, place, one.data());
        there.readPage(*position, place, other.data());
        if (claimedPage(one.data()) && claimedPage(other.data())) {
            ++(one == other ? same : different);
        }
    }
    return same > different;
}

/// Those to which more pages are compared.
std::span<const PageRun> lastOf(std::span<const PageRun> pieces) {
    return pieces.last(std::min<std::size_t>(pieces.size(), 2));
}

}  // namespace

bool repeatsFirstExtents(const PageRun& piece, ExtentId first) {
    constexpr std::uint32_t repeatedExtents = 2;
    return piece.length <= repeatedExtents * extentSize && first < ExtentId{1, repeatedExtents};
}

std::optional<std::uint32_t> distanceBehind(const InputFile& file, std::span<const PageRun> before,
                                            const PageRun& next) {
    constexpr std::uint32_t mostLeftOut = 4;  // a few extents may not be in use
    std::optional<std::uint32_t> least;
    const auto first = ExtentMap(file, {next}).probe(0);
    for (const PageRun& piece : lastOf(before)) {
        const auto last = ExtentMap(file, {piece}).probeEnd();
        if (first && last && first->first >= last->first && first->first <= last->first.plus(mostLeftOut)) {
            const std::uint32_t distance = first->first.number - last->first.number;
            least = std::min(least.value_or(distance), distance);
        }
    }
    return least;
}

bool beginsAnotherSet(const InputFile& file, std::span<const PageRun> before, const PageRun& next) {
    const auto first = ExtentMap(file, {next}).probe(0);
    if (!first || repeatsFirstExtents(next, first->first)) {
        return false;
    }
    const bool isLower = std::ranges::any_of(lastOf(before), [&](const PageRun& piece) {
        const auto last = ExtentMap(file, {piece}).probeEnd();
        return last && first->first < last->first;
    });
    return isLower && !repeats(file, before.back(), next);
}

bool liesAsInDatabaseFile(const InputFile& file, const PageRun& pages) {
    const auto isAtItsNumber = [&file](std::uint64_t offset) {
        std::array<char, claimLength> header{};
        file.read(offset, header.data(), header.size());
        const PageId id = claimedPage(header.data());
        return id && id.page * std::uint64_t{pageSize} == offset;
    };
    return isAtItsNumber(pages.offset) && isAtItsNumber(pages.offset + pages.length - pageSize);
}

bool leavesOutExtents(const InputFile& file, const PageRun& pages) {
    constexpr PageId mapId{1, 2};  // a bit for each extent of the first 4 GB; set = free
    constexpr std::size_t recordHead = 4;
    constexpr std::uint64_t probes = 32;
    constexpr int convincing = 2;  // one extent may be taken for another by old content in its unused pages

    const ExtentMap map(file, {pages});
    std::array<char, pageSize> page;
    map.readPage(0, mapId.page, page.data());
    if (!PageStore::check(page.data(), mapId) || PageHeader(page.data()).type != PageType::FreeExtents) {
        return false;
    }
    const std::string_view record = recordAt(page.data(), 1);
    const std::string_view bits = record.substr(std::min(recordHead, record.size()));
    int early = 0;
    std::uint64_t missing = 0;
    std::uint64_t surplus = 0;
    for (std::uint64_t position = 0; position < map.length(); position += map.length() / probes + 1) {
        const auto found = map.probe(position);
        if (!found || found->first.file != mapId.file || found->first.number / 8 >= bits.size()) {
            continue;
        }
        std::uint64_t usedBefore = 0;
        for (std::uint32_t extent = 0; extent < found->first.number; ++extent) {
            usedBefore += (bits[extent / 8] >> extent % 8 & 1) == 0;
        }
        if (found->position < usedBefore) {
            ++early;
            missing += usedBefore - found->position;
        } else {
            surplus += found->position - usedBefore;
        }
    }
    // In another order than the usual one as many come too late as come too early.
    return early >= convincing && missing / 2 > surplus;
}

}  // namespace engine
