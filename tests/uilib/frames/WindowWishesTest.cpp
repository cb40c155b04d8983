// Somebody wants a certain document in front, or closed, and looks for it in the Window menu.

#include <map>

#include "platform/app/core/Ids.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/frames/View.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

// A document that is saved without a file: it notes its title and counts as unmodified from then
// on. Returning TRUE lets the closing go on.
class Sheet : public CDocument {
    DECLARE_DYNCREATE(Sheet)

public:
    BOOL DoSave(LPCTSTR) override {
        saved.push_back(m_strTitle);
        SetModifiedFlag(FALSE);
        return TRUE;
    }
    // Shared by all sheets and emptied before a window is closed, so it names exactly what that
    // closing has saved.
    static inline std::vector<CString> saved;
};
IMPLEMENT_DYNCREATE(Sheet, CDocument)

class SheetView : public CView {
    DECLARE_DYNCREATE(SheetView)
    void OnDraw(CDC*) override {}
};
IMPLEMENT_DYNCREATE(SheetView, CView)

class WindowWishes : public testing::Test {
protected:
    // The menu belongs to the template, so it has to be complete before the first document opens.
    // Its title "&Window" is also what OpenMenu looks for, and the reason for its key W.
    WindowWishes() {
        controls::RegisterStandardControls();
        const HMENU windows = ::CreatePopupMenu();
        ::AppendMenu(windows, MF_STRING, ID_WINDOW_NEW, u"&New Window");
        kind->m_hMenuShared = ::CreateMenu();
        ::AppendMenu(kind->m_hMenuShared, MF_POPUP, reinterpret_cast<UINT_PTR>(windows), u"&Window");
        program.AddDocTemplate(kind);
    }

