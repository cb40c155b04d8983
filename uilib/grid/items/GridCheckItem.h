#pragma once

#include "uilib/grid/items/GridItem.h"

/// A truth value as a check box, with a label if it is given one. A press on the box or Space toggles it.
class CZavuGridCheckItem : public CZavuGridItem {
    DECLARE_SERIAL(CZavuGridCheckItem)

public:
    explicit CZavuGridCheckItem(bool checked = false, LPCTSTR label = nullptr);

    bool IsChecked() const { return GetValue().vt == VT_BOOL && GetValue().boolVal; }
    CString m_strCheckLabel;

    void Init() override;
    /// It has no editor, but can be toggled and cleared.
    bool CanChange(Change = Change::Any) const override {
        return !IsReadOnly() && CZavuGridItem::CanChange(Change::Choice);
    }
    void SetFlags() override { SetItemFlags(AlignMiddle); }
    void OnDrawValue(CDC* dc, CRect rect) override;
    void OnPrintValue(CDC* dc, CRect rect) override;
    CString GetValueTooltip() override { return IsTextClipped() ? m_strCheckLabel : CString(); }
    CRect GetValueTooltipRect() override;
    BOOL OnEditClick(UINT message, CPoint point) override;
    /// The second of two quick clicks.
    BOOL OnDblClick(CPoint point) override { return OnEditClick(WM_LBUTTONDOWN, point); }
    BOOL PushChar(UINT character) override;
    BOOL ReadFromArchive(CArchive& archive, BOOL testOnly) override;
    void WriteToArchive(CArchive& archive) override;

    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

private:
    CRect GetBoxRect(const CRect& rect) const;
    void Toggle();
};
