/*
 * Describes windows and the items in them to the desktop side, which names each as a node: a
 * window and a path of child numbers. ServeAccessibility() registers one Source, which turns the
 * node into a live object for each question, by WM_GETOBJECT or else as a WindowAccessible, and
 * keeps nothing between calls. An object gets from a window's handler to the asker through
 * `handedOut`, which LresultFromObject() fills and AskWindow() empties. Requests that change
 * something are put off and run later from the message loop's side. Events go the other way:
 * NotifyWinEvent() turns its ids into such a node and reports it.
 */
#include "platform/windows/accessibility/AccessibleWindows.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/desktop/Accessibility.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/accessibility/ReaderRequests.h"
#include "platform/windows/accessibility/WindowAccessible.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/queue/RunLater.h"
#include "platform/windows/tree/WindowData.h"
#include "platform/windows/tree/WindowText.h"

namespace windows {

namespace {

using desktop::AccessibleFacts;
using desktop::AccessibleNode;

/// The last object that a handler gave out; its answer alone could be any number.
IAccessible* handedOut = nullptr;

// Lets a Reference own exactly one reference, which it gives back when it is reset or destroyed.
struct Releaser {
    void operator()(IAccessible* object) const { object->Release(); }
};
using Reference = std::unique_ptr<IAccessible, Releaser>;

/// What the window gives out for this id, if it does.
IAccessible* AskWindow(HWND window, LONG objectId) {
    // The message has to be answered before `handedOut` is read, because the handler fills it on
    // the way. The exchange passes the reference on to the caller, who must release it.
    return SendMessage(window, WM_GETOBJECT, 0, objectId) != 0 ? std::exchange(handedOut, nullptr) : nullptr;
}

/// What callers get.
Reference ClientObjectOf(HWND window) {
    // Stays null when the call fails, so a window that is gone gives an empty Reference.
    IAccessible* object = nullptr;
    AccessibleObjectFromWindow(window, OBJID_CLIENT, &object);
    return Reference(object);
}

// Asks for OBJID_ALLITEMS first; a window that gives nothing for it is taken by its client object.
Reference ObjectOf(HWND window) {
    IAccessible* const object = AskWindow(window, OBJID_ALLITEMS);
    return object ? Reference(object) : ClientObjectOf(window);
}

/// A node as its object knows it.
struct Target {
    // `child` is CHILDID_SELF while `object` is the node itself. Otherwise the node is a plain
    // child of `object`, known only by its number.
    Reference object;
    VARIANT child;

