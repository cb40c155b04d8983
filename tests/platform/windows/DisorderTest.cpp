#include <gtest/gtest.h>

#include <random>

#include "platform/windows/tree/WindowData.h"
#include "tests/platform/windows/Recorder.h"

namespace {

/// A program without any manners: each handler may create, destroy, move, hide or re-parent any window, while messages
/// about the same windows are under way. Nothing is expected but that the tree stays whole and empties in the end.
class Disorder {
public:
    explicit Disorder(unsigned seed) : random_(seed) {}

    void Run() {
        WNDCLASS kind{};
        kind.lpfnWndProc = Procedure;
        kind.lpszClassName = u"Disorder";
        kind.hbrBackground = reinterpret_cast<HBRUSH>(UINT_PTR{COLOR_WINDOW + 1});
        RegisterClass(&kind);
        current_ = this;
        for (int step = 0; step < 400; ++step) {
            Act();
            Input();
            MSG message;
            for (int i = 0; i < 50 && PeekMessage(&message, nullptr, 0, 0, PM_REMOVE); ++i) {
                TranslateMessage(&message);
                DispatchMessage(&message);
            }
            CheckTree(windows::Desktop());
        }
        current_ = nullptr;
        for (const HWND window : windows_) {
            DestroyWindow(window);
        }
    }

private:
    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }
    HWND Any() {
        return windows_.empty() ? nullptr : windows_[static_cast<std::size_t>(Pick(static_cast<int>(windows_.size())))];
    }

    void Create() {
        const HWND parent = Any();
        const bool child = IsWindow(parent) && Pick(4) != 0;
        const DWORD styles[] = {0, WS_VSCROLL | WS_HSCROLL, WS_CAPTION | WS_SYSMENU, WS_CLIPCHILDREN | WS_CLIPSIBLINGS};
        const HWND made =
            CreateWindowEx(Pick(2) ? WS_EX_CLIENTEDGE : WS_EX_TOOLWINDOW, u"Disorder", u"text",
                           (child ? WS_CHILD : WS_POPUP) | styles[Pick(4)] | (Pick(4) ? WS_VISIBLE : 0), Pick(200),
                           Pick(200), Pick(300), Pick(300), child ? parent : nullptr, nullptr, nullptr, nullptr);
        if (made) {
            windows_.push_back(made);
        }
    }

    void Act() {
        const HWND window = Any();
        switch (Pick(14)) {
            case 0:
            case 1:
            case 2:
                if (windows_.size() < 60) {
                    Create();
                }
                break;
            case 3:
                DestroyWindow(window);
                std::erase_if(windows_, [](HWND each) { return !IsWindow(each); });
                break;
            case 4:
                SetParent(window, Pick(5) ? Any() : nullptr);
                break;
            case 5:
                SetWindowPos(window, Pick(2) ? HWND_TOP : Any(), Pick(200), Pick(200), Pick(300), Pick(300),
                             static_cast<UINT>(Pick(0x800)));
                break;
            case 6:
                ShowWindow(window, Pick(11));
                break;
            case 7:
                SetFocus(window);
                break;
            case 8:
                SetCapture(window);
                break;
            case 9:
                EnableWindow(window, Pick(2));
                break;
            case 10:
                RedrawWindow(window, nullptr, nullptr, static_cast<UINT>(Pick(0x800)));
                break;
            case 11:
                ScrollWindow(window, Pick(20) - 10, Pick(20) - 10, nullptr, nullptr);
                break;
            case 12:
                SetActiveWindow(window);
                break;
            default:
                SendMessage(window, WM_SETREDRAW, static_cast<WPARAM>(Pick(2)), 0);
                break;
        }
    }

    void Input() {
        const int x = Pick(400);
        const int y = Pick(400);
        // Releases follow, so that the loops of frames and scroll bars come to their end.
        PressButton(x, y);
        MovePointer(Pick(400), Pick(400));
        ReleaseButton(x, y);
        const int key = Pick(2) ? 'A' : VK_MENU;
        PressKey(key);
        ReleaseKey(key);
    }

    static void CheckTree(const windows::Window& parent) {
        const windows::Window* previous = nullptr;
        for (const windows::Window* child = parent.firstChild; child; previous = child, child = child->next) {
            ASSERT_EQ(child->parent, &parent);
            ASSERT_EQ(child->previous, previous);
            ASSERT_EQ(windows::Find(child->handle), child);
            ASSERT_EQ(child->IsTopLevel(), &parent == &windows::Desktop());
            CheckTree(*child);
        }
        ASSERT_EQ(parent.lastChild, previous);
    }

    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        static int depth = 0;
        if (current_ && depth < 6 && current_->Pick(25) == 0) {
            ++depth;
            current_->Act();
            --depth;
        }
        return DefWindowProc(window, message, wParam, lParam);
    }

    static inline Disorder* current_ = nullptr;
    std::mt19937 random_;
    std::vector<HWND> windows_;
};

TEST(Windows, SurviveProgramsWithoutManners) {
    Recorder recorder;  // empties the queue at the end
    GetDesktopWindow();
    const std::size_t before = windows::WindowCount();
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(seed);
        Disorder(seed).Run();
        ASSERT_FALSE(testing::Test::HasFatalFailure());
        ASSERT_EQ(windows::WindowCount(), before);
    }
}

}  // namespace
