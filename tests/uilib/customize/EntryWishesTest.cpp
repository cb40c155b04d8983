// Menus have the entries that their user wants, in that order and with those names: in the menu bar, also in that of
// each kind of document, and where something is clicked with the right button.

#include <map>
#include <sstream>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/controls/StandardControls.h"
#include "tests/uilib/customize/CustomizedFrame.h"
#include "uilib/foundation/settings/RegistryPtr.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/MenuHash.h"

namespace {

// ---- a program with menus ----

class Letter : public CDocument {
    DECLARE_DYNCREATE(Letter)
};
class LetterView : public CView {
    DECLARE_DYNCREATE(LetterView)
    void OnDraw(CDC*) override {}
};
IMPLEMENT_DYNCREATE(Letter, CDocument)
IMPLEMENT_DYNCREATE(LetterView, CView)

struct ContextMenu {
    LPCTSTR name;
    UINT resource;
};
// The names serve several ends: as keys of the stored menus, as rows in the list on the page
// "Menu", and as titles by which the windows of open context menus are found.
constexpr ContextMenu kContextMenus[] = {{u"Text", IDR_MAIN}, {u"Picture", IDR_OTHER}};

/// Programs keep their context menus themselves.
class Memory : public CZavuAppWorkspace {
public:
    BOOL LoadFrameState(LPCTSTR, CZavuFrameImpl*) override {
        CZavuRegistryPtr holder;
        CZavuRegistry& store = *holder.Create(FALSE, TRUE);
        for (const auto& [name, resource] : kContextMenus) {
            // At a user's first start nothing is stored, so reading fails and the menu stays as
            // its resource has it.
            if (CZavuToolBar items; store.Open(GetRegSectionPath(u"Own")) && store.ReadObject(name, items)) {
                menuHash.SaveMenuBar(g_pContextMenuRegistry->FindMenuByName(name), &items);
            }
        }
        return TRUE;
    }
    void OnClosingMainFrame(CZavuFrameImpl*) override {
        CZavuRegistryPtr holder;
        CZavuRegistry& store = *holder.Create(FALSE, FALSE);
        for (const auto& [name, resource] : kContextMenus) {
            CZavuToolBar items;  // without any unless the user has changed the menu
            // The menus are kept by handle while the program runs. A handle means nothing in the
            // next run, so the name is what goes into the store, and LoadFrameState looks up the
            // new handle by it.
            menuHash.LoadMenuBar(g_pContextMenuRegistry->FindMenuByName(name), &items);
            EXPECT_TRUE(store.CreateKey(GetRegSectionPath(u"Own")) && store.WriteObject(name, items));
        }
    }
};

class MenusFrame : public Recording<CZavuMDIFrameWnd> {
public:
    MenusFrame() {
        // Done in the constructor, so the menus can be found by name as soon as LoadFrameState
        // asks for them.
        for (const auto& [name, resource] : kContextMenus) {
            contextMenus.AddMenu(name, resource);
        }
    }

    CZavuContextMenuManager contextMenus;
    CZavuMenuBar menuBar;
    CMultiDocTemplate* letters = nullptr;

protected:
    BOOL PreCreateWindow(CREATESTRUCT& create) override {
        create.dwExStyle |= CustomizedFrame::exStyle;
        return CZavuMDIFrameWnd::PreCreateWindow(create);
    }
    int OnCreate(LPCREATESTRUCT create) {
        if (CZavuMDIFrameWnd::OnCreate(create) == -1) {
            return -1;
        }
        // Letters have the resource IDR_OTHER, the main frame has IDR_MAIN. The menu bar therefore
        // has two sets of entries, which are changed and compared separately.
        letters = new CMultiDocTemplate(IDR_OTHER, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd),
                                        RUNTIME_CLASS(LetterView));
        AfxGetApp()->AddDocTemplate(letters);  // which owns it
        EnableDocking(CBRS_ALIGN_ANY);
        menuBar.Create(this);
        menuBar.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&menuBar, AFX_IDW_DOCKBAR_TOP);
        return 0;
    }
    DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(MenusFrame, Recording<CZavuMDIFrameWnd>)
ON_WM_CREATE()
END_MESSAGE_MAP()

// ---- menus as somebody sees them ----

