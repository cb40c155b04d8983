#include "platform/app/dialogs/PropertySheet.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/res/resource.h"

namespace {

class LibraryColorWishes : public testing::Test {
protected:
    static CPropertySheet& SheetOf(const CWnd& dialog) {
        for (CWnd* child = dialog.GetTopWindow(); child; child = child->GetNextWindow()) {
            if (auto* const sheet = dynamic_cast<CPropertySheet*>(child)) {
                return *sheet;
            }
        }
        throw std::runtime_error("there are no pages");
    }
    /// By Ctrl+Tab, wherever the keyboard is.
    static CWnd& PageOf(user::Wish& wish, const CWnd& dialog, int page) {
        CPropertySheet& sheet = SheetOf(dialog);
        if (sheet.GetActiveIndex() != page) {
            wish.Note("goes to page " + std::to_string(page));
            sheet.SetActivePage(page);
        }
        return *sheet.GetActivePage();
    }
    static COLORREF ChooseCell(user::Wish& wish, const CWnd& dialog) {
        CWnd& page = PageOf(wish, dialog, 0);
        auto& cells =
            static_cast<CZavuColorPickerCtrl&>(*page.GetDlgItem(wish.Maybe(4) ? IDC_ZAVU_GREYS : IDC_ZAVU_HEXAGONS));
        const int cell = wish.Number(0, cells.ItemCount() - 1);
        wish.Click(cells, CRect(cells.DescribeItem(cell).place).CenterPoint(), "cell " + std::to_string(cell));
        return cells.GetColor();
    }
    static void TypeParts(user::Wish& wish, const CWnd& dialog, COLORREF color) {
        const CWnd& page = PageOf(wish, dialog, 1);
        const std::pair<int, int> parts[] = {
            {IDC_ZAVU_RED, GetRValue(color)}, {IDC_ZAVU_GREEN, GetGValue(color)}, {IDC_ZAVU_BLUE, GetBValue(color)}};
        const bool isBackward = wish.Maybe();
        for (int part = 0; part < 3; ++part) {
            const auto& [id, value] = parts[isBackward ? 2 - part : part];
            wish.Enter(*page.GetDlgItem(id), wish.Write(value));
        }
    }
};

TEST_F(LibraryColorWishes, TheColorIsTheOneThatWasChosenLast) {
    ListsHost host;
    const auto fulfil = [&](user::Wish& wish) {
        const auto pick = [&] { return RGB(wish.Number(0, 255), wish.Number(0, 255), wish.Number(0, 255)); };
        COLORREF wanted = pick();
        CZavuColorDialog dialog(wanted, 0, &host);
        const INT_PTR answer =
            RunDialog(dialog, {[&] {
                          for (int thoughts = wish.Number(0, 3); thoughts > 0; --thoughts) {
                              if (wish.Maybe()) {
                                  wanted = ChooseCell(wish, dialog);
                              } else {
                                  TypeParts(wish, dialog, wanted = pick());
                              }
                          }
                          const CWnd& button = *dialog.GetDlgItem(IDOK);
                          wish.Maybe() ? wish.Keys({VK_RETURN}) : wish.Click(button, user::MiddleOf(button), "OK");
                      }});
        EXPECT_EQ(answer, IDOK);
        EXPECT_EQ(dialog.GetColor(), wanted);
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
