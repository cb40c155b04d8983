// Behind the document lies what concerns it as a whole. Somebody goes there, finds the page, writes down what they
// think of the document, runs a command or goes back: all that is as they meant it, and the document as they left it.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "platform/app/core/RecentFileList.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "tests/uilib/ribbon/res/resource.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/ribbon/backstage/RibbonBackstagePageRecent.h"
#include "uilib/ribbon/backstage/RibbonBackstageView.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewItemForm.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewPanel.h"
#include "uilib/ribbon/backstage/res/resource.h"

namespace {

struct Properties {
    CString title;
    CString comment;
    bool isShared = false;

    bool operator==(const Properties&) const = default;
};

std::ostream& operator<<(std::ostream& out, const Properties& properties) {
    return out << '"' << ToUtf8(properties.title) << "\", \"" << ToUtf8(properties.comment) << "\", shared "
               << properties.isShared;
}

/// Shows what is stored whenever it comes in front, and takes over each change at once.
class PropertiesPage : public CZavuDialog {
    DECLARE_DYNCREATE(PropertiesPage)

public:
    static inline Properties properties;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_SHOWWINDOW && wParam) {
            const Properties stored = properties;
            m_isReady = false;
            SetDlgItemText(IDC_TITLE, stored.title);
            SetDlgItemText(IDC_COMMENT, stored.comment);
            CheckDlgButton(IDC_SHARED, stored.isShared);
            m_isReady = true;
        }
        return CZavuDialog::WindowProc(message, wParam, lParam);
    }
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
        if (m_isReady) {
            GetDlgItemText(IDC_TITLE, properties.title);
            GetDlgItemText(IDC_COMMENT, properties.comment);
            properties.isShared = IsDlgButtonChecked(IDC_SHARED) != 0;
        }
        return CZavuDialog::OnCommand(wParam, lParam);
    }

private:
    bool m_isReady = false;
};

IMPLEMENT_DYNCREATE(PropertiesPage, CZavuDialog)

enum : UINT { kSave = 1200, kProperties, kRecent, kMore, kClose, kErase };
constexpr int kCommands = 6;
constexpr LPCTSTR kNames[kCommands] = {u"&Save", u"&Properties", u"&Recent", u"&More", u"&Close", u"&Erase"};

bool IsPage(UINT id) {
    return id == kProperties || id == kRecent || id == kMore;
}

