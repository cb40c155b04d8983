/*
 * Splits the text of a script or header into tokens in a single pass from front to back. Each
 * round skips spaces and comments, notes the place, reads one token and appends it, until the end
 * of the source yields the closing End token. Position, line number and the unfinished token are
 * members that the reading methods change together, so their order matters. An unclosed text or an
 * unknown escape throws a ScriptError; what can't be understood as a number becomes a symbol
 * instead.
 */
#include "tools/rescompiler/Lexer.h"

#include <algorithm>
#include <cctype>

#include "platform/base/text/HostText.h"

namespace {

bool IsNameStart(char character) {
    // The cast is needed because isalpha is undefined for negative values, which bytes of UTF-8
    // outside ASCII have where char is signed.
    return std::isalpha(static_cast<unsigned char>(character)) || character == '_';
}
bool IsDigit(char character) {
    return std::isdigit(static_cast<unsigned char>(character)) != 0;
}

class Lexer {
public:
    // Keeps just a reference to the source, which therefore has to outlive the lexer. The file
    // name is copied once and shared by the places of the tokens.
    Lexer(const std::string& source, const std::string& file) : source_(source) {
        place_.file = std::make_shared<const std::string>(file);
        place_.line = 1;
    }

    std::vector<Token> Run() {
        while (true) {
            SkipSpace();
            // Taken after skipping, so that the place is the token's own line and not that of the
            // space before it.
            token_.place = place_;
            ReadToken();
            tokens_.push_back(std::move(token_));
            // Starts the next token from defaults, because the moved one may still hold leftovers.
            // ReadToken relies on that: at the end of the source it leaves the kind as it is,
            // which has to be End.
            token_ = Token();
            if (tokens_.back().kind == Token::Kind::End) {
                // Hands the tokens over, so a lexer can run only once.
                return std::move(tokens_);
            }
        }
    }

private:
    char Peek(std::size_t ahead = 0) const {
        // Past the end this gives a null character, so looking ahead needs no check of its own by
        // the callers.
        return position_ + ahead < source_.size() ? source_[position_ + ahead] : '\0';
    }
    bool StartsWith(const char* text) const {
        return source_.compare(position_, std::char_traits<char>::length(text), text) == 0;
    }

    void SkipSpace() {
        // The very first token starts a line although no line break comes before it.
        token_.startsLine = position_ == 0;
        while (position_ < source_.size()) {
            if (StartsWith("//")) {
                // Stops at the line break, not behind it, so the next round counts the line and
                // marks its start.
                position_ = std::min(source_.find('\n', position_), source_.size());
            } else if (StartsWith("/*")) {
                const std::size_t end = std::min(source_.find("*/", position_ + 2), source_.size());
                // Line breaks inside the comment count for the line number but don't set
                // startsLine: a token after a comment of two lines still belongs to the line where
                // the comment began.
                place_.line += static_cast<int>(std::count(source_.begin() + static_cast<std::ptrdiff_t>(position_),
                                                           source_.begin() + static_cast<std::ptrdiff_t>(end), '\n'));
                // For a comment that is never closed, the end is the source's size, and the limit
                // keeps the position from passing it.
                position_ = std::min(end + 2, source_.size());
            } else if (StartsWith("\\\n")) {
                // A continued line raises the line number without setting startsLine, so what
                // follows still belongs to the line before.
                ++place_.line;
                position_ += 2;
            } else if (Peek() == '\n') {
                ++place_.line;
                token_.startsLine = true;
                ++position_;
            } else if (std::isspace(static_cast<unsigned char>(Peek()))) {
                ++position_;
            } else {
                return;
            }
            token_.afterSpace = true;
        }
    }

    void ReadToken() {
        if (position_ >= source_.size()) {
            return;
        }
        // Has to come before the test for names, or the L of a wide text would be read as a name.
        if (Peek() == '"' || StartsWith("L\"")) {
            position_ += Peek() == 'L' ? 2 : 1;
            ReadText();
        } else if (Peek() == '\'' && Peek(1) != '\0' && Peek(2) == '\'') {
            token_.kind = Token::Kind::Number;
            // The number is the character's code: 'A' gives 65. Only a single character between
            // the quotes gets here.
            token_.number = Peek(1);
            position_ += 3;
        } else if (IsNameStart(Peek())) {
            token_.kind = Token::Kind::Name;
            while (IsNameStart(Peek()) || IsDigit(Peek())) {
                token_.spelling += source_[position_++];
            }
        } else if (IsDigit(Peek())) {
            ReadNumber();
        } else {
            token_.kind = Token::Kind::Symbol;
            // The two shifts are the only symbols of two characters; others come one character at
            // a time, so "&&" makes two tokens.
            const std::size_t length = StartsWith("<<") || StartsWith(">>") ? 2 : 1;
            token_.spelling = source_.substr(position_, length);
            position_ += length;
        }
    }

