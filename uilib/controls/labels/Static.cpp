#include "uilib/controls/labels/Static.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/simple/Static.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuStatic, CStatic)

BEGIN_MESSAGE_MAP(CZavuStatic, CStatic)
ON_WM_ENABLE()
ON_MESSAGE(WM_PRINT, OnPrint)
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROBACKSTAGEMMODE, OnSetBackstageMode)
END_MESSAGE_MAP()

LRESULT CZavuStatic::OnSetBackstageMode(WPARAM, LPARAM) {
    m_bBackstageMode = true;
    return 0;
}

void CZavuStatic::OnEnable(BOOL enable) {
    CStatic::OnEnable(enable);
    RedrawInParent();
}

LRESULT CZavuStatic::OnSetText(WPARAM, LPARAM) {
    const LRESULT result = Default();
    RedrawInParent();
    return result;
}

BOOL CZavuStatic::IsThemedEtchedLine(BOOL& horizontal) const {
    constexpr DWORD kEtched = 0x10;
    horizontal = Kind() != SS_ETCHEDVERT;
    return (Kind() & kEtched) != 0 &&
           CZavuVisualManager::GetInstance()->IsStaticControlThemed(const_cast<CZavuStatic*>(this));
}

bool CZavuStatic::IsOwnerDrawn() const {
    BOOL isHorizontal = FALSE;
    return (m_bThemed && IsText()) || IsThemedEtchedLine(isHorizontal);
}

void CZavuStatic::OnDraw(CDC* dc) {
    GlobalData().DrawParentBackground(this, dc, nullptr);
    CRect rect;
    GetClientRect(&rect);
    if (BOOL isHorizontal = FALSE; IsThemedEtchedLine(isHorizontal)) {
        CZavuVisualManager::GetInstance()->OnDrawControlFrameExtra(dc, this, rect, isHorizontal);
    } else {
        DrawCaption(dc, rect);
    }
}

/// A backstage page that is printed has drawn the ground itself.
LRESULT CZavuStatic::OnPrint(WPARAM context, LPARAM parts) {
    if (!m_bBackstageMode || !IsText()) {
        return Default();
    }
    if (parts & PRF_CLIENT) {
        CRect rect;
        GetClientRect(&rect);
        DrawCaption(CDC::FromHandle(reinterpret_cast<HDC>(context)), rect);
    }
    return 0;
}

void CZavuStatic::DrawCaption(CDC* dc, CRect rect) {
    CString text;
    GetWindowText(text);
    const UINT format = controls::TextFormatOf(GetStyle()) |
                        ((GetExStyle() & (WS_EX_LAYOUTRTL | WS_EX_RTLREADING)) ? DT_RTLREADING : 0);

    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const COLORREF usual = m_bBackstageMode ? look->GetStaticTextColor() : GlobalData().clrBarText;
    const COLORREF color = !IsWindowEnabled()      ? look->GetDisabledTextColor()
                           : m_clrText != CLR_NONE ? m_clrText
                                                   : usual;
    const CZavuSelectedFont font(dc, *this);
    const COLORREF former = dc->SetTextColor(color);
    dc->SetBkMode(TRANSPARENT);
    dc->DrawText(text, &rect, format);
    dc->SetTextColor(former);
}