class BackstageWishes : public RibbonTest {
protected:
    BackstageWishes() {
        program.m_pRecentFileList = std::make_unique<CRecentFileList>(9);
        program.AddDocTemplate(new FileKind([&](const CString& path) { opened = path; }));
        auto panel = std::make_unique<CZavuRibbonBackstageViewPanel>();
        for (int index = 0; index < kCommands; ++index) {
            const UINT id = kSave + static_cast<UINT>(index);
            auto command = std::make_unique<CZavuRibbonButton>(id, kNames[index]);
            if (id == kRecent) {
                panel->AddPage(std::move(command),
                               std::make_unique<CZavuRibbonBackstageViewItemForm>(
                                   IDD_ZAVU_RECENT_PAGE, RUNTIME_CLASS(CZavuRibbonBackstagePageRecent)));
            } else if (IsPage(id)) {
                panel->AddPage(std::move(command), std::make_unique<CZavuRibbonBackstageViewItemForm>(
                                                       IDD_PROPERTIES, RUNTIME_CLASS(PropertiesPage)));
            } else {
                panel->Add(std::move(command));
            }
        }
        ribbon.AddBackstageCategory(u"File")->AddPanel(std::move(panel));
        ribbon.SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
        ribbon.pMainButton->SetKeys(u"F");
        for (const LPCTSTR name : {u"Home\nH", u"View\nV"}) {
            AddButton(*AddCategory(name).AddPanel(u"Edit"), 1001, u"Paste");
        }
        frame.onCommand = [](UINT id) {
            if (id == kErase) {
                Ask();
            }
        };
        notes.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(10, 300, 290, 400), &frame, 2);
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(300, 300, 700, 400), &frame, 1);
        Show();
    }

    // ---- what somebody sees ----

    CZavuRibbonBackstageView* View() {
        return dynamic_cast<CZavuRibbonBackstageView*>(frame.GetFrameImpl().m_pOpenBackstage.Get());
    }
    CZavuRibbonBackstageViewPanel& Panel() { return static_cast<CZavuRibbonBackstageViewPanel&>(*View()->GetPanel()); }
    UINT ShownPage() { return Panel().GetSelected()->GetID(); }
    CZavuDialog& Form() {
        return *static_cast<CZavuRibbonBackstageViewItemForm&>(*Panel().GetSelected()->GetBackstageSubItem()).GetForm();
    }

    // ---- the user ----

    void Open(user::Wish& wish) {
        isByLetters = false;
        switch (wish.Number(1, 3)) {
            case 1:
                wish.Keys({VK_MENU});
                wish.Keys({'F'});
                isByLetters = true;
                break;
            case 2:
                wish.Keys({VK_MENU, 'F'});
                isByLetters = true;
                break;
            default:
                wish.Press(ribbon, ribbon.pMainButton->rect.CenterPoint(), "the application button");
        }
        ASSERT_TRUE(View());
        EXPECT_EQ(ShownPage(), page);
    }
    void Choose(user::Wish& wish, UINT id) {
        const int index = static_cast<int>(id - kSave);
        const CString name = kNames[index];
        const bool areKeysHere = ::GetFocus() == View()->m_hWnd;
        if (areKeysHere && std::exchange(isByLetters, false) && wish.Maybe()) {
            return wish.Keys({name[name.Find(u'&') + 1]});
        }
        if (areKeysHere && wish.Maybe()) {
            for (int steps = 0; Panel().GetHighlighted() != Panel().GetElement(index) && steps < 12; ++steps) {
                wish.Keys({VK_DOWN});
            }
            return wish.Keys({wish.Pick({VK_RETURN, VK_SPACE})});
        }
        wish.Press(*View(), Panel().GetElement(index)->rect.CenterPoint(), ToUtf8(name));
    }
    void ChoosePage(user::Wish& wish) {
        page = wish.Pick({kProperties, kRecent, kMore});
        wish.Note("wants the page", kNames[page - kSave]);
        Choose(wish, page);
        EXPECT_EQ(ShownPage(), page);
        EXPECT_TRUE(Form().IsWindowVisible());
    }
    void Describe(user::Wish& wish) {
        if (page == kRecent) {
            return;
        }
        const HWND title = *Form().GetDlgItem(IDC_TITLE);
        const HWND comment = *Form().GetDlgItem(IDC_COMMENT);
        switch (wish.Number(1, 3)) {
            case 1:
                wanted.title = wish.Pick({u"New title", u"a", u"Größe 12", u"", u"Save As & Co"});
                wish.Note("wants the title", wanted.title);
                return wish.Enter(title, wanted.title);
            case 2:
                wanted.comment = wish.Pick({u"First draft", u"x", u"Ändern!"});
                wish.Note("wants the comment", wanted.comment);
                return wish.Enter(comment, wanted.comment);
            default:
                wanted.isShared = !wanted.isShared;
                if (::GetFocus() == title && wish.Maybe()) {
                    wish.Keys({VK_TAB});
                    wish.Keys({VK_TAB});
                    return wish.Keys({VK_SPACE});
                }
                CWnd* const box = Form().GetDlgItem(IDC_SHARED);
                wish.Press(*box, {8, user::MiddleOf(*box).y}, "the check box");
        }
    }
    void Slip(user::Wish& wish) {
        const UINT id = wish.Pick({kSave, kClose});
        wish.Note("presses a command, and lets go beside it");
        user::Press(*View(), Panel().GetElement(static_cast<int>(id - kSave))->rect.CenterPoint());
        EXPECT_TRUE(View());
        user::Release(*View(),
                      wish.Maybe() ? Panel().GetElement(1)->rect.CenterPoint() : Panel().GetFormRect().CenterPoint());
        EXPECT_TRUE(View());
        EXPECT_EQ(ShownPage(), page);
    }
    void Leave(user::Wish& wish) {
        switch (wish.Number(1, 4)) {
            case 1:
                wish.Press(ribbon, ribbon.pMainButton->rect.CenterPoint(), "the application button");
                break;
            case 2:
                wish.Press(ribbon, ribbon.GetCategory(wish.Number(0, 1))->tab.rect.CenterPoint(), "a tab");
                break;
            default:
                wish.Keys({VK_ESCAPE});
        }
    }
    void Run(user::Wish& wish) {
        const UINT id = wish.Pick({kSave, kClose, kErase});
        wish.Note("wants", kNames[id - kSave]);
        frame.commands.clear();
        Choose(wish, id);
        EXPECT_EQ(frame.commands, Commands{id});
    }
    void OpenFile(user::Wish& wish) {
        auto& files = *static_cast<CZavuRecentFilesListBox*>(Form().GetDlgItem(IDC_ZAVU_RECENT_FILES));
        const int row = wish.Number(0, files.GetCount() - 1);
        const CString path = files.GetItemPath(row);
        wish.Note("wants", path);
        opened.Empty();
        const auto place = [&] {
            CRect item;
            files.GetItemRect(row, &item);
            return CPoint(item.left + 40, item.CenterPoint().y);
        };
        if (CPoint screen = place(); files.ClientToScreen(&screen), ::WindowFromPoint(screen) != files.m_hWnd) {
            wish.Note("makes the window large enough");
            Resize(900, 700);
        }
        wish.Click(files, place(), "it");
        user::WaitFor([&] { return !opened.IsEmpty(); });
        EXPECT_EQ(ToUtf8(opened), ToUtf8(path));
    }

    CEdit notes;
    CEdit document;
    CString opened;
    Properties wanted;
    UINT page = kProperties;
    bool isByLetters = false;  ///< they show, and nothing was chosen yet
};

