#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/values/BinaryXml.h"
#include "engine/values/Value.h"

namespace engine {

/// Appends the text of a stored value in its one canonical form (numbers and dates free of any locale, binary as
/// 0x and hex, xml as the text it stands for). Answers false, with nothing appended, when the bytes are no value of the
/// type.
///
/// The UTF-8 form writes lone surrogates as three bytes each, so that no character is lost.
bool appendText(std::string& out, const ColumnType& type, std::string_view bytes);
bool appendText(std::u16string& out, const ColumnType& type, std::string_view bytes);

/// Takes a sql_variant apart: what stands in front of the value goes from `bytes`, and `type`, at first that of the
/// column, becomes the value's own. Answers false for what is no variant.
bool openVariant(std::string_view& bytes, ColumnType& type);

/// The text of a value that comes in pieces. What a piece cuts in two is kept for the next one.
class ValueTextStream {
public:
    explicit ValueTextStream(const ColumnType& type, BinaryXml::Blanks blanks = BinaryXml::Blanks::Plain);
    ~ValueTextStream();

    /// Answers false when the bytes so far are no value of the type; what was appended before stands.
    bool append(std::string& out, std::string_view piece);
    bool append(std::u16string& out, std::string_view piece);

    /// After the last piece. Answers false when the value ends in the middle of something.
    bool finish(std::string& out);
    bool finish(std::u16string& out);

private:
    class State;
    std::unique_ptr<State> state_;
};

/// The whole text of a column's value; large ones are read to their end, or up to `limit` bytes. Nothing for NULL.
/// Answers false when the value is unreadable; `why` then says why, and what `out` has got of it is not to be used.
bool appendText(std::string& out, const ColumnType& type, const Value& value, std::size_t limit, const char*& why);
bool appendText(std::u16string& out, const ColumnType& type, const Value& value, std::size_t limit, const char*& why);

/// Whether values are bytes that mean nothing by themselves, shown as 0x and hex.
bool isBinary(TypeId id);

/// The name that scripts use: "nvarchar", "datetime2", …; "clr" for the types whose name tells only the user type.
std::string_view typeName(TypeId id);

}  // namespace engine
