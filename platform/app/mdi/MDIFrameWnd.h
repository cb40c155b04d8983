#pragma once

#include "platform/app/frames/FrameWnd.h"
#include "platform/windows/mdi/Mdi.h"

class CMDIChildWnd;

/// The main window of a program with several documents. In the place of a view it has a client window, in which the
/// documents' frames lie. It shows the menu of the active one, and commands go to that one first.
class CMDIFrameWnd : public CFrameWnd {
    DECLARE_DYNCREATE(CMDIFrameWnd)

public:
    /// `windowMenu` gets the list of the children.
    virtual BOOL CreateClient(LPCREATESTRUCT create, CMenu* windowMenu);
    /// A child without a document; null when it can't be made. Menu and shortcuts stay the caller's.
    CMDIChildWnd* CreateNewChild(CRuntimeClass* childClass, UINT resourceId, HMENU menu = nullptr,
                                 HACCEL shortcuts = nullptr);

    CMDIChildWnd* MDIGetActive(BOOL* isMaximized = nullptr) const;
    CFrameWnd* GetActiveFrame() override;
    void MDIActivate(CWnd* child) { TellClient(WM_MDIACTIVATE, child); }
    void MDIMaximize(CWnd* child) { TellClient(WM_MDIMAXIMIZE, child); }
    void MDIRestore(CWnd* child) { TellClient(WM_MDIRESTORE, child); }
    void MDINext() { ::SendMessage(m_hWndMDIClient, WM_MDINEXT, 0, FALSE); }
    void MDIPrev() { ::SendMessage(m_hWndMDIClient, WM_MDINEXT, 0, TRUE); }
    void MDITile(UINT kind = MDITILE_VERTICAL) { ::SendMessage(m_hWndMDIClient, WM_MDITILE, kind, 0); }
    void MDICascade() { ::SendMessage(m_hWndMDIClient, WM_MDICASCADE, 0, 0); }
    void MDIIconArrange() { ::SendMessage(m_hWndMDIClient, WM_MDIICONARRANGE, 0, 0); }

    /// The last popup of the bar that has one of the Window commands; null if none has.
    virtual HMENU GetWindowMenuPopup(HMENU menuBar);
    void OnUpdateFrameMenu(HMENU alternate) override;
    void OnUpdateFrameTitle(BOOL addToTitle) override;

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;
    LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

    HWND m_hWndMDIClient = nullptr;

protected:
    BOOL OnCreateClient(LPCREATESTRUCT create, CCreateContext* context) override;

    void OnSetFocus(CWnd* former);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    LRESULT OnCommandHelp(WPARAM wParam, LPARAM context);
    /// Another frame for the active document.
    void OnWindowNew();
    BOOL OnMDIWindowCmd(UINT id);
    void OnUpdateMDIWindowCmd(CCmdUI* ui) { ui->Enable(MDIGetActive() != nullptr); }
    /// Lets the user choose among all children.
    void OnMoreWindows();
    DECLARE_MESSAGE_MAP()

private:
    void TellClient(UINT message, const CWnd* child) const {
        ::SendMessage(m_hWndMDIClient, message, reinterpret_cast<WPARAM>(child->m_hWnd), 0);
    }
};
