#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"

#include <algorithm>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/base/objects/Archive.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Peers.h"

IMPLEMENT_SERIAL(CZavuToolbarEditBoxButton, CZavuToolbarButton, 1)

CZavuToolbarEditCtrl::CZavuToolbarEditCtrl(CZavuToolbarEditBoxButton& button) : CZavuHostedEdit(button) {}

BOOL CZavuToolbarEditCtrl::PreTranslateMessage(MSG* message) {
    constexpr std::pair<WPARAM, UINT> kWithControl[] = {
        {VK_DELETE, WM_CLEAR}, {'C', WM_COPY}, {'V', WM_PASTE}, {'X', WM_CUT}};
    if (message->message == WM_KEYDOWN && ::GetKeyState(VK_CONTROL) < 0 && GetFocus() == this) {
        for (const auto& [key, action] : kWithControl) {
            if (message->wParam == key) {
                SendMessage(action);
                return TRUE;
            }
        }
    }
    return CZavuHostedEdit::PreTranslateMessage(message);
}

// ---- its window ----

CZavuToolbarEditBoxButton::~CZavuToolbarEditBoxButton() {
    CZavuToolbarEditBoxButton::OnGone();
}

void CZavuToolbarEditBoxButton::OnGone() {
    CZavuToolbarButton::OnGone();
    if (m_pEdit) {
        m_pEdit->DestroyWindow();
    }
}

void CZavuToolbarEditBoxButton::DestroyEdit() {
    if (const std::unique_ptr<CEdit> edit = std::move(m_pEdit)) {
        edit->DestroyWindow();
    }
}

std::unique_ptr<CEdit> CZavuToolbarEditBoxButton::CreateEdit(CWnd* parent, const CRect& place) {
    auto edit = std::make_unique<CZavuToolbarEditCtrl>(*this);
    if (!edit->Create(m_dwEditStyle, place, parent, nCommandId)) {
        return nullptr;
    }
    edit->SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    if (m_bFileBrowse) {
        edit->EnableFileBrowseButton();
    }
    edit->SetPrompt(m_strPrompt, m_clrPrompt, FALSE);
    return edit;
}

void CZavuToolbarEditBoxButton::OnChangeParentWnd(CWnd* parent) {
    CZavuControlButton::OnChangeParentWnd(parent);
    const HWND bar = parent ? parent->m_hWnd : nullptr;
    if (GetHwnd() && ::GetParent(GetHwnd()) == bar) {
        return;
    }
    if (GetHwnd()) {
        m_pEdit->GetWindowText(m_strContents);
    }
    DestroyEdit();
    const CZavuScopedValue setting(m_bSettingText, true);
    if (!bar || !(m_pEdit = CreateEdit(parent, CRect(rect.TopLeft(), CSize(m_nWidth, GlobalData().nTextHeightHorz))))) {
        return;
    }
    OnGlobalFontsChanged();
    EnableWindow(!CZavuToolBar::bCustomizeMode && !IsDisabled());
    m_pEdit->GetWindowTextLength() > 0 ? m_pEdit->GetWindowText(m_strContents) : WriteText();
    OnMove();
}

void CZavuToolbarEditBoxButton::OnGlobalFontsChanged() {
    if (GetHwnd()) {
        m_pEdit->SetFont(&GlobalData().fontRegular);
    }
}

void CZavuToolbarEditBoxButton::ShowEdit(BOOL show) {
    if (GetHwnd()) {
        m_pEdit->ShowWindow(show ? SW_SHOWNOACTIVATE : SW_HIDE);
        OnShowEdit(show);
    }
}

void CZavuToolbarEditBoxButton::OnShow(BOOL show) {
    ShowEdit(show && bVisible && m_bOnHorizontalBar);
    OnMove();
}

CSize CZavuToolbarEditBoxButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) {
    m_bOnHorizontalBar = horizontal;
    ShowEdit(bVisible && horizontal && !bOverflowHidden);
    MeasureLabel(dc, defaultSize.cy);
    return bVisible && horizontal ? CSize(m_nWidth, defaultSize.cy + sizeText.cy)
                                  : CZavuControlButton::OnCalculateSize(dc, defaultSize, horizontal);
}

void CZavuToolbarEditBoxButton::OnMove() {
    if (!IsWindowVisible()) {
        return;
    }
    // With its frame it is as high as a combo box, which draws its own frame a pixel further in when it is flat.
    const int height = GlobalData().nTextHeightHorz + GlobalData().Scale(6) - (bFlatLook ? 4 : 2);
    const int side = GlobalData().Scale(3);
    m_pEdit->SetWindowPos(nullptr, rect.left + side, GetCenteredTop(height), rect.Width() - 2 * side, height,
                          kPlaceOnly);
    // Who is typing keeps his place.
    if (!HasFocus()) {
        m_pEdit->SetSel(-1, 0);
    }
}

