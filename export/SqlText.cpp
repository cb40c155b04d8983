/*
 * Writes names, texts, bytes and whole statements as T-SQL that reaches the server unchanged
 * through a script loader or a driver. Small predicates look for what would go wrong on the way;
 * when one finds something, the content is written as the hexadecimal digits of its UTF-16 bytes,
 * by `appendBytesOf` for a text and `runFromBytes` for a statement. For scripts, `inShortLines`
 * then breaks the long lines this makes. The functions share no state but a locale that is created
 * on first use.
 */
#include "export/SqlText.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <iterator>
#include <limits>

#include "export/ShortLines.h"

namespace exporting {

namespace {

bool isSurrogate(char16_t unit) {
    return (unit & 0xF800) == 0xD800;
}
bool isLineEnd(char16_t unit) {
    return unit == u'\r' || unit == u'\n';
}
bool isBlank(char16_t unit) {
    return unit == u' ' || unit == u'\t';
}

// A text of such units alone has no line end, so no command can start a line in it and no
// backslash can swallow a break. It can go between quotes without doubling or further checks.
bool isPlainUnit(char16_t unit) {
    return unit >= u' ' && unit != u'\'' && unit != u'$' && !isSurrogate(unit);
}

char16_t upper(char16_t unit) {
    return unit >= u'a' && unit <= u'z' ? static_cast<char16_t>(unit - u'a' + u'A') : unit;
}

/// In every language alike, whatever this machine's is. By way of the small letter, since some have two capitals.
char16_t upperOfAny(char16_t unit) {
    // Created once and kept for the life of the process. If the system has no such locale, only
    // ASCII letters are matched without case.
    static const locale_t all = ::newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    if (unit < 0x80 || all == nullptr) {
        return upper(unit);
    }
    const wint_t letter = ::towupper_l(::towlower_l(unit, all), all);
    return letter <= 0xFFFF ? static_cast<char16_t>(letter) : unit;
}

// `GOTO` is no command, since a letter follows `GO`. A line shorter than the word fails the
// comparison.
bool beginsWithWord(std::u16string_view line, std::u16string_view word) {
    if (!isSameWord(line.substr(0, word.size()), word)) {
        return false;
    }
    const char16_t next = line.size() > word.size() ? upper(line[word.size()]) : u' ';
    return (next < u'A' || next > u'Z') && next != u'_';  // "GO5" is "GO" five times
}

/// Commands of the loading program. It knows them at the start of a line only.
bool isLoaderCommand(std::u16string_view line) {
    static constexpr std::array<std::u16string_view, 5> words = {u"GO", u"EXIT", u"QUIT", u"RESET", u"ED"};
    while (!line.empty() && isBlank(line.front())) {
        line.remove_prefix(1);
    }
    return line.starts_with(u"!!") || line.starts_with(u':') ||
           std::any_of(words.begin(), words.end(), [&](auto word) { return beginsWithWord(line, word); });
}

bool hasLoaderCommand(std::u16string_view text, bool startsLine) {
    std::size_t start = 0;
    // A quoted text begins behind `N'` and not at the start of a line, so its first line cannot be
    // a command and is skipped. A whole statement does start a line.
    if (!startsLine) {
        start = text.find_first_of(lineBreak);
        if (start == std::u16string_view::npos) {
            return false;
        }
        ++start;
    }
    while (start < text.size()) {
        const std::size_t end = std::min(text.find_first_of(lineBreak, start), text.size());
        if (isLoaderCommand(text.substr(start, end - start))) {
            return true;
        }
        start = end + 1;
    }
    return false;
}

/// The newer loading program puts the value of a variable, also of the environment, in its place.
bool hasLoaderVariable(std::u16string_view text) {
    return text.find(u"$(") != std::u16string_view::npos;
}

bool hasLongLine(std::u16string_view text) {
    for (std::size_t start = 0; start + longestLine < text.size();) {
        // The window of 992 units holds a line of 990 with its line break exactly. The search goes
        // on behind the last line feed in it; without one, the line is too long. A rest of 990
        // units or fewer needs no look.
        const std::size_t end = text.substr(start, longestLine + lineBreak.size()).rfind(u'\n');
        if (end == std::u16string_view::npos) {
            return true;
        }
        start += end + 1;
    }
    return false;
}

/// A loading program that knows texts and comments would not see the end of such a batch, and take the texts of the
/// next one for statements.
bool isLeftOpen(std::u16string_view statement) {
    for (std::size_t at = 0; at < statement.size();) {
        const std::size_t end = endOfQuoteOrComment(statement, at);
        if (end == std::u16string_view::npos) {
            return true;
        }
        // `endOfQuoteOrComment` answers `at` itself where nothing begins, so the step of at least
        // one keeps the loop moving.
        at = std::max(end, at + 1);
    }
    return false;
}

/// U+0000 ends a line early and U+001A the file, other control characters may pass for blanks in front of a command,
/// and half a surrogate pair gets lost wherever text is converted.
bool hasLostUnits(std::u16string_view text) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] < u' ' && !isBlank(text[i]) && !isLineEnd(text[i])) {
            return true;
        }
        if (!isSurrogate(text[i])) {
            continue;
        }
        const bool isPair =
            text[i] < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && isSurrogate(text[i + 1]);
        if (!isPair) {
            return true;
        }
        // Skips the second half of the pair, which would be taken for a stray one in the next
        // round.
        ++i;
    }
    return false;
}

