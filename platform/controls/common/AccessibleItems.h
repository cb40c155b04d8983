#pragma once

#include "platform/base/text/String.h"
#include "platform/windows/accessibility/Accessible.h"

namespace controls {

/// What screen readers are told of an item.
struct AccessibleItem {
    LONG role = ROLE_SYSTEM_LISTITEM;
    LONG state = 0;
    CString name{};
    CString value{};   ///< a tree's items tell their level
    CString action{};  ///< what its default action is called; empty: there is none
    RECT place{};      ///< in the control's client area
};

/// Controls whose items have no windows derive from this too, and answer for them. Items and cells count from 0.
class AccessibleItems {
public:
    /// Stands for the control itself, which only adds its states and its action to what the window is known for.
    static constexpr int kSelf = -1;
    /// Where the window's class does not tell it. 0: it does.
    virtual LONG SelfRole() const { return 0; }

    virtual int ItemCount() const = 0;
    virtual AccessibleItem DescribeItem(int item) = 0;
    /// -1: none of them has the keyboard.
    virtual int FocusedItem() const { return -1; }
    virtual void FocusItem(int item) = 0;
    virtual void ActOnItem(int item) = 0;

    /// Items may be rows of cells.
    virtual int CellCount() const { return 0; }
    virtual AccessibleItem DescribeCell(int, int) { return {}; }
    virtual void ActOnCell(int item, int) { ActOnItem(item); }

protected:
    ~AccessibleItems() = default;
};

/// For controls that have a value in the place of items.
class AccessibleValue : public AccessibleItems {
public:
    int ItemCount() const final { return 0; }
    AccessibleItem DescribeItem(int) final { return {.value = ValueText()}; }
    void FocusItem(int) final {}
    void ActOnItem(int) final {}

protected:
    virtual CString ValueText() const = 0;
    static CString TextOf(int value) {
        CString text;
        text.Format(u"%d", value);
        return text;
    }
    ~AccessibleValue() = default;
};

}  // namespace controls
