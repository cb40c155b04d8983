#include "engine/Pulse.h"

#include "engine/Errors.h"

namespace engine {

void Pulse::beat() {
    if (progress_ == nullptr || Clock::now() < due_) {
        return;
    }
    due_ = Clock::now() + reportEvery;
    if (!progress_->advance(0)) {
        throw Stopped();
    }
}

}  // namespace engine
