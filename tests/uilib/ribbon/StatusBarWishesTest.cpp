// A ribbon's status bar shows what its user has chosen to see there, today and tomorrow, and what is set on it is what
// the document gets.

#include <algorithm>
#include <set>

#include "platform/app/controls/Edit.h"
#include "platform/base/text/NumberText.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/edits/RibbonSpinButtonCtrl.h"
#include "uilib/ribbon/elements/RibbonRadioButton.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

namespace {

// Views take kView and the two ids after it, 1006 to 1008. The languages start far above, so that
// both ranges can be told apart by comparison alone.
enum : UINT { kGoTo = 1000, kOvertype, kLanguage, kSmaller, kZoom, kLarger, kView, kLanguages = 1100 };
constexpr int kViews = 3;
// The letter after the ampersand chooses the item by key. The last one uses S, because E belongs
// to English.
constexpr LPCTSTR kLanguageNames[] = {u"&English", u"&German", u"&French", u"E&steuerung"};
/// What the bar's menu calls its elements, also in the program's other language.
constexpr LPCTSTR kLabels[][2] = {
    {u"Page number", u"Seitenzahl"},
    {u"Overtype", u"Überschreiben"},
    {u"Language", u"Sprache"},
    {u"Smaller", u"Kleiner"},
    {u"Zoom", u"Größe"},
    {u"Larger", u"Größer"},
    {u"Page", u"Seite"},
    {u"Draft", u"Entwurf"},
    {u"Outline", u"Gliederung"},
};
// Both the buttons and the spin control keep to these limits, but the buttons go by kStep and the
// spin control by 1.
constexpr int kLeast = 10;
constexpr int kMost = 500;
constexpr int kStep = 10;

// What the document has been set to. The test keeps two of these, one changed by commands and one
// by the user's intentions, and compares them at the end.
struct Setting {
    bool overtypes = false;
    int language = 0;
    int zoom = 100;
    int view = 0;
    // A count, because going to a page leaves no other trace. It shows a command that was lost or
    // sent twice.
    int jumps = 0;

    bool operator==(const Setting&) const = default;
};

// Lets a failed comparison print both settings in words.
std::ostream& operator<<(std::ostream& out, const Setting& setting) {
    return out << "overtypes " << setting.overtypes << ", language " << setting.language << ", zoom " << setting.zoom
               << ", view " << setting.view << ", jumps " << setting.jumps;
}

// Plays a program and its user. The program's side fills the bar and answers commands in Do, which
// changes the setting and shows it. The user's side acts by mouse and keys and notes in wanted and
// seen what should come of it. The two sides meet only in the test's comparisons, so a user action
// must never touch setting itself.
class StatusBarWishes : public RibbonTest {
protected:
    StatusBarWishes() {
        AddButton(*AddCategory(u"Home").AddPanel(u"Edit"), 900, u"Paste");
        status.Create(&frame);
        frame.AddControlBar(&status);
        Fill();
        // From here on each command that the frame records also reaches Do.
        frame.onCommand = [this](UINT id) { Do(id); };
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(300, 300, 700, 400), &frame, 1);
        Show();
    }
    // The bar is a member of this class and ends before the base class destroys the frame, so its
    // window has to go first.
    ~StatusBarWishes() override { status.DestroyWindow(); }

    // ---- the program ----

