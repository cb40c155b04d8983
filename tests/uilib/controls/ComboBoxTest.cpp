/*
 * Compares pictures of a CZavuComboBox in different states: with the mouse on its button, with a
 * prompt or an error, and disabled. What a state should look like isn't fixed anywhere; the
 * pictures are checked for being equal or different. The fixture adds a second control that takes
 * the focus, so that the box is drawn without it until a test moves it there.
 */
#include "uilib/controls/edits/ComboBox.h"

#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/VirtualKeys.h"
#include "tests/uilib/controls/EditInput.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"

namespace {

class ComboBoxTest : public testing::Test {
protected:
    void Create(DWORD kind) {
        // The height of 120 includes the list that drops down; the closed box is lower.
        ASSERT_TRUE(combo.Create(WS_CHILD | WS_VISIBLE | kind, CRect(0, 0, 121, 120), &host, 1));
        combo.AddString(u"Customers");
        combo.AddString(u"Orders");
        ASSERT_TRUE(other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 150, 100, 174), &host, 2));
        other.SetFocus();
    }
    CPoint Button() const {
        CRect client;
        combo.GetClientRect(&client);
        // Half a scroll bar's width and 2 more pixels in from the right edge, at middle height.
        // With a client width of 121 and a scroll bar of 17 that is 121 - 8 - 2 = 111.
        return {client.right - ::GetSystemMetrics(SM_CXVSCROLL) / 2 - 2, client.CenterPoint().y};
    }

    Host host;
    CZavuComboBox combo;
    CEdit other;
};

TEST_F(ComboBoxTest, TheButtonIsHotWhileTheMouseIsOnIt) {
    Create(CBS_DROPDOWNLIST);
    combo.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    const auto idle = PixelsOf(combo);
    user::Mouse(combo, Button());
    const auto hot = PixelsOf(combo);
    EXPECT_NE(hot, idle);
    // The first point is on the box but left of its button, the second below the closed box. Both
    // have to end the hot look.
    for (const CPoint beside : {CPoint(5, 5), CPoint(5, 100)}) {
        // The button is hot at this moment, and it has to manage that without capturing the mouse.
        EXPECT_EQ(CWnd::GetCapture(), nullptr);
        user::Mouse(combo, beside);
        EXPECT_EQ(PixelsOf(combo), idle);
        user::Mouse(combo, Button());
    }

    combo.ShowDropDown();
    EXPECT_NE(CWnd::GetCapture(), &combo);
    EXPECT_NE(PixelsOf(combo), hot);
    combo.ShowDropDown(FALSE);
    combo.SendMessage(ROVA_ONSETCONTROLVMMODE, FALSE);
    EXPECT_NE(PixelsOf(combo), idle);
}

TEST_F(ComboBoxTest, PromptAndErrorAreShownUntilSomethingIsChosen) {
    for (const DWORD kind : {CBS_DROPDOWNLIST, CBS_DROPDOWN}) {
        Create(kind);
        // An editable box shows its text in a child window, so the child's pixels are added to its
        // own. A box of the other kind has no child and is compared alone.
        const auto look = [this] {
            std::vector<COLORREF> pixels = PixelsOf(combo);
            if (CWnd* const part = combo.GetWindow(GW_CHILD)) {
                const auto inner = PixelsOf(*part);
                pixels.insert(pixels.end(), inner.begin(), inner.end());
            }
            return pixels;
        };
        const auto empty = look();
        combo.SetPrompt(u"Any table");
        const auto prompt = look();
        EXPECT_NE(prompt, empty);
        combo.SetErrorText(u"Choose one", RGB(255, 0, 0));
        EXPECT_NE(look(), prompt);
        combo.SetFocus();
        // The arrow key chooses the first entry, index 0, which has to end both prompt and error.
        user::Keys({VK_DOWN});
        EXPECT_EQ(combo.GetCurSel(), 0);
        const auto chosen = look();
        // Taking the prompt away must change nothing now. A difference would mean it was still
        // being drawn behind the chosen text.
        combo.SetPrompt(nullptr);
        EXPECT_EQ(look(), chosen) << "neither prompt nor error is left";
        // Both windows have to go, because Create runs again on the same two objects in the next
        // round.
        combo.DestroyWindow();
        other.DestroyWindow();
    }
}

TEST(ComboBoxGround, ADisabledBoxHasTheColorOfADisabledEditThroughout) {
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CZavuVisualManager2007));
    for (const DWORD kind : {CBS_DROPDOWNLIST, CBS_DROPDOWN}) {
        Host host;
        CZavuEdit edit;
        edit.Create(WS_CHILD | WS_VISIBLE | WS_DISABLED, CRect(0, 40, 100, 64), &host, 2);
        edit.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
        // Pixels come row by row, so this is row 12, column 30 of the 100 pixels wide edit, a
        // place clear of its borders.
        const COLORREF ground = PixelsOf(edit)[12 * 100 + 30];
        CZavuComboBox box;
        box.Create(WS_CHILD | WS_VISIBLE | WS_DISABLED | kind, CRect(0, 0, 100, 24), &host, 1);
        box.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
        EXPECT_EQ(PixelsOf(box)[10 * 100 + 3], ground);
        // The ground behind the text belongs to the inner edit in an editable box and to the box
        // itself otherwise.
        CWnd* const text = kind == CBS_DROPDOWN ? box.GetWindow(GW_CHILD) : &box;
        CRect client;
        text->GetClientRect(&client);
        EXPECT_EQ(PixelsOf(*text)[client.Height() / 2 * client.Width() + 30], ground) << kind;
    }
    // The look is shared by the whole program, so the default has to be back before other tests
    // run.
    CZavuVisualManager::SetManagerClass(nullptr);
}

}  // namespace
