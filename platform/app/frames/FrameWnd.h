#pragma once

#include "platform/app/core/Ids.h"
#include "platform/app/frames/View.h"

class CDocument;
class COleFrameHook;

/// The document's name belongs into the title, and in front of the program's.
inline constexpr DWORD FWS_ADDTOTITLE = 0x8000;
inline constexpr DWORD FWS_PREFIXTITLE = 0x4000;

/// What a frame gives up for a print preview, and gets back after it.
struct CPrintPreviewState {
    UINT nIDMainPane = AFX_IDW_PANE_FIRST;
    HMENU hMenu = nullptr;
    DWORD dwStates = 0;  ///< which of the first 32 bars are visible, by their numbers
    CView* pViewActiveOld = nullptr;
    BOOL (*lpfnCloseProc)(CFrameWnd* frame) = nullptr;
    HACCEL hAccelTable = nullptr;
};

/// The program's main window: a menu, bars at the edges, and a view or more in what they leave.
class CFrameWnd : public CWnd {
    DECLARE_DYNCREATE(CFrameWnd)

public:
    /// The system chooses place and size.
    static const CRect rectDefault;

    ~CFrameWnd() override;

    // ---- life ----

    virtual BOOL Create(LPCTSTR className, LPCTSTR title, DWORD style = WS_OVERLAPPEDWINDOW,
                        const RECT& rect = rectDefault, CWnd* parent = nullptr, LPCTSTR menuName = nullptr,
                        DWORD exStyle = 0, CCreateContext* context = nullptr);
    /// With menu, shortcuts, icon and title of this number.
    virtual BOOL LoadFrame(UINT id, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                           CCreateContext* context = nullptr);
    BOOL LoadAccelTable(LPCTSTR name);
    virtual HACCEL GetDefaultAccelerator() { return m_hAccelTable; }
    virtual void ActivateFrame(int command = -1);
    /// Sends all views their first update, then shows the frame.
    void InitialUpdateFrame(CDocument* document, BOOL makeVisible);

    // ---- what is in it ----

    CWnd* CreateView(CCreateContext* context, UINT id = AFX_IDW_PANE_FIRST);
    CView* GetActiveView() const { return m_pViewActive; }
    void SetActiveView(CView* view, BOOL notify = TRUE);
    virtual CDocument* GetActiveDocument();
    virtual CFrameWnd* GetActiveFrame() { return this; }
    virtual CWnd* GetMessageBar() { return GetDescendantWindow(AFX_IDW_STATUS_BAR, TRUE); }
    BOOL IsFrameWnd() const override { return TRUE; }

    /// Lays out the bars, and the view in what they leave.
    virtual void RecalcLayout(BOOL notify = TRUE);
    /// Room at the edges for the bars of an object that is edited in place.
    enum BorderCmd { borderGet = 1, borderRequest = 2, borderSet = 3 };
    /// For `borderSet`: whether the layout has to be renewed. Null gives the room back.
    virtual BOOL NegotiateBorderSpace(UINT command, RECT* border);
    /// Hides bars, menu and view, and remembers them in `state`; or brings them back from there.
    virtual void OnSetPreviewMode(BOOL preview, CPrintPreviewState* state);
    /// Shows this menu; null: the frame's own.
    virtual void OnUpdateFrameMenu(HMENU alternate);
    // The same when the program is next idle.
    virtual void DelayUpdateFrameMenu(HMENU alternate);
    void DelayUpdateFrameTitle() { m_nIdleFlags |= idleTitle; }
    void DelayRecalcLayout(BOOL notify = TRUE) { m_nIdleFlags |= idleLayout | (notify ? idleNotify : 0); }
    /// Sends WM_FLOATSTATUS with these FS_ bits to the windows that the frame owns.
    void NotifyFloatingWindows(DWORD flags);
    /// With the document's name where the style asks for it; without that style the title stays as it was set.
    virtual void OnUpdateFrameTitle(BOOL addToTitle);
    void SetTitle(LPCTSTR title) { m_strTitle = title; }
    const CString& GetTitle() const { return m_strTitle; }

    /// What the status bar says about a command: the first line of the string with its number.
    virtual void GetMessageString(UINT id, CString& text) const;
    void SetMessageText(LPCTSTR text) { SendMessage(WM_SETMESSAGESTRING, 0, reinterpret_cast<LPARAM>(text)); }
    void SetMessageText(UINT id) { SendMessage(WM_SETMESSAGESTRING, id); }

    /// Whether the status bar is explaining a command of a menu.
    BOOL IsTracking() const { return m_nIDTracking != 0 && m_nIDTracking != AFX_IDS_IDLEMESSAGE; }

    // ---- help for what the user clicks next ----

    /// Handler for ID_CONTEXT_HELP: runs until the click, Escape or `ExitHelpMode`.
    void OnContextHelp();
    BOOL CanEnterHelpMode();
    virtual void ExitHelpMode();

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

    BOOL m_bAutoMenuEnable = TRUE;  ///< items without a handler are disabled
    BOOL m_bHelpMode = FALSE;
    int m_nWindow = 0;  ///< among the frames of its document, from 1; 0: the only one
    HMENU m_hMenuDefault = nullptr;
    HACCEL m_hAccelTable = nullptr;
    CRect m_rectBorder;                      ///< thickness on each side, by `NegotiateBorderSpace`
    COleFrameHook* m_pNotifyHook = nullptr;  ///< while an object is edited in place in this frame
    UINT m_nIDHelp = 0;                      ///< the number that it was loaded with
    UINT m_nIDTracking = 0;                  ///< the command that a menu points at
    UINT m_nIDLastMessage = 0;
    /// Asked before the frame closes; FALSE keeps it. A print preview ends by it.
    BOOL (*m_lpfnCloseProc)(CFrameWnd* frame) = nullptr;

protected:
    friend class CView;

    virtual BOOL OnCreateClient(LPCREATESTRUCT create, CCreateContext* context);
    void PostNcDestroy() override { delete this; }
    void UpdateFrameTitleForDocument(LPCTSTR documentName);

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnClose();
    BOOL OnQueryEndSession();
    void OnEndSession(BOOL ending);
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnSetFocus(CWnd* former);
    BOOL OnNcActivate(BOOL active) { return CWnd::OnNcActivate(active); }
    void OnEnable(BOOL enabled);
    void OnIdleUpdateCmdUI();
    LRESULT HandleIdleUpdate(WPARAM, LPARAM);
    LRESULT OnCommandHelp(WPARAM, LPARAM context);
    LRESULT OnHelpHitTest(WPARAM, LPARAM);
    LRESULT OnExitHelpMode(WPARAM, LPARAM);
    void OnUpdateContextHelp(CCmdUI* ui) { ui->SetCheck(m_bHelpMode != FALSE); }
    void OnInitMenuPopup(CMenu* menu, UINT index, BOOL isSystemMenu);
    void OnMenuSelect(UINT item, UINT flags, HMENU menu);
    LRESULT OnSetMessageString(WPARAM wParam, LPARAM lParam);
    void OnUpdateKeyIndicator(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

    static constexpr UINT idleMenu = 1, idleTitle = 2, idleNotify = 4, idleLayout = 8;

    CString m_strTitle;
    CView* m_pViewActive = nullptr;
    BOOL m_bInRecalcLayout = FALSE;
    UINT m_nIdleFlags = 0;
    HMENU m_hMenuAlt = nullptr;  ///< for `DelayUpdateFrameMenu`

private:
    /// Follows the mouse in help mode. The context that was clicked; 0 when the mode ended otherwise.
    DWORD_PTR TrackHelpMode();
};
