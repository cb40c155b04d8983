#include "platform/windows/input/KeyTable.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <string_view>

#include "platform/base/text/Characters.h"
#include "platform/desktop/KeyLayout.h"

namespace windows {

namespace {

struct Key {
    int virtualKey;
    BYTE scanCode;
    bool extended;
    std::u16string_view name;
    WCHAR plain;  ///< typed on a US keyboard; 0: nothing
    WCHAR shifted;
};

// clang-format off
constexpr Key kKeys[] = {
    {VK_ESCAPE, 0x01, false, u"Esc", u'\x1B', u'\x1B'},
    {'1', 0x02, false, u"1", u'1', u'!'},
    {'2', 0x03, false, u"2", u'2', u'@'},
    {'3', 0x04, false, u"3", u'3', u'#'},
    {'4', 0x05, false, u"4", u'4', u'$'},
    {'5', 0x06, false, u"5", u'5', u'%'},
    {'6', 0x07, false, u"6", u'6', u'^'},
    {'7', 0x08, false, u"7", u'7', u'&'},
    {'8', 0x09, false, u"8", u'8', u'*'},
    {'9', 0x0A, false, u"9", u'9', u'('},
    {'0', 0x0B, false, u"0", u'0', u')'},
    {VK_OEM_MINUS, 0x0C, false, u"-", u'-', u'_'},
    {VK_OEM_PLUS, 0x0D, false, u"=", u'=', u'+'},
    {VK_BACK, 0x0E, false, u"Backspace", u'\b', u'\b'},
    {VK_TAB, 0x0F, false, u"Tab", u'\t', u'\t'},
    {'Q', 0x10, false, u"Q", u'q', u'Q'},
    {'W', 0x11, false, u"W", u'w', u'W'},
    {'E', 0x12, false, u"E", u'e', u'E'},
    {'R', 0x13, false, u"R", u'r', u'R'},
    {'T', 0x14, false, u"T", u't', u'T'},
    {'Y', 0x15, false, u"Y", u'y', u'Y'},
    {'U', 0x16, false, u"U", u'u', u'U'},
    {'I', 0x17, false, u"I", u'i', u'I'},
    {'O', 0x18, false, u"O", u'o', u'O'},
    {'P', 0x19, false, u"P", u'p', u'P'},
    {VK_OEM_4, 0x1A, false, u"[", u'[', u'{'},
    {VK_OEM_6, 0x1B, false, u"]", u']', u'}'},
    {VK_RETURN, 0x1C, false, u"Enter", u'\r', u'\r'},
    {VK_CONTROL, 0x1D, false, u"Ctrl", 0, 0},
    {'A', 0x1E, false, u"A", u'a', u'A'},
    {'S', 0x1F, false, u"S", u's', u'S'},
    {'D', 0x20, false, u"D", u'd', u'D'},
    {'F', 0x21, false, u"F", u'f', u'F'},
    {'G', 0x22, false, u"G", u'g', u'G'},
    {'H', 0x23, false, u"H", u'h', u'H'},
    {'J', 0x24, false, u"J", u'j', u'J'},
    {'K', 0x25, false, u"K", u'k', u'K'},
    {'L', 0x26, false, u"L", u'l', u'L'},
    {VK_OEM_1, 0x27, false, u";", u';', u':'},
    {VK_OEM_7, 0x28, false, u"'", u'\'', u'"'},
    {VK_OEM_3, 0x29, false, u"`", u'`', u'~'},
    {VK_SHIFT, 0x2A, false, u"Shift", 0, 0},
    {VK_OEM_5, 0x2B, false, u"\\", u'\\', u'|'},
    {'Z', 0x2C, false, u"Z", u'z', u'Z'},
    {'X', 0x2D, false, u"X", u'x', u'X'},
    {'C', 0x2E, false, u"C", u'c', u'C'},
    {'V', 0x2F, false, u"V", u'v', u'V'},
    {'B', 0x30, false, u"B", u'b', u'B'},
    {'N', 0x31, false, u"N", u'n', u'N'},
    {'M', 0x32, false, u"M", u'm', u'M'},
    {VK_OEM_COMMA, 0x33, false, u",", u',', u'<'},
    {VK_OEM_PERIOD, 0x34, false, u".", u'.', u'>'},
    {VK_OEM_2, 0x35, false, u"/", u'/', u'?'},
    {VK_MULTIPLY, 0x37, false, u"Num *", u'*', u'*'},
    {VK_MENU, 0x38, false, u"Alt", 0, 0},
    {VK_SPACE, 0x39, false, u"Space", u' ', u' '},
    {VK_CAPITAL, 0x3A, false, u"Caps Lock", 0, 0},
    {VK_F1, 0x3B, false, u"F1", 0, 0},
    {VK_F2, 0x3C, false, u"F2", 0, 0},
    {VK_F3, 0x3D, false, u"F3", 0, 0},
    {VK_F4, 0x3E, false, u"F4", 0, 0},
    {VK_F5, 0x3F, false, u"F5", 0, 0},
    {VK_F6, 0x40, false, u"F6", 0, 0},
    {VK_F7, 0x41, false, u"F7", 0, 0},
    {VK_F8, 0x42, false, u"F8", 0, 0},
    {VK_F9, 0x43, false, u"F9", 0, 0},
    {VK_F10, 0x44, false, u"F10", 0, 0},
    {VK_NUMLOCK, 0x45, true, u"Num Lock", 0, 0},
    {VK_SCROLL, 0x46, false, u"Scroll Lock", 0, 0},
    {VK_NUMPAD7, 0x47, false, u"Num 7", u'7', u'7'},
    {VK_NUMPAD8, 0x48, false, u"Num 8", u'8', u'8'},
    {VK_NUMPAD9, 0x49, false, u"Num 9", u'9', u'9'},
    {VK_NUMPAD4, 0x4B, false, u"Num 4", u'4', u'4'},
    {VK_NUMPAD5, 0x4C, false, u"Num 5", u'5', u'5'},
    {VK_NUMPAD6, 0x4D, false, u"Num 6", u'6', u'6'},
    {VK_NUMPAD1, 0x4F, false, u"Num 1", u'1', u'1'},
    {VK_NUMPAD2, 0x50, false, u"Num 2", u'2', u'2'},
    {VK_NUMPAD3, 0x51, false, u"Num 3", u'3', u'3'},
    {VK_NUMPAD0, 0x52, false, u"Num 0", u'0', u'0'},
    {VK_SUBTRACT, 0x4A, false, u"Num -", u'-', u'-'},
    {VK_ADD, 0x4E, false, u"Num +", u'+', u'+'},
    {VK_DECIMAL, 0x53, false, u"Num Del", u'.', u'.'},
    {VK_OEM_102, 0x56, false, u"<", u'\\', u'|'},
    {VK_F11, 0x57, false, u"F11", 0, 0},
    {VK_F12, 0x58, false, u"F12", 0, 0},
    {VK_HOME, 0x47, true, u"Home", 0, 0},
    {VK_UP, 0x48, true, u"Up", 0, 0},
    {VK_PRIOR, 0x49, true, u"Page Up", 0, 0},
    {VK_LEFT, 0x4B, true, u"Left", 0, 0},
    {VK_RIGHT, 0x4D, true, u"Right", 0, 0},
    {VK_END, 0x4F, true, u"End", 0, 0},
    {VK_DOWN, 0x50, true, u"Down", 0, 0},
    {VK_NEXT, 0x51, true, u"Page Down", 0, 0},
    {VK_INSERT, 0x52, true, u"Insert", 0, 0},
    {VK_DELETE, 0x53, true, u"Delete", 0, 0},
    {VK_SNAPSHOT, 0x37, true, u"Print Screen", 0, 0},
    {VK_PAUSE, 0x45, false, u"Pause", 0, 0},
    {VK_LWIN, 0x5B, true, u"Left Win", 0, 0},
    {VK_RWIN, 0x5C, true, u"Right Win", 0, 0},
    {VK_APPS, 0x5D, true, u"Menu", 0, 0},
    {VK_DIVIDE, 0x35, true, u"Num /", u'/', u'/'},
    {VK_RCONTROL, 0x1D, true, u"Right Ctrl", 0, 0},
    {VK_RMENU, 0x38, true, u"Alt Gr", 0, 0},
};
// clang-format on

const Key* FindKey(int virtualKey) {
    const Key* key = std::ranges::find(kKeys, virtualKey, &Key::virtualKey);
    return key == std::end(kKeys) ? nullptr : key;
}

const Key* FindScanCode(UINT scanCode, bool extended) {
    const Key* key = std::ranges::find_if(
        kKeys, [&](const Key& each) { return each.scanCode == scanCode && each.extended == extended; });
    return key == std::end(kKeys) ? nullptr : key;
}

/// By key, plain and with Shift.
std::map<int, std::array<std::u16string, 2>>& Learned() {
    static std::map<int, std::array<std::u16string, 2>> learned;
    return learned;
}

const desktop::CharacterKey* FindInLayout(int virtualKey) {
    const auto& keys = desktop::CharacterKeys();
    const auto key = std::ranges::find(keys, virtualKey, &desktop::CharacterKey::virtualKey);
    return key == keys.end() ? nullptr : &*key;
}

const desktop::CharacterKey* FindPlaceInLayout(UINT scanCode, bool extended) {
    const auto& keys = desktop::CharacterKeys();
    const auto key = std::ranges::find(keys, scanCode, &desktop::CharacterKey::scanCode);
    return extended || key == keys.end() ? nullptr : &*key;
}

std::u16string TextOf(int virtualKey, bool shift) {
    const desktop::CharacterKey* const own = FindInLayout(virtualKey);
    if (own && own->character != 0 && (!shift || IsCharAlpha(own->character))) {
        return std::u16string(1, shift ? ToUpperCase(own->character) : own->character);
    }
    if (const auto learned = Learned().find(virtualKey);
        learned != Learned().end() && !learned->second[shift].empty()) {
        return learned->second[shift];
    }
    const Key* key = FindKey(virtualKey);
    const WCHAR character = !key ? WCHAR{0} : shift ? key->shifted : key->plain;
    return character ? std::u16string(1, character) : std::u16string();
}

bool IsLetter(int virtualKey) {
    return virtualKey >= 'A' && virtualKey <= 'Z';
}

}  // namespace

void LearnKey(int virtualKey, bool shift, const std::u16string& text) {
    // Caps Lock would make the wrong letter stay in memory; letters are the same in all Latin layouts anyway.
    if (!IsLetter(virtualKey)) {
        Learned()[virtualKey][shift] = text;
    }
}

}  // namespace windows

