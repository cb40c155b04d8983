#pragma once

#include <string>
#include <string_view>

#include "engine/values/Value.h"

namespace exporting {

/// Makes the text of a date or time one that is read alike under every language and date format.
void makeUnambiguous(std::u16string& moment);

/// Writes stored values as SQL expressions that give exactly the same value back, whatever the language, date format
/// or collation of the server that reads them.
class ValueWriter {
public:
    /// Answers false, with nothing appended, when the bytes are no value that a server takes. `userType` tells the
    /// types that run code.
    bool append(std::u16string& out, const engine::ColumnType& type, std::int32_t userType, std::string_view bytes);

    /// What stands for an unreadable value where NULL is not allowed.
    static std::u16string_view placeholder(engine::TypeId type);

private:
    bool appendVariant(std::u16string& out, engine::ColumnType type, std::string_view bytes);

    std::u16string text_;  // kept for its memory
};

}  // namespace exporting
