#pragma once

#include <cstdint>

namespace engine {

/// What speaks against a page of rows that has no checksum which would tell.
enum class PageFlaw : std::uint8_t { None, BrokenRecord, LostRecords };

/// Of a page that has a checksum: none.
PageFlaw flawOf(const char* page);

}  // namespace engine
