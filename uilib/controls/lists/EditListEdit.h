#pragma once

#include "uilib/controls/edits/Edit.h"

class CZavuEditListBase;

/// The field in which a row of an edit list is typed.
class CZavuEditListEdit : public CZavuEdit {
public:
    /// `list` hears of the browse button. While it is in place, the field keeps its size and its frame.
    void SetParentList(CZavuEditListBase* list, BOOL inPlace);
    void OnBrowse() override;

protected:
    void OnWindowPosChanging(LPWINDOWPOS position);
    DECLARE_MESSAGE_MAP()

private:
    CZavuEditListBase* m_pOwnerList = nullptr;
    bool m_bInPlace = false;
};
