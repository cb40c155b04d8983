#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <vector>

#include "platform/app/controls/ListCtrl.h"
#include "platform/app/core/Shell.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/base/files/FileSystem.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/TemporaryFolder.h"

namespace {

/// The ids that tests reach for.
constexpr int kUp = 104;
constexpr int kList = 106;
constexpr int kName = 109;

constexpr const char* kFolders[] = {"", "sub", "sub/deep", "other", "New York"};
constexpr const char* kFiles[] = {"a.bak", "b.bak", "my own.bak", "sub.bak", "22.bak"};

/// Somebody at a file dialog, who knows where the file is.
class FileWishes : public testing::Test {
protected:
    FileWishes() {
        for (const char* const place : kFolders) {
            std::filesystem::create_directories(root / place);
            for (const char* const file : kFiles) {
                std::ofstream(root / place / file) << "x";
            }
        }
    }
    /// Also when it has closed too early.
    static CWnd& Dialog() { return *dialog; }
    static CListCtrl& List() { return static_cast<CListCtrl&>(*Dialog().GetDlgItem(kList)); }
    CString Path(const std::string& name) const { return FromHostPath((root / name).string()); }

    static bool IsMarked(const CString& name) {
        const int row = List().GetNextItem(-1, LVNI_SELECTED);
        return row >= 0 && List().GetItemText(row, 0) == name;
    }
    static void ClickRow(user::Wish& wish, const CString& name, bool isTwice = false) {
        int row = 0;
        while (row < List().GetItemCount() && List().GetItemText(row, 0) != name) {
            ++row;
        }
        ASSERT_LT(row, List().GetItemCount()) << ToUtf8(name);
        CRect place;
        List().GetItemRect(row, &place, LVIR_LABEL);
        const CPoint point(place.left + 10, place.CenterPoint().y);
        if (isTwice) {
            wish.Note("double-clicks", name);
            user::DoubleClick(List(), point);
        } else {
            wish.Click(List(), point, ToUtf8(name));
        }
    }
    static void Press(user::Wish& wish, int button, std::string_view name) {
        wish.Click(*Dialog().GetDlgItem(button), user::MiddleOf(*Dialog().GetDlgItem(button)), name);
    }
    static void EnterName(user::Wish& wish, const CString& name) { wish.Enter(*Dialog().GetDlgItem(kName), name); }
    static void Confirm(user::Wish& wish) {
        if (wish.Maybe() && CWnd::GetFocus() == Dialog().GetDlgItem(kName)) {
            wish.Keys({VK_RETURN});
        } else {
            Press(wish, IDOK, "the button");
        }
    }
    /// As people write a path who stand in one of the folders.
    CString Written(user::Wish& wish, const std::string& from, const std::string& to) const {
        CString path =
            wish.Maybe() ? Path(to) : FromHostPath(std::filesystem::relative(root / to, root / from).string());
        if (wish.Maybe(3)) {
            path.Replace(u'/', u'\\');
        }
        return wish.Maybe(3) ? u'"' + path + u'"' : path;
    }
    /// From one of the folders to another.
    void Walk(user::Wish& wish, const std::string& from, const std::string& to, bool isFolderWanted = false) {
        const std::filesystem::path way = std::filesystem::relative(root / to, root / from);
        for (const std::filesystem::path& step : way) {
            const CString name = FromHostPath(step.string());
            if (name == u"..") {
                Press(wish, kUp, "Up");
            } else if (name != u".") {
                // To choose a folder, the button takes the marked one.
                switch (wish.Number(1, isFolderWanted ? 2 : 3)) {
                    case 1:
                        ClickRow(wish, name, true);
                        break;
                    case 2:
                        ClickRow(wish, name);
                        wish.Keys({VK_RETURN});
                        break;
                    default:
                        // The folder from which somebody has come up is marked already. With a name, the button takes
                        // that.
                        if (!IsMarked(name) || Dialog().GetDlgItem(kName)->GetWindowTextLength() > 0 || wish.Maybe()) {
                            ClickRow(wish, name);
                        }
                        Press(wish, IDOK, "the button");
                        break;
                }
            }
        }
    }

