#pragma once

#include "platform/bars/VisualManager.h"

/// The look of 2007: soft blue bars, warm highlights.
class CMFCVisualManagerOffice2007 : public CMFCVisualManager {
    DECLARE_DYNCREATE(CMFCVisualManagerOffice2007)

public:
    /// Blue is the one that there is.
    enum Style { Office2007_LunaBlue };
    static BOOL SetStyle(Style style, LPCTSTR path = nullptr);

    void OnFillBarBackground(CDC* dc, CBasePane* bar, CRect client, CRect clip, BOOL nonClient = FALSE) override;
    void OnFillButtonInterior(CDC* dc, CRect button, AFX_BUTTON_STATE state) override;
    void OnDrawButtonBorder(CDC* dc, CRect button, AFX_BUTTON_STATE state) override;
    void OnDrawSeparator(CDC* dc, CBasePane* bar, CRect place) override;
    COLORREF GetToolbarButtonTextColor(BOOL enabled, AFX_BUTTON_STATE state) override;
};
