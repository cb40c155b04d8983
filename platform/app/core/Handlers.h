#pragma once

// The entries of message maps. Each names the method by its known name and the way its arguments are packed.

#include <type_traits>

#include "platform/app/core/CmdTarget.h"
#include "platform/app/core/Menu.h"
#include "platform/app/core/Wnd.h"

class CListBox;
class CScrollBar;

namespace handlers {

template <class Method>
struct MethodTraits;
template <class Class, class Result, class... Arguments>
struct MethodTraits<Result (Class::*)(Arguments...)> {
    using Object = Class;
};
template <class Class, class Result, class... Arguments>
struct MethodTraits<Result (Class::*)(Arguments...) const> {
    using Object = Class;
};

template <auto Method>
auto& ObjectOf(CCmdTarget& target) {
    return static_cast<typename MethodTraits<decltype(Method)>::Object&>(target);
}

template <class Result>
LRESULT ToResult(Result value) {
    if constexpr (std::is_pointer_v<Result>) {
        return reinterpret_cast<LRESULT>(value);
    } else {
        return static_cast<LRESULT>(value);
    }
}

/// `Unpack` calls the function it is given with the arguments of the method.
template <auto Method, auto Unpack>
BOOL OnMessage(CCmdTarget& target, const HandlerCall& call, LRESULT& result) {
    auto& object = ObjectOf<Method>(target);
    const auto method = [&object](auto... arguments) { return (object.*Method)(arguments...); };
    if constexpr (std::is_void_v<decltype(Unpack(method, call))>) {
        Unpack(method, call);
        result = 0;
    } else {
        result = ToResult(Unpack(method, call));
    }
    return TRUE;
}

// ---- commands and notifications: the method's arguments say what it wants ----

/// A method that answers BOOL decides whether the search ends with it; any other one ends it.
template <class Call>
BOOL Ends(Call call) {
    if constexpr (std::is_same_v<decltype(call()), BOOL>) {
        return call();
    } else {
        call();
        return TRUE;
    }
}

template <class Object, class Class, class Result>
BOOL Deliver(Object& object, Result (Class::*method)(), const HandlerCall&) {
    return Ends([&] { return (object.*method)(); });
}
template <class Object, class Class, class Result>
BOOL Deliver(Object& object, Result (Class::*method)(UINT), const HandlerCall& call) {
    return Ends([&] { return (object.*method)(call.id); });
}
template <class Object, class Class, class Result>
BOOL Deliver(Object& object, Result (Class::*method)(NMHDR*, LRESULT*), const HandlerCall& call) {
    const auto& notice = *static_cast<AFX_NOTIFY*>(call.extra);
    return Ends([&] { return (object.*method)(notice.pNMHDR, notice.pResult); });
}
template <class Object, class Class, class Result>
BOOL Deliver(Object& object, Result (Class::*method)(UINT, NMHDR*, LRESULT*), const HandlerCall& call) {
    const auto& notice = *static_cast<AFX_NOTIFY*>(call.extra);
    return Ends([&] { return (object.*method)(call.id, notice.pNMHDR, notice.pResult); });
}

template <auto Method>
BOOL OnCommand(CCmdTarget& target, const HandlerCall& call, LRESULT&) {
    return Deliver(ObjectOf<Method>(target), Method, call);
}

template <auto Method>
BOOL OnUpdate(CCmdTarget& target, const HandlerCall& call, LRESULT&) {
    auto* const ui = static_cast<CCmdUI*>(call.extra);
    ui->m_bContinueRouting = FALSE;
    (ObjectOf<Method>(target).*Method)(ui);
    return !ui->m_bContinueRouting;
}

// ---- how window messages are packed ----

template <class Pointer>
Pointer As(LPARAM value) {
    return reinterpret_cast<Pointer>(value);
}
template <class Pointer>
Pointer As(WPARAM value) {
    return reinterpret_cast<Pointer>(value);
}
inline CPoint PointOf(LPARAM value) {
    return {GET_X_LPARAM(value), GET_Y_LPARAM(value)};
}

inline constexpr auto kNothing = [](auto method, const HandlerCall&) { return method(); };
inline constexpr auto kRaw = [](auto method, const HandlerCall& call) { return method(call.wParam, call.lParam); };
inline constexpr auto kNumber = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(call.wParam));
};
inline constexpr auto kFlag = [](auto method, const HandlerCall& call) {
    return method(static_cast<BOOL>(call.wParam));
};
inline constexpr auto kNumberAndPoint = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(call.wParam), PointOf(call.lParam));
};
inline constexpr auto kPoint = [](auto method, const HandlerCall& call) { return method(PointOf(call.lParam)); };
inline constexpr auto kWindow = [](auto method, const HandlerCall& call) {
    return method(CWnd::FromHandle(As<HWND>(call.wParam)));
};
inline constexpr auto kContext = [](auto method, const HandlerCall& call) {
    return method(CDC::FromHandle(As<HDC>(call.wParam)));
};
inline constexpr auto kKey = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(call.wParam), static_cast<UINT>(LOWORD(static_cast<DWORD_PTR>(call.lParam))),
                  static_cast<UINT>(HIWORD(static_cast<DWORD_PTR>(call.lParam))));
};
template <class Record>
inline constexpr auto kRecord = [](auto method, const HandlerCall& call) { return method(As<Record>(call.lParam)); };
template <class Number, class Record>
inline constexpr auto kNumberAndRecord = [](auto method, const HandlerCall& call) {
    return method(static_cast<Number>(call.wParam), As<Record>(call.lParam));
};

