#pragma once

#include "platform/app/frames/MiniFrameWnd.h"
#include "uilib/grid/columns/GridColumnListBox.h"

/// The floating window with a grid's hidden columns. Closing only hides it; it goes with its grid.
class CZavuGridColumnChooser : public CMiniFrameWnd {
    DECLARE_DYNAMIC(CZavuGridColumnChooser)

public:
    explicit CZavuGridColumnChooser(CZavuGridColumnsInfo& columns) : m_List(columns) {}

    using CMiniFrameWnd::Create;
    /// It takes its size from the columns, and moves into the work area.
    BOOL Create(CZavuGridCtrl* grid, const CRect& rect, CWnd* parent);
    /// Lists the hidden columns anew.
    void Refresh();
    void SetThemed(BOOL themed);
    CZavuGridColumnListBox& GetList() { return m_List; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnClose();
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    void TrimSystemMenu();
    CSize Measure();

    CZavuGridColumnListBox m_List;
    CZavuGridCtrl* m_pGrid = nullptr;
};
