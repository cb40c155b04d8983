/*
 * Opens a backup with the engine, writes down what its sets show, and measures a spoilt file by
 * the whole one. `hear` turns a file into one Testimony a set, or a refusal where the engine
 * throws Refused. The outer `judge` seeks among the whole sets the one a spoilt set resembles
 * most, by letting the inner `judge` compare each pair, and adds up the verdicts under the number
 * of the set. `unnamed` compares the row counts of the two scans. Nothing is kept between calls,
 * and the comparison relies on the rows coming sorted from `hear`.
 */
#include "tests/damage/Witness.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <limits>
#include <optional>
#include <tuple>

#include "engine/Errors.h"
#include "engine/container/FoundPages.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "tests/damage/Definitions.h"

namespace damage {

namespace {

// The engine's texts are searched for exactly these words, capital letter included. Were they
// worded otherwise there, `unnamed` would report each file of which the advanced scan brings more
// rows.
constexpr std::string_view advancedScan = "Advanced scan";

// Makes one number of each row: the texts of its columns, each followed by a tab, are hashed
// together. So a row with one changed value counts as another row, and no text has to be kept.
std::vector<std::uint64_t> rowsOf(const engine::Database& database, engine::ObjectId table) {
    std::vector<std::uint64_t> rows;
    const std::unique_ptr<engine::RowCursor> cursor =
        database.rows(table, 0, 0, nullptr, engine::Database::Look::Brief);
    std::string line;
    while (cursor->next()) {
        line.clear();
        for (std::size_t i = 0; i < cursor->columns().size(); ++i) {
            const engine::Value& value = cursor->values()[i];
            const char* why = "";
            // Null gets a mark of its own, or it would hash like an empty text.
            line += value.isNull() ? "\\N" : "";
            if (!value.isNull() && !engine::appendText(line, cursor->columns()[i]->type, value,
                                                       std::numeric_limits<std::size_t>::max(), why)) {
                // Where appendText answers false, `why` stands in the line for the value, and the
                // row still counts as one.
                line += why;
            }
            line += '\t';
        }
        rows.push_back(std::hash<std::string>()(line));
    }
    // `countMissing` runs set_difference over these lists, which needs both sorted. The order in
    // which the cursor brings the rows therefore plays no part.
    std::ranges::sort(rows);
    return rows;
}

Testimony hear(const engine::BackupFile& file, std::size_t set, bool isAdvanced) {
    Testimony all;
    // The set and its former name are taken before the `try`, so a set that is refused still has
    // them, and the outer `judge` can see by its name and date whether it may be the newest.
    all.set = file.sets()[set];
    for (const engine::PageRun& run : all.set.pages) {
        const std::u16string name = engine::bootPageOf(engine::ExtentMap(*file.file(), {run})).name;
        // Each run is looked at alone, and the first name that isn't empty stays.
        all.formerName = all.formerName.empty() ? name : all.formerName;
    }
    // Only Refused becomes part of the testimony; other exceptions go on to the caller. Tables
    // heard before the refusal stay in it: the outer `judge` passes them by, but `unnamed` counts
    // their rows.
    try {
        engine::OpenOptions options;
        options.advanced = isAdvanced;
        const auto database = engine::Database::open(file, set, options);
        for (const engine::Object& object : database->catalogue().objects) {
            if (object.type != engine::ObjectType::Table || object.isSystem) {
                continue;
            }
            Testimony::Table& table = all.tables[object.id];
            table.name = engine::toUtf8(object.name);
            // A table that can't be read keeps an empty list. Each of its rows then counts as
            // missing, which is a hidden loss unless something is told.
            if (database->unreadable(object.id).empty()) {
                table.rows = rowsOf(*database, object.id);
            }
            table.told = database->condition(object.id).text();
            // `told` and this are asked for separately, because the inner `judge` reports a table
            // with wrong rows where the first speaks and the second doesn't.
            table.hasLoss = database->condition(object.id, engine::Database::Look::Whole).hasLoss();
        }
        all.definitions = definitionsOf(*database);
        all.condition = database->condition();
    } catch (const engine::Refused& refused) {
        all.refusal = refused.what();
    }
    return all;
}

// Repeats count, since set_difference pairs equal numbers one by one: with {5, 5, 9} in `from` and
// {5, 9} in `in`, one 5 is left and the answer is 1.
std::size_t countMissing(const std::vector<std::uint64_t>& from, const std::vector<std::uint64_t>& in) {
    std::vector<std::uint64_t> missing;
    std::ranges::set_difference(from, in, std::back_inserter(missing));
    return missing.size();
}

/// Nothing guards a name, so a letter of it may be destroyed.
bool areAlike(const std::u16string& one, const std::u16string& other) {
    // "Shop" and "Shep" differ in one place and pass, "Shop" and "Step" in two and don't. A letter
    // too many or too few isn't forgiven, because the sizes must be equal.
    std::size_t others = 0;
    for (std::size_t i = 0; i < std::min(one.size(), other.size()); ++i) {
        others += one[i] != other[i] ? 1 : 0;
    }
    return one.size() == other.size() && others <= 1;
}

/// Whether the user would take the spoilt set for this one of the whole file. What it doesn't tell may be anything.
bool mayPassFor(const engine::BackupSet& spoilt, const Testimony& whole) {
    // A set with neither name nor year passes for each of the whole ones, and `closeness` has to
    // decide.
    const std::u16string& name = spoilt.databaseName;
    const bool isNamed = name.empty() || areAlike(name, whole.set.databaseName) || areAlike(name, whole.formerName);
    const bool isDated = spoilt.date.year == 0 || spoilt.date == whole.set.date;
    return isNamed && isDated;
}

std::string lineAt(const std::string& text, std::size_t at) {
    // Where no line break comes before `at`, rfind answers npos, and adding 1 wraps it to 0, the
    // start of the text. For "a\nbc" and 3, the break is found at 1, so the line begins at 2 and
    // is "bc".
    const std::size_t begin = at == 0 ? 0 : text.rfind('\n', at - 1) + 1;
    return text.substr(begin, text.find('\n', at) - begin);
}

std::string difference(const std::string& found, const std::string& wanted) {
    // Up to this place both texts are equal, so it lies in the same line of each. Where one text
    // is the beginning of the other, it is the length of the shorter, which `lineAt` can take.
    const auto at = static_cast<std::size_t>(std::ranges::mismatch(found, wanted).in1 - found.begin());
    return ": \"" + lineAt(found, at) + "\" in place of \"" + lineAt(wanted, at) + '"';
}

/// Of one set: what is said of it, and what it should have.
Verdict judge(const Testimony& whole, const Testimony& spoilt) {
    Verdict verdict;
    verdict.sets = 1;
    verdict.mixedSets = spoilt.condition.isMixed ? 1 : 0;
    const auto add = [&](const Testimony::Table& table, const std::string& what, bool isToldOfWhole) {
        (isToldOfWhole ? verdict.unsaid : verdict.hidden).push_back(table.name + ": " + what);
    };
    const bool isDoubted = spoilt.condition.hasLoss();
    const bool areForeignTold =
        spoilt.condition.isMixed || spoilt.condition.mayBeOutdated || spoilt.condition.lacksRepeats;
    for (const auto& [id, table] : whole.tables) {
        const auto found = spoilt.tables.find(id);
        if (found == spoilt.tables.end()) {
            // No rows are shown of which anything could be said.
            if (!isDoubted) {
                add(table, "is not there", false);
            }
            continue;
        }
        const std::vector<std::uint64_t>& rows = found->second.rows;
        // With rows {1, 2, 3} in the whole table and {2, 3, 4} here, 1 is missing and 4 is
        // foreign, which leaves 3 - 1 = 2 right rows.
        const std::size_t missing = countMissing(table.rows, rows);
        const std::size_t foreign = countMissing(rows, table.rows);
        verdict.rightRows += rows.size() - foreign;
        verdict.foreignRows += foreign;
        const bool isTold = !found->second.told.empty();
        if (missing == 0 && foreign == 0) {
            verdict.doubtedTables += isTold ? 1 : 0;
            continue;
        }
        const std::string what = std::to_string(foreign) + " foreign or old rows, " + std::to_string(missing) + " of " +
                                 std::to_string(table.rows.size()) + " missing";
        if (!isTold) {
            // A warning about the whole backup that explains foreign rows moves the line to
            // `unsaid`. It doesn't do so for a table that merely lacks rows, which stays hidden.
            add(table, what, foreign != 0 && areForeignTold);
            // The two can't both be 0 here, so equal numbers mean that foreign rows have taken the
            // place of right ones. With the second condition, only lines that went to `hidden` are
            // counted, so `countedRight` can't exceed the size of that list.
            verdict.countedRight += missing == foreign && !areForeignTold ? 1 : 0;
        } else if (!found->second.hasLoss) {
            add(table, what + ", and only the screen tells", false);
        }
    }
    for (const auto& [id, table] : spoilt.tables) {
        if (!whole.tables.contains(id) && !table.rows.empty()) {
            verdict.foreignRows += table.rows.size();
            // One whose name is lost has a made-up one, and that is said.
            if (table.told.empty() && !table.name.empty()) {
                add(table, "is a foreign table", isDoubted);
            }
        }
    }
    for (const auto& [name, definition] : whole.definitions) {
        const auto found = spoilt.definitions.find(name);
        // Where its text should stand, the user reads that it is lost.
        const bool isTold = isDoubted || (found != spoilt.definitions.end() && found->second.empty());
        const bool isSame = found != spoilt.definitions.end() && found->second == definition;
        if (!isSame && !isTold) {
            // An object with another text leaves the number of objects as it was, one that is gone
            // doesn't.
            verdict.countedRight += found != spoilt.definitions.end() ? 1 : 0;
            verdict.hidden.push_back(name + (found != spoilt.definitions.end()
                                                 ? difference(found->second, definition)
                                                 : " is not there: " + lineAt(definition, 0)));
        }
    }
    return verdict;
}

/// Which of several whole sets one that names none resembles.
auto closeness(const Verdict& verdict) {
    // Tuples are compared from the left: a set with one hidden line is farther off than one with
    // none, however many foreign rows the latter has.
    return std::tuple(verdict.hidden.size(), verdict.unsaid.size(), verdict.foreignRows);
}

std::size_t countRows(const std::vector<Testimony>& sets) {
    std::size_t rows = 0;
    for (const Testimony& set : sets) {
        for (const auto& [id, table] : set.tables) {
            rows += table.rows.size();
        }
    }
    return rows;
}

}  // namespace

bool Testimony::isSilent() const {
    return refusal.empty() && condition.sentences().empty() &&
           std::ranges::all_of(tables, [](const auto& entry) { return entry.second.told.empty(); });
}

bool Testimony::namesAdvancedScan() const {
    return refusal.find(advancedScan) != refusal.npos ||
           std::ranges::any_of(condition.sentences(),
                               [](const std::string& text) { return text.find(advancedScan) != text.npos; });
}

std::vector<Testimony> hear(const std::filesystem::path& file, bool isAdvanced) {
    std::vector<Testimony> sets;
    try {
        const engine::BackupFile backup(file, nullptr, engine::scanFor(isAdvanced));
        for (std::size_t set = 0; set < backup.sets().size(); ++set) {
            sets.push_back(hear(backup, set, isAdvanced));
        }
    } catch (const engine::Refused& refused) {
        // The caller gets one entry with the reason, so a refused file can be told from one
        // without sets.
        sets.emplace_back().refusal = refused.what();
    }
    return sets;
}

// Needs at least one whole set, because the last of them is taken for the newest.
Verdict judge(const std::vector<Testimony>& whole, const std::vector<Testimony>& spoilt, bool isNewestLeft) {
    Verdict all;
    bool isNewestThere = false;
    for (std::size_t set = 0; set < spoilt.size(); ++set) {
        if (!spoilt[set].refusal.empty()) {
            // A refused set has no rows worth comparing. It can only show that the newest is still
            // there, and isn't counted in `sets`.
            isNewestThere = isNewestThere || mayPassFor(spoilt[set].set, whole.back());
            continue;
        }
        std::optional<Verdict> own;
        const Testimony* resembled = nullptr;
        for (const Testimony& one : whole) {
            if (!mayPassFor(spoilt[set].set, one) || !one.refusal.empty()) {
                continue;
            }
            Verdict verdict = judge(one, spoilt[set]);
            // With `<=` the later of two equally close sets wins, so where nothing tells the
            // newest from an older one, it counts as found.
            if (!own || closeness(verdict) <= closeness(*own)) {
                own = std::move(verdict);
                resembled = &one;
            }
        }
        const std::string name = "set " + std::to_string(set + 1);
        if (!own) {
            ++all.sets;
            all.mixedSets += spoilt[set].condition.isMixed ? 1 : 0;
            // What says that it is a mixture may resemble none, and nobody takes anything from what has no objects.
            if (!spoilt[set].condition.isMixed && !spoilt[set].condition.hasNoObjects) {
                all.hidden.push_back(name + " resembles none");
            }
            continue;
        }
        isNewestThere = isNewestThere || resembled == &whole.back();
        for (const std::string& line : own->hidden) {
            all.hidden.push_back(name + ", " + line);
        }
        for (const std::string& line : own->unsaid) {
            all.unsaid.push_back(name + ", " + line);
        }
        all.countedRight += own->countedRight;
        all.sets += own->sets;
        all.mixedSets += own->mixedSets;
        all.rightRows += own->rightRows;
        all.foreignRows += own->foreignRows;
        all.doubtedTables += own->doubtedTables;
    }
    const auto isWarning = [](const Testimony& one) {
        const engine::DatabaseCondition& condition = one.condition;
        return !one.refusal.empty() || condition.successor != engine::DatabaseCondition::Successor::None ||
               condition.end != engine::DatabaseCondition::End::Read || condition.isMixed;
    };
    // One warning from any set is enough to excuse the loss. An empty `spoilt` has no set that
    // could warn, so it is reported too.
    if (isNewestLeft && !isNewestThere && std::ranges::none_of(spoilt, isWarning)) {
        all.hidden.emplace_back("the newest backup is not there");
    }
    return all;
}

std::vector<std::string> unnamed(const std::vector<Testimony>& quick, const std::vector<Testimony>& advanced) {
    const bool isNamed = std::ranges::any_of(quick, [](const Testimony& one) {
        return one.namesAdvancedScan() || std::ranges::any_of(one.tables, [](const auto& entry) {
                   return entry.second.told.find(advancedScan) != entry.second.told.npos;
               });
    });
    // Only sums over all sets and tables are compared, foreign rows included, so no whole backup
    // is needed here. With 90 rows from the quick scan and 100 from the advanced one a line is
    // due, with 100 and 100 none.
    const std::size_t there = countRows(quick);
    const std::size_t brought = countRows(advanced);
    if (isNamed || brought <= there) {
        return {};
    }
    return {"the advanced scan brings " + std::to_string(brought) + " rows in place of " + std::to_string(there) +
            ", and nothing names it: " + (quick.empty() ? "" : quick.front().refusal)};
}

}  // namespace damage
