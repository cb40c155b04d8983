#pragma once

#include <initializer_list>

#include "tools/gallery/Page.h"

namespace gallery {

struct Choice {
    LPCTSTR text;
    DWORD style;
    UINT check;
};

/// Check boxes or radio buttons, each in its normal and its disabled form, made by `add(page, text, width, height,
/// style)`.
template <class Add>
void AddChoices(Page& page, Add add, std::initializer_list<Choice> choices) {
    for (const DWORD state : {DWORD{0}, WS_DISABLED}) {
        for (const Choice& choice : choices) {
            add(page, choice.text, 145, 20, WS_TABSTOP | choice.style | state).SetCheck(static_cast<int>(choice.check));
        }
        page.NextRow();
    }
}

}  // namespace gallery
