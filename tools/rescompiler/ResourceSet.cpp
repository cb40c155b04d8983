/*
 * Collects resources under their kind and name and packs them into one block of bytes. The block
 * starts with a header and a table with an entry for each resource; texts and data are appended
 * behind it. Entries hold distances from their own start, so the block can be used wherever it is
 * loaded.
 */
#include "tools/rescompiler/ResourceSet.h"

#include <cstring>

#include "platform/base/resources/ResourceModule.h"

namespace {

/// Grows while places in it are handed out.
class Packing {
public:
    explicit Packing(std::size_t size) : bytes_(size) {}

    /// At a place that suits every record, with a zero behind it that ends texts.
    std::size_t Append(const void* data, std::size_t size) {
        constexpr std::size_t kAlignment = 4;
        // Rounds up: after 10 bytes the next place is 12. Callers get offsets, not pointers,
        // because resize may move the bytes.
        const std::size_t place = (bytes_.size() + kAlignment - 1) / kAlignment * kAlignment;
        bytes_.resize(place + size + sizeof(WCHAR));
        Put(place, data, size);
        return place;
    }

    void Put(std::size_t place, const void* data, std::size_t size) {
        // An empty vector may give a null pointer, which memcpy must not get even for no bytes.
        if (size > 0) {
            std::memcpy(bytes_.data() + place, data, size);
        }
    }

    std::vector<std::byte> Take() { return std::move(bytes_); }

private:
    std::vector<std::byte> bytes_;
};

ResourceEntry::Text PackKey(const ResourceKey& key, std::size_t entry, Packing& packing) {
    // A length of 0 tells a number from a text.
    if (key.text.empty()) {
        return {key.number, 0};
    }
    const std::size_t place = packing.Append(key.text.data(), key.text.size() * sizeof(WCHAR));
    return {static_cast<std::uint32_t>(place - entry), static_cast<std::uint32_t>(key.text.size())};
}

}  // namespace

void ResourceSet::Add(const ResourceKey& kind, const ResourceKey& name, std::vector<std::byte> data,
                      const Place& place) {
    const auto [position, isNew] = resources_.try_emplace({kind, name}, Resource{std::move(data), place});
    if (!isNew) {
        const Place& first = position->second.place;
        throw ScriptError(
            place, "there is one of this kind and name already, at " + *first.file + ':' + std::to_string(first.line));
    }
}

std::vector<std::byte> ResourceSet::Pack() const {
    const ResourceHeader header{static_cast<std::uint32_t>(resources_.size())};
    std::size_t place = sizeof header;
    // The whole table is reserved first, so entries keep their places while Append adds behind
    // them.
    Packing packing(sizeof header + resources_.size() * sizeof(ResourceEntry));
    packing.Put(0, &header, sizeof header);
    // Sorted by kind, then name.
    for (const auto& [key, resource] : resources_) {
        ResourceEntry entry{};
        entry.kind = PackKey(key.first, place, packing);
        entry.name = PackKey(key.second, place, packing);
        entry.data = static_cast<std::uint32_t>(packing.Append(resource.data.data(), resource.data.size()) - place);
        entry.size = static_cast<std::uint32_t>(resource.data.size());
        packing.Put(place, &entry, sizeof entry);
        place += sizeof entry;
    }
    return packing.Take();
}
