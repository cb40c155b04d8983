// Dialogs come back where they were.

#include <algorithm>

#include "platform/windows/display/Metrics.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/Registry.h"
#include "uilib/foundation/RegistryPath.h"

namespace {

// All rectangles here count from the corner of the screen, those of WINDOWPLACEMENT from that of the work area.
constexpr LPCTSTR kRect = u"WindowRect";
constexpr LPCTSTR kFlags = u"Flags";
constexpr LPCTSTR kShowCommand = u"ShowCmd";

CString SectionOf(const CString& windowName) {
    return windowName.IsEmpty() ? CString() : BuildRegistryPath(u"ZAVUDialog-" + windowName);
}

}  // namespace

BOOL CZavuDlgImpl::SavePlacement(const CString& windowName) const {
    const CString section = SectionOf(windowName);
    WINDOWPLACEMENT placement;
    CZavuRegistry registry;
    if (!m_bRememberPlacement || IsChild() || section.IsEmpty() || !m_owner.GetWindowPlacement(&placement) ||
        !registry.CreateKey(section)) {
        return FALSE;
    }
    CRect rect(placement.rcNormalPosition);
    if (!(m_owner.GetExStyle() & WS_EX_TOOLWINDOW)) {
        rect += CZavuGlobalUtils::GetWorkArea(::MonitorFromWindow(m_owner, MONITOR_DEFAULTTONEAREST)).TopLeft();
    }
    return registry.WriteRect(kRect, rect) && registry.WriteInt(kFlags, static_cast<int>(placement.flags)) &&
           registry.WriteInt(kShowCommand, static_cast<int>(placement.showCmd));
}

BOOL CZavuDlgImpl::LoadPlacement(const CString& windowName) {
    const CString section = SectionOf(windowName);
    CZavuRegistry registry(FALSE, TRUE);
    CRect stored;
    int showCommand = SW_SHOWNORMAL;
    if (!m_bRememberPlacement || IsChild() || section.IsEmpty() || !registry.Open(section) ||
        !registry.ReadRect(kRect, stored) || !registry.ReadInt(kShowCommand, showCommand)) {
        return FALSE;
    }

    // The screen may be another one by now, and the values anybody's.
    const CRect reach(-0x8000, -0x8000, 0x7FFF, 0x7FFF);
    CRect rect;
    rect.IntersectRect(&stored, &reach);
    const CRect work = CZavuGlobalUtils::GetWorkArea(rect.TopLeft());
    const CSize size(std::clamp<int>(rect.Width(), m_sizeMinTrack.cx, std::max(work.Width(), m_sizeMinTrack.cx)),
                     std::clamp<int>(rect.Height(), m_sizeMinTrack.cy, std::max(work.Height(), m_sizeMinTrack.cy)));
    const CRect place(rect.TopLeft(), size);
    CRect seen;
    if (!rect.IsRectEmpty() && seen.IntersectRect(&work, &place)) {
        m_owner.SetWindowPos(nullptr, place.left, place.top, size.cx, size.cy,
                             SWP_NOZORDER | SWP_NOACTIVATE | (m_layout ? 0 : SWP_NOSIZE));
    }
    // Whoever closed the window minimized wants to see it again now.
    if (showCommand == SW_SHOWMAXIMIZED) {
        m_owner.ShowWindow(SW_SHOWMAXIMIZED);
    }
    return TRUE;
}
