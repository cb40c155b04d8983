/*
 * Builds the gallery's grid pages, from editable cells, groups and filters to trees, virtual rows
 * and a report, and a window that shows a grid in print preview. Each page gets its grid from
 * AddGrid, which also attaches the checks that hold for it, and then fills it with rows or names a
 * callback that supplies them. The buttons beside a grid act through lambdas that hold a reference
 * to it, so the grid has to live as long as they do. Groups, filters and the report share
 * AddColumnActions, which asks ChooseColumn for a column and restores the current row afterwards.
 */
#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "tools/gallery/exhibits/grid/Orders.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/grid/GridView.h"
#include "uilib/grid/exchange/GridSerializeManager.h"
#include "uilib/grid/report/ReportCtrl.h"

namespace gallery {

namespace {

constexpr int kWidth = 788;

// Any class derived from the grid can be named, as the report page does; the checks below then
// apply to it as well.
template <class Grid = CZavuGridCtrl>
Grid& AddGrid(Page& page, int width, int height) {
    auto& grid = AddThemed<Grid>(page, nullptr, width, height, WS_TABSTOP | WS_BORDER);
    Invariant(grid, "the selected ranges lie in the grid", [&grid] {
        return std::ranges::all_of(grid.GetSelectedRanges(), [&grid](const CZavuGridRange& range) {
            // Both ends are inclusive indices, so they must be less than the counts. An empty
            // selection passes.
            return range.m_nBottom < grid.CountShownRows() && range.m_nRight < grid.GetColumnCount();
        });
    });
    Invariant(grid, "only the current item has an editor", [&grid] {
        const CZavuGridRow* row = grid.GetEditedRow();
        return !row || row->GetEditedItem() == grid.GetCurSelItem();
    });
    return grid;
}

void AddAction(Page& page, LPCTSTR text, int width, std::function<void()> action) {
    page.OnClick(AddThemed<CZavuButton>(page, text, width, 24), std::move(action));
}

void AddSwitch(Page& page, LPCTSTR text, int width, std::function<void(bool)> set) {
    auto& box = AddThemed<CZavuButton>(page, text, width, 24, WS_TABSTOP | BS_AUTOCHECKBOX);
    // The box is held by reference because it stays on the page, while set is a parameter and must
    // be copied. An automatic check box has already changed its state when the click arrives.
    page.OnClick(box, [&box, set] { set(box.GetCheck()); });
}

void AddMirrorSwitch(Page& page, CZavuGridCtrl& grid) {
    // The style bit is removed first and added again only when the switch is on.
    AddSwitch(page, u"&Right to left", 100,
              [&grid](bool on) { grid.ModifyStyleEx(WS_EX_LAYOUTRTL, on ? WS_EX_LAYOUTRTL : 0); });
}

const ShownPage cells(kLibrary, u"Grid: cells", [](Page& page) {
    auto& grid = AddGrid(page, kWidth, 596);
    grid.m_Options.rowHeader = grid.m_Options.lineNumbers = grid.m_Options.selectionBorderDragging = true;
    grid.m_Options.minScale = 0.5;
    grid.m_Options.maxScale = 3;
    grid.EnableMarkSortedColumn();
    FillOrders(grid, 120);
    grid.GetColumnsInfo().SetFreezeColumns(1);
    // The text goes into the top left cell of the range that is merged below, row 3 in the column
    // Town.
    CZavuGridItem& merged = *grid.GetItem(CZavuGridItemID(3, Town));
    merged.SetValue(_variant_t(u"Three rows and two columns, merged"));
    merged.SetItemFlags(CZavuGridItem::MultiLine | CZavuGridItem::WordWrap);
    // The order is left, top, right, bottom, both ends included: the columns Town to State and the
    // rows 3 to 5.
    grid.MergeRange({Town, 3, State, 5});
    grid.AdjustLayout();
    grid.SetCurSel(CZavuGridItemID(1, State));
    AddAction(page, u"Cu&t", 70, [&grid] { grid.Cut(); });
    AddAction(page, u"&Copy", 70, [&grid] { grid.Copy(); });
    AddAction(page, u"&Paste", 70, [&grid] { grid.Paste(); });
    AddAction(page, u"C&lear", 70, [&grid] { grid.ClearSelectedItems(); });
    AddAction(page, u"&Find...", 70, [&grid] { grid.OpenFindDialog(); });
    AddSwitch(page, u"Read &only", 90, [&grid](bool on) { grid.m_Options.readOnly = on; });
    AddSwitch(page, u"&Disabled", 90, [&grid](bool on) { grid.EnableWindow(!on); });
    AddMirrorSwitch(page, grid);
});

/// The current item's; where only whole rows are selected, the user says which. -1: none.
int ChooseColumn(CZavuGridCtrl& grid) {
    if (!grid.m_Options.wholeRowSelection) {
        // Without a current item the column is negative, and the first one is taken.
        return std::max(grid.GetCurSelItemID().m_nColumn, 0);
    }
    CMenu menu;
    menu.CreatePopupMenu();
    for (int column = 0; column < grid.GetColumnCount(); ++column) {
        // The ids start at 1, because TrackPopupMenu returns 0 when the menu is dismissed. Column
        // 3 has id 4 and comes back as 4 - 1 = 3, while a dismissed menu gives -1.
        menu.AppendMenu(MF_STRING, column + 1, grid.GetColumnName(column));
    }
    CRect place;
    grid.GetWindowRect(&place);
    // The page may be left while the menu is open.
    const CZavuWeakPtr<CWnd> alive(&grid);
    const int chosen = static_cast<int>(menu.TrackPopupMenu(TPM_RETURNCMD, place.left, place.top, &grid));
    return alive ? chosen - 1 : -1;
}

/// What the mouse does on a header, for one column. The current row stays that.
void AddColumnActions(Page& page, CZavuGridCtrl& grid) {
    // The action is a plain function pointer, which the button's handler copies; the handler
    // outlives this call and keeps only the grid by reference.
    const auto add = [&](LPCTSTR text, int width, void (*act)(CZavuGridCtrl&, int)) {
        AddAction(page, text, width, [&grid, act] {
            const int column = ChooseColumn(grid);
            // This also covers a grid that went away with its page while the menu was open, so
            // nothing may touch the grid before this test.
            if (column < 0) {
                return;
            }
            // Groups are made anew, and their headings with them.
            const CZavuGridRow* row = grid.GetCurSel() && !grid.GetCurSel()->IsAutoGroup() ? grid.GetCurSel() : nullptr;
            act(grid, column);
            if (row) {
                const CZavuGridColumnsInfo& columns = grid.GetColumnsInfoConst();
                // After hiding, the chosen column has no place in the order any more, and the
                // current item moves to the first visible column of the same row.
                const bool isShown = columns.IndexToOrder(column) >= 0;
                grid.SetCurSel(CZavuGridItemID(row->GetRowId(), isShown ? column : columns.GetFirstVisibleColumn()));
                // Sorting or grouping may have carried the row out of sight.
                grid.EnsureVisible(grid.GetCurSel(), TRUE);
            }
            // Has to come before the grid takes the focus, since the clicked button is found
            // through it.
            if (auto* button = dynamic_cast<CButton*>(CWnd::GetFocus())) {
                // It is the page's default one no longer.
                button->SetButtonStyle(BS_PUSHBUTTON);
            }
            grid.SetFocus();
        });
    };
    add(u"&Sort", 70, [](CZavuGridCtrl& it, int column) { it.ToggleSortColumn(column); });
    add(u"&Group or ungroup", 120, [](CZavuGridCtrl& it, int column) {
        const CZavuGridColumnsInfo& columns = it.GetColumnsInfoConst();
        // A new group is put behind the existing ones and so becomes the innermost level.
        columns.IsGroupColumn(column) ? it.RemoveGroupByColumn(column)
                                      : it.InsertGroupByColumn(columns.GetGroupColumnCount(), column);
    });
    add(u"&Hide", 70, [](CZavuGridCtrl& it, int column) { it.SetColumnVisible(column, FALSE); });
    AddAction(page, u"&Columns...", 90, [&grid] { grid.ShowColumnChooser(TRUE, TRUE); });
}

const ShownPage groups(kLibrary, u"Grid: groups", [](Page& page) {
    auto& grid = AddGrid(page, kWidth, 596);
    grid.m_Options.groupByBox = true;
    grid.GetColumnsInfo().EnableMultiSort();
    FillOrders(grid, 60);
    // Town is the outer level, and State divides the rows within each town.
    grid.InsertGroupByColumn(0, Town);
    grid.InsertGroupByColumn(1, State);
    grid.SetSortColumn(Price, FALSE, TRUE);
    for (const int column : {Label, Code, Trend}) {
        grid.SetColumnVisible(column, FALSE);
    }
    AddColumnActions(page, grid);
    AddMirrorSwitch(page, grid);
});

const ShownPage filters(kLibrary, u"Grid: filters", [](Page& page) {
    auto& grid = AddGrid(page, kWidth, 596);
    grid.m_Options.rowHeader = true;
    FillOrders(grid, 300);
    grid.EnableFilterBar(TRUE, u"Contains");
    grid.EnableFilterPopup();
    grid.AdjustLayout();
    // Evaluated at each click, so the buttons follow the current item; with none, the first column
    // is used. Both handlers keep a copy of this lambda.
    const auto column = [&grid] { return std::max(grid.GetCurSelItemID().m_nColumn, 0); };
    AddAction(page, u"&Filter bar", 90, [&grid, column] { grid.SetFilterBarFocus(column()); });
    // No header button was clicked, so there is no rectangle to pass.
    AddAction(page, u"&Values...", 90, [&grid, column] { grid.OnHeaderFilterButtonClick(column(), CRect()); });
    AddColumnActions(page, grid);
});

// ---- a tree ----

CZavuGridRow* MakeFolder(CZavuGridCtrl& grid, const CString& name, int depth) {
    // Makes a row and, by calling itself with a smaller depth, all that lies below it. Depth 2
    // gives one folder, three folders in it and three documents in each of those, 13 rows in all;
    // depth 0 gives a single document.
    constexpr LPCTSTR kNames[] = {u"Plans", u"Letters", u"Accounts"};
    CZavuGridRow* row = grid.CreateRow(grid.GetColumnCount());
    row->GetItem(0)->SetValue(_variant_t(name));
    row->GetItem(1)->SetValue(_variant_t(depth > 0 ? u"Folder" : u"Document"));
    // Made up from the name and the depth: "Plans" has 5 * 47 = 235 as a folder of depth 1 and 5 *
    // 7 = 35 as a document.
    row->GetItem(2)->SetValue(_variant_t(LONG{name.GetLength() * (depth * 40 + 7)}));
    row->AllowSubItems(depth > 0);
    for (int index = 0; depth > 0 && index < std::ssize(kNames); ++index) {
        row->AddSubItem(MakeFolder(grid, kNames[index], depth - 1), FALSE);
    }
    return row;
}

const ShownPage tree(kLibrary, u"Grid: tree and dragged rows", [](Page& page) {
    page.Heading(u"Select rows and drag them, also to the other grid; with Ctrl to copy");
    // The first grid holds nested folders, the second only single documents, so rows can be
    // dragged between a deep tree and a flat list.
    for (const int depth : {2, 0}) {
        auto& grid = AddGrid(page, 388, 600);
        grid.m_Options.wholeRowSelection = grid.m_Options.rowDragging = true;
        grid.m_Options.editOnFirstClick = false;
        // Dragged data then consists of whole rows, not of single cells.
        grid.GetSerializeManager()->SetClipboardFormatType(CZavuGridSerializeManager::Rows);
        grid.GetColumnsInfo().EnableStretchMode();
        AddColumns(grid, {{u"Name", 150}, {u"Kind", 90}, {u"Size", 70}});
        grid.AddRow(grid.CreateCaptionRow(depth > 0 ? u"Archive" : u"On the desk"));
        for (const LPCTSTR town : kTowns) {
            grid.AddRow(MakeFolder(grid, town, depth));
        }
        CZavuGridRow* note = grid.CreateMultiLineRow(3);
        note->GetItem(0)->SetValue(_variant_t(u"A row of three lines, whose text is wrapped at the edge."));
        note->GetItem(0)->SetItemFlags(CZavuGridItem::MultiLine | CZavuGridItem::WordWrap);
        grid.m_Options.variableRowHeights = true;
        // Row 0 is the caption added above, so the note comes right below it. Variable heights are
        // allowed first, as the note is three lines high.
        grid.InsertRowAfter(0, note);
        grid.AdjustLayout();
    }
});

// ---- rows that are not there ----

BOOL GiveNumbers(ZAVU_GRID_VIRTUAL_DATA* data, LPARAM) {
    CString text;
    text.Format(u"%X", data->nRow + 1);
    // The order must match the columns that the page below adds, since the column number is the
    // index here.
    const _variant_t values[] = {_variant_t(kGoods[data->nRow % std::size(kGoods)]), _variant_t(LONG{data->nRow + 1}),
                                 _variant_t(text), _variant_t((data->nRow + 1) / 7.0)};
    // A request with a negative column is for no cell of these four and would read before the
    // array.
    if (data->nColumn >= 0) {
        data->varValue = values[data->nColumn];
    }
    return TRUE;
}

const ShownPage many(kLibrary, u"Grid: ten million rows", [](Page& page) {
    auto& grid = AddGrid(page, kWidth, 628);
    grid.m_Options.rowHeader = grid.m_Options.lineNumbers = grid.m_Options.readOnly = true;
    grid.m_Options.rowHeaderWidth = Page::Scaled(70);
    // A drag would have to fetch every selected row first.
    grid.m_Options.headerFlags = grid.m_Options.rowHeaderFlags = CZavuGridOptions::HeaderSelect;
    AddColumns(grid, {{u"Goods", 240}, {u"Number", 120}, {u"Hexadecimal", 120}, {u"A seventh", 120}});
    // The three columns of figures line up on the right; the goods stay as they are.
    for (const int column : {1, 2, 3}) {
        grid.GetColumnsInfo().GetColumn(column)->m_nAlign = HDF_RIGHT;
    }
    // Fixed colours would override the ones that a user of high contrast depends on.
    if (!GlobalData().IsHighContrast()) {
        ZAVU_GRID_COLOR_DATA colors;
        colors.oddRows.clrFill = RGB(238, 244, 252);
        colors.oddRows.clrText = RGB(0, 0, 0);
        grid.SetColors(colors);
    }
    // The callback is in place before the grid learns that it has rows to ask for.
    grid.EnableVirtualMode(TRUE, GiveNumbers);
    grid.SetVirtualRowCount(10'000'000);
});

// ---- a report ----

void FillReport(CZavuReportCtrl& report) {
    constexpr LPCTSTR kSentence = u"The carrier has confirmed the day, and asks that somebody be at the gate to sign. ";
    // The columns must stand in the order of Goods, Town, State and Amount, which serve as their
    // indices below.
    AddColumns(report, {{u"Goods", 260}, {u"Town", 120}, {u"State", 120}, {u"Amount", 80}});
    report.GetColumnsInfo().GetColumn(Amount)->m_nAlign = HDF_RIGHT;
    report.GetColumnsInfo().EnableStretchMode();
    for (int number = 0; number < 24; ++number) {
        // The cast relies on the report control making rows of its own class.
        auto* row = static_cast<CZavuReportRow*>(report.CreateRow(report.GetColumnCount()));
        row->GetItem(Goods)->SetValue(_variant_t(kGoods[number % std::size(kGoods)]));
        row->GetItem(Town)->SetValue(_variant_t(kTowns[number % std::size(kTowns)]));
        row->GetItem(State)->SetValue(_variant_t(kStates[number % std::size(kStates)]));
        row->GetItem(Amount)->SetValue(_variant_t(LONG{number * 53 % 400}));
        CString description;
        // Gives descriptions of 0 to 6 sentences: rows 0, 1, 2 and 3 get 0, 3, 6 and 2. Every
        // seventh row has none and shows the preview with an empty text.
        for (int count = number * 3 % 7; count > 0; --count) {
            description += kSentence;
        }
        row->SetDescription(description);
        report.AddRow(row);
    }
    report.m_Options.groupByBox = true;
    report.InsertGroupByColumn(0, State);
    report.EnablePreviewRow();
}

const ShownPage report(kLibrary, u"Grid: report", [](Page& page) {
    auto& list = AddGrid<CZavuReportCtrl>(page, kWidth, 596);
    FillReport(list);
    list.SetCurSelRow(list.GetRow(2));
    AddSwitch(page, u"&No preview", 100, [&list](bool off) { list.EnablePreviewRow(!off); });
    AddColumnActions(page, list);
});

// ---- on paper ----

class PrintedGrid : public CZavuGridView {
    DECLARE_DYNCREATE(PrintedGrid)
    DECLARE_MESSAGE_MAP()
};
// The frame makes the view from its runtime class alone, which needs dynamic creation.
IMPLEMENT_DYNCREATE(PrintedGrid, CZavuGridView)

BEGIN_MESSAGE_MAP(PrintedGrid, CZavuGridView)
ON_COMMAND(ID_FILE_PRINT, OnFilePrint)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
END_MESSAGE_MAP()

const ShownWindow printed(u"Grid on paper", [](CWnd&) {
    CCreateContext context;
    // Creating the frame with this context also creates the view inside it.
    context.m_pNewViewClass = RUNTIME_CLASS(PrintedGrid);
    auto* const frame = new CFrameWnd;  // deletes itself
    frame->Create(nullptr, u"Orders", WS_OVERLAPPEDWINDOW,
                  CRect(CPoint(20, 20), CSize(Page::Scaled(760), Page::Scaled(900))), nullptr, nullptr, 0, &context);
    frame->InitialUpdateFrame(nullptr, TRUE);
    // The grid belongs to the view, so it can be reached only after the frame has made that view.
    CZavuGridCtrl& grid = *static_cast<PrintedGrid*>(frame->GetActiveView())->GetGridCtrl();
    grid.m_Options.rowHeader = grid.m_Options.lineNumbers = grid.m_Options.groupByBox = true;
    FillOrders(grid, 100);
    grid.InsertGroupByColumn(0, Town);
    // Sent last, so that the preview finds the rows and their groups in place; the frame passes it
    // on to the active view.
    frame->SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW);
});

}  // namespace

}  // namespace gallery
