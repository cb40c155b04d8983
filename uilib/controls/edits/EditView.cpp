// How the library's edit box looks.

#include <algorithm>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/controls/SafeHwnd.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

// ---- the frame ----

CRect CZavuEdit::GetFrameRect() const {
    CRect rect;
    GetWindowRect(&rect);
    return {0, 0, rect.Width(), rect.Height()};
}

COLORREF CZavuEdit::GetOwnBorderColor() const {
    const bool isFocused = ::GetFocus() == m_hWnd && m_Colors.clrBorderFocused != CLR_NONE;
    return !HasBorder(*this) ? CLR_NONE : isFocused ? m_Colors.clrBorderFocused : m_Colors.clrBorder;
}

void CZavuEdit::DrawOwnBorder(CDC* dc) {
    const COLORREF outside = GetOwnBorderColor();
    const COLORREF inside = m_Colors.clrBackground == CLR_NONE ? GlobalData().clrWindow : m_Colors.clrBackground;
    CRect rect = GetFrameRect();
    DrawScaledFrame(dc, rect, outside, outside);
    DrawScaledFrame(dc, rect, inside, inside);
}

void CZavuEdit::OnNcPaint() {
    const bool hasScrollBars = (GetStyle() & (WS_VSCROLL | WS_HSCROLL)) != 0;
    const bool hasOwnBorder = GetOwnBorderColor() != CLR_NONE;
    if (hasScrollBars || (!m_bThemed && !hasOwnBorder)) {
        Default();
    }
    CWindowDC dc(this);
    if (hasOwnBorder) {
        DrawOwnBorder(&dc);
    } else if (m_bThemed && HasBorder(*this)) {
        CZavuVisualManager::GetInstance()->OnDrawControlBorderNC(this);
    }
    DrawBrowseButton(&dc, FALSE);
}

LRESULT CZavuEdit::OnPrint(WPARAM wParam, LPARAM lParam) {
    const LRESULT result = Default();
    if (lParam & PRF_NONCLIENT) {
        CDC* const dc = CDC::FromHandle(reinterpret_cast<HDC>(wParam));
        if (GetOwnBorderColor() != CLR_NONE) {
            DrawOwnBorder(dc);
        } else if (m_bThemed && HasBorder(*this)) {
            CZavuVisualManager::GetInstance()->OnDrawControlBorder(dc, GetFrameRect(), this, FALSE);
        }
        DrawBrowseButton(dc, TRUE);
    }
    return result;
}

HBRUSH CZavuEdit::GetGround() {
    if (m_brFill.GetSafeHandle()) {
        return m_brFill;
    }
    if (m_bThemed) {
        return CZavuVisualManager::GetInstance()->GetEditCtrlBackgroundBrush(this);
    }
    return IsWindowEnabled() ? GlobalData().brWindow : GlobalData().brBtnFace;
}

