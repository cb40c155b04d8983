/*
 * Checks color palettes in three places: a bar inside a window, the drop-down of a toolbar button,
 * and the palette of a push button. Cells are found by their color and clicked through simulated
 * input; then the tests compare the color kept, the commands counted by the host and whether a
 * palette is still open. An open palette is looked up anew for each use and not kept across a
 * choice, which closes it.
 */
#include "platform/base/objects/List.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/pickers/BarHost.h"
#include "uilib/controls/pickers/colors/ColorButton.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

constexpr UINT kCommand = 710;
constexpr COLORREF kRed = RGB(255, 0, 0), kGreen = RGB(0, 128, 0), kOdd = RGB(0x12, 0xAB, 0x05);

CZavuColorBar* OpenPalette() {
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    return popup ? dynamic_cast<CZavuColorBar*>(popup->GetMenuBar()) : nullptr;
}

// An unknown color gives an empty rectangle, whose center is the bar's corner. Text rows are
// passed over, as they can hold a color without being its cell.
CRect CellOf(const CZavuColorBar& bar, COLORREF color) {
    for (const auto& button : bar.buttons) {
        const auto* const cell = dynamic_cast<CZavuToolBarColorButton*>(button.get());
        if (cell && !cell->IsTextRow() && cell->m_Color == color) {
            return cell->rect;
        }
    }
    return {};
}

/// Its dialog answers at once.
class AnsweringButton : public CZavuColorMenuButton {
public:
    using CZavuColorMenuButton::CZavuColorMenuButton;
    // Writes a color even when it reports a cancel, so the caller must go by the return value.
    BOOL OpenColorDialog(COLORREF, COLORREF* result) override {
        *result = kOdd;
        return isAccepted;
    }
    BOOL isAccepted = FALSE;
};

TEST(ColorBar, EveryRowLiesInsideAndTheCustomCellShowsOnlyForAnotherColour) {
    BarHost host;
    CZavuColorBar bar;
    bar.EnableAutomaticButton(u"Automatic", 0);
    bar.EnableOtherButton(u"Other");
    ASSERT_TRUE(bar.CreateControl(&host, CRect(0, 100, 150, 280), kCommand, 5));
    for (const auto& [color, showsCustom] : {std::pair{kOdd, true}, {kRed, false}, {CLR_NONE, false}}) {
        bar.SetColor(color);
        EXPECT_EQ(!bar.buttons.back()->rect.IsRectEmpty(), showsCustom);
        for (const auto& button : bar.buttons) {
            // The bar is 150 wide and 180 high; a rectangle cut to that area stays equal only if
            // it lay inside.
            EXPECT_EQ(button->rect & CRect(0, 0, 150, 180), button->rect);
        }
    }
    EXPECT_EQ(CZavuToolBarColorButton::NameOf(kOdd), u"Hex={12,AB,05}");

    TOOLINFO tool{};
    EXPECT_TRUE(std::ranges::any_of(bar.buttons, [&](const auto& button) {
        const auto* const cell = dynamic_cast<CZavuToolBarColorButton*>(button.get());
        return cell && cell->m_Color == kRed && button->OnToolHitTest(&bar, &tool);
    }));
    EXPECT_EQ(CString(tool.lpszText), CZavuToolBarColorButton::NameOf(kRed));
    std::free(tool.lpszText);

    // The release chooses.
    user::Press(bar, CellOf(bar, kRed).CenterPoint());
    user::Release(bar, CellOf(bar, kGreen).CenterPoint());
    EXPECT_EQ(bar.GetColor(), kGreen);
    // One for the whole press and release, and none for the SetColor calls above.
    EXPECT_EQ(host.Count(kCommand), 1);
    // Also in a dialog over the one that customizes toolbars.
    CZavuToolBar::bCustomizeMode = TRUE;
    user::Click(bar, CellOf(bar, kRed).CenterPoint());
    EXPECT_EQ(bar.GetColor(), kRed);
    user::Click(bar, CellOf(bar, kGreen).CenterPoint());
    // The mode is a static member, so it must not stay set for later tests.
    CZavuToolBar::bCustomizeMode = FALSE;

    // The host has no handler for this command. FALSE leaves the buttons enabled anyway, TRUE
    // disables them, so the click on red changes nothing and green stays.
    bar.OnUpdateCmdUI(&host, FALSE);
    EXPECT_FALSE(bar.GetButton(1)->IsDisabled());
    bar.OnUpdateCmdUI(&host, TRUE);
    user::Click(bar, CellOf(bar, kRed).CenterPoint());
    EXPECT_EQ(bar.GetColor(), kGreen);

    CZavuColorBar tiny;
    tiny.CreateControl(&host, CRect(0, 0, 3, 3), kCommand + 1);
    EXPECT_EQ(tiny.GetButton(0)->rect.Size(), CSize(1, 1));
}

TEST(ColorBar, ArrowsLeadWhereTheyPointInAMirroredBarToo) {
    BarHost host;
    CZavuColorBar bar;
    ASSERT_TRUE(bar.CreateControl(&host, CRect(0, 100, 150, 280), kCommand, 5));
    bar.SetFocus();
    const auto indexAfter = [&](int key) {
        user::Keys({key});
        return bar.ButtonToIndex(bar.GetHighlightedButton());
    };
    const int first = indexAfter(VK_RIGHT);
    EXPECT_EQ(indexAfter(VK_RIGHT), first + 1);
    // In a mirrored bar the next index lies to the left: Right goes from first + 1 back to first,
    // and Left forward again.
    bar.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    EXPECT_EQ(indexAfter(VK_RIGHT), first);
    EXPECT_EQ(indexAfter(VK_LEFT), first + 1);
    bar.ModifyStyleEx(WS_EX_LAYOUTRTL, 0);  // the whole program follows its bars
}

