// The print dialog gives what somebody has chosen in it, whatever way they took through it.

#include <filesystem>

#include "platform/app/printing/PrintDialog.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/TemporaryFolder.h"

namespace {

// What one round wants from the dialog. When from is 0, to is 0 as well; otherwise from is at most
// to.
struct Sheet {
    int paper;
    bool isLandscape;
    int margins[4];  ///< in hundredths of a millimetre: left, top, right and bottom
    int from, to;    ///< 0: all pages
};

class PrintWishes : public testing::Test {
protected:
    // Draws a sheet within what the dialog is told to accept. The last page is drawn from the
    // first page upwards, so a range can't be reversed.
    static Sheet PickSheet(user::Wish& wish, int papers) {
        constexpr int kMostMargin = 40'00;
        const int from = wish.Maybe() ? 0 : wish.Number(1, 30);
        Sheet sheet{.paper = wish.Number(0, papers - 1),
                    .isLandscape = wish.Maybe(),
                    .margins{},
                    .from = from,
                    .to = from ? wish.Number(from, 30) : 0};
        for (int& margin : sheet.margins) {
            // Whole division drops digits, so that margins with few and with many decimals come
            // up: 3456 / 100 * 10 is 340, or 3.4 mm. 4000 / 1 * 10 would be ten times the limit,
            // hence the cap after it.
            margin = wish.Number(0, kMostMargin) / wish.Pick({1, 10, 100}) * wish.Pick({1, 10});
            margin = std::min(margin, kMostMargin);
        }
        return sheet;
    }

    HWND Control(int id) const { return ::GetDlgItem(*dialog, id); }
    /// By mouse, by the underlined letter, or by Tab.
    void GoTo(user::Wish& wish, int id, int letter) {
        const int way = wish.Number(1, 3);
        if (::GetFocus() == Control(id)) {
            return;
        }
        if (way == 1) {
            wish.Click(Control(id), user::MiddleOf(Control(id)), "control " + std::to_string(id));
        } else if (way == 2) {
            wish.Keys({VK_MENU, letter});
        } else {
            // The bound ends the loop when Tab doesn't reach the control, and the check below then
            // reports it.
            for (int steps = 0; ::GetFocus() != Control(id) && steps < 30; ++steps) {
                wish.Keys({VK_TAB});
            }
        }
        EXPECT_EQ(::GetFocus(), Control(id)) << id;
    }
    // Leaves a button alone that is checked already; otherwise takes the mouse or the Alt letter.
    void Choose(user::Wish& wish, int id, int letter) {
        if (::SendMessage(Control(id), BM_GETCHECK, 0, 0) != BST_CHECKED) {
            wish.Maybe() ? wish.Click(Control(id), user::MiddleOf(Control(id)), "choice " + std::to_string(id))
                         : wish.Keys({VK_MENU, letter});
        }
    }
    void Fill(user::Wish& wish, const Sheet& wanted, bool isSetup) {
        GoTo(wish, CPrintDialog::kPaper, 'E');
        const auto paper = [this] { return ::SendMessage(Control(CPrintDialog::kPaper), CB_GETCURSEL, 0, 0); };
        // The selection is read again after each key, since the list starts at whatever paper the
        // dialog was opened with and the arrows go towards the wanted one.
        for (int steps = 0; paper() != wanted.paper && steps < 20; ++steps) {
            wish.Keys({paper() < wanted.paper ? VK_DOWN : VK_UP});
        }
        // Going to the box may have left its list open. Return closes it here, before the next
        // control is used.
        if (::SendMessage(Control(CPrintDialog::kPaper), CB_GETDROPPEDSTATE, 0, 0)) {
            wish.Keys({VK_RETURN});
        }
        wanted.isLandscape ? Choose(wish, CPrintDialog::kLandscape, 'D') : Choose(wish, CPrintDialog::kPortrait, 'O');
        constexpr std::pair<int, int> kMargins[] = {{CPrintDialog::kLeft, 'L'},
                                                    {CPrintDialog::kTop, 'T'},
                                                    {CPrintDialog::kRight, 'R'},
                                                    {CPrintDialog::kBottom, 'B'}};
        for (int side = 0; side < 4; ++side) {
            GoTo(wish, kMargins[side].first, kMargins[side].second);
            const int margin = wanted.margins[side];
            // A margin with a fraction needs both decimals, while whole millimetres may be written
            // either way: 340 becomes 3.40, but 1200 becomes 12 or 12.00.
            const int decimals = margin % 100 ? 2 : wish.Pick({0, 2});
            wish.Enter(Control(kMargins[side].first), wish.Write(decimals ? margin : margin / 100, decimals));
        }
        if (isSetup) {
            return;
        }
        if (wanted.from == 0) {
            Choose(wish, CPrintDialog::kAll, 'A');
            return;
        }
        // Sometimes skipped, because typing a first page has to choose the page range by itself.
        if (wish.Maybe()) {
            Choose(wish, CPrintDialog::kPages, 'G');
        }
        GoTo(wish, CPrintDialog::kFrom, 'F');
        wish.Enter(Control(CPrintDialog::kFrom), wish.Write(wanted.from));
        wish.Keys({VK_TAB});
        wish.Enter(Control(CPrintDialog::kTo), wish.Write(wanted.to));
    }
    void Confirm(user::Wish& wish) {
        wish.Maybe() ? wish.Keys({VK_RETURN}) : wish.Click(Control(IDOK), user::MiddleOf(Control(IDOK)), "the button");
    }