inline constexpr auto kSize = [](auto method, const HandlerCall& call) {
    const auto size = static_cast<DWORD_PTR>(call.lParam);
    return method(static_cast<UINT>(call.wParam), int{LOWORD(size)}, int{HIWORD(size)});
};
inline constexpr auto kMove = [](auto method, const HandlerCall& call) {
    return method(GET_X_LPARAM(call.lParam), GET_Y_LPARAM(call.lParam));
};
inline constexpr auto kActivate = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), CWnd::FromHandle(As<HWND>(call.lParam)),
                  static_cast<BOOL>(HIWORD(call.wParam)));
};
inline constexpr auto kShow = [](auto method, const HandlerCall& call) {
    return method(static_cast<BOOL>(call.wParam), static_cast<UINT>(call.lParam));
};
inline constexpr auto kHit = [](auto method, const HandlerCall& call) {
    const auto hit = static_cast<DWORD_PTR>(call.lParam);
    return method(CWnd::FromHandle(As<HWND>(call.wParam)), static_cast<UINT>(static_cast<SHORT>(LOWORD(hit))),
                  static_cast<UINT>(HIWORD(hit)));
};
inline constexpr auto kWindowAndPoint = [](auto method, const HandlerCall& call) {
    return method(CWnd::FromHandle(As<HWND>(call.wParam)), PointOf(call.lParam));
};
inline constexpr auto kWheel = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), static_cast<SHORT>(HIWORD(call.wParam)),
                  PointOf(call.lParam));
};
inline constexpr auto kSystemCommand = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(call.wParam), call.lParam);
};
/// The position is that of the thumb, also beyond 16 bits.
UINT ScrollPositionOf(const HandlerCall& call);
inline constexpr auto kScrollCode = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), ScrollPositionOf(call));
};
/// The bar is null for the window's own scroll bars.
inline constexpr auto kScroll = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), ScrollPositionOf(call),
                  CWnd::FromHandleAs<CScrollBar>(As<HWND>(call.lParam)));
};
inline constexpr auto kMenu = [](auto method, const HandlerCall& call) {
    return method(CMenu::FromHandle(As<HMENU>(call.wParam)));
};
inline constexpr auto kMenuPopup = [](auto method, const HandlerCall& call) {
    const auto place = static_cast<DWORD_PTR>(call.lParam);
    return method(CMenu::FromHandle(As<HMENU>(call.wParam)), static_cast<UINT>(LOWORD(place)),
                  static_cast<BOOL>(HIWORD(place)));
};
inline constexpr auto kMenuSelect = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), static_cast<UINT>(HIWORD(call.wParam)),
                  As<HMENU>(call.lParam));
};
inline constexpr auto kMenuKey = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), static_cast<UINT>(HIWORD(call.wParam)),
                  CMenu::FromHandle(As<HMENU>(call.lParam)));
};
inline constexpr auto kItemKey = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(LOWORD(call.wParam)), CWnd::FromHandleAs<CListBox>(As<HWND>(call.lParam)),
                  static_cast<UINT>(HIWORD(call.wParam)));
};
inline constexpr auto kControlColor = [](auto method, const HandlerCall& call) {
    return method(CDC::FromHandle(As<HDC>(call.wParam)), CWnd::FromHandle(As<HWND>(call.lParam)),
                  call.message - WM_CTLCOLORMSGBOX);
};
inline constexpr auto kOwnColor = [](auto method, const HandlerCall& call) {
    return method(CDC::FromHandle(As<HDC>(call.wParam)), call.message - WM_CTLCOLORMSGBOX);
};
inline constexpr auto kMdiActivate = [](auto method, const HandlerCall& call) {
    const HWND activated = As<HWND>(call.lParam);
    return method(BOOL{activated == CWnd::GetCurrentMessage()->hwnd}, CWnd::FromHandle(activated),
                  CWnd::FromHandle(As<HWND>(call.wParam)));
};
inline constexpr auto kCapture = [](auto method, const HandlerCall& call) {
    return method(CWnd::FromHandle(As<HWND>(call.lParam)));
};
inline constexpr auto kIdle = [](auto method, const HandlerCall& call) {
    return method(static_cast<UINT>(call.wParam), CWnd::FromHandle(As<HWND>(call.lParam)));
};

}  // namespace handlers

