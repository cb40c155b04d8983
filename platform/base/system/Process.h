#pragma once

#include <string>
#include <vector>

#include "platform/base/Types.h"

inline constexpr DWORD ERROR_NO_ASSOCIATION = 1155;

/// Starts a program that lives on by itself, without a command shell in between: each argument arrives as it is. The
/// first one is the program, by path or to be found where the host looks for programs. Answers 0 or the error's number.
///
/// `patience`, in milliseconds, is for programs that only pass a job on: one that fails within that time counts as not
/// started, with ERROR_NO_ASSOCIATION.
DWORD StartProgram(const std::vector<std::string>& arguments, const std::string& folder = {}, int patience = 0);

/// Splits a line of parameters at blanks, except inside double quotes; \" is a quote that stays.
std::vector<std::string> SplitParameters(std::string_view line);
