#pragma once

#include <string>
#include <string_view>

namespace exporting {

/// Where a stored "CREATE …" text names its object. Renaming or moving an object leaves its text as it was.
struct CreatedName {
    std::u16string schema;  // empty when the text has none
    std::u16string name;    // empty when the text begins otherwise
    std::size_t start = 0;
    std::size_t end = 0;
};

CreatedName createdName(std::u16string_view text);

}  // namespace exporting
