/*
 * Runs a command through the shell and collects what it prints, each word quoted on its own.
 */
#include "tests/support/Command.h"

#include <cstdio>

namespace support {

namespace {

std::string Quoted(const std::string& word) {
    std::string quoted = "'";
    for (const char letter : word) {
        // A quote cannot stand inside single quotes, so it closes, escapes and reopens them: it's
        // becomes 'it'\''s'.
        quoted += letter == '\'' ? std::string("'\\''") : std::string(1, letter);
    }
    return quoted + "' ";
}

}  // namespace

std::string OutputOf(const std::vector<std::string>& words) {
    std::string command;
    for (const std::string& word : words) {
        command += Quoted(word);
    }
    FILE* const pipe = popen((command + "2>&1").c_str(), "r");
    std::string output;
    for (int byte; (byte = std::fgetc(pipe)) != EOF;) {
        output += static_cast<char>(byte);
    }
    return pclose(pipe) == 0 ? output : output + "[failed]";
}

}  // namespace support
