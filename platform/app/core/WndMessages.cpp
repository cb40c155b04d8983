// The way of a message to its handler.

#include <algorithm>
#include <utility>

#include "platform/app/controls/ScrollBar.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/MapMemory.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/core/WindowHandlingMessage.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/windows/input/DoubleClick.h"

BEGIN_MESSAGE_MAP(CWnd, CCmdTarget)
ON_WM_DESTROY()
ON_WM_NCDESTROY()
ON_WM_CTLCOLOR()
ON_WM_DRAWITEM()
ON_WM_MEASUREITEM()
ON_WM_DELETEITEM()
ON_WM_COMPAREITEM()
ON_WM_HSCROLL()
ON_WM_VSCROLL()
ON_WM_PARENTNOTIFY()
ON_WM_SYSCOLORCHANGE()
ON_WM_SETTINGCHANGE()
ON_WM_TIMECHANGE()
END_MESSAGE_MAP()

namespace {

MSG currentMessage{};

/// Sets the message that is being handled for the time of one call.
class MessageScope {
public:
    MessageScope(const CWnd* handler, HWND window, UINT message, WPARAM wParam, LPARAM lParam)
        : handling_(handler), former_(std::exchange(currentMessage, {window, message, wParam, lParam, 0, {}})) {}
    ~MessageScope() { currentMessage = former_; }
    MessageScope(const MessageScope&) = delete;
    MessageScope& operator=(const MessageScope&) = delete;

private:
    WindowHandlingMessage handling_;
    MSG former_;
};

bool IsControlColor(UINT message) {
    return message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC;
}

const AFX_MSGMAP_ENTRY* SearchMaps(const AFX_MSGMAP* map, UINT message) {
    constexpr UINT kFirstRegistered = 0xC000;
    for (; map; map = map->baseMap ? map->baseMap() : nullptr) {
        for (const AFX_MSGMAP_ENTRY* entry = map->entries; entry->handler; ++entry) {
            if (entry->registered ? message >= kFirstRegistered && *entry->registered == message
                                  : entry->message == message && entry->firstId == 0 && entry->lastId == 0) {
                return entry;
            }
        }
    }
    return nullptr;
}

/// A window that has no answer to a double click takes it for a press.
const AFX_MSGMAP_ENTRY* SearchAnswer(const AFX_MSGMAP* map, UINT message, int) {
    const AFX_MSGMAP_ENTRY* const entry = SearchMaps(map, message);
    const UINT press = windows::PressOf(message);
    return entry || press == message ? entry : SearchMaps(map, press);
}

constinit MapMemory<const AFX_MSGMAP_ENTRY*, SearchAnswer> knownAnswers;

/// A frame and its floating windows look active together, whichever of them has the keyboard.
void KeepFrameInStep(HWND window, WPARAM state, LPARAM other) {
    const HWND root = ::GetAncestor(window, GA_ROOTOWNER);
    auto* const frame = dynamic_cast<CFrameWnd*>(CWnd::FromHandlePermanent(root));
    if (!frame || ::GetAncestor(window, GA_ROOT) != window) {
        return;
    }
    const HWND coming = LOWORD(state) != WA_INACTIVE ? window : reinterpret_cast<HWND>(other);
    const bool stays = coming == root || (::GetAncestor(coming, GA_ROOTOWNER) == root &&
                                          ::SendMessage(coming, WM_FLOATSTATUS, FS_SYNCACTIVE, 0) != 0);
    const bool stayed = (frame->m_nFlags & WF_STAYACTIVE) != 0;
    frame->m_nFlags = stays ? frame->m_nFlags | WF_STAYACTIVE : frame->m_nFlags & ~WF_STAYACTIVE;
    if (stays != stayed && coming != root) {
        frame->SendMessage(WM_NCACTIVATE, stays);
    }
    frame->NotifyFloatingWindows(stays ? FS_ACTIVATE : FS_DEACTIVATE);
}

/// Update handlers say here whether a command may run.
class CommandTest : public CCmdUI {
public:
    void Enable(BOOL on) override {
        m_bEnableChanged = TRUE;
        isEnabled = on;
    }
    void SetCheck(int) override {}
    void SetRadio(BOOL) override {}
    void SetText(LPCTSTR) override {}

    BOOL isEnabled = TRUE;
};

}  // namespace

