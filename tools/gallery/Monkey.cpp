/*
 * Plays an exhibit with random mouse, keyboard and window input, and ends the process with a
 * message when a check fails. The display calls back into Act, which waits, runs one queued move,
 * or plans the next step when the queue is empty. Planning draws the random numbers, writes the
 * log and fills moves_; the input is made later, one move for each call, with checks in between.
 * When the steps are used up, the open windows are closed one by one, and the browser last.
 */
#include "tools/gallery/Monkey.h"

#include <sys/time.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "platform/app/dialogs/FileBrowser.h"
#include "platform/app/dialogs/NewFolderDialog.h"
#include "platform/base/text/HostText.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/queue/RunLater.h"
#include "tests/hands/Keyboard.h"
#include "tools/gallery/KeyboardRules.h"
#include "uilib/controls/WindowClass.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace gallery {

namespace {

using desktop::MouseButton;

struct Key {
    int number;
    const char* name;
};

// clang-format off
constexpr Key kKeys[] = {
    {VK_TAB, "Tab"}, {VK_RETURN, "Enter"}, {VK_ESCAPE, "Escape"}, {VK_SPACE, "Space"},
    {VK_BACK, "Backspace"}, {VK_DELETE, "Delete"}, {VK_INSERT, "Insert"},
    {VK_LEFT, "Left"}, {VK_RIGHT, "Right"}, {VK_UP, "Up"}, {VK_DOWN, "Down"},
    {VK_HOME, "Home"}, {VK_END, "End"}, {VK_PRIOR, "PageUp"}, {VK_NEXT, "PageDown"},
    {VK_F2, "F2"}, {VK_F3, "F3"}, {VK_F4, "F4"}, {VK_F6, "F6"}, {VK_F10, "F10"}, {VK_MENU, "Alt"}, {VK_APPS, "Menu"},
    {VK_ADD, "Plus"}, {VK_SUBTRACT, "Minus"},
    {'A', "A"}, {'C', "C"}, {'E', "E"}, {'F', "F"}, {'V', "V"}, {'X', "X"},
    {'Z', "Z"}, {'0', "0"}, {'1', "1"}, {'9', "9"}};
// clang-format on

constexpr Key kModifiers[] = {{VK_SHIFT, "Shift"}, {VK_CONTROL, "Ctrl"}, {VK_MENU, "Alt"}};
constexpr const char16_t* kTexts[] = {u"word", u"-1", u"12.5", u"99999999999", u"a&b %s", u"Öl ź Ж 字"};

std::ostream& operator<<(std::ostream& stream, CPoint point) {
    return stream << point.x << ',' << point.y;
}

std::string NameOf(HWND window) {
    CString text;
    CWnd::FromHandle(window)->GetWindowText(text);
    return '"' + ToUtf8(std::u16string_view(text)) + '"';
}

void Simulate(desktop::EventDetail detail) {
    desktop::Display::Instance().Simulate({nullptr, ::GetTickCount(), std::move(detail)});
}

/// A signal ends the process unless this is called again soon: it spins, or sleeps where no user can wake it.
void WindUpWatchdog() {
    // With an interval of zero the timer fires once, and setting it again replaces it. It counts
    // processor time, so it catches spinning, while a sleeping process uses none and runs into the
    // alarm after 600 seconds instead.
    constexpr itimerval kProcessorTime{.it_interval = {}, .it_value = {.tv_sec = 60, .tv_usec = 0}};
    constexpr unsigned kRealSeconds = 600;
    ::setitimer(ITIMER_PROF, &kProcessorTime, nullptr);
    ::alarm(kRealSeconds);
}

void GatherVisible(HWND window, std::vector<HWND>& all) {
    // The window itself goes in even when it is hidden, so the list has at least one entry for
    // AnyPoint to draw from. A hidden child is left out with all below it.
    all.push_back(window);
    for (HWND child = ::GetWindow(window, GW_CHILD); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        if (::IsWindowVisible(child)) {
            GatherVisible(child, all);
        }
    }
}

/// Or list, of the platform. It may stay for any number of clicks.
bool IsOpenMenu(HWND window) {
    constexpr LPCTSTR kClasses[] = {u"#32768", u"ComboLBox"};
    return std::ranges::any_of(kClasses, [=](LPCTSTR name) { return WindowClassOf(window) == name; });
}

/// Days are chosen by drawing over them, wherever that ends, and tabs are dragged to other groups.
bool IsForDragging(HWND window) {
    const CWnd* const object = CWnd::FromHandlePermanent(window);
    return dynamic_cast<const CZavuCalendar*>(object) || dynamic_cast<const CZavuBaseTabWnd*>(object);
}

/// The edge of a menu, or its items; not a field that one of them holds. In open menus the button may go down anywhere
/// and come up on the item that is meant, also in a submenu.
bool IsMenuItself(HWND window) {
    const CWnd* const object = CWnd::FromHandlePermanent(window);
    return dynamic_cast<const CZavuPopupMenu*>(object) || dynamic_cast<const CZavuPopupMenuBar*>(object);
}

LONGLONG AreaOf(HWND window) {
    CRect place;
    ::GetWindowRect(window, &place);
    return LONGLONG{place.Width()} * place.Height();
}

}  // namespace

