// A text that is typed in place is edited by keys, menus and toolbars, each of which means this text, and is stored as
// it was seen last.

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/controls/edit/EditMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

constexpr std::pair<UINT, LPCTSTR> kCommands[] = {{ID_EDIT_UNDO, u"Undo"},
                                                  {ID_EDIT_CUT, u"Cut"},
                                                  {ID_EDIT_COPY, u"Copy"},
                                                  {ID_EDIT_PASTE, u"Paste"},
                                                  {ID_EDIT_CLEAR, u"Delete"}};

constexpr UINT kList = 10;

/// Its document knows the same commands.
class DrawingView : public LetterView {
    DECLARE_DYNCREATE(DrawingView)

public:
    static inline int commands = 0;

protected:
    void OnCommand() { ++commands; }
    void OnLabelEdited(NMHDR*, LRESULT* isAccepted) { *isAccepted = TRUE; }
    DECLARE_MESSAGE_MAP()
};

IMPLEMENT_DYNCREATE(DrawingView, LetterView)

BEGIN_MESSAGE_MAP(DrawingView, LetterView)
ON_COMMAND(ID_EDIT_UNDO, OnCommand)
ON_COMMAND(ID_EDIT_CUT, OnCommand)
ON_COMMAND(ID_EDIT_COPY, OnCommand)
ON_COMMAND(ID_EDIT_PASTE, OnCommand)
ON_COMMAND(ID_EDIT_CLEAR, OnCommand)
ON_NOTIFY(LVN_ENDLABELEDIT, kList, OnLabelEdited)
END_MESSAGE_MAP()

class EditingWishes : public Workspace {
protected:
    EditingWishes() {
        titles.CreateMenu();
        const HMENU edit = ::CreatePopupMenu();
        tools.Create(frame);
        for (const auto& [command, name] : kCommands) {
            ::AppendMenu(edit, MF_STRING, command, name);
            CZavuToolbarButton button(command, -1, name);
            button.bShowText = TRUE;
            tools.InsertButtonCopy(button);
        }
        titles.AppendMenu(MF_POPUP, reinterpret_cast<UINT_PTR>(edit), u"&Edit");
        menu.Create(frame);
        menu.CreateFromMenu(titles, TRUE);
        for (CZavuToolBar* const bar : std::initializer_list<CZavuToolBar*>{&menu, &tools}) {
            bar->EnableDocking(CBRS_ALIGN_ANY);
            frame->DockControlBar(bar);
        }
        drawings.OpenDocumentFile(nullptr);
        CView* const view = frame->MDIGetActive()->GetActiveView();
        constexpr CRect kPlace(0, 0, 300, 200);
        grid.Create(WS_CHILD, kPlace, view, 7);
        grid.InsertColumn(0, u"A", 200);
        grid.AddRow(grid.CreateRow(1));
        planner.Create(WS_CHILD, kPlace, view, 8);
        planner.SetViewHours(12, 13);
        planner.SetDate(noon);
        tabs.Create(CZavuTabWnd::StyleFlat, kPlace, view, 9);
        tabs.EnableInPlaceEdit(TRUE);
        page.Create(WS_CHILD, CRect(), &tabs, 1);
        tabs.AddTab(&page, u"text");
        list.Create(WS_CHILD | LVS_REPORT | LVS_EDITLABELS, kPlace, view, kList);
        list.InsertColumn(0, u"A", LVCFMT_LEFT, 200);
        list.InsertItem(0, u"text");
        user::Pump();
    }
    ~EditingWishes() override { frame->MDIGetActive()->DestroyWindow(); }

    /// A text of each kind: how it is set, opened and read.
    struct Place {
        const char* name;
        CWnd& window;
        std::function<void(const CString&)> set;
        std::function<void()> open;
        std::function<CString()> get;
    };

    void Choose(user::Wish& wish, UINT command) {
        frame->SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE, 0, TRUE, TRUE);
        const auto index = std::ranges::find(kCommands, command, &std::pair<UINT, LPCTSTR>::first) - kCommands;
        const CString name = kCommands[index].second;
        const int key = command == ID_EDIT_UNDO    ? 'Z'
                        : command == ID_EDIT_CUT   ? 'X'
                        : command == ID_EDIT_COPY  ? 'C'
                        : command == ID_EDIT_PASTE ? 'V'
                                                   : 0;
        switch (wish.Number(1, 4)) {
            case 1:
                return key ? wish.Keys({VK_CONTROL, key}) : wish.Keys({VK_DELETE});
            case 2:
                return wish.Press(tools, tools.GetButton(static_cast<int>(index))->rect.CenterPoint(),
                                  "the toolbar's " + ToUtf8(name));
            case 3:
                wish.Keys({VK_MENU, 'E'});
                for (std::ptrdiff_t row = 0; row < index; ++row) {
                    wish.Keys({VK_DOWN});
                }
                return wish.Keys({VK_RETURN});
            default:
                wish.Press(menu, menu.GetButton(0)->rect.CenterPoint(), "Edit");
                CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
                ASSERT_TRUE(popup);
                wish.Press(*popup->GetMenuBar(),
                           popup->GetMenuBar()->GetButton(static_cast<int>(index))->rect.CenterPoint(),
                           "the menu's " + ToUtf8(name));
        }
    }

    CMultiDocTemplate drawings{0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(DrawingView)};
    const COleDateTime noon{2025, 3, 12, 12, 0, 0};
    CMenu titles;
    CZavuMenuBar menu;
    CZavuToolBar tools;
    CZavuGridCtrl grid;
    CZavuPlannerManagerCtrl planner;
    CZavuTabWnd tabs;
    CEdit page;
    CListCtrl list;
};