HBRUSH CZavuEdit::CtlColor(CDC* dc, UINT) {
    if (!m_bThemed && m_Colors.clrText == CLR_NONE && !m_brFill.GetSafeHandle()) {
        return nullptr;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const HBRUSH ground = m_brFill.GetSafeHandle() ? GetGround() : look->GetEditCtrlBackgroundBrush(this);
    LOGBRUSH description{};
    ::GetObject(ground, sizeof description, &description);
    dc->SetBkColor(description.lbColor);
    const COLORREF own = !IsWindowEnabled()                ? CLR_NONE
                         : (GetStyle() & ES_READONLY) != 0 ? GlobalData().clrBarText
                                                           : m_Colors.clrText;
    dc->SetTextColor(own == CLR_NONE ? look->GetEditCtrlTextColor(this) : own);
    return ground;
}

// ---- the button ----

void CZavuEdit::DrawBrowseButton(CDC* dc, BOOL noClip) {
    CRect button = GetButtonRect();
    if (button.IsRectEmpty()) {
        return;
    }
    CRect window;
    GetWindowRect(&window);
    ScreenToClient(&window);
    button.OffsetRect(-window.left, -window.top);
    const int state = dc->SaveDC();
    if (!noClip) {
        dc->IntersectClipRect(&button);
    }
    OnDrawBrowseButton(dc, button, m_bButtonPressed, m_bButtonHot);
    dc->RestoreDC(state);
}

void CZavuEdit::OnDrawBrowseButton(CDC* dc, CRect rect, BOOL pressed, BOOL hot) {
    const bool isEmptySearch = m_bSearchLook && GetWindowTextLength() == 0;
    if (isEmptySearch && m_imgSearch.GetCount() > 0) {
        ::FillRect(*dc, &rect, GetGround());
        DrawImage(dc, rect, m_imgSearch);
        return;
    }
    const bool isGray = !IsWindowEnabled() && !GlobalData().IsHighContrast();
    COLORREF textColor = isGray      ? GlobalData().clrGrayedText
                         : m_bThemed ? GlobalData().clrBarText
                                     : GlobalData().clrBtnText;
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    if (!look->OnDrawBrowseButton(dc, rect, this, pressed ? 1 : hot ? 2 : 0, textColor)) {
        return;
    }
    if (m_nBrowseMode == BrowseDialog) {
        look->OnDrawComboDropButton(dc, rect, !IsWindowEnabled(), pressed, hot, nullptr);
        return;
    }
    const CZavuToolBarImages& images = m_bSearchLook ? m_imgClear : m_imgButton;
    if (pressed && (images.GetCount() == 0 || look->IsOffsetPressedButton())) {
        rect.OffsetRect(1, 1);
    }
    if (images.GetCount() > 0) {
        DrawImage(dc, rect, images);
        return;
    }
    // Dots stand low in their line.
    const int raised = GlobalData().Scale(2);
    rect.DeflateRect(1, raised);
    rect.OffsetRect(0, -raised);
    dc->SelectStockObject(DEFAULT_GUI_FONT);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(textColor);
    dc->DrawText(m_strButtonText, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

void CZavuEdit::DrawImage(CDC* dc, const CRect& rect, const CZavuToolBarImages& images) const {
    const CSize size = images.GetImageSize();
    images.Draw(dc, rect.left + std::max<int>(0, (rect.Width() - size.cx) / 2),
                rect.top + std::max<int>(0, (rect.Height() - size.cy) / 2), 0, FALSE, !IsWindowEnabled());
}

// ---- prompt and error ----

BOOL CZavuEdit::IsDrawPrompt() const {
    const bool hasCue = !m_strCueText.IsEmpty() && GetWindowTextLength() == 0;
    return (hasCue || !m_strErrorText.IsEmpty()) && ::GetFocus() != m_hWnd;
}

bool CZavuEdit::IsOwnerDrawn() const {
    return !m_bPrintingDefault && IsDrawPrompt();
}

void CZavuEdit::OnDraw(CDC* dc) {
    OnDrawPrompt(dc, TRUE, GetCurrentMessage()->message == WM_PRINTCLIENT);
}

void CZavuEdit::OnDrawPrompt(CDC* dc, BOOL drawPrompt, BOOL) {
    CRect place;
    GetClientRect(&place);
    if (!drawPrompt || GetWindowTextLength() == 0) {
        m_bPrintingDefault = true;
        SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc->GetSafeHdc()), PRF_CLIENT);
        m_bPrintingDefault = false;
    } else {
        ::FillRect(*dc, &place, GetGround());
    }
    if (!drawPrompt) {
        return;
    }

    const bool isError = !m_strErrorText.IsEmpty();
    const CString& text = isError ? m_strErrorText : m_strCueText;
    COLORREF color = isError ? m_clrError : m_clrCueText;
    if (color == CLR_NONE) {
        color = m_Colors.clrPrompt;
    }
    if (color == CLR_NONE) {
        color = m_bThemed ? CZavuVisualManager::GetInstance()->GetPromptTextColor() : GlobalData().clrWindowTextLight;
    }
    // Where the user's own text will begin.
    CRect typed;
    GetRect(&typed);
    place.left = typed.left;
    place.right = typed.right;
    const CZavuSelectedFont font(dc, *this);
    ShowWholeTextInTip(dc, text, place);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(color);
    dc->DrawText(text, &place, DT_NOPREFIX | DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
}

void CZavuEdit::ShowWholeTextInTip(CDC* dc, const CString& text, const CRect& place) {
    constexpr UINT kTool = 1;
    m_bCueTruncated = dc->GetTextExtent(text).cx > place.Width();
    if (m_pCueTip) {
        m_pCueTip->SetToolRect(this, kTool, &place);
    } else if (m_bCueTruncated && CZavuToolTipManager::CreateToolTip(m_pCueTip, this, kToolTipType)) {
        m_pCueTip->AddTool(this, LPSTR_TEXTCALLBACK, &place, kTool);
    }
}

BOOL CZavuEdit::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    if (!m_bCueTruncated || !IsDrawPrompt() || header->hwndFrom != SafeHwnd(m_pCueTip)) {
        return FALSE;
    }
    const CString& text = m_strErrorText.IsEmpty() ? m_strCueText : m_strErrorText;
    reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = const_cast<LPTSTR>(text.GetString());
    return TRUE;
}
