#pragma once

#include "platform/app/core/Ids.h"
#include "platform/app/frames/View.h"

class CDocument;

/// The document's name belongs into the title, and in front of the program's.
inline constexpr DWORD FWS_ADDTOTITLE = 0x8000;
inline constexpr DWORD FWS_PREFIXTITLE = 0x4000;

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
    /// With the document's name where the style asks for it; without that style the title stays as it was set.
    virtual void OnUpdateFrameTitle(BOOL addToTitle);
    void SetTitle(LPCTSTR title) { m_strTitle = title; }
    const CString& GetTitle() const { return m_strTitle; }

    /// What the status bar says about a command: the first line of the string with its number.
    virtual void GetMessageString(UINT id, CString& text) const;
    void SetMessageText(LPCTSTR text) { SendMessage(WM_SETMESSAGESTRING, 0, reinterpret_cast<LPARAM>(text)); }
    void SetMessageText(UINT id) { SendMessage(WM_SETMESSAGESTRING, id); }

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

protected:
    friend class CView;

    virtual BOOL OnCreateClient(LPCREATESTRUCT create, CCreateContext* context);
    void PostNcDestroy() override { delete this; }
    void UpdateFrameTitleForDocument(LPCTSTR documentName);

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnClose();
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnSetFocus(CWnd* former);
    void OnInitMenuPopup(CMenu* menu, UINT index, BOOL isSystemMenu);
    void OnMenuSelect(UINT item, UINT flags, HMENU menu);
    LRESULT OnSetMessageString(WPARAM wParam, LPARAM lParam);
    void OnUpdateKeyIndicator(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

    CString m_strTitle;
    HACCEL m_hAccelTable = nullptr;

private:
    CView* m_pViewActive = nullptr;
    bool isInLayout_ = false;
};
