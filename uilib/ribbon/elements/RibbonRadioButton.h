/*
 * A check box that differs in its accessible role and in how it is drawn, on the ribbon and in a
 * list; it adds no state.
 */
#pragma once

#include "uilib/ribbon/elements/RibbonCheckBox.h"

class CZavuRibbonRadioButton : public CZavuRibbonCheckBox {
    DECLARE_DYNCREATE(CZavuRibbonRadioButton)

public:
    using CZavuRibbonCheckBox::CZavuRibbonCheckBox;
    CZavuRibbonRadioButton() = default;

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    void OnDrawCheckBox(CDC* dc, CRect place) override;
    void OnDrawCheckBoxOnList(CDC* dc, CRect place, BOOL selected, BOOL highlighted) override;
};
