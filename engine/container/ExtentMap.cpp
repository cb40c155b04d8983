#include "engine/container/ExtentMap.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <limits>
#include <mutex>
#include <string_view>

#include "engine/Pulse.h"
#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr ExtentId lowest{0, 0};
constexpr ExtentId highest{std::numeric_limits<std::uint16_t>::max(), std::numeric_limits<std::uint32_t>::max()};
/// Fillers and destroyed extents tell no number: so many in a row are stepped over in search of one that does.
constexpr std::uint64_t unknownLimit = 64;

const ExtentRun* runWith(const std::vector<ExtentRun>& runs, ExtentId extent) {
    const auto after = std::ranges::upper_bound(runs, extent, {}, &ExtentRun::first);
    return after != runs.begin() && std::prev(after)->contains(extent) ? &*std::prev(after) : nullptr;
}

/// The place among eight of a piece's first page. A few pages confirm the expected one; another one needs many, since
/// destroyed pages may hold the content of others.
unsigned firstPlace(const InputFile& file, const PageRun& piece, unsigned expected) {
    constexpr unsigned confirming = 4;
    constexpr unsigned convincing = 32;
    std::array<unsigned, pagesPerExtent> votes{};
    const std::uint64_t pages = std::min(piece.length / pageSize, unknownLimit * pagesPerExtent);
    for (std::uint32_t i = 0; i < pages; ++i) {
        std::array<char, claimLength> header{};
        file.read(piece.offset + i * std::uint64_t{pageSize}, header.data(), header.size());
        if (const PageId id = claimedPage(header.data())) {
            const unsigned place = (id.page - i) % pagesPerExtent;
            if (++votes[place] == (place == expected ? confirming : convincing)) {
                return place;
            }
        }
    }
    const auto most = std::ranges::max_element(votes);
    return *most == votes[expected] ? expected : static_cast<unsigned>(most - votes.begin());
}

}  // namespace

PageId claimedPage(const char* header) {
    const std::string_view bytes(header, claimLength);
    return bytes[0] == 1 && bytes[1] != 0 ? pageIdAt(bytes, 32) : PageId{};
}

LogPosition lastChangeOf(const char* header) {
    constexpr std::size_t changeOffset = 40;
    return logPositionAt({header, claimLength}, changeOffset);
}

std::optional<ExtentId> claimedExtent(const char* header, unsigned place) {
    const PageId id = claimedPage(header);
    return id && id.page % pagesPerExtent == place ? std::optional(ExtentId::of(id)) : std::nullopt;
}

std::optional<ExtentId> mostClaimed(std::span<const ExtentId> claims) {
    const auto best =
        std::ranges::max_element(claims, {}, [claims](ExtentId claim) { return std::ranges::count(claims, claim); });
    return best == claims.end() ? std::nullopt : std::optional(*best);
}

ExtentMap::ExtentMap(const InputFile& file, const std::vector<PageRun>& pieces, Progress* progress,
                     LogPosition lastChange)
    : file_(file), lastChange_(lastChange) {
    Pulse pulse(progress);
    for (const PageRun& piece : pieces) {
        pulse.beat();
        const unsigned expected = pages_ % pagesPerExtent;
        const unsigned place = firstPlace(file, piece, expected);
        const std::uint64_t first = place == expected ? pages_ : length() * pagesPerExtent + place;
        pieces_.push_back({piece.offset, first, piece.length / pageSize});
        pages_ = first + pieces_.back().pages;
    }
}

bool ExtentMap::isForeign(const char* header) const {
    return lastChange_ && claimedPage(header) && lastChangeOf(header) > lastChange_;
}

void ExtentMap::readPage(std::uint64_t position, unsigned place, char* buffer, std::size_t length) const {
    const std::uint64_t page = position * pagesPerExtent + place;
    const auto next = std::ranges::upper_bound(pieces_, page, {}, &Piece::firstPage);
    std::size_t done = 0;
    if (next != pieces_.begin() && page < std::prev(next)->end()) {
        done = file_.read(std::prev(next)->offsetOf(page), buffer, length);
        done = done >= claimLength && isForeign(buffer) ? 0 : done;
    }
    std::memset(buffer + done, 0, length - done);
}

