// The pages of a navigation pane stand in the order that its user has chosen, also when the program is started again.

#include <algorithm>
#include <deque>

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/core/Handlers.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/frames/ProgramRun.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookOptionsDlg.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/res/resource.h"

namespace {

constexpr UINT kFrameResource = 101;
constexpr LPCTSTR kNames[] = {u"Mail", u"Calendar", u"Contacts", u"Tasks", u"Notes"};

class Frame : public CZavuFrameWnd {
public:
    CZavuOutlookBar bar;
    std::deque<CZavuOutlookBarPane> pages;

protected:
    void PostNcDestroy() override {}
    int OnCreate(LPCREATESTRUCT create) {
        if (CZavuFrameWnd::OnCreate(create) == -1) {
            return -1;
        }
        EnableDocking(CBRS_ALIGN_ANY);
        bar.SetNavigationPaneMode();
        bar.Create(u"Shortcuts", this, CRect(0, 0, 200, 300), 500, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        for (const LPCTSTR name : kNames) {
            CZavuOutlookBarPane& page = pages.emplace_back();
            page.Create(bar.GetOutlookWnd(), CZavuOutlookBarPane::kPageStyle, static_cast<UINT>(600 + pages.size()));
            bar.GetOutlookWnd()->AddTab(&page, name);
        }
        return 0;
    }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Frame, CZavuFrameWnd)
ON_WM_CREATE()
END_MESSAGE_MAP()

struct Page {
    CString name;
    bool isVisible = true;
    bool operator==(const Page&) const = default;
};
using Pages = std::vector<Page>;

/// As the program makes them.
Pages UsualPages() {
    Pages pages;
    for (const LPCTSTR name : kNames) {
        pages.push_back({name});
    }
    return pages;
}

std::ostream& operator<<(std::ostream& out, const Page& page) {
    return out << ToUtf8(page.name) << (page.isVisible ? "" : " (hidden)");
}

Pages PagesOf(const CZavuBaseTabWnd& tabs) {
    Pages pages;
    for (int page = 0; page < tabs.GetTabCount(); ++page) {
        tabs.GetTabLabel(page, pages.emplace_back().name);
        pages.back().isVisible = tabs.IsTabVisible(page) != FALSE;
    }
    return pages;
}

/// What somebody does in the dialog with the pages that it shows.
class Choosing {
public:
    Choosing(user::Wish& wish, CWnd& dialog, Pages& pages)
        : wish(wish),
          dialog(dialog),
          list(*static_cast<CCheckListBox*>(dialog.GetDlgItem(IDC_ZAVU_OUTLOOK_PAGES))),
          pages(pages) {}

    void Change() {
        const int row = wish.Number(0, static_cast<int>(pages.size()) - 1);
        const int way = wish.Number(1, 7);
        if (way == 1) {
            Press(IDC_ZAVU_OUTLOOK_RESET, 'R');
            pages = UsualPages();
        } else if (way <= 4) {
            Toggle(row);
        } else {
            Select(row);
            const int target = wish.Number(0, static_cast<int>(pages.size()) - 1);
            for (int step = std::abs(target - row); step > 0; --step) {
                target < row ? Press(IDC_ZAVU_OUTLOOK_MOVE_UP, 'U') : Press(IDC_ZAVU_OUTLOOK_MOVE_DOWN, 'D');
            }
            const Page moved = pages[static_cast<std::size_t>(row)];
            pages.erase(pages.begin() + row);
            pages.insert(pages.begin() + target, moved);
        }
    }
    void Press(int id, int mnemonic = 0) {
        const HWND button = *dialog.GetDlgItem(id);
        if (mnemonic != 0 && wish.Maybe(3)) {
            wish.Keys({VK_MENU, mnemonic});
        } else {
            wish.Press(button, user::MiddleOf(button), "button " + std::to_string(id));
        }
    }

private:
    CPoint PlaceOf(int row, int x) {
        CRect place;
        list.GetItemRect(row, &place);
        return {place.left + x, place.CenterPoint().y};
    }
    void Select(int row) {
        if (wish.Maybe()) {
            wish.Click(list, PlaceOf(row, 60), "row " + std::to_string(row));
            return;
        }
        wish.Note("walks to row " + std::to_string(row));
        list.SetFocus();
        for (int steps = 0; list.GetCurSel() != row && steps < 9; ++steps) {
            user::Keys({list.GetCurSel() < row ? VK_DOWN : VK_UP});
        }
    }
    void Toggle(int row) {
        const int way = wish.Number(1, 3);
        if (way == 1) {
            wish.Click(list, PlaceOf(row, 8), "the box of row " + std::to_string(row));
        } else if (way == 2) {
            wish.Note("double-clicks on row " + std::to_string(row));
            user::DoubleClick(list, PlaceOf(row, 60));
        } else {
            Select(row);
            wish.Keys({VK_SPACE});
        }
        Page& page = pages[static_cast<std::size_t>(row)];
        page.isVisible = !page.isVisible;
    }

    user::Wish& wish;
    CWnd& dialog;
    CCheckListBox& list;
    Pages& pages;
};

TEST(NavigationWishes, ThePagesStandAsTheirUserHasOrderedThem) {
    controls::RegisterStandardControls();
    int users = 0;
    const auto fulfil = [&](user::Wish& wish) {
        const CString user = u"Navigation " + CString(std::to_string(++users).c_str());
        Pages wanted = UsualPages();
        for (int start = wish.Number(1, 3); start > 0; --start) {
            ProgramRun<Frame> run(user, kFrameResource);
            CZavuOutlookWnd& tabs = *run.frame.bar.GetOutlookWnd();
            EXPECT_EQ(PagesOf(tabs), wanted) << "after the start";
            for (int times = wish.Number(1, 2); times > 0; --times) {
                wish.Note("opens the dialog");
                CZavuOutlookOptionsDlg dialog(&tabs);
                RunDialog(dialog, {[&] {
                              Pages shown = wanted;
                              Choosing choosing(wish, dialog, shown);
                              for (int changes = wish.Number(0, 5); changes > 0; --changes) {
                                  choosing.Change();
                              }
                              switch (wish.Number(1, 5)) {
                                  case 1:
                                      return wish.Keys({VK_ESCAPE});
                                  case 2:
                                      return choosing.Press(IDCANCEL);
                                  case 3:
                                      wanted = shown;
                                      dialog.GetDlgItem(IDC_ZAVU_OUTLOOK_PAGES)->SetFocus();
                                      return wish.Keys({VK_RETURN});
                                  default:
                                      wanted = shown;
                                      return choosing.Press(IDOK);
                              }
                          }});
                EXPECT_EQ(PagesOf(tabs), wanted);
            }
            wish.Note("leaves the program");
        }
    };
    user::TryWishes(fulfil, 30);
}

}  // namespace
