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

/// What the program does outside of its loop counts as handled, too, until its globals end.
class Program {
public:
    Program() { ++underWay.depth; }
    ~Program() { underWay.depthOfEnding = underWay.depth; }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
};
const Program program;

}  // namespace

void EndWhoIsGone() {
    if (underWay.depth != underWay.depthOfLoop || underWay.depth == underWay.depthOfEnding) {
        return;
    }
    WhoIsGone& gone = TheGone();
    const EndingScope scope;
    while (!gone.ending.empty()) {
        for (const Gone& next : std::exchange(gone.ending, {})) {
            next.end(next.object);
        }
    }
}

LoopScope::LoopScope()
    : formerDepth_(std::exchange(underWay.depthOfLoop, underWay.depth + 1)),
      formerLoop_(std::exchange(underWay.loop, ++underWay.lastLoop)) {
    // The loop counts as a handler itself, so that it also stands apart from a destructor that it runs in.
    ++underWay.depth;
    WhoIsGone& gone = TheGone();
    gone.waiting.insert(gone.waiting.end(), gone.ending.begin(), gone.ending.end());
    gone.ending.clear();
}

LoopScope::~LoopScope() {
    EndWhoIsGone();
    --underWay.depth;
    underWay.depthOfLoop = formerDepth_;
    underWay.loop = formerLoop_;
    WhoIsGone& gone = TheGone();
    const auto younger =
        std::ranges::stable_partition(gone.waiting, [this](const Gone& one) { return one.loops < formerLoop_; });
    gone.ending.assign(younger.begin(), younger.end());
    gone.waiting.erase(younger.begin(), younger.end());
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
    return underWay.depth != underWay.depthOfEnding;
}

void Birth::EndLater(void* object, void (*end)(void*)) const {
    if (!MustWait()) {
        end(object);
        return;
    }
    WhoIsGone& gone = TheGone();
    (loops_ < underWay.loop ? gone.waiting : gone.ending).push_back({object, end, loops_});
}

}  // namespace windows
