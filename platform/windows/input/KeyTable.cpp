#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/text/Characters.h"
#include "platform/desktop/KeyLayout.h"
#include "platform/windows/input/Input.h"

namespace windows {

namespace {

struct Key {
    int virtualKey;
    BYTE scanCode;
    bool extended;
    std::u16string_view name;  ///< none: what it types is its name
    WCHAR plain = 0;           ///< typed; 0: nothing
    WCHAR shifted = plain;
};

/// Those that are the same in every layout.
// clang-format off
constexpr Key kKeys[] = {
    {VK_ESCAPE, 0x01, false, u"Esc", u'\x1B'},
    {VK_BACK, 0x0E, false, u"Backspace", u'\b'},
    {VK_TAB, 0x0F, false, u"Tab", u'\t'},
    {VK_RETURN, 0x1C, false, u"Enter", u'\r'},
    {VK_CONTROL, 0x1D, false, u"Ctrl"},
    {VK_SHIFT, 0x2A, false, u"Shift"},
    {VK_MULTIPLY, 0x37, false, u"Num *", u'*'},
    {VK_MENU, 0x38, false, u"Alt"},
    {VK_SPACE, 0x39, false, u"Space", u' '},
    {VK_CAPITAL, 0x3A, false, u"Caps Lock"},
    {VK_F1, 0x3B, false, u"F1"},
    {VK_F2, 0x3C, false, u"F2"},
    {VK_F3, 0x3D, false, u"F3"},
    {VK_F4, 0x3E, false, u"F4"},
    {VK_F5, 0x3F, false, u"F5"},
    {VK_F6, 0x40, false, u"F6"},
    {VK_F7, 0x41, false, u"F7"},
    {VK_F8, 0x42, false, u"F8"},
    {VK_F9, 0x43, false, u"F9"},
    {VK_F10, 0x44, false, u"F10"},
    {VK_NUMLOCK, 0x45, true, u"Num Lock"},
    {VK_SCROLL, 0x46, false, u"Scroll Lock"},
    {VK_NUMPAD7, 0x47, false, u"Num 7", u'7'},
    {VK_NUMPAD8, 0x48, false, u"Num 8", u'8'},
    {VK_NUMPAD9, 0x49, false, u"Num 9", u'9'},
    {VK_NUMPAD4, 0x4B, false, u"Num 4", u'4'},
    {VK_NUMPAD5, 0x4C, false, u"Num 5", u'5'},
    {VK_NUMPAD6, 0x4D, false, u"Num 6", u'6'},
    {VK_NUMPAD1, 0x4F, false, u"Num 1", u'1'},
    {VK_NUMPAD2, 0x50, false, u"Num 2", u'2'},
    {VK_NUMPAD3, 0x51, false, u"Num 3", u'3'},
    {VK_NUMPAD0, 0x52, false, u"Num 0", u'0'},
    {VK_SUBTRACT, 0x4A, false, u"Num -", u'-'},
    {VK_ADD, 0x4E, false, u"Num +", u'+'},
    {VK_DECIMAL, 0x53, false, u"Num Del", u'.'},
    {VK_F11, 0x57, false, u"F11"},
    {VK_F12, 0x58, false, u"F12"},
    {VK_HOME, 0x47, true, u"Home"},
    {VK_UP, 0x48, true, u"Up"},
    {VK_PRIOR, 0x49, true, u"Page Up"},
    {VK_LEFT, 0x4B, true, u"Left"},
    {VK_RIGHT, 0x4D, true, u"Right"},
    {VK_END, 0x4F, true, u"End"},
    {VK_DOWN, 0x50, true, u"Down"},
    {VK_NEXT, 0x51, true, u"Page Down"},
    {VK_INSERT, 0x52, true, u"Insert"},
    {VK_DELETE, 0x53, true, u"Delete"},
    {VK_SNAPSHOT, 0x37, true, u"Print Screen"},
    {VK_PAUSE, 0x45, false, u"Pause"},
    {VK_LWIN, 0x5B, true, u"Left Win"},
    {VK_RWIN, 0x5C, true, u"Right Win"},
    {VK_APPS, 0x5D, true, u"Menu"},
    {VK_DIVIDE, 0x35, true, u"Num /", u'/'},
    {VK_RCONTROL, 0x1D, true, u"Right Ctrl"},
    {VK_RMENU, 0x38, true, u"Alt Gr"},
};
// clang-format on

/// What the others type on a US keyboard, from this scan code on. The layout tells no signs that need Shift.
constexpr struct {
    BYTE first;
    std::u16string_view plain;
    std::u16string_view shifted;
} kSigns[] = {{0x02, u"1234567890-=", u"!@#$%^&*()_+"},
              {0x10, u"qwertyuiop[]", u"QWERTYUIOP{}"},
              {0x1E, u"asdfghjkl;'`", u"ASDFGHJKL:\"~"},
              {0x2B, u"\\zxcvbnm,./", u"|ZXCVBNM<>?"},
              {0x56, u"\\", u"|"}};

/// Some layouts have these signs only with Shift.
bool IsDigitKey(int virtualKey) {
    return virtualKey >= '0' && virtualKey <= '9';
}

Key KeyOf(const desktop::CharacterKey& own) {
    Key key{own.virtualKey, own.scanCode, false, {}};
    for (const auto& [first, plain, shifted] : kSigns) {
        if (own.scanCode >= first && own.scanCode < first + plain.size()) {
            key.plain = plain[own.scanCode - first];
            key.shifted = shifted[own.scanCode - first];
        }
    }
    if (own.character != 0 && own.character != key.plain) {
        // The US sign would be another key's, or even a letter that is underlined in a menu.
        key.plain = own.character;
        key.shifted = IsDigitKey(own.virtualKey) ? static_cast<WCHAR>(own.virtualKey) : ToUpperCase(own.character);
    }
    return key;
}

/// The first for which `rule` holds.
template <class Rule>
std::optional<Key> FindKey(Rule rule) {
    if (const Key* const key = std::ranges::find_if(kKeys, rule); key != std::end(kKeys)) {
        return *key;
    }
    for (const desktop::CharacterKey& own : desktop::CharacterKeys()) {
        if (const Key key = KeyOf(own); rule(key)) {
            return key;
        }
    }
    return std::nullopt;
}

std::optional<Key> FindKey(UINT virtualKey) {
    return FindKey([=](const Key& key) { return key.virtualKey == static_cast<int>(virtualKey); });
}

std::optional<Key> FindScanCode(UINT scanCode, bool extended) {
    return FindKey([=](const Key& key) { return key.scanCode == scanCode && key.extended == extended; });
}

bool IsLetter(UINT virtualKey) {
    return virtualKey >= 'A' && virtualKey <= 'Z';
}

}  // namespace

}  // namespace windows

