// What holds for each standard control alike.

#include "platform/base/time/Clock.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/controls/simple/TabMessages.h"
#include "platform/controls/views/HeaderMessages.h"
#include "platform/controls/views/ListViewMessages.h"
#include "platform/controls/views/TreeMessages.h"
#include "platform/desktop/Display.h"
#include "platform/graphics/Object.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/queue/TimerTable.h"
#include "platform/windows/tree/WindowData.h"
#include "tests/hands/Keyboard.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

// Writable, since the pszText members of the item structures do not point to const text.
WCHAR itemText[] = u"item";

void FillListBox(HWND list) {
    for (int i = 0; i < 20; ++i) {
        ::SendMessage(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(itemText));
    }
}

void FillComboBox(HWND combo) {
    for (int i = 0; i < 20; ++i) {
        ::SendMessage(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(itemText));
    }
}

void FillHeader(HWND header) {
    HDITEM item{};
    item.mask = HDI_TEXT | HDI_WIDTH;
    item.pszText = itemText;
    item.cxy = 60;
    for (int i = 0; i < 3; ++i) {
        ::SendMessage(header, HDM_INSERTITEM, static_cast<WPARAM>(i), reinterpret_cast<LPARAM>(&item));
    }
}

// Rows added with LPSTR_TEXTCALLBACK hold no text of their own, so the list has to ask its parent
// for it with LVN_GETDISPINFO. That gives the tests more notices to end in.
void FillListView(HWND list) {
    ::SendMessage(list, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_CHECKBOXES);
    LVCOLUMN column{};
    column.mask = LVCF_TEXT | LVCF_WIDTH;
    column.pszText = itemText;
    column.cx = 60;
    LVITEM item{};
    item.mask = LVIF_TEXT;
    item.pszText = LPSTR_TEXTCALLBACK;
    for (int i = 0; i < 20; ++i) {
        if (i < 3) {
            ::SendMessage(list, LVM_INSERTCOLUMN, static_cast<WPARAM>(i), reinterpret_cast<LPARAM>(&column));
        }
        item.iItem = i;
        ::SendMessage(list, LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
    }
}

void FillTree(HWND tree) {
    TVINSERTSTRUCT insert{};
    insert.hInsertAfter = TVI_LAST;
    insert.item.mask = TVIF_TEXT | TVIF_IMAGE;
    insert.item.pszText = itemText;
    insert.item.iImage = I_IMAGECALLBACK;
    for (int i = 0; i < 20; ++i) {
        const LRESULT made = ::SendMessage(tree, TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&insert));
        // The parent for the next item alternates: item 0 goes to the root, item 1 below item 0,
        // item 2 to the root again. Twenty items thus make ten roots with one child each, and
        // I_IMAGECALLBACK lets the tree ask for their images.
        insert.hParent = i % 2 ? nullptr : reinterpret_cast<HTREEITEM>(made);
    }
}

void FillTab(HWND tab) {
    TCITEM item{};
    item.mask = TCIF_TEXT;
    item.pszText = itemText;
    for (int i = 0; i < 9; ++i) {
        ::SendMessage(tab, TCM_INSERTITEM, static_cast<WPARAM>(i), reinterpret_cast<LPARAM>(&item));
    }
}

// One row of the table below, and so one run of each parameterized test. fill may be null for a
// control that holds no items; name becomes part of the test's name.
struct Kind {
    const char* name;
    LPCTSTR className;
    DWORD style;
    void (*fill)(HWND);
};

