#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/core/WndItems.h"

/// A field of usual colours, to be chosen by mouse or arrow keys. Tells its parent with LBN_SELCHANGE.
class ColorPalette : public CWnd, public WndItems {
public:
    static constexpr int kColumns = 8;
    static constexpr int kRows = 6;

    BOOL Create(const RECT& rect, CWnd* parent, UINT id);
    /// -1: none of these.
    int GetSelected() const { return selected_; }
    COLORREF GetColor() const { return ColorOf(selected_); }
    void Select(COLORREF color);

    LONG SelfRole() const override { return ROLE_SYSTEM_LIST; }
    int ItemCount() const override { return kColumns * kRows; }
    controls::AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return selected_; }
    void FocusItem(int item) override { Choose(item); }
    void ActOnItem(int item) override;

protected:
    void OnPaint();
    LRESULT OnPrintClient(WPARAM wParam, LPARAM lParam);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    static COLORREF ColorOf(int index);
    CRect CellRect(int index) const;
    void Choose(int index);
    void Draw(CDC& dc);

    int selected_ = -1;
};
