/*
 * Answers screen readers for items that have no windows. Describe turns a child number into an
 * item or cell; where it finds none, the methods turn to WindowAccessible or to what the items
 * tell of `kSelf`. An object stands for the whole control or for one row, whose children are then
 * its cells. The items are held weakly and locked anew for a question, so objects may outlive the
 * control. AnswerWithItems and AnswerWithAllItems make these objects and hand them to the asking
 * program.
 */
#include "platform/controls/common/ControlAccessible.h"

#include "platform/windows/WindowPlatform.h"

namespace controls {

namespace {

// An empty text is told as a null string with S_FALSE, the COM way of saying that there is none.
// Otherwise the caller gets a string to free.
HRESULT Answer(BSTR* target, const CString& text) {
    *target = text.IsEmpty() ? nullptr : SysAllocString(text);
    return text.IsEmpty() ? S_FALSE : S_OK;
}

LRESULT GiveOut(ControlAccessible* object) {
    const LRESULT answer = ::LresultFromObject(object);
    // The answer holds its own reference, so the one from `new` is given up here and the object
    // ends with its last user.
    object->Release();
    return answer;
}

// Tells of items as its base does, but passes questions about the whole to the window's client
// object, so that both say the same. It must not itself be the answer to OBJID_CLIENT, or the
// question would come back to it without end.
class AllItemsAccessible : public ControlAccessible {
public:
    using ControlAccessible::ControlAccessible;

