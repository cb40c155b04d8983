/*
 * Opens pop-up menus over a plain platform frame, works them by mouse, wheel and keys, and checks
 * what a user would notice: commands that arrive, the highlighted item, places, sizes and pixels.
 * Open and OpenMany create a menu and pump messages, so it is on the screen before a test goes on.
 * Tests then ask for the active menu and read frame.commands, which the chosen commands reach.
 * Submenus of the loaded resource are lent to a menu, while those built by a test are handed over
 * to it. Static settings are changed through scoped values, which put them back.
 */
#include "tests/hands/Keyboard.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/DropDownList.h"
#include "uilib/toolbars/menus/MenuHash.h"

namespace {

// Item n of a built menu is command 2000 + n, which tells a test which of many equal texts was
// chosen.
constexpr UINT kFirstOfMany = 2000;

/// Over a frame of the platform, which knows nothing of these menus.
class PopupMenuTest : public FrameTest<CFrameWnd> {
protected:
    PopupMenuTest() {
        menus.LoadMenu(IDR_MAIN);
        // Puts the mouse away from (100, 100), where menus open by default, so that it does not
        // highlight an item there.
        user::Mouse(frame, CPoint(500, 300));
    }

    OpenMenu Open(CPoint at = CPoint(100, 100), HMENU menu = nullptr) {
        const OpenMenu popup(new CZavuPopupMenu);
        // A menu passed in is destroyed with the pop-up. The default one belongs to the loaded
        // resource and must survive, as a test may open it again.
        popup->bDestroyMenuOnExit = menu != nullptr;
        popup->Create(&frame, at.x, at.y, menu ? menu : ::GetSubMenu(menus.m_hMenu, 0));
        user::Pump();
        return popup;
    }
    OpenMenu OpenMany(UINT count) {
        const HMENU menu = ::CreatePopupMenu();
        for (UINT item = 0; item < count; ++item) {
            ::AppendMenu(menu, MF_STRING, kFirstOfMany + item, u"Item");
        }
        return Open(CPoint(100, 100), menu);
    }

    /// Its pixels at the right edge and the lower one.
    static std::vector<COLORREF> ShadowOf(CZavuPopupMenu& popup) {
        // The whole window counts here, shadow included, so two pixels in from its right and lower
        // edge lies the shadow. It is mixed with what is below, which makes its colours tell what
        // was under it.
        const CSize size = PlaceOf(popup).Size();
        CClientDC dc(&popup);
        std::vector<COLORREF> pixels;
        for (int y = 0; y < size.cy; ++y) {
            pixels.push_back(dc.GetPixel(size.cx - 2, y));
        }
        for (int x = 0; x < size.cx; ++x) {
            pixels.push_back(dc.GetPixel(x, size.cy - 2));
        }
        return pixels;
    }

