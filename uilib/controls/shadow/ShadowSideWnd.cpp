/*
 * Shows one side of a shadow as a layered popup and lets it act as the owner's border. Reposition
 * gives the window its place; the position message that follows leads to UpdateLayered, which
 * rebuilds the bitmap for a new size and hands it to the system. A mouse press is turned by
 * HitTest into a border code and posted to the owner. Owner, shadow size and renderer come from
 * the manager, which must outlive this window.
 */
#include "uilib/controls/shadow/ShadowSideWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/windows/frames/Frame.h"
#include "platform/windows/frames/SizingCursor.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"

BEGIN_MESSAGE_MAP(CZavuShadowSideWnd, CWnd)
ON_WM_WINDOWPOSCHANGED()
ON_WM_MOUSEACTIVATE()
ON_WM_NCACTIVATE()
ON_WM_SETCURSOR()
END_MESSAGE_MAP()

namespace {

/// For each side: its first corner, its middle, its last corner.
constexpr UINT kHitCodes[4][3] = {{HTTOPLEFT, HTLEFT, HTBOTTOMLEFT},
                                  {HTTOPLEFT, HTTOP, HTTOPRIGHT},
                                  {HTTOPRIGHT, HTRIGHT, HTBOTTOMRIGHT},
                                  {HTBOTTOMLEFT, HTBOTTOM, HTBOTTOMRIGHT}};

/// Has the bitmap selected while it lives.
class BitmapDC : public CDC {
public:
    explicit BitmapDC(CBitmap& bitmap) {
        CreateCompatibleDC(nullptr);
        m_pFormer = SelectObject(&bitmap);
    }
    // A bitmap can be selected into only one device context at a time, so it has to be released
    // before the next BitmapDC takes it.
    ~BitmapDC() override { SelectObject(m_pFormer); }

private:
    CBitmap* m_pFormer;
};

}  // namespace

BOOL CZavuShadowSideWnd::Create() {
    const CWnd* const owner = m_pFrameShadow->GetOwner();
    if (!owner || !owner->m_hWnd || !GlobalData().HasLayeredWindows() || !GlobalData().IsHighColor()) {
        return FALSE;
    }
    const CString className =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    // The window starts empty and hidden until Reposition places it. Being owned, it is destroyed
    // by the system along with its owner.
    if (!CreateEx(WS_EX_LAYERED | WS_EX_TOOLWINDOW, className, nullptr, WS_POPUP, 0, 0, 0, 0, owner->m_hWnd, nullptr)) {
        return FALSE;
    }
    // The shadow keeps to the screen's sides, however its owner reads.
    ModifyStyleEx(WS_EX_LAYOUTRTL, 0);
    ::UseFloatingWindow(m_hWnd);
    m_hWndOwner = owner->m_hWnd;
    // An empty size differs from any real one, so the first placing builds a bitmap.
    m_sizeBitmap = CSize();
    return TRUE;
}

// ---- place and picture ----

HDWP CZavuShadowSideWnd::Reposition(HDWP batch) {
    const CWnd* const owner = m_pFrameShadow->GetOwner();
    CRect inner;
    owner->GetWindowRect(&inner);
    CRect outer = inner;
    outer.InflateRect(m_pFrameShadow->GetShadowSize());
    // In the order of the Side enumeration. For an owner from (100,100) to (300,200) and a shadow
    // of 8, the left side is (92,100) to (100,200) and the top one (92,92) to (308,100), corners
    // included.
    const CRect places[] = {{outer.left, inner.top, inner.left, inner.bottom},
                            {outer.left, outer.top, outer.right, inner.top},
                            {inner.right, inner.top, outer.right, inner.bottom},
                            {outer.left, inner.bottom, outer.right, outer.bottom}};
    const CRect& place = places[m_nSide];
    // The show flag is set only for a hidden window, because OnWindowPosChanged takes it as a
    // demand to redraw; a plain move then costs no new picture.
    const UINT flags = SWP_NOACTIVATE | SWP_NOOWNERZORDER | (IsWindowVisible() ? 0 : SWP_SHOWWINDOW);
    if (batch) {
        return ::DeferWindowPos(batch, m_hWnd, owner->m_hWnd, place.left, place.top, place.Width(), place.Height(),
                                flags);
    }
    SetWindowPos(owner, place.left, place.top, place.Width(), place.Height(), flags);
    return nullptr;
}

void CZavuShadowSideWnd::OnWindowPosChanged(WINDOWPOS* position) {
    CWnd::OnWindowPosChanged(position);
    // The picture moves with the window by itself.
    UpdateLayered((position->flags & SWP_SHOWWINDOW) != 0);
}

