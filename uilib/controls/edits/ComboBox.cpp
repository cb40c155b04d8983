#include "uilib/controls/edits/ComboBox.h"

#include "platform/app/core/Handlers.h"
#include "platform/windows/display/Metrics.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kTextInset = 4;
constexpr UINT kTextFormat = DT_NOPREFIX | DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS;

}  // namespace

IMPLEMENT_DYNAMIC(CZavuComboBox, CComboBox)

BEGIN_MESSAGE_MAP(CZavuComboBox, CComboBox)
ON_WM_CREATE()
ON_WM_CTLCOLOR()
ON_WM_KILLFOCUS()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_NCPAINT()
ON_WM_SETFOCUS()
ON_CONTROL_REFLECT_EX(CBN_CLOSEUP, OnCloseup)
ON_CONTROL_REFLECT_EX(CBN_DROPDOWN, OnDropdown)
ON_CONTROL_REFLECT_EX(CBN_EDITUPDATE, OnEditUpdate)
ON_CONTROL_REFLECT_EX(CBN_SELCHANGE, OnSelchange)
ON_MESSAGE(WM_SETTEXT, OnSetChoice)
ON_MESSAGE(CB_SETCURSEL, OnSetChoice)
END_MESSAGE_MAP()

/// The window goes before the edit part, whose end it would still hear of.
CZavuComboBox::~CZavuComboBox() {
    DestroyWindow();
}

// ---- prompt and error ----

void CZavuComboBox::PreSubclassWindow() {
    CZavuDrawnControl::PreSubclassWindow();
    UpdateEditPart();
}

int CZavuComboBox::OnCreate(LPCREATESTRUCT create) {
    const int result = CZavuDrawnControl::OnCreate(create);
    if (result != -1) {
        UpdateEditPart();
    }
    return result;
}

void CZavuComboBox::SetPrompt(LPCTSTR text, COLORREF color, BOOL redraw) {
    m_strCueText = text;
    m_clrCueText = color;
    UpdateEditPart();
    if (redraw) {
        RedrawAll();
    }
}

void CZavuComboBox::SetErrorText(LPCTSTR text, COLORREF color, BOOL redraw) {
    const bool isOther = m_strErrorText != CString(text) || m_clrError != color;
    m_strErrorText = text;
    m_clrError = color;
    UpdateEditPart();
    if (redraw && isOther) {
        RedrawAll();
    }
}

/// Where there is an edit box, it is the one that shows the texts.
void CZavuComboBox::UpdateEditPart() {
    if (!m_strCueText.IsEmpty() || !m_strErrorText.IsEmpty()) {
        AttachEditPart();
    }
    if (m_editPart.m_hWnd) {
        m_editPart.SetPrompt(m_strCueText, m_clrCueText);
        m_editPart.SetErrorText(m_strErrorText, m_clrError);
    }
}

void CZavuComboBox::AttachEditPart() {
    if (!m_hWnd || m_editPart.m_hWnd || IsSimple()) {
        return;
    }
    COMBOBOXINFO parts{};
    parts.cbSize = sizeof parts;
    const bool hasEdit = GetComboBoxInfo(&parts) && parts.hwndItem && parts.hwndItem != m_hWnd;
    if (hasEdit && !FromHandlePermanent(parts.hwndItem)) {
        m_editPart.SubclassWindow(parts.hwndItem);
        OnVisualManagerStyleChanged();
    }
}

void CZavuComboBox::OnVisualManagerStyleChanged() {
    if (m_editPart.m_hWnd) {
        m_editPart.SendMessage(ROVA_ONSETCONTROLVMMODE, static_cast<WPARAM>(m_bThemed));
    }
    RedrawAll();
}

bool CZavuComboBox::IsPromptShown() const {
    return !m_strErrorText.IsEmpty() || (!m_strCueText.IsEmpty() && GetWindowTextLength() == 0);
}

BOOL CZavuComboBox::OnEditUpdate() {
    SetErrorText(nullptr, m_clrError);
    return FALSE;
}

