// A program stores what stands in a form when a field of it is left, and fills the table beside it anew. The press that
// leaves the field is for the record that the user has seen under the mouse.

#include "platform/app/controls/Edit.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/View.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

class FormField : public CEdit {
public:
    std::function<void()> onLeft;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        const LRESULT answer = CEdit::WindowProc(message, wParam, lParam);
        if (const auto left = message == WM_KILLFOCUS ? std::exchange(onLeft, nullptr) : nullptr) {
            left();
        }
        return answer;
    }
};

struct PlainView : CView {
    void OnDraw(CDC*) override {}
};

enum class Kind { Refilled, RowByRow, Sorted, Grouped, Virtual };
enum class Place { Beside, OtherWindow, View };

struct Record {
    CString name;
    int key;
};
using Records = std::vector<Record>;

class FormBesideGridTest : public GridTest {
protected:
    ~FormBesideGridTest() override { grid.EnableVirtualMode(FALSE); }

    void Open(Kind with) {
        kind = with;
        grid.m_Options.editOnFirstClick = false;
        Fill(grid, 0, 2, 200);
        if (kind == Kind::Grouped) {
            grid.InsertGroupByColumn(0, 1);
        } else if (kind == Kind::Sorted) {
            grid.SetSortColumn(0);
        } else if (kind == Kind::Virtual) {
            const auto give = [](ZAVU_GRID_VIRTUAL_DATA* data, LPARAM records) -> BOOL {
                const Record& record = (*reinterpret_cast<const Records*>(records))[data->nRow];
                data->varValue = _variant_t(data->nColumn == 0 ? record.name : CString());
                data->dwData = data->nColumn < 0 ? record.key : 0;
                return TRUE;
            };
            grid.EnableVirtualMode(TRUE, give, reinterpret_cast<LPARAM>(&shown));
        }
    }
    void Show(const Records& records) {
        shown = records;
        if (kind == Kind::Virtual) {
            return grid.SetVirtualRowCount(static_cast<int>(records.size()));
        }
        while (kind == Kind::RowByRow && grid.GetRowCount() > 0) {
            grid.RemoveRowAt(0);
        }
        grid.RemoveAllRows();
        for (const auto& [name, key] : records) {
            AddRow(grid, {name, u"all"})->SetData(key);
        }
        grid.AdjustLayout();
    }
    CPoint PlaceOf(int row) { return Middle(row + (kind == Kind::Grouped), 0); }
    std::string GetSelected() {
        CZavuGridItem* const item = grid.GetItem(grid.GetLastSelItemID());
        return item ? ToUtf8(item->FormatItem()) : "";
    }

    Kind kind{};
    Records shown;
};

TEST_F(FormBesideGridTest, ARecordThatTheFormHasChangedIsFoundInItsPlaceWhateverWasSelected) {
    const Records before{{u"a", 7}, {u"b", 3}, {u"c", 9}};
    FormField field;
    field.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(0, 300, 200, 330), &owner, 2);
    Open(Kind::Refilled);
    for (const int selected : {-1, 0, 1}) {
        Show(before);
        grid.SetCurSel(selected < 0 ? CZavuGridItemID() : Id(selected, 0));
        field.SetFocus();
        field.onLeft = [&] { Show({before[0], {u"new", 3}, before[2]}); };
        user::Click(grid, PlaceOf(1));
        EXPECT_EQ(GetSelected(), "new") << selected;
    }
}

TEST_F(FormBesideGridTest, APressIsForTheRecordThatTheUserHasSeen) {
    constexpr int kInForm = 2;
    const Records before{{u"a", 7}, {u"b", 3}, {u"c", 9}, {u"d", 4}, {u"e", 5}};
    const struct {
        const char* what;
        Records after;
        int pressed;
        const char* selected;
        bool needsKeys = false;
    } answers[] = {
        {"all is as before", before, 1, "b"},
        {"the form's record has another name",
         {before[0], before[1], {u"new", 9}, before[3], before[4]},
         kInForm,
         "new"},
        {"another order", {before[4], before[3], before[2], before[1], before[0]}, 1, "b"},
        {"it has gone", {before[4], before[3], before[2], before[0]}, 1, ""},
        {"another name and place", {{u"0", 9}, before[0], before[1], before[3], before[4]}, kInForm, "0", true},
        {"one of its name has come for it", {before[0], before[2], before[3], before[4], {u"b", 8}}, 1, "", true},
    };
    for (const Kind with : {Kind::Refilled, Kind::RowByRow, Kind::Sorted, Kind::Grouped, Kind::Virtual}) {
        Open(with);
        for (const Place place : {Place::Beside, Place::OtherWindow, Place::View}) {
            GridOwner other;
            other.MoveWindow(CRect(650, 0, 900, 400));
            CWnd* form = place == Place::OtherWindow ? &other : &owner;
            CFrameWnd* frame = nullptr;
            if (place == Place::View) {
                form = frame = new CFrameWnd;  // it and its view delete themselves
                frame->Create(nullptr, u"", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(0, 0, 640, 600));
                auto* const view = new PlainView;
                view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 600, 280), frame, AFX_IDW_PANE_FIRST);
                frame->SetActiveView(view);
                grid.SetParent(view);
            }
            FormField field;
            field.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(0, 300, 200, 330), form, 2);
            for (const auto& [what, after, pressed, selected, needsKeys] : answers) {
                for (const auto button : {desktop::MouseButton::Left, desktop::MouseButton::Right}) {
                    SCOPED_TRACE(testing::Message()
                                 << what << ", table " << static_cast<int>(with) << ", place "
                                 << static_cast<int>(place) << ", button " << static_cast<int>(button));
                    if (needsKeys && with == Kind::Virtual) {
                        continue;
                    }
                    Show(before);
                    user::Pump();
                    user::Click(grid, PlaceOf(kInForm));
                    field.SetFocus();
                    field.onLeft = [&] { Show(after); };
                    user::Click(grid, PlaceOf(pressed), button);
                    EXPECT_FALSE(field.onLeft) << "the field has kept the keyboard";
                    EXPECT_EQ(GetSelected(), selected);
                }
            }
            grid.SetParent(&owner);
            if (frame) {
                frame->DestroyWindow();
            }
        }
        grid.EnableVirtualMode(FALSE);
        grid.RemoveAllRows();
        grid.SetSortColumn(-1);
        grid.RemoveAllColumns();
    }
}

TEST_F(FormBesideGridTest, WhatTheProgramPressesIsTheRowThatIsThereNow) {
    Open(Kind::Refilled);
    Show({{u"a", 7}, {u"b", 3}, {u"c", 9}});
    user::Pump();
    const CPoint point = PlaceOf(0);
    user::DoubleClick(grid, point);
    user::Click(grid, point);  // on the editor
    grid.EndEdit(GridEndEdit::Cancelled, FALSE);
    Show({{u"c", 9}, {u"b", 3}, {u"a", 7}});
    grid.SendMessage(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(point.x, point.y));
    grid.SendMessage(WM_LBUTTONUP, 0, MAKELPARAM(point.x, point.y));
    EXPECT_EQ(GetSelected(), "c");
}

}  // namespace
