#include <cstdio>
#include <limits>

#include "engine/Database.h"
#include "engine/Errors.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "tools/bakdump/Commands.h"
#include "tools/bakdump/JsonWriter.h"

using namespace engine;

namespace {

/// Names may hold dots themselves.
const Object* findTable(const Catalogue& catalogue, std::string_view wanted) {
    for (const Object& object : catalogue.objects) {
        if (hasRows(object.type) && toUtf8(catalogue.schemaName(object.schema)) + '.' + toUtf8(object.name) == wanted) {
            return &object;
        }
    }
    return nullptr;
}

void writeValue(JsonWriter& json, const Column& column, const Value& value) {
    if (value.isNull()) {
        json.null();
        return;
    }
    std::string text;
    const char* why = nullptr;
    if (appendText(text, column.type, value, std::numeric_limits<std::size_t>::max(), why)) {
        json.text(text);
        return;
    }
    json.beginObject();
    json.key("unreadable").text(why != nullptr ? why : "");
    json.endObject();
}

void writeRows(const Database& database, ObjectId table) {
    const std::unique_ptr<RowCursor> rows = database.rows(table);
    std::string line;
    while (rows->next()) {
        line.clear();
        JsonWriter json(line);
        json.beginObject();
        for (std::size_t index = 0; index < rows->columns().size(); ++index) {
            const Column& column = *rows->columns()[index];
            json.key(toUtf8(column.name));
            writeValue(json, column, rows->values()[index]);
        }
        json.endObject();
        line += '\n';
        std::fwrite(line.data(), 1, line.size(), stdout);
    }
}

}  // namespace

int printRows(const Arguments& arguments) {
    OpenOptions options;
    options.advanced = arguments.isAdvanced;
    bool isFound = false;
    bool isWhole = true;
    for (const std::filesystem::path& path : arguments.files) {
        const BackupFile file = arguments.open(path);
        if (file.sets().empty()) {
            throw Refused("There is no backup set in the file.");
        }
        // The last set is the newest state of the database.
        const std::unique_ptr<Database> database = Database::open(file, file.sets().size() - 1, options);
        const Object* const table = findTable(database->catalogue(), arguments.table);
        if (table == nullptr) {
            tellCondition(*database, {});
            continue;
        }
        isFound = true;
        if (database->unreadable(table->id).empty()) {
            writeRows(*database, table->id);
        }
        isWhole = tellCondition(*database, {table}) && isWhole;
    }
    if (!isFound) {
        throw Refused("There is no table " + arguments.table + '.');
    }
    return isWhole ? 0 : 1;
}
