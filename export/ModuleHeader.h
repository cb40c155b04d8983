#pragma once

#include <string>
#include <string_view>

namespace exporting {

/// The name under which a stored "CREATE …" text creates its object, without schema and quotes. Renaming an object
/// leaves its text as it was. Empty when the text begins otherwise.
std::u16string createdName(std::u16string_view text);

}  // namespace exporting
