#pragma once

#include <string>
#include <vector>

#include "platform/base/Types.h"

/// Starts a program that lives on by itself, without a command shell in between: each argument arrives as it is. The
/// first one is the program, by path or to be found where the host looks for programs. Answers 0 or the error's number.
DWORD StartProgram(const std::vector<std::string>& arguments, const std::string& folder = {});

/// Splits a line of parameters at blanks, except inside double quotes; \" is a quote that stays.
std::vector<std::string> SplitParameters(std::string_view line);
