#pragma once

#include <string>
#include <string_view>

#include "engine/values/Unicode.h"

/// Everything that goes into a script is made here, so that nothing from a backup gets in unquoted.
///
/// Scripts are loaded by a program that reads them line by line and takes some lines for its own commands ("GO",
/// "EXIT", …) even inside a text, and by a server that swallows a backslash at the end of a line together with the
/// line break. Texts in which that would happen are written as their bytes.
namespace exporting {

inline constexpr std::u16string_view lineBreak = u"\r\n";
inline constexpr std::u16string_view batchEnd = u"\r\nGO\r\n";

/// What the meaning of the statements depends on. Servers and loading programs begin with other settings.
inline constexpr std::u16string_view sessionOptions =
    u"SET ANSI_NULLS ON\r\n"
    u"SET ANSI_PADDING ON\r\n"
    u"SET ANSI_WARNINGS ON\r\n"
    u"SET ARITHABORT ON\r\n"
    u"SET CONCAT_NULL_YIELDS_NULL ON\r\n"
    u"SET QUOTED_IDENTIFIER ON\r\n"
    u"SET NUMERIC_ROUNDABORT OFF\r\n"
    u"SET NOCOUNT ON";

/// "[a]]b]"
void appendName(std::u16string& out, std::u16string_view name);
std::u16string quotedName(std::u16string_view name);
/// "[dbo].[authors]"
std::u16string quotedName(std::u16string_view schema, std::u16string_view name);

/// "N'it''s'", or the text's bytes turned into a text again.
void appendText(std::u16string& out, std::u16string_view text);
std::u16string quotedText(std::u16string_view text);

/// "0x00FF"
void appendBinary(std::u16string& out, std::string_view bytes);

using engine::appendAscii;

/// Whether a line of the statement would be taken for a command, or a character of it be lost.
bool isMisread(std::u16string_view statement);
/// The statement as a script can hold it: as it is, or run from its bytes when it would be misread.
std::u16string batchForScript(std::u16string_view statement);

/// A text for a comment or a line of the log: without line breaks and without marks of a comment.
std::u16string inOneLine(std::u16string_view text);

}  // namespace exporting
