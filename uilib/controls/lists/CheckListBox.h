#pragma once

#include "platform/app/controls/CheckListBox.h"
#include "uilib/controls/lists/ListBox.h"

/// A list box with a check box before each row. The parent gets CLBN_CHKCHANGE for what the user changes.
class CZavuCheckListBox : public CZavuListBox {
    DECLARE_DYNAMIC(CZavuCheckListBox)

public:
    CZavuCheckListBox() { m_bShowChecks = TRUE; }

    /// BS_AUTOCHECKBOX or BS_AUTO3STATE; with BS_CHECKBOX and BS_3STATE only the program changes checks.
    int m_nCheckKind = BS_AUTOCHECKBOX;

    /// 0 off, 1 on, 2 neither.
    int GetCheck(int index) const override { return RowOf(index).nCheck; }
    void SetCheck(int index, int check, BOOL redraw = TRUE);
    /// Rows that are not off.
    int GetCheckCount() const;
    /// Disabled rows keep theirs.
    void ApplyCheckToSelection(int check);

    void ActOnItem(int item) override;

protected:
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    DECLARE_MESSAGE_MAP()

private:
    bool IsAutomatic() const { return m_nCheckKind != BS_CHECKBOX && m_nCheckKind != BS_3STATE; }
    bool CanToggle(int index) const { return IsAutomatic() && IsItemEnabled(index) && !IsCaptionItem(index); }
    /// Answers the new check.
    int Advance(int index);
};
