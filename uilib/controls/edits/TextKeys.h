#pragma once

#include <optional>

#include "platform/controls/edit/EditMessages.h"
#include "platform/windows/WindowPlatform.h"

/// A message that does a key's work in a text.
struct CZavuTextWork {
    UINT message;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
};

/// Copy, paste and their like, for who sees a key before its text does. None: the key has no such work.
inline std::optional<CZavuTextWork> FindTextWork(UINT key, bool withControl, bool withShift) {
    const struct {
        bool applies;
        CZavuTextWork work;
    } rules[] = {
        {withControl && (key == 'C' || key == VK_INSERT), {WM_COPY}},
        {(withControl && key == 'V') || (withShift && key == VK_INSERT), {WM_PASTE}},
        {(withControl && key == 'X') || (withShift && key == VK_DELETE), {WM_CUT}},
        {withControl && !withShift && key == 'Z', {WM_UNDO}},
        {withControl && key == 'A', {EM_SETSEL, 0, -1}},
        {key == VK_DELETE, {WM_KEYDOWN, VK_DELETE}},
    };
    for (const auto& [applies, work] : rules) {
        if (applies) {
            return work;
        }
    }
    return std::nullopt;
}
