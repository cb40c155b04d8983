#pragma once

#include <vector>

#include "tests/support/Plan.h"
#include "tests/support/SystemTables.h"

namespace support {

/// Fills the system tables with all that they say about a planned database and where its tables lie.
///
/// Called twice: before the tables are written, which shows how much room the rows need, and afterwards, when first
/// pages and row counts are known. Both times give rows of the same size.
void describeDatabase(Plan& plan, std::vector<SystemTable>& tables);

// One for each generation of system tables.
void describeDatabase2000(Plan& plan, std::vector<SystemTable>& tables);
void describeDatabase2005(Plan& plan, std::vector<SystemTable>& tables);

/// What both generations write alike.
SystemTable& tableNamed(std::vector<SystemTable>& tables, std::string_view name);
Cell identityValue(const PlannedColumn& column);
std::string paddedTypeCode(const std::string& type);
/// The names of the types that every database has.
std::vector<const char*> systemTypes(const Plan& plan);

/// A text as it is stored: one byte per character when all of them have a number below 256, else UTF-16.
struct StoredText {
    std::string bytes{};
    bool isNarrow = false;
};
StoredText storedText(const PlannedObject& object);
StoredText storedText(const std::string& text);

}  // namespace support
