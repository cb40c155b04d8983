#pragma once

#include <vector>

#include "platform/app/core/Ids.h"
#include "uilib/docking/bars/ControlBar.h"
#include "uilib/themes/ControlState.h"
#include "uilib/themes/StatusBarState.h"

/// The line at the foot of a frame, in panes. The first one shows what the frame says about commands; the others have
/// the numbers of their update handlers. Panes are counted from 0.
class CZavuStatusBar : public CZavuControlBar, public CZavuStatusBarState {
    DECLARE_DYNCREATE(CZavuStatusBar)

public:
    ~CZavuStatusBar() override { DestroyOwnWindow(); }

    using CZavuControlBar::Create;
    /// It takes its place at the bottom of the frame.
    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE, UINT id = AFX_IDW_STATUS_BAR);

    // ---- panes; what names none that is there answers FALSE, 0 or an empty text ----

    /// One pane for each string. The first one stretches.
    BOOL SetIndicators(const UINT* ids, int count);
    int GetCount() const { return static_cast<int>(m_panes.size()); }
    /// -1: there is none.
    int CommandToIndex(UINT id) const;
    UINT GetItemID(int index) const { return Has(index) ? Pane(index).id : 0; }
    /// On the screen it is as wide as its text unless it has a width of its own.
    BOOL SetPaneInfo(int index, UINT id, UINT style, int width);
    BOOL SetPaneWidth(int index, int width);
    UINT GetPaneStyle(int index) const { return Has(index) ? Pane(index).state.style : 0; }
    /// `style`: bits of `CZavuStatusBarState`.
    BOOL SetPaneStyle(int index, UINT style);
    CString GetPaneText(int index) const { return Has(index) ? Pane(index).text : CString(); }
    BOOL SetPaneText(int index, LPCTSTR text, BOOL update = TRUE);
    /// CLR_NONE: the look's.
    BOOL SetPaneTextColor(int index, COLORREF color);
    /// Shows a progress instead of the text, up to `total`; 0 ends that.
    BOOL EnablePaneProgressBar(int index, int total, BOOL showText = FALSE, COLORREF bar = CLR_NONE,
                               COLORREF barEnd = CLR_NONE, COLORREF text = CLR_NONE);
    BOOL SetPaneProgress(int index, int current, BOOL update = TRUE);
    void GetItemRect(int index, RECT* rect) const;

    /// The panes from this one on lie on a ground of their own; -1: none do.
    void SetExtendedPanes(int first);
    BOOL GetExtendedArea(CRect& area) const override;

    BOOL AllowsInsertBefore() const override { return FALSE; }
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    void DoPaint(CDC* dc) override;
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;

protected:
    LRESULT OnSetText(WPARAM, LPARAM text);
    void OnLButtonDown(UINT keys, CPoint point);
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    DECLARE_MESSAGE_MAP()

private:
    struct PaneData {
        UINT id = 0;
        CZavuPaneState state{0, CLR_NONE};
        int width = 0;
        CString text;
        int total = 0;  ///< of the progress; 0: there is none
        int current = 0;
        BOOL showsText = FALSE;
        COLORREF bar = CLR_NONE;
        COLORREF barEnd = CLR_NONE;
        COLORREF barText = CLR_NONE;
    };

    bool Has(int index) const { return index >= 0 && index < GetCount(); }
    PaneData& Pane(int index) { return m_panes[static_cast<std::size_t>(index)]; }
    const PaneData& Pane(int index) const { return m_panes[static_cast<std::size_t>(index)]; }
    int WidthOf(const PaneData& pane) const;
    /// Empty while the frame cannot be sized by it.
    CRect GetSizeGrip() const;
    void Repaint(int index, BOOL now);
    void DrawPane(CDC* dc, int index);

    std::vector<PaneData> m_panes;
    int m_nFirstExtended = -1;
};
