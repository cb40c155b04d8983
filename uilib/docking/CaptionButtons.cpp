#include "uilib/docking/CaptionButtons.h"

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

template <class Test>
CZavuCaptionButton* FindButton(const CZavuCaptionButtons& buttons, Test test) {
    for (const auto* list : {&buttons.m_buttons, &buttons.m_scrollButtons}) {
        for (const auto& button : *list) {
            if (test(*button)) {
                return button.get();
            }
        }
    }
    return nullptr;
}

}  // namespace

CZavuCaptionButton* CZavuCaptionButtons::Find(UINT hitCode) const {
    return FindButton(*this, [hitCode](const CZavuCaptionButton& button) { return button.m_nHitCode == hitCode; });
}

CZavuCaptionButton* CZavuCaptionButtons::FindAtPoint(CPoint point) const {
    m_owner.ScreenToClient(&point);
    point += ClientRectInWindow(&m_owner).TopLeft();
    return FindButton(*this, [point](const CZavuCaptionButton& button) { return button.GetRect().PtInRect(point); });
}

// ---- the mouse ----

void CZavuCaptionButtons::SetHot(CZavuCaptionButton* button) {
    const UINT former = std::exchange(m_nHot, button ? button->m_nHitCode : 0);
    if (former == m_nHot) {
        return;
    }
    if (CZavuCaptionButton* const left = Find(former)) {
        left->m_bHasFocus = FALSE;
        Redraw(left);
    }
    if (button) {
        button->m_bHasFocus = !m_press || m_press.IsOn(m_nHot);
        Redraw(button);
    }
}

void CZavuCaptionButtons::Track(CPoint point) {
    if (CZavuPopupMenus::GetActiveMenu()) {
        return;
    }
    CZavuCaptionButton* const button = FindAtPoint(point);
    const bool wasHot = m_nHot != 0;
    SetHot(button && button->m_bButtonEnabled ? button : nullptr);
    if (m_nHot == 0 || m_press) {
        return;
    }
    if (!wasHot) {
        UpdateToolRects();
    }
    // For some owners the mouse is in the client area here.
    const LPARAM place = MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
    TrackMouseLeave(&m_owner, m_owner.SendMessage(WM_NCHITTEST, 0, place) != HTCLIENT);
}

void CZavuCaptionButtons::OnMouseLeave() {
    if (!m_press) {
        SetHot(nullptr);
    }
}

bool CZavuCaptionButtons::Press() {
    CZavuCaptionButton* const button = Find(m_nHot);
    if (button) {
        m_press.Begin(m_owner, m_nHot);
        button->m_bPressed = TRUE;
        Redraw(button);
    }
    return button != nullptr;
}

void CZavuCaptionButtons::StopTracking() {
    m_press.End();
    // The press may have ended before, and have left its button as it was.
    for (const UINT hitCode : {m_press.GetPart(), std::exchange(m_nHot, 0)}) {
        if (CZavuCaptionButton* const button = Find(hitCode); button && (button->m_bPressed || button->m_bHasFocus)) {
            button->m_bPressed = FALSE;
            button->m_bHasFocus = FALSE;
            Redraw(button);
        }
    }
}

// ---- painting ----

void CZavuCaptionButtons::Redraw(const CZavuCaptionButton* button) {
    if (button && button->m_bButtonEnabled) {
        const CZavuScopedValue only(m_rectRedrawn, button->GetRect());
        m_owner.SendMessage(WM_NCPAINT);
    }
}

void CZavuCaptionButtons::ClipNonClient(CDC* dc) const {
    dc->ExcludeClipRect(ClientRectInWindow(&m_owner));
    if (!m_rectRedrawn.IsRectEmpty()) {
        dc->IntersectClipRect(m_rectRedrawn);
    }
}

// ---- tooltips ----