void CZavuToolbarEditBoxButton::GetEditFrameRect(CRect& frame) const {
    frame.SetRectEmpty();
    if (GetHwnd()) {
        m_pEdit->GetWindowRect(&frame);
        m_pEdit->GetParent()->ScreenToClient(&frame);
        frame.InflateRect(1, 1);
    }
}

// ---- its text ----

void CZavuToolbarEditBoxButton::SetEditText(const CString& text) {
    if (std::exchange(m_strContents, text) != text) {
        WriteText();
    }
}

void CZavuToolbarEditBoxButton::WriteText() {
    if (GetHwnd()) {
        const CZavuScopedValue setting(m_bSettingText, true);
        m_pEdit->SetWindowText(m_strContents);
    }
}

BOOL CZavuToolbarEditBoxButton::NotifyCommand(int code) {
    if (!GetHwnd() || code != EN_UPDATE) {
        return FALSE;
    }
    m_pEdit->GetWindowText(m_strContents);
    for (auto* const other : ButtonsOfCommand<CZavuToolbarEditBoxButton>(nCommandId, this)) {
        other->SetEditText(m_strContents);
    }
    return !m_bSettingText;
}

void CZavuToolbarEditBoxButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuControlButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuToolbarEditBoxButton*>(&source)) {
        m_dwEditStyle = other->m_dwEditStyle;
        m_bFileBrowse = other->m_bFileBrowse;
        SetEditText(other->m_strContents);
    }
}

void CZavuToolbarEditBoxButton::Serialize(CArchive& archive) {
    CZavuControlButton::Serialize(archive);
    if (archive.IsStoring()) {
        if (GetHwnd()) {
            m_pEdit->GetWindowText(m_strContents);
        }
        archive << m_nWidth << m_dwEditStyle << m_strContents;
        archive << m_nContextMenuId << m_bFileBrowse << m_strPrompt << m_clrPrompt;
        return;
    }
    LoadWidth(archive);
    archive >> m_dwEditStyle >> m_strContents;
    m_dwEditStyle = (m_dwEditStyle | WS_CHILD) & ~WS_POPUP;
    // One version left these two out again.
    const bool hasGap = GetAppWorkspace() && GetAppWorkspace()->GetDataVersion() == 0x70000;
    if (IsStoredSince(0x60410) && !hasGap) {
        archive >> m_nContextMenuId;
    }
    if (IsStoredSince(0x60720) && !hasGap) {
        archive >> m_bFileBrowse;
    }
    if (IsPromptStored()) {
        archive >> m_strPrompt >> m_clrPrompt;
    }
    WriteText();
}

// ---- drawing ----

CRect CZavuToolbarEditBoxButton::GetInvalidateRect() const {
    // A word of the label may be wider than the box.
    CRect wider = rect;
    wider.InflateRect(std::max<int>(0, (sizeText.cx - rect.Width() + 1) / 2), 0);
    return wider;
}

void CZavuToolbarEditBoxButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal,
                                       BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) {
    if (!IsWindowVisible()) {
        CZavuControlButton::OnDraw(dc, place, images, horizontal, customizing, highlighted, drawBorder, grayDisabled);
        return;
    }
    CRect frame;
    GetEditFrameRect(frame);
    CZavuVisualManager::GetInstance()->OnDrawEditBorder(dc, frame, LooksDisabled(customizing), !bFlatLook || m_bHot,
                                                        this);
    DrawLabel(dc, place, frame.bottom, highlighted);
}

int CZavuToolbarEditBoxButton::OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) {
    DrawLineWithBox(dc, line, selected, 8, 2);
    return line.Width();
}

// ---- tooltips and screen readers ----

BOOL CZavuToolbarEditBoxButton::OnUpdateToolTip(CWnd*, int, CToolTipCtrl& tip, CString& text) {
    if (!IsWindowVisible()) {
        return FALSE;
    }
    CString own;
    tip.AddTool(m_pEdit.get(), GetCustomToolTipText(own) ? own : text);
    return TRUE;
}

BOOL CZavuToolbarEditBoxButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    CZavuControlButton::FillAccessibilityData(bar, data);
    data.role = ROLE_SYSTEM_TEXT;
    data.defaultAction = u"Edit";
    data.value = m_strContents;
    return TRUE;
}
