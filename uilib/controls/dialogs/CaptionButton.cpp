/*
 * Finds the sign and the size of buttons that are only drawn, not windows, and hands the painting
 * to the visual manager. Signs come from two tables keyed by hit code, except for the system's
 * minimize and maximize codes, whose signs depend on the state passed in.
 */
#include "uilib/controls/dialogs/CaptionButton.h"

#include <algorithm>
#include <span>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"

namespace {

using Signs = CZavuMenuImages;

struct SignOfHit {
    UINT hitCode;
    int sign;
};

// Two codes share the close sign. A code that is not listed, such as kHelp, has no sign here.
constexpr SignOfHit kCaptionSigns[] = {
    {19, Signs::kClose},          {20, Signs::kClose},    {23, Signs::kWideArrowLeft}, {24, Signs::kWideArrowRight},
    {25, Signs::kLargeArrowDown}, {26, Signs::kMaximize}, {27, Signs::kMinimize},
};
constexpr SignOfHit kScrollSigns[] = {{29, Signs::kLargeArrowUp},
                                      {30, Signs::kLargeArrowDown},
                                      {31, Signs::kLargeArrowLeft},
                                      {32, Signs::kLargeArrowRight}};

// Gives -1 for an unknown code, which is GetIconID's answer for no sign.
int FindSign(std::span<const SignOfHit> table, UINT hitCode) {
    const auto found = std::ranges::find(table, hitCode, &SignOfHit::hitCode);
    return found == table.end() ? -1 : found->sign;
}

}  // namespace

CSize CZavuCaptionButton::GetSize() {
    const CSize margins(GlobalData().Scale(6), GlobalData().Scale(8));
    return Signs::Size() + margins + CZavuVisualManager::GetInstance()->GetCaptionButtonExtraBorder();
}

void CZavuCaptionButton::OnDraw(CDC* dc, BOOL active, BOOL, BOOL maximized, BOOL disabled) {
    if (!m_bInvisible) {
        // Disabled by either the caller or the button itself is enough.
        CZavuVisualManager::GetInstance()->OnDrawCaptionButton(dc, this, active, FALSE, maximized,
                                                               disabled || !m_bButtonEnabled, -1);
    }
}

int CZavuCaptionButton::GetIconID(BOOL horizontal, BOOL maximized) const {
    if (m_nHitCode == HTMAXBUTTON) {
        return maximized ? Signs::kUnpinned : Signs::kPinned;
    }
    if (m_nHitCode != HTMINBUTTON) {
        const int sign = FindSign(kCaptionSigns, m_nHitCode);
        // Only the maximize sign changes with the state; the others stay the same in a maximized
        // window.
        return maximized && sign == Signs::kMaximize ? Signs::kRestore : sign;
    }
    if (horizontal) {
        return maximized ? Signs::kArrowLeft : Signs::kArrowRight;
    }
    return maximized ? Signs::kLargeArrowDown : Signs::kArrowUp;
}

void CZavuDockingBarScrollButton::OnDraw(CDC* dc, BOOL, BOOL, BOOL, BOOL) {
    // An empty rectangle means there is no place to draw in, so the look is not asked.
    if (!m_bInvisible && !m_rectButton.IsRectEmpty()) {
        CZavuVisualManager::GetInstance()->OnDrawDockingBarScrollButton(dc, this);
    }
}

int CZavuDockingBarScrollButton::GetIconID(BOOL, BOOL) const {
    return FindSign(kScrollSigns, m_nHitCode);
}
