#pragma once

#include "platform/app/controls/ListCtrl.h"
#include "uilib/controls/lists/HeaderCtrl.h"

/// A list view with the library's header. A click on a title sorts by that column; derived classes say how rows
/// compare, and may give each cell colours and a font.
class CZavuListCtrl : public CListCtrl {
    DECLARE_DYNAMIC(CZavuListCtrl)

public:
    /// The window goes before its header.
    ~CZavuListCtrl() override { DestroyWindow(); }

    BOOL m_bLookStyle = FALSE;  ///< ground, border and text are those of the look
    BOOL m_bTintSortedColumn = FALSE;

    virtual CZavuHeaderCtrl& GetThemedHeader() { return m_headerCtrl; }
    BOOL IsMultiColumnSort() { return GetThemedHeader().m_bMultiColumnSort; }

    /// With `add` the header keeps the arrows of other columns, where it allows several.
    virtual void SortByColumn(int column, BOOL ascending = TRUE, BOOL add = FALSE);
    /// Of two rows by their data, for ascending order: negative, 0 or positive. Equal rows keep their order.
    virtual int CompareRows(LPARAM, LPARAM, int) { return 0; }

    virtual COLORREF GetCellTextColor(int row, int column);
    virtual COLORREF GetCellBkColor(int row, int column);
    /// Null: the list's own.
    virtual HFONT GetCellFont(int, int, DWORD_PTR) { return nullptr; }

    virtual void AttachHeader();
    void PreSubclassWindow() override;

protected:
    void InitListCtrl();

    int OnCreate(LPCREATESTRUCT create);
    void OnStyleChanged(int kind, LPSTYLESTRUCT styles);
    void OnSysColorChange();
    LRESULT OnSetLookStyle(WPARAM on, LPARAM);
    LRESULT OnInsertColumn(WPARAM, LPARAM);
    LRESULT OnDeleteColumn(WPARAM place, LPARAM);
    void OnSize(UINT kind, int width, int height);
    void OnColumnClick(NMHDR* header, LRESULT* result);
    void OnCustomDraw(NMHDR* header, LRESULT* result);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnNcPaint();
    LRESULT OnPrint(WPARAM dc, LPARAM parts);
    DECLARE_MESSAGE_MAP()

    int m_nSortColumn = -1;
    BOOL m_bSortAscending = TRUE;

private:
    COLORREF DefaultBkColor();
    COLORREF SortedColumnColor();
    LRESULT PrepareCell(NMLVCUSTOMDRAW& draw);
    /// The chosen row looks like that of a tree.
    void UseLookSelection(NMLVCUSTOMDRAW& draw);

    CZavuHeaderCtrl m_headerCtrl;
    HGDIOBJ m_hCellFontOld = nullptr;
};
