#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/Database.h"
#include "export/LaterValue.h"
#include "export/ObjectScripts.h"
#include "export/ValueWriter.h"

namespace exporting {

/// One statement on the way to the rows of a table.
struct RowBatch {
    enum class Kind : std::uint8_t {
        Rows,      // inserts many rows
        Step,      // prepares a row that is too large for one statement
        LargeRow,  // inserts it
    };

    Kind kind = Kind::Rows;
    std::u16string text;
    /// Where each row begins in `text`; what lies before the first is common to all. Empty for what is no such list.
    std::vector<std::uint32_t> rows;
    /// Values that could not be read, one line each.
    std::vector<std::u16string> problems;
    /// Lines that are true of many rows, and may come with many batches: `writeRows` adds each to `problems` once.
    std::vector<std::u16string> commonProblems;
};

/// Enough of a row's text to find the row again.
std::u16string excerpt(std::u16string_view row);

/// Turns the rows of one table into INSERT statements. One object serves one thread.
class RowScripts {
public:
    /// Takes a filled batch. Answers false to stop.
    using Take = std::function<bool(RowBatch& batch)>;

    /// The table must have a column that rows can carry.
    RowScripts(const engine::Database& database, const ObjectScripts& scripts, const engine::Object& table,
               Reader reader);

    /// Writes the rows from `start` up to `end`; each batch is as large as the server allows, or of a handy size.
    /// Answers false when `take` did. `progress` is the cursor's own.
    bool write(engine::RowPosition start, engine::RowPosition end, const Take& take,
               engine::Progress* progress = nullptr);

private:
    struct InsertedColumn {
        std::size_t place = 0;  // in the cursor's values
        const engine::Column* column = nullptr;
        LaterValue later;
    };

    void findColumns(const engine::RowCursor& cursor, const ObjectScripts& scripts);
    void nameColumns(std::vector<const InsertedColumn*> columns);
    bool nameColumnsOf(const engine::RowCursor& cursor, const Take& take);
    void beginBatch(std::u16string_view afterHead);
    bool flush(const Take& take);
    bool handOver(RowBatch& batch, bool mayBeMisread, const Take& take) const;
    void appendRow(const engine::RowCursor& cursor);
    void appendValue(const InsertedColumn& column, const engine::Value& value);
    void tellOnce(const std::u16string& problem);
    void replaceUnreadable(const InsertedColumn& column, std::u16string_view why);
    /// Puts what tells the row apart before its problems: all of it, as its first values may be the unreadable ones.
    void nameRowIn(std::size_t firstProblem);

    static bool isTooLarge(const InsertedColumn& column, const engine::Value& value);
    bool writeLargeRow(const engine::RowCursor& cursor, const Take& take);
    bool writePieces(const InsertedColumn& column, engine::LargeValue& value, const char*& whyCut, const Take& take);
    bool takeStep(std::u16string text, const Take& take);

    const engine::Database& database_;
    const engine::Object& table_;
    const Reader reader_;
    std::u16string insert_;  // "INSERT INTO …"
    std::u16string head_;    // the same, and the columns that are `named_`
    bool isHeadMisread_ = false;
    bool hasLongRow_ = false;  // in `batch_`
    std::vector<InsertedColumn> columns_;
    std::vector<const InsertedColumn*> named_;
    bool mayBeLarge_ = false;
    ValueWriter values_;
    RowBatch batch_;
};

}  // namespace exporting