Monkey::Monkey(Browser& browser, std::u16string_view exhibit, unsigned seed, unsigned steps, std::ostream& log)
    : browser_(browser),
      page_(Named(Pages(), exhibit)),
      window_(Named(Windows(), exhibit)),
      random_(seed),
      steps_(steps),
      log_(log) {
    // Keys must not lead from the exhibit to other pages.
    for (CWnd* child = browser_.GetTopWindow(); child; child = child->GetNextWindow()) {
        child->EnableWindow(FALSE);
    }
    browser_.KeepOpen(true);
    SimulateClock();
    WindUpWatchdog();
    // isActing_ tells a call from within a running move from an outer one. The inner call does not
    // act, but sleeps at least 1 ms, so no second move starts before the first has ended.
    desktop::Display::Instance().SimulateUser([this](int mayWait) {
        // A move may run loops of its own.
        if (!std::exchange(isActing_, true)) {
            Act(mayWait);
            isActing_ = false;
        } else {
            ::Sleep(static_cast<DWORD>(std::max(mayWait, 1)));
        }
    });
    OpenExhibit();
}

void Monkey::Fail(const std::string& why) {
    log_ << why << '\n';
    std::_Exit(EXIT_FAILURE);
}

// The checks come before the next move and so judge what the last one has led to. While a pause
// lasts, the call returns before them.
void Monkey::Act(int mayWait) {
    if (const ULONGLONG now = ::GetTickCount64(); now < waitUntil_) {
        // With 300 ms left and a mayWait of 100 it sleeps 100 and leaves the rest to later calls;
        // with a mayWait of 0 or less it sleeps all 300.
        const auto left = static_cast<int>(waitUntil_ - now);
        ::Sleep(static_cast<DWORD>(mayWait > 0 ? std::min(mayWait, left) : left));
        return;
    }
    constexpr DWORD kMoveTakes = 8;
    ::Sleep(kMoveTakes);
    WindUpWatchdog();
    if (const std::string claim = BrokenInvariant(); !claim.empty()) {
        Fail("no longer true: " + claim);
    }
    // The browser's own controls are disabled.
    const bool isInExhibit = page_ ? browser_.ShownNow() != nullptr : ::GetActiveWindow() != browser_.m_hWnd;
    // Asked only between steps: in the middle of one the keyboard may rightly be nowhere, as after
    // the first half of Interrupt.
    if (const std::string claim = moves_.empty() && isInExhibit ? BrokenKeyboardRule() : ""; !claim.empty()) {
        Fail("no longer true: " + claim);
    }
    if (const std::string wrong = WrongHolder(); !wrong.empty()) {
        Fail(wrong);
    }
    if (!moves_.empty()) {
        const Move move = std::move(moves_.front());
        moves_.pop_front();
        // Must come before the call: a move made by PlanMouse sets this to true for a mere motion,
        // and after other moves it stays false.
        hasOnlyMoved_ = false;
        move();
    } else if (taken_ >= steps_) {
        Leave();
    } else if (Playground().empty()) {
        // Comes before the steps that draw from the open windows, which need at least one. It
        // counts as a step, so an exhibit that keeps closing cannot make the run endless.
        log_ << ++taken_ << " open again\n";
        OpenExhibit();
    } else if (!CloseWhatWrites()) {
        TakeStep();
    }
}

