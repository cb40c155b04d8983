/*
 * These tests edit a text field the way a person would, with a wish choosing at random the text,
 * the place and the way of getting there. A round starts with Begin, which fills a new field and
 * keeps the same words in the member text, and finishes with End, which destroys the window. In
 * between a test picks a range from Words, reaches it with GoTo or Select, changes it by key or by
 * writing, and compares the field with a string worked out from text. Since the helpers take their
 * ranges from that member, a test that makes several changes has to keep it in step with the
 * field.
 */
#include <algorithm>
#include <vector>

#include "platform/controls/edit/EditMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

/// A text field with some words in it, and somebody who wants it changed in one place.
class TextWishes : public ControlTest {
protected:
    void Begin(user::Wish& wish) {
        isMultiLine = wish.Maybe();
        text.clear();
        // There are at least two words, and a separator is added only between them, so the text
        // neither begins nor ends with one.
        for (int words = wish.Number(2, isMultiLine ? 25 : 6); words > 0; --words) {
            text += NewWord(wish);
            if (words > 1) {
                // A line break comes only into a field with several lines. A comma follows its
                // word directly, with the blank behind it, which matters wherever the end of a
                // line is worked out.
                text += isMultiLine && wish.Maybe(8) ? u"\r\n" : wish.Maybe(10) ? u", " : u" ";
            }
        }
        Make(u"Edit", isMultiLine ? ES_MULTILINE | ES_AUTOVSCROLL : ES_AUTOHSCROLL, 150, text.c_str());
        ::SetWindowLong(control, GWL_EXSTYLE, static_cast<LONG>(wish.ExStyle()));
        ::MoveWindow(control, 0, 0, wish.Number(90, 390), isMultiLine ? 290 : 25, FALSE);
        Send(WM_SIZE);
        wish.Note(isMultiLine ? "sees lines" : "sees a line", CString(text));
    }
    void End() { ::DestroyWindow(control); }

    static std::u16string NewWord(user::Wish& wish) {
        const bool isHebrew = wish.Who().readsFromRight;
        const std::u16string_view letters = isHebrew ? u"אבגדהוזחטיכלמנסעפצקרשת" : u"abcdeghiklmnoprstuvwz0123456789";
        std::u16string word;
        for (int count = wish.Number(1, 9); count > 0; --count) {
            word += wish.Pick(letters);
        }
        // The emoji takes two UTF-16 units, so a word of three letters then has size 5. It can
        // stand only at the end of a word, and places and caret indexes count units, not signs.
        return wish.Maybe(20) ? word + u"😀" : word;
    }
    // Half open: end is the place just behind the last unit, so it serves as a caret place too.
    struct Range {
        std::size_t start;
        std::size_t end;
    };
    // Finds the words in the member text, not in the field. In "ab, cd" it gives {0, 2} and {4,
    // 6}; the search from 6 then finds nothing and ends the loop.
    std::vector<Range> Words() const {
        constexpr std::u16string_view kBetween = u" ,\r\n";
        std::vector<Range> words;
        for (std::size_t start = 0; (start = text.find_first_not_of(kBetween, start)) != text.npos;) {
            // Behind the last word no separator is found. The result is then npos, the largest
            // value, and the minimum turns it into the size of the text.
            const std::size_t end = std::min(text.find_first_of(kBetween, start), text.size());
            words.push_back({start, end});
            start = end;
        }
        return words;
    }
    std::u16string Part(Range range) const { return text.substr(range.start, range.end - range.start); }
    // The coordinates are read as signed halves, so a place scrolled out to the left or above
    // stays negative. The 6 leads from the top of the line into it, where a click hits it.
    CPoint PlaceOf(std::size_t place) const {
        const LRESULT found = Send(EM_POSFROMCHAR, place);
        return {GET_X_LPARAM(found), GET_Y_LPARAM(found) + 6};
    }
    bool IsSeen(CPoint point) const {
        CRect client;
        ::GetClientRect(control, &client);
        // Places within 4 pixels of the left or right edge do not count as seen. In a client area
        // 90 wide, x has to be from 4 to 85.
        client.DeflateRect(4, 0);
        return client.PtInRect(point);
    }
    // Leaves the caret at the place, either by a click or by walking there from the start of the
    // text.
    void GoTo(user::Wish& wish, std::size_t place) const {
        const CPoint point = PlaceOf(place);
        // A place between two lines can be seen at the end of the first and at the start of the second.
        if (IsSeen(point) && wish.Maybe()) {
            wish.Click(control, point, "place " + std::to_string(place));
            return;
        }
        // Where this click lands does not matter, since Ctrl+Home follows; it only gives the field
        // the focus.
        if (::GetFocus() != control) {
            wish.Click(control, {10, 10}, "the field");
        }
        wish.Keys({VK_CONTROL, VK_HOME});
        // For somebody who reads from the right, the left arrow leads forward in the text.
        const int key = wish.Who().readsFromRight ? VK_LEFT : VK_RIGHT;
        while (static_cast<std::size_t>(Send(EM_GETCARETINDEX)) < place) {
            user::Keys({key});
        }
        wish.Note("walks to place " + std::to_string(place));
    }
    // Three of the ways need the range to be in view, and the double click also needs it to be one
    // whole word. Where that does not hold, control falls through to the keyboard at the end,
    // which can reach any range.
    void Select(user::Wish& wish, Range range) const {
        const CPoint from = PlaceOf(range.start);
        const CPoint to = PlaceOf(range.end);
        const bool isSeen = IsSeen(from) && IsSeen(to);
        const bool isWord = std::ranges::any_of(
            Words(), [&](Range word) { return word.start == range.start && word.end == range.end; });
        const int way = wish.Number(1, 4);
        // A word broken over two lines has its start and end at different heights, so there would
        // be no point between them to click.
        if (way == 1 && isWord && isSeen && from.y == to.y) {
            // Reading from the right, the start lies to the right of the end, hence the minimum
            // and maximum. From x 40 to x 72 the click falls between 41 and 71, inside the word
            // and not on its border.
            const CPoint point(wish.Number(std::min(from.x, to.x) + 1, std::max<int>(from.x, to.x) - 1), from.y);
            wish.Note("double-clicks", CString(Part(range)));
            user::DoubleClick(control, point);
            return;
        }
        if (way == 2 && isSeen) {
            wish.Note("drags over", CString(Part(range)));
            const bool isForward = wish.Maybe();
            user::Drag(control, isForward ? from : to, isForward ? to : from);
            return;
        }
        if (way == 3 && isSeen) {
            wish.Click(control, from, "its start");
            const user::HeldKey shift(VK_SHIFT);
            wish.Click(control, to, "its end, with Shift");
            return;
        }
        GoTo(wish, range.start);
        const int key = wish.Who().readsFromRight ? VK_LEFT : VK_RIGHT;
        wish.Note("holds Shift to its end");
        // Shift must come after GoTo, or the walk to the start would already select.
        const user::HeldKey shift(VK_SHIFT);
        while (static_cast<std::size_t>(Send(EM_GETCARETINDEX)) < range.end) {
            user::Keys({key});
        }
    }

