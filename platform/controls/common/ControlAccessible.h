#pragma once

#include <memory>
#include <optional>

#include "platform/controls/common/AccessibleItems.h"
#include "platform/windows/accessibility/WindowAccessible.h"

namespace controls {

/// A window with its items, or one of its rows with its cells. May outlive them, and answers for nothing then.
class ControlAccessible : public WindowAccessible {
public:
    ControlAccessible(HWND window, std::weak_ptr<AccessibleItems> items, int row = AccessibleItems::kSelf)
        : WindowAccessible(window), items_(std::move(items)), row_(row) {}

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accValue(VARIANT child, BSTR* value) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT get_accFocus(VARIANT* child) override;
    HRESULT get_accDefaultAction(VARIANT child, BSTR* action) override;
    HRESULT accSelect(LONG flags, VARIANT child) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

private:
    bool IsRow() const { return row_ != AccessibleItems::kSelf; }
    /// None when they are gone, or when `child` is not one of its items and cells.
    std::optional<AccessibleItem> Describe(const VARIANT& child) const;

    std::weak_ptr<AccessibleItems> items_;
    int row_;
};

/// The answer to WM_GETOBJECT with OBJID_CLIENT of a window that has items.
LRESULT AnswerWithItems(HWND window, std::weak_ptr<AccessibleItems> items);
/// That with OBJID_ALLITEMS. Of the window as a whole, the object says what the one of OBJID_CLIENT does.
LRESULT AnswerWithAllItems(HWND window, std::weak_ptr<AccessibleItems> items);

}  // namespace controls