void Monkey::OpenExhibit() {
    windows::RunLater([this] {
        if (page_) {
            browser_.Show(*page_).SetFocus();
        } else if (openings_ == 0) {
            // Stays at 1 while Show runs, which may last as long as the window does. So it is not
            // opened twice, and Leave does not close the browser until Show has returned.
            ++openings_;
            window_->Show(browser_);
            --openings_;
        }
    });
}

void Monkey::Leave() {
    constexpr int kHopeless = 500;
    // Counts the calls with an empty queue, each of which does at most one thing and leaves the
    // program time to react. After 500 of them the run fails.
    if (++restsAfterLastStep_ == 1) {
        log_ << "close everything\n";
    } else if (restsAfterLastStep_ > kHopeless) {
        Fail("it does not close");
    }
    const std::vector<HWND> windows = OpenWindows(browser_);
    if (!windows.empty()) {
        closer_.CloseOne(windows);
    } else if (::GetCapture() && restsAfterLastStep_ < kHopeless / 2) {
        PlanStroke(VK_ESCAPE);
        ::ReleaseCapture();
    } else if (openings_ == 0) {
        // A text that is not valid keeps its window open until it is called off, so that comes first.
        PlanStroke(VK_ESCAPE);
        // Runs after both halves of the stroke. KeepOpen, set by the constructor, has to be taken
        // back before the browser is told to close.
        moves_.push_back([this] {
            hasLeft_ = true;
            browser_.KeepOpen(false);
            browser_.PostMessage(WM_CLOSE);
        });
    }
}

/// What would make files or folders among the user's own is left at once.
bool Monkey::CloseWhatWrites() {
    const std::vector<HWND> windows = Playground();
    for (const HWND window : windows) {
        CWnd* const object = CWnd::FromHandlePermanent(window);
        // The exhibit is the last in the list. If it is a file browser itself it stays, but one
        // opened from it is cancelled. For a page window_ is null and this is false.
        const bool isTheExhibit = window_ && window == windows.back();
        if (dynamic_cast<NewFolderDialog*>(object) || (dynamic_cast<FileBrowser*>(object) && !isTheExhibit)) {
            log_ << ++taken_ << " cancel " << NameOf(window) << '\n';
            ::PostMessage(window, WM_CLOSE, 0, 0);
            return true;
        }
    }
    return false;
}

void Monkey::TakeStep() {
    struct Kind {
        void (Monkey::*plan)();
        int share;  ///< of a hundred
    };
    static constexpr Kind kKinds[] = {{&Monkey::Click, 26},         {&Monkey::PressKey, 24},   {&Monkey::Drag, 14},
                                      {&Monkey::LetGoElsewhere, 4}, {&Monkey::DoubleClick, 6}, {&Monkey::Hover, 6},
                                      {&Monkey::TurnWheel, 5},      {&Monkey::Wait, 5},        {&Monkey::Type, 4},
                                      {&Monkey::Resize, 3},         {&Monkey::ChangeLook, 1},  {&Monkey::Interrupt, 1},
                                      {&Monkey::Close, 1}};
    int drawn = Any(100);
    // Takes the shares off in turn until the draw falls below zero: 55 becomes 29, then 5, then
    // -9, so the step is a Drag. The shares must add up to 100, or a high draw would run past the
    // end of the table and leave no kind to call.
    const Kind* const kind = std::ranges::find_if(kKinds, [&](const Kind& each) { return (drawn -= each.share) < 0; });
    log_ << ++taken_ << ' ';
    (this->*kind->plan)();
    log_ << '\n';
}

void Monkey::Hover() {
    const CPoint point = AnyPoint();
    log_ << "hover " << point;
    PlanMouse(point);
}

void Monkey::Click() {
    const CPoint point = OneIn(6) ? pointer_ : AnyPoint();
    const MouseButton button = !OneIn(6) ? MouseButton::Left : !OneIn(4) ? MouseButton::Right : MouseButton::Middle;
    PlanWithModifiers([&] {
        log_ << (button == MouseButton::Left    ? ""
                 : button == MouseButton::Right ? "right "
                                                : "middle ")
             << "click " << point;
        PlanMouse(point);
        PlanMouse(point, button, true);
        PlanMouse(point, button, false);
    });
}

void Monkey::DoubleClick() {
    const CPoint point = AnyPoint();
    log_ << "double click " << point;
    Plan(hands::DoubleClick(point));
}

