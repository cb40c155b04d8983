#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/Unicode.h"

/// Everything that goes into a script is made here, so that nothing from a backup gets in unquoted.
///
/// Scripts are loaded by a program that reads them line by line and takes some lines for its own commands ("GO",
/// "EXIT", ":r", …) even inside a text, and by a server that swallows a backslash at the end of a line together with
/// the line break. Texts in which that would happen are written as their bytes. That program takes no line of more than
/// 1000 characters either; the server's backslash is what lets us break them.
namespace exporting {

inline constexpr std::u16string_view lineBreak = u"\r\n";
inline constexpr std::u16string_view batchEnd = u"\r\nGO\r\n";

/// Of a script, with room to spare for its end.
inline constexpr std::size_t longestLine = 990;

/// What the meaning of the statements depends on. Servers and loading programs begin with other settings.
inline constexpr std::u16string_view sessionOptions =
    u"SET ANSI_NULLS ON\r\n"
    u"SET ANSI_PADDING ON\r\n"
    u"SET ANSI_WARNINGS ON\r\n"
    u"SET ARITHABORT ON\r\n"
    u"SET CONCAT_NULL_YIELDS_NULL ON\r\n"
    u"SET QUOTED_IDENTIFIER ON\r\n"
    u"SET NUMERIC_ROUNDABORT OFF\r\n"
    // Checks and defaults may compare with dates like '2010-12-31', which other languages read otherwise.
    u"IF @@LANGUAGE <> N'us_english' SET LANGUAGE us_english\r\n"
    u"SET NOCOUNT ON";

/// Who is going to read statements that bring rows.
enum class Reader : std::uint8_t {
    Server,  // they are as they were made
    Loader,  // they are fit for a script, and the places of their rows are not known
};

/// "[a]]b]"
void appendName(std::u16string& out, std::u16string_view name);
std::u16string quotedName(std::u16string_view name);
/// "[dbo].[authors]"
std::u16string quotedName(std::u16string_view schema, std::u16string_view name);

/// "N'it''s'", or the text's bytes turned into a text again.
void appendText(std::u16string& out, std::u16string_view text, Reader reader = Reader::Loader);
std::u16string quotedText(std::u16string_view text);

/// "0x00FF"
void appendBinary(std::u16string& out, std::string_view bytes);

using engine::appendAscii;

std::u16string decimal(std::uint64_t number);

/// Where the text, quoted name or comment ends that begins at `start`: behind its last character, or `npos` when it
/// never does. `start` itself when none begins there.
std::size_t endOfQuoteOrComment(std::u16string_view statement, std::size_t start);

/// Whether the two are the same but for the case of ASCII letters: for the words of the language.
bool isSameWord(std::u16string_view one, std::u16string_view other);
/// The same for names, which are in any alphabet.
bool isSameName(std::u16string_view one, std::u16string_view other);
/// Equal for names that are the same so.
std::u16string withoutCase(std::u16string_view name);
/// Whether this can be a part of a word or of a name without quotes.
bool isWordUnit(char16_t unit);

/// Whether a line of the statement would be taken for a command or be too long, or a character of it be lost.
bool isMisread(std::u16string_view statement);

/// The statement as a script can hold it: as it is, or run from its bytes when it would be misread.
std::u16string batchForScript(std::u16string_view statement);
/// The same for a statement of our own that inserts rows: its long lines are broken.
std::u16string rowsForScript(std::u16string_view statement);

/// The statement as a driver passes it on unchanged. Drivers take "{…}" and "?" for marks of their own wherever they
/// believe to be outside texts and comments, which they tell apart otherwise than the server does.
std::u16string batchForDriver(std::u16string_view statement);
/// The same for a statement of our own that inserts rows: it has no comments, and no such marks outside its texts.
std::u16string rowsForDriver(std::u16string_view statement);

/// Adds a name to those that people read in one line: "authors, titles".
void appendToList(std::u16string& names, std::u16string_view name);

/// A text for a comment or a line of the log: without line breaks and without marks of a comment.
std::u16string inOneLine(std::u16string_view text);

}  // namespace exporting
