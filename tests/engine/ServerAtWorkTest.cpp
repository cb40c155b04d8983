#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>
#include <set>

#include "tests/engine/ReadBack.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"

namespace {

using support::get;
using support::put;

constexpr std::size_t rowCount = 10000;
constexpr std::size_t leavesAtWork = 100, spareLeaves = 30;

/// By their numbers; all pages are in one file.
using Page = std::uint32_t;

struct Leaf {
    std::vector<std::size_t> rows;  // none: nobody uses it
    Page previous = 0;
    Page next = 0;
    std::uint32_t change = 0;  // when it was the last time, 0 = before the backup began
};

support::Table largeTable() {
    support::Table table{.name = "T"};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Town", .type = "char(800)"}};
    table.keys = {{.name = "PK_T", .columns = {"ID"}}};
    table.rows = [](std::uint64_t index, support::Row& row) {
        row = {index, "Aachen"};
        return index < rowCount;
    };
    return table;
}

/// Moves rows between the leaves of a clustered table, as a server does, at random and one step after the other.
class Server {
public:
    /// The last leaves are spare ones.
    Server(std::map<Page, Leaf> leaves, std::size_t rowsOfPage, std::uint32_t seed)
        : leaves_(std::move(leaves)), rowsOfPage_(rowsOfPage), random_(seed) {}

    const std::map<Page, Leaf>& leaves() const { return leaves_; }
    const std::set<Page>& changed() const { return changed_; }

    std::size_t below(std::size_t limit) { return random_() % limit; }

    void work() {
        ++now_;
        const Page page = any(true);
        switch (below(4)) {
            case 0:
                change(page);
                break;
            case 1:
                split(page);
                break;
            case 2:
                fillUp(page);
                break;
            default:
                changePlaces(page, any(true));
        }
    }

private:
    Page any(bool isUsed) {
        std::vector<Page> some;
        for (const auto& [page, leaf] : leaves_) {
            if (leaf.rows.empty() != isUsed) {
                some.push_back(page);
            }
        }
        return some.empty() ? 0 : some[below(some.size())];
    }

    /// Does nothing to leaves of which no work is done.
    void change(Page page, Page Leaf::*link = nullptr, Page to = 0) {
        const auto leaf = leaves_.find(page);
        if (leaf == leaves_.end()) {
            return;
        }
        leaf->second.change = now_;
        changed_.insert(page);
        if (link != nullptr) {
            leaf->second.*link = to;
        }
    }

    void split(Page page) {
        const Page made = any(false);
        std::vector<std::size_t>& rows = leaves_[page].rows;
        if (made == 0 || rows.size() < 2) {
            return;
        }
        const auto half = rows.begin() + static_cast<std::ptrdiff_t>(rows.size() / 2);
        leaves_[made] = {{half, rows.end()}, page, leaves_[page].next};
        rows.erase(half, rows.end());
        change(made);
        change(leaves_[made].next, &Leaf::previous, made);
        change(page, &Leaf::next, made);
    }

    /// With rows of the next one, which is given up when it has no more.
    void fillUp(Page page) {
        const Page next = leaves_[page].next;
        if (!leaves_.contains(next)) {
            return;
        }
        std::vector<std::size_t>& rows = leaves_[page].rows;
        std::vector<std::size_t>& others = leaves_[next].rows;
        const auto end =
            others.begin() + static_cast<std::ptrdiff_t>(std::min(rowsOfPage_ - rows.size(), others.size()));
        rows.insert(rows.end(), others.begin(), end);
        others.erase(others.begin(), end);
        change(page);
        change(next);
        if (others.empty()) {
            change(leaves_[next].next, &Leaf::previous, page);
            change(page, &Leaf::next, leaves_[next].next);
        }
    }

    void changePlaces(Page one, Page other) {
        if (one == other || leaves_[one].next == other || leaves_[other].next == one) {
            return;
        }
        std::swap(leaves_[one], leaves_[other]);
        for (const Page page : {one, other}) {
            change(page);
            change(leaves_[page].previous, &Leaf::next, page);
            change(leaves_[page].next, &Leaf::previous, page);
        }
    }

    std::map<Page, Leaf> leaves_;
    const std::size_t rowsOfPage_;
    std::mt19937 random_;
    std::uint32_t now_ = 0;
    std::set<Page> changed_;
};

/// A backup of that table, to whose leaves a server did its work meanwhile.
class Backup {
public:
    explicit Backup(const std::filesystem::path& file) : set_(write(file)), damage_(file, set_) {
        const support::RowPlaces& places = set_.database.places.at("dbo.T");
        std::vector<Page> chain;
        std::map<Page, Leaf> all;
        for (std::size_t row = 0; row < rowCount; ++row) {
            const Page page = places[row].back().page;
            if (chain.empty() || chain.back() != page) {
                chain.push_back(page);
            }
            all[page].rows.push_back(row);
        }
        const std::size_t begin = chain.size() / 2;
        for (std::size_t i = begin; i < begin + leavesAtWork; ++i) {
            leaves_[chain[i]] = {all[chain[i]].rows, chain[i - 1], chain[i + 1]};
        }
        rowsOfPage_ = all[chain[begin]].rows.size();
        damage_.edit([&](const auto& page) { return page.id.page == chain[begin]; },
                     [this](char* page) {
                         record_.assign(page + firstRecord, get<std::uint16_t>(slotOf(page, 1)) - firstRecord);
                     });
        // The others stay as they are.
        for (std::size_t i = chain.size() - spareLeaves; i < chain.size(); ++i) {
            leaves_[chain[i]] = {};
            all.erase(chain[i]);
        }
        for (const auto& [page, leaf] : all) {
            if (!leaves_.contains(page)) {
                rows_.insert(leaf.rows.begin(), leaf.rows.end());
            }
        }
    }