#define ZEDADUVO_ON_WM(message, method, ...) \
    { message, 0, 0, 0, nullptr, &handlers::OnMessage<&ThisClass::method, handlers::__VA_ARGS__> }

#define ON_WM_CREATE() ZEDADUVO_ON_WM(WM_CREATE, OnCreate, kRecord<LPCREATESTRUCT>),
#define ON_WM_NCCREATE() ZEDADUVO_ON_WM(WM_NCCREATE, OnNcCreate, kRecord<LPCREATESTRUCT>),
#define ON_WM_DESTROY() ZEDADUVO_ON_WM(WM_DESTROY, OnDestroy, kNothing),
#define ON_WM_NCDESTROY() ZEDADUVO_ON_WM(WM_NCDESTROY, OnNcDestroy, kNothing),
#define ON_WM_CLOSE() ZEDADUVO_ON_WM(WM_CLOSE, OnClose, kNothing),
#define ON_WM_QUERYENDSESSION() ZEDADUVO_ON_WM(WM_QUERYENDSESSION, OnQueryEndSession, kNothing),
#define ON_WM_ENDSESSION() ZEDADUVO_ON_WM(WM_ENDSESSION, OnEndSession, kFlag),

#define ON_WM_SIZE() ZEDADUVO_ON_WM(WM_SIZE, OnSize, kSize),
#define ON_WM_MOVE() ZEDADUVO_ON_WM(WM_MOVE, OnMove, kMove),
#define ON_WM_SIZING() ZEDADUVO_ON_WM(WM_SIZING, OnSizing, kNumberAndRecord<UINT, RECT*>),
#define ON_WM_MOVING() ZEDADUVO_ON_WM(WM_MOVING, OnMoving, kNumberAndRecord<UINT, RECT*>),
#define ON_WM_ENTERSIZEMOVE() ZEDADUVO_ON_WM(WM_ENTERSIZEMOVE, OnEnterSizeMove, kNothing),
#define ON_WM_EXITSIZEMOVE() ZEDADUVO_ON_WM(WM_EXITSIZEMOVE, OnExitSizeMove, kNothing),
#define ON_WM_GETMINMAXINFO() ZEDADUVO_ON_WM(WM_GETMINMAXINFO, OnGetMinMaxInfo, kRecord<LPMINMAXINFO>),
#define ON_WM_WINDOWPOSCHANGING() ZEDADUVO_ON_WM(WM_WINDOWPOSCHANGING, OnWindowPosChanging, kRecord<LPWINDOWPOS>),
#define ON_WM_WINDOWPOSCHANGED() ZEDADUVO_ON_WM(WM_WINDOWPOSCHANGED, OnWindowPosChanged, kRecord<LPWINDOWPOS>),
#define ON_WM_STYLECHANGING() ZEDADUVO_ON_WM(WM_STYLECHANGING, OnStyleChanging, kNumberAndRecord<int, LPSTYLESTRUCT>),
#define ON_WM_STYLECHANGED() ZEDADUVO_ON_WM(WM_STYLECHANGED, OnStyleChanged, kNumberAndRecord<int, LPSTYLESTRUCT>),
#define ON_WM_SHOWWINDOW() ZEDADUVO_ON_WM(WM_SHOWWINDOW, OnShowWindow, kShow),

