/*
 * Writes the rows of a table as a data file for bulk loading, together with the format file that
 * describes it. The constructor settles once for each inserted column in which form and with how
 * long a length prefix it is stored; `writeFormat` and the `append` methods both go by that, so
 * the two files agree. `write` then takes the rows one by one and gathers their fields in
 * `buffer_`, which `flush` moves to the data file. Fields have no terminators, so each must have
 * exactly the bytes its prefix announces, even when the value can't be read.
 */
#include "export/BulkFile.h"

#include <algorithm>
#include <sstream>

#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "export/SqlText.h"
#include "export/ValueWriter.h"

namespace exporting {

using engine::Column;
using engine::TypeId;
using engine::Value;

namespace {

constexpr std::size_t bufferSize = 1024 * 1024;

/// Types whose bytes go into the file as numbers. Moments and money have their two halves the other way round there.
struct NativeType {
    TypeId id;
    std::string_view name;
    std::size_t size;
    bool areHalvesSwapped = false;
};

constexpr NativeType nativeTypes[] = {
    {TypeId::TinyInt, "SQLTINYINT", 1},
    {TypeId::SmallInt, "SQLSMALLINT", 2},
    {TypeId::Int, "SQLINT", 4},
    {TypeId::BigInt, "SQLBIGINT", 8},
    {TypeId::Bit, "SQLBIT", 1},
    {TypeId::Real, "SQLFLT4", 4},
    {TypeId::Float, "SQLFLT8", 8},
    {TypeId::SmallMoney, "SQLMONEY4", 4},
    {TypeId::Money, "SQLMONEY", 8, true},
    {TypeId::SmallDateTime, "SQLDATETIM4", 4, true},
    {TypeId::DateTime, "SQLDATETIME", 8, true},
    {TypeId::UniqueIdentifier, "SQLUNIQUEID", 16},
};

// Answers nullptr for types that go into the file as text or binary. Fields get `Form::Native`
// only if their type is found here, which is why the code for such fields uses the answer
// unchecked.
const NativeType* nativeType(TypeId id) {
    const auto* found =
        std::find_if(std::begin(nativeTypes), std::end(nativeTypes), [&](const auto& type) { return type.id == id; });
    return found == std::end(nativeTypes) ? nullptr : found;
}

/// Loads know two sizes of the length in front of a large value.
bool isOldLarge(TypeId id) {
    return id == TypeId::Text || id == TypeId::NText || id == TypeId::Image;
}

}  // namespace

// A file pays only where a large column is inserted. One column of a CLR type or sql_variant rules
// the table out, whether it is inserted or not.
bool BulkFile::suits(const engine::Database& database, const ObjectScripts& scripts, const engine::Object& table) {
    const std::vector<Column>& columns = database.catalogue().columnsOf(table.id);
    const auto isLarge = [&](const Column& column) { return column.type.isLarge() && scripts.isInserted(column); };
    const auto needsSql = [](const Column& column) {
        return isClr(column.type.id) || column.type.id == TypeId::SqlVariant;
    };
    return std::any_of(columns.begin(), columns.end(), isLarge) &&
           std::none_of(columns.begin(), columns.end(), needsSql);
}

BulkFile::BulkFile(const std::filesystem::path& folder, const std::string& name, const TableRows& rows)
    : rows_(rows), watch_(rows_.keepGoing), data_(folder / (name + ".dat")) {
    const auto cursor = rows.database.rows(rows.table.id);
    const auto& stored = cursor->columns();
    std::size_t room = roomOfRow;
    for (std::size_t place = 0; place < stored.size(); ++place) {
        const Column& column = *stored[place];
        if (!rows.scripts.isInserted(column)) {
            continue;
        }
        // `place` counts in the cursor's columns, the skipped ones included, because `write` uses
        // it as the index into the values of a row.
        Field field{place, &column, Form::Text, 2, LaterValue(rows.database, column, room)};
        if (isBinary(column.type.id)) {
            // The order of the cases matters: a native type whose later value is a constant stays
            // with text, since `appendLater` writes that constant as UTF-16.
            field.form = Form::Binary;
        } else if (nativeType(column.type.id) && field.later.constant.empty()) {
            field.form = Form::Native;
            field.prefixSize = 1;
        }
        // This comes last, as it replaces the prefix of 2 bytes that text and binary start with.
        if (column.type.isLarge()) {
            field.prefixSize = isOldLarge(column.type.id) ? 4 : 8;
        }
        fields_.push_back(std::move(field));
    }
    writeFormat(folder, name);
}

void BulkFile::writeFormat(const std::filesystem::path& folder, const std::string& name) {
    constexpr std::string_view longestScalar = "200";
    const std::vector<Column>& columns = rows_.database.catalogue().columnsOf(rows_.table.id);
    std::ostringstream text;
    text << "9.0\r\n" << fields_.size() << "\r\n";
    for (std::size_t i = 0; i < fields_.size(); ++i) {
        const Field& field = fields_[i];
        const engine::ColumnType& type = field.column->type;
        // The format file needs the place among the table's columns in the catalogue, which isn't
        // `field.place`. The third column there gets the number 3 and the name "column3".
        const auto place = std::find_if(columns.begin(), columns.end(),
                                        [&](const Column& column) { return column.id == field.column->id; });
        std::string length(longestScalar);
        std::string_view form = "SQLNCHAR";
        if (field.form == Form::Native) {
            form = nativeType(type.id)->name;
            length = std::to_string(nativeType(type.id)->size);
        } else if (field.form == Form::Binary) {
            form = "SQLBINARY";
            length = std::to_string(type.length);
        } else if (type.id == TypeId::NChar || type.id == TypeId::NVarChar) {
            length = std::to_string(type.length);
        } else if (type.id == TypeId::Char || type.id == TypeId::VarChar) {
            // Lengths are in bytes, and the text goes out as UTF-16: a char(10) may take 20.
            length = std::to_string(2 * type.length);
        }
        if (type.isLarge()) {
            length = "0";
        }
        // Columns are found by their place; names are only there for people, and may hold anything.
        const auto number = place - columns.begin() + 1;
        text << i + 1 << '\t' << form << '\t' << field.prefixSize << '\t' << length << "\t\"\"\t" << number
             << "\tcolumn" << number << "\t\"\"\r\n";
    }
    ScriptFile format(folder / (name + ".fmt"));
    format.write(text.str());
    format.complete();
}

bool BulkFile::write() {
    const auto cursor = rows_.database.rows(rows_.table.id);
    while (cursor->next()) {
        ++row_;
        for (const Field& field : fields_) {
            appendField(field, cursor->values()[field.place]);
        }
        // A stop within a large value leaves an unfinished field behind, so this has to come
        // before the next row. The data file is then not completed.
        if (isStopped_ || watch_.isStopped()) {
            return false;
        }
        if (buffer_.size() >= bufferSize) {
            flush();
        }
    }
    flush();
    data_.complete();
    return true;
}

void BulkFile::flush() {
    data_.write(buffer_);
    buffer_.clear();
}

// Whatever the state of the value, one field has to be written for it, or a load would take the
// following bytes for this column. Only a stop by the user's side of `watch_` leaves a field open,
// and then `write` ends.
void BulkFile::appendField(const Field& field, const Value& value) {
    switch (value.state) {
        case Value::State::Null:
            if (field.column->isNullable) {
                appendEmpty(field);
            } else {
                appendNothing(field, forbiddenNull);
            }
            return;
        case Value::State::AddedLater:
            appendLater(field);
            return;
        case Value::State::Bytes:
            if (!appendBytes(field, value.bytes)) {
                appendNothing(field, noValue);
            }
            return;
        case Value::State::Large:
            // Only large columns are converted piece by piece. Others need all their bytes at
            // once, for the checks of length and for swapping halves.
            if (field.column->type.isLarge()) {
                appendLarge(field, *value.large);
            } else {
                appendPushedOff(field, *value.large);
            }
            return;
        case Value::State::Unreadable:
            appendNothing(field, value.why ? value.why : "it is damaged");
            return;
    }
}

/// A value of ordinary length, for which its row had no room.
void BulkFile::appendPushedOff(const Field& field, engine::LargeValue& value) {
    std::string bytes;
    if (const char* const why = readWhole(bytes, value, field.column->type)) {
        appendNothing(field, why);
    } else if (!appendBytes(field, bytes)) {
        appendNothing(field, noValue);
    }
}

void BulkFile::appendLater(const Field& field) {
    // `insert` tells whether the column is new to the set, so its problem is reported once and not
    // for each row.
    if (!field.later.problem.empty() && toldLater_.insert(field.place).second) {
        rows_.report(field.later.problem);
    }
    if (field.later.constant.empty()) {
        appendEmpty(field);
    } else {
        appendText(field, field.later.constant);
    }
}

void BulkFile::appendPrefix(const Field& field, std::uint64_t length) {
    // Copies the lowest bytes of the number, which relies on a little-endian machine: 300 in a
    // prefix of 2 bytes is 2C 01.
    buffer_.append(reinterpret_cast<const char*>(&length), static_cast<std::size_t>(field.prefixSize));
}

void BulkFile::appendText(const Field& field, std::u16string_view text) {
    appendPrefix(field, text.size() * sizeof(char16_t));
    buffer_.append(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t));
}

