/*
 * Feeds made-up input into the one Display of the process and checks what comes out of TakeEvent
 * and the state it keeps of keys and pointer. Simulate queues an event and updates the key state
 * at once; TakeEvent gives the events in order, with moves merged and releases matched to their
 * presses. DisplayTest makes a window for each test and empties the queue first, but the display
 * itself is shared, so keys and buttons should be let go again. Other tests cover the locale at
 * the start, waiting and waking, and the clipboard.
 */
#include "platform/desktop/Display.h"

#include <gtest/gtest.h>

#include <dlfcn.h>
#include <langinfo.h>

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <string>
#include <thread>

#include "platform/desktop/Clipboard.h"

namespace desktop {
namespace {

using namespace std::chrono_literals;

constexpr int kLetterA = 'A';
constexpr int kLeftButton = 1;

MouseInput MoveTo(int x, int y) {
    return {{x, y}, MouseButton::None, false};
}

class DisplayTest : public testing::Test {
protected:
    void SetUp() override {
        display.CreateWindow(window, {}, {10, 20, 210, 120});
        // Creating a window brings events of its own. They are fetched and thrown away, so that a
        // test finds only what it sends.
        display.ProcessPending();
        TakeAll();
    }
    // One test destroys the window itself, so this must also work for a window that is gone.
    void TearDown() override { display.DestroyWindow(window); }

    void TakeAll() {
        while (display.TakeEvent()) {
        }
    }
    // All events sent this way have the time 0; tests that depend on time call Simulate
    // themselves.
    void Send(EventDetail detail) { display.Simulate({window, 0, std::move(detail)}); }

