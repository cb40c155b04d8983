#include "uilib/foundation/ToolTipManager.h"

#include <algorithm>
#include <vector>

#include "uilib/foundation/Messages.h"

namespace {

std::vector<HWND> owners;

}  // namespace

void CZavuToolTipManager::UpdateToolTips() {
    constexpr WPARAM kAllKinds = 0xFFFF;
    // Owners make their tooltips anew, which changes the list.
    for (const HWND owner : std::vector<HWND>(owners)) {
        if (::IsWindow(owner)) {
            ::SendMessage(owner, ROVA_UPDATETOOLTIPS, kAllKinds, 0);
        }
    }
}

void CZavuToolTipManager::AddOwner(HWND owner) {
    if (std::find(owners.begin(), owners.end(), owner) == owners.end()) {
        owners.push_back(owner);
    }
}

void CZavuToolTipManager::RemoveOwner(HWND owner) {
    std::erase(owners, owner);
}
