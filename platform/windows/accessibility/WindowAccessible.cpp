/*
 * Answers a screen reader's questions about a window from its class name, styles and text, read
 * afresh at the time of the call. Most answers start with a lookup of the class in the role table,
 * where null means a class that isn't listed. The table also decides whether the window's text
 * serves as its name or as its value; a window whose text isn't its name can take one from the
 * static text before it. The object itself keeps only the window handle and a reference count, and
 * strings go out through one helper that reports empty text as S_FALSE.
 */
#include "platform/windows/accessibility/WindowAccessible.h"

#include <algorithm>
#include <iterator>

#include "platform/base/Geometry.h"
#include "platform/base/text/Ampersands.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/tree/WindowText.h"

namespace {

/// What the standard classes are.
struct ClassRole {
    // Compared exactly, case included, with what GetClassName returns.
    const char16_t* name;
    LONG role;
    bool textIsValue;  ///< what it shows is its contents, not its name
};

constexpr ClassRole kClassRoles[] = {
    {u"#32768", ROLE_SYSTEM_MENUPOPUP, false},
    {u"#32770", ROLE_SYSTEM_DIALOG, false},
    {u"Button", ROLE_SYSTEM_PUSHBUTTON, false},
    {u"Static", ROLE_SYSTEM_STATICTEXT, false},
    {u"Edit", ROLE_SYSTEM_TEXT, true},
    {u"ComboBox", ROLE_SYSTEM_COMBOBOX, true},
    {u"ListBox", ROLE_SYSTEM_LIST, false},
    {u"ComboLBox", ROLE_SYSTEM_LIST, false},
    {u"ScrollBar", ROLE_SYSTEM_SCROLLBAR, false},
    {u"msctls_updown32", ROLE_SYSTEM_SPINBUTTON, false},
    {u"msctls_trackbar32", ROLE_SYSTEM_SLIDER, false},
    {u"msctls_progress32", ROLE_SYSTEM_PROGRESSBAR, false},
    {u"SysTabControl32", ROLE_SYSTEM_PAGETABLIST, false},
    {u"SysTreeView32", ROLE_SYSTEM_OUTLINE, false},
    {u"SysListView32", ROLE_SYSTEM_LIST, false},
    {u"SysHeader32", ROLE_SYSTEM_LIST, false},
    {u"tooltips_class32", ROLE_SYSTEM_TOOLTIP, false},
};

const ClassRole* RoleOf(HWND window) {
    // A longer class name is cut to 63 characters. That can't match by mistake, as the names in
    // the table are much shorter.
    constexpr int longest = 64;
    WCHAR name[longest];
    GetClassName(window, name, longest);
    const auto* found = std::ranges::find(kClassRoles, std::u16string_view(name), &ClassRole::name);
    // Points into the constant table, so callers may keep it. Null is a normal answer that they
    // must check for.
    return found != std::end(kClassRoles) ? found : nullptr;
}

/// Buttons of one class are many things.
LONG ButtonRole(HWND window) {
    // The low four bits of the style hold the kind and the others are masked off: 0x50010003 gives
    // 0x3, a check button.
    constexpr LONG kKindStyle = 0x000F;
    switch (GetWindowLong(window, GWL_STYLE) & kKindStyle) {
        case 0x2:
        case 0x3:
        case 0x5:
        case 0x6:
            return ROLE_SYSTEM_CHECKBUTTON;
        case 0x4:
        case 0x9:
            return ROLE_SYSTEM_RADIOBUTTON;
        case 0x7:
            return ROLE_SYSTEM_GROUPING;
        default:
            return ROLE_SYSTEM_PUSHBUTTON;
    }
}

bool IsButton(HWND window) {
    const ClassRole* kind = RoleOf(window);
    // Tests the role in the table, not the one from ButtonRole, so check boxes, radio buttons and
    // group boxes count as buttons here too.
    return kind && kind->role == ROLE_SYSTEM_PUSHBUTTON;
}

LONG CheckState(HWND window) {
    constexpr UINT kGetCheck = 0x00F0;  // the button's own message
    // Windows that aren't buttons don't get the message and add no state bit.
    const LRESULT check = IsButton(window) ? SendMessage(window, kGetCheck, 0, 0) : 0;
    return check == 1 ? STATE_SYSTEM_CHECKED : check == 2 ? STATE_SYSTEM_MIXED : 0;
}

/// Those of a label that wants that, and of what a field contains.
bool ShowsAmpersandsAsTheyStand(HWND window) {
    constexpr LONG kNoPrefixStyle = 0x0080;
    const ClassRole* kind = RoleOf(window);
    // A class that isn't in the table gets false: its "&" is taken as the mark of a mnemonic.
    return kind && (kind->textIsValue ||
                    (kind->role == ROLE_SYSTEM_STATICTEXT && (GetWindowLong(window, GWL_STYLE) & kNoPrefixStyle)));
}

/// As the user reads it.
CString LabelTextOf(HWND window) {
    return ShowsAmpersandsAsTheyStand(window) ? windows::TextOf(window) : WithoutMnemonics(windows::TextOf(window));
}

/// A caption shows its ampersands.
bool IsTitle(HWND window, const ClassRole* kind) {
    const LONG style = GetWindowLong(window, GWL_STYLE);
    // WS_CAPTION is two bits, one of which is WS_BORDER. A child that has just a border would pass
    // a test for non-zero, hence the comparison with the whole value.
    const bool hasCaption = !(style & WS_CHILD) || (style & WS_CAPTION) == WS_CAPTION;
    // Top-level windows of the other listed classes, such as menus and tooltips, have no caption,
    // so their text is treated as a label.
    return hasCaption && (!kind || kind->role == ROLE_SYSTEM_DIALOG);
}

CString KeyOf(HWND window) {
    const WCHAR letter = windows::MnemonicOf(window);
    return letter ? CString(u"Alt+") + letter : CString();
}

/// The text that stands before an input in its dialog. That of a combo box names the field in it, too.
HWND LabelOf(HWND window) {
    const HWND parent = GetAncestor(window, GA_PARENT);
    const ClassRole* kind = parent ? RoleOf(parent) : nullptr;
    const bool isInBox = kind && kind->role == ROLE_SYSTEM_COMBOBOX;
    // Only the window directly before counts: with anything else between the static text and the
    // input, there is no label. For the field inside a combo box the search starts at the box,
    // since the label is the box's sibling.
    const HWND before = GetWindow(isInBox ? parent : window, GW_HWNDPREV);
    kind = before ? RoleOf(before) : nullptr;
    return kind && kind->role == ROLE_SYSTEM_STATICTEXT ? before : nullptr;
}

bool IsEditWith(HWND window, LONG style) {
    const ClassRole* kind = RoleOf(window);
    // The low style bits have a different meaning in each class, so the class has to be checked
    // before the style says anything.
    return kind && kind->role == ROLE_SYSTEM_TEXT && (GetWindowLong(window, GWL_STYLE) & style);
}

HRESULT Answer(BSTR* target, const CString& text) {
    if (!target) {
        return E_INVALIDARG;
    }
    *target = text.IsEmpty() ? nullptr : SysAllocString(text);
    // Empty text gives a null string and S_FALSE, "nothing to tell", which is not an error.
    // Otherwise the caller owns the new string and frees it.
    return text.IsEmpty() ? S_FALSE : S_OK;
}

}  // namespace