TEST_F(EditingWishes, ATextInPlaceIsStoredAsItWasSeen) {
    const Place places[] = {
        {"a cell", grid, [&](const CString& text) { grid.GetItem(CZavuGridItemID(0, 0))->SetValue(_variant_t(text)); },
         [&] {
             grid.SetFocus();
             grid.SetCurSel(CZavuGridItemID(0, 0));
             user::Keys({VK_F2});
         },
         [&] { return grid.GetItem(CZavuGridItemID(0, 0))->FormatItem(); }},
        {"an appointment", planner,
         [&](const CString& text) {
             planner.RemoveAllAppointments();
             planner.AddAppointment(new CZavuAppointment(noon, noon + COleDateTimeSpan(0, 2, 0, 0), text));
         },
         [&] {
             CZavuAppointment* const appointment = planner.GetQueryAppointments()[0];
             planner.SelectAppointment(appointment);
             planner.GetCurrentView()->EditAppointment(appointment);
         },
         [&] { return planner.GetQueryAppointments()[0]->GetDescription(); }},
        {"a tab", tabs, [&](const CString& text) { tabs.SetTabLabel(0, text); }, [&] { tabs.StartRenameTab(0); },
         [&] {
             CString text;
             tabs.GetTabLabel(0, text);
             return text;
         }},
        {"a label", list, [&](const CString& text) { list.SetItemText(0, 0, text); }, [&] { list.EditLabel(0); },
         [&] { return list.GetItemText(0, 0); }}};
    user::TryWishes([&](user::Wish& wish) {
        const Place& place = wish.Pick(places);
        place.window.ShowWindow(SW_SHOW);
        CString text(wish.Pick({u"text", u"two words", u"x"}));
        place.set(text);
        user::Pump();
        place.open();
        wish.Note(std::string("edits ") + place.name + " with", text);
        const HWND box = ::GetFocus();
        CString copied;
        DrawingView::commands = 0;
        for (int steps = wish.Number(1, 4); steps > 0; --steps) {
            const int first = wish.Number(0, text.GetLength());
            const int last = wish.Number(first, text.GetLength());
            wish.Keys({VK_HOME});
            for (int letter = 0; letter < last; ++letter) {
                letter < first ? wish.Keys({VK_RIGHT}) : wish.Keys({VK_SHIFT, VK_RIGHT});
            }
            const CString before = text;
            const CString selected = text.Mid(first, last - first);
            const CString rest = text.Left(first) + text.Mid(last);
            const int step = wish.Number(1, 4);
            if (step == 1 && !copied.IsEmpty()) {
                Choose(wish, ID_EDIT_PASTE);
                text = text.Left(first) + copied + text.Mid(last);
            } else if (step == 2 && !selected.IsEmpty()) {
                Choose(wish, ID_EDIT_COPY);
                copied = selected;
            } else if (step >= 3 && !selected.IsEmpty()) {
                const bool isCut = step == 3;
                Choose(wish, isCut ? ID_EDIT_CUT : ID_EDIT_CLEAR);
                copied = isCut ? selected : copied;
                text = rest;
            } else {
                wish.Type(u"new");
                text = text.Left(first) + u"new" + text.Mid(last);
            }
            if (text != before && wish.Maybe(4)) {
                // What was typed is taken back letter by letter or as a whole.
                for (int undone = 0; undone < 4 && docking::TextOf(CWnd::FromHandle(box)) != before; ++undone) {
                    Choose(wish, ID_EDIT_UNDO);
                }
                text = before;
            }
            EXPECT_EQ(::GetFocus(), box);
        }
        EXPECT_EQ(ToUtf8(docking::TextOf(CWnd::FromHandle(box))), ToUtf8(text));
        wish.Keys({VK_RETURN});
        // A tab has some name.
        if (!text.IsEmpty() || &place.window != &tabs) {
            EXPECT_EQ(ToUtf8(place.get()), ToUtf8(text));
        }
        EXPECT_EQ(DrawingView::commands, 0);
        place.window.ShowWindow(SW_HIDE);
    });
}

}  // namespace
