/*
 * Checks the string class, number reading, mnemonic labels and conversion to and from UTF-8.
 * Expected texts are mostly literals, and formatted results are compared as UTF-8 through one
 * helper. Many cases probe what happens at the edges: texts that share storage or are their own
 * argument, positions out of range, missing arguments, numbers too large and broken encodings. The
 * locale test also needs the localedef tool, and runs its check in a separate process.
 */
#include "platform/base/text/String.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <thread>
#include <unordered_set>

#include "platform/base/text/Ampersands.h"
#include "platform/base/text/Characters.h"
#include "platform/base/text/HostText.h"
#include "platform/base/text/NumberText.h"
#include "tests/platform/base/TemporaryFolder.h"
#include "tests/support/Command.h"

// Lets GoogleTest show the text in failure messages. It is found by argument-dependent lookup and
// so must stay in the namespace of CString.
void PrintTo(const CString& text, std::ostream* out) {
    *out << '"' << ToUtf8(text) << '"';
}

namespace {

template <class... Values>
std::string Formatted(LPCWSTR format, const Values&... values) {
    CString text;
    text.Format(format, values...);
    return ToUtf8(text);
}

}  // namespace

TEST(String, CopiesShareUntilOneIsWrittenTo) {
    const CString original(u"text");
    CString copy = original;
    // Equal addresses show that copying did not duplicate the characters.
    EXPECT_EQ(copy.GetString(), original.GetString());
    copy += u'!';
    EXPECT_EQ(original, u"text");
    EXPECT_EQ(copy, u"text!");
    LPWSTR buffer = copy.GetBuffer(100);
    const CString before = original;
    // Copies seven letters and the closing zero. ReleaseBuffer is given no length and needs that
    // zero to find the new end.
    std::copy_n(u"written", 8, buffer);
    copy.ReleaseBuffer();
    EXPECT_EQ(copy, u"written");
    EXPECT_EQ(before, u"text");
}

TEST(String, ChangesMayUseTheTextItself) {
    CString text(u"abc");
    // Leaves room for the changes that follow, so they can happen in place while their argument
    // points into the same buffer.
    text.Preallocate(100);
    text += text;
    text += text.GetString() + 4;
    EXPECT_EQ(text, u"abcabcbc");
    // The argument is the final "bc" of the text being shifted: "a" + "bc" + "bcabcbc".
    text.Insert(1, text.GetString() + 6);
    EXPECT_EQ(text, u"abcbcabcbc");
    text = text.GetString() + 8;
    EXPECT_EQ(text, u"bc");
    text.Format(u"<%s|%s>", text, text.GetString() + 1);
    EXPECT_EQ(text, u"<bc|c>");
    // Both the text and the replacement are the same object. Only the two original "c" are
    // replaced; those that arrive with the replacement are not searched again.
    text.Replace(u"c", text);
    EXPECT_EQ(text, u"<b<bc|c>|<bc|c>>");
}

TEST(String, TakesPositionsOutsideTheTextToItsEnds) {
    const CString text(u"0123456789");
    // The start moves to 0 but the count stays 2, so the result is "01" and not empty.
    EXPECT_EQ(text.Mid(-3, 2), u"01");
    EXPECT_EQ(text.Mid(8, 100), u"89");
    EXPECT_EQ(text.Mid(11), u"");
    EXPECT_EQ(text.Left(-1), u"");
    EXPECT_EQ(text.Right(3), u"789");
    EXPECT_EQ(text.Right(99), text);
    EXPECT_EQ(text.Find(u"5", 11), -1);
    // Searching does not move a bad start into the text as Mid does; it finds nothing.
    EXPECT_EQ(text.Find(u'5', -1), -1);
    EXPECT_EQ(text.Find(u"9", 9), 9);
    CString changed = text;
    // Delete and Insert return the new length. Deleting stops at the end, inserting past it
    // appends, and SetAt past it changes nothing.
    EXPECT_EQ(changed.Delete(8, 100), 8);
    EXPECT_EQ(changed.Insert(100, u"!"), 9);
    changed.SetAt(20, u'x');
    EXPECT_EQ(changed, u"01234567!");
}