BOOL CZavuComboBox::OnSelchange() {
    OnEditUpdate();
    if (m_bThemed) {
        RedrawAll();
    }
    return FALSE;
}

/// The system has drawn the new text at once, in its own way.
LRESULT CZavuComboBox::OnSetChoice(WPARAM, LPARAM) {
    const CZavuWeakPtr self(this);
    const LRESULT result = Default();
    if (self && IsOwnerDrawn()) {
        RedrawAll();
    }
    return result;
}

void CZavuComboBox::RedrawAll() {
    if (m_hWnd) {
        RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_UPDATENOW | RDW_ALLCHILDREN | RDW_INVALIDATE);
    }
}

// ---- the button ----

CRect CZavuComboBox::GetButtonRect() const {
    const int border = 2 * LineWidth();
    CRect rect;
    GetClientRect(&rect);
    rect.left = rect.right - (::GetSystemMetrics(SM_CXVSCROLL) + 2 * border);
    rect.DeflateRect(border, border);
    return rect;
}

void CZavuComboBox::SetMouseOnButton(bool isOnButton) {
    if (std::exchange(m_bMouseOnButton, isOnButton) != isOnButton) {
        m_bButtonHot = isOnButton;
        const CRect button = GetButtonRect();
        RedrawWindow(&button, nullptr, RDW_UPDATENOW | RDW_INVALIDATE);
    }
}

void CZavuComboBox::OnMouseMove(UINT flags, CPoint point) {
    // While the list is open, the mouse is for the list.
    if ((flags & MK_LBUTTON) == 0 && !m_bDropped) {
        SetMouseOnButton(GetButtonRect().PtInRect(point));
    }
    if (m_bMouseOnButton) {
        TrackMouseLeave(this);
    }
    Default();
}

void CZavuComboBox::OnMouseLeave() {
    SetMouseOnButton(false);
    Default();
}

BOOL CZavuComboBox::OnDropdown() {
    m_bDropped = true;
    m_bMouseOnButton = m_bButtonHot = false;
    RedrawAll();
    return FALSE;
}

BOOL CZavuComboBox::OnCloseup() {
    m_bDropped = m_bButtonHot = false;
    RedrawAll();
    return FALSE;
}

/// A focused box without a text of its own shows by its button that it has the keyboard.
void CZavuComboBox::OnSetFocus(CWnd* loser) {
    const CZavuWeakPtr self(this);
    CZavuDrawnControl::OnSetFocus(loser);
    if (self && IsPromptShown()) {
        m_bButtonHot = true;
        RedrawAll();
    }
}

/// Boxes for one value among others are often destroyed when the keyboard leaves them.
void CZavuComboBox::OnKillFocus(CWnd* taker) {
    const CZavuWeakPtr self(this);
    CZavuDrawnControl::OnKillFocus(taker);
    if (self && (IsPromptShown() || m_bThemed)) {
        m_bButtonHot = m_bMouseOnButton;
        RedrawAll();
    }
}

// ---- painting ----

bool CZavuComboBox::IsOwnerDrawn() const {
    if (m_bPrintingDefault || IsSimple()) {
        return false;
    }
    return m_bThemed || (!m_editPart.m_hWnd && IsPromptShown());
}

void CZavuComboBox::OnNcPaint() {
    // Our frame lies in the client area.
    if (!IsOwnerDrawn()) {
        Default();
    }
}

CZavuComboBox::Ground CZavuComboBox::GetDisabledGround() {
    const CZavuGlobalData& data = GlobalData();
    LOGBRUSH brush{};
    CBrush* const ofDialog =
        m_bThemed ? CZavuVisualManager::GetInstance()->GetDialogBackgroundBrush(GetParent()) : nullptr;
    if (ofDialog && ofDialog->GetLogBrush(&brush) && brush.lbStyle == BS_SOLID) {
        return {*ofDialog, brush.lbColor};
    }
    return {data.brBarFace, data.clrBarFace};
}

