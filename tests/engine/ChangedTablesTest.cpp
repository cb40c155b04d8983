/*
 * Checks how the engine finds out which rows of a table were changed while a busy server was being
 * backed up. The fixture writes a backup with one table, and Opened reads its catalogue to get at
 * the table's rowsets. One test rewrites pages in the file and asks LateChanges which keys are
 * outdated on which page; the other asks ChangedTables for a table again from within its own
 * progress report. Pages must be edited before the backup is opened.
 */
#include "engine/records/ChangedTables.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "engine/Errors.h"
#include "engine/catalogue/CatalogueReader.h"
#include "engine/catalogue/PageRecords.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/TemporaryFolder.h"

namespace {

/// A table of a busy server, as the parts of the engine see it.
class ChangedTable : public testing::Test {
protected:
    ChangedTable() {
        support::Table table{.name = "T"};
        // A row takes more than 2000 bytes, so a page has room for no more than four.
        table.columns = {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Town", .type = "char(2000)"}};
        table.keys = {{.name = "PK_T", .columns = {"ID"}}};
        // Index 5000 ends the table, which leaves the rows 0 to 4999.
        table.rows = [](std::uint64_t index, support::Row& row) {
            row = {index, "Aachen"};
            return index < 5000;
        };
        support::BackupWriter writer(path_);
        writer.recordPlaces();
        written_ = writer.addFull({.tables = {table}}, {.isServerBusy = true});
    }

    // Takes the last of the places recorded for the row; the row has to be one that was written.
    support::PageId leaf(std::size_t row) const { return written_.database.places.at("dbo.T")[row].back(); }

    // Has to stay before path_, which is built from it.
    const support::TemporaryFolder folder_;
    const std::filesystem::path path_ = folder_ / "busy.bak";
    support::WrittenSet written_;
};

/// The same backup, open.
struct Opened {
    explicit Opened(const std::filesystem::path& path) : file(path) {}

    // The members below are initialized in this order, each from those above it: the store needs
    // the file and the set, the catalogue needs the store and the losses, and rowsets refers into
    // stored.
    const engine::BackupFile file;
    const engine::BackupSet* const set = &file.sets().front();
    const engine::PageStore store{*file.file(), std::span(&set, 1)};
    engine::LossList losses;
    const engine::StoredCatalogue stored =
        engine::readCatalogue(engine::PageRecords(store, losses), *set, engine::Layout::Server2008, nullptr);
    const engine::ObjectId table = stored.catalogue.find(u"dbo", u"T")->id;
    const std::vector<engine::Rowset>& rowsets = stored.rowsets.at(table);
};

TEST_F(ChangedTable, HasEachRowOnceAlsoWhereMoreWereChangedThanFindRoom) {
    constexpr std::size_t pageNumber = 32, room = 40;
    const support::PageId split = leaf(1000);
    const support::PageId made = leaf(2000);
    {
        support::Damage damage(path_, written_);
        const auto edit = [&](support::PageId id, const std::function<void(char* page)>& change) {
            damage.edit([id](const auto& page) { return page.id == id; }, change);
        };
        // Steps of four rows reach a new leaf each time: 20 pages with up to 80 rows, twice what
        // there is room for.
        for (std::size_t row = 0; row < 2 * room; row += 4) {
            edit(leaf(row), support::changeLate);
        }
        std::string copy;
        // Reads without changing; the copy must exist before the other page is overwritten with
        // it.
        edit(split, [&](const char* page) { copy.assign(page, support::Page::size); });
        // Both pages now hold the same rows, as after a split. The copied header names the wrong
        // page until its number is put right, and the late change comes last because the copy
        // would wipe it out.
        edit(made, [&](char* page) {
            copy.copy(page, copy.size());
            support::put<std::uint32_t>(page + pageNumber, made.page);
            support::changeLate(page);
        });
    }
    const Opened backup(path_);
    const auto changes = engine::LateChanges::of(backup.store, backup.rowsets, nullptr, nullptr, room);
    std::string page(engine::pageSize, '\0');
    for (const support::PageId one : {split, made}) {
        const engine::PageId id{one.file, one.page};
        ASSERT_TRUE(backup.store.readIfThere(id, page.data()));
        const auto keys = engine::RowKeys(backup.rowsets.front()).all(page.data());
        // Without keys the counts below would agree at zero and prove nothing.
        EXPECT_FALSE(keys.empty());
        EXPECT_EQ(std::ranges::count_if(keys, [&](const auto& key) { return changes.isOutdated(key, id); }),
                  one == split ? keys.size() : 0);
    }
}

/// Whoever hears of the progress may ask for the same table again, or wait for somebody who does.
TEST_F(ChangedTable, CanBeAskedForWhileTheLogIsRead) {
    constexpr std::uint64_t length = std::uint64_t{4} << 30;
    // The temporary stream is closed at the end of the statement, before the file is extended with
    // zeros to its full length.
    std::ofstream(folder_ / "log") << '\0';
    std::filesystem::resize_file(folder_ / "log", length);
    const engine::InputFile log(folder_ / "log");
    Opened backup(path_);
    engine::BackupSet set = *backup.set;
    set.log = {{0, length}};

    engine::ChangedTables tables(backup.store, log, set, backup.losses);
    class AskAgain : public engine::Progress {
    public:
        explicit AskAgain(std::function<void()> ask) : ask_(std::move(ask)) {}
        void begin(Phase, std::uint64_t) override {}
        bool advance(std::uint64_t) override {
            if (ask_) {
                // Emptied before it is called, so the question is asked once even if this object
                // hears of progress again meanwhile.
                std::exchange(ask_, nullptr)();
            }
            return false;
        }

    private:
        std::function<void()> ask_;
    };
    const auto ask = [&](AskAgain progress) {
        tables.changesOf(backup.table, backup.rowsets, engine::Database::Look::Whole, &progress);
    };
    // Both calls end in Stopped because advance() returns false. The inner one runs inside the
    // outer one's report, so a lock held during that report would leave it waiting for ever.
    EXPECT_THROW(ask(AskAgain([&] { EXPECT_THROW(ask(AskAgain(nullptr)), engine::Stopped); })), engine::Stopped);
}

}  // namespace
