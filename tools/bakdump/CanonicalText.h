#pragma once

#include <limits>
#include <string>

#include "engine/catalogue/Catalogue.h"
#include "engine/values/ValueText.h"

/// The whole text of a value as readers are compared by: xml stays in its stored form. False, with `why`, when it can't
/// be read.
inline bool appendCanonical(std::string& out, const engine::Column& column, const engine::Value& value,
                            const char*& why) {
    engine::ColumnType type = column.type;
    if (type.id == engine::TypeId::Xml) {
        type.id = engine::TypeId::VarBinary;
    }
    return engine::appendText(out, type, value, std::numeric_limits<std::size_t>::max(), why);
}
