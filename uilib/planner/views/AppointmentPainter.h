#pragma once

#include <vector>

#include "uilib/planner/views/PlannerView.h"

/// Draws one piece of an appointment on the screen, in the shape that the drawing flags ask for, and tells the piece
/// where its text lies and whether all of it fitted.
class CZavuAppointmentPainter {
public:
    CZavuAppointmentPainter(CDC& dc, CZavuPlannerView& view, const CZavuAppointment& appointment,
                            CZavuAppointmentDrawStructEx& piece);

    /// One line in a list of the day's appointments, or a bar if it is long.
    void DrawRow();
    /// A box in a grid of time, with a bar at its left that shows the exact times; or a bar if it is long.
    void DrawBox(int minutesPerRow);

private:
    struct Colors {
        COLORREF fill;
        COLORREF fill2;
        COLORREF frame;
        COLORREF outline;
        COLORREF text;
        COLORREF time;
    };

    bool Has(DWORD flag) const { return (m_dwFlags & flag) != 0; }
    void Fill(const CRect& rect, bool isFlat) const;
    void FrameShape(CRgn& shape, int width) const;
    void Finish(const CRect& text, const CRect& edit);

    void DrawBar(int inset);
    void FrameSquareBar(const CRect& rect) const;
    void DrawBarTimes(CRect& rest);
    void DrawLine();
    void DrawLineTimes(CRect& rest);
    void MakeBoxShape(CRgn& shape, const CRect& box, const CRect& timeBar, bool isNotched) const;
    void DrawBoxShadow(CRect box, bool isShaped) const;
    void DrawTimeBar(const CRect& box, const CRect& timeBar, bool isInShape) const;
    void FrameBox(CRect box, bool hasHandles) const;
    void DrawBoxContent(CRect rest, bool isOffGrid);

    /// Those that fit; it notes when there is no room for the text after them.
    std::vector<int> ChooseImages(int width);
    void DrawImages(const std::vector<int>& images, CRect& rest, int top) const;
    bool DrawClocks(CRect& rest, int top);
    void DrawTime(const CString& text, CRect rect) const;
    /// What does not fit is cut at its end.
    void DrawFromStart(const CString& text, COLORREF color, CRect rect, UINT format) const;
    /// Images and text on one line.
    void DrawLabel(CRect rest, bool isCentered);

    CDC& m_dc;
    CZavuPlannerView& m_View;
    const CZavuAppointment& m_Appointment;
    CZavuAppointmentDrawStructEx& m_Piece;
    const CZavuSavedDC m_Saved;
    const DWORD m_dwFlags;
    const bool m_bSelected;
    const bool m_bRounded;
    Colors m_Colors{};
    bool m_bCut = false;
    bool m_bRoomForText = true;
};
