#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

/// Writes a JSON document piece by piece into a text. Texts are UTF-8; lone surrogates become \u escapes.
class JsonWriter {
public:
    explicit JsonWriter(std::string& out) : out_(out) {}

    void beginObject() { open('{'); }
    void endObject() { close('}'); }
    void beginArray() { open('['); }
    void endArray() { close(']'); }
    /// The next value belongs to this key.
    JsonWriter& key(std::string_view name);

    void text(std::string_view utf8);
    void text(std::u16string_view utf16);
    void number(std::integral auto value) { literal(std::to_string(value)); }
    void boolean(bool value) { literal(value ? "true" : "false"); }
    void null() { literal("null"); }

private:
    void open(char bracket);
    void close(char bracket);
    void literal(std::string_view token);
    void separate();
    void quote(std::string_view utf8);

    std::string& out_;
    std::vector<bool> hasEntries_;  // one for each open bracket
    bool isAfterKey_ = false;
};
