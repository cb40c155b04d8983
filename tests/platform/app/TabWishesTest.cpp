// The page is in front that somebody wants there, and holds what was written on it.

#include <deque>

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/TabCtrl.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/platform/app/res/resource.h"

namespace {

// The marks matter to LetterOf: "Ad&vanced" yields V, "R&&D" yields none, and the Ö of "&Öffnen"
// lies above 0x7F, so the sheet test clicks that tab instead of pressing Alt with it.
constexpr LPCTSTR kTitles[] = {u"&General", u"&Tables",  u"Views, procedures and functions",
                               u"Rights",   u"&History", u"Ad&vanced",
                               u"R&&D",     u"Über uns", u"1",
                               u"&Öffnen",  u"Ελλάδα",   u"Another long title"};

/// Somebody with a row of tabs.
class Turning {
public:
    Turning(user::Wish& wish, CTabCtrl& tabs) : wish_(wish), tabs_(tabs) {}

    // Scrolls until at least 6 pixels of the tab can be seen, then clicks the middle of that part.
    // After 40 steps it gives up, so a row that doesn't scroll fails the assertion instead of
    // hanging the test.
    void Click(int page) {
        for (int steps = 0; SeenPartOf(page).Width() < 6 && steps < 40; ++steps) {
            CRect place;
            tabs_.GetItemRect(page, &place);
            const bool isAhead = place.left > 0;
            if (wish_.Maybe()) {
                user::Wheel(tabs_, {10, 10}, isAhead ? -1 : 1);
            } else {
                // The two arrows stand side by side at the right end, the one for going ahead
                // outermost. With a client 300 wide and arrows of 20, it is clicked at 290 and the
                // one for going back at 270.
                user::Click(tabs_, {Client().right - Arrow() / 2 - (isAhead ? 0 : Arrow()), 8});
            }
        }
        // A failure returns from Click only; the caller goes on to its own checks.
        ASSERT_GE(SeenPartOf(page).Width(), 6);
        if (wish_.Maybe(4)) {
            wish_.Note("double-clicks on the tab");
            user::DoubleClick(tabs_, SeenPartOf(page).CenterPoint());
        } else {
            wish_.Click(tabs_, SeenPartOf(page).CenterPoint(), "the tab");
        }
    }

