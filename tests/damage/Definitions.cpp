/*
 * Writes down what a catalogue says as plain text under a key for each object, text and user type,
 * so that two databases can be compared entry by entry. Objects are written first, and keys,
 * foreign keys and constraints then add lines to the entries with their own numbers.
 */
#include "tests/damage/Definitions.h"

#include <sstream>

#include "engine/values/Unicode.h"

namespace damage {

namespace {

// A blank follows each part, so that 1 and 23 don't read like 12 and 3.
template <typename... Parts>
std::string line(const Parts&... parts) {
    std::ostringstream out;
    ((out << parts << ' '), ...);
    return out.str() + '\n';
}

std::string definitionOf(const engine::ColumnType& type) {
    // The plus signs make numbers of values that are stored in a byte, which a stream would print
    // as characters. A collation is named for texts only, as it says nothing about other types.
    return line(static_cast<int>(type.id), type.length, +type.precision, +type.scale,
                isText(type.id) ? type.collation.name() : "");
}

std::string definitionOf(const engine::Column& column) {
    // A column without an identity is written with the values of an empty one, so every line has
    // equally many parts.
    const engine::Identity identity = column.identity.value_or(engine::Identity());
    return line(column.id, engine::toUtf8(column.name), column.isNullable, column.isRowGuid, column.isSparse,
                engine::toUtf8(column.computed), column.userType, column.defaultId, column.ruleId, identity.seed,
                identity.increment, identity.last) +
           definitionOf(column.type);
}

}  // namespace

std::map<std::string, std::string> definitionsOf(const engine::Database& database) {
    const engine::Catalogue& catalogue = database.catalogue();
    std::map<std::string, std::string> all;
    // Creates the entry if there is none yet, so a key or constraint whose object was passed over
    // still shows up.
    const auto own = [&all](engine::ObjectId id) -> std::string& { return all["object " + std::to_string(id)]; };
    for (const engine::Object& object : catalogue.objects) {
        if (object.isSystem) {
            continue;
        }
        std::string& definition = own(object.id);
        // This assigns while the loops below append, so the objects must come first. The reference
        // stays valid when the text's entry is added, as a std::map doesn't move its entries.
        definition = line(engine::toUtf8(catalogue.schemaName(object.schema)) + '.' + engine::toUtf8(object.name),
                          static_cast<int>(object.type), object.parent, object.hasAnsiNulls,
                          object.hasQuotedIdentifiers, object.isDisabled);
        for (const engine::Column& column : catalogue.columnsOf(object.id)) {
            definition += definitionOf(column);
        }
        const engine::ObjectText text = database.text(object.id);
        all["text " + std::to_string(object.id)] =
            text.state == engine::ObjectText::State::Readable ? engine::toUtf8(text.text) : "";
    }
    for (const engine::Key& key : catalogue.keys) {
        own(key.id) += line(key.isPrimary, key.isClustered);
        for (const engine::KeyColumn& column : key.columns) {
            own(key.id) += line(column.column, column.isDescending);
        }
    }
    for (const engine::ForeignKey& key : catalogue.foreignKeys) {
        own(key.id) += line(key.referenced, static_cast<int>(key.onDelete), static_cast<int>(key.onUpdate),
                            key.isDisabled, key.isNotTrusted);
        // Columns are written in pairs, so a changed order or a wrong partner shows. Both lists
        // must be equally long.
        for (std::size_t i = 0; i < key.columns.size(); ++i) {
            own(key.id) += line(key.columns[i], key.referencedColumns[i]);
        }
    }
    for (const auto* const constraints : {&catalogue.checks, &catalogue.defaults}) {
        for (const engine::Constraint& one : *constraints) {
            own(one.id) += line(one.table, one.column, one.isDisabled, one.isNotTrusted, one.hasServerName);
        }
    }
    for (const engine::UserType& type : catalogue.userTypes) {
        // Types are numbered apart from objects; the word in the key keeps equal numbers from
        // meeting.
        all["type " + std::to_string(type.id)] =
            line(engine::toUtf8(catalogue.schemaName(type.schema)) + '.' + engine::toUtf8(type.name), type.isNullable,
                 type.defaultId, type.ruleId, type.table) +
            definitionOf(type.type);
    }
    return all;
}

}  // namespace damage
