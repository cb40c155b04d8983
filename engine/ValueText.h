#pragma once

#include <string>
#include <string_view>

#include "engine/Value.h"

namespace engine {

/// Appends the text of a stored value in its one canonical form (numbers and dates free of any locale, binary as
/// 0x and hex). Answers false, with nothing appended, when the bytes are no value of the type.
///
/// The UTF-8 form writes lone surrogates as three bytes each, so that no character is lost.
bool appendText(std::string& out, const ColumnType& type, std::string_view bytes);
bool appendText(std::u16string& out, const ColumnType& type, std::string_view bytes);

/// The whole text of a column's value; large ones are read to their end, or up to `limit` bytes.
/// Answers false when the value is unreadable; `why` then says why.
bool appendText(std::u16string& out, const ColumnType& type, const Value& value, std::size_t limit, const char*& why);

/// The name that scripts use: "nvarchar", "datetime2", …
std::string_view typeName(TypeId id);

}  // namespace engine
