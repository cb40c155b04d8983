#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <utility>
#include <vector>

/// The values behind one kind of opaque handle. A handle is a slot and that slot's generation, so a handle whose
/// entry is gone is recognised and never followed, and no handle comes twice in one run. All handles are above
/// 0xFFFF: none looks like a resource number. Not locked: a table belongs to one thread.
template <class T, class Handle = void*>
class HandleTable {
public:
    Handle Add(T value) {
        if (free_.empty()) {
            free_.push_back(static_cast<std::uint32_t>(slots_.size()));
            slots_.emplace_back();
        }
        const std::uint32_t index = free_.back();
        free_.pop_back();
        slots_[index].value.emplace(std::move(value));
        return reinterpret_cast<Handle>(slots_[index].generation << kSlotBits | index);
    }

    /// Null for a handle that is gone or never was. The answer stays valid until the entry is removed.
    T* Find(Handle handle) {
        Slot* slot = SlotOf(handle);
        return slot ? &*slot->value : nullptr;
    }

    bool Contains(Handle handle) { return SlotOf(handle) != nullptr; }

    /// Hands the value out, so that its destructor runs when the handle is already unknown.
    std::optional<T> Remove(Handle handle) {
        Slot* slot = SlotOf(handle);
        if (!slot) {
            return std::nullopt;
        }
        std::optional<T> value = std::exchange(slot->value, std::nullopt);
        ++slot->generation;
        free_.push_back(static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(handle) & kSlotMask));
        return value;
    }

    std::size_t Count() const { return slots_.size() - free_.size(); }

private:
    static constexpr int kSlotBits = 24;
    static constexpr std::uintptr_t kSlotMask = (std::uintptr_t{1} << kSlotBits) - 1;

    struct Slot {
        std::uintptr_t generation = 1;
        std::optional<T> value;
    };

    Slot* SlotOf(Handle handle) {
        const auto number = reinterpret_cast<std::uintptr_t>(handle);
        const std::uintptr_t index = number & kSlotMask;
        if (index >= slots_.size()) {
            return nullptr;
        }
        Slot& slot = slots_[index];
        return slot.value && slot.generation == number >> kSlotBits ? &slot : nullptr;
    }

    std::deque<Slot> slots_;  // never moves its elements
    std::vector<std::uint32_t> free_;
};
