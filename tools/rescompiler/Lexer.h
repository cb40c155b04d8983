#pragma once

#include <string>
#include <vector>

#include "tools/rescompiler/Token.h"

/// The words of a script, without its comments; texts are UTF-8 there. The last one is an `End`. Headers of the program
/// may hold anything a C++ file may: what is no word of a script comes as single symbols.
std::vector<Token> ReadTokens(const std::string& source, const std::string& file);
