#include "platform/controls/StandardControls.h"
#include "tests/uilib/controls/Host.h"
#include "tests/uilib/customize/Shortcuts.h"
#include "uilib/customize/pages/KeyAssign.h"

namespace {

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
        if (wish.Maybe(8)) {
            // It is the desktop's, and changes nothing here even where that didn't take it.
            const BOOL wasDefined = field.IsKeyDefined();
            const ACCEL former = field.GetKey();
            const user::HeldKey desktopsOwn(VK_LWIN);
            Press(wish, NewShortcut(wish), false);
            EXPECT_EQ(field.IsKeyDefined(), wasDefined);
            EXPECT_EQ(field.GetKey().key, former.key);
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