LRESULT AfxCallWndProc(CWnd* window, HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    const MessageScope scope(window, handle, message, wParam, lParam);
    CWinThread* const thread = AfxGetThread();
    if (!thread) {
        return window->WindowProc(message, wParam, lParam);
    }
    try {
        return window->WindowProc(message, wParam, lParam);
    } catch (const std::exception& error) {
        return thread->ProcessWndProcException(error, currentMessage);
    }
}

LRESULT AfxWndProc(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_QUERYAFXWNDPROC) {
        return TRUE;
    }
    CWnd* const window = CWnd::FromHandlePermanent(handle);
    return window ? AfxCallWndProc(window, handle, message, wParam, lParam)
                  : ::DefWindowProc(handle, message, wParam, lParam);
}

bool CWnd::IsHandling() const {
    return WindowHandlingMessage::Is(this);
}

const MSG* CWnd::GetCurrentMessage() {
    return &currentMessage;
}

LRESULT CWnd::Default() {
    return DefWindowProc(currentMessage.message, currentMessage.wParam, currentMessage.lParam);
}

LRESULT CWnd::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    const WNDPROC super = *GetSuperWndProcAddr();
    return super ? ::CallWindowProc(super, m_hWnd, message, wParam, lParam)
                 : ::DefWindowProc(m_hWnd, message, wParam, lParam);
}

LRESULT CWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    LRESULT result = 0;
    return OnWndMsg(message, wParam, lParam, &result) ? result : DefWindowProc(message, wParam, lParam);
}

BOOL CWnd::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    LRESULT unused = 0;
    result = result ? result : &unused;
    if (message == WM_COMMAND) {
        if (!OnCommand(wParam, lParam)) {
            return FALSE;
        }
        *result = 1;
        return TRUE;
    }
    if (message == WM_NOTIFY) {
        return lParam && OnNotify(wParam, lParam, result);
    }
    if (message == WM_ACTIVATE) {
        KeepFrameInStep(m_hWnd, wParam, lParam);
    }
    const UINT sought = IsControlColor(message) ? WM_CTLCOLOR : message;
    const AFX_MSGMAP_ENTRY* const entry = knownAnswers.Find(GetMessageMap(), sought);
    return entry && entry->handler(*this, {message, 0, 0, wParam, lParam, nullptr}, *result);
}

// ---- commands and notifications ----

BOOL CWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
    const UINT id = LOWORD(wParam);
    const HWND control = reinterpret_cast<HWND>(lParam);
    if (!control) {
        // From a menu or an accelerator: what its update handler forbids does not run.
        CommandTest test;
        test.m_nID = id;
        OnCmdMsg(id, CN_UPDATE_COMMAND_UI, &test, nullptr);
        return id != 0 && (!test.isEnabled || OnCmdMsg(id, CN_COMMAND, nullptr, nullptr));
    }
    if (IsExchangingData()) {
        return TRUE;
    }
    if (ReflectLastMsg(control)) {
        return TRUE;
    }
    return id != 0 && OnCmdMsg(id, HIWORD(wParam), nullptr, nullptr);
}

BOOL CWnd::OnNotify(WPARAM, LPARAM lParam, LRESULT* result) {
    auto* const header = reinterpret_cast<NMHDR*>(lParam);
    if (IsExchangingData()) {
        return TRUE;
    }
    if (ReflectLastMsg(header->hwndFrom, result)) {
        return TRUE;
    }
    // The sender's own number: tooltips name the tool in the record, which may be a window's handle.
    const auto id = static_cast<UINT>(::GetDlgCtrlID(header->hwndFrom));
    AFX_NOTIFY notice = {result, header};
    return OnCmdMsg(id, MAKELONG(header->code, WM_NOTIFY), &notice, nullptr);
}

// ---- messages that come back to the control they are about ----

BOOL CWnd::ReflectLastMsg(HWND child, LRESULT* result) {
    CWnd* const window = FromHandlePermanent(child);
    return window && window->SendChildNotifyLastMsg(result);
}

BOOL CWnd::SendChildNotifyLastMsg(LRESULT* result) {
    // A copy: the handler may send messages itself.
    const MSG message = currentMessage;
    return OnChildNotify(message.message, message.wParam, message.lParam, result);
}

BOOL CWnd::OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    return ReflectChildNotify(message, wParam, lParam, result);
}

