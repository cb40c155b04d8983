#pragma once

#include <string>
#include <string_view>

namespace exporting {

/// Breaks the lines of a statement of our own, which has no comments, so that none is longer than `longestLine` and the
/// server reads the same: behind a comma, or within a text or binary value with a backslash.
///
/// A line that has no such place, or only places where the next would begin like a command, may stay too long or be
/// misread: the caller checks.
std::u16string inShortLines(std::u16string_view statement);

}  // namespace exporting
