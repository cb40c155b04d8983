#pragma once

#include <chrono>

#include "engine/Progress.h"

namespace engine {

/// Keeps in touch with the caller during work whose size nobody knows. Work that is over in a moment is never heard
/// of. Belongs to one thread.
class Pulse {
public:
    explicit Pulse(Progress* progress) : progress_(progress), due_(Clock::now() + reportEvery) {}

    /// To be called between small units of work. Throws `Stopped`.
    void beat();

private:
    using Clock = std::chrono::steady_clock;

    Progress* progress_;
    Clock::time_point due_;
};

}  // namespace engine
