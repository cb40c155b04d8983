/*
 * Checks and reads the SQL expressions that a database stores for defaults, checks and computed
 * columns. `oneExpression` lets a text through only as a single group in parentheses, judged by
 * `isOneGroup`; `namesIn` lists the names in an expression and doesn't check it. Both walk the
 * text in the same way, with `endOfQuoteOrComment` stepping over quoted parts, so that nothing
 * inside quotes is taken for a sign or a keyword.
 */
#include "export/Expression.h"

#include <algorithm>

#include "export/SqlText.h"

namespace exporting {

namespace {

constexpr std::u16string_view blanks = u" \t\r\n";
/// A server keeps "{fn now()}" and "{d '2001-02-03'}" as they were written.
constexpr std::u16string_view signs = u"(){}+-*/%&|^~<>=!.,:\\";

/// Reserved words with which statements begin. No expression has them outside quotes.
constexpr std::u16string_view statementWords[] = {
    u"ALTER",      u"BACKUP",   u"BEGIN",   u"BREAK",      u"BULK",       u"CHECKPOINT", u"CLOSE",       u"COMMIT",
    u"CONSTRAINT", u"CONTINUE", u"CREATE",  u"DBCC",       u"DEALLOCATE", u"DECLARE",    u"DELETE",      u"DENY",
    u"DROP",       u"EXEC",     u"EXECUTE", u"FETCH",      u"GOTO",       u"GRANT",      u"IF",          u"INSERT",
    u"KILL",       u"MERGE",    u"OPEN",    u"PRINT",      u"RAISERROR",  u"READTEXT",   u"RECONFIGURE", u"RESTORE",
    u"RETURN",     u"REVERT",   u"REVOKE",  u"ROLLBACK",   u"SAVE",       u"SELECT",     u"SET",         u"SETUSER",
    u"SHUTDOWN",   u"TRUNCATE", u"UPDATE",  u"UPDATETEXT", u"USE",        u"WAITFOR",    u"WHILE",       u"WRITETEXT"};

// A text of blanks alone becomes empty: the search from the end then gives npos, and adding 1
// makes it 0.
std::u16string_view trimmed(std::u16string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

bool beginsStatement(std::u16string_view word) {
    word.remove_prefix(std::min(word.find_first_not_of(u"0123456789"), word.size()));  // "1EXEC" is two words
    return std::ranges::any_of(statementWords, [word](auto reserved) { return isSameWord(word, reserved); });
}

// Leaves out the first and the last unit and takes one of each doubled closing quote: "[a]]b]"
// becomes "a]b".
std::u16string unquotedName(std::u16string_view quoted) {
    std::u16string name;
    for (std::size_t i = 1; i + 1 < quoted.size(); ++i) {
        name += quoted[i];
        i += quoted[i] == quoted.back();  // the last one, or one that is doubled
    }
    return name;
}

/// Whether the text is one group in parentheses, with nothing in it that an expression can't have.
bool isOneGroup(std::u16string_view text) {
    int depth = 0;
    int groupings = 0;  // parentheses at the very start that are still open: no function's, so they hold no list
    int braces = 0;
    bool hasContent = false;
    for (std::size_t at = 0, end = 0; at < text.size(); at = end) {
        const char16_t unit = text[at];
        end = endOfQuoteOrComment(text, at);
        // A server keeps no comments here.
        if ((depth == 0 && (at != 0 || unit != u'(')) || end == text.npos ||
            (end != at && (unit == u'-' || unit == u'/'))) {
            return false;
        }
        if (end == at && isWordUnit(unit)) {
            while (end < text.size() && isWordUnit(text[end])) {
                ++end;
            }
            // Only words outside quotes come here, so a column [Select] passes while a bare SELECT
            // is refused.
            if (beginsStatement(text.substr(at, end - at))) {
                return false;
            }
        }
        if (end != at) {
            hasContent = true;
            continue;
        }
        end = at + 1;
        depth += (unit == u'(') - (unit == u')');
        braces += (unit == u'{') - (unit == u'}');
        // Grows with the opening parentheses until the first content, then can only shrink. In
        // "((1,2))" the comma stands at depth 2 with 2 groupings and is refused; in "(f(1,2))" it
        // stands at depth 2 with 1 grouping, so it belongs to the function.
        groupings = hasContent ? std::min(groupings, depth) : depth;
        // `signs` lists what is allowed, so a semicolon or an unknown sign refuses the whole text.
        if (braces < 0 || (signs.find(unit) == signs.npos && blanks.find(unit) == blanks.npos) ||
            (unit == u',' && depth == groupings)) {
            return false;
        }
    }
    return depth == 0 && braces == 0 && hasContent;
}

}  // namespace

// "[dbo].[Total]([Price])" gives two names: dbo and Total as the parts of one that is called, and
// Price.
std::vector<NameInExpression> namesIn(std::u16string_view expression) {
    std::vector<NameInExpression> found;
    bool isJoined = false;  // a point stands behind the last name
    for (std::size_t at = 0, end = 0; at < expression.size(); at = end) {
        const char16_t unit = expression[at];
        // A quote without an end gives npos, which is cut to the end of the text.
        end = std::min(endOfQuoteOrComment(expression, at), expression.size());
        const bool isQuoted = end != at && (unit == u'[' || unit == u'"');
        const bool isWord = end == at && isWordUnit(unit);
        while (isWord && end < expression.size() && isWordUnit(expression[end])) {
            ++end;
        }
        if (isQuoted || isWord) {
            if (!isJoined) {
                found.emplace_back();
            }
            const std::u16string_view text = expression.substr(at, end - at);
            found.back().parts.push_back(isQuoted ? unquotedName(text) : std::u16string(text));
            found.back().isQuoted = isQuoted;
        } else if (unit == u'(' && at != 0 && !found.empty()) {
            // Only a parenthesis directly behind a name makes it a call; in "[A] + (1)" a blank
            // stands in front of it.
            const char16_t before = expression[at - 1];
            found.back().isCalled = found.back().isCalled || before == u']' || before == u'"' || isWordUnit(before);
        }
        isJoined = unit == u'.';
        // Signs and blanks have not moved `end`, and without this step the loop would stay on
        // them.
        end = std::max(end, at + 1);
    }
    return found;
}

// "(1)+(2)" begins and ends with parentheses but is not one group, so it gets a pair around it.
// "1)+(2" is refused even so, because its first parenthesis would close the added one.
std::u16string oneExpression(std::u16string_view text) {
    text = trimmed(text);
    if (isOneGroup(text)) {
        return std::u16string(text);
    }
    const std::u16string enclosed = u'(' + std::u16string(text) + u')';
    return isOneGroup(enclosed) ? enclosed : std::u16string();
}

}  // namespace exporting
