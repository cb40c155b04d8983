#pragma once

#include <new>
#include <utility>

#include "platform/app/core/CmdTarget.h"
#include "platform/app/core/Menu.h"
#include "platform/app/drawing/Dc.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/tree/WindowText.h"

class CDataExchange;
class CFrameWnd;
class CListBox;
class CScrollBar;
struct CCreateContext;
struct DialogTemplate;
struct TOOLINFO;

/// Bits of `CWnd::m_nFlags`.
inline constexpr UINT WF_TEMPHIDE = 0x0002;
inline constexpr UINT WF_STAYDISABLED = 0x0004;
inline constexpr UINT WF_MODALLOOP = 0x0008;
inline constexpr UINT WF_CONTINUEMODAL = 0x0010;
inline constexpr UINT WF_STAYACTIVE = 0x0020;

/// Options of `CWnd::RunModalLoop`.
inline constexpr DWORD MLF_NOIDLEMSG = 0x0001;
inline constexpr DWORD MLF_NOKICKIDLE = 0x0002;
inline constexpr DWORD MLF_SHOWONIDLE = 0x0004;

/// What asks for its colours, in `CWnd::OnCtlColor`.
inline constexpr UINT CTLCOLOR_MSGBOX = 0;
inline constexpr UINT CTLCOLOR_EDIT = 1;
inline constexpr UINT CTLCOLOR_LISTBOX = 2;
inline constexpr UINT CTLCOLOR_BTN = 3;
inline constexpr UINT CTLCOLOR_DLG = 4;
inline constexpr UINT CTLCOLOR_SCROLLBAR = 5;
inline constexpr UINT CTLCOLOR_STATIC = 6;

/// What bars get with WM_SIZEPARENT: they take their place from the rectangle. Without a batch they are only asked.
struct AFX_SIZEPARENTPARAMS {
    HDWP hDWP;
    RECT rect;
    SIZE sizeTotal;
    BOOL bStretch;
};

/// Messages of the class library's own.
inline constexpr UINT WM_QUERYAFXWNDPROC = 0x0360;
inline constexpr UINT WM_SIZEPARENT = 0x0361;
inline constexpr UINT WM_SETMESSAGESTRING = 0x0362;
inline constexpr UINT WM_IDLEUPDATECMDUI = 0x0363;
inline constexpr UINT WM_INITIALUPDATE = 0x0364;
inline constexpr UINT WM_COMMANDHELP = 0x0365;
/// Asks for the help context at the client point in lParam; 0: none, -1: the window has seen to it.
inline constexpr UINT WM_HELPHITTEST = 0x0366;
inline constexpr UINT WM_EXITHELPMODE = 0x0367;
inline constexpr UINT WM_RECALCPARENT = 0x0368;
inline constexpr UINT WM_KICKIDLE = 0x036A;
/// A bar answers TRUE if its frame is to hide it during a print preview.
inline constexpr UINT WM_QUERYPREVIEWHIDES = 0x036B;
inline constexpr UINT WM_FLOATSTATUS = 0x036D;

/// What a frame tells its floating windows in the wParam of WM_FLOATSTATUS.
inline constexpr DWORD FS_SHOW = 0x01;
inline constexpr DWORD FS_HIDE = 0x02;
inline constexpr DWORD FS_ACTIVATE = 0x04;
inline constexpr DWORD FS_DEACTIVATE = 0x08;
inline constexpr DWORD FS_ENABLE = 0x10;
inline constexpr DWORD FS_DISABLE = 0x20;
/// A question: not 0 from a window that looks active together with its owner.
inline constexpr DWORD FS_SYNCACTIVE = 0x40;

/// Kinds of requests for help.
inline constexpr UINT HELP_CONTEXT = 0x0001;
inline constexpr UINT HELP_INDEX = 0x0003;
inline constexpr UINT HELP_CONTEXTPOPUP = 0x0008;
inline constexpr UINT HELP_FINDER = 0x000B;
inline constexpr UINT HH_HELP_CONTEXT = 0x000F;

