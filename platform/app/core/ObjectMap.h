#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

/// Which object of the class library stands for a handle.
///
/// Permanent objects enter themselves. For other handles a temporary object is made on request; it lives until the
/// program is idle, so that callers may use the pointer within one message.
template <class Object, class Handle>
class ObjectMap {
public:
    void SetPermanent(Handle handle, Object* object) { permanent_[handle] = object; }
    void RemovePermanent(Handle handle) { permanent_.erase(handle); }

    Object* FindPermanent(Handle handle) const {
        const auto found = permanent_.find(handle);
        return found == permanent_.end() ? nullptr : found->second;
    }

    /// `make` builds the temporary object when there is none yet.
    template <class Make>
    Object* Find(Handle handle, Make make) {
        if (!handle) {
            return nullptr;
        }
        if (Object* object = FindPermanent(handle)) {
            return object;
        }
        std::unique_ptr<Object>& temporary = temporary_[handle];
        if (!temporary) {
            temporary = make(handle);
        }
        return temporary.get();
    }

    /// `release` takes the handle out of each object, which must not close it.
    template <class Release>
    void DeleteTemporary(Release release) {
        const auto gone = std::move(temporary_);
        temporary_.clear();
        for (const auto& [handle, object] : gone) {
            release(*object);
        }
    }

private:
    std::unordered_map<Handle, Object*> permanent_;
    std::unordered_map<Handle, std::unique_ptr<Object>> temporary_;
};
