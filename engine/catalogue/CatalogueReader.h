#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Database.h"
#include "engine/catalogue/Catalogue.h"
#include "engine/catalogue/SystemRecords.h"
#include "engine/container/BackupFile.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// Where the text of an object is kept.
struct StoredText {
    std::vector<RecordId> pieces;  // in order
};

/// All that the system tables tell: the catalogue for the outside, and what is needed to get at rows and texts.
struct StoredCatalogue {
    Catalogue catalogue;
    std::unordered_map<ObjectId, std::vector<Rowset>> rowsets;    // heap or clustered index of each table
    std::unordered_map<ObjectId, std::vector<StoredText>> texts;  // the object's own, then those of its numbered mates
};

/// Reads the system tables as servers of this layout keep them. Never `Layout::Detect`.
StoredCatalogue readCatalogue(const SystemRecords& records, const BackupSet& set, Layout layout, Progress* progress);

/// Joins the pieces. When one of them is lost, `text` has what is left.
ObjectText readPieces(const SystemRecords& records, const StoredText& stored, Layout layout);

/// The text of an object of the catalogue. `mayLackPieces`: some of the catalogue is destroyed.
ObjectText readText(const SystemRecords& records, const StoredCatalogue& catalogue, Layout layout, ObjectId object,
                    bool mayLackPieces);

}  // namespace engine
