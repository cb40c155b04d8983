#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/catalogue/Catalogue.h"

namespace exporting {

/// The names under which a database's objects are shown. No two in one place are the same.
class ObjectNames {
public:
    struct Entry {
        const engine::Object* object = nullptr;
        std::u16string text;  // "dbo.authors"
    };

    struct TypeEntry {
        const engine::UserType* type = nullptr;
        std::u16string text;  // "Phone"
    };

    explicit ObjectNames(const engine::Catalogue& catalogue);

    /// The name in the catalogue, or a made one where that is lost.
    std::u16string_view name(const engine::Object& object) const;

    /// In catalogue order: first what stands by itself (tables, views, procedures, …), then the keys, constraints and
    /// defaults of tables.
    const std::vector<Entry>& entries() const { return entries_; }

    const std::vector<TypeEntry>& types() const { return types_; }

private:
    std::unordered_map<engine::ObjectId, std::u16string> madeNames_;
    std::vector<Entry> entries_;
    std::vector<TypeEntry> types_;
};

}  // namespace exporting
