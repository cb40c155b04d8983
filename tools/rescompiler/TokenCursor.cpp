/*
 * Evaluates numbers, flags and texts while it moves forward through a list of tokens that ends in
 * an End. Expressions are worked out during reading: one method calls itself for each level of
 * precedence down to the single operand, and brackets start again at the lowest level. What
 * doesn't fit is thrown as an error at the token that comes next.
 */
#include "tools/rescompiler/TokenCursor.h"

#include <functional>
#include <string_view>

namespace {

using Operation = std::int64_t (*)(std::int64_t, std::int64_t);

// A higher level binds tighter; operators of one level are worked out from left to right.
struct Operator {
    const char* symbol;
    std::size_t level;
    Operation apply;
};
// Shift counts are cut to 0 to 63, since C++ leaves others undefined: 1 << 64 is 1. Dividing by
// zero gives 0.
constexpr Operator kOperators[] = {
    {"|", 0, [](std::int64_t a, std::int64_t b) { return a | b; }},
    {"^", 1, [](std::int64_t a, std::int64_t b) { return a ^ b; }},
    {"&", 2, [](std::int64_t a, std::int64_t b) { return a & b; }},
    {"<<", 3, [](std::int64_t a, std::int64_t b) { return a << (b & 63); }},
    {">>", 3, [](std::int64_t a, std::int64_t b) { return a >> (b & 63); }},
    {"+", 4, [](std::int64_t a, std::int64_t b) { return a + b; }},
    {"-", 4, [](std::int64_t a, std::int64_t b) { return a - b; }},
    {"*", 5, [](std::int64_t a, std::int64_t b) { return a * b; }},
    {"/", 5, [](std::int64_t a, std::int64_t b) { return b == 0 ? 0 : a / b; }},
};
constexpr std::size_t kAboveOr = 1;
// One above the highest level in the table, and has to grow with it.
constexpr std::size_t kOperands = 6;

std::string Describe(const Token& token) {
    switch (token.kind) {
        case Token::Kind::End:
            return "the end of the script";
        case Token::Kind::Text:
            return "a text";
        case Token::Kind::Number:
            return std::to_string(token.number);
        default:
            return '"' + token.spelling + '"';
    }
}

}  // namespace

// An End never matches, so the cursor can't run past the last token.
bool TokenCursor::Accept(const char* spelling) {
    if (!next_->Is(spelling)) {
        return false;
    }
    ++next_;
    return true;
}

void TokenCursor::Expect(const char* spelling) {
    if (!Accept(spelling)) {
        Fail(std::string("expected \"") + spelling + "\" instead of " + Describe(*next_));
    }
}

std::u16string TokenCursor::TakeText() {
    if (next_->kind != Token::Kind::Text) {
        Fail("expected a text in quotes instead of " + Describe(*next_));
    }
    return Take().text;
}

// Reads each flag above the level of "|", which is left for the loop, so that NOT covers one flag
// only. Starting from 5, "NOT 1 | 8" gives 4 and then 12.
std::uint32_t TokenCursor::TakeFlags(std::uint32_t flags) {
    do {
        const bool remove = Accept("NOT");
        const auto flag = static_cast<std::uint32_t>(TakeOperators(kAboveOr));
        flags = remove ? flags & ~flag : flags | flag;
    } while (Accept("|"));
    return flags;
}

void TokenCursor::Fail(const std::string& message) const {
    throw ScriptError(next_->place, message);
}

// In 2 + 3 * 4, the level of "+" takes 2, then asks the next level, which returns 12, for 14. The
// loop makes 10 - 4 - 3 equal 3.
std::int64_t TokenCursor::TakeOperators(std::size_t level) {
    if (level == kOperands) {
        return TakeOperand();
    }
    std::int64_t value = TakeOperators(level + 1);
    while (true) {
        const Operator* found = nullptr;
        for (const Operator& candidate : kOperators) {
            if (candidate.level == level && next_->Is(candidate.symbol)) {
                found = &candidate;
            }
        }
        if (!found) {
            return value;
        }
        Take();
        value = found->apply(value, TakeOperators(level + 1));
    }
}

std::int64_t TokenCursor::TakeOperand() {
    if (Accept("-")) {
        return -TakeOperand();
    }
    if (Accept("~")) {
        return ~TakeOperand();
    }
    if (Accept("(")) {
        const std::int64_t value = TakeNumber();
        Expect(")");
        return value;
    }
    // The preprocessor has replaced the names it knows, so one that is left has no definition.
    if (next_->kind == Token::Kind::Name) {
        Fail('"' + next_->spelling + "\" is not defined");
    }
    if (next_->kind != Token::Kind::Number) {
        Fail("expected a number instead of " + Describe(*next_));
    }
    return Take().number;
}
