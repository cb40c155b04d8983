#pragma once

#include <cstdint>

#include "tests/fuzz/road/Input.h"

namespace fuzz {

/// What came of one walk.
struct Outcome {
    std::uint64_t rows = 0;
    std::uint64_t losses = 0;  // pages, records and values
};

/// Spoils a sample backup as `input` says and takes the whole road through it: sets, catalogue, texts, rows, paging,
/// saved scripts. A refusal is a clean end; a broken promise of the engine or the export throws `std::logic_error`.
Outcome walkSpoilt(const Input& input);

}  // namespace fuzz
