/*
 * Declares a bar of text panes, held in one vector from left to right. Create makes the window,
 * then SetIndicators fills the vector, and after that the other methods address panes by index.
 */
#pragma once

#include <vector>

#include "platform/app/core/Ids.h"
#include "platform/bars/BasePane.h"

// Styles are bits to be combined: 0x0C00 is a stretching pane that is greyed.
inline constexpr UINT SBPS_NORMAL = 0x0000;
inline constexpr UINT SBPS_NOBORDERS = 0x0100;
inline constexpr UINT SBPS_DISABLED = 0x0400;
inline constexpr UINT SBPS_STRETCH = 0x0800;

/// The line at the frame's foot: messages on the left, indicators on the right.
class CMFCStatusBar : public CBasePane {
    DECLARE_DYNAMIC(CMFCStatusBar)

public:
    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE | CBRS_BOTTOM, UINT id = AFX_IDW_STATUS_BAR);
    /// One pane for each number; its string gives text and width. The first one takes the rest of the bar.
    BOOL SetIndicators(const UINT* ids, int count);
    int GetCount() const { return static_cast<int>(m_panes.size()); }
    int CommandToIndex(UINT id) const;
    CString GetPaneText(int index) const { return m_panes[static_cast<std::size_t>(index)].text; }
    // With update set, the new text is painted before the call returns.
    BOOL SetPaneText(int index, LPCTSTR text, BOOL update = TRUE);
    void SetPaneInfo(int index, UINT id, UINT style, int width);
    UINT GetPaneStyle(int index) const { return m_panes[static_cast<std::size_t>(index)].style; }
    void SetPaneStyle(int index, UINT style);
    void GetItemRect(int index, RECT* rect) const;

    int CalcHeight(int width) override;
    void OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) override;

    LONG SelfRole() const override { return ROLE_SYSTEM_STATUSBAR; }
    int ItemCount() const override { return GetCount(); }
    controls::AccessibleItem DescribeItem(int item) override;
    // Panes only show something, so there is nothing to focus or to carry out.
    void FocusItem(int) override {}
    void ActOnItem(int) override {}

protected:
    void OnDrawBar(CDC* dc, const CRect& client) override;

    LRESULT OnSetText(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    struct Pane {
        UINT id = 0;
        UINT style = SBPS_NORMAL;
        // Of the text, in real pixels and without padding; not used while the pane stretches.
        int width = 0;
        CString text;
    };
    std::vector<Pane> m_panes;
};
