#pragma once

#include "platform/app/mdi/MDIFrameWnd.h"

/// The frame of one document inside a `CMDIFrameWnd`. Its menu and shortcuts are the main frame's while it is active.
class CMDIChildWnd : public CFrameWnd {
    DECLARE_DYNCREATE(CMDIChildWnd)

public:
    /// `rect` is in the client window. No parent: the program's main window.
    virtual BOOL Create(LPCTSTR className, LPCTSTR title, DWORD style = WS_CHILD | WS_VISIBLE | WS_OVERLAPPEDWINDOW,
                        const RECT& rect = rectDefault, CMDIFrameWnd* parent = nullptr,
                        CCreateContext* context = nullptr);
    /// Menu and shortcuts come from the document's template.
    BOOL LoadFrame(UINT id, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                   CCreateContext* context = nullptr) override;
    /// Both stay the caller's.
    void SetHandles(HMENU menu, HACCEL shortcuts);
    BOOL DestroyWindow() override;

    CMDIFrameWnd* GetMDIFrame() const;
    /// Without a command: as it is, or maximized where the active child is.
    void ActivateFrame(int command = -1) override;
    void MDIActivate() { GetMDIFrame()->MDIActivate(this); }
    void MDIMaximize() { GetMDIFrame()->MDIMaximize(this); }
    void MDIRestore() { GetMDIFrame()->MDIRestore(this); }
    void MDIDestroy() { DestroyWindow(); }

    CWnd* GetMessageBar() override;
    void OnUpdateFrameTitle(BOOL addToTitle) override;
    BOOL PreTranslateMessage(MSG* message) override;
    LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

    HMENU m_hMenuShared = nullptr;

protected:
    void OnMDIActivate(BOOL active, CWnd* activated, CWnd* deactivated);
    DECLARE_MESSAGE_MAP()
};
