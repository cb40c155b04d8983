/*
 * Checks how text, names, expressions and whole statements are written into a script that a
 * loading program and a server must both read unchanged. Most tests compare with results spelled
 * out by hand. The last one cannot, so it undoes the line breaks that rowsForScript has added and
 * expects the first statement again.
 */
#include "export/SqlText.h"

#include <gtest/gtest.h>

#include "export/Expression.h"
#include "tests/export/SavedFolder.h"

using namespace exporting;

/// The loader takes some lines for its own commands even inside a text, and the server takes a backslash away together
/// with the line break after it. Such texts must not stand in a script as they are.
TEST(SqlText, WritesTextsThatNoReaderMisunderstands) {
    // Built from single units, since half of a surrogate pair is no valid character and cannot
    // stand in a literal.
    const std::u16string lone{u'a', char16_t{0xD800}, u'b'};
    const struct {
        std::u16string text;
        bool isPlain;
    } cases[] = {
        {u"plain 'quoted' 😀", true},
        {u"two\r\nlines\twith \\ a backslash", true},
        {u"one\r\nGOOD\r\nego\r\ngone\r\neditor", true},
        {u"GO", true},  // never alone on its line
        {u"one\r\nGO\r\ntwo", false},
        {u"one\n  go 5\ntwo", false},
        {u"one\n\tGo", false},
        {u"one\r\nexit", false},
        {u"one\r\nQUIT now", false},
        {u"one\r\n!!del", false},
        {u"one\r\nreset\r\n", false},
        {u"C:\\folder\\\r\nnext", false},
        {u"C:\\folder\\\nnext", false},
        {u"C:\\folder\\", true},
        {std::u16string(u"a\0b", 3), false},
        {lone, false},
        {u"one\r\n:r \\\\host\\x.sql", false},
        {u"one\nGO5", false},
        {u"one\n\fGO", false},
        {u"end of file \x1A", false},
        {u"$(SECRET)", false},
        {u"$5 (or so) at 10:30", true},
    };
    for (const auto& one : cases) {
        // The expected text is put together without quotedText: either N'...' with each quote
        // doubled, or the same units as a binary number inside a CONVERT.
        const std::u16string sql = quotedText(one.text);
        std::u16string expected;
        if (one.isPlain) {
            expected = u"N'";
            for (const char16_t unit : one.text) {
                expected.append(unit == u'\'' ? 2 : 1, unit);
            }
            expected += u'\'';
        } else {
            expected = u"CONVERT(nvarchar(max), ";
            // Two bytes for each unit, in the order in which they lie in memory.
            appendBinary(expected, {reinterpret_cast<const char*>(one.text.data()), one.text.size() * 2});
            expected += u')';
        }
        EXPECT_EQ(sql, expected);
    }
}

TEST(SqlText, KeepsNamesAndCommentsInside) {
    // Only the closing bracket is doubled, since it alone could end the name: a]b becomes [a]]b],
    // and [x] becomes [[x]]].
    EXPECT_EQ(quotedName(u"a]b", u"[x]"), u"[a]]b].[[x]]]");
    // A space parts the signs that open or close a comment, and CR and LF become one space each,
    // so nothing leaves the comment line.
    EXPECT_EQ(inOneLine(u"a*/b/*c\r\nGO\r\n"), u"a* /b/ *c  GO  ");
    EXPECT_EQ(batchForScript(u"CREATE VIEW v AS\r\nSELECT 1"), u"CREATE VIEW v AS\r\nSELECT 1");
    // A batch with a misread line travels as a number and is run by EXEC. The low byte comes
    // first: a, line feed, g, o give 6100 0A00 6700 6F00.
    EXPECT_EQ(batchForScript(u"a\ngo"),
              u"DECLARE @statement nvarchar(max);\r\nSET @statement = "
              u"CONVERT(nvarchar(max), 0x61000A0067006F00);\r\nEXEC (@statement);");
}