    inline static CWnd* dialog = nullptr;
    const support::TemporaryFolder folder;
    const std::filesystem::path& root = folder.path();
    TestProgram program;
};

TEST_F(FileWishes, TheWantedFileIsOpenedOrSaved) {
    user::TryWishes(
        [this](user::Wish& wish) {
            const bool saves = wish.Maybe();
            const std::string start = wish.Pick(kFolders);
            const std::string place = wish.Pick(kFolders);
            const std::string file = wish.Pick(kFiles);
            const std::string wanted = (std::filesystem::path(place) / (saves ? "new " + file : file)).string();
            wish.Note((saves ? "saves " : "opens ") + wanted + " from " + start);
            CFileDialog files(!saves, u"bak", nullptr, OFN_HIDEREADONLY, u"Backups (*.bak)|*.bak||");
            const CString first = Path(start);
            files.m_ofn.lpstrInitialDir = first;
            const auto act = [&] {
                const CString name = FromUtf8(saves ? "new " + file : file);
                if (wish.Maybe(4)) {
                    EnterName(wish, Written(wish, start, wanted));
                    return Confirm(wish);
                }
                // A first thought that is given up.
                if (wish.Maybe(3)) {
                    ClickRow(wish, FromUtf8(wish.Pick(kFiles)));
                }
                const bool isNameFirst = saves && wish.Maybe();
                if (isNameFirst) {
                    EnterName(wish, name);
                }
                if (wish.Maybe(3)) {
                    const std::string wrong = wish.Pick(kFolders);
                    Walk(wish, start, wrong);
                    Walk(wish, wrong, place);
                } else {
                    Walk(wish, start, place);
                }
                if (isNameFirst) {
                    return Confirm(wish);
                }
                if (saves || wish.Maybe(3)) {
                    EnterName(wish, name);
                    return Confirm(wish);
                }
                if (wish.Maybe()) {
                    return ClickRow(wish, name, true);
                }
                ClickRow(wish, name);
                wish.Maybe() ? wish.Keys({VK_RETURN}) : Press(wish, IDOK, "the button");
            };
            const Script script({[&] {
                dialog = CWnd::GetActiveWindow();
                act();
                CancelIfOpen(*dialog);
            }});
            EXPECT_EQ(files.DoModal(), IDOK);
            EXPECT_EQ(ToUtf8(files.GetPathName()), ToUtf8(Path(wanted)));
        },
        150);
}

TEST_F(FileWishes, TheWantedFolderIsChosen) {
    user::TryWishes(
        [this](user::Wish& wish) {
            const std::string start = wish.Pick(kFolders);
            const std::string wanted = wish.Pick(kFolders);
            wish.Note("chooses \"" + wanted + "\" from \"" + start + '"');
            const CString first = Path(start);
            BROWSEINFO info{};
            info.lParam = reinterpret_cast<LPARAM>(first.GetString());
            info.lpfn = [](HWND chooser, UINT message, LPARAM, LPARAM folder) {
                return message == BFFM_INITIALIZED
                           ? static_cast<int>(::SendMessage(chooser, BFFM_SETSELECTION, TRUE, folder))
                           : 0;
            };
            const Script script({[&] {
                dialog = CWnd::GetActiveWindow();
                if (wish.Maybe(3)) {
                    EnterName(wish, Written(wish, start, wanted.empty() ? "." : wanted));
                } else if (const std::size_t end = wanted.rfind('/'); !wanted.empty() && wish.Maybe()) {
                    // It is enough to mark it.
                    Walk(wish, start, end == wanted.npos ? "" : wanted.substr(0, end), true);
                    ClickRow(wish, FromUtf8(wanted.substr(end + 1)));
                } else {
                    Walk(wish, start, wanted, true);
                }
                Press(wish, IDOK, "the button");
                CancelIfOpen(*dialog);
            }});
            const LPITEMIDLIST chosen = ::SHBrowseForFolder(&info);
            ASSERT_NE(chosen, nullptr);
            TCHAR path[MAX_PATH];
            EXPECT_TRUE(::SHGetPathFromIDList(chosen, path));
            EXPECT_EQ(ToUtf8(CString(path)), ToUtf8(Path(wanted).TrimRight(u'/')));
            ::CoTaskMemFree(chosen);
        },
        100);
}

}  // namespace
