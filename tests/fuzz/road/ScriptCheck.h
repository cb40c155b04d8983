#pragma once

#include <filesystem>

namespace fuzz {

/// Reads a saved script as its loading program and the server would, without any of the export's code. Throws
/// `std::logic_error` unless it holds only the statements that are meant: no line is a command or too long, and each
/// batch either creates one stored object or is one of the few that the export composes.
void checkScript(const std::filesystem::path& script);

}  // namespace fuzz