    CMenu menus;
};

TEST_F(PopupMenuTest, AClickRunsOneCommandAndClosesIt) {
    const OpenMenu popup = Open();
    ASSERT_EQ(Active(), popup);
    // The menu takes no activation: the frame stays the active window while it is open.
    EXPECT_EQ(::GetActiveWindow(), frame.m_hWnd);
    ClickButton(*popup->GetMenuBar(), 1);
    EXPECT_EQ(frame.commands, Commands{ID_OPEN});
    EXPECT_FALSE(Active());
}

TEST_F(PopupMenuTest, DoesNotOpenOverWhatHasBeenClosed) {
    // A window object that never got a window, which Create has to refuse.
    CWnd closed;
    EXPECT_FALSE((new CZavuPopupMenu)->Create(&closed, 50, 50, nullptr));
    EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
}

TEST_F(PopupMenuTest, DisabledItemsAndReleasesOutsideRunNothing) {
    frame.disabled = {ID_NEW};
    CZavuPopupMenuBar& bar = *Open()->GetMenuBar();
    // A click on a disabled item neither runs it nor closes the menu.
    ClickButton(bar, 0);
    ASSERT_TRUE(Active());
    // Pressing on an enabled item chooses nothing yet; the release decides, and it falls outside
    // the menu.
    user::Press(bar, Middle(bar, 1));
    user::Mouse(frame, CPoint(500, 300));
    user::Release(frame, CPoint(500, 300));
    EXPECT_EQ(frame.commands, Commands{});
}

TEST_F(PopupMenuTest, OneStrokeOpensAndChoosesThoughAnItemChangesMeanwhile) {
    const OpenMenu popup = Open();
    CZavuPopupMenuBar& bar = *popup->GetMenuBar();
    // The menu gets a move and a release but no press, as when the button went down on whatever
    // opened it.
    user::Mouse(bar, Middle(bar, 1));
    // As the handler of a command does that renames it.
    popup->RecalcLayout();
    user::Release(bar, Middle(bar, 1));
    EXPECT_EQ(frame.commands, Commands{ID_OPEN});
    EXPECT_FALSE(Active());
}

TEST_F(PopupMenuTest, APressElsewhereClosesAllLevels) {
    Open();
    // M opens the second level and E the third, so the click below has three menus to close.
    Type({'M', 'E'});
    ASSERT_EQ(Highlighted(), u"&Deep");
    user::Click(frame, CPoint(5, 300));
    EXPECT_FALSE(Active());
    EXPECT_EQ(frame.commands, Commands{});
}

TEST_F(PopupMenuTest, EveryPressElsewhereClosesItAlsoTheSecondOfTwoQuickOnes) {
    using desktop::MouseButton;
    // Opens the menu, presses once at a point of the screen, and tells whether that press alone
    // closed it.
    const auto closes = [&](CPoint point, MouseButton button, bool isSecond) {
        const user::Spot spot(nullptr, point);
        // The right button may open the menu of the window.
        const auto release = [&] {
            user::Queue(spot.receiver, hands::ButtonUp(point, button), 50);
            user::Queue(spot.receiver, hands::KeyDown(VK_ESCAPE), 50);
            user::Pump();
            user::Queue(spot.receiver, hands::KeyUp(VK_ESCAPE), 50);
        };
        // A whole click before the menu opens makes the press under test the second of two quick
        // ones, which the platform may report as a double click.
        if (isSecond) {
            user::Send(spot.receiver, hands::ButtonDown(point, button));
            release();
        }
        Open();
        user::Queue(spot.receiver, hands::ButtonDown(point, button), 50);
        user::Pump();
        // Must be read before the release, whose Escape would close the menu in any case.
        const bool isClosed = !Active();
        release();
        return isClosed;
    };
    // The places below count from the outer frame, borders and caption included, not from its
    // client area.
    const CRect outer = PlaceOf(frame);
    for (const bool isSecond : {false, true}) {
        for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
            EXPECT_TRUE(closes(CPoint(outer.left + 5, outer.bottom - 50), button, isSecond));
            // The desktop moves the window by the left one.
            EXPECT_TRUE(button == MouseButton::Left || closes(outer.TopLeft() + CSize(200, 5), button, isSecond));
        }
    }
}

TEST_F(PopupMenuTest, KeysWalkThroughThreeLevels) {
    Open();
    Type({VK_DOWN});
    EXPECT_EQ(Highlighted(), u"&New");
    Type({VK_DOWN, VK_DOWN});
    EXPECT_EQ(Highlighted(), u"&More");
    Type({VK_RIGHT, VK_UP});
    EXPECT_EQ(Highlighted(), u"&Even more");
    // Return opens the third level and Left closes it again, so the highlight is back on the item
    // that led there.
    Type({VK_RETURN, VK_LEFT});
    EXPECT_EQ(Highlighted(), u"&Even more");
    // Escape closes one level only, and the item above it is highlighted again.
    Type({VK_ESCAPE});
    EXPECT_EQ(Highlighted(), u"&More");
    Type({'M', 'E', 'D'});
    EXPECT_EQ(frame.commands, Commands{ID_DEEP});
    EXPECT_FALSE(Active());
}