namespace windows {

bool IsPassword(HWND window) {
    constexpr LONG kPasswordStyle = 0x0020;
    return IsEditWith(window, kPasswordStyle);
}

bool IsReadOnly(HWND window) {
    constexpr LONG kReadOnlyStyle = 0x0800;
    return IsEditWith(window, kReadOnlyStyle);
}

WCHAR MnemonicOf(HWND window) {
    // Without the check, a field that contains "R&D" would seem to have the key D. `::MnemonicOf`
    // is the one that takes text, not this function again.
    return ShowsAmpersandsAsTheyStand(window) ? u'\0' : ::MnemonicOf(windows::TextOf(window));
}

}  // namespace windows

using namespace windows;

VARIANT WindowAccessible::ChildNumber(LONG number) {
    // Serves for roles and state bits as well as child numbers, since all of them travel as VT_I4.
    VARIANT child;
    child.vt = VT_I4;
    child.lVal = number;
    return child;
}

ULONG WindowAccessible::Release() {
    // The count is copied because the member is gone once the object has deleted itself.
    const ULONG left = --references_;
    if (left == 0) {
        delete this;
    }
    return left;
}

HRESULT WindowAccessible::get_accParent(IDispatch** parent) {
    if (!parent) {
        return E_INVALIDARG;
    }
    // Starts as null so that the caller gets a defined pointer even when the call fails. On
    // success the reference passes to the caller.
    IAccessible* object = nullptr;
    const HRESULT result = AccessibleObjectFromWindow(GetAncestor(window_, GA_PARENT), OBJID_WINDOW, &object);
    *parent = object;
    return result;
}