TEST(String, TrimsReplacesAndRemoves) {
    CString text(u" \t a--b--\r\n");
    EXPECT_EQ(text.Trim(), u"a--b--");
    EXPECT_EQ(text.Replace(u"--", u"-"), 2);
    EXPECT_EQ(text, u"a-b-");
    EXPECT_EQ(text.Remove(u'-'), 2);
    EXPECT_EQ(text, u"ab");
    // An empty search text matches nowhere, instead of between all characters.
    EXPECT_EQ(text.Replace(u"", u"x"), 0);
    EXPECT_EQ(CString(u"xxyx").Trim(u'x'), u"y");
    // The argument is a set of characters, not a suffix: ";" goes, then "b", and "." stops it.
    EXPECT_EQ(CString(u"a.b;").TrimRight(u";b"), u"a.");
    EXPECT_EQ(CString(u"xxx").Trim(u"x"), u"");
    // "ß" has no capital of a single unit in the usual mapping and stays, so the length does not
    // change.
    EXPECT_EQ(CString(u"größe").MakeUpper(), u"GRÖßE");
    EXPECT_EQ(CString(u"ÄÖ").MakeLower(), u"äö");
}

TEST(String, TokensSkipEmptyPieces) {
    const CString text(u";;one;;two;");
    std::vector<CString> pieces;
    int position = 0;
    // The end is told by position -1 and not by an empty piece. The last separator therefore
    // yields no third piece.
    for (CString piece = text.Tokenize(u";", position); position != -1; piece = text.Tokenize(u";", position)) {
        pieces.push_back(piece);
    }
    EXPECT_EQ(pieces, (std::vector<CString>{u"one", u"two"}));
    position = 0;
    // Without separators the whole text is one piece, and the call after it reports the end.
    EXPECT_EQ(text.Tokenize(u"", position), text);
    text.Tokenize(u"", position);
    EXPECT_EQ(position, -1);
}

TEST(String, ComparesByUnitsWithoutCaseAndAsADictionary) {
    EXPECT_EQ(CString(u"B").Compare(u"a"), -1);
    EXPECT_EQ(CString(u"ÄB").CompareNoCase(u"äb"), 0);
    EXPECT_TRUE(CString(u"a") < CString(u"b") && u"a" == CString(u"a") && CString(u"a") != u"b");
    EXPECT_EQ(CString().Compare(nullptr), 0);
    // Strictly rising, so each pair of neighbours is checked both ways. Case and accents only
    // decide between texts that are otherwise equal: "a" comes before "A", yet "A" before "ab",
    // and "Äpfel" before "Apfelx". Digits compare one by one, which puts "10" before "9".
    const CString sorted[] = {u"",   u"-a",    u"10",     u"9",   u"a",      u"A",
                              u"ab", u"Äpfel", u"Apfelx", u"bar", u"Resumé", u"Жук"};
    for (std::size_t i = 1; i < std::size(sorted); ++i) {
        EXPECT_EQ(sorted[i - 1].Collate(sorted[i]), -1) << i;
        EXPECT_EQ(sorted[i].Collate(sorted[i - 1]), 1) << i;
    }
    EXPECT_EQ(CString(u"resume").Collate(u"résumé"), -1);
    // The last letter outweighs the accents, as e comes before f.
    EXPECT_EQ(CString(u"résumé").Collate(u"Resumf"), -1);
    EXPECT_EQ(CString(u"ABC").CollateNoCase(u"abc"), 0);
    EXPECT_EQ(lstrcmpi(u"Ä", u"ä"), 0);
}

TEST(String, RangesSortByTextToo) {
    // Written in an order of addresses that is not that of the texts.
    std::vector<CString> texts{u"New Menu", u"FileNew", u"EditCopy", u"Zoom"};
    // Appending makes each text write into storage of its own.
    for (CString& text : texts) {
        text += u'.';
    }
    std::ranges::sort(texts);
    EXPECT_EQ(texts, (std::vector<CString>{u"EditCopy.", u"FileNew.", u"New Menu.", u"Zoom."}));
    std::ranges::sort(texts, std::ranges::greater());
    EXPECT_EQ(texts.front(), u"Zoom.");
    EXPECT_EQ(std::ranges::min(texts), u"EditCopy.");
    EXPECT_TRUE(u"A" < texts.back() && texts.back() < u"Zoom");
}