    explicit operator bool() const { return object != nullptr; }
    bool IsObject() const { return child.lVal == CHILDID_SELF; }
};

VARIANT ChildNumber(LONG number) {
    VARIANT child;
    child.vt = VT_I4;
    child.lVal = number;
    return child;
}

// Follows the path from the window's object downwards. For the path {3, 2} the third child must be
// an object, and its second child is the result: an object of its own, or the number 2 in the
// third child's object. The Target is empty when a number exceeds the count or the path goes on
// below a plain child.
Target Resolve(const AccessibleNode& node) {
    Target target{ObjectOf(node.window), ChildNumber(CHILDID_SELF)};
    for (const int number : node.item) {
        LONG count = 0;
        if (!target || !target.IsObject() || target.object->get_accChildCount(&count) != S_OK || number > count) {
            return {};
        }
        IDispatch* dispatch = nullptr;
        if (target.object->get_accChild(ChildNumber(number), &dispatch) == S_OK && dispatch) {
            // `child` stays CHILDID_SELF here, so the next number counts the children of the new
            // object. The reset releases the object one level up.
            target.object.reset(dynamic_cast<IAccessible*>(dispatch));
        } else {
            target.child = ChildNumber(number);
        }
    }
    return target;
}

// Empty for every answer but S_OK with a text. The length comes from the BSTR itself, so zeros
// inside the text are kept, and the BSTR is freed here because it belongs to the caller.
std::u16string Ask(const Target& target, HRESULT (IAccessible::*question)(VARIANT, BSTR*)) {
    BSTR text = nullptr;
    std::u16string answer;
    if (((*target.object).*question)(target.child, &text) == S_OK && text) {
        answer.assign(text, SysStringLen(text));
    }
    SysFreeString(text);
    return answer;
}

// 0 stands for no answer: for a failure, for S_FALSE, and for a role that is given as something
// other than a number.
LONG Ask(const Target& target, HRESULT (IAccessible::*question)(VARIANT, VARIANT*)) {
    VARIANT number;
    const HRESULT result = ((*target.object).*question)(target.child, &number);
    return result == S_OK && number.vt == VT_I4 ? number.lVal : 0;
}

/// An editor in a table or list has no label. It is called like the item that it stands on.
std::u16string NameOfItemUnder(HWND editor) {
    CRect place;
    GetWindowRect(editor, &place);
    const CPoint point = place.CenterPoint();
    Target target{ClientObjectOf(GetAncestor(editor, GA_PARENT)), ChildNumber(CHILDID_SELF)};
    bool isItem = false;
    VARIANT hit;
    // Each object that is hit is asked again at the same point, down to a plain child or an object
    // that names itself. If the first answer is already the container itself, `isItem` stays false
    // and there is no name.
    while (target && target.IsObject() && target.object->accHitTest(point.x, point.y, &hit) == S_OK &&
           (hit.vt == VT_DISPATCH || hit.lVal != CHILDID_SELF)) {
        isItem = true;
        if (hit.vt == VT_DISPATCH) {
            target.object.reset(dynamic_cast<IAccessible*>(hit.pdispVal));
        } else {
            target.child = hit;
        }
    }
    return isItem && target ? Ask(target, &IAccessible::get_accName) : std::u16string();
}

// The edit control's own messages.
constexpr UINT kGetSelection = 0x00B0;
constexpr UINT kSetSelection = 0x00B1;
constexpr UINT kReplaceSelection = 0x00C2;
constexpr UINT kPlaceOfLetter = 0x00D6;
constexpr UINT kLetterAtPlace = 0x00D7;
constexpr UINT kGetCaret = 0x1512;

// Known by its answer to WM_GETDLGCODE and not by its class. Items have no window to send edit
// messages to, so they never count.
bool IsEdit(const AccessibleNode& node) {
    return node.item.empty() && (SendMessage(node.window, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) != 0;
}

/// A password's letters are none of a screen reader's business, but how many there are is.
std::u16string MaskOf(HWND window) {
    // One circle for each unit of the text, so that positions in the mask are positions in the
    // password.
    return std::u16string(static_cast<std::size_t>(GetWindowTextLength(window)), u'\x25CF');
}

CSize LetterSize(HWND window, const std::u16string& letter) {
    const HDC context = GetDC(window);
    const auto font = reinterpret_cast<HFONT>(SendMessage(window, WM_GETFONT, 0, 0));
    // Without a font of its own the window is measured in the one that its context comes with. The
    // former font goes back in before the context is released.
    const HGDIOBJ former = font ? SelectObject(context, font) : nullptr;
    CSize size;
    GetTextExtentPoint32(context, letter.c_str(), static_cast<int>(letter.size()), &size);
    if (former) {
        SelectObject(context, former);
    }
    ReleaseDC(window, context);
    return size;
}

/// Items without a window of their own. A container that only lists its child windows has none.
int ItemCount(const Target& target) {
    LONG count = 0;
    if (!target || !target.IsObject() || target.object->get_accChildCount(&count) != S_OK || count == 0) {
        return 0;
    }
    IDispatch* first = nullptr;
    target.object->get_accChild(ChildNumber(1), &first);
    // Rows with cells are objects too, but of the same window.
    const auto* own = dynamic_cast<WindowAccessible*>(target.object.get());
    const auto* child = dynamic_cast<WindowAccessible*>(first);
    // The first child decides for all. If it stands for another window, the result is 0, because
    // VisibleChildren() finds those windows and they would be counted twice.
    const bool isWindow = child && !(own && own->Window() == child->Window());
    if (first) {
        first->Release();
    }
    return isWindow ? 0 : static_cast<int>(count);
}

/// An item that can be ticked says so by its action. One of a tree opens by that, and holds a check box, as cells do.
std::optional<AccessibleNode> TickOf(const AccessibleNode& node, const AccessibleFacts& facts) {
    if (node.item.empty()) {
        return std::nullopt;
    }
    if (facts.action == u"Check" || facts.action == u"Uncheck" || facts.action == u"Toggle") {
        return node;
    }
    // The box is looked for as the first child: for the item {4} that is {4, 1}. It counts only if
    // it is a check button and not invisible.
    AccessibleNode first = node;
    first.item.push_back(1);
    const bool mayHoldBox = facts.role == ROLE_SYSTEM_OUTLINEITEM || facts.role == ROLE_SYSTEM_CELL;
    const Target box = mayHoldBox ? Resolve(first) : Target();
    const bool isBox = box && Ask(box, &IAccessible::get_accRole) == ROLE_SYSTEM_CHECKBUTTON &&
                       !(Ask(box, &IAccessible::get_accState) & STATE_SYSTEM_INVISIBLE);
    return isBox ? std::optional(first) : std::nullopt;
}

/// 0 when none of them says what it is.
LONG RoleOfSiblings(AccessibleNode node) {
    // A reference into this function's own copy of the node: changing it in the loop turns `node`
    // into one sibling after the other. The path must not be empty.
    int& number = node.item.back();
    AccessibleNode parent = node;
    parent.item.pop_back();
    const int count = ItemCount(Resolve(parent));
    for (number = 1; number <= count; ++number) {
        const Target sibling = Resolve(node);
        if (const LONG role = sibling ? Ask(sibling, &IAccessible::get_accRole) : 0) {
            return role;
        }
    }
    return 0;
}

/// The desktop lists no popups among a program's windows: they are found with the window that they belong to.
bool IsPopup(const Window& window) {
    return window.top && window.top->options.kind == desktop::WindowKind::Popup && window.owner;
}

// Windows that follow a node's items in the order of its children: first the visible child
// windows, then the visible popups that it owns. An item has none.
std::vector<HWND> VisibleChildren(const AccessibleNode& node) {
    std::vector<HWND> children;
    HWND child = node.item.empty() ? GetWindow(node.window, GW_CHILD) : nullptr;
    for (; child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (GetWindowLong(child, GWL_STYLE) & WS_VISIBLE) {
            children.push_back(child);
        }
    }
    const Window* window = node.item.empty() ? Find(node.window) : nullptr;
    for (const Window* owned : window ? window->owned : std::vector<Window*>()) {
        if (IsPopup(*owned) && (owned->style & WS_VISIBLE)) {
            children.push_back(owned->handle);
        }
    }
    return children;
}

/// Runs the request later, unless the window takes no input by then. That is so behind a dialog that waits for its
/// answer, too.
void RunFor(HWND window, std::function<void()> request) {
    // Takes the handle and not the Window, which is looked up when the request's turn comes.
    RunLater([window, request = std::move(request)] {
        const Window* step = Find(window);
        // Stops at the first disabled window on the way up. A null `step` therefore means that
        // none of them is disabled.
        while (step && !(step->style & WS_DISABLED)) {
            step = step->parent;
        }
        if (!step) {
            NoteUser();
            request();
        }
    });
}

constexpr LPCTSTR kDescribedBy = u"DescribedBy";

std::u16string DescriptionOf(HWND window) {
    // The property holds the handle that DescribeWith() stored. The text is read at each call, so
    // it is the present one.
    const auto text = static_cast<HWND>(GetProp(window, kDescribedBy));
    return text ? std::u16string(TextOf(text).View()) : std::u16string();
}

// Nodes may outlive what they name, so questions about one that no longer resolves get an empty or
// neutral answer.
class Source : public desktop::AccessibleSource {
public:
    std::optional<AccessibleFacts> Facts(const AccessibleNode& node) override {
        const Target target = Resolve(node);
        if (!target) {
            return std::nullopt;
        }
        AccessibleFacts facts;
        facts.role = static_cast<int>(Ask(target, &IAccessible::get_accRole));
        facts.state = static_cast<DWORD>(Ask(target, &IAccessible::get_accState));
        facts.name = Ask(target, &IAccessible::get_accName);
        facts.value = Ask(target, &IAccessible::get_accValue);
        facts.description = Ask(target, &IAccessible::get_accDescription);
        if (facts.description.empty() && node.item.empty()) {
            facts.description = DescriptionOf(node.window);
        }
        if (facts.description.empty() && node.item.size() == 1) {
            CString more;
            // A window that has more to say about its item fills in `more`; otherwise it stays
            // empty, and so does the description. Only items directly below the window are asked
            // for.
            SendMessage(node.window, WM_DESCRIBEITEM, static_cast<WPARAM>(node.item[0]),
                        reinterpret_cast<LPARAM>(&more));
            facts.description = more.View();
        }
        // Of a label readers say the name alone. What has a value beside it is more, as a calendar and its entries are.
        if (facts.role == ROLE_SYSTEM_STATICTEXT && !facts.value.empty()) {
            facts.role = static_cast<int>(node.item.empty() ? ROLE_SYSTEM_PANE : ROLE_SYSTEM_LISTITEM);
            facts.description = facts.description.empty() ? facts.value : facts.description;
        }
        facts.shortcut = Ask(target, &IAccessible::get_accKeyboardShortcut);
        facts.action = Ask(target, &IAccessible::get_accDefaultAction);
        // Needs the role and the action from above.
        facts.tick = TickOf(node, facts);
        if (facts.tick && *facts.tick != node) {
            // Where the box is a child, the item itself takes over its tick: a selected item, 0x2,
            // with a checked box, 0x10, gets 0x12.
            facts.state |=
                static_cast<DWORD>(Ask(Resolve(*facts.tick), &IAccessible::get_accState)) & STATE_SYSTEM_CHECKED;
        }
        // Replaces whatever the object gave as its value. LetterPlace() takes its letters from
        // here too, so it measures circles and not the password.
        if ((facts.state & STATE_SYSTEM_PROTECTED) && IsEdit(node)) {
            facts.value = MaskOf(node.window);
        }
        if (facts.name.empty() && IsEdit(node)) {
            facts.name = NameOfItemUnder(node.window);
        }
        RECT& place = facts.place;
        // If accLocation() does not set them, the size stays 0 and the place is empty, which the
        // test further down looks for.
        LONG width = 0;
        LONG height = 0;
        target.object->accLocation(&place.left, &place.top, &width, &height, target.child);
        place.right = place.left + width;
        place.bottom = place.top + height;
        // Of an item that has no room, like a tab among many, some classes tell nothing.
        if (!node.item.empty() && facts.role == 0 && facts.name.empty() && IsRectEmpty(&place)) {
            facts.role = static_cast<int>(RoleOfSiblings(node));
            facts.state |= STATE_SYSTEM_INVISIBLE;
        }
        return facts;
    }

    // The focused node is in view even if it is marked as offscreen: 0x10004 is in view, 0x10000
    // is not. A node that is gone counts as invisible.
    bool IsInView(const AccessibleNode& node) override {
        const Target target = Resolve(node);
        const LONG state = target ? Ask(target, &IAccessible::get_accState) : STATE_SYSTEM_INVISIBLE;
        return (state & STATE_SYSTEM_FOCUSED) || !(state & (STATE_SYSTEM_OFFSCREEN | STATE_SYSTEM_INVISIBLE));
    }

    int ChildCount(const AccessibleNode& node) override {
        return ItemCount(Resolve(node)) + static_cast<int>(VisibleChildren(node).size());
    }

    // Has to keep the order that ChildCount() adds up, items before windows. With 3 items and 2
    // windows the indexes 0 to 2 give the items 1 to 3, 3 and 4 give the windows, and 5 gives
    // nothing.
    std::optional<AccessibleNode> Child(const AccessibleNode& node, int index) override {
        const int items = ItemCount(Resolve(node));
        if (index < items) {
            AccessibleNode child = node;
            child.item.push_back(index + 1);
            return child;
        }
        const std::vector<HWND> windows = VisibleChildren(node);
        const auto position = static_cast<std::size_t>(index - items);
        return position < windows.size() ? std::optional(AccessibleNode{windows[position], {}}) : std::nullopt;
    }

    std::optional<AccessibleNode> Parent(const AccessibleNode& node) override {
        if (!node.item.empty()) {
            AccessibleNode parent = node;
            parent.item.pop_back();
            return parent;
        }
        // The counterpart of VisibleChildren(), which lists a popup under its owner. Without this
        // the way up would not lead back to where the popup was found.
        if (const Window* window = Find(node.window); window && IsPopup(*window)) {
            return AccessibleNode{window->owner->handle, {}};
        }
        const HWND parent = GetAncestor(node.window, GA_PARENT);
        return parent && parent != GetDesktopWindow() ? std::optional(AccessibleNode{parent, {}}) : std::nullopt;
    }

    std::optional<AccessibleNode> Focused() override {
        const HWND window = GetFocus();
        if (!window) {
            return std::nullopt;
        }
        AccessibleNode node{window, {}};
        VARIANT child;
        // Only a child's number extends the path. If the answer is an object or the window itself,
        // the node stays the window.
        if (ObjectOf(window)->get_accFocus(&child) == S_OK && child.vt == VT_I4 && child.lVal != CHILDID_SELF) {
            node.item.push_back(child.lVal);
        }
        // Releases an object that may have come as the answer.
        VariantClear(&child);
        return node;
    }

    std::optional<desktop::AccessibleText> Text(const AccessibleNode& node) override {
        if (!IsEdit(node)) {
            return std::nullopt;
        }
        DWORD start = 0;
        DWORD end = 0;
        SendMessage(node.window, kGetSelection, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
        // The caret is asked for separately, as the start and end alone don't tell on which side
        // of the selection it is.
        const LRESULT caret = SendMessage(node.window, kGetCaret, 0, 0);
        return desktop::AccessibleText{static_cast<int>(caret), static_cast<int>(start), static_cast<int>(end)};
    }

    RECT LetterPlace(const AccessibleNode& node, int index) override {
        const std::optional<AccessibleFacts> facts = Facts(node);
        if (!facts || index < 0) {
            return {};
        }
        CPoint corner(SendMessage(node.window, kPlaceOfLetter, static_cast<WPARAM>(index), 0));
        ClientToScreen(node.window, &corner);
        // Substr() throws for a start behind the end, so the index is cut to the length: in a
        // value of 3 letters, index 5 becomes 3 and the letter is empty.
        const auto place = std::min(static_cast<std::size_t>(index), facts->value.size());
        return CRect(corner, LetterSize(node.window, facts->value.substr(place, 1)));
    }

    int LetterAt(const AccessibleNode& node, POINT point) override {
        ScreenToClient(node.window, &point);
        // The message takes client coordinates, x in the low word and y in the high one. Of the
        // answer only the low word is the letter's index.
        const LPARAM place = MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
        return LOWORD(static_cast<DWORD_PTR>(SendMessage(node.window, kLetterAtPlace, 0, place)));
    }

    void RequestAction(const AccessibleNode& node) override {
        // The node is resolved when the request runs, not now: the item may be gone by then, and
        // then nothing happens.
        RunFor(node.window, [node] {
            if (const Target target = Resolve(node)) {
                target.object->accDoDefaultAction(target.child);
            }
        });
    }

    void RequestFocus(const AccessibleNode& node) override {
        RunFor(node.window, [node] {
            const Target target = Resolve(node);
            // An object that can't take the focus for its item leaves it to the window.
            // WM_FOCUSITEM carries the first two numbers of the path: {4, 2} sends 4 and 2, {4}
            // sends 4 and 0.
            if (target && target.object->accSelect(SELFLAG_TAKEFOCUS, target.child) != S_OK && !node.item.empty()) {
                const int inner = node.item.size() > 1 ? node.item[1] : CHILDID_SELF;
                SendMessage(node.window, WM_FOCUSITEM, static_cast<WPARAM>(node.item[0]), inner);
            }
        });
    }

    void RequestValue(const AccessibleNode& node, std::u16string value) override {
        RunFor(node.window, [node, value = std::move(value)] {
            if (const Target target = Resolve(node)) {
                // The BSTR stays ours during the call and is freed after it.
                const BSTR text = SysAllocString(value.c_str());
                target.object->put_accValue(target.child, text);
                SysFreeString(text);
            }
        });
    }

    void RequestSelection(const AccessibleNode& node, int start, int end) override {
        // Only the window is needed, since the message goes to the edit control itself.
        RunFor(node.window, [window = node.window, start, end] {
            SendMessage(window, kSetSelection, static_cast<WPARAM>(start), end);
        });
    }

    void RequestReplacement(const AccessibleNode& node, int start, int end, std::u16string text) override {
        RunFor(node.window, [this, node, start, end, text = std::move(text)] {
            // Asked for again when the request runs, because the editor may have become read-only
            // or unavailable since.
            const std::optional<AccessibleFacts> facts = Facts(node);
            if (facts && !(facts->state & (STATE_SYSTEM_READONLY | STATE_SYSTEM_UNAVAILABLE))) {
                // The replacement works on the current selection, so the range must be selected
                // first. With `start` equal to `end` the text is inserted.
                SendMessage(node.window, kSetSelection, static_cast<WPARAM>(start), end);
                SendMessage(node.window, kReplaceSelection, TRUE, reinterpret_cast<LPARAM>(text.c_str()));
            }
        });
    }
};

}  // namespace

void ServeAccessibility() {
    // Static, because the pointer stays registered after this returns and put-off replacements
    // hold on to the Source as well.
    static Source source;
    desktop::SetAccessibleSource(&source);
}

void ForgetAccessibility(HWND window) {
    desktop::ForgetAccessible(window);
}

// Stores the handle and not the text, so later changes of that window's text show up in the
// description.
void DescribeWith(HWND window, HWND text) {
    SetProp(window, kDescribedBy, text);
}

}  // namespace windows

HRESULT AccessibleObjectFromWindow(HWND window, LONG objectId, IAccessible** object) {
    if (!object) {
        return E_INVALIDARG;
    }
    *object = nullptr;
    if (!IsWindow(window)) {
        return E_FAIL;
    }
    // For OBJID_WINDOW the window's handler is not asked, so the object made below is the answer.
    if (objectId != OBJID_WINDOW) {
        *object = windows::AskWindow(window, objectId);
    }
    if (!*object) {
        *object = new WindowAccessible(window);
    }
    return S_OK;
}

LRESULT LresultFromObject(IAccessible* object) {
    if (!object) {
        return 0;
    }
    // This reference is for whoever empties `handedOut`; the handler keeps its own. It is added
    // before the former object is released, which may be the same one.
    object->AddRef();
    // An object still here was handed out but never picked up, so its reference is given back.
    if (IAccessible* forgotten = std::exchange(windows::handedOut, object)) {
        forgotten->Release();
    }
    // Merely says that there is an object: AskWindow() tests for non-zero and takes the pointer
    // from `handedOut`.
    return TRUE;
}

// Builds the path that Resolve() follows. The object id 3 with child 2 gives {3, 2}, OBJID_CLIENT
// with child 2 gives {2}, and OBJID_CLIENT with CHILDID_SELF gives the window itself.
void NotifyWinEvent(DWORD event, HWND window, LONG objectId, LONG childId) {
    desktop::AccessibleNode node{window, {}};
    if (objectId > 0) {
        node.item.push_back(objectId);
    }
    if (childId != CHILDID_SELF) {
        node.item.push_back(childId);
    }
    desktop::ReportAccessibleEvent(node, event);
}
