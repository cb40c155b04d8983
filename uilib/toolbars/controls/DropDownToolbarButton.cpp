#include "uilib/toolbars/controls/DropDownToolbarButton.h"

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/controls/DropDownToolBar.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_SERIAL(CZavuDropDownToolbarButton, CZavuToolbarButton, VERSIONABLE_SCHEMA | 1)

namespace {

/// Of the triangle in the corner, with its distance from the edges.
int CornerSize() {
    return GlobalData().Scale(7) * (CZavuToolBar::bLargeIcons ? 2 : 1);
}

}  // namespace

CZavuDropDownToolbarButton::CZavuDropDownToolbarButton(LPCTSTR label, CZavuToolBar* toolbar)
    : m_pToolBar(toolbar), m_strLabel(label) {
    bLocked = TRUE;
    SetDefaultCommand(toolbar ? toolbar->GetButtonID(0) : 0);
}

CZavuDropDownToolbarButton::~CZavuDropDownToolbarButton() {
    CZavuDropDownToolbarButton::OnGone();
}

void CZavuDropDownToolbarButton::OnGone() {
    CZavuToolbarButton::OnGone();
    StopWaiting();
    CloseFrame();
}

void CZavuDropDownToolbarButton::SetDefaultCommand(UINT command) {
    nCommandId = command;
    m_nDefaultImage = 0;
    // The images of a locked bar are in the order of its buttons.
    for (int index = 0, image = 0; m_pToolBar && index < m_pToolBar->GetCount(); ++index) {
        const CZavuToolbarButton& button = *m_pToolBar->GetButton(index);
        if (!button.IsSeparator() && button.nCommandId == command) {
            m_bDefaultIsUserImage = button.bUserImage;
            m_strDefaultText = button.strText;
            m_nDefaultImage = button.bUserImage ? button.iUserImage : image;
            return;
        }
        image += button.IsSeparator() ? 0 : 1;
    }
}

void CZavuDropDownToolbarButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarButton::OnChangeParentWnd(parent);
    bShowText = bUserImage = FALSE;
    strText.Empty();
}

// ---- pressing and holding ----

BOOL CZavuDropDownToolbarButton::OnClick(CWnd*, BOOL) {
    if (m_pWaiting) {
        m_pWaiting->StopWaiting();
    }
    if (m_pFrame) {
        CloseFrame();
    } else if (pParentWnd) {
        m_nTimer = ::SetTimer(nullptr, 0, m_nHoldDelay, OnTimer);
        m_pWaiting = this;
    }
    return FALSE;
}

void CZavuDropDownToolbarButton::OnTimer(HWND, UINT, UINT_PTR, DWORD) {
    if (CZavuDropDownToolbarButton* const button = m_pWaiting) {
        button->StopWaiting();
        button->DropDownToolbar();
    }
}

void CZavuDropDownToolbarButton::StopWaiting() {
    if (m_pWaiting == this) {
        m_pWaiting = nullptr;
        ::KillTimer(nullptr, std::exchange(m_nTimer, 0));
    }
}

BOOL CZavuDropDownToolbarButton::OnClickUp() {
    StopWaiting();
    const bool wasOpen = m_pFrame != nullptr;
    CloseFrame();
    return wasOpen;
}

void CZavuDropDownToolbarButton::OnCancelMode() {
    StopWaiting();
    Redraw();
}

BOOL CZavuDropDownToolbarButton::DropDownToolbar(CWnd* window) {
    window = window ? window : pParentWnd;
    if (!m_pToolBar || m_pFrame || !window) {
        return FALSE;
    }
    const auto* const bar = dynamic_cast<CZavuToolBar*>(pParentWnd);
    CPoint anchor = !bar || bar->IsHorizontal() ? CPoint(rect.left - 1, rect.bottom) : CPoint(rect.right + 1, rect.top);
    window->ClientToScreen(&anchor);
    m_pFrame = new CZavuDropDownFrame;
    m_pFrame->m_pOwnerButton = this;
    if (!m_pFrame->Create(window, anchor.x, anchor.y, m_pToolBar)) {
        m_pFrame = nullptr;
        return FALSE;
    }
    if (auto* const menuBar = dynamic_cast<CZavuMenuBar*>(pParentWnd)) {
        menuBar->SetDroppedDownButton(this);
    }
    Redraw();
    return TRUE;
}

