/*
 * Writes the contents of databases in backup files as one JSON document, with checksums standing
 * for whole rows and texts. printExpected opens the files and goes through their sets;
 * writeDatabases hands each database it can open to a Document, whose methods append to one shared
 * JsonWriter, so the order of calls is the order of the output. Rows become escaped, tab-separated
 * lines in appendCell, which writeRows sorts and hashes, and writeFirst turns the first few back
 * into cells. Losses go through tellCondition to standard error and into the exit status.
 */
#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

#include "engine/Database.h"
#include "engine/Errors.h"
#include "engine/records/Record.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "tools/bakdump/Commands.h"
#include "tools/bakdump/Sets.h"
#include "tools/bakdump/Sha256.h"

using namespace engine;

namespace {

// Can't be mistaken for a value: appendCell doubles a backslash, so the text \N is written as \\N.
constexpr std::string_view nullText = "\\N";
constexpr std::size_t firstRows = 3;
constexpr std::size_t longestShown = 200;  // characters of a value

/// The checksums are of all digits that a number can have, not of the fewest that tell it. False for all but numbers.
bool appendAllDigits(std::string& out, ColumnType type, const Value& value) {
    // The view and the type are local copies, so what openVariant does to them stays here. The
    // test for Float and Real comes after it and sees what it left behind.
    std::string_view bytes = value.bytes;
    if (value.state != Value::State::Bytes || (type.id == TypeId::SqlVariant && !openVariant(bytes, type)) ||
        (type.id != TypeId::Float && type.id != TypeId::Real)) {
        return false;
    }
    // 17 significant digits tell any two doubles apart, and 9 any two floats. So 0.1 is written as
    // 0.10000000000000001 when it is a double and as 0.100000001 when it is a float.
    const bool isLong = type.id == TypeId::Float;
    const double number = isLong ? std::bit_cast<double>(numberAt<std::uint64_t>(bytes, 0))
                                 : std::bit_cast<float>(numberAt<std::uint32_t>(bytes, 0));
    char text[32];
    const auto end =
        std::to_chars(std::begin(text), std::end(text), number, std::chars_format::general, isLong ? 17 : 9);
    // Infinity and NaN append nothing and answer false, so that appendCell can go on to appendText
    // with its text still empty.
    out.append(text, std::isfinite(number) ? end.ptr : text);
    return std::isfinite(number);
}

/// Writes one database in the form that known contents are kept in.
class Document {
public:
    Document(JsonWriter& json, const Database& database)
        : json_(json), database_(database), catalogue_(database.catalogue()) {}

    void write() {
        json_.beginObject();
        json_.key("version").number(database_.version());
        writeTables();
        writeObjects();
        writeKeys();
        writeForeignKeys();
        writeConstraints("checks", catalogue_.checks);
        writeConstraints("defaults", catalogue_.defaults);
        json_.endObject();
    }

private:
    void writeTables() {
        json_.key("tables").beginArray();
        for (const Object& object : catalogue_.objects) {
            if (object.type != ObjectType::Table) {
                continue;
            }
            json_.beginObject();
            json_.key("name").text(fullName(object.id));
            json_.key("system").boolean(object.isSystem);
            json_.key("columns").beginArray();
            for (const Column& column : catalogue_.columnsOf(object.id)) {
                writeColumn(column);
            }
            json_.endArray();
            // A table that can't be read gets the reason in place of its row count, checksum and
            // first rows, but its columns are listed all the same.
            if (const std::string why = database_.unreadable(object.id); !why.empty()) {
                json_.key("unreadable").text(why);
            } else {
                writeRows(object.id);
            }
            json_.endObject();
        }
        json_.endArray();
    }

    void writeColumn(const Column& column) {
        json_.beginObject();
        json_.key("name").text(column.name);
        json_.key("type").text(typeName(static_cast<TypeId>(storedId(column.type.id))));
        json_.key("length").number(column.type.length);
        json_.key("precision").number(column.type.precision);
        json_.key("scale").number(column.type.scale);
        json_.key("nullable").boolean(column.isNullable);
        json_.key("identity").boolean(column.identity.has_value());
        if (column.isComputed) {
            json_.key("computed").text(column.computed);
        }
        if (const UserType* const type = catalogue_.userType(column.userType)) {
            json_.key("alias").text(toUtf8(catalogue_.schemaName(type->schema)) + '.' + toUtf8(type->name));
        }
        json_.endObject();
    }

