// A question gets the answer that somebody wants to give, by whatever key or click, and none that they have thought
// better of.

#include "platform/app/dialogs/MessageBox.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

// The id is both what the message box returns and the id of its button, so it serves to find the
// button and to check the result.
struct Answer {
    int id;
    int letter;  ///< 0: none
};
struct Question {
    UINT type;
    std::vector<Answer> answers;
};

/// In the box that has just opened.
void Give(user::Wish& wish, const Question& question, std::size_t wanted) {
    const CWnd& box = *CWnd::GetActiveWindow();
    const auto& [id, letter] = question.answers[wanted];
    const auto buttonOf = [&](std::size_t answer) { return ::GetDlgItem(box, question.answers[answer].id); };
    if (wish.Maybe(4)) {
        // Every question has two answers or more, so the next one round is never the wanted one:
        // of three, 2 leads to 0.
        const HWND other = buttonOf((wanted + 1) % question.answers.size());
        wish.Note("presses on another answer, and lets go elsewhere");
        user::Press(other, user::MiddleOf(other));
        if (wish.Maybe()) {
            wish.LookElsewhere();
        }
        // A point of the box near its corner, away from the button that was pressed, so that the
        // press should not count as a click.
        user::Release(box, {3, 3});
    }
    // Ways 1 and 2 fit only some answers. Where they don't, they go on to the keys at the end, as
    // 4 and 5 do, so that any answer can be given.
    const int way = wish.Number(1, 5);
    if (way == 1 && letter != 0) {
        return wish.Keys(wish.Maybe() ? std::vector{letter} : std::vector{VK_MENU, letter});
    }
    if (way == 2 && id == IDCANCEL) {
        return wish.Keys({VK_ESCAPE});
    }
    if (way == 3) {
        return wish.Click(buttonOf(wanted), user::MiddleOf(buttonOf(wanted)), "the answer");
    }
    const int key = wish.Pick({VK_TAB, VK_RIGHT, VK_DOWN, VK_LEFT, VK_UP});
    // One key is used for the whole walk. The limit ends it if the focus never arrives; the last
    // key then goes to whatever has the focus, and the test sees the wrong answer.
    for (int steps = 0; ::GetFocus() != buttonOf(wanted) && steps < 5; ++steps) {
        wish.Keys({key});
    }
    wish.Keys({wish.Pick({VK_RETURN, VK_SPACE})});
}

TEST(AnswerWishes, TheAnswerIsTheOneThatWasMeant) {
    TestProgram program;
    const Question questions[] = {{MB_OKCANCEL, {{IDOK, 0}, {IDCANCEL, 0}}},
                                  {MB_YESNO, {{IDYES, 'Y'}, {IDNO, 'N'}}},
                                  {MB_YESNOCANCEL, {{IDYES, 'Y'}, {IDNO, 'N'}, {IDCANCEL, 0}}},
                                  {MB_RETRYCANCEL, {{IDRETRY, 'R'}, {IDCANCEL, 0}}},
                                  {MB_ABORTRETRYIGNORE, {{IDABORT, 'A'}, {IDRETRY, 'R'}, {IDIGNORE, 'I'}}}};
    const auto fulfil = [&](user::Wish& wish) {
        const Question& question = wish.Pick(questions);
        const auto last = static_cast<int>(question.answers.size()) - 1;
        const auto wanted = static_cast<std::size_t>(wish.Number(0, last));
        // Moves the button that is the default at first, so that the walk by keys starts from
        // different places.
        const UINT usual = wish.Pick({MB_DEFBUTTON1, MB_DEFBUTTON2});
        wish.Note("wants answer " + std::to_string(question.answers[wanted].id) + " of question " +
                  std::to_string(question.type) + ", usual one " + std::to_string(usual));
        // The timer also comes between two keys.
        bool isBegun = false;
        bool isGiven = false;
        // Runs again and again while the box is open. The first call gives the answer; calls that
        // come in the middle of it find `isBegun` set but not `isGiven`, and do nothing.
        const auto act = [&] {
            CWnd* const box = CWnd::GetActiveWindow();
            if (!std::exchange(isBegun, true)) {
                Give(wish, question, wanted);
                isGiven = true;
            } else if (isGiven && box) {
                // It is still there, which is a miss.
                box->SendMessage(WM_COMMAND, static_cast<WPARAM>(question.answers[wanted == 0].id));
            }
        };
        // Many copies of the same step, so that there are still some left to close the box after a
        // miss.
        const Script script(std::vector<std::function<void()>>(1000, act));
        EXPECT_EQ(::MessageBox(nullptr, u"Really?", u"Test", question.type | usual), question.answers[wanted].id);
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
