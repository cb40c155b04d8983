#include "uilib/tabs/TabButton.h"

#include "uilib/foundation/LocalResource.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/themes/VisualManager.h"

void CZavuTabButton::SetGlyphs(int glyph, int disabledGlyph) {
    if (glyph == m_nGlyph && disabledGlyph == m_nDisabledGlyph) {
        return;
    }
    m_nGlyph = glyph;
    m_nDisabledGlyph = disabledGlyph;
    SetStdImage(glyph, 0, disabledGlyph);
    if (m_hWnd) {
        Invalidate();
    }
}

void CZavuTabButton::SetName(UINT textId, bool asToolTip) {
    m_strName = LibraryString(textId);
    if (asToolTip && m_hWnd) {
        SetTooltip(m_strName);
    }
}

void CZavuTabButton::Place(const CRect& rect) {
    if (std::exchange(m_rectPlace, rect) != rect) {
        MoveWindow(rect);
    }
}

void CZavuTabButton::SetMenuShown(bool shown) {
    m_bMenuShown = shown;
    RedrawWindow();
}

HRESULT CZavuTabButton::get_accName(VARIANT, BSTR* name) {
    if (!name) {
        return E_INVALIDARG;
    }
    *name = ::SysAllocString(m_strName.GetString());
    return S_OK;
}

void CZavuTabButton::OnFillBackground(CDC* dc, const CRect& rect) {
    CWnd* const parent = GetParent();
    CZavuVisualManager::GetInstance()->OnFillTabButton(dc, rect, this, dynamic_cast<CZavuBaseTabWnd*>(parent));
    if (auto* const tabs = dynamic_cast<CZavuTabWnd*>(parent)) {
        SetStdImage(m_nGlyph, tabs->GetButtonStyle(this), m_nDisabledGlyph);
    }
}

void CZavuTabButton::OnDrawBorder(CDC* dc, CRect& rect, UINT itemState) {
    CZavuVisualManager::GetInstance()->OnDrawTabButtonBorder(dc, rect, this, itemState,
                                                             dynamic_cast<CZavuBaseTabWnd*>(GetParent()));
}
