#include "uilib/grid/items/GridColorItem.h"

#include <cstdio>

#include "platform/base/Exception.h"
#include "platform/base/objects/Archive.h"
#include "platform/base/text/HostText.h"
#include "uilib/controls/edits/MaskEdit.h"
#include "uilib/controls/pickers/colors/ColorPopup.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/toolbars/PopupOwner.h"

namespace {

_variant_t ColorValue(COLORREF color) {
    return _variant_t(static_cast<LONG>(color));
}

CRect SquareOf(const CRect& rect) {
    return {rect.TopLeft(), CSize(rect.Height(), rect.Height())};
}

}  // namespace

/// Brings what the popup says to the grid, and closes the popup when the edit or the item ends.
class CZavuGridColorItem::PopupLink final : public CZavuPopupOwner {
public:
    explicit PopupLink(const CZavuGridItem& item) : m_Item(item) {}
    ~PopupLink() {
        if (m_Popup) {
            m_Popup->SetParentRibbonElement(nullptr);
            m_Popup->PostMessage(WM_CLOSE);
        }
    }

    CWnd* GetParentWnd() const override { return m_Item.GetOwnerGrid(); }
    CRect GetRect() const override { return m_Item.GetButtonRect(); }
    void OnPopupColor(COLORREF color) override { m_Item.GetOwnerGrid()->UpdateColor(color); }
    void SetDroppedDown(CZavuPopupMenu* popup) override {
        CZavuPopupMenu* former = std::exchange(m_Popup, CZavuWeakPtr<CZavuPopupMenu>(popup));
        if (former && !popup) {
            // Else its bar would hand the keyboard to the grid, not to the editor.
            former->SetParentRibbonElement(nullptr);
            m_Item.GetOwnerGrid()->RestoreCurrentItemEdit();
        }
    }

    CZavuWeakPtr<CZavuPopupMenu> m_Popup;

private:
    const CZavuGridItem& m_Item;
};

IMPLEMENT_SERIAL(CZavuGridColorItem, CZavuGridItem, VERSIONABLE_SCHEMA | 1)

CZavuGridColorItem::CZavuGridColorItem(COLORREF color) : CZavuGridItem(ColorValue(color)) {
    CZavuGridColorItem::SetFlags();
}

CZavuGridColorItem::~CZavuGridColorItem() = default;

void CZavuGridColorItem::SetColor(COLORREF color) {
    StoreValue(ColorValue(color));
    Redraw();
    ShowInEditor(GetLabel());
}

CString CZavuGridColorItem::FormatItem() {
    const COLORREF color = GetColor();
    CString text;
    if (color != kAutomatic) {
        text.Format(u"%02x%02x%02x", GetRValue(color), GetGValue(color), GetBValue(color));
    } else if (m_bShowingText) {
        text = m_strAutomaticLabel;
    }
    return text;
}

// ---- drawing ----

template <class Show>
void CZavuGridColorItem::ShowText(CRect rect, Show show) {
    rect.left += rect.Height();
    if (GetColor() != kAutomatic) {
        return show(rect);
    }
    const CZavuScopedValue showing(m_bShowingText, true);
    MarkLabelStale();
    show(rect);
    MarkLabelStale();
}

void CZavuGridColorItem::OnDrawValue(CDC* dc, CRect rect) {
    CRect swatch = SquareOf(rect);
    OnFillBackground(dc, swatch);
    ShowText(rect, [&](const CRect& room) { CZavuGridItem::OnDrawValue(dc, room); });
    const int inset = GlobalData().Scale(1);
    swatch.DeflateRect(inset + 1, inset + 1, inset, inset);
    dc->FillSolidRect(&swatch, GetShownColor());
    dc->Draw3dRect(&swatch, RGB(0, 0, 0), RGB(0, 0, 0));
}

void CZavuGridColorItem::OnPrintValue(CDC* dc, CRect rect) {
    ShowText(rect, [&](const CRect& room) { CZavuGridItem::OnPrintValue(dc, room); });
    if (const CRect swatch = GetOwnerGrid()->GetPrintedSwatch(SquareOf(rect)); !swatch.IsRectEmpty()) {
        dc->FillSolidRect(&swatch, GetShownColor());
        DrawOutline(dc, swatch);
    }
}

CRect CZavuGridColorItem::GetValueTooltipRect() {
    CRect rect = GetRect();
    rect.left += rect.Height();
    return rect;
}

// ---- editing ----

void CZavuGridColorItem::AdjustInPlaceEditRect(CRect& editRect, CRect& spinRect) {
    CZavuGridItem::AdjustInPlaceEditRect(editRect, spinRect);
    editRect.left += GetRect().Height();
}