TEST(SqlText, TakesExactlyOneExpression) {
    for (const std::u16string text :
         {u"((0))", u"(getdate())", u"(N')''; DROP /*')", u"([a]]) EXEC]+\"b)\")", u"(-(-1))",
          u"(CONVERT([int],([a]),(0)))", u"(case when [a] in ((1),(2)) then 1 end)", u"(NEXT VALUE FOR [dbo].[s])",
          u"([geography]::Point((1),(2),(4326)))", u"({fn now()})"}) {
        EXPECT_EQ(oneExpression(text), text);
    }
    // The first parenthesis closes before the end, so a pair is put around the whole, without the
    // white space behind it.
    EXPECT_EQ(oneExpression(u"([a])+([b]) \r\n"), u"(([a])+([b]))");
    // Counting parentheses is not enough: 1) PERSISTED, [b] AS (2 has as many of each, but would
    // end the expression early and add a column. A refusal is an empty text.
    for (const std::u16string text : {u"", u"()", u"(1", u"1)", u"(1))", u"1) PERSISTED, [b] AS (2", u"(1), [b] AS (2)",
                                      u"((1,2))", u"(1) EXEC x (2)", u"(1;2)", u"(1 --)", u"(1 /* ) */)", u"('a)",
                                      u"([a)", u"(1exec x)", u"({fn now())", u"(}1{)", u"(SELECT 1)"}) {
        EXPECT_EQ(oneExpression(text), u"") << engine::toUtf8(text);
    }
}

TEST(SqlText, BreaksLongLinesWithoutChangingWhatTheServerReads) {
    const auto repeated = [](std::u16string_view piece) {
        std::u16string text;
        while (text.size() < 5000) {
            text += piece;
        }
        return text;
    };
    const auto text = [&](std::u16string_view piece) { return u"N'" + repeated(piece) + u'\''; };
    // Each value offers a bad place to break: between doubled quotes, inside a surrogate pair,
    // after a backslash, or before GO, !! or ED, which hexadecimal digits can spell too.
    for (const std::u16string& values : {repeated(u"12345,") + u'1', text(u"a, b"), text(u"''"), text(u" "), text(u"😀"),
                                         text(u"GO "), text(u"!"), text(u"\\"), text(u"\\x"), u"0x" + repeated(u"ED"),
                                         u"0x" + repeated(u"EE"), text(u"x") + u',' + text(u"y\r\n")}) {
        SCOPED_TRACE(engine::toUtf8(values.substr(0, 8)));
        const std::u16string statement = u"INSERT INTO [t] VALUES\r\n(" + values + u')';
        const std::u16string script = rowsForScript(statement);
        // In the last round end is npos, and substr cuts the oversized count down to what is left.
        for (std::size_t start = 0, end = 0; end != script.npos; start = end + 2) {
            end = script.find(u"\r\n", start);
            const std::u16string line = script.substr(start, end - start);
            EXPECT_LE(line.size(), 1000);
            EXPECT_FALSE(line.starts_with(u"GO") || line.starts_with(u"!!") || line.starts_with(u"ED"));
        }
        std::u16string read = saved::statementOf(script);
        // Inside a text a break is a backslash with CR LF, which the server drops, so all three
        // units go.
        for (std::size_t at = 0; (at = read.find(u"\\\r\n", at)) != read.npos;) {
            read.erase(at, 3);
        }
        // Between values the break follows a comma that belongs to the statement, so only CR LF
        // goes. None of the values has a comma before a line break of its own.
        for (std::size_t at = 0; (at = read.find(u",\r\n", at)) != read.npos;) {
            read.erase(at + 1, 2);
        }
        EXPECT_TRUE(read == statement);
    }
    const std::u16string stored = u"CREATE VIEW v AS SELECT " + text(u"x");
    EXPECT_FALSE(isMisread(batchForScript(stored)));
    EXPECT_TRUE(saved::statementOf(batchForScript(stored)) == stored);
}
