#pragma once

#include "platform/base/Types.h"

/// 0 to 9 for the digits of any script, also the wide ones of East Asia; -1 for what is none.
int DigitOf(WCHAR character);