/// A window of the class library. The object is permanent from creation or attaching on; other windows get temporary
/// objects, of the class that fits their kind, which are good until the program is idle.
///
/// A handler may have closed the window of an object that goes on. It then redraws nothing, takes neither keyboard nor
/// mouse, activates nothing, and has no timers: to the system, no window would mean the whole screen, or nobody.
class CWnd : public CCmdTarget {
    DECLARE_DYNCREATE(CWnd)

public:
    CWnd() = default;
    /// Destroys the window if it is still there.
    ~CWnd() override;
    /// While a handler is under way, also another window's, this window goes at once, and the object when all have
    /// returned.
    static void operator delete(CWnd* window, std::destroying_delete_t) { windows::Life::End(window); }
    /// The object was deleted, but its destructor has to wait: lets go of all that others can see or find. Here,
    /// destroys the window.
    virtual void OnGone();

    /// Places in the order of windows, for `SetWindowPos`.
    static const CWnd& wndTop;
    static const CWnd& wndBottom;
    static const CWnd& wndTopMost;
    static const CWnd& wndNoTopMost;

    HWND GetSafeHwnd() const { return m_hWnd; }
    operator HWND() const { return m_hWnd; }
    static CWnd* FromHandle(HWND handle);
    static CWnd* FromHandlePermanent(HWND handle);
    /// Null when the window is of another class.
    template <class Kind>
    static Kind* FromHandleAs(HWND handle) {
        return dynamic_cast<Kind*>(FromHandle(handle));
    }
    static void DeleteTempMap();
    BOOL Attach(HWND handle);
    HWND Detach();

    // ---- life ----

    virtual BOOL Create(LPCTSTR className, LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                        CCreateContext* context = nullptr);
    virtual BOOL CreateEx(DWORD exStyle, LPCTSTR className, LPCTSTR text, DWORD style, int x, int y, int width,
                          int height, HWND parent, HMENU menuOrId, LPVOID parameter = nullptr);
    BOOL CreateEx(DWORD exStyle, LPCTSTR className, LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                  LPVOID parameter = nullptr);
    /// A dialog's window and controls; the object is tied to the dialog.
    BOOL CreateDlgIndirect(const DialogTemplate& dialog, CWnd* parent, HINSTANCE module);
    /// The same from the first module that has this template.
    BOOL CreateDlg(LPCTSTR templateName, CWnd* parent);
    virtual BOOL DestroyWindow();
    /// May change what the window is about to be.
    virtual BOOL PreCreateWindow(CREATESTRUCT& create);
    /// Takes over a live window: its messages come here first.
    BOOL SubclassWindow(HWND handle);
    BOOL SubclassDlgItem(UINT id, CWnd* parent);
    HWND UnsubclassWindow();
    /// The handle is there, the window's messages are not yet coming.
    virtual void PreSubclassWindow() {}

    // ---- the tree ----

    CWnd* GetParent() const { return FromHandle(::GetParent(m_hWnd)); }
    CWnd* SetParent(CWnd* parent) { return FromHandle(::SetParent(m_hWnd, HandleOf(parent))); }
    CWnd* GetOwner() const;
    void SetOwner(CWnd* owner) { m_hWndOwner = HandleOf(owner); }
    CWnd* GetWindow(UINT relation) const { return FromHandle(::GetWindow(m_hWnd, relation)); }
    CWnd* GetTopWindow() const { return FromHandle(::GetTopWindow(m_hWnd)); }
    CWnd* GetNextWindow(UINT relation = GW_HWNDNEXT) const { return GetWindow(relation); }
    CWnd* GetLastActivePopup() const { return FromHandle(::GetLastActivePopup(m_hWnd)); }
    CWnd* GetAncestor(UINT which) const { return FromHandle(::GetAncestor(m_hWnd, which)); }
    BOOL IsChild(const CWnd* window) const { return ::IsChild(m_hWnd, HandleOf(window)); }
    CWnd* GetDlgItem(int id) const { return FromHandle(::GetDlgItem(m_hWnd, id)); }
    int GetDlgCtrlID() const { return ::GetDlgCtrlID(m_hWnd); }
    int SetDlgCtrlID(int id) { return static_cast<int>(::SetWindowLongPtr(m_hWnd, GWLP_ID, id)); }
    CWnd* GetDescendantWindow(int id, BOOL onlyPermanent = FALSE) const;
    CWnd* GetTopLevelParent() const;
    CWnd* GetTopLevelOwner() const;
    /// The window itself, or the first one above it, that is no child.
    CWnd* GetParentOwner() const { return GetAncestor(GA_ROOT); }
    /// Whether the active window is the top-level parent or one that it owns.
    BOOL IsTopParentActive() const;
    void ActivateTopParent();
    CFrameWnd* GetParentFrame() const;
    CFrameWnd* GetTopLevelFrame() const;
    virtual BOOL IsFrameWnd() const { return FALSE; }
    /// Goes down the whole tree, or only to direct children; `onlyPermanent` calls the objects instead of sending.
    void SendMessageToDescendants(UINT message, WPARAM wParam = 0, LPARAM lParam = 0, BOOL deep = TRUE,
                                  BOOL onlyPermanent = FALSE);
    static CWnd* GetDesktopWindow() { return FromHandle(::GetDesktopWindow()); }
    static CWnd* WindowFromPoint(POINT point) { return FromHandle(::WindowFromPoint(point)); }
    /// The topmost visible child at a client point; this window where there is none, null outside of it.
    CWnd* ChildWindowFromPoint(POINT point) const;

