#pragma once

#include "platform/base/Geometry.h"

/// One piece of an appointment, as a view or a page has laid it out.
class CZavuAppointmentDrawStruct {
public:
    /// Which ends of the appointment the piece shows.
    static constexpr DWORD kLeading = 1;
    static constexpr DWORD kTrailing = 2;
    static constexpr DWORD kBothEnds = kLeading | kTrailing;

    virtual ~CZavuAppointmentDrawStruct() = default;
    virtual void Reset() { *this = CZavuAppointmentDrawStruct(); }

    const CRect& GetRect() const { return m_rect; }
    void SetRect(const CRect& rect) { m_rect = rect; }
    DWORD GetBorder() const { return m_dwBorder; }
    void SetBorder(DWORD border) { m_dwBorder = border; }
    bool ShowsStart() const { return (m_dwBorder & kLeading) != 0; }
    bool ShowsFinish() const { return (m_dwBorder & kTrailing) != 0; }
    BOOL IsVisible() const { return m_bVisible; }
    void SetVisible(BOOL visible) { m_bVisible = visible; }

private:
    CRect m_rect;
    DWORD m_dwBorder = 0;
    bool m_bVisible = false;
};

/// A piece on the screen, with what the view found while drawing it.
class CZavuAppointmentDrawStructEx : public CZavuAppointmentDrawStruct {
public:
    void Reset() override { *this = CZavuAppointmentDrawStructEx(); }

    /// Something did not fit.
    BOOL IsToolTipNeeded() const { return m_bToolTipNeeded; }
    void SetToolTipNeeded(BOOL needed) { m_bToolTipNeeded = needed; }
    const CRect& GetEditRect() const { return m_rectEdit; }
    void SetEditRect(const CRect& rect) { m_rectEdit = rect; }
    const CRect& GetTextRect() const { return m_rectText; }
    void SetTextRect(const CRect& rect) { m_rectText = rect; }

private:
    bool m_bToolTipNeeded = false;
    CRect m_rectEdit;
    CRect m_rectText;
};
