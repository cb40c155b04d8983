/*
 * Turns a script and the files it includes into one flat list of tokens, with directives carried
 * out and macros replaced. A File walks over the tokens of one source and works on the
 * Preprocessor that owns it, whose macros, output and set of paths are shared by all files. An
 * #include runs the other file to its end before the next line is looked at, so a definition
 * counts from its place onwards. Scripts add tokens to the output, while headers only add macros;
 * a constant becomes a macro that holds one number.
 */
#include "tools/rescompiler/Preprocessor.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <span>

#include "platform/base/text/HostText.h"
#include "tools/rescompiler/Lexer.h"

namespace {

// Emit gives up at this depth, since a macro that leads back to itself would otherwise recurse
// until the stack is used up.
constexpr int kMostNestedMacros = 50;

std::string ReadWhole(const std::filesystem::path& path, const Place& from) {
    std::ifstream stream(path, std::ios::binary);
    if (!stream) {
        throw ScriptError(from, "cannot read " + path.string());
    }
    return {std::istreambuf_iterator<char>(stream), {}};
}

Token NumberToken(std::int64_t number, const Place& place) {
    Token token;
    token.kind = Token::Kind::Number;
    token.number = number;
    token.place = place;
    return token;
}

}  // namespace

/// One file on its way through the preprocessor.
class Preprocessor::File {
public:
    File(Preprocessor& owner, const std::filesystem::path& path, const Place& from)
        : owner_(owner),
          path_(path),
          isHeader_(path.extension() == ".h"),
          tokens_(ReadTokens(ReadWhole(path, from), path.string())) {}

    void Run() {
        while (tokens_[position_].kind != Token::Kind::End) {
            const Token& token = tokens_[position_];
            if (token.startsLine && token.Is("#")) {
                // Directives are looked at even in skipped text: a nested #ifdef and its #endif
                // must be counted there to find the right end.
                RunDirective(TakeLine());
            } else if (IsSkipped()) {
                ++position_;
            } else if (!isHeader_) {
                owner_.Emit(token, owner_.output_);
                ++position_;
            } else if (token.Is("constexpr") || token.Is("enum")) {
                TakeConstants();
            } else {
                ++position_;
            }
        }
        if (!conditions_.empty()) {
            throw ScriptError(tokens_[position_].place, "#endif is missing");
        }
    }

private:
    // One false entry is enough: an inner condition that holds doesn't bring back text that an
    // outer one has switched off.
    bool IsSkipped() const { return std::find(conditions_.begin(), conditions_.end(), false) != conditions_.end(); }

    // Returns the line without its "#". The span points into tokens_, which stays unchanged, so it
    // remains valid while an included file runs.
    std::span<const Token> TakeLine() {
        const std::size_t first = position_++;
        while (tokens_[position_].kind != Token::Kind::End && !tokens_[position_].startsLine) {
            ++position_;
        }
        return std::span(tokens_).subspan(first + 1, position_ - first - 1);
    }

    // The order of the branches matters: conditions come first because they count in skipped text
    // too, and what follows the IsSkipped() test acts only on text that counts. An #else or #endif
    // with nothing open falls through to the error at the end.
    void RunDirective(std::span<const Token> line) {
        if (line.empty()) {
            return;
        }
        const Token& word = line[0];
        const Token* name = line.size() > 1 ? &line[1] : nullptr;
        if (word.Is("ifdef") || word.Is("ifndef")) {
            const bool isDefined = name && owner_.macros_.contains(name->spelling);
            conditions_.push_back(isDefined == word.Is("ifdef"));
        } else if (word.Is("else") && !conditions_.empty()) {
            conditions_.back() = !conditions_.back();
        } else if (word.Is("endif") && !conditions_.empty()) {
            conditions_.pop_back();
        } else if (IsSkipped() || word.Is("pragma")) {
            return;
        } else if (word.Is("define") && name && name->kind == Token::Kind::Name) {
            // "#define A(x)" has parameters and is passed over; "#define A (1)" is a plain macro
            // that stands for "(1)".
            const bool hasParameters = line.size() > 2 && line[2].Is("(") && !line[2].afterSpace;
            if (!hasParameters) {
                // Stored as written, so names in it are looked up where the macro is used.
                // "#define A" stores an empty list: A is defined, but vanishes from the output.
                owner_.macros_[name->spelling].assign(line.begin() + 2, line.end());
            }
        } else if (word.Is("undef") && name) {
            owner_.macros_.erase(name->spelling);
        } else if (word.Is("include") && name && name->kind == Token::Kind::Text) {
            owner_.ReadFile(Find(*name), word.place);
        } else if (!word.Is("include") || !name || !name->Is("<")) {
            throw ScriptError(word.place, "unknown or incomplete line \"#" + word.spelling + '"');
        }
    }