    Display& display = Display::Instance();
    // A made-up number: the caller chooses the handle, and the display knows the window by it.
    HWND window = reinterpret_cast<HWND>(0x1000001);
};

/// The first in this file, since there is only one display.
TEST(DisplayStart, LeavesWhatProgramsWriteInFilesAsItIsInEveryLanguage) {
    const char* const usual = std::getenv("LC_ALL");
    // Copied, because the pointer from getenv may not outlive the setenv below.
    const std::string former = usual ? usual : "";
    ::setenv("LC_ALL", "de_DE", 1);
    // The first call makes the display, and only then does the language count. It runs under
    // German settings, which write a decimal comma.
    Display::Instance();
    former.empty() ? ::unsetenv("LC_ALL") : ::setenv("LC_ALL", former.c_str(), 1);

    EXPECT_EQ(std::to_string(1999.5), "1999.500000");
    EXPECT_EQ(std::stod("1999.5"), 1999.5);
    char name[20];
    // All zero, so the weekday is 0, which is Sunday in C. In German it would read "Sonntag".
    const std::tm sunday{};
    EXPECT_EQ(std::string(name, std::strftime(name, sizeof name, "%A", &sunday)), "Sunday");
    EXPECT_STREQ(nl_langinfo(CODESET), "UTF-8");

    // What draws texts has the user's language still, where that is installed, and where it is a library of its own.
    const locale_t german = ::newlocale(LC_ALL_MASK, "de_DE", nullptr);
    if (!german) {
        return;
    }
    ::freelocale(german);
    // Looks for HarfBuzz among the loaded libraries. Where it was linked in and doesn't export its
    // names, the result is null and the check passes.
    const auto language = reinterpret_cast<const void* (*)()>(::dlsym(RTLD_DEFAULT, "hb_language_get_default"));
    const auto nameOf = reinterpret_cast<const char* (*)(const void*)>(::dlsym(RTLD_DEFAULT, "hb_language_to_string"));
    EXPECT_TRUE(!language || !nameOf || std::string(nameOf(language())).starts_with("de"));
}

TEST_F(DisplayTest, MergesMovesButNeverAcrossAPress) {
    Send(MoveTo(1, 1));
    Send(MoveTo(2, 2));
    Send(MouseInput{{2, 2}, MouseButton::Left, true});
    Send(MoveTo(3, 3));
    Send(MoveTo(4, 4));

    std::vector<int> places;
    while (const auto event = display.TakeEvent()) {
        places.push_back(std::get<MouseInput>(event->detail).global.x);
    }
    // The moves to 1 and 2 become one at 2, the press stays at 2, and the moves to 3 and 4 become
    // one at 4. Merged across the press, a drag would seem to begin at the wrong place.
    EXPECT_EQ(places, (std::vector{2, 2, 4}));
    EXPECT_EQ(display.PointerPosition().x, 4);
    EXPECT_TRUE(display.IsKeyDown(kLeftButton));
    // Also leaves the button up for the tests that follow.
    Send(MouseInput{{4, 4}, MouseButton::Left, false});
    EXPECT_FALSE(display.IsKeyDown(kLeftButton));
}

TEST_F(DisplayTest, KeyStateIsKnownBeforeTheEventIsTaken) {
    Send(KeyInput{kLetterA, 30, false, true, false, u"a"});
    // The event still waits in the queue. The state follows what was sent, not what was taken.
    EXPECT_TRUE(display.IsKeyDown(kLetterA));
    Send(KeyInput{kLetterA, 30, false, false, false, u""});
    EXPECT_FALSE(display.IsKeyDown(kLetterA));
}

TEST_F(DisplayTest, AKeyIsLetGoAsWhatItWasPressedFor) {
    // One key of the number pad, at one place, means Home or 7 depending on Shift. A release that
    // named the other meaning would leave the first one down for good.
    constexpr int kHome = 0x24;
    constexpr int kSeven = 0x67;
    constexpr int kPlace = 71;
    // Shift is let go first.
    Send(KeyInput{kHome, kPlace, false, true, false, {}});
    Send(KeyInput{kSeven, kPlace, false, false, false, {}});
    EXPECT_FALSE(display.IsKeyDown(kHome));
    display.TakeEvent();
    EXPECT_EQ(std::get<KeyInput>(display.TakeEvent()->detail).virtualKey, kHome);

    // Held on, it repeats what it means now.
    Send(KeyInput{kHome, kPlace, false, true, false, {}});
    Send(KeyInput{kSeven, kPlace, false, true, true, {}});
    Send(KeyInput{kSeven, kPlace, false, true, true, {}});
    Send(KeyInput{kSeven, kPlace, false, false, false, {}});
    std::vector<int> pressed;
    std::vector<int> released;
    while (const auto event = display.TakeEvent()) {
        const KeyInput& key = std::get<KeyInput>(event->detail);
        (key.pressed ? pressed : released).push_back(key.virtualKey);
    }
    // Four events went in and five come out: as the key changes its meaning while held, Home gets
    // a release of its own, and 7 gets the one from the keyboard.
    EXPECT_EQ(pressed, (std::vector{kHome, kSeven, kSeven}));
    EXPECT_EQ(released, (std::vector{kHome, kSeven}));
}

TEST_F(DisplayTest, AKeyWhoseReleaseWasLostIsPressedAnew) {
    constexpr int kShift = 0x10;
    const auto press = [this](DWORD time, int key = kLetterA, BYTE place = 30) {
        // Sent as not repeated each time, so a true result is the display's own conclusion from
        // the times and the keys between.
        display.Simulate({window, time, KeyInput{key, place, false, true, false, {}}});
        return std::get<KeyInput>(display.TakeEvent()->detail).repeated;
    };
    EXPECT_FALSE(press(5000));
    // 600 ms after the first press is still the delay before repeating, and 40 ms a repeat. The
    // 2360 ms up to 8000 are too long, so a release must have been lost.
    EXPECT_TRUE(press(5600));
    EXPECT_TRUE(press(5640));
    EXPECT_FALSE(press(8000));

    // A key that is held repeats on with Shift, and no more once another one was pressed.
    EXPECT_FALSE(press(8100, kShift, 42));
    EXPECT_TRUE(press(8700));
    EXPECT_FALSE(press(8800, kLetterA + 1, 48));
    // 700 ms after the last A, as in the repeat at 8700, but B came between. Only the last key
    // pressed goes on repeating, Shift aside.
    EXPECT_FALSE(press(9400));
}

TEST_F(DisplayTest, EventsOfADestroyedWindowDieWithItButForKeysAndButtons) {
    Send(MoveTo(1, 1));
    // A release has to survive its window, or whoever keeps track of keys would believe that this
    // one is still held.
    Send(KeyInput{0x12, 0, false, false, false, {}});
    display.DestroyWindow(window);
    EXPECT_FALSE(display.HasWindow(window));
    const auto release = display.TakeEvent();
    EXPECT_TRUE(release && std::holds_alternative<KeyInput>(release->detail));
    EXPECT_FALSE(display.TakeEvent());
}

TEST_F(DisplayTest, ReportsWhereTheWindowIs) {
    display.Show(window, ShowState::Normal);
    display.SetRectangle(window, {30, 40, 330, 240});
    display.ProcessPending();
    // Showing and moving may report several places on the way, and only the last one counts.
    std::optional<RECT> last;
    while (const auto event = display.TakeEvent()) {
        if (const auto* geometry = std::get_if<GeometryChanged>(&event->detail)) {
            last = geometry->rectangle;
        }
    }
    ASSERT_TRUE(last);
    EXPECT_EQ(last->left, 30);
    EXPECT_EQ(last->bottom, 240);
}

TEST_F(DisplayTest, AnotherThreadEndsTheWait) {
    std::thread other([this] {
        std::this_thread::sleep_for(20ms);
        display.WakeUp();
    });
    // -1 sets no limit, so nothing but the wake-up is sure to end this wait; if it got lost, the
    // test would hang.
    display.WaitForEvents(-1);
    other.join();

    // Also when it came before the wait.
    display.WakeUp();
    // The wake-up is remembered until the next wait. Otherwise a thread that is a moment too early
    // would go unheard.
    display.WaitForEvents(-1);
}

TEST_F(DisplayTest, WaitingCostsNoProcessorTime) {
    display.Show(window, ShowState::Normal);
    // Lets the work of showing the window pass before the measurement.
    display.WaitForEvents(50);
    TakeAll();
    const std::clock_t before = std::clock();
    const auto start = std::chrono::steady_clock::now();
    while (std::chrono::steady_clock::now() - start < 500ms) {
        display.WaitForEvents(250);
        TakeAll();
    }
    // clock counts processor time, not time passed: at most 50 ms may be used in 500 ms. A loop
    // that never really waits would use nearly all of them.
    EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC / 20);
}

TEST_F(DisplayTest, ClipboardKeepsSeveralFormats) {
    const auto bytes = [](std::string_view text) {
        const auto* first = reinterpret_cast<const std::byte*>(text.data());
        return std::vector(first, first + text.size());
    };
    // The length 3 is given because a plain literal would end at its zero byte; binary data must
    // keep it.
    const int number = Clipboard::Set(std::make_unique<ReadyOffer>(
        Transfer{{"text/plain", bytes("Grüße")}, {"application/x-test", bytes(std::string_view("a\0b", 3))}}));
    EXPECT_TRUE(Clipboard::Holds(number));
    EXPECT_EQ(Clipboard::Contents()->Read("text/plain"), bytes("Grüße"));
    // The only name by which some programs ask for text.
    EXPECT_EQ(Clipboard::Contents()->Read("text/plain;charset=utf-8"), bytes("Grüße"));
    EXPECT_EQ(Clipboard::Contents()->Read("application/x-test"), bytes(std::string_view("a\0b", 3)));
    // A format that isn't held reads as empty and is no error.
    EXPECT_TRUE(Clipboard::Contents()->Read("text/html").empty());
}

}  // namespace
}  // namespace desktop
