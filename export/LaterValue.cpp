/*
 * Finds what to write for a column that some rows are too old to have a value for. The constructor
 * takes the column's present default if that is a plain constant that fits the type, and otherwise
 * a placeholder, and prepares the SQL literal and the message for the log along with it.
 * `constantOf` reads the constant, `suits` compares it with the type.
 */
#include "export/LaterValue.h"

#include <utility>

#include "export/Expression.h"
#include "export/ObjectScripts.h"
#include "export/SqlText.h"
#include "export/ValueWriter.h"

namespace exporting {

using engine::TypeId;

namespace {

constexpr std::size_t longestExpression = 2 * roomOfRow + 100;  // each quote in a text takes two

constexpr std::u16string_view digits = u"0123456789";

// False for an empty text, so that `isNumber` refuses "-", "5." and ".5".
bool consistsOf(std::u16string_view text, std::u16string_view units) {
    return !text.empty() && text.find_first_not_of(units) == text.npos;
}

bool isNumber(std::u16string_view text, bool mayHaveDecimals) {
    text.remove_prefix(text.starts_with(u'-'));
    const std::size_t point = mayHaveDecimals ? text.find(u'.') : text.npos;
    return consistsOf(text.substr(0, point), digits) &&
           (point == text.npos || consistsOf(text.substr(point + 1), digits));
}

/// The text of a default that is a plain constant: "((0))", "(N'it''s')". Empty for anything else.
std::u16string constantOf(std::u16string_view expression) {
    // `oneExpression` has made sure that the parentheses balance. "((1)+(2))" loses its outer
    // pairs down to "1)+(2", which is neither a number nor a text, and so gives nothing.
    while (expression.starts_with(u'(') && expression.ends_with(u')')) {
        expression = expression.substr(1, expression.size() - 2);
    }
    if (isNumber(expression, true)) {
        return std::u16string(expression);
    }
    expression.remove_prefix(expression.starts_with(u"N'"));
    std::u16string text;
    // The first quoted text must reach to the very end, which keeps out "'a'+'b'".
    if (expression.starts_with(u'\'') && endOfQuoteOrComment(expression, 0) == expression.size()) {
        for (std::size_t i = 1; i + 1 < expression.size(); ++i) {
            text += expression[i];
            i += expression[i] == u'\'';
        }
    }
    return text;
}

// Looks at the form only: signs and length, not whether a number is in range or a date exists. An
// empty constant passes for texts, but the constructor treats it like none.
bool suits(std::u16string_view constant, const engine::ColumnType& type) {
    constexpr std::size_t shortestDate = 8, guidLength = 36;
    switch (type.id) {
        case TypeId::Bit:
        case TypeId::TinyInt:
        case TypeId::SmallInt:
        case TypeId::Int:
        case TypeId::BigInt:
            return isNumber(constant, false);
        case TypeId::Decimal:
        case TypeId::Numeric:
        case TypeId::Money:
        case TypeId::SmallMoney:
        case TypeId::Float:
        case TypeId::Real:
            return isNumber(constant, true);
        case TypeId::Date:
        case TypeId::Time:
        case TypeId::DateTime:
        case TypeId::SmallDateTime:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
            return constant.size() >= shortestDate && consistsOf(constant, u"0123456789-:.+ T");
        case TypeId::UniqueIdentifier:
            return constant.size() == guidLength && consistsOf(constant, u"0123456789ABCDEFabcdef-");
        case TypeId::Char:
        case TypeId::VarChar:
            return type.isLarge() || std::cmp_less_equal(constant.size(), type.length);
        case TypeId::NChar:
        case TypeId::NVarChar:
            // The type's length counts bytes and the constant UTF-16 units of two: a length of 20
            // holds 10 units.
            return type.isLarge() || std::cmp_less_equal(constant.size() * sizeof(char16_t), type.length);
        default:
            return engine::isText(type.id);
    }
}

}  // namespace

// `room` is shared by the columns that are given the same variable, and each constant takes its
// units from it. With 10 left, a constant of 4 leaves 6, and a following one of 7 gives way to the
// placeholder.
LaterValue::LaterValue(const engine::Database& database, const engine::Column& column, std::size_t& room) {
    if (column.isNullable) {
        // A column that may be NULL needs no substitute, so no literal and no message are made.
        return;
    }
    if (column.defaultId != 0) {
        const std::u16string expression = database.text(column.defaultId).text;
        constant = expression.size() <= longestExpression ? constantOf(oneExpression(expression)) : u"";
    }
    // Must come before the subtraction below: a constant longer than the room would make the
    // unsigned number wrap around.
    if (constant.size() > room || !suits(constant, column.type)) {
        constant.clear();
    }
    room -= constant.size();
    if (constant.empty()) {
        literal = ValueWriter::placeholder(column.type.id);
    } else if (engine::isText(column.type.id)) {
        literal = quotedText(constant);
    } else {
        // The constant needs no doubling of quotes here, as `suits` lets only digits, letters and
        // a few signs through for types that are not texts.
        literal = u"CAST('" + constant + u"' AS ";
        appendType(literal, column.type);
        literal += u')';
    }
    problem = u"Some rows are older than column " + column.name + u", and the value that it gave them is not known: " +
              (constant.empty() ? u"an empty value stands in its place."
                                : u"that of its present default stands in its place.");
}

}  // namespace exporting
