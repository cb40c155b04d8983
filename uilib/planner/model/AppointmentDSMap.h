#pragma once

#include <memory>
#include <vector>

#include "platform/base/time/DateTime.h"
#include "uilib/planner/model/AppointmentDrawStruct.h"

/// The pieces of an appointment that lies on several days, by date and in the order in which they were added.
class CZavuAppointmentDSMap {
public:
    struct XDateInterval {
        COleDateTime first;
        COleDateTime last;
        std::unique_ptr<CZavuAppointmentDrawStruct> piece;
    };

    virtual ~CZavuAppointmentDSMap() = default;

    /// A day that follows the last piece at the same height joins it, unless merging is off.
    virtual void Add(const COleDateTime& date, const CRect& rect);
    /// The caller owns it.
    virtual CZavuAppointmentDrawStruct* CreateDrawStruct() const { return new CZavuAppointmentDrawStruct; }
    /// The piece of `date` also stands for the day after it. Null when there is none.
    CZavuAppointmentDrawStruct* ExtendToNextDay(const COleDateTime& date);
    void RemoveAll() { m_Intervals.clear(); }
    void SetMerging(bool merge) { m_bMerging = merge; }

    int GetCount() const { return static_cast<int>(m_Intervals.size()); }
    bool IsEmpty() const { return m_Intervals.empty(); }
    const std::vector<XDateInterval>& GetIntervals() const { return m_Intervals; }
    CZavuAppointmentDrawStruct* Find(const COleDateTime& date) const;
    /// Among the visible ones, as the next two.
    CZavuAppointmentDrawStruct* FindByPoint(CPoint point) const;
    CRect GetVisibleRect(BOOL first) const;
    BOOL PointInTextRect(CPoint point) const;

private:
    std::vector<XDateInterval> m_Intervals;
    bool m_bMerging = true;
};

/// Its pieces are CZavuAppointmentDrawStructEx.
class CZavuAppointmentDSExMap : public CZavuAppointmentDSMap {
public:
    CZavuAppointmentDrawStruct* CreateDrawStruct() const override { return new CZavuAppointmentDrawStructEx; }
};
