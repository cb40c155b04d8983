#include "uilib/foundation/ToolTipManager.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <memory>
#include <utility>
#include <vector>

#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolTipParams.h"

namespace {

/// An owner stands here once for each of its tooltips.
std::vector<HWND> owners;

constexpr UINT kAllTypes = 0x3FFF;

struct TypeStyle {
    CRuntimeClass* toolTipClass = nullptr;
    std::unique_ptr<const ToolTipParams> params;
};
std::array<TypeStyle, std::popcount(kAllTypes)> styles;

std::unique_ptr<CToolTipCtrl> MakeToolTip(const TypeStyle& style, CRuntimeClass* usualClass) {
    CRuntimeClass* const toolTipClass = style.toolTipClass ? style.toolTipClass : usualClass;
    if (!toolTipClass) {
        return std::make_unique<CToolTipCtrl>();
    }
    std::unique_ptr<CToolTipCtrl> made(dynamic_cast<CToolTipCtrl*>(toolTipClass->CreateObject()));
    if (auto* const styled = dynamic_cast<CZavuToolTipStyle*>(made.get())) {
        ToolTipParams usual;
        usual.followsVisualManager = TRUE;
        styled->SetParams(style.toolTipClass ? style.params.get() : &usual);
    }
    return made;
}

}  // namespace

BOOL CZavuToolTipManager::CreateToolTip(CToolTipCtrl*& toolTip, CWnd* owner, UINT type, CRuntimeClass* usualClass) {
    DeleteToolTip(toolTip);
    if (!owner || !owner->GetSafeHwnd() || !std::has_single_bit(type) || (type & kAllTypes) == 0) {
        return FALSE;
    }
    std::unique_ptr<CToolTipCtrl> made =
        MakeToolTip(styles[static_cast<std::size_t>(std::countr_zero(type))], usualClass);
    if (!made->Create(owner, TTS_ALWAYSTIP | TTS_NOPREFIX)) {
        return FALSE;
    }
    made->SetOwner(owner);
    made->ModifyStyleEx(0, owner->GetExStyle() & WS_EX_LAYOUTRTL);
    made->Activate(TRUE);
    if (const int width = GlobalData().nMaxToolTipWidth; width != -1) {
        made->SetMaxTipWidth(width);
    }
    owners.push_back(owner->m_hWnd);
    toolTip = made.release();
    return TRUE;
}

void CZavuToolTipManager::DeleteToolTip(CToolTipCtrl*& toolTip) {
    const std::unique_ptr<CToolTipCtrl> gone(std::exchange(toolTip, nullptr));
    if (!gone) {
        return;
    }
    // The window itself may have gone with its owner.
    const auto entry = std::find(owners.begin(), owners.end(), gone->m_hWndOwner);
    if (entry != owners.end()) {
        owners.erase(entry);
    }
}

void CZavuToolTipManager::SetToolTipClass(UINT types, CRuntimeClass* toolTipClass, const ToolTipParams* params) {
    for (std::size_t type = 0; type < styles.size(); ++type) {
        if (types >> type & 1) {
            styles[type] = {toolTipClass, params ? std::make_unique<ToolTipParams>(*params) : nullptr};
        }
    }
    UpdateToolTips();
}

void CZavuToolTipManager::SetToolTipText(TOOLINFO* tool, CToolTipCtrl* toolTip, UINT, const CString& text,
                                         LPCTSTR description) {
    const std::size_t length = static_cast<std::size_t>(text.GetLength()) + 1;
    tool->lpszText = static_cast<LPTSTR>(std::calloc(length, sizeof(WCHAR)));
    if (tool->lpszText) {
        std::copy_n(text.GetString(), length, tool->lpszText);
    }
    if (auto* const styled = dynamic_cast<CZavuToolTipStyle*>(toolTip)) {
        styled->SetDescription(description ? description : u"");
    }
}

void CZavuToolTipManager::UpdateToolTips() {
    constexpr WPARAM kAllKinds = 0xFFFF;
    // Each is told once. Owners make their tooltips anew, which changes the list.
    std::vector<HWND> told = owners;
    std::sort(told.begin(), told.end());
    told.erase(std::unique(told.begin(), told.end()), told.end());
    for (const HWND owner : told) {
        if (::IsWindow(owner)) {
            ::SendMessage(owner, ROVA_UPDATETOOLTIPS, kAllKinds, 0);
        }
    }
}
