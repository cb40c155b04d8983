#include "tools/bakdump/JsonWriter.h"

#include <cstdio>

#include "engine/values/Unicode.h"

JsonWriter& JsonWriter::key(std::string_view name) {
    separate();
    quote(name);
    out_ += ": ";
    isAfterKey_ = true;
    return *this;
}

void JsonWriter::text(std::string_view utf8) {
    separate();
    quote(utf8);
}

void JsonWriter::text(std::u16string_view utf16) {
    text(engine::toUtf8(utf16));
}

void JsonWriter::open(char bracket) {
    separate();
    out_ += bracket;
    hasEntries_.push_back(false);
}

void JsonWriter::close(char bracket) {
    hasEntries_.pop_back();
    out_ += bracket;
}

void JsonWriter::literal(std::string_view token) {
    separate();
    out_ += token;
}

void JsonWriter::separate() {
    if (isAfterKey_) {
        isAfterKey_ = false;
        return;
    }
    if (!hasEntries_.empty()) {
        if (hasEntries_.back()) {
            out_ += ", ";
        }
        hasEntries_.back() = true;
    }
}

void JsonWriter::quote(std::string_view utf8) {
    const auto escape = [this](char32_t unit) {
        char escaped[8];
        std::snprintf(escaped, sizeof escaped, "\\u%04x", static_cast<unsigned>(unit));
        out_ += escaped;
    };
    out_ += '"';
    while (!utf8.empty()) {
        const engine::Utf8Character character = engine::firstCharacter(utf8);
        const std::size_t size = character.size != 0 ? character.size : 1;
        const bool isSurrogate = character.code >= 0xD800 && character.code < 0xE000;
        if (character.code == '"' || character.code == '\\') {
            out_ += '\\';
            out_ += utf8.front();
        } else if (character.code < 0x20 || isSurrogate) {
            escape(character.code);
        } else {
            out_ += utf8.substr(0, size);
        }
        utf8.remove_prefix(size);
    }
    out_ += '"';
}
