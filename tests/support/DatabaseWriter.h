#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "tests/support/Storage.h"
#include "tests/support/TableWriter.h"

namespace support {

struct WrittenDatabase {
    std::uint64_t extents = 0;
    std::vector<std::uint32_t> filePages{};         // in use
    std::vector<std::uint32_t> fileSizes{};         // in pages
    std::map<std::string, RowPlaces> places{};      // by "schema.table", when asked for
    std::map<std::string, std::uint64_t> counts{};  // rows of each table
};

/// Writes all pages of a database. Rows are taken from their source one by one and not kept.
WrittenDatabase writeDatabase(const Database& database, PageSink& sink, bool recordPlaces);

}  // namespace support
