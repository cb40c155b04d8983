#pragma once

#include <vector>

#include "tools/rescompiler/Token.h"

/// Walks over tokens and evaluates numbers among them.
class TokenCursor {
public:
    /// The last token must be an `End`.
    explicit TokenCursor(const std::vector<Token>& tokens) : next_(tokens.data()) {}

    const Token& Peek() const { return *next_; }
    const Token& Take() { return next_->kind == Token::Kind::End ? *next_ : *next_++; }
    bool AtEnd() const { return next_->kind == Token::Kind::End; }
    /// Takes the next token if it is this name or symbol.
    bool Accept(const char* spelling);
    void Expect(const char* spelling);
    std::u16string TakeText();

    /// The C operators | ^ & << >> + - * / ~ and brackets, with C's precedence.
    std::int64_t TakeNumber() { return TakeOperators(0); }
    /// Flags joined by "|"; "NOT flag" takes one out of `flags`, in which the others are set.
    std::uint32_t TakeFlags(std::uint32_t flags);

    [[noreturn]] void Fail(const std::string& message) const;

private:
    std::int64_t TakeOperators(std::size_t level);
    std::int64_t TakeOperand();

    const Token* next_;
};
