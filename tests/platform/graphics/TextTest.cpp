/*
 * Checks that text is measured, placed and painted alike, in several scripts and both reading
 * orders. The fixture selects one font on a large white canvas; the tests then compare widths from
 * WidthOf with the pixels found by Painted() or with the rectangles that DrawText gives back.
 * Expected values are derived from measurements wherever possible, so they hold for whatever font
 * stands in for the one asked for. Tests that change the font or the screen resolution put it back
 * at the end.
 */
#include <set>

#include "platform/base/text/Ampersands.h"
#include "platform/base/text/HostText.h"
#include "platform/graphics/text/TextPlaces.h"
#include "tests/platform/graphics/Canvas.h"

namespace {

// Holds a font that stays selected for the whole test, and helpers to measure text and to find
// what was painted. Setting up has an order: Reset comes first, then the font and the transparent
// background are put into the context, and only then can the line height be read.
class TextTest : public Canvas {
protected:
    // The width in pixels that the tests of wrapping and shortening build their rectangles on.
    static constexpr int kBox = 120;

    TextTest() {
        Reset(400, 200);
        font = CreateFont(-12, 0, 0, 0, FW_NORMAL, FALSE, FALSE, FALSE, DEFAULT_CHARSET, 0, 0, 0, 0, u"Tahoma");
        SelectObject(dc, font);
        SetBkMode(dc, TRANSPARENT);
        TEXTMETRIC metrics{};
        GetTextMetrics(dc, &metrics);
        lineHeight = metrics.tmHeight;
    }
    ~TextTest() override {
        // Selects the font out while the context still exists, since the base class is destroyed
        // later, so the font is unused when it is deleted.
        SelectObject(dc, GetStockObject(SYSTEM_FONT));
        DeleteObject(font);
    }

    // The length is passed along, so the text needs no closing zero. Arrays of characters are
    // measured up to their first zero.
    int WidthOf(std::u16string_view text) {
        SIZE size{};
        GetTextExtentPoint32(dc, text.data(), static_cast<int>(text.size()), &size);
        return size.cx;
    }

    /// The rectangle round everything that is not white.
    RECT Painted() const {
        // Starts inside out, and stays so when nothing is painted: left and top are then the
        // surface's size, right and bottom 0. Right and bottom lie one past the last coloured
        // pixel.
        RECT bounds{surface->Width(), surface->Height(), 0, 0};
        for (int y = 0; y < surface->Height(); ++y) {
            for (int x = 0; x < surface->Width(); ++x) {
                if (surface->Row(y)[x] != 0xFFFFFFFF) {
                    bounds = {std::min<LONG>(bounds.left, x), std::min<LONG>(bounds.top, y),
                              std::max<LONG>(bounds.right, x + 1), std::max<LONG>(bounds.bottom, y + 1)};
                }
            }
        }
        return bounds;
    }

