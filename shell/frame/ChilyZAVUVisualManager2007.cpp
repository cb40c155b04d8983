#include "shell/frame/ChilyZAVUVisualManager2007.h"

#include "platform/bars/BasePane.h"
#include "res/resource.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNCREATE(CChilyZAVUVisualManager2007, CMFCVisualManagerOffice2007)

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr int kNarrowestWithLogo = 560;  ///< in less room it would lie on the buttons

// The frame's; it outlives every drawing of its bars.
const CBasePane* menuBarOfFrame = nullptr;
const CBasePane* toolBarOfFrame = nullptr;
const CBasePane* statusBarOfFrame = nullptr;

}  // namespace

void CChilyZAVUVisualManager2007::SetBars(const CBasePane* menuBar, const CBasePane* toolBar,
                                          const CBasePane* statusBar) {
    menuBarOfFrame = menuBar;
    toolBarOfFrame = toolBar;
    statusBarOfFrame = statusBar;
}

void CChilyZAVUVisualManager2007::OnFillBarBackground(CDC* dc, CBasePane* bar, CRect client, CRect clip,
                                                      BOOL nonClient) {
    CMFCVisualManagerOffice2007::OnFillBarBackground(dc, bar, client, clip, nonClient);
    if (bar != menuBarOfFrame && bar != toolBarOfFrame && bar != statusBarOfFrame) {
        return;
    }
    // The logo is made for white. Texts have to stand out in high contrast too.
    dc->FillSolidRect(&client, bar == toolBarOfFrame ? kWhite : ::GetSysColor(COLOR_WINDOW));
    CRect place;
    bar->GetClientRect(&place);
    if (bar == toolBarOfFrame && place.Width() > GlobalData().Scale(kNarrowestWithLogo)) {
        DrawLogo(dc, place);
    }
}

void CChilyZAVUVisualManager2007::DrawLogo(CDC* dc, const CRect& bar) {
    if (!m_logo.GetSafeHandle()) {
        m_logo.LoadBitmap(IDB_LOGO);
    }
    BITMAP size{};
    if (!m_logo.GetBitmap(&size)) {
        return;
    }
    CDC source;
    source.CreateCompatibleDC(dc);
    CBitmap* const former = source.SelectObject(&m_logo);
    dc->BitBlt(bar.right - GlobalData().Scale(5) - size.bmWidth, bar.bottom + 1 - size.bmHeight, size.bmWidth,
               size.bmHeight - 1, &source, 0, 0, SRCCOPY);
    source.SelectObject(former);
}
