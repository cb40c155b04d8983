#include "uilib/toolbars/buttons/CustomizeMenuButton.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/KeyboardManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNCREATE(CZavuCustomizeMenuButton, CZavuToolbarMenuButton)

void CZavuCustomizeMenuButton::SetItem(int index, BOOL exists, BOOL addSeparator) {
    m_nIndex = index;
    m_bExists = exists;
    m_bAddSeparator = addSeparator;
    const CZavuToolBar* const toolbar = CustomizedToolBar;
    const CZavuToolbarButton* const button = toolbar && exists && !m_bSeparator ? toolbar->GetButton(index) : nullptr;
    m_bChecked = button && button->bVisible;
    if (index == kResetIndex && toolbar && !toolbar->CanBeRestored()) {
        m_bEnabled = FALSE;
    }
}

void CZavuCustomizeMenuButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarMenuButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuCustomizeMenuButton*>(&source)) {
        m_nIndex = other->m_nIndex;
        m_bChecked = other->m_bChecked;
        m_bSeparator = other->m_bSeparator;
        m_bExists = other->m_bExists;
        m_bAddSeparator = other->m_bAddSeparator;
        m_bEnabled = other->m_bEnabled;
        m_bRowsItem = other->m_bRowsItem;
    }
}

// ---- size and drawing ----

CSize CZavuCustomizeMenuButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) {
    if (m_bSeparator) {
        return {0, GlobalData().Scale(4)};
    }
    if (m_bRowsItem) {
        return CZavuToolbarMenuButton::OnCalculateSize(dc, defaultSize, horizontal);
    }
    strText = BeforeTab(strText.IsEmpty() ? CommandTip(nCommandId) : strText);
    if (g_pKeyboardManager && bMenuItemMode && !IsSystemCommand(nCommandId)) {
        UpdateShortcutText();
    }
    // The item's own size, which is measured and not estimated, and the column of check marks before it.
    const int spacing = CZavuVisualManager::GetInstance()->GetMenuImageMargin();
    const CSize checkColumn(CZavuToolBar::GetMenuImageSize().cx + 3 * spacing + 3, bMenuItemMode ? 2 : 2 + spacing);
    return CZavuToolbarMenuButton::OnCalculateSize(dc, defaultSize, horizontal) + checkColumn;
}

void CZavuCustomizeMenuButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal,
                                      BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) {
    if (m_bRowsItem) {
        CZavuToolbarMenuButton::OnDraw(dc, place, nullptr, horizontal, customizing, highlighted, drawBorder,
                                       grayDisabled);
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const int spacing = look->GetMenuImageMargin();
    const int imageWidth = CZavuToolBar::GetMenuImageSize().cx;
    CRect row = place;
    if (m_bSeparator) {
        row.left = spacing + 2 * imageWidth;
        look->OnDrawSeparator(dc, dynamic_cast<CZavuToolBar*>(pParentWnd), row, FALSE);
        return;
    }
    --row.bottom;
    const bool isReset = m_nIndex == kResetIndex;
    highlighted = highlighted && m_bEnabled;
    const CZavuScopedValue<UINT> style(nStyle, !m_bEnabled                 ? TBBS_DISABLED
                                               : m_bChecked && highlighted ? TBBS_CHECKED
                                                                           : 0);
    if (highlighted) {
        CRect light(row.left + 2, row.top, row.right - 1, row.bottom);
        if (!look->IsHighlightWholeMenuItem() && !isReset) {
            light.left += 5 * spacing + 2 * imageWidth;
        }
        COLORREF text = CLR_NONE;
        look->OnFillMenuImageRect(dc, this, light, text);
    }
    const CRect check(CPoint(row.left + spacing + 1, row.top), CSize(imageWidth + spacing + 2, row.Height() - 1));
    DrawCheckArea(dc, check, highlighted);
    nStyle &= ~TBBS_CHECKED;
    row.left = check.right;
    DrawMenuItem(dc, row, isReset ? nullptr : images, customizing, highlighted, grayDisabled || !m_bEnabled, TRUE);
}

void CZavuCustomizeMenuButton::DrawCheckArea(CDC* dc, const CRect& place, BOOL highlighted) {
    if (!m_bChecked) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    CRect box = place;
    box.DeflateRect(0, 1, 1, 1);
    if (!look->IsOwnerDrawMenuCheck()) {
        const CZavuScopedValue<UINT> style(nStyle, nStyle | TBBS_CHECKED);
        FillInterior(dc, box, highlighted);
        if (highlighted && look->m_bMarkHighlightedMenuItems) {
            nStyle |= TBBS_MARKED;
        }
        look->OnDrawMenuImageRectBorder(dc, this, box, kPressed);
    }
    look->OnDrawMenuCheck(dc, this, box, highlighted, FALSE);
}

BOOL CZavuCustomizeMenuButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    const CZavuScopedValue<UINT> style(nStyle, (m_bChecked ? TBBS_CHECKED : 0) | (m_bEnabled ? 0 : TBBS_DISABLED));
    return CZavuToolbarMenuButton::FillAccessibilityData(bar, data);
}