TEST_F(PopupMenuTest, ScreenReadersFindTheWayFromAnItemToTheFrame) {
    const OpenMenu popup = Open();
    // Goes one step up from a window as a screen reader does and returns the rectangle the parent
    // reports for itself; child 0 stands for the object as a whole.
    const auto placeAbove = [](auto& window) {
        IDispatch* parent = nullptr;
        EXPECT_EQ(window.get_accParent(&parent), S_OK);
        auto* const object = dynamic_cast<IAccessible*>(parent);
        LONG left = 0, top = 0, width = 0, height = 0;
        EXPECT_EQ(object->accLocation(&left, &top, &width, &height, VARIANT{.vt = VT_I4, .lVal = 0}), S_OK);
        // Gives back the reference from get_accParent. Both pointers belong to one object, so one
        // release is enough.
        object->Release();
        return CRect(CPoint(left, top), CSize(width, height));
    };
    EXPECT_EQ(placeAbove(*popup->GetMenuBar()), PlaceOf(*popup));
    EXPECT_EQ(placeAbove(*popup), PlaceOf(frame));
    Type({VK_ESCAPE});
}

TEST_F(PopupMenuTest, SubMenusFollowTheRestingMouse) {
    const OpenMenu popup = Open();
    const auto rest = [&popup](int item) { user::Mouse(*popup->GetMenuBar(), Middle(*popup->GetMenuBar(), item)); };
    rest(3);
    // The submenu opens only after a delay, so the test waits for it instead of pumping once.
    ASSERT_TRUE(user::WaitFor([&] { return Active() != popup; }));
    EXPECT_EQ(Active()->GetParentPopupMenu(), popup);
    rest(0);
    // Both must hold: the first menu is active again, and its bar no longer has a submenu dropped
    // down.
    EXPECT_TRUE(user::WaitFor([&] { return Active() == popup && !popup->GetMenuBar()->GetDroppedDownMenu(); }));
    EXPECT_EQ(Highlighted(), u"&New");
}

TEST_F(PopupMenuTest, ASubMenuThatIsClosedStaysClosedUnderTheRestingMouse) {
    // A short delay lets the sleep of 50 ms below outlast it more than twice.
    const CZavuScopedValue delay(CZavuPopupMenuBar::menuShowDelay, 20);
    const OpenMenu popup = Open();
    ClickButton(*popup->GetMenuBar(), 3);
    ASSERT_NE(Active(), popup);
    Type({VK_ESCAPE});
    ::Sleep(50);
    // The mouse still rests on the item after the click. A timer that wanted to open the submenu
    // again would be due by now and would run here.
    user::Pump();
    EXPECT_EQ(Active(), popup);
}

TEST_F(PopupMenuTest, TheWayIntoASubMenuMayCrossOtherItems) {
    const OpenMenu popup = Open();
    CZavuPopupMenuBar& bar = *popup->GetMenuBar();
    const auto isOpen = [&] { return Active() && Active() != popup; };
    user::Mouse(bar, Middle(bar, 3));
    ASSERT_TRUE(user::WaitFor(isOpen));
    const OpenMenu subMenu = Active();
    // Crosses item 1 twice: once to return to item 3, once to go on into the submenu. Either way
    // item 3 must be highlighted again and the same submenu stay open.
    for (const bool entersSubMenu : {false, true}) {
        user::Mouse(bar, Middle(bar, 1));
        EXPECT_EQ(bar.iHighlighted, 1);
        EXPECT_TRUE(isOpen());
        const CZavuPopupMenuBar& next = entersSubMenu ? *subMenu->GetMenuBar() : bar;
        user::Mouse(next, Middle(next, entersSubMenu ? 0 : 3));
        EXPECT_EQ(bar.iHighlighted, 3);
        ::Sleep(2 * CZavuPopupMenuBar::menuShowDelay);
        // After twice the delay, any closing that the crossing had set off would happen in this
        // pump.
        user::Pump();
        EXPECT_EQ(Active(), subMenu);
    }
    Type({VK_ESCAPE, VK_ESCAPE});
}

