#pragma once

#include <string>

#include "platform/base/time/DateWords.h"

namespace desktop {

/// All that a language has in its dates, by its name ("de_CH"). Read the first time, by one thread after the other.
const DateLanguage& GetDateLanguageOf(const std::string& name);

}  // namespace desktop
