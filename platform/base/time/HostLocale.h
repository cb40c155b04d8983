#pragma once

#include "platform/base/time/Locale.h"

/// What the host knows of a locale, by its name; an empty name stands for the one that the environment chooses. Plain
/// settings where the host does not have it.
LocaleSettings ReadHostLocale(const char* name);
