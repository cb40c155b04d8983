#pragma once

#include <string_view>

#include "platform/desktop/FontFace.h"
#include "platform/graphics/gdi/GdiTypes.h"

namespace graphics {

/// The small signs of captions, menus, scroll bars and check boxes. They are drawn, so they are there on every machine.
/// The values are the characters of the platform's symbol font.
enum class Symbol : WCHAR {
    kMinimize = u'0',
    kMaximize = u'1',
    kRestore = u'2',
    kArrowLeft = u'3',
    kArrowRight = u'4',
    kArrowUp = u'5',
    kArrowDown = u'6',
    kMenuArrow = u'8',
    kCheck = u'a',
    kBullet = u'h',
    kSizeGrip = u'o',
    kClose = u'r',
    kHelp = u's',
    kSizeGripLeft = u'x',
};

/// The symbol font's name.
inline constexpr std::u16string_view kSymbolFont = u"Marlett";

/// The sign in a square of `size` pixels whose top left corner is (0, 0); empty for other characters.
desktop::GlyphMask MakeSymbol(WCHAR character, int size);

}  // namespace graphics
