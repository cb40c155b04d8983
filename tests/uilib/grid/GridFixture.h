#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "platform/base/text/HostText.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/platform/base/UserLocale.h"
#include "uilib/grid/GridCtrl.h"

using Id = CZavuGridItemID;
using Texts = std::vector<std::string>;

/// A window on the screen that writes down what its grid tells it.
class GridOwner : public CWnd {
public:
    GridOwner() {
        CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, CRect(0, 0, 640, 600),
                 nullptr, 0);
    }
    ~GridOwner() override { DestroyWindow(); }

    /// It may be a dialog.
    BOOL PreTranslateMessage(MSG* message) override {
        return CWnd::PreTranslateMessage(message) || (isDialog && IsDialogMessage(message));
    }
    int Count(UINT message) const { return static_cast<int>(std::ranges::count(heard, message)); }

    bool isDialog = false;
    std::vector<UINT> heard;
    std::vector<UINT> commands;  ///< of menus
    std::function<LRESULT(UINT, LPARAM)> answer;
    std::function<void()> onMenu;
    std::function<void(const NMHDR&)> onNotify;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        constexpr UINT kFirstRegistered = 0xC000;
        if (message == WM_COMMAND && lParam == 0) {
            commands.push_back(LOWORD(wParam));
        }
        if (message == WM_CONTEXTMENU && onMenu) {
            onMenu();
        }
        if (message == WM_NOTIFY && onNotify) {
            onNotify(*reinterpret_cast<const NMHDR*>(lParam));
        }
        if (message < kFirstRegistered) {
            return CWnd::WindowProc(message, wParam, lParam);
        }
        heard.push_back(message);
        return answer ? answer(message, lParam) : 0;
    }
};

/// Never asks the user.
class WillingGrid : public CZavuGridCtrl {
public:
    BOOL ConfirmClear() override { return ++questions, agrees; }
    int questions = 0;
    bool agrees = true;
};

inline CZavuGridRow* AddRow(CZavuGridCtrl& grid, std::initializer_list<_variant_t> values) {
    CZavuGridRow* row = grid.CreateRow(grid.GetColumnCount());
    for (int column = 0; const _variant_t& value : values) {
        row->GetItem(column++)->SetValue(value);
    }
    grid.AddRow(row);
    return row;
}

inline CZavuGridRow* AddChild(CZavuGridCtrl& grid, CZavuGridRow* parent, LPCTSTR text = u"") {
    CZavuGridRow* child = grid.CreateRow(grid.GetColumnCount());
    child->GetItem(0)->SetValue(_variant_t(text));
    parent->AllowSubItems();
    parent->AddSubItem(child);
    user::Pump();
    return child;
}

/// Columns "A", "B" and so on, with the texts "a0", "b0"; "a1", "b1" and so on.
inline void Fill(CZavuGridCtrl& grid, int rows, int columns, int width = 80) {
    for (int column = 0; column < columns; ++column) {
        grid.InsertColumn(column, CString(static_cast<WCHAR>(u'A' + column)), width);
    }
    for (int id = 0; id < rows; ++id) {
        CZavuGridRow* row = AddRow(grid, {});
        for (int column = 0; column < columns; ++column) {
            CString text;
            text.Format(u"%c%d", static_cast<WCHAR>(u'a' + column), id);
            row->GetItem(column)->SetValue(_variant_t(text));
        }
    }
    user::Pump();
}

/// The rows that are shown, each as its items in the shown order, or as its name in brackets.
inline Texts Shown(CZavuGridCtrl& grid) {
    Texts texts;
    grid.ForEachRow(0, grid.CountShownRows() - 1, [&](CZavuGridRow& row) {
        CString text;
        for (const int column : grid.GetColumnsInfo().GetShownColumns()) {
            text += row.GetItem(column) ? row.GetItem(column)->FormatItem() + u" " : CString();
        }
        text = row.IsAutoGroup() ? u"[" + row.GetName() + u"]" : text.Left(text.GetLength() - 1);
        texts.push_back(ToUtf8(text));
        return true;
    });
    return texts;
}

inline void Select(CZavuGridCtrl& grid, Id from, Id to) {
    grid.SetCurSel(from);
    grid.SetCurSel(to, GridSelect::Extend | GridSelect::ByKeyboard);
}

template <class Grid>
class FixtureOf : public testing::Test {
protected:
    FixtureOf() {
        grid.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 600, 280), &owner, 7);
        owner.SetActiveWindow();
        grid.SetFocus();
        user::Pump();
    }

    CPoint Middle(int row, int column) { return grid.GetItem(Id(row, column))->GetRect().CenterPoint(); }
    CRect Header(int column) {
        CRect rect;
        grid.GetColumnsInfo().GetColumnRect(column, rect);
        return rect;
    }
    static void Type(std::string_view text) { user::Type(FromUtf8(text).View()); }
    void Drag(CPoint from, CPoint to) { user::Drag(grid, from, to); }
    /// What painting only the changes has left on the screen is what painting everything gives.
    void ExpectNothingStale(UINT more = 0) {
        user::Pump();
        const auto seen = [this] {
            // Of the screen, since the grid's own context leaves out its children.
            CClientDC dc(nullptr);
            CPoint corner;
            grid.ClientToScreen(&corner);
            std::vector<COLORREF> pixels;
            for (int y = 0; y < 280; ++y) {
                for (int x = 0; x < 600; x += 3) {
                    pixels.push_back(dc.GetPixel(corner.x + x, corner.y + y));
                }
            }
            return pixels;
        };
        const std::vector<COLORREF> before = seen();
        grid.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_ERASE | more);
        const std::vector<COLORREF> after = seen();
        const auto index = std::ranges::mismatch(before, after).in1 - before.begin();
        EXPECT_EQ(index, std::ssize(before)) << "at " << index % 200 * 3 << ", " << index / 200;
    }

    const UserLocale american;
    TestProgram program;
    GridOwner owner;
    Grid grid;
};

using GridTest = FixtureOf<WillingGrid>;