    // Arrow keys reach only the window with the focus, so the tab already selected is clicked
    // first if the focus is elsewhere, such as in a field just written on.
    void Walk(int page) {
        if (::GetFocus() != tabs_.m_hWnd) {
            Click(tabs_.GetCurSel());
        }
        const bool isMirrored = (tabs_.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        // Home or End merely changes where the walk begins, since the loop reads the selection
        // anew before each key.
        if (wish_.Maybe(4)) {
            wish_.Keys({wish_.Pick({VK_HOME, VK_END})});
        }
        for (int steps = 0; tabs_.GetCurSel() != page && steps < 20; ++steps) {
            // From tab 2 to tab 5 the key is Right; in a mirrored control higher tabs lie to the
            // left, and it is Left. The 20 steps suffice for the longest row, 14 tabs.
            wish_.Keys({(tabs_.GetCurSel() < page) != isMirrored ? VK_RIGHT : VK_LEFT});
        }
    }

private:
    CRect Client() const {
        CRect client;
        tabs_.GetClientRect(&client);
        return client;
    }
    // Taken from the height of the first tab: one of 24 pixels gives 20.
    int Arrow() const {
        CRect first;
        tabs_.GetItemRect(0, &first);
        return first.Height() - 4;
    }
    /// Arrows cover the end of a row that is too long.
    CRect SeenPartOf(int page) const {
        CRect last;
        CRect first;
        CRect place;
        tabs_.GetItemRect(0, &first);
        tabs_.GetItemRect(tabs_.GetItemCount() - 1, &last);
        tabs_.GetItemRect(page, &place);
        // Both ends shift together when the row scrolls, so their distance is its full length at
        // any position. A row from -50 to 310 is 360 long; in a client of 300 with arrows of 20,
        // tabs are seen up to 260. One scrolled out of sight leaves an empty rectangle, whose
        // width of 0 keeps Click scrolling.
        const bool hasArrows = tabs_.GetRowCount() == 1 && last.right - first.left > Client().right;
        return place & CRect(0, 0, Client().right - (hasArrows ? 2 * Arrow() : 0), Client().bottom);
    }

    user::Wish& wish_;
    CTabCtrl& tabs_;
};

// ---- in a sheet ----

class Page : public CPropertyPage {
public:
    explicit Page(LPCTSTR title) : CPropertyPage(IDD_FIRST) {
        m_psp.pszTitle = title;
        // Without this flag pszTitle is ignored, and each page would show the caption of the same
        // dialog template.
        m_psp.dwFlags |= PSP_USETITLE;
    }
    void DoDataExchange(CDataExchange* exchange) override { DDX_Text(exchange, IDC_NAME, name); }
    CString name;
};

/// The letter that is underlined in a title; 0: none.
int LetterOf(const CString& title) {
    // The inner increment steps over the character after the mark, so the second half of "&&" is
    // not taken for a mark of its own. Stopping one short of the end keeps that step inside the
    // title.
    for (int place = 0; place + 1 < title.GetLength(); ++place) {
        if (title[place] == u'&' && title[++place] != u'&') {
            return ToUpperCase(title[place]);
        }
    }
    return 0;
}

TEST(TabWishes, ThePageIsInFrontAndHoldsWhatWasWrittenOnIt) {
    const TestProgram program;
    user::TryWishes([](user::Wish& wish) {
        CPropertySheet sheet(u"Settings");
        // The sheet is handed the address of each page, and a deque leaves its elements in place
        // as it grows.
        std::deque<Page> pages;
        std::vector<CString> wanted;
        std::string titles;
        // Takes neighbours from the table, wrapping at its end: first 11 and count 3 give entries
        // 2, 1 and 0. With at most 10 pages out of 12 titles, no title or letter comes twice, so
        // Alt with a letter means one page.
        for (int count = wish.Number(2, 10), first = wish.Number(0, 11); count > 0; --count) {
            const LPCTSTR title = kTitles[(first + count) % std::size(kTitles)];
            sheet.AddPage(&pages.emplace_back(title));
            titles += ToUtf8(CString(title)) + " | ";
        }
        wanted.resize(pages.size());
        const bool isStacked = wish.Maybe();
        sheet.EnableStackedTabs(isStacked);
        wish.Note((isStacked ? "sees in rows: " : "sees in a row: ") + titles);
        sheet.Create(nullptr, 0xFFFFFFFF, wish.ExStyle());
        user::Pump();
        Turning turning(wish, *sheet.GetTabControl());
        for (int times = wish.Number(1, 6); times > 0; --times) {
            const int page = wish.Number(0, static_cast<int>(pages.size()) - 1);
            const int letter = LetterOf(pages[static_cast<std::size_t>(page)].Title());
            wish.Note("wants page " + std::to_string(page));
            const int way = wish.Number(1, 5);
            // For plain Latin capitals the key code equals the character code. A page without such
            // a letter falls through to the click.
            if (way == 1 && letter > 0 && letter < 0x80) {
                wish.Keys({VK_MENU, letter});
            } else if (way <= 2) {
                turning.Click(page);
            } else if (way == 3) {
                turning.Walk(page);
            } else {
                const bool isForward = wish.Maybe();
                // The direction is chosen without regard to where the page lies, so reaching it
                // can depend on wrapping round at the ends. Ten pages need at most 9 steps.
                for (int steps = 0; sheet.GetActiveIndex() != page && steps < 12; ++steps) {
                    if (way == 4) {
                        wish.Keys({VK_CONTROL, isForward ? VK_NEXT : VK_PRIOR});
                    } else {
                        wish.Keys(isForward ? std::vector<int>{VK_CONTROL, VK_TAB}
                                            : std::vector<int>{VK_CONTROL, VK_SHIFT, VK_TAB});
                    }
                }
            }
            EXPECT_EQ(sheet.GetActiveIndex(), page);
            EXPECT_EQ(sheet.GetTabControl()->GetCurSel(), page);
            // Writes only when the turn has worked, so wanted keeps matching the page that the
            // text went to.
            if (sheet.GetActiveIndex() == page && wish.Maybe()) {
                CString& text = wanted[static_cast<std::size_t>(page)];
                text = wish.Pick({u"new", u"two words", u"Größe 12", u""});
                wish.Enter(::GetDlgItem(pages[static_cast<std::size_t>(page)], IDC_NAME), text);
            }
            for (std::size_t each = 0; each < pages.size(); ++each) {
                CString text;
                // A page without a window counts as empty and hidden, which agrees with wanted, as
                // nothing has been written on it yet.
                if (pages[each].m_hWnd) {
                    pages[each].GetDlgItemText(IDC_NAME, text);
                }
                EXPECT_EQ(ToUtf8(text), ToUtf8(wanted[each])) << each;
                EXPECT_EQ(pages[each].m_hWnd && pages[each].IsWindowVisible(), static_cast<int>(each) == page) << each;
            }
        }
        // Locals end in reverse order, pages before the sheet, so the windows go while both still
        // exist.
        sheet.DestroyWindow();
    });
}

// ---- in a window of the program's own ----

/// Its pages are fields.
class Window : public CWnd {
public:
    Window(user::Wish& wish, int count) {
        CreateEx(wish.ExStyle(), nullptr, u"", WS_POPUP | WS_VISIBLE, CRect(0, 0, wish.Number(150, 500), 300), nullptr,
                 0);
        CRect client;
        GetClientRect(&client);
        tabs.Create(WS_CHILD | WS_VISIBLE | wish.Pick({0U, TCS_MULTILINE}), client, this, 1);
        for (int page = 0; page < count; ++page) {
            tabs.InsertItem(page, wish.Pick(kTitles));
            fields.emplace_back().Create(WS_CHILD | ES_AUTOHSCROLL, CRect(), this, 10 + static_cast<UINT>(page));
        }
        // Inserting tabs sends no TCN_SELCHANGE, so the first field has to be placed and shown
        // from here.
        Show();
    }
    // Members are destroyed after this body, so the child windows end while tabs and fields are
    // still there.
    ~Window() override { DestroyWindow(); }

