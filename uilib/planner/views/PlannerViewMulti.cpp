/*
 * Splits each day of the day view into one column per resource and keeps track of which resource
 * is current. UpdateResources copies the resources from the storage at each layout, and GetLanes
 * combines them with the day view's own lanes. The other methods take their columns from GetLanes,
 * so captions, tool tips and hit testing agree on the places. The header has two halves, days
 * above and resources below, and the code that tells them apart splits it at half its height.
 */
#include "uilib/planner/views/PlannerViewMulti.h"

#include <algorithm>

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuPlannerViewMulti, CZavuPlannerViewDay)

// ---- resources ----

BOOL CZavuPlannerViewMulti::SetCurrentResourceID(UINT id, BOOL redraw, BOOL notify) {
    // Choosing the current resource again neither redraws nor notifies. The id is not checked
    // against m_arResources, so GetResourceIndex may give -1 for it.
    if (std::exchange(m_nCurrentResourceID, id) == id) {
        return TRUE;
    }
    if (redraw) {
        Redraw();
    }
    if (notify && HasWindow() && m_pPlannerCtrl->IsNotifyParent()) {
        m_pPlannerCtrl->NotifyOwner(ZAVU_PLANNER_RESOURCEID_CHANGED);
    }
    return TRUE;
}

BOOL CZavuPlannerViewMulti::UpdateResources() {
    if (!m_bAttached) {
        return FALSE;
    }
    std::vector<XResource> resources;
    if (const CZavuAppointmentBaseMultiStorage* const storage = m_pPlannerCtrl->GetMultiStorage()) {
        CUIntArray ids;
        storage->GetResourceIDs(ids);
        for (const UINT id : ids) {
            const CZavuAppointmentBaseResourceInfo* const info = storage->GetResourceInfo(id);
            // A resource without info still gets its column, with an empty description and default
            // times.
            resources.push_back(info ? XResource{id, info->GetDescription(), info->GetWorkStart(), info->GetWorkEnd()}
                                     : XResource{id, {}, {}, {}});
        }
    }
    // Tells whether the list has changed. The new list is copied in rather than moved, because it
    // is still needed for the comparison with the old one.
    return std::exchange(m_arResources, resources) != resources;
}

int CZavuPlannerViewMulti::GetResourceIndex(UINT id) const {
    const auto found = std::ranges::find(m_arResources, id, &XResource::nResourceID);
    return found == m_arResources.end() ? -1 : static_cast<int>(found - m_arResources.begin());
}

CString CZavuPlannerViewMulti::DescriptionOf(UINT id) const {
    const int index = GetResourceIndex(id);
    return index < 0 ? CString() : m_arResources[index].strDescription;
}

// ---- places ----

std::vector<CZavuPlannerViewDay::Lane> CZavuPlannerViewMulti::GetLanes() const {
    std::vector<Lane> lanes;
    for (const Lane& day : CZavuPlannerViewDay::GetLanes()) {
        // Lanes run day by day and, within a day, in the order of m_arResources: two days with
        // three resources give six lanes, the fifth being the second resource on the second day.
        // Without resources there are no lanes at all.
        const std::vector<CRect> columns =
            CZavuPlannerLayout::Columns(day.rect, static_cast<int>(m_arResources.size()));
        auto column = columns.begin();
        for (const XResource& resource : m_arResources) {
            const auto [workStart, workEnd] =
                m_pPlannerCtrl->GetWorkingMinutes(resource.dtWorkStart, resource.dtWorkEnd);
            lanes.push_back({day.day, *column++, resource.nResourceID, false,
                             resource.nResourceID == m_nCurrentResourceID, workStart, workEnd});
        }
    }
    return lanes;
}

void CZavuPlannerViewMulti::AdjustLayoutRect(CDC* dc, const CRect& client) {
    // Has to come before the base class's layout, since GetLanes works from m_arResources.
    UpdateResources();
    CZavuPlannerViewDay::AdjustLayoutRect(dc, client);
}

void CZavuPlannerViewMulti::AdjustCaptionFormat(CDC* dc) {
    CZavuPlannerViewDay::AdjustCaptionFormat(dc);
    m_CutCaptions.clear();
    for (const Lane& lane : GetLanes()) {
        // The first day is enough, as the same resources recur on each day. Two pixels are kept as
        // a margin: in a lane 100 wide a text of 97 fits, while one of 98 counts as cut.
        if (lane.day == FirstDay() && dc->GetTextExtent(DescriptionOf(lane.resource)).cx + 2 >= lane.rect.Width()) {
            m_CutCaptions.push_back(lane.resource);
        }
    }
}

bool CZavuPlannerViewMulti::IsCaptionCut(UINT id) const {
    return std::ranges::find(m_CutCaptions, id) != m_CutCaptions.end();
}

