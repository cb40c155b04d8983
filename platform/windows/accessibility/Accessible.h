#pragma once

// How windows and the things inside them present themselves to screen readers and test programs.

#include "platform/base/variants/Result.h"
#include "platform/base/variants/Variant.h"

inline constexpr LONG CHILDID_SELF = 0;
inline constexpr LONG OBJID_WINDOW = 0;
inline constexpr LONG OBJID_MENU = -3;
inline constexpr LONG OBJID_CLIENT = -4;

inline constexpr LONG ROLE_SYSTEM_MENUBAR = 2;
inline constexpr LONG ROLE_SYSTEM_SCROLLBAR = 3;
inline constexpr LONG ROLE_SYSTEM_ALERT = 8;
inline constexpr LONG ROLE_SYSTEM_WINDOW = 9;
inline constexpr LONG ROLE_SYSTEM_CLIENT = 10;
inline constexpr LONG ROLE_SYSTEM_MENUPOPUP = 11;
inline constexpr LONG ROLE_SYSTEM_MENUITEM = 12;
inline constexpr LONG ROLE_SYSTEM_TOOLTIP = 13;
inline constexpr LONG ROLE_SYSTEM_PANE = 16;
inline constexpr LONG ROLE_SYSTEM_DIALOG = 18;
inline constexpr LONG ROLE_SYSTEM_GROUPING = 20;
inline constexpr LONG ROLE_SYSTEM_SEPARATOR = 21;
inline constexpr LONG ROLE_SYSTEM_TOOLBAR = 22;
inline constexpr LONG ROLE_SYSTEM_STATUSBAR = 23;
inline constexpr LONG ROLE_SYSTEM_TABLE = 24;
inline constexpr LONG ROLE_SYSTEM_COLUMNHEADER = 25;
inline constexpr LONG ROLE_SYSTEM_ROWHEADER = 26;
inline constexpr LONG ROLE_SYSTEM_ROW = 28;
inline constexpr LONG ROLE_SYSTEM_CELL = 29;
inline constexpr LONG ROLE_SYSTEM_LINK = 30;
inline constexpr LONG ROLE_SYSTEM_LIST = 33;
inline constexpr LONG ROLE_SYSTEM_LISTITEM = 34;
inline constexpr LONG ROLE_SYSTEM_OUTLINE = 35;
inline constexpr LONG ROLE_SYSTEM_OUTLINEITEM = 36;
inline constexpr LONG ROLE_SYSTEM_PAGETAB = 37;
inline constexpr LONG ROLE_SYSTEM_PROPERTYPAGE = 38;
inline constexpr LONG ROLE_SYSTEM_GRAPHIC = 40;
inline constexpr LONG ROLE_SYSTEM_STATICTEXT = 41;
inline constexpr LONG ROLE_SYSTEM_TEXT = 42;
inline constexpr LONG ROLE_SYSTEM_PUSHBUTTON = 43;
inline constexpr LONG ROLE_SYSTEM_CHECKBUTTON = 44;
inline constexpr LONG ROLE_SYSTEM_RADIOBUTTON = 45;
inline constexpr LONG ROLE_SYSTEM_COMBOBOX = 46;
inline constexpr LONG ROLE_SYSTEM_PROGRESSBAR = 48;
inline constexpr LONG ROLE_SYSTEM_SLIDER = 51;
inline constexpr LONG ROLE_SYSTEM_SPINBUTTON = 52;
inline constexpr LONG ROLE_SYSTEM_BUTTONDROPDOWN = 56;
inline constexpr LONG ROLE_SYSTEM_BUTTONMENU = 57;
inline constexpr LONG ROLE_SYSTEM_BUTTONDROPDOWNGRID = 58;
inline constexpr LONG ROLE_SYSTEM_PAGETABLIST = 60;
inline constexpr LONG ROLE_SYSTEM_SPLITBUTTON = 62;

inline constexpr LONG STATE_SYSTEM_NORMAL = 0;
inline constexpr LONG STATE_SYSTEM_UNAVAILABLE = 0x1;
inline constexpr LONG STATE_SYSTEM_SELECTED = 0x2;
inline constexpr LONG STATE_SYSTEM_FOCUSED = 0x4;
inline constexpr LONG STATE_SYSTEM_PRESSED = 0x8;
inline constexpr LONG STATE_SYSTEM_CHECKED = 0x10;
inline constexpr LONG STATE_SYSTEM_MIXED = 0x20;
inline constexpr LONG STATE_SYSTEM_READONLY = 0x40;
inline constexpr LONG STATE_SYSTEM_HOTTRACKED = 0x80;
inline constexpr LONG STATE_SYSTEM_DEFAULT = 0x100;
inline constexpr LONG STATE_SYSTEM_EXPANDED = 0x200;
inline constexpr LONG STATE_SYSTEM_COLLAPSED = 0x400;
inline constexpr LONG STATE_SYSTEM_INVISIBLE = 0x8000;
inline constexpr LONG STATE_SYSTEM_OFFSCREEN = 0x10000;
inline constexpr LONG STATE_SYSTEM_FOCUSABLE = 0x100000;
inline constexpr LONG STATE_SYSTEM_SELECTABLE = 0x200000;
inline constexpr LONG STATE_SYSTEM_MULTISELECTABLE = 0x1000000;
inline constexpr LONG STATE_SYSTEM_PROTECTED = 0x20000000;
inline constexpr LONG STATE_SYSTEM_HASPOPUP = 0x40000000;

