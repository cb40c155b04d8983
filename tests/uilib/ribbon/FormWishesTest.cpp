// A ribbon is a form, too: what somebody sets there is what the document gets, wherever the element shows.

#include <algorithm>
#include <array>

#include "platform/app/controls/Edit.h"
#include "platform/base/text/NumberText.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/FieldHands.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/edits/RibbonSpinButtonCtrl.h"
#include "uilib/ribbon/elements/RibbonCheckBox.h"
#include "uilib/ribbon/elements/RibbonRadioButton.h"
#include "uilib/ribbon/galleries/RibbonColorButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/galleries/RibbonUndoButton.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"

namespace {

// Plays a user who sets a name, size, weight, alignment, style, color and undo count in a ribbon,
// and compares what the program stored with what was wished. Store writes look when a command
// arrives, and the Wish methods write wanted before they act. Find opens whatever hides an element
// and tells in which window it now shows, and the other helpers click or type there. Each run sets
// up the ribbon, calls Reset, copies look to wanted, fulfils a few wishes and compares at the end.
enum : UINT { kName = 1000, kSize, kBold, kStyle, kFill, kUndo, kAlign };
// The radio buttons take the ids from kAlign on, here 1006 to 1008, so kAlign has to stay last in
// the enum.
constexpr int kAligns = 3;
constexpr int kStyles = 25;
// Wishes go from 0 to 19, and ChooseInList needs an item in the drop-down for each of them.
constexpr int kColors = 20;
constexpr int kActions = 15;
constexpr int kLargest = 400;

// The defaults are also what Reset puts into the elements, so they have to be values that the
// ribbon can show.
struct Look {
    CString name = u"Old name";
    int size = 12;
    bool isBold = false;
    int align = 0;
    int style = 0;
    int color = -1;  ///< by its place in the drop-down
    int undone = 0;  ///< at once

    // Compares all members, so a new one takes part by itself. The output operator below has to be
    // extended by hand.
    bool operator==(const Look&) const = default;
};

std::ostream& operator<<(std::ostream& out, const Look& look) {
    return out << '"' << ToUtf8(look.name) << "\", size " << look.size << ", bold " << look.isBold << ", align "
               << look.align << ", style " << look.style << ", color " << look.color << ", undone " << look.undone;
}

class RibbonWishes : public RibbonTest {
protected:
    RibbonWishes() {
        AddCategory(u"Empty\nE").AddPanel(u"Nothing");
        CZavuRibbonCategory& home = AddCategory(u"Home\nH");
        for (const LPCTSTR name : {u"Text", u"Look"}) {
            panels.push_back(home.AddPanel(name));
        }
        panels[0]->AddNew<CZavuRibbonEdit>(kName, 90, u"Name");
        // The same limits as in WishSize, so that no wished size lies outside the range of the
        // spin buttons.
        panels[0]->AddNew<CZavuRibbonEdit>(kSize, 60, u"Size")->EnableSpinButtons(1, kLargest);
        panels[0]->AddNew<CZavuRibbonCheckBox>(kBold, u"Bold");
        for (int align = 0; align < kAligns; ++align) {
            panels[0]->AddNew<CZavuRibbonRadioButton>(kAlign + static_cast<UINT>(align), u"Align");
        }
        auto& gallery = *panels[1]->AddNew<CZavuRibbonPaletteButton>(kStyle, u"Style", 0, 0);
        CZavuToolBarImages pictures;
        pictures.SetImageSize({40, 40});
        // One blank picture makes one style, which gives the styles 0 to 24.
        for (int picture = 0; picture < kStyles; ++picture) {
            pictures.AddPicture(CZavuPixels({40, 40}));
        }
        gallery.AddGroup(u"Styles", pictures);
        panels[1]->AddNew<CZavuRibbonColorButton>(kFill, u"Fill", 0);
        panels[1]->AddNew<CZavuRibbonUndoButton>(kUndo, u"Undo", 0);
        // Home isn't the first category, so it is made the active one here.
        ribbon.SetActiveCategory(&home);
        // The radio buttons aren't among these, so an alignment is always set in the panel or a
        // popup of it.
        ribbon.SetQuickAccessCommands({kName, kSize, kBold, kStyle, kFill, kUndo});
        frame.onCommand = [this](UINT id) { Store(id); };
        // The undo list is filled just before its menu shows. The callback gets no lParam, so the
        // element is taken from the current message.
        frame.onMessage = [this](UINT message, WPARAM) {
            if (message == ROVA_ON_BEFORE_SHOW_RIBBON_ITEM_MENU) {
                FillActions(reinterpret_cast<CZavuBaseRibbonElement*>(CWnd::GetCurrentMessage()->lParam));
            }
        };
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(300, 400, 700, 500), &frame, 1);
        Show();
    }
    // The chosen styles are kept in a static map, which would otherwise outlive the fixture and
    // reach the next test.
    ~RibbonWishes() override { CZavuRibbonPaletteButton::mapSelectedItems.clear(); }

