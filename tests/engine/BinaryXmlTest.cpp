/*
 * Checks that ValueTextStream turns a column's stored binary XML into text and refuses input that
 * is damaged. Tokens builds such a value byte by byte, textOf() streams it in pieces of a chosen
 * size, and the tests compare the text that comes out. Names are defined before their use and are
 * then referred to by number, so the order of the calls on Tokens decides what a number means. The
 * word "broken" stands for a refusal, whether it comes with a piece or at the end.
 */
#include "engine/values/BinaryXml.h"

#include <gtest/gtest.h>

#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "tests/engine/Hex.h"

using namespace engine;

namespace {

/// Collects the tokens of a stored value.
class Tokens {
public:
    // Names are numbered from 1 in the order of their definition, and these are the numbers that
    // qualified() takes.
    Tokens& name(std::u16string_view text) { return token(0xF0).text(text); }
    // Defines the next number for element() and attribute(), in a count of its own that starts at
    // 1 too. A zero leaves a part out: with the names a, p and b, (0, 2, 3) is p:b and (0, 0, 1)
    // is a.
    Tokens& qualified(int space, int prefix, int local) { return token(0xEF).byte(space).byte(prefix).byte(local); }
    Tokens& element(int name) { return token(0xF8).byte(name); }
    Tokens& attribute(int name) { return token(0xF6).byte(name); }
    Tokens& endAttributes() { return token(0xF5); }
    Tokens& end() { return token(0xF7); }
    Tokens& content(std::u16string_view value) { return token(0x11).text(value); }
    Tokens& raw(std::string_view hex) {
        bytes_ += fromHex(hex);
        return *this;
    }
    Tokens& token(int value) { return byte(value); }
    // The count is one of UTF-16 units, not of bytes, in groups of seven bits with the lowest
    // first; the bit 128 says that another group follows. 300 units give ac 02, as 300 = 2 * 128 +
    // 44. Two groups reach 16383 units, so a longer text must not be passed.
    Tokens& text(std::u16string_view value) {
        const std::size_t count = value.size();
        count < 128 ? byte(static_cast<int>(count))
                    : byte(static_cast<int>(count & 127) | 128).byte(static_cast<int>(count >> 7));
        bytes_.append(reinterpret_cast<const char*>(value.data()), value.size() * sizeof(char16_t));
        return *this;
    }

    const std::string& bytes() const { return bytes_; }

private:
    Tokens& byte(int value) {
        bytes_ += static_cast<char>(value);
        return *this;
    }

    // Starts a value with its five leading bytes, so a nested value has to spell them out again in
    // raw().
    std::string bytes_ = fromHex("dfff01b004");
};

/// As a column's value that comes in pieces.
std::string textOf(std::string_view bytes, std::size_t pieceSize) {
    ColumnType type;
    type.id = TypeId::Xml;
    ValueTextStream stream(type);
    std::string text;
    // The piece size must not be zero, or the loop would not end.
    for (std::size_t at = 0; at < bytes.size(); at += pieceSize) {
        if (!stream.append(text, bytes.substr(at, pieceSize))) {
            return "broken";
        }
    }
    // While pieces come, a value cut short looks like one whose rest is still on its way; the end
    // is where the difference shows.
    return stream.finish(text) ? text : "broken";
}

}  // namespace