TEST_F(BackstageWishes, WhatIsMeantHappensAndTheDocumentIsAsItWasLeft) {
    const auto fulfil = [&](user::Wish& wish) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon}) {
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        frame.RecalcLayout();
        if (const bool isMinimized = wish.Maybe(4); isMinimized != (ribbon.IsMinimized() != FALSE)) {
            ribbon.ToggleMinimize();
        }
        CEdit& text = wish.Maybe() ? notes : document;
        text.SetFocus();
        text.SetWindowText(u"Text");
        text.SetSel(1, 3);
        for (int file = wish.Number(1, 9); file > 0; --file) {
            program.m_pRecentFileList->Add(u"/data/" + CString(std::to_string(file).c_str()) + u".txt");
        }
        wanted = PropertiesPage::properties;
        Open(wish);
        for (int steps = wish.Number(0, 4); steps > 0 && View(); --steps) {
            switch (wish.Number(1, 7)) {
                case 1:
                    Slip(wish);
                    break;
                case 2:
                    wish.LookElsewhere();
                    break;
                case 3:
                    wish.Note("makes the window larger or smaller");
                    Resize(wish.Number(600, 1000), wish.Number(400, 700));
                    break;
                case 4:
                case 5:
                    ChoosePage(wish);
                    break;
                default:
                    Describe(wish);
            }
            ASSERT_TRUE(View());
            EXPECT_EQ(PropertiesPage::properties, wanted);
        }
        if (page == kRecent && wish.Maybe()) {
            OpenFile(wish);
        } else {
            wish.Maybe(3) ? Run(wish) : Leave(wish);
        }
        EXPECT_FALSE(View());
        while (View()) {
            View()->SendMessage(WM_CLOSE);
        }
        EXPECT_EQ(PropertiesPage::properties, wanted);
        EXPECT_TRUE(text.IsWindowVisible());
        while (CZavuPopupMenu::GetActiveMenu()) {
            wish.Keys({VK_ESCAPE});  // a tab of a minimized ribbon opens it
        }
        EXPECT_EQ(CWnd::GetFocus(), &text);
        wish.Type(u"o");
        CString written;
        text.GetWindowText(written);
        EXPECT_EQ(ToUtf8(written), "Tot");
    };
    user::TryWishes(fulfil, 150);
}

}  // namespace
