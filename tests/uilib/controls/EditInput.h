#pragma once

#include "platform/app/controls/Edit.h"
#include "platform/controls/common/ClipboardText.h"
#include "tests/hands/User.h"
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

inline void TypeText(CWnd& edit, const CString& text) {
    edit.SetFocus();
    user::Type(text.View());
}

inline void PressKey(CWnd& edit, int key) {
    edit.SetFocus();
    user::Keys({key});
}

inline void CopyToClipboard(CWnd& owner, std::u16string_view text) {
    controls::PutTextOnClipboard(owner, text);
}
