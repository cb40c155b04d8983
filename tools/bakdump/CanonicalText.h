#pragma once

#include <limits>
#include <string>

#include "engine/catalogue/Catalogue.h"
#include "engine/values/ValueText.h"

/// The whole text of a value as readers are compared by. False, with `why`, when it can't be read.
inline bool appendCanonical(std::string& out, const engine::Column& column, const engine::Value& value,
                            const char*& why) {
    return engine::appendText(out, column.type, value, std::numeric_limits<std::size_t>::max(), why);
}
