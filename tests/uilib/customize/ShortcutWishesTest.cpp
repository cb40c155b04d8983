#include <algorithm>
#include <memory>
#include <vector>

#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/customize/pages/KeyAssign.h"

namespace {

constexpr int kKeys[] = {'A',          'K',          'Y',           'Z',     '1',     '7',    VK_OEM_PLUS,
                         VK_OEM_MINUS, VK_OEM_COMMA, VK_OEM_PERIOD, VK_F2,   VK_F5,   VK_F12, VK_HOME,
                         VK_DELETE,    VK_INSERT,    VK_LEFT,       VK_NEXT, VK_SPACE};

/// Runs one command by a shortcut.
class Program : public Host {
public:
    ~Program() override { ::DestroyAcceleratorTable(table); }
    BOOL PreTranslateMessage(MSG* message) override {
        return (table && ::TranslateAccelerator(m_hWnd, table, message)) || Host::PreTranslateMessage(message);
    }
    HACCEL table = nullptr;
    int runs = 0;

protected:
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
        runs += LOWORD(wParam) == kCommand && lParam == 0;
        return TRUE;
    }

public:
    static constexpr WORD kCommand = 900;
};

struct Shortcut {
    std::vector<int> modifiers;
    int key;
    bool operator==(const Shortcut&) const = default;
};

Shortcut NewShortcut(user::Wish& wish) {
    Shortcut shortcut;
    for (const int modifier : {VK_CONTROL, VK_SHIFT, VK_MENU}) {
        if (wish.Maybe()) {
            shortcut.modifiers.push_back(modifier);
        }
    }
    shortcut.key = wish.Pick(kKeys);
    return shortcut;
}

/// Holds the modifiers, in whatever order, while the other keys are struck.
void Press(user::Wish& wish, Shortcut shortcut, bool slips) {
    std::vector<int>& modifiers = shortcut.modifiers;
    if (modifiers.size() > 1 && wish.Maybe()) {
        std::swap(modifiers.front(), modifiers.back());
    }
    std::vector<std::unique_ptr<user::HeldKey>> held;
    for (const int modifier : modifiers) {
        held.push_back(std::make_unique<user::HeldKey>(modifier));
    }
    wish.Note("holds " + std::to_string(modifiers.size()) + " keys");
    if (slips) {
        wish.Keys({wish.Pick(kKeys)});
    }
    wish.Keys({shortcut.key});
    while (!held.empty()) {
        held.pop_back();
    }
}

TEST(ShortcutWishes, TheKeysThatArePressedRunTheCommandFromThenOn) {
    controls::RegisterStandardControls();
    user::TryWishes([](user::Wish& wish) {
        Program program;
        CKeyAssign field;
        field.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 200, 24), &program, 1);
        wish.Click(field, user::MiddleOf(field), "the field");
        const Shortcut wanted = NewShortcut(wish);
        if (wish.Maybe(4)) {
            Press(wish, NewShortcut(wish), false);
        }
        Press(wish, wanted, wish.Maybe(4));
        ASSERT_TRUE(field.IsKeyDefined());
        ACCEL entry = field.GetKey();
        entry.cmd = Program::kCommand;
        program.table = ::CreateAcceleratorTable(&entry, 1);
        program.SetFocus();
        EXPECT_EQ(program.runs, 0);
        Press(wish, wanted, false);
        EXPECT_EQ(program.runs, 1);
        if (const Shortcut other = NewShortcut(wish); !(other == wanted)) {
            Press(wish, other, false);
            EXPECT_EQ(program.runs, 1) << "by other keys";
        }
    });
}

}  // namespace
