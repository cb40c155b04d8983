#include "engine/container/FoundPages.h"

#include <algorithm>
#include <array>

#include "engine/pages/PageStore.h"
#include "engine/records/Record.h"
#include "engine/values/Unicode.h"

namespace engine {

namespace {

using namespace std::string_view_literals;

constexpr std::uint64_t samples = 64;
constexpr std::uint32_t repeatedExtents = 2;  // at least, by newer servers

/// Right behind each other, but for a page that was cut in two.
bool areNeighbours(const PageRun& before, const PageRun& next) {
    return next.offset <= before.offset + before.length + 2 * pageSize;
}

/// The last extent of a set before one of its pieces, or one that may follow. Small pieces may tell of none. One of the
/// last two may be another backup's, or was put there from elsewhere: the end that `next` goes on from counts.
std::optional<ExtentId> lastExtent(const InputFile& file, std::span<const PageRun> pieces, ExtentId next) {
    constexpr std::size_t mostPieces = 16;
    std::optional<ExtentId> last;
    for (std::size_t back = 1; back <= std::min(pieces.size(), mostPieces); ++back) {
        const auto end = ExtentMap(file, {pieces[pieces.size() - back]}).probeEnd();
        if (!end) {
            continue;
        }
        if (last) {
            const bool isNearer = end->first <= next && (*last > next || end->first > *last);
            return isNearer ? end->first : *last;
        }
        last = end->first;
    }
    return last;
}

bool goesOn(const ExtentMap& next, ExtentId first, ExtentId last) {
    return first > last || (first == last && next.beginsInsideExtent());
}

/// How the extents of a piece differ from those with the same numbers that stand before it.
struct Comparison {
    int same = 0;
    int changed = 0;  // while the backup ran
    int foreign = 0;  // of another time or owner
    int alone = 0;    // none of that number stands before
};

/// Counts pages.
Comparison compareExtents(const ExtentMap& next, std::uint64_t position, const ExtentMap& before,
                          std::uint64_t formerPosition, LogPosition firstCheckpoint) {
    constexpr std::size_t owner = 24, ownerLength = 4;
    Comparison pages;
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        std::array<char, claimLength> header;
        std::array<char, claimLength> former;
        next.readPage(position, place, header.data(), header.size());
        before.readPage(formerPosition, place, former.data(), former.size());
        if (!claimedPage(header.data()) || claimedPage(header.data()) != claimedPage(former.data())) {
            continue;
        }
        const LogPosition change = lastChangeOf(header.data());
        // What was changed before it was copied stands there twice alike.
        const bool isNewer = change > lastChangeOf(former.data()) || (firstCheckpoint && header == former);
        const bool isChange = isNewer && change > firstCheckpoint &&
                              std::equal(&header[owner], &header[owner + ownerLength], &former[owner]);
        ++(isChange ? pages.changed : header == former ? pages.same : pages.foreign);
    }
    return pages;
}

Comparison compare(const ExtentMap& next, const ExtentMap& before, LogPosition firstCheckpoint) {
    Comparison extents;
    for (std::uint64_t position = 0; position < next.length(); position += next.length() / samples + 1) {
        const auto found = next.probe(position);
        const auto old = found ? before.find(found->first) : std::nullopt;
        extents.alone += found && !old;
        // The first two are repeated whether they have changed or not.
        if (!old || found->first < ExtentId{1, repeatedExtents}) {
            continue;
        }
        const Comparison pages = compareExtents(next, found->position, before, *old, firstCheckpoint);
        extents.same += pages.same != 0 && pages.changed + pages.foreign == 0;
        extents.changed += pages.changed != 0 && pages.foreign == 0;
        extents.foreign += pages.foreign != 0;
    }
    return extents;
}

namespace boot {  // the page in which a database tells of itself
constexpr PageId id{1, 9};
constexpr std::size_t version = 100, name = 148, nameLength = 256, checkpoint = 444;
}  // namespace boot

/// Nothing when it is destroyed.
std::optional<std::string> bootPageOf(const ExtentMap& map) {
    std::string page(pageSize, '\0');
    const auto position = map.find(ExtentId::of(boot::id));
    if (!position) {
        return std::nullopt;
    }
    map.readPage(*position, boot::id.page % pagesPerExtent, page.data());
    return PageStore::check(page.data(), boot::id) ? std::optional(page) : std::nullopt;
}

bool areOfOtherDatabases(const ExtentMap& next, const ExtentMap& before) {
    const auto one = bootPageOf(next);
    const auto other = one ? bootPageOf(before) : std::nullopt;
    return other && one->compare(boot::name, boot::nameLength, *other, boot::name, boot::nameLength) != 0;
}

/// Whether a set's blocks tell of this database at this time. It takes a checkpoint first, which the blocks name, and
/// may take another before its own page is copied. Older ones name the same one behind the pages.
bool isDescribedBy(const BackupSet& set, std::string_view page) {
    const LogPosition checkpoint = logPositionAt(page, boot::checkpoint);
    const bool isLater = set.lateChanges.end && checkpoint > set.lateChanges.end;
    const bool isNamedTwice = set.databaseVersion != 0 && set.databaseVersion < firstVersionWithRepeats;
    const LogPosition first = std::max(set.firstCheckpoint, isNamedTwice ? set.lateChanges.begin : LogPosition{});
    return checkpoint >= first && !isLater &&
           (set.databaseVersion == 0 || set.databaseVersion == numberAt<std::uint16_t>(page, boot::version));
}

/// Of a piece with lower extents than the one before it, or one behind repeated extents.
Sequel sequelFromBelow(const InputFile& file, const BackupSet& set, const PageRun& next, const ExtentMap& here,
                       ExtentId first) {
    const auto firstRepeat = std::ranges::find(set.pages, true, &PageRun::isRepeat);
    const ExtentMap before(file, {set.pages.begin(), firstRepeat});
    if (areOfOtherDatabases(here, before)) {
        return Sequel::Another;
    }
    const Comparison extents = compare(here, before, set.firstCheckpoint);
    if (extents.foreign > extents.same + extents.changed) {
        return Sequel::Another;
    }
    const bool mayRepeat = set.databaseVersion == 0 || set.databaseVersion >= firstVersionWithRepeats;
    const bool areNear = areNeighbours(set.pages.back(), next);
    constexpr int rarely = 8;  // unused pages hold old content
    const bool isHardlyForeign = extents.changed >= rarely * extents.foreign;
    if (extents.same + extents.changed + extents.foreign <= extents.alone) {
        // They stand right behind all others. Farther away are those of a backup that has lost its own.
        const bool areInPlace = announcedBytes(set) == 0 || next.offset <= endOfPages(set) + extentSize;
        const bool areFirst = first < ExtentId{1, repeatedExtents} && areInPlace &&
                              (next.length <= repeatedExtents * extentSize || (areNear && isHardlyForeign));
        return mayRepeat && areFirst           ? Sequel::Repeats
               : next.offset < endOfPages(set) ? Sequel::Strays
                                               : Sequel::Another;
    }
    if (mayRepeat && extents.changed > extents.same && isHardlyForeign) {
        return Sequel::Repeats;
    }
    // The file has these twice, as after a download that was resumed at the wrong place. Of the next day's backup most
    // are the same, but not all.
    const bool areTwice = extents.changed + extents.foreign == 0 && areNear;
    return !areTwice ? Sequel::Another : firstRepeat == set.pages.end() ? Sequel::GoesOn : Sequel::Strays;
}

}  // namespace

