#pragma once

#include "platform/base/time/Locale.h"

namespace desktop {

/// How people of a locale write and sort, by its name as LC_ALL has it ("de_AT.UTF-8", "sr_RS@latin"). The host need
/// not have it installed. Plain settings for "C" and for what nobody knows.
LocaleSettings ReadLocale(const char* name);

/// The user's own, as LC_ALL, LC_TIME, LC_NUMERIC, LC_COLLATE and LANG name it.
LocaleSettings ReadUserLocale();

}  // namespace desktop
