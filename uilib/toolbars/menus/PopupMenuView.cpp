// How a popup menu paints its frame and its shadow, and how it opens step by step.

#include <algorithm>

#include "platform/base/time/Clock.h"
#include "platform/windows/display/ScreenDevice.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

/// A context on a bitmap.
class CPictureDC : public CDC {
public:
    explicit CPictureDC(const CBitmap& bitmap) {
        CreateCompatibleDC(nullptr);
        m_hFormer = ::SelectObject(m_hDC, bitmap.m_hObject);
    }
    ~CPictureDC() override { ::SelectObject(m_hDC, m_hFormer); }

    void CopyTo(CDC* target, const CRect& place, CPoint from) {
        target->BitBlt(place.left, place.top, place.Width(), place.Height(), this, from.x, from.y, SRCCOPY);
    }

private:
    HGDIOBJ m_hFormer;
};

bool MakePicture(CBitmap& bitmap, CSize size, DWORD*& pixels) {
    void* bits = nullptr;
    bitmap.DeleteObject();
    const bool isMade = bitmap.Attach(CZavuDrawManager::CreateBitmap32(size, &bits));
    pixels = static_cast<DWORD*>(bits);
    return isMade;
}

/// Of a window of that size, as the screen has them: the one at the side, and the one below.
std::array<CRect, 2> ShadowStrips(CSize window, int depth, bool atLeft) {
    const int left = atLeft ? 0 : window.cx - depth;
    return {CRect(left, 0, left + depth, window.cy), CRect(0, window.cy - depth, window.cx, window.cy)};
}

}  // namespace

void CZavuPopupMenu::OnPaint() {
    CPaintDC dc(this);
    if (bAnimationDone || CZavuToolBar::bCustomizeMode) {
        DrawFrame(&dc);
    } else {
        DrawAnimationFrame(&dc);
    }
}

// ---- the frame ----

void CZavuPopupMenu::DrawFrame(CDC* dc) {
    CRect frame;
    GetClientRect(&frame);
    if (GetDrawnShadowDepth() > 0) {
        DrawShadow(dc, frame);
    }
    Look()->OnDrawMenuBorder(dc, this, frame);
    const CRect inside = GetInnerRect();
    if (nLogoSize > 0) {
        DrawLogo(dc, inside);
    }
    if (!rectTearOff.IsRectEmpty()) {
        Look()->OnDrawTearOffCaption(dc, rectTearOff, bTearOffHot);
    }
    if (bScrolling) {
        DrawScrollButtons(dc, GetItemsRect());
    }
    if (!rectResizeBar.IsRectEmpty()) {
        Look()->OnDrawMenuResizeBar(dc, rectResizeBar, (sizeMinResize.cx > 0 ? 1 : 0) + (bResizeBarOnTop ? 2 : 0));
    }
    bFrameDrawn = TRUE;
}

void CZavuPopupMenu::DrawLogo(CDC* dc, const CRect& inside) {
    CRect logo = GetLogoRect(inside, nLogoSize);
    if (bGutterThroughLogo && HasBar()) {
        const CRect gutter(logo.left, logo.top - 1, logo.left + GetMenuBar()->GetGutterWidth(), logo.bottom + 1);
        Look()->OnFillBarBackground(dc, GetMenuBar(), gutter, gutter, FALSE);
        logo.left = gutter.right;
    }
    // First, so that nothing shows through where the program draws less, or nothing.
    dc->FillRect(&logo, &GlobalData().brBarFace);
    OnDrawMenuLogo(dc, logo);
}

BOOL CZavuPopupMenu::OnDrawMenuLogo(CDC* dc, const CRect& place) {
    CFrameWnd* const frame = TopLevelFrameOf(this);
    if (auto* const site = dynamic_cast<CZavuMenuSite*>(frame)) {
        site->OnDrawMenuLogo(dc, this, place);
    }
    return frame != nullptr;
}

void CZavuPopupMenu::DrawScrollButtons(CDC* dc, const CRect& items) {
    if (!rectScrollUp.IsRectEmpty()) {
        const CRect band(items.left, items.top, items.right, rectScrollUp.bottom);
        Look()->OnFillBarBackground(dc, GetMenuBar(), band, band, FALSE);
        Look()->OnDrawMenuScrollButton(dc, rectScrollUp, FALSE, nScrollDirection < 0, FALSE, FALSE);
    }
    if (!rectScrollDown.IsRectEmpty()) {
        const CRect band(items.left, rectScrollDown.top - GetBorderSize() - 1, items.right, items.bottom);
        Look()->OnFillBarBackground(dc, GetMenuBar(), band, band, FALSE);
        Look()->OnDrawMenuScrollButton(dc, rectScrollDown, TRUE, nScrollDirection > 0, FALSE, FALSE);
    }
}

