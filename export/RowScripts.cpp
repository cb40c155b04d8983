/*
 * Turns the rows of a table into INSERT statements and hands each over through a callback, which
 * answers false to stop the work. Rows gather in one member batch: beginBatch sets it up from the
 * head with the column names, appendRow adds to it, and flush hands it over. Flush empties
 * nothing, so beginBatch must run before the next row. A row with a value above 1 MiB goes another
 * way: its large values travel in pieces into a temporary table, from which an INSERT with SELECT
 * fetches them.
 */
#include "export/RowScripts.h"

#include <algorithm>

#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "export/SqlText.h"

namespace exporting {

using engine::Column;
using engine::TypeId;
using engine::Value;

namespace {

/// The server takes up to 1000, but needs far longer for them than for four statements of this size. In a script, one
/// row that it refuses costs all of its statement.
constexpr std::size_t rowsPerStatement = 250;
/// Statements above this size gain nothing.
constexpr std::size_t handySize = 256 * 1024;
/// Values above this size in bytes go in several steps.
constexpr std::uint64_t largestValue = 1024 * 1024;

constexpr std::u16string_view values = u" VALUES\r\n";
/// A table of the session in which large values are put together.
constexpr std::u16string_view largeValues = u"#LargeValues";

}  // namespace

std::u16string excerpt(std::u16string_view row) {
    constexpr std::size_t length = 60;
    return inOneLine(row.substr(0, length)) + (row.size() > length ? u"…" : u"");
}

RowScripts::RowScripts(const engine::Database& database, const ObjectScripts& scripts, const engine::Object& table,
                       Reader reader)
    : database_(database), table_(table), reader_(reader), values_(reader) {
    // Opened only for its list of columns; `write` opens a cursor of its own for each range.
    const auto cursor = database.rows(table.id);
    findColumns(*cursor, scripts);
    insert_ = u"INSERT INTO " + scripts.quotedName(table);
    // A statement that is run from its bytes takes what it has set with it when it ends.
    const std::u16string identityInsert = u"SET IDENTITY_INSERT " + scripts.quotedName(table) + u" ON";
    const bool hasIdentity =
        std::ranges::any_of(columns_, [&](const InsertedColumn& one) { return scripts.isIdentityKept(*one.column); });
    if (hasIdentity && isMisread(identityInsert)) {
        insert_ = identityInsert + std::u16string(lineBreak) + insert_;
    }
    // `named_` will point into `columns_`, which therefore must not grow from here on.
    std::vector<const InsertedColumn*> all;
    for (const InsertedColumn& one : columns_) {
        all.push_back(&one);
    }
    nameColumns(std::move(all));
}

void RowScripts::nameColumns(std::vector<const InsertedColumn*> columns) {
    named_ = std::move(columns);
    head_ = insert_;
    for (const InsertedColumn* one : named_) {
        head_ += one == named_.front() ? u" (" : u", ";
        appendName(head_, one->column->name);
    }
    head_ += u')';
    isHeadMisread_ = isMisread(head_ + std::u16string(values));
}

/// Of a table that is as wide as only sparse columns let it be, rows name the columns that they have, or the script
/// would be nothing but NULL. One that has no others than the rows before it joins their statement.
bool RowScripts::nameColumnsOf(const engine::RowCursor& cursor, const Take& take) {
    constexpr std::size_t mostOrdinaryColumns = 1024;
    if (columns_.size() <= mostOrdinaryColumns) {
        return true;
    }
    std::vector<const InsertedColumn*> filled;
    for (const InsertedColumn& one : columns_) {
        if (!one.column->isSparse || cursor.values()[one.place].state != Value::State::Null) {
            filled.push_back(&one);
        }
    }
    // `includes` needs both lists sorted alike. They are, by address, as both were filled in the
    // order of `columns_`. If the statement names a, b and c, a row with a and c joins it with
    // NULL for b, while one with a and d begins a new statement.
    if (!batch_.rows.empty() && std::ranges::includes(named_, filled)) {
        return true;
    }
    // The waiting rows fit the old head, so they must go before it changes.
    if (!flush(take)) {
        return false;
    }
    // A row with nothing but NULL in sparse columns must still be inserted, and a column list
    // can't be empty.
    if (filled.empty()) {
        filled.push_back(&columns_.front());
    }
    nameColumns(std::move(filled));
    beginBatch(values);
    return true;
}

void RowScripts::findColumns(const engine::RowCursor& cursor, const ObjectScripts& scripts) {
    const auto& stored = cursor.columns();
    std::size_t room = roomOfRow;
    for (std::size_t place = 0; place < stored.size(); ++place) {
        const Column& column = *stored[place];
        if (!scripts.isInserted(column)) {
            continue;
        }
        // `place` also counts the stored columns that are left out here, because it is the index
        // into the cursor's values.
        columns_.push_back({place, &column, LaterValue(database_, column, room)});
        mayBeLarge_ = mayBeLarge_ || column.type.isLarge();
    }
}

bool RowScripts::write(engine::RowPosition start, engine::RowPosition end, const Take& take,
                       engine::Progress* progress) {
    const auto cursor = database_.rows(table_.id, start, end, progress);
    const auto isLargeRow = [&] {
        return std::any_of(columns_.begin(), columns_.end(), [&](const InsertedColumn& column) {
            return isTooLarge(column, cursor->values()[column.place]);
        });
    };
    beginBatch(values);
    while (cursor->next()) {
        if (!nameColumnsOf(*cursor, take)) {
            return false;
        }
        if (mayBeLarge_ && isLargeRow()) {
            // The rows before go first, to keep the table's order and because writeLargeRow builds
            // its statement in the same batch.
            if (!flush(take) || !writeLargeRow(*cursor, take)) {
                return false;
            }
            beginBatch(values);
            continue;
        }
        appendRow(*cursor);
        if (batch_.rows.size() == rowsPerStatement || batch_.text.size() >= handySize) {
            if (!flush(take)) {
                return false;
            }
            beginBatch(values);
        }
    }
    return flush(take);
}

void RowScripts::beginBatch(std::u16string_view afterHead) {
    batch_.kind = RowBatch::Kind::Rows;
    // `assign` reuses the text's memory. The batch may have come back from the queue of writeRows
    // with the contents of other rows, so what it held must go.
    batch_.text.assign(head_).append(afterHead);
    batch_.rows.clear();
    batch_.problems.clear();
    batch_.commonProblems.clear();
    hasLongRow_ = false;
}

bool RowScripts::flush(const Take& take) {
    // A batch without rows is only a head and no statement. It counts as handed over, so an empty
    // table gives none.
    return batch_.rows.empty() || handOver(batch_, isHeadMisread_ || hasLongRow_, take);
}

/// Values are never misread, so most batches need no second look.
bool RowScripts::handOver(RowBatch& batch, bool mayBeMisread, const Take& take) const {
    // Rows pass what is known of the head and of long rows. Single steps and large rows pass true,
    // as nothing has looked at their text yet.
    if (reader_ == Reader::Loader && mayBeMisread) {
        batch.text = rowsForScript(batch.text);
    }
    return take(batch);
}

void RowScripts::appendRow(const engine::RowCursor& cursor) {
    if (!batch_.rows.empty()) {
        batch_.text += u",\r\n";
    }
    // The offset of the row's opening bracket. If the text before the rows has 40 characters and
    // the first row is "(1,2)", the rows start at 40 and at 40 + 5 + 3 = 48, the 3 being comma and
    // line break.
    batch_.rows.push_back(static_cast<std::uint32_t>(batch_.text.size()));
    const std::size_t firstProblem = batch_.problems.size();
    const std::vector<Value>& values = cursor.values();
    char16_t separator = u'(';
    for (const InsertedColumn* column : named_) {
        batch_.text += separator;
        separator = u',';
        appendValue(*column, values[column->place]);
    }
    batch_.text += u')';
    // The problems quote the row, so it must be complete by now. Those before `firstProblem` have
    // the names of their own rows already.
    nameRowIn(firstProblem);
    hasLongRow_ = hasLongRow_ || batch_.text.size() - batch_.rows.back() >= longestLine;
}

void RowScripts::appendValue(const InsertedColumn& column, const Value& value) {
    std::u16string& out = batch_.text;
    const Column& type = *column.column;
    switch (value.state) {
        case Value::State::Bytes:
            if (!values_.append(out, type.type, value.bytes)) {
                replaceUnreadable(column, engine::toUtf16(noValue));
            } else if (type.type.id == TypeId::SqlVariant && hasDoubtfulLetters(type.type, value.bytes)) {
                tellOnce(u"Letters beyond ASCII in column " + type.name +
                         u" may be wrong: which characters some of its values had is not known.");
            }
            return;
        case Value::State::Null:
            // A NULL that the column forbids would make the server refuse the whole statement, up
            // to 250 rows; a placeholder costs one value.
            if (type.isNullable) {
                out += u"NULL";
            } else {
                replaceUnreadable(column, engine::toUtf16(forbiddenNull));
            }
            return;
        case Value::State::AddedLater:
            out += column.later.literal;
            if (!column.later.problem.empty()) {
                tellOnce(column.later.problem);
            }
            return;
        case Value::State::Unreadable:
            replaceUnreadable(column, engine::toUtf16(value.why ? value.why : "it is damaged"));
            return;
        case Value::State::Large:
            break;
    }
    std::string bytes;
    bytes.reserve(std::min(value.large->size(), largestValue));  // the size is only what the backup claims
    if (const char* const why = readWhole(bytes, *value.large, type.type)) {
        replaceUnreadable(column, engine::toUtf16(why));
    } else if (!values_.append(out, type.type, bytes)) {
        replaceUnreadable(column, engine::toUtf16(noValue));
    }
}

void RowScripts::tellOnce(const std::u16string& problem) {
    if (std::ranges::count(batch_.commonProblems, problem) == 0) {
        batch_.commonProblems.push_back(problem);
    }
}

void RowScripts::nameRowIn(std::size_t firstProblem) {
    const std::size_t start = batch_.rows.empty() ? head_.size() : batch_.rows.back();
    for (std::size_t i = firstProblem; i < batch_.problems.size(); ++i) {
        // "column a can't be read (it is damaged): it is NULL now." becomes "Row (1,NULL) column a
        // can't be read (it is damaged): it is NULL now."
        batch_.problems[i].insert(0, u"Row " + excerpt(std::u16string_view(batch_.text).substr(start)) + u' ');
    }
}

void RowScripts::replaceUnreadable(const InsertedColumn& column, std::u16string_view why) {
    const Column& type = *column.column;
    std::u16string problem = u"column " + inOneLine(type.name) + u" can't be read (";
    problem += why;
    problem += type.isNullable ? u"): it is NULL now." : u"): an empty value stands in its place.";
    batch_.problems.push_back(std::move(problem));
    batch_.text += type.isNullable ? u"NULL" : ValueWriter::placeholder(type.type.id);
}

bool RowScripts::isTooLarge(const InsertedColumn& column, const Value& value) {
    // `large` is looked at only in the state Large. A value of exactly 1 MiB still goes into the
    // row's own statement.
    return column.column->type.isLarge() && value.state == Value::State::Large && value.large->size() > largestValue;
}

bool RowScripts::takeStep(std::u16string text, const Take& take) {
    RowBatch step;
    step.kind = RowBatch::Kind::Step;
    step.text = std::move(text);
    return handOver(step, true, take);
}

bool RowScripts::writeLargeRow(const engine::RowCursor& cursor, const Take& take) {
    const std::u16string table(largeValues);
    // Each large row gets a new table, so values of an earlier one can't mix with its own. It
    // belongs to the session, so all these batches must run on one connection.
    if (!takeStep(u"IF OBJECT_ID(N'tempdb.." + table + u"') IS NOT NULL\r\n    DROP TABLE " + table, take) ||
        !takeStep(u"CREATE TABLE " + table + u" ([column] int, [text] nvarchar(max), [bytes] varbinary(max))", take)) {
        return false;
    }

    // The pieces are handed over as steps while this text grows, so they come before the statement
    // that reads them.
    beginBatch(u"\r\nSELECT ");
    for (const InsertedColumn* one : named_) {
        const InsertedColumn& column = *one;
        if (one != named_.front()) {
            batch_.text += u", ";
        }
        const Value& value = cursor.values()[column.place];
        if (!isTooLarge(column, value)) {
            appendValue(column, value);
            continue;
        }
        const char* whyCut = nullptr;
        if (!writePieces(column, *value.large, whyCut, take)) {
            return false;
        }
        const bool isXml = column.column->type.id == TypeId::Xml;
        if (whyCut && isXml) {  // a server takes no half of it
            replaceUnreadable(column, engine::toUtf16(whyCut));
            continue;
        }
        if (whyCut) {
            batch_.problems.push_back(u"column " + inOneLine(column.column->name) + u" is cut off (" +
                                      engine::toUtf16(whyCut) + u").");
        }
        // A text at place 2 becomes "(SELECT [text] FROM #LargeValues WHERE [column] = 2)". For
        // xml, style 1 of CONVERT keeps white space that the server would otherwise drop.
        batch_.text += isXml ? u"CONVERT(xml, (SELECT " : u"(SELECT ";
        batch_.text += isBinary(column.column->type.id) ? u"[bytes]" : u"[text]";
        batch_.text += u" FROM " + table + u" WHERE [column] = " + decimal(column.place) + u")";
        if (isXml) {
            batch_.text += u", 1)";
        }
    }
    nameRowIn(0);
    batch_.kind = RowBatch::Kind::LargeRow;
    return handOver(batch_, true, take);
}

// False means only that `take` stopped the work. Damage is told through `whyCut`, and what was
// read before it is still sent.
bool RowScripts::writePieces(const InsertedColumn& column, engine::LargeValue& value, const char*& whyCut,
                             const Take& take) {
    // Bytes for binary values, UTF-16 units for text, compared after each piece read. If a binary
    // value comes in pieces of 64 KiB, eight of them make an update of 512 KiB.
    constexpr std::size_t pieceSize = largestValue / 2;
    const engine::ColumnType& type = column.column->type;
    const std::u16string table(largeValues);
    // Empty values and not NULL, because .WRITE can't change a column that is NULL.
    if (!takeStep(u"INSERT INTO " + table + u" VALUES (" + decimal(column.place) + u", N'', 0x)", take)) {
        return false;
    }

    std::string bytes;
    std::u16string text;
    const auto takePiece = [&] {
        std::u16string update = u"UPDATE " + table;
        if (isBinary(type.id)) {
            update += u" SET [bytes].WRITE(";
            appendBinary(update, bytes);
        } else {
            update += u" SET [text].WRITE(";
            appendText(update, text, reader_);
        }
        bytes.clear();
        text.clear();
        // With NULL as its offset, .WRITE appends to the end, so the updates must run in the order
        // of the pieces.
        return takeStep(update + u", NULL, NULL) WHERE [column] = " + decimal(column.place), take);
    };
    engine::ValueTextStream decoder(type);
    bool isWhole = true;
    for (std::string_view piece = value.next(); isWhole && !piece.empty(); piece = value.next()) {
        if (isBinary(type.id)) {
            bytes += piece;
        } else {
            isWhole = decoder.append(text, piece);
        }
        if (bytes.size() + text.size() >= pieceSize && !takePiece()) {
            return false;
        }
    }
    isWhole = isWhole && (isBinary(type.id) || decoder.finish(text));
    whyCut = value.error() ? value.error() : isWhole ? nullptr : "its end is damaged";
    // Sends the rest that is smaller than a full piece, or nothing if the last update took
    // everything.
    return (bytes.empty() && text.empty()) || takePiece();
}

}  // namespace exporting
