/*
 * Gives the objects and user types of a catalogue the texts they are shown by, made distinct
 * through counted suffixes. A first pass takes what stands by itself and makes up lost names, a
 * second adds what belongs to tables, and user types are counted apart. Entries keep pointers into
 * the catalogue, which must therefore outlive them.
 */
#include "export/ObjectNames.h"

#include <algorithm>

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

/// Texts as a window can hold them, each another one: repeated ones are counted.
class DistinctTexts {
public:
    std::u16string make(std::u16string text) {
        std::ranges::replace(text, u'\0', u'\uFFFD');
        // A text with a suffix is counted in its turn, as it may be a real name too. A second
        // "dbo.a" becomes "dbo.a [2]", and where that is taken, "dbo.a [2] [2]".
        for (int count = ++uses_[text]; count > 1; count = ++uses_[text]) {
            text += u" [" + engine::toUtf16(std::to_string(count)) + u']';
        }
        return text;
    }

private:
    std::unordered_map<std::u16string, int> uses_;
};

}  // namespace

ObjectNames::ObjectNames(const engine::Catalogue& catalogue) {
    DistinctTexts texts;
    const auto shown = [&](const Object& object, std::u16string_view name) {
        return texts.make(std::u16string(catalogue.schemaName(object.schema)) + u'.' + std::u16string(name));
    };
    for (const Object& object : catalogue.objects) {
        if (object.isPartOfTable() || !isShownAlone(object.type) || object.name == u"dtproperties") {
            continue;
        }
        if (object.name.empty()) {
            // The number is the count before this insertion, so the first is Rec_Table##0. The map
            // must hold it before name() is asked below.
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
    DistinctTexts typeTexts;
    for (const engine::UserType& type : catalogue.userTypes) {
        types_.push_back({&type, typeTexts.make(type.name)});
    }
}

std::u16string_view ObjectNames::name(const Object& object) const {
    const auto made = madeNames_.find(object.id);
    return made == madeNames_.end() ? std::u16string_view(object.name) : made->second;
}

}  // namespace exporting
