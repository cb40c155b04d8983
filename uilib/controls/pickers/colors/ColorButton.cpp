/*
 * Shows a colour on a button and drops a palette below it when clicked. ShowPalette makes this
 * button the popup's owner, SetDroppedDown stores the popup in m_pPopup, and OnPopupColor takes
 * the choice and sends BN_CLICKED to the parent. That notification is reflected back here first,
 * so OnClicked uses m_pPopup to tell it from a user's click.
 */
#include "uilib/controls/pickers/colors/ColorButton.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/pickers/colors/ColorPopup.h"
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"

IMPLEMENT_DYNAMIC(CZavuColorButton, CZavuButton)

BEGIN_MESSAGE_MAP(CZavuColorButton, CZavuButton)
ON_CONTROL_REFLECT_EX(BN_CLICKED, OnClicked)
ON_WM_DESTROY()
END_MESSAGE_MAP()

CZavuColorButton::~CZavuColorButton() {
    ClosePalette();
}

void CZavuColorButton::OnDestroy() {
    ClosePalette();
    CZavuButton::OnDestroy();
}

void CZavuColorButton::SetColor(COLORREF color) {
    m_Color = color;
    if (m_hWnd) {
        Invalidate();
    }
}

CRect CZavuColorButton::GetRect() const {
    CRect client;
    GetClientRect(&client);
    return client;
}

// ---- the palette ----

BOOL CZavuColorButton::OnClicked() {
    // While the palette is open, the click is our own word to the parent.
    if (m_pPopup) {
        // FALSE lets the reflected notification go on to the parent; TRUE below keeps the opening
        // click from it.
        return FALSE;
    }
    ShowPalette();
    return TRUE;
}

void CZavuColorButton::ShowPalette() {
    ClosePalette();
    CPoint corner(0, GetRect().bottom);
    ClientToScreen(&corner);
    auto* const popup =
        new CColorPopup(m_colors, m_Color, m_strAutomatic, m_strOther, nullptr, {}, -1, -1, -1, m_clrAutomatic);
    popup->SetParentRibbonElement(this);
    popup->Create(this, corner.x, corner.y, nullptr, FALSE, TRUE);
}

void CZavuColorButton::ClosePalette() {
    // The member is cleared before the window goes, so a nested or second call, as from the
    // destructor after OnDestroy, finds nothing to close.
    if (CZavuPopupMenu* const popup = std::exchange(m_pPopup, nullptr)) {
        popup->pParentRibbonElement = nullptr;
        popup->DestroyWindow();
    }
}

void CZavuColorButton::OnPopupColor(COLORREF color) {
    SetColor(color);
    ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), BN_CLICKED),
                  reinterpret_cast<LPARAM>(m_hWnd));
}

// ---- its face ----

void CZavuColorButton::OnDraw(CDC* dc, const CRect& rect, UINT itemState) {
    const CZavuGlobalData& data = GlobalData();
    const bool isDisabled = (itemState & ODS_DISABLED) != 0;
    CRect arrow = rect;
    // The arrow gets two image widths: in a rectangle 60 wide with images 9 wide it starts at 42,
    // where the swatch ends.
    arrow.left = arrow.right - 2 * CZavuMenuImages::Size().cx;
    CZavuMenuImages::DrawCentered(
        dc, CZavuMenuImages::kArrowDown, arrow,
        isDisabled ? CZavuMenuImages::kGray : CZavuMenuImages::GetSetForBackground(data.clrBarFace));
    CRect swatch(rect.left, rect.top, arrow.left, rect.bottom);
    swatch.DeflateRect(data.Scale(3), data.Scale(3), 0, data.Scale(3));
    // A disabled button keeps the swatch's frame but shows no colour.
    if (!isDisabled) {
        dc->FillSolidRect(swatch, m_Color == CLR_NONE ? m_clrAutomatic : m_Color);
    }
    dc->Draw3dRect(swatch, data.clrBarShadow, data.clrBarShadow);
}

HRESULT CZavuColorButton::get_accValue(VARIANT, BSTR* value) {
    if (!value) {
        return E_INVALIDARG;
    }
    *value = ::SysAllocString(m_Color == CLR_NONE ? m_strAutomatic : CZavuToolBarColorButton::NameOf(m_Color));
    return S_OK;
}
