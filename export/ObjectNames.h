#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/catalogue/Catalogue.h"

namespace exporting {

/// Kinds under which people pick objects.
enum class ObjectKind {
    Other = 0,
    PrimaryKey = 1,
    UniqueKey = 2,
    Constraint = 3,
    TableDefault = 4,
    Table = 6,
    UserType = 7,
};

/// The names under which a database's objects are shown, and the way back from them.
class ObjectNames {
public:
    struct Entry {
        const engine::Object* object = nullptr;
        std::u16string text;  // "dbo.authors"
    };

    explicit ObjectNames(const engine::Catalogue& catalogue);

    /// The name in the catalogue, or a made one where that is lost.
    std::u16string_view name(const engine::Object& object) const;

    /// In catalogue order: first what stands by itself (tables, views, procedures, …), then the keys, constraints and
    /// defaults of tables.
    const std::vector<Entry>& entries() const { return entries_; }

    /// The object shown so; nullptr when there is none. `table` is the shown text of the table that a key, constraint
    /// or default belongs to.
    const engine::Object* find(ObjectKind kind, std::u16string_view text, std::u16string_view table = {}) const;
    const engine::UserType* findUserType(std::u16string_view name) const;

private:
    const engine::Object* find(std::u16string_view text) const;

    const engine::Catalogue& catalogue_;
    std::unordered_map<engine::ObjectId, std::u16string> madeNames_;
    std::vector<Entry> entries_;
    std::vector<std::uint32_t> byText_;  // places in `entries_`, whose texts are all different
};

}  // namespace exporting
