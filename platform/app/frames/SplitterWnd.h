#pragma once

#include <utility>
#include <vector>

#include "platform/app/core/Ids.h"
#include "platform/app/core/WndItems.h"
#include "platform/app/frames/View.h"
#include "platform/windows/input/MousePress.h"

/// Panes side by side and one above another, with bars between them that the user moves by mouse or keyboard.
class CSplitterWnd : public CWnd, public WndItems {
    DECLARE_DYNAMIC(CSplitterWnd)

public:
    CSplitterWnd() = default;

    virtual BOOL CreateStatic(CWnd* parent, int rows, int columns, DWORD style = WS_CHILD | WS_VISIBLE,
                              UINT id = AFX_IDW_PANE_FIRST);
    /// Makes the window of a pane; the size holds until the user moves a bar.
    virtual BOOL CreateView(int row, int column, CRuntimeClass* viewClass, SIZE size, CCreateContext* context);

    int GetRowCount() const { return static_cast<int>(m_rows.size()); }
    int GetColumnCount() const { return static_cast<int>(m_columns.size()); }
    CWnd* GetPane(int row, int column) const { return GetDlgItem(IdFromRowCol(row, column)); }
    int IdFromRowCol(int row, int column) const { return static_cast<int>(AFX_IDW_PANE_FIRST) + row * 16 + column; }
    BOOL IsChildPane(CWnd* window, int* row = nullptr, int* column = nullptr) const;
    CWnd* GetActivePane(int* row = nullptr, int* column = nullptr) const;
    void SetActivePane(int row, int column, CWnd* window = nullptr);
    virtual void ActivateNext(BOOL previous = FALSE);

    /// The size as it is now. What is set counts from the next layout on.
    void GetRowInfo(int row, int& size, int& smallest) const;
    void SetRowInfo(int row, int size, int smallest);
    void GetColumnInfo(int column, int& size, int& smallest) const;
    void SetColumnInfo(int column, int size, int smallest);
    virtual void RecalcLayout();

    /// Gives the keyboard to a bar, or to the next one.
    virtual BOOL DoKeyboardSplit();

    int ItemCount() const override { return static_cast<int>(Bars().size()); }
    controls::AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override;
    void FocusItem(int item) override { GiveKeyboardTo(Bars()[static_cast<std::size_t>(item)]); }
    void ActOnItem(int) override {}

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;

protected:
    struct Lane {
        int smallest = 0;
        int wanted = 0;  ///< what the program or the user asked for
        int actual = 0;
    };
    /// A bar between two lanes.
    struct Bar {
        bool isVertical = true;
        int index = -1;  ///< of the lane before it; -1: none

        bool operator==(const Bar&) const = default;
    };

    virtual void OnDrawSplitter(CDC* dc, const CRect& bar, BOOL isVertical, BOOL isActive);

    void OnSize(UINT kind, int width, int height);
    void OnPaint();
    BOOL OnEraseBkgnd(CDC* dc);
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnKillFocus(CWnd* next);
    UINT OnGetDlgCode();
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    std::vector<Lane> m_rows;
    std::vector<Lane> m_columns;

private:
    std::vector<Bar> Bars() const;
    Bar HitTest(CPoint point) const;
    CRect BarRect(const Bar& bar) const;
    std::vector<Lane>& LanesOf(const Bar& bar) { return bar.isVertical ? m_columns : m_rows; }
    void GiveKeyboardTo(const Bar& bar);
    void MoveBar(const Bar& bar, int size);
    void BeginTracking(const Bar& bar);
    void EndTracking(bool keep);

    Bar tracked_;
    MousePress<int> press_;
    int grip_ = 0;  ///< from the bar's edge to where it was taken
    /// Of the lanes beside the bar, for Esc. In a small window they want more than they have.
    std::pair<int, int> wantedBefore_;
    HWND focusBefore_ = nullptr;
};
