#include "bench/ProcessorTime.h"
#include "bench/growth/Growth.h"
#include "uilib/grid/GridCtrl.h"

namespace {

double AddColumns(int size) {
    CWnd parent;
    parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 600, 400), nullptr, 0);
    CZavuGridCtrl grid;
    grid.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 600, 400), &parent, 1);
    const double time = ProcessorTime([&] {
        for (int column = 0; column < size; ++column) {
            grid.InsertColumn(column, u"Column", 60);
        }
        grid.AdjustLayout();
        grid.UpdateWindow();
    });
    parent.DestroyWindow();
    return time;
}

}  // namespace

std::vector<Job> GridJobs() {
    return {
        {"columns added to a grid", 5'000, AddColumns},
    };
}
