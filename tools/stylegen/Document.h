#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "tools/stylegen/Color.h"

namespace stylegen {

/// A tag of a style document with all that lies in it. Tags stay in the order in which they were first named.
class Document {
public:
    explicit Document(std::string_view name) : name_(name) {}

    /// The tag at "SECTION/SUB/Key" below this one, made if need be. Good until the next tag is made.
    Document& At(std::string_view path);
    void Set(std::string_view path, std::string_view text) { At(path).value_ = text; }
    void SetNumbers(std::string_view path, std::initializer_list<long> numbers);
    void SetColor(std::string_view path, Color color);

    std::string Text(std::size_t depth = 0) const;

private:
    std::string name_;
    std::string value_;
    std::vector<Document> children_;
};

}  // namespace stylegen
