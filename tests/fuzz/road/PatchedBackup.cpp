/*
 * Keeps a backup in a file that exists only in memory, and spoils it anew for each input. The
 * constructor has the backup written, reads it back and notes where its blocks, streams, pages and
 * records lie. From then on original_ stays as it was, current_ takes the changes, and changed_
 * lists the ranges in which the two may differ. Only those ranges are written to the file and
 * later restored, so a run costs as much as its changes, not as much as the backup.
 */
#include "tests/fuzz/road/PatchedBackup.h"

#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <system_error>

#include "engine/pages/PageStore.h"
#include "engine/records/Record.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/Encoding.h"
#include "tests/support/MediaFile.h"

namespace fuzz {

namespace {

using support::get;
using Action = Change::Action;
using Group = Change::Group;
using Part = Change::Part;

constexpr std::size_t pageSize = support::Page::size;
constexpr std::size_t blockHeaderSize = 52, streamHeaderSize = 22;
constexpr std::size_t pageType = 1, slotCount = 22, pageOwner = 24, freeStart = 30, ownNumber = 32, pointerSize = 6;

// Reads errno, so it must follow the system call directly.
void check(bool isDone) {
    if (!isDone) {
        throw std::system_error(errno, std::generic_category(), "a backup in memory");
    }
}

std::string phrase(std::size_t number, bool isWide) {
    constexpr std::string_view phrases[] = {"\nGO\n", "\n!!x",  "\n:r x", "\rED",  "]",           "'",      "\"",
                                            ")",      "(",      "*/",     "/*",    "--",          ";",      "$(x)",
                                            "\\\r\n", ")DROP(", "]USE[",  "'USE'", ",1))USE x--", "EXEC x "};
    // Any number hits a phrase: 23 of 20 is the fourth, a CR before ED.
    const std::string_view words = phrases[number % std::size(phrases)];
    return isWide ? support::utf16(words) : std::string(words);
}

// Container is never the answer; findBlocks fills that group itself.
Group groupOf(const char* page) {
    const support::Damage::PageInfo info = support::Damage::describe(page);
    if (support::Damage::isRowPage(info)) {
        return Group::Rows;
    }
    return support::Damage::isSystemTable(info) ? Group::Catalogue : Group::Allocation;
}

}  // namespace

PatchedBackup::PatchedBackup(const std::function<void(const std::filesystem::path& file)>& write)
    : handle_(::memfd_create("backup", MFD_CLOEXEC)) {
    check(handle_ >= 0);
    // The callback opens the file by its path, so what it writes lands behind handle_. Size and
    // content can be taken only afterwards.
    write(path());
    end_ = static_cast<std::size_t>(::lseek(handle_, 0, SEEK_END));
    original_.resize(end_);
    check(::pread(handle_, original_.data(), end_, 0) == static_cast<ssize_t>(end_));
    current_ = original_;
    findBlocks();
}

PatchedBackup::~PatchedBackup() {
    ::close(handle_);
}

std::filesystem::path PatchedBackup::path() const {
    // Leads to the file only within this process and while handle_ is open.
    return "/proc/self/fd/" + std::to_string(handle_);
}

// --- What lies where

void PatchedBackup::findBlocks() {
    constexpr std::size_t mostOfInterest = 1024;  // the rest of a long block or stream is filler, log or pages
    std::vector<Place>& container = groups_[static_cast<std::size_t>(Group::Container)];
    for (std::size_t at = 0; at < original_.size();) {
        // This number leads from the start of the block to its first stream or, in a block without
        // streams, to the next block. The walk relies on such lengths, so it runs before anything
        // is spoilt.
        const std::size_t length = get<std::uint16_t>(&original_[at + 8]);
        container.push_back({{at, std::min(length, mostOfInterest)}, blockHeaderSize});
        bool hasStreams = original_.compare(at, 4, "SFMB") != 0;
        for (at += length; hasStreams;) {
            const std::string id = original_.substr(at, 4);
            const Range data{at + streamHeaderSize, get<std::uint64_t>(&original_[at + 8])};
            // Only these two kinds offer their data for changes along with the header.
            const bool isRead = id == "MQCI" || id == "RAID";
            container.push_back(
                {{at, streamHeaderSize + (isRead ? std::min(data.size, mostOfInterest) : 0)}, streamHeaderSize});
            if (id == "MQDA") {
                findPages(data);
            }
            hasStreams = id != "SPAD";
            // Streams start at multiples of 4: an end at 101 leads to 104, an end at 104 stays.
            at = (data.offset + data.size + 3) / 4 * 4;
        }
    }
}

void PatchedBackup::findPages(Range run) {
    // What does not fill a page stands in front: in a run of two pages and two bytes, the first
    // page starts at the third byte.
    for (std::size_t at = run.offset + run.size % pageSize; at < run.offset + run.size; at += pageSize) {
        std::string page = original_.substr(at, pageSize);
        const engine::PageId id = engine::pageIdAt(page, ownNumber);
        // Only pages that are sound to begin with become places.
        if (!id || !engine::PageStore::check(page.data(), id)) {
            continue;
        }
        // A record ends where the next one begins. What compressed rows share has no slot and stands first.
        std::vector<std::size_t> starts{support::Page::headerSize, get<std::uint16_t>(&page[freeStart])};
        for (std::size_t slot = 0; slot < get<std::uint16_t>(&page[slotCount]); ++slot) {
            // The slots run backwards from the end of the page, two bytes each.
            starts.push_back(get<std::uint16_t>(&page[pageSize - 2 - 2 * slot]));
        }
        // Last record first, which is how Change counts them. With a header of 96 bytes, free
        // space from 300 and slots 96 and 200, the order is 300, 200, 96, 96. That gives records
        // of 100 bytes at 200 and 104 at 96; the second 96 is dropped as a duplicate, and empty
        // slots as lying inside the header.
        std::ranges::sort(starts, std::greater());
        Place place{{at, pageSize}, support::Page::headerSize};
        for (std::size_t i = 1; i < starts.size(); ++i) {
            if (starts[i] >= support::Page::headerSize && starts[i] < starts[i - 1]) {
                place.records.push_back({at + starts[i], starts[i - 1] - starts[i]});
            }
        }
        groups_[static_cast<std::size_t>(groupOf(page.data()))].push_back(std::move(place));
    }
}

const PatchedBackup::Place& PatchedBackup::placeOf(Group group, std::size_t number) const {
    const std::vector<Place>& places = groups_[static_cast<std::size_t>(group)];
    // Counts around, so each group that a change can name needs at least one place.
    return places[number % places.size()];
}

PatchedBackup::Range PatchedBackup::partOf(const Change& change, std::size_t number, std::size_t record) const {
    const Place& place = placeOf(change.group, number);
    if (change.part == Part::Header) {
        return {place.whole.offset, place.headerSize};
    }
    // Places of the container have no records, so there anything but the header means the whole
    // place.
    if (change.part == Part::Page || place.records.empty()) {
        return place.whole;
    }
    const std::size_t slots = 2 * place.records.size();
    return change.part == Part::Slots ? Range{place.whole.offset + pageSize - slots, slots}
                                      : place.records[record % place.records.size()];
}

// --- Spoiling

void PatchedBackup::apply(std::span<const Change> changes, bool keepsSums) {
    // If the last run cut the file, all behind the cut is gone and must be written again;
    // otherwise this range is empty.
    changed_.push_back({end_, original_.size() - end_});
    for (const Range range : changed_) {
        original_.copy(current_.data() + range.offset, range.size, range.offset);
        store(range);
    }
    changed_.clear();
    end_ = original_.size();

    for (const Change& change : changes) {
        apply(change, keepsSums);
    }
    // Written only after the last change, so that places hit more than once get their final bytes.
    // The list stays filled, for the next call to restore from.
    for (const Range range : changed_) {
        store(range);
    }
    // Comes last, since a write behind the cut would make the file grow again.
    check(::ftruncate(handle_, static_cast<off_t>(end_)) == 0);
}

void PatchedBackup::apply(const Change& change, bool keepsSums) {
    const Place& place = placeOf(change.group, change.place);
    switch (change.action) {
        case Action::WipePage:
            write(place.whole.offset, std::string(place.whole.size, static_cast<char>(change.value[0])));
            return;
        case Action::WipeUnit:
            wipeUnit(change);
            return;
        case Action::CutFile:
            // Of several cuts the earliest counts.
            end_ = std::min(end_, place.whole.offset + change.offset % place.whole.size);
            return;
        case Action::ReplacePage:
            replacePage(change);
            break;
        default:
            changeBytes(change);
    }
    // New checksums let the damage pass the first check and reach the code behind it. Wiped places
    // have returned above and keep none.
    if (keepsSums) {
        seal(place);
    }
}

void PatchedBackup::changeBytes(const Change& change) {
    const std::size_t records = change.part == Part::Record ? placeOf(change.group, change.place).records.size() : 0;
    // Runs once for any part but a record. With more = 3 on a page of two records it stops after
    // both, so none is changed twice.
    for (std::size_t i = 0; i == 0 || (i <= change.more && i < records); ++i) {
        const Range part = partOf(change, change.place, change.record + i);
        const std::size_t offset = change.offset % part.size;
        // Cut at the end of the part, so a long phrase does not run into the next record.
        write(part.offset + offset, bytesFor(change, part).substr(0, part.size - offset));
    }
}

std::string PatchedBackup::bytesFor(const Change& change, Range part) const {
    const std::size_t offset = change.offset % part.size;
    const Range target{part.offset + offset, part.size - offset};
    const std::size_t length = std::min(1 + change.length % change.value.size(), target.size);
    const auto value = std::bit_cast<std::uint64_t>(change.value);
    switch (change.action) {
        // Adds to what earlier changes have left, while Copy and Point take from the original. The
        // carry is lost: FF FF plus 1 in two bytes gives 00 00.
        case Action::Add: {
            std::uint64_t number = 0;
            std::memcpy(&number, &current_[target.offset], length);
            return support::raw(number + value).substr(0, length);
        }
        case Action::Copy: {
            const Range from = partOf(change, change.value[0], change.value[1]);
            return original_.substr(from.offset + (change.value[2] != 0 ? change.value[2] : offset) % from.size,
                                    length);
        }
        case Action::Point:
            // Takes the number that the other page bears itself, so the pointer leads to a page
            // that exists. The record number follows only when the length is 7 or 8.
            return original_.substr(placeOf(change.group, change.value[0]).whole.offset + ownNumber, pointerSize) +
                   (length > pointerSize ? support::raw<std::uint16_t>(change.value[1]) : "");
        case Action::Phrase:
            return phrase(change.value[0], change.value[1] % 2 != 0);
        case Action::Fill:
            return std::string(target.size, static_cast<char>(change.value[0]));
        default:
            return support::raw(value).substr(0, length);
    }
}

void PatchedBackup::wipeUnit(const Change& change) {
    // Looks at the original, so pages that earlier changes have altered still count to their old
    // unit.
    const auto unitOf = [this](const Place& place) {
        return std::pair(original_[place.whole.offset + pageType],
                         get<std::uint32_t>(&original_[place.whole.offset + pageOwner]));
    };
    const auto unit = unitOf(placeOf(change.group, change.place));
    for (const Place& place : groups_[static_cast<std::size_t>(change.group)]) {
        if (unitOf(place) == unit) {
            write(place.whole.offset, std::string(place.whole.size, static_cast<char>(change.value[0])));
        }
    }
}

void PatchedBackup::replacePage(const Change& change) {
    const Range page = placeOf(change.group, change.place).whole;
    const Range other = placeOf(change.group, change.value[0]).whole;
    write(page.offset, std::string_view(original_).substr(other.offset, std::min(page.size, other.size)));
    // With its own number put back, the foreign page passes for the one expected here; otherwise
    // the number gives it away. Blocks and streams have no such number.
    if (change.group != Group::Container && change.value[1] % 2 == 0) {
        write(page.offset + ownNumber, std::string_view(original_).substr(page.offset + ownNumber, pointerSize));
    }
}

void PatchedBackup::seal(const Place& place) {
    char* const bytes = &current_[place.whole.offset];
    // The size tells pages from the rest: a place of the container has at most 22 + 1024 bytes.
    if (place.whole.size == pageSize) {
        support::sealPage(bytes);
    } else {
        support::sealHeader(bytes, place.headerSize);
    }
    // The sum lies in the header, so this range is enough; write has already noted the changed
    // bytes.
    changed_.push_back({place.whole.offset, place.headerSize});
}

void PatchedBackup::write(std::size_t offset, std::string_view bytes) {
    bytes.copy(&current_[offset], bytes.size());
    // A range missing from this list would neither reach the file nor be restored before the next
    // input.
    changed_.push_back({offset, bytes.size()});
}

void PatchedBackup::store(Range range) const {
    check(::pwrite(handle_, current_.data() + range.offset, range.size, static_cast<off_t>(range.offset)) ==
          static_cast<ssize_t>(range.size));
}

}  // namespace fuzz