BOOL CZavuGridColorItem::OnEdit(const CPoint*) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    if (!grid || !grid->m_hWnd || !CanChange(Change::Choice)) {
        return FALSE;
    }
    DestroyInPlaceEdit();
    CRect place;
    CRect spin;
    AdjustInPlaceEditRect(place, spin);
    auto edit = std::make_unique<CZavuMaskEdit>();
    edit->EnableMask(u"AAAAAA", u"______", u' ');
    edit->SetValidChars(u"01234567890ABCDEFabcdef");
    edit->SetPrompt(m_strAutomaticLabel);
    const DWORD style = WS_CHILD | WS_VISIBLE | (CanChange() ? 0 : ES_READONLY);
    if (!edit->Create(style, place, grid, CZavuGridCtrl::kEditorId)) {
        return FALSE;
    }
    edit->SetWindowText(FormatItem());
    OpenEditor(std::move(edit));
    return TRUE;
}

BOOL CZavuGridColorItem::TextToVar(const CString& text) {
    constexpr int kDigits = 6;
    const CString digits = CString(text).Trim();
    if (digits.IsEmpty()) {
        StoreValue(ColorValue(kAutomatic));
        return TRUE;
    }
    unsigned red = 0, green = 0, blue = 0;
    if (digits.GetLength() != kDigits || std::sscanf(ToUtf8(digits).c_str(), "%2x%2x%2x", &red, &green, &blue) != 3) {
        return FALSE;
    }
    StoreValue(ColorValue(RGB(red, green, blue)));
    return TRUE;
}

// ---- the popup ----

CWnd* CZavuGridColorItem::GetPopup() const {
    return m_pLink ? static_cast<CZavuPopupMenu*>(m_pLink->m_Popup) : nullptr;
}

void CZavuGridColorItem::DoClickButton(CPoint) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    if (!CanChange(Change::Choice)) {
        return;
    }
    SetButtonPressed(true);
    Redraw();
    auto* popup =
        new CColorPopup(m_Palette, GetColor(), nullptr, nullptr, nullptr, {}, m_nColumns, 0, 0, m_clrAutomatic);
    CZavuColorBar* bar = popup->GetMenuBar();
    if (!m_strOtherLabel.IsEmpty()) {
        bar->EnableOtherButton(m_strOtherLabel, !m_bSystemColorDialog);
    }
    if (!m_strAutomaticLabel.IsEmpty()) {
        bar->EnableAutomaticButton(m_strAutomaticLabel, m_clrAutomatic);
    }
    m_pLink = std::make_unique<PopupLink>(*this);
    popup->SetParentRibbonElement(m_pLink.get());
    CPoint corner(GetRect().left + 1, GetRect().bottom + 1);
    grid->ClientToScreen(&corner);
    if (!popup->Create(grid, corner.x, corner.y, nullptr, FALSE, TRUE)) {
        OnPopupGone();
    }
}

void CZavuGridColorItem::OnPopupGone() {
    SetButtonPressed(false);
    Redraw();
    if (CWnd* edit = GetInPlaceEdit()) {
        edit->SetFocus();
    }
}

void CZavuGridColorItem::DestroyInPlaceEdit() {
    m_pLink.reset();
    CZavuGridItem::DestroyInPlaceEdit();
}

BOOL CZavuGridColorItem::OnKillFocus(CWnd* taker) {
    const CWnd* popup = GetPopup();
    return !popup || (taker != popup && !popup->IsChild(taker));
}

// ---- archives ----

void CZavuGridColorItem::WriteToArchive(CArchive& archive) {
    CZavuGridItem::WriteToArchive(archive);
    archive << GetColor() << m_clrAutomatic << m_strAutomaticLabel << BOOL{m_bSystemColorDialog} << m_strOtherLabel
            << m_nColumns;
}

BOOL CZavuGridColorItem::ReadFromArchive(CArchive& archive, BOOL testOnly) {
    constexpr int kMostColumns = 256;
    const BOOL isRead = CZavuGridItem::ReadFromArchive(archive, testOnly);
    COLORREF color = 0, automatic = 0;
    CString automaticLabel, otherLabel;
    BOOL systemDialog = FALSE;
    int columns = 0;
    archive >> color >> automatic >> automaticLabel >> systemDialog >> otherLabel >> columns;
    if (columns < 0 || columns > kMostColumns) {
        throw CArchiveException(CArchiveException::genericException);
    }
    if (!testOnly) {
        StoreValue(ColorValue(color));
        m_clrAutomatic = automatic;
        m_strAutomaticLabel = automaticLabel;
        m_bSystemColorDialog = systemDialog != FALSE;
        m_strOtherLabel = otherLabel;
        m_nColumns = columns;
    }
    return isRead;
}
