#pragma once

#include <string>
#include <string_view>

/// With 0 to 9 for the digits of any script, also the wide ones of East Asia.
std::u16string WithPlainDigits(std::u16string_view text);
/// Also with the plain signs for those that print, phones and input methods have, and without marks that only steer how
/// a text is laid out.
std::u16string OnPlainKeys(std::u16string_view text);
