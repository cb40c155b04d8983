#pragma once

#include "platform/app/core/Wnd.h"

namespace gallery {

/// A label or edit on the white ground of documents, though the user can't change it.
template <class Control>
class OnPaper : public Control {
protected:
    BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message != WM_CTLCOLORSTATIC) {
            return Control::OnChildNotify(message, wParam, lParam, result);
        }
        ::SetTextColor(reinterpret_cast<HDC>(wParam), ::GetSysColor(COLOR_WINDOWTEXT));
        ::SetBkMode(reinterpret_cast<HDC>(wParam), TRANSPARENT);
        *result = reinterpret_cast<LRESULT>(::GetSysColorBrush(COLOR_WINDOW));
        return TRUE;
    }
};

}  // namespace gallery