    void Fill() {
        // Also used for a new start, so everything old goes first. Elements are replaced, and a
        // pointer or reference to one does not outlast this call.
        status.RemoveAll();
        labels.clear();
        const auto add = [this](std::unique_ptr<CZavuBaseRibbonElement> element, bool isExtended = false) {
            // Read before the element is moved into the bar.
            const UINT id = element->GetID();
            // The row is the distance from kGoTo, the column the language: 1004 is row 4, "Zoom"
            // or its translation. New ids must keep to the order of kLabels.
            labels[id] = kLabels[id - kGoTo][isTranslated];
            isExtended ? status.AddExtendedElement(std::move(element), labels[id])
                       : status.AddElement(std::move(element), labels[id]);
        };
        add(std::make_unique<CZavuRibbonButton>(kGoTo, u"Page 3 of 7"));
        add(std::make_unique<CZavuRibbonCheckBox>(kOvertype, u"Overtype"));
        status.AddSeparator();
        auto language = std::make_unique<CZavuRibbonButton>(kLanguage, u"Language");
        // A press on it opens the menu and sends no command, so Do hears only of the chosen item.
        language->bIsDefaultCommand = FALSE;
        for (UINT item = 0; item < std::size(kLanguageNames); ++item) {
            language->AddSubItem(std::make_unique<CZavuRibbonButton>(kLanguages + item, kLanguageNames[item]));
        }
        add(std::move(language));
        add(std::make_unique<CZavuRibbonButton>(kSmaller, u"Smaller"), true);
        auto zoom = std::make_unique<CZavuRibbonEdit>(kZoom, 60);
        zoom->EnableSpinButtons(kLeast, kMost);
        add(std::move(zoom), true);
        add(std::make_unique<CZavuRibbonButton>(kLarger, u"Larger"), true);
        for (UINT view = 0; view < kViews; ++view) {
            add(std::make_unique<CZavuRibbonRadioButton>(kView + view, u"View"), true);
        }
    }
    void Do(UINT id) {
        if (id == kGoTo) {
            ++setting.jumps;
        } else if (id == kOvertype) {
            setting.overtypes = !setting.overtypes;
        } else if (id == kZoom) {
            setting.zoom = _wtoi(Zoom().GetEditText());
        } else if (id == kSmaller || id == kLarger) {
            // Held at the limits: 495 and a step up gives 500, not 505.
            setting.zoom = std::clamp(setting.zoom + (id == kSmaller ? -kStep : kStep), kLeast, kMost);
        } else if (id >= kLanguages) {
            setting.language = static_cast<int>(id - kLanguages);
        } else {
            setting.view = static_cast<int>(id - kView);
        }
        // The commands change only the setting. This brings the bar in line with it, also when a
        // press changed another element, as "Larger" does with the zoom's text.
        ShowSetting();
    }
    void ShowSetting() {
        // Starts a new set, so exactly one view is checked, and "Overtype" only if it is added
        // below.
        frame.checked = {kView + static_cast<UINT>(setting.view)};
        if (setting.overtypes) {
            frame.checked.insert(kOvertype);
        }
        Zoom().SetEditText(CString(std::to_string(setting.zoom).c_str()));
        // Lets the elements take over their checked state now, without waiting for idle time.
        status.OnUpdateCmdUI(&frame, TRUE);
    }
    // Looked up each time, because Fill replaces the field.
    CZavuRibbonEdit& Zoom() const { return dynamic_cast<CZavuRibbonEdit&>(*status.FindElement(kZoom)); }

    // ---- what somebody sees ----

    CRect PlaceOf(UINT id) const { return status.FindElement(id)->rect; }
    // Goes by the rectangles: an element that is not shown has an empty one. This is independent
    // of what the bar says about itself.
    std::set<UINT> Shown() const {
        std::set<UINT> shown;
        for (const auto& [id, label] : labels) {
            if (!PlaceOf(id).IsRectEmpty()) {
                shown.insert(id);
            }
        }
        return shown;
    }
    void ExpectOrder() const {
        CRect client;
        status.GetClientRect(&client);
        const std::set<UINT> shown = Shown();
        for (const UINT id : shown) {
            const CRect place = PlaceOf(id);
            // With the window narrow, an element has to fit as a whole or not be shown.
            EXPECT_TRUE(place.left >= client.left && place.right <= client.right) << id;
            for (const UINT other : shown) {
                CRect common;
                // Comparing only with higher ids takes each pair once and leaves out the element
                // itself.
                EXPECT_FALSE(other > id && common.IntersectRect(&place, PlaceOf(other))) << id << " and " << other;
            }
        }
    }

    // ---- the user ----

