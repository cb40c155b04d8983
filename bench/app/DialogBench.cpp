// How long a user waits for a dialog: from the click until all of it is painted. The yardstick is the same dialog
// without controls.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/Dialog.h"

namespace {

using Clock = std::chrono::steady_clock;

/// Ends as soon as it has been painted.
class MeasuredDialog : public CDialog {
public:
    explicit MeasuredDialog(int controls) {
        constexpr LPCTSTR kKinds[] = {u"Static", u"Edit", u"Button", u"ComboBox", u"ListBox"};
        constexpr int kColumns = 5;
        DialogTemplate dialog;
        dialog.title = u"Measured";
        dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU;
        dialog.width = 300;
        dialog.height = 200;
        for (int index = 0; index < controls; ++index) {
            DialogControl control;
            control.className = kKinds[index % kColumns];
            control.id = static_cast<DWORD>(100 + index);
            control.text.text = u"Some text";
            control.style = WS_VISIBLE | WS_TABSTOP | WS_BORDER;
            control.x = static_cast<SHORT>(5 + index % kColumns * 58);
            control.y = static_cast<SHORT>(5 + index / kColumns * 30);
            control.width = 54;
            control.height = 26;
            dialog.controls.push_back(control);
        }
        InitModalIndirect(dialog);
    }

protected:
    /// Comes when the dialog has been shown.
    LRESULT OnIdle(WPARAM, LPARAM) {
        RedrawWindow(nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
        EndDialog(IDOK);
        return FALSE;
    }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(MeasuredDialog, CDialog)
ON_MESSAGE(WM_KICKIDLE, OnIdle)
END_MESSAGE_MAP()

/// The median of many runs, in milliseconds.
double Open(int controls) {
    std::vector<double> times;
    for (int run = 0; run < 51; ++run) {
        MeasuredDialog dialog(controls);
        const auto start = Clock::now();
        if (dialog.DoModal() != IDOK) {
            std::fputs("the dialog can't be made\n", stderr);
            std::exit(1);
        }
        times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::nth_element(times, times.begin() + 25);
    return times[25];
}

}  // namespace

int main() {
    CWinThread program;
    Open(0);
    std::printf("dialog without controls %6.2f ms\n", Open(0));
    std::printf("dialog with 30 controls %6.2f ms\n", Open(30));
    return 0;
}