void CZavuComboBox::OnDraw(CDC* dc, BOOL drawPrompt) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CZavuGlobalData& data = GlobalData();
    const bool isLight = m_bThemed && !data.IsHighContrast();
    const COLORREF ground = !IsWindowEnabled() ? GetDisabledGround().color
                            : isLight          ? data.clrBarHilite
                                               : data.clrWindow;
    const bool isOwnerDrawList = (GetStyle() & (CBS_OWNERDRAWFIXED | CBS_OWNERDRAWVARIABLE)) != 0;
    CRect rect;
    GetClientRect(&rect);
    CZavuDrawManager(*dc).DrawRect(rect, ground, CLR_NONE);

    bool isLooksFrame = false;
    if (drawPrompt) {
        DrawPrompt(dc, rect);
    } else if (!isOwnerDrawList && look->OnDrawComboBoxText(dc, this)) {
        isLooksFrame = true;
    } else if (!isOwnerDrawList && m_bThemed) {
        DrawChosenText(dc, rect);
        isLooksFrame = true;
    } else {
        DrawSystemFace(dc);
    }

    look->OnDrawComboDropButton(dc, GetButtonRect(), !IsWindowEnabled(), m_bDropped, m_bButtonHot, nullptr);
    if (isLooksFrame) {
        look->OnDrawControlBorder(dc, rect, this, FALSE);
        rect.DeflateRect(LineWidth(), LineWidth());
    } else {
        DrawScaledFrame(dc, rect, GlobalData().clrBarShadow, GlobalData().clrBarShadow);
    }
    // Covers what is left of the system's frame.
    DrawScaledFrame(dc, rect, ground, ground);
}

void CZavuComboBox::DrawPrompt(CDC* dc, CRect rect) {
    const bool isError = !m_strErrorText.IsEmpty();
    COLORREF color = isError ? m_clrError : m_clrCueText;
    if (color == CLR_NONE) {
        color = m_bThemed ? CZavuVisualManager::GetInstance()->GetPromptTextColor() : GlobalData().clrWindowTextLight;
    }
    rect.left += GlobalData().Scale(kTextInset);
    rect.right = GetButtonRect().left;
    if (HasBorder(*this)) {
        rect.DeflateRect(1, 1);
    }
    const CZavuSelectedFont font(dc, *this);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(color);
    dc->DrawText(isError ? m_strErrorText : m_strCueText, &rect, kTextFormat);
}

void CZavuComboBox::DrawChosenText(CDC* dc, CRect rect) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const BOOL isFocused = ::GetFocus() == m_hWnd;
    const COLORREF color = IsWindowEnabled()
                               ? look->OnFillComboBoxItem(dc, this, GetCurSel(), rect, isFocused, isFocused)
                               : look->GetDisabledTextColor();
    const CString text = windows::TextOf(*this);
    rect.left += GlobalData().Scale(kTextInset);
    rect.right = GetButtonRect().left;
    const CZavuSelectedFont font(dc, *this);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(color);
    dc->DrawText(text, &rect, kTextFormat);
}

HBRUSH CZavuComboBox::OnCtlColor(CDC* dc, CWnd* part, UINT kind) {
    const HBRUSH ground = CZavuDrawnControl::OnCtlColor(dc, part, kind);
    if (!m_bThemed || IsWindowEnabled() || IsSimple() || kind == CTLCOLOR_LISTBOX) {
        return ground;
    }
    // The text lies on the same ground as what is around it.
    const auto [brush, color] = GetDisabledGround();
    dc->SetBkColor(color);
    dc->SetTextColor(CZavuVisualManager::GetInstance()->GetDisabledTextColor());
    return brush;
}

/// The system draws the chosen item; its frame and button are painted over.
void CZavuComboBox::DrawSystemFace(CDC* dc) {
    m_bPrintingDefault = true;
    SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc->GetSafeHdc()), PRF_CLIENT);
    m_bPrintingDefault = false;
    // Whoever drew the item may have left its place as the clip region.
    dc->SelectClipRgn(nullptr);
}
