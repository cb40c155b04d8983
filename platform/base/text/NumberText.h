#pragma once

#include "platform/base/Types.h"

// The number at the start of a text, behind blanks; 0 if there is none. The decimal sign is "." in every locale. A
// whole number that does not fit becomes the largest or smallest that does, a real one infinite.

int _wtoi(LPCWSTR text);
LONGLONG _wtoi64(LPCWSTR text);
double _wtof(LPCWSTR text);
