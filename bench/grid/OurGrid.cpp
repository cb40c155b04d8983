#include "bench/grid/Work.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "platform/desktop/Language.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/grid/GridCtrl.h"

namespace {

void Paint() {
    MSG message;
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        ::DispatchMessage(&message);
    }
}

_variant_t ValueOf(const Record& record, int column) {
    constexpr DATE k1970 = 25569;
    switch (column) {
        case 4:
        case 5:
            return LONG{record.integers[column - 4]};
        case 6:
        case 7:
            return record.fractions[column - 6];
        case 8:
            return {k1970 + record.day, VT_DATE};
        case 9:
            return record.flag;
        default:
            return record.texts[column].c_str();
    }
}

struct Window {
    explicit Window(int columns = kColumns) {
        const CRect whole(0, 0, kWidth, kHeight);
        frame.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, whole, nullptr, 0);
        grid.Create(WS_CHILD | WS_VISIBLE, whole, &frame, 1);
        for (int column = 0; column < columns; ++column) {
            grid.InsertColumn(column, u"Column", kColumnWidth);
        }
        grid.SetFocus();
        Paint();
    }
    ~Window() { frame.DestroyWindow(); }

    void Fill(const std::vector<Record>& records, int count) {
        const int columns = grid.GetColumnCount();
        for (int index = 0; index < count; ++index) {
            CZavuGridRow* row = grid.CreateRow(columns);
            for (int column = 0; column < columns; ++column) {
                row->GetItem(column)->SetValue(ValueOf(records[index % records.size()], column), FALSE);
            }
            grid.AddRow(row, FALSE);
        }
        grid.AdjustLayout();
    }

    CWnd frame;
    CZavuGridCtrl grid;
};

void Time(Figures& figures, const std::string& name, const auto& work) {
    figures.Measure(name, [&work] {
        work();
        Paint();
    });
}

void MeasureTable(Figures& figures, const std::vector<Record>& records) {
    Window window;
    CZavuGridCtrl& grid = window.grid;
    const double before = BytesInUse();
    Time(figures, "fill", [&] { window.Fill(records, kRows); });
    // Rows and items come from pools, which the heap knows nothing of.
    constexpr double kPooled = sizeof(CZavuGridItem) + static_cast<double>(sizeof(CZavuGridRow)) / kColumns;
    figures.Add("bytes a cell", (BytesInUse() - before) / kRows / kColumns + kPooled);
    grid.SetCurSel(CZavuGridItemID(0, 0));
    for (int step = 0; step < kSteps; ++step) {
        Time(figures, "arrow key", [&] { grid.SendMessage(WM_KEYDOWN, VK_DOWN); });
    }
    for (int step = 0; step < kSteps; ++step) {
        Time(figures, "repaint", [&] { grid.Invalidate(); });
        Time(figures, "page down", [&] { grid.ScrollVert(SB_PAGEDOWN); });
        Time(figures, "scroll a line", [&] { grid.ScrollVert(SB_LINEDOWN); });
    }
    Time(figures, "copy", [&] {
        grid.SelectAll();
        CString text;
        grid.ExportRangeToText(text, grid.GetSelectedRanges().back(), CZavuGridExport::ExportTabbed);
        ::OpenClipboard(grid);
        ::EmptyClipboard();
        CZavuGridCtrl::PutTextOnClipboard(text, text.GetLength());
        ::CloseClipboard();
    });
    grid.ClearSelection();
    grid.EnableFilterBar();
    Paint();
    Time(figures, "filter", [&] { grid.ApplyColumnFilter(kFilteredColumn, kFilterText); });
    grid.ClearFilterBar();
    Time(figures, "sort by text", [&] { grid.SetSortColumn(kTextColumn); });
    Time(figures, "sort by number", [&] { grid.SetSortColumn(kNumberColumn); });
    SetUserLocale(desktop::ReadLocale("de_DE"));
    Time(figures, "sort by text, German", [&] { grid.SetSortColumn(kTextColumn); });
    SetUserLocale({});
    grid.GetItem(CZavuGridItemID(kRows / 2, kNumberColumn))->EmptyValue(FALSE);
    Time(figures, "sort, one is empty", [&] { grid.SetSortColumn(kNumberColumn); });
}

/// The command also writes every item with its settings, for pasting into a grid. The peers have nothing like it.
void MeasureWholeCopy(Figures& figures, const std::vector<Record>& records) {
    Window window;
    window.Fill(records, kRows);
    window.grid.SelectAll();
    Time(figures, "copy, with own format", [&] { window.grid.Copy(CZavuGridExport::ExportTabbed); });
}

void MeasureEnd(Figures& figures, const std::vector<Record>& records, int count) {
    Window window;
    CZavuGridCtrl& grid = window.grid;
    window.Fill(records, count);
    grid.SetCurSel(CZavuGridItemID(count - 1, 0));
    grid.ScrollVert(SB_BOTTOM);
    Paint();
    const std::string size = " " + std::to_string(count);
    for (int step = 0; step < 10 * kSteps; ++step) {
        Time(figures, "paint" + size, [&] { grid.Invalidate(); });
        Time(figures, "key" + size, [&] { grid.SendMessage(WM_KEYDOWN, step % 2 ? VK_DOWN : VK_UP); });
    }
    for (int step = 0; step < 10 * kSteps; ++step) {
        Time(figures, "scroll" + size, [&] { grid.ScrollVert(step % 2 ? SB_LINEDOWN : SB_LINEUP); });
    }
}

void MeasureVirtual(Figures& figures, const std::vector<Record>& records) {
    Window window;
    const auto give = [](ZAVU_GRID_VIRTUAL_DATA* data, LPARAM parameter) -> BOOL {
        if (data->nColumn >= 0) {
            data->varValue = ValueOf(reinterpret_cast<const Record*>(parameter)[data->nRow % kRows], data->nColumn);
        }
        return TRUE;
    };
    Time(figures, "virtual: set up", [&] {
        window.grid.EnableVirtualMode(TRUE, give, reinterpret_cast<LPARAM>(records.data()));
        window.grid.SetVirtualRowCount(kVirtualRows);
    });
    Time(figures, "virtual: to the end", [&] { window.grid.ScrollVert(SB_BOTTOM); });
}

}  // namespace

Figures MeasureOurs(const std::vector<Record>& records) {
    CWinApp program(u"Grid benchmark");
    controls::RegisterStandardControls();
    Figures figures;
    for (int round = 0; round < kRounds; ++round) {
        MeasureTable(figures, records);
        MeasureVirtual(figures, records);
    }
    MeasureWholeCopy(figures, records);
    for (const int count : {1000, 1'000'000}) {
        MeasureEnd(figures, records, count);
    }
    return figures;
}
