#pragma once

#include <cstdlib>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/app/controls/TreeCtrl.h"
#include "platform/bars/WinAppEx.h"
#include "platform/base/files/Path.h"
#include "platform/controls/StandardControls.h"
#include "res/resource.h"
#include "shell/frame/FrameMessages.h"
#include "shell/frame/MainFrame.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/TemporaryFolder.h"

/// The program's own window, with a backup of this database opened.
class OpenedProgram {
public:
    explicit OpenedProgram(const support::Database& database) {
        controls::RegisterStandardControls();
        // A program that is running on this machine has its work folder in the usual place.
        ::setenv("TMPDIR", folder.path().c_str(), 1);
        support::BackupWriter(folder / "shop.bak").addFull(database);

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
    }
    ~OpenedProgram() {
        program.m_pMainWnd = nullptr;
        frame->DestroyWindow();
        user::Pump();
        formerFolder ? ::setenv("TMPDIR", formerFolder->c_str(), 1) : ::unsetenv("TMPDIR");
    }
    OpenedProgram(const OpenedProgram&) = delete;
    OpenedProgram& operator=(const OpenedProgram&) = delete;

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

    /// The left one, or that of rows and scripts.
    CWnd& Pane(int column) const {
        return *static_cast<CSplitterWnd*>(frame->GetDlgItem(AFX_IDW_PANE_FIRST))->GetPane(0, column);
    }
    CTreeCtrl& Tree() const { return *reinterpret_cast<CTreeCtrl*>(Pane(0).SendMessage(UWM_GET_TREE_CTRL)); }
    /// Null when there is none of that name.
    HTREEITEM Find(const CString& name, HTREEITEM folder = nullptr) const {
        const CTreeCtrl& tree = Tree();
        for (HTREEITEM item = folder ? tree.GetChildItem(folder) : tree.GetRootItem(); item;
             item = tree.GetNextSiblingItem(item)) {
            const HTREEITEM below = Find(name, item);
            if (below || tree.GetItemText(item) == name) {
                return below ? below : item;
            }
        }
        return nullptr;
    }

private:
    const std::optional<std::string> formerFolder =
        std::getenv("TMPDIR") ? std::optional<std::string>(std::getenv("TMPDIR")) : std::nullopt;

public:
    const support::TemporaryFolder folder;
    CWinAppEx program{u"Test of the whole program"};
    CMainFrame* const frame = new CMainFrame;  // deletes itself
};