TEST(BinaryXml, ReadsAsTheTextItStandsFor) {
    Tokens names;
    // Makes a both name 1 and qualified name 1. The cases copy these definitions before they add
    // to them, so none affects another.
    names.name(u"a").qualified(0, 0, 1);
    const std::u16string longText(300, u'ж');
    struct Case {
        Tokens tokens;
        std::string text;
    };
    // Numbers after a token have their low byte first. In 0a 07 04 02 01 1a040000 seven bytes
    // follow: precision 4, scale 2, a positive sign and 1050, hence 10.50. In 12 31840000 2c010000
    // there are 33841 days since 1900 and 300 ticks of 1/300 second. In 10 05 e3040000 cf the five
    // bytes are code page 1251 and one letter. Quotes are escaped in attributes but stay as they
    // are in content.
    const Case cases[] = {
        {Tokens(), ""},
        {Tokens(names).element(1).end(), "<a/>"},
        {Tokens(names).element(1).content(longText).end(), "<a>" + toUtf8(longText) + "</a>"},
        {Tokens(names).element(1).content(u"\xD83D\xDE00").end(), "<a>😀</a>"},
        {Tokens(names).element(1).content(u"x<\r\n\"&\">").element(1).end().end(),
         "<a>x&lt;&#x0D;\n\"&amp;\"&gt;<a/></a>"},
        {Tokens(names)
             .name(u"p")
             .name(u"b")
             .qualified(0, 2, 3)
             .element(2)
             .attribute(1)
             .content(u"1\t\"")
             .attribute(2)
             .endAttributes()
             .end()
             .content(u"tail"),
         "<p:b a=\"1&#x09;&quot;\" p:b=\"\"/>tail"},
        {Tokens(names).raw("f3 01 6300 f4 01 02 68006900 ea 02 ffff").element(1).raw("f2 01 3c00 f1").end(),
         "<!--c--><?a hi?><a>&lt;</a>"},
        {Tokens(names).element(1).raw("02 ffffffff").end(), "<a>-1</a>"},
        {Tokens(names).element(1).raw("0a 07 04 02 01 1a040000").end(), "<a>10.50</a>"},
        {Tokens(names).element(1).raw("12 31840000 2c010000").end(), "<a>1992-08-27T00:00:01.000</a>"},
        {Tokens(names).element(1).raw("0f 04 00ff1041").end(), "<a>AP8QQQ==</a>"},
        {Tokens(names).element(1).raw("10 05 e3040000 cf").end(), "<a>П</a>"},
        // A namespace is declared by an attribute that has only a prefix.
        {Tokens(names)
             .name(u"xmlns:p1")
             .qualified(0, 2, 0)
             .element(1)
             .attribute(2)
             .content(u"urn:x")
             .endAttributes()
             .end(),
         "<a xmlns:p1=\"urn:x\"/>"},
        {Tokens().raw("fe 01 3100 fd 01 7500 00 fc 01 6100 fb 01 6200").name(u"a").raw("f4 01 00"), "<?a?>"},
        // Names are forgotten, and a nested value has its own.
        {Tokens(names).element(1).raw("e9").name(u"b").qualified(0, 0, 1).element(1).end().end(), "<a><b/></a>"},
        {Tokens(names).raw("ec dfff01b004").name(u"b").qualified(0, 0, 1).element(1).end().raw("eb").element(1).end(),
         "<b/><a/>"},
    };
    for (const Case& one : cases) {
        const std::string& bytes = one.tokens.bytes();
        // Single bytes split counts, numbers and surrogate pairs; seven at a time also put the end
        // of one token and the start of the next into the same piece.
        for (const std::size_t pieceSize : {bytes.size(), std::size_t{1}, std::size_t{7}}) {
            EXPECT_EQ(textOf(bytes, pieceSize), one.text) << "by " << pieceSize;
        }
    }
}

TEST(BinaryXml, TypedValuesHaveTheTextsOfTheirSchema) {
    // Decimals under 87 lose their trailing zeros, unlike those under 0a: 1180000000000 with scale
    // 10 is 118. The value under 81 is 277205000, four times the 69301250 milliseconds that make
    // 19:15:01.25. Moments with an offset are stored in UTC: under 7b, one second past midnight
    // and 60 minutes are shown as 01:00:01+01:00.
    const std::pair<const char*, std::string> cases[] = {
        {"ea 05 0000010000 87 13 26 0a 01 00187bbd12010000 0000000000000000", "118"},
        {"87 13 26 0a 00 00d6117e03000000 0000000000000000", "-1.5"},
        {"87 13 26 0a 01 0000000000000000 0000000000000000", "0"},
        {"86 01", "true"},
        {"88 ff", "-1"},
        {"8b ffffffffffffffff", "18446744073709551615"},
        {"04 9a9999999999b93f", "0.1"},
        {"03 000080ff", "-INF"},
        {"84 02 00ff", "00FF"},
        {"8c 01", "a"},
        {"10 06 b0040000 3604", "ж"},
        {"81 08d0851000000000", "19:15:01.25Z"},
        {"82 220cd143dc7d0500", "2024-05-05T19:15:01Z"},
        {"83 81537c3f07000000", "2024-05-05+02:00"},
        {"7f 010000", "0001-01-02"},
        {"7d 03 dc050000 5b950a", "00:00:01.5"},
        {"7e 00 010000 010000", "0001-01-02T00:00:01"},
        {"7b 00 010000 010000 3c00", "0001-01-02T01:00:01+01:00"},
        {"7c 00 000000 010000 0000", "0001-01-02Z"},
        {"02 01000000 02 02000000", "1 2"},  // a list
    };
    for (const auto& [hex, text] : cases) {
        // bytes() refers into the temporary Tokens, which is gone after this statement, so the
        // result has to be a copy.
        const std::string bytes = Tokens().name(u"a").qualified(0, 0, 1).element(1).raw(hex).end().bytes();
        EXPECT_EQ(textOf(bytes, bytes.size()), "<a>" + text + "</a>");
        EXPECT_EQ(textOf(bytes, 1), "<a>" + text + "</a>");
    }
}

