#include "platform/controls/dialogs/DialogUnits.h"

#include <string_view>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/Gdi.h"

DialogUnits DialogUnits::Of(HFONT font) {
    constexpr std::u16string_view kLetters = u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    const HDC context = ::CreateCompatibleDC(nullptr);
    ::SelectObject(context, font);
    SIZE size{};
    ::GetTextExtentPoint32(context, kLetters.data(), static_cast<int>(kLetters.size()), &size);
    TEXTMETRIC metrics{};
    ::GetTextMetrics(context, &metrics);
    ::DeleteDC(context);
    constexpr int kAlphabet = 26;
    return {(size.cx / kAlphabet + 1) / 2, metrics.tmHeight};
}

int DialogUnits::ToPixelsX(int units) const {
    constexpr int kUnitsAcross = 4;
    return ::MulDiv(units, width, kUnitsAcross);
}

int DialogUnits::ToPixelsY(int units) const {
    constexpr int kUnitsDown = 8;
    return ::MulDiv(units, height, kUnitsDown);
}
