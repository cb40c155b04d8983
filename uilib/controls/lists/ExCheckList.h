#pragma once

#include <vector>

#include "platform/app/controls/CheckListBox.h"

/// The platform's check list, in which the user may be kept from changing single checks. Such rows look and select like
/// any other. After every double click the parent gets CLBN_CHKCHANGE, since it may have changed a check in answer.
class CZavuExCheckList : public CCheckListBox {
    DECLARE_DYNAMIC(CZavuExCheckList)

public:
    /// Both throw `CInvalidArgException` for a row that is not there.
    void SetItemCheckable(int index, BOOL checkable = TRUE);
    BOOL IsItemCheckable(int index) const;

protected:
    void DrawCheck(CDC* dc, const CRect& place, int check, bool isEnabled) override;
    LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    DECLARE_MESSAGE_MAP()

private:
    bool IsLocked(int index) const;
    /// Whether the point is on a check that can't be changed. Then it beeps.
    bool IsOnLockedCheck(CPoint point) const;
    void Require(int index) const;

    std::vector<bool> m_locked;  ///< by row; rows behind its end are not
};
