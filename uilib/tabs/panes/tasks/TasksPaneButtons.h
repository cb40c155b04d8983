#pragma once

// The buttons on the toolbar of a tasks pane. Those with menus belong to the pane that is their parent or holds it.

#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

class CZavuTasksPane;

class CZavuTasksPaneNavigateButton : public CZavuToolbarButton {
    DECLARE_SERIAL(CZavuTasksPaneNavigateButton)

public:
    CZavuTasksPaneNavigateButton() { bLocked = TRUE; }
    CZavuTasksPaneNavigateButton(UINT command, int image, LPCTSTR text)
        : CZavuToolbarButton(command, image, text, FALSE, TRUE) {}
};

/// Back or forward, with a menu of the pages that lie that way.
class CZavuTasksPaneHistoryButton : public CZavuToolbarMenuButton {
    DECLARE_SERIAL(CZavuTasksPaneHistoryButton)

public:
    CZavuTasksPaneHistoryButton() { bLocked = TRUE; }
    CZavuTasksPaneHistoryButton(UINT command, int image, LPCTSTR text, BOOL userImage = FALSE);

    void RebuildMenu();
    /// Whether its command, which has come just now, is an entry of its menu. Answers so once.
    bool TakeMenuUse() { return std::exchange(m_bMenuUsed, false); }
    BOOL OnClick(CWnd* bar, BOOL delayed) override;
    CZavuPopupMenu* CreatePopupMenu() override;
    void OnChangeParentWnd(CWnd* parent) override;

private:
    CZavuTasksPane* m_pPane = nullptr;
    bool m_bMenuUsed = false;
};

/// Shows the active page's name, and drops the menu of all pages.
class CZavuTasksPaneMenuButton : public CZavuToolbarMenuButton {
    DECLARE_SERIAL(CZavuTasksPaneMenuButton)

public:
    explicit CZavuTasksPaneMenuButton(HMENU pages = nullptr);

    HMENU CreateMenu() const override;
    CZavuPopupMenu* CreatePopupMenu() override;
    void OnChangeParentWnd(CWnd* parent) override;

private:
    CZavuTasksPane* m_pPane = nullptr;
};
