#pragma once

#include <string>
#include <string_view>

namespace exporting {

/// Where a stored text names an object. Renaming or moving an object leaves all texts as they were.
struct NameInText {
    std::u16string schema;  // empty when the text has none
    std::u16string name;    // empty when there is no name
    std::size_t start = 0;
    std::size_t end = 0;
};

/// How a stored text begins: "CREATE TRIGGER name ON table".
struct ModuleHeader {
    std::u16string kind;  // as it is written; empty when the text begins otherwise
    NameInText created;
    NameInText table;  // of a trigger
};

ModuleHeader moduleHeader(std::u16string_view text);

}  // namespace exporting