TEST(String, Formats) {
    const DWORD handle = 0xABC;
    EXPECT_EQ(Formatted(u"%s, %d of %u%%", u"Row", -5, 7u), "Row, -5 of 7%");
    // A negative SHORT is widened to int before it is printed, hence eight digits and not four.
    EXPECT_EQ(Formatted(u"%08lx %#X %o %x", handle, 255, 8, static_cast<SHORT>(-1)), "00000abc 0XFF 10 ffffffff");
    EXPECT_EQ(Formatted(u"%I64d %lld %ld", std::numeric_limits<LONGLONG>::min(), 5, LONG{-1}),
              "-9223372036854775808 5 -1");
    // The conversion decides how the 32 bits are read, not the argument's type: -1 as unsigned is
    // 4294967295.
    EXPECT_EQ(Formatted(u"%d %u", static_cast<UINT>(-100), -1), "-100 4294967295");
    EXPECT_EQ(Formatted(u"[%5d|%-5d|%05d|%+d|%.3d]", 42, 42, 42, 42, 7), "[   42|42   |00042|+42|007]");
    // %s takes wide, CString and narrow arguments alike, and the star takes its width 4 from the
    // arguments.
    EXPECT_EQ(Formatted(u"[%5s|%-5s|%.2s|%*s]", u"ab", CString(u"ab"), "xyz", 4, u"r"), "[   ab|ab   |xy|   r]");
    EXPECT_EQ(Formatted(u"%c%c %s", u'Ж', 'a', static_cast<LPCWSTR>(nullptr)), "Жa (null)");
    EXPECT_EQ(Formatted(u"%.2lf %g %.16lf %e", 2.345, 0.5, 0.1, 12345.678), "2.35 0.5 0.1000000000000000 1.234568e+04");
    // 1e300 has 301 digits, so the output must not be limited to a small fixed buffer.
    EXPECT_EQ(Formatted(u"%.0f", 1e300).size(), 301u);
    EXPECT_EQ(Formatted(u"100%"), "100");
    // A conversion without an argument leaves nothing behind, and the text around it stays.
    EXPECT_EQ(Formatted(u"%d and %s"), " and ");
    EXPECT_EQ(Formatted(u"%s", 5), "5") << "a number in the place of a text must not be followed as an address";
    CString text(u"a");
    text.AppendFormat(u"%d", 1);
    EXPECT_EQ(text, u"a1");
}

using StringAbroad = TemporaryFolder;

TEST_F(StringAbroad, NumbersKeepTheirPoint) {
    support::OutputOf({"localedef", "-i", "de_DE", "-f", "UTF-8", Host() / "de_DE.UTF-8"});
    ASSERT_TRUE(exists(Host() / "de_DE.UTF-8")) << "the package locales has what it needs";
    // In a process of its own, since the C library keeps some memory for good once LOCPATH is set.
    const auto print = [&] {
        setenv("LOCPATH", Host().c_str(), 1);
        std::setlocale(LC_ALL, "de_DE.UTF-8");
        // The first number shows that the German locale is really in force; only then does the
        // point in the second prove anything.
        std::fprintf(stderr, "%.1f %s", 1.5, Formatted(u"%.1f", 1.5).c_str());
        _exit(0);
    };
    // The pattern is a regular expression matched against the error output, so the point is
    // escaped.
    EXPECT_EXIT(print(), testing::ExitedWithCode(0), "1,5 1\\.5");
}

TEST(String, NumbersAreReadFromTheStart) {
    EXPECT_EQ(_wtoi(u" \t-42abc"), -42);
    EXPECT_EQ(_wtoi(u"+7"), 7);
    // Only one sign is accepted; the second ends the number before any digit.
    EXPECT_EQ(_wtoi(u"+-7"), 0);
    // Numbers out of range stop at the limit of the type instead of wrapping around.
    EXPECT_EQ(_wtoi(u"99999999999"), std::numeric_limits<int>::max());
    EXPECT_EQ(_wtoi64(u"-99999999999999999999"), std::numeric_limits<LONGLONG>::min());
    EXPECT_EQ(_wtoi(nullptr), 0);
    EXPECT_EQ(_wtof(u"2.5e2 x"), 250);
    EXPECT_EQ(_wtof(u"1,5"), 1);
    EXPECT_EQ(_wtof(u"."), 0);
    EXPECT_EQ(_wtof(u"-1e999"), -std::numeric_limits<double>::infinity());
    EXPECT_EQ(_wtof(u"1e-999"), 0);
}

