#pragma once

// Objects that end after the handlers, not under them.
//
// Whoever handles a message may remove any object, also the one that sent it and goes on when the handler returns. So
// what is removed is gone at once for everybody, and its memory goes when the message loop looks for its next message:
// by then all handlers have returned. What a program does before its loop, and between two messages, is no different.

#include <memory>
#include <utility>

namespace windows {

/// Of each thread. Only the one with the windows has handlers: on others, what is removed ends at once.
struct HandlersUnderWay {
    int depth = 0;          ///< the thread with the windows begins inside one
    int depthOfLoop = 1;    ///< how many of them the innermost message loop runs in
    int depthOfEnding = 0;  ///< how many there are around the object that is ending now
    unsigned loop = 0;      ///< the innermost loop's number
    unsigned lastLoop = 0;
    bool isInTimer = false;  ///< a timer has called the innermost one, and not the user
    int depthOfTimer = 0;    ///< of the last one that a timer has called directly
};
inline constinit thread_local HandlersUnderWay underWay;

/// Ends the objects that no handler can be using any more, and answers whether there were any. Called by the innermost
/// loop, else it does nothing.
bool EndWhoIsGone();

/// Stands while a handler runs, so that its own looks for messages are told from those of the loop around it.
class HandlerScope {
public:
    explicit HandlerScope(bool isInTimer = underWay.isInTimer)
        : wasInTimer_(std::exchange(underWay.isInTimer, isInTimer)) {
        ++underWay.depth;
    }
    ~HandlerScope() {
        --underWay.depth;
        underWay.isInTimer = wasInTimer_;
    }
    HandlerScope(const HandlerScope&) = delete;
    HandlerScope& operator=(const HandlerScope&) = delete;

private:
    bool wasInTimer_;
};

/// Stands while a message loop runs inside a handler, so that what comes and goes in the loop does not wait for its
/// end. The loop's own code must keep no pointer to such an object from one message to the next.
class LoopScope {
public:
    LoopScope();
    ~LoopScope();
    LoopScope(const LoopScope&) = delete;
    LoopScope& operator=(const LoopScope&) = delete;

private:
    int formerDepth_;
    unsigned formerLoop_;
    bool wasInTimer_;
};

/// Stands in the destructor of an owner that no handler is using: what it deletes there ends with it.
class EndingScope {
public:
    explicit EndingScope(bool isUnused = true) : former_(underWay.depthOfEnding) {
        if (isUnused) {
            underWay.depthOfEnding = underWay.depth;
        }
    }
    ~EndingScope() { underWay.depthOfEnding = former_; }
    EndingScope(const EndingScope&) = delete;
    EndingScope& operator=(const EndingScope&) = delete;

private:
    int former_;
};

/// A member of an object that may be removed while its own operations run, and of which there are too many for a
/// `Life`.
class Birth {
public:
    Birth() : loops_(underWay.lastLoop) {}

    /// A handler may be using the object.
    bool MustWait() const;
    /// Calls `end` as soon as none can.
    void EndLater(void* object, void (*end)(void*)) const;
    template <class Object>
    void EndLater(std::unique_ptr<Object> object) const {
        EndLater(object.release(), [](void* ended) { delete static_cast<Object*>(ended); });
    }

private:
    unsigned loops_;  ///< how many message loops had begun before the object was made
};

/// A member, named `m_life`, of an object that may be removed while its own operations run.
class Life {
public:
    Life() = default;
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;

    /// Expires when the object is gone.
    std::weak_ptr<void> Watch() const;
    /// The object stays, but whoever watches it is to take it for gone.
    void Expire() { watched_.reset(); }
    bool IsGone() const { return isGone_; }

    /// For a class's `delete`. The destructor runs at once, or else when no handler can be using the object any more.
    /// Then `OnGone` is called at once; it lets go of all that others can see or find. Deleted again, nothing happens.
    template <class Object>
    static void End(Object* object) {
        Life& life = object->m_life;
        if (life.isEnding_) {
            return;
        }
        life.isEnding_ = true;
        if (life.birth_.MustWait()) {
            Leave(*object);
        }
        life.birth_.EndLater(object, [](void* ended) {
            auto* const former = static_cast<Object*>(ended);
            void* const memory = dynamic_cast<void*>(former);
            former->~Object();
            ::operator delete(memory);
        });
    }
    /// For `OnGone` of an owner, about what it owns: that goes with it.
    template <class Object>
    static void Leave(Object& object) {
        if (!object.m_life.isGone_) {
            object.OnGone();
            object.m_life.isGone_ = true;
            object.m_life.Expire();
        }
    }
    template <class Owned>
    static void LeaveAll(const Owned& owned) {
        // One of them may be asked about the others meanwhile, so they all stay.
        for (std::size_t index = 0; index < owned.size(); ++index) {
            Leave(*owned[index]);
        }
    }

private:
    mutable std::shared_ptr<void> watched_;
    Birth birth_;
    bool isEnding_ = false;
    bool isGone_ = false;
};

}  // namespace windows
