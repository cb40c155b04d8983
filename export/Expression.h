#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace exporting {

/// The stored text of a default, a check or a computed column, in one pair of parentheses. Empty unless it is exactly
/// one balanced expression: a server stores nothing else, and anything else could end our statement and begin its own.
std::u16string oneExpression(std::u16string_view text);

/// A name of two parts that is called: "[dbo].[Total](…)", or a method of a column.
struct CalledName {
    std::u16string schema;
    std::u16string name;
};

std::vector<CalledName> calledNames(std::u16string_view expression);

}  // namespace exporting
