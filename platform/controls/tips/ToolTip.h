#pragma once

#include <vector>

#include "platform/controls/common/Control.h"
#include "platform/controls/tips/ToolTipMessages.h"

namespace controls {

/// "tooltips_class32": one window that explains what is under the mouse. Tools are windows, or rectangles in windows.
///
/// It appears when the pointer has come to rest on a tool, goes after a while or when the pointer leaves, a button or a
/// key is pressed, and never takes the keyboard. Balloons have a stem that points to their tool.
class ToolTip : public Control {
public:
    explicit ToolTip(HWND window);
    ~ToolTip() override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    struct Tool {
        TOOLINFO info;  ///< the text only where it is asked for or a resource
        CString text;
    };

    LRESULT OnToolMessage(UINT message, WPARAM wParam, TOOLINFO& tool);
    LRESULT OnLookMessage(UINT message, WPARAM wParam, LPARAM lParam);

    // ---- tools ----

    int Find(const TOOLINFO& sought) const;
    void Add(const TOOLINFO& from);
    void Delete(int index);
    static void SetText(Tool& tool, const TOOLINFO& from);
    bool Tell(int index, TOOLINFO& to) const;
    const Tool* At(int index) const;
    /// On the screen.
    static RECT AreaOf(const Tool& tool);
    int ToolAt(HWND window, POINT screen) const;
    CString TextOf(int index);
    LRESULT NotifyTool(int index, NMHDR& header, int code) const;

    // ---- coming and going ----

    void Relay(const MSG& message);
    void OnMouse(HWND window, UINT message, POINT screen);
    void OnTimer(UINT_PTR timer);
    /// All mouse messages of the program, for the tools that are not relayed by their owners.
    static LRESULT WatchMouse(int code, WPARAM wParam, LPARAM lParam);
    void SetDelay(WPARAM kind, int milliseconds);
    bool MayShow(const Tool& tool) const;
    void Show(int index);
    void Hide();
    /// Hides it; the next movement counts as a new arrival.
    void Pop();

    // ---- look ----

    bool IsBalloon() const { return HasStyle(TTS_BALLOON); }
    HFONT TitleFont();
    UINT TextFormat() const;
    /// Measures text and title; the places count from the body's corner.
    SIZE Measure();
    /// Moves the window to its tool, with this size.
    void Place(SIZE size);
    void PlaceBalloon(SIZE size);
    /// The body with its stem.
    HRGN BalloonShape() const;
    void Refresh();

    std::vector<Tool> tools_;
    bool isActive_ = true;
    int hovered_ = -1;  ///< the tool under the pointer, whether its tip is to be seen or not
    int shown_ = -1;
    POINT lastPoint_{};
    DWORD hiddenAt_ = 0;
    POINT trackPoint_{};

    UINT initialDelay_;
    UINT reshowDelay_;
    UINT showTime_;

    int maxWidth_ = -1;
    RECT margin_{};
    COLORREF ground_;
    COLORREF text_;
    CString title_;
    int titleIcon_ = TTI_NONE;
    HFONT titleFont_ = nullptr;
    RECT textPlace_{};
    RECT titlePlace_{};
    RECT iconPlace_{};
    POINT stem_[3]{};  ///< of a balloon, in the window
    RECT body_{};      ///< the window without the stem
};

}  // namespace controls