BOOL CWnd::ReflectChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    LRESULT unused = 0;
    result = result ? result : &unused;
    if (message == WM_COMMAND) {
        return OnCmdMsg(0, MAKELONG(HIWORD(wParam), WM_REFLECT_BASE + WM_COMMAND), nullptr, nullptr);
    }
    if (message == WM_NOTIFY) {
        auto* const header = reinterpret_cast<NMHDR*>(lParam);
        AFX_NOTIFY notice = {result, header};
        return OnCmdMsg(0, MAKELONG(header->code, WM_REFLECT_BASE + WM_NOTIFY), &notice, nullptr);
    }
    const bool isColor = IsControlColor(message);
    const UINT sought = WM_REFLECT_BASE + (isColor ? WM_CTLCOLOR : message);
    const AFX_MSGMAP_ENTRY* const entry = knownAnswers.Find(GetMessageMap(), sought);
    if (!entry || !entry->handler(*this, {message, 0, 0, wParam, lParam, nullptr}, *result)) {
        return FALSE;
    }
    // A control without a brush of its own leaves the choice to its parent.
    return !isColor || *result != 0;
}

HBRUSH CWnd::OnCtlColor(CDC*, CWnd* control, UINT) {
    LRESULT result = 0;
    if (control && control->SendChildNotifyLastMsg(&result)) {
        return reinterpret_cast<HBRUSH>(result);
    }
    return reinterpret_cast<HBRUSH>(Default());
}

void CWnd::OnDrawItem(int, LPDRAWITEMSTRUCT item) {
    if (!ReflectLastMsg(item->hwndItem)) {
        Default();
    }
}

void CWnd::OnMeasureItem(int id, LPMEASUREITEMSTRUCT item) {
    // The control may ask while it is being made.
    if (item->CtlType == ODT_MENU || !ReflectLastMsg(::GetDlgItem(m_hWnd, id))) {
        Default();
    }
}

void CWnd::OnDeleteItem(int, LPDELETEITEMSTRUCT item) {
    if (!ReflectLastMsg(item->hwndItem)) {
        Default();
    }
}

int CWnd::OnCompareItem(int, LPCOMPAREITEMSTRUCT item) {
    LRESULT result = 0;
    return static_cast<int>(ReflectLastMsg(item->hwndItem, &result) ? result : Default());
}

UINT handlers::ScrollPositionOf(const HandlerCall& call) {
    const UINT code = LOWORD(call.wParam);
    if (code != SB_THUMBTRACK && code != SB_THUMBPOSITION) {
        return HIWORD(call.wParam);
    }
    const int own = call.message == WM_HSCROLL ? SB_HORZ : SB_VERT;
    return static_cast<UINT>(call.lParam ? ::ThumbPosition(As<HWND>(call.lParam), SB_CTL, call.wParam)
                                         : ::ThumbPosition(CWnd::GetCurrentMessage()->hwnd, own, call.wParam));
}

void CWnd::OnHScroll(UINT, UINT, CScrollBar* bar) {
    if (!bar || !bar->SendChildNotifyLastMsg()) {
        Default();
    }
}

void CWnd::OnVScroll(UINT, UINT, CScrollBar* bar) {
    if (!bar || !bar->SendChildNotifyLastMsg()) {
        Default();
    }
}

void CWnd::OnParentNotify(UINT message, LPARAM lParam) {
    const UINT event = LOWORD(message);
    if ((event != WM_CREATE && event != WM_DESTROY) || !ReflectLastMsg(reinterpret_cast<HWND>(lParam))) {
        Default();
    }
}

// ---- news for the whole program, which child windows do not get by themselves ----

void CWnd::OnSysColorChange() {
    if (!(GetStyle() & WS_CHILD)) {
        SendMessageToDescendants(WM_SYSCOLORCHANGE);
    }
    Default();
}

void CWnd::OnSettingChange(UINT flags, LPCTSTR section) {
    if (!(GetStyle() & WS_CHILD)) {
        SendMessageToDescendants(WM_SETTINGCHANGE, flags, reinterpret_cast<LPARAM>(section));
    }
    Default();
}

void CWnd::OnTimeChange() {
    if (!(GetStyle() & WS_CHILD)) {
        SendMessageToDescendants(WM_TIMECHANGE);
    }
    Default();
}

BOOL CWnd::OnNcActivate(BOOL active) {
    // A frame that stays active keeps the look of it while another window of the program has the keyboard.
    if (m_nFlags & WF_STAYACTIVE) {
        active = TRUE;
    }
    return static_cast<BOOL>(DefWindowProc(WM_NCACTIVATE, static_cast<WPARAM>(active), 0));
}
