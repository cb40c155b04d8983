/*
 * Has ribbon elements put themselves into a commands list box and a grid, then reads back the
 * lines, rows and pixels that come of it. The fixture builds one panel of mixed elements in which
 * command 1000 occurs three times; the first two tests walk through it in order and pass the
 * target to each element. The third hands chosen elements to the list box itself and looks at what
 * is painted. Each target is a child window of the frame, which has to be shown before, and each
 * test destroys its target before the local object goes.
 */
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonCheckBox.h"
#include "uilib/ribbon/elements/RibbonCommandsListBox.h"
#include "uilib/ribbon/elements/RibbonProgressBar.h"
#include "uilib/ribbon/elements/RibbonRadioButton.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"

namespace {

/// A menu button with two sub-items, a plain button with the same command, a check box and a label without a command.
class RibbonListTest : public RibbonTest {
protected:
    RibbonListTest() {
        panel = AddCategory(u"Home").AddPanel(u"Clipboard");
        // Command 1000 comes back as the second sub-item and as "Paste Again". These are the
        // duplicates that the tests expect to be left out.
        CZavuRibbonButton& menu = AddButton(*panel, 1000, u"&Paste");
        menu.AddSubItem(std::make_unique<CZavuRibbonButton>(1001, u"Paste &Special"));
        menu.AddSubItem(std::make_unique<CZavuRibbonButton>(1000, u"Paste"));
        AddButton(*panel, 1000, u"Paste Again");
        panel->AddNew<CZavuRibbonCheckBox>(1002, u"Snap && Grid");
        panel->AddSeparator();
        AddButton(*panel, 0, u"No command");
        panel->AddNew<CZavuRibbonButtonsGroup>()->AddButton(std::make_unique<CZavuRibbonButton>(1003, u"Bold"));
        // The text of the tip differs from the label "Bold", so that the list box test can tell
        // which of the two is shown.
        panel->FindByID(1003)->SetToolTipText(u"Bold & large");
        Show();
    }

    CZavuRibbonPanel* panel = nullptr;
};

}  // namespace

TEST_F(RibbonListTest, ListBoxHasEachCommandOnce) {
    CZavuRibbonCommandsListBox list(&ribbon);
    ASSERT_TRUE(list.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 200, 200), &frame, 7));
    for (const auto& element : panel->arElements) {
        element->AddToListBox(&list, TRUE);
    }
    std::vector<CString> lines(static_cast<std::size_t>(list.GetCount()));
    for (int line = 0; line < list.GetCount(); ++line) {
        list.GetText(line, lines[static_cast<std::size_t>(line)]);
        ASSERT_TRUE(list.GetElement(line));
    }
    // The labels have lost their mnemonic marks, and "Snap && Grid" reads "Snap & Grid". The
    // button with ID 0 has no line, the button in the group has the text of its tip, and command
    // 1000 stands there once though the panel has it three times.
    EXPECT_EQ(lines,
              (std::vector<CString>{u"Paste", u"Paste Special", u"Snap & Grid", u" <Separator>", u"Bold & large"}));

    CZavuBaseRibbonElement& menu = *panel->arElements.front();
    // The command is in the list already, so -1 says that nothing was added. With duplicates
    // allowed for menus the same call gives the index of a new line. "Paste Again" has the same
    // command but no menu, so it is still refused.
    EXPECT_EQ(menu.AddToListBox(&list, FALSE), -1);
    list.bAllowMenuDuplicates = TRUE;
    EXPECT_GE(menu.AddToListBox(&list, FALSE), 0);
    EXPECT_EQ(panel->arElements[1]->AddToListBox(&list, FALSE), -1) << "it has no menu";
    list.UpdateWindow();
    list.DestroyWindow();
}

TEST_F(RibbonListTest, GridHasEachCommandOnceInALevel) {
    CZavuGridCtrl grid;
    ASSERT_TRUE(grid.Create(WS_CHILD, CRect(0, 0, 200, 200), &frame, 7));
    grid.InsertColumn(0, u"Command", 100);
    CZavuGridRow* const top = grid.CreateRow(1);
    top->AllowSubItems();
    grid.AddRow(top);
    for (const auto& element : panel->arElements) {
        element->AddToGrid(&grid, top);
    }
    // Duplicates count within one level. "Paste Again" falls away beside the menu, yet the menu's
    // row has both sub-items, though one of them repeats its command. The check box is the second
    // row, and one row is left for the separator, the button without a command and the group
    // together.
    EXPECT_EQ(top->GetSubItemsCount(), 3);
    EXPECT_EQ(top->GetSubItem(0)->GetSubItemsCount(), 2);
    EXPECT_EQ(top->GetSubItem(1)->GetItemsText(), u"Snap & Grid");
    grid.DestroyWindow();
}

TEST_F(RibbonListTest, EachKindOfElementIsDrawnBesideItsText) {
    CZavuRibbonCommandsListBox list(&ribbon);
    ASSERT_TRUE(list.Create(WS_CHILD | WS_VISIBLE, CRect(0, 200, 200, 500), &frame, 7));
    const CZavuRibbonElements elements{panel->GetElement(0),
                                       panel->GetElement(2),
                                       panel->AddNew<CZavuRibbonRadioButton>(1010, u"Left"),
                                       panel->AddNew<CZavuRibbonEdit>(1011, 60),
                                       panel->AddNew<CZavuRibbonProgressBar>(1012, 100),
                                       &panel->collapsedButton};
    for (CZavuBaseRibbonElement* const element : elements) {
        // The same text for each line, whatever the element is, so that the strip beside the
        // picture has strokes to find in each.
        list.AddElement(element, u"HHHH");
    }
    for (int line = 0; line < list.GetCount(); ++line) {
        // With -1 no line is selected. Each line is looked at in both states, because the
        // selection changes the ground behind picture and text.
        for (const int selected : {-1, line}) {
            list.SetCurSel(selected);
            list.UpdateWindow();
            CRect place;
            list.GetItemRect(line, &place);
            CClientDC dc(&list);
            // Compares each pixel with the leftmost one of its own row, so a ground that changes
            // from top to bottom still counts as empty. Three rows at either end are left out.
            const auto isEmpty = [&](int left, int right) {
                for (int y = place.top + 3; y < place.bottom - 3; ++y) {
                    for (int x = left + 1; x < right; ++x) {
                        if (dc.GetPixel(x, y) != dc.GetPixel(left, y)) {
                            return false;
                        }
                    }
                }
                return true;
            };
            const int side = place.Height();
            EXPECT_FALSE(isEmpty(place.left + side + 1, place.left + side + 30)) << line;
            EXPECT_FALSE(isEmpty(place.left, place.left + side) && isEmpty(place.right - 2 * side, place.right - 1))
                << line;
        }
    }
    list.DestroyWindow();
}
