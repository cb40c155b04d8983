#pragma once

#include <functional>

#include "tools/trial/Part.h"

namespace trial {

/// A coloured area with its text on top; takes chips.
class Panel : public Part {
public:
    Panel(const char16_t* text, const Place& place, COLORREF color);

private:
    void Paint(HDC context, const CRect& client) override;

    COLORREF color_;
};

/// Calls a function when pressed by mouse or by Space.
class PushButton : public Part {
public:
    PushButton(const char16_t* text, const Place& place, std::function<void()> action);

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context, const CRect& client) override;

    class Accessible;

    std::function<void()> action_;
    bool pressed_ = false;
};

/// One line of typed text with a caret.
class TypeField : public Part {
public:
    explicit TypeField(const Place& place);

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context, const CRect& client) override;
    void Type(WCHAR character);
    void PlaceCaret();

    class Accessible;
};

/// Counts ticks of a timer.
class Ticker : public Part {
public:
    explicit Ticker(const Place& place);

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context, const CRect& client) override;

    int ticks_ = 0;
};

/// Can be dragged, and belongs to the panel on which it is dropped.
class Chip : public Part {
public:
    Chip(const char16_t* text, const Place& place);

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context, const CRect& client) override;
    void Drop();

    CPoint grip_;
};

/// A half transparent disc without frame.
class Disc {
public:
    Disc(HWND owner, CPoint corner);
    ~Disc();
    HWND Window() const { return window_; }

private:
    HWND window_;
};

}  // namespace trial
