// Takes the pictures of the manual: the application itself, opening a sample backup step by step without a display.

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <string>

#include "platform/app/dialogs/PropertySheet.h"
#include "platform/base/files/Path.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/views/ListViewMessages.h"
#include "platform/controls/views/TreeMessages.h"
#include "platform/windows/queue/Timer.h"
#include "res/resource.h"
#include "shell/QuendrilApp.h"
#include "shell/frame/FrameMessages.h"
#include "shell/frame/WorkState.h"
#include "tools/Usage.h"
#include "tools/inspect/WindowReport.h"

namespace {

constexpr UINT kStepMilliseconds = 60;
// The limit is for the whole run, not for one step: 1000 ticks of 60 ms are about a minute.
constexpr int kMostTicks = 1000;

// Both paths are set in main before the timer starts, and the steps just read them.
std::filesystem::path backup;
std::filesystem::path folder;

void Fail(const char* why) {
    std::cerr << "manualpictures: " << why << "\n";
    // Ends the process at once, without destructors or the application's own shutdown, so it can
    // be called from the middle of a step.
    std::_Exit(EXIT_FAILURE);
}

void Take(HWND window, const char* name) {
    if (!inspect::SavePicture(window, (folder / name).string() + ".png")) {
        Fail("a picture can't be saved");
    }
}

HWND Frame() {
    return AfxGetMainWnd()->m_hWnd;
}

/// The dialog that is open over the main window; null when there is none.
HWND TopDialog() {
    // Without a popup this call returns the frame itself, hence the comparison. A popup that is
    // still hidden counts as none, so the steps wait for it.
    const HWND popup = ::GetLastActivePopup(Frame());
    return popup != Frame() && ::IsWindowVisible(popup) ? popup : nullptr;
}

// Searches depth first: a child is compared before its own children, and these before its next
// sibling. Null means that nothing below the parent has the class.
HWND FindBelow(HWND parent, LPCTSTR className) {
    for (HWND child = ::GetWindow(parent, GW_CHILD); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        WCHAR name[64] = u"";
        ::GetClassName(child, name, 64);
        if (std::u16string_view(name) == className) {
            return child;
        }
        if (const HWND found = FindBelow(child, className)) {
            return found;
        }
    }
    return nullptr;
}

// Looks only in visible pages. A control found here therefore also tells a step that the wizard
// has reached the page it waits for.
HWND InPage(HWND wizard, int control) {
    for (HWND page = ::GetWindow(wizard, GW_CHILD); page; page = ::GetWindow(page, GW_HWNDNEXT)) {
        if (const HWND found = ::IsWindowVisible(page) ? ::GetDlgItem(page, control) : nullptr) {
            return found;
        }
    }
    return nullptr;
}

void PressWizard(HWND wizard, int button) {
    ::PostMessage(wizard, PSM_PRESSBUTTON, static_cast<WPARAM>(button), 0);
}

// Each step answers whether it could be done yet.

bool ChooseFile() {
    const HWND wizard = TopDialog();
    const HWND path = wizard ? InPage(wizard, IDC_BAK_PATH) : nullptr;
    if (!path) {
        return false;
    }
    ::SetWindowText(path, FromHostPath("/backups/Shop.bak").GetString());
    // The picture is taken while the field shows the sample path; the real path replaces it
    // afterwards, before Next is pressed.
    Take(wizard, "source");
    ::SetWindowText(path, FromHostPath(backup.string()).GetString());
    // The button press is posted, so this step returns before the wizard changes its page. The
    // next step finds out by itself when the new page is there.
    PressWizard(wizard, PSBTN_NEXT);
    return true;
}

bool ChooseSet() {
    const HWND wizard = TopDialog();
    const HWND list = wizard ? InPage(wizard, IDC_SET_LIST) : nullptr;
    // The page can be visible before its list is filled, so an empty list means trying again at
    // the next tick.
    if (!list || ::SendMessage(list, LVM_GETITEMCOUNT, 0, 0) == 0) {
        return false;
    }
    LVITEM item{};
    // The mask names the bits to change and the state gives their new values; with both the same,
    // the row gets selected and focused. The message goes to item 0, the first row.
    item.state = item.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
    ::SendMessage(list, LVM_SETITEMSTATE, 0, reinterpret_cast<LPARAM>(&item));
    ::SetWindowText(InPage(wizard, IDC_SELECTED_FILE), u"/backups/Shop.bak");
    Take(wizard, "sets");
    PressWizard(wizard, PSBTN_NEXT);
    return true;
}

bool Finish() {
    const HWND wizard = TopDialog();
    if (!wizard || !InPage(wizard, IDC_SUMMARY)) {
        return false;
    }
    PressWizard(wizard, PSBTN_FINISH);
    return true;
}

HTREEITEM Next(HWND tree, WPARAM relation, HTREEITEM item) {
    return reinterpret_cast<HTREEITEM>(::SendMessage(tree, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
}

bool ShowTable() {
    // The wizard has to be closed and the work behind it done before the tree is read.
    if (TopDialog() || g_bBusy) {
        return false;
    }
    const HWND tree = FindBelow(Frame(), u"SysTreeView32");
    const HTREEITEM database = Next(tree, TVGN_CHILD, Next(tree, TVGN_ROOT, nullptr));
    const HTREEITEM tables = Next(tree, TVGN_CHILD, database);
    // Goes from the root to its first child, on to that one's first child, and there to the second
    // entry. While that entry doesn't exist yet, the step is repeated.
    const HTREEITEM customers = Next(tree, TVGN_NEXT, Next(tree, TVGN_CHILD, tables));
    if (!customers) {
        return false;
    }
    ::SendMessage(Frame(), UWM_SHOW_TREE_ITEM, reinterpret_cast<WPARAM>(customers), TRUE);
    ::SendMessage(tree, WM_KEYDOWN, VK_SPACE, 0);
    return true;
}

bool OpenSaving() {
    // This step has no condition of its own: it runs one tick after ShowTable has succeeded, and
    // messages can be handled in between.
    Take(Frame(), "objects");
    ::PostMessage(Frame(), WM_COMMAND, ID_SAVE_OBJECTS, 0);
    return true;
}

bool ChooseTarget() {
    const HWND dialog = TopDialog();
    const HWND files = dialog ? ::GetDlgItem(dialog, IDC_TARGET_FILES) : nullptr;
    if (!files) {
        return false;
    }
    ::SendMessage(files, BM_CLICK, 0, 0);
    ::SetWindowText(::GetDlgItem(dialog, IDC_SAVING_FOLDER), u"/recovered");
    Take(dialog, "saving");
    // The last step ends the program itself instead of returning true.
    std::_Exit(EXIT_SUCCESS);
}

void TakeStep(HWND, UINT, UINT_PTR, DWORD) {
    // The order is that of the pictures. The index can't pass the end, because ChooseTarget either
    // returns false or ends the process.
    static constexpr bool (*kSteps[])() = {ChooseFile, ChooseSet, Finish, ShowTable, OpenSaving, ChooseTarget};
    static std::size_t step = 0;
    static int ticks = 0;
    static bool isTaking = false;
    // Ticks that arrive during a step count too, so a step that hangs while messages are still
    // handled also runs into the limit.
    if (++ticks > kMostTicks) {
        Fail("the program does not come to the next picture");
    }
    // Steps may handle messages themselves.
    if (!isTaking) {
        // A tick handled inside a step would otherwise start the same step again, since the index
        // moves on only after the step has returned.
        isTaking = true;
        step += kSteps[step]() ? 1 : 0;
        isTaking = false;
    }
}

// Constructed before main runs, as AfxWinMain works on the one global application object.
CquendrilApp theApp;

}  // namespace

int main(int argumentCount, char* arguments[]) {
    if (argumentCount != 3) {
        return TellUsage(argumentCount, arguments, "usage: manualpictures BACKUP FOLDER\n");
    }
    backup = std::filesystem::absolute(arguments[1]);
    folder = std::filesystem::absolute(arguments[2]);
    ::SetTimer(nullptr, 0, kStepMilliseconds, TakeStep);
    // The count of 1 covers just the program's name, so the two paths are not passed on as the
    // application's arguments. The message loop in here delivers the ticks of the timer set above.
    return AfxWinMain(1, arguments);
}