HRESULT WindowAccessible::get_accChildCount(LONG* count) {
    if (!count) {
        return E_INVALIDARG;
    }
    *count = 0;
    return S_OK;
}

HRESULT WindowAccessible::get_accChild(VARIANT, IDispatch** object) {
    if (!object) {
        return E_INVALIDARG;
    }
    *object = nullptr;
    return S_FALSE;
}

HRESULT WindowAccessible::get_accName(VARIANT, BSTR* name) {
    const ClassRole* kind = RoleOf(window_);
    // A field's contents are left out here, as get_accValue tells them; the empty text then leads
    // on to the label.
    const CString text = IsTitle(window_, kind)      ? TextOf(window_)
                         : kind && kind->textIsValue ? CString()
                                                     : LabelTextOf(window_);
    // Unlisted classes and static texts stop at their own text, even when it is empty. Otherwise
    // an empty static text would take the name of the one before it.
    if (!kind || !text.IsEmpty() || kind->role == ROLE_SYSTEM_STATICTEXT) {
        return Answer(name, text);
    }
    const HWND label = LabelOf(window_);
    return Answer(name, label ? LabelTextOf(label) : CString());
}

HRESULT WindowAccessible::get_accValue(VARIANT, BSTR* value) {
    const ClassRole* kind = RoleOf(window_);
    // The contents of a password field stay untold: the answer is the same as for a window without
    // a value.
    const bool tells = kind && kind->textIsValue && !IsPassword(window_);
    return Answer(value, tells ? TextOf(window_) : CString());
}

HRESULT WindowAccessible::get_accDescription(VARIANT, BSTR* description) {
    return Answer(description, {});
}

HRESULT WindowAccessible::get_accRole(VARIANT, VARIANT* role) {
    if (!role) {
        return E_INVALIDARG;
    }
    const ClassRole* kind = RoleOf(window_);
    // Matters only for unlisted classes. Buttons are asked first, because the table knows just one
    // role for all their kinds.
    const bool isChild = (GetWindowLong(window_, GWL_STYLE) & WS_CHILD) != 0;
    *role = ChildNumber(IsButton(window_) ? ButtonRole(window_)
                        : kind            ? kind->role
                        : isChild         ? ROLE_SYSTEM_CLIENT
                                          : ROLE_SYSTEM_WINDOW);
    return S_OK;
}

HRESULT WindowAccessible::get_accState(VARIANT, VARIANT* state) {
    if (!state) {
        return E_INVALIDARG;
    }
    // Either focusable or unavailable is set, never both. The lines below only add bits.
    LONG bits = IsWindowEnabled(window_) ? STATE_SYSTEM_FOCUSABLE : STATE_SYSTEM_UNAVAILABLE;
    bits |= IsWindowVisible(window_) ? 0 : STATE_SYSTEM_INVISIBLE;
    bits |= GetFocus() == window_ ? STATE_SYSTEM_FOCUSED : 0;
    bits |= IsPassword(window_) ? STATE_SYSTEM_PROTECTED : 0;
    bits |= IsReadOnly(window_) ? STATE_SYSTEM_READONLY : 0;
    bits |= CheckState(window_);
    *state = ChildNumber(bits);
    return S_OK;
}