    std::filesystem::path Find(const Token& name) const {
        const std::filesystem::path wanted = ToUtf8(std::u16string_view(name.text));
        if (const auto beside = path_.parent_path() / wanted; std::filesystem::exists(beside)) {
            return beside;
        }
        for (const std::filesystem::path& folder : owner_.folders_) {
            if (std::filesystem::exists(folder / wanted)) {
                return folder / wanted;
            }
        }
        throw ScriptError(name.place, "cannot find " + wanted.string());
    }

    /// "constexpr TYPE A = 1, B = 2;" and "enum NAME { A, B = 5 };". What is no number is passed over: a script that
    /// uses it is told that it is not defined.
    void TakeConstants() {
        // For example, "enum { A, B = 5, C }" gives 0, 5 and 6. An enum's name and type are passed
        // over up to the "{"; a constexpr has names to look for from the start.
        const bool isEnum = tokens_[position_].Is("enum");
        std::int64_t nextValue = 0;
        bool inside = !isEnum;
        for (++position_; tokens_[position_].kind != Token::Kind::End; ++position_) {
            const Token& token = tokens_[position_];
            if (token.Is(";") || (token.Is("}") && isEnum) || (token.Is("(") && !isEnum)) {
                return;
            }
            if (!inside) {
                inside = token.Is("{");
                continue;
            }
            const Token& following = tokens_[position_ + 1];
            if (token.kind != Token::Kind::Name) {
                continue;
            }
            if (following.Is("=")) {
                const std::string name = token.spelling;
                position_ += 2;
                if (const auto value = TakeInitializer()) {
                    nextValue = *value;
                    owner_.macros_[name] = {NumberToken(nextValue++, token.place)};
                }
            } else if (isEnum && (following.Is(",") || following.Is("}"))) {
                owner_.macros_[token.spelling] = {NumberToken(nextValue++, token.place)};
            }
        }
    }

    /// Leaves the position on the initializer's last token.
    std::optional<std::int64_t> TakeInitializer() {
        std::vector<Token> value;
        // Commas within brackets belong to the value; only one at depth 0 ends it.
        for (int depth = 0; tokens_[position_].kind != Token::Kind::End; ++position_) {
            const Token& token = tokens_[position_];
            if (depth == 0 && (token.Is(",") || token.Is(";") || token.Is("}"))) {
                break;
            }
            depth += token.Is("(") || token.Is("{") ? 1 : token.Is(")") || token.Is("}") ? -1 : 0;
            // Macros are replaced here, so a constant can build on earlier ones: after A = 4, "B =
            // A * 2" is 8.
            owner_.Emit(token, value);
        }
        // The caller's loop steps forward by itself and has to meet the delimiter next.
        --position_;
        // A default Token is an End, which the cursor needs to stop at.
        value.emplace_back();
        try {
            TokenCursor cursor(value);
            const std::int64_t number = cursor.TakeNumber();
            return cursor.AtEnd() ? std::optional(number) : std::nullopt;
        } catch (const ScriptError&) {
            return std::nullopt;
        }
    }

    Preprocessor& owner_;
    std::filesystem::path path_;
    bool isHeader_;
    std::vector<Token> tokens_;
    std::size_t position_ = 0;
    // One entry for each open #ifdef or #ifndef, the innermost last.
    std::vector<bool> conditions_;
};

std::vector<Token> Preprocessor::Read(const std::filesystem::path& script) {
    ReadFile(script, Place{std::make_shared<const std::string>(script.string()), 0});
    Token end;
    // The end gets the last token's place, so that an error about a script that stops too early
    // still names a line.
    end.place = output_.empty() ? Place() : output_.back().place;
    output_.push_back(end);
    return std::move(output_);
}

// The path is entered before the file runs, so headers that include each other come to an end.
void Preprocessor::ReadFile(const std::filesystem::path& path, const Place& from) {
    // A header counts once. So does a script, which would only define everything twice.
    if (files_.insert(std::filesystem::weakly_canonical(path)).second) {
        File(*this, path, from).Run();
    }
}

// Replaces recursively: with "#define A B + 1" and "#define B 2", A becomes 2 + 1. No brackets are
// added, so A * 2 gives 4, as in C.
void Preprocessor::Emit(const Token& token, std::vector<Token>& output, int depth) const {
    const auto macro = token.kind == Token::Kind::Name ? macros_.find(token.spelling) : macros_.end();
    if (macro == macros_.end()) {
        output.push_back(token);
        return;
    }
    if (depth == kMostNestedMacros) {
        throw ScriptError(token.place, '"' + token.spelling + "\" is defined by itself");
    }
    for (Token replacement : macro->second) {
        // Errors then point to where the macro is used, not to its definition.
        replacement.place = token.place;
        Emit(replacement, output, depth + 1);
    }
}