#define ON_WM_ACTIVATE() ZEDADUVO_ON_WM(WM_ACTIVATE, OnActivate, kActivate),
#define ON_WM_ACTIVATEAPP() ZEDADUVO_ON_WM(WM_ACTIVATEAPP, OnActivateApp, kShow),
#define ON_WM_NCACTIVATE() ZEDADUVO_ON_WM(WM_NCACTIVATE, OnNcActivate, kFlag),
#define ON_WM_MOUSEACTIVATE() ZEDADUVO_ON_WM(WM_MOUSEACTIVATE, OnMouseActivate, kHit),
#define ON_WM_MDIACTIVATE() ZEDADUVO_ON_WM(WM_MDIACTIVATE, OnMDIActivate, kMdiActivate),
#define ON_WM_CHILDACTIVATE() ZEDADUVO_ON_WM(WM_CHILDACTIVATE, OnChildActivate, kNothing),
#define ON_WM_SETFOCUS() ZEDADUVO_ON_WM(WM_SETFOCUS, OnSetFocus, kWindow),
#define ON_WM_KILLFOCUS() ZEDADUVO_ON_WM(WM_KILLFOCUS, OnKillFocus, kWindow),
#define ON_WM_ENABLE() ZEDADUVO_ON_WM(WM_ENABLE, OnEnable, kFlag),
#define ON_WM_CANCELMODE() ZEDADUVO_ON_WM(WM_CANCELMODE, OnCancelMode, kNothing),
#define ON_WM_CAPTURECHANGED() ZEDADUVO_ON_WM(WM_CAPTURECHANGED, OnCaptureChanged, kCapture),
#define ON_WM_SETCURSOR() ZEDADUVO_ON_WM(WM_SETCURSOR, OnSetCursor, kHit),
#define ON_WM_GETDLGCODE() ZEDADUVO_ON_WM(WM_GETDLGCODE, OnGetDlgCode, kNothing),

#define ON_WM_PAINT() ZEDADUVO_ON_WM(WM_PAINT, OnPaint, kNothing),
#define ON_WM_ERASEBKGND() ZEDADUVO_ON_WM(WM_ERASEBKGND, OnEraseBkgnd, kContext),
#define ON_WM_CTLCOLOR() ZEDADUVO_ON_WM(WM_CTLCOLOR, OnCtlColor, kControlColor),
#define ON_WM_NCPAINT() ZEDADUVO_ON_WM(WM_NCPAINT, OnNcPaint, kNothing),
#define ON_WM_NCCALCSIZE() ZEDADUVO_ON_WM(WM_NCCALCSIZE, OnNcCalcSize, kNumberAndRecord<BOOL, LPNCCALCSIZE_PARAMS>),
#define ON_WM_NCHITTEST() ZEDADUVO_ON_WM(WM_NCHITTEST, OnNcHitTest, kPoint),
#define ON_WM_DRAWITEM() ZEDADUVO_ON_WM(WM_DRAWITEM, OnDrawItem, kNumberAndRecord<int, LPDRAWITEMSTRUCT>),
#define ON_WM_MEASUREITEM() ZEDADUVO_ON_WM(WM_MEASUREITEM, OnMeasureItem, kNumberAndRecord<int, LPMEASUREITEMSTRUCT>),
#define ON_WM_DELETEITEM() ZEDADUVO_ON_WM(WM_DELETEITEM, OnDeleteItem, kNumberAndRecord<int, LPDELETEITEMSTRUCT>),
#define ON_WM_COMPAREITEM() ZEDADUVO_ON_WM(WM_COMPAREITEM, OnCompareItem, kNumberAndRecord<int, LPCOMPAREITEMSTRUCT>),
#define ON_WM_SYSCOLORCHANGE() ZEDADUVO_ON_WM(WM_SYSCOLORCHANGE, OnSysColorChange, kNothing),
#define ON_WM_SETTINGCHANGE() ZEDADUVO_ON_WM(WM_SETTINGCHANGE, OnSettingChange, kNumberAndRecord<UINT, LPCTSTR>),
#define ON_WM_TIMECHANGE() ZEDADUVO_ON_WM(WM_TIMECHANGE, OnTimeChange, kNothing),
#define ON_WM_DISPLAYCHANGE() ZEDADUVO_ON_WM(WM_DISPLAYCHANGE, OnDisplayChange, kSize),
#define ON_WM_QUERYNEWPALETTE() ZEDADUVO_ON_WM(WM_QUERYNEWPALETTE, OnQueryNewPalette, kNothing),
#define ON_WM_PALETTECHANGED() ZEDADUVO_ON_WM(WM_PALETTECHANGED, OnPaletteChanged, kWindow),
#define ON_WM_POWERBROADCAST() ZEDADUVO_ON_WM(WM_POWERBROADCAST, OnPowerBroadcast, kShow),

