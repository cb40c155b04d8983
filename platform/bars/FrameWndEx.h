#pragma once

#include <vector>

#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/BasePane.h"
#include "platform/bars/ToolBarButton.h"

class CMFCBaseToolBar;
class CMFCMenuBar;

/// Which bars can be moved by the user is fixed: none. The mode is kept for who asks.
enum AFX_DOCK_TYPE { DT_UNDEFINED, DT_IMMEDIATE, DT_STANDARD, DT_SMART };
class CDockingManager {
public:
    static void SetDockingMode(AFX_DOCK_TYPE mode) { s_mode = mode; }
    static AFX_DOCK_TYPE GetDockingMode() { return s_mode; }

private:
    inline static AFX_DOCK_TYPE s_mode = DT_STANDARD;
};

/// Sent to the frame when the user has made a toolbar.
extern const UINT AFX_WM_CREATETOOLBAR;

/// A frame whose menu, toolbar and status bar are drawn by the program's look.
class CFrameWndEx : public CFrameWnd {
    DECLARE_DYNCREATE(CFrameWndEx)

public:
    BOOL LoadFrame(UINT id, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                   CCreateContext* context = nullptr) override;
    /// Bars stand in the order in which they were docked.
    void DockPane(CBasePane* bar);
    BOOL EnableAutoHidePanes(DWORD) { return TRUE; }
    void EnablePaneMenu(BOOL, UINT, const CString&, UINT, BOOL = FALSE, BOOL = FALSE) {}
    /// Null when none is docked.
    CMFCMenuBar* GetMenuBar() const;

    /// Draws the picture in front of a menu's command. FALSE: there is none.
    virtual BOOL OnDrawMenuImage(CDC*, const CMFCToolBarMenuButton*, const CRect&) { return FALSE; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnInitMenuPopup(CMenu* menu, UINT index, BOOL isSystemMenu);
    void OnMenuSelect(UINT item, UINT flags, HMENU menu);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnMeasureItem(int id, LPMEASUREITEMSTRUCT item);
    void OnDrawItem(int id, LPDRAWITEMSTRUCT item);
    void OnSysCommand(UINT command, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    /// The bar that the keyboard works; null for none.
    CMFCBaseToolBar* KeyboardBar() const;
    void GoToNextBar();

    std::vector<CBasePane*> bars_;
};
