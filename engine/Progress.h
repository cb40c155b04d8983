#pragma once

#include <cstdint>

namespace engine {

/// What the caller hears of long work, and how it stops it.
///
/// Called between units of work at least every 50 ms. No lock is held and nothing is half changed during a call.
/// After a stop the operation ends with `Stopped`.
class Progress {
public:
    enum class Phase { ReadingPages, ReadingColumns, ReadingRows };

    virtual ~Progress() = default;

    /// A phase begins; `total` is in units that `advance` counts up to.
    virtual void begin(Phase phase, std::uint64_t total) = 0;

    /// Answers false to stop.
    [[nodiscard]] virtual bool advance(std::uint64_t done) = 0;
};

}  // namespace engine
