#include "uilib/grid/items/GridCheckItem.h"

#include <cmath>

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_SERIAL(CZavuGridCheckItem, CZavuGridItem, VERSIONABLE_SCHEMA | 1)

CZavuGridCheckItem::CZavuGridCheckItem(bool checked, LPCTSTR label)
    : CZavuGridItem(_variant_t(checked)), m_strCheckLabel(label) {
    CZavuGridCheckItem::SetFlags();
}

void CZavuGridCheckItem::Init() {
    CZavuGridItem::Init();
    AllowEdit(FALSE);
}

// ---- drawing ----

CRect CZavuGridCheckItem::GetBoxRect(const CRect& rect) const {
    const int size = GetOwnerGrid()->GetButtonWidth();
    CRect box = rect;
    box.DeflateRect(0, GlobalData().Scale(2));
    if (m_strCheckLabel.IsEmpty()) {
        box.left = rect.CenterPoint().x - size / 2;
    }
    box.right = box.left + size;
    if (const int height = box.Height(); size > height) {
        box.left = box.CenterPoint().x - height / 2;
        box.right = box.left + height;
    } else if (size < height) {
        const UINT flags = GetItemFlags();
        box.top = (flags & AlignTop)      ? rect.top
                  : (flags & AlignBottom) ? rect.bottom - size
                                          : rect.CenterPoint().y - size / 2;
        box.bottom = box.top + size;
    }
    return box;
}

void CZavuGridCheckItem::OnDrawValue(CDC* dc, CRect rect) {
    constexpr int kLabelGap = 4;
    const COLORREF textColor = OnFillBackground(dc, rect);
    const CRect box = GetBoxRect(rect);
    CZavuVisualManager::GetInstance()->OnDrawCheckBox(dc, box, FALSE, IsChecked(), IsEnabled());
    if (m_strCheckLabel.IsEmpty()) {
        return;
    }
    const CZavuTextColorScope color(dc, textColor);
    const int gap = GlobalData().Scale(kLabelGap);
    SetTextClipped(GetOwnerGrid()->DoDrawText(dc, m_strCheckLabel,
                                              CRect(box.right + gap, box.top, rect.right, box.bottom),
                                              DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS));
}

void CZavuGridCheckItem::OnPrintValue(CDC* dc, CRect rect) {
    const CZavuGridCtrl* grid = GetOwnerGrid();
    CRect text = rect;
    text.left = rect.right = rect.left + grid->GetButtonWidth();
    text.left += GetTextMargin() * grid->GetPrintInfo().scale.cx;
    CZavuGridPrinting::PrintCentered(dc, m_strCheckLabel, text, text & grid->GetPrintClipRect());
    const CRect box = grid->GetPrintedSwatch(rect);
    if (IsChecked() && !box.IsRectEmpty()) {
        CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kCheck, box, CZavuMenuImages::kBlack, box.Size());
    }
}

CRect CZavuGridCheckItem::GetValueTooltipRect() {
    CRect rect = GetRect();
    if (!m_strCheckLabel.IsEmpty()) {
        rect.left += GetOwnerGrid()->GetButtonWidth();
    }
    return rect;
}

// ---- toggling ----

void CZavuGridCheckItem::Toggle() {
    SetValue(_variant_t(!IsChecked()));
    GetOwnerGrid()->TellReadersOf(EVENT_OBJECT_STATECHANGE, GetOwnerRow(), this);
    NotifyChanged();
}

BOOL CZavuGridCheckItem::OnEditClick(UINT message, CPoint point) {
    const CZavuGridCtrl* grid = GetOwnerGrid();
    CRect box = GetRect();
    box.right = box.left + grid->GetButtonWidth();
    const bool isPress = message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN;
    if (!isPress || GetInPlaceEdit() || !CanChange() || (!m_strCheckLabel.IsEmpty() && !box.PtInRect(point))) {
        return CZavuGridItem::OnEditClick(message, point);
    }
    Toggle();
    return TRUE;
}

BOOL CZavuGridCheckItem::PushChar(UINT character) {
    if (character != VK_SPACE || !CanChange()) {
        return FALSE;
    }
    Toggle();
    return TRUE;
}

// ---- archives ----

BOOL CZavuGridCheckItem::ReadFromArchive(CArchive& archive, BOOL testOnly) {
    const BOOL result = CZavuGridItem::ReadFromArchive(archive, testOnly);
    CString label;
    archive >> label;
    if (!testOnly) {
        m_strCheckLabel = label;
    }
    return result;
}

void CZavuGridCheckItem::WriteToArchive(CArchive& archive) {
    CZavuGridItem::WriteToArchive(archive);
    archive << m_strCheckLabel;
}

// ---- screen readers ----

HRESULT CZavuGridCheckItem::get_accName(VARIANT child, BSTR* name) {
    if (!name || child.vt != VT_I4 || child.lVal != kEditorChild || m_strCheckLabel.IsEmpty()) {
        return CZavuGridItem::get_accName(child, name);
    }
    *name = ::SysAllocString(m_strCheckLabel);
    return S_OK;
}

HRESULT CZavuGridCheckItem::get_accRole(VARIANT child, VARIANT* role) {
    const HRESULT result = CZavuGridItem::get_accRole(child, role);
    if (result == S_OK && child.lVal == kEditorChild) {
        role->lVal = ROLE_SYSTEM_CHECKBUTTON;
    }
    return result;
}

HRESULT CZavuGridCheckItem::get_accState(VARIANT child, VARIANT* state) {
    const HRESULT result = CZavuGridItem::get_accState(child, state);
    if (result == S_OK && child.lVal == kEditorChild && IsChecked()) {
        state->lVal |= STATE_SYSTEM_CHECKED;
    }
    return result;
}

HRESULT CZavuGridCheckItem::accDoDefaultAction(VARIANT child) {
    if (child.vt != VT_I4 || child.lVal != kEditorChild || !CanChange()) {
        return S_FALSE;
    }
    Toggle();
    return S_OK;
}