void CZavuDropDownToolbarButton::CloseFrame() {
    if (m_pFrame) {
        m_pFrame->DestroyWindow();
    }
}

void CZavuDropDownToolbarButton::OnFrameClosed() {
    m_pFrame = nullptr;
    nStyle &= ~TBBS_PRESSED;
    if (auto* const menuBar = dynamic_cast<CZavuMenuBar*>(pParentWnd)) {
        menuBar->SetDroppedDownButton(nullptr);
    }
    // The frame has had the release that its bar still waits for.
    if (auto* const bar = dynamic_cast<CZavuToolBar*>(pParentWnd); bar && bar->GetButton(bar->iPressed) == this) {
        bar->iPressed = bar->iHighlighted = bar->iHot = -1;
    }
    Redraw();
}

// ---- drawing ----

CSize CZavuDropDownToolbarButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) {
    if (nCommandId == 0 && m_pToolBar) {
        SetDefaultCommand(m_pToolBar->GetButtonID(0));
    }
    const CZavuScopedValue image(iImage, m_nDefaultImage);
    const CZavuScopedValue shown(bShowImage, TRUE);
    const CSize size = CZavuToolbarButton::OnCalculateSize(dc, defaultSize, horizontal);
    return bVisible ? size + CSize(CornerSize() / 2 + (CZavuToolBar::bLargeIcons ? 2 : 1), 0) : size;
}

void CZavuDropDownToolbarButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL horizontal,
                                        BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) {
    FillInterior(dc, place, highlighted);
    if (m_pToolBar) {
        CRect area = place;
        area.right -= CornerSize() / 2 + 1;
        DrawDefaultCommand(dc, area, horizontal, highlighted, grayDisabled);
    }
    DrawCorner(dc, place);
    const bool isDown = m_pFrame || IsDown();
    if (!customizing && drawBorder && HasHotBorder() && (isDown || ShowsHotBorder(highlighted))) {
        CZavuVisualManager::GetInstance()->OnDrawButtonBorder(
            dc, this, place, isDown && IsRealCommand(nCommandId) ? kPressed : kHighlighted);
    }
}

CZavuToolBarImages* CZavuDropDownToolbarButton::GetDefaultImages() const {
    if (m_bDefaultIsUserImage) {
        return CZavuToolBar::pUserImages;
    }
    const bool isLarge = CZavuToolBar::bLargeIcons && m_pToolBar->imagesLockedLarge.GetCount() > 0;
    return isLarge ? &m_pToolBar->imagesLockedLarge : &m_pToolBar->imagesLocked;
}

void CZavuDropDownToolbarButton::DrawDefaultCommand(CDC* dc, const CRect& area, BOOL horizontal, BOOL highlighted,
                                                    BOOL grayDisabled) {
    const CString label = m_strDefaultText.IsEmpty() ? CommandTip(nCommandId) : m_strDefaultText;
    const CZavuScopedValue text(strText, bTextBelow && horizontal ? label : strText);
    const CZavuScopedValue drawing(m_bDrawing, true);
    const CZavuScopedValue image(iImage, m_nDefaultImage);
    const CZavuScopedValue shown(bShowImage, TRUE);
    const CZavuScopedValue unfilled(bNoInteriorFill, TRUE);
    const CZavuImagePass pass(GetDefaultImages(), m_pToolBar->GetScaledImageSize());
    CZavuToolbarButton::OnDraw(dc, area, GetDefaultImages(), horizontal, FALSE, highlighted, FALSE, grayDisabled);
}

