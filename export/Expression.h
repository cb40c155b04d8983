#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace exporting {

/// The stored text of a default, a check or a computed column, in one pair of parentheses. Empty unless it is exactly
/// one balanced expression: a server stores nothing else, and anything else could end our statement and begin its own.
std::u16string oneExpression(std::u16string_view text);

/// A name in such an expression, without its quotes: that of a column, of a function ("[dbo].[Total](…)"), of a type,
/// or a method of a column.
struct NameInExpression {
    std::vector<std::u16string> parts;
    bool isQuoted = false;  // the last part; keywords and the server's own functions are not
    bool isCalled = false;  // a parenthesis stands behind it
};

std::vector<NameInExpression> namesIn(std::u16string_view expression);

}  // namespace exporting