struct Entry {
    CString name;
    UINT command = 0;  ///< 0: a menu
    // A separator stands before the entry. The first entry of a menu never has this set: Read,
    // Insert and Remove see to it, and the changes that set it pick an index of 1 or more.
    bool startsGroup = false;
    std::vector<Entry> entries;
};
using Entries = std::vector<Entry>;

// Writes the tree on one line, for comparing and for failures: New, Open | More(Deep) means that
// More starts a group and is a menu with one entry. An empty menu keeps its parentheses and so
// differs from a command.
std::string Tell(const Entries& entries) {
    std::string text;
    for (const Entry& entry : entries) {
        text += text.empty() ? "" : entry.startsGroup ? " | " : ", ";
        text += ToUtf8(entry.name) + (entry.command == 0 ? '(' + Tell(entry.entries) + ')' : "");
    }
    return text;
}

/// Without the separators.
std::vector<CZavuToolbarButton*> ButtonsOf(const CZavuToolBar& bar) {
    // An index into this list fits the same index in Entries, since Read leaves out the separators
    // too.
    std::vector<CZavuToolbarButton*> shown;
    for (const auto& button : bar.buttons) {
        if (!button->IsSeparator()) {
            shown.push_back(button.get());
        }
    }
    return shown;
}

// Null for a plain command as well as for a menu that isn't open.
CZavuPopupMenu* PopupOf(const CZavuToolbarButton* button) {
    const auto* const menu = dynamic_cast<const CZavuToolbarMenuButton*>(button);
    return menu ? menu->pOpenPopup : nullptr;
}

// Reads a bar by using it: each menu is clicked open, read by the same function and closed by
// Escape before the next entry has its turn. The bar has to be visible and nothing may lie over
// it.
Entries Read(const CZavuToolBar& bar) {
    Entries entries;
    bool startsGroup = false;
    for (int index = 0; CZavuToolbarButton* const button = bar.GetButton(index); ++index) {
        if (button->IsSeparator()) {
            // Separators before the first entry don't count, several in a row count once, and one
            // at the end marks nothing.
            startsGroup = !entries.empty();
            continue;
        }
        const UINT command = IsRealCommand(button->nCommandId) ? button->nCommandId : 0;
        // Mnemonics and whatever follows the tab are cut off, so names are compared without
        // shortcuts. The exchange gives the mark to this entry and clears it for the next.
        Entry& entry = entries.emplace_back(
            Entry{WithoutMnemonics(BeforeTab(button->strText)), command, std::exchange(startsGroup, false), {}});
        if (command != 0) {
            continue;
        }
        user::Click(bar, button->rect.CenterPoint());
        // The button is asked for anew, so nothing depends on the old pointer once the click has
        // been handled.
        if (CZavuPopupMenu* const popup = PopupOf(bar.GetButton(index))) {
            entry.entries = Read(*popup->GetMenuBar());
            user::Keys({VK_ESCAPE});
        } else {
            ADD_FAILURE() << ToUtf8(entry.name) << " doesn't open";
        }
    }
    return entries;
}

/// The program's menus by the names that the page "Menu" has for them.
using Menus = std::map<CString, Entries>;

constexpr LPCTSTR kDefaultMenu = u"Default Menu";
constexpr LPCTSTR kLetterMenu = u"Letter";

/// All of them, opened one after the other.
Menus ReadAll(MenusFrame& frame) {
    Menus menus;
    menus[kDefaultMenu] = Read(frame.menuBar);
    // With a document open the menu bar shows the menus for letters. The document is closed again
    // before the context menus are read, so the frame ends as it began.
    frame.letters->OpenDocumentFile(nullptr);
    user::Pump();
    menus[kLetterMenu] = Read(frame.menuBar);
    frame.letters->CloseAllDocuments(TRUE);
    user::Pump();
    for (const auto& [name, resource] : kContextMenus) {
        const HMENU menu = frame.contextMenus.FindMenuByName(name);
        // A menu that doesn't open is missing from the result, and the comparison fails by that.
        if (CZavuPopupMenu* const popup = frame.contextMenus.ShowPopupMenu(menu, 200, 200, &frame)) {
            menus[name] = Read(*popup->GetMenuBar());
            user::Keys({VK_ESCAPE});
        }
    }
    return menus;
}