#define ON_WM_KEYDOWN() ZEDADUVO_ON_WM(WM_KEYDOWN, OnKeyDown, kKey),
#define ON_WM_KEYUP() ZEDADUVO_ON_WM(WM_KEYUP, OnKeyUp, kKey),
#define ON_WM_CHAR() ZEDADUVO_ON_WM(WM_CHAR, OnChar, kKey),
#define ON_WM_SYSKEYDOWN() ZEDADUVO_ON_WM(WM_SYSKEYDOWN, OnSysKeyDown, kKey),
#define ON_WM_SYSKEYUP() ZEDADUVO_ON_WM(WM_SYSKEYUP, OnSysKeyUp, kKey),
#define ON_WM_SYSCHAR() ZEDADUVO_ON_WM(WM_SYSCHAR, OnSysChar, kKey),
#define ON_WM_VKEYTOITEM() ZEDADUVO_ON_WM(WM_VKEYTOITEM, OnVKeyToItem, kItemKey),
#define ON_WM_CHARTOITEM() ZEDADUVO_ON_WM(WM_CHARTOITEM, OnCharToItem, kItemKey),

#define ON_WM_MOUSEMOVE() ZEDADUVO_ON_WM(WM_MOUSEMOVE, OnMouseMove, kNumberAndPoint),
#define ON_WM_MOUSELEAVE() ZEDADUVO_ON_WM(WM_MOUSELEAVE, OnMouseLeave, kNothing),
#define ON_WM_MOUSEWHEEL() ZEDADUVO_ON_WM(WM_MOUSEWHEEL, OnMouseWheel, kWheel),
#define ON_WM_LBUTTONDOWN() ZEDADUVO_ON_WM(WM_LBUTTONDOWN, OnLButtonDown, kNumberAndPoint),
#define ON_WM_LBUTTONUP() ZEDADUVO_ON_WM(WM_LBUTTONUP, OnLButtonUp, kNumberAndPoint),
#define ON_WM_LBUTTONDBLCLK() ZEDADUVO_ON_WM(WM_LBUTTONDBLCLK, OnLButtonDblClk, kNumberAndPoint),
#define ON_WM_RBUTTONDOWN() ZEDADUVO_ON_WM(WM_RBUTTONDOWN, OnRButtonDown, kNumberAndPoint),
#define ON_WM_RBUTTONUP() ZEDADUVO_ON_WM(WM_RBUTTONUP, OnRButtonUp, kNumberAndPoint),
#define ON_WM_RBUTTONDBLCLK() ZEDADUVO_ON_WM(WM_RBUTTONDBLCLK, OnRButtonDblClk, kNumberAndPoint),
#define ON_WM_MBUTTONDOWN() ZEDADUVO_ON_WM(WM_MBUTTONDOWN, OnMButtonDown, kNumberAndPoint),
#define ON_WM_MBUTTONUP() ZEDADUVO_ON_WM(WM_MBUTTONUP, OnMButtonUp, kNumberAndPoint),
#define ON_WM_MBUTTONDBLCLK() ZEDADUVO_ON_WM(WM_MBUTTONDBLCLK, OnMButtonDblClk, kNumberAndPoint),
#define ON_WM_MOUSEHWHEEL() ZEDADUVO_ON_WM(WM_MOUSEHWHEEL, OnMouseHWheel, kWheel),
#define ON_WM_NCMOUSEMOVE() ZEDADUVO_ON_WM(WM_NCMOUSEMOVE, OnNcMouseMove, kNumberAndPoint),
#define ON_WM_NCMOUSELEAVE() ZEDADUVO_ON_WM(WM_NCMOUSELEAVE, OnNcMouseLeave, kNothing),
#define ON_WM_NCLBUTTONDOWN() ZEDADUVO_ON_WM(WM_NCLBUTTONDOWN, OnNcLButtonDown, kNumberAndPoint),
#define ON_WM_NCLBUTTONUP() ZEDADUVO_ON_WM(WM_NCLBUTTONUP, OnNcLButtonUp, kNumberAndPoint),
#define ON_WM_NCLBUTTONDBLCLK() ZEDADUVO_ON_WM(WM_NCLBUTTONDBLCLK, OnNcLButtonDblClk, kNumberAndPoint),
#define ON_WM_NCRBUTTONDOWN() ZEDADUVO_ON_WM(WM_NCRBUTTONDOWN, OnNcRButtonDown, kNumberAndPoint),
#define ON_WM_NCRBUTTONUP() ZEDADUVO_ON_WM(WM_NCRBUTTONUP, OnNcRButtonUp, kNumberAndPoint),
#define ON_WM_NCMBUTTONDOWN() ZEDADUVO_ON_WM(WM_NCMBUTTONDOWN, OnNcMButtonDown, kNumberAndPoint),
#define ON_WM_NCMBUTTONUP() ZEDADUVO_ON_WM(WM_NCMBUTTONUP, OnNcMButtonUp, kNumberAndPoint),
#define ON_WM_CONTEXTMENU() ZEDADUVO_ON_WM(WM_CONTEXTMENU, OnContextMenu, kWindowAndPoint),
#define ON_WM_HELPINFO() ZEDADUVO_ON_WM(WM_HELP, OnHelpInfo, kRecord<LPHELPINFO>),

