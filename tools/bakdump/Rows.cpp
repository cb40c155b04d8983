#include <cstdio>

#include "engine/Database.h"
#include "engine/Errors.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "tools/bakdump/CanonicalText.h"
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
    if (appendCanonical(text, column, value, why)) {
        json.text(text);
        return;
    }
    json.beginObject();
    json.key("unreadable").text(why != nullptr ? why : "");
    json.endObject();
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
            continue;
        }
        isFound = true;
        if (!database->unreadable(table->id).empty()) {
            throw Refused(database->condition(table->id).text());
        }
        const std::unique_ptr<RowCursor> rows = database->rows(table->id);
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
        const TableCondition condition = database->condition(table->id, Database::Look::Whole);
        const std::string trouble = database->condition().fileTrouble;
        for (const std::string& text : {trouble, condition.text()}) {
            if (!text.empty()) {
                std::fprintf(stderr, "%s\n", text.c_str());
            }
        }
        isWhole = isWhole && trouble.empty() && !condition.hasLoss();
    }
    if (!isFound) {
        throw Refused("There is no table " + arguments.table + '.');
    }
    return isWhole ? 0 : 1;
}
