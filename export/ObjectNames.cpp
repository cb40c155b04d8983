#include "export/ObjectNames.h"

#include <algorithm>
#include <numeric>

#include "engine/values/Unicode.h"

namespace exporting {

using engine::Object;
using engine::ObjectType;

namespace {

bool isShownAlone(ObjectType type) {
    return type != ObjectType::Other && type != ObjectType::TableType && type != ObjectType::PrimaryKey &&
           type != ObjectType::ForeignKey;
}

bool isShownBelowTable(ObjectType type) {
    return isKey(type) || type == ObjectType::Check || type == ObjectType::Default || type == ObjectType::Rule;
}

bool isOfKind(const Object& object, ObjectKind kind) {
    switch (kind) {
        case ObjectKind::PrimaryKey:
            return object.type == ObjectType::PrimaryKey;
        case ObjectKind::UniqueKey:
            return object.type == ObjectType::UniqueKey;
        case ObjectKind::Constraint:
            return object.type == ObjectType::Check || object.type == ObjectType::Rule;
        case ObjectKind::TableDefault:
            return object.type == ObjectType::Default;
        case ObjectKind::Table:
            return hasRows(object.type);
        case ObjectKind::Other:
            return !hasRows(object.type);
        case ObjectKind::UserType:
            return false;
    }
    return false;
}

}  // namespace

ObjectNames::ObjectNames(const engine::Catalogue& catalogue) : catalogue_(catalogue) {
    // Objects are picked by these texts, so each must be one that a window can hold, and no other's.
    std::unordered_map<std::u16string, int> uses;
    const auto shown = [&](const Object& object, std::u16string_view name) {
        std::u16string text = std::u16string(catalogue.schemaName(object.schema)) + u'.' + std::u16string(name);
        std::ranges::replace(text, u'\0', u'\uFFFD');
        for (int count = ++uses[text]; count > 1; count = ++uses[text]) {
            text += u" [" + engine::toUtf16(std::to_string(count)) + u']';
        }
        return text;
    };
    for (const Object& object : catalogue.objects) {
        if (object.isPartOfTable() || !isShownAlone(object.type) || object.name == u"dtproperties") {
            continue;
        }
        if (object.name.empty()) {
            madeNames_.emplace(object.id, u"Rec_Table##" + engine::toUtf16(std::to_string(madeNames_.size())));
        }
        entries_.push_back({&object, shown(object, name(object))});
    }
    for (const Object& object : catalogue.objects) {
        const Object* table =
            object.isPartOfTable() && isShownBelowTable(object.type) ? catalogue.find(object.parent) : nullptr;
        if (table && table->type == ObjectType::Table && table->name != u"dtproperties") {
            entries_.push_back({&object, shown(object, object.name)});
        }
    }
    byText_.resize(entries_.size());
    std::iota(byText_.begin(), byText_.end(), 0);
    std::ranges::sort(byText_, {}, [this](std::uint32_t place) -> std::u16string_view { return entries_[place].text; });
}

std::u16string_view ObjectNames::name(const Object& object) const {
    const auto made = madeNames_.find(object.id);
    return made == madeNames_.end() ? std::u16string_view(object.name) : made->second;
}

const Object* ObjectNames::find(std::u16string_view text) const {
    const auto place = std::ranges::lower_bound(
        byText_, text, {}, [this](std::uint32_t at) -> std::u16string_view { return entries_[at].text; });
    return place != byText_.end() && entries_[*place].text == text ? entries_[*place].object : nullptr;
}

const Object* ObjectNames::find(ObjectKind kind, std::u16string_view text, std::u16string_view table) const {
    const Object* const object = find(text);
    if (!object || !isOfKind(*object, kind)) {
        return nullptr;
    }
    if (kind == ObjectKind::Other || kind == ObjectKind::Table) {
        return object->isPartOfTable() ? nullptr : object;
    }
    const Object* const owner = find(ObjectKind::Table, table);
    return owner && object->parent == owner->id ? object : nullptr;
}

const engine::UserType* ObjectNames::findUserType(std::u16string_view name) const {
    const auto& types = catalogue_.userTypes;
    const auto found =
        std::find_if(types.begin(), types.end(), [&](const auto& type) { return type.name.c_str() == name; });
    return found == types.end() ? nullptr : &*found;
}

}  // namespace exporting