// ---- the shadow ----

/// Keeps what the window is going to cover: all of it for an animation, else what lies under the shadow. The window
/// must not be there at the time.
void CZavuPopupMenu::CaptureBackground() {
    ForgetShadow();
    const int depth = GetDrawnShadowDepth();
    const CSize size = sizeFinal + CSize(depth, depth);
    if ((depth == 0 && bAnimationDone) || !MakePicture(bmpBackground, size, pBackgroundBits)) {
        return;
    }
    const CPoint corner(ptLocation.x - (IsMirrored() ? size.cx : 0), ptLocation.y);
    rectBackground = CRect(corner, size);
    CClientDC screen(nullptr);
    CPictureDC picture(bmpBackground);
    const auto strips = ShadowStrips(size, depth, IsMirrored());
    for (const CRect& part :
         bAnimationDone ? std::vector<CRect>(strips.begin(), strips.end()) : std::vector{CRect(CPoint(), size)}) {
        // For what is beyond the screen, or cannot be read.
        picture.FillRect(&part, &GlobalData().brBarFace);
        picture.BitBlt(part.left, part.top, part.Width(), part.Height(), &screen, corner.x + part.left,
                       corner.y + part.top, SRCCOPY);
    }
    // Menus that are closing stay on the screen until the queue is read next.
    CZavuToolBar::ForEachToolbar([&](CZavuToolBar& bar) {
        const auto* const menuBar = dynamic_cast<CZavuPopupMenuBar*>(&bar);
        const CZavuPopupMenu* const popup = menuBar ? menuBar->GetPopup() : nullptr;
        if (popup && popup->bClosing) {
            CRect covered;
            popup->GetWindowRect(&covered);
            covered.OffsetRect(-corner);
            const int state = picture.SaveDC();
            picture.IntersectClipRect(&covered);
            DrawWindowsBelow(picture);
            picture.RestoreDC(state);
        }
    });
}

/// On the picture of the background, the program's own windows as they are now.
void CZavuPopupMenu::DrawWindowsBelow(CDC& picture) const {
    windows::DrawWindowsBelow(m_hWnd, picture.m_hDC, rectBackground.TopLeft(), [](HWND window) {
        const auto* const popup = dynamic_cast<CZavuPopupMenu*>(CWnd::FromHandlePermanent(window));
        return !popup || !popup->bClosing;
    });
}

void CZavuPopupMenu::ForgetShadow() {
    bmpShadowBottom.DeleteObject();
    bmpShadowRight.DeleteObject();
}

/// Takes the shadow's margin off `frame`.
void CZavuPopupMenu::DrawShadow(CDC* dc, CRect& frame) {
    constexpr int kLightest = 100;
    constexpr int kDarkest = 65;
    CRect window;
    GetWindowRect(&window);
    CRect unshaded;
    if (const CWnd* const holder = pParentBtn ? pParentBtn->pParentWnd : nullptr) {
        const bool isJoined =
            pParentBtn->bQuickCustomizeItem && dropDirection == dropLeft && Look()->GetPopupMenuCustomFrame();
        if (isJoined || !GetParentPopupMenu()) {
            unshaded = pParentBtn->rect;
            unshaded.InflateRect(0, 0, isJoined ? 0 : -1, isJoined ? 2 : -1);
            holder->ClientToScreen(&unshaded);
            unshaded.OffsetRect(-window.left, -window.top);
        }
    }
    // The shadow blends with the screen, which is never mirrored.
    const DWORD layout = dc->SetLayout(0);
    if (bmpBackground.m_hObject) {
        CPictureDC background(bmpBackground);
        for (const CRect& strip : ShadowStrips(frame.Size(), nShadowDepth, IsMirrored())) {
            background.CopyTo(dc, strip, strip.TopLeft());
        }
    }
    frame.DeflateRect(0, 0, nShadowDepth, nShadowDepth);
    // What an earlier paint has kept may be of only a part of the window.
    ForgetShadow();
    Look()->OnDrawMenuShadow(dc, frame + CSize(IsMirrored() ? nShadowDepth : 0, 0), unshaded, nShadowDepth, kLightest,
                             kDarkest, &bmpShadowBottom, &bmpShadowRight, IsMirrored());
    dc->SetLayout(layout);
}

