#pragma once

#include <string>
#include <string_view>

/// With 0 to 9 for the digits of any script, also the wide ones of East Asia.
std::u16string WithPlainDigits(std::u16string_view text);
