#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Turns a decimal that was stored in as few bytes as its digits need into the bytes of an ordinary one.
///
/// A byte with the sign (0x80 = positive) and the power of ten of the first digit (bias 64), then three digits in
/// every ten bits, most significant first; zeros at the end are left out. No bytes at all are 0.
/// Answers false when they don't make a number of this precision and scale.
bool expandVarDecimal(std::string& out, std::string_view compact, int precision, int scale);

}  // namespace engine