using namespace windows;

UINT MapVirtualKeyEx(UINT code, UINT kind, HKL) {
    const std::optional<Key> key = FindKey(code);
    return !key ? 0 : kind == MAPVK_VK_TO_VSC ? key->scanCode : IsLetter(code) ? key->shifted : key->plain;
}

UINT MapVirtualKey(UINT code, UINT kind) {
    return MapVirtualKeyEx(code, kind, nullptr);
}

int GetKeyNameText(LONG lParam, LPTSTR buffer, int room) {
    const auto flags = static_cast<UINT>(lParam) >> 16;
    const std::optional<Key> key = FindScanCode(flags & 0xFF, (flags & 0x100) != 0);
    if (!key || room <= 0) {
        return 0;
    }
    std::u16string name(key->name);
    if (name.empty()) {
        name = IsDigitKey(key->virtualKey) ? static_cast<WCHAR>(key->virtualKey) : ToUpperCase(key->plain);
    }
    name.resize(std::min(name.size(), static_cast<std::size_t>(room - 1)));
    *std::ranges::copy(name, buffer).out = 0;
    return static_cast<int>(name.size());
}

int ToUnicodeEx(UINT key, UINT, const BYTE* keys, LPWSTR buffer, int room, UINT, HKL) {
    constexpr BYTE kHeld = 0x80;
    WCHAR character = 0;
    if ((keys[VK_CONTROL] & kHeld) && !(keys[VK_MENU] & kHeld)) {
        character = IsLetter(key) ? static_cast<WCHAR>(key - 'A' + 1) : WCHAR{0};
    } else if (const std::optional<Key> found = FindKey(key)) {
        const bool isCapital = IsLetter(key) && (keys[VK_CAPITAL] & 1);
        character = ((keys[VK_SHIFT] & kHeld) != 0) != isCapital ? found->shifted : found->plain;
    }
    if (character == 0 || room < 1) {
        return 0;
    }
    *buffer = character;
    return 1;
}
