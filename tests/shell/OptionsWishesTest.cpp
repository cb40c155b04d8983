// The options are as they were confirmed last, and tables are saved that way.

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/app/controls/TreeCtrl.h"
#include "platform/bars/MenuBar.h"
#include "platform/bars/WinAppEx.h"
#include "platform/base/files/Path.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "res/resource.h"
#include "shell/frame/FrameMessages.h"
#include "shell/frame/MainFrame.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/TemporaryFolder.h"

namespace {

/// The program's own window, with a backup opened.
class OptionsWishes : public testing::Test {
protected:
    OptionsWishes() {
        controls::RegisterStandardControls();
        // A program that is running on this machine has its work folder in the usual place.
        ::setenv("TMPDIR", folder.path().c_str(), 1);
        support::Database shop;
        shop.tables = {{.name = "Orders"}};
        shop.tables[0].columns = {{.name = "ID", .type = "int", .isNullable = false, .identity = support::Identity{}}};
        support::BackupWriter(folder / "shop.bak").addFull(shop);

        program.m_pMainWnd = frame;
        frame->LoadFrame(IDR_MAINFRAME);
        frame->ShowWindow(SW_SHOW);
        frame->SetActiveWindow();
        user::Pump();
        const CString backup = FromHostPath((folder / "shop.bak").string());
        Answer([&] { frame->SendMessage(UWM_OPEN_BACKUP, 0, reinterpret_cast<LPARAM>(backup.GetString())); },
               [](HWND) {
                   user::Keys({VK_HOME});  // the first set
                   user::Keys({VK_RETURN});
               });
        const CWnd* const view = frame->GetDlgItem(AFX_IDW_PANE_FIRST)->GetWindow(GW_CHILD);
        auto* const tree = reinterpret_cast<CTreeCtrl*>(view->SendMessage(UWM_GET_TREE_CTRL));
        const HTREEITEM tables = tree->GetChildItem(tree->GetChildItem(tree->GetRootItem()));
        tree->SetCheck(tree->GetChildItem(tables), TRUE);
    }
    ~OptionsWishes() override {
        program.m_pMainWnd = nullptr;
        frame->DestroyWindow();
        user::Pump();
        formerFolder ? ::setenv("TMPDIR", formerFolder->c_str(), 1) : ::unsetenv("TMPDIR");
    }

    /// Does this with each dialog that `open` leads to, until there is none any more.
    static void Answer(const std::function<void()>& open, const std::function<void(HWND)>& act) {
        const HWND main = *AfxGetMainWnd();
        HWND answered = nullptr;
        int answers = 0;
        const auto tick = [&] {
            const HWND dialog = ::GetActiveWindow();
            if (dialog && dialog != main && dialog != answered && !::IsWindowEnabled(main)) {
                constexpr int kMostAnswers = 50;
                const HWND below = std::exchange(answered, dialog);
                ++answers < kMostAnswers ? act(dialog) : CancelIfOpen(*CWnd::FromHandle(dialog));
                answered = below;
            }
        };
        const Script script(std::vector<std::function<void()>>(10'000, tick));
        open();
    }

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

    const std::optional<std::string> formerFolder =
        std::getenv("TMPDIR") ? std::optional<std::string>(std::getenv("TMPDIR")) : std::nullopt;
    const support::TemporaryFolder folder;
    CWinAppEx program{u"Options test"};
    CMainFrame* const frame = new CMainFrame;  // deletes itself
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