inline constexpr LONG SELFLAG_TAKEFOCUS = 0x1;
inline constexpr LONG SELFLAG_TAKESELECTION = 0x2;
inline constexpr LONG SELFLAG_EXTENDSELECTION = 0x4;
inline constexpr LONG SELFLAG_ADDSELECTION = 0x8;
inline constexpr LONG SELFLAG_REMOVESELECTION = 0x10;

inline constexpr LONG NAVDIR_UP = 1;
inline constexpr LONG NAVDIR_DOWN = 2;
inline constexpr LONG NAVDIR_LEFT = 3;
inline constexpr LONG NAVDIR_RIGHT = 4;
inline constexpr LONG NAVDIR_NEXT = 5;
inline constexpr LONG NAVDIR_PREVIOUS = 6;
inline constexpr LONG NAVDIR_FIRSTCHILD = 7;
inline constexpr LONG NAVDIR_LASTCHILD = 8;

inline constexpr DWORD EVENT_SYSTEM_MENUSTART = 0x0004;
inline constexpr DWORD EVENT_SYSTEM_MENUEND = 0x0005;
inline constexpr DWORD EVENT_SYSTEM_MENUPOPUPSTART = 0x0006;
inline constexpr DWORD EVENT_SYSTEM_MENUPOPUPEND = 0x0007;
inline constexpr DWORD EVENT_OBJECT_SHOW = 0x8002;
inline constexpr DWORD EVENT_OBJECT_HIDE = 0x8003;
inline constexpr DWORD EVENT_OBJECT_FOCUS = 0x8005;
inline constexpr DWORD EVENT_OBJECT_SELECTION = 0x8006;
inline constexpr DWORD EVENT_OBJECT_STATECHANGE = 0x800A;
inline constexpr DWORD EVENT_OBJECT_NAMECHANGE = 0x800C;
inline constexpr DWORD EVENT_OBJECT_VALUECHANGE = 0x800E;
/// The caret or the selection of a text has moved.
inline constexpr DWORD EVENT_OBJECT_TEXTSELECTIONCHANGED = 0x8014;

/// One thing and its children, which are numbered from 1; `child` is a VT_I4, 0 for the thing itself. A child with
/// children of its own has an object, which get_accChild gives. Answers: S_OK, S_FALSE when there is nothing to say, or
/// an error. Texts and objects in answers belong to the caller.
struct IAccessible : IDispatch {
    virtual HRESULT get_accParent(IDispatch** parent) = 0;
    virtual HRESULT get_accChildCount(LONG* count) = 0;
    virtual HRESULT get_accChild(VARIANT child, IDispatch** object) = 0;
    virtual HRESULT get_accName(VARIANT child, BSTR* name) = 0;
    virtual HRESULT get_accValue(VARIANT child, BSTR* value) = 0;
    virtual HRESULT get_accDescription(VARIANT child, BSTR* description) = 0;
    virtual HRESULT get_accRole(VARIANT child, VARIANT* role) = 0;
    virtual HRESULT get_accState(VARIANT child, VARIANT* state) = 0;
    virtual HRESULT get_accHelp(VARIANT child, BSTR* help) = 0;
    virtual HRESULT get_accHelpTopic(BSTR* file, VARIANT child, LONG* topic) = 0;
    virtual HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) = 0;
    virtual HRESULT get_accFocus(VARIANT* child) = 0;
    virtual HRESULT get_accSelection(VARIANT* children) = 0;
    virtual HRESULT get_accDefaultAction(VARIANT child, BSTR* action) = 0;
    virtual HRESULT accSelect(LONG flags, VARIANT child) = 0;
    virtual HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) = 0;
    virtual HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) = 0;
    virtual HRESULT accHitTest(LONG left, LONG top, VARIANT* child) = 0;
    virtual HRESULT accDoDefaultAction(VARIANT child) = 0;
    virtual HRESULT put_accName(VARIANT child, BSTR name) = 0;
    virtual HRESULT put_accValue(VARIANT child, BSTR value) = 0;

protected:
    ~IAccessible() = default;
};

/// What the window answers to WM_GETOBJECT; for windows that do not, an object that tells what can be seen from
/// outside. With OBJID_WINDOW always that one.
HRESULT AccessibleObjectFromWindow(HWND window, LONG objectId, IAccessible** object);
/// Makes an object the answer of a WM_GETOBJECT handler. The handler keeps its own reference.
LRESULT LresultFromObject(IAccessible* object);
/// Tells listeners of a change; costs next to nothing while there are none. `childId` counts the children of the
/// window's object, or with a positive `objectId` those of its child of that number.
void NotifyWinEvent(DWORD event, HWND window, LONG objectId, LONG childId);