    // Builds a new frame for the round, docks the menu bar and fills the frame with sheets. The
    // frame of the round before has been destroyed by then, but the program and the template stay.
    void Open(user::Wish& wish) {
        frame = new CZavuMDIFrameWnd;  // deletes itself
        frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW, CRect(20, 20, 720, 520), nullptr, nullptr,
                      wish.ExStyle());
        program.m_pMainWnd = frame;
        menuBar = std::make_unique<CZavuMenuBar>();
        menuBar->Create(frame);
        menuBar->EnableDocking(CBRS_ALIGN_ANY);
        frame->EnableDocking(CBRS_ALIGN_ANY);
        frame->DockControlBar(menuBar.get());
        frame->ShowWindow(SW_SHOW);
        frame->SetActiveWindow();
        sheets.clear();
        // Titles that are easily mistaken: with an ampersand, which menus use to mark a key, with
        // a digit in front like the menu's own numbers, or with "Plan" as the beginning of others.
        constexpr LPCTSTR kNames[] = {u"Budget", u"Letter",  u"Plan A", u"Plan B", u"Salt & Pepper",
                                      u"2",      u"1 Intro", u"Übung",  u"&More",  u"Plan"};
        // An entry in the menu has room for one digit only, so the counts lie close around nine
        // and ten, with some far from them on both sides.
        const int count = wish.Pick({2, 5, 9, 10, 11, 25});
        for (int number = 0; number < count; ++number) {
            CDocument* const sheet = kind->OpenDocumentFile(nullptr);
            CString title = wish.Pick(kNames);
            // Titles must differ, because Find, the menu, the dialog and the maps in the test know
            // a sheet by nothing else.
            if (Find(title)) {
                title.Format(u"%s %d", title.GetString(), number);
            }
            sheet->SetTitle(title);
            // Some sheets are modified, so that closing them has something to save.
            sheet->SetModifiedFlag(wish.Maybe(3));
            sheets.push_back(static_cast<Sheet*>(sheet));
            if (wish.Maybe(5)) {
                FrameOf(sheet).ShowWindow(wish.Pick({SW_MINIMIZE, SW_MAXIMIZE}));
            }
        }
        user::Pump();
        CString all;
        for (Sheet* const sheet : sheets) {
            all += sheet->GetTitle() + u'|';
        }
        wish.Note("sees", all);
    }
    // Reads each listed sheet, so a sheet must leave the list before it closes. Null if none has
    // this title.
    Sheet* Find(const CString& title) const {
        const auto found = std::ranges::find_if(sheets, [&](Sheet* sheet) { return sheet->GetTitle() == title; });
        return found == sheets.end() ? nullptr : *found;
    }
    // Needs a sheet that still has a view. The cast to a reference throws if the view's frame is
    // no MDI child.
    static CMDIChildWnd& FrameOf(const CDocument* sheet) {
        POSITION first = sheet->GetFirstViewPosition();
        return dynamic_cast<CMDIChildWnd&>(*sheet->GetNextView(first)->GetParentFrame());
    }
    // Gives the text of a menu entry as the user reads it. Doubled ampersands are put aside first,
    // or the second step would take them for key marks: "&5 Salt && Pepper" becomes "5 Salt &
    // Pepper".
    static CString Plain(CString text) {
        text.Replace(u"&&", u"\1");
        text.Replace(u"&", u"");
        text.Replace(u"\1", u"&");
        return text;
    }
    void OpenMenu(user::Wish& wish) {
        if (wish.Maybe()) {
            wish.Keys({VK_MENU, 'W'});
            return;
        }
        const auto title =
            std::ranges::find_if(menuBar->buttons, [](auto& each) { return each->strText == u"&Window"; });
        // This leaves only OpenMenu; the caller goes on, and Choose then reports that there is no
        // menu.
        ASSERT_NE(title, menuBar->buttons.end());
        wish.Press(*menuBar, (*title)->rect.CenterPoint(), "the menu");
    }
    /// In the open menu. False: it isn't listed.
    static bool Choose(user::Wish& wish, const std::function<bool(const CString&)>& isMeant) {
        CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu();
        if (!menu) {
            ADD_FAILURE() << "no menu";
            return false;
        }
        CZavuPopupMenuBar& items = *menu->GetMenuBar();
        const auto item = std::ranges::find_if(items.buttons, [&](auto& each) { return isMeant(each->strText); });
        if (item == items.buttons.end()) {
            return false;
        }
        // A copy, since the entry may go together with the menu.
        const CString text = (*item)->strText;
        if (wish.Maybe()) {
            wish.Note("presses the key of", text);
            // The key is the character after the first ampersand: "3" for "&3 Plan", "M" for
            // "&More Windows...". Upper case, because the key codes of letters are their capitals.
            user::QueueKeys({CString(text.Mid(text.Find(u'&') + 1, 1)).MakeUpper()[0]});
        } else {
            wish.Note("clicks on", text);
            user::QueueClick(items, (*item)->rect.CenterPoint());
        }
        user::Pump();
        return true;
    }

    void BringToFront(user::Wish& wish, const CString& title) {
        wish.Note("wants in front", title);
        if (wish.Maybe(4)) {
            wish.Note("goes through all");
            // One turn for each sheet is enough to come past all of them; the limit ends the loop
            // if the wanted one never comes to the front.
            for (std::size_t turns = sheets.size(); turns > 0 && !IsInFront(title); --turns) {
                user::Keys({VK_CONTROL, VK_F6});
            }
            // A small one is only marked so.
            if (CMDIChildWnd* const child = frame->MDIGetActive(); child->IsIconic()) {
                child->MDIRestore();
            }
            return;
        }
        OpenMenu(wish);
        // "&2 Plan A" is read as "2 Plan A", and without digit and space as "Plan A". The whole
        // rest is compared, so "Plan" doesn't fit there.
        if (Choose(wish, [&](const CString& entry) { return entry[0] == u'&' && Plain(entry).Mid(2) == title; })) {
            return;
        }
        if (wish.Maybe(6)) {
            wish.Note("looks at the dialog only");
            // Remembered to show that moving about in the dialog and leaving it by Escape changes
            // nothing.
            const Sheet* const former = SheetInFront();
            // Set up before the entry is chosen, because the dialog has to be worked on while
            // ChooseMore is still waiting for it.
            const Script script({[&] {
                ChooseInDialog(wish, title, false);
                wish.Keys({VK_ESCAPE});
            }});
            ChooseMore(wish);
            EXPECT_EQ(SheetInFront(), former);
            // Choosing the entry has closed the menu, and the next ChooseMore needs it open.
            OpenMenu(wish);
        }
        const Script script({[&] { ChooseInDialog(wish, title, true); }});
        ChooseMore(wish);
    }
    static void ChooseMore(user::Wish& wish) {
        EXPECT_TRUE(Choose(wish, [](const CString& entry) { return entry == u"&More Windows..."; }));
    }
    // Goes to the title's row by keys or by mouse, and confirms only if isMeant. Otherwise the row
    // is just selected and the caller closes the dialog.
    void ChooseInDialog(user::Wish& wish, const CString& title, bool isMeant) {
        constexpr int kList = 100;
        CWnd* const dialog = CWnd::GetActiveWindow();
        CWnd* const list = dialog->GetDlgItem(kList);
        ASSERT_NE(list, nullptr);
        // Starting from -1 searches the whole list, and the exact form doesn't take "Plan A" for
        // "Plan". A missing title gives a negative result, which the check below catches.
        const auto row = static_cast<int>(list->SendMessage(LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1),
                                                            reinterpret_cast<LPARAM>(title.GetString())));
        ASSERT_GE(row, 0);
        // Without a selection this is -1, which lies before any row, so the keys go down.
        const auto chosen = [list] { return static_cast<int>(list->SendMessage(LB_GETCURSEL)); };
        if (wish.Maybe()) {
            wish.Note("goes there by keys");
            // 50 steps are more than the 25 rows at most, and they end the loop if the keys have
            // no effect.
            for (int steps = 50; steps > 0 && chosen() != row; --steps) {
                user::Keys({chosen() < row ? VK_DOWN : VK_UP});
            }
            return isMeant ? Confirm(wish, *dialog) : void();
        }
        CRect place;
        // Asks again after each turn of the wheel, since scrolling moves the row.
        const auto look = [&] {
            list->SendMessage(LB_GETITEMRECT, static_cast<WPARAM>(row), reinterpret_cast<LPARAM>(&place));
            return place.CenterPoint().y;
        };
        // Twice the middle is the height of the list. With the middle at 60, a row at 150 lies
        // below the visible part and needs a turn down, one at -10 a turn up.
        for (int turns = 20; turns > 0 && (look() < 0 || look() >= user::MiddleOf(*list).y * 2); --turns) {
            user::Wheel(*list, user::MiddleOf(*list), look() < 0 ? 1 : -1);
        }
        // A double-click also confirms, so it is left out when the user is only looking.
        if (isMeant && wish.Maybe()) {
            wish.Note("double-clicks it");
            user::DoubleClick(*list, CPoint(20, look()));
        } else {
            wish.Click(*list, CPoint(20, look()), "it");
            return isMeant ? Confirm(wish, *dialog) : void();
        }
    }
    static void Confirm(user::Wish& wish, CWnd& dialog) {
        if (wish.Maybe()) {
            wish.Keys({VK_RETURN});
        } else {
            wish.Press(*dialog.GetDlgItem(IDOK), CPoint(5, 5), "OK");
        }
    }

    Sheet* SheetInFront() const {
        CMDIChildWnd* const child = frame->MDIGetActive();
        return child ? dynamic_cast<Sheet*>(child->GetActiveDocument()) : nullptr;
    }
    bool IsInFront(const CString& title) const { return SheetInFront() && SheetInFront()->GetTitle() == title; }
    // Besides the active document this checks what the user notices: the window isn't minimized,
    // lies above its siblings, and its view has the keyboard.
    void ExpectInFront(const CString& title) const {
        ASSERT_TRUE(IsInFront(title)) << ToUtf8(frame->MDIGetActive()->GetActiveDocument()->GetTitle());
        CMDIChildWnd* const child = frame->MDIGetActive();
        EXPECT_FALSE(child->IsIconic());
        EXPECT_EQ(::GetTopWindow(frame->m_hWndMDIClient), child->m_hWnd);
        EXPECT_EQ(CWnd::GetFocus(), child->GetActiveView());
    }

    // Declared first, so it is still there while the menu bar and the other members are destroyed.
    TestProgram program;
    CMultiDocTemplate* kind =
        new CMultiDocTemplate(0, RUNTIME_CLASS(Sheet), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(SheetView));
    CZavuMDIFrameWnd* frame = nullptr;
    std::unique_ptr<CZavuMenuBar> menuBar;
    // Only points to sheets that are still open; their windows and documents keep them alive.
    std::vector<Sheet*> sheets;
};