const Kind kKinds[] = {
    {"PushButton", u"Button", BS_PUSHBUTTON | BS_NOTIFY, nullptr},
    {"CheckBox", u"Button", BS_AUTOCHECKBOX, nullptr},
    {"RadioButton", u"Button", BS_AUTORADIOBUTTON, nullptr},
    {"OwnerDrawnButton", u"Button", BS_OWNERDRAW, nullptr},
    {"Static", u"Static", SS_NOTIFY, nullptr},
    {"Edit", u"Edit", WS_BORDER, nullptr},
    {"LongEdit", u"Edit", ES_MULTILINE | WS_VSCROLL | WS_HSCROLL, nullptr},
    {"ListBox", u"ListBox", LBS_NOTIFY | WS_VSCROLL, FillListBox},
    {"OwnerDrawnListBox", u"ListBox", LBS_NOTIFY | LBS_OWNERDRAWFIXED | LBS_EXTENDEDSEL, FillListBox},
    {"DropDown", u"ComboBox", CBS_DROPDOWN | WS_VSCROLL, FillComboBox},
    {"DropDownList", u"ComboBox", CBS_DROPDOWNLIST | WS_VSCROLL, FillComboBox},
    {"SimpleComboBox", u"ComboBox", CBS_SIMPLE | WS_VSCROLL, FillComboBox},
    {"ScrollBar", u"ScrollBar", 0, nullptr},
    {"UpDown", u"msctls_updown32", 0, nullptr},
    {"TrackBar", u"msctls_trackbar32", 0, nullptr},
    {"Header", u"SysHeader32", HDS_BUTTONS, FillHeader},
    {"ListView", u"SysListView32", LVS_REPORT | LVS_EDITLABELS, FillListView},
    {"TreeView", u"SysTreeView32", TVS_HASBUTTONS | TVS_LINESATROOT | TVS_CHECKBOXES, FillTree},
    {"Tab", u"SysTabControl32", 0, FillTab},
};

// googletest finds this by its name and the namespace of Kind, and prints the name in failures
// instead of the raw bytes of the struct.
void PrintTo(const Kind& kind, std::ostream* out) {
    *out << kind.name;
}

// Tells what a control sends to its parent from other traffic. The WM_CTLCOLOR messages have
// consecutive numbers from MSGBOX to STATIC, so a range covers them.
bool IsNotice(UINT message) {
    return message == WM_COMMAND || message == WM_NOTIFY || message == WM_HSCROLL || message == WM_VSCROLL ||
           message == WM_DRAWITEM || (message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC);
}

void Simulate(desktop::EventDetail detail) {
    desktop::Display::Instance().Simulate({nullptr, ::GetTickCount(), std::move(detail)});
}

void Press(int key) {
    Simulate(hands::KeyDown(key));
    Simulate(hands::KeyUp(key));
}

void Pump() {
    MSG message;
    // The limit ends the loop even where handling one message brings about the next, as a window
    // does that is still invalid after its WM_PAINT.
    for (int i = 0; i < 500 && ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE); ++i) {
        ::TranslateMessage(&message);
        ::DispatchMessage(&message);
    }
}

/// All that a user does to a control. Whatever loop a press starts finds its release waiting.
void UseEverything() {
    using desktop::MouseButton;
    using desktop::MouseInput;
    for (const POINT point : {POINT{8, 8}, POINT{30, 30}, POINT{192, 10}, POINT{192, 92}, POINT{100, 10}}) {
        const POINT beside{point.x + 12, point.y + 12};
        // Two rounds release where they pressed, close enough in time to make a double click, and
        // the third drags. From {8, 8} the releases come at {8, 8}, {8, 8} and {20, 20}.
        for (const POINT end : {point, point, beside}) {
            Simulate(MouseInput{point, MouseButton::None, false});
            Simulate(MouseInput{point, MouseButton::Left, true});
            Simulate(MouseInput{end, MouseButton::None, false});
            Simulate(MouseInput{end, MouseButton::Left, false});
            Pump();
        }
        Simulate(MouseInput{point, MouseButton::Right, true});
        Simulate(MouseInput{point, MouseButton::Right, false});
        Press(VK_ESCAPE);
        Pump();
    }
    Simulate(desktop::WheelInput{{30, 30}, -120, false});
    for (const int key : {VK_END, VK_UP, VK_RIGHT, VK_LEFT, VK_F4, VK_DOWN, VK_RETURN, VK_F2, VK_DELETE}) {
        Press(key);
        Pump();
    }
    // The filled-in texts start with this letter, so a list that searches by typing has something
    // to find.
    Press('I');
    Press(VK_SPACE);
    Press(VK_ESCAPE);
    Pump();
}

class EveryControl : public ControlTest, public testing::WithParamInterface<Kind> {
protected:
    HWND MakeFilled() {
        const HWND made = Make(GetParam().className, GetParam().style | WS_TABSTOP, 100, u"some text");
        if (GetParam().fill) {
            GetParam().fill(made);
        }
        return made;
    }

