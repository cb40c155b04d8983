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

/// Tells its owner nothing of the ranges, so that the rest of the work is seen.
class QuietGrid : public CZavuGridCtrl {
protected:
    void OnBeginDragSelection(const CZavuGridRange&, BOOL) override {}
    void OnEndDragSelection(const CZavuGridRange&, BOOL) override {}
};

/// Every other cell of a column, one by one as by clicks with Ctrl, and each is painted.
template <class Grid>
double ChooseCells(int size) {
    CWnd parent;
    parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 600, 400), nullptr, 0);
    Grid grid;
    grid.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 600, 400), &parent, 1);
    for (int column = 0; column < 5; ++column) {
        grid.InsertColumn(column, u"Column", 60);
    }
    for (int row = 0; row < 2 * size; ++row) {
        grid.AddRow(grid.CreateRow(5), FALSE);
    }
    grid.AdjustLayout();
    grid.UpdateWindow();
    const double time = ProcessorTime([&] {
        for (int cell = 0; cell < size; ++cell) {
            grid.SetCurSel(CZavuGridItemID(2 * cell, 1), GridSelect::ByMouse | GridSelect::Add);
            grid.EnsureVisible(grid.GetCurSel(), FALSE);
            grid.UpdateWindow();
        }
    });
    parent.DestroyWindow();
    return time;
}

}  // namespace

std::vector<Job> GridJobs() {
    // The owner hears of all ranges at each change: twice as many cells are four times as many notices.
    constexpr double kSquare = 4.2;
    return {
        {"single cells of a grid chosen with Ctrl", 1'000, ChooseCells<CZavuGridCtrl>, "ms", kSquare},
        {"the same without a notice of each range", 1'000, ChooseCells<QuietGrid>},
        {"columns added to a grid", 5'000, AddColumns},
    };
}