    HFONT font;
    int lineHeight = 0;
};

TEST_F(TextTest, ChineseJapaneseAndKoreanAreNotBoxes) {
    std::set<std::vector<DWORD>> pictures;
    const std::u16string_view signs = u"東京汉かカ한글";
    for (const char16_t sign : signs) {
        Clear();
        TextOut(dc, 2, 2, &sign, 1);
        pictures.insert(Pixels());
    }
    // A missing sign would be drawn as the same box as another missing one, and the set would hold
    // fewer pictures than there are signs.
    EXPECT_EQ(pictures.size(), signs.size());
}

TEST_F(TextTest, MeasuredAndPaintedTextAgree) {
    const std::u16string_view texts[] = {u"office fluffy AVATAR",     u"WWWWiiii|",
                                         u"C:\\Temp\\master.bak",     u"\u4e2d\u6587 mixed",
                                         u"\u05e9\u05dc\u05d5\u05dd", u"\U0001F600 pair"};
    for (const std::u16string_view text : texts) {
        const int width = WidthOf(text);
        std::vector<int> parts(text.size());
        SIZE size{};
        int fitting = 0;
        // The room offered is exactly the text's width, so each character must fit. The parts are
        // running widths from the start; they may repeat, as for the two halves of a surrogate
        // pair, but never shrink.
        GetTextExtentExPoint(dc, text.data(), static_cast<int>(text.size()), width, &fitting, parts.data(), &size);
        EXPECT_EQ(size.cx, width);
        EXPECT_EQ(fitting, static_cast<int>(text.size()));
        EXPECT_EQ(parts.back(), width);
        EXPECT_TRUE(std::is_sorted(parts.begin(), parts.end()));

        // The opaque background is exactly as wide as the measure says.
        Clear();
        SetBkMode(dc, OPAQUE);
        SetBkColor(dc, RGB(255, 0, 0));
        TextOut(dc, 10, 10, text.data(), static_cast<int>(text.size()));
        SetBkMode(dc, TRANSPARENT);
        // Row 10 is the top row of the text's background. Counting pure red there relies on no
        // letter reaching up that far.
        const DWORD* row = surface->Row(10);
        EXPECT_EQ(std::count(row, row + surface->Width(), 0xFFFF0000), width);
    }
}

/// Only signs that are painted as one share a place; all together they fill the line.
TEST_F(TextTest, EachCharacterHasAPlaceOfItsOwn) {
    const std::u16string_view accented = u"ae\u0301xy";
    // Each place is a pair of left and right edge. The accent at index 2 belongs to the e at index
    // 1, while the x at index 3 stands apart.
    const auto places = GetTextPlaces(dc, accented, 0).characters;
    EXPECT_EQ(places[2], places[1]) << "an accent and its letter";
    EXPECT_NE(places[3], places[1]);

    for (const std::u16string_view text :
         {accented, std::u16string_view(u"السلام  "), std::u16string_view(u"abc שָׁלוֹם 12, לא (x)"),
          std::u16string_view(u"สวัสดี 😀 שלום."), std::u16string_view(u"-עולם é"), std::u16string_view(u"नमस्ते")}) {
        for (const UINT order : {UINT{0}, UINT{ETO_RTLREADING}}) {
            const auto found = GetTextPlaces(dc, text, order);
            // Characters read from right to left do not come in the order of their places. The set
            // sorts them from left to right and drops the shared ones, so each left edge has to
            // meet the right edge before it.
            const std::set<std::pair<int, int>> sorted(found.characters.begin(), found.characters.end());
            int end = 0;
            for (const auto& [left, right] : sorted) {
                EXPECT_EQ(left, end) << testing::PrintToString(text);
                end = right;
            }
            EXPECT_NEAR(end, WidthOf(text), 1);
            // There is one caret more than there are characters, for the position after the last
            // one.
            for (std::size_t i = 0; i <= text.size(); ++i) {
                EXPECT_EQ(GetCaretPlace(dc, text, i, order), found.carets[i]);
            }
        }
    }
    // Found in parts, since the way from the start of a long text to each of its characters is long.
    std::u16string longer;
    while (longer.size() < 1000) {
        longer += u"one שתיים 3, ";
    }
    const auto parts = GetTextPlaces(dc, longer, 0);
    const int word = WidthOf(u"one שתיים 3, ");
    // The repeated piece has 13 characters, so the character 13 places earlier is the same one in
    // the piece before, exactly one piece's width to the left.
    for (std::size_t i = 13; i < longer.size(); ++i) {
        EXPECT_EQ(parts.characters[i].first, parts.characters[i - 13].first + word) << i;
    }
}

TEST_F(TextTest, AControlCharacterIsAsWideAsABlankInAnyScript) {
    for (const std::u16string_view letter : {u"a", u"\u05d0"}) {
        const std::u16string text(letter);
        for (const char16_t control : {u'\t', u'\n', u'\u2028', u'\u2029', u'\uFFFC'}) {
            // Measured between two letters, so that the control character cannot change how its
            // neighbours are laid out either.
            EXPECT_EQ(WidthOf(text + control + text), WidthOf(text + u' ' + text)) << static_cast<int>(control);
        }
    }
}

TEST_F(TextTest, TheLetterAfterAnAmpersandIsMarkedInEitherReadingOrder) {
    for (const UINT order : std::initializer_list<UINT>{0, DT_RTLREADING}) {
        Clear();
        RECT rect{10, 10, 200, 60};
        // DT_PREFIXONLY paints just the line under the marked letter, so the painted bounds are
        // those of the mark.
        DrawText(dc, u"&ab:", -1, &rect, DT_SINGLELINE | DT_PREFIXONLY | order);
        // Read from right to left, the colon moves to the left of the letters and pushes the a
        // along by its own width.
        const int left = 10 + (order ? WidthOf(u":") : 0);
        EXPECT_NEAR(Painted().left, left, 1);
        EXPECT_NEAR(Painted().right, left + WidthOf(u"a"), 1);
    }
}

TEST_F(TextTest, ALabelIsDrawnAsItIsRead) {
    for (const CString label : {u"A && &B", u"&A &B", u"&&&C", u"R&&D", u"A&", u"A&&&"}) {
        RECT rect{};
        DrawText(dc, label, -1, &rect, DT_SINGLELINE | DT_CALCRECT);
        // The rectangle starts at 0, so its right edge is the width DrawText came to. R&&D must
        // measure like R&D, and WithoutMnemonics has to agree with DrawText on the odd cases too.
        EXPECT_EQ(rect.right, WidthOf(WithoutMnemonics(label).View())) << ToUtf8(label);
    }
}

TEST_F(TextTest, AMirroredWindowReadsHebrewFromTheRightAndEnglishFromTheLeft) {
    SetLayout(dc, LAYOUT_RTL);
    const auto paint = [this](LPCTSTR text, UINT order) {
        Clear();
        RECT rect{10, 10, 200, 60};
        DrawText(dc, text, -1, &rect, DT_SINGLELINE | order);
        return Pixels();
    };
    // The digit and the colon have no direction of their own; the letters after them decide.
    // Hebrew thus gives the same picture with or without the flag, while for English the flag
    // still makes a difference.
    EXPECT_EQ(paint(u"1: שלום.", 0), paint(u"1: שלום.", DT_RTLREADING));
    EXPECT_NE(paint(u"1: Hello.", 0), paint(u"1: Hello.", DT_RTLREADING));
}

TEST_F(TextTest, MixesItsColourWithWhateverIsBelow) {
    constexpr std::u16string_view kText = u"iW|m.gj%";
    const auto paint = [&](COLORREF color) {
        SetTextColor(dc, color);
        TextOut(dc, 3, 3, kText.data(), static_cast<int>(kText.size()));
        return Pixels();
    };
    const RECT all = surface->Bounds();
    FillRect(dc, &all, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    // White text on black leaves in each channel just how much of the pixel the letter covers,
    // from 0 to 255.
    const std::vector<DWORD> coverage = paint(RGB(255, 255, 255));

    constexpr DWORD kInk = 0xFF1E5AC8;
    std::vector<DWORD> expected;
    std::set<DWORD> strengths;
    for (std::size_t i = 0; i < coverage.size(); ++i) {
        // The multiplication scatters the bits of the index, so neighbouring pixels get unlike
        // grounds and a mix with the wrong pixel is noticed.
        const DWORD ground = 0xFF000000 | static_cast<DWORD>(i * 2654435761u) >> 8;
        // The index runs on past the first row, which counts on the rows lying one after another
        // without a gap.
        surface->Row(0)[i] = ground;
        const DWORD covered = coverage[i] & 0xFF;
        DWORD mixed = 0xFF000000;
        for (const int shift : {0, 8, 16}) {
            // A weighted mean for each channel; adding 127 before dividing rounds to the nearest.
            // Ink 200 at coverage 128 on ground 100 gives (25600 + 12700 + 127) / 255 = 150.
            // Coverage 0 keeps the ground, 255 gives the plain ink.
            const DWORD sum = (kInk >> shift & 0xFF) * covered + (ground >> shift & 0xFF) * (255 - covered);
            mixed |= (sum + 127) / 255 << shift;
        }
        expected.push_back(mixed);
        strengths.insert(covered);
    }
    EXPECT_GT(strengths.size(), 20u) << "letters have soft edges";
    EXPECT_EQ(paint(RGB(0x1E, 0x5A, 0xC8)), expected);
}

TEST_F(TextTest, AlignsToItsReferencePoint) {
    struct Case {
        UINT align;
        int left;
        int top;
    };
    const int width = WidthOf(u"HH");
    const int height = lineHeight;
    const Case cases[] = {{TA_LEFT | TA_TOP, 100, 50},
                          {TA_RIGHT | TA_BOTTOM, 100 - width, 50 - height},
                          {TA_CENTER | TA_TOP, 100 - width / 2, 50}};
    // The opaque background fills the whole text box, so the painted bounds are its edges and not
    // those of the letters.
    SetBkMode(dc, OPAQUE);
    SetBkColor(dc, RGB(255, 0, 0));
    for (const Case& test : cases) {
        Clear();
        SetTextAlign(dc, test.align);
        TextOut(dc, 100, 50, u"HH", 2);
        EXPECT_EQ(Painted().left, test.left);
        EXPECT_EQ(Painted().top, test.top);
    }
    SetTextAlign(dc, TA_UPDATECP);
    MoveToEx(dc, 30, 5, nullptr);
    // With TA_UPDATECP the text starts at the current position, the given (0, 0) is ignored, and
    // the position moves on by the text's width.
    TextOut(dc, 0, 0, u"HH", 2);
    POINT position{};
    GetCurrentPositionEx(dc, &position);
    EXPECT_EQ(position.x, 30 + width);
}

TEST_F(TextTest, DrawTextMeasuresLinesAndWords) {
    struct Case {
        const char* name;
        const char16_t* text;
        UINT format;
        int lines;
        // The line whose width the measured rectangle must take on, as it is shown: without
        // prefixes and without the blank at which it was wrapped.
        std::u16string_view widest;
    };
    const Case cases[] = {
        {"one line", u"Hello", DT_LEFT, 1, u"Hello"},
        {"all line ends", u"a\r\nb\nccc\rd", DT_LEFT, 4, u"ccc"},
        {"line ends do not break a single line", u"a\rb", DT_SINGLELINE, 1, u"a b"},
        {"a prefix takes no room", u"&File && Co", DT_SINGLELINE, 1, u"File & Co"},
        {"but does when it is plain text", u"&File", DT_SINGLELINE | DT_NOPREFIX, 1, u"&File"},
        {"words wrap at blanks", u"several words in a row, wrapped", DT_WORDBREAK, 2, u"several words in a row,"},
        {"a long word stays whole", u"An_unusually_long_word_without_blanks", DT_WORDBREAK, 1,
         u"An_unusually_long_word_without_blanks"},
    };
    for (const Case& test : cases) {
        // The rectangle is 126 wide and has no height, so right and bottom must both come from
        // measuring.
        RECT rect{5, 7, 5 + kBox + 6, 7};
        const int height = DrawText(dc, test.text, -1, &rect, test.format | DT_CALCRECT);
        EXPECT_EQ(height, test.lines * lineHeight) << test.name;
        EXPECT_EQ(rect.bottom, 7 + height) << test.name;
        EXPECT_EQ(rect.right - rect.left, WidthOf(test.widest)) << test.name;
    }
    EXPECT_EQ(CountOf(0xFFFFFFFF), surface->Width() * surface->Height()) << "measuring paints nothing";
}

TEST_F(TextTest, DrawTextStaysInItsRectangle) {
    RECT rect{50, 50, 90, 58};
    DrawText(dc, u"A long text in a small box", -1, &rect, DT_SINGLELINE | DT_VCENTER);
    const RECT painted = Painted();
    // The box is 8 rows high, less than the 12 pixel font needs. Centred text would stick out
    // above and below, so only clipping can keep it inside.
    EXPECT_TRUE(painted.left >= 50 && painted.top >= 50 && painted.right <= 90 && painted.bottom <= 58);
    DrawText(dc, u"A long text in a small box", -1, &rect, DT_SINGLELINE | DT_VCENTER | DT_NOCLIP);
    EXPECT_GT(Painted().right, 90);
}

TEST_F(TextTest, ShortensTextsAndTellsWhatIsShown) {
    char16_t sentence[80] = u"This text is far too long for its box";
    RECT narrow{0, 0, kBox, 20};
    DrawTextEx(dc, sentence, -1, &narrow, DT_END_ELLIPSIS | DT_MODIFYSTRING | DT_SINGLELINE, nullptr);
    EXPECT_TRUE(std::u16string_view(sentence).starts_with(u"This text") &&
                std::u16string_view(sentence).ends_with(u"..."));
    EXPECT_LE(WidthOf(sentence), kBox);
    // If the width of a W or more were left over, another letter would have fitted.
    EXPECT_GT(WidthOf(sentence), kBox - WidthOf(u"W")) << "no more is cut than needed";

    char16_t nothing[8] = u"";
    // The right edge lies left of the left edge. Even with less than no room, an empty text must
    // stay empty.
    RECT noRoom{20, 0, 15, 20};
    DrawTextEx(dc, nothing, -1, &noRoom, DT_END_ELLIPSIS | DT_MODIFYSTRING | DT_SINGLELINE, nullptr);
    EXPECT_EQ(std::u16string_view(nothing), u"") << "dots for a text that has no letters";

    char16_t text[80] = u"C:\\Users\\Somebody\\Documents\\Backups\\master.bak";
    RECT rect{0, 0, kBox, 20};
    DrawTextEx(dc, text, -1, &rect, DT_PATH_ELLIPSIS | DT_MODIFYSTRING | DT_SINGLELINE | DT_NOPREFIX, nullptr);
    const std::u16string_view shown(text);
    // A path is cut in the middle: its beginning and the whole file name remain.
    EXPECT_TRUE(shown.starts_with(u"C:\\") && shown.ends_with(u"...\\master.bak"));
    EXPECT_LE(WidthOf(shown), kBox);
}

TEST_F(TextTest, TurnedTextRunsUpwardsFromItsCorner) {
    // Angles count in tenths of a degree, so 900 is a quarter turn.
    const HFONT turned =
        CreateFont(-12, 0, 900, 900, FW_NORMAL, FALSE, FALSE, FALSE, DEFAULT_CHARSET, 0, 0, 0, 0, u"Tahoma");
    TextOut(dc, 100, 100, u"HHHH", 4);
    const RECT flat = Painted();
    Clear();
    SelectObject(dc, turned);
    RECT rect{100, 100, 120, 20};
    DrawText(dc, u"HHHH", -1, &rect, DT_LEFT | DT_TOP);
    const RECT upright = Painted();
    EXPECT_EQ(upright.right - upright.left, flat.bottom - flat.top);
    EXPECT_EQ(upright.bottom - upright.top, flat.right - flat.left);
    // The gap between the start and the first ink, which lay to the right, now lies upwards. If
    // the flat text begins at 101, the turned one ends at 99.
    EXPECT_EQ(upright.bottom, 100 - (flat.left - 100));
    SelectObject(dc, font);
    DeleteObject(turned);
}

TEST_F(TextTest, FontsKeepTheirDescriptionAndFollowTheHeight) {
    for (const int height : {-24, 24}) {
        const HFONT other =
            CreateFont(height, 0, 0, 0, FW_BOLD, FALSE, TRUE, FALSE, DEFAULT_CHARSET, 0, 0, 0, 0, u"Arial");
        SelectObject(dc, other);
        TEXTMETRIC metrics{};
        GetTextMetrics(dc, &metrics);
        // Ascent and descent are rounded each by itself.
        EXPECT_NEAR(height < 0 ? metrics.tmHeight - metrics.tmInternalLeading : metrics.tmHeight, 24, 1);
        LOGFONT description{};
        GetObject(other, sizeof(description), &description);
        EXPECT_EQ(description.lfHeight, height);
        EXPECT_EQ(description.lfWeight, FW_BOLD);
        EXPECT_EQ(std::u16string_view(description.lfFaceName), u"Arial");
        // The fixture's font goes back into the context first, so the other one can be deleted and
        // the destructor finds the state it expects.
        SelectObject(dc, font);
        DeleteObject(other);
    }
}

TEST_F(TextTest, SystemFontsGrowWithTheResolution) {
    // Asks for the stock font anew each time, so the description read is the one for the current
    // resolution.
    const auto heightOf = [this] {
        LOGFONT description{};
        GetObject(GetStockObject(DEFAULT_GUI_FONT), sizeof(description), &description);
        return description.lfHeight;
    };
    EXPECT_EQ(heightOf(), -11);
    SetScreenResolution(192);
    EXPECT_EQ(GetDeviceCaps(dc, LOGPIXELSX), 192);
    // Not -22: the height is worked out from the resolution again, not doubled from the rounded
    // value. For example 10.67 rounds to 11, but twice that, 21.33, rounds to 21.
    EXPECT_EQ(heightOf(), -21);
    // Other tests count on 96, such as the -11 expected at the start of this one.
    SetScreenResolution(96);
}

}  // namespace
