/*
 * Holds the program's single look and draws the plain one in system colours. The look is made when
 * first asked for, and the virtual drawing methods let a derived look replace them or fall back on
 * them.
 */
#include "platform/bars/VisualManager.h"

#include <memory>

#include "platform/app/drawing/Dc.h"
#include "platform/controls/common/Face.h"

IMPLEMENT_DYNCREATE(CMFCVisualManager, CObject)

namespace {

std::unique_ptr<CMFCVisualManager> current;

}  // namespace

// The former look is destroyed here, so a pointer from an earlier GetInstance must not be used
// afterwards. After null, the next GetInstance makes the plain look.
void CMFCVisualManager::SetDefaultManager(CRuntimeClass* look) {
    current.reset(look ? static_cast<CMFCVisualManager*>(look->CreateObject()) : nullptr);
}

CMFCVisualManager* CMFCVisualManager::GetInstance() {
    if (!current) {
        current = std::make_unique<CMFCVisualManager>();
    }
    return current.get();
}

void CMFCVisualManager::OnFillBarBackground(CDC* dc, CBasePane*, CRect client, CRect, BOOL) {
    dc->FillSolidRect(&client, ::GetSysColor(COLOR_BTNFACE));
}

void CMFCVisualManager::OnFillButtonInterior(CDC* dc, CRect button, AFX_BUTTON_STATE state) {
    if (state != ButtonsIsRegular) {
        // Pressed takes the larger share, 35 against 18, to stand out from highlighted.
        const int share = state == ButtonsIsPressed ? 35 : 18;
        dc->FillSolidRect(&button, controls::Mix(::GetSysColor(COLOR_BTNFACE), ::GetSysColor(COLOR_HIGHLIGHT), share));
    }
}

void CMFCVisualManager::OnDrawButtonBorder(CDC* dc, CRect button, AFX_BUTTON_STATE state) {
    if (state != ButtonsIsRegular) {
        const COLORREF edge = ::GetSysColor(COLOR_HIGHLIGHT);
        dc->Draw3dRect(&button, edge, edge);
    }
}

void CMFCVisualManager::OnDrawSeparator(CDC* dc, CBasePane*, CRect place) {
    // One pixel wide: a place from 10 to 16 gets its line at 13.
    dc->FillSolidRect(place.CenterPoint().x, place.top, 1, place.Height(), ::GetSysColor(COLOR_BTNSHADOW));
}

COLORREF CMFCVisualManager::GetToolbarButtonTextColor(BOOL enabled, AFX_BUTTON_STATE) {
    return ::GetSysColor(enabled ? COLOR_BTNTEXT : COLOR_GRAYTEXT);
}
