#include "uilib/controls/edits/MaskPattern.h"

#include <gtest/gtest.h>

#include "platform/base/text/Characters.h"
#include "platform/base/text/HostText.h"

namespace {

CZavuMaskPattern Pattern(LPCTSTR mask, LPCTSTR inputTemplate, WCHAR placeholder) {
    CZavuMaskPattern pattern{mask, inputTemplate, placeholder, {}};
    pattern.allows = [mask = pattern.mask](WCHAR character, int position) {
        const WCHAR kind = position < mask.GetLength() ? mask[position] : u'\0';
        return kind == u'D' ? IsCharDigit(character) : kind == u'+' && CString(u"+- ").Find(character) >= 0;
    };
    return pattern;
}

/// The text with the selection in brackets, or a bar for the caret.
std::string Shown(const CZavuMaskPattern::State& state) {
    CString text = state.value;
    if (state.selection.IsEmpty()) {
        text.Insert(state.selection.start, u'|');
    } else {
        text.Insert(state.selection.end, u'}');
        text.Insert(state.selection.start, u'{');
    }
    return ToUtf8(text);
}

TEST(MaskPatternTest, TakesANumberAsItIsWritten) {
    constexpr int kAll = -1;
    const struct {
        LPCTSTR mask;
        LPCTSTR pattern;
        LPCTSTR before;
        int caret;  ///< or all is selected
        LPCTSTR typed;
        const char* result;
        WCHAR placeholder = u'_';
    } cases[] = {
        {u" DDD  DDD DDDD", u"(___) ___-____", u"(555) 123-4567", kAll, u"(732) 602-0710", "(732) 602-0710|"},
        {u" DDD  DDD DDDD", u"(___) ___-____", u"(555) 123-4567", kAll, u"(7", "(7|__) ___-____"},
        {u" DDD  DDD DDDD", u"(___) ___-____", u"(555) 123-4567", 6, u"602", "(555) 602-|4567"},
        {u" DDD  DDD DDDD", u"(___) ___-____", u"(555) 123-4567", 6, u"6 9", "(555) 623-9|___"},
        {u" DDD  DDD DDDD", u"(___) ___-____", u"", 0, u"732.602.0710", "(732) 602-0710|"},
        {u"DD DD DDDD", u"__.__.____", u"31.12.1999", kAll, u"1/2/1985", "01.02.1985|", u'0'},
        {u"DD DD DDDD", u"__.__.____", u"31.12.1999", 0, u"1.", "11.{12}.1999", u'0'},
        {u"DD DD DDDD", u"__.__.____", u"", 0, u"1.2.", "1_.2_.{____}"},
        {u"DDDD", u"____", u"124", 2, u"3", "123|4"},
        {u"+49 DDDD", u"+49 ____", u"", 0, u"4711", "+49 4711|"},
        {u"+49 DDDD", u"+49 ____", u"", 0, u"+49 4711", "+49 4711|"},
        {u"DD   DD", u"__/20__", u"", 0, u"12/26", "12/2026|"},
        {u"DD   DD", u"__/20__", u"", 0, u"12/2026", "12/2026|"},
        {u"DD DD DDDD", u"__.__.____", u"31.12.1999", 0, u"1.2\b\b", "1|1.__.1999"},
        {u"DDDD", u"____", u"1234", 0,
         u"\x7F\x7F"
         u"5",
         "5|34_", u'_'},
        {u"DDDD", u"____", u"1234", 0,
         u"\x7F\x7F"
         u"56",
         "56|34", u'0'},
        {u" DDD  DDD DDDD", u"(___) ___-____", u"(555) 123-4567", 1,
         u"\x7F\x7F"
         u"7)60207",
         "(75_) 602-07|67"},
        {u"DD +DD", u"__:___", u"", 0, u"12-05", "12:-05|"},
        {u"DD +DD", u"__:___", u"", 0, u"1205", "12: 05|"},
        {u"DD +DD", u"__:___", u"", 0, u"12:05", "12: 05|"},
    };
    for (const auto& each : cases) {
        const CZavuMaskPattern pattern = Pattern(each.mask, each.pattern, each.placeholder);
        const CString before = pattern.Fit(each.before, true).value();
        const CZavuMaskPattern::Range selection = {std::max(each.caret, 0),
                                                   each.caret == kAll ? before.GetLength() : each.caret};
        const CZavuMaskPattern::Result result = pattern.Type({before, selection}, each.typed);
        EXPECT_TRUE(result.fits);
        EXPECT_EQ(Shown(result), each.result) << ToUtf8(CString(each.typed));
        EXPECT_FALSE(pattern.Type({before, selection}, CString(each.typed) + u'x').fits);
    }
}

TEST(MaskPatternTest, ReadsTextsWhoseFreePlacesAreWrittenOtherwise) {
    const CZavuMaskPattern cell = Pattern(u" DDD  DDD DDDD", u"(___) ___-____", u' ');
    const CZavuMaskPattern field = Pattern(u" DDD  DDD DDDD", u"(___) ___-____", u'_');
    const CString stored = cell.Fit(u"(555) 12", true).value();
    EXPECT_EQ(ToUtf8(stored), "(555) 12 -    ");
    const CString shown = field.Fit(stored, true).value();
    EXPECT_EQ(ToUtf8(shown), "(555) 12_-____");
    EXPECT_EQ(cell.Fit(shown, true), stored);
    EXPECT_FALSE(field.Fit(u"(555) 12x", true));
    EXPECT_FALSE(field.Fit(u"555 12", true));
}

}  // namespace