using namespace windows;

UINT MapVirtualKeyEx(UINT code, UINT kind, HKL) {
    if (kind == MAPVK_VSC_TO_VK || kind == MAPVK_VSC_TO_VK_EX) {
        const bool isExtended = (code & 0xFF00) == 0xE000;
        if (const desktop::CharacterKey* const own = FindPlaceInLayout(code & 0xFF, isExtended)) {
            return static_cast<UINT>(own->virtualKey);
        }
        const Key* key = FindScanCode(code & 0xFF, isExtended);
        return key ? static_cast<UINT>(key->virtualKey) : 0;
    }
    if (kind == MAPVK_VK_TO_VSC) {
        if (const desktop::CharacterKey* const own = FindInLayout(static_cast<int>(code))) {
            return own->scanCode;
        }
        const Key* key = FindKey(static_cast<int>(code));
        return key ? key->scanCode : 0;
    }
    const std::u16string text = TextOf(static_cast<int>(code), IsLetter(static_cast<int>(code)));
    return text.empty() ? 0 : text.front();
}

UINT MapVirtualKey(UINT code, UINT kind) {
    return MapVirtualKeyEx(code, kind, nullptr);
}

int GetKeyNameText(LONG lParam, LPTSTR buffer, int room) {
    const auto flags = static_cast<UINT>(lParam) >> 16;
    const bool isExtended = (flags & 0x100) != 0;
    const Key* key = FindScanCode(flags & 0xFF, isExtended);
    if (!key || room <= 0) {
        return 0;
    }
    std::u16string name(key->name);
    const desktop::CharacterKey* const own = FindPlaceInLayout(key->scanCode, isExtended);
    const bool isDigit = own && own->virtualKey >= '0' && own->virtualKey <= '9';
    if (const std::u16string sign = own && !isDigit ? TextOf(own->virtualKey, false) : u""; sign > u" ") {
        name = ToUpperCase(sign.front());
    }
    name.resize(std::min(name.size(), static_cast<std::size_t>(room - 1)));
    *std::ranges::copy(name, buffer).out = 0;
    return static_cast<int>(name.size());
}

int ToUnicodeEx(UINT key, UINT, const BYTE* keys, LPWSTR buffer, int room, UINT, HKL) {
    constexpr BYTE kHeld = 0x80;
    const auto virtualKey = static_cast<int>(key);
    if ((keys[VK_CONTROL] & kHeld) && !(keys[VK_MENU] & kHeld)) {
        if (!IsLetter(virtualKey) || room < 1) {
            return 0;
        }
        *buffer = static_cast<WCHAR>(virtualKey - 'A' + 1);
        return 1;
    }
    const bool capital = IsLetter(virtualKey) && (keys[VK_CAPITAL] & 1);
    const std::u16string text = TextOf(virtualKey, ((keys[VK_SHIFT] & kHeld) != 0) != capital);
    const auto count = std::min(text.size(), static_cast<std::size_t>(std::max(room, 0)));
    std::copy_n(text.begin(), count, buffer);
    return static_cast<int>(count);
}