    std::u16string text;
    bool isMultiLine = false;
};

TEST_F(TextWishes, AWordBecomesAnother) {
    user::TryWishes([this](user::Wish& wish) {
        Begin(wish);
        const Range word = wish.Pick(Words());
        const std::u16string other = NewWord(wish);
        Select(wish, word);
        wish.Write(control, CString(other));
        // With "ab cd ef", the word {3, 5} and "xyz" as the other, "ab xyz ef" is wanted.
        const std::u16string wanted = text.substr(0, word.start) + other + text.substr(word.end);
        EXPECT_EQ(Text(control), wanted);
        End();
    });
}

TEST_F(TextWishes, SomeWordsGoOrMoveAndCanBeBroughtBack) {
    user::TryWishes([this](user::Wish& wish) {
        Begin(wish);
        const std::vector<Range> words = Words();
        const int first = wish.Number(0, static_cast<int>(words.size()) - 1);
        const int last = wish.Number(first, static_cast<int>(words.size()) - 1);
        // Separators between the first and the last word belong to the part; those around it stay
        // in the rest.
        const Range part = {words[static_cast<std::size_t>(first)].start, words[static_cast<std::size_t>(last)].end};
        Select(wish, part);
        const std::u16string rest = text.substr(0, part.start) + text.substr(part.end);
        if (wish.Maybe()) {
            wish.Keys({wish.Pick({VK_DELETE, VK_BACK})});
            EXPECT_EQ(Text(control), rest);
            // A single Ctrl+Z has to bring back the whole part.
            wish.Keys({VK_CONTROL, 'Z'});
            EXPECT_EQ(Text(control), text);
        } else {
            const std::u16string moved = Part(part);
            wish.Keys({VK_CONTROL, 'X'});
            EXPECT_EQ(Text(control), rest);
            wish.Keys({VK_CONTROL, wish.Maybe() ? VK_HOME : VK_END});
            // The field is asked where the caret went. If everything was cut, rest is empty and
            // both expectations below are the same text.
            const bool isAtEnd = static_cast<std::size_t>(Send(EM_GETCARETINDEX)) == rest.size();
            wish.Keys({VK_CONTROL, 'V'});
            EXPECT_EQ(Text(control), isAtEnd ? rest + moved : moved + rest);
        }
        End();
    });
}

