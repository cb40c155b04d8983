// What somebody wants of the script of an object is on the clipboard, and the script stays as it is.

#include <algorithm>
#include <string>

#include "platform/app/controls/Edit.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/controls/edit/EditMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/Places.h"
#include "tests/shell/OpenedProgram.h"

namespace {

constexpr const char* kTexts[] = {"CREATE VIEW V0 AS SELECT 1 AS One",
                                  "CREATE VIEW V1 AS\r\n\tSELECT *\r\n\r\n\tFROM T",
                                  "-- Größe, Ελλάδα, 😀 und 日本\r\nCREATE VIEW V2 AS SELECT N'שלום' AS Hello", ""};

support::Database Views() {
    support::Database views;
    for (int number = 0; const std::string text : kTexts) {
        const std::string name = "V" + std::to_string(number++);
        std::string script = text;
        if (script.empty()) {
            script = "CREATE VIEW " + name + " AS SELECT";
            for (int line = 0; line < 200; ++line) {
                script += "\r\n" + std::string(static_cast<std::size_t>(line % 9), ' ') + "column" +
                          std::to_string(line) + " AS [a rather long name that goes on behind the edge of the window " +
                          std::to_string(line) + "],";
            }
            script += "\r\n0 AS Last";
        }
        views.modules.push_back({.type = "V", .name = name, .text = script});
    }
    return views;
}

struct Range {
    int start;
    int end;
};

class ScriptWishes : public testing::Test, public OpenedProgram {
protected:
    ScriptWishes() : OpenedProgram(Views()) {}

    CEdit& Script() const { return *reinterpret_cast<CEdit*>(Pane(1).SendMessage(UWM_GET_SCRIPT_CTRL)); }

    void Open(user::Wish& wish) {
        const CString name = u"V" + CString(std::to_string(wish.Number(0, std::size(kTexts) - 1)).c_str());
        const HTREEITEM item = Find(u"dbo." + name);
        ASSERT_TRUE(item);
        Tree().EnsureVisible(item);
        CRect place;
        Tree().GetItemRect(item, &place, TRUE);
        wish.Click(Tree(), place.CenterPoint(), ToUtf8(name));
        text = TextOf(&Script());
        ASSERT_GE(text.Find(u"CREATE VIEW " + name), 0) << ToUtf8(text);
    }

    bool IsBesideCharacter(int place) const {
        const bool isInPair = place < text.GetLength() && (text[place] & 0xFC00) == 0xDC00;
        return !isInPair && !(place > 0 && place < text.GetLength() && text[place - 1] == u'\r');
    }
    /// Left of the character, where a click puts the caret before it.
    CPoint PlaceOf(int character) const {
        const CPoint place = Script().PosFromChar(static_cast<UINT>(character));
        return {place.x + 1, place.y + 4};
    }
    /// What is seen now, and where somebody can click.
    std::vector<int> Visible() const {
        CRect client;
        Script().GetClientRect(&client);
        client.DeflateRect(20, 20);  // at its edges a drag scrolls
        std::vector<int> places;
        for (int place = 0; place < text.GetLength(); ++place) {
            if (IsBesideCharacter(place) && client.PtInRect(PlaceOf(place))) {
                places.push_back(place);
            }
        }
        return places;
    }
    void LookAround(user::Wish& wish) {
        if (wish.Maybe(3)) {
            wish.Note("turns the wheel");
            user::Wheel(Script(), user::MiddleOf(Script()), wish.Number(-30, 30));
        }
    }

