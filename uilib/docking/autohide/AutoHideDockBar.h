#pragma once

#include "uilib/docking/bars/DockBar.h"

class CZavuAutoHideToolBar;

/// The strip at one edge of a frame that holds the buttons of auto-hidden panes, in one row.
class CZavuAutoHideDockBar : public CZavuDockBar {
    DECLARE_DYNCREATE(CZavuAutoHideDockBar)

public:
    BOOL CanAcceptBar(const CZavuBaseControlBar* bar) const override;
    /// Behind the last one.
    void DockControlBar(CZavuControlBar* bar, int method, const RECT* rect = nullptr) override;
    void RepositionRows(const CRect& client) override;
    /// The toolbar's group docks again, as the tabs of one bar. Null: every group.
    void UnSetAutoHideMode(CZavuAutoHideToolBar* toolBar);

    static inline int m_nGap = 0;
    static inline int m_nStartMargin = 0;

    // The corners that the strips of the neighbouring edges take.
    int m_nStartOffset = 0;
    int m_nEndOffset = 0;

protected:
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()
};