    void writeRows(ObjectId table) {
        // All lines are held in memory, because they must be sorted before the first can be
        // hashed. Thus the checksum doesn't depend on the order in which the cursor gives the
        // rows.
        std::vector<std::string> lines;
        const std::unique_ptr<RowCursor> rows = database_.rows(table);
        while (rows->next()) {
            std::string line;
            for (std::size_t index = 0; index < rows->columns().size(); ++index) {
                const Column& column = *rows->columns()[index];
                // Computed columns stay out of the checksum; writeColumn gives their definition
                // instead.
                if (column.isComputed) {
                    continue;
                }
                if (!line.empty() || index != 0) {
                    line += '\t';
                }
                appendCell(line, column, rows->values()[index]);
            }
            lines.push_back(std::move(line));
        }
        // Equal rows stay apart here, so duplicates count both in the number of rows and in the
        // checksum.
        std::sort(lines.begin(), lines.end());
        Sha256 sum;
        for (const std::string& line : lines) {
            sum.add(line);
            // The line end keeps the rows "a" and "b" from hashing like a single row "ab". A line
            // end within a value was escaped by appendCell, so it can't pass for this one.
            sum.add("\n");
        }
        json_.key("rows").number(lines.size());
        json_.key("sha256").text(sum.finish());
        json_.key("first").beginArray();
        // These are the first in sorted order, not as stored. A table of two rows shows two.
        for (std::size_t index = 0; index < std::min(firstRows, lines.size()); ++index) {
            writeFirst(lines[index]);
        }
        json_.endArray();
    }

    static void appendCell(std::string& line, const Column& column, const Value& value) {
        if (value.isNull()) {
            line += nullText;
            return;
        }
        std::string text;
        // Stays null unless appendText sets it. Appending a null pointer to a string is undefined,
        // hence the test below.
        const char* why = nullptr;
        if (!appendAllDigits(text, column.type, value) &&
            !appendText(text, column.type, value, std::numeric_limits<std::size_t>::max(), why)) {
            // The reason becomes the content of the cell and so goes into the checksum: a value
            // that turns unreadable changes the sum, and the rest of the row is still written.
            line += "unreadable: ";
            line += why != nullptr ? why : "";
            return;
        }
        for (const char unit : text) {
            // The place of a character in raw picks its letter in escaped: a tab is at 1 in raw,
            // and at 1 in escaped is "t", so it becomes \t. Tabs and line ends are then left to
            // separate cells and rows.
            if (const std::size_t special = raw.find(unit); special != std::string_view::npos) {
                line += '\\';
                line += escaped[special];
            } else {
                line += unit;
            }
        }
    }

    void writeFirst(std::string_view line) {
        json_.beginArray();
        // The bound is inclusive so that an empty last cell isn't lost. With "a" and a tab, the
        // size is 2: the first round takes "a" and sets begin to 2, the second takes an empty cell
        // and sets it to 3. An empty line gives one empty cell.
        for (std::size_t begin = 0; begin <= line.size();) {
            const std::size_t end = std::min(line.find('\t', begin), line.size());
            const std::string_view cell = line.substr(begin, end - begin);
            // Compared while still escaped; once shownText has undone the escapes, the text \N
            // would look the same as NULL.
            if (cell == nullText) {
                json_.null();
            } else {
                json_.text(shownText(cell));
            }
            begin = end + 1;
        }
        json_.endArray();
    }

    // Undoes the escapes of appendCell and cuts long values between characters, never within one.
    // An escape pair counts as one character.
    static std::string shownText(std::string_view cell) {
        std::string text;
        for (std::size_t characters = 0; !cell.empty() && characters < longestShown; ++characters) {
            if (cell.front() == '\\' && cell.size() > 1) {
                // The lookup of appendCell backwards: "t" is at 1 in escaped, and raw has the tab
                // at 1.
                text += raw[escaped.find(cell[1])];
                cell.remove_prefix(2);
                continue;
            }
            // At least one byte is taken, so the loop moves on even where firstCharacter gives a
            // size of 0.
            const std::size_t size = std::max<std::size_t>(firstCharacter(cell).size, 1);
            text += cell.substr(0, size);
            cell.remove_prefix(size);
        }
        // Something is left only if the limit ended the loop: a value of exactly 200 characters
        // gets no dots, one of 201 does.
        if (!cell.empty()) {
            text += "...";
        }
        return text;
    }

