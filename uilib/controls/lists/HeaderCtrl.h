#pragma once

#include <map>

#include "platform/app/controls/HeaderCtrl.h"
#include "uilib/themes/ControlState.h"

/// The titles above the columns of a list, drawn through the look, with an arrow on each sorted column.
class CZavuHeaderCtrl : public CHeaderCtrl, public CZavuHeaderState {
    DECLARE_DYNAMIC(CZavuHeaderCtrl)

public:
    BOOL m_bMultiColumnSort = FALSE;
    BOOL m_bLookStyle = FALSE;  ///< in the colours of the look; its list tells

    /// `add` keeps the other sorted columns, where several may be sorted. A negative column leaves none sorted, and
    /// does not repaint.
    void SetSortState(int column, BOOL ascending = TRUE, BOOL add = FALSE);
    /// 1 ascending, -1 descending, 0 not sorted.
    int GetSortState(int column) const;

    /// Item -1 is the room behind the last.
    virtual void DrawHeaderItem(CDC* dc, int item, CRect rect, BOOL pressed, BOOL highlighted);
    virtual void FillHeaderBackground(CDC* dc);
    /// In the direction of `m_bSortAscending`.
    virtual void DrawSortArrow(CDC* dc, CRect rect);
    virtual void DrawHeader(CDC* dc);

    void PreSubclassWindow() override;
    CWnd* GetControlWnd() override { return this; }
    BOOL IsDrawnByLook() const override { return m_bLookStyle; }
    BOOL IsInBarColors() const override { return !m_bInDialog; }

protected:
    int OnCreate(LPCREATESTRUCT create);
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnSetLookStyle(WPARAM on, LPARAM);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnPaint();
    LRESULT OnPrintClient(WPARAM dc, LPARAM parts);
    LRESULT OnInsertItem(WPARAM, LPARAM);
    LRESULT OnDeleteItem(WPARAM place, LPARAM);
    DECLARE_MESSAGE_MAP()

    BOOL m_bSortAscending = TRUE;  ///< of the item that is being drawn

private:
    void FindDialog();
    int ItemAt(CPoint point);
    void SetHotItem(int item);
    /// These take their place off `rect`.
    void DrawSortMark(CDC* dc, int item, CRect& rect, bool isPressed);
    void DrawPictures(CDC* dc, const HDITEM& item, CRect& rect) const;

    std::map<int, int> m_mapSortState;
    HFONT m_hFont = nullptr;
    int m_nHotItem = -1;
    bool m_bButtonDown = false;
    bool m_bPrintingSelf = false;
    bool m_bTracking = false;
    bool m_bInDialog = false;
};