TEST_F(PopupMenuTest, ItsShadowShowsNothingOfThePlaceThatTheProgramMovedItFrom) {
    const OpenMenu popup = Open();
    // Without a shadow the comparisons below would prove nothing.
    ASSERT_GT(popup->nShadowDepth, 0);
    const CPoint first = PlaceOf(*popup).TopLeft();
    const std::vector<COLORREF> alone = ShadowOf(*popup);
    // Both ways count from the first place, so the second move leads from (+30, +20) back past it
    // to (-15, -10).
    for (const CSize way : {CSize(30, 20), CSize(-15, -10)}) {
        popup->SetWindowPos(nullptr, first.x + way.cx, first.y + way.cy, 0, 0,
                            SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        EXPECT_EQ(ShadowOf(*popup), alone);
        // A new layout must keep the place the program chose and not return to the one given to
        // Create.
        popup->RecalcLayout();
        EXPECT_EQ(PlaceOf(*popup).TopLeft(), first + way);
    }
}

TEST_F(PopupMenuTest, AShadowThatIsDrawnAnewShowsNothingOfTheMenusAboveIt) {
    const OpenMenu popup = Open();
    const std::vector<COLORREF> alone = ShadowOf(*popup);
    Type({'M'});
    ASSERT_NE(Active(), popup);
    // The two must overlap, or nothing of the submenu could show in the shadow below it.
    ASSERT_FALSE((PlaceOf(*Active()) & PlaceOf(*popup)).IsRectEmpty());
    const std::vector<COLORREF> ofSubMenu = ShadowOf(*Active());
    // Repeated because a shadow mixed with its own earlier picture would grow darker each time.
    for (int time = 0; time < 3; ++time) {
        CZavuPopupMenu::UpdateAllShadows();
        EXPECT_EQ(ShadowOf(*Active()), ofSubMenu);
        EXPECT_EQ(ShadowOf(*popup), alone);
    }
    // What lies below has changed.
    CClientDC(&frame).FillSolidRect(CRect(0, 0, 600, 400), RGB(0, 0, 255));
    // Now the colours have to change, which shows that the update really takes in what lies below.
    CZavuPopupMenu::UpdateAllShadows();
    EXPECT_NE(ShadowOf(*popup), alone);
    Type({VK_ESCAPE, VK_ESCAPE});
}

TEST_F(PopupMenuTest, AShadowOverATranslucentWindowIsMixedWithItOnce) {
    // A strip just right of the frame, so that a menu opened near its left edge lies partly over
    // the frame and partly over the glass.
    const CRect beside(CPoint(PlaceOf(frame).right, 50), CSize(150, 300));
    CWnd glass;
    glass.CreateEx(WS_EX_LAYERED, AfxRegisterWndClass(0, nullptr, ::GetSysColorBrush(COLOR_HIGHLIGHT)), u"",
                   WS_POPUP | WS_VISIBLE, beside, &frame, 0);
    ::SetLayeredWindowAttributes(glass.m_hWnd, 0, 100, LWA_ALPHA);
    user::Pump();
    const OpenMenu popup = Open(beside.TopLeft() + CSize(-50, 20));
    // To the right of the strip's left edge the menu must lie on the glass alone; a part above,
    // below or beyond it would have another background.
    ASSERT_EQ(PlaceOf(*popup) & beside, PlaceOf(*popup) & CRect(beside.left, 0, 10000, 10000));
    const std::vector<COLORREF> first = ShadowOf(*popup);
    for (int time = 0; time < 3; ++time) {
        CZavuPopupMenu::UpdateAllShadows();
        EXPECT_EQ(ShadowOf(*popup), first);
    }
    Type({VK_ESCAPE});
}

TEST_F(PopupMenuTest, TurnsAtTheEdgesOfTheScreen) {
    CRect screen;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &screen, 0);
    // Five pixels from the corner there is no room to the right or below, so the menu has to open
    // the other way.
    Open(screen.BottomRight() - CSize(5, 5));
    const CRect first(PlaceOf(*Active()).TopLeft(), Active()->sizeFinal);  // without the shadow
    Type({'M'});
    const CRect second(PlaceOf(*Active()).TopLeft(), Active()->sizeFinal);
    EXPECT_EQ(first & screen, first);
    EXPECT_EQ(second & screen, second);
    // The submenu finds no room on the right either and goes to the left of its parent.
    EXPECT_LT(second.left, first.left);
}

