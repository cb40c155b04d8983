#include "tests/engine/ReadBack.h"

#include <algorithm>
#include <limits>

#include "engine/values/ValueText.h"

namespace readback {

std::unique_ptr<engine::Database> open(const std::filesystem::path& file, bool advanced, std::size_t set) {
    const engine::BackupFile backup(file, nullptr, engine::scanFor(advanced));
    engine::OpenOptions options;
    options.advanced = advanced;
    return engine::Database::open(backup, set, options);
}

engine::ObjectId tableId(const engine::Database& database, std::u16string_view schema, std::u16string_view name) {
    const engine::Object* object = database.catalogue().find(schema, name);
    return object ? object->id : 0;
}

namespace {

std::string text(const engine::Column& column, const engine::Value& value) {
    if (value.isNull()) {
        return "\\N";
    }
    std::string out;
    const char* why = "";
    constexpr std::size_t all = std::numeric_limits<std::size_t>::max();
    const bool isRead = engine::appendText(out, column.type, value, all, why);
    return isRead ? out : std::string("<unreadable: ") + why + ">";
}

}  // namespace

std::vector<std::string> rows(const engine::Database& database, engine::ObjectId table) {
    std::vector<std::string> lines;
    const std::unique_ptr<engine::RowCursor> cursor = database.rows(table);
    while (cursor->next()) {
        std::string line;
        for (std::size_t i = 0; i < cursor->columns().size(); ++i) {
            line += text(*cursor->columns()[i], cursor->values()[i]);
            line += '\t';
        }
        lines.push_back(std::move(line));
    }
    return lines;
}

std::vector<std::string> sorted(std::vector<std::string> lines) {
    std::sort(lines.begin(), lines.end());
    return lines;
}

}  // namespace readback