std::uint64_t announcedBytes(const BackupSet& set) {
    std::uint64_t pages = 0;
    for (const DatabaseFile& file : set.files) {
        pages += file.isLog ? 0 : file.pages;
    }
    return pages * pageSize;
}

std::uint64_t bytesOf(std::span<const PageRun> pieces) {
    std::uint64_t bytes = 0;
    for (const PageRun& piece : pieces) {
        bytes += piece.length;
    }
    return bytes;
}

std::uint64_t endOfPages(const BackupSet& set) {
    if (set.pages.empty()) {
        return 0;
    }
    const std::uint64_t end = set.pages.back().offset + set.pages.back().length;
    const std::uint64_t there = bytesOf(set.pages);
    const std::uint64_t announced = announcedBytes(set);
    if (there >= announced) {
        return end;
    }
    // Padding may stand behind each data file, and isn't announced.
    constexpr std::uint64_t mostPadding = 16 * extentSize;
    const auto files = static_cast<std::uint64_t>(std::ranges::count(set.files, false, &DatabaseFile::isLog));
    const std::uint64_t all = announced + (files - 1) * mostPadding;
    return std::max(set.pages.front().offset + all, end + (all - there));
}

Sequel sequelWithin(const InputFile& file, const BackupSet& set, const PageRun& next) {
    const ExtentMap here(file, {next});
    const auto first = here.probe(0);
    const auto last = first ? lastExtent(file, set.pages, first->first) : std::nullopt;
    return !last || goesOn(here, first->first, *last) ? Sequel::GoesOn : Sequel::Repeats;
}

