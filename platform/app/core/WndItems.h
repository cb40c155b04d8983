#pragma once

#include "platform/controls/common/ControlAccessible.h"

/// What a window of the class library tells screen readers of its items, which have no windows of their own. The class
/// answers WM_GETOBJECT for its client area with `AnswerWithItems`. If callers get another object there, it answers for
/// OBJID_ALLITEMS with `AnswerWithAllItems`.
class WndItems : public controls::AccessibleItems {
protected:
    ~WndItems() = default;

    LRESULT AnswerWithItems(HWND window) const { return controls::AnswerWithItems(window, self_); }
    LRESULT AnswerWithAllItems(HWND window) const { return controls::AnswerWithAllItems(window, self_); }

private:
    /// The object belongs to its class's user; readers only ever learn here that it is gone.
    std::shared_ptr<controls::AccessibleItems> self_{this, [](controls::AccessibleItems*) {}};
};