    void ReadNumber() {
        token_.kind = Token::Kind::Number;
        std::string digits;
        // Takes letters as well, so that prefix, hex digits and suffix stay together. An
        // apostrophe counts only before a hex digit and is dropped: 1'000 becomes 1000.
        for (; std::isalnum(static_cast<unsigned char>(Peek())) ||
               (Peek() == '\'' && std::isxdigit(static_cast<unsigned char>(Peek(1))));
             ++position_) {
            if (Peek() != '\'') {
                digits += Peek();
            }
        }
        const bool isHex = digits.size() > 2 && (digits[1] == 'x' || digits[1] == 'X');
        // None of the suffix letters is a hex digit, so removing them can't shorten a hex value:
        // 0x10UL becomes 0x10 and then 16.
        while (digits.size() > 1 && std::string_view("uUlL").find(digits.back()) != std::string_view::npos) {
            digits.pop_back();
        }
        std::size_t used = 0;
        try {
            token_.number = static_cast<std::int64_t>(std::stoull(digits, &used, isHex ? 16 : 10));
        } catch (const std::logic_error&) {
            // Both a text without digits and a value too large land here; zero differs from the
            // length of the digits, so the token becomes a symbol.
            used = 0;
        }
        // The conversion stops at the first character that doesn't fit. For 1e5 it uses one of
        // three, so this is no number.
        if (used != digits.size()) {
            token_.kind = Token::Kind::Symbol;  // such as a floating-point constant of a header
            token_.spelling = digits;
        }
    }

    void ReadText() {
        token_.kind = Token::Kind::Text;
        std::string bytes;
        // Bytes are gathered and converted together, since a character of several UTF-8 bytes
        // can't be converted one byte at a time.
        const auto flush = [&] {
            token_.text += FromUtf8(bytes).View();
            bytes.clear();
        };
        while (true) {
            if (position_ >= source_.size() || Peek() == '\n') {
                throw ScriptError(token_.place, "the text has no closing quote");
            }
            // Has to be tested before the single quote, which would end the text: "a""b" is one
            // text with a quote in its middle.
            if (StartsWith("\"\"")) {
                bytes += '"';
                position_ += 2;
            } else if (Peek() == '"') {
                ++position_;
                break;
            } else if (Peek() == '\\') {
                ++position_;
                // What was gathered so far has to go first to keep the order. The escape is
                // already UTF-16 and bypasses the conversion.
                flush();
                token_.text += ReadEscape();
            } else {
                bytes += source_[position_++];
            }
        }
        flush();
    }

    char16_t ReadEscape() {
        static constexpr std::pair<char, char16_t> kEscapes[] = {{'n', u'\n'},  {'r', u'\r'}, {'t', u'\t'},
                                                                 {'\\', u'\\'}, {'"', u'"'},  {'a', u'\b'},
                                                                 {'0', u'\0'},  {'\'', u'\''}};
        const char letter = Peek();
        ++position_;
        if (letter == 'x') {
            // Four hex digits fill a char16_t exactly. Fewer are enough if another character
            // follows: \x41 gives 65.
            constexpr int kMostDigits = 4;
            int value = 0;
            for (int i = 0; i < kMostDigits && std::isxdigit(static_cast<unsigned char>(Peek())); ++i) {
                value = value * 16 + std::stoi(std::string(1, Peek()), nullptr, 16);
                ++position_;
            }
            return static_cast<char16_t>(value);
        }
        const auto known = std::ranges::find(kEscapes, letter, &std::pair<char, char16_t>::first);
        // A backslash at the end of the source also fails here, as Peek then gives a null
        // character, which is not the digit 0 of the table.
        if (known == std::end(kEscapes)) {
            throw ScriptError(token_.place,
                              std::string("unknown escape \\") + letter + " (a backslash is written \\\\)");
        }
        return known->second;
    }

    const std::string& source_;
    std::size_t position_ = 0;
    Place place_;
    Token token_;
    std::vector<Token> tokens_;
};

}  // namespace

std::vector<Token> ReadTokens(const std::string& source, const std::string& file) {
    return Lexer(source, file).Run();
}