TEST_F(PopupMenuTest, TheLastOfManyItemsShowsWhole) {
    const OpenMenu popup = OpenMany(500);
    EXPECT_TRUE(popup->IsScrollDownAvailable());
    EXPECT_FALSE(popup->IsScrollUpAvailable());
    Type({VK_END});
    CRect client;
    popup->GetMenuBar()->GetClientRect(&client);
    // Its rectangle counts in the bar's client area, so a top below zero or a bottom beyond the
    // client means a cut item.
    const CRect last = popup->GetMenuItem(499)->rect;
    EXPECT_GE(last.top, 0);
    EXPECT_LE(last.bottom, client.bottom);
    EXPECT_FALSE(popup->IsScrollDownAvailable());
    EXPECT_TRUE(popup->IsScrollUpAvailable());
    Type({VK_RETURN});
    EXPECT_EQ(frame.commands, Commands{kFirstOfMany + 499});
}

TEST_F(PopupMenuTest, OneThatTheUserHasChangedListsAsManyRecentFilesAsThereAreCommandsFor) {
    const HMENU menu = ::GetSubMenu(menus.m_hMenu, 0);
    ::AppendMenu(menu, MF_STRING, ID_FILE_MRU_FILE1, u"Recent File");
    ::AppendMenu(menu, MF_STRING, ID_EDIT_CLEAR, u"Clear");
    const OpenMenu changed = Open();
    changed->GetMenuBar()->RemoveButton(0);
    // Stored under the handle of the menu, so the next Open of the same handle gets the changed
    // bar instead of the original items.
    menuHash.SaveMenuBar(menu, changed->GetMenuBar());
    Type({VK_ESCAPE});

    app.LoadStdProfileSettings(20);
    // Added from 20 down to 1, as the latest file goes to the front of the list; 1 ends up first.
    for (int number = 20; number > 0; --number) {
        CString path;
        path.Format(u"%d", number);
        app.AddToRecentFileList(path);
    }
    const Commands commands = CommandsOf(*Open()->GetMenuBar());
    EXPECT_EQ(std::ranges::count(commands, ID_FILE_MRU_FILE16), 1);
    // The command for clearing directly follows that of the sixteenth file, so a seventeenth entry
    // would show up as a second one here.
    EXPECT_EQ(std::ranges::count(commands, ID_EDIT_CLEAR), 1) << "the next file would be the same command";
    // The store is shared and the handle dies with the test; a later menu might get the same
    // value.
    menuHash.RemoveMenu(menu);
}