Sequel sequelBehindDamage(const InputFile& file, const BackupSet& set, const PageRun& next) {
    const ExtentMap here(file, {next});
    const auto first = here.probe(0);
    if (!first || set.pages.empty()) {
        return Sequel::GoesOn;
    }
    if (areLater(file, next, set.lastChange)) {
        return Sequel::Another;
    }
    const auto last = lastExtent(file, set.pages, first->first);
    // A page or two may stand there twice.
    const bool isFurther =
        !last || goesOn(here, first->first, *last) || (first->first == *last && areNeighbours(set.pages.back(), next));
    if (!isFurther || std::ranges::count(set.pages, true, &PageRun::isRepeat) != 0) {
        const Sequel sequel = sequelFromBelow(file, set, next, here, first->first);
        return sequel == Sequel::Repeats && isFurther ? Sequel::GoesOn : sequel;
    }
    const PageRun& before = set.pages.back();
    if (next.offset < endOfPages(set) || (areNeighbours(before, next) && last && first->first <= last->plus(1))) {
        return Sequel::GoesOn;
    }
    if (!last || announcedBytes(set) != 0) {
        return Sequel::Another;
    }
    // What was destroyed between them still takes its room, and no more than that.
    const std::uint64_t room = std::uint64_t{first->first.number - last->number} * extentSize;
    const bool isInPlace = first->first.file != last->file || next.offset <= before.offset + before.length + room;
    return isInPlace ? Sequel::GoesOn : Sequel::Another;
}

std::optional<std::uint32_t> distanceBehind(const InputFile& file, const BackupSet& set, const PageRun& next) {
    constexpr std::uint32_t mostLeftOut = 4;  // a few extents may not be in use
    const auto first = ExtentMap(file, {next}).probe(0);
    const auto last = first ? lastExtent(file, set.pages, first->first) : std::nullopt;
    const bool isNear = last && first->first >= *last && first->first <= last->plus(mostLeftOut);
    return isNear ? std::optional(first->first.number - last->number) : std::nullopt;
}

bool areLater(const InputFile& file, const PageRun& pages, LogPosition lastChange) {
    std::uint64_t later = 0;
    std::uint64_t known = 0;
    const std::uint64_t count = lastChange ? pages.length / pageSize : 0;
    for (std::uint64_t page = 0; page < count; page += count / samples + 1) {
        std::array<char, claimLength> header{};
        file.read(pages.offset + page * pageSize, header.data(), header.size());
        known += claimedPage(header.data()) ? 1 : 0;
        later += claimedPage(header.data()) && lastChangeOf(header.data()) > lastChange ? 1 : 0;
    }
    return 2 * later > known;
}

bool hasExtentsTwice(const InputFile& file, const BackupSet& set) {
    const std::vector<PageRun> pieces(set.pages.begin(), std::ranges::find(set.pages, true, &PageRun::isRepeat));
    const ExtentMap map(file, pieces);
    std::optional<ExtentRun> former;
    for (std::uint64_t position = 0; position < map.length(); position += map.length() / samples + 1) {
        const auto found = map.probe(position);
        // Extents may be left out between two of them, so there are never more than their numbers say. But one that
        // damage parts takes two places.
        if (found && former && found->first.file == former->first.file &&
            found->first.number + pieces.size() <= former->first.number + (found->position - former->position)) {
            return true;
        }
        former = found ? found : former;
    }
    return false;
}

void readBootPage(const InputFile& file, BackupSet& set) {
    if (set.pages.empty() || (!set.lacksBlocks && !set.databaseName.empty() && set.firstCheckpoint)) {
        return;
    }
    // Damage may part it from the first pages. What newer servers repeat tells of a later time.
    std::optional<std::string> page;
    for (auto piece = set.pages.begin(); !page && piece != set.pages.end() && !piece->isRepeat; ++piece) {
        page = bootPageOf(ExtentMap(file, {*piece}));
    }
    if (!page) {
        return;
    }
    set.isMixed = set.isMixed || (set.lacksBlocks && !isDescribedBy(set, *page));
    if (set.databaseName.empty()) {
        set.databaseName = fromStored(std::string_view(*page).substr(boot::name, boot::nameLength));
        set.databaseName.erase(set.databaseName.find_last_not_of(u"\x2020 \0"sv) + 1);  // filled up with these
    }
    if (!set.firstCheckpoint) {
        set.firstCheckpoint = logPositionAt(*page, boot::checkpoint);
    }
}

LogPosition lastCheckpointOf(const ExtentMap& map) {
    const auto page = bootPageOf(map);
    return page ? logPositionAt(*page, boot::checkpoint) : LogPosition{};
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

bool endsInLine(const InputFile& file, const PageRun& pages) {
    constexpr std::uint64_t tail = 8;
    const ExtentMap map(file, {pages});
    return map.probe(map.length() - std::min(map.length(), tail)).has_value();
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
