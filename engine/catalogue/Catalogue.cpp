#include "engine/catalogue/Catalogue.h"

#include <algorithm>

namespace engine {

std::string_view Catalogue::neverRead() const {
    return mayHaveTablesInMemory ? "This database has a filegroup for memory-optimized tables. Their rows can't be "
                                   "read: such a table may look empty."
                                 : "";
}

const Object* Catalogue::find(ObjectId id) const {
    const auto found = std::lower_bound(objects.begin(), objects.end(), id,
                                        [](const Object& object, ObjectId wanted) { return object.id < wanted; });
    return found != objects.end() && found->id == id ? &*found : nullptr;
}

const Object* Catalogue::find(std::u16string_view schema, std::u16string_view name) const {
    const auto found = std::find_if(objects.begin(), objects.end(), [&](const Object& object) {
        return object.name == name && schemaName(object.schema) == schema;
    });
    return found != objects.end() ? &*found : nullptr;
}

std::u16string_view Catalogue::schemaName(SchemaId id) const {
    const auto found = schemas.find(id);
    return found != schemas.end() ? std::u16string_view(found->second) : u"dbo";
}

bool Catalogue::isSchemaLost(SchemaId id) const {
    constexpr SchemaId none = 0;  // as triggers of the whole database have it
    constexpr SchemaId dbo = 1;   // in every database
    return id != none && id != dbo && !schemas.contains(id);
}

std::size_t Catalogue::countNameless() const {
    return static_cast<std::size_t>(std::ranges::count_if(objects, &std::u16string::empty, &Object::name) +
                                    std::ranges::count_if(userTypes, &UserType::hasMadeName));
}

std::size_t Catalogue::countWithoutSchema() const {
    const auto isLost = [this](SchemaId id) { return isSchemaLost(id); };
    const auto hasLost = [&isLost](const Object& object) {
        const bool isOwn = !object.isSystem && !object.isPartOfTable() && object.type != ObjectType::TableType;
        return isOwn && !object.name.empty() && isLost(object.schema);
    };
    return static_cast<std::size_t>(std::ranges::count_if(objects, hasLost) +
                                    std::ranges::count_if(userTypes, isLost, &UserType::schema));
}

const std::vector<Column>& Catalogue::columnsOf(ObjectId table) const {
    static const std::vector<Column> none;
    const auto found = columns.find(table);
    return found != columns.end() ? found->second : none;
}

const UserType* Catalogue::userType(std::int32_t id) const {
    const auto found = std::ranges::lower_bound(userTypes, id, {}, &UserType::id);
    return found != userTypes.end() && found->id == id ? &*found : nullptr;
}

}  // namespace engine