void ExtentMap::read(std::uint64_t position, std::uint32_t count, char* buffer) const {
    std::uint64_t page = position * pagesPerExtent;
    const std::uint64_t end = page + std::uint64_t{count} * pagesPerExtent;
    while (page < end) {
        const auto next = std::ranges::upper_bound(pieces_, page, {}, &Piece::firstPage);
        const bool isThere = next != pieces_.begin() && page < std::prev(next)->end();
        const std::uint64_t change = isThere ? std::prev(next)->end() : next != pieces_.end() ? next->firstPage : end;
        const std::size_t length = (std::min(change, end) - page) * pageSize;
        const std::size_t done = isThere ? file_.read(std::prev(next)->offsetOf(page), buffer, length) : 0;
        std::memset(buffer + done, 0, length - done);
        for (std::size_t at = 0; lastChange_ && at < length; at += pageSize) {
            if (isForeign(buffer + at)) {
                std::memset(buffer + at, 0, pageSize);
            }
        }
        buffer += length;
        page = std::min(change, end);
    }
}

/// Asks the pages of an extent for its number. Unused ones may hold old content of anywhere, so only answers within
/// the bounds count, and the most frequent of them.
std::optional<ExtentId> ExtentMap::identify(std::uint64_t position, ExtentId low, ExtentId high) const {
    std::array<ExtentId, pagesPerExtent> claims;
    std::size_t count = 0;
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        std::array<char, claimLength> header;
        readPage(position, place, header.data(), header.size());
        const auto claim = claimedExtent(header.data(), place);
        if (!claim || *claim < low || *claim >= high) {
            continue;
        }
        claims[count++] = *claim;
        if (count == 2 && claims[0] == claims[1]) {
            return claim;
        }
    }
    return mostClaimed(std::span(claims).first(count));
}

std::optional<ExtentRun> ExtentMap::probe(std::uint64_t position) const {
    const std::uint64_t end = std::min(length(), position + unknownLimit);
    for (; position < end; ++position) {
        if (const auto extent = identify(position, lowest, highest)) {
            return ExtentRun{*extent, 1, position};
        }
    }
    return std::nullopt;
}

std::optional<ExtentRun> ExtentMap::probeEnd() const {
    std::optional<ExtentRun> end;
    for (std::uint64_t back = 1; !end && back < 2 * length(); back *= 2) {
        end = probe(length() - std::min(back, length()));
    }
    return end;
}

std::optional<std::uint64_t> ExtentMap::find(ExtentId extent) const {
    {
        const std::shared_lock lock(mutex_);
        if (const ExtentRun* run = runWith(runs_, extent)) {
            return run->position + (extent.number - run->first.number);
        }
        if (isSettled_) {
            return std::nullopt;
        }
    }
    const std::unique_lock lock(mutex_);
    return search(extent);
}

bool ExtentMap::isPadding(std::uint64_t position) const {
    constexpr char paddingType = 101;
    std::array<char, claimLength> header;
    readPage(position, 0, header.data(), header.size());
    return header[0] == 1 && header[1] == paddingType;
}

bool ExtentMap::mayHide(ExtentId extent) const {
    if (find(extent)) {
        return false;
    }
    std::uint64_t begin = 0;
    std::uint64_t end = length();
    {
        const std::shared_lock lock(mutex_);
        if (hidesAnywhere_) {
            return *hidesAnywhere_;
        }
        // Every place between its neighbours was looked at in vain.
        const auto after = std::ranges::upper_bound(runs_, extent, {}, &ExtentRun::first);
        end = after != runs_.end() ? after->position : end;
        begin = after != runs_.begin() ? std::prev(after)->position + std::prev(after)->count : begin;
    }
    return hasUnknown(begin, end);
}