    /// Answers what is selected then.
    Range Select(user::Wish& wish) {
        const std::vector<int> places = Visible();
        if (places.empty() || wish.Maybe(5)) {
            wish.SelectAll(Script());
            return {0, text.GetLength()};
        }
        const int start = wish.Pick(places);
        const int end = wish.Pick(places);
        const std::string what = std::to_string(start) + " to " + std::to_string(end);
        switch (wish.Number(1, 5)) {
            case 4:
                return SelectWord(wish, start);
            case 5: {
                wish.Click(Script(), PlaceOf(start), "character " + std::to_string(start));
                const bool isForward = wish.Maybe();
                wish.Keys({VK_SHIFT, isForward ? VK_END : VK_HOME});
                const int behind = text.Find(u'\r', start);
                return isForward ? Range{start, behind < 0 ? text.GetLength() : behind}
                                 : Range{text.Left(start).ReverseFind(u'\n') + 1, start};
            }
            case 1:
                wish.Note("drags from character " + what);
                user::Drag(Script(), PlaceOf(start), PlaceOf(end));
                break;
            case 2: {
                wish.Click(Script(), PlaceOf(start), "character " + std::to_string(start));
                wish.Note("holds Shift");
                const user::HeldKey shift(VK_SHIFT);
                wish.Click(Script(), PlaceOf(end), "character " + std::to_string(end));
                break;
            }
            default: {
                wish.Click(Script(), PlaceOf(start), "character " + std::to_string(start));
                const int steps = wish.Number(0, 12);
                wish.Note("holds Shift and takes " + std::to_string(steps) + " steps");
                const user::HeldKey shift(VK_SHIFT);
                int behind = start;
                for (int step = 0; step < steps && behind < text.GetLength(); ++step) {
                    user::Keys({VK_RIGHT});
                    do {
                        ++behind;
                    } while (!IsBesideCharacter(behind));
                }
                return {start, behind};
            }
        }
        return {std::min(start, end), std::max(start, end)};
    }
    /// By a double click on it, if there is one.
    Range SelectWord(user::Wish& wish, int place) {
        const auto isInWord = [this](int character) {
            return character >= 0 && character < text.GetLength() && IsCharAlphaNumeric(text[character]);
        };
        if (!isInWord(place)) {
            wish.Click(Script(), PlaceOf(place), "no word");
            return {place, place};
        }
        wish.Note("double-clicks on character " + std::to_string(place));
        user::DoubleClick(Script(), PlaceOf(place) + CSize(1, 0));
        Range word{place, place + 1};
        while (isInWord(word.start - 1)) {
            --word.start;
        }
        while (isInWord(word.end)) {
            ++word.end;
        }
        return word;
    }
    void Copy(user::Wish& wish) {
        if (!wish.Maybe(3) || !wish.ChooseInMenu(Script(), u"&Copy")) {
            wish.Keys({VK_CONTROL, wish.Pick({int{'C'}, VK_INSERT})});
        }
    }
    /// It can only be read.
    void TryToWrite(user::Wish& wish) {
        switch (wish.Number(1, 4)) {
            case 1:
                return wish.Type(u"new 1");
            case 2:
                return wish.Keys({wish.Pick({VK_DELETE, VK_BACK, VK_RETURN})});
            case 3:
                return wish.Keys({VK_CONTROL, wish.Pick({'V', 'X', 'Z'})});
            default:
                return wish.Keys({VK_SHIFT, wish.Pick({VK_INSERT, VK_DELETE})});
        }
    }

    CString text;
};

TEST_F(ScriptWishes, WhatWasWantedOfAScriptIsCopied) {
    const auto fulfil = [this](user::Wish& wish) {
        Open(wish);
        for (int times = wish.Number(1, 3); times > 0; --times) {
            LookAround(wish);
            const Range wanted = Select(wish);
            if (wish.Maybe(6)) {
                wish.LookElsewhere();
            }
            controls::PutTextOnClipboard(Script(), u"before");
            Copy(wish);
            const std::u16string copied = controls::GetTextFromClipboard(Script());
            const CString part = text.Mid(wanted.start, wanted.end - wanted.start);
            EXPECT_EQ(ToUtf8(CString(copied)), part.IsEmpty() ? "before" : ToUtf8(part));
            if (wish.Maybe(3)) {
                TryToWrite(wish);
            }
            EXPECT_EQ(ToUtf8(TextOf(&Script())), ToUtf8(text));
        }
    };
    user::TryWishes(fulfil, 200);
}

}  // namespace