TEST_F(TextWishes, EveryChangeIsTakenBackAndBroughtAgain) {
    user::TryWishes([this](user::Wish& wish) {
        Begin(wish);
        std::vector<std::u16string> seen = {text};
        for (int changes = wish.Number(1, 4); changes > 0; --changes) {
            const Range word = wish.Pick(Words());
            const std::u16string other = NewWord(wish);
            const std::u16string next = text.substr(0, word.start) + other + text.substr(word.end);
            // A text that has been there before is left out, so each entry of seen differs from
            // the others and can be recognised by its text alone.
            if (std::ranges::count(seen, next) == 0) {
                Select(wish, word);
                wish.Write(control, CString(other));
                seen.push_back(text = next);
            }
        }
        std::size_t now = seen.size() - 1;
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const auto wanted = static_cast<std::size_t>(wish.Number(0, static_cast<int>(seen.size()) - 1));
            wish.Note("wants again", CString(seen[wanted]));
            // A text may also have stood there for a moment while another was written: then it is on the other side.
            for (const bool isBack : {wanted < now, wanted >= now}) {
                // Writing one word may take several steps to undo, so keys are pressed until the
                // text appears, at most 60 each way. With now at 3 and wanted at 1, Ctrl+Z is
                // tried first and Ctrl+Y after it.
                for (int steps = 0; Text(control) != seen[wanted] && steps < 60; ++steps) {
                    wish.Keys({VK_CONTROL, isBack ? 'Z' : 'Y'});
                }
            }
            EXPECT_EQ(Text(control), seen[wanted]);
            now = wanted;
        }
        End();
    });
}

TEST_F(TextWishes, SomethingIsWrittenBehindOrBeforeALine) {
    user::TryWishes([this](user::Wish& wish) {
        Begin(wish);
        const auto word = wish.Pick(Words());
        const CPoint place = PlaceOf(word.start);
        // What is seen beside it is its line.
        Range line = {word.start, word.end};
        for (const Range& other : Words()) {
            if (PlaceOf(other.start).y == place.y) {
                line = {std::min(line.start, other.start), std::max(line.end, other.end)};
            }
        }
        // Words leaves the comma out, but it stays on the line when the text wraps at the blank
        // behind it. The comparison adds 0 or 1.
        line.end += line.end < text.size() && text[line.end] == u',';
        GoTo(wish, word.start);
        const std::u16string addition = NewWord(wish);
        const bool isBehind = wish.Maybe();
        wish.Keys({isBehind ? VK_END : VK_HOME});
        wish.Type(CString(isBehind ? u' ' + addition : addition + u' '));
        const std::u16string wanted = isBehind ? text.substr(0, line.end) + u' ' + addition + text.substr(line.end)
                                               : text.substr(0, line.start) + addition + u' ' + text.substr(line.start);
        EXPECT_EQ(Text(control), wanted);
        End();
    });
}

TEST_F(TextWishes, AWordIsErasedAsAWhole) {
    user::TryWishes([this](user::Wish& wish) {
        Begin(wish);
        const Range word = wish.Pick(Words());
        const bool hasOnlyLetters = text[word.end - 1] < 0xD800;  // an emoji at its end is a word of its own
        // At the end of the text substr gives an empty string, so the last word counts as having
        // no blank behind it.
        const bool isBlankBehind = text.substr(word.end, 1) == u" ";
        if (isBlankBehind && hasOnlyLetters && wish.Maybe()) {
            GoTo(wish, word.start);
            wish.Keys({VK_CONTROL, VK_DELETE});
            EXPECT_EQ(Text(control), text.substr(0, word.start) + text.substr(word.end + 1));
        } else if (hasOnlyLetters) {
            // Backwards only the word goes and the blank stays: "ab cd" becomes " cd", while
            // Ctrl+Delete from the start leaves "cd".
            GoTo(wish, word.end);
            wish.Keys({VK_CONTROL, VK_BACK});
            EXPECT_EQ(Text(control), text.substr(0, word.start) + text.substr(word.end));
        }
        End();
    });
}

TEST_F(TextWishes, LinesAreSplitAndJoined) {
    user::TryWishes([this](user::Wish& wish) {
        // Fields with a single line are ended and made anew until one with several lines comes.
        for (Begin(wish); !isMultiLine; Begin(wish)) {
            End();
        }
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const std::vector<Range> words = Words();
            const std::size_t place = wish.Pick(words).end;
            if (text.substr(place, 2) == u"\r\n") {
                wish.Note("joins two lines");
                GoTo(wish, wish.Maybe() ? place : place + 2);
                // The key depends on which side of the break the caret really is: Delete before
                // it, Backspace behind it. Either must remove both units of the break.
                wish.Keys({static_cast<std::size_t>(Send(EM_GETCARETINDEX)) == place ? VK_DELETE : VK_BACK});
                text.erase(place, 2);
            } else {
                wish.Note("splits a line");
                GoTo(wish, place);
                wish.Keys({VK_RETURN});
                text.insert(place, u"\r\n");
            }
            EXPECT_EQ(Text(control), text);
        }
        End();
    });
}

}  // namespace
