#pragma once

#include <array>
#include <memory>

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/images/ShadowRenderer.h"

class CZavuShadowSideWnd;

/// The soft shadow around a window whose borders the look draws: four translucent windows along its sides. The owner
/// calls `UpdatePosition` after each WM_WINDOWPOSCHANGED.
class CZavuShadowManager {
public:
    enum Side { Left, Top, Right, Bottom };

    /// `resizable`: dragging the shadow sizes the owner.
    CZavuShadowManager(CWnd* owner, BOOL resizable);
    virtual ~CZavuShadowManager();

    /// An empty size is that of the owner's borders; brightnesses are in percent. What is left out gets a usual value.
    /// FALSE where windows cannot be translucent: the object then does nothing.
    BOOL Create(CSize size = {}, int minBrightness = -1, int maxBrightness = -1, double smoothness = 0.0,
                double darkRatio = 0.0);
    /// CLR_NONE is the look's.
    void UpdateShadowColor(COLORREF color = CLR_NONE);
    /// A maximized, minimized or hidden owner casts none.
    void UpdatePosition();
    void SetVisible(BOOL visible);
    /// Shows or hides the shadow until the owner next moves.
    void Show(BOOL show);

    CSize GetShadowSize() const;
    /// Null when it could not be made.
    CZavuShadowSideWnd* GetSide(Side side) const { return m_arSides[side].get(); }
    CWnd* GetOwner() const { return m_pOwner; }
    bool IsResizable() const { return m_bIsResizable; }
    const CZavuShadowRenderer& GetRenderer() const { return m_Renderer; }

private:
    CWnd* m_pOwner;
    bool m_bIsResizable;
    bool m_bIsVisible = false;
    CSize m_sizeShadow;
    int m_nMinBrightness = 0;
    int m_nMaxBrightness = 100;
    double m_dblSmooth = 2.0;
    double m_dblDarkRatio = 0.25;
    CZavuShadowRenderer m_Renderer;
    std::array<std::unique_ptr<CZavuShadowSideWnd>, 4> m_arSides;
};
