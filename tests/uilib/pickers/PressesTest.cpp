// What is pressed holds the mouse until the button comes up, and no longer.

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/SliderCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "tests/uilib/pickers/BarHost.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Calendar.h"

namespace {

/// Controls that are all pressed in the same place, each brought to the top before.
class Presses : public testing::Test {
protected:
    Presses() {
        const auto add = [this](CWnd& control, CPoint point) { controls.emplace_back(&control, point); };
        const DWORD style = WS_CHILD | WS_VISIBLE;
        const CRect place(200, 100, 560, 340);
        constexpr CPoint kFirstRow(20, 5);
        constexpr CPoint kMiddle(100, 100);
        UINT id = 700;
        asking.Create(style, CRect(10, 100, 160, 124), &host, id++);
        edit.Create(style | WS_BORDER, CRect(place.TopLeft(), CSize(150, 24)), &host, id++);
        edit.EnableBrowseButton();
        add(edit, {142, 10});
        text.Create(style | ES_MULTILINE, place, &host, id++);
        add(text, kMiddle);
        list.Create(style | LBS_NOTIFY, place, &host, id++);
        list.AddString(u"One");
        add(list, kFirstRow);
        checks.Create(style | LBS_NOTIFY | LBS_OWNERDRAWVARIABLE | LBS_HASSTRINGS, place, &host, id++);
        checks.AddString(u"One");
        add(checks, {100, 5});
        slider.Create(style | TBS_VERT, place, &host, id++);
        add(slider, kMiddle);
        scrollBar.Create(style | WS_TABSTOP | SBS_VERT, place, &host, id++);
        scrollBar.SetVisualStyle(CZavuScrollBar::StyleColors);
        scrollBar.SetScrollRange(0, 100);
        add(scrollBar, kMiddle);
        tree.Create(style, place, &host, id++);
        tree.InsertItem(u"One");
        add(tree, kFirstRow);
        table.Create(style | LVS_LIST, place, &host, id++);
        table.InsertItem(0, u"One");
        add(table, kFirstRow);
        calendar.Create(style, place, &host, id++);
        add(calendar, kMiddle);
        colors.Create(u"", style, place, &host, id++);
        add(colors, kMiddle);
        planner.Create(style, place, &host, id++);
        add(planner, kMiddle);
        asking.SetFocus();
    }

    /// Whoever had the keyboard asks a question meanwhile, and the button comes up.
    void PressAndAnswer(CWnd& control, CPoint point) {
        constexpr UINT kKillFocus = 0x0200;
        control.BringWindowToTop();
        asking.SetFocus();
        bool isAsked = false;
        host.onMessage = [&](UINT message, LPARAM) {
            if (message == WM_COMMAND && HIWORD(host.commands.back()) == kKillFocus && !std::exchange(isAsked, true)) {
                user::Release(control, point);
            }
        };
        user::Press(control, point);
        host.onMessage = nullptr;
        EXPECT_TRUE(isAsked);
    }

    class Host : public BarHost {
    public:
        BOOL PreTranslateMessage(MSG* message) override {
            hasHeard = hasHeard || message->message == WM_KEYDOWN || message->message == WM_RBUTTONDOWN;
            return BarHost::PreTranslateMessage(message);
        }
        bool hasHeard = false;  ///< of a key or the other button
    };

    Host host;
    CEdit asking;
    CZavuEdit edit;
    CEdit text;
    CListBox list;
    CZavuCheckListBox checks;
    CSliderCtrl slider;
    CZavuScrollBar scrollBar;
    CTreeCtrl tree;
    CListCtrl table;
    CZavuCalendar calendar;
    CZavuColorPickerCtrl colors;
    CZavuPlannerManagerCtrl planner;
    std::vector<std::pair<CWnd*, CPoint>> controls;
};

TEST_F(Presses, EndWithAQuestionOfWhoeverLosesTheKeyboard) {
    for (const auto& [control, point] : controls) {
        SCOPED_TRACE(typeid(*control).name());
        PressAndAnswer(*control, point);
        EXPECT_EQ(::GetCapture(), nullptr);
    }
    CCheckListBox marks;
    marks.Create(WS_CHILD | WS_VISIBLE | LBS_OWNERDRAWFIXED | LBS_HASSTRINGS, CRect(200, 100, 560, 340), &host, 800);
    marks.AddString(u"One");
    PressAndAnswer(marks, {5, 5});
    EXPECT_EQ(marks.GetCheck(0), 0) << "the click was over";
    user::Click(marks, {5, 5});
    EXPECT_EQ(marks.GetCheck(0), 1);
}

TEST_F(Presses, EndWithEscapeAndAnotherButtonWhichDoNothingElse) {
    for (const auto& [control, point] : controls) {
        for (const bool isByKey : {true, false}) {
            SCOPED_TRACE(typeid(*control).name());
            control->BringWindowToTop();
            user::Press(*control, point);
            EXPECT_EQ(::GetCapture(), control->m_hWnd);
            host.hasHeard = false;
            if (isByKey) {
                user::Keys({VK_ESCAPE});
            } else {
                user::Mouse(*control, point, desktop::MouseButton::Right, true);
                user::Mouse(*control, point, desktop::MouseButton::Right, false);
            }
            EXPECT_FALSE(host.hasHeard);
            EXPECT_EQ(::GetCapture(), nullptr);
            user::Release(*control, point);
            EXPECT_EQ(::GetCapture(), nullptr);
        }
    }
}

}  // namespace
