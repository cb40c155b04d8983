#pragma once

#include <vector>

#include "platform/app/controls/ListBox.h"
#include "platform/controls/simple/ButtonMessages.h"

/// The user changed a check.
inline constexpr int CLBN_CHKCHANGE = 40;

/// A list whose rows have check boxes. Its window is owner-drawn, of one height, and has strings.
class CCheckListBox : public CListBox {
    DECLARE_DYNAMIC(CCheckListBox)

public:
    BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) override {
        return CListBox::Create(style | LBS_OWNERDRAWFIXED | LBS_HASSTRINGS, rect, parent, id);
    }

    /// BST_UNCHECKED for rows that are not there.
    int GetCheck(int index) const;
    void SetCheck(int index, int check);
    BOOL IsEnabled(int index) const;
    /// A row that is not enabled is shown grey and keeps its check.
    void Enable(int index, BOOL enable = TRUE);

    /// The row at a point, or -1, and whether its check box is there.
    int CheckFromPoint(CPoint point, BOOL& inCheck) const;

    void DrawItem(LPDRAWITEMSTRUCT item) override;

protected:
    virtual void DrawCheck(CDC* dc, const CRect& place, int check, bool isEnabled);
    /// What rows are added and removed is seen here, whoever handles the messages before.
    LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    DECLARE_MESSAGE_MAP()

private:
    struct Mark {
        int check = BST_UNCHECKED;
        bool isEnabled = true;
    };

    static RECT CheckRect(const RECT& row);
    Mark* MarkOf(int index);
    const Mark* MarkOf(int index) const { return const_cast<CCheckListBox*>(this)->MarkOf(index); }
    void Toggle(int index);
    void RedrawRow(int index);
    void Tell(int code) const;

    std::vector<Mark> m_marks;
};
