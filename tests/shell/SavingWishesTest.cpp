// Where the tables are saved is where somebody wanted them.

#include <filesystem>

#include "platform/base/files/Path.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "res/resource.h"
#include "shell/dialogs/DlgSavingMode.h"
#include "shell/frame/FrameMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/TemporaryFolder.h"

namespace {

/// Connects to every server.
class Frame : public CWnd {
public:
    Frame() { CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0); }
    CString connection;
    const CDlgSavingMode* dialog = nullptr;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == UWM_CONNECT_SERVER) {
            connection = dialog->GetConnectionString();
            return 1;
        }
        return CWnd::WindowProc(message, wParam, lParam);
    }
};

struct Goal {
    bool isFolder;
    CString folder;
    CString server, database;
    bool hasLogin;
    CString user, password;
};

class SavingWishes : public testing::Test {
protected:
    SavingWishes() {
        program.m_pMainWnd = &frame;
        frame.dialog = &dialog;
        for (const char* const name : {"plain", "two words", "Größe", "plain 2"}) {
            std::filesystem::create_directory(folder.path() / name);
        }
    }
    Goal PickGoal(user::Wish& wish) const {
        const std::string name = wish.Pick({"plain", "two words", "Größe", "plain 2"});
        CString path = FromHostPath((folder.path() / name).string());
        if (wish.Maybe(3)) {
            path += u'/';
        }
        return {.isFolder = wish.Maybe(),
                .folder = path,
                .server = wish.Pick({u"(local)", u"db-1", u"db-1\\SQL,1433"}),
                .database = wish.Pick({u"Shop", u"Shop 2", u"a;b"}),
                .hasLogin = wish.Maybe(),
                .user = wish.Pick({u"sa", u"me"}),
                .password = wish.Pick({u"", u"secret", u"a;b=\"c'"})};
    }

    HWND Control(int id) const { return ::GetDlgItem(dialog, id); }
    void GoTo(user::Wish& wish, int id) const {
        if (wish.Maybe()) {
            wish.Click(Control(id), user::MiddleOf(Control(id)), "field " + std::to_string(id));
            return;
        }
        for (int steps = 0; ::GetFocus() != Control(id) && steps < 30; ++steps) {
            wish.Keys({VK_TAB});
        }
        EXPECT_EQ(::GetFocus(), Control(id)) << id;
    }
    void Fill(user::Wish& wish, int id, const CString& text) const {
        GoTo(wish, id);
        wish.Enter(Control(id), text);
    }
    /// Of two: by mouse, or by the arrows once the keyboard is at the other one.
    void Choose(user::Wish& wish, int id, int other) const {
        if (::SendMessage(Control(id), BM_GETCHECK, 0, 0) == BST_CHECKED) {
            return;
        }
        if (wish.Maybe()) {
            wish.Click(Control(id), user::MiddleOf(Control(id)), "choice " + std::to_string(id));
            return;
        }
        for (int steps = 0; ::GetFocus() != Control(other) && steps < 30; ++steps) {
            wish.Keys({VK_TAB});
        }
        wish.Keys({wish.Pick({VK_DOWN, VK_UP, VK_LEFT, VK_RIGHT})});
    }
    void FillAll(user::Wish& wish, const Goal& goal) const {
        if (goal.isFolder) {
            Choose(wish, IDC_TARGET_FILES, IDC_TARGET_SERVER);
            Fill(wish, IDC_SAVING_FOLDER, goal.folder);
            return;
        }
        Choose(wish, IDC_TARGET_SERVER, IDC_TARGET_FILES);
        Fill(wish, IDC_SERVER_NAME, goal.server);
        Fill(wish, IDC_DATABASE_NAME, goal.database);
        if (!goal.hasLogin) {
            Choose(wish, IDC_WINDOWS_AUTHENTICATION, IDC_SERVER_AUTHENTICATION);
            return;
        }
        Choose(wish, IDC_SERVER_AUTHENTICATION, IDC_WINDOWS_AUTHENTICATION);
        Fill(wish, IDC_USER_NAME, goal.user);
        Fill(wish, IDC_PASSWORD, goal.password);
    }

    TestProgram program;
    support::TemporaryFolder folder;
    Frame frame;
    CDlgSavingMode dialog;
};

TEST_F(SavingWishes, TheTargetIsTheOneThatWasWanted) {
    user::TryWishes(
        [&](user::Wish& wish) {
            // Somebody has thought better of it before.
            if (wish.Maybe(4)) {
                const Goal other = PickGoal(wish);
                EXPECT_EQ(RunDialog(dialog, {[&] {
                                        FillAll(wish, other);
                                        wish.Keys({VK_ESCAPE});
                                    }}),
                          IDCANCEL);
            }
            const Goal goal = PickGoal(wish);
            frame.connection.Empty();
            const INT_PTR answer = RunDialog(dialog, {[&] {
                                                 FillAll(wish, goal);
                                                 wish.Maybe()
                                                     ? wish.Keys({VK_RETURN})
                                                     : wish.Click(Control(IDOK), user::MiddleOf(Control(IDOK)), "OK");
                                             }});
            EXPECT_EQ(answer, IDOK);
            EXPECT_EQ(dialog.m_nTarget == CDlgSavingMode::kFiles, goal.isFolder);
            EXPECT_EQ(frame.connection.IsEmpty(), goal.isFolder);
            if (goal.isFolder) {
                EXPECT_TRUE(
                    std::filesystem::equivalent(ToHostPath(dialog.m_strFolder.View()), ToHostPath(goal.folder.View())))
                    << ToUtf8(dialog.m_strFolder) << " for " << ToUtf8(goal.folder);
                return;
            }
            EXPECT_EQ(dialog.m_strServer, goal.server);
            EXPECT_EQ(dialog.m_strDatabase, goal.database);
            EXPECT_EQ(dialog.m_nAuthentication == CDlgSavingMode::kServerLogin, goal.hasLogin);
            if (goal.hasLogin) {
                EXPECT_EQ(dialog.m_strUser, goal.user);
                EXPECT_EQ(dialog.m_strPassword, goal.password);
            }
        },
        60);
}

}  // namespace
