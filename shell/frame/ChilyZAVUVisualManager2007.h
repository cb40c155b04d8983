#pragma once

#include "platform/app/drawing/GdiObject.h"
#include "platform/bars/VisualManagerOffice2007.h"

/// The look of the main window: the frame's bars are white, and the toolbar carries the product's logo.
class CChilyZAVUVisualManager2007 : public CMFCVisualManagerOffice2007 {
    DECLARE_DYNCREATE(CChilyZAVUVisualManager2007)

public:
    static void SetBars(const CBasePane* menuBar, const CBasePane* toolBar, const CBasePane* statusBar);

    void OnFillBarBackground(CDC* dc, CBasePane* bar, CRect client, CRect clip, BOOL nonClient = FALSE) override;

private:
    void DrawLogo(CDC* dc, const CRect& bar);

    CBitmap m_logo;
};
