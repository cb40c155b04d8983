#pragma once

#include <string>

#include "engine/Database.h"

namespace exporting {

/// In bytes. Columns that older rows got without being written again have room in them, all together.
constexpr std::size_t roomOfRow = 8060;

/// What rows get that are older than a NOT NULL column, where the catalogue keeps no value for them: its default, if
/// that is a plain constant which suits the column, or else an empty value. Never the default's own text: that could be
/// of another type, give another value each time, or be no expression at all.
struct LaterValue {
    LaterValue() = default;
    /// `room`: what is left of a row for such values. The constant takes its part of it.
    LaterValue(const engine::Database& database, const engine::Column& column, std::size_t& room);

    /// For a statement; it has the column's type.
    std::u16string literal = u"NULL";
    /// For a bulk file: the constant's text, or empty for the empty value.
    std::u16string constant;
    /// The line for the log, once such a row is met. Empty for a column that allows NULL.
    std::u16string problem;
};

}  // namespace exporting
