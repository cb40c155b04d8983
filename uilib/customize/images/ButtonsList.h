#pragma once

#include <memory>
#include <vector>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/ScrollBar.h"
#include "platform/controls/common/Scrolling.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

class CZavuToolBarImages;

/// Images to choose from, each as a button; with a scroll bar when there are many. The parent hears of a choice as of a
/// click.
class CButtonsList : public CButton {
    DECLARE_DYNAMIC(CButtonsList)

public:
    ~CButtonsList() override { DestroyWindow(); }

    /// The buttons go. The strip stays the caller's.
    void SetImages(CZavuToolBarImages* images);
    /// The button stays the caller's, and outlasts its time in the list.
    void AddButton(CZavuToolbarButton* button);
    void RemoveButtons();
    /// Null: none.
    void SelectButton(CZavuToolbarButton* button);
    /// FALSE: no button has the image. -1 selects none.
    BOOL SelectButtonByImage(int image);
    CZavuToolbarButton* GetSelectedButton() const { return m_pSelected; }

    /// Null while there has never been anything to scroll.
    CScrollBar* GetScrollBarCtrl(int bar) const override {
        return bar == SB_VERT && m_wndScroll.m_hWnd ? &m_wndScroll : nullptr;
    }
    void DrawItem(LPDRAWITEMSTRUCT item) override;

    BOOL m_bAllowDragging = FALSE;  ///< onto toolbars

protected:
    UINT OnGetDlgCode();
    void OnSize(UINT kind, int width, int height);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point) { OnLButtonDown(keys, point); }
    void OnLButtonUp(UINT, CPoint) {}
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnEnable(BOOL enable);
    void OnSysColorChange();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    DECLARE_MESSAGE_MAP()

private:
    CSize GetDrawnImageSize() const;
    int GetLine() const { return m_sizeCell.cy + kGapY; }
    /// Gives the buttons their places.
    void RebuildLocations();
    void UpdateScrollBar(int visibleRows, int totalRows);
    void ScrollTo(int offset);
    void BringIntoView(const CRect& place);
    CZavuToolbarButton* FindButton(CPoint point) const;

    static constexpr int kGapY = 5;

    std::vector<CZavuToolbarButton*> m_buttons;
    CZavuToolBarImages* m_pImages = nullptr;
    CSize m_sizeCell;
    bool m_bIsLaidOut = false;
    CZavuToolbarButton* m_pSelected = nullptr;
    int m_nScroll = 0;
    int m_nMaxScroll = 0;
    int m_nVisibleRows = 0;
    controls::WheelSteps m_wheel;
    mutable CScrollBar m_wndScroll;
};