    // ---- styles, texts, values ----

    DWORD GetStyle() const { return static_cast<DWORD>(::GetWindowLong(m_hWnd, GWL_STYLE)); }
    DWORD GetExStyle() const { return static_cast<DWORD>(::GetWindowLong(m_hWnd, GWL_EXSTYLE)); }
    /// With position flags, the window is told of the change through `SetWindowPos`. FALSE: nothing changed.
    BOOL ModifyStyle(DWORD remove, DWORD add, UINT positionFlags = 0);
    BOOL ModifyStyleEx(DWORD remove, DWORD add, UINT positionFlags = 0);
    void SetWindowText(LPCTSTR text) { ::SetWindowText(m_hWnd, text); }
    int GetWindowText(LPTSTR buffer, int room) const { return ::GetWindowText(m_hWnd, buffer, room); }
    void GetWindowText(CString& text) const;
    int GetWindowTextLength() const { return ::GetWindowTextLength(m_hWnd); }
    void SetFont(CFont* font, BOOL redraw = TRUE);
    CFont* GetFont() const { return CFont::FromHandle(reinterpret_cast<HFONT>(SendMessage(WM_GETFONT))); }
    HICON SetIcon(HICON icon, BOOL large) {
        return reinterpret_cast<HICON>(
            SendMessage(WM_SETICON, static_cast<WPARAM>(large), reinterpret_cast<LPARAM>(icon)));
    }
    HICON GetIcon(BOOL large) const {
        return reinterpret_cast<HICON>(SendMessage(WM_GETICON, static_cast<WPARAM>(large)));
    }
    CMenu* GetMenu() const { return CMenu::FromHandle(::GetMenu(m_hWnd)); }
    BOOL SetMenu(CMenu* menu) { return ::SetMenu(m_hWnd, menu ? menu->m_hMenu : nullptr); }
    CMenu* GetSystemMenu(BOOL revert) const { return CMenu::FromHandle(::GetSystemMenu(m_hWnd, revert)); }

    // ---- messages ----

    LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return ::SendMessage(m_hWnd, message, wParam, lParam);
    }
    BOOL PostMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        return ::PostMessage(m_hWnd, message, wParam, lParam);
    }
    BOOL SendNotifyMessage(UINT message, WPARAM wParam, LPARAM lParam) {
        return ::SendNotifyMessage(m_hWnd, message, wParam, lParam);
    }
    LRESULT SendDlgItemMessage(int id, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        return ::SendMessage(::GetDlgItem(m_hWnd, id), message, wParam, lParam);
    }
    /// The message that is being handled, innermost call.
    static const MSG* GetCurrentMessage();
    /// One of its own messages is being handled.
    bool IsHandling() const;
    /// Sees input before it is dispatched; asked from the target window up to the top. TRUE: taken.
    virtual BOOL PreTranslateMessage(MSG*) { return FALSE; }
    static BOOL WalkPreTranslateTree(HWND stop, MSG* message);
    /// Handles it by the keyboard's rules of dialogs.
    BOOL IsDialogMessage(MSG* message) { return ::IsDialogMessage(m_hWnd, message); }

    // ---- place ----

    void GetWindowRect(RECT* rect) const { ::GetWindowRect(m_hWnd, rect); }
    void GetClientRect(RECT* rect) const { ::GetClientRect(m_hWnd, rect); }
    void MoveWindow(int x, int y, int width, int height, BOOL repaint = TRUE) {
        ::MoveWindow(m_hWnd, x, y, width, height, repaint);
    }
    void MoveWindow(const RECT* rect, BOOL repaint = TRUE) {
        MoveWindow(rect->left, rect->top, rect->right - rect->left, rect->bottom - rect->top, repaint);
    }
    BOOL SetWindowPos(const CWnd* insertAfter, int x, int y, int width, int height, UINT flags) {
        return ::SetWindowPos(m_hWnd, HandleOf(insertAfter), x, y, width, height, flags);
    }
    void BringWindowToTop() { ::BringWindowToTop(m_hWnd); }
    void ClientToScreen(POINT* point) const { ::ClientToScreen(m_hWnd, point); }
    void ScreenToClient(POINT* point) const { ::ScreenToClient(m_hWnd, point); }
    /// Mirrored windows keep left before right.
    void ClientToScreen(RECT* rect) const { MapRect(m_hWnd, nullptr, rect); }
    void ScreenToClient(RECT* rect) const { MapRect(nullptr, m_hWnd, rect); }
    void MapWindowPoints(const CWnd* to, POINT* points, UINT count) const {
        ::MapWindowPoints(m_hWnd, HandleOf(to), points, count);
    }
    void MapWindowPoints(const CWnd* to, RECT* rect) const { MapRect(m_hWnd, HandleOf(to), rect); }
    BOOL GetWindowPlacement(WINDOWPLACEMENT* placement) const;
    BOOL SetWindowPlacement(const WINDOWPLACEMENT* placement) { return ::SetWindowPlacement(m_hWnd, placement); }
    int SetWindowRgn(HRGN region, BOOL redraw) { return ::SetWindowRgn(m_hWnd, region, redraw); }
    int GetWindowRgn(HRGN region) const { return ::GetWindowRgn(m_hWnd, region); }
    BOOL SetLayeredWindowAttributes(COLORREF key, BYTE alpha, DWORD flags) {
        return ::SetLayeredWindowAttributes(m_hWnd, key, alpha, flags);
    }
    BOOL UpdateLayeredWindow(CDC* screen, POINT* position, SIZE* size, CDC* source, POINT* sourcePoint, COLORREF key,
                             BLENDFUNCTION* blend, DWORD flags) {
        return ::UpdateLayeredWindow(m_hWnd, screen ? screen->m_hDC : nullptr, position, size,
                                     source ? source->m_hDC : nullptr, sourcePoint, key, blend, flags);
    }
    /// Over the owner, or the parent, and inside the screen's work area.
    void CenterWindow(CWnd* alternate = nullptr);
    /// Places the bars with ids from `first` to `last` at the edges, and the window `leftOver` in what they leave. With
    /// `reposQuery` nothing moves, and `rect` becomes what they would leave; with `reposExtra` it is taken off that.
    enum RepositionKind { reposDefault = 0, reposQuery = 1, reposExtra = 2 };
    void RepositionBars(UINT first, UINT last, UINT leftOver, UINT kind = reposDefault, RECT* rect = nullptr,
                        const RECT* client = nullptr, BOOL stretch = TRUE);
    /// From a client area to the whole window.
    enum AdjustType { adjustBorder = 0, adjustOutside = 1 };
    virtual void CalcWindowRect(RECT* client, UINT adjust = adjustBorder);

    // ---- state ----

    BOOL ShowWindow(int command) { return ::ShowWindow(m_hWnd, command); }
    BOOL IsWindowVisible() const { return ::IsWindowVisible(m_hWnd); }
    BOOL IsIconic() const { return ::IsIconic(m_hWnd); }
    BOOL IsZoomed() const { return ::IsZoomed(m_hWnd); }
    BOOL EnableWindow(BOOL enable = TRUE) { return ::EnableWindow(m_hWnd, enable); }
    BOOL IsWindowEnabled() const { return ::IsWindowEnabled(m_hWnd); }
    CWnd* SetFocus() { return m_hWnd ? FromHandle(::SetFocus(m_hWnd)) : nullptr; }
    static CWnd* GetFocus() { return FromHandle(::GetFocus()); }
    CWnd* SetActiveWindow() { return m_hWnd ? FromHandle(::SetActiveWindow(m_hWnd)) : nullptr; }
    static CWnd* GetActiveWindow() { return FromHandle(::GetActiveWindow()); }
    BOOL SetForegroundWindow() { return ::SetForegroundWindow(m_hWnd); }
    static CWnd* GetForegroundWindow() { return FromHandle(::GetForegroundWindow()); }
    CWnd* SetCapture() { return m_hWnd ? FromHandle(::SetCapture(m_hWnd)) : nullptr; }
    static CWnd* GetCapture() { return FromHandle(::GetCapture()); }
    BOOL OpenClipboard();

    // ---- tips and help ----

    /// The number of the tool at a client point, -1 where there is none; here, of the child window. Text that is put
    /// into `tool`, other than LPSTR_TEXTCALLBACK, comes from malloc, and the caller frees it.
    virtual INT_PTR OnToolHitTest(CPoint point, TOOLINFO* tool) const;
    /// Both end menus and drags and leave the request to the program's object.
    virtual void WinHelp(DWORD_PTR data, UINT command = HELP_CONTEXT);
    virtual void HtmlHelp(DWORD_PTR data, UINT command = HH_HELP_CONTEXT);
    /// Asks this window, then its parents, for help on what the user is doing.
    void OnHelp();

    // ---- painting ----

    CDC* GetDC() { return CDC::FromHandle(::GetDC(m_hWnd)); }
    CDC* GetWindowDC() { return CDC::FromHandle(::GetWindowDC(m_hWnd)); }
    CDC* GetDCEx(CRgn* clip, DWORD flags) {
        return CDC::FromHandle(::GetDCEx(m_hWnd, clip ? HRGN(*clip) : nullptr, flags));
    }
    int ReleaseDC(CDC* dc) { return ::ReleaseDC(m_hWnd, dc->m_hDC); }
    void Invalidate(BOOL erase = TRUE) { InvalidateRect(nullptr, erase); }
    void InvalidateRect(const RECT* rect, BOOL erase = TRUE) {
        if (m_hWnd) {
            ::InvalidateRect(m_hWnd, rect, erase);
        }
    }
    void InvalidateRgn(CRgn* region, BOOL erase = TRUE) {
        if (m_hWnd) {
            ::InvalidateRgn(m_hWnd, region ? HRGN(*region) : nullptr, erase);
        }
    }
    void ValidateRect(const RECT* rect) {
        if (m_hWnd) {
            ::ValidateRect(m_hWnd, rect);
        }
    }
    void UpdateWindow() {
        if (m_hWnd) {
            ::UpdateWindow(m_hWnd);
        }
    }
    BOOL GetUpdateRect(RECT* rect, BOOL erase = FALSE) { return ::GetUpdateRect(m_hWnd, rect, erase); }
    BOOL RedrawWindow(const RECT* rect = nullptr, CRgn* region = nullptr,
                      UINT flags = RDW_INVALIDATE | RDW_UPDATENOW | RDW_ERASE) {
        return m_hWnd && ::RedrawWindow(m_hWnd, rect, region ? HRGN(*region) : nullptr, flags);
    }
    void SetRedraw(BOOL redraw = TRUE) { SendMessage(WM_SETREDRAW, static_cast<WPARAM>(redraw)); }
    BOOL LockWindowUpdate() { return ::LockWindowUpdate(m_hWnd); }
    static void UnlockWindowUpdate() { ::LockWindowUpdate(nullptr); }
    void Print(CDC* dc, DWORD flags) const {
        SendMessage(WM_PRINT, reinterpret_cast<WPARAM>(dc->m_hDC), static_cast<LPARAM>(flags));
    }

    // ---- scrolling and timers ----

    void ScrollWindow(int dx, int dy, const RECT* rect = nullptr, const RECT* clip = nullptr) {
        ::ScrollWindow(m_hWnd, dx, dy, rect, clip);
    }
    int ScrollWindowEx(int dx, int dy, const RECT* rect, const RECT* clip, CRgn* uncovered, RECT* uncoveredBox,
                       UINT flags) {
        return ::ScrollWindowEx(m_hWnd, dx, dy, rect, clip, uncovered ? HRGN(*uncovered) : nullptr, uncoveredBox,
                                flags);
    }
    // These go to the control that `GetScrollBarCtrl` names, where it names one.
    BOOL SetScrollInfo(int bar, SCROLLINFO* info, BOOL redraw = TRUE);
    BOOL GetScrollInfo(int bar, SCROLLINFO* info, UINT mask = SIF_ALL);
    int SetScrollPos(int bar, int position, BOOL redraw = TRUE);
    int GetScrollPos(int bar) const;
    /// The last position that the thumb can reach.
    int GetScrollLimit(int bar);
    void SetScrollRange(int bar, int minimum, int maximum, BOOL redraw = TRUE);
    void GetScrollRange(int bar, int* minimum, int* maximum) const;
    BOOL EnableScrollBar(int bar, UINT arrows = ESB_ENABLE_BOTH);
    void ShowScrollBar(UINT bar, BOOL show = TRUE) { ::ShowScrollBar(m_hWnd, static_cast<int>(bar), show); }
    BOOL EnableScrollBarCtrl(int bar, BOOL enable = TRUE);
    virtual CScrollBar* GetScrollBarCtrl(int) const { return nullptr; }
    UINT_PTR SetTimer(UINT_PTR id, UINT milliseconds, TIMERPROC procedure = nullptr) {
        return m_hWnd ? ::SetTimer(m_hWnd, id, milliseconds, procedure) : 0;
    }
    BOOL KillTimer(UINT_PTR id) { return m_hWnd && ::KillTimer(m_hWnd, id); }

    // ---- dialogs ----

    /// Moves values between controls and members; FALSE when the user's input was refused.
    BOOL UpdateData(BOOL saveAndValidate = TRUE);
    /// While values move, the controls' notifications do not reach this window.
    BOOL IsExchangingData() const;
    virtual void DoDataExchange(CDataExchange*) {}
    void UpdateDialogControls(CCmdTarget* target, BOOL disableIfNoHandler);
    void SetDlgItemText(int id, LPCTSTR text) { ::SetWindowText(::GetDlgItem(m_hWnd, id), text); }
    int GetDlgItemText(int id, CString& text) const;
    void SetDlgItemInt(int id, UINT value, BOOL isSigned = TRUE) { ::SetDlgItemInt(m_hWnd, id, value, isSigned); }
    UINT GetDlgItemInt(int id, BOOL* translated = nullptr, BOOL isSigned = TRUE) const {
        return ::GetDlgItemInt(m_hWnd, id, translated, isSigned);
    }
    void CheckDlgButton(int id, UINT check) { ::CheckDlgButton(m_hWnd, id, check); }
    UINT IsDlgButtonChecked(int id) const { return ::IsDlgButtonChecked(m_hWnd, id); }
    void CheckRadioButton(int first, int last, int checked) { ::CheckRadioButton(m_hWnd, first, last, checked); }
    int GetCheckedRadioButton(int first, int last) const;
    CWnd* GetNextDlgTabItem(CWnd* control, BOOL previous = FALSE) const {
        return FromHandle(::GetNextDlgTabItem(m_hWnd, HandleOf(control), previous));
    }
    /// With the active window as owner.
    int MessageBox(LPCTSTR text, LPCTSTR caption = nullptr, UINT type = 0);

    virtual int RunModalLoop(DWORD flags = 0);
    virtual BOOL ContinueModal() { return (m_nFlags & WF_CONTINUEMODAL) != 0; }
    virtual void EndModalLoop(int result);

    // ---- for the window procedure ----

    virtual WNDPROC* GetSuperWndProcAddr() { return &m_pfnSuper; }
    /// Gets every message. What the maps do not handle goes to the default procedure.
    virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);
    virtual BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);
    virtual LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam);
    virtual BOOL OnCommand(WPARAM wParam, LPARAM lParam);
    virtual BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result);
    /// A control gets back what it told its parent. TRUE: the parent is left out.
    virtual BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);
    BOOL SendChildNotifyLastMsg(LRESULT* result = nullptr);

    HWND m_hWnd = nullptr;
    HWND m_hWndOwner = nullptr;  ///< who gets the window's messages, when that is not its parent
    UINT m_nFlags = 0;
    int m_nModalResult = 0;
    /// Expires with the window, and with the object.
    windows::Life m_life;