    // ---- the program ----

    template <class Element>
    Element& Own(UINT id) {
        // The cast to a reference throws std::bad_cast if the id belongs to another kind of
        // element.
        return dynamic_cast<Element&>(*ribbon.FindByID(id, FALSE, TRUE));
    }
    static void FillActions(CZavuBaseRibbonElement* element) {
        if (auto* const undo = dynamic_cast<CZavuRibbonUndoButton*>(element)) {
            // The message comes with each opening of the menu. Without clearing, a second opening
            // would list 30 actions and not 15.
            undo->ClearUndoActions();
            for (int action = 0; action < kActions; ++action) {
                undo->AddUndoAction(u"Typing");
            }
        }
    }
    void Store(UINT id) {
        if (id == kName) {
            // Read from the ribbon's own element even if the user typed into the toolbar copy, so
            // the copy has to pass its text on before the command arrives.
            look.name = Own<CZavuRibbonEdit>(id).GetEditText();
        } else if (id == kSize) {
            look.size = _wtoi(Own<CZavuRibbonEdit>(id).GetEditText());
        } else if (id == kBold) {
            // Each command flips the value, so one that arrives twice leaves the wrong weight and
            // shows in the comparison.
            look.isBold = !look.isBold;
        } else if (id == kStyle) {
            look.style = CZavuRibbonPaletteButton::GetChosenItem(id);
        } else if (id == kFill) {
            auto& button = Own<CZavuRibbonColorButton>(id);
            // Turns the color back into its place in the drop-down, which is how the wish names
            // it.
            look.color = button.GetIndexOf(button.GetColor());
        } else if (id == kUndo) {
            // -1: the button itself was pressed, which is for the last one.
            look.undone = std::abs(Own<CZavuRibbonUndoButton>(id).GetActionNumber());
        } else {
            // All other ids count as radio buttons: 1008 gives alignment 2.
            look.align = static_cast<int>(id - kAlign);
        }
        ShowChecks();
    }
    void ShowChecks() {
        // Replaces the whole set, which unchecks the radio button that was chosen before.
        frame.checked = {kAlign + static_cast<UINT>(look.align)};
        if (look.isBold) {
            frame.checked.insert(kBold);
        }
        ribbon.OnUpdateCmdUI(&frame, TRUE);
    }
    // Puts look and the elements back to the same defaults. The test copies look to wanted only
    // after this.
    void Reset() {
        look = {};
        Own<CZavuRibbonEdit>(kName).SetEditText(look.name);
        Own<CZavuRibbonEdit>(kSize).SetEditText(CString(std::to_string(look.size).c_str()));
        Own<CZavuRibbonPaletteButton>(kStyle).SelectItem(look.style);
        Own<CZavuRibbonColorButton>(kFill).SetColor(CLR_NONE);
        ShowChecks();
        user::Pump();
    }

    // ---- the user ----

