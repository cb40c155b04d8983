/*
 * Answers colour queries for windows and lists from the manager's own highlight fields, the system
 * colours and a fixed gray. The window argument is ignored throughout, so one answer serves all
 * windows. CLR_NONE and a null object say that this look has nothing special to offer.
 */
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

COLORREF CZavuVisualManager::GetHighlightFillColor(CWnd*, BOOL focused) {
    return focused ? m_clrHighlightFill : m_clrHighlightFillAlt;
}

COLORREF CZavuVisualManager::GetHighlightFillTextColor(CWnd*, BOOL focused) {
    return focused ? m_clrHighlightFillText : m_clrHighlightFillTextAlt;
}

HBRUSH CZavuVisualManager::GetWindowBackgroundBrush(CWnd*) {
    // The brush belongs to the system, so a caller must not delete it.
    return ::GetSysColorBrush(COLOR_WINDOW);
}

COLORREF CZavuVisualManager::GetWindowForegroundColor(CWnd*) {
    return ::GetSysColor(COLOR_WINDOWTEXT);
}

COLORREF CZavuVisualManager::GetNeutralGrayColor(CWnd*) {
    return RGB(128, 128, 128);
}

void CZavuVisualManager::OnFillLightArea(CDC* dc, CWnd*, CRect rect) {
    CZavuDrawManager(*dc).DrawRect(rect, GlobalData().clrBarLight, CLR_NONE);
}

CObject* CZavuVisualManager::GetWindowExtraObject(CWnd*) {
    return nullptr;
}

COLORREF CZavuVisualManager::GetSelectionFrameColor(CWnd*) {
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetAlternateRowColor(CWnd*) {
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetAlternateRowTextColor(CWnd*) {
    return CLR_NONE;
}

BOOL CZavuVisualManager::IsNeutralGrayUsed(CWnd*) {
    return TRUE;
}