void Monkey::Drag() {
    constexpr int kNear = 40;
    constexpr int kFar = 400;
    const CPoint from = OneIn(5) ? AnySlider() : AnyPoint();
    CPoint to = AnyPoint();
    if (OneIn(2)) {
        const int reach = OneIn(2) ? kNear : kFar;
        to.x = from.x + Any(2 * reach) - reach;
        to.y = from.y + Any(2 * reach) - reach;
    }
    // Straight along, as one drags columns and tabs.
    if (OneIn(3)) {
        to.y = from.y;
    }
    PlanWithModifiers([&] {
        log_ << "drag " << from << " to " << to;
        Plan(hands::DragTo(from, to));
        static constexpr void (Monkey::*kInTheMiddle[])() = {
            &Monkey::Wait,      &Monkey::Wait,   &Monkey::PressKey,   &Monkey::PressAnotherButton,
            &Monkey::Interrupt, &Monkey::Resize, &Monkey::ChangeLook, &Monkey::TurnWheel,
            &Monkey::Close};
        if (OneIn(4)) {
            log_ << ", and before letting go: ";
            (this->*kInTheMiddle[Any(std::size(kInTheMiddle))])();
            PlanMouse(to + CSize(1, 0));
        }
        PlanMouse(to, MouseButton::Left, false);
    });
}

/// Where the button comes up, nothing was pressed: so nothing may happen there. Menus that the press has opened are
/// there to be released on.
void Monkey::LetGoElsewhere() {
    const CPoint from = AnyPoint();
    const CPoint to = AnyPoint();
    log_ << "press " << from << " and let go at " << to;
    PlanMouse(from);
    // Shared by two moves that run after this method has returned. The list stays empty when
    // letting go at the second point may rightly do something, and then no watch is set.
    const auto windows = std::make_shared<std::vector<HWND>>();
    moves_.push_back([=, this] {
        const HWND pressed = ::WindowFromPoint(from);
        const HWND other = ::WindowFromPoint(to);
        CRect place;
        ::GetWindowRect(pressed, &place);
        // A window that its frame cuts off goes on beyond the edge, for the mouse that it holds.
        const bool isCutOff = place.PtInRect(to) && (::IsChild(other, pressed) ||
                                                     ::GetAncestor(other, GA_ROOT) != ::GetAncestor(pressed, GA_ROOT));
        if (pressed != other && !isCutOff && !IsForDragging(pressed) &&
            !(IsMenuItself(pressed) && IsMenuItself(other))) {
            *windows = Playground();
        }
    });
    PlanMouse(from, MouseButton::Left, true);
    PlanMouse(to);
    moves_.push_back([=, this] {
        // The lists differ when the press has opened or closed a window, and then letting go is
        // not judged. The watch starts after the press, so what that has run does not count.
        if (!windows->empty() && *windows == Playground()) {
            watch_ = std::make_unique<CommandWatch>(*windows);
        }
    });
    PlanMouse(to, MouseButton::Left, false);
    moves_.push_back([this] {
        if (watch_ && watch_->Count() > 0) {
            Fail("a command ran that was not pressed");
        }
        watch_.reset();
    });
}

void Monkey::PressAnotherButton() {
    log_ << "press the right button";
    for (const bool isPress : {true, false}) {
        PlanMouse(pointer_, MouseButton::Right, isPress);
    }
}

void Monkey::TurnWheel() {
    const CPoint point = AnyPoint();
    const int notches = (OneIn(5) ? 30 : 1) * (1 + Any(3));
    const int turn = OneIn(2) ? notches : -notches;
    const bool isHorizontal = OneIn(5);
    log_ << (isHorizontal ? "horizontal " : "") << "wheel " << turn << " at " << point;
    PlanMouse(point);
    Plan(hands::Wheel(point, turn, isHorizontal));
}

void Monkey::PressKey() {
    const Key& key = kKeys[Any(std::size(kKeys))];
    const int times = OneIn(4) ? 2 + Any(5) : 1;
    PlanWithModifiers([&] {
        log_ << "key " << key.name << ", " << times << " times";
        for (int stroke = 0; stroke < times; ++stroke) {
            PlanStroke(key.number);
        }
    });
}