    static CZavuRibbonPanelMenu* Menu() { return dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu()); }

    // The rect of an element counts in the window that shows it, which may be the ribbon or a
    // popup, so the two are handed on together.
    struct Seen {
        CWnd* window;
        CZavuBaseRibbonElement* element;
        CPoint Middle() const { return element->rect.CenterPoint(); }
    };
    /// Opens what hides the element.
    Seen Find(user::Wish& wish, UINT id) {
        CZavuBaseRibbonElement* const own = ribbon.FindByID(id, FALSE, TRUE);
        const auto& quick = ribbon.quickAccessToolbar.arButtons;
        // A copy with an empty rect has no place on the toolbar and can't be clicked.
        const auto copy = std::ranges::find_if(
            quick, [id](const auto& each) { return each->nID == id && !each->rect.IsRectEmpty(); });
        if (copy != quick.end() && !Menu() && wish.Maybe(3)) {
            wish.Note("uses the quick access toolbar");
            return {&ribbon, copy->get()};
        }
        CZavuRibbonPanel& panel = *own->GetParentPanel();
        // One layer opens per turn. With a minimized ribbon and a collapsed panel, the first turn
        // presses the tab, the second presses the panel in the popup, and the third finds the
        // element. The limit ends the search if nothing opens.
        for (int clicks = 0; clicks < 4; ++clicks) {
            if (const Seen seen = FindInMenu(own); seen.element && !seen.element->rect.IsRectEmpty()) {
                return seen;
            }
            // Null if no menu is open, and also if the open one shows a single panel and no whole
            // category.
            CZavuRibbonCategory* const popup = Menu() ? Menu()->wndRibbonBar.GetCategory() : nullptr;
            if (ribbon.IsMinimized() && !popup) {
                wish.Press(ribbon, panel.pParentCategory->tab.rect.CenterPoint(), "the tab");
            } else if (popup) {
                // The popup has panels of its own, so the matching one is found by its position, 0
                // or 1.
                wish.Press(Menu()->wndRibbonBar,
                           popup->GetPanel(&panel == panels[1])->collapsedButton.rect.CenterPoint(), "the panel");
            } else if (panel.IsCollapsed()) {
                wish.Press(ribbon, panel.collapsedButton.rect.CenterPoint(), "the panel");
            } else {
                break;
            }
        }
        return {&ribbon, own};
    }
    // A popup has its own elements, so the search goes by id. The element in the result is null if
    // there is no menu or the menu lacks that id.
    static Seen FindInMenu(CZavuBaseRibbonElement* own) {
        if (!Menu()) {
            return {};
        }
        CZavuRibbonPanelMenuBar& bar = Menu()->wndRibbonBar;
        return {&bar, bar.GetCategory() ? bar.GetCategory()->FindByID(own->nID) : bar.GetPanel()->FindByID(own->nID)};
    }
    void WishName(user::Wish& wish) {
        // "Old name" is what Reset sets, so this wish may change nothing.
        wanted.name = wish.Pick({u"New name", u"a", u"old", u"Größe 12", u"1,234.5", u"Old name"});
        wish.Note("wants the name", wanted.name);
        EnterInto(wish, kName, wanted.name);
    }
    void WishSize(user::Wish& wish) {
        const int former = wanted.size;
        // Either any size, or one close to the former. Clamping can cut a step short: from 1, a
        // wish for -4 stays at 1 and needs no click.
        wanted.size = wish.Maybe() ? wish.Number(1, kLargest) : std::clamp(former + wish.Number(-4, 4), 1, kLargest);
        wish.Note("wants size " + std::to_string(wanted.size));
        const int steps = wanted.size - former;
        // Larger steps are typed, and small ones usually go by the spin button: from 12 to 15
        // takes three clicks on the upper arrow.
        if (std::abs(steps) > 5 || wish.Maybe(3)) {
            EnterInto(wish, kSize, CString(std::to_string(wanted.size).c_str()));
            return;
        }
        const Seen seen = Find(wish, kSize);
        auto& edit = dynamic_cast<CZavuRibbonEdit&>(*seen.element);
        for (int step = std::abs(steps); step > 0; --step) {
            wish.Click(*edit.pWndSpin, user::ArrowOf(*edit.pWndSpin, steps > 0), "the spin button");
        }
    }
    void EnterInto(user::Wish& wish, UINT id, const CString& text) {
        const Seen seen = Find(wish, id);
        const auto& edit = dynamic_cast<CZavuRibbonEdit&>(*seen.element);
        GoInto(wish, edit);
        // The 7 is given up by Escape and must never reach the document. Escape may also close the
        // popup that held the field, so everything starts again with Find and not with the old
        // element.
        if (wish.Maybe(6)) {
            wish.Enter(*edit.pWndEdit, u"7");
            wish.Keys({VK_ESCAPE});
            return EnterInto(wish, id, text);
        }
        wish.Enter(*edit.pWndEdit, text);
        // In the last case the text stands only in the field. The next wish, or the click on the
        // document at the end of the run, has to make the field hand it over.
        switch (wish.Number(1, 4)) {
            case 1:
                return wish.Keys({VK_RETURN});
            case 2:
                return wish.Keys({VK_TAB});
            case 3:
                return wish.Click(document, {20, 20}, "the document");
            default:;  // whatever comes next
        }
    }
    void WishBold(user::Wish& wish) {
        wanted.isBold = !wanted.isBold;
        wish.Note("wants the other weight");
        Press(wish, Find(wish, kBold), "the check box");
    }
    void WishAlign(user::Wish& wish) {
        wanted.align = wish.Number(0, kAligns - 1);
        wish.Note("wants alignment " + std::to_string(wanted.align));
        Press(wish, Find(wish, kAlign + static_cast<UINT>(wanted.align)), "the radio button");
    }
    static void Press(user::Wish& wish, const Seen& seen, std::string_view what) {
        wish.Press(*seen.window, seen.Middle(), what);
    }
    void WishStyle(user::Wish& wish) {
        wanted.style = wish.Number(0, kStyles - 1);
        wish.Note("wants style " + std::to_string(wanted.style));
        const Seen seen = Find(wish, kStyle);
        const auto& gallery = dynamic_cast<CZavuRibbonPaletteButton&>(*seen.element);
        // The styles start at the second entry, so style 24 is arIcons[25]. A gallery in button
        // mode shows no icons, and the empty rect then leads to the list.
        const CRect icon =
            gallery.IsButtonMode() ? CRect() : gallery.arIcons[1 + static_cast<std::size_t>(wanted.style)]->rect;
        if (!icon.IsRectEmpty() && wish.Maybe()) {
            wish.Press(*seen.window, icon.CenterPoint(), "the style");
            return;
        }
        // The last entry isn't a style either: it opens the list, as the whole element does in
        // button mode.
        wish.Press(*seen.window, gallery.IsButtonMode() ? seen.Middle() : gallery.arIcons.back()->rect.CenterPoint(),
                   "all styles");
        ChooseInList(wish, wanted.style);
    }
    void WishColor(user::Wish& wish) {
        wanted.color = wish.Number(0, kColors - 1);
        wish.Note("wants color " + std::to_string(wanted.color));
        OpenMenuOf(wish, kFill);
        ChooseInList(wish, wanted.color);
    }
    void WishUndo(user::Wish& wish) {
        const int count = wish.Maybe(3) ? 1 : wish.Number(1, kActions);
        wanted.undone = count;
        wish.Note("wants " + std::to_string(count) + " actions undone");
        // The command part of the button undoes exactly one action, so only a wish for one can go
        // this way.
        if (count == 1 && wish.Maybe()) {
            const Seen seen = Find(wish, kUndo);
            const CRect command = dynamic_cast<CZavuRibbonButton&>(*seen.element).rectCommand;
            return wish.Press(*seen.window, command.CenterPoint(), "the button");
        }
        OpenMenuOf(wish, kUndo);
        // The list counts from 0, so the item for three actions is item 2.
        ChooseInList(wish, count - 1);
    }
    void OpenMenuOf(user::Wish& wish, UINT id) {
        const Seen seen = Find(wish, id);
        const auto& button = dynamic_cast<CZavuRibbonButton&>(*seen.element);
        // Without a separate arrow part, the whole button opens the menu.
        wish.Click(*seen.window, button.rectMenu.IsRectEmpty() ? seen.Middle() : button.rectMenu.CenterPoint(),
                   "its arrow");
    }
    /// In the drop-down that has just opened.
    void ChooseInList(user::Wish& wish, int item) {
        // A failed assertion leaves only this function; the calling wish and the run go on.
        ASSERT_TRUE(Menu());
        CZavuRibbonPanelMenuBar& bar = Menu()->wndRibbonBar;
        // Gives -1 for elements that aren't icons and for null, so it can also be asked while
        // nothing is highlighted.
        const auto at = [&](const CZavuBaseRibbonElement* element) {
            const auto* const icon = dynamic_cast<const CZavuRibbonPaletteIcon*>(element);
            return icon ? icon->nIndex : -1;
        };
        if (wish.Maybe(3)) {
            // To the row, and along it.
            wish.Keys({VK_HOME});
            // The highlight is read again after each key, and the limit stops the walk if the item
            // is never reached.
            for (int steps = 0; at(bar.GetPanel()->GetHighlighted()) != item && steps < 60; ++steps) {
                const auto* const hot = bar.GetPanel()->GetHighlighted();
                const auto found = std::ranges::find(bar.GetPanel()->arElements, item,
                                                     [&](const auto& each) { return at(each.get()); });
                const bool isMirrored = (bar.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
                // First to the right row, then along it. In a mirrored window x grows to the left,
                // so an item with a larger left edge is reached by the left key.
                wish.Keys({!hot || hot->rect.top < (*found)->rect.top             ? VK_DOWN
                           : hot->rect.top > (*found)->rect.top                   ? VK_UP
                           : (hot->rect.left < (*found)->rect.left) != isMirrored ? VK_RIGHT
                                                                                  : VK_LEFT});
            }
            wish.Keys({VK_RETURN});
            return;
        }
        const auto found =
            std::ranges::find(bar.GetPanel()->arElements, item, [&](const auto& each) { return at(each.get()); });
        wish.Press(bar, (*found)->rect.CenterPoint(), "the item");
    }

    // Text at 0 and Look at 1, an order that Find relies on.
    std::vector<CZavuRibbonPanel*> panels;
    CEdit document;
    Look look;
    Look wanted;
};