std::string Tell(const Menus& menus) {
    std::string text;
    // The map is sorted by name, so equal menus give equal text in whatever order they were read.
    for (const auto& [name, entries] : menus) {
        text += ToUtf8(name) + ": " + Tell(entries) + '\n';
    }
    return text;
}

// ---- what the user does to them ----

/// One that the user sees while customizing: the menu bar or the context menu itself, or what the entries on the way
/// lead to.
struct Place {
    CString menu;
    // Indexes without separators, from the outside in: {1, 0} is the menu behind the first entry
    // of the menu that the second entry opens. When empty, the place is the bar or context menu
    // itself.
    std::vector<std::size_t> way;
};

// Tells whether a place lies in or below another: {2, 0} starts with {2}, and each way starts with
// itself and with the empty one. The sizes are compared first, so equal can't read past the
// shorter way.
bool StartsWith(const std::vector<std::size_t>& way, const std::vector<std::size_t>& part) {
    return way.size() >= part.size() && std::equal(part.begin(), part.end(), way.begin());
}

// Carries out changes by mouse and keys on the visible menus and repeats them in the wanted trees.
// While the sheet is open, only the chosen menu of the bar and the chosen context menu are used,
// so places are drawn from these two. The real menus are read after the sheet has closed, so a
// failure shows at the end and the notes tell what led to it.
class Arranging {
public:
    Arranging(user::Wish& wish, MenusFrame& frame, Menus& wanted, const Menus& original)
        : wish(wish), frame(frame), wanted(wanted), original(original) {}

    void Change() {
        // Adding has two numbers out of twelve, as a counterweight to the changes that remove
        // entries.
        switch (wish.Number(1, 12)) {
            case 1:
                return ChooseBarMenu();
            case 2:
                return ChooseContextMenu();
            case 3:
            case 4:
                return AddCommand();
            case 5:
                return DragEntry();
            case 6:
                return DragOff();
            case 7:
                return Delete();
            case 8:
                return ToggleGroup();
            case 9:
                return SetApart();
            case 10:
                return CallOff();
            case 11:
                return Reset();
            default:
                return Rename();
        }
    }

private:
    // ---- what is wanted ----

