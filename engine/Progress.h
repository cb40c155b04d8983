#pragma once

#include <chrono>
#include <cstdint>

namespace engine {

/// What the caller hears of long work, and how it stops it.
///
/// Called between units of work at least every 50 ms. No lock is held and nothing is half changed during a call.
/// After a stop the operation ends with `Stopped`.
class Progress {
public:
    enum class Phase { ReadingPages, ReadingColumns };

    virtual ~Progress() = default;

    /// A phase begins; `total` is in units that `advance` counts up to.
    virtual void begin(Phase phase, std::uint64_t total) = 0;

    /// Answers false to stop. `done` is 0 for work that can't be counted, also outside any phase: what was told before
    /// stands.
    [[nodiscard]] virtual bool advance(std::uint64_t done) = 0;
};

/// Leaves room for the unit of work that is under way.
constexpr std::chrono::milliseconds reportEvery{20};

}  // namespace engine
