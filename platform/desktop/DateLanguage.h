#pragma once

#include <string>

#include "platform/base/time/DateWords.h"

namespace desktop {

/// All that a language has in its dates, by its name ("de_CH"). It takes some milliseconds.
DateLanguage ReadDateLanguage(const std::string& name);

}  // namespace desktop
