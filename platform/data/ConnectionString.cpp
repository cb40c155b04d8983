/*
 * Takes connection strings apart and puts them together. The constructor splits the text into
 * settings and notes where each value stands in it; find works on the parsed values, while
 * withoutPassword uses the noted positions to change a copy of the text. Building goes the other
 * way, with quoted as the counterpart of the parser's rules for quotes.
 */
#include "platform/data/ConnectionString.h"

#include <algorithm>

namespace data {

namespace {

constexpr std::u16string_view blanks = u" \t\r\n";

std::u16string_view trimmed(std::u16string_view text) {
    const std::size_t start = text.find_first_not_of(blanks);
    return start == std::u16string_view::npos ? std::u16string_view()
                                              : text.substr(start, text.find_last_not_of(blanks) + 1 - start);
}

// Only A to Z are folded; other letters have to match exactly.
char16_t lower(char16_t unit) {
    return unit >= u'A' && unit <= u'Z' ? static_cast<char16_t>(unit + 32) : unit;
}

bool isSameName(std::u16string_view left, std::u16string_view right) {
    return std::equal(left.begin(), left.end(), right.begin(), right.end(),
                      [](char16_t a, char16_t b) { return lower(a) == lower(b); });
}

bool isPassword(std::u16string_view name) {
    return isSameName(name, u"Password") || isSameName(name, u"PWD");
}

}  // namespace

ConnectionString::ConnectionString(std::u16string_view text) : text_(text) {
    std::size_t at = 0;
    while (at < text_.size()) {
        const std::size_t equals = text_.find(u'=', at);
        // A rest without an equals sign is no setting and is dropped.
        if (equals == std::u16string::npos) {
            return;
        }
        Setting setting;
        setting.name = trimmed(text.substr(at, equals - at));
        at = std::min(text_.find_first_not_of(blanks, equals + 1), text_.size());
        setting.valueStart = at;
        const char16_t quote = at < text_.size() ? text_[at] : u'\0';
        if (quote == u'"' || quote == u'\'') {
            for (++at; at < text_.size(); ++at) {
                // A quote followed by a second one stands for itself, and any other ends the
                // value. In "a""b"; the inner pair adds one quote, then the last quote steps on to
                // the semicolon and stops, giving a"b. Semicolons inside are kept, and without a
                // closing quote the value runs to the end of the text.
                if (text_[at] == quote && (at + 1 == text_.size() || text_[++at] != quote)) {
                    break;
                }
                setting.value += text_[at];
            }
            setting.valueEnd = std::min(text_.find(u';', at), text_.size());
        } else {
            setting.valueEnd = std::min(text_.find(u';', at), text_.size());
            setting.value = trimmed(text.substr(at, setting.valueEnd - at));
        }
        at = setting.valueEnd + 1;
        settings_.push_back(std::move(setting));
    }
}

std::optional<std::u16string> ConnectionString::find(std::initializer_list<std::u16string_view> names) const {
    const auto found = std::find_if(settings_.rbegin(), settings_.rend(), [&](const Setting& setting) {
        return std::any_of(names.begin(), names.end(), [&](auto name) { return isSameName(setting.name, name); });
    });
    return found == settings_.rend() ? std::nullopt : std::optional(found->value);
}

std::u16string ConnectionString::withoutPassword() const {
    std::u16string shown = text_;
    // From the last setting to the first, because a replacement of another length shifts all that
    // follows it but leaves earlier positions valid. Every password goes, not just the one that
    // find would return, and its quotes with it.
    for (auto setting = settings_.rbegin(); setting != settings_.rend(); ++setting) {
        if (isPassword(setting->name)) {
            shown.replace(setting->valueStart, setting->valueEnd - setting->valueStart, u"***");
        }
    }
    return shown;
}

std::u16string ConnectionString::quoted(std::u16string_view value) {
    // Blanks at either end need quotes too, since the parser trims bare values. An empty value
    // counts as plain; a;b"c becomes "a;b""c".
    const bool isPlain = value.find_first_of(u";='\"{}") == std::u16string_view::npos && trimmed(value) == value;
    if (isPlain) {
        return std::u16string(value);
    }
    std::u16string text = u"\"";
    for (const char16_t unit : value) {
        text.append(unit == u'"' ? 2 : 1, unit);
    }
    return text + u'"';
}

std::u16string connectionString(const ServerAccess& access) {
    // The database is always in quotes, whatever its name.
    std::u16string database = u"\"";
    for (const char16_t unit : access.database) {
        database.append(unit == u'"' ? 2 : 1, unit);
    }
    database += u'"';
    const std::u16string end =
        u"Initial Catalog=" + database + u";Data Source=" + ConnectionString::quoted(access.server);
    if (access.isIntegrated) {
        return u"Provider=SQLOLEDB.1;Integrated Security=SSPI;Persist Security Info=False;" + end;
    }
    return u"Provider=SQLOLEDB.1;Password=" + ConnectionString::quoted(access.password) +
           u";Persist Security Info=True;User ID=" + ConnectionString::quoted(access.user) + u";" + end;
}

}  // namespace data
