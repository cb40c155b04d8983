#include "engine/Value.h"

namespace engine {

bool ColumnType::isLarge() const {
    switch (id) {
        case TypeId::Text:
        case TypeId::NText:
        case TypeId::Image:
        case TypeId::Xml:
        case TypeId::Clr:
            return true;
        default:
            return length == -1;
    }
}

}  // namespace engine
