/*
 * Writes backups, changes their pages and log into what a server leaves that goes on working
 * during the copy, and checks that reading them gives each row once and tells where it can't be
 * sure. Backup holds the file together with the lines expected from it; a case edits pages and
 * must adjust those lines in the same step. The page places recorded while writing lead from a row
 * number to its page. The edits have to be done before a database is opened, as the tests compare
 * what the reader finds in the finished file.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <tuple>

#include "engine/values/Unicode.h"
#include "tests/engine/ReadBack.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/Expected.h"

namespace {

using support::Damage;
using support::get;
using support::PageId;
using support::put;

constexpr std::size_t pageSize = support::Page::size;
// Byte offsets in the page header. A link to another page takes six bytes, four for the page
// number and two for the file behind them. Cases that write just the four keep the file that is
// there, which is right as long as both pages lie in one file.
constexpr std::size_t previousPage = 8, nextPage = 16, slotCount = 22, ownerObject = 24, pageNumber = 32;
// From here on one byte stands for one page, found by adding the page number.
constexpr std::size_t firstState = 100;                   // of a page that tells which ones are in use
// Eight entries of six bytes name single pages, from 142 up to 190. From 194 on one bit stands for
// one extent, eight of them to a byte.
constexpr std::size_t singlePages = 142, listBits = 194;  // of one that lists those of a table
constexpr std::uint64_t rowCount = 4000;
constexpr const char* word = "rows may be missing or come twice: the table was changed while the backup ran";

/// How much a server did while the backup ran, and to how large a table.
struct Work {
    const char* name;
    bool isMuch;
    // The least length of the town text; 0 leaves it as long as it comes. With 2200 three rows fit
    // into a page of 8 KB, so 4000 rows take 1334 pages.
    std::size_t rowLength;
    std::uint16_t version = 904;
    bool isLogLost = false;  // in which it says what it did
};

const Work muchInSmall{"MuchInASmallTable", true, 0};
const Work muchInOld{"MuchInADatabaseOf2000", true, 0, 539};
const Work littleInLarge{"LittleInALargeTable", false, 2200};  // of 10 MB
const Work unknownInLarge{"UnknownInALargeTable", true, 2200, 904, true};
const Work muchInLarge{"MuchInALargeTable", true, 2200};

support::Table towns(std::string name, bool isHeap, std::size_t rowLength = 0) {
    support::Table table{.name = std::move(name)};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Town", .type = "varchar(2200)"}};
    if (!isHeap) {
        table.keys = {{.name = "PK_" + table.name, .columns = {"ID"}}};
    }
    // Called with ascending numbers until it returns false. The row is filled even for 4000, where
    // the result says that it doesn't count. The id equals the row number, which is how the
    // expected lines are found again.
    table.rows = [rowLength](std::uint64_t index, support::Row& row) {
        std::string town = "Aachen, in the street with number " + std::to_string(index);
        // The maximum keeps resize from cutting a text that is longer than the wanted length, so
        // "number 3999" stays readable in each row. Cases search for that part.
        town.resize(std::max(town.size(), rowLength), '.');
        row = {index, std::move(town)};
        return index < rowCount;
    };
    return table;
}

void loseLog(const std::filesystem::path& backup, const support::WrittenSet& set) {
    // Opened for reading as well, since a file opened for writing alone would be emptied. Six
    // bytes are then overwritten in the middle of the first sector of the last log part, and the
    // file keeps its length.
    std::fstream file(backup, std::ios::binary | std::ios::in | std::ios::out);
    file.seekp(static_cast<std::streamoff>(set.log.back().offset + support::sectorSize / 2));
    file << "damage";
}

/// A backup to which is done what a server does that goes on working, while its pages are copied one after the other.
class Backup {
public:
    /// `table`: the one to which the work is done.
    Backup(std::filesystem::path file, const Work& work, const std::string& table,
           const std::vector<std::uint32_t>& filePages = {})
        : work(work), file_(std::move(file)) {
        // Just the table under test gets the long rows; the others stay small in each backup.
        const auto lengthIn = [&](const char* name) { return name == table ? work.rowLength : 0; };
        support::Table heap = towns("Heap", true, lengthIn("Heap"));
        // The rows 49, 99, 149 and so on are moved to other pages and leave a pointer in their old
        // place. Several cases count on this step of 50.
        heap.traps.forwardEvery = 50;
        support::BackupWriter writer(file_);
        // Has to come before the backup is written: leaf() and all that builds on it look up the
        // places recorded here.
        writer.recordPlaces();
        // The order of the tables matters, because giveRowset tells them apart by their ascending
        // ids: T, Heap, Rebuilt, Other.
        set_ = writer.addFull(
            {.version = work.version,
             .tables = {towns("T", false, lengthIn("T")), heap, towns("Rebuilt", false), towns("Other", true)},
             .protection = work.version < 590 ? support::PageProtection::None : support::PageProtection::Checksum,
             .filePages = filePages},
            {.isServerBusy = work.isMuch});
        damage_.emplace(file_, set_);
        // Other has no expected lines, so lines("Other") would throw. The rows are made as for a
        // heap, as a key has no effect on their text.
        for (const char* name : {"T", "Heap", "Rebuilt"}) {
            lines_[name] = support::expectedRows(towns(name, true, lengthIn(name)));
        }
    }

    // A copy, so the case may go away while the backup is still in use.
    const Work work;

    const support::RowPlaces& places(const std::string& table) const { return set_.database.places.at("dbo." + table); }

    /// The leaf with this row.
    PageId leaf(std::uint64_t row, const std::string& table = "T") const { return places(table)[row].back(); }

    void edit(PageId id, const std::function<void(char* page)>& change) {
        damage_->edit([id](const auto& page) { return page.id == id; }, change);
    }
    void changeLate(PageId id) { edit(id, support::changeLate); }
    // Unlike changeLate this edits no page: the copy keeps its old content, and the log alone
    // knows of the change.
    void changeAfterCopy(PageId id) { damage_->logChange(id); }

    /// The leaf in front of another one.
    PageId before(PageId id) {
        const std::string page = copyOf(id);
        // The file is taken from the page itself, so the result is right just where its
        // predecessor lies in the same file.
        return {id.file, get<std::uint32_t>(page.data() + previousPage)};
    }

    std::string copyOf(PageId id) {
        std::string copy;
        // Uses edit to get at the bytes but writes nothing to them. The copy stays as it is when
        // the page is edited later, which the cases that double a page depend on.
        edit(id, [&](const char* page) { copy.assign(page, pageSize); });
        return copy;
    }

    /// The copied lists don't have the page yet.
    void unlist(PageId id) {
        // The owner is read from the page, so a page must be unlisted before its bytes are wiped.
        const auto owner = get<std::uint32_t>(copyOf(id).data() + ownerObject);
        // The page's state is set to zero in its own file's list. For a page within an extent this
        // is what hides it, since the extent's bit stays set.
        damage_->edit(
            [id](const auto& page) { return page.type == support::PageType::FreeSpace && page.id.file == id.file; },
            [&](char* page) { page[firstState + id.page] = 0; });
        damage_->edit(
            [&](const auto& page) {
                return page.type == support::PageType::IndexAllocation && page.owner.object == owner;
            },
            [&](char* page) {
                // Walks the entries at 142, 148 and so on up to 184. A page that belongs to a
                // whole extent isn't among them, and nothing is changed then.
                for (std::size_t at = singlePages; at < singlePages + 8 * 6; at += 6) {
                    if (get<std::uint32_t>(page + at) == id.page) {
                        std::fill_n(page + at, 6, '\0');
                    }
                }
            });
    }

    /// The copied list of extents doesn't have yet the one with this row. Gives its first page.
    PageId unlistExtent(std::uint64_t row, const std::string& table = "T") {
        const auto extentOf = [](PageId page) { return std::pair(page.file, page.page / support::pagesPerExtent); };
        const auto [file, extent] = extentOf(leaf(row, table));
        const auto owner = get<std::uint32_t>(copyOf(leaf(row, table)).data() + ownerObject);
        damage_->edit(
            [&](const auto& page) {  // each file has a list of its own
                // In file 1 this picks the first list of the chain, in another file the last one.
                // The row must therefore lie in the first or the last file of the table, not in
                // one between.
                return page.type == support::PageType::IndexAllocation && page.owner.object == owner &&
                       (file == 1 ? !page.previous : !page.next);
            },
            [&](char* page) { page[listBits + extent / 8] &= ~(1 << extent % 8); });
        // Gathers the pages of this table in the extent, in ascending order and without repeats,
        // however many rows each of them has.
        std::set<PageId> pages;
        for (std::uint64_t other = 0; other < rowCount; ++other) {
            if (extentOf(leaf(other, table)) == std::pair(file, extent)) {
                pages.insert(leaf(other, table));
            }
        }
        // The page in front is changed too, so that a late page outside the extent links to the
        // first one inside it.
        changeLate(before(*pages.begin()));
        std::ranges::for_each(pages, [this](PageId page) { changeLate(page); });
        return *pages.begin();
    }

    /// Of a data file: which of its pages are in use is not known.
    void loseFreeSpace(std::uint16_t file) {
        // Other files keep their lists, so a walk notices the loss just when it comes to this
        // file.
        damage_->edit(
            [file](const auto& page) { return page.type == support::PageType::FreeSpace && page.id.file == file; },
            [](char* page) { page[1] = 0; });
    }

    /// The table grows by an extent that is not copied any more.
    void takeLateExtent(const std::string& table) {
        // With eight pages to an extent its first page is 7200, far behind the end of the small
        // files written here. The lists then name pages for which the backup has no copy.
        constexpr std::size_t extent = 900;
        const auto owner = get<std::uint32_t>(copyOf(leaf(0, table)).data() + ownerObject);
        damage_->edit([](const auto& page) { return page.type == support::PageType::FreeSpace; },
                      [](char* page) {
                          // Marks the first three pages of the extent as in use, 7200 to 7202.
                          std::fill_n(page + firstState + extent * support::pagesPerExtent, 3, '\x40');
                          support::changeLate(page);
                      });
        damage_->edit(
            [&](const auto& page) {
                return page.type == support::PageType::IndexAllocation && page.owner.object == owner;
            },
            [](char* page) {
                // The bit for extent 900 is number 4 of byte 112 behind listBits. The lists
                // themselves count as changed late, like the pages they tell of.
                page[listBits + extent / 8] |= 1 << extent % 8;
                support::changeLate(page);
            });
    }

    /// Changes records on the last page of a system table.
    void editCatalogue(std::uint32_t table, const std::function<bool(char* record)>& change) {
        // Remembers whether `change` accepted a record at least once. If not, the case would test
        // nothing, and the assertion at the end says so.
        bool isDone = false;
        damage_->edit(
            [&](const auto& page) {
                return Damage::isSystemTable(page) && page.type == support::PageType::Data &&
                       page.owner.object == table && !page.next;
            },
            [&](char* page) {
                for (std::size_t slot = 0; slot < get<std::uint16_t>(page + slotCount); ++slot) {
                    // The places of the records stand at the end of the page, two bytes each and
                    // backwards: slot 0 at the last two bytes, slot 1 in front of them. `change`
                    // is called before isDone is looked at; the other way round the records behind
                    // the first hit would be skipped.
                    isDone = change(page + get<std::uint16_t>(page + pageSize - 2 - 2 * slot)) || isDone;
                }
                support::changeLate(page);
            });
        ASSERT_TRUE(isDone);
    }

    void loseLog() { ::loseLog(file_, set_); }

    /// The same, but nothing in it tells: it has no checksum, and only half of its records.
    void loseHalfOfLog() {
        // Offsets within a log block. The count is halved, 7 becoming 3, and the checksum set to
        // zero, as otherwise it would give the change away.
        constexpr std::streamoff recordCount = 2, checksum = 24;
        std::fstream file(file_, std::ios::binary | std::ios::in | std::ios::out);
        for (const auto& one : set_.log) {
            const auto block = static_cast<std::streamoff>(one.offset);
            std::string count(2, '\0');
            file.seekg(block + recordCount);
            file.read(count.data(), 2);
            // Goes back to the count that was just read. A file stream also needs a seek between
            // reading and writing.
            file.seekp(block + recordCount);
            file << support::raw(static_cast<std::uint16_t>(get<std::uint16_t>(count.data()) / 2));
            file.seekp(block + checksum);
            file << std::string(4, '\0');
        }
    }

    /// The rows on this page are nowhere else.
    void lose(PageId id, const std::string& table = "T") {
        // Goes by the recorded places, so lines that addLines put behind the first 4000 are left
        // alone. A line is emptied and not erased, as the index has to stay the row number for
        // later calls.
        for (std::size_t row = 0; row < rowCount; ++row) {
            if (leaf(row, table) == id) {
                lines_[table][row].clear();
            }
        }
    }
    // Gives the line itself, so a case can change or empty the text expected for one row.
    std::string& line(std::size_t row, const std::string& table = "T") { return lines_[table][row]; }
    void addLines(const std::string& from, const std::string& to) {
        // The two tables must differ, since a vector can't be appended to itself this way.
        // Afterwards the indexes from 4000 on belong to the added rows.
        std::ranges::copy(lines_.at(from), std::back_inserter(lines_.at(to)));
    }
    std::vector<std::string> lines(const std::string& table) const {
        std::vector<std::string> all = lines_.at(table);
        // Empty lines are the rows that were lost. The rest is sorted, as changed pages may come
        // in another order than they were written.
        std::erase(all, "");
        return readback::sorted(std::move(all));
    }

private:
    std::filesystem::path file_;
    support::WrittenSet set_;
    std::optional<Damage> damage_;
    std::map<std::string, std::vector<std::string>> lines_;
};

/// One listed by itself, one of an extent, the last one.
void addUnlistedPages(Backup& backup) {
    for (const std::uint64_t row : {300, 2000, 3999}) {
        // Besides losing its place in the lists, the page is marked as late, and so is the one in
        // front, whose link is the way left to find it.
        backup.unlist(backup.leaf(row));
        backup.changeLate(backup.leaf(row));
        backup.changeLate(backup.before(backup.leaf(row)));
    }
}

// What was done to a backup and what reading it must say. `work` is a plain function pointer, so
// the lambdas below can't capture anything and get all they need from the backup.
struct ServerCase {
    const char* name;
    void (*work)(Backup& backup);
    // The table to which the work is done. It gets the long rows, and it alone may be called
    // uncertain.
    std::string table = "T";
    // False where the changes can't have touched the rows; then the condition of the table has to
    // be empty.
    bool isTold = true;
};

/// That of `Rebuilt` to another table, as its second one with this index id.
void giveRowset(Backup& backup, const char* to, std::int32_t index, std::int32_t partition = 1) {
    // The id of the system table whose records are edited, and the offsets in a record of the
    // object, the index and the partition number.
    constexpr std::uint32_t rowsets = 5;
    constexpr std::size_t object = 13, indexId = 17, partitionNumber = 21;
    // The tables' ids ascend in the order in which they were written.
    std::vector<std::int32_t> tables;
    // A first pass that changes no record and just gathers the ids. It returns true so that
    // editCatalogue doesn't take it for a failure, yet the page still gets marked as late.
    backup.editCatalogue(rowsets, [&](const char* record) {
        const auto id = get<std::int32_t>(record + object);
        // Ids up to 1000 are left out as the system's own, and a table that appears in more than
        // one record is counted once.
        if (id > 1000 && !std::ranges::count(tables, id)) {
            tables.push_back(id);
        }
        return true;
    });
    std::ranges::sort(tables);
    ASSERT_EQ(tables.size(), 4);
    // After sorting, 0 is T, 1 is Heap, 2 is Rebuilt and 3 is Other, so any name but T means Heap
    // here.
    const std::int32_t owner = tables[std::string_view(to) == "T" ? 0 : 1];
    // The record of Rebuilt now names another owner. That table has two sets of rows then, while
    // its expected lines stay as they are unless the case adds to them.
    backup.editCatalogue(rowsets, [&](char* record) {
        const bool isRebuilt = get<std::int32_t>(record + object) == tables[2];
        if (isRebuilt) {
            put<std::int32_t>(record + object, owner);
            put<std::int32_t>(record + indexId, index);
            put<std::int32_t>(record + partitionNumber, partition);
        }
        return isRebuilt;
    });
}

// The names become parts of test names, so they have to be unique and without spaces. Each case is
// run with several amounts of work and table sizes, so it must find its pages through leaf() and
// not by fixed numbers.
const ServerCase cases[] = {
    {"Nothing", [](Backup&) {}, "T", false},
    {"RowsWereUpdated", [](Backup& backup) { backup.changeLate(backup.leaf(500)); }},
    {"StatisticsWereRenewed",
     [](Backup& backup) {
         constexpr std::uint32_t indexesAndStatistics = 54;
         // No record is altered; the one effect is that editCatalogue marks the page as late.
         // Changed statistics say nothing about rows, so no table may be called uncertain.
         backup.editCatalogue(indexesAndStatistics, [](const char*) { return true; });
     },
     "T", false},
    {"AnIndexWasRebuilt", [](Backup& backup) { giveRowset(backup, "T", 1); }, "T", false},
    {"AHeapGotItsClusteredIndex", [](Backup& backup) { giveRowset(backup, "Heap", 1); }, "Heap", false},
    {"AnotherPartitionHasTheSameKeys",
     [](Backup& backup) {
         // Both partitions hold the ids 0 to 3999. They are different rows, and a reader that
         // drops repeated keys must not do so across partitions, hence the expected lines are
         // doubled. The late page makes it look for repeats at all.
         giveRowset(backup, "T", 1, 2);
         backup.addLines("Rebuilt", "T");
         backup.changeLate(backup.leaf(500));
     }},
    {"APageWasGivenAway",
     [](Backup& backup) {
         const PageId given = backup.leaf(2000);
         // The page now names another owner while the table's lists still lead to it, so its rows
         // must not be shown as rows of T.
         backup.edit(given, [](char* page) {
             put<std::uint32_t>(page + ownerObject, get<std::uint32_t>(page + ownerObject) + 1000);
             support::changeLate(page);
         });
         backup.lose(given);
     }},
    {"APageWasEmptied",
     [](Backup& backup) {
         const PageId emptied = backup.leaf(2000);
         backup.edit(emptied, [](char* page) {
             // The records are still in the page's bytes, but with no slot leading to them they
             // don't exist any more.
             put<std::uint16_t>(page + slotCount, 0);
             support::changeLate(page);
         });
         backup.lose(emptied);
     }},
    {"ANewPageIsNotListed", addUnlistedPages},
    {"ANewPageWithMovedRowsIsNotListed",
     [](Backup& backup) {
         const PageId made = backup.leaf(99, "Heap");
         // Looks at the moved rows 49, 99 and so on. For those that went to the unlisted page, the
         // page of the row before is marked late, since there the pointer to the new place was
         // left.
         for (std::uint64_t row = 49; row < rowCount; row += 50) {
             if (backup.leaf(row, "Heap") == made) {
                 backup.changeLate(backup.leaf(row - 1, "Heap"));
             }
         }
         backup.unlist(made);
         backup.changeLate(made);
     },
     "Heap"},
    {"ANewPageIsNotInTheBackup",
     [](Backup& backup) {
         const PageId lost = backup.leaf(300);
         // Walks back to the last row that lies on an earlier page. That page is in the backup and
         // links to the lost one.
         std::uint64_t before = 300;
         while (backup.leaf(before) == lost) {
             --before;
         }
         backup.changeLate(backup.leaf(before));
         // Has to come before the page is zeroed, because unlist reads the owner from it.
         backup.unlist(lost);
         backup.edit(lost, [](char* page) { std::fill_n(page, pageSize, '\0'); });
         backup.lose(lost);
     }},
    {"APageWasSplitBetweenTheCopies",
     [](Backup& backup) {
         // The last page of the table plays the new one: it gets all the rows of the split page,
         // which was copied before the split and still has them too. The rows it had before are
         // lost.
         const PageId split = backup.leaf(1000);
         const PageId made = backup.leaf(rowCount - 1);
         std::string copy = backup.copyOf(split);
         // The old copy shows no sign of the split, so the log has to tell of it.
         backup.changeAfterCopy(split);
         backup.edit(made, [&](char* page) {
             backup.lose(made);
             copy.copy(page, pageSize);
             put<std::uint32_t>(page + pageNumber, made.page);
             put<std::uint32_t>(page + previousPage, split.page);
             const std::string_view old = "number 1000";
             const std::size_t at = std::string_view(page, pageSize).find(old);
             ASSERT_NE(at, std::string_view::npos);
             // Row 1000 now differs between the two copies. The newer page has "Number 1000", and
             // the expected line is changed to match, so a reader that keeps the older copy fails.
             page[at] = 'N';
             support::changeLate(page);
         });
         backup.line(1000).replace(backup.line(1000).find("number"), 1, "N");
     }},
    {"ANewPageWasSplitAgain",
     [](Backup& backup) {
         const PageId split = backup.leaf(1000);
         const PageId first = backup.leaf(rowCount - 1);
         const PageId second = backup.before(first);
         std::string copy = backup.copyOf(split);
         backup.changeAfterCopy(split);
         // Turns a page into a late copy of the split one with new neighbours. Its own rows are
         // taken from the expected lines first.
         const auto become = [&](PageId made, PageId before, PageId behind) {
             backup.lose(made);
             backup.edit(made, [&](char* page) {
                 copy.copy(page, pageSize);
                 put<std::uint32_t>(page + pageNumber, made.page);
                 put<std::uint32_t>(page + previousPage, before.page);
                 put<std::uint32_t>(page + nextPage, behind.page);
                 support::changeLate(page);
             });
         };
         // The links go from the split page to `first`, on to `second` and then to the page of row
         // 1500. Three pages hold the same rows, and each row must come once.
         become(first, split, second);
         become(second, first, backup.leaf(1500));
     }},
    {"NeighboursChangedPlaces",
     [](Backup& backup) {
         const PageId second = backup.leaf(1500);
         // The page in front becomes a copy of the one behind it and names that as its
         // predecessor. What it held is lost, and the rows of `second` are there twice.
         const PageId first = backup.before(second);
         std::string copy = backup.copyOf(second);
         backup.lose(first);
         backup.edit(first, [&](char* page) {
             copy.copy(page, pageSize);
             put<std::uint32_t>(page + pageNumber, first.page);
             put<std::uint32_t>(page + previousPage, second.page);
             support::changeLate(page);
         });
         backup.changeLate(second);
     }},
    {"AMovedRowIsStillInItsOldPlace",
     [](Backup& backup) {
         // The 100th row has moved. Let it say that it did so from the place of the first, which is still there.
         const PageId home = backup.leaf(0, "Heap");
         backup.edit(backup.leaf(99, "Heap"), [&](char* page) {
             // The last two bytes of the page lead to slot 0 with row 49, the two before them to
             // slot 1 with row 99. The record's end is taken from the start of slot 2, so the
             // records must lie behind each other in slot order.
             char* const record = page + get<std::uint16_t>(page + pageSize - 4);
             const std::string_view row(record, get<std::uint16_t>(page + pageSize - 6) - (record - page));
             ASSERT_NE(row.find("number 99"), std::string_view::npos);
             // Six bytes for the page and two zero bytes for slot 0 are written over the end of
             // the record, where a moved row keeps its old place. Row 99 then looks like a newer
             // copy of row 0, and its line is emptied because just one of the two may come.
             const std::string first = home.stored() + std::string(2, '\0');
             first.copy(record + row.size() - first.size(), first.size());
             support::changeLate(page);
         });
         backup.line(99, "Heap").clear();
     },
     "Heap"},
    {"AnExtentWasTakenTooLate", [](Backup& backup) { backup.takeLateExtent("T"); }},
};

/// The page from which the rows went on still has them.
void moveRowsOn(Backup& backup, const std::function<void(char* page)>& change) {
    // Row 49 has already been moved, so this is the page to which its pointer leads. The page of
    // the last row becomes the next place, and its own rows are lost.
    const PageId before = backup.leaf(49, "Heap");
    const PageId now = backup.leaf(rowCount - 1, "Heap");
    const std::string copy = backup.copyOf(before);
    // Visits the moved rows in steps of 50 as long as they lie on that page. The pointer to each
    // is on the page of the row before.
    for (std::uint64_t row = 49; backup.leaf(row, "Heap") == before; row += 50) {
        backup.edit(backup.leaf(row - 1, "Heap"), [&](char* page) {
            for (std::size_t slot = 0; slot < get<std::uint16_t>(page + slotCount); ++slot) {
                char* const record = page + get<std::uint16_t>(page + pageSize - 2 - 2 * slot);
                // In a pointer record the six bytes of the target page follow the first byte.
                // Those that lead to the old page are turned to the new one; the slot stays, since
                // the whole page is copied.
                if (std::string_view(record + 1, 6) == before.stored()) {
                    now.stored().copy(record + 1, 6);
                    change(page);
                }
            }
        });
    }
    backup.lose(now, "Heap");
    // The copy is put in place with its own page number, and `change` decides whether it looks
    // late. Both pages hold the moved rows now, but the pointers lead to one of them.
    backup.edit(now, [&](char* page) {
        copy.copy(page, pageSize);
        put<std::uint32_t>(page + pageNumber, now.page);
        change(page);
    });
}

/// Of these no page tells by itself.
const ServerCase hiddenCases[] = {
    {"AnIndexWasReorganized",
     [](Backup& backup) {
         const PageId left = backup.leaf(1500);
         const PageId filled = backup.before(left);
         const PageId first = backup.before(filled);
         // The rows of `left` move into the page in front, while the copy of `left` was taken
         // before and still has them. What `filled` held is lost, and nothing but the log says
         // that `left` was changed.
         const std::string copy = backup.copyOf(left);
         backup.changeAfterCopy(left);
         backup.lose(filled);
         backup.edit(filled, [&](char* page) {
             copy.copy(page, pageSize);
             put<std::uint32_t>(page + pageNumber, filled.page);
             put<std::uint32_t>(page + previousPage, first.page);
             support::changeLate(page);
         });
     }},
    {"AMovedRowMovedOn", [](Backup& backup) { moveRowsOn(backup, support::changeLate); }, "Heap"},
};

/// The one in front was copied before.
void leadToNewPageFromBehindAlone(Backup& backup) {
    const PageId made = backup.leaf(2000);
    const PageId front = backup.before(made);
    const std::string copy = backup.copyOf(made);
    // Copies the link to the next page, six bytes from the same offset, so that the front page
    // leads past the new one as it did before the insertion.
    backup.edit(front, [&copy](char* page) { copy.copy(page + nextPage, 6, nextPage); });
    backup.changeAfterCopy(front);
    backup.unlist(made);
    backup.changeLate(made);
    // The page behind was copied late and names the new page as its predecessor. With the front
    // page old and the lists lacking it, this link is the way that is left.
    backup.changeLate({made.file, get<std::uint32_t>(copy.data() + nextPage)});
}

class WorkingServer : public testing::TestWithParam<std::tuple<Work, ServerCase>> {};

// Reads the same file with a quick and an advanced scan. Rows must match in content and number,
// and the warning must appear for the table that was worked on and for no other.
TEST_P(WorkingServer, EveryCopiedRowComesOnceAndWhatIsUncertainIsTold) {
    const auto& [work, own] = GetParam();
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", work, own.table);
    own.work(backup);
    if (work.isLogLost) {
        // Done after the case, as the log first has to get the entries that are then damaged.
        backup.loseLog();
    }
    for (const bool isAdvanced : {false, true}) {
        const auto database = readback::open(folder / "busy.bak", isAdvanced);
        const engine::ObjectId first = readback::tableId(*database, u"dbo", u"T");
        // Opened before other tables are read and used up after them, so it shows whether one
        // cursor disturbs another.
        auto begun = database->rows(first);
        for (const char* name : {"T", "Heap"}) {
            SCOPED_TRACE(std::string(name) + (isAdvanced ? ", advanced" : ", quick"));
            const engine::ObjectId table = readback::tableId(*database, u"dbo", engine::toUtf16(name));
            EXPECT_EQ(readback::sorted(readback::rows(*database, table)), backup.lines(name));
            for (const auto look : {engine::Database::Look::Brief, engine::Database::Look::Whole}) {
                const std::string text = database->condition(table, look).text();
                // The brief and the whole look must agree, and where nothing is uncertain the text
                // must be empty, not merely without this sentence.
                EXPECT_EQ(text.find(word) != std::string::npos, own.isTold && own.table == name) << text;
                EXPECT_EQ(text.empty(), !own.isTold || own.table != name) << text;
            }
        }
        // Other tables were read meanwhile.
        std::size_t count = 0;
        while (begun->next()) {
            ++count;
        }
        EXPECT_EQ(count, backup.lines("T").size());
        // With the first cursor gone, another table is read in between and T once more. What was
        // learned about T must not be lost or applied twice.
        begun.reset();
        readback::rows(*database, readback::tableId(*database, u"dbo", u"Other"));
        EXPECT_EQ(readback::rows(*database, first).size(), backup.lines("T").size());
        EXPECT_THAT(database->condition().sentences(), testing::IsEmpty());
        EXPECT_EQ(database->isAdvanced(), isAdvanced) << "a quick scan stays quick";
    }
}

INSTANTIATE_TEST_SUITE_P(All, WorkingServer,
                         testing::Combine(testing::Values(muchInSmall, littleInLarge, muchInLarge),
                                          testing::ValuesIn(cases)),
                         [](const auto& test) {
                             // Both names are joined, for example MuchInASmallTable and Nothing,
                             // so each pair gets a name of its own.
                             return std::string(std::get<0>(test.param).name) + std::get<1>(test.param).name;
                         });

// The 1334 pages of the table are about 10.9 million bytes and the bound is 2200 × 4000 × 3 / 2 =
// 13.2 million. One pass with a few lookups fits, a second pass doesn't. What was read on opening
// is subtracted.
TEST(LargeTableOfAWorkingServer, IsReadOnceWhereTheServerDidLittle) {
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", littleInLarge, "T");
    for (const std::uint64_t row : {500, 1000, 3000}) {
        backup.changeLate(backup.leaf(row));
    }
    const auto database = readback::open(folder / "busy.bak", false);
    const std::uint64_t before = database->bytesRead();
    const engine::ObjectId table = readback::tableId(*database, u"dbo", u"T");
    EXPECT_EQ(readback::rows(*database, table).size(), rowCount);
    EXPECT_LT(database->bytesRead() - before, littleInLarge.rowLength * rowCount * 3 / 2);
}

/// Also where a page of the window begins in the middle of a page that the lists lack.
TEST(LargeTableOfAWorkingServer, GivesEachRowOnceWhenItIsReadInPieces) {
    for (const Work& work : {littleInLarge, muchInLarge}) {
        SCOPED_TRACE(work.name);
        const readback::TemporaryFolder folder;
        Backup backup(folder / "busy.bak", work, "T");
        addUnlistedPages(backup);
        const auto database = readback::open(folder / "busy.bak", false);
        const engine::ObjectId table = readback::tableId(*database, u"dbo", u"T");
        std::vector<std::string> ids;
        engine::RowPosition next = 0;
        do {
            // Each piece has a cursor of its own, so the repeated rows must be recognized from the
            // position alone and not from what an earlier cursor saw.
            const auto cursor = database->rows(table, next);
            // Pieces of two rows against three rows to a page let the starts fall at changing
            // places within a page.
            for (int row = 0; row < 2 && cursor->next(); ++row) {
                ids.emplace_back(cursor->values()[0].bytes);
            }
            // One more row is fetched just for its position, and the next piece begins with it. A
            // position of 0 ends the loop.
            next = cursor->next() ? cursor->position() : 0;
        } while (next != 0);
        // The right number and no two equal ids together prove that each row came exactly once.
        EXPECT_EQ(ids.size(), rowCount);
        std::ranges::sort(ids);
        EXPECT_EQ(std::ranges::adjacent_find(ids), ids.end());
    }
}

/// The server wrote them behind one page of the lists, and its log is damaged.
TEST(LargeTableOfAWorkingServer, IsShownToItsEndHoweverManyRowsNoListHas) {
    // The rows from 5000 to 74999 are the ones that vanish from the lists. The 4000 behind them
    // are long, so that enough pages follow that are still listed.
    constexpr std::uint64_t firstUnlisted = 5000, shortRows = 75000, allRows = shortRows + 4000;
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "busy.bak";
    support::Table table = towns("T", false);
    table.rows = [](std::uint64_t index, support::Row& row) {
        row = {index, std::string(index < shortRows ? 0 : 2200, '.')};
        return index < allRows;
    };
    support::WrittenSet set;
    {
        // The block ends the writer before Damage opens the same file.
        support::BackupWriter writer(path);
        writer.recordPlaces();
        set = writer.addFull({.tables = {table}}, {.isServerBusy = true});
    }
    const support::RowPlaces& places = set.database.places.at("dbo.T");
    const auto extentOf = [&](std::uint64_t row) { return places[row].back().page / support::pagesPerExtent; };
    // Whole extents are taken, so some rows next to the two borders are unlisted as well.
    const std::uint32_t first = extentOf(firstUnlisted), last = extentOf(shortRows - 1);
    Damage damage(path, set);
    std::uint32_t owner = 0;
    damage.edit([&](const auto& page) { return page.id == places[0].back(); },
                [&](const char* page) { owner = get<std::uint32_t>(page + ownerObject); });
    damage.edit(
        [&](const auto& page) { return page.type == support::PageType::IndexAllocation && page.owner.object == owner; },
        [&](char* page) {
            for (std::uint32_t extent = first; extent <= last; ++extent) {
                page[listBits + extent / 8] &= ~(1 << extent % 8);
            }
        });
    std::set<PageId> late;
    // Everything up to the last unlisted extent is marked late, listed or not. The set keeps a
    // page from being edited once for each of its rows.
    for (std::uint64_t row = 0; row < allRows && extentOf(row) <= last; ++row) {
        late.insert(places[row].back());
    }
    for (const PageId id : late) {
        damage.edit([id](const auto& page) { return page.id == id; }, support::changeLate);
    }
    loseLog(path, set);

    for (const bool isAdvanced : {false, true}) {
        const auto database = readback::open(path, isAdvanced);
        const engine::ObjectId id = readback::tableId(*database, u"dbo", u"T");
        const std::uint64_t before = database->bytesRead();
        std::vector<std::string> ids;
        // 79000 rows in pieces of 5000 make 16 cursors. The condition on the number of ids ends
        // the loop if the positions ever go round in a circle. The bound of 20 file sizes below
        // leaves each cursor little more than one pass over the file.
        engine::RowPosition next = 0;
        do {
            const auto cursor = database->rows(id, next, 0, nullptr, engine::Database::Look::Brief);
            for (int row = 0; row < 5000 && cursor->next(); ++row) {
                ids.emplace_back(cursor->values()[0].bytes);
            }
            next = cursor->next() ? cursor->position() : 0;
        } while (next != 0 && ids.size() <= allRows);
        // To look up a page takes its own extent, and none of those behind it.
        EXPECT_LT(database->bytesRead() - before, 20 * std::filesystem::file_size(path));
        EXPECT_EQ(ids.size(), allRows);
        std::ranges::sort(ids);
        EXPECT_EQ(std::ranges::adjacent_find(ids), ids.end());
    }
}

/// Nothing tells then what was changed late, so there is nothing to look for.
TEST(LargeTableOfAWorkingServer, IsShownAtOnceWhereADifferentialIsCutOff) {
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "cut.bak";
    const support::Database base{.tables = {towns("T", false, littleInLarge.rowLength)}};
    support::Database now = base;
    now.tables.push_back(towns("New", false));
    std::uint64_t end = 0;
    {
        support::BackupWriter writer(path);
        writer.addFull(base);
        // Remembers where the log of the differential begins. Cutting the file there leaves its
        // pages in place and takes away the log.
        end = writer.addDifferential(base, now, 1).log.front().offset;
    }
    std::filesystem::resize_file(path, end);
    const auto database = readback::open(path, false, 1);
    const std::uint64_t before = database->bytesRead();
    EXPECT_TRUE(database->rows(readback::tableId(*database, u"dbo", u"T"))->next());
    // A tenth of the row bytes, 880 thousand, is allowed for the first row, so the table can't
    // have been searched through beforehand.
    EXPECT_LT(database->bytesRead() - before, littleInLarge.rowLength * rowCount / 10);
}

/// What is looked up for a late page may lie where the walk has not come yet.
TEST(LargeTableOfAWorkingServer, IsReadToItsEndWhereFreeSpaceIsLostFurtherOn) {
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", littleInLarge, "T", {1350});
    const PageId far = backup.leaf(rowCount - 1);
    ASSERT_NE(far.file, backup.leaf(500).file);
    // The link gets all six bytes, because its target lies in another file. Looking it up asks for
    // the free space of that file long before the walk gets there, and this is where it is lost.
    backup.edit(backup.leaf(500), [far](char* page) {
        far.stored().copy(page + previousPage, 6);
        support::changeLate(page);
    });
    backup.loseFreeSpace(far.file);
    const auto database = readback::open(folder / "busy.bak", false);
    EXPECT_EQ(readback::rows(*database, readback::tableId(*database, u"dbo", u"T")).size(), rowCount);
}

TEST(LargeTableOfAWorkingServer, IsShownAtOnceWhereFreeSpaceIsLostFurtherOn) {
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", littleInLarge, "T", {1350});
    const PageId far = backup.leaf(rowCount - 1);
    ASSERT_NE(far.file, backup.leaf(500).file);
    // The late page is the last one, in the file whose free space is lost. The first row must come
    // without a scan of everything, which isAdvanced shows, and the full reading afterwards must
    // still find 4000 rows.
    backup.changeLate(far);
    backup.loseFreeSpace(far.file);
    const auto database = readback::open(folder / "busy.bak", false);
    const engine::ObjectId table = readback::tableId(*database, u"dbo", u"T");
    const auto rows = database->rows(table);
    ASSERT_TRUE(rows->next());
    EXPECT_FALSE(database->isAdvanced());
    EXPECT_EQ(readback::rows(*database, table).size(), rowCount);
}

TEST(LargeTableOfAWorkingServer, IsShownAtOnceWhereTheLogIsDamaged) {
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", muchInLarge, "T");
    backup.changeLate(backup.leaf(0));
    backup.loseLog();
    const auto database = readback::open(folder / "busy.bak", false);
    const std::uint64_t before = database->bytesRead();
    const engine::ObjectId table = readback::tableId(*database, u"dbo", u"T");
    ASSERT_TRUE(database->rows(table, 0, 0, nullptr, engine::Database::Look::Brief)->next());
    // A quarter of the row bytes is 2.2 million, so the first row must not wait for a search
    // through the table, although the damaged log leaves open what was changed.
    EXPECT_LT(database->bytesRead() - before, muchInLarge.rowLength * rowCount / 4);
    EXPECT_THAT(database->condition(table).text(), testing::HasSubstr(word));
}

/// What the lists lack may lie before or behind the page that leads there.
TEST(LargeTableOfAWorkingServer, GivesEachRowOnceWhereAPassOverEverythingBeginsInItsMiddle) {
    // The first pair lets the link lead forward to the unlisted page, the second one back to a
    // page that the walk has already passed.
    for (const auto& [rowOfSplit, rowOfMade] : {std::pair(500, 3999), std::pair(3999, 500)}) {
        SCOPED_TRACE(rowOfMade);
        const readback::TemporaryFolder folder;
        Backup backup(folder / "busy.bak", littleInLarge, "T", {1150, 100});
        const PageId split = backup.leaf(rowOfSplit);
        const PageId made = backup.unlistExtent(rowOfMade);
        const PageId between = backup.leaf(3500);
        // The page of row 3500 must lie in a file between the other two, so that the walk meets
        // the lost free space after the one and before the other.
        ASSERT_LT(std::min(split, made).file, between.file);
        ASSERT_LT(between.file, std::max(split, made).file);
        // Writes the whole link with its file, as the two pages are in different files, and marks
        // the page as late.
        const auto link = [&](PageId page, std::size_t place, PageId other) {
            backup.edit(page, [&](char* bytes) {
                other.stored().copy(bytes + place, 6);
                support::changeLate(bytes);
            });
        };
        link(split, nextPage, made);
        link(made, previousPage, split);
        // Makes the walk change over to a pass over everything when it reaches this file. That
        // isAdvanced is false after the first row and true at the end proves that the change fell
        // into the middle of the reading.
        backup.loseFreeSpace(between.file);
        const auto database = readback::open(folder / "busy.bak", false);
        const auto rows = database->rows(readback::tableId(*database, u"dbo", u"T"));
        ASSERT_TRUE(rows->next());
        EXPECT_FALSE(database->isAdvanced());
        std::uint64_t count = 1;
        while (rows->next()) {
            ++count;
        }
        EXPECT_TRUE(database->isAdvanced());
        EXPECT_EQ(count, rowCount);
    }
}

/// Rows may come twice then, but never without a word.
TEST(LargeTableOfAWorkingServer, LosesNothingWhereTheLogNamesTooFewPages) {
    // The two arrays differ in length and thus in type; as spans they can stand in one list.
    for (const auto& some : {std::span<const ServerCase>(cases), std::span<const ServerCase>(hiddenCases)}) {
        for (const ServerCase& own : some) {
            SCOPED_TRACE(own.name);
            const readback::TemporaryFolder folder;
            Backup backup(folder / "busy.bak", littleInLarge, own.table);
            own.work(backup);
            // Comes after the case, so that the entries made by it are among those that get
            // dropped.
            backup.loseHalfOfLog();
            const auto database = readback::open(folder / "busy.bak", false);
            const engine::ObjectId table = readback::tableId(*database, u"dbo", engine::toUtf16(own.table));
            // Compares ids instead of lines and gathers them in a set: rows may come twice here,
            // and an older text of a row may be shown. What counts is that no expected id is
            // missing.
            std::set<std::string> ids;
            for (const std::string& line : readback::rows(*database, table)) {
                ids.insert(line.substr(0, line.find('\t')));
            }
            const std::vector<std::string> lines = backup.lines(own.table);
            EXPECT_TRUE(std::ranges::all_of(
                lines, [&ids](const std::string& line) { return ids.contains(line.substr(0, line.find('\t'))); }));
            const std::string text = database->condition(table).text();
            EXPECT_EQ(text.find(word) != std::string::npos, own.isTold) << text;
        }
    }
}

/// Before anybody has read so far.
TEST(LargeTableOfAWorkingServer, IsToldToBeUncertainWhenItIsLookedAtFirst) {
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", littleInLarge, "T");
    // Nothing but the last page is late, so the condition has to be found out without waiting for
    // a reader to come to it.
    backup.changeLate(backup.leaf(rowCount - 1));
    const auto database = readback::open(folder / "busy.bak", false);
    EXPECT_THAT(database->condition(readback::tableId(*database, u"dbo", u"T")).text(), testing::HasSubstr(word));
}

/// Then the lists that the walk began with don't say the same any more.
TEST(LargeTableOfAWorkingServer, IsReadToItsEndWhileAnotherReaderPassesOverEverything) {
    const readback::TemporaryFolder folder;
    Backup backup(folder / "busy.bak", littleInLarge, "T", {1400});
    const PageId other = backup.leaf(rowCount - 1, "Other");
    // The setup needs T within one file and the end of Other in a second one. Then the loss of
    // free space further down concerns Other, and reading T alone doesn't run into it.
    ASSERT_EQ(backup.leaf(rowCount - 1).file, backup.leaf(0).file);
    ASSERT_NE(backup.leaf(0).file, other.file);
    backup.unlistExtent(rowCount - 1);
    backup.loseFreeSpace(other.file);
    const auto database = readback::open(folder / "busy.bak", false);
    const auto begun = database->rows(readback::tableId(*database, u"dbo", u"T"));
    std::size_t count = 0;
    // The count is tested before the next row is fetched; the other way round a fourth row would
    // be taken and not counted.
    for (; count < 3 && begun->next(); ++count) {
    }
    ASSERT_FALSE(database->isAdvanced());
    // Reading Other runs into the lost free space and turns the shared database to the advanced
    // scan, while `begun` is still in the middle of T.
    readback::rows(*database, readback::tableId(*database, u"dbo", u"Other"));
    ASSERT_TRUE(database->isAdvanced());
    while (begun->next()) {
        ++count;
    }
    EXPECT_EQ(count, rowCount);
}

/// What tells of its pages may be wrong without any damage that shows.
TEST(SmallTableOfAQuietServer, GivesEachRowOnceWhereItsListsAreWrong) {
    const Work nothingInSmall{"NothingInASmallTable", false, 300};
    const readback::TemporaryFolder folder;
    Backup backup(folder / "quiet.bak", nothingInSmall, "Heap");
    for (const std::uint64_t row : {300, 2000, 3999}) {
        // No page is marked late here. With a quiet server the lists are the one thing that is
        // wrong, and the rows must be found nevertheless.
        backup.unlist(backup.leaf(row));
    }
    // Opens the backup anew on each call, because the file is changed between the two comparisons.
    const auto linesOf = [&folder](const char* table) {
        const auto database = readback::open(folder / "quiet.bak", false);
        return readback::sorted(
            readback::rows(*database, readback::tableId(*database, u"dbo", engine::toUtf16(table))));
    };
    EXPECT_EQ(linesOf("T"), backup.lines("T"));

    // The empty change leaves the doubled page without a sign of being late, so the pointers alone
    // tell which of the two copies counts.
    moveRowsOn(backup, [](char*) {});
    backup.loseFreeSpace(1);
    EXPECT_EQ(linesOf("Heap"), backup.lines("Heap"));
}

/// Of the last table.
void losePlaceOfFirstColumn(Damage& damage) {
    constexpr std::uint32_t places = 3;
    constexpr std::size_t rowset = 4, column = 12;
    char* last = nullptr;
    damage.edit(
        [](const auto& page) { return page.owner.object == places && !page.next && Damage::isSystemTable(page); },
        [&](char* page) {
            for (std::size_t slot = 0; slot < get<std::uint16_t>(page + slotCount); ++slot) {
                char* const record = page + get<std::uint16_t>(page + pageSize - 2 - 2 * slot);
                // Keeps the last record that describes column 1, which belongs to the table the
                // comment above speaks of. The pointer leads into the page's bytes and is used
                // within the same call.
                last = get<std::int32_t>(record + column) == 1 ? record : last;
            }
            ASSERT_NE(last, nullptr);
            // The record now names another set of rows, so for its own table the first column has
            // no known place any more.
            put<std::uint64_t>(last + rowset, 1);
        });
}

/// The server of 2000 keeps no computed column in its rows, and yet may order them by one. Of newer ones the place of a
/// column may be lost.
TEST(TableOfAWorkingServer, KeepsItsRowsWhereOnlyAPartOfTheirKeysIsKnown) {
    constexpr std::uint16_t old = 539, recent = 904;
    for (const std::uint16_t version : {old, recent}) {
        SCOPED_TRACE(version);
        const readback::TemporaryFolder folder;
        const std::filesystem::path path = folder / "busy.bak";
        support::Table table = towns("T", false);
        table.columns.push_back({.name = "Country", .type = "int"});
        table.columns.push_back({.name = "Half", .type = "int", .computed = "([ID]/2)"});
        // In both versions Country stays readable and the second part of the key is what goes
        // missing: the computed column for 539, the ID whose place gets lost for 904.
        table.keys = {{.name = "PK_T", .columns = {"Country", version == old ? "Half" : "ID"}}};
        table.rows = [rows = table.rows](std::uint64_t index, support::Row& row) {
            const bool isOne = rows(index, row);
            // Country is 49 in each row. A reader that compared rows by the known part of the key
            // alone would take all 4000 for the same one and keep a single row.
            row.emplace_back(49);
            return isOne;
        };
        support::WrittenSet set;
        {
            support::BackupWriter writer(path);
            writer.recordPlaces();
            set = writer.addFull({.version = version, .tables = {table}, .protection = support::PageProtection::None},
                                 {.isServerBusy = true});
        }
        Damage damage(path, set);
        const PageId late = set.database.places.at("dbo.T")[500].back();
        damage.edit([late](const auto& page) { return page.id == late; }, support::changeLate);
        if (version == recent) {
            losePlaceOfFirstColumn(damage);
        }
        for (const bool isAdvanced : {false, true}) {
            const auto database = readback::open(path, isAdvanced);
            EXPECT_EQ(readback::rows(*database, readback::tableId(*database, u"dbo", u"T")).size(), rowCount);
        }
    }
}

/// Nothing tells of such early days which end of their bytes comes first.
TEST(TableOfAWorkingServer, KeepsItsRowsWhereTheirCompressedKeysCantBeRead) {
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "busy.bak";
    support::Table table = towns("T", false);
    table.columns.front().type = "date";
    table.compression = support::Compression::Row;
    table.rows = [rows = table.rows](std::uint64_t index, support::Row& row) {
        const bool isOne = rows(index, row);
        // Gives each row a date of its own with a one-digit day: row 10 becomes 1001-01-02 and the
        // last one, 3999, becomes 1444-01-04.
        row.front() = std::to_string(1000 + index / 9) + "-01-0" + std::to_string(1 + index % 9);
        return isOne;
    };
    support::WrittenSet set;
    {
        support::BackupWriter writer(path);
        writer.recordPlaces();
        set = writer.addFull({.tables = {table}}, {.isServerBusy = true});
    }
    const PageId late = set.database.places.at("dbo.T")[500].back();
    Damage(path, set).edit([late](const auto& page) { return page.id == late; }, support::changeLate);
    const auto database = readback::open(path, false);
    const std::vector<std::string> lines = readback::rows(*database, readback::tableId(*database, u"dbo", u"T"));
    // The rows must all be there even though their key can't be turned into text. Dropping them as
    // repeats, or for want of a key, would lose data without a word.
    ASSERT_EQ(lines.size(), rowCount);
    EXPECT_THAT(lines.front(), testing::HasSubstr("unreadable"));
}

// Runs with the large tables, among them the one whose log is damaged, since these cases are about
// changes that no page shows.
INSTANTIATE_TEST_SUITE_P(Hidden, WorkingServer,
                         testing::Combine(testing::Values(littleInLarge, muchInLarge, unknownInLarge),
                                          testing::ValuesIn(hiddenCases)),
                         [](const auto& test) {
                             return std::string(std::get<0>(test.param).name) + std::get<1>(test.param).name;
                         });

// A single case, so its name is empty and the tests are named after the amount of work alone.
INSTANTIATE_TEST_SUITE_P(Linked, WorkingServer,
                         testing::Combine(testing::Values(muchInSmall, littleInLarge, unknownInLarge),
                                          testing::Values(ServerCase{"", leadToNewPageFromBehindAlone})),
                         [](const auto& test) { return std::string(std::get<0>(test.param).name); });

// Takes the first case whose name contains "Split". Renaming or reordering the cases changes what
// the old format is tested with, and without a match the instantiation below would read past the
// array.
bool isOfSplitPage(const ServerCase& one) {
    return std::string_view(one.name).find("Split") != std::string_view::npos;
}

INSTANTIATE_TEST_SUITE_P(Old, WorkingServer,
                         testing::Combine(testing::Values(muchInOld),
                                          testing::Values(*std::ranges::find_if(cases, isOfSplitPage))),
                         [](const auto& test) { return std::string(std::get<0>(test.param).name); });

/// Of objects on a page that was not copied any more nothing else would tell.
TEST(CatalogueOfAWorkingServer, IsToldToLackAPageThatWasAddedTooLate) {
    // The page number equals 900 × 8, far behind the end of this small backup.
    constexpr std::uint32_t objects = 34, notInBackup = 7200;
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "busy.bak";
    Damage damage(path, support::BackupWriter(path).addFull({.tables = {towns("T", false)}}, {.isServerBusy = true}));
    damage.edit(
        [](const auto& page) { return page.owner.object == objects && !page.next && Damage::isSystemTable(page); },
        [](char* page) {
            // The last page of the objects table gets a successor in file 1 that was not copied.
            // Marking the page as late makes the link look like one that the server added during
            // the backup.
            put<std::uint32_t>(page + nextPage, notInBackup);
            put<std::uint16_t>(page + nextPage + 4, 1);
            support::changeLate(page);
        });
    for (const bool isAdvanced : {false, true}) {
        const auto database = readback::open(path, isAdvanced);
        EXPECT_EQ(database->isAdvanced(), isAdvanced);
        // Exactly one sentence is expected, so the missing page must not be reported a second
        // time, for instance as damage.
        EXPECT_THAT(database->condition().sentences(),
                    testing::ElementsAre(testing::HasSubstr("the server added it while the backup ran")));
    }
}

}  // namespace