TEST(String, IsSharedBetweenThreads) {
    const CString shared(u"shared by all");
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        // Each round takes a share of the same text and gives it up by writing, so all four
        // threads work on its sharing at once.
        threads.emplace_back([&] {
            for (int round = 0; round < 20'000; ++round) {
                CString copy = shared;
                copy.SetAt(0, u'S');
            }
        });
    }
    for (std::thread& thread : threads) {
        thread.join();
    }
    EXPECT_EQ(shared, u"shared by all");
}

TEST(Label, HasItsMnemonicBehindASingleAmpersand) {
    // The mark is the index of the ampersand in the raw label: in "Cut && &paste" it is 7, because
    // the pair at 4 and 5 is a literal one. The letter is in upper case, or 0 without a mnemonic.
    // The first single ampersand wins, and one at the very end marks nothing and is not shown.
    const struct {
        CString label;
        int mark;
        WCHAR letter;
        CString read;
    } cases[] = {
        {u"", -1, 0, u""},
        {u"Plain", -1, 0, u"Plain"},
        {u"&öffnen", 0, u'Ö', u"öffnen"},
        {u"Cut && &paste", 7, u'P', u"Cut & paste"},
        {u"&&&c", 2, u'C', u"&c"},
        {u"&a &b", 0, u'A', u"a b"},
        {u"R&&D", -1, 0, u"R&D"},
        {u"A&", -1, 0, u"A"},
        {u"A&&&", -1, 0, u"A&"},
    };
    for (const auto& [label, mark, letter, read] : cases) {
        EXPECT_EQ(FindMnemonic(label), mark) << ToUtf8(label);
        EXPECT_EQ(MnemonicOf(label), letter) << ToUtf8(label);
        EXPECT_EQ(WithoutMnemonics(label), read);
        // Removing the cues must keep the readable text, with literal ampersands still doubled,
        // while no mnemonic is left.
        EXPECT_EQ(WithoutMnemonics(WithoutCues(label)), read);
        EXPECT_EQ(MnemonicOf(WithoutCues(label)), 0) << ToUtf8(label);
        // AsLabel must protect each ampersand, so that reading the label gives the raw text back,
        // even for "A&&&".
        EXPECT_EQ(WithoutMnemonics(AsLabel(label)), label);
    }
}

TEST(HostText, RoundTripsEveryTextEvenHalfPairs) {
    // Includes single halves, a pair in the wrong order that must not be joined, and 0x7FF beside
    // 0x800, where UTF-8 goes from two bytes to three.
    for (const std::u16string_view text :
         {u"", u"plain", u"aé€𝄞", u"\xD834", u"\xDD1E", u"a\xDD1E\xD834z", u"\xFFFD\xFFFF", u"\x7FF\x800"}) {
        EXPECT_EQ(FromUtf8(ToUtf8(text)).View(), text);
    }
    EXPECT_EQ(ToUtf8(std::u16string_view(u"é€𝄞")), "\xC3\xA9\xE2\x82\xAC\xF0\x9D\x84\x9E");
}

TEST(HostText, ReplacesBytesThatAreNoUtf8) {
    const struct {
        std::string_view bytes;
        LPCWSTR text;
    } cases[] = {
        {"a\xFFz", u"a\xFFFDz"},
        {"\xC3", u"\xFFFD"},
        {"\xC0\xAF", u"\xFFFD\xFFFD"},                      // overlong
        {"\xE2\x82", u"\xFFFD\xFFFD"},                      // cut
        {"\xF4\x90\x80\x80", u"\xFFFD\xFFFD\xFFFD\xFFFD"},  // beyond the last character
    };
    // Each bad byte gets a replacement of its own: the cut two-byte sequence gives two marks, not
    // one.
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(FromUtf8(bytes), text);
    }
}
