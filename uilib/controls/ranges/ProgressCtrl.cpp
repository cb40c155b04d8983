#include "uilib/controls/ranges/ProgressCtrl.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/ranges/ProgressChunk.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr UINT_PTR kMarqueeTimer = 1001;
constexpr UINT kMarqueeMilliseconds = 30;
constexpr int kMarqueeEnd = 100;

}  // namespace

IMPLEMENT_DYNAMIC(CZavuProgressCtrl, CProgressCtrl)

BEGIN_MESSAGE_MAP(CZavuProgressCtrl, CProgressCtrl)
ON_WM_TIMER()
ON_MESSAGE(PBM_SETMARQUEE, OnSetMarquee)
END_MESSAGE_MAP()

LRESULT CZavuProgressCtrl::OnSetMarquee(WPARAM on, LPARAM milliseconds) {
    // The control's own animation would only repaint everything once more.
    if (on) {
        SetTimer(kMarqueeTimer, milliseconds ? static_cast<UINT>(milliseconds) : kMarqueeMilliseconds);
    } else {
        KillTimer(kMarqueeTimer);
    }
    return TRUE;
}

void CZavuProgressCtrl::OnTimer(UINT_PTR timer) {
    CProgressCtrl::OnTimer(timer);
    if (timer == kMarqueeTimer) {
        m_nMarqueePos = m_nMarqueePos < kMarqueeEnd ? m_nMarqueePos + 1 : 0;
        RedrawNow();
    }
}

void CZavuProgressCtrl::DoPaint(CDC* dc) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    if (!look->OnFillControlParentBackground(this, dc, nullptr)) {
        GlobalData().DrawParentBackground(this, dc, nullptr);
    }
    ProgressState state;
    state.isVertical = (GetStyle() & PBS_VERTICAL) != 0;
    state.isInfinite = (GetStyle() & PBS_MARQUEE) != 0;
    if (state.isInfinite) {
        state.maximum = kMarqueeEnd;
        state.position = m_nMarqueePos;
    } else {
        GetRange(state.minimum, state.maximum);
        state.position = GetPos();
    }
    CRect rect;
    GetClientRect(&rect);
    DrawProgressBar(dc, rect, state);
}
