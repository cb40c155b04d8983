#include "shell/views/PaneCaption.h"

#include "platform/bars/GlobalData.h"
#include "res/resource.h"
#include "uilib/foundation/GlobalData.h"

namespace {

constexpr int kCaptionHeight = 20;
constexpr COLORREF kTransparent = RGB(255, 0, 255);

}  // namespace

int PaneCaptionHeight() {
    return GlobalData().Scale(kCaptionHeight);
}

COLORREF PaneBandColor() {
    return GlobalData().IsHighContrast() ? ::GetSysColor(COLOR_WINDOW) : RGB(249, 249, 249);
}

void DrawPaneCaption(CDC& dc, CRect client, LPCTSTR text) {
    client.bottom = client.top + PaneCaptionHeight();
    dc.FillSolidRect(&client, PaneBandColor());
    client.DeflateRect(GlobalData().Scale(5), GlobalData().Scale(3), 0, 0);
    CFont* const former = dc.SelectObject(&afxGlobalData.fontBold);
    dc.SetTextColor(::GetSysColor(COLOR_WINDOWTEXT));
    dc.DrawText(text, &client, DT_SINGLELINE | DT_END_ELLIPSIS);
    dc.SelectObject(former);
}

void LoadTreeImages(CImageList& images) {
    constexpr int kWidth = 16;
    images.Create(IDB_TREE, kWidth, 0, kTransparent);
}