/// Nobody can say what a loading program makes of a line feed or carriage return that stands alone.
bool hasLoneLineEnd(std::u16string_view text) {
    // Finds either character but accepts only the two in order: a line feed alone, or the first
    // half of `\r\r\n`, is a lone one.
    for (std::size_t at = text.find_first_of(lineBreak); at != text.npos; at = text.find_first_of(lineBreak, at)) {
        if (!text.substr(at).starts_with(lineBreak)) {
            return true;
        }
        at += lineBreak.size();
    }
    return false;
}

bool hasBackslashBeforeLineEnd(std::u16string_view text) {
    for (std::size_t at = text.find(u'\\'); at != std::u16string_view::npos; at = text.find(u'\\', at + 1)) {
        if (at + 1 < text.size() && isLineEnd(text[at + 1])) {
            return true;
        }
    }
    return false;
}

// The units are copied as they lie in memory, which must be little-endian, as the server's
// nvarchar is: "A" becomes 0x4100. The conversion back gives nvarchar(max), so that long texts are
// not cut.
void appendBytesOf(std::u16string& out, std::u16string_view text) {
    out += u"CONVERT(nvarchar(max), ";
    appendBinary(out, {reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)});
    out += u')';
}

void appendDoubled(std::u16string& out, std::u16string_view text, char16_t quote) {
    for (std::size_t start = 0;;) {
        const std::size_t end = text.find(quote, start);
        if (end == std::u16string_view::npos) {
            out.append(text.substr(start));
            return;
        }
        out.append(text.substr(start, end + 1 - start));
        out += quote;
        start = end + 1;
    }
}

// The result declares a variable, so two of them cannot share a batch. EXEC runs the statement as
// a batch of its own, which suits those that must stand first in one, such as CREATE VIEW. The
// digits stand in one line, however long.
std::u16string runFromBytes(std::u16string_view statement) {
    std::u16string out = u"DECLARE @statement nvarchar(max);\r\nSET @statement = ";
    appendBytesOf(out, statement);
    out += u";\r\nEXEC (@statement);";
    return out;
}

}  // namespace

void appendName(std::u16string& out, std::u16string_view name) {
    out += u'[';
    appendDoubled(out, name, u']');
    out += u']';
}

std::u16string quotedName(std::u16string_view name) {
    std::u16string out;
    appendName(out, name);
    return out;
}

std::u16string quotedName(std::u16string_view schema, std::u16string_view name) {
    std::u16string out = quotedName(schema);
    out += u'.';
    appendName(out, name);
    return out;
}

// Plain texts, the common case, go out at once. The others are either quoted with their quotes
// doubled or, when something on the way would change them, written as bytes. Commands, variables
// and lone line ends matter only to a loader; lost characters and a backslash before a line end
// count for both readers.
void appendText(std::u16string& out, std::u16string_view text, Reader reader) {
    if (std::all_of(text.begin(), text.end(), isPlainUnit)) {
        out += u"N'";
        out += text;
        out += u'\'';
        return;
    }
    const bool isMisloaded =
        reader == Reader::Loader && (hasLoneLineEnd(text) || hasLoaderCommand(text, false) || hasLoaderVariable(text));
    if (isMisloaded || hasLostUnits(text) || hasBackslashBeforeLineEnd(text)) {
        appendBytesOf(out, text);
        return;
    }
    out += u"N'";
    appendDoubled(out, text, u'\'');
    out += u'\'';
}

std::u16string quotedText(std::u16string_view text) {
    std::u16string out;
    appendText(out, text);
    return out;
}

void appendBinary(std::u16string& out, std::string_view bytes) {
    static constexpr std::u16string_view digits = u"0123456789ABCDEF";
    const std::size_t start = out.size();
    out.resize(start + 2 + 2 * bytes.size());
    char16_t* to = out.data() + start;
    *to++ = u'0';
    *to++ = u'x';
    // The cast to unsigned matters for bytes from 0x80 on, since a negative `char` would give an
    // index outside the digits. 0xA5 gives 10 and 5, thus "A5"; no bytes at all give "0x".
    for (const char byte : bytes) {
        *to++ = digits[static_cast<unsigned char>(byte) >> 4];
        *to++ = digits[static_cast<unsigned char>(byte) & 15];
    }
}