void CZavuShadowSideWnd::RebuildBitmap() {
    if (m_sizeBitmap.cx <= 0 || m_sizeBitmap.cy <= 0) {
        return;
    }
    BITMAP format{};
    // The bitmap only grows. When a window 300 wide shrinks to 200, the old bitmap stays and only
    // m_sizeBitmap of it is used.
    if (!m_bmpShadow.GetSafeHandle() || !m_bmpShadow.GetBitmap(&format) || format.bmWidth < m_sizeBitmap.cx ||
        format.bmHeight < m_sizeBitmap.cy) {
        const HBITMAP larger = CZavuDrawManager::CreateBitmap32(m_sizeBitmap);
        // The new bitmap is made before the old one is deleted, so a failure leaves the old one in
        // place.
        if (!larger) {
            return;
        }
        m_bmpShadow.DeleteObject();
        m_bmpShadow.Attach(larger);
    }
    // A whole frame is drawn, so large that only this side of it falls into the window.
    const CSize size = m_pFrameShadow->GetShadowSize();
    // With a shadow of 8, a left window of 8 by 100 yields a frame from (0,-8) to (25,108). Its
    // left band alone falls into the window; the corners lie above and below it, where the top and
    // bottom windows draw them.
    const CRect overhangs[] = {{0, size.cy, 2 * size.cx + 1, size.cy},
                               {0, 0, 0, 2 * size.cy + 1},
                               {2 * size.cx + 1, size.cy, 0, size.cy},
                               {0, 2 * size.cy + 1, 0, 0}};
    CRect rect(CPoint(), m_sizeBitmap);
    BitmapDC dc(m_bmpShadow);
    // Zero bits are also zero alpha, so whatever the frame leaves out is transparent, and a reused
    // bitmap keeps nothing of its former picture.
    dc.PatBlt(0, 0, m_sizeBitmap.cx, m_sizeBitmap.cy, BLACKNESS);
    rect.InflateRect(&overhangs[m_nSide]);
    m_pFrameShadow->GetRenderer().DrawFrame(&dc, rect);
}

void CZavuShadowSideWnd::UpdateLayered(BOOL redraw) {
    CRect window;
    GetWindowRect(&window);
    if (!window.IsRectEmpty() && window.Size() != m_sizeBitmap) {
        // Stored before the rebuilding, which takes its size from this member.
        m_sizeBitmap = window.Size();
        RebuildBitmap();
        redraw = TRUE;
    }
    if (!redraw || !m_bmpShadow.GetSafeHandle()) {
        return;
    }
    constexpr BYTE kOpaque = 255;
    BLENDFUNCTION blend{AC_SRC_OVER, 0, kOpaque, AC_SRC_ALPHA};
    CPoint origin;
    const BitmapDC dc(m_bmpShadow);
    // The null positions leave the window where it is. The constant alpha of 255 changes nothing,
    // so each pixel's own alpha decides.
    GlobalData().UpdateLayeredWindow(m_hWnd, nullptr, nullptr, &m_sizeBitmap, dc.m_hDC, &origin, 0, &blend, ULW_ALPHA);
}

// ---- as the owner's border ----

UINT CZavuShadowSideWnd::HitTest(CPoint screen) const {
    CRect window;
    GetWindowRect(&window);
    if (!IsWindowVisible() || !window.PtInRect(screen)) {
        return HTNOWHERE;
    }
    if (!m_pFrameShadow->IsResizable()) {
        return HTBORDER;
    }
    const CSize size = m_pFrameShadow->GetShadowSize();
    const bool isLevel = m_nSide == CZavuShadowManager::Top || m_nSide == CZavuShadowManager::Bottom;
    // With a shadow of 8 a corner takes 40 pixels of a level window and 32 of an upright one. The
    // level window starts 8 further out, so both reach 32 along the owner. In a top window 216
    // wide, 30 from the left is HTTOPLEFT, 100 is HTTOP and 190 is HTTOPRIGHT.
    const int corner = isLevel ? 5 * size.cx : 4 * size.cy;
    const int fromStart = isLevel ? screen.x - window.left : screen.y - window.top;
    const int fromEnd = isLevel ? window.right - screen.x : window.bottom - screen.y;
    return kHitCodes[m_nSide][fromStart <= corner ? 0 : fromEnd <= corner ? 2 : 1];
}

BOOL CZavuShadowSideWnd::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    const CPoint screen = CursorPosition();
    const LPCTSTR cursor = SizingCursor(HitTest(screen));
    // Without a sizing cursor for the code, the base class chooses the cursor.
    if (!cursor) {
        return CWnd::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(::LoadCursor(nullptr, cursor));
    return TRUE;
}

LRESULT CZavuShadowSideWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_LBUTTONDOWN) {
        return CWnd::WindowProc(message, wParam, lParam);
    }
    // The casts to short keep negative coordinates: 0xFFFF is -1, not 65535.
    CPoint point(static_cast<short>(LOWORD(lParam)), static_cast<short>(HIWORD(lParam)));
    ClientToScreen(&point);
    // Posted rather than sent, so this handler has returned before the owner starts its sizing
    // loop.
    m_pFrameShadow->GetOwner()->PostMessage(WM_NCLBUTTONDOWN, HitTest(point), MAKELPARAM(point.x, point.y));
    return 0;
}