HRESULT WindowAccessible::get_accHelp(VARIANT, BSTR* help) {
    return Answer(help, {});
}

HRESULT WindowAccessible::get_accHelpTopic(BSTR* file, VARIANT, LONG*) {
    return Answer(file, {});
}

HRESULT WindowAccessible::get_accKeyboardShortcut(VARIANT, BSTR* shortcut) {
    const HWND label = LabelOf(window_);
    // A field's key is underlined in its label, so the label goes first; the window's own text
    // counts only when there is none.
    return Answer(shortcut, KeyOf(label ? label : window_));
}

HRESULT WindowAccessible::get_accFocus(VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    // Without the focus the answer is an empty VARIANT, not CHILDID_SELF, which would claim it.
    const bool focused = GetFocus() == window_;
    *child = focused ? ChildNumber(CHILDID_SELF) : VARIANT();
    return focused ? S_OK : S_FALSE;
}

HRESULT WindowAccessible::get_accSelection(VARIANT* children) {
    if (!children) {
        return E_INVALIDARG;
    }
    *children = {};
    return S_FALSE;
}

HRESULT WindowAccessible::get_accDefaultAction(VARIANT, BSTR* action) {
    return Answer(action, IsButton(window_) ? CString(u"Press") : CString());
}

HRESULT WindowAccessible::accSelect(LONG flags, VARIANT child) {
    // Other selection flags have no effect here, nor do numbers of children, as this class has
    // none.
    if (!(flags & SELFLAG_TAKEFOCUS) || !IsSelf(child)) {
        return S_FALSE;
    }
    SetFocus(window_);
    // SetFocus can fail, for instance on a disabled window, so success is what GetFocus says
    // afterwards.
    return GetFocus() == window_ ? S_OK : S_FALSE;
}

HRESULT WindowAccessible::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT) {
    if (!left || !top || !width || !height) {
        return E_INVALIDARG;
    }
    CRect place;
    // Screen coordinates. The interface wants width and height, not the right and bottom edges.
    GetWindowRect(window_, &place);
    *left = place.left;
    *top = place.top;
    *width = place.Width();
    *height = place.Height();
    return S_OK;
}

HRESULT WindowAccessible::accNavigate(LONG, VARIANT, VARIANT* end) {
    if (!end) {
        return E_INVALIDARG;
    }
    *end = {};
    return S_FALSE;
}

HRESULT WindowAccessible::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    // Zeroed, so that if GetWindowRect fails the rectangle is empty and nothing hits it.
    RECT place{};
    GetWindowRect(window_, &place);
    const bool hit = PtInRect(&place, {left, top});
    *child = hit ? ChildNumber(CHILDID_SELF) : VARIANT();
    return hit ? S_OK : S_FALSE;
}

HRESULT WindowAccessible::accDoDefaultAction(VARIANT) {
    if (!IsButton(window_)) {
        return DISP_E_MEMBERNOTFOUND;
    }
    constexpr UINT kClick = 0x00F5;  // the button's own message
    // SendMessage returns only when the click has been handled, so the caller waits for whatever
    // the button does.
    SendMessage(window_, kClick, 0, 0);
    return S_OK;
}

HRESULT WindowAccessible::put_accName(VARIANT, BSTR) {
    return S_FALSE;
}

HRESULT WindowAccessible::put_accValue(VARIANT, BSTR value) {
    const ClassRole* kind = RoleOf(window_);
    // Only edit fields and combo boxes take a value, and only while enabled; IsReadOnly speaks for
    // edit fields alone. A password field can be set, though get_accValue won't tell it.
    if (!kind || !kind->textIsValue || !IsWindowEnabled(window_) || IsReadOnly(window_)) {
        return S_FALSE;
    }
    return SetWindowText(window_, value) ? S_OK : S_FALSE;
}
