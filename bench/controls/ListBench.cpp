// What a list view costs: a page of a table's rows, and many rows. The yardstick is a plain vector of the same texts,
// and a repaint of the same window without rows.

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "bench/controls/Milliseconds.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/views/ListViewMessages.h"
#include "platform/windows/WindowPlatform.h"

namespace {

constexpr int kColumns = 10;

// Global, so that the lambdas without captures below reach it. It has to be set before the first
// Measure.
HWND list = nullptr;

// The factor exceeds the number of columns, so no two cells share a text: row 1, column 2 is "cell
// 7921". The largest number, for row 99,999, is about 792 million and fits an int.
std::u16string TextOf(int row, int column) {
    const std::string digits = std::to_string(row * 7919 + column);
    return u"cell " + std::u16string(digits.begin(), digits.end());
}

// Column 0 inserts the row and the others set texts in it, so column 0 has to come first. No
// message loop runs here; the pending paint happens in the UpdateWindow at the end and so counts.
void Fill(int rows) {
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < kColumns; ++column) {
            std::u16string text = TextOf(row, column);
            LVITEM item{};
            item.mask = LVIF_TEXT;
            item.iItem = row;
            item.iSubItem = column;
            // Points into the local text, which lives until the message has been handled.
            item.pszText = text.data();
            ::SendMessage(list, column == 0 ? LVM_INSERTITEM : LVM_SETITEMTEXT, static_cast<WPARAM>(row),
                          reinterpret_cast<LPARAM>(&item));
        }
    }
    ::UpdateWindow(list);
}

// The mean of one step with its repaint. Ten steps send the first value and the next ten the
// second, so 200 steps go there and back ten times.
double Steps(int count, UINT message, WPARAM first, WPARAM second) {
    return Milliseconds([&] {
               for (int step = 0; step < count; ++step) {
                   ::SendMessage(list, message, step % 20 < 10 ? first : second, 0);
                   ::UpdateWindow(list);
               }
           }) /
           count;
}

// Puts the larger value first. LVM_SORTITEMSEX passes the indices of the rows, so sorting turns
// the list around: for rows 3 and 7 the result is 1, and 7 comes before 3.
int Compare(LPARAM first, LPARAM second, LPARAM) {
    return first < second ? 1 : first > second ? -1 : 0;
}

// Expects an empty list and leaves one, so that it can be called again.
void Measure(int rows) {
    const double plain = Milliseconds([rows] {
        std::vector<std::u16string> texts;
        for (int row = 0; row < rows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                texts.push_back(TextOf(row, column));
            }
        }
    });
    ::UpdateWindow(list);
    // Has to run before Fill, as it is the repaint without rows.
    const double empty = Milliseconds([] {
        ::InvalidateRect(list, nullptr, TRUE);
        ::UpdateWindow(list);
    });
    std::printf("%d rows of %d columns:\n", rows, kColumns);
    // Each printf has just one timed argument, because the order in which arguments are evaluated
    // isn't fixed; the yardsticks are measured beforehand.
    std::printf("  fill and show          %8.2f ms  (a plain vector: %.2f ms)\n", Milliseconds([rows] { Fill(rows); }),
                plain);
    constexpr int kSteps = 200;
    std::printf("  scroll a page          %8.3f ms  (repaint without rows: %.3f ms)\n",
                Steps(kSteps, WM_VSCROLL, SB_PAGEDOWN, SB_PAGEUP), empty);
    std::printf("  select the next row    %8.3f ms\n", Steps(kSteps, WM_KEYDOWN, VK_DOWN, VK_UP));
    std::printf("  select far away        %8.3f ms\n", Steps(kSteps, WM_KEYDOWN, VK_END, VK_HOME));
    std::printf("  select all             %8.2f ms\n", Milliseconds([] {
                    LVITEM item{};
                    // The mask says which bits of the state to change, and the index -1 in the
                    // message stands for all rows.
                    item.state = item.stateMask = LVIS_SELECTED;
                    ::SendMessage(list, LVM_SETITEMSTATE, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&item));
                    ::UpdateWindow(list);
                }));
    std::printf("  sort                   %8.2f ms\n", Milliseconds([] {
                    ::SendMessage(list, LVM_SORTITEMSEX, 0, reinterpret_cast<LPARAM>(Compare));
                    ::UpdateWindow(list);
                }));
    // Only the deletion is timed; the repaint is left to the UpdateWindow at the start of the next
    // Measure.
    std::printf("  delete all             %8.2f ms\n",
                Milliseconds([] { ::SendMessage(list, LVM_DELETEALLITEMS, 0, 0); }));
}

}  // namespace

int main() {
    // The last argument 0 lets a platform from the environment win, so the benchmark can also run
    // on a real display.
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    controls::RegisterStandardControls();
    const HWND frame = ::CreateWindowEx(0, u"#32770", nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 1000, 800, nullptr, nullptr,
                                        nullptr, nullptr);
    list = ::CreateWindowEx(0, WC_LISTVIEW, nullptr, WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_SHOWSELALWAYS, 0, 0, 1000,
                            800, frame, nullptr, nullptr, nullptr);
    ::SendMessage(list, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_GRIDLINES | LVS_EX_FULLROWSELECT);
    std::u16string title = u"Column";
    for (int column = 0; column < kColumns; ++column) {
        LVCOLUMN titled{};
        titled.mask = LVCF_TEXT | LVCF_WIDTH;
        // Ten columns of 100 fill the window's width of 1000 exactly.
        titled.cx = 100;
        titled.pszText = title.data();
        ::SendMessage(list, LVM_INSERTCOLUMN, static_cast<WPARAM>(column), reinterpret_cast<LPARAM>(&titled));
    }
    Measure(500);
    Measure(500);  // with the fonts known
    Measure(100'000);
    ::DestroyWindow(frame);
}
