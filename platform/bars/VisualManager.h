#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"
#include "platform/graphics/gdi/GdiTypes.h"

class CBasePane;
class CDC;

/// How bars are drawn. One look holds for the whole program.
class CMFCVisualManager : public CObject {
    DECLARE_DYNCREATE(CMFCVisualManager)

public:
    enum AFX_BUTTON_STATE { ButtonsIsRegular = 0, ButtonsIsPressed = 1, ButtonsIsHighlighted = 2 };

    /// Makes the look of this class the program's; the plain one for null. Bars are drawn anew by who calls it.
    static void SetDefaultManager(CRuntimeClass* look);
    static CMFCVisualManager* GetInstance();

    virtual void OnFillBarBackground(CDC* dc, CBasePane* bar, CRect client, CRect clip, BOOL nonClient = FALSE);
    virtual void OnFillButtonInterior(CDC* dc, CRect button, AFX_BUTTON_STATE state);
    virtual void OnDrawButtonBorder(CDC* dc, CRect button, AFX_BUTTON_STATE state);
    virtual void OnDrawSeparator(CDC* dc, CBasePane* bar, CRect place);
    virtual COLORREF GetToolbarButtonTextColor(BOOL enabled, AFX_BUTTON_STATE state);
};