void CZavuCaptionButtons::CreateToolTip() {
    CZavuToolTipManager::CreateToolTip(m_pToolTip, &m_owner, m_nToolTipType);
    UpdateTools(true);
    UpdateToolRects();
}

void CZavuCaptionButtons::DeleteToolTip() {
    CZavuToolTipManager::DeleteToolTip(m_pToolTip);
}

void CZavuCaptionButtons::UpdateTools(bool force) {
    if (!m_pToolTip || !m_pToolTip->m_hWnd) {
        return;
    }
    const auto count = static_cast<UINT_PTR>(m_pToolTip->GetToolCount());
    if (!force && count == m_buttons.size()) {
        return;
    }
    for (UINT_PTR id = 1; id <= count; ++id) {
        m_pToolTip->DelTool(&m_owner, id);
    }
    for (UINT_PTR id = 1; id <= m_buttons.size(); ++id) {
        m_pToolTip->AddTool(&m_owner, LPSTR_TEXTCALLBACK, CRect(), id);
    }
}

void CZavuCaptionButtons::UpdateToolRects() {
    if (!m_pToolTip || !m_pToolTip->m_hWnd) {
        return;
    }
    const CPoint origin = ClientRectInWindow(&m_owner).TopLeft();
    UINT_PTR id = 0;
    for (const auto& button : m_buttons) {
        m_pToolTip->SetToolRect(&m_owner, ++id, button->GetRect() - origin);
    }
}

void CZavuCaptionButtons::RelayToToolTip(MSG* message) const {
    RelayInputToToolTip(m_pToolTip, message);
}

CZavuCaptionButton* CZavuCaptionButtons::GetAskedButton(const NMHDR* header) const {
    const bool isOurs = m_pToolTip && header->hwndFrom == m_pToolTip->m_hWnd && !CZavuPopupMenus::GetActiveMenu();
    return isOurs && header->idFrom >= 1 && header->idFrom <= m_buttons.size() ? m_buttons[header->idFrom - 1].get()
                                                                               : nullptr;
}

BOOL CZavuCaptionButtons::AnswerToolTip(NMHDR* header, const CString& text) {
    // The tooltip reads it after the handler has returned.
    static CString answer;
    answer = text;
    reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = const_cast<LPTSTR>(answer.GetString());
    return !text.IsEmpty();
}

void RelayInputToToolTip(CToolTipCtrl* toolTip, MSG* message) {
    constexpr UINT kRelayed[] = {WM_NCMOUSEMOVE, WM_KEYDOWN,       WM_SYSKEYDOWN,    WM_MOUSEMOVE,
                                 WM_LBUTTONDOWN, WM_LBUTTONUP,     WM_RBUTTONDOWN,   WM_RBUTTONUP,
                                 WM_MBUTTONDOWN, WM_MBUTTONUP,     WM_NCLBUTTONDOWN, WM_NCLBUTTONUP,
                                 WM_NCRBUTTONUP, WM_NCRBUTTONDOWN, WM_NCMBUTTONUP,   WM_NCMBUTTONDOWN};
    if (toolTip && toolTip->m_hWnd && std::ranges::find(kRelayed, message->message) != std::end(kRelayed)) {
        toolTip->RelayEvent(message);
    }
}

void DrawCaptionText(CDC* dc, CZavuBaseControlBar* pane, BOOL active, CString title, const CRect& rect, COLORREF color,
                     CFont& font) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    if (look->IsDockingCaptionUpperCase()) {
        title.MakeUpper();
    }
    const int mode = dc->SetBkMode(TRANSPARENT);
    const COLORREF formerColor = dc->SetTextColor(color);
    CFont* const formerFont = dc->SelectObject(look->IsLargeCaptionFont() ? &GlobalData().fontLarge : &font);
    look->OnDrawBarCaptionText(dc, pane, active, title, rect);
    dc->SelectObject(formerFont);
    dc->SetTextColor(formerColor);
    dc->SetBkMode(mode);
}
