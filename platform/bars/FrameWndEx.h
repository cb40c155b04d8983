#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/BasePane.h"
#include "platform/bars/ToolBarButton.h"

class CMFCBaseToolBar;
class CMFCMenuBar;
class CMFCToolBar;

/// Which bars can be moved by the user is fixed: none. The mode is kept for who asks.
enum AFX_DOCK_TYPE { DT_UNDEFINED, DT_IMMEDIATE, DT_STANDARD, DT_SMART };
class CDockingManager {
public:
    static void SetDockingMode(AFX_DOCK_TYPE mode) { s_mode = mode; }
    static AFX_DOCK_TYPE GetDockingMode() { return s_mode; }

private:
    inline static AFX_DOCK_TYPE s_mode = DT_STANDARD;
};

/// Has the frame make an empty toolbar for the user. lParam: its name. Answers the `CMFCToolBar*`, or null.
extern const UINT AFX_WM_CREATETOOLBAR;

/// A frame whose menu, toolbar and status bar are drawn by the program's look.
class CFrameWndEx : public CFrameWnd {
    DECLARE_DYNCREATE(CFrameWndEx)

public:
    static constexpr int kMostUserToolBars = 10;

    CFrameWndEx();
    ~CFrameWndEx() override;

    BOOL LoadFrame(UINT id, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                   CCreateContext* context = nullptr) override;
    /// Bars stand in the order in which they were docked.
    void DockPane(CBasePane* bar);
    BOOL EnableAutoHidePanes(DWORD) { return TRUE; }
    /// A right click on a bar then gives a menu that shows and hides the toolbars, with `customizeCommand` below them
    /// unless it is 0. A toolbar's number is the command that shows and hides it.
    void EnablePaneMenu(BOOL enable, UINT customizeCommand, const CString& customizeLabel);
    /// The toolbars that were made with AFX_WM_CREATETOOLBAR; null behind the last.
    CMFCToolBar* GetUserToolBarByIndex(int index) const;
    /// The bars ask their update handlers now. For times when the program's own loop does not come to rest.
    void UpdateBars();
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
    void OnContextMenu(CWnd* window, CPoint point);
    void OnEnterIdle(UINT why, CWnd* who);
    BOOL OnPaneCheck(UINT id);
    void OnUpdatePaneMenu(CCmdUI* ui);
    LRESULT OnToolbarCreateNew(WPARAM, LPARAM name);
    DECLARE_MESSAGE_MAP()

private:
    /// The bar that the keyboard works; null for none.
    CMFCBaseToolBar* KeyboardBar() const;
    void GoToNextBar();

    CMFCToolBar* ToolBarOf(UINT id) const;
    void FillPaneMenu(CMenu& menu) const;

    struct PaneMenu {
        UINT customizeCommand;
        CString customizeLabel;
    };

    std::vector<CBasePane*> bars_;
    std::vector<std::unique_ptr<CMFCToolBar>> userToolBars_;
    std::optional<PaneMenu> paneMenu_;
};