    Entries& In(const Place& place) {
        // The reference holds only until a list around it changes. After an insertion or removal
        // the place has to be looked up again, and its way may have to be corrected first.
        Entries* entries = &wanted[place.menu];
        for (const std::size_t step : place.way) {
            entries = &(*entries)[step].entries;
        }
        return *entries;
    }
    Place AnyPlace() {
        Place place{shownContext.IsEmpty() || wish.Maybe() ? shownOnBar : shownContext, {}};
        while (true) {
            const Entries& entries = In(place);
            // Menus without entries count too, so the result may be an empty menu. Callers have to
            // check the size before they choose an index.
            std::vector<std::size_t> menus;
            for (std::size_t index = 0; index < entries.size(); ++index) {
                if (entries[index].command == 0) {
                    menus.push_back(index);
                }
            }
            const bool isBar = place.way.empty() && place.menu == shownOnBar;
            if (menus.empty() || wish.Maybe(isBar ? 8 : 2)) {
                return place;
            }
            place.way.push_back(wish.Pick(menus));
        }
    }
    static void Insert(Entries& entries, std::size_t target, bool isBehind, Entry entry) {
        // Dropped before the first entry of a group, the new entry takes over the start: A | B
        // with X before B becomes A | X, B. Dropped behind A it joins A's group, and B keeps its
        // mark: A, X | B. In an empty menu the target isn't touched at all.
        entry.startsGroup = !entries.empty() && !isBehind && std::exchange(entries[target].startsGroup, false);
        entries.insert(entries.begin() + static_cast<std::ptrdiff_t>(target + isBehind), std::move(entry));
    }
    static void Remove(Entries& entries, std::size_t index) {
        const bool startedGroup = entries[index].startsGroup;
        entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(index));
        if (index < entries.size()) {
            // The group survives its first entry: A | B, C without B becomes A | C. When the very
            // first entry goes, its successor loses the mark, since nothing is before it.
            entries[index].startsGroup = index > 0 && (startedGroup || entries[index].startsGroup);
        }
    }
    std::string NameOf(const Place& place) {
        std::string name = ToUtf8(place.menu);
        const Entries* entries = &wanted[place.menu];
        for (const std::size_t step : place.way) {
            name += " > " + ToUtf8((*entries)[step].name);
            entries = &(*entries)[step].entries;
        }
        return name;
    }

    // ---- what is seen ----

    /// Null: it isn't open.
    const CZavuToolBar* Find(const Place& place) const {
        // Follows the way through the windows that are open now. A context menu is found by its
        // title, and from there each step goes to the popup of the button with that index. The
        // result is null as soon as one link is missing, which Open and AddWay take as the sign to
        // open it.
        const CZavuToolBar* bar = &frame.menuBar;
        if (place.menu != shownOnBar) {
            auto* const popup =
                dynamic_cast<CZavuPopupMenu*>(CWnd::FromHandlePermanent(::FindWindow(nullptr, place.menu)));
            bar = popup ? popup->GetMenuBar() : nullptr;
        }
        for (auto step = place.way.begin(); bar && step != place.way.end(); ++step) {
            const auto buttons = ButtonsOf(*bar);
            CZavuPopupMenu* const popup = *step < buttons.size() ? PopupOf(buttons[*step]) : nullptr;
            bar = popup ? popup->GetMenuBar() : nullptr;
        }
        return bar;
    }
    enum class Part { First, Middle, Last };
    /// On the screen.
    CPoint Spot(const Place& place, std::size_t index, Part part = Part::Middle) const {
        const CZavuToolBar* const bar = Find(place);
        const auto buttons = bar ? ButtonsOf(*bar) : std::vector<CZavuToolbarButton*>();
        // Index 0 is allowed in a menu without buttons; the point then lies in its empty area,
        // where a first entry can be dropped.
        if (!bar || (index >= buttons.size() && index > 0)) {
            // Reports the failure and goes on with a harmless point, so that a drag already begun
            // can still be finished.
            ADD_FAILURE() << "what is looked for isn't there";
            return Nowhere();
        }
        CRect rect;
        if (buttons.empty()) {
            bar->GetClientRect(&rect);
        } else {
            rect = buttons[index]->rect;
        }
        CPoint point = rect.CenterPoint();
        constexpr int kMargin = 3;
        if (part != Part::Middle) {
            // Entries lie side by side in the bar and one below the other in a menu, so before and
            // behind are a matter of x there and of y here.
            LONG& side = bar == &frame.menuBar ? point.x : point.y;
            // Three pixels inside the entry: one from 40 to 62 gives 43 for the first part and 59
            // for the last.
            side = bar == &frame.menuBar ? (part == Part::First ? rect.left + kMargin : rect.right - kMargin)
                                         : (part == Part::First ? rect.top + kMargin : rect.bottom - kMargin);
        }
        bar->ClientToScreen(&point);
        return point;
    }
    /// Where no menu is.
    CPoint Nowhere() const {
        CRect place;
        frame.GetWindowRect(&place);
        return place.BottomRight() - CSize(15, 15);
    }

    // ---- the hands ----

    using Steps = std::deque<std::function<void()>>;

    static void MoveTo(CPoint point) {
        user::Queue(::GetActiveWindow(), desktop::MouseInput{point, desktop::MouseButton::None, false});
    }
    /// What lies on the way opens under the mouse.
    void AddWay(Steps& steps, const Place& place) const {
        // For the way {1, 2} this adds two steps: to entry 1 of the outermost menu, then to entry
        // 2 of the menu that has opened.
        for (std::size_t depth = 0; depth < place.way.size(); ++depth) {
            const Place outer{place.menu, {place.way.begin(), place.way.begin() + static_cast<std::ptrdiff_t>(depth)}};
            const Place inner{place.menu,
                              {place.way.begin(), place.way.begin() + static_cast<std::ptrdiff_t>(depth + 1)}};
            // Whether a menu is open, and where its entries are, is asked when the step runs,
            // since earlier steps open the menus. Both places are captured by value because the
            // loop's variables are gone by then.
            steps.push_back([this, outer, inner] {
                if (!Find(inner)) {
                    MoveTo(Spot(outer, inner.way.back()));
                }
            });
        }
    }
    static void Press(CPoint point, bool isDown) {
        user::Queue(::GetActiveWindow(), desktop::MouseInput{point, desktop::MouseButton::Left, isDown});
    }
    /// With Ctrl the entry is copied: from the start, or held only when the mouse is there. Who lets go of it before
    /// that wants no copy after all.
    enum class Copying { No, Early, Late, GivenUp };
    void DragTo(CPoint from, const Place& place, std::size_t target, bool isBehind, Copying copying = Copying::No,
                const Place* detour = nullptr) const {
        const auto hold = [] { user::Queue(::GetActiveWindow(), hands::KeyDown(VK_CONTROL)); };
        const auto letGo = [] { user::Queue(::GetActiveWindow(), hands::KeyUp(VK_CONTROL)); };
        // The whole drag is put together first and carried out at the end. The order is: to the
        // entry, press, perhaps a detour, on to the target, release, with the Ctrl key in between
        // as the kind of copying demands.
        Steps steps{[from] { MoveTo(from); }};
        if (copying == Copying::Early || copying == Copying::GivenUp) {
            steps.push_back(hold);
        }
        steps.push_back([from] { Press(from, true); });
        if (detour) {
            AddWay(steps, *detour);
        }
        // After the detour but before the target, so the drop itself happens without Ctrl and
        // counts as a move.
        if (copying == Copying::GivenUp) {
            steps.push_back(letGo);
        }
        AddWay(steps, place);
        // Worked out twice, for the last move and for the release, because the entries may have
        // shifted in between, for example when a menu opened or closed.
        const auto spot = [=, this] { return Spot(place, target, isBehind ? Part::Last : Part::First); };
        steps.push_back([spot] { MoveTo(spot()); });
        if (copying == Copying::Late) {
            steps.push_back(hold);
        }
        steps.push_back([spot] { Press(spot(), false); });
        // Only after the button is released, so Ctrl still counts at the drop and isn't left held
        // down for the next change.
        if (copying == Copying::Early || copying == Copying::Late) {
            steps.push_back(letGo);
        }
        user::OneByOne(steps);
    }
    /// By clicks on what leads there.
    void Open(const Place& place) {
        for (std::size_t depth = 0; depth < place.way.size(); ++depth) {
            Place inner{place.menu, {place.way.begin(), place.way.begin() + static_cast<std::ptrdiff_t>(depth + 1)}};
            if (!Find(inner)) {
                // Without its last step it is the menu around the one wanted, and the click goes
                // to the entry there. Menus that are already open aren't clicked.
                inner.way.pop_back();
                user::Click(nullptr, Spot(inner, place.way[depth]));
            }
        }
    }

    // ---- the sheet ----

    void ChooseBarMenu() {
        auto& menus = Control<CComboBox>(Page(u"Menu"), IDC_ZAVU_MENUS);
        shownOnBar = wish.Pick({kDefaultMenu, kLetterMenu});
        Choose(menus, shownOnBar);
    }
    void ChooseContextMenu() {
        auto& menus = Control<CComboBox>(Page(u"Menu"), IDC_ZAVU_CONTEXT_MENUS);
        if (!shownContext.IsEmpty() && wish.Maybe()) {
            wish.Note("closes", shownContext);
            ::PostMessage(::FindWindow(nullptr, shownContext), WM_CLOSE, 0, 0);
            // Lets the posted message be handled before the next change looks for open menus.
            user::Pump();
            shownContext.Empty();
            return;
        }
        shownContext = wish.Pick(kContextMenus).name;
        Choose(menus, shownContext);
    }
    void Choose(CComboBox& names, const CString& name) {
        wish.Note("chooses the menu", name);
        names.SetFocus();
        // Goes by keys because setting the selection by a call sends the page no notification. The
        // walk starts at the first row and is limited, so it ends even if the list doesn't react.
        user::Keys({VK_HOME});
        const int row = names.FindStringExact(-1, name);
        ASSERT_GE(row, 0);
        for (int steps = 0; names.GetCurSel() != row && steps < 9; ++steps) {
            user::Keys({VK_DOWN});
        }
    }
    void AddCommand() {
        // Command 0 stands for a new menu, which is wanted without entries at first. Later changes
        // may choose it as a place and fill it.
        constexpr std::tuple<LPCTSTR, LPCTSTR, UINT> kCommands[] = {{u"File", u"New", ID_NEW},
                                                                    {u"File", u"Save", ID_SAVE},
                                                                    {u"Edit", u"Cut", ID_CUT},
                                                                    {u"Other", u"Deep", ID_DEEP},
                                                                    {u"New Menu", u"New Menu", 0}};
        const auto& [category, name, command] = wish.Pick(kCommands);
        const Place place = AnyPlace();
        Entries& entries = In(place);
        // A menu that has nine entries takes no more.
        if (entries.size() > 8) {
            return;
        }
        const CPoint start = ShowCommand(wish, category, name);
        // An empty menu has no entry to aim at: target 0 and not behind, which Insert turns into
        // the first position.
        const std::size_t target = entries.empty() ? 0 : Index(entries);
        const bool isBehind = !entries.empty() && wish.Maybe();
        wish.Note("drags " + ToUtf8(CString(name)) + (isBehind ? " behind " : " before ") + std::to_string(target) +
                  " of " + NameOf(place));
        DragTo(start, place, target, isBehind);
        Insert(entries, target, isBehind, {name, command, false, {}});
    }
    /// A menu bar or context menu without any entry would be useless: the program's own comes back.
    bool CanLose(const Place& place) { return In(place).size() > (place.way.empty() ? 1U : 0U); }
    // The menu must have an entry, otherwise the range is empty.
    std::size_t Index(const Entries& entries) {
        return static_cast<std::size_t>(wish.Number(0, static_cast<int>(entries.size()) - 1));
    }
    void DragEntry() {
        Place from = AnyPlace();
        const Place to = AnyPlace();
        if (!CanLose(from) || In(to).size() > 8) {
            return;
        }
        const std::size_t index = Index(In(from));
        // The way of the dragged entry itself, its index included: entry 2 in the menu {1} gives
        // {1, 2}. Places that start with it lie inside that entry.
        std::vector<std::size_t> own = from.way;
        own.push_back(index);
        if (from.menu == to.menu && StartsWith(to.way, own)) {
            return;  // into itself
        }
        const std::size_t target = In(to).empty() ? 0 : Index(In(to));
        const bool isBehind = !In(to).empty() && wish.Maybe();
        if (&In(from) == &In(to)) {
            // Dropped on itself, behind its predecessor or before its successor, an entry would
            // stay where it is. The exception is a group's border in between: entry 3 that starts
            // a group and is dropped behind entry 2 joins the group before, which is a real
            // change.
            const bool isInPlace = target == index || (isBehind ? target + 1 == index && !In(from)[index].startsGroup
                                                                : target == index + 1 && !In(from)[target].startsGroup);
            if (isInPlace) {
                return;  // that sets entries apart
            }
        }
        const bool isCopy = wish.Maybe(4);
        wish.Note((isCopy ? "copies " : "drags ") + std::to_string(index) + " of " + NameOf(from) +
                  (isBehind ? " behind " : " before ") + std::to_string(target) + " of " + NameOf(to));
        // Other menus open on the way, and this one closes.
        const Place detour = AnyPlace();
        // A detour through the dragged entry's own menu is left out.
        const bool isDetour = wish.Maybe(3) && (from.menu != detour.menu || !StartsWith(detour.way, own));
        if (isDetour) {
            wish.Note("by way of " + NameOf(detour));
        }
        // Opened before the starting point is worked out, since an entry in a closed menu has no
        // place on the screen.
        Open(from);
        DragTo(Spot(from, index), to, target, isBehind,
               isCopy ? wish.Pick({Copying::Early, Copying::Late}) : wish.Pick({Copying::No, Copying::GivenUp}),
               isDetour ? &detour : nullptr);
        // A copy with all that is below it, because the insertion may move the original.
        const Entry entry = In(from)[index];
        Insert(In(to), target, isBehind, entry);
        if (isCopy) {
            return;
        }
        // The new one may have moved the old one.
        const std::size_t inserted = target + isBehind;
        // The insertion moves the old entry if it happened in a list on the entry's way, at or
        // before its step there. Moving entry 1 of menu {2} out to position 0 of the same bar
        // turns {2, 1} into {3, 1}. The index is in range: the way to the target is shorter here,
        // since an equal one was ruled out above as a drop into itself.
        if (from.menu == to.menu && StartsWith(own, to.way) && inserted <= own[to.way.size()]) {
            ++own[to.way.size()];
        }
        // The menu it came from may have moved as well, so the way is rebuilt from the corrected
        // one before the old entry is removed.
        from.way.assign(own.begin(), own.end() - 1);
        Remove(In(from), own.back());
    }
    void DragOff() {
        const Place place = AnyPlace();
        if (!CanLose(place)) {
            return;
        }
        Entries& entries = In(place);
        const std::size_t index = Index(entries);
        wish.Note("drags " + std::to_string(index) + " off " + NameOf(place));
        Open(place);
        const CPoint from = Spot(place, index);
        user::OneByOne({[=] { MoveTo(from); }, [=] { Press(from, true); }, [=, this] { MoveTo(Nowhere()); },
                        [=, this] { Press(Nowhere(), false); }});
        Remove(entries, index);
    }
    /// In the menu that a right click on an entry opens.
    void ChooseFor(const Place& place, std::size_t index, int mnemonic, const std::string& name) {
        wish.Note("chooses " + name + " for " + std::to_string(index) + " of " + NameOf(place));
        Open(place);
        const CPoint spot = Spot(place, index);
        // The entry may be on the frame's bar or in a popup with a window of its own, so the
        // receiver is found under the point.
        const HWND receiver = ::GetAncestor(::WindowFromPoint(spot), GA_ROOT);
        for (const desktop::EventDetail& event : hands::Click(spot, desktop::MouseButton::Right)) {
            user::Queue(receiver, event);
        }
        // Waits in the queue until the right click has opened the menu.
        user::QueueKeys({mnemonic});
        user::Pump();
    }
    /// A short drag down makes room above the entry.
    void SetApart() {
        const Place place = AnyPlace();
        const Entries& entries = In(place);
        if (place.way.empty() || entries.size() < 3) {
            return;
        }
        // From 1 to the last but one, so the entry has a neighbour on both sides: with 5 entries
        // it is 1, 2 or 3.
        const std::size_t index = 1 + static_cast<std::size_t>(wish.Number(0, static_cast<int>(entries.size()) - 3));
        // Only entries within one group are used, where no separator is near that the drag could
        // affect.
        if (entries[index].startsGroup || entries[index + 1].startsGroup) {
            return;
        }
        wish.Note("drags " + std::to_string(index) + " of " + NameOf(place) + " a little down");
        Open(place);
        // The goal is the upper edge of the next entry. The order stays the same there, and what
        // remains is the new separator. This is the drop that DragEntry avoids.
        DragTo(Spot(place, index), place, index + 1, false);
        In(place)[index].startsGroup = true;
    }
    /// Whatever has opened on the way, and wherever the mouse is.
    void CallOff() {
        const Place from = AnyPlace();
        const Place over = AnyPlace();
        if (In(from).empty()) {
            return;
        }
        const std::size_t index = Index(In(from));
        wish.Note("begins to drag " + std::to_string(index) + " of " + NameOf(from) + " over " + NameOf(over) +
                  ", and presses Escape");
        Open(from);
        const CPoint start = Spot(from, index);
        Steps steps{[start] { MoveTo(start); }, [start] { Press(start, true); }};
        std::vector<std::size_t> own = from.way;
        own.push_back(index);
        // The menu of the dragged entry itself isn't opened on the way.
        if (from.menu != over.menu || !StartsWith(over.way, own)) {
            AddWay(steps, over);
        }
        const CPoint end = wish.Maybe() ? Nowhere() : start + CSize(40, 40);
        steps.push_back([end] { MoveTo(end); });
        // Pressed while the button is still down, so the later release drops nothing. What is
        // wanted therefore stays unchanged in this method.
        steps.push_back([] { user::QueueKeys({VK_ESCAPE}); });
        steps.push_back([end] { Press(end, false); });
        user::OneByOne(steps);
    }
    void Reset() {
        const bool isOfBar = shownContext.IsEmpty() || wish.Maybe();
        const CString& menu = isOfBar ? shownOnBar : shownContext;
        const bool isConfirmed = !wish.Maybe(3);
        CPropertyPage& page = Page(u"Menu");
        wish.Note(isConfirmed ? "resets" : "doesn't reset", menu);
        // Prepared before the button is pressed, since the question comes up while the click is
        // being handled.
        Answer(isConfirmed ? IDYES : IDNO);
        PressButton(wish, page, isOfBar ? IDC_ZAVU_MENU_RESET : IDC_ZAVU_CONTEXT_RESET);
        if (isConfirmed) {
            // Copied, because the original is needed for further resets. It dates from the first
            // start, so a reset after a restart also undoes the changes of earlier runs.
            wanted[menu] = original.at(menu);
        }
    }
    void Delete() {
        const Place place = AnyPlace();
        if (!CanLose(place)) {
            return;
        }
        const std::size_t index = Index(In(place));
        ChooseFor(place, index, 'D', "Delete");
        // Looked up again after the menu was used. CanLose has made sure that a bar or context
        // menu keeps at least one entry.
        Remove(In(place), index);
    }
    void ToggleGroup() {
        const Place place = AnyPlace();
        if (In(place).size() < 2) {
            return;
        }
        // The first entry can't start a group, so a 0 becomes 1. That exists, as there are at
        // least two entries.
        const std::size_t index = std::max<std::size_t>(1, Index(In(place)));
        ChooseFor(place, index, 'S', "Start Group");
        In(place)[index].startsGroup = !In(place)[index].startsGroup;
    }
    void Rename() {
        const Place place = AnyPlace();
        if (In(place).empty()) {
            return;
        }
        const std::size_t index = Index(In(place));
        const bool isGivenUp = wish.Maybe(4);
        // The last name would come out changed if it were ever used as a format, and the third has
        // letters beyond ASCII.
        const CString name = wish.Pick({u"a", u"two words", u"Größe 12", u"New", u"50 %s"});
        // Shared with the function, which would outlive this method if the dialog didn't appear.
        // For the same reason everything else in it is captured by value or refers to the wish
        // itself.
        const auto wasThere = std::make_shared<bool>(false);
        InNextDialog([&wish = wish, name, isGivenUp, wasThere](HWND window) {
            *wasThere = true;
            wish.Enter(::GetDlgItem(window, IDC_ZAVU_BUTTON_TEXT), name);
            LeaveDialog(wish, window, isGivenUp);
        });
        ChooseFor(place, index, 'B', "Button Appearance");
        // When the dialog is to be given up, nothing else would show that it never opened.
        EXPECT_TRUE(*wasThere);
        if (!isGivenUp) {
            In(place)[index].name = name;
        }
    }

    user::Wish& wish;
    MenusFrame& frame;
    Menus& wanted;
    const Menus& original;
    // What a newly opened sheet begins with. The test makes a new object for each sheet, so this
    // and the empty context menu hold at every start.
    CString shownOnBar = kDefaultMenu;
    CString shownContext;
};