    HRESULT get_accName(VARIANT child, BSTR* name) override {
        return IsSelf(child) ? AskClient(&IAccessible::get_accName, name) : ControlAccessible::get_accName(child, name);
    }
    HRESULT get_accValue(VARIANT child, BSTR* value) override {
        return IsSelf(child) ? AskClient(&IAccessible::get_accValue, value)
                             : ControlAccessible::get_accValue(child, value);
    }
    HRESULT get_accDescription(VARIANT child, BSTR* description) override {
        return IsSelf(child) ? AskClient(&IAccessible::get_accDescription, description)
                             : ControlAccessible::get_accDescription(child, description);
    }
    HRESULT get_accRole(VARIANT child, VARIANT* role) override {
        return IsSelf(child) ? AskClient(&IAccessible::get_accRole, role) : ControlAccessible::get_accRole(child, role);
    }
    HRESULT get_accState(VARIANT child, VARIANT* state) override {
        return IsSelf(child) ? AskClient(&IAccessible::get_accState, state)
                             : ControlAccessible::get_accState(child, state);
    }

private:
    // The question is a pointer to a method, so one function serves name, value, description, role
    // and state. If there is no client object, `answer` stays untouched and the error is passed
    // on.
    template <class Told>
    HRESULT AskClient(HRESULT (IAccessible::*question)(VARIANT, Told*), Told* answer) const {
        IAccessible* client = nullptr;
        HRESULT result = ::AccessibleObjectFromWindow(Window(), OBJID_CLIENT, &client);
        if (result == S_OK) {
            result = (client->*question)(ChildNumber(CHILDID_SELF), answer);
            client->Release();
        }
        return result;
    }
};

}  // namespace

// Gives nothing if the control has ended or the number lies beyond its items or cells. Callers
// must have an answer for that case.
std::optional<AccessibleItem> ControlAccessible::Describe(const VARIANT& child) const {
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    if (!items || !::IsWindow(Window())) {
        return std::nullopt;
    }
    // Child numbers start at 1, since 0 is the object itself. In the object of row 4, child 0 is
    // item 4 and child 2 is cell 1 of that row; in the control's object, child 2 is item 1.
    const int index = IsSelf(child) ? row_ : child.lVal - 1;
    if (IsRow() && !IsSelf(child)) {
        // The list may have become shorter since the row's object was made.
        const bool isThere = row_ < items->ItemCount() && index < items->CellCount();
        return isThere ? std::optional(items->DescribeCell(row_, index)) : std::nullopt;
    }
    return index >= 0 && index < items->ItemCount() ? std::optional(items->DescribeItem(index)) : std::nullopt;
}

// The parent of a row is the control. A new object is made for it, and its first reference goes to
// the caller.
HRESULT ControlAccessible::get_accParent(IDispatch** parent) {
    if (!IsRow()) {
        return WindowAccessible::get_accParent(parent);
    }
    *parent = new ControlAccessible(Window(), items_);
    return S_OK;
}

HRESULT ControlAccessible::get_accChildCount(LONG* count) {
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    *count = !items ? 0 : IsRow() ? items->CellCount() : items->ItemCount();
    return S_OK;
}

HRESULT ControlAccessible::get_accChild(VARIANT child, IDispatch** object) {
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    // Only rows with cells need objects of their own. For a plain item, null with S_FALSE tells
    // the client to ask this object with the child's number.
    const bool isRowOfCells = !IsRow() && !IsSelf(child) && items && items->CellCount() > 0;
    *object = isRowOfCells ? new ControlAccessible(Window(), items_, child.lVal - 1) : nullptr;
    return isRowOfCells ? S_OK : S_FALSE;
}

HRESULT ControlAccessible::get_accName(VARIANT child, BSTR* name) {
    const std::optional<AccessibleItem> item = Describe(child);
    return item ? Answer(name, item->name) : WindowAccessible::get_accName(child, name);
}

HRESULT ControlAccessible::get_accValue(VARIANT child, BSTR* value) {
    // An item without a value says so; the window's own value would be mistaken for the item's.
    if (IsRow() || !IsSelf(child)) {
        const std::optional<AccessibleItem> item = Describe(child);
        return Answer(value, item ? item->value : CString());
    }
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    // The control's own value comes first, and the window's serves if it is empty.
    const CString own = items ? items->DescribeItem(AccessibleItems::kSelf).value : CString();
    return own.IsEmpty() ? WindowAccessible::get_accValue(child, value) : Answer(value, own);
}

HRESULT ControlAccessible::get_accRole(VARIANT child, VARIANT* role) {
    const std::optional<AccessibleItem> item = Describe(child);
    if (!item) {
        const std::shared_ptr<AccessibleItems> items = items_.lock();
        // 0 leaves the role to the window's class.
        const LONG own = items && IsSelf(child) && !IsRow() ? items->SelfRole() : 0;
        if (own == 0) {
            return WindowAccessible::get_accRole(child, role);
        }
        *role = ChildNumber(own);
        return S_OK;
    }
    *role = ChildNumber(item->role);
    return S_OK;
}

HRESULT ControlAccessible::get_accState(VARIANT child, VARIANT* state) {
    // Items have no enabled state of their own: a disabled window makes them all unavailable.
    if (const std::optional<AccessibleItem> item = Describe(child)) {
        *state = ChildNumber(item->state | (::IsWindowEnabled(Window()) ? 0 : STATE_SYSTEM_UNAVAILABLE));
        return S_OK;
    }
    const HRESULT result = WindowAccessible::get_accState(child, state);
    if (const std::shared_ptr<AccessibleItems> items = items_.lock(); items && IsSelf(child) && !IsRow()) {
        // Added to what the window tells, so that its own states are kept.
        state->lVal |= items->DescribeItem(AccessibleItems::kSelf).state;
    }
    return result;
}

HRESULT ControlAccessible::get_accFocus(VARIANT* child) {
    const HRESULT result = WindowAccessible::get_accFocus(child);
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    // Item 4 becomes child 5. If no item has the keyboard, -1 becomes 0, which names the control
    // itself.
    if (result == S_OK && items && !IsRow()) {
        *child = ChildNumber(items->FocusedItem() + 1);
    }
    return result;
}

HRESULT ControlAccessible::get_accDefaultAction(VARIANT child, BSTR* action) {
    if (const std::optional<AccessibleItem> item = Describe(child)) {
        return Answer(action, item->action);
    }
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    return Answer(action, items ? items->DescribeItem(AccessibleItems::kSelf).action : CString());
}

HRESULT ControlAccessible::accSelect(LONG flags, VARIANT child) {
    // An item cannot take the keyboard by itself, so the window takes it first and the control
    // then moves to the item.
    const HRESULT result = WindowAccessible::accSelect(SELFLAG_TAKEFOCUS, ChildNumber(CHILDID_SELF));
    // For a cell this is its row, since focus goes by items.
    const int item = IsRow() ? row_ : child.lVal - 1;
    if (const std::shared_ptr<AccessibleItems> items = items_.lock(); items && flags && Describe(child)) {
        items->FocusItem(item);
        return S_OK;
    }
    return result;
}

HRESULT ControlAccessible::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    const std::optional<AccessibleItem> item = Describe(child);
    if (!item) {
        return WindowAccessible::accLocation(left, top, width, height, child);
    }
    // Items give their place in the client area, while screen readers expect the screen. With the
    // client area at (100, 100), a row from (0, 32) to (200, 48) is told as left 100, top 132,
    // width 200, height 16.
    RECT place = item->place;
    ::MapWindowPoints(Window(), nullptr, reinterpret_cast<POINT*>(&place), 2);
    *left = place.left;
    *top = place.top;
    *width = place.right - place.left;
    *height = place.bottom - place.top;
    return S_OK;
}

HRESULT ControlAccessible::accDoDefaultAction(VARIANT child) {
    // Holding this pointer keeps the control's object until the action returns, even if the action
    // closes the window.
    const std::shared_ptr<AccessibleItems> items = items_.lock();
    const int item = IsRow() ? row_ : child.lVal - 1;
    // The control itself has no description to be found but may still have an action, so it is let
    // through. A disabled control refuses, as it would refuse the mouse.
    if (!items || !::IsWindowEnabled(Window()) || (item != AccessibleItems::kSelf && !Describe(child))) {
        return DISP_E_MEMBERNOTFOUND;
    }
    // Only a child of a row is a cell; the row itself acts as an item.
    if (IsRow() && !IsSelf(child)) {
        items->ActOnCell(row_, child.lVal - 1);
    } else {
        items->ActOnItem(item);
    }
    return S_OK;
}

LRESULT AnswerWithItems(HWND window, std::weak_ptr<AccessibleItems> items) {
    return GiveOut(new ControlAccessible(window, std::move(items)));
}

LRESULT AnswerWithAllItems(HWND window, std::weak_ptr<AccessibleItems> items) {
    return GiveOut(new AllItemsAccessible(window, std::move(items)));
}

}  // namespace controls
