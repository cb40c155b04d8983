#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "platform/controls/StandardControls.h"
#include "platform/windows/WindowPlatform.h"
#include "tests/hands/User.h"

/// A parent window that writes down what its controls tell it.
class ControlTest : public testing::Test {
protected:
    void SetUp() override {
        controls::RegisterStandardControls();
        WNDCLASS look{};
        look.lpfnWndProc = Listen;
        look.lpszClassName = u"control test parent";
        ::RegisterClass(&look);
        commands.clear();
        notices.clear();
        answer = nullptr;
        parent = ::CreateWindowEx(0, look.lpszClassName, nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 400, 300, nullptr,
                                  nullptr, nullptr, nullptr);
    }
    void TearDown() override {
        answer = nullptr;  // what it refers to is gone
        ::DestroyWindow(parent);
    }

    HWND Make(LPCTSTR className, DWORD style, int height = 100, LPCTSTR text = nullptr) {
        control = ::CreateWindowEx(0, className, text, WS_CHILD | WS_VISIBLE | style, 0, 0, 200, height, parent,
                                   reinterpret_cast<HMENU>(INT_PTR{7}), nullptr, nullptr);
        commands.clear();
        notices.clear();
        return control;
    }
    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return ::SendMessage(control, message, wParam, lParam);
    }
    LRESULT SendText(UINT message, WPARAM wParam, LPCTSTR text) const {
        return Send(message, wParam, reinterpret_cast<LPARAM>(text));
    }
    void TakeKeyboard() const {
        if (!::IsChild(parent, ::GetFocus())) {
            ::SetFocus(control);
        }
    }
    /// Pressed together, the first one first.
    void Key(const std::vector<int>& keys) const {
        TakeKeyboard();
        user::Keys(keys);
    }
    void Key(int key) const { Key(std::vector{key}); }
    void Type(std::u16string_view text) const {
        TakeKeyboard();
        user::Type(text);
    }
    void Click(POINT point) const { user::Click(control, point); }
    void Click(POINT point, int heldKey) const {
        const user::HeldKey held(heldKey);
        Click(point);
    }
    std::u16string Text(HWND window) const {
        std::u16string text(static_cast<std::size_t>(::GetWindowTextLength(window)) + 1, 0);
        text.resize(static_cast<std::size_t>(::GetWindowText(window, text.data(), static_cast<int>(text.size()))));
        return text;
    }

    HWND parent = nullptr;
    HWND control = nullptr;
    static inline std::vector<int> commands;  ///< codes of WM_COMMAND
    static inline std::vector<int> notices;   ///< codes of WM_NOTIFY
    /// Sees every message first; what it answers counts, but for 0.
    static inline std::function<LRESULT(UINT message, WPARAM wParam, LPARAM lParam)> answer;

private:
    static LRESULT Listen(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_COMMAND) {
            commands.push_back(HIWORD(wParam));
        } else if (message == WM_NOTIFY) {
            notices.push_back(static_cast<int>(reinterpret_cast<const NMHDR*>(lParam)->code));
        }
        if (const LRESULT result = answer ? answer(message, wParam, lParam) : 0) {
            return result;
        }
        return ::DefWindowProc(window, message, wParam, lParam);
    }
};