    /// Answers how many notices came before the end.
    int UseUntil(int lastNotice, bool withParent) {
        // Notices sent while the control is made, filled and focused are not counted, because the
        // counter is hooked up after that.
        const HWND made = MakeFilled();
        ::SetFocus(made);
        int seen = 0;
        // Counts notices and destroys the control or its parent inside the one numbered
        // lastNotice. The count goes up before it is compared, so it equals a given number once at
        // most, and 0 at no time: UseUntil(0, false) runs to the end undisturbed and yields the
        // total.
        answer = [&](UINT message, WPARAM, LPARAM) {
            if (IsNotice(message) && ++seen == lastNotice) {
                ::DestroyWindow(withParent ? parent : made);
            }
            return LRESULT{0};
        };
        UseEverything();
        // The lambda refers to locals of this call, so it has to be unhooked before they go. The
        // messages of the final DestroyWindow are not counted either.
        answer = nullptr;
        ::DestroyWindow(made);
        return seen;
    }
};

/// Programs close windows wherever it suits them: also in the middle of what a control tells them. Nothing may stay
/// behind however often that happens.
TEST_P(EveryControl, MayEndInsideAnyNotice) {
    const std::size_t windowsBefore = windows::WindowCount();
    const int all = UseUntil(0, false);
    // What is made once for the program is there now.
    const std::size_t timersBefore = windows::TimerCount();
    const std::size_t objectsBefore = graphics::ObjectCount();
    // Every notice has its turn at the start, later ones by samples: the same few places send them again and again.
    constexpr int kFirst = 40;
    // Up to 40 the step is 1, then all / 40 + 1. With 400 notices that gives 1 to 40, then 51, 62
    // and so on, so fewer than 40 further runs follow however many notices there are.
    for (int last = 1; last <= all; last += last < kFirst ? 1 : all / kFirst + 1) {
        UseUntil(last, false);
        ASSERT_EQ(windows::WindowCount(), windowsBefore) << "after notice " << last;
    }
    // Here the parent goes, and the control with it. The fixture is torn down and set up by hand
    // to get a new parent for the next round; the last SetUp is matched by the TearDown of
    // googletest.
    for (const int last : {1, 2, 5, all / 2}) {
        UseUntil(last, true);
        TearDown();
        SetUp();
    }
    EXPECT_EQ(windows::WindowCount(), windowsBefore);
    EXPECT_EQ(windows::TimerCount(), timersBefore);
    EXPECT_EQ(graphics::ObjectCount(), objectsBefore);
}

TEST_P(EveryControl, PaintsIntoAnyContextAlsoWhileHidden) {
    const HWND made = MakeFilled();
    ::ShowWindow(made, SW_HIDE);
    const HDC context = ::CreateCompatibleDC(nullptr);
    const HBITMAP bitmap = ::CreateBitmap(200, 100, 1, 32, nullptr);
    // The former object is kept because a bitmap cannot be deleted while it is selected into a
    // context. It is put back before the context and the bitmap go.
    const HGDIOBJ before = ::SelectObject(context, bitmap);
    constexpr COLORREF ground = RGB(1, 2, 3);
    const RECT all{0, 0, 200, 100};
    const HBRUSH brush = ::CreateSolidBrush(ground);
    ::FillRect(context, &all, brush);
    ::SendMessage(made, WM_PRINTCLIENT, reinterpret_cast<WPARAM>(context), PRF_CLIENT);
    // Of 20,000 pixels more than 50 must differ from the ground. BS_OWNERDRAW (0xB) consists of
    // several bits, so the check below compares them together: BS_AUTOCHECKBOX (3) shares two of
    // them and still has to paint.
    int painted = 0;
    for (int y = 0; y < 100; ++y) {
        for (int x = 0; x < 200; ++x) {
            painted += ::GetPixel(context, x, y) != ground;
        }
    }
    // An owner draws the button here, and this one draws nothing.
    EXPECT_EQ(painted > 50, (GetParam().style & BS_OWNERDRAW) != BS_OWNERDRAW || GetParam().fill) << painted;
    ::SelectObject(context, before);
    ::DeleteDC(context);
    ::DeleteObject(bitmap);
    ::DeleteObject(brush);
}

// The names end up in the test names, where googletest wants letters, digits and underscores, and
// no name twice.
INSTANTIATE_TEST_SUITE_P(Controls, EveryControl, testing::ValuesIn(kKinds),
                         [](const auto& kind) { return std::string(kind.param.name); });

}  // namespace