TEST_F(WindowWishes, TheDocumentInFrontIsTheOneThatWasWantedAndOnlyWantedOnesClose) {
    user::TryWishes([&](user::Wish& wish) {
        Open(wish);
        // Stops after a failure, since later steps would start from a wrong state.
        for (int times = wish.Number(1, 4); times > 0 && !sheets.empty() && !HasFailure(); --times) {
            Sheet* const wanted = wish.Pick(sheets);
            const CString title = wanted->GetTitle();
            BringToFront(wish, title);
            ExpectInFront(title);
            // A failed assertion in ExpectInFront returns only from there. Asking again keeps the
            // keys below from closing another document.
            if (!wish.Maybe(3) || !IsInFront(title)) {
                continue;
            }
            std::map<CString, bool> others;
            // The sheet is deleted when it closes, so it leaves the list, and its state is read,
            // before the keys are sent.
            std::erase(sheets, wanted);
            for (Sheet* const sheet : sheets) {
                others[sheet->GetTitle()] = sheet->IsModified();
            }
            const bool isChanged = wanted->IsModified();
            Sheet::saved.clear();
            program.messages.clear();
            program.answer = IDYES;
            wish.Keys({VK_CONTROL, VK_F4});
            // A modified sheet asks once, gets a yes and is saved once. An unmodified one closes
            // without a question.
            EXPECT_EQ(Sheet::saved, isChanged ? std::vector{title} : std::vector<CString>{});
            EXPECT_EQ(program.messages.size(), std::size_t{isChanged});
            std::map<CString, bool> left;
            // Walks the template's own documents, not the test's list, so a sheet that was wrongly
            // closed or left open shows up. Comparing the flags also shows that no other one was
            // saved.
            for (POSITION next = kind->GetFirstDocPosition(); next;) {
                CDocument* const sheet = kind->GetNextDoc(next);
                left[sheet->GetTitle()] = sheet->IsModified();
            }
            EXPECT_EQ(left, others);
        }
        // The sheets that are left may be modified; with "no" they close without being saved.
        program.answer = IDNO;
        frame->DestroyWindow();
        user::Pump();
    });
}

}  // namespace
