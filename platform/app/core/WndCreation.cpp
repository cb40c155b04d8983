// How objects of the class library and windows find each other.

#include <utility>

#include "platform/app/core/ObjectMap.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/core/WindowKinds.h"
#include "platform/app/core/Wnd.h"
#include "platform/base/resources/DialogTemplate.h"
#include "platform/base/resources/Resource.h"
#include "platform/controls/StandardControls.h"

namespace {

ObjectMap<CWnd, HWND>& Windows() {
    static auto* const windows = new ObjectMap<CWnd, HWND>;
    return *windows;
}

/// The object whose window is about to be made.
CWnd* creating = nullptr;

/// Ties the object to its window before the window's first message.
LRESULT TieNewWindow(int code, WPARAM wParam, LPARAM lParam) {
    if (code == HCBT_CREATEWND && creating) {
        CWnd* const object = std::exchange(creating, nullptr);
        object->SubclassWindow(reinterpret_cast<HWND>(wParam));
    }
    return ::CallNextHookEx(nullptr, code, wParam, lParam);
}

/// While it lives, the next window made belongs to the object.
class CreationHook {
public:
    explicit CreationHook(CWnd* object) : hook_(::SetWindowsHookEx(WH_CBT, TieNewWindow, nullptr, 0)) {
        controls::RegisterStandardControls();
        creating = object;
    }
    ~CreationHook() {
        creating = nullptr;
        ::UnhookWindowsHookEx(hook_);
    }
    CreationHook(const CreationHook&) = delete;
    CreationHook& operator=(const CreationHook&) = delete;

private:
    HHOOK hook_;
};

}  // namespace

CWnd* CWnd::FromHandle(HWND handle) {
    return Windows().Find(handle, [](HWND wanted) {
        std::unique_ptr<CWnd> window = MakeWindowObject(wanted);
        window->m_hWnd = wanted;
        return window;
    });
}

CWnd* CWnd::FromHandlePermanent(HWND handle) {
    return Windows().FindPermanent(handle);
}

void CWnd::DeleteTempMap() {
    Windows().DeleteTemporary([](CWnd& window) { window.m_hWnd = nullptr; }, ::IsWindow);
}

BOOL CWnd::Attach(HWND handle) {
    if (!handle) {
        return FALSE;
    }
    m_hWnd = handle;
    Windows().SetPermanent(handle, this);
    return TRUE;
}

HWND CWnd::Detach() {
    const HWND handle = std::exchange(m_hWnd, nullptr);
    if (handle && Windows().FindPermanent(handle) == this) {
        Windows().RemovePermanent(handle);
    }
    return handle;
}

CWnd::~CWnd() {
    if (m_hWnd) {
        CWnd::DestroyWindow();
    }
}

void CWnd::OnGone() {
    if (m_hWnd) {
        DestroyWindow();
    }
}

BOOL CWnd::Create(LPCTSTR className, LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                  CCreateContext* context) {
    return CreateEx(0, className, text, style | WS_CHILD, rect, parent, id, context);
}

BOOL CWnd::CreateEx(DWORD exStyle, LPCTSTR className, LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent,
                    UINT id, LPVOID parameter) {
    return CreateEx(exStyle, className, text, style, rect.left, rect.top, rect.right - rect.left,
                    rect.bottom - rect.top, HandleOf(parent), reinterpret_cast<HMENU>(static_cast<UINT_PTR>(id)),
                    parameter);
}

BOOL CWnd::CreateEx(DWORD exStyle, LPCTSTR className, LPCTSTR text, DWORD style, int x, int y, int width, int height,
                    HWND parent, HMENU menuOrId, LPVOID parameter) {
    CREATESTRUCT create = {parameter, AfxGetInstanceHandle(),   menuOrId, parent,    height, width, y,
                           x,         static_cast<LONG>(style), text,     className, exStyle};
    if (!PreCreateWindow(create)) {
        PostNcDestroy();
        return FALSE;
    }
    const CreationHook hook(this);
    return ::CreateWindowEx(create.dwExStyle, create.lpszClass, create.lpszName, static_cast<DWORD>(create.style),
                            create.x, create.y, create.cx, create.cy, create.hwndParent, create.hMenu, create.hInstance,
                            create.lpCreateParams) != nullptr;
}

