#pragma once

#include "uilib/docking/floating/MiniFrameWnd.h"

class CZavuTasksPane;

/// The floating frame of a tasks pane. Its caption has the buttons that lead to the pane's other pages.
class CZavuTaskPaneMiniFrameWnd : public CZavuMiniFrameWnd {
    DECLARE_SERIAL(CZavuTaskPaneMiniFrameWnd)

public:
    /// Back, forward or the menu of pages, by the pane's hit codes; null for any other.
    static std::unique_ptr<CZavuCaptionButton> MakeNavigationButton(UINT hitCode);

    void SetCaptionButtons(DWORD flags) override;
    void CalcBorderSize(CRect& borders) const override;

protected:
    CZavuCaptionButton* AddCaptionButton(UINT hitCode) override;
    void DrawCaptionButtons(CDC* dc) override;
    void OnPressCaptionButton(UINT hitCode) override;
    void OnTrackCaptionButtons(CPoint point) override;
    void StopCaptionButtonsTracking() override;

    void OnNcPaint();
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

private:
    CZavuTasksPane* GetPane() const;

    bool m_bMenuOpen = false;
};
