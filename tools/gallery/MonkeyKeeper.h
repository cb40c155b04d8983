#pragma once

#include <functional>
#include <ostream>
#include <string>
#include <vector>

namespace gallery {

/// Plays on one exhibit and writes each step to `log` before it is taken. Answers the exit code.
using MonkeyRun = std::function<int(const std::u16string& exhibit, std::ostream& log)>;

/// Gives each exhibit a process of its own, with a home of its own, as many at once as there are cores. So the steps on
/// one exhibit are the same with or without the others, and a crash or hang leaves somebody to tell them. To be called
/// before anything has touched the display. True when all ended well.
bool KeepMonkeys(const std::vector<std::u16string>& exhibits, const MonkeyRun& run);

}  // namespace gallery