bool CZavuPopupMenu::MayCastShadow() const {
    const CWnd* const top = GetTopLevelParent();
    if (bShadowBeyondFrame || !top) {
        return true;
    }
    const CSize size = sizeFinal + CSize(nShadowDepth, nShadowDepth);
    const CRect window(CPoint(ptLocation.x - (IsMirrored() ? size.cx : 0), ptLocation.y), size);
    CRect frame;
    top->GetWindowRect(&frame);
    return (frame & window) == window;
}

void CZavuPopupMenu::ValidateShadow(BOOL noResize) {
    if (!m_hWnd || nShadowDepth == 0) {
        return;
    }
    if (!MayCastShadow()) {
        nShadowDepth = 0;
        if (!noResize) {
            ResizeKeepingPlace(0, 0);
        }
        return;
    }
    // What the shadow is going to cover must be up to date.
    for (CWnd* below = GetParentPopupMenu() ? GetParentPopupMenu() : GetParent(); below; below = below->GetParent()) {
        below->RedrawWindow(nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    }
}

/// To its final size with a margin of that depth.
void CZavuPopupMenu::ResizeKeepingPlace(int depth, UINT flags) {
    const CSize size = sizeFinal + CSize(depth, depth);
    SetWindowPos(nullptr, ptLocation.x - size.cx, ptLocation.y, size.cx, size.cy,
                 flags | SWP_NOZORDER | SWP_NOACTIVATE | (IsMirrored() ? 0 : SWP_NOMOVE));
}

void CZavuPopupMenu::UpdateShadow(const RECT* screen) {
    const int depth = GetDrawnShadowDepth();
    if (depth == 0 || !HasBar() || !IsWindowVisible() || !bAnimationDone || !MayCastShadow()) {
        return;
    }
    CRect window;
    GetWindowRect(&window);
    const auto strips = ShadowStrips(window.Size(), depth + 1, IsMirrored());
    const auto isChanged = [&](const CRect& strip) {
        return !screen || !((strip + CSize(window.TopLeft())) & CRect(*screen)).IsRectEmpty();
    };
    if (std::ranges::none_of(strips, isChanged)) {
        return;
    }
    const CZavuWeakPtr alive(this);
    ValidateShadow(TRUE);
    if (!alive || !HasBar()) {
        return;  // closed by who painted
    }
    if (window != rectBackground) {
        // The window draws its margin in for a moment, so that what lies under that can be read.
        const CZavuScopedValue frozen(GetMenuBar()->bNoLayoutOnSize, TRUE);
        ResizeKeepingPlace(0, SWP_NOSENDCHANGING);
        CaptureBackground();
        ResizeKeepingPlace(depth, SWP_NOSENDCHANGING);
    }
    {
        // The screen may still show the former shadow there, which would be darkened once more.
        CPictureDC picture(bmpBackground);
        DrawWindowsBelow(picture);
    }
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW);
}

void CZavuPopupMenu::UpdateAllShadows(const RECT* screen) {
    // Windows call this while they paint, and it makes them paint.
    static bool isRunning = false;
    if (isRunning) {
        return;
    }
    const CZavuScopedValue once(isRunning, true);
    // From the lowest up, since each may lie on the shadow of the one before.
    std::vector<CZavuWeakPtr<CZavuPopupMenu>> chain;
    for (CZavuPopupMenu* popup = GetActiveMenu(); popup; popup = popup->GetParentPopupMenu()) {
        chain.emplace_back(popup);
    }
    for (const auto& popup : chain | std::views::reverse) {
        if (popup) {
            popup->UpdateShadow(screen);
        }
    }
}

void CZavuPopupMenu::SetShadowTransparency(BYTE alpha) {
    if (pShadowWnd) {
        pShadowWnd->SetTransparency(alpha);
    }
}

// ---- the animation ----

