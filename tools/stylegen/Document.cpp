/*
 * Builds a tree of named tags by path and turns it into indented text, with a tag's value ahead of
 * the tags inside it.
 */
#include "tools/stylegen/Document.h"

#include <algorithm>
#include <cmath>

namespace stylegen {

Document& Document::At(std::string_view path) {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    // Only the first part of the path is looked up here; the child does the rest. "A/B" finds or
    // makes A, which then does the same for B.
    const auto known = std::ranges::find(children_, name, &Document::name_);
    Document& child = known != children_.end() ? *known : children_.emplace_back(name);
    return slash == std::string_view::npos ? child : child.At(path.substr(slash + 1));
}

void Document::SetNumbers(std::string_view path, std::initializer_list<long> numbers) {
    std::string text;
    for (const long number : numbers) {
        // `text` is empty only before the first number, so 12, 0 and 255 give "12, 0, 255".
        text.append(text.empty() ? "" : ", ").append(std::to_string(number));
    }
    Set(path, text);
}

void Document::SetColor(std::string_view path, Color color) {
    // The cover is not written.
    SetNumbers(path, {std::lround(color.red), std::lround(color.green), std::lround(color.blue)});
}

std::string Document::Text(std::size_t depth) const {
    const std::string indent(depth, ' ');
    std::string text = indent + '<' + name_ + '>' + value_;
    if (!children_.empty()) {
        text += '\n';
        for (const Document& child : children_) {
            text += child.Text(depth + 1);
        }
        text += indent;
    }
    return text + "</" + name_ + ">\n";
}

}  // namespace stylegen
