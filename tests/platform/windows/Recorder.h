#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "platform/desktop/Display.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"

/// Handles one message of a recorded window. No value: the default procedure answers.
using Handler = std::function<LRESULT(HWND window, WPARAM wParam, LPARAM lParam)>;

/// Makes windows that write their messages down as "name: MESSAGE", and lets tests handle some of them.
class Recorder {
public:
    Recorder();
    ~Recorder();

    struct Options {
        DWORD style = WS_OVERLAPPEDWINDOW;
        DWORD exStyle = 0;
        RECT place = {100, 100, 400, 300};  ///< a child's counts from its parent
        HWND parent = nullptr;
        int id = 0;
        UINT classStyle = 0;
    };
    HWND Create(const std::string& name, const Options& options);
    HWND CreateChild(const std::string& name, HWND parent, const RECT& place, DWORD moreStyle = 0);

    /// Handlers by window name and message; the default procedure is up to the handler.
    void Handle(const std::string& name, UINT message, Handler handler);

    /// What was sent since the last call, without the messages that only ask.
    std::vector<std::string> Take();
    /// Only these messages are written down.
    void Only(std::vector<UINT> messages) { only_ = std::move(messages); }

    /// Empties the queue as a program's loop does.
    void Pump();

private:
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    std::map<HWND, std::string> names_;
    std::string creating_;
    std::map<std::pair<std::string, UINT>, Handler> handlers_;
    std::vector<UINT> only_;
    std::vector<std::string> log_;
};

// Input as the desktop reports it; screen positions.

void MovePointer(int x, int y);
void PressButton(int x, int y, desktop::MouseButton button = desktop::MouseButton::Left);
void ReleaseButton(int x, int y, desktop::MouseButton button = desktop::MouseButton::Left);
void PressKey(int key, bool repeated = false);
void ReleaseKey(int key);

/// The pixel of a shown window, counted from the top-level window's client area on the screen.
COLORREF PixelAt(HWND window, int x, int y);
