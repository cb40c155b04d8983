#include "uilib/foundation/KeyHelper.h"

#include <iterator>
#include <utility>

#include "platform/windows/input/Input.h"

namespace {

CString SystemNameOf(UINT key) {
    constexpr LONG kExtendedKey = 1 << 24;
    const auto scanCode = static_cast<LONG>(::MapVirtualKeyEx(key, MAPVK_VK_TO_VSC, nullptr));
    // Keys that move and edit share their scan codes with the number pad.
    const bool isExtended = key >= VK_PRIOR && key <= VK_HELP;
    WCHAR name[50] = {};
    ::GetKeyNameText(scanCode << 16 | 1 | (isExtended ? kExtendedKey : 0), name, static_cast<int>(std::size(name)));
    return name;
}

/// Small letters, but for the first.
CString Capitalized(CString name) {
    name.MakeLower();
    CString upper = name;
    upper.MakeUpper();
    for (int at = 0; at < name.GetLength(); ++at) {
        if (upper[at] != name[at]) {
            name.SetAt(at, upper[at]);
            break;
        }
    }
    return name;
}

}  // namespace

void CZavuKeyHelper::Format(CString& text) const {
    text.Empty();
    if (!m_pEntry) {
        return;
    }
    constexpr std::pair<BYTE, UINT> kModifiers[] = {{FCONTROL, VK_CONTROL}, {FSHIFT, VK_SHIFT}, {FALT, VK_MENU}};
    for (const auto& [flag, key] : kModifiers) {
        if (m_pEntry->fVirt & flag) {
            AppendKeyName(text, key, FALSE);
        }
    }
    if (m_pEntry->fVirt & FVIRTKEY) {
        AppendKeyName(text, m_pEntry->key, TRUE);
    } else if (m_pEntry->key != VK_ESCAPE) {
        text += static_cast<WCHAR>(LOBYTE(m_pEntry->key));
    }
}

void CZavuKeyHelper::AppendKeyName(CString& text, UINT virtualKey, BOOL last) {
    text += virtualKey == VK_PAUSE ? CString(u"Pause") : Capitalized(SystemNameOf(virtualKey));
    if (!last) {
        text += u'+';
    }
}
