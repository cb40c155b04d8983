#pragma once

#include <compare>
#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "tools/rescompiler/Token.h"

/// A kind or a name, as the program looks for it: texts in upper case.
struct ResourceKey {
    std::uint16_t number = 0;
    std::u16string text;

    auto operator<=>(const ResourceKey&) const = default;
};

/// The resources of one module.
class ResourceSet {
public:
    void Add(const ResourceKey& kind, const ResourceKey& name, std::vector<std::byte> data, const Place& place);

    /// As platform/base/resources/ResourceModule.h describes it.
    std::vector<std::byte> Pack() const;

private:
    struct Resource {
        std::vector<std::byte> data;
        Place place;
    };
    std::map<std::pair<ResourceKey, ResourceKey>, Resource> resources_;
};
