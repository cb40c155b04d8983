#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace engine {

/// What is wrong with the rows of one table, as far as reading has shown it.
struct TableCondition {
    enum class Missing : std::uint8_t {
        None,
        Perhaps,  // something is destroyed, but it may have held no row
        Some,
    };

    /// Why no row can be read at all, as a sentence; empty when the table can be read.
    std::string unreadable;

    Missing missing = Missing::None;
    /// "6 pages can't be read (damaged)"
    std::string whyMissing;
    /// As the server last counted them, where the catalogue tells.
    std::optional<std::uint64_t> expectedRows;
    /// Known once the whole table was looked through.
    std::optional<std::uint64_t> foundRows;
    /// Damaged pages of the table or the catalogue were left out. The advanced scan would take what is sound in them.
    bool mayGainByAdvancedScan = false;

    /// Rows that come from damaged pages, and may hold wrong values.
    std::uint64_t doubtfulRows = 0;
    /// Rows of which a large value is cut off or lost.
    std::uint64_t incompleteRows = 0;
    /// Rows that are older than a column which allows no NULL have lost the value that it gave them.
    bool lacksLaterValues = false;
    /// The catalogue is damaged, and rows have more columns than it tells of.
    bool mayLackColumns = false;
    /// What tells which pages are in use is lost, and the server's count does not rule out that freed ones were read.
    bool mayHaveOldRows = false;
    /// The catalogue is damaged: the form of the rows alone tells that they are this table's, or what columns it has.
    bool isGuessed = false;
    /// What tells where its rows lie, or what columns these have, comes from damaged pages.
    bool isDoubtful = false;
    /// The server changed the table while the backup ran.
    bool wasChangedLate = false;
    /// Some of its pages may be older than the others, or a newer backup's.
    bool mayBeOutdated = false;
    /// Parts of another backup stand in this one, and may have taken the place of its pages.
    bool mayBeMixed = false;
    /// The columns whose alphabet isn't known, though nothing is damaged: "Name, City". Empty as a rule.
    std::string strangeColumns;
    /// Nothing is damaged, but the rows are compressed, and that form is known from descriptions only.
    bool isCompressed = false;

    /// Whether rows are, or may be, missing or wrong.
    bool hasLoss() const;
    /// Whether rows, or parts of them, are or may be missing.
    bool lacksAnything() const;
    /// Whether there are more than the server had counted.
    bool hasMoreRows() const { return foundRows && expectedRows && *foundRows > *expectedRows; }
    /// How many of `expectedRows` are not there, where that is known.
    std::optional<std::uint64_t> missingRows() const;

    /// For the window and the log, in UTF-8: "250 of 830 rows are missing: 6 pages can't be read (damaged)."
    /// Empty when there is nothing to say.
    std::string text() const;
};

}  // namespace engine
