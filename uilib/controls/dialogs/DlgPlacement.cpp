// Dialogs come back where they were.

#include <algorithm>

#include "platform/windows/display/Metrics.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/RegistryPath.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/WindowPlacement.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/foundation/settings/SettingsSection.h"

namespace {

constexpr LPCTSTR kRect = u"WindowRect";
constexpr LPCTSTR kFlags = u"Flags";
constexpr LPCTSTR kShowCommand = u"ShowCmd";

/// The values may be anybody's. Empty when nothing of the window would be seen.
CRect CheckPlace(const CRect& stored, const CZavuSavedScale& scale, CSize smallest) {
    const CRect rect = scale.ConvertSize(stored & CRect(-0x8000, -0x8000, 0x7FFF, 0x7FFF));
    const CRect place(rect.TopLeft(),
                      CSize(std::max<int>(rect.Width(), smallest.cx), std::max<int>(rect.Height(), smallest.cy)));
    const bool isSeen = !(place & CZavuGlobalUtils::GetWorkArea(rect.TopLeft())).IsRectEmpty();
    return rect.IsRectEmpty() || !isSeen ? CRect(0, 0, 0, 0) : place;
}

/// Empty for the library's own classes, whose names all their windows would share.
CString ClassNameOf(const CObject* window) {
    const CString name = window ? CString(window->GetRuntimeClass()->m_lpszClassName) : CString();
    return name == u"CZavuDialog" || name == u"CZavuPropertySheet" ? CString() : name;
}

}  // namespace

CString CZavuPlacementOwner::GetPlacementName() const {
    return ClassNameOf(dynamic_cast<const CObject*>(this));
}

BOOL CZavuDlgImpl::GetPlacementSection(LPCTSTR profile, CString& section) const {
    const auto* const named = dynamic_cast<const CZavuPlacementOwner*>(&m_owner);
    const CString name = named ? named->GetPlacementName() : ClassNameOf(&m_owner);
    if (name.IsEmpty()) {
        return FALSE;
    }
    const CString key = u"ZAVUDialog-" + name;
    if (const CZavuAppWorkspace* const workspace = GetAppWorkspace()) {
        section = workspace->GetRegSectionPath(profile && *profile ? profile + (u"\\" + key) : key);
    } else {
        section = BuildRegistryPath(key, profile);
    }
    return !section.IsEmpty();
}

BOOL CZavuDlgImpl::SavePlacement(LPCTSTR profile) {
    if (!m_bRememberPlacement || !m_owner.m_hWnd || IsChild()) {
        return FALSE;
    }
    if (BuildRegistryPath(u"").IsEmpty()) {
        TellNothingIsKept();
    }
    CString path;
    WINDOWPLACEMENT placement;
    if (!GetPlacementSection(profile, path) || !GetPlacementOnScreen(m_owner, placement)) {
        return FALSE;
    }
    const CZavuSettingsSection store(path, CZavuSettingsSection::kWrite);
    if (!store) {
        return FALSE;
    }
    m_bPlacementRestored = false;
    return store->WriteRect(kRect, m_place.ToSave(placement.rcNormalPosition)) &&
           store->WriteInt(kFlags, static_cast<int>(placement.flags)) &&
           store->WriteInt(kShowCommand, static_cast<int>(placement.showCmd)) && CZavuSavedScale::Store(*store);
}

BOOL CZavuDlgImpl::LoadPlacement(LPCTSTR profile) {
    if (!m_bRememberPlacement || m_bPlacementRestored || m_bRestoringPlacement || !m_owner.m_hWnd || IsChild()) {
        return FALSE;
    }
    CString path;
    WINDOWPLACEMENT placement;
    if (!GetPlacementSection(profile, path) || !GetPlacementOnScreen(m_owner, placement)) {
        return FALSE;
    }
    const CZavuSettingsSection store(path, CZavuSettingsSection::kRead);
    CRect stored;
    int flags = 0;
    int showCommand = SW_SHOWNORMAL;
    if (!store || !store->ReadRect(kRect, stored) || !store->ReadInt(kFlags, flags) ||
        !store->ReadInt(kShowCommand, showCommand)) {
        return FALSE;
    }
    if (const CRect place = CheckPlace(stored, CZavuSavedScale(*store), m_sizeMinTrack); !place.IsRectEmpty()) {
        placement.rcNormalPosition = m_place.Open(place);
    }
    // Whoever closed the window minimized wants to see it again now.
    placement.showCmd = showCommand == SW_SHOWMAXIMIZED ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL;

    // Maximizing shows the window, which asks again.
    const CZavuScopedValue restoring(m_bRestoringPlacement, true);
    auto* const owner = dynamic_cast<CZavuPlacementOwner*>(&m_owner);
    m_bPlacementRestored = owner ? owner->SetPlacement(placement) : SetPlacement(placement);
    return TRUE;
}

BOOL CZavuDlgImpl::SetPlacement(WINDOWPLACEMENT& placement) {
    if (m_bPlacementRestored || !m_owner.m_hWnd) {
        return m_bPlacementRestored;
    }
    const CRect place(placement.rcNormalPosition);
    m_owner.SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(),
                         SWP_NOZORDER | SWP_NOACTIVATE | (m_pLayout ? 0 : SWP_NOSIZE));
    if (placement.showCmd != SW_SHOWNORMAL) {
        m_owner.ShowWindow(static_cast<int>(placement.showCmd));
    }
    return TRUE;
}
