#pragma once

#include <string>

#include "platform/base/time/DateWords.h"

namespace desktop {

/// All that a language has in its dates, by its name ("de_CH"). Takes some milliseconds the first time.
const DateLanguage& GetDateLanguageOf(const std::string& name);

}  // namespace desktop
