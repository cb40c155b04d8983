#pragma once

// What a tasks pane shows: pages of groups of tasks. After a change of a field, call the pane's `RecalcLayout`.

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/OwnedList.h"

class CZavuTasksPane;
class CZavuTasksPaneGroup;

class CZavuTasksPanePage : public CObject {
public:
    CZavuTasksPanePage(LPCTSTR name, CZavuTasksPane* pane) : m_strName(name), m_pPane(pane) {}

    virtual BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data);

    CString m_strName;
    CZavuTasksPane* m_pPane;
};

/// A link that sends a command, a label, a line, or the place of a child window.
class CZavuTasksPaneTask : public CZavuEnding<CObject> {
public:
    enum WindowAlignment { AlignFill = 0, AlignLeft = 1, AlignRight = 2, AlignCenter = 3 };

    explicit CZavuTasksPaneTask(CZavuTasksPaneGroup* group) : m_pGroup(group) {}

    bool IsLabel() const { return m_nCommand == 0; }
    /// The keyboard stops at it.
    bool IsSelectable() const { return m_bVisible && m_bEnabled && !m_bSeparator; }
    virtual BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data);

    CZavuTasksPaneGroup* m_pGroup;
    CString m_strName;
    int m_nIcon = -1;  ///< among the pane's task images
    UINT m_nCommand = 0;
    DWORD_PTR m_dwUserData = 0;
    CRect m_rect;  ///< empty while it is hidden
    bool m_bVisible = true;
    bool m_bEnabled = true;
    bool m_bSeparator = false;
    bool m_bBold = false;           ///< for labels
    COLORREF m_clrText = CLR_NONE;  ///< CLR_NONE: the look's
    COLORREF m_clrTextHot = CLR_NONE;

    HWND m_hWindow = nullptr;  ///< the pane places, shows and hides it, but does not own it
    int m_nWindowHeight = 0;
    int m_nCutAbove = 0;     ///< how much of that height lies above the view
    int m_nWindowWidth = 0;  ///< counts only together with an alignment
    int m_nWindowAlignment = AlignFill;
};

class CZavuTasksPaneGroup : public CZavuEnding<CObject> {
public:
    CZavuTasksPaneGroup(CZavuTasksPanePage* page, LPCTSTR name) : m_pPage(page), m_strName(name) {}

    void OnGone() override { windows::Life::LeaveAll(m_Tasks); }

    CZavuTasksPane& GetPane() const { return *m_pPage->m_pPane; }
    /// Without one it can be neither collapsed nor selected.
    bool HasCaption() const { return !m_strName.IsEmpty(); }
    /// It has one, and the caption is wide enough for it.
    bool ShowsIcon() const { return m_hIcon && m_sizeIcon.cx < m_rectCaption.Width() - m_rectCaption.Height(); }
    virtual BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data);

    CZavuTasksPanePage* m_pPage;
    CString m_strName;
    CZavuOwnedList<CZavuTasksPaneTask> m_Tasks;
    bool m_bBottom = false;   ///< as the last of its page it sinks to the bottom while nothing scrolls
    bool m_bSpecial = false;  ///< it stands out by its colours
    bool m_bCollapsed = false;
    CRect m_rectCaption;
    CRect m_rectArea;         ///< of the tasks, below the caption
    HICON m_hIcon = nullptr;  ///< the program's
    CSize m_sizeIcon;
    COLORREF m_clrText = CLR_NONE;  ///< of the caption; CLR_NONE: the look's
    COLORREF m_clrTextHot = CLR_NONE;
};