std::u16string decimal(std::uint64_t number) {
    // `digits10` is 19, but the largest number, 18446744073709551615, has 20 digits. With room for
    // it the conversion cannot fail.
    char digits[std::numeric_limits<std::uint64_t>::digits10 + 1];
    const char* const end = std::to_chars(std::begin(digits), std::end(digits), number).ptr;
    return {static_cast<const char*>(digits), end};
}

std::size_t endOfQuoteOrComment(std::u16string_view statement, std::size_t start) {
    constexpr std::size_t never = std::u16string_view::npos;
    const std::u16string_view rest = statement.substr(start);
    if (rest.starts_with(u"--")) {
        // A line comment ends in front of its line feed or with the statement, so it is never left
        // open.
        return std::min(statement.find(u'\n', start), statement.size());
    }
    if (rest.starts_with(u"/*")) {
        int depth = 0;  // comments can stand inside one another
        for (std::size_t at = start; at < statement.size();) {
            const std::u16string_view two = statement.substr(at, 2);
            const int change = two == u"/*" ? 1 : two == u"*/" ? -1 : 0;
            at += change != 0 ? 2 : 1;
            if ((depth += change) == 0) {
                return at;
            }
        }
        return never;
    }
    if (!rest.starts_with(u'\'') && !rest.starts_with(u'"') && !rest.starts_with(u'[')) {
        return start;
    }
    const char16_t quote = rest.front() == u'[' ? u']' : rest.front();
    // A doubled quote stands for one and does not end the text. In 'a''b' the quote at 2 is
    // followed by another, the search goes on at 4, finds the one at 5 and answers 6.
    for (std::size_t at = statement.find(quote, start + 1); at != never; at = statement.find(quote, at + 2)) {
        if (!statement.substr(at + 1).starts_with(quote)) {
            return at + 1;
        }
    }
    return never;
}

bool isSameWord(std::u16string_view one, std::u16string_view other) {
    return std::ranges::equal(one, other, {}, upper, upper);
}

bool isSameName(std::u16string_view one, std::u16string_view other) {
    return std::ranges::equal(one, other, {}, upperOfAny, upperOfAny);
}

// Has to use the same mapping as `isSameName`, or names that compare equal would give different
// keys.
std::u16string withoutCase(std::u16string_view name) {
    std::u16string out(name);
    std::ranges::transform(out, out.begin(), upperOfAny);
    return out;
}

// Every unit beyond ASCII counts, letter or not, so a word may come out longer but is not cut
// within a foreign name.
bool isWordUnit(char16_t unit) {
    return (upper(unit) >= u'A' && upper(unit) <= u'Z') || (unit >= u'0' && unit <= u'9') || unit == u'_' ||
           unit == u'@' || unit == u'#' || unit == u'$' || unit > 127;
}

// A backslash before a line break is not held against a statement here: `inShortLines` puts them
// there itself, and `rowsForScript` passes its result through this check.
bool isMisread(std::u16string_view statement) {
    return hasLongLine(statement) || hasLostUnits(statement) || hasLoneLineEnd(statement) ||
           hasLoaderCommand(statement, true) || hasLoaderVariable(statement) || isLeftOpen(statement);
}

// Foreign statements may have comments, in which a break with a backslash would not work, so they
// are not broken directly. Only the form made of bytes, which is our own, is.
std::u16string batchForScript(std::u16string_view statement) {
    return isMisread(statement) ? inShortLines(runFromBytes(statement)) : std::u16string(statement);
}

// The check comes after the breaking, because a new line may happen to begin like a command. The
// way out starts from the unbroken statement, so the added backslashes do not get into its bytes.
std::u16string rowsForScript(std::u16string_view statement) {
    std::u16string broken = inShortLines(statement);
    return isMisread(broken) ? inShortLines(runFromBytes(statement)) : broken;
}

// Any of the three marks is enough, even within a text, since a driver may disagree about where
// texts end. The form made of bytes contains none of them.
std::u16string batchForDriver(std::u16string_view statement) {
    return statement.find_first_of(u"{}?") != std::u16string_view::npos ? runFromBytes(statement)
                                                                        : rowsForDriver(statement);
}

std::u16string rowsForDriver(std::u16string_view statement) {
    return hasLostUnits(statement) ? runFromBytes(statement) : std::u16string(statement);
}

void appendToList(std::u16string& names, std::u16string_view name) {
    (names += names.empty() ? u"" : u", ") += name;
}

std::u16string inOneLine(std::u16string_view text) {
    std::u16string out;
    out.reserve(text.size());
    for (const char16_t unit : text) {
        if (unit < u' ') {
            out += u' ';
        } else if (!out.empty() && ((unit == u'/' && out.back() == u'*') || (unit == u'*' && out.back() == u'/'))) {
            (out += u' ') += unit;
        } else {
            out += unit;
        }
    }
    return out;
}

}  // namespace exporting