BOOL CWnd::CreateDlgIndirect(const DialogTemplate& dialog, CWnd* parent, HINSTANCE module) {
    const CreationHook hook(this);
    return ::CreateDialogIndirectParam(module, dialog, HandleOf(parent), nullptr, 0) != nullptr;
}

BOOL CWnd::CreateDlg(LPCTSTR templateName, CWnd* parent) {
    const HINSTANCE module = AfxFindResourceHandle(templateName, RT_DIALOG);
    const std::optional<DialogTemplate> dialog = LoadDialogTemplate(module, templateName);
    return dialog && CreateDlgIndirect(*dialog, parent, module);
}

BOOL CWnd::PreCreateWindow(CREATESTRUCT& create) {
    if (!create.lpszClass) {
        create.lpszClass = AfxRegisterWndClass(CS_DBLCLKS, ::LoadCursor(nullptr, IDC_ARROW));
    }
    return TRUE;
}

BOOL CWnd::DestroyWindow() {
    if (!m_hWnd) {
        return FALSE;
    }
    // A temporary object, or one that was only attached, does not hear of the end by itself.
    const bool isTold = ::GetWindowLongPtr(m_hWnd, GWLP_WNDPROC) == reinterpret_cast<LONG_PTR>(AfxWndProc);
    const BOOL destroyed = ::DestroyWindow(m_hWnd);
    if (!isTold) {
        Detach();
    }
    return destroyed;
}

BOOL CWnd::SubclassWindow(HWND handle) {
    if (!Attach(handle)) {
        return FALSE;
    }
    PreSubclassWindow();
    const auto former =
        reinterpret_cast<WNDPROC>(::SetWindowLongPtr(handle, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(AfxWndProc)));
    if (former != AfxWndProc) {
        *GetSuperWndProcAddr() = former;
    }
    return TRUE;
}

BOOL CWnd::SubclassDlgItem(UINT id, CWnd* parent) {
    const HWND control = ::GetDlgItem(parent->m_hWnd, static_cast<int>(id));
    return control && SubclassWindow(control);
}

HWND CWnd::UnsubclassWindow() {
    WNDPROC& super = *GetSuperWndProcAddr();
    if (super) {
        ::SetWindowLongPtr(m_hWnd, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(std::exchange(super, nullptr)));
    }
    return Detach();
}

void CWnd::OnDestroy() {
    Default();
}

void CWnd::OnNcDestroy() {
    if (CWinThread* const thread = AfxGetThread()) {
        if (thread->m_pMainWnd == this) {
            thread->m_pMainWnd = nullptr;
            ::PostQuitMessage(0);
        }
        if (thread->m_pActiveWnd == this) {
            thread->m_pActiveWnd = nullptr;
        }
    }
    Default();
    UnsubclassWindow();
    m_hWndOwner = nullptr;
    if (m_nFlags & WF_MODALLOOP) {
        // Its loop may be about to sleep, and has to notice.
        ::PostMessage(nullptr, WM_NULL, 0, 0);
    }
    const std::weak_ptr<void> self = m_life.Watch();
    PostNcDestroy();
    // The object may be gone.
    if (!self.expired()) {
        m_life.Expire();
    }
}

LPCTSTR AfxRegisterWndClass(UINT style, HCURSOR cursor, HBRUSH background, HICON icon) {
    static CString name;
    name.Format(u"Afx:%x:%I64x:%I64x:%I64x", style, reinterpret_cast<UINT_PTR>(cursor),
                reinterpret_cast<UINT_PTR>(background), reinterpret_cast<UINT_PTR>(icon));
    WNDCLASS known;
    if (!::GetClassInfo(AfxGetInstanceHandle(), name.GetString(), &known)) {
        const WNDCLASS look = {style, ::DefWindowProc, 0,          0,       AfxGetInstanceHandle(),
                               icon,  cursor,          background, nullptr, name.GetString()};
        ::RegisterClass(&look);
    }
    return name.GetString();
}