/// Three bytes are an element, however long its name is.
TEST(BinaryXml, NamesDoNotMakeAFewPagesStandForGigabytes) {
    // With a name of 90 letters an element is 93 characters, and 6191 bytes become 186000. With
    // 4000 letters, 14012 bytes would become 8006000.
    const auto elements = [](std::size_t nameLength) {
        Tokens tokens;
        tokens.name(std::u16string(nameLength, u'a')).qualified(0, 0, 1);
        for (int count = 0; count < 2000; ++count) {
            tokens.element(1).end();
        }
        return tokens.bytes();
    };
    const std::string usual = elements(90);
    EXPECT_EQ(textOf(usual, usual.size()).size(), 2000u * 93);
    EXPECT_EQ(textOf(usual, 1), textOf(usual, usual.size()));
    EXPECT_EQ(textOf(elements(4000), 8000), "broken");
}

TEST(BinaryXml, WhatMakesNoSenseIsRefused) {
    Tokens names;
    names.name(u"a").qualified(0, 0, 1);
    const std::string whole = Tokens(names).element(1).content(u"text").end().bytes();
    // The leading bytes end at 5, the name at 9 and the qualified name at 13; cuts there leave
    // complete definitions without content.
    for (std::size_t size = 0; size < whole.size(); ++size) {
        // Between the definitions the value is whole, only empty.
        const std::string text = textOf(std::string_view(whole).substr(0, size), whole.size());
        EXPECT_TRUE(text == "broken" || text.empty()) << size;
    }
    // The long name is refused although no element uses it. The last count is complete, unlike the
    // one before it, but its five groups of seven set bits make 34359738367 units.
    const Tokens cases[] = {
        Tokens(names).element(2).end(),                    // no such name
        Tokens(names).qualified(0, 0, 9),                  //
        Tokens(names).end(),                               // nothing to end
        Tokens(names).attribute(1).endAttributes(),        // of nothing
        Tokens(names).element(1).attribute(1).element(1),  //
        Tokens().name(std::u16string(9000, u'a')),         // no name is as long
        Tokens(names).element(1).attribute(1).content(u"x").attribute(1).content(u"y").endAttributes().end(),
        Tokens(names).element(1).content(u"a\x01").end(),     // what damage leaves, and no xml has
        Tokens(names).element(1).content(u"a\xFFFF").end(),   //
        Tokens(names).element(1).content(u"a\xD83D-").end(),  //
        Tokens().name(u"a b").qualified(0, 0, 1).element(1).end(),
        Tokens().name(u"1").qualified(0, 0, 1).element(1).end(),
        Tokens().token(0xF3).text(u"a--b"),        // a comment
        Tokens(names).raw("dd"),                   // unknown
        Tokens(names).raw("11 ffffffffffffffff"),  // a count without end
        Tokens(names).raw("11 ffffffff7f 00"),     // more than there is
    };
    for (const Tokens& tokens : cases) {
        EXPECT_EQ(textOf(tokens.bytes(), 1000), "broken");
    }
    // Text that is xml already, without the leading bytes, is not passed through.
    EXPECT_EQ(textOf("<a/>  ", 1000), "broken");
}