TEST(EntryWishes, AMenuHasTheEntriesThatWereWished) {
    controls::RegisterStandardControls();
    int users = 0;
    const auto fulfil = [&](user::Wish& wish) {
        const CString user = u"Menus " + CString(std::to_string(++users).c_str());
        // MenusFrame reads the same variable while its window is made, so it is set before the
        // first run.
        CustomizedFrame::exStyle = wish.ExStyle();
        Menus wanted;
        Menus original;
        for (int start = wish.Number(1, 3); start > 0; --start) {
            ProgramRun<MenusFrame, Memory> run(user, IDR_MAIN);
            // Menus open in the left half of the screen, and the sheet lies in the right one.
            const int half = ::GetSystemMetrics(SM_CXSCREEN) / 2;
            run.frame.MoveWindow(0, 250, half, 500);
            user::Pump();
            // Only at the first start are the menus taken as they come. Later starts compare them
            // with what the previous run left behind, while the original stays as it was for
            // Reset.
            if (wanted.empty()) {
                wanted = original = ReadAll(run.frame);
            } else {
                EXPECT_EQ(Tell(ReadAll(run.frame)), Tell(wanted)) << "after the start";
            }
            OpenSheet(run.frame);
            g_pActiveCustomizeSheet->SetWindowPos(nullptr, half, 0, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
            Arranging arranging(wish, run.frame, wanted, original);
            for (int changes = wish.Number(1, 6); changes > 0; --changes) {
                arranging.Change();
            }
            CustomizedFrame::CloseSheet();
            // Reading means clicking menus open and making a document, so it waits until the sheet
            // is closed and the menus work normally again.
            EXPECT_EQ(Tell(ReadAll(run.frame)), Tell(wanted)) << "at the end";
            wish.Note("leaves the program");
        }
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
