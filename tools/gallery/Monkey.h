#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <ostream>
#include <random>
#include <set>

#include "platform/desktop/Events.h"
#include "tests/hands/Mouse.h"
#include "tools/gallery/Browser.h"
#include "tools/gallery/CommandWatch.h"
#include "tools/gallery/Desktop.h"

namespace gallery {

/// A user without a plan. It acts whenever the program would sleep, in whatever loop that is, through the same queue as
/// the real mouse and keyboard. The clock is simulated, so a seed gives the same steps every time and waiting is free.
class Monkey {
public:
    /// Plays from the program's message loop on, and ends that loop after the last step.
    Monkey(Browser& browser, std::u16string_view exhibit, unsigned seed, unsigned steps, std::ostream& log);

    /// False: the program has ended under its hands.
    bool HasLeft() const { return hasLeft_; }
    /// Ends the process.
    [[noreturn]] void Fail(const std::string& why);

private:
    using Move = std::function<void()>;

    void Act(int mayWait);
    void OpenExhibit();
    void Leave();
    bool CloseWhatWrites();
    void TakeStep();

    // The steps. Each writes itself into the log and plans its moves; the program comes to rest after every move.
    void Hover();
    void Click();
    void DoubleClick();
    void Drag();
    void LetGoElsewhere();
    void PressAnotherButton();
    void TurnWheel();
    void PressKey();
    void Type();
    void Wait();
    void Resize();
    void ChangeLook();
    void Interrupt();
    void Close();

    /// What is wrong with who holds the mouse while no button is down; empty: nothing. A menu or a move by the keyboard
    /// may do so until a click, but nobody because the mouse has come over it.
    std::string WrongHolder();

    void PlanMouse(CPoint point, desktop::MouseButton button = desktop::MouseButton::None, bool isPress = false);
    void Plan(const hands::Events& events);
    void PlanKey(int key, bool isPress);
    void PlanStroke(int key);
    /// The moves that `plan` adds are made with Shift, Ctrl or Alt held, now and then.
    void PlanWithModifiers(const std::function<void()>& plan);

    /// Top-level windows to play in, topmost first; a page stands for its browser.
    std::vector<HWND> Playground() const;
    HWND AnyTopWindow();
    /// On the screen, in one of the exhibit's windows; edges and corners more often than their share.
    CPoint AnyPoint();
    /// Between two panes: chance seldom leads there. Without one: any point.
    CPoint AnySlider();
    /// From 0 to `count` - 1.
    int Any(std::size_t count);
    bool OneIn(std::size_t count) { return Any(count) == 0; }

    Browser& browser_;
    const ShownPage* const page_;
    const ShownWindow* const window_;
    std::mt19937 random_;
    const unsigned steps_;
    unsigned taken_ = 0;
    std::ostream& log_;

    std::deque<Move> moves_;
    std::set<desktop::MouseButton> held_;
    HWND holder_ = nullptr;
    int clicks_ = 0;  ///< since it has got the mouse
    bool hasOnlyMoved_ = false;
    std::unique_ptr<CommandWatch> watch_;
    ULONGLONG waitUntil_ = 0;
    CPoint pointer_;
    bool isActing_ = false;
    bool hasLeft_ = false;
    int openings_ = 0;  ///< that have not returned: modal exhibits
    int restsAfterLastStep_ = 0;
    Closer closer_;
};

}  // namespace gallery