    void Change(user::Wish& wish) {
        const std::vector<UINT> shown(seen.begin(), seen.end());
        // Only what the user sees can be used. With everything hidden there is nothing to do, and
        // 0 is no element's id.
        const UINT id = shown.empty() ? 0 : wish.Pick(shown);
        if (id == 0) {
            return;
        }
        const CPoint middle = PlaceOf(id).CenterPoint();
        // The zoom is left out, since a press in its field is no command that could be slipped
        // from. The slip must change nothing, and the real action follows all the same.
        if (id != kZoom && wish.Maybe(5)) {
            Slip(wish, id);
        }
        switch (id) {
            case kGoTo:
                wish.Press(status, middle, "the page");
                ++wanted.jumps;
                return;
            case kOvertype:
                wish.Press(status, middle, "\"Overtype\"");
                wanted.overtypes = !wanted.overtypes;
                return;
            case kLanguage:
                return ChooseLanguage(wish);
            case kZoom:
                return EnterZoom(wish);
            case kSmaller:
            case kLarger:
                wish.Press(status, middle, id == kSmaller ? "\"Smaller\"" : "\"Larger\"");
                wanted.zoom = std::clamp(wanted.zoom + (id == kSmaller ? -kStep : kStep), kLeast, kMost);
                return;
            default:
                // The note counts views from 1, the setting from 0: id 1007 is "view 2" and gives
                // 1.
                wish.Press(status, middle, "view " + std::to_string(id - kView + 1));
                wanted.view = static_cast<int>(id - kView);
        }
    }
    /// Pressed, and not meant.
    void Slip(user::Wish& wish, UINT id) {
        // Only the button going down. Each path below has to release it again, or the next action
        // would begin with the button held.
        user::Press(status, PlaceOf(id).CenterPoint());
        if (id == kLanguage) {
            wish.Note("opens the languages, and closes them again");
            // Here the full click is harmless, because it only opens a menu, which Escape closes
            // without a choice.
            user::Release(status, PlaceOf(id).CenterPoint());
            return wish.Keys({VK_ESCAPE});
        }
        if (wish.Maybe(3)) {
            wish.Note("is called to another program while a button is held down on " + std::to_string(id));
            // Losing the window while the button is down ends the press, so the release that
            // follows must not send the command.
            wish.LookElsewhere();
            user::Release(status, PlaceOf(id).CenterPoint());
            return;
        }
        const UINT other = wish.Pick(std::vector<UINT>(seen.begin(), seen.end()));
        // Letting go on the same element would be a real press, so in that case the button is
        // released over the document.
        const bool isBeside = other == id || wish.Maybe();
        wish.Note("presses " + std::to_string(id) + " and lets go on " +
                  (isBeside ? "the document" : std::to_string(other)));
        isBeside ? user::Release(document, {50, 20}) : user::Release(status, PlaceOf(other).CenterPoint());
    }
    void ChooseLanguage(user::Wish& wish) {
        wanted.language = wish.Number(0, static_cast<int>(std::size(kLanguageNames)) - 1);
        const CString name = kLanguageNames[wanted.language];
        wish.Note("wants", name);
        wish.Press(status, PlaceOf(kLanguage).CenterPoint(), "the language");
        auto* const menu = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
        // The menu must be open before any of the three ways below can choose in it.
        ASSERT_TRUE(menu);
        if (wish.Maybe()) {
            wish.Press(menu->wndRibbonBar,
                       menu->wndRibbonBar.GetPanel()->GetElement(wanted.language)->rect.CenterPoint(), "it");
        } else if (wish.Maybe()) {
            // Takes the character after the ampersand: "E&steuerung" gives S.
            wish.Keys({ToUpperCase(name[name.Find(u'&') + 1])});
        } else {
            // The first Down reaches the first item, so language 2 takes three.
            for (int steps = 0; steps <= wanted.language; ++steps) {
                wish.Keys({VK_DOWN});
            }
            wish.Keys({VK_RETURN});
        }
    }
    void EnterZoom(user::Wish& wish) {
        const HWND field = *Zoom().pWndEdit;
        if (wish.Maybe(3)) {
            const bool isMore = wish.Maybe();
            for (int clicks = wish.Number(1, 3); clicks > 0; --clicks) {
                wish.Click(*Zoom().pWndSpin, user::ArrowOf(*Zoom().pWndSpin, isMore), "the spin button");
                // The same step and limits as the spin control has. A click at 500 must leave 500.
                wanted.zoom = std::clamp(wanted.zoom + (isMore ? 1 : -1), kLeast, kMost);
            }
            return;
        }
        // Escape must drop the 77. If it were taken over, it would show in the setting, or be
        // mixed with the number typed next.
        if (wish.Maybe(4)) {
            wish.Note("changes their mind");
            wish.Enter(field, u"77");
            wish.Keys({VK_ESCAPE});
        }
        wanted.zoom = wish.Number(kLeast, kMost);
        wish.Note("wants a zoom of " + std::to_string(wanted.zoom));
        wish.Enter(field, CString(std::to_string(wanted.zoom).c_str()));
        switch (wish.Number(1, 4)) {
            case 1:
                return wish.Keys({VK_RETURN});
            case 2:
                return wish.Keys({VK_TAB});
            case 3:
                return wish.Click(document, {20, 20}, "the document");
            // The text stays in the field unconfirmed. The next action has to make it count when
            // the focus leaves, and the test's last click on the document does so at the latest.
            default:;  // whatever comes next
        }
    }
    /// The library's own menus have their items in a bar.
    static std::optional<user::MenuEntry> FindItem(IAccessible& menu, const CString& name) {
        // With a context menu manager the menu is the library's popup. Without one there is none
        // here, and the menu handed in is searched.
        CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
        if (!popup) {
            return user::FindInMenu(menu, name);
        }
        IAccessible* items = nullptr;
        ::AccessibleObjectFromWindow(*popup->GetMenuBar(), OBJID_CLIENT, &items);
        const std::optional<user::MenuEntry> entry = user::FindInMenu(*items, name);
        // The call above hands out a reference that has to be given back. The entry is a value and
        // stays valid.
        items->Release();
        return entry;
    }
    /// In the bar's menu.
    void ChooseWhatShows(user::Wish& wish) {
        // Picks from all labels, not only from what is shown, as hidden elements must be found in
        // the menu too.
        const UINT id = std::next(labels.begin(), wish.Number(0, static_cast<int>(labels.size()) - 1))->first;
        const bool isMeant = !wish.Maybe(6);
        const bool byMouse = wish.Maybe();
        wish.Note((seen.contains(id) ? "wants no more to see" : "wants to see"), labels[id]);
        bool isFound = false;
        // Has to exist before the click that opens the menu, because it acts while the menu is
        // open. It notes whether the entry was there, so that the check is made after the menu has
        // closed.
        const user::MenuReader reader([&](IAccessible& menu) {
            const std::optional<user::MenuEntry> entry = FindItem(menu, labels[id]);
            isFound = entry.has_value();
            // Without an entry, or without a real intention, the menu is closed, since an open one
            // would hold up everything after it.
            if (!entry || !isMeant) {
                user::QueueKeys({VK_ESCAPE});
            } else if (byMouse) {
                user::QueueClick(nullptr, entry->place.CenterPoint());
            } else {
                for (int step = 0; step < entry->steps; ++step) {
                    user::QueueKeys({VK_DOWN});
                }
                user::QueueKeys({VK_RETURN});
            }
        });
        const std::vector<UINT> shown(seen.begin(), seen.end());
        // The field can be clicked only while it shows.
        const bool isInField = seen.contains(kZoom) && wish.Maybe(5);
        CRect client;
        status.GetClientRect(&client);
        if (isInField) {
            wish.Note("opens the menu of the zoom's field");
            user::QueueClick(*Zoom().pWndEdit, user::MiddleOf(*Zoom().pWndEdit), desktop::MouseButton::Right);
        } else {
            // Anywhere along the bar, on an element or beside it, the same menu must come.
            user::QueueClick(status, {wish.Number(client.left + 1, client.right - 2), client.CenterPoint().y},
                             desktop::MouseButton::Right);
        }
        user::Queue(::GetActiveWindow(), hands::KeyUp(VK_PAUSE));
        user::Pump();
        EXPECT_TRUE(isFound);
        wish.Note(!isMeant ? "closes the menu" : byMouse ? "clicks on it" : "chooses it by keys");
        // Turns the entry around: if erasing finds nothing, the element was hidden and is now
        // expected to be seen.
        if (isMeant && !seen.erase(id)) {
            seen.insert(id);
        }
    }
    void ComeBackTomorrow(user::Wish& wish) {
        // A zoom that is still unconfirmed in the field must reach the setting before Fill throws
        // the field away.
        wish.Click(document, {20, 20}, "the document");
        isTranslated = wish.Maybe();
        wish.Note(isTranslated ? "comes back tomorrow, in German" : "comes back tomorrow");
        EXPECT_TRUE(status.SaveState(u"Status bar wishes"));
        // Comes between saving and loading, so what is hidden afterwards is known from the saved
        // state alone. The labels may be in the other language by then, so that state must not
        // depend on them.
        Fill();
        EXPECT_TRUE(status.LoadState(u"Status bar wishes"));
        // The new elements know nothing of the zoom, the view or "Overtype". These live in the
        // setting and have to be shown again.
        ShowSetting();
    }
    void ReadHelp(user::Wish& wish) {
        wish.Note("reads what the program says there for a while");
        status.SetInformation(u"Press F1 for help");
        const std::set<UINT> shown = Shown();
        // The message may push elements aside but must not bring out hidden ones.
        EXPECT_TRUE(std::ranges::includes(seen, shown));
        // While the message shows, only the extended elements may stay, and their ids begin at
        // kSmaller. The set is sorted, so looking at its first is enough.
        EXPECT_TRUE(shown.empty() || *shown.begin() >= kSmaller);
        // The caller compares what is shown with seen right after this, so the elements must be
        // back by then.
        status.SetInformation(u"");
    }