#define ON_WM_TIMER() ZEDADUVO_ON_WM(WM_TIMER, OnTimer, kNumber),
#define ON_WM_HSCROLL() ZEDADUVO_ON_WM(WM_HSCROLL, OnHScroll, kScroll),
#define ON_WM_VSCROLL() ZEDADUVO_ON_WM(WM_VSCROLL, OnVScroll, kScroll),
#define ON_WM_SYSCOMMAND() ZEDADUVO_ON_WM(WM_SYSCOMMAND, OnSysCommand, kSystemCommand),
#define ON_WM_PARENTNOTIFY() ZEDADUVO_ON_WM(WM_PARENTNOTIFY, OnParentNotify, kSystemCommand),
#define ON_WM_INITMENU() ZEDADUVO_ON_WM(WM_INITMENU, OnInitMenu, kMenu),
#define ON_WM_INITMENUPOPUP() ZEDADUVO_ON_WM(WM_INITMENUPOPUP, OnInitMenuPopup, kMenuPopup),
#define ON_WM_MENUSELECT() ZEDADUVO_ON_WM(WM_MENUSELECT, OnMenuSelect, kMenuSelect),
#define ON_WM_MENUCHAR() ZEDADUVO_ON_WM(WM_MENUCHAR, OnMenuChar, kMenuKey),
#define ON_WM_ENTERMENULOOP() ZEDADUVO_ON_WM(WM_ENTERMENULOOP, OnEnterMenuLoop, kFlag),
#define ON_WM_EXITMENULOOP() ZEDADUVO_ON_WM(WM_EXITMENULOOP, OnExitMenuLoop, kFlag),
#define ON_WM_ENTERIDLE() ZEDADUVO_ON_WM(WM_ENTERIDLE, OnEnterIdle, kIdle),

// Messages that a control gets back from its parent.
#define ON_WM_CTLCOLOR_REFLECT() ZEDADUVO_ON_WM(WM_REFLECT_BASE + WM_CTLCOLOR, CtlColor, kOwnColor),
#define ON_WM_HSCROLL_REFLECT() ZEDADUVO_ON_WM(WM_REFLECT_BASE + WM_HSCROLL, HScroll, kScrollCode),
#define ON_WM_VSCROLL_REFLECT() ZEDADUVO_ON_WM(WM_REFLECT_BASE + WM_VSCROLL, VScroll, kScrollCode),

#define ON_MESSAGE(message, method) ZEDADUVO_ON_WM(message, method, kRaw),
#define ON_REGISTERED_MESSAGE(variable, method) \
    {0xC000, 0, 0, 0, &variable, &handlers::OnMessage<&ThisClass::method, handlers::kRaw>},

#define ZEDADUVO_ON_COMMAND(message, code, first, last, method) \
    {message,                                                   \
     static_cast<SHORT>(code),                                  \
     static_cast<UINT>(first),                                  \
     static_cast<UINT>(last),                                   \
     nullptr,                                                   \
     &handlers::OnCommand<&ThisClass::method>},

