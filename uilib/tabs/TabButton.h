#pragma once

#include "uilib/controls/buttons/Button.h"

/// One of the small buttons beside the tabs of a `CZavuTabWnd`.
class CZavuTabButton : public CZavuButton {
public:
    /// Signs of `CZavuMenuImages`; their colour is chosen at each painting.
    void SetGlyphs(int glyph, int disabledGlyph = -1);
    int GetGlyph() const { return m_nGlyph; }
    /// What screen readers call it, and with `asToolTip` the tooltip, too.
    void SetName(UINT textId, bool asToolTip);
    /// In the parent; empty takes it out of sight.
    void Place(const CRect& rect);
    const CRect& GetPlace() const { return m_rectPlace; }
    /// Keeps it pressed while its menu is open.
    void SetMenuShown(bool shown);

    BOOL IsHighlighted() const override { return m_bMenuShown || CZavuButton::IsHighlighted(); }
    BOOL IsPushed() const override { return m_bMenuShown || CZavuButton::IsPushed(); }
    HRESULT get_accName(VARIANT child, BSTR* name) override;

protected:
    void OnFillBackground(CDC* dc, const CRect& rect) override;
    void OnDrawBorder(CDC* dc, CRect& rect, UINT itemState) override;

private:
    CString m_strName;
    CRect m_rectPlace;
    int m_nGlyph = -1;
    int m_nDisabledGlyph = -1;
    bool m_bMenuShown = false;
};
