#pragma once

#include "platform/app/controls/Static.h"
#include "uilib/controls/DrawnControl.h"

/// A text that the ground shines through. Pictures, rectangles and frames are drawn by the system.
class CZavuStatic : public CZavuDrawnControl<CStatic> {
    DECLARE_DYNAMIC(CZavuStatic)

public:
    COLORREF m_clrText = CLR_NONE;  ///< CLR_NONE: that of the look
    bool m_bBackstageMode = false;

protected:
    void OnDraw(CDC* dc) override;
    bool IsOwnerDrawn() const override;
    /// A line or frame that the look draws.
    BOOL IsThemedEtchedLine(BOOL& horizontal) const;

    LRESULT OnPrint(WPARAM wParam, LPARAM lParam);
    void OnEnable(BOOL enable);
    LRESULT OnSetText(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetBackstageMode(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    DWORD Kind() const { return GetStyle() & SS_TYPEMASK; }
    bool IsText() const { return Kind() == SS_LEFT || Kind() == SS_CENTER || Kind() == SS_RIGHT; }
    void DrawCaption(CDC* dc, CRect rect);
};
