#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

#include "platform/base/system/HandleTable.h"

/// Stands while a modal loop runs. Temporary objects that were made before it are still in use by the handlers around
/// it, and stay.
class TemporaryObjectsScope {
public:
    TemporaryObjectsScope() : outer_(std::exchange(innermost_, ++latest_)) {}
    ~TemporaryObjectsScope() { innermost_ = outer_; }
    TemporaryObjectsScope(const TemporaryObjectsScope&) = delete;
    TemporaryObjectsScope& operator=(const TemporaryObjectsScope&) = delete;

    /// Loops are numbered as they begin; 0 is the program's own.
    static unsigned Innermost() { return innermost_; }
    /// The loop that began last, even if it has ended: what was made since may be in use by the handler that ran it.
    static unsigned Latest() { return latest_; }

private:
    static inline unsigned latest_ = 0;
    static inline unsigned innermost_ = 0;
    unsigned outer_;
};

/// Which object of the class library stands for a handle.
///
/// Permanent objects enter themselves. For other handles a temporary object is made on request; it lives until the
/// program is idle, so that callers may use the pointer within one message. A modal dialog may keep what it has asked
/// for as long as it is open: in its loop only those go whose handles have gone.
///
/// Every message asks several times, and every context comes and goes with one: so an object is found by the slot of
/// its handle.
template <class Object, class Handle>
class ObjectMap {
public:
    void SetPermanent(Handle handle, Object* object) {
        if (Place* const place = Claim(handle)) {
            place->permanent = object;
        }
    }
    void RemovePermanent(Handle handle) {
        if (Place* const place = Known(handle)) {
            place->permanent = nullptr;
        }
    }

    Object* FindPermanent(Handle handle) const {
        const Place* const place = Known(handle);
        return place ? place->permanent : nullptr;
    }

    /// `make` builds the temporary object when there is none yet.
    template <class Make>
    Object* Find(Handle handle, Make make) {
        if (!handle) {
            return nullptr;
        }
        Place* const place = Claim(handle);
        if (place && place->permanent) {
            return place->permanent;
        }
        if (place && place->temporary) {
            return place->temporary;
        }
        temporary_.push_back({handle, make(handle), TemporaryObjectsScope::Latest()});
        Object* const made = temporary_.back().object.get();
        if (place) {
            place->temporary = made;
        }
        return made;
    }

    /// Those of the innermost loop. `release` takes the handle out of each object, which must not close it; `isThere`
    /// tells whether a handle still stands for something.
    template <class Release, class IsThere>
    void DeleteTemporary(Release release, IsThere isThere) {
        const unsigned loop = TemporaryObjectsScope::Innermost();
        const auto own = std::ranges::find_if(temporary_, [loop](const Temporary& each) { return each.loop >= loop; });
        const auto first = std::stable_partition(own, temporary_.end(), [loop, &isThere](const Temporary& each) {
            return loop != 0 && isThere(each.handle);
        });
        const std::vector<Temporary> gone(std::make_move_iterator(first), std::make_move_iterator(temporary_.end()));
        temporary_.erase(first, temporary_.end());
        for (const Temporary& each : gone) {
            if (Place* const place = Known(each.handle)) {
                place->temporary = nullptr;
            }
        }
        for (const Temporary& each : gone) {
            release(*each.object);
        }
    }

private:
    struct Place {
        Handle handle = nullptr;
        Object* permanent = nullptr;
        Object* temporary = nullptr;
    };
    struct Temporary {
        Handle handle;
        std::unique_ptr<Object> object;
        unsigned loop;  ///< the latest one that had begun when it was made
    };

    Place* Known(Handle handle) const {
        Place* const place = places_.Find(SlotOfHandle(handle));
        return place && place->handle == handle ? place : nullptr;
    }

    /// The handle's own place. Null where a younger handle has the slot: this one is long gone.
    Place* Claim(Handle handle) {
        Place& place = places_.Make(SlotOfHandle(handle));
        if (place.handle == handle) {
            return &place;
        }
        if (reinterpret_cast<std::uintptr_t>(place.handle) > reinterpret_cast<std::uintptr_t>(handle)) {
            return nullptr;
        }
        place = {handle};
        return &place;
    }

    SlotEntries<Place> places_;
    std::vector<Temporary> temporary_;
};
