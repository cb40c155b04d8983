#pragma once

#include <cstdint>

#include "engine/pages/PageSlots.h"
#include "engine/records/Record.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// Judges the records of a page whose header is right but whose checksum is not.
///
/// Random bytes pass for a record now and then, so more is asked than that its own counts agree: it must have the shape
/// that the page's header or the table's layout gives to every row.
class DamagedPage {
public:
    /// Why what comes from such a page may be wrong, and why a slot of it gives nothing.
    static constexpr const char* doubt = "their pages are damaged";
    static constexpr const char* brokenRecord = "this record is damaged";
    /// What says so may be the very damage.
    static constexpr const char* perhapsDeleted = "deleted, if this damaged page is right";

    /// Looks at bytes it does not own. `slots` are those of the page.
    DamagedPage(const char* page, const PageSlots& slots) : page_(page), slots_(slots) {}

    /// Whether the slot leads into the part of the page that is in use, and is the first to lead there.
    bool hasOwnRecord(std::uint16_t slot) const;

    /// Whether a record ends where another begins, or the part of the page that is in use ends. Compressed records have
    /// so little shape that this must speak for them.
    bool endsAtNeighbour(std::string_view record) const;

    /// Of a sound record in the ordinary format. `rowset` knows the shapes of rows that are older than some columns.
    bool hasShapeOfRow(const Record& record, const Rowset* rowset = nullptr) const;

private:
    const char* page_;
    const PageSlots& slots_;
};

}  // namespace engine