/// Whether anything but a few fillers lies there.
bool ExtentMap::hasUnknown(std::uint64_t begin, std::uint64_t end) const {
    const std::uint64_t last = std::min(end, begin + unknownLimit);
    while (begin < last && isPadding(begin)) {
        ++begin;
    }
    return begin < end;
}

/// The same of all places that none of these runs has.
bool ExtentMap::hasUnknownBetween(std::vector<ExtentRun> runs) const {
    std::ranges::sort(runs, {}, &ExtentRun::position);
    std::uint64_t end = 0;
    for (const ExtentRun& run : runs) {
        if (hasUnknown(end, run.position)) {
            return true;
        }
        end = std::max(end, run.position + run.count);
    }
    return hasUnknown(end, length());
}

bool ExtentMap::isInOrderAround(ExtentId extent) const {
    constexpr std::uint64_t samples = 64, neighbours = 32;
    std::uint64_t place = length();
    {
        const std::shared_lock lock(mutex_);
        if (isSettled_) {
            return true;
        }
        const auto after = std::ranges::upper_bound(runs_, extent, {}, &ExtentRun::first);
        place = after != runs_.end() ? after->position : place;
        if (place == orderedPlace_) {
            return true;
        }
    }
    const auto ascend = [this](std::uint64_t begin, std::uint64_t end, std::uint64_t step) {
        std::optional<ExtentId> last;
        for (std::uint64_t position = begin; position < end; position += step) {
            const auto found = identify(position, lowest, highest);
            if (found && last && *found <= *last) {
                return false;
            }
            last = found ? found : last;
        }
        return true;
    };
    if (!ascend(0, length(), length() / samples + 1) ||
        !ascend(place - std::min(place, neighbours), std::min(length(), place + neighbours), 1)) {
        return false;
    }
    const std::unique_lock lock(mutex_);
    orderedPlace_ = place;
    return true;
}

bool ExtentMap::isHeldByAnother(ExtentId extent, std::uint64_t position) const {
    {
        const std::shared_lock lock(mutex_);
        if (isSettled_) {
            return false;
        }
    }
    const std::vector<ExtentId> claims = claimsAt(position);
    return !claims.empty() && std::ranges::count(claims, extent) == 0;
}

std::vector<ExtentId> ExtentMap::claimsAt(std::uint64_t position) const {
    std::vector<ExtentId> claims;
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        std::array<char, claimLength> header;
        readPage(position, place, header.data(), header.size());
        if (const auto claim = claimedExtent(header.data(), place)) {
            claims.push_back(*claim);
        }
    }
    return claims;
}

std::optional<std::uint64_t> ExtentMap::search(ExtentId extent) const {
    const auto after = std::ranges::upper_bound(runs_, extent, {}, &ExtentRun::first);
    // The extent lies at a position from `begin` to before `end`; these hold numbers from `low` to before `high`.
    std::uint64_t begin = 0;
    std::uint64_t end = length();
    ExtentId low = lowest;
    ExtentId high = highest;
    if (after != runs_.begin()) {
        const ExtentRun& before = *std::prev(after);
        if (before.contains(extent)) {
            return before.position + (extent.number - before.first.number);
        }
        begin = before.position + before.count;
        low = before.first.plus(before.count);
    }
    if (after != runs_.end()) {
        end = after->position;
        high = after->first;
    }
    bool isFirstGuess = true;
    while (begin < end) {
        // Nothing left out between `low` and the extent: that is where it lies at the latest, and mostly does.
        const std::uint64_t latest = low.file == extent.file ? begin + (extent.number - low.number) : end - 1;
        const std::uint64_t guess = isFirstGuess ? std::min(latest, end - 1) : begin + (end - begin) / 2;
        isFirstGuess = false;
        std::uint64_t position = guess;
        std::optional<ExtentId> found;
        while (position < std::min(end, guess + unknownLimit) && !(found = identify(position, low, high))) {
            ++position;
        }
        if (!found) {
            end = guess;
            continue;
        }
        learn(*found, position);
        if (*found == extent) {
            return position;
        }
        if (*found < extent) {
            begin = position + 1;
            low = found->plus(1);
            isFirstGuess = position == guess && guess != latest;
        } else {
            end = guess;
            high = *found;
        }
        if (const ExtentRun* run = runWith(runs_, extent)) {
            return run->position + (extent.number - run->first.number);
        }
    }
    return std::nullopt;
}

