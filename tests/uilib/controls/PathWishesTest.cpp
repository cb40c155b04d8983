// A field with a button holds the path that was typed or chosen last, and the program knows of it.

#include <filesystem>
#include <fstream>

#include "platform/base/files/Path.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/edit/EditMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/TemporaryFolder.h"
#include "uilib/controls/edits/Edit.h"

namespace {

// Among them are a name with a space and one with letters outside ASCII, which have to come
// through the dialog unchanged.
constexpr const char* kFolders[] = {"", "sub", "New York", "Größe"};

/// Stores what its fields tell it.
class Owner : public CWnd {
public:
    Owner() { CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 500, 200), nullptr, 0); }
    CString stored;

protected:
    // The high word of wParam is the notification, and lParam the control that sends it. The text
    // is read only at that moment, so a field that changed without telling its parent leaves
    // `stored` behind, and the test notices.
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
        if (HIWORD(wParam) == EN_CHANGE) {
            FromHandle(reinterpret_cast<HWND>(lParam))->GetWindowText(stored);
        }
        return CWnd::OnCommand(wParam, lParam);
    }
};

class PathWishes : public testing::Test {
protected:
    PathWishes() {
        controls::RegisterStandardControls();
        // Each folder gets a file of the same name, so that only the folder tells one path from
        // another.
        for (const char* const place : kFolders) {
            std::filesystem::create_directories(folder.path() / place);
            std::ofstream(folder.path() / place / "a.bak") << "x";
        }
    }
    // The result is compared as text, so it is brought to the form that the field shows: no
    // needless parts, and no slash at the end.
    CString PickPath(user::Wish& wish, bool isFolder) const {
        const std::filesystem::path place = folder.path() / wish.Pick(kFolders);
        return FromHostPath((isFolder ? place : place / "a.bak").lexically_normal().string()).TrimRight(u'/');
    }
    /// In the dialog that the button opens.
    static void Browse(user::Wish& wish, CZavuEdit& field, const CString& path, bool isGivenUp) {
        bool isAnswered = false;
        // Runs again and again until the dialog is there. The active window counts as the dialog
        // once it has the control for the name.
        const std::function<void()> answer = [&] {
            constexpr int kName = 109;
            CWnd* const active = CWnd::GetActiveWindow();
            // On a busy machine the button takes its time.
            if (isAnswered || !active || !active->GetDlgItem(kName)) {
                return;
            }
            CWnd& dialog = *active;
            // Set before any input is sent, so that later runs of the answer return at once.
            isAnswered = true;
            wish.Enter(*dialog.GetDlgItem(kName), path);
            // Giving up is done by Escape only. Otherwise the button or Return confirms the path.
            if (wish.Maybe() && !isGivenUp) {
                wish.Click(*dialog.GetDlgItem(IDOK), user::MiddleOf(*dialog.GetDlgItem(IDOK)), "the button");
            } else {
                wish.Keys({isGivenUp ? VK_ESCAPE : VK_RETURN});
            }
            CancelIfOpen(dialog);
        };
        // Has to be in place before the button is pressed, because the dialog is answered while it
        // is open. The 10,000 copies refer to the same flag, so only one of them answers.
        const Script script(std::vector<std::function<void()>>(10'000, answer));
        if (wish.Maybe()) {
            wish.Note("presses Alt and Down");
            user::QueueKeys({VK_MENU, VK_DOWN});
            user::Pump();
        } else {
            CRect client;
            field.GetClientRect(&client);
            // The button lies to the right of the client area, hence a point 8 pixels beyond its
            // edge.
            wish.Click(field, {client.right + 8, client.CenterPoint().y}, "the field's button");
        }
    }

    const support::TemporaryFolder folder;
    TestProgram program;
};

TEST_F(PathWishes, AFieldHoldsThePathThatWasWantedLast) {
    user::TryWishes(
        [&](user::Wish& wish) {
            Owner owner;
            owner.ModifyStyleEx(0, wish.ExStyle());
            owner.SetActiveWindow();
            CZavuEdit field;
            field.Create(WS_CHILD | WS_VISIBLE | WS_BORDER | ES_AUTOHSCROLL, CRect(10, 10, 400, 34), &owner, 1);
            CEdit other;
            other.Create(WS_CHILD | WS_VISIBLE, CRect(10, 50, 400, 70), &owner, 2);
            const bool isFolder = wish.Maybe();
            isFolder ? field.EnableFolderBrowseButton() : field.EnableFileBrowseButton(u"bak", u"Backups|*.bak||");
            // What the field should hold now. It lasts through the steps, so that each one begins
            // with the text of the one before.
            CString wanted;
            for (int steps = wish.Number(1, 4); steps > 0; --steps) {
                const CString path = PickPath(wish, isFolder);
                if (wish.Maybe(3)) {
                    // A typed path needn't exist: the field has to keep it as it was written.
                    wanted = wish.Maybe(3) ? CString(u"/no such place") : path;
                    wish.Enter(field, wanted);
                } else {
                    field.SetFocus();
                    const bool isGivenUp = wish.Maybe(4);
                    Browse(wish, field, path, isGivenUp);
                    // Giving up leaves the text from before, even one such as "/no such place".
                    wanted = isGivenUp ? wanted : path;
                    // The focus has to come back from the dialog, whether it was confirmed or not.
                    EXPECT_EQ(CWnd::GetFocus(), &field);
                }
                if (wish.Maybe(4)) {
                    wish.Leave(other);
                }
                user::Pump();
                CString text;
                field.GetWindowText(text);
                EXPECT_EQ(ToUtf8(text), ToUtf8(wanted));
                // The owner knows the text only from notifications, so this fails if a path from
                // the dialog was set silently.
                EXPECT_EQ(ToUtf8(owner.stored), ToUtf8(wanted));
            }
        },
        60);
}

}  // namespace