TEST_F(PopupMenuTest, ALongColumnBeforeAShortOneScrollsToItsEnd) {
    constexpr int kLong = 80;
    const HMENU menu = ::CreatePopupMenu();
    // Item 80 begins a new column, which leaves 80 items in the first and 10 in the second.
    for (UINT item = 0; item < kLong + 10; ++item) {
        ::AppendMenu(menu, item == kLong ? MF_MENUBREAK : MF_STRING, kFirstOfMany + item, u"Item");
    }
    const OpenMenu popup = Open(CPoint(100, 100), menu);
    EXPECT_TRUE(popup->IsScrollDownAvailable());
    Type({VK_END});
    // End stands on item 89. Ten steps up lead to 79, the last one of the long column, which must
    // then have scrolled into view.
    for (int item = 0; item < 10; ++item) {
        Type({VK_UP});
    }
    CRect client;
    popup->GetMenuBar()->GetClientRect(&client);
    const CRect last = popup->GetMenuItem(kLong - 1)->rect;
    EXPECT_EQ(popup->GetHighlightedItem(), popup->GetMenuItem(kLong - 1));
    EXPECT_EQ(last & client, last);
    Type({VK_ESCAPE});
}

TEST_F(PopupMenuTest, LongTextsEndBeforeTheShortcutInTheWidestMenu) {
    constexpr int kWidest = 160;
    const auto open = [this](LPCTSTR text) {
        const HMENU menu = ::CreatePopupMenu();
        ::AppendMenu(menu, MF_STRING, kFirstOfMany, text);
        const OpenMenu popup(new CZavuPopupMenu);
        // The limit has to be set before Create, which works out the size.
        popup->nMaxWidth = kWidest;
        popup->Create(&frame, 100, 100, menu);
        user::Pump();
        const CRect item = popup->GetMenuItem(0)->rect;
        const CClientDC dc(popup->GetMenuBar());
        std::vector<COLORREF> end;
        // The last 50 pixels of the item hold the shortcut. If they look the same for a short and
        // a long text, the long one has ended before them.
        for (int x = item.right - 50; x < item.right; ++x) {
            for (int y = item.top; y < item.bottom; ++y) {
                end.push_back(dc.GetPixel(x, y));
            }
        }
        // Taken while the menu is still open, since Escape closes it.
        const CSize size = popup->sizeFinal;
        Type({VK_ESCAPE});
        return std::pair(size, end);
    };
    const auto [size, end] = open(u"&Text\tCtrl+T");
    const auto [longSize, longEnd] = open(u"&Text that goes on and on, and that nobody reads to its end\tCtrl+T");
    EXPECT_NEAR(longSize.cx, kWidest, 10);
    // Equal height means the long text was cut and not broken into a second line.
    EXPECT_EQ(longSize.cy, size.cy);
    EXPECT_EQ(longEnd, end);
}

TEST_F(PopupMenuTest, ALongMenuScrollsByWheelAndByRestingOnItsEnds) {
    const OpenMenu popup = OpenMany(500);
    const auto first = [&] { return popup->GetMenuBar()->nFirstVisibleRow; };
    const CPoint middle(20, 200);
    user::Wheel(*popup, middle, -3);
    EXPECT_EQ(first(), 3);
    // Nine notches up from row 3 stop at row 0 and do not go below it.
    user::Wheel(*popup, middle, 9);
    EXPECT_EQ(first(), 0);
    // Forty quarters of a notch make ten rows, so the parts must add up instead of being dropped
    // one by one.
    for (int part = 0; part < 40; ++part) {
        user::FineWheel(*popup, middle, -WHEEL_DELTA / 4);
    }
    EXPECT_EQ(first(), 10);
    popup->ScrollToRow(0);
    // No click is needed: while the mouse rests on the end, the rows move on by themselves.
    user::Mouse(*popup, popup->rectScrollDown.CenterPoint());
    EXPECT_TRUE(user::WaitFor([&] { return first() >= 5; }));
    user::Mouse(*popup, popup->rectScrollUp.CenterPoint());
    EXPECT_TRUE(user::WaitFor([&] { return first() == 0; }));
    EXPECT_FALSE(popup->IsScrollUpAvailable());
    Type({VK_ESCAPE});
}