    CZavuRibbonStatusBar status;
    CEdit document;
    bool isTranslated = false;
    // Also the list of all ids that the user can show or hide. The separator has no entry.
    std::map<UINT, CString> labels;
    // What the user expects to see, changed only with their choices in the menu.
    std::set<UINT> seen;
    Setting setting;
    Setting wanted;
};

TEST_F(StatusBarWishes, ItShowsWhatIsWantedAndSetsWhatWasMeant) {
    const auto fulfil = [&](user::Wish& wish) {
        // Covers both kinds of context menu, and goes at the end of this wish so that the next can
        // decide anew.
        std::unique_ptr<CZavuContextMenuManager> menus;
        if (wish.Maybe()) {
            menus = std::make_unique<CZavuContextMenuManager>();
        }
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon, &status}) {
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        // The bar keeps what an earlier wish has hidden, so each one begins with everything shown.
        seen.clear();
        for (const auto& [id, label] : labels) {
            status.ShowElement(id);
            seen.insert(id);
        }
        frame.RecalcLayout();
        document.SetFocus();
        // Starts from what the last wish left, including the count of jumps, so that only the
        // actions of this wish are compared.
        wanted = setting;
        ShowSetting();
        for (int steps = wish.Number(1, 5); steps > 0; --steps) {
            switch (wish.Number(1, 9)) {
                case 1:
                    ComeBackTomorrow(wish);
                    break;
                case 2:
                    wish.Note("makes the window narrow for a while");
                    Resize(wish.Number(250, 700));
                    // Only order is checked while the window is narrow, because not everything
                    // that is wanted may fit.
                    ExpectOrder();
                    // Back to the width the frame was created with, where everything has room and
                    // the comparison with seen holds again.
                    Resize(900);
                    break;
                case 3:
                    ReadHelp(wish);
                    break;
                case 4:
                case 5:
                    ChooseWhatShows(wish);
                    break;
                // Four of the nine numbers lead here, so using the elements is the most common
                // step.
                default:
                    Change(wish);
            }
            user::Pump();
            EXPECT_EQ(Shown(), seen);
            ExpectOrder();
            EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
        }
        // Takes the focus from the zoom's field, so that a number typed last is in the setting
        // before the comparison.
        wish.Click(document, {20, 20}, "the document");
        EXPECT_EQ(setting, wanted);
        // Keys meant for the bar or its menus must not have ended up in the document.
        EXPECT_EQ(document.GetWindowTextLength(), 0);
    };
    user::TryWishes(fulfil);
}

}  // namespace