// ---- a click ----

BOOL CZavuCustomizeMenuButton::OnClickMenuItem() {
    CZavuToolBar* const toolbar = CustomizedToolBar;
    auto* const menuBar = dynamic_cast<CZavuToolBar*>(pParentWnd);
    if (m_bSeparator || !m_bEnabled || !toolbar || !menuBar) {
        return TRUE;
    }
    menuBar->iHot = menuBar->ButtonToIndex(this);
    if (m_bRowsItem) {
        if (toolbar->IsSameRowAsSibling()) {
            toolbar->SetTwoRowsWithSibling();
        } else {
            toolbar->MoveSiblingToRow();
        }
        return FALSE;
    }
    if (m_nIndex == kResetIndex) {
        toolbar->PostMessage(DOVAVUDAVE_RESETRPROMPT);
        return FALSE;
    }
    if (m_bExists) {
        ToggleButton(*toolbar, *menuBar);
    } else {
        PutButtonBack(*toolbar, *menuBar);
    }
    return TRUE;
}

void CZavuCustomizeMenuButton::PutButtonBack(CZavuToolBar& toolbar, CZavuToolBar& menuBar) {
    if (m_nIndex < 0 || m_nIndex >= std::ssize(toolbar.resetItems)) {
        return;
    }
    const CZavuToolbarButton& original = *toolbar.resetItems[static_cast<std::size_t>(m_nIndex)];
    const int end = toolbar.GetCount() - (toolbar.pChevron ? 1 : 0);
    const int index = toolbar.InsertButtonCopy(original, std::min(m_nIndex, end));
    if (index < 0) {
        return;
    }
    for (const auto& button : menuBar.buttons) {
        auto* const item = dynamic_cast<CZavuCustomizeMenuButton*>(button.get());
        if (item && item->m_bExists && item->m_nIndex >= index && item->m_nIndex != kResetIndex) {
            ++item->m_nIndex;
        }
    }
    m_nIndex = index;
    m_bExists = m_bChecked = TRUE;
    if (m_bAddSeparator && !(toolbar.GetButtonStyle(index + 1) & TBBS_SEPARATOR)) {
        toolbar.InsertSeparator();
    }
    LayOutToolbar(toolbar, menuBar);
}

void CZavuCustomizeMenuButton::ToggleButton(CZavuToolBar& toolbar, CZavuToolBar& menuBar) {
    CZavuToolbarButton* const button = toolbar.GetButton(m_nIndex);
    if (!button) {
        return;
    }
    m_bChecked = button->bVisible = !button->bVisible;
    if (CZavuToolbarButton* const next = toolbar.GetButton(m_nIndex + 1); next && next->IsSeparator()) {
        next->bVisible = m_bChecked;
    }
    LayOutToolbar(toolbar, menuBar);
}

void CZavuCustomizeMenuButton::LayOutToolbar(CZavuToolBar& toolbar, CZavuToolBar& menuBar) {
    menuBar.Invalidate();
    toolbar.RecalcLayout();
    toolbar.AdjustSizeToLayout();
    RedrawToolbar();
    CZavuPopupMenu::UpdateAllShadows();
}

void CZavuCustomizeMenuButton::RedrawToolbar() {
    if (CZavuToolBar* const toolbar = CustomizedToolBar; toolbar && toolbar->m_hWnd) {
        if (CWnd* const parent = toolbar->GetParent()) {
            parent->RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_UPDATENOW | RDW_ERASE | RDW_INVALIDATE);
        }
        toolbar->RedrawChevron();
    }
}