TEST_F(PopupMenuTest, OwnsItsMenuAndIsGoneAfterAFailure) {
    // The handle is noted while the menu is open, to ask for it after the pop-up has gone.
    const HMENU menu = OpenMany(2)->hMenu;
    Type({VK_ESCAPE});
    EXPECT_FALSE(::IsMenu(menu));
    // The handle is dead by now, so Create fails, and the pointer that Open returns has become
    // null with the object it watched.
    EXPECT_EQ(Open(CPoint(0, 0), menu), nullptr);
    EXPECT_FALSE(Active());
}

TEST_F(PopupMenuTest, ACommandMayDestroyTheFrame) {
    // The main window is unset first, because MFC would end the message loop when the main window
    // is destroyed. The frame object itself stays, so its commands can still be read.
    frame.onCommand = [this](UINT) { app.m_pMainWnd = nullptr, frame.DestroyWindow(); };
    Open();
    Type({'M'});
    ClickButton(*Active()->GetMenuBar(), 0);
    EXPECT_EQ(frame.commands, Commands{ID_SAVE});
}

TEST_F(PopupMenuTest, WhoWaitsForTheCommandMayGoMeanwhile) {
    CWnd child;
    child.Create(nullptr, u"", WS_CHILD | WS_VISIBLE, CRect(0, 0, 50, 50), &frame, 5);
    const OpenMenu popup(new CZavuPopupMenu);
    ASSERT_TRUE(popup->Create(&child, 100, 100, ::GetSubMenu(menus.m_hMenu, 0), FALSE, TRUE));
    EXPECT_EQ(popup->pMessageWnd.Get(), &child);
    // The window that was to get the command goes while the menu is open. Choosing an item must
    // still close the menu, with nobody left to tell.
    child.DestroyWindow();
    Type({'N'});
    EXPECT_FALSE(Active());
}

TEST_F(PopupMenuTest, TrackingAnswersTheCommandInsteadOfSendingIt) {
    CZavuContextMenuManager manager;
    // Queued beforehand, as the call below returns only when the menu is done; its own loop reads
    // these keys.
    for (const int key : {'M', 'S'}) {
        user::Queue(frame, hands::KeyDown(key));
        user::Queue(frame, hands::KeyUp(key));
    }
    EXPECT_EQ(manager.TrackPopupMenu(::GetSubMenu(menus.m_hMenu, 0), 100, 100, &frame), UINT{ID_SAVE});
    user::Pump();
    EXPECT_EQ(frame.commands, Commands{});
}

TEST_F(PopupMenuTest, AManagerMayGoWhileItsMenuIsOpen) {
    // Static, because a callback with captures could not be passed as a plain function to the
    // timer.
    static std::unique_ptr<CZavuContextMenuManager> manager;
    manager = std::make_unique<CZavuContextMenuManager>();
    ::SetTimer(nullptr, 0, 1, [](HWND, UINT, UINT_PTR timer, DWORD) {
        ::KillTimer(nullptr, timer);
        // Runs inside the loop of TrackPopupMenu, so the manager goes while its own method is
        // still at work. That method must then return 0 without touching it.
        manager = nullptr;
        CZavuPopupMenus::CloseActiveMenu();
    });
    EXPECT_EQ(manager->TrackPopupMenu(::GetSubMenu(menus.m_hMenu, 0), 100, 100, &frame), 0u);
}

TEST_F(PopupMenuTest, AnimationsEndInTheWholeMenu) {
    // Opened before the kinds are tried, this size is the measure for each of them.
    const CSize whole = PlaceOf(*Open()).Size();
    Type({VK_ESCAPE});
    for (const int kind : {CZavuPopupMenu::animUnfold, CZavuPopupMenu::animSlide, CZavuPopupMenu::animFade}) {
        const CZavuScopedValue animation(CZavuPopupMenu::animationType, kind);
        const OpenMenu popup = Open();
        // An animated menu is not complete at once, so its size counts only when it has come to
        // rest.
        ASSERT_TRUE(user::WaitFor([&] { return popup->IsIdle(); }));
        EXPECT_EQ(PlaceOf(*popup).Size(), whole);
        EXPECT_TRUE(popup->GetMenuBar()->IsWindowVisible());
        Type({VK_ESCAPE});
    }
}