void ExtentMap::learn(ExtentId extent, std::uint64_t position) const {
    auto run = runs_.insert(std::ranges::upper_bound(runs_, extent, {}, &ExtentRun::first), {extent, 1, position});
    // Two runs as far apart in the file as in the database have everything between them.
    const auto join = [this](auto first) {
        const auto second = std::next(first);
        if (first->first.file != second->first.file ||
            second->first.number - first->first.number != second->position - first->position) {
            return false;
        }
        first->count = second->first.number - first->first.number + second->count;
        runs_.erase(second);
        return true;
    };
    if (std::next(run) != runs_.end()) {
        join(run);
    }
    if (run != runs_.begin()) {
        join(std::prev(run));
    }
}

std::optional<std::uint64_t> ExtentMap::findOther(ExtentId extent) const {
    const std::shared_lock lock(mutex_);
    const ExtentRun* const run = runWith(others_, extent);
    return run != nullptr ? std::optional(run->position + (extent.number - run->first.number)) : std::nullopt;
}

bool ExtentMap::hasOtherTimes() const {
    constexpr std::size_t mostRuns = 4096, mostExtents = 64;  // of each run
    std::vector<ExtentRun> byPosition = runs_;
    std::ranges::sort(byPosition, {}, &ExtentRun::position);
    for (std::size_t i = 0; i < std::min(others_.size(), mostRuns); ++i) {
        const ExtentRun& run = others_[i];
        for (std::uint32_t extent = 0; extent < run.count; extent += run.count / mostExtents + 1) {
            const auto position = find(run.first.plus(extent));
            if (position && !holdsOwnPage(byPosition, run.position + extent) &&
                areOfOtherTimes(*position, run.position + extent)) {
                return true;
            }
        }
    }
    return false;
}

/// Whether an extent has a page of its own at its place. Then all others there are old content of unused pages.
bool ExtentMap::holdsOwnPage(std::span<const ExtentRun> byPosition, std::uint64_t position) const {
    const auto next = std::ranges::upper_bound(byPosition, position, {}, &ExtentRun::position);
    if (next == byPosition.begin() || position >= std::prev(next)->position + std::prev(next)->count) {
        return false;
    }
    const ExtentRun& run = *std::prev(next);
    const ExtentId own = run.first.plus(static_cast<std::uint32_t>(position - run.position));
    return identify(position, own, own.plus(1)).has_value();
}

/// Whether any page was changed between these two copies of an extent.
bool ExtentMap::areOfOtherTimes(std::uint64_t position, std::uint64_t otherPosition) const {
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        std::array<char, claimLength> one;
        std::array<char, claimLength> other;
        readPage(position, place, one.data(), one.size());
        readPage(otherPosition, place, other.data(), other.size());
        if (claimedPage(one.data()) && claimedPage(one.data()) == claimedPage(other.data()) &&
            lastChangeOf(one.data()) != lastChangeOf(other.data())) {
            return true;
        }
    }
    return false;
}

void ExtentMap::settle(std::vector<ExtentRun> runs, std::vector<ExtentRun> others) {
    std::optional<bool> hidesAnywhere;
    if (!std::ranges::is_sorted(runs, {}, &ExtentRun::position)) {
        std::vector<ExtentRun> all = runs;
        all.insert(all.end(), others.begin(), others.end());
        hidesAnywhere = hasUnknownBetween(std::move(all));
    }
    const std::unique_lock lock(mutex_);
    runs_ = std::move(runs);
    others_ = std::move(others);
    hidesAnywhere_ = hidesAnywhere;
    isSettled_ = true;
}

}  // namespace engine