TEST_F(RibbonWishes, TheDocumentLooksAsItWasWanted) {
    constexpr unsigned kUsually = 100;
    const auto fulfil = [&](user::Wish& wish) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon}) {
            // Takes the mirroring of the previous run away before setting that of this one, as the
            // windows are shared by all runs.
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        for (CZavuRibbonPanel* const panel : panels) {
            panel->bAlwaysCollapsed = wish.Maybe(4);
        }
        const bool isMinimized = wish.Maybe(3);
        // ToggleMinimize only flips the state, so it is called just when the state differs from
        // the wished one.
        if (isMinimized != (ribbon.IsMinimized() != FALSE)) {
            ribbon.ToggleMinimize();
        }
        // The flags of the panels and the mirroring change what fits where, so the rects have to
        // be worked out anew before anything is clicked.
        ribbon.ForceRecalcLayout();
        frame.RecalcLayout();
        document.SetFocus();
        Reset();
        // The wishes build on the former ones, as a size step or the other weight does, so wanted
        // has to start from what the ribbon shows.
        wanted = look;
        wish.Note(std::string("has ") + (isMinimized ? "a minimized ribbon" : "a whole ribbon"));
        for (int left = wish.Number(1, 4); left > 0; --left) {
            switch (wish.Number(1, 7)) {
                case 1:
                    WishName(wish);
                    break;
                case 2:
                    WishSize(wish);
                    break;
                case 3:
                    WishBold(wish);
                    break;
                case 4:
                    WishAlign(wish);
                    break;
                case 5:
                    WishStyle(wish);
                    break;
                case 6:
                    WishColor(wish);
                    break;
                default:
                    WishUndo(wish);
            }
            user::Pump();
        }
        // Takes the focus out of a field whose text hasn't been handed over yet, so that it is
        // stored before the comparison.
        wish.Click(document, {20, 20}, "the document");
        if (Menu()) {
            wish.Keys({VK_ESCAPE});
        }
        EXPECT_EQ(look, wanted);
        EXPECT_EQ(document.GetWindowTextLength(), 0);
        // Keeps stray text of a failed run from failing the next ones, too.
        document.SetWindowText(u"");
    };
    user::TryWishes(fulfil, kUsually);
}

}  // namespace
