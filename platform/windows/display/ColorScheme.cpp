/*
 * Switches the system colours between the user's usual ones and two high-contrast sets. A table
 * gives each colour its value on black, on white and as it was before; SetColorScheme() picks one
 * of the three and writes it with SetSysColors(), while GetColorScheme() returns the scheme chosen
 * last.
 */
#include "platform/windows/display/ColorScheme.h"

#include "platform/graphics/gdi/Gdi.h"

namespace windows {

namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);
constexpr COLORREF kGray = RGB(128, 128, 128);
constexpr COLORREF kLight = RGB(192, 192, 192);
constexpr COLORREF kWhite = RGB(255, 255, 255);

/// `usual` is what the colour was before the first change.
struct Contrasts {
    int color;
    COLORREF onBlack;
    COLORREF onWhite;
    // Members are initialized in the order of their declaration, so `color` is already set when it
    // is read here.
    COLORREF usual = GetSysColor(color);
};

ColorScheme current = ColorScheme::Usual;

}  // namespace

ColorScheme GetColorScheme() {
    return current;
}

void SetColorScheme(ColorScheme scheme) {
    // Static, so that the usual colours are read once, on the first call. Read anew each time,
    // they would be those of the scheme before, and the way back would be lost.
    static const Contrasts colors[] = {
        {COLOR_SCROLLBAR, kBlack, kWhite},
        {COLOR_DESKTOP, kBlack, kWhite},
        {COLOR_ACTIVECAPTION, RGB(50, 50, 160), RGB(0, 0, 140)},
        {COLOR_INACTIVECAPTION, kBlack, kWhite},
        {COLOR_MENU, kBlack, kWhite},
        {COLOR_WINDOW, kBlack, kWhite},
        {COLOR_WINDOWFRAME, kWhite, kBlack},
        {COLOR_MENUTEXT, kWhite, kBlack},
        {COLOR_WINDOWTEXT, kWhite, kBlack},
        {COLOR_CAPTIONTEXT, kWhite, kWhite},
        {COLOR_ACTIVEBORDER, kWhite, kBlack},
        {COLOR_INACTIVEBORDER, kGray, kGray},
        {COLOR_APPWORKSPACE, kBlack, kWhite},
        {COLOR_HIGHLIGHT, RGB(255, 225, 60), RGB(0, 0, 140)},
        {COLOR_HIGHLIGHTTEXT, kBlack, kWhite},
        {COLOR_BTNFACE, kBlack, kWhite},
        {COLOR_BTNSHADOW, RGB(110, 110, 110), RGB(130, 130, 130)},
        {COLOR_GRAYTEXT, RGB(70, 220, 110), RGB(0, 100, 40)},
        {COLOR_BTNTEXT, kWhite, kBlack},
        {COLOR_INACTIVECAPTIONTEXT, kWhite, kBlack},
        {COLOR_BTNHIGHLIGHT, kLight, kLight},
        {COLOR_3DDKSHADOW, kWhite, kBlack},
        {COLOR_3DLIGHT, kGray, kLight},
        {COLOR_INFOTEXT, kWhite, kBlack},
        {COLOR_INFOBK, kBlack, kWhite},
        {COLOR_HOTLIGHT, RGB(120, 200, 255), RGB(0, 0, 200)},
        {COLOR_GRADIENTACTIVECAPTION, RGB(50, 50, 160), RGB(0, 0, 140)},
        {COLOR_GRADIENTINACTIVECAPTION, kBlack, kWhite},
        {COLOR_MENUHILIGHT, RGB(255, 225, 60), RGB(0, 0, 140)},
        {COLOR_MENUBAR, kBlack, kWhite},
    };
    current = scheme;
    for (const Contrasts& entry : colors) {
        // Few ends in the last branch like Usual: from OnBlack to Few, COLOR_WINDOW goes from
        // black back to what it was.
        const COLORREF color = scheme == ColorScheme::OnBlack   ? entry.onBlack
                               : scheme == ColorScheme::OnWhite ? entry.onWhite
                                                                : entry.usual;
        SetSysColors(1, &entry.color, &color);
    }
}

}  // namespace windows