void Monkey::Type() {
    const std::u16string_view text = kTexts[Any(std::size(kTexts))];
    static constexpr hands::Layout kLayouts[] = {hands::Layout::English, hands::Layout::German, hands::Layout::Czech,
                                                 hands::Layout::Russian};
    const hands::Layout layout = kLayouts[Any(std::size(kLayouts))];
    log_ << "type " << ToUtf8(text) << " with layout " << static_cast<int>(layout);
    for (std::size_t place = 0; place < text.size(); ++place) {
        // One after the other: what a letter arrives as depends on where the one before has led.
        moves_.push_back([=] {
            const hands::LayoutInUse keyboard(layout);
            hands::Type(text.substr(place, 1), Simulate);
        });
    }
}

void Monkey::Wait() {
    constexpr ULONGLONG kPauses[] = {50, 300, 700, 1500};
    const ULONGLONG pause = kPauses[Any(std::size(kPauses))];
    log_ << "wait " << pause << " ms";
    moves_.push_back([=, this] { waitUntil_ = ::GetTickCount64() + pause; });
}

void Monkey::Resize() {
    constexpr int kTiny = 60;
    constexpr int kLarge = 700;
    constexpr int kUsable = 300;
    // For a page the root is the browser, so that is what gets the new size. A window without a
    // sizing frame gets a hover instead, to use up the step.
    const HWND window = ::GetAncestor(AnyTopWindow(), GA_ROOT);
    if ((::GetWindowLong(window, GWL_STYLE) & WS_THICKFRAME) == 0) {
        Hover();
        return;
    }
    const auto anyLength = [this] { return OneIn(6) ? Any(kTiny) : kUsable + Any(kLarge); };
    const int width = anyLength();
    const int height = anyLength();
    const bool maximizes = OneIn(6);
    log_ << (maximizes ? "maximize or restore " : "resize ") << NameOf(window) << ' ' << CPoint(width, height);
    moves_.push_back([=] {
        if (maximizes) {
            ::PostMessage(window, WM_SYSCOMMAND, ::IsZoomed(window) ? SC_RESTORE : SC_MAXIMIZE, 0);
        } else {
            ::SetWindowPos(window, nullptr, 0, 0, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
        }
    });
}

void Monkey::ChangeLook() {
    const ShownLook& look = Looks()[static_cast<std::size_t>(Any(Looks().size()))];
    log_ << "look " << ToUtf8(std::u16string_view(look.name));
    // Keeps a reference until the move runs, so Looks must return a table that lives on, not a
    // copy.
    moves_.push_back([this, &look] { browser_.ChooseLook(look); });
}

/// As when another program takes the keyboard and gives it back.
void Monkey::Interrupt() {
    log_ << "switch away and back";
    const HWND active = ::GetActiveWindow();
    for (const bool isFocused : {false, true}) {
        moves_.push_back([=] {
            desktop::Display::Instance().Simulate({active, ::GetTickCount(), desktop::FocusChanged{isFocused, false}});
        });
    }
}

void Monkey::Close() {
    const HWND window = AnyTopWindow();
    log_ << "close " << NameOf(window);
    // A page belongs to the browser, which must stay open, so the exhibit is shown anew instead,
    // but not while the browser is disabled, as it is under a modal window.
    if (::GetAncestor(window, GA_ROOT) != browser_.m_hWnd) {
        moves_.push_back([=] { desktop::Display::Instance().Simulate({window, 0, desktop::CloseRequested{}}); });
    } else if (browser_.IsWindowEnabled()) {
        moves_.push_back([this] { OpenExhibit(); });
    }
}

void Monkey::PlanMouse(CPoint point, MouseButton button, bool isPress) {
    // Set while planning, so that the next plan can build on it. The fields held_, clicks_ and
    // hasOnlyMoved_ change when the move runs, since WrongHolder compares them with the state at
    // that moment.
    pointer_ = point;
    moves_.push_back([=, this] {
        if (isPress) {
            held_.insert(button);
        } else {
            held_.erase(button);
            clicks_ += button != MouseButton::None;
        }
        hasOnlyMoved_ = button == MouseButton::None;
        Simulate(desktop::MouseInput{point, button, isPress});
    });
}

void Monkey::Plan(const hands::Events& events) {
    for (const desktop::EventDetail& event : events) {
        // Mouse events go through PlanMouse to keep pointer_ and held_ right. Others are copied
        // into their move, as the list may be gone when it runs.
        if (const auto* const mouse = std::get_if<desktop::MouseInput>(&event)) {
            PlanMouse(mouse->global, mouse->button, mouse->pressed);
        } else {
            moves_.push_back([=] { Simulate(event); });
        }
    }
}

void Monkey::PlanKey(int key, bool isPress) {
    moves_.push_back([=] { Simulate(hands::Key(key, isPress)); });
}

void Monkey::PlanStroke(int key) {
    PlanKey(key, true);
    PlanKey(key, false);
}

// Calls plan at once, so the functions given may refer to locals of their callers. What they queue
// ends up between the press and the release of the modifier.
void Monkey::PlanWithModifiers(const std::function<void()>& plan) {
    if (!OneIn(4)) {
        plan();
        return;
    }
    const Key& modifier = kModifiers[OneIn(5) ? 2 : Any(2)];
    log_ << modifier.name << " + ";
    PlanKey(modifier.number, true);
    plan();
    PlanKey(modifier.number, false);
}

// Notes the holder whenever no button is down, so the answer depends on the calls before. A holder
// is wrong at once if it is new after a mere motion. One that came with a click or a key may be a
// mode, and is wrong only when it has outlived three clicks: noticed with clicks_ at 0, it passes
// at 1 and 2 and fails at 3.
std::string Monkey::WrongHolder() {
    constexpr int kClicksThatEndAnyMode = 3;
    if (!held_.empty()) {
        return {};
    }
    const HWND holder = ::GetCapture();
    const bool isNew = std::exchange(holder_, holder) != holder;
    clicks_ = isNew ? 0 : clicks_;
    if (!holder || IsOpenMenu(holder) || !(isNew ? hasOnlyMoved_ : clicks_ >= kClicksThatEndAnyMode)) {
        return {};
    }
    return "no button is down, but the mouse is held by " + NameOf(holder) + " of the class " +
           ToUtf8(std::u16string_view(WindowClassOf(holder)));
}

std::vector<HWND> Monkey::Playground() const {
    std::vector<HWND> windows = OpenWindows(browser_);
    if (page_ && browser_.ShownNow()) {
        windows.push_back(browser_.ShownNow()->m_hWnd);
    }
    return windows;
}

HWND Monkey::AnyTopWindow() {
    const std::vector<HWND> windows = Playground();
    // The list must not be empty, which Act makes sure of before it plans a step. The first window
    // is also among those of the second draw, so it comes up more often than the others.
    return OneIn(2) ? windows.front() : windows[static_cast<std::size_t>(Any(windows.size()))];
}

CPoint Monkey::AnyPoint() {
    constexpr int kEdge = 24;
    std::vector<HWND> windows;
    GatherVisible(AnyTopWindow(), windows);
    // The larger of two: a grid deserves more than its scroll bar.
    const auto anyWindow = [&] { return windows[static_cast<std::size_t>(Any(windows.size()))]; };
    const HWND first = anyWindow();
    const HWND second = anyWindow();
    CRect place;
    ::GetWindowRect(AreaOf(first) >= AreaOf(second) ? first : second, &place);
    // Stays between low and high - 1 where there is room. For 100 to 300 a draw near an edge gives
    // 100 to 123 or 276 to 299. The length is at least 1, so that an empty window does not lead to
    // a division by zero.
    const auto anyBetween = [&](int low, int high) {
        const int length = std::max(high - low, 1);
        const int inward = Any(static_cast<std::size_t>(OneIn(3) ? std::min(length, kEdge) : length));
        return OneIn(3) ? high - 1 - inward : low + inward;
    };
    const int x = anyBetween(place.left, place.right);
    return {x, anyBetween(place.top, place.bottom)};
}

CPoint Monkey::AnySlider() {
    std::vector<HWND> windows;
    GatherVisible(AnyTopWindow(), windows);
    // Windows that are no sliders cast to null and drop out. If none is left, an ordinary point is
    // drawn, from a window chosen afresh.
    std::erase_if(windows, [](HWND each) { return !dynamic_cast<CZavuSlider*>(CWnd::FromHandlePermanent(each)); });
    if (windows.empty()) {
        return AnyPoint();
    }
    CRect place;
    ::GetWindowRect(windows[static_cast<std::size_t>(Any(windows.size()))], &place);
    return place.CenterPoint();
}

// Gives 0 to count - 1; count must not be 0. The same seed gives the same row of numbers, so an
// added or moved draw changes the steps after it.
int Monkey::Any(std::size_t count) {
    return static_cast<int>(random_() % count);
}

}  // namespace gallery
