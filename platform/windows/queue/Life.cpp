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

/// Many rows may be gone while a loop begins and ends for each of thousands of steps, so nothing moves for that.
struct WhoIsGone {
    struct Sizes {
        std::size_t ending = 0;
        std::size_t waiting = 0;
    };

    std::vector<Gone> ending;   ///< after the handlers of their loops, the innermost one's last
    std::vector<Gone> waiting;  ///< older than the loop that they were removed in: for the handlers around it, too
    std::vector<Sizes> starts = {Sizes()};  ///< of both lists when each loop began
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

bool EndWhoIsGone() {
    if (underWay.depth != underWay.depthOfLoop || underWay.depth == underWay.depthOfEnding) {
        return false;
    }
    WhoIsGone& gone = TheGone();
    const EndingScope scope;
    const std::size_t start = gone.starts.back().ending;
    if (start == gone.ending.size()) {
        return false;
    }
    for (std::size_t next = start; next < gone.ending.size(); ++next) {
        const Gone one = gone.ending[next];  // its end may bring others
        one.end(one.object);
    }
    gone.ending.erase(gone.ending.begin() + static_cast<std::ptrdiff_t>(start), gone.ending.end());
    if (start == 0) {
        gone.ending.shrink_to_fit();
    }
    return true;
}

LoopScope::LoopScope()
    : formerDepth_(std::exchange(underWay.depthOfLoop, underWay.depth + 1)),
      formerLoop_(std::exchange(underWay.loop, ++underWay.lastLoop)),
      wasInTimer_(std::exchange(underWay.isInTimer, false)) {
    // The loop counts as a handler itself, so that it also stands apart from a destructor that it runs in.
    ++underWay.depth;
    WhoIsGone& gone = TheGone();
    gone.starts.push_back({gone.ending.size(), gone.waiting.size()});
}

LoopScope::~LoopScope() {
    EndWhoIsGone();
    --underWay.depth;
    underWay.depthOfLoop = formerDepth_;
    underWay.loop = formerLoop_;
    underWay.isInTimer = wasInTimer_;
    WhoIsGone& gone = TheGone();
    const auto removed = gone.waiting.begin() + static_cast<std::ptrdiff_t>(gone.starts.back().waiting);
    gone.starts.pop_back();
    const auto younger =
        std::stable_partition(removed, gone.waiting.end(), [this](const Gone& one) { return one.loops < formerLoop_; });
    gone.ending.insert(gone.ending.end(), younger, gone.waiting.end());
    gone.waiting.erase(younger, gone.waiting.end());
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