// Empty if the day is not shown or the current resource has no column.
CRect CZavuPlannerViewMulti::GetDayRect(const COleDateTime& date) const {
    for (const Lane& lane : GetLanes()) {
        if (lane.holdsSelection && lane.day == dates::Day(date)) {
            return RowRect(lane.rect, date);
        }
    }
    return {};
}

int CZavuPlannerViewMulti::HitTestArea(const CPoint& point) const {
    const int area = CZavuPlannerViewDay::HitTestArea(point);
    // The day view knows a single header area, so its lower half is singled out here: at a height
    // of 40, y from 20 on is a resource caption.
    return area == ZAVU_PLANNER_HT_HEADER && point.y >= m_nHeaderHeight / 2 ? ZAVU_PLANNER_HT_RESOURCE_CAPTION : area;
}

UINT CZavuPlannerViewMulti::GetResourceFromPoint(const CPoint& point) const {
    for (const Lane& lane : GetLanes()) {
        // There is no lower limit for y, so points in the columns below the header find their
        // resource too.
        if (point.y >= m_nHeaderHeight / 2 && point.x >= lane.rect.left && point.x < lane.rect.right) {
            return lane.resource;
        }
    }
    return m_nCurrentResourceID;
}

// ---- captions ----

void CZavuPlannerViewMulti::DrawCaptions(CDC* dc, const CRect& rect) {
    const int middle = rect.top + rect.Height() / 2;
    OnDrawDayCaptions(dc, CRect(rect.left, rect.top, rect.right, middle));
    OnDrawResourceCaptions(dc, CRect(rect.left, middle, rect.right, rect.bottom));
}

void CZavuPlannerViewMulti::OnDrawResourceCaptions(CDC* dc, const CRect& rect) {
    const std::vector<Lane> lanes = GetLanes();
    for (const CRect& box : m_arDayRects) {
        OnDrawHeader(dc, CRect(box.left, rect.top, box.right, rect.bottom),
                     (lanes.empty() ? box : lanes[0].rect).Width());
    }
    const CZavuViewFont font(dc, GetFont(TRUE));
    for (const Lane& lane : lanes) {
        const CRect caption(lane.rect.left, rect.top, lane.rect.right, rect.bottom);
        CZavuVisualManager::GetInstance()->SetPlannerMonthDrawing(TRUE);
        const COLORREF color = OnDrawDayCaption(dc, caption, FALSE, FALSE, FALSE);
        // A cut description is aligned left so that its beginning stays readable.
        OnDrawCaptionText(dc, caption, DescriptionOf(lane.resource), color,
                          IsCaptionCut(lane.resource) ? DT_LEFT : DT_CENTER, FALSE);
    }
}

void CZavuPlannerViewMulti::AddToolTips() {
    for (const Lane& lane : GetLanes()) {
        if (IsCaptionCut(lane.resource)) {
            AddToolTipRect(CRect(lane.rect.left, m_nHeaderHeight / 2, lane.rect.right, m_nHeaderHeight));
        }
    }
}

CString CZavuPlannerViewMulti::GetToolTipText(const CPoint& point) const {
    return HitTestArea(point) == ZAVU_PLANNER_HT_RESOURCE_CAPTION ? DescriptionOf(GetResourceFromPoint(point))
                                                                  : CZavuPlannerViewDay::GetToolTipText(point);
}

CString CZavuPlannerViewMulti::GetAccName() const {
    return BehindDescription(m_nCurrentResourceID, CZavuPlannerViewDay::GetAccName());
}

CString CZavuPlannerViewMulti::GetAccValueOf(const CZavuAppointment& appointment) const {
    return BehindDescription(appointment.GetResourceID(), CZavuPlannerViewDay::GetAccValueOf(appointment));
}

CString CZavuPlannerViewMulti::BehindDescription(UINT resource, const CString& text) const {
    const CString description = DescriptionOf(resource);
    return description.IsEmpty() ? text : description + u". " + text;
}

// ---- keys ----

BOOL CZavuPlannerViewMulti::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    const int count = static_cast<int>(m_arResources.size());
    const int index = GetResourceIndex(m_nCurrentResourceID);
    // With Shift more days are selected, of the same resource.
    const bool isSideways = (key == VK_LEFT || key == VK_RIGHT) && ::GetKeyState(VK_SHIFT) >= 0;
    if (!isSideways || index < 0 || count < 2 || IsResizing()) {
        return CZavuPlannerViewDay::OnKeyDown(key, repeats, flags);
    }
    const int next = index + (key == VK_LEFT ? -1 : 1);
    // Wraps round at either end. With three resources, Right from index 2 gives next = 3 and so
    // index 0; Left from index 0 gives -1 and so index 2. In both cases next is out of range, and
    // the day view then handles the key as well, to change the day. Inside the range the key is
    // used up here.
    SetCurrentResourceID(m_arResources[(next + count) % count].nResourceID, TRUE, TRUE);
    return (next >= 0 && next < count) || CZavuPlannerViewDay::OnKeyDown(key, repeats, flags);
}
