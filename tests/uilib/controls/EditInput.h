#pragma once

#include "platform/app/controls/Edit.h"
#include "platform/controls/common/ClipboardText.h"
#include "tests/uilib/controls/Host.h"

/// Also tells of changed texts.
class EditHost : public Host {
public:
    std::function<void()> onChange;

protected:
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
        const BOOL isHandled = Host::OnCommand(wParam, lParam);
        if (!isHandled && HIWORD(wParam) == EN_CHANGE && onChange) {
            onChange();
        }
        return isHandled;
    }
};

/// Each character as the keyboard sends it.
inline void TypeText(CWnd& edit, const CString& text) {
    for (int index = 0; index < text.GetLength(); ++index) {
        edit.SendMessage(WM_CHAR, text[index], 1);
    }
}

inline void PressKey(CWnd& edit, WPARAM key) {
    edit.SendMessage(WM_KEYDOWN, key, 1);
}

inline void CopyToClipboard(CWnd& owner, std::u16string_view text) {
    controls::PutTextOnClipboard(owner, text);
}
