#pragma once

#include "platform/app/drawing/Dc.h"

class CZavuTasksPaneGroup;
class CZavuVisualManager;

/// The parts of a group's caption in a tasks pane, which the looks draw alike on grounds of their own.
class TaskGroupCaption {
public:
    TaskGroupCaption(CZavuVisualManager& look, CDC* dc, CZavuTasksPaneGroup& group, BOOL highlighted, BOOL pressed,
                     BOOL canCollapse);

    bool IsInToolBox() const;
    /// The ground of a tool box's caption, in shades of one colour.
    void FillToolBoxBand(COLORREF base) const;
    /// Before the label, which then starts behind it. CLR_NONE leaves its ground as it is.
    void DrawExpandBox(COLORREF ground);
    /// The group's own colour in its present state, or else the one given.
    COLORREF TextColor(COLORREF normal, COLORREF hot) const;
    /// With the icon.
    void DrawLabel(COLORREF color, UINT ellipsis = DT_END_ELLIPSIS, int indent = 0) const;

    bool HasArrow() const;
    /// In the middle of the square at the caption's end.
    /// In the colour of the label, where that has to be.
    void DrawArrow(COLORREF label) const;
    int ArrowGlyph() const;

private:
    CZavuVisualManager& m_look;
    CDC* m_pDC;
    CZavuTasksPaneGroup& m_group;
    BOOL m_bHighlighted;
    BOOL m_bPressed;
    BOOL m_bCanCollapse;
    CRect m_rect;  ///< what is left for the label
};
