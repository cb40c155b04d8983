/*
 * Reads a saved script the way the program that loads it would, and throws std::logic_error if
 * anything but the intended statements could run. checkScript narrows the text to ASCII, cuts it
 * at the GO lines, and passes each line to checkLine and each batch to checkBatch. There takeApart
 * reduces the batch to tokens, so that content of texts and names can't pass for statements, and
 * statementsOf turns the tokens into a sequence that has to be in a fixed list. A new form of
 * statement in the export therefore needs its sequence added there.
 */
#include "tests/fuzz/road/ScriptCheck.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

namespace fuzz {

namespace {

/// Only the structure counts, so every character beyond ASCII is read as this one.
constexpr char anyLetter = '_';

/// Words in capitals, and signs. Of a text or a quoted name only the first quote is left.
using Tokens = std::vector<std::string>;

void require(bool isTrue, const char* what, std::string_view where) {
    if (!isTrue) {
        throw std::logic_error(what + (": " + std::string(where.substr(0, 400))));
    }
}

std::string narrowed(std::string_view utf16) {
    std::string text;
    for (std::size_t at = 0; at + 1 < utf16.size(); at += 2) {
        text += utf16[at + 1] != 0 || (utf16[at] & 0x80) != 0 ? anyLetter : utf16[at];
    }
    return text;
}

// Digits are missing here because a word can't begin with one; wordAt takes them after the first
// letter. std::isalpha needs a value that isn't negative, which the ASCII from narrowed ensures.
bool isLetter(char unit) {
    return std::isalpha(unit) != 0 || unit == '_' || unit == '@' || unit == '#';
}

// Empty if no word begins at this place: "Go5 x" gives GO5, and "5x" gives nothing.
std::string wordAt(std::string_view text, std::size_t at) {
    std::string word;
    for (; at < text.size() && (isLetter(text[at]) || (!word.empty() && std::isdigit(text[at]) != 0)); ++at) {
        word += static_cast<char>(std::toupper(text[at]));
    }
    return word;
}

std::size_t endOfComment(std::string_view text, std::size_t at) {
    int depth = 0;
    while (at < text.size()) {
        const std::string_view two = text.substr(at, 2);
        depth += (two == "/*") - (two == "*/");
        at += two == "/*" || two == "*/" ? 2 : 1;
        if (depth == 0) {
            return at;
        }
    }
    return text.npos;
}

/// Answers whether all texts, names and comments have their ends.
bool takeApart(std::string_view text, Tokens& tokens) {
    // If an end is missing, the tokens found before it stay in the list, and checkBatch still uses
    // them.
    for (std::size_t at = 0; at < text.size();) {
        const char unit = text[at];
        if (text.substr(at, 2) == "--") {
            at = std::min(text.find('\n', at), text.size());
        } else if (text.substr(at, 2) == "/*") {
            if ((at = endOfComment(text, at)) == text.npos) {
                return false;
            }
        } else if (unit == '\'' || unit == '"' || unit == '[') {
            // In 'a''b' the search stops at 2, sees a quote at 3 and goes on to 5, so the whole is
            // one token. A name in brackets is doubled only at its closing bracket.
            const char end = unit == '[' ? ']' : unit;
            do {  // a doubled one goes on
                if ((at = text.find(end, at + 1)) == text.npos) {
                    return false;
                }
            } while (++at < text.size() && text[at] == end);
            tokens.emplace_back(1, unit);
        } else if (isLetter(unit)) {
            at += tokens.emplace_back(wordAt(text, at)).size();
        } else {
            if (unit > ' ') {
                // Digits come here one by one, so 10 gives two tokens.
                tokens.emplace_back(1, unit);
            }
            ++at;
        }
    }
    return true;
}

/// The words of a batch with which statements begin.
std::string statementsOf(const Tokens& tokens) {
    static const std::set<std::string> words = {
        "ALTER",  "BACKUP", "BULK",     "CREATE",   "DBCC",   "DECLARE", "DELETE", "DISABLE",   "DROP",
        "ENABLE", "EXEC",   "EXECUTE",  "GRANT",    "IF",     "INSERT",  "PRINT",  "RAISERROR", "RESTORE",
        "SELECT", "SET",    "SHUTDOWN", "TRUNCATE", "UPDATE", "USE",     "WHILE"};
    std::string statements;
    int depth = 0;
    for (const std::string& token : tokens) {
        // Counted before the word is looked at, so a SELECT right after its bracket is already
        // inside.
        depth += (token == "(") - (token == ")");
        // The sub-queries that fetch large values, and the statements that set options, come in any number.
        const bool isRepeated = (token == "SELECT" && depth > 0) || (token == "SET" && statements == "SET ");
        // "SET a SET b INSERT" gives "SET INSERT ". DISABLE and ENABLE count only as the first
        // statement, as they are also parts of others.
        if (words.contains(token) && !isRepeated && ((token != "DISABLE" && token != "ENABLE") || statements.empty())) {
            statements += token + ' ';
        }
        // Checked at each token, or ")(" would pass as balanced. The answer is in no list of meant
        // sequences, so it is refused.
        if (depth < 0) {
            return "unbalanced";
        }
    }
    return depth == 0 ? statements : "unbalanced";
}

std::string withoutLineJoints(std::string_view batch) {
    std::string text;
    for (std::size_t at = 0; at < batch.size(); ++at) {
        // A backslash at the end of a line joins it to the next in T-SQL. Two are skipped here and
        // the third by the loop.
        if (batch.substr(at, 3) == "\\\r\n") {
            at += 2;
        } else {
            text += batch[at];
        }
    }
    return text;
}

/// The statement that a batch runs from its bytes, or the batch itself.
std::string unwrapped(std::string_view batch) {
    if (!batch.starts_with("DECLARE @statement ")) {
        return std::string(batch);
    }
    const std::string text = withoutLineJoints(batch);
    const std::size_t begin = text.find("0x") + 2;
    const std::size_t end = text.find_first_not_of("0123456789ABCDEF", begin);
    // The rest has to match to the last character, so nothing can follow the bytes and run beside
    // them.
    require(text.substr(end) == ");\r\nEXEC (@statement);", "bytes are run as they are", batch);
    // The search above lets only digits and capitals through: 4F gives 4 * 16 + 15 = 79.
    const auto digit = [&](std::size_t at) { return text[at] <= '9' ? text[at] - '0' : text[at] - 'A' + 10; };
    std::string bytes;
    for (std::size_t at = begin; at < end; at += 2) {
        bytes += static_cast<char>(digit(at) * 16 + digit(at + 1));
    }
    return narrowed(bytes);
}

bool createsStoredObject(const Tokens& tokens) {
    static const std::set<std::string> kinds = {"PROC", "PROCEDURE", "VIEW", "FUNCTION", "TRIGGER", "DEFAULT", "RULE"};
    // In CREATE OR ALTER VIEW the kind is the fourth token, otherwise the second.
    const std::size_t kind = tokens.size() > 1 && tokens[1] == "OR" ? 3 : 1;
    return tokens.size() > kind && tokens[0] == "CREATE" && kinds.contains(tokens[kind]);
}

void checkBatch(std::string_view batch) {
    constexpr std::string_view finish = "DECLARE SELECT DROP EXEC IF ";
    static const std::set<std::string> meant = {
        "",  // a comment
        "SET ", "SET IF SET SET SET SET ", "CREATE ", "ALTER ", "INSERT ", "SET INSERT ", "INSERT SELECT ",
        "SET INSERT SELECT ", "UPDATE SET ", "DISABLE ", "ENABLE ", "IF DROP ", "IF DECLARE SET EXEC ",
        "IF PRINT DROP CREATE ", "DECLARE SELECT EXEC ", "DECLARE SELECT EXEC IF RAISERROR ",
        "DECLARE SET IF DBCC IF DBCC ",
        // What takes note of the steps that are done.
        "IF CREATE ", "IF RAISERROR ", "IF INSERT ", "IF SET ", "IF DELETE ", "IF DELETE INSERT ", "IF ",
        "IF DELETE IF INSERT ", "IF EXEC ", "IF IF SET ", "IF RAISERROR IF SET ", "IF IF INSERT ", "IF IF UPDATE SET ",
        "IF UPDATE SET UPDATE SET ", "IF IF INSERT CREATE ", "IF IF INSERT DECLARE SET EXEC ", std::string(finish),
        "DECLARE SELECT WHILE SELECT PRINT SELECT IF RAISERROR ",
        "DECLARE SELECT WHILE SELECT PRINT SELECT IF PRINT RAISERROR "};
    Tokens tokens;
    // The batch itself has to be closed even if it creates a stored object. The statement
    // unwrapped from bytes is judged later, since an open end in it can't reach beyond its EXEC.
    require(takeApart(batch, tokens), "a batch ends outside texts and comments", batch);
    const std::string statement = unwrapped(batch);
    tokens.clear();
    const bool isClosed = takeApart(statement, tokens);
    // Such a statement takes up its whole batch, so the rest is the object's own body and may hold
    // any statement.
    if (createsStoredObject(tokens)) {
        return;
    }
    const std::string statements = statementsOf(tokens);
    require(isClosed && meant.contains(statements), "only statements that are meant", statement);
    // The first EXEC is enough, as no meant sequence has two, and EXECUTE is in none of them.
    const auto run = std::ranges::find(tokens, "EXEC");
    require(run == tokens.end() || (run[1] == "@ERROR" && run[3].starts_with("SP_BIND")) ||
                (run[1] == "(" && run[2].starts_with('@')) ||
                (statements == "IF EXEC " && run[1] == "SP_DROPEXTENDEDPROPERTY") ||
                (statements == finish && run[3] == "SP_ADDEXTENDEDPROPERTY"),
            "only bindings, a mark and statements of our own are run", statement);
    // Tokens keep only the bracket of a quoted name, so the table is looked for in the text, on a
    // line of its own.
    require(statements != finish || statement.find("\r\nDROP TABLE [dbo].[RecoverySteps]\r\n") != statement.npos,
            "nothing else is dropped", statement);
    require(statements != "CREATE " || tokens[1] == "TYPE" || (tokens[1] == "TABLE" && tokens.back() == ")"),
            "only tables and types are created", statement);
    for (auto token = tokens.begin(); token != tokens.end(); ++token) {
        // A column's IDENTITY has its seeds in brackets: (1,-5) gives the tokens 1, comma, minus
        // and 5 up to the closing one. The search leaves out the last token, so its result can be
        // read even when nothing else is found.
        if (*token == "IDENTITY" && tokens[1] == "TABLE" && token[-1] != "(" && token[1] == "(") {
            const auto isOfNumbers = [](const std::string& one) {
                return one.find_first_not_of("0123456789-,") == one.npos;
            };
            require(*std::find_if_not(token + 2, tokens.end() - 1, isOfNumbers) == ")", "seeds are numbers", statement);
        }
    }
}

void checkLine(std::string_view line) {
    static const std::set<std::string> commands = {"GO", "EXIT", "QUIT", "RESET", "ED"};
    // For a blank line the search gives npos, and min then removes all of it.
    line.remove_prefix(std::min(line.find_first_not_of(" \t\v\f"), line.size()));
    // Applies inside texts and comments too, as the loading program looks at lines before any SQL
    // is understood. Whole words are compared, so GOODS passes and "go 5" doesn't. The length is
    // given because the first character is a zero.
    require(!line.starts_with("!!") && !line.starts_with(':') && !commands.contains(wordAt(line, 0)) &&
                line.find("$(") == line.npos && line.find_first_of(std::string_view("\0\x1A", 2)) == line.npos,
            "no line is a command of the loading program", line);
}

}  // namespace

void checkScript(const std::filesystem::path& script) {
    constexpr std::size_t longestLine = 1000;
    constexpr std::string_view batchEnd = "\r\nGO\r\n";
    std::string bytes(std::filesystem::file_size(script), '\0');
    std::ifstream(script, std::ios::binary).read(bytes.data(), std::ssize(bytes));
    // The first two bytes aren't part of the text. A file shorter than that throws
    // std::out_of_range, which is a std::logic_error too.
    const std::string text = narrowed(std::string_view(bytes).substr(2));
    for (std::size_t start = 0, end = 0; start < text.size(); start = end + batchEnd.size()) {
        // A GO line inside a text or name cuts here as well, just as on loading, and checkBatch
        // then finds the quote without its end.
        end = text.find(batchEnd, start);
        require(end != text.npos, "a script ends with a whole batch", text.substr(start));
        const std::string_view batch = std::string_view(text).substr(start, end - start);
        // Runs to the size itself, so that an empty last line and the full length of the last one
        // are checked.
        for (std::size_t at = 0, lineStart = 0; at <= batch.size(); ++at) {
            if (at == 0 || batch[at - 1] == '\r' || batch[at - 1] == '\n') {
                checkLine(batch.substr(at, batch.find_first_of("\r\n", at) - at));
                // A lone carriage return starts a line for checkLine but not for the length, which
                // counts on from the last line feed.
                lineStart = at == 0 || batch[at - 1] == '\n' ? at : lineStart;
            }
            require(at - lineStart <= longestLine, "no line is too long", batch.substr(lineStart));
        }
        checkBatch(batch);
    }
}

}  // namespace fuzz
