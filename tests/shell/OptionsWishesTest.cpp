// The options are as they were confirmed last, and tables are saved that way.

#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/bars/MenuBar.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/shell/OpenedProgram.h"

namespace {

support::Database Shop() {
    support::Database shop;
    shop.tables = {{.name = "Orders"}};
    shop.tables[0].columns = {{.name = "ID", .type = "int", .isNullable = false, .identity = support::Identity{}}};
    return shop;
}

class OptionsWishes : public testing::Test, public OpenedProgram {
protected:
    OptionsWishes() : OpenedProgram(Shop()) { Tree().SetCheck(Find(u"dbo.Orders"), TRUE); }

    /// Answers whether identities are wanted from now on.
    bool SetOptions(user::Wish& wish, bool isWanted) {
        const auto open = [&] {
            if (wish.Maybe()) {
                wish.Note("opens the options by keys");
                user::QueueKeys({VK_MENU, 'T'});
            } else {
                wish.Note("opens the options by the menu");
                user::QueueClick(*frame->GetMenuBar(), frame->GetMenuBar()->GetButton(1).m_rect.CenterPoint());
                user::QueueKeys({VK_DOWN});
            }
            user::QueueKeys({VK_RETURN});
            user::Pump();
        };
        bool isShown = isWanted;
        Answer(open, [&](HWND dialog) {
            const HWND box = ::GetDlgItem(dialog, IDC_NO_IDENTITY);
            const auto isTicked = [box] { return ::SendMessage(box, BM_GETCHECK, 0, 0) == BST_CHECKED; };
            EXPECT_EQ(isTicked(), !isWanted);
            for (int changes = wish.Number(0, 3); changes > 0; --changes) {
                if (wish.Maybe()) {
                    wish.Click(box, {8, user::MiddleOf(box).y}, "the box");
                } else {
                    for (int steps = 0; ::GetFocus() != box && steps < 5; ++steps) {
                        wish.Keys({VK_TAB});
                    }
                    wish.Keys({VK_SPACE});
                }
                isShown = !isShown;
                EXPECT_EQ(isTicked(), !isShown);
                if (wish.Maybe(6)) {
                    wish.LookElsewhere();
                }
            }
            const int end = wish.Number(1, 6);
            isWanted = end <= 3 ? isShown : isWanted;
            switch (end) {
                case 1:
                    return wish.Click(::GetDlgItem(dialog, IDOK), user::MiddleOf(::GetDlgItem(dialog, IDOK)), "OK");
                case 2:
                case 3:
                    ::SetFocus(box);
                    return wish.Keys({VK_RETURN});
                case 4:
                    return wish.Keys({VK_ESCAPE});
                case 5:
                    wish.Note("closes the dialog");
                    return user::Send(dialog, desktop::CloseRequested());
                default:
                    return wish.Click(::GetDlgItem(dialog, IDCANCEL), user::MiddleOf(::GetDlgItem(dialog, IDCANCEL)),
                                      "Cancel");
            }
        });
        return isWanted;
    }

    /// Answers whether the table has kept its identity there.
    bool Save() {
        const std::filesystem::path target = folder / "saved";
        std::filesystem::remove_all(target);
        std::filesystem::create_directory(target);
        const auto open = [] {
            user::QueueKeys({VK_CONTROL, 'S'});
            user::Pump();
        };
        Answer(open, [&](HWND dialog) {
            if (const HWND field = ::GetDlgItem(dialog, IDC_SAVING_FOLDER)) {
                user::Click(::GetDlgItem(dialog, IDC_TARGET_FILES));
                ::SetWindowText(field, FromHostPath(target.string()));
            }
            user::Keys({VK_RETURN});
        });
        std::string saved;
        for (const auto& file : std::filesystem::recursive_directory_iterator(target)) {
            if (file.is_regular_file()) {
                std::ifstream script(file.path());
                saved.append(std::istreambuf_iterator<char>(script), {});
            }
        }
        std::erase(saved, '\0');
        EXPECT_NE(saved.find("CREATE TABLE"), saved.npos);
        return saved.find("IDENTITY(") != saved.npos;
    }
};

TEST_F(OptionsWishes, TablesAreSavedAsItWasConfirmedLast) {
    bool isWanted = true;
    user::TryWishes(
        [&](user::Wish& wish) {
            isWanted = SetOptions(wish, isWanted);
            if (wish.Maybe(10)) {
                wish.Note("saves the table");
                EXPECT_EQ(Save(), isWanted);
            }
        },
        100);
}

}  // namespace
