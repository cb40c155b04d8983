#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "export/LaterValue.h"
#include "export/ScriptFile.h"
#include "export/ScriptTarget.h"

namespace exporting {

/// Writes the rows of a table as the server's bulk load reads them: each field with its length in front, numbers and
/// binary as the server keeps them, texts in UTF-16. A format file beside it tells the fields. Values of any size pass
/// through piece by piece.
class BulkFile {
public:
    /// Whether the table belongs into a bulk file: it has large values, and nothing that only SQL can express.
    static bool suits(const engine::Database& database, const ObjectScripts& scripts, const engine::Object& table);

    /// The files are "NAME.dat" and "NAME.fmt". Throws `TargetLost`.
    BulkFile(const std::filesystem::path& folder, const std::string& name, const TableRows& rows);

    /// Answers false when it was stopped; the files are then not complete.
    bool write();
    std::uint64_t rowCount() const { return row_; }

private:
    enum class Form : std::uint8_t { Native, Binary, Text };

    struct Field {
        std::size_t place = 0;  // in the cursor's values
        const engine::Column* column = nullptr;
        Form form = Form::Text;
        int prefixSize = 0;
        LaterValue later;
    };

    void writeFormat(const std::filesystem::path& folder, const std::string& name);
    void appendField(const Field& field, const engine::Value& value);
    void appendPushedOff(const Field& field, engine::LargeValue& value);
    void appendLarge(const Field& field, engine::LargeValue& value);
    bool appendBytes(const Field& field, std::string_view bytes);
    void appendText(const Field& field, std::u16string_view text);
    void appendPrefix(const Field& field, std::uint64_t length);
    void appendNothing(const Field& field, std::string_view why);
    void appendLater(const Field& field);
    void appendEmpty(const Field& field);
    void flush();

    TableRows rows_;
    StopWatch watch_;
    bool isStopped_ = false;
    ScriptFile data_;
    std::vector<Field> fields_;
    std::set<std::size_t> toldLater_;  // places of the columns whose later value is in the log
    std::string buffer_;
    std::u16string text_;  // kept for its memory
    std::uint64_t row_ = 0;
};

}  // namespace exporting
