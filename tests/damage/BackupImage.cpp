/*
 * Makes a backup in memory into another one, such as that of the next day, by overwriting single
 * fields in its bytes. The constructor keeps the bytes and the runs of pages within them; later
 * steps reach pages through these runs, and the blocks around them by their four letters. A
 * changed page has to be sealed again, which forEachPage does after each piece of work. passDay
 * and follow first settle which pages are new, then let beginDay move dates and log places on, and
 * tellChanged write the map of changed extents. Only changeMeanwhile and append make the bytes
 * longer, and both bring the runs up to date.
 */
#include "tests/damage/BackupImage.h"

#include <algorithm>
#include <cctype>
#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <string_view>

#include "engine/container/ExtentMap.h"
#include "engine/pages/PageStore.h"
#include "engine/records/Record.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/MediaFile.h"

namespace damage {

namespace {

using engine::extentSize;
using engine::pageSize;
using support::get;
using support::put;

constexpr std::size_t flagsAt = 4, lastChangeAt = 40;  // in a page's header
// The mask covers both bits of the protection, so that an old kind is cleared before the
// checksum's bit is set or left out.
constexpr std::uint16_t protectionFlags = 0x300, checksumFlag = 0x200;
constexpr std::size_t streamHeaderSize = 22, streamLengthAt = 8;

/// Places of the log in a database's configuration: the first, the last, and the checkpoint.
constexpr std::size_t logPlaces[] = {32, 42, 52};
// A place takes ten bytes. Only its first four, the part of the log, are counted on from day to
// day; the former backup's place is copied whole.
constexpr std::size_t endAt = 42, checkpointAt = 52, formerBackupAt = 62, placeSize = 10;
constexpr std::size_t pagesOfFileAt = 24;      // in the record of a data file
constexpr std::size_t checkpointOfBoot = 444;  // in the page in which a database tells of itself
constexpr std::size_t bootPage = 9;
constexpr std::size_t startDateAt = 77, setNumberAt = 62, setDateAt = 88, setIdAt = 100;
constexpr std::size_t volumeDateAt = 68, dateLength = 5;
constexpr std::size_t endNumberAt = 78, endDateAt = 80;
constexpr std::uint32_t partsOfDay = 20;  // of the log

/// Year, month and day take the first 14, 4 and 5 bits of a date. Each month has 28 days here.
void nextDay(char* date) {
    // The three bytes are read with the highest first. Their 24 bits hold 23 of the date, and the
    // lowest bit belongs to what follows, so it is kept as it was.
    std::uint32_t bits = 0;
    for (int i = 0; i < 3; ++i) {
        bits = bits << 8 | static_cast<std::uint8_t>(date[i]);
    }
    std::uint32_t year = bits >> 10, month = bits >> 6 & 15, day = bits >> 1 & 31;
    // 28 December gives day 29, so the day becomes 1, the year grows by 12 / 12 = 1 and the month
    // is 12 % 12 + 1 = 1. For 28 June 6 / 12 adds nothing and the month becomes 7. A 30th or 31st
    // also goes to the first of the next month.
    if (++day > 28) {
        day = 1;
        year += month / 12;
        month = month % 12 + 1;
    }
    bits = year << 10 | month << 6 | day << 1 | (bits & 1);
    for (int i = 2; i >= 0; --i, bits >>= 8) {
        date[i] = static_cast<char>(bits);
    }
}

/// Changes the last letter of a row's last text, if it has one.
bool changeText(char* page, std::uint16_t slot) {
    // An empty slot, a broken or deleted row and one without variable columns are left alone.
    const std::string_view bytes = engine::recordAt(page, slot);
    const engine::Record record(bytes);
    if (bytes.empty() || !record.isSound() || !record.isLive() || record.variableCount() == 0) {
        return false;
    }
    const engine::Record::Variable text = record.variable(record.variableCount());
    const auto isLetter = [](char one) { return std::isalpha(static_cast<unsigned char>(one)) != 0; };
    // At least a third of the bytes must be letters, else the column may hold numbers or binary
    // data. Four letters in twelve bytes are enough, in fourteen they are not. The limit is low
    // enough for texts of two bytes a character, where every other byte may be zero.
    if (text.isOutside || text.bytes.size() < 4 ||
        std::ranges::count_if(text.bytes, isLetter) * 3 < std::ssize(text.bytes)) {
        return false;
    }
    const auto last = std::ranges::find_if(text.bytes.rbegin(), text.bytes.rend(), isLetter);
    // The record only gives a view for reading, so the distance from the page's start leads to the
    // same byte for writing. One letter replaces another: a becomes b, z becomes y. The row keeps
    // its length, and nothing else in the page has to move.
    char& letter = page[&*last - page];
    letter = letter == 'z' ? 'y' : static_cast<char>(letter == 'Z' ? 'Y' : letter + 1);
    return true;
}

/// Changes every third row. False when none has a text.
bool changeRows(char* page) {
    bool isChanged = false;
    for (std::uint16_t slot = 0; slot < engine::PageHeader(page).slots; slot += 3) {
        // The call stands before the old result on purpose: the other way round, the first success
        // would keep all later rows from being changed.
        isChanged = changeText(page, slot) || isChanged;
    }
    return isChanged;
}

// Rows of users' tables only: changes in system tables would alter what the database says of
// itself.
bool isUserData(const char* page) {
    const engine::PageHeader header(page);
    return header.type == engine::PageType::Data && header.level == 0 &&
           support::Damage::isRowPage(support::Damage::describe(page));
}

/// Pages that change with every backup.
bool isServersOwn(engine::PageType type) {
    return type == engine::PageType::Boot || type == engine::PageType::FileHeader ||
           type == engine::PageType::ChangedMap;
}

}  // namespace

BackupImage::BackupImage(const std::filesystem::path& file, bool hasSums) : hasSums_(hasSums) {
    std::ifstream in(file, std::ios::binary);
    bytes_.assign(std::istreambuf_iterator<char>(in), {});
    const engine::BackupFile backup(file);
    for (const engine::BackupSet& set : backup.sets()) {
        pages_.insert(pages_.end(), set.pages.begin(), set.pages.end());
    }
    // All that lies before this block belongs to the file and not to a set; append leaves that
    // part out.
    firstSet_ = bytes_.find("SSET");
    for (const engine::PageRun& run : pages_) {
        for (std::uint64_t at = run.offset; at < run.offset + run.length; at += pageSize) {
            char* const page = bytes_.data() + at;
            const engine::PageId id = engine::claimedPage(page);
            // A page is taken only if its number fits its position within the extent. The sixth
            // page of an extent in a run must have a number that leaves 5 when divided by the
            // pages of an extent. Whatever else lies in the run keeps its bytes.
            if (!id || id.page % engine::pagesPerExtent != (at - run.offset) / pageSize % engine::pagesPerExtent ||
                !engine::PageStore::check(page, id)) {
                continue;
            }
            const std::uint16_t flags = get<std::uint16_t>(page + flagsAt) & ~protectionFlags;
            // The flags must be in place before the page is sealed.
            put<std::uint16_t>(page + flagsAt, static_cast<std::uint16_t>(flags | (hasSums ? checksumFlag : 0)));
            support::sealPage(page);
        }
    }
}

// Pages that don't pass the check are passed over. The page is sealed after the work even if that
// only reads, which is why methods such as extents are not const. Work gets a pointer into the
// bytes, so it must not make them longer or shorter.
void BackupImage::forEachPage(const std::function<void(char* page)>& work) {
    for (const engine::PageRun& run : pages_) {
        for (std::uint64_t at = run.offset; at < run.offset + run.length; at += pageSize) {
            char* const page = bytes_.data() + at;
            const engine::PageId id = engine::claimedPage(page);
            if (id && engine::PageStore::check(page, id)) {
                work(page);
                support::sealPage(page);
            }
        }
    }
}

void BackupImage::forEachConfiguration(const std::function<void(char* record)>& work) {
    // The search goes on one byte behind the last find, so that the configurations of all sets are
    // met, in the order of the file.
    for (std::size_t at = bytes_.find("SCIN"); at != bytes_.npos; at = bytes_.find("SCIN", at + 1)) {
        work(bytes_.data() + at);
    }
}

/// The next full backup names the one before it, and has dates and places of the log of its own.
void BackupImage::beginDay() {
    // Copied before the loop, which moves this very checkpoint on. With one set it becomes the
    // former backup's place: a checkpoint in part 35 is named as the former one, while the new one
    // is in part 55.
    const std::string former = bytes_.substr(bytes_.find("SCIN") + checkpointAt, placeSize);
    forEachConfiguration([&](char* record) {
        if (hasOneSet()) {
            std::ranges::copy(former, record + formerBackupAt);
        }
        for (const std::size_t place : logPlaces) {
            const auto part = get<std::uint32_t>(record + place);
            // A zero stands for no place and must remain zero.
            put<std::uint32_t>(record + place, part == 0 ? 0 : part + partsOfDay);
        }
        nextDay(record + startDateAt);
    });
    forEachPage([&](char* page) {
        if (engine::PageHeader(page).type == engine::PageType::Boot) {
            put<std::uint32_t>(page + checkpointOfBoot, get<std::uint32_t>(page + checkpointOfBoot) + partsOfDay);
        }
    });
    for (std::size_t at = firstSet_; at != bytes_.npos; at = bytes_.find("SSET", at + 1)) {
        const char* const date = bytes_.data() + at + setDateAt;
        char* const ofVolume = bytes_.data() + bytes_.find("VOLB", at) + volumeDateAt;
        // The dates are compared before the set's own is moved on; afterwards they would differ in
        // every case, and the volume would stay a day behind.
        if (std::equal(date, date + dateLength, ofVolume)) {  // not all tools write it there, too
            nextDay(ofVolume);
        }
        nextDay(bytes_.data() + at + setDateAt);
        bytes_[at + setIdAt] = static_cast<char>(bytes_[at + setIdAt] + 1);
    }
    for (std::size_t at = bytes_.find("ESET", firstSet_); at != bytes_.npos; at = bytes_.find("ESET", at + 1)) {
        nextDay(bytes_.data() + at + endDateAt);
    }
}

/// The server's map of the extents that were changed since the last full backup. It is begun anew with this one: only
/// what had still to be written then is in it.
void BackupImage::tellChanged(const std::set<engine::ExtentId>& extents) {
    forEachPage([&](char* page) {
        const std::string_view bits = engine::extentBits(page);
        if (engine::PageHeader(page).type != engine::PageType::ChangedMap || bits.empty()) {
            return;
        }
        // The bits are a view into this page. Their distance from its start gives the same place
        // for writing.
        char* const first = page + (bits.data() - page);
        std::fill_n(first, bits.size(), '\0');
        const engine::ExtentId own = engine::ExtentId::of(engine::claimedPage(page));
        for (const engine::ExtentId extent : extents) {
            // Only extents with even numbers are marked, as those still to be written; odd ones
            // count as done. An extent must also be of the map's file and within the range of this
            // map.
            if (extent.number % 2 == 0 && extent.file == own.file &&
                extent.number / engine::extentsPerMap == own.number / engine::extentsPerMap) {
                const std::uint32_t bit = extent.number % engine::extentsPerMap;
                // The lowest bit of a byte comes first: bit 10 is in byte 1 with the value 4.
                first[bit / 8] = static_cast<char>(first[bit / 8] | 1 << bit % 8);
            }
        }
    });
}

void BackupImage::passDay() {
    std::uint32_t evening = 0;
    std::set<engine::ExtentId> changed;
    // This pass has to end before the next begins, because the new place must lie behind the
    // latest change in the whole backup. If that is in part 47, all pages changed now get 48.
    forEachPage([&](char* page) { evening = std::max(evening, get<std::uint32_t>(page + lastChangeAt)); });
    forEachPage([&](char* page) {
        const engine::PageHeader header(page);
        const engine::PageId id = engine::claimedPage(page);
        // The server's own pages count as changed without a change of rows. Of the users' pages,
        // those whose number is divisible by three stay as they were, so that old and new pages
        // lie side by side.
        if (isServersOwn(header.type) || (isUserData(page) && id.page % 3 != 0 && changeRows(page))) {
            put<std::uint32_t>(page + lastChangeAt, evening + 1);
            changed.insert(engine::ExtentId::of(id));
        }
    });
    beginDay();
    if (hasOneSet()) {
        tellChanged(changed);  // else it would be the changes of all
    }
}

// Compares this backup with the former one page by page. Both must tell of the same database, as
// pages are matched by their numbers.
void BackupImage::follow(const BackupImage& former) {
    constexpr std::size_t sumAt = 60, sumSize = 4;
    const auto contentOf = [](const char* page) {
        std::string content(page, pageSize);
        // The place of the last change and the checksum differ even where the rows are the same,
        // so both are blanked before comparing.
        content.replace(lastChangeAt, placeSize, placeSize, '\0');
        return content.replace(sumAt, sumSize, sumSize, '\0');
    };
    std::map<engine::PageId, const char*> before;
    for (const engine::PageRun& run : former.pages_) {
        for (std::uint64_t at = run.offset; at < run.offset + run.length; at += pageSize) {
            // Where a page comes twice in the former backup, the later one counts.
            before[engine::claimedPage(former.bytes_.data() + at)] = former.bytes_.data() + at;
        }
    }
    std::set<engine::ExtentId> changed;
    day_ = former.day_ + 1;
    forEachPage([&](char* page) {
        const engine::PageId id = engine::claimedPage(page);
        const auto old = before.find(id);
        if (old != before.end() && !isServersOwn(engine::PageHeader(page).type) &&
            contentOf(old->second) == contentOf(page)) {
            // The whole place is taken over, not just its first part, so that an unchanged page is
            // exactly as old as in the former backup.
            std::copy_n(old->second + lastChangeAt, placeSize, page + lastChangeAt);
        } else {
            // Moves the change as far as the rounds of beginDay below move the log: on day 2 both
            // go 40 parts on.
            put<std::uint32_t>(page + lastChangeAt, get<std::uint32_t>(page + lastChangeAt) + day_ * partsOfDay);
            changed.insert(engine::ExtentId::of(id));
        }
    });
    // Each round starts from the result of the one before. With one set, the last round thus names
    // a former backup that is one day older than this one.
    for (std::uint32_t day = 0; day < day_; ++day) {
        beginDay();
    }
    tellChanged(changed);
}

// Sums up each extent: how many whole pages it has, the latest change among them, and whether a
// map marks it. A marked extent of which no page is in the backup gets an entry too, with zero
// pages.
std::map<engine::ExtentId, BackupImage::Extent> BackupImage::extents() {
    std::map<engine::ExtentId, Extent> all;
    forEachPage([&](const char* page) {
        const engine::ExtentId own = engine::ExtentId::of(engine::claimedPage(page));
        Extent& extent = all[own];
        ++extent.pages;
        extent.lastChange = std::max(extent.lastChange, engine::lastChangeOf(page));
        if (engine::PageHeader(page).type == engine::PageType::ChangedMap) {
            const std::string_view bits = engine::extentBits(page);
            for (std::uint32_t bit = 0; bit < bits.size() * 8; ++bit) {
                if (bits[bit / 8] >> bit % 8 & 1) {
                    // Bits are counted from the extent in which the map itself lies. New entries
                    // in a std::map leave the reference to the current extent valid.
                    all[own.plus(bit)].isCalledChanged = true;
                }
            }
        }
    });
    return all;
}

bool BackupImage::showOtherDay(const std::string& spoilt) const {
    const auto former = engine::logPositionAt(bytes_, bytes_.find("SCIN") + formerBackupAt);
    const auto end = engine::logPositionAt(bytes_, bytes_.rfind("SCIN") + endAt);
    // Works on copies, because reading the extents seals pages. The spoilt bytes are read at this
    // image's places for pages, so they must reach as far as those do.
    BackupImage today = *this, there = *this;
    there.bytes_ = spoilt;
    const std::map<engine::ExtentId, Extent> right = today.extents();
    return std::ranges::any_of(there.extents(), [&](const auto& one) {
        const auto& [id, extent] = one;
        const auto own = right.find(id);
        // The number of pages must be equal: if the newest page of an extent were merely lost, the
        // rest would look older without being from another day.
        const bool isOld = own != right.end() && extent.lastChange < own->second.lastChange &&
                           extent.pages == own->second.pages && extent.lastChange <= former;
        // An old extent only gives itself away if the map says that it changed after the former
        // backup. A missing end of the log proves nothing, so it is tested first.
        return (isOld && extent.isCalledChanged) || (end && extent.lastChange > end);
    });
}

// Gives offsets in the bytes, in the order of the runs; a page that is repeated at the end is
// listed twice.
std::vector<std::size_t> BackupImage::catalogue() {
    std::vector<std::size_t> places;
    forEachPage([&](const char* page) {
        const support::Damage::PageInfo info = support::Damage::describe(page);
        if (support::Damage::isSystemTable(info) || support::Damage::isAllocation(info) ||
            support::Damage::isBoot(info)) {
            places.push_back(static_cast<std::size_t>(page - bytes_.data()));
        }
    });
    return places;
}

bool BackupImage::changeMeanwhile(std::uint32_t seed) {
    // The last piece of one set: the repeated extents.
    if (pages_.size() != 2 || pages_.back().length > 16 * extentSize) {
        return false;
    }
    const engine::PageRun all = pages_.front();
    engine::PageRun& repeated = pages_.back();
    std::string added;
    // The seed alone decides which extents are taken: 7 gives every third one by its place in the
    // file, and at most 8 of them.
    const std::uint32_t every = seed % 5 + 1;
    const std::uint32_t most = seed % 37 + 1;
    std::uint32_t extents = 0;
    std::optional<std::uint32_t> former;
    const auto checkpoint = get<std::uint32_t>(bytes_.data() + bytes_.find("SCIN") + checkpointAt);
    for (std::uint64_t at = all.offset; at + extentSize <= all.offset + all.length && extents < most;
         at += extentSize) {
        char* const extent = bytes_.data() + at;
        const std::uint32_t number = engine::claimedPage(extent).page / engine::pagesPerExtent;
        // Behind those that are repeated already.
        if (!isUserData(extent) ||
            number <= engine::claimedPage(bytes_.data() + repeated.offset + repeated.length - extentSize).page /
                          engine::pagesPerExtent ||
            (former && number <= *former) || at / extentSize % every != 0) {
            continue;
        }
        bool isChanged = false;
        // Copied before the rows are changed. The copy with the original rows goes to the end as
        // the newer state, and the extent in its old place gets the altered rows.
        std::string newer(extent, extentSize);
        for (std::size_t page = 0; page < extentSize; page += pageSize) {
            if (isUserData(extent + page) && changeRows(extent + page)) {
                support::sealPage(extent + page);
                // The copy was changed just behind the first checkpoint. The altered page in the
                // old place keeps its former place in the log.
                put<std::uint32_t>(newer.data() + page + lastChangeAt, checkpoint + 1);
                put<std::uint32_t>(newer.data() + page + lastChangeAt + 4, 1);
                support::sealPage(newer.data() + page);
                isChanged = true;
            }
        }
        if (!isChanged) {
            continue;
        }
        former = number;
        added += newer;
        ++extents;
    }
    // Up to here an extent is only altered together with an addition, so the image is untouched
    // when this returns false.
    if (added.empty()) {
        return false;
    }
    // The last configuration tells of the second checkpoint.
    char* const last = bytes_.data() + bytes_.rfind("SCIN");
    for (const std::size_t place : logPlaces) {
        put<std::uint32_t>(last + place, get<std::uint32_t>(last + place) + 1);
    }
    // So does the copy of the page in which the database tells of itself.
    char* const boot = bytes_.data() + repeated.offset + bootPage * pageSize;
    put<std::uint32_t>(boot + checkpointOfBoot, get<std::uint32_t>(boot + checkpointOfBoot) + 1);
    support::sealPage(boot);
    const std::size_t dataFile = bytes_.find("SFIN", static_cast<std::size_t>(last - bytes_.data()));
    char* const repeatedPages = bytes_.data() + dataFile + pagesOfFileAt;
    put<std::uint32_t>(repeatedPages, get<std::uint32_t>(repeatedPages) + extents * engine::pagesPerExtent);
    // The nearest stream header before the repeated pages is theirs. Its length must include the
    // new extents, and it is sealed only after that is written.
    const std::size_t header = bytes_.rfind("MQDA", repeated.offset);
    char* const length = bytes_.data() + header + streamLengthAt;
    put<std::uint64_t>(length, get<std::uint64_t>(length) + added.size());
    support::sealHeader(bytes_.data() + header, streamHeaderSize);
    // The insertion comes last, since it may move the bytes and make all pointers taken above
    // invalid.
    bytes_.insert(repeated.offset + repeated.length, added);
    repeated.length += added.size();
    return true;
}

void BackupImage::append(const BackupImage& next) {
    const std::size_t begin = bytes_.size();
    // What was at x in the other file is now at x plus this shift. With 1000 bytes here and a
    // first set at 100 there, 150 becomes 1050.
    const std::size_t shift = begin - next.firstSet_;
    // Read before the other sets are added, as the search from the end would find theirs
    // afterwards. If the last own set is number 2, the first one added becomes 3.
    const auto sets = get<std::uint16_t>(bytes_.data() + bytes_.rfind("SSET") + setNumberAt);
    bytes_.append(next.bytes_, next.firstSet_);
    const auto countOn = [&](std::string_view block, std::size_t numberAt) {
        for (std::size_t at = bytes_.find(block, begin); at != bytes_.npos; at = bytes_.find(block, at + 1)) {
            char* const number = bytes_.data() + at + numberAt;
            put<std::uint16_t>(number, static_cast<std::uint16_t>(get<std::uint16_t>(number) + sets));
        }
    };
    countOn("SSET", setNumberAt);
    countOn("ESET", endNumberAt);
    for (const engine::PageRun& run : next.pages_) {
        pages_.push_back({run.offset + shift, run.length});
    }
}

}  // namespace damage