#define ON_COMMAND(id, method) ZEDADUVO_ON_COMMAND(WM_COMMAND, CN_COMMAND, id, id, method)
#define ON_COMMAND_EX(id, method) ZEDADUVO_ON_COMMAND(WM_COMMAND, CN_COMMAND, id, id, method)
#define ON_COMMAND_RANGE(first, last, method) ZEDADUVO_ON_COMMAND(WM_COMMAND, CN_COMMAND, first, last, method)
#define ON_COMMAND_EX_RANGE(first, last, method) ZEDADUVO_ON_COMMAND(WM_COMMAND, CN_COMMAND, first, last, method)
#define ON_UPDATE_COMMAND_UI_RANGE(first, last, method) \
    {WM_COMMAND,                                        \
     CN_UPDATE_COMMAND_UI,                              \
     static_cast<UINT>(first),                          \
     static_cast<UINT>(last),                           \
     nullptr,                                           \
     &handlers::OnUpdate<&ThisClass::method>},
#define ON_UPDATE_COMMAND_UI(id, method) ON_UPDATE_COMMAND_UI_RANGE(id, id, method)

#define ON_CONTROL(code, id, method) ZEDADUVO_ON_COMMAND(WM_COMMAND, code, id, id, method)
#define ON_CONTROL_RANGE(code, first, last, method) ZEDADUVO_ON_COMMAND(WM_COMMAND, code, first, last, method)
#define ON_CONTROL_REFLECT(code, method) ZEDADUVO_ON_COMMAND(WM_REFLECT_BASE + WM_COMMAND, code, 0, 0, method)
/// The method answers whether the parent is left out.
#define ON_CONTROL_REFLECT_EX(code, method) ON_CONTROL_REFLECT(code, method)

#define ON_NOTIFY(code, id, method) ZEDADUVO_ON_COMMAND(WM_NOTIFY, code, id, id, method)
#define ON_NOTIFY_EX(code, id, method) ZEDADUVO_ON_COMMAND(WM_NOTIFY, code, id, id, method)
#define ON_NOTIFY_RANGE(code, first, last, method) ZEDADUVO_ON_COMMAND(WM_NOTIFY, code, first, last, method)
#define ON_NOTIFY_EX_RANGE(code, first, last, method) ZEDADUVO_ON_COMMAND(WM_NOTIFY, code, first, last, method)
#define ON_NOTIFY_REFLECT(code, method) ZEDADUVO_ON_COMMAND(WM_REFLECT_BASE + WM_NOTIFY, code, 0, 0, method)
#define ON_NOTIFY_REFLECT_EX(code, method) ON_NOTIFY_REFLECT(code, method)

#define ON_BN_CLICKED(id, method) ON_CONTROL(BN_CLICKED, id, method)
#define ON_EN_CHANGE(id, method) ON_CONTROL(EN_CHANGE, id, method)
#define ON_EN_KILLFOCUS(id, method) ON_CONTROL(EN_KILLFOCUS, id, method)
#define ON_CBN_SELCHANGE(id, method) ON_CONTROL(CBN_SELCHANGE, id, method)
#define ON_CBN_SELENDOK(id, method) ON_CONTROL(CBN_SELENDOK, id, method)
#define ON_LBN_SELCHANGE(id, method) ON_CONTROL(LBN_SELCHANGE, id, method)
#define ON_LBN_DBLCLK(id, method) ON_CONTROL(LBN_DBLCLK, id, method)
#define ON_STN_CLICKED(id, method) ON_CONTROL(STN_CLICKED, id, method)
#define ON_EN_SETFOCUS(id, method) ON_CONTROL(EN_SETFOCUS, id, method)
#define ON_EN_UPDATE(id, method) ON_CONTROL(EN_UPDATE, id, method)
#define ON_CBN_EDITCHANGE(id, method) ON_CONTROL(CBN_EDITCHANGE, id, method)
#define ON_CBN_CLOSEUP(id, method) ON_CONTROL(CBN_CLOSEUP, id, method)
#define ON_CBN_DROPDOWN(id, method) ON_CONTROL(CBN_DROPDOWN, id, method)
#define ON_CBN_SETFOCUS(id, method) ON_CONTROL(CBN_SETFOCUS, id, method)
#define ON_CBN_KILLFOCUS(id, method) ON_CONTROL(CBN_KILLFOCUS, id, method)
