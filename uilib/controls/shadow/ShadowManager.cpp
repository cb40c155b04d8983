/*
 * Keeps the settings of a shadow and the four side windows that show it. Create settles the
 * settings, prepares the renderer and makes the windows; after that UpdatePosition moves them
 * together and Show hides them. The sides draw from the one renderer here, so a new colour means
 * rebuilding each side's bitmap. Loops over the sides skip those that have no window.
 */
#include "uilib/controls/shadow/ShadowManager.h"

#include <algorithm>

#include "uilib/controls/shadow/ShadowSideWnd.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kFullBrightness = 100;
constexpr double kUsualSmoothness = 2.0;
constexpr double kUsualDarkRatio = 0.65;

}  // namespace

CZavuShadowManager::CZavuShadowManager(CWnd* owner, BOOL resizable) : m_pOwner(owner), m_bIsResizable(resizable) {}

CZavuShadowManager::~CZavuShadowManager() = default;

BOOL CZavuShadowManager::Create(CSize size, int minBrightness, int maxBrightness, double smoothness, double darkRatio) {
    // Both measures must be positive: 8 by 0 counts as empty, and GetShadowSize then goes by the
    // owner's borders.
    m_sizeShadow = size.cx > 0 && size.cy > 0 ? size : CSize();
    // The two defaults of -1 part here: the minimum becomes 0, the maximum 100. A maximum of 150
    // is cut to 100.
    m_nMinBrightness = std::clamp(minBrightness, 0, kFullBrightness);
    m_nMaxBrightness = maxBrightness < 0 ? kFullBrightness : std::min(maxBrightness, kFullBrightness);
    m_dblSmooth = smoothness == 0.0 ? kUsualSmoothness : smoothness;
    m_dblDarkRatio = darkRatio == 0.0 ? kUsualDarkRatio : darkRatio;
    m_bIsVisible = true;
    UpdateShadowColor();
    for (const Side side : {Left, Top, Right, Bottom}) {
        auto window = std::make_unique<CZavuShadowSideWnd>(this, side);
        if (!window->Create()) {
            // The failed window is not stored, and the sides made before it remain.
            return FALSE;
        }
        m_arSides[side] = std::move(window);
    }
    return TRUE;
}

CSize CZavuShadowManager::GetShadowSize() const {
    if (m_sizeShadow != CSize() || !m_pOwner || !m_pOwner->m_hWnd) {
        return m_sizeShadow;
    }
    return CZavuGlobalUtils::GetSystemBordersByStyle(m_pOwner->GetStyle());
}

void CZavuShadowManager::UpdateShadowColor(COLORREF color) {
    if (color == CLR_NONE) {
        color = static_cast<COLORREF>(CZavuVisualManager::GetInstance()->GetFrameShadowParam(TRUE));
    }
    const CSize size = GetShadowSize();
    // A shadow of 8 by 6 gives the renderer 2 * 8 = 16.
    m_Renderer.Create(2 * std::max(size.cx, size.cy), color, m_nMinBrightness, m_nMaxBrightness, FALSE, m_dblSmooth,
                      m_dblDarkRatio);
    for (const auto& side : m_arSides) {
        if (side && side->m_hWnd) {
            side->RebuildBitmap();
            side->UpdateLayered(TRUE);
        }
    }
}

void CZavuShadowManager::UpdatePosition() {
    if (!m_bIsVisible || !m_pOwner || !m_pOwner->m_hWnd) {
        return;
    }
    if (m_pOwner->IsZoomed() || m_pOwner->IsIconic() || !m_pOwner->IsWindowVisible()) {
        // m_bIsVisible stays set, so the shadow comes back with the first change of position after
        // the owner is restored.
        Show(FALSE);
        return;
    }
    HDWP batch = ::BeginDeferWindowPos(static_cast<int>(m_arSides.size()));
    for (const auto& side : m_arSides) {
        if (side && side->m_hWnd) {
            // Each call answers the handle for the next one. Once it is null, the remaining sides
            // are moved at once.
            batch = side->Reposition(batch);
        }
    }
    ::EndDeferWindowPos(batch);
}

void CZavuShadowManager::SetVisible(BOOL visible) {
    // Stores the new value and compares it with the former one in one step, so a repeated call
    // changes nothing.
    if (std::exchange(m_bIsVisible, visible != FALSE) != (visible != FALSE)) {
        Show(visible);
    }
}

void CZavuShadowManager::Show(BOOL show) {
    if (show) {
        // UpdatePosition makes the windows visible, and it still refuses when the owner is hidden
        // or SetVisible has turned the shadow off.
        UpdatePosition();
        return;
    }
    for (const auto& side : m_arSides) {
        if (side && side->m_hWnd) {
            side->ShowWindow(SW_HIDE);
        }
    }
}
