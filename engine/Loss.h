#pragma once

#include <cstdint>
#include <string>

#include "engine/catalogue/Catalogue.h"

namespace engine {

/// What could not be read, in which table and why.
struct Loss {
    static constexpr ObjectId noTable = 0;  // met while the catalogue was read

    enum class Kind : std::uint8_t {
        Missing,
        Salvageable,  // missing, but the advanced scan would take what is sound in these pages
        Unlisted,     // it can't be told whether rows are missing with these
        Unused,       // the same of pages that may never have been in use: the number of rows tells
        Incomplete,   // records that are there, without a part of a large value
        Older,        // records have lost the value of a column that was added later
        Doubtful,     // records that are there, from damaged pages
        Narrowed,     // records have more columns than the catalogue tells of
        Freed,        // pages are taken without knowing whether they are still in use
        Late,         // changed while the backup ran: rows may be missing or come twice
        Outdated,     // pages that may be older or newer than the others
    };

    ObjectId table = noTable;
    Kind kind = Kind::Missing;
    std::uint64_t pages = 0;
    std::uint64_t records = 0;
    std::string why;

    /// "2 pages can't be read (damaged)"
    std::string text() const;
};

}  // namespace engine