protected:
    /// Processes the message that is being handled as if there were no handler.
    LRESULT Default();
    /// After the window's last message; a class whose objects live with their windows deletes them here.
    virtual void PostNcDestroy() {}
    /// For dialogs: answers what the modal loop was ended with, -1 when the window can't be made. The window that it
    /// belongs to is disabled meanwhile, so that nothing starts there; none given: the program's main one.
    int RunModalDialog(const DialogTemplate& dialog, const CWnd* owner, HINSTANCE module);
    /// For dialogs: keys and mouse follow its rules; the rest finds its way by itself.
    BOOL PreTranslateInput(MSG* message);
    /// For dialogs: commands that they do not know may be the program's; what their controls say is not.
    BOOL RouteToProgram(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info);
    BOOL ReflectChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);
    static BOOL ReflectLastMsg(HWND child, LRESULT* result = nullptr);

    // Handlers that hand the message to the default procedure, so that classes can call their base's.
    int OnCreate(LPCREATESTRUCT) { return static_cast<int>(Default()); }
    BOOL OnNcCreate(LPCREATESTRUCT) { return static_cast<BOOL>(Default()); }
    void OnDestroy();
    void OnNcDestroy();
    void OnClose() { Default(); }
    BOOL OnQueryEndSession() { return static_cast<BOOL>(Default()); }
    void OnEndSession(BOOL) { Default(); }
    void OnSize(UINT, int, int) { Default(); }
    void OnMove(int, int) { Default(); }
    void OnSizing(UINT, RECT*) { Default(); }
    void OnMoving(UINT, RECT*) { Default(); }
    void OnEnterSizeMove() { Default(); }
    void OnExitSizeMove() { Default(); }
    void OnGetMinMaxInfo(MINMAXINFO*) { Default(); }
    void OnWindowPosChanging(WINDOWPOS*) { Default(); }
    void OnWindowPosChanged(WINDOWPOS*) { Default(); }
    void OnStyleChanging(int, LPSTYLESTRUCT) { Default(); }
    void OnStyleChanged(int, LPSTYLESTRUCT) { Default(); }
    void OnShowWindow(BOOL, UINT) { Default(); }
    void OnActivate(UINT, CWnd*, BOOL) { Default(); }
    void OnActivateApp(BOOL, DWORD) { Default(); }
    BOOL OnNcActivate(BOOL active);
    void OnChildActivate() { Default(); }
    void OnMDIActivate(BOOL, CWnd*, CWnd*) { Default(); }
    int OnMouseActivate(CWnd*, UINT, UINT) { return static_cast<int>(Default()); }
    void OnSetFocus(CWnd*) { Default(); }
    void OnKillFocus(CWnd*) { Default(); }
    void OnEnable(BOOL) { Default(); }
    void OnCancelMode() { Default(); }
    void OnCaptureChanged(CWnd*) { Default(); }
    BOOL OnSetCursor(CWnd*, UINT, UINT) { return static_cast<BOOL>(Default()); }
    UINT OnGetDlgCode() { return static_cast<UINT>(Default()); }
    void OnPaint() { Default(); }
    BOOL OnEraseBkgnd(CDC*) { return static_cast<BOOL>(Default()); }
    /// Asks the control itself first.
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnNcPaint() { Default(); }
    void OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS*) { Default(); }
    LRESULT OnNcHitTest(CPoint) { return Default(); }
    void OnDrawItem(int id, LPDRAWITEMSTRUCT item);
    void OnMeasureItem(int id, LPMEASUREITEMSTRUCT item);
    void OnDeleteItem(int id, LPDELETEITEMSTRUCT item);
    int OnCompareItem(int id, LPCOMPAREITEMSTRUCT item);
    void OnSysColorChange();
    void OnSettingChange(UINT flags, LPCTSTR section);
    void OnTimeChange();
    void OnDisplayChange(UINT, int, int) { Default(); }
    BOOL OnQueryNewPalette() { return static_cast<BOOL>(Default()); }
    void OnPaletteChanged(CWnd*) { Default(); }
    UINT OnPowerBroadcast(UINT, UINT) { return static_cast<UINT>(Default()); }
    void OnKeyDown(UINT, UINT, UINT) { Default(); }
    void OnKeyUp(UINT, UINT, UINT) { Default(); }
    void OnChar(UINT, UINT, UINT) { Default(); }
    void OnSysKeyDown(UINT, UINT, UINT) { Default(); }
    void OnSysKeyUp(UINT, UINT, UINT) { Default(); }
    void OnSysChar(UINT, UINT, UINT) { Default(); }
    void OnMouseMove(UINT, CPoint) { Default(); }
    void OnMouseLeave() { Default(); }
    BOOL OnMouseWheel(UINT, short, CPoint) { return static_cast<BOOL>(Default()); }
    void OnLButtonDown(UINT, CPoint) { Default(); }
    void OnLButtonUp(UINT, CPoint) { Default(); }
    void OnLButtonDblClk(UINT, CPoint) { Default(); }
    void OnRButtonDown(UINT, CPoint) { Default(); }
    void OnRButtonUp(UINT, CPoint) { Default(); }
    void OnRButtonDblClk(UINT, CPoint) { Default(); }
    void OnMButtonDown(UINT, CPoint) { Default(); }
    void OnMButtonUp(UINT, CPoint) { Default(); }
    void OnMButtonDblClk(UINT, CPoint) { Default(); }
    void OnMouseHWheel(UINT, short, CPoint) { Default(); }
    void OnNcMouseMove(UINT, CPoint) { Default(); }
    void OnNcMouseLeave() { Default(); }
    void OnNcLButtonDown(UINT, CPoint) { Default(); }
    void OnNcLButtonUp(UINT, CPoint) { Default(); }
    void OnNcLButtonDblClk(UINT, CPoint) { Default(); }
    void OnNcRButtonDown(UINT, CPoint) { Default(); }
    void OnNcRButtonUp(UINT, CPoint) { Default(); }
    void OnNcMButtonDown(UINT, CPoint) { Default(); }
    void OnNcMButtonUp(UINT, CPoint) { Default(); }
    void OnContextMenu(CWnd*, CPoint) { Default(); }
    BOOL OnHelpInfo(HELPINFO*) { return static_cast<BOOL>(Default()); }
    void OnTimer(UINT_PTR) { Default(); }
    void OnHScroll(UINT code, UINT position, CScrollBar* bar);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    void OnSysCommand(UINT, LPARAM) { Default(); }
    void OnParentNotify(UINT message, LPARAM lParam);
    void OnInitMenu(CMenu*) { Default(); }
    void OnInitMenuPopup(CMenu*, UINT, BOOL) { Default(); }
    void OnMenuSelect(UINT, UINT, HMENU) { Default(); }
    LRESULT OnMenuChar(UINT, UINT, CMenu*) { return Default(); }
    void OnEnterIdle(UINT, CWnd*) { Default(); }
    void OnEnterMenuLoop(BOOL) { Default(); }
    void OnExitMenuLoop(BOOL) { Default(); }

    DECLARE_MESSAGE_MAP()

private:
    friend LRESULT AfxCallWndProc(CWnd* window, HWND handle, UINT message, WPARAM wParam, LPARAM lParam);

    static HWND HandleOf(const CWnd* window) { return window ? window->m_hWnd : nullptr; }
    static void MapRect(HWND from, HWND to, RECT* rect);
    static const CWnd& PlaceInOrder(HWND place);
    /// The window that shows this bar, and the bar's number there.
    std::pair<HWND, int> ScrollBarOf(int bar) const;
    void PrepareForHelp();
    bool IsModalGoingOn();
    void ReleaseOwner();
    BOOL ModifyStyleBits(int index, DWORD remove, DWORD add, UINT positionFlags);

    WNDPROC m_pfnSuper = nullptr;   ///< of a window that was taken over
    HWND disabledOwner_ = nullptr;  ///< while a modal dialog runs
};

/// The procedure of all windows of the class library.
LRESULT AfxWndProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

/// A window class with these looks, made when it is first asked for. The name is good until the next call.
LPCTSTR AfxRegisterWndClass(UINT style, HCURSOR cursor = nullptr, HBRUSH background = nullptr, HICON icon = nullptr);
