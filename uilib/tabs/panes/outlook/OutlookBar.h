#pragma once

#include <set>

#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingCBWrapper.h"
#include "uilib/foundation/settings/SettingsSection.h"

class CZavuOutlookBarPane;
class CZavuOutlookWnd;

/// A pane whose pages are opened by wide buttons that are stacked above and below the open one. As a navigation pane
/// it has a caption instead, and all buttons at the bottom, under a splitter.
class CZavuOutlookBar : public CZavuBaseTabbedBar {
    DECLARE_SERIAL(CZavuOutlookBar)

public:
    CZavuOutlookBar();
    ~CZavuOutlookBar() override;
    void OnGone() override;

    /// With `kBarDockable` it docks itself; without, it is a fixed bar of its frame.
    virtual BOOL Create(LPCTSTR caption, CWnd* parent, const RECT& rect, UINT id, DWORD style,
                        DWORD controlBarStyle = kBarDockable, CCreateContext* context = nullptr);
    /// Null without a window.
    CZavuOutlookWnd* GetOutlookWnd() const;

    void SetNavigationPaneMode(BOOL on = TRUE);
    bool IsNavigationPaneMode() const { return m_bNavigationPane; }
    /// It stays the caller's; null is the usual one.
    void SetButtonsFont(CFont* font);
    CFont* GetButtonsFont() const { return m_pButtonsFont; }

    /// A page of the user's, which the bar owns and saves. Null when it cannot be made, or there are too many.
    CZavuOutlookBarPane* CreateCustomPage(LPCTSTR name);

    // ---- for derived bars ----

    /// One of the tab window's scroll buttons was pressed.
    virtual void OnScroll(BOOL /*down*/) {}
    /// FALSE: the page opens at once.
    virtual BOOL OnBeforeAnimation(int /*page*/) { return TRUE; }
    virtual void OnAfterAnimation(int /*page*/) {}

    // ---- as a tabbed bar ----

    BOOL AllowsInsertBefore() const override { return FALSE; }
    BOOL CanAcceptBar(const CZavuBaseControlBar* bar) const override;
    int GetDockingStatus(CPoint point, int sensitivity) override;
    void GetTabArea(CRect& top, CRect& bottom) const override;
    /// The only page never floats.
    BOOL FloatTab(CWnd* window, int tab, int method, BOOL hide = FALSE) override;
    BOOL AutoDestroyWhenEmpty() const override { return CanFloat(); }
    BOOL HandlesTabsState() const override { return !m_bNavigationPane; }
    BOOL IsTabCaptionSync() const override { return m_bNavigationPane || CZavuBaseTabbedBar::IsTabCaptionSync(); }
    bool ListsTabsInMenu() const override { return false; }
    void GetBarName(CString& name) const override { name = m_strName; }

    /// Also the user's pages and the number of large buttons. Pages that are there already stay as they are.
    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    CZavuOutlookBarPane* AddCustomPage(UINT id, LPCTSTR name);
    CString GetPagesSection(LPCTSTR profile, int index, UINT extraId) const;
    void FreePageIds();
    /// With those that others have put on a shared list, and that never were here.
    bool ListPages(CZavuRegistry& store, bool isShared = true) const;

    /// Those of all bars' custom pages.
    static inline std::multiset<UINT> m_UsedPageIds;
    std::vector<std::pair<UINT, std::unique_ptr<CZavuOutlookBarPane>>> m_CustomPages;
    CZavuSettingsSection::Known m_KnownPages;
    CString m_strPagesSection;  ///< where they were loaded from; empty until then
    bool m_bNavigationPane = false;
    CFont* m_pButtonsFont = nullptr;
    CString m_strName;
};

/// What makes a page of an Outlook bar a pane. Another pane that is dropped on it makes an Outlook bar of the two. The
/// object goes with its window.
class CZavuOutlookBarDockingPane : public CZavuDockingCBWrapper {
    DECLARE_SERIAL(CZavuOutlookBarDockingPane)

public:
    CZavuOutlookBarDockingPane();
};
