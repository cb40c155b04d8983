#pragma once

#include "uilib/grid/items/GridItem.h"

/// A date and a time in the user's formats, edited in a date field.
class CZavuGridDateTimeItem : public CZavuGridItem {
    DECLARE_SERIAL(CZavuGridDateTimeItem)

public:
    /// Any other number shows both.
    enum Parts : UINT { DateOnly = 2, TimeOnly = 4 };

    explicit CZavuGridDateTimeItem(DATE date = 0, UINT parts = 0);

    /// 0 for an item that was cleared.
    DATE GetDate() const { return GetValue().vt == VT_DATE ? GetValue().date : 0; }
    UINT GetParts() const { return m_nParts; }
    void SetParts(UINT parts);

    CString FormatItem() override;
    CWnd* CreateInPlaceEdit(CRect rect, BOOL& defaultFormat) override;
    void AdjustInPlaceEditRect(CRect& editRect, CRect& spinRect) override;
    BOOL HasNewInput() const override;
    BOOL OnUpdateValue() override;
    BOOL PushChar(UINT character) override;
    BOOL OnKillFocus(CWnd* taker) override;
    void OnRefreshHook1() override { Redraw(); }
    void OnRefreshHook2() override { Redraw(); }
    BOOL ReadFromArchive(CArchive& archive, BOOL testOnly) override;
    void WriteToArchive(CArchive& archive) override;

private:
    UINT m_nParts;
};
