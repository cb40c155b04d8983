#include "platform/windows/queue/Life.h"

#include <algorithm>
#include <vector>

namespace windows {

namespace {

struct Gone {
    void* object;
    void (*end)(void*);
    unsigned loops;
};

struct WhoIsGone {
    std::vector<Gone> ending;   ///< after the handlers of the innermost loop
    std::vector<Gone> waiting;  ///< for the handlers around it, too
};

/// Never destroyed: other globals still delete objects when the program ends.
WhoIsGone& TheGone() {
    static auto* const gone = new WhoIsGone;
    return *gone;
}

bool IsHandlerAround() {
    return underWay.depth != underWay.depthAroundLoop;
}

}  // namespace

void EndWhoIsGone() {
    if (underWay.depthOfEnding == underWay.depth) {
        return;  // the call around this one goes on until all have ended
    }
    WhoIsGone& gone = TheGone();
    const int former = std::exchange(underWay.depthOfEnding, underWay.depth);
    while (!gone.ending.empty()) {
        for (const Gone& next : std::exchange(gone.ending, {})) {
            next.end(next.object);
        }
    }
    underWay.isAnyoneGone = false;
    underWay.depthOfEnding = former;
}

LoopScope::LoopScope() : formerDepth_(underWay.depthAroundLoop), formerLoop_(underWay.loop) {
    if (!IsHandlerAround() && underWay.depthOfEnding != underWay.depth) {
        return;
    }
    // The loop counts as a handler itself, so that it also stands apart from a destructor that it runs in.
    underWay.depthAroundLoop = ++underWay.depth;
    underWay.loop = ++underWay.lastLoop;
    underWay.isAnyoneGone = false;
    WhoIsGone& gone = TheGone();
    gone.waiting.insert(gone.waiting.end(), gone.ending.begin(), gone.ending.end());
    gone.ending.clear();
}

LoopScope::~LoopScope() {
    if (underWay.depthAroundLoop == formerDepth_) {
        return;
    }
    EndWhoIsGone();
    --underWay.depth;
    underWay.depthAroundLoop = formerDepth_;
    underWay.loop = formerLoop_;
    WhoIsGone& gone = TheGone();
    const auto younger =
        std::ranges::stable_partition(gone.waiting, [this](const Gone& one) { return one.loops < formerLoop_; });
    gone.ending.assign(younger.begin(), younger.end());
    gone.waiting.erase(younger.begin(), younger.end());
    underWay.isAnyoneGone = !gone.ending.empty();
}

std::weak_ptr<void> Life::Watch() const {
    if (isGone_) {
        return {};
    }
    if (!watched_) {
        watched_ = std::make_shared<char>();
    }
    return watched_;
}

bool Birth::MustWait() const {
    return underWay.depth != underWay.depthOfEnding && (IsHandlerAround() || loops_ < underWay.loop);
}

void Birth::EndLater(void* object, void (*end)(void*)) const {
    if (!MustWait()) {
        const EndingScope scope;
        end(object);
        return;
    }
    WhoIsGone& gone = TheGone();
    (loops_ < underWay.loop ? gone.waiting : gone.ending).push_back({object, end, loops_});
    underWay.isAnyoneGone = !gone.ending.empty();
}

}  // namespace windows