    TestProgram program;
    support::TemporaryFolder folder;
    // Points to the dialog of the present round, which is a local of the test, so the helpers may
    // be used just while that dialog runs.
    CPrintDialog* dialog = nullptr;
};

TEST_F(PrintWishes, TheSheetIsAsItWasWanted) {
    const std::vector<PaperSize> papers = ::GetPaperSizes({});
    user::TryWishes(
        [&](user::Wish& wish) {
            const bool isSetup = wish.Maybe();
            const Sheet before = PickSheet(wish, static_cast<int>(papers.size()));
            // The dialog opens with one sheet and has to end with another, so a value left over
            // from the first would show.
            const Sheet wanted = PickSheet(wish, static_cast<int>(papers.size()));
            CPrintDialog print(isSetup, PD_ALLPAGES | PD_NOSELECTION | (before.from ? PD_PAGENUMS : 0));
            dialog = &print;
            print.m_pd.nMinPage = 1;
            print.m_pd.nMaxPage = 30;
            print.m_pd.nFromPage = before.from ? before.from : 1;
            print.m_pd.nToPage = before.from ? before.to : 30;
            print.m_pd.settings.paper = papers[before.paper];
            print.m_pd.settings.isLandscape = before.isLandscape;
            print.m_pd.settings.margins = {before.margins[0], before.margins[1], before.margins[2], before.margins[3]};
            const CString file = FromHostPath((folder.path() / "report.pdf").string());
            // The steps answer one dialog after the other: the first fills in the print dialog and
            // confirms it, the second types the file's name where the focus is.
            const INT_PTR answer = RunDialog(print, {[&] {
                                                         Fill(wish, wanted, isSetup);
                                                         Confirm(wish);
                                                     },
                                                     [&] {
                                                         wish.Enter(::GetFocus(), file);
                                                         wish.Keys({VK_RETURN});
                                                     }});
            ASSERT_EQ(answer, IDOK);
            const PrinterSettings& settings = print.m_pd.settings;
            EXPECT_EQ(settings.paper.keyword, papers[wanted.paper].keyword);
            EXPECT_EQ(settings.isLandscape, wanted.isLandscape);
            EXPECT_EQ(CRect(settings.margins),
                      CRect(wanted.margins[0], wanted.margins[1], wanted.margins[2], wanted.margins[3]));
            if (!isSetup) {
                // Both calls give -1 when all pages are chosen, whatever numbers the dialog was
                // opened with.
                EXPECT_EQ(std::pair(print.GetFromPage(), print.GetToPage()),
                          wanted.from ? std::pair(wanted.from, wanted.to) : std::pair(-1, -1));
                EXPECT_EQ(settings.file, file);
            }
        },
        100);
}

}  // namespace