TEST(ColorBar, KeepsTheKeyboardInADialogWhileTheUserLooksAtAnotherProgram) {
    BarHost host;
    CWnd dialog;
    dialog.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(100, 100, 400, 400), &host, 0);
    CZavuColorBar bar;
    ASSERT_TRUE(bar.CreateControl(&dialog, CRect(0, 100, 150, 280), kCommand, 5));
    bar.SetFocus();
    user::Send(dialog, desktop::FocusChanged{false, false});
    user::Send(dialog, desktop::FocusChanged{true});
    EXPECT_EQ(CWnd::GetFocus(), &bar);
    dialog.DestroyWindow();
}

TEST(ColorMenuButton, AChoiceReachesTheCommandsButtonsBarsAndOwner) {
    BarHost host;
    // Answers the question for document colors by adding one to the list behind lParam; this is
    // how kOdd gets a cell.
    host.onMessage = [](UINT message, LPARAM list) {
        if (message == DOVAVUDAVE__GETDOCUMENTCOLORS) {
            reinterpret_cast<CList<COLORREF, COLORREF>*>(list)->AddTail(kOdd);
        }
    };
    CZavuColorMenuButton model(kCommand, u"Ink", {kRed, kGreen});
    model.EnableDocumentColors(u"In use");
    auto& button = BarHost::Put(host.first, model);
    auto& other = BarHost::Put(host.second, model);
    CZavuColorBar bar;
    bar.CreateControl(&host, CRect(300, 100, 450, 250), kCommand);
    ASSERT_TRUE(button.OpenPopupMenu());
    user::Click(*OpenPalette(), CellOf(*OpenPalette(), kOdd).CenterPoint());
    EXPECT_EQ(OpenPalette(), nullptr);
    EXPECT_EQ(host.Count(kCommand), 1);
    EXPECT_EQ(other.GetColor(), kOdd);
    EXPECT_EQ(bar.GetColor(), kOdd);
    // The model stands on no bar, yet it too gives the new color after saving and loading.
    EXPECT_EQ(Reloaded(model)->GetColor(), kOdd);

    button.OpenPopupMenu();
    // Home goes to red, the first cell, and Down to green, the second.
    user::Keys({VK_HOME});
    user::Keys({VK_DOWN});
    user::Keys({VK_RETURN});
    EXPECT_EQ(other.GetColor(), kGreen);
}

TEST(ColorMenuButton, ACancelledDialogChangesAndSendsNothing) {
    BarHost host;
    auto made = std::make_unique<AnsweringButton>(kCommand, u"Ink");
    AnsweringButton& button = *made;
    button.EnableOtherButton(u"Other");
    host.first.InsertButton(std::move(made));
    // The refusal must come first: the count is 0 after it and 1 after the acceptance, and is
    // never reset.
    for (const BOOL isAccepted : {FALSE, TRUE}) {
        button.isAccepted = isAccepted;
        button.OpenPopupMenu();
        // The last button is the cell for a custom color, so the one before it is Other.
        user::Click(*OpenPalette(), OpenPalette()->GetButton(OpenPalette()->GetCount() - 2)->rect.CenterPoint());
        EXPECT_FALSE(button.IsDroppedDown());
        EXPECT_EQ(button.GetColor(), isAccepted ? kOdd : CLR_NONE);
        EXPECT_EQ(host.Count(kCommand), isAccepted);
    }
}

TEST(ColorMenuButton, OtherColoursComeFromADialog) {
    BarHost host;
    CZavuColorMenuButton model(kCommand, u"Ink", {kRed, kGreen});
    model.EnableOtherButton(u"Other");
    auto& button = BarHost::Put(host.first, model);
    // Does nothing until the color dialog is the active window, so it can be given many times. The
    // OK is posted, not sent, so that this call ends before the dialog does.
    const auto answer = [] {
        if (auto* const dialog = dynamic_cast<CZavuColorDialog*>(CWnd::GetActiveWindow())) {
            dialog->SetNewColor(kOdd);
            dialog->PostMessage(WM_COMMAND, IDOK);
        }
    };
    const Script script(std::vector<std::function<void()>>(1000, answer));
    button.OpenPopupMenu();
    user::Click(*OpenPalette(), OpenPalette()->GetButton(OpenPalette()->GetCount() - 2)->rect.CenterPoint());
    EXPECT_EQ(button.GetColor(), kOdd);
    EXPECT_EQ(host.Count(kCommand), 1);
    EXPECT_EQ(OpenPalette(), nullptr);
}

TEST(ColorButton, ItsPaletteEndsWithAChoiceWithEscapeAClickBesideAndTheButton) {
    BarHost host;
    CZavuColorButton button;
    button.Create(u"Ink", WS_CHILD | WS_VISIBLE, CRect(0, 100, 80, 124), &host, kCommand);
    const std::function<void()> ends[] = {
        [] { user::Click(*OpenPalette(), CellOf(*OpenPalette(), kRed).CenterPoint()); },
        [] { user::Keys({VK_ESCAPE}); }, [&] { user::Click(host, CPoint(500, 350)); }, [&] { user::Click(button); },
        [&] { button.DestroyWindow(); }};
    // The order matters: the first end chooses red, and the others must leave it so. The last one
    // destroys the button that the others need. A click on the button closes the open palette and
    // must not open it again.
    for (const auto& end : ends) {
        user::Click(button);
        ASSERT_NE(OpenPalette(), nullptr) << &end - ends;
        end();
        EXPECT_EQ(OpenPalette(), nullptr);
        EXPECT_EQ(::GetCapture(), nullptr);
        EXPECT_EQ(button.GetColor(), kRed);
    }
}

}  // namespace
