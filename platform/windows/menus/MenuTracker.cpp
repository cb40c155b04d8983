/*
 * Runs a popup menu in a message loop of its own. TrackPopupMenuEx makes a tracker, whose Run
 * opens the first menu, captures the mouse and passes messages to Handle until an item is executed
 * or the menu is dismissed or interrupted. The open menus stand in levels_ from the outermost to
 * the innermost, each the submenu of the one before; keys act on the innermost. The owner is told
 * of each stage by messages sent on the way, so its code runs in between and may change the menus.
 * The chosen command is posted or returned only after all levels are closed.
 */
#include "platform/windows/menus/MenuTracker.h"

#include <algorithm>
#include <utility>

#include "platform/base/text/Ampersands.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/accessibility/Accessible.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/Life.h"

namespace windows {

namespace {

constexpr UINT_PTR kDelayTimer = 1;
constexpr UINT_PTR kScrollTimer = 2;
constexpr UINT kScrollMilliseconds = 50;
constexpr UINT kDefaultDelay = 400;

// Asked for at each start of the delay timer, so a changed setting counts at once.
UINT SubMenuDelay() {
    UINT delay = 0;
    return SystemParametersInfo(SPI_GETMENUSHOWDELAY, 0, &delay, 0) ? delay : kDefaultDelay;
}

// Presses on title bars and borders count too, since they also have to end a menu when they fall
// outside it.
bool IsPress(UINT message) {
    return message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDOWN ||
           message == WM_RBUTTONDBLCLK || message == WM_MBUTTONDOWN || message == WM_NCLBUTTONDOWN ||
           message == WM_NCRBUTTONDOWN;
}

}  // namespace

std::optional<UINT> MenuTracker::Run(HMENU menu, const MenuAnchor& anchor) {
    Tell(WM_ENTERMENULOOP, TRUE, 0);
    Tell(WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
    // HandleMove compares with this position. Windows also sends WM_MOUSEMOVE when a window
    // appears under a resting pointer, and that must not select anything.
    GetCursorPos(&pointer_);
    Open(menu, anchor);
    const HWND first = Last().Handle();
    // Has to come before the loop, because IsInterrupted takes a missing capture on the first
    // level for the end of the menu.
    SetCapture(first);
    SetCursor(LoadCursor(nullptr, IDC_ARROW));
    KeepPointer(first);
    if (flags_ & TPM_SELECTFIRST) {
        Step(1);
    }

    const LoopScope loop;
    MSG message{};
    while (!ended_ && !IsInterrupted()) {
        // Messages are looked at before they are taken out, so that a press outside the menu can
        // stay in the queue for its own window. After waiting, the loop's conditions are checked
        // again, as the menu may have been interrupted meanwhile.
        if (!PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE)) {
            WaitMessage();
            continue;
        }
        if (CallMsgFilter(&message, MSGF_MENU)) {
            // A menu bar goes on to its next menu. The message is done with, though it may be another window's by now.
            PeekMessage(&message, nullptr, message.message, message.message, PM_REMOVE);
            continue;
        }
        // A press elsewhere ends the menu and still does there what it always does.
        const bool outside = IsPress(message.message) && std::ranges::none_of(levels_, [&](const auto& level) {
                                 return level->Contains(message.pt);
                             });
        if (outside) {
            break;
        }
        if (!GetMessage(&message, nullptr, 0, 0)) {
            // The quit message is meant for the outer loops as well, and GetMessage has just
            // removed it, so it is posted again.
            PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        if (!Handle(message)) {
            TranslateMessage(&message);
            DispatchMessage(&message);
        }
    }

    // A window that has taken the mouse meanwhile keeps it. Releasing must come before levels_ is
    // emptied: the first window reports the loss of the capture to Hide, which uses
    // levels_.front().
    if (GetCapture() == first) {
        ReleaseCapture();
    }
    // Closes the submenus from the innermost outwards and tells the owner of each. The first level
    // stays and is announced separately below.
    CloseAbove(0);
    Tell(WM_UNINITMENUPOPUP, reinterpret_cast<WPARAM>(menu), 0);
    levels_.clear();
    // Flags of 0xFFFF with no menu handle are how WM_MENUSELECT says that the menu has closed.
    Tell(WM_MENUSELECT, MAKEWPARAM(0, 0xFFFF), 0);
    Tell(WM_EXITMENULOOP, TRUE, 0);
    return chosen_;
}

// The owner may fill or change the menu on WM_INITMENUPOPUP, so the message has to be answered
// before MenuWindow measures the items in its constructor.
void MenuTracker::Open(HMENU menu, const MenuAnchor& anchor) {
    Tell(WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(menu), 0);
    levels_.push_back(std::make_unique<MenuWindow>(menu, owner_, anchor, [this] { Hide(); }));
}

// Called by a level's window when it loses the capture. It only hides the windows and leaves
// levels_ as it is; closing them is left to Run. At least one level must be open.
void MenuTracker::Hide() {
    for (const auto& level : levels_) {
        ShowWindow(level->Handle(), SW_HIDE);
    }
    // The loop may be waiting, and nothing else need come while the user is in another program.
    PostMessage(levels_.front()->Handle(), WM_NULL, 0, 0);
}

// Leaves levels 0 to `level` open. With three levels, CloseAbove(0) closes level 2, then level 1.
// The handle is read first, because its window is gone by the time the owner is told.
void MenuTracker::CloseAbove(std::size_t level) {
    while (levels_.size() > level + 1) {
        const HMENU menu = Last().Menu();
        levels_.pop_back();
        Tell(WM_UNINITMENUPOPUP, reinterpret_cast<WPARAM>(menu), 0);
    }
}

// Makes the levels above `level` match its selected item: opens that item's submenu, or closes
// what is open if the item has none or is disabled.
void MenuTracker::OpenSubMenu(std::size_t level) {
    const MenuWindow& parent = *levels_[level];
    const MenuItem* item = parent.Item(parent.Selected());
    const HMENU subMenu = item && !item->IsDisabled() ? item->subMenu : nullptr;
    // The right submenu is already open, and opening it again would lose its selection and its own
    // submenus.
    if (subMenu && levels_.size() > level + 1 && levels_[level + 1]->Menu() == subMenu) {
        return;
    }
    CloseAbove(level);
    // CloseAbove has sent messages to the owner, who may have destroyed the submenu in answering
    // them.
    if (subMenu && IsMenu(subMenu)) {
        constexpr int overlap = 3;
        RECT place = parent.ItemRect(parent.Selected());
        // The submenu covers the parent's edge a little. For an item from x 100 to 250 the range
        // kept free is 103 to 247: the submenu starts at 247 or, without room there, ends at 103.
        place.left += overlap;
        place.right -= overlap;
        Open(subMenu, {{place.right, place.top - overlap}, TPM_HORIZONTAL, place});
    }
}

// Selects an item and tells screen readers and the owner. MenuWindow::Select alone changes only
// what is shown. `how` is MF_MOUSESELECT for the mouse and 0 for keys.
void MenuTracker::Select(std::size_t level, int position, UINT how) {
    MenuWindow& window = *levels_[level];
    if (position == window.Selected()) {
        return;
    }
    window.Select(position);
    const MenuItem* item = window.Item(position);
    if (!item) {
        return;
    }
    NotifyWinEvent(EVENT_OBJECT_FOCUS, window.Handle(), OBJID_CLIENT, position + 1);
    // WM_MENUSELECT names an item with a submenu by its position and any other by its id; MF_POPUP
    // in the flags tells the owner which it is.
    const UINT number = item->subMenu ? static_cast<UINT>(position) : item->id;
    const UINT state = item->type | item->state | how | (item->subMenu ? MF_POPUP : 0) | MF_HILITE;
    Tell(WM_MENUSELECT, MAKEWPARAM(number, state), reinterpret_cast<LPARAM>(window.Menu()));
}

// Closes nothing itself: the loop in Run sees ended_ and cleans up. A disabled item or a separator
// leaves the menu open.
void MenuTracker::Execute(const MenuItem& item) {
    if (!item.IsDisabled() && !item.IsSeparator()) {
        chosen_ = item.id;
        ended_ = true;
    }
}

bool MenuTracker::IsInterrupted() const {
    // There are no levels while the owner answers the first WM_INITMENUPOPUP, nor after Run has
    // closed them. The tracker still counts as running then, so another menu is refused.
    if (levels_.empty()) {
        return false;
    }
    const bool complete = std::ranges::all_of(
        levels_, [](const auto& level) { return IsWindow(level->Handle()) && IsMenu(level->Menu()); });
    return !complete || !IsWindow(owner_) || GetCapture() != levels_.front()->Handle();
}

// True when the message is used up; Run dispatches the others as usual. Mouse moves and key
// messages thus do not reach the windows they were addressed to while the menu is open.
bool MenuTracker::Handle(const MSG& message) {
    if (IsPress(message.message)) {
        HandlePress(message.pt);
        return true;
    }
    switch (message.message) {
        case WM_MOUSEMOVE:
            HandleMove(message.pt);
            return true;
        case WM_LBUTTONUP:
            HandleRelease(message.pt);
            return true;
        case WM_RBUTTONUP:
            if (flags_ & TPM_RIGHTBUTTON) {
                HandleRelease(message.pt);
            }
            return true;
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            if (!IsSpent(message)) {
                HandleKey(message.wParam);
            }
            // Letters come back as characters. That of a key which has ended the menu would be typed into the text
            // below.
            if (!ended_) {
                TranslateMessage(&message);
            }
            return true;
        case WM_CHAR:
        case WM_SYSCHAR:
            HandleCharacter(static_cast<WCHAR>(message.wParam));
            return true;
        case WM_KEYUP:
        case WM_SYSKEYUP:
            return true;
        case WM_MOUSEWHEEL:
            HandleWheel(GET_WHEEL_DELTA_WPARAM(message.wParam));
            return true;
        case WM_TIMER:
            // Both timers of the menu belong to the first level's window. Timers of other windows
            // are left to be dispatched.
            if (message.hwnd != levels_.front()->Handle()) {
                return false;
            }
            if (message.wParam == kDelayTimer) {
                HandleDelay();
            } else {
                HandleArrow();
            }
            return true;
        default:
            return false;
    }
}

// With the flag set, HandleMove takes the point even if the pointer has not moved, and calling
// HandleDelay directly opens a submenu without the usual wait. The flag stays set until the menu
// ends.
void MenuTracker::HandlePress(POINT point) {
    pressedInside_ = true;
    HandleMove(point);
    HandleDelay();
}

void MenuTracker::HandleMove(POINT point) {
    const bool moved = point.x != pointer_.x || point.y != pointer_.y;
    pointer_ = point;
    if (!moved && !pressedInside_) {
        return;
    }
    // Innermost first, since a submenu lies on top of its parent's edge. The loop counts 2, 1, 0
    // for three levels and stops before the unsigned index would wrap.
    for (std::size_t level = levels_.size(); level-- > 0;) {
        MenuWindow& window = *levels_[level];
        if (!window.Contains(point)) {
            continue;
        }
        // On its way into a submenu the pointer may have crossed other items.
        for (std::size_t above = 0; above < level; ++above) {
            const MenuData* menu = FindMenu(levels_[above]->Menu());
            // Selects the item that opened the next level again. This goes to the window directly,
            // so the owner is not told a second time.
            const auto opener = std::ranges::find(menu->items, levels_[above + 1]->Menu(), &MenuItem::subMenu);
            levels_[above]->Select(static_cast<int>(opener - menu->items.begin()));
        }
        if (window.ArrowAt(point) != 0) {
            // The timer repeats while the pointer rests on the arrow; HandleArrow stops it
            // afterwards.
            SetTimer(levels_.front()->Handle(), kScrollTimer, kScrollMilliseconds, nullptr);
            return;
        }
        const int item = window.ItemAt(point);
        if (item != window.Selected()) {
            Select(level, item, MF_MOUSESELECT);
            // Setting the timer again restarts it. Crossing several items quickly therefore opens
            // no submenu on the way, and does not close the one the pointer is heading for.
            SetTimer(levels_.front()->Handle(), kDelayTimer, SubMenuDelay(), nullptr);
        }
        return;
    }
    // Outside all levels the innermost menu loses its selection, unless the selected item has a
    // submenu.
    if (!Last().Item(Last().Selected()) || !Last().Item(Last().Selected())->subMenu) {
        Last().Select(-1);
    }
}

void MenuTracker::HandleDelay() {
    // A timer repeats by itself, and the delay is wanted only once.
    KillTimer(levels_.front()->Handle(), kDelayTimer);
    for (std::size_t level = 0; level < levels_.size(); ++level) {
        if (levels_[level]->Contains(pointer_)) {
            OpenSubMenu(level);
        }
    }
}

void MenuTracker::HandleArrow() {
    for (std::size_t level = 0; level < levels_.size(); ++level) {
        if (const int direction = levels_[level]->ArrowAt(pointer_)) {
            // A submenu would no longer stand beside its item after scrolling. Once it is closed,
            // Last() is the level with the arrow.
            CloseAbove(level);
            Last().Scroll(direction * Last().LineHeight());
            return;
        }
    }
    KillTimer(levels_.front()->Handle(), kScrollTimer);
}

void MenuTracker::HandleWheel(int delta) {
    constexpr int kLines = 3;
    if (Last().Contains(pointer_)) {
        // Turning the wheel one notch forward gives 120, which is WHEEL_DELTA. With lines of 20
        // pixels that is -60, three lines back towards the top.
        Last().Scroll(-delta * kLines * Last().LineHeight() / WHEEL_DELTA);
    }
}

// Executes the item under the pointer in the innermost level there. Items with submenus are passed
// over, as the press has already opened those, and a release outside all levels leaves the menu
// open.
void MenuTracker::HandleRelease(POINT point) {
    for (std::size_t level = levels_.size(); level-- > 0;) {
        if (levels_[level]->Contains(point)) {
            const MenuItem* item = levels_[level]->Item(levels_[level]->ItemAt(point));
            if (item && !item->subMenu) {
                Execute(*item);
            }
            return;
        }
    }
}

void MenuTracker::HandleKey(WPARAM key) {
    const std::size_t level = levels_.size() - 1;
    const MenuItem* item = Last().Item(Last().Selected());
    switch (key) {
        case VK_DOWN:
            return Step(1);
        case VK_UP:
            return Step(-1);
        case VK_HOME:
            // Without a selection Step begins at an end: forwards from the top for Home, backwards
            // from the bottom for End.
            Select(level, -1, 0);
            return Step(1);
        case VK_END:
            Select(level, -1, 0);
            return Step(-1);
        case VK_RIGHT:
        case VK_RETURN:
            if (item && item->subMenu) {
                OpenSubMenu(level);
                // A disabled item opens nothing, and Step would then move the selection in the
                // parent instead.
                if (levels_.size() > level + 1) {
                    Step(1);
                }
            } else if (item && key == VK_RETURN) {
                Execute(*item);
            }
            return;
        case VK_LEFT:
        case VK_ESCAPE:
            if (level > 0) {
                // Keeps the parent and closes only the innermost level: from level 2, levels 0 and
                // 1 remain.
                CloseAbove(level - 1);
            } else if (key == VK_ESCAPE) {
                ended_ = true;
            }
            return;
        case VK_MENU:
        case VK_F10:
            ended_ = true;
            return;
        default:
            return;
    }
}

// Moves the selection in the innermost menu, going round at the ends and skipping separators;
// disabled items can be selected. Of 5 items, a step of -1 from position 0 gives (0 - 1 + 5) % 5 =
// 4. At most `count` items are tried, so a menu of separators alone ends the search.
void MenuTracker::Step(int direction) {
    const int count = GetMenuItemCount(Last().Menu());
    int position = Last().Selected();
    if (position < 0) {
        position = direction > 0 ? -1 : count;
    }
    for (int tried = 0; tried < count; ++tried) {
        position = (position + direction + count) % count;
        const MenuItem* item = Last().Item(position);
        if (item && !item->IsSeparator()) {
            return Select(levels_.size() - 1, position, 0);
        }
    }
}

// Returns the first match after the selected item, or -1, and adds the number of matches to
// `count`, which the caller must set to 0. Later letters from LettersMeantBy are tried only when
// the earlier ones match nothing.
int MenuTracker::FindMnemonic(WCHAR character, int& count) {
    const std::vector<MenuItem>& items = FindMenu(Last().Menu())->items;
    const int size = static_cast<int>(items.size());
    int first = -1;
    for (const WCHAR letter : LettersMeantBy(character)) {
        // From the item after the selected one on, so that pressing the key again goes round.
        for (int step = 1; step <= size; ++step) {
            // With 5 items and position 3 selected, the order is 4, 0, 1, 2, 3; with nothing
            // selected it is 0 to 4.
            const int position = (std::max(Last().Selected(), -1) + step) % size;
            if (MnemonicOf(items[position].text) == letter) {
                ++count;
                first = first < 0 ? position : first;
            }
        }
        if (first >= 0) {
            break;
        }
    }
    return first;
}

void MenuTracker::HandleCharacter(WCHAR character) {
    // Return and Escape arrive as characters too, after HandleKey has dealt with them, and must
    // not be looked up as mnemonics.
    if (character < u' ') {
        return;
    }
    const std::size_t level = levels_.size() - 1;
    int matches = 0;
    int position = FindMnemonic(character, matches);
    // A letter that several items share only moves the selection, so the user can go from one to
    // the next.
    UINT action = matches == 1 ? MNC_EXECUTE : MNC_SELECT;
    if (matches == 0) {
        // Sent directly and not through Tell, because the answer is needed even with TPM_NONOTIFY.
        // Its low word is a position and its high word an action: 0x00020003 means to execute (2)
        // the item at position 3.
        const LRESULT answer =
            SendMessage(owner_, WM_MENUCHAR, MAKEWPARAM(character, MF_POPUP), reinterpret_cast<LPARAM>(Last().Menu()));
        position = LOWORD(static_cast<DWORD_PTR>(answer));
        action = HIWORD(static_cast<DWORD_PTR>(answer));
        if (action == MNC_IGNORE || action == MNC_CLOSE) {
            ended_ = action == MNC_CLOSE;
            return;
        }
    }
    Select(level, position, 0);
    const MenuItem* item = Last().Item(position);
    if (item && action == MNC_EXECUTE) {
        if (item->subMenu) {
            // Opens the submenu and selects its first item, as the key does.
            HandleKey(VK_RIGHT);
        } else {
            Execute(*item);
        }
    }
}

// Sent, not posted, so the owner has finished with a message before the menu goes on.
void MenuTracker::Tell(UINT message, WPARAM wParam, LPARAM lParam) {
    if (!(flags_ & TPM_NONOTIFY)) {
        SendMessage(owner_, message, wParam, lParam);
    }
}

}  // namespace windows

using windows::MenuTracker;

BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int, HWND owner, const RECT*) {
    return TrackPopupMenuEx(menu, flags, x, y, owner, nullptr);
}

BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, TPMPARAMS* parameters) {
    static const MenuTracker* open = nullptr;
    // One menu runs at a time. An interrupted one does not count: a dialog that took the mouse can
    // open menus of its own while the outer Run still waits.
    if ((open && !open->IsInterrupted()) || !IsMenu(menu) || !IsWindow(owner)) {
        return FALSE;
    }
    MenuTracker tracker(owner, flags);
    // The earlier tracker is put back after Run, so nested calls undo themselves in order.
    const MenuTracker* const interrupted = std::exchange(open, &tracker);
    // Without parameters this is an empty rectangle at the point itself, so a menu with no room to
    // the right of the point opens to its left.
    const RECT keepFree = parameters ? parameters->rcExclude : RECT{x, y, x, y};
    const std::optional<UINT> chosen = tracker.Run(menu, {{x, y}, flags, keepFree});
    open = interrupted;
    if (flags & TPM_RETURNCMD) {
        // A dismissed menu gives 0, and no command message is posted in this mode.
        return static_cast<BOOL>(chosen.value_or(0));
    }
    if (chosen) {
        const bool isSystemMenu = GetSystemMenu(owner, FALSE) == menu;
        PostMessage(owner, isSystemMenu ? WM_SYSCOMMAND : WM_COMMAND, *chosen, 0);
    }
    return TRUE;
}