// Each answer of false comes before anything is added to `buffer_`. Callers rely on this when they
// put an empty field there instead.
bool BulkFile::appendBytes(const Field& field, std::string_view bytes) {
    const engine::ColumnType& type = field.column->type;
    if (isTooLong(type, bytes.size())) {
        return false;
    }
    if (field.form == Form::Binary) {
        appendPrefix(field, bytes.size());
        buffer_ += bytes;
        return true;
    }
    text_.clear();
    if (type.id == TypeId::Xml) {
        engine::ValueTextStream decoder(type, engine::BinaryXml::Blanks::AsReferences);
        if (!decoder.append(text_, bytes) || !decoder.finish(text_)) {
            return false;
        }
    } else if (!engine::appendText(text_, type, bytes) || isTooLong(type, std::u16string_view(text_))) {
        return false;
    }
    if (field.form == Form::Native) {
        const NativeType& native = *nativeType(type.id);
        if (bytes.size() != native.size) {
            return false;
        }
        appendPrefix(field, bytes.size());
        // With `half` at 0 the first part is the whole value and the second is empty, so the bytes
        // keep their order. Money has its last four bytes go out first, then its first four.
        const std::size_t half = native.areHalvesSwapped ? bytes.size() / 2 : 0;
        if (type.id == TypeId::Bit) {
            buffer_ += static_cast<char>(bytes[0] & 1);
        } else {
            buffer_.append(bytes.substr(half)).append(bytes.substr(0, half));
        }
        return true;
    }
    if (type.id == TypeId::Date || type.id == TypeId::DateTime2 || type.id == TypeId::DateTimeOffset) {
        makeUnambiguous(text_);
    }
    appendText(field, text_);
    return true;
}

