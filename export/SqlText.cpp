#include "export/SqlText.h"

#include <algorithm>
#include <array>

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

bool isPlainUnit(char16_t unit) {
    return unit >= u' ' && unit != u'\'' && !isSurrogate(unit);
}

bool beginsWithWord(std::u16string_view line, std::u16string_view word) {
    if (line.size() < word.size()) {
        return false;
    }
    for (std::size_t i = 0; i < word.size(); ++i) {
        const char16_t upper = line[i] >= u'a' && line[i] <= u'z' ? static_cast<char16_t>(line[i] - 32) : line[i];
        if (upper != word[i]) {
            return false;
        }
    }
    if (line.size() == word.size()) {
        return true;
    }
    const char16_t next = line[word.size()];
    const bool continues = (next >= u'a' && next <= u'z') || (next >= u'A' && next <= u'Z') || next == u'_' ||
                           (next >= u'0' && next <= u'9') || next > 127;
    return !continues;
}

/// Commands of the loading program. It knows them at the start of a line only.
bool isLoaderCommand(std::u16string_view line) {
    static constexpr std::array<std::u16string_view, 5> words = {u"GO", u"EXIT", u"QUIT", u"RESET", u"ED"};
    while (!line.empty() && isBlank(line.front())) {
        line.remove_prefix(1);
    }
    return line.starts_with(u"!!") ||
           std::any_of(words.begin(), words.end(), [&](auto word) { return beginsWithWord(line, word); });
}

bool hasLoaderCommand(std::u16string_view text, bool startsLine) {
    std::size_t start = 0;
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

/// U+0000 ends a line early, and half a surrogate pair gets lost wherever text is converted.
bool hasLostUnits(std::u16string_view text) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == 0) {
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
        ++i;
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

void appendText(std::u16string& out, std::u16string_view text) {
    if (std::all_of(text.begin(), text.end(), isPlainUnit)) {
        out += u"N'";
        out += text;
        out += u'\'';
        return;
    }
    if (hasLostUnits(text) || hasBackslashBeforeLineEnd(text) || hasLoaderCommand(text, false)) {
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
    for (const char byte : bytes) {
        *to++ = digits[static_cast<unsigned char>(byte) >> 4];
        *to++ = digits[static_cast<unsigned char>(byte) & 15];
    }
}

bool isMisread(std::u16string_view statement) {
    return hasLostUnits(statement) || hasLoaderCommand(statement, true);
}

std::u16string batchForScript(std::u16string_view statement) {
    if (!isMisread(statement)) {
        return std::u16string(statement);
    }
    std::u16string out = u"DECLARE @statement nvarchar(max);\r\nSET @statement = ";
    appendBytesOf(out, statement);
    out += u";\r\nEXEC (@statement);";
    return out;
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