    void writeObjects() {
        struct Kind {
            const char* name;
            std::vector<ObjectType> types;
        };
        static const Kind kinds[] = {
            {"view", {ObjectType::View}},
            {"procedure", {ObjectType::Procedure}},
            {"function", {ObjectType::ScalarFunction, ObjectType::InlineFunction, ObjectType::TableFunction}},
            {"trigger", {ObjectType::Trigger}},
            {"rule", {ObjectType::Rule}}};
        json_.key("objects").beginObject();
        for (const Kind& kind : kinds) {
            // Three object types share the kind "function", so a kind is matched against a list.
            // The order of the kinds sets the order of the keys, and within a kind the catalogue's
            // order holds.
            const auto isOfKind = [&](const Object& object) {
                return std::ranges::count(kind.types, object.type) != 0;
            };
            // A kind without objects gets no key at all, rather than an empty array.
            if (std::none_of(catalogue_.objects.begin(), catalogue_.objects.end(), isOfKind)) {
                continue;
            }
            json_.key(kind.name).beginArray();
            for (const Object& object : catalogue_.objects) {
                if (isOfKind(object)) {
                    writeObject(object);
                }
            }
            json_.endArray();
        }
        json_.endObject();
    }

    void writeObject(const Object& object) {
        const ObjectText text = database_.text(object.id);
        json_.beginObject();
        json_.key("name").text(fullName(object.id));
        json_.key("system").boolean(object.isSystem);
        // Just a readable text has a length and a checksum; the other states write a flag instead,
        // so an encrypted or lost text can't be taken for an empty one.
        switch (text.state) {
            case ObjectText::State::Readable: {
                const std::string utf8 = toUtf8(text.text);
                Sha256 sum;
                sum.add(utf8);
                // Counted in characters of the UTF-16 text, while the checksum is of its UTF-8
                // bytes, so the two don't measure the same thing.
                json_.key("length").number(characterCount(text.text));
                json_.key("sha256").text(sum.finish());
                break;
            }
            case ObjectText::State::Encrypted:
                json_.key("encrypted").boolean(true);
                break;
            case ObjectText::State::Lost:
                json_.key("lost").boolean(true);
                break;
        }
        json_.endObject();
    }

    static std::size_t characterCount(std::u16string_view text) {
        // Leaves out the second halves of surrogate pairs, DC00 to DFFF. "a" followed by D83D DE00
        // is three units but counts as 2, since DE00 & FC00 is DC00.
        return static_cast<std::size_t>(
            std::count_if(text.begin(), text.end(), [](char16_t unit) { return (unit & 0xFC00) != 0xDC00; }));
    }

    void writeKeys() {
        json_.key("keys").beginArray();
        for (const Key& key : catalogue_.keys) {
            // Keys of table types are left out, as writeTables doesn't list those types either.
            if (isOfType(key.table)) {
                continue;
            }
            json_.beginObject();
            json_.key("name").text(nameOf(key.id));
            json_.key("table").text(fullName(key.table));
            json_.key("clustered").boolean(key.isClustered);
            json_.key("kind").text(key.isPrimary ? "primary" : "unique");
            json_.key("columns").beginArray();
            for (const KeyColumn& column : key.columns) {
                json_.text(columnName(key.table, column.column));
            }
            json_.endArray();
            json_.endObject();
        }
        json_.endArray();
    }

    void writeForeignKeys() {
        // Indexed by the numbers of onDelete and onUpdate, so the order must follow that of their
        // enumerators, and a new action needs its text here.
        static constexpr const char* actions[] = {"NO ACTION", "CASCADE", "SET NULL", "SET DEFAULT"};
        const auto writeColumns = [this](const char* name, ObjectId table, const std::vector<std::int32_t>& columns) {
            json_.key(name).beginArray();
            for (const std::int32_t column : columns) {
                json_.text(columnName(table, column));
            }
            json_.endArray();
        };
        json_.key("foreign_keys").beginArray();
        for (const ForeignKey& key : catalogue_.foreignKeys) {
            json_.beginObject();
            json_.key("name").text(nameOf(key.id));
            json_.key("table").text(fullName(key.table));
            writeColumns("columns", key.table, key.columns);
            json_.key("references").text(fullName(key.referenced));
            writeColumns("referenced_columns", key.referenced, key.referencedColumns);
            json_.key("on_delete").text(actions[static_cast<std::size_t>(key.onDelete)]);
            json_.key("on_update").text(actions[static_cast<std::size_t>(key.onUpdate)]);
            json_.endObject();
        }
        json_.endArray();
    }

    void writeConstraints(const char* name, const std::vector<Constraint>& constraints) {
        // Told by address, not by content: the caller must pass the catalogue's own vector. With a
        // copy of the defaults the "column" key would be missing.
        const bool hasColumns = &constraints == &catalogue_.defaults;
        json_.key(name).beginArray();
        for (const Constraint& constraint : constraints) {
            if (isOfType(constraint.table)) {
                continue;
            }
            json_.beginObject();
            json_.key("name").text(nameOf(constraint.id));
            json_.key("table").text(fullName(constraint.table));
            if (hasColumns) {
                json_.key("column").text(columnName(constraint.table, constraint.column));
            }
            json_.key("text").text(database_.text(constraint.id).text);
            json_.endObject();
        }
        json_.endArray();
    }

