#include "platform/desktop/qt/KeyMap.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "platform/desktop/KeyLayout.h"

namespace desktop {

namespace {

struct PhysicalKey {
    int code;  ///< number in the kernel's input events; X and Wayland count 8 more
    int virtualKey;
    BYTE scanCode;
    bool extended;
};

// Up to 88 the kernel's numbers are the keyboard's own scan codes.
constexpr PhysicalKey physicalKeys[] = {
    {1, 0x1B, 1, false},   {2, '1', 2, false},     {3, '2', 3, false},    {4, '3', 4, false},    {5, '4', 5, false},
    {6, '5', 6, false},    {7, '6', 7, false},     {8, '7', 8, false},    {9, '8', 9, false},    {10, '9', 10, false},
    {11, '0', 11, false},  {12, 0xBD, 12, false},  {13, 0xBB, 13, false}, {14, 0x08, 14, false}, {15, 0x09, 15, false},
    {16, 'Q', 16, false},  {17, 'W', 17, false},   {18, 'E', 18, false},  {19, 'R', 19, false},  {20, 'T', 20, false},
    {21, 'Y', 21, false},  {22, 'U', 22, false},   {23, 'I', 23, false},  {24, 'O', 24, false},  {25, 'P', 25, false},
    {26, 0xDB, 26, false}, {27, 0xDD, 27, false},  {28, 0x0D, 28, false}, {29, 0x11, 29, false}, {30, 'A', 30, false},
    {31, 'S', 31, false},  {32, 'D', 32, false},   {33, 'F', 33, false},  {34, 'G', 34, false},  {35, 'H', 35, false},
    {36, 'J', 36, false},  {37, 'K', 37, false},   {38, 'L', 38, false},  {39, 0xBA, 39, false}, {40, 0xDE, 40, false},
    {41, 0xC0, 41, false}, {42, 0x10, 42, false},  {43, 0xDC, 43, false}, {44, 'Z', 44, false},  {45, 'X', 45, false},
    {46, 'C', 46, false},  {47, 'V', 47, false},   {48, 'B', 48, false},  {49, 'N', 49, false},  {50, 'M', 50, false},
    {51, 0xBC, 51, false}, {52, 0xBE, 52, false},  {53, 0xBF, 53, false}, {54, 0x10, 54, false}, {55, 0x6A, 55, false},
    {56, 0x12, 56, false}, {57, 0x20, 57, false},  {58, 0x14, 58, false}, {59, 0x70, 59, false}, {60, 0x71, 60, false},
    {61, 0x72, 61, false}, {62, 0x73, 62, false},  {63, 0x74, 63, false}, {64, 0x75, 64, false}, {65, 0x76, 65, false},
    {66, 0x77, 66, false}, {67, 0x78, 67, false},  {68, 0x79, 68, false}, {69, 0x90, 69, true},  {70, 0x91, 70, false},
    {71, 0x67, 71, false}, {72, 0x68, 72, false},  {73, 0x69, 73, false}, {74, 0x6D, 74, false}, {75, 0x64, 75, false},
    {76, 0x65, 76, false}, {77, 0x66, 77, false},  {78, 0x6B, 78, false}, {79, 0x61, 79, false}, {80, 0x62, 80, false},
    {81, 0x63, 81, false}, {82, 0x60, 82, false},  {83, 0x6E, 83, false}, {86, 0xE2, 86, false}, {87, 0x7A, 87, false},
    {88, 0x7B, 88, false}, {96, 0x0D, 28, true},   {97, 0x11, 29, true},  {98, 0x6F, 53, true},  {99, 0x2C, 55, true},
    {100, 0x12, 56, true}, {102, 0x24, 71, true},  {103, 0x26, 72, true}, {104, 0x21, 73, true}, {105, 0x25, 75, true},
    {106, 0x27, 77, true}, {107, 0x23, 79, true},  {108, 0x28, 80, true}, {109, 0x22, 81, true}, {110, 0x2D, 82, true},
    {111, 0x2E, 83, true}, {119, 0x13, 69, false}, {125, 0x5B, 91, true}, {126, 0x5C, 92, true}, {127, 0x5D, 93, true},
};

struct NamedKey {
    int qtKey;
    int virtualKey;
};

// Keys whose meaning the layout or Num Lock decides, and those that come without a place on the keyboard.
constexpr NamedKey namedKeys[] = {
    {Qt::Key_Escape, 0x1B},
    {Qt::Key_Tab, 0x09},
    {Qt::Key_Backtab, 0x09},
    {Qt::Key_Backspace, 0x08},
    {Qt::Key_Return, 0x0D},
    {Qt::Key_Enter, 0x0D},
    {Qt::Key_Insert, 0x2D},
    {Qt::Key_Delete, 0x2E},
    {Qt::Key_Pause, 0x13},
    {Qt::Key_Print, 0x2C},
    {Qt::Key_SysReq, 0x2C},
    {Qt::Key_Clear, 0x0C},
    {Qt::Key_Home, 0x24},
    {Qt::Key_End, 0x23},
    {Qt::Key_Left, 0x25},
    {Qt::Key_Up, 0x26},
    {Qt::Key_Right, 0x27},
    {Qt::Key_Down, 0x28},
    {Qt::Key_PageUp, 0x21},
    {Qt::Key_PageDown, 0x22},
    {Qt::Key_Shift, key::Shift},
    {Qt::Key_Control, key::Control},
    {Qt::Key_Alt, key::Alt},
    {Qt::Key_Meta, key::Desktop},
    {Qt::Key_AltGr, key::RightAlt},
    {Qt::Key_CapsLock, key::CapsLock},
    {Qt::Key_NumLock, key::NumLock},
    {Qt::Key_ScrollLock, key::ScrollLock},
    {Qt::Key_Menu, key::Menu},
    {Qt::Key_Help, 0x2F},
    {Qt::Key_Space, 0x20},
    {Qt::Key_Semicolon, 0xBA},
    {Qt::Key_Colon, 0xBA},
    {Qt::Key_Plus, 0xBB},
    {Qt::Key_Equal, 0xBB},
    {Qt::Key_Comma, 0xBC},
    {Qt::Key_Less, 0xBC},
    {Qt::Key_Minus, 0xBD},
    {Qt::Key_Underscore, 0xBD},
    {Qt::Key_Period, 0xBE},
    {Qt::Key_Greater, 0xBE},
    {Qt::Key_Slash, 0xBF},
    {Qt::Key_Question, 0xBF},
    {Qt::Key_QuoteLeft, 0xC0},
    {Qt::Key_AsciiTilde, 0xC0},
    {Qt::Key_BracketLeft, 0xDB},
    {Qt::Key_BraceLeft, 0xDB},
    {Qt::Key_Backslash, 0xDC},
    {Qt::Key_Bar, 0xDC},
    {Qt::Key_BracketRight, 0xDD},
    {Qt::Key_BraceRight, 0xDD},
    {Qt::Key_Apostrophe, 0xDE},
    {Qt::Key_QuoteDbl, 0xDE},
    {Qt::Key_Asterisk, 0x6A},
};

constexpr int kFirstPlace = 8;
constexpr int firstFunctionKey = 0x70;
constexpr int numberBlockZero = 0x60;
/// The display's names for the keys with a logo: some users have them in the place of Alt.
constexpr quint32 kSuperLeft = 0xFFEB;
constexpr quint32 kSuperRight = 0xFFEC;

const PhysicalKey* FindPhysicalKey(quint32 nativeCode) {
    const int code = static_cast<int>(nativeCode) - kFirstPlace;
    const auto* found = std::ranges::lower_bound(physicalKeys, code, {}, &PhysicalKey::code);
    return found != std::end(physicalKeys) && found->code == code ? found : nullptr;
}

int FindNamedKey(int qtKey) {
    const auto* found = std::ranges::find(namedKeys, qtKey, &NamedKey::qtKey);
    return found != std::end(namedKeys) ? found->virtualKey : 0;
}

bool IsCharacter(int qtKey) {
    return qtKey > 0 && qtKey < Qt::Key_Escape;
}

/// Digits and letters, the number block, and what the layouts put punctuation on.
bool IsCharacterKey(int virtualKey) {
    constexpr int kSpace = 0x20;
    constexpr int kLastOfNumberBlock = 0x6F;
    constexpr int kFirstPunctuation = 0xBA;
    constexpr int kLastPunctuation = 0xE2;
    return virtualKey == kSpace || (virtualKey >= '0' && virtualKey <= 'Z') ||
           (virtualKey >= numberBlockZero && virtualKey <= kLastOfNumberBlock) ||
           (virtualKey >= kFirstPunctuation && virtualKey <= kLastPunctuation);
}

bool IsDigit(int virtualKey) {
    return virtualKey >= '0' && virtualKey <= '9';
}

/// With the number block its keys have numbers of their own.
bool IsInMainBlock(const PhysicalKey& key) {
    return IsCharacterKey(key.virtualKey) && (key.virtualKey < numberBlockZero || key.virtualKey > 0x6F);
}

PlainCharacters layout{};
std::vector<CharacterKey> characterKeys;

char16_t CharacterOf(const PhysicalKey& key) {
    return layout[static_cast<std::size_t>(key.code) + kFirstPlace];
}

/// The number that the key has for the sign on it; 0: none, as for a digit, which may need Shift.
int KeyOfSign(const PhysicalKey& key) {
    const char16_t sign = IsDigit(key.virtualKey) ? u'\0' : CharacterOf(key);
    if (sign >= u'a' && sign <= u'z') {
        return sign - u'a' + 'A';
    }
    constexpr std::pair<char16_t, int> signs[] = {{u'+', 0xBB}, {u',', 0xBC}, {u'-', 0xBD}, {u'.', 0xBE}};
    const auto* const found = std::ranges::find(signs, sign, &std::pair<char16_t, int>::first);
    return found == std::end(signs) ? 0 : found->second;
}

/// Two keys never have one number: a key whose own is taken by another one's sign has that one's.
int VirtualKeyAt(const PhysicalKey& key) {
    if (const int own = KeyOfSign(key)) {
        return own;
    }
    int virtualKey = key.virtualKey;
    const auto takes = [&virtualKey](const PhysicalKey& other) {
        return IsInMainBlock(other) && KeyOfSign(other) == virtualKey;
    };
    const auto* taker = std::ranges::find_if(physicalKeys, takes);
    for (std::size_t step = 0; taker != std::end(physicalKeys) && step < std::size(physicalKeys); ++step) {
        virtualKey = taker->virtualKey;
        taker = std::ranges::find_if(physicalKeys, takes);
    }
    return virtualKey;
}

/// Password managers and screen keyboards type with a keyboard map of their own, in which a character may lie anywhere:
/// a slash in the place of Escape is a slash.
const PhysicalKey* PlaceOf(const QKeyEvent& event) {
    const PhysicalKey* const found = FindPhysicalKey(event.nativeScanCode());
    return found != nullptr && IsCharacter(event.key()) && !IsCharacterKey(found->virtualKey) ? nullptr : found;
}

/// The toolkit gives text to keys that type none on this platform, and other control characters to Ctrl.
QString TextOf(const QKeyEvent& event, int virtualKey) {
    constexpr int kBackspace = 0x08;
    constexpr int kDelete = 0x2E;
    constexpr QChar kRubOut(0x7F);
    if (virtualKey == kDelete) {
        return {};
    }
    const Qt::KeyboardModifiers modifiers = event.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    if (event.key() == Qt::Key_Backtab && modifiers == Qt::NoModifier) {
        return QStringLiteral("\t");  // with Shift, too
    }
    if (modifiers != Qt::ControlModifier) {
        return event.text();
    }
    if (virtualKey == kBackspace) {
        return kRubOut;
    }
    // With Ctrl held, keys are commands, in layouts without Latin letters too: nothing visible is typed.
    if (virtualKey >= 'A' && virtualKey <= 'Z') {
        return QChar(virtualKey - 'A' + 1);
    }
    return IsCharacterKey(virtualKey) ? QString() : event.text();
}

/// Keys that many users give another work, as to switch between layouts or to begin a composed letter. Then they are
/// not what is printed on them, and must open no menu.
bool IsOftenAnother(int virtualKey) {
    constexpr int kOften[] = {key::Shift, key::Control, key::Alt, key::CapsLock, key::Menu};
    return std::ranges::count(kOften, virtualKey) != 0;
}

int VirtualKeyOf(const QKeyEvent& event, const PhysicalKey* physical) {
    const int qtKey = event.key();
    if (qtKey >= Qt::Key_A && qtKey <= Qt::Key_Z) {
        return qtKey;
    }
    if (qtKey >= Qt::Key_F1 && qtKey <= Qt::Key_F24) {
        return firstFunctionKey + qtKey - Qt::Key_F1;
    }
    if (event.modifiers().testFlag(Qt::KeypadModifier) && qtKey >= Qt::Key_0 && qtKey <= Qt::Key_9) {
        return numberBlockZero + qtKey - Qt::Key_0;
    }
    // With Shift held, Alt has another name there.
    const bool isAlt = qtKey == Qt::Key_Meta && physical != nullptr && physical->virtualKey == key::Alt &&
                       event.nativeVirtualKey() != kSuperLeft && event.nativeVirtualKey() != kSuperRight;
    const int named = isAlt ? int{key::Alt} : FindNamedKey(qtKey);
    if (named != 0 && !IsCharacter(qtKey)) {
        return named;
    }
    if (physical != nullptr && IsInMainBlock(*physical)) {
        return VirtualKeyAt(*physical);
    }
    if (physical != nullptr) {
        return IsOftenAnother(physical->virtualKey) ? 0 : physical->virtualKey;
    }
    return qtKey >= Qt::Key_0 && qtKey <= Qt::Key_9 ? qtKey : named;
}

}  // namespace

int VirtualKeyOf(MouseButton button) {
    switch (button) {
        case MouseButton::Left:
            return key::LeftButton;
        case MouseButton::Right:
            return key::RightButton;
        case MouseButton::Middle:
            return key::MiddleButton;
        case MouseButton::X1:
            return key::X1Button;
        case MouseButton::X2:
            return key::X2Button;
        case MouseButton::None:
            break;
    }
    return 0;
}

void UseLayout(const PlainCharacters& wanted) {
    // A layout without Latin letters stands beside one that has them, and shortcuts are pressed as in that.
    const bool isLatin = std::ranges::count(wanted, u'e') > 0;
    const PlainCharacters& next = isLatin ? wanted : PlainCharacters{};
    if (next == layout && !characterKeys.empty()) {
        return;
    }
    layout = next;
    characterKeys.clear();
    for (const PhysicalKey& key : physicalKeys) {
        if (IsInMainBlock(key)) {
            characterKeys.push_back({VirtualKeyAt(key), key.scanCode, CharacterOf(key)});
        }
    }
}

const std::vector<CharacterKey>& CharacterKeys() {
    if (characterKeys.empty()) {
        UseLayout({});
    }
    return characterKeys;
}

KeyInput TranslateKey(const QKeyEvent& event) {
    const PhysicalKey* physical = PlaceOf(event);
    const bool pressed = event.type() == QEvent::KeyPress;
    const int virtualKey = VirtualKeyOf(event, physical);
    return {.virtualKey = virtualKey,
            .scanCode = physical != nullptr ? physical->scanCode : BYTE{0},
            .extended = physical != nullptr && physical->extended,
            .pressed = pressed,
            .repeated = event.isAutoRepeat(),
            .text = pressed ? TextOf(event, virtualKey).toStdU16String() : std::u16string()};
}

}  // namespace desktop
