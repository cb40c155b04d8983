#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

inline constexpr int kHandleSlotBits = 24;

/// Where a handle's entry is, or was. Living handles of one table never share a slot, and of those that had the same
/// one the youngest is the greatest.
template <class Handle>
std::size_t SlotOfHandle(Handle handle) {
    return reinterpret_cast<std::uintptr_t>(handle) & ((std::uintptr_t{1} << kHandleSlotBits) - 1);
}

/// Entries by the slots of handles. They never move, and what is no handle at all finds nothing in them.
template <class Entry>
class SlotEntries {
public:
    Entry* Find(std::size_t slot) const {
        const std::size_t page = slot / kPage;
        return page < pages_.size() && pages_[page] ? &pages_[page][slot % kPage] : nullptr;
    }

    Entry& Make(std::size_t slot) {
        const std::size_t page = slot / kPage;
        if (page >= pages_.size()) {
            pages_.resize(page + 1);
        }
        if (!pages_[page]) {
            pages_[page] = std::make_unique<Entry[]>(kPage);
        }
        return pages_[page][slot % kPage];
    }

private:
    static constexpr std::size_t kPage = 256;

    std::vector<std::unique_ptr<Entry[]>> pages_;
};

/// The values behind one kind of opaque handle. A handle is a slot and that slot's generation, so a handle whose
/// entry is gone is recognised and never followed, and no handle comes twice in one run. All handles are above
/// 0xFFFF: none looks like a resource number. Not locked: a table belongs to one thread.
template <class T, class Handle = void*>
class HandleTable {
public:
    Handle Add(T value) {
        if (free_.empty()) {
            free_.push_back(slotCount_++);
        }
        const std::uint32_t index = free_.back();
        free_.pop_back();
        Slot& slot = slots_.Make(index);
        slot.value.emplace(std::move(value));
        return reinterpret_cast<Handle>(slot.generation << kHandleSlotBits | index);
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
        free_.push_back(static_cast<std::uint32_t>(SlotOfHandle(handle)));
        return value;
    }

    std::size_t Count() const { return slotCount_ - free_.size(); }

private:
    struct Slot {
        std::uintptr_t generation = 1;
        std::optional<T> value;
    };

    Slot* SlotOf(Handle handle) {
        Slot* const slot = slots_.Find(SlotOfHandle(handle));
        const std::uintptr_t generation = reinterpret_cast<std::uintptr_t>(handle) >> kHandleSlotBits;
        return slot && slot->value && slot->generation == generation ? slot : nullptr;
    }

    SlotEntries<Slot> slots_;
    std::uint32_t slotCount_ = 0;
    std::vector<std::uint32_t> free_;
};
