#pragma once

#include <cstdio>
#include <string_view>

/// `PROGRAM --help`
inline bool IsHelpWanted(int count, char* const* arguments) {
    return count == 2 && std::string_view(arguments[1]) == "--help";
}

/// Tells how to call the program: who has asked for it reads the output, who has called it wrongly the errors. Answers
/// what the program ends with.
inline int TellUsage(int count, char* const* arguments, const char* usage) {
    const bool isWanted = IsHelpWanted(count, arguments);
    std::fputs(usage, isWanted ? stdout : stderr);
    return isWanted ? 0 : 2;
}
