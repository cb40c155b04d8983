#pragma once

#include "platform/app/controls/ScrollBar.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/DrawnControl.h"
#include "uilib/controls/ranges/ScrollBarColors.h"

class CZavuScrollBar;

/// What the owner gets with ROVA_ON_DRAW_SCROLLBAR.
struct ZAVU_SCROLLBAR_DRAW_DATA {
    enum Part { Channel, Button, Thumb };

    CDC* pDC;
    CZavuScrollBar* pScrollBar;
    int nPart;
    RECT rect;
    BOOL bFirst;
    BOOL bHorizontal;
    BOOL bHighlighted;
    BOOL bPressed;
    BOOL bDisabled;
};

/// A scroll bar that draws itself and follows the mouse when the look or its own colours ask for it, and is the
/// system's otherwise. It reports to the parent like any other.
class CZavuScrollBar : public CZavuDrawnControl<CScrollBar> {
    DECLARE_DYNAMIC(CZavuScrollBar)

public:
    enum VisualStyle { StyleSystem = 0, StyleLook = 1, StyleFrame = 2, StyleOwner = 3, StyleColors = 4 };
    void SetVisualStyle(int style, BOOL redraw = TRUE);
    int GetVisualStyle() const { return m_nVisualStyle; }
    /// The mouse is over it.
    bool IsHot() const { return m_nHotPart != PartNone; }

    enum Part { PartNone, PartFirstArrow, PartSecondArrow, PartThumb, PartPageBefore, PartPageAfter, PartNoThumb };
    virtual int HitTest(CPoint screen);

    bool m_bAutoDelete = false;  ///< the object goes with its window
    ZAVU_SCROLLBAR_COLOR_DATA m_Colors;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    bool IsOwnerDrawn() const override;
    void OnDraw(CDC* dc) override;
    virtual void OnDrawThumb(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL disabled);
    virtual void OnDrawButton(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL first,
                              BOOL disabled);
    virtual void OnFillBackground(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL first,
                                  BOOL disabled);
    virtual void SendScrollCode();
    /// Empty when there is none.
    CRect GetThumbRect();
    /// `offset` is how far the thumb has gone of a way of `rangeLength` pixels.
    int PosFromThumb(int offset, int rangeLength);

    void PostNcDestroy() override;
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnRButtonUp(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnCancelMode();
    void OnSetFocus(CWnd* loser);
    void OnKillFocus(CWnd* taker);
    void OnTimer(UINT_PTR timer);
    LRESULT OnEnableArrows(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetScrollInfo(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    struct Layout {
        CRect first;
        CRect second;
        CRect thumb;  ///< empty when there is none
        CRect channel;
    };
    struct Range {
        int minimum;
        int maximum;
        int page;
        int position;
        /// The last position.
        int Top() const { return page > 0 ? maximum - (page - 1) : maximum; }
    };

    bool IsVertical() const;
    bool IsDisabled();
    Range GetRange();
    int ArrowLength() const;
    bool IsMirrored() const { return !IsVertical() && (GetExStyle() & WS_EX_LAYOUTRTL) != 0; }
    CRect GetBar() const;
    int LengthOf(const CRect& rect) const { return IsVertical() ? rect.Height() : rect.Width(); }
    int StartOf(const CRect& rect) const { return IsVertical() ? rect.top : rect.left; }
    CRect Piece(int from, int to) const;
    Layout GetLayout();

    void DragThumb(CPoint point);
    /// FALSE: the parent has destroyed this window.
    bool Notify(int code, int position = 0);
    /// Ends what the mouse was doing. Answers the part that was pressed.
    int EndTracking();
    BOOL DrawByOwner(CDC* dc, int part, const CRect& rect, BOOL first, BOOL horizontal, BOOL highlighted, BOOL pressed,
                     BOOL disabled);
    COLORREF DrawOwnBox(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL disabled);

    int m_nVisualStyle = StyleLook;
    int m_nHotPart = PartNone;
    int m_nPressedPart = PartNone;
    MousePress<int> m_press;
    HWND m_hwndFormerCapture = nullptr;  ///< a menu, for one, that wants the mouse back
    UINT m_nDisabledArrows = ESB_ENABLE_BOTH;

    // While the thumb is dragged.
    CPoint m_ptDragStart;
    CRect m_rectDragThumb;
    CRect m_rectStartThumb;
    int m_nStartPos = 0;
    int m_nTrackPos = 0;
};