    CTabCtrl tabs;
    std::deque<CEdit> fields;

private:
    void Show() {
        CRect area;
        tabs.GetClientRect(&area);
        // Turns the client area into what the tabs leave free, which depends on their number of
        // rows. The tab control sits at the window's origin, so its coordinates serve for the
        // fields too; they go on top because it would cover them.
        tabs.AdjustRect(FALSE, &area);
        for (int page = 0; page < std::ssize(fields); ++page) {
            fields[static_cast<std::size_t>(page)].SetWindowPos(&wndTop, area.left, area.top, area.Width(), 24, 0);
            fields[static_cast<std::size_t>(page)].ShowWindow(page == tabs.GetCurSel() ? SW_SHOW : SW_HIDE);
        }
    }
    BOOL OnNotify(WPARAM, LPARAM lParam, LRESULT*) override {
        // This code comes after the selection has changed, so Show already finds the new page in
        // GetCurSel.
        if (reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(TCN_SELCHANGE)) {
            Show();
        }
        return FALSE;
    }
};

TEST(TabWishes, AProgramsOwnPagesComeInFrontByTheirTabs) {
    const TestProgram program;
    user::TryWishes([](user::Wish& wish) {
        const int count = wish.Number(1, 14);
        Window window(wish, count);
        std::vector<CString> wanted(static_cast<std::size_t>(count));
        Turning turning(wish, window.tabs);
        for (int times = wish.Number(1, 6); times > 0; --times) {
            const int page = wish.Number(0, count - 1);
            wish.Note("wants page " + std::to_string(page) + " of " + std::to_string(count));
            wish.Maybe() ? turning.Click(page) : turning.Walk(page);
            EXPECT_EQ(window.tabs.GetCurSel(), page);
            CEdit& field = window.fields[static_cast<std::size_t>(page)];
            EXPECT_TRUE(field.IsWindowVisible());
            // Show may just have hidden the field that had the focus, and keys must not go on into
            // it.
            EXPECT_TRUE(!::GetFocus() || ::IsWindowVisible(::GetFocus())) << "what is typed now would be seen";
            if (wish.Maybe()) {
                CString& text = wanted[static_cast<std::size_t>(page)];
                text = wish.Pick({u"new", u"two words", u""});
                wish.Enter(field, text);
            }
            CString text;
            field.GetWindowText(text);
            EXPECT_EQ(ToUtf8(text), ToUtf8(wanted[static_cast<std::size_t>(page)]));
        }
    });
}

}  // namespace