TEST_F(PopupMenuTest, TheUserSizesItDownToItsLeastSize) {
    const OpenMenu popup(new CZavuPopupMenu);
    popup->EnableResize(CSize(80, 50));
    ASSERT_TRUE(popup->Create(&frame, 100, 100, ::GetSubMenu(menus.m_hMenu, 0)));
    user::Pump();
    const CPoint corner = PlaceOf(*popup).TopLeft();
    const auto drag = [popup](CSize by) {
        CPoint grip = popup->rectResizeBar.BottomRight() - CSize(3, 3);
        popup->ClientToScreen(&grip);
        // The press starts a loop that reads the rest.
        for (const CPoint point : {grip, grip + by}) {
            user::Queue(*popup, desktop::MouseInput{point, desktop::MouseButton::None, false});
            user::Queue(*popup, desktop::MouseInput{point, desktop::MouseButton::Left, point == grip});
        }
        const CSize before = popup->sizeFinal;
        user::Pump();
        return popup->sizeFinal - before;
    };
    // There is room to grow, so the size follows the mouse exactly.
    EXPECT_EQ(drag(CSize(40, 30)), CSize(40, 30));
    EXPECT_FALSE(popup->IsScrollDownAvailable());
    // Far more than the menu measures, so it stops at the least size of 80 by 50, allowing for
    // borders, and must now scroll.
    drag(CSize(-400, -300));
    EXPECT_NEAR(popup->sizeFinal.cx, 80, 10);
    EXPECT_LT(popup->sizeFinal.cy, 80);
    EXPECT_TRUE(popup->IsScrollDownAvailable());
    EXPECT_EQ(PlaceOf(*popup).TopLeft(), corner);
    Type({VK_ESCAPE});
}

TEST_F(PopupMenuTest, AListTellsWhichTextWasChosen) {
    struct List : CZavuDropDownList {
        explicit List(int& chosen) : m_chosen(chosen) {}
        // Writes through a reference to the test's own variable, so the choice can be read after
        // the list has closed.
        void OnChooseItem(UINT command) override { m_chosen = IndexOf(command); }
        int& m_chosen;
    };
    int chosen = -1;
    auto* const list = new List(chosen);
    for (int item = 0; item < 100; ++item) {
        list->AddString(u"A text");
    }
    list->nMaxHeight = 150;
    ASSERT_TRUE(list->Track(100, 100, &frame));
    user::Pump();
    EXPECT_LE(PlaceOf(*list).Height(), 170);
    list->SetCurSel(10);
    Type({VK_NEXT});
    const int page = list->GetMenuBar()->nRowsPerPage;
    EXPECT_GT(page, 3);
    // A page down moves the highlight by one page of rows, from 10 to 10 + page.
    EXPECT_EQ(list->GetMenuBar()->iHighlighted, 10 + page);
    // Sent to the parent with the handle of the scroll bar, just as the platform reports
    // scrolling.
    list->wndScrollBar.GetParent()->SendMessage(WM_VSCROLL, SB_BOTTOM,
                                                reinterpret_cast<LPARAM>(list->wndScrollBar.m_hWnd));
    // The end is reached with a full page showing: 100 items less one page is the first visible
    // row.
    EXPECT_EQ(list->GetMenuBar()->nFirstVisibleRow, 100 - page);
    list->SetCurSel(70);
    // One step down from 70 and Return choose 71, although the view had been scrolled apart from
    // the selection.
    Type({VK_DOWN, VK_RETURN});
    EXPECT_EQ(chosen, 71);
    EXPECT_FALSE(Active());
}

}  // namespace
