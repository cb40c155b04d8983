#include "export/SqlText.h"

#include <gtest/gtest.h>

using namespace exporting;

/// The loader takes some lines for its own commands even inside a text, and the server takes a backslash away together
/// with the line break after it. Such texts must not stand in a script as they are.
TEST(SqlText, WritesTextsThatNoReaderMisunderstands) {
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
    };
    for (const auto& one : cases) {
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
            appendBinary(expected, {reinterpret_cast<const char*>(one.text.data()), one.text.size() * 2});
            expected += u')';
        }
        EXPECT_EQ(sql, expected);
    }
}

TEST(SqlText, KeepsNamesAndCommentsInside) {
    EXPECT_EQ(quotedName(u"a]b", u"[x]"), u"[a]]b].[[x]]]");
    EXPECT_EQ(inOneLine(u"a*/b/*c\r\nGO\r\n"), u"a* /b/ *c  GO  ");
    EXPECT_EQ(batchForScript(u"CREATE VIEW v AS\r\nSELECT 1"), u"CREATE VIEW v AS\r\nSELECT 1");
    EXPECT_EQ(batchForScript(u"a\ngo"),
              u"DECLARE @statement nvarchar(max);\r\nSET @statement = "
              u"CONVERT(nvarchar(max), 0x61000A0067006F00);\r\nEXEC (@statement);");
}