    /// Copies one leaf after the other while the server works.
    void copy(std::uint32_t seed) {
        Server server(leaves_, rowsOfPage_, seed);
        const std::size_t stepsBefore = server.below(30), pace = 1 + server.below(3);
        for (std::size_t step = 0; step < stepsBefore; ++step) {
            server.work();
        }
        for (const auto& [page, first] : leaves_) {
            write(page, server.leaves().at(page));
            if (server.below(pace) == 0) {
                server.work();
            }
        }
        for (const Page page : server.changed()) {
            damage_.logChange({1, page});
        }
    }

    /// The page that tells which ones are in use was copied before any spare one was.
    void hideSpareLeaves() {
        constexpr std::size_t firstState = 100;
        damage_.edit([](const auto& page) { return page.type == support::PageType::FreeSpace; },
                     [this](char* page) {
                         for (const auto& [id, leaf] : leaves_) {
                             page[firstState + id] = leaf.rows.empty() ? '\0' : page[firstState + id];
                         }
                     });
    }

    /// That stand on any page of the backup.
    const std::set<std::size_t>& rows() const { return rows_; }

private:
    static constexpr std::size_t firstRecord = 96;

    static support::WrittenSet write(const std::filesystem::path& file) {
        support::BackupWriter writer(file);
        writer.recordPlaces();
        return writer.addFull({.tables = {largeTable()}}, {.isServerBusy = true});
    }

    static char* slotOf(char* page, std::size_t number) { return page + support::Page::size - 2 - 2 * number; }

    /// All records are equal but for the row's number.
    void write(Page id, const Leaf& leaf) {
        constexpr std::size_t previousPage = 8, nextPage = 16, slotCount = 22, change = 44, key = 4;
        damage_.edit([id](const auto& page) { return page.id.page == id; },
                     [&](char* page) {
                         std::size_t end = firstRecord;
                         for (std::size_t slot = 0; slot < leaf.rows.size(); ++slot) {
                             record_.copy(page + end, record_.size());
                             put<std::uint32_t>(page + end + key, static_cast<std::uint32_t>(leaf.rows[slot]));
                             put<std::uint16_t>(slotOf(page, slot), static_cast<std::uint16_t>(end));
                             end += record_.size();
                         }
                         put<std::uint16_t>(page + slotCount, static_cast<std::uint16_t>(leaf.rows.size()));
                         put<std::uint32_t>(page + previousPage, leaf.previous);
                         put<std::uint32_t>(page + nextPage, leaf.next);
                         if (leaf.change != 0) {
                             support::changeLate(page);
                             put<std::uint32_t>(page + change, leaf.change);
                         }
                     });
        rows_.insert(leaf.rows.begin(), leaf.rows.end());
    }

    const support::WrittenSet set_;
    support::Damage damage_;
    std::map<Page, Leaf> leaves_;  // as they are when the backup begins
    std::size_t rowsOfPage_ = 0;
    std::string record_;
    std::set<std::size_t> rows_;
};

/// Whatever it did, no row comes twice, and each that was copied comes as long as the lists have its page.
TEST(ServerAtWork, LeavesEachRowOnceInTheBackup) {
    for (std::uint32_t seed = 0; seed < 12; ++seed) {
        SCOPED_TRACE(seed);
        const bool isAnyHidden = seed % 2 != 0;
        const readback::TemporaryFolder folder;
        Backup backup(folder / "busy.bak");
        backup.copy(seed);
        if (isAnyHidden) {
            backup.hideSpareLeaves();
        }
        const auto database = readback::open(folder / "busy.bak");
        const engine::ObjectId table = readback::tableId(*database, u"dbo", u"T");
        const auto cursor = database->rows(table);
        std::set<std::size_t> rows;
        while (cursor->next()) {
            EXPECT_TRUE(rows.insert(get<std::uint32_t>(cursor->values().front().bytes.data())).second);
        }
        EXPECT_TRUE(std::ranges::includes(backup.rows(), rows));
        EXPECT_TRUE(isAnyHidden || rows.size() == backup.rows().size());
        EXPECT_NE(database->condition(table).text().find("the table was changed while the backup ran"),
                  std::string::npos);
        EXPECT_FALSE(database->isAdvanced());
    }
}

}  // namespace