    // True for a table type, not for a table. An id that the catalogue doesn't know answers false,
    // so its keys and constraints are still written, with an empty table name.
    bool isOfType(ObjectId table) const {
        const Object* const object = catalogue_.find(table);
        return object != nullptr && object->type == ObjectType::TableType;
    }

    std::u16string_view nameOf(ObjectId id) const {
        const Object* const object = catalogue_.find(id);
        return object != nullptr ? std::u16string_view(object->name) : std::u16string_view();
    }

    // An unknown id gives an empty string, not a lone dot.
    std::string fullName(ObjectId id) const {
        const Object* const object = catalogue_.find(id);
        return object == nullptr ? std::string()
                                 : toUtf8(catalogue_.schemaName(object->schema)) + '.' + toUtf8(object->name);
    }

    // Searches by the column's id, which needn't be its position in the list. An unknown id gives
    // an empty name.
    std::u16string_view columnName(ObjectId table, std::int32_t id) const {
        for (const Column& column : catalogue_.columnsOf(table)) {
            if (column.id == id) {
                return column.name;
            }
        }
        return {};
    }

    // Both strings must have the same length and order, as appendCell and shownText go from one to
    // the other by position. The backslash has to be among them, or escapes and nullText would be
    // ambiguous.
    static constexpr std::string_view raw = "\\\t\n\r";
    static constexpr std::string_view escaped = "\\tnr";

    // References, not copies: the writer and the database must outlive the Document.
    JsonWriter& json_;
    const Database& database_;
    const Catalogue& catalogue_;
};

/// Answers whether nothing is missing.
bool writeDatabases(JsonWriter& json, const BackupFile& file, const OpenOptions& options) {
    bool isWhole = true;
    for (std::size_t index = 0; index < file.sets().size(); ++index) {
        try {
            const std::unique_ptr<Database> database = Database::open(file, index, options);
            Document(json, *database).write();
            std::vector<const Object*> tables;
            for (const Object& object : database->catalogue().objects) {
                if (object.type == ObjectType::Table) {
                    tables.push_back(&object);
                }
            }
            // Asked after write() has read the rows. The call stands left of && so that the
            // condition of this database is told even when an earlier one had losses.
            isWhole = tellCondition(*database, tables) && isWhole;
        } catch (const Refused& refused) {
            // A refused set takes its place in the array as an object with the reason, and the
            // sets after it are still tried. It leaves isWhole as it was.
            json.beginObject();
            json.key("refused").text(refused.what());
            json.endObject();
        }
    }
    return isWhole;
}

}  // namespace

int printExpected(const Arguments& arguments) {
    OpenOptions options;
    options.advanced = arguments.isAdvanced;
    bool isWhole = true;
    std::string out;
    JsonWriter json(out);
    json.beginObject();
    json.key("files").beginArray();
    for (const std::filesystem::path& path : arguments.files) {
        // Without the folder, so the document is the same wherever the files lie.
        json.text(path.filename().string());
    }
    json.endArray();
    try {
        // All files are opened and checked before "sets" is begun. A refusal up to there is
        // therefore written as a key of the outer object, not into an open array.
        std::vector<BackupFile> files;
        for (const std::filesystem::path& path : arguments.files) {
            files.push_back(arguments.open(path));
        }
        for (const BackupFile& file : files) {
            const std::vector<BackupSet>& sets = file.sets();
            // all_of is true for an empty list, and front() needs an element, hence the first
            // test. A file is refused when all its sets are striped; one set with a single stripe
            // is enough to go on.
            if (!sets.empty() && std::ranges::all_of(sets, [](auto& set) { return set.stripes > 1; })) {
                throw Refused("File " + std::to_string(sets.front().stripe) + " of a striped set of " +
                              std::to_string(sets.front().stripes) + '.');
            }
        }
        json.key("sets").beginArray();
        for (const BackupFile& file : files) {
            for (const BackupSet& set : file.sets()) {
                writeSet(json, set);
            }
        }
        json.endArray();
        json.key("databases").beginArray();
        for (const BackupFile& file : files) {
            // The call comes first, so a loss in one file doesn't keep the next from being
            // written.
            isWhole = writeDatabases(json, file, options) && isWhole;
        }
        json.endArray();
    } catch (const Refused& refused) {
        json.key("refused").text(refused.what());
    }
    json.endObject();
    // Printed in one piece at the end, also after a refusal, which by itself doesn't change the
    // exit status.
    std::puts(out.c_str());
    return isWhole ? 0 : 1;
}
