/*
 * Declares a ribbon button that shows a check box where others show an image. The regular and
 * compact sizes both forward to GetIntermediateSize, so the element never changes shape when room
 * gets short. A derived class can replace the two virtual box methods and keep the layout around
 * them.
 */
#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// A check box before a text. A click sends the command; whether it is checked is the application's answer.
class CZavuRibbonCheckBox : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonCheckBox)

public:
    CZavuRibbonCheckBox() = default;
    CZavuRibbonCheckBox(UINT id, LPCTSTR text) : CZavuRibbonButton(id, text) {}

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CSize GetRegularSize(CDC* dc) override { return GetIntermediateSize(dc); }
    CSize GetCompactSize(CDC* dc) override { return GetIntermediateSize(dc); }
    CSize GetIntermediateSize(CDC* dc) override;
    BOOL OnDrawMenuImage(CDC*, CRect) override { return FALSE; }
    void OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                      BOOL highlighted) override;
    void OnDraw(CDC* dc) override;
    BOOL HasImageArea() const override { return FALSE; }
    BOOL CanShowImage() const override { return FALSE; }

    virtual void OnDrawCheckBox(CDC* dc, CRect place);
    virtual void OnDrawCheckBoxOnList(CDC* dc, CRect place, BOOL selected, BOOL highlighted);

protected:
    // Keyboard focus counts as highlighting, and a disabled box shows neither.
    bool LooksHighlighted() const { return (IsHighlighted() || IsFocused()) && !IsDisabled(); }
    // A press shows only while the box is also highlighted or focused.
    bool LooksPressed() const { return IsPressed() && LooksHighlighted(); }
};
