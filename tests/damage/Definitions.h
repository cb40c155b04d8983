#pragma once

#include <map>
#include <string>

#include "engine/Database.h"

namespace damage {

/// What a catalogue tells of each object and user type of its users, and the objects' texts, by their numbers. A text
/// that is said to be lost is empty, and nothing else is.
std::map<std::string, std::string> definitionsOf(const engine::Database& database);

}  // namespace damage