void CZavuDropDownToolbarButton::DrawCorner(CDC* dc, const CRect& place) const {
    const int far = CornerSize() + 1;
    const int near = CornerSize() / 2 - (CZavuToolBar::bLargeIcons ? 1 : 0);
    const CPoint end = place.BottomRight() + (nStyle & TBBS_PRESSED ? CSize(1, 1) : CSize(0, 0));
    const POINT triangle[] = {end - CSize(far, near), end - CSize(near, near), end - CSize(near, far)};
    const CBrush fill(IsDisabled() ? GlobalData().clrBarShadow : GlobalData().clrBarText);
    const CZavuSelected brush(dc, fill.m_hObject);
    const CZavuSelected pen(dc, ::GetStockObject(NULL_PEN));
    dc->Polygon(triangle, static_cast<int>(std::size(triangle)));
}

// ---- customizing ----

int CZavuDropDownToolbarButton::OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) {
    const CZavuScopedValue text(strText, m_strLabel);
    return CZavuToolbarButton::OnDrawOnCustomizeList(dc, line, selected);
}

BOOL CZavuDropDownToolbarButton::OnCustomizeMenu(CMenu* menu) {
    for (const UINT item : {ID_ZAVU_BUTTON_COPY_IMAGE, ID_ZAVU_BUTTON_APPEARANCE, ID_ZAVU_BUTTON_IMAGE,
                            ID_ZAVU_BUTTON_TEXT, ID_ZAVU_BUTTON_IMAGE_AND_TEXT}) {
        menu->EnableMenuItem(item, MF_BYCOMMAND | MF_GRAYED);
    }
    return TRUE;
}

BOOL CZavuDropDownToolbarButton::ExportToMenuButton(CZavuToolbarMenuButton& item) const {
    if (!m_pToolBar || !CZavuToolbarButton::ExportToMenuButton(item)) {
        return FALSE;
    }
    CMenu menu;
    menu.CreatePopupMenu();
    for (const auto& button : m_pToolBar->buttons) {
        if (button->IsSeparator()) {
            menu.AppendMenu(MF_SEPARATOR);
        } else if (IsRealCommand(button->nCommandId)) {
            menu.AppendMenu(MF_STRING, button->nCommandId,
                            button->strText.IsEmpty() ? CommandTip(button->nCommandId) : button->strText);
        }
    }
    item.nCommandId = 0;
    item.strText = m_strLabel;
    item.SetImage(-1);
    item.bShowImage = FALSE;
    item.CreateFromMenu(menu);
    return TRUE;
}

void CZavuDropDownToolbarButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarButton::CopyFrom(source);
    dwItemData = 0;
    if (const auto* const other = dynamic_cast<const CZavuDropDownToolbarButton*>(&source)) {
        m_pToolBar = other->m_pToolBar;
        m_nResource = other->m_nResource;
        m_strLabel = other->m_strLabel;
        SetDefaultCommand(nCommandId);
    }
}

void CZavuDropDownToolbarButton::Serialize(CArchive& archive) {
    CZavuToolbarButton::Serialize(archive);
    if (archive.IsStoring()) {
        // Known also when the toolbar has gone before.
        m_nResource = m_pToolBar ? m_pToolBar->uiResourceId : m_nResource;
        archive << m_nResource << m_strLabel << m_nDefaultImage;
        return;
    }
    archive >> m_nResource >> m_strLabel >> m_nDefaultImage;
    const auto& bars = CZavuToolBar::GetAllToolbars();
    const auto found = std::ranges::find_if(bars, [this](const CZavuToolBar* bar) {
        return m_nResource != 0 && bar->uiResourceId == m_nResource && dynamic_cast<const CZavuDropDownToolBar*>(bar);
    });
    m_pToolBar = found == bars.end() ? nullptr : *found;
    SetDefaultCommand(nCommandId);
}
