#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/Types.h"

namespace desktop {

/// Something that screen readers and test programs can name: a window, or an item inside it that has no window of its
/// own. Items are numbered from 1 at each level; a grid's third cell in its second row is {grid, {2, 3}}.
struct AccessibleNode {
    HWND window = nullptr;
    std::vector<int> item;

    auto operator<=>(const AccessibleNode&) const = default;
};

/// Roles and states have the platform's ROLE_SYSTEM_ and STATE_SYSTEM_ numbers.
struct AccessibleFacts {
    int role = 0;
    DWORD state = 0;
    std::u16string name;
    std::u16string value;
    std::u16string description;
    std::u16string shortcut;
    std::u16string action;  ///< what the default action is called; empty when there is none
    /// What has the tick of an item that can be ticked: the item itself, or a check box in it.
    std::optional<AccessibleNode> tick;
    RECT place{};  ///< on the screen
};

/// Where the user is in a text that can be edited. Places count the text's units.
struct AccessibleText {
    int caret = 0;
    int selectionStart = 0;
    int selectionEnd = 0;  ///< the same: nothing is selected

    bool operator==(const AccessibleText&) const = default;
};

/// What the window layer answers for its windows. Questions come in the middle of the desktop's own work: they are
/// answered at once and change nothing. The requests are only noted, and carried out from the message loop.
class AccessibleSource {
public:
    virtual ~AccessibleSource() = default;

    /// None when the node is gone.
    virtual std::optional<AccessibleFacts> Facts(const AccessibleNode& node) = 0;
    /// Whether the user sees the item, or has the keyboard on it.
    virtual bool IsInView(const AccessibleNode& node) = 0;
    /// Items come before windows, so that an item's index is its number less one.
    virtual int ChildCount(const AccessibleNode& node) = 0;
    virtual std::optional<AccessibleNode> Child(const AccessibleNode& node, int index) = 0;
    virtual std::optional<AccessibleNode> Parent(const AccessibleNode& node) = 0;
    virtual std::optional<AccessibleNode> Focused() = 0;

    /// None for what is no such text.
    virtual std::optional<AccessibleText> Text(const AccessibleNode& node) = 0;
    /// On the screen.
    virtual RECT LetterPlace(const AccessibleNode& node, int index) = 0;
    virtual int LetterAt(const AccessibleNode& node, POINT point) = 0;

    virtual void RequestAction(const AccessibleNode& node) = 0;
    virtual void RequestFocus(const AccessibleNode& node) = 0;
    virtual void RequestValue(const AccessibleNode& node, std::u16string value) = 0;
    /// For a text: the caret goes to the selection's end.
    virtual void RequestSelection(const AccessibleNode& node, int start, int end) = 0;
    virtual void RequestReplacement(const AccessibleNode& node, int start, int end, std::u16string text) = 0;
};
void SetAccessibleSource(AccessibleSource* source);

/// Tells listeners what happened; `event` is one of the platform's EVENT_OBJECT_ numbers. Costs nothing while nobody
/// listens. When a great many items change their state at a time, listeners hear at once of those in view, and of any
/// other when they come to it.
void ReportAccessibleEvent(const AccessibleNode& node, DWORD event);
/// To be called for each window that ends.
void ForgetAccessible(HWND window);

}  // namespace desktop