void CZavuPopupMenu::StartAnimation() {
    CZavuPopupMenuBar* const bar = GetMenuBar();
    m_nAnimation = GetEffectiveAnimation();
    sizeAnimated = sizeFinal + CSize(nShadowDepth, nShadowDepth);
    if (m_nAnimation == animUnfold) {
        sizeAnimated.cx = bar->GetColumnWidth();
    }
    if (m_nAnimation != animFade) {
        sizeAnimated.cy = bar->GetRowHeight();
    }
    bar->ShowWindow(SW_HIDE);
    SetTimer(kAnimationTimer, static_cast<UINT>(std::max(animationSpeed, 1)));
    lastAnimationTick = ::GetTickCount64();
}

void CZavuPopupMenu::StepAnimation() {
    constexpr int kFadeStep = 10;
    constexpr ULONGLONG kMostSteps = 1000;
    CZavuPopupMenuBar* const bar = GetMenuBar();
    const ULONGLONG now = ::GetTickCount64();
    const auto period = static_cast<ULONGLONG>(std::max(animationSpeed, 1));
    const auto steps = static_cast<int>(std::min((2 * (now - lastAnimationTick) + period) / (2 * period), kMostSteps));
    lastAnimationTick = now;

    const CSize full = sizeFinal + CSize(nShadowDepth, nShadowDepth);
    if (m_nAnimation == animFade) {
        nFadePercent += kFadeStep;
        bAnimationDone = nFadePercent > 100;
    } else {
        sizeAnimated +=
            CSize(m_nAnimation == animUnfold ? bar->GetColumnWidth() * steps : 0, bar->GetRowHeight() * steps);
        bAnimationDone = sizeAnimated.cy >= full.cy || (m_nAnimation == animUnfold && sizeAnimated.cx >= full.cx);
    }
    if (bAnimationDone) {
        sizeAnimated = full;
        KillTimer(kAnimationTimer);
        bmpMenuImage.DeleteObject();
        bmpFadeResult.DeleteObject();
        bar->ShowWindow(SW_SHOWNOACTIVATE);
    }
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
}

bool CZavuPopupMenu::MakeAnimationPictures(CSize size) {
    BITMAP background{};
    if (!bmpBackground.m_hObject || !bmpBackground.GetBitmap(&background) ||
        CSize(background.bmWidth, background.bmHeight) != size || !MakePicture(bmpMenuImage, size, pMenuBits) ||
        !MakePicture(bmpFadeResult, size, pFadeBits)) {
        bmpMenuImage.DeleteObject();
        return false;
    }
    std::copy_n(pBackgroundBits, size.cx * size.cy, pMenuBits);
    CPictureDC picture(bmpMenuImage);
    DrawFrame(&picture);
    CRect bar;
    GetMenuBar()->GetWindowRect(&bar);
    ScreenToClient(&bar);
    picture.SetViewportOrg(bar.TopLeft());
    GetMenuBar()->DoPaint(&picture);
    return true;
}

void CZavuPopupMenu::DrawAnimationFrame(CDC* dc) {
    const CSize full = sizeFinal + CSize(nShadowDepth, nShadowDepth);
    const CRect window(CPoint(), full);
    if (!bmpMenuImage.m_hObject && !MakeAnimationPictures(full)) {
        return;
    }
    BITMAP picture{};
    if (!bmpMenuImage.GetBitmap(&picture) || CSize(picture.bmWidth, picture.bmHeight) != full) {
        return;  // the menu has changed its size meanwhile, and shows at the end
    }
    if (m_nAnimation == animFade) {
        const int hidden = std::max(0, 100 - nFadePercent);
        std::transform(pBackgroundBits, pBackgroundBits + full.cx * full.cy, pMenuBits, pFadeBits,
                       [hidden](DWORD below, DWORD menu) { return CZavuDrawManager::MixColors(below, menu, hidden); });
        CPictureDC(bmpFadeResult).CopyTo(dc, window, CPoint());
        return;
    }
    const CPoint corner(bAnimFromLeft ? 0 : full.cx - sizeAnimated.cx, bAnimFromTop ? 0 : full.cy - sizeAnimated.cy);
    CPictureDC(bmpBackground).CopyTo(dc, window, CPoint());
    CPictureDC(bmpMenuImage).CopyTo(dc, CRect(corner, sizeAnimated), CPoint());
}

void CZavuPopupMenu::OnTimer(UINT_PTR id) {
    if (id == kAnimationTimer && !bAnimationDone) {
        StepAnimation();
    } else if (id == kScrollTimer) {
        ScrollByHovering();
    }
    CMiniFrameWnd::OnTimer(id);
}