void BulkFile::appendLarge(const Field& field, engine::LargeValue& value) {
    // The length of a text is known when it is converted; its place is kept.
    std::uint64_t prefixAt = data_.size() + buffer_.size();
    // This zero only holds the place. `prefixAt` counts from the start of the file with the buffer
    // included, so it stays right however often the buffer is flushed.
    appendPrefix(field, 0);
    std::uint64_t length = 0;
    engine::ValueTextStream decoder(field.column->type, engine::BinaryXml::Blanks::AsReferences);
    const auto addText = [&] {
        length += text_.size() * sizeof(char16_t);
        buffer_.append(reinterpret_cast<const char*>(text_.data()), text_.size() * sizeof(char16_t));
        text_.clear();
    };
    text_.clear();
    bool isWhole = true;
    for (std::string_view piece = value.next(); !piece.empty() && isWhole; piece = value.next()) {
        isStopped_ = isStopped_ || watch_.isStopped();
        if (isStopped_) {
            // The prefix is still 0 here; `isStopped_` makes `write` give up the file.
            return;
        }
        if (field.form == Form::Binary) {
            length += piece.size();
            buffer_ += piece;
        } else {
            isWhole = decoder.append(text_, piece);
            // Text that was converted before the damage is kept, even when `append` has just
            // answered false.
            addText();
        }
        if (buffer_.size() >= bufferSize) {
            flush();
        }
    }
    if (field.form != Form::Binary) {
        // `finish` stands in front of `&&` so that it is called after a failure as well.
        isWhole = decoder.finish(text_) && isWhole;
        addText();
    }
    // An empty piece ends the loop both at the end and on an error, so the value has to be asked.
    // Its own reason goes before that of the decoder.
    const char* const why = value.error() ? value.error() : isWhole ? nullptr : "its end is damaged";
    if (why && field.column->type.id == TypeId::Xml) {  // a server takes no half of it, and would refuse the file
        // After the flush the whole field lies in the file, and one cut at its prefix removes it.
        // The fields before it stay, and an empty one is written in its place.
        flush();
        data_.cutTo(prefixAt);
        appendNothing(field, why);
        return;
    }
    const std::string_view prefix(reinterpret_cast<const char*>(&length), static_cast<std::size_t>(field.prefixSize));
    // A flush empties the buffer completely, so the prefix is never split. With 1000 bytes in the
    // file and 200 in the buffer, `prefixAt` is 1200: unflushed, the prefix is at 200 in the
    // buffer, otherwise at 1200 in the file.
    if (prefixAt >= data_.size()) {
        buffer_.replace(prefixAt - data_.size(), prefix.size(), prefix);
    } else {
        data_.overwrite(prefixAt, prefix);
    }
    if (why) {
        rows_.report(u"Row " + decimal(row_) + u": column " + field.column->name + u" is cut off (" +
                     engine::toUtf16(why) + u").");
    }
}

void BulkFile::appendNothing(const Field& field, std::string_view why) {
    const bool isNullable = field.column->isNullable;
    rows_.report(u"Row " + decimal(row_) + u": column " + field.column->name + u" can't be read (" +
                 engine::toUtf16(why) +
                 (isNullable ? u"): it is NULL now." : u"): an empty value stands in its place."));
    appendEmpty(field);
}

/// NULL, where that is allowed.
void BulkFile::appendEmpty(const Field& field) {
    if (field.column->isNullable) {
        // A prefix with all bits set, in whatever size the field has, stands for NULL; an empty
        // value has the prefix 0 instead.
        appendPrefix(field, ~std::uint64_t{0});
    } else if (field.form == Form::Native) {
        const std::size_t size = nativeType(field.column->type.id)->size;
        appendPrefix(field, size);
        buffer_.append(size, '\0');
    } else {
        std::u16string_view text = ValueWriter::placeholder(field.column->type.id);
        // The placeholder is written for SQL, while the file takes bare text. N'' has to be caught
        // first, because the next case looks for a quote at the very front.
        if (field.form == Form::Binary || text == u"N''") {
            text = {};
        } else if (text.front() == u'\'') {
            text = text.substr(1, text.size() - 2);
        }
        appendText(field, text);
    }
}

}  // namespace exporting
