#include "shell/views/LossNotice.h"

#include <algorithm>
#include <climits>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/bars/GlobalData.h"
#include "shell/views/PaneCaption.h"
#include "uilib/foundation/GlobalData.h"

namespace {

constexpr COLORREF kTextColor = RGB(122, 62, 0);
// At 100 %.
constexpr int kMargin = 5;
constexpr int kIconSize = 16;

}  // namespace

BEGIN_MESSAGE_MAP(CLossNotice, CWnd)
ON_WM_PAINT()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
END_MESSAGE_MAP()

void CLossNotice::Create(CWnd* parent, UINT id) {
    const LPCTSTR kind = AfxRegisterWndClass(CS_HREDRAW | CS_VREDRAW, ::LoadCursor(nullptr, IDC_ARROW));
    CWnd::Create(kind, nullptr, WS_CHILD, CRect(), parent, id);
}

void CLossNotice::Tell(const CString& text) {
    if (text == m_strText) {
        return;
    }
    m_strText = text;
    SetWindowText(text.GetString());
    ShowWindow(text.IsEmpty() ? SW_HIDE : SW_SHOWNA);
    Invalidate();
    ::NotifyWinEvent(text.IsEmpty() ? EVENT_OBJECT_HIDE : EVENT_OBJECT_SHOW, m_hWnd, OBJID_CLIENT, CHILDID_SELF);
}

int CLossNotice::HeightAt(int width) {
    if (m_strText.IsEmpty()) {
        return 0;
    }
    CClientDC dc(this);
    return std::max<int>(DrawWords(dc, width, DT_CALCRECT).bottom, GlobalData().Scale(kMargin + kIconSize));
}

CRect CLossNotice::DrawWords(CDC& dc, int width, UINT format) const {
    CRect place(GlobalData().Scale(2 * kMargin + kIconSize), GlobalData().Scale(kMargin),
                width - GlobalData().Scale(kMargin), SHRT_MAX);
    CFont* const former = dc.SelectObject(&afxGlobalData.fontRegular);
    dc.DrawText(m_strText, &place, DT_WORDBREAK | DT_NOPREFIX | format);
    dc.SelectObject(former);
    return place;
}

void CLossNotice::OnPaint() {
    CPaintDC dc(this);
    CRect client;
    GetClientRect(&client);
    dc.FillSolidRect(&client, PaneBandColor());
    ::DrawIconEx(dc, GlobalData().Scale(kMargin), GlobalData().Scale(kMargin), ::LoadIcon(nullptr, IDI_WARNING),
                 GlobalData().Scale(kIconSize), GlobalData().Scale(kIconSize), 0, nullptr, DI_NORMAL);
    dc.SetTextColor(GlobalData().IsHighContrast() ? ::GetSysColor(COLOR_WINDOWTEXT) : kTextColor);
    DrawWords(dc, client.Width(), 0);
}

LRESULT CLossNotice::OnGetObject(WPARAM, LPARAM object) {
    return object == OBJID_CLIENT ? AnswerWithItems(m_hWnd) : Default();
}
