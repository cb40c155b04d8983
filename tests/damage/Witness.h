#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/Database.h"

namespace damage {

/// What one opening of a set shows: its rows, and what the user is told.
struct Testimony {
    struct Table {
        std::string name;
        std::vector<std::uint64_t> rows;  // a number for the text of each, sorted
        std::string told;                 // above its rows
        bool hasLoss = false;             // in the log of who saves it
    };

    engine::BackupSet set;
    std::u16string formerName;                       // by which the database itself may still go
    std::string refusal;                             // why it can't be opened
    std::map<engine::ObjectId, Table> tables;        // users' own
    std::map<std::string, std::string> definitions;  // see `definitionsOf`
    engine::DatabaseCondition condition;

    bool isSilent() const;
    /// Whether anything that was said of the whole names the advanced scan.
    bool namesAdvancedScan() const;
};

/// All sets of a file. One that is refused as a whole gives a single refusal.
std::vector<Testimony> hear(const std::filesystem::path& file, bool isAdvanced);

/// What a spoilt file gives, by what the whole one has.
struct Verdict {
    /// A line for each table with too few, foreign or old rows, and for each object with another name, text or columns,
    /// of which nothing is said.
    std::vector<std::string> hidden;
    /// How many of these no count gives away: there are as many rows or objects.
    std::size_t countedRight = 0;
    /// The same where something is said of the backup, but nothing above these rows.
    std::vector<std::string> unsaid;
    std::size_t sets = 0;
    std::size_t mixedSets = 0;
    std::size_t rightRows = 0;
    std::size_t foreignRows = 0;
    std::size_t doubtedTables = 0;  // that have all their rows, and no others
};

/// `whole` has the sets of the file before it was spoilt, the last of which is missed only if something of it is left.
Verdict judge(const std::vector<Testimony>& whole, const std::vector<Testimony>& spoilt, bool isNewestLeft);

/// What the quick scan has lost, the advanced one would bring, and no word of the quick one says so.
std::vector<std::string> unnamed(const std::vector<Testimony>& quick, const std::vector<Testimony>& advanced);

}  // namespace damage
