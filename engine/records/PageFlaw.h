#pragma once

#include <cstdint>

namespace engine {

/// What speaks against a page of rows that has no checksum which would tell.
enum class PageFlaw : std::uint8_t { None, BrokenRecord, LostRecords };

/// Whether damage to the page would have shown when it was read.
bool hasChecksum(const char* page);

/// None for a page that has a checksum.
PageFlaw flawOf(const char* page);

}  // namespace engine
