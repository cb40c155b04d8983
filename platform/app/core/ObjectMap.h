#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "platform/base/system/HandleTable.h"

/// Which object of the class library stands for a handle.
///
/// Permanent objects enter themselves. For other handles a temporary object is made on request; it lives until the
/// program is idle, so that callers may use the pointer within one message.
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
        temporary_.emplace_back(handle, make(handle));
        Object* const made = temporary_.back().second.get();
        if (place) {
            place->temporary = made;
        }
        return made;
    }

    /// `release` takes the handle out of each object, which must not close it.
    template <class Release>
    void DeleteTemporary(Release release) {
        const auto gone = std::exchange(temporary_, {});
        for (const auto& [handle, object] : gone) {
            if (Place* const place = Known(handle)) {
                place->temporary = nullptr;
            }
        }
        for (const auto& [handle, object] : gone) {
            release(*object);
        }
    }

private:
    struct Place {
        Handle handle = nullptr;
        Object* permanent = nullptr;
        Object* temporary = nullptr;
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
    std::vector<std::pair<Handle, std::unique_ptr<Object>>> temporary_;
};
