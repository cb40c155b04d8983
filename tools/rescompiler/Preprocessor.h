#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "tools/rescompiler/TokenCursor.h"

/// A script with its #include, #define, #undef, #ifdef, #ifndef, #else and #endif lines carried out.
///
/// From headers (.h) only definitions are taken: macros without parameters, and the `constexpr` and `enum` constants of
/// the program itself, so that styles and commands are written down once. Headers in <> are the language's, and
/// skipped.
class Preprocessor {
public:
    explicit Preprocessor(std::vector<std::filesystem::path> includeFolders) : folders_(std::move(includeFolders)) {}

    std::vector<Token> Read(const std::filesystem::path& script);

    /// All that was read, for the build's dependencies.
    const std::set<std::filesystem::path>& Files() const { return files_; }

private:
    class File;

    void ReadFile(const std::filesystem::path& path, const Place& from);
    void Emit(const Token& token, std::vector<Token>& output, int depth = 0) const;

    std::vector<std::filesystem::path> folders_;
    std::set<std::filesystem::path> files_;
    std::map<std::string, std::vector<Token>> macros_;
    std::vector<Token> output_;
};
