#include "uilib/tabs/panes/tasks/TaskPaneMiniFrameWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/docking/CaptionMenuButton.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"

IMPLEMENT_SERIAL(CZavuTaskPaneMiniFrameWnd, CZavuMiniFrameWnd, VERSIONABLE_SCHEMA | 2)

BEGIN_MESSAGE_MAP(CZavuTaskPaneMiniFrameWnd, CZavuMiniFrameWnd)
ON_WM_NCPAINT()
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedTipText)
END_MESSAGE_MAP()

namespace {

struct NavigationButton {
    UINT hitCode;
    LPCTSTR tip;
};
constexpr NavigationButton kButtons[] = {{CZavuTasksPane::kHitBack, u"Back"},
                                         {CZavuTasksPane::kHitForward, u"Forward"},
                                         {CZavuTasksPane::kHitOtherPages, u"Other Tasks Pane"}};
/// Among the flags of the caption's buttons.
constexpr DWORD kNavigationFlags = 0x70;

}  // namespace

void CZavuTaskPaneMiniFrameWnd::CalcBorderSize(CRect& borders) const {
    const int width = GlobalData().Scale(3);
    borders.SetRect(width, width, width, width);
}

std::unique_ptr<CZavuCaptionButton> CZavuTaskPaneMiniFrameWnd::MakeNavigationButton(UINT hitCode) {
    if (hitCode == CZavuTasksPane::kHitBack || hitCode == CZavuTasksPane::kHitForward) {
        return std::make_unique<CZavuCaptionButton>(hitCode, TRUE);
    }
    if (hitCode != CZavuTasksPane::kHitOtherPages) {
        return nullptr;
    }
    auto button = std::make_unique<CZavuCaptionMenuButton>(hitCode);
    button->m_bSystemMenu = false;
    return button;
}

CZavuTasksPane* CZavuTaskPaneMiniFrameWnd::GetPane() const {
    return dynamic_cast<CZavuTasksPane*>(GetControlBar());
}

void CZavuTaskPaneMiniFrameWnd::SetCaptionButtons(DWORD flags) {
    CZavuMiniFrameWnd::SetCaptionButtons(flags & ~kNavigationFlags);
    for (const NavigationButton& button : kButtons) {
        AddCaptionButton(button.hitCode);
    }
    m_dwCaptionButtons |= kNavigationFlags;
    UpdateTooltipTools();
    ArrangeCaptionButtons();
    SendMessage(WM_NCPAINT);
}

CZavuCaptionButton* CZavuTaskPaneMiniFrameWnd::AddCaptionButton(UINT hitCode) {
    auto button = FindCaptionButton(hitCode) ? nullptr : MakeNavigationButton(hitCode);
    return button ? AddAtHead(std::move(button)) : CZavuMiniFrameWnd::AddCaptionButton(hitCode);
}

void CZavuTaskPaneMiniFrameWnd::OnNcPaint() {
    const CZavuTasksPane* const pane = GetPane();
    for (const NavigationButton& each : kButtons) {
        CZavuCaptionButton* const button = FindCaptionButton(each.hitCode);
        if (!button) {
            continue;
        }
        button->m_bInvisible = !pane || pane->GetPageCount() < 2 || pane->IsNavigationToolbarEnabled();
        if (each.hitCode != CZavuTasksPane::kHitOtherPages) {
            button->m_bButtonEnabled =
                pane && (each.hitCode == CZavuTasksPane::kHitBack ? pane->IsBackButtonEnabled()
                                                                  : pane->IsForwardButtonEnabled());
        }
    }
    ArrangeCaptionButtons();
    UpdateTooltipRects();
    CZavuMiniFrameWnd::OnNcPaint();
}

void CZavuTaskPaneMiniFrameWnd::DrawCaptionButtons(CDC* dc) {
    for (const auto& button : m_captionButtons.m_buttons) {
        button->OnDraw(dc, FALSE, TRUE, button->m_nHitCode != kHitPin || !IsPinned(), FALSE);
    }
}

void CZavuTaskPaneMiniFrameWnd::OnPressCaptionButton(UINT hitCode) {
    CZavuTasksPane* const pane = GetPane();
    if (pane && hitCode == CZavuTasksPane::kHitBack) {
        pane->OnPressBackButton();
    } else if (pane && hitCode == CZavuTasksPane::kHitForward) {
        pane->OnPressForwardButton();
    } else if (pane && hitCode == CZavuTasksPane::kHitOtherPages) {
        m_bMenuOpen = true;
        pane->OnPressOtherButton(dynamic_cast<CZavuCaptionMenuButton*>(FindCaptionButton(hitCode)), this);
    }
    m_bMenuOpen = false;
    CZavuMiniFrameWnd::OnPressCaptionButton(hitCode);
}

void CZavuTaskPaneMiniFrameWnd::OnTrackCaptionButtons(CPoint point) {
    if (!m_bMenuOpen) {
        CZavuMiniFrameWnd::OnTrackCaptionButtons(point);
    }
}

void CZavuTaskPaneMiniFrameWnd::StopCaptionButtonsTracking() {
    if (!m_bMenuOpen) {
        CZavuMiniFrameWnd::StopCaptionButtonsTracking();
    }
}

BOOL CZavuTaskPaneMiniFrameWnd::OnNeedTipText(UINT id, NMHDR* header, LRESULT* result) {
    const CZavuCaptionButton* const asked = m_captionButtons.GetAskedButton(header);
    for (const NavigationButton& button : kButtons) {
        if (asked && asked->m_nHitCode == button.hitCode) {
            return CZavuCaptionButtons::AnswerToolTip(header, button.tip);
        }
    }
    return CZavuMiniFrameWnd::OnNeedTipText(id, header, result);
}
