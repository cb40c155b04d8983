#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "engine/values/Value.h"
#include "export/SqlText.h"

namespace exporting {

/// Makes the text of a date or time one that is read alike under every language and date format.
void makeUnambiguous(std::u16string& moment);

/// Whether a column of this type can't hold a value of so many bytes.
constexpr bool isTooLong(const engine::ColumnType& type, std::size_t size) {
    return engine::hasDeclaredLength(type.id) && type.length != -1 && std::cmp_greater(size, type.length);
}

/// The same for what such a value was read as. Bytes that are no UTF-8 are read one by one, and take more when they are
/// written again.
bool isTooLong(const engine::ColumnType& type, std::u16string_view text);

/// Whether a value of the type sql_variant has letters beyond ASCII in a collation that nobody knows.
bool hasDoubtfulLetters(engine::ColumnType type, std::string_view variant);

/// All bytes of a value that lies outside its record. Answers why they are not to be had, or nullptr.
const char* readWhole(std::string& bytes, engine::LargeValue& value, const engine::ColumnType& type);

/// What is wrong with a value that can be read, but not written.
inline constexpr const char* noValue = "its bytes are no value that a server takes";
inline constexpr const char* forbiddenNull = "it is NULL, which this column doesn't allow";

/// Writes stored values as SQL expressions that give exactly the same value back, whatever the language, date format
/// or collation of the server that reads them.
class ValueWriter {
public:
    explicit ValueWriter(Reader reader = Reader::Loader) : reader_(reader) {}

    /// Answers false, with nothing appended, when the bytes are no value that a server takes.
    bool append(std::u16string& out, const engine::ColumnType& type, std::string_view bytes);

    /// What stands for an unreadable value where NULL is not allowed.
    static std::u16string_view placeholder(engine::TypeId type);

private:
    bool appendVariant(std::u16string& out, engine::ColumnType type, std::string_view bytes);

    const Reader reader_;
    std::u16string text_;  // kept for its memory
};

}  // namespace exporting
