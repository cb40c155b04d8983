// The colour dialog gives the colour that somebody has chosen, by whatever of its controls.

#include "platform/app/dialogs/ColorDialog.h"
#include "platform/app/dialogs/ColorPalette.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

/// The ids that tests reach for.
enum { kPalette = 100, kRed, kGreen, kBlue, kCode };

// The helpers work on the active window, so they may be called only while the dialog is open.
// Those that choose from the palette return the colour to expect, while those that type are given
// it.
class ColorWishes : public testing::Test {
protected:
    static COLORREF PickColor(user::Wish& wish) {
        return RGB(wish.Number(0, 255), wish.Number(0, 255), wish.Number(0, 255));
    }
    static ColorPalette& Palette() {
        return static_cast<ColorPalette&>(*CWnd::GetActiveWindow()->GetDlgItem(kPalette));
    }

    static COLORREF ChooseByMouse(user::Wish& wish) {
        CRect place;
        Palette().GetClientRect(&place);
        // The right and bottom edges of a rectangle lie just outside it, hence the last places are
        // one less.
        wish.Click(Palette(), CPoint(wish.Number(0, place.right - 1), wish.Number(0, place.bottom - 1)), "the palette");
        // What lies under the point isn't worked out here: the palette says what it took, and the
        // test checks that the dialog returns the same.
        return Palette().GetColor();
    }
    static COLORREF ColorNamed(const std::string& name) {
        int red = 0, green = 0, blue = 0;
        // Reads the description of a place: "Red 255, green 128, blue 0" gives RGB(255, 128, 0).
        std::sscanf(name.c_str(), "Red %d, green %d, blue %d", &red, &green, &blue);
        return RGB(red, green, blue);
    }
    /// To any of its places, from wherever the mark is.
    static COLORREF ChooseByArrows(user::Wish& wish) {
        Palette().SetFocus();
        const int wanted = wish.Number(0, Palette().ItemCount() - 1);
        const bool isMirrored = wish.Who().readsFromRight;
        // The way is worked out anew after each key. The limit stops the walk if the mark doesn't
        // move as expected.
        for (int steps = 0; Palette().GetSelected() != wanted && steps < 20; ++steps) {
            // A negative number means that no place is marked; the way is then reckoned from the
            // first.
            const int now = std::max(Palette().GetSelected(), 0);
            const int right = wanted % ColorPalette::kColumns - now % ColorPalette::kColumns;
            const int down = wanted / ColorPalette::kColumns - now / ColorPalette::kColumns;
            // First along the row, then along the column. With 8 columns, going from 3 to 17 is 2
            // to the left and 2 down. For somebody who reads from the right, the next column lies
            // to the left, so the two keys change places.
            wish.Keys({right == 0 ? (down > 0 ? VK_DOWN : VK_UP) : (right > 0) != isMirrored ? VK_RIGHT : VK_LEFT});
        }
        // Describes the wanted place and not the marked one, so that a mark which never got there
        // shows up as a wrong colour.
        return ColorNamed(ToUtf8(Palette().DescribeItem(wanted).name));
    }
    static void TypeParts(user::Wish& wish, COLORREF color) {
        const int parts[] = {GetRValue(color), GetGValue(color), GetBValue(color)};
        for (int part = 0; part < 3; ++part) {
            // Counts on the ids of the three fields following each other in the order red, green,
            // blue.
            const HWND field = ::GetDlgItem(::GetActiveWindow(), kRed + part);
            // The last steps by the arrows.
            const int steps = std::min(wish.Number(0, 3), 255 - parts[part]);
            wish.Enter(field, wish.Write(parts[part] + steps));
            for (int step = 0; step < steps; ++step) {
                wish.Keys({VK_DOWN});
            }
        }
    }
    static void TypeCode(user::Wish& wish, COLORREF color) {
        CString code;
        // Red comes first, as in FF8000 for RGB(255, 128, 0). The parts are written one by one
        // because a COLORREF has red in its lowest byte.
        code.Format(wish.Maybe() ? u"%02X%02X%02X" : u"%02x%02x%02x", GetRValue(color), GetGValue(color),
                    GetBValue(color));
        wish.Enter(::GetDlgItem(::GetActiveWindow(), kCode), wish.Maybe() ? u"#" + code : code);
    }

    TestProgram program;
};

TEST_F(ColorWishes, TheColorIsTheOneThatWasChosenLast) {
    user::TryWishes(
        [](user::Wish& wish) {
            // Starts with a colour of its own, so that a dialog which ignores the choice would
            // hardly pass.
            CColorDialog colors(PickColor(wish));
            COLORREF wanted = 0;
            const INT_PTR answer =
                RunDialog(colors, {[&] {
                              CWnd& dialog = *CWnd::GetActiveWindow();
                              Palette().ModifyStyleEx(0, wish.ExStyle());
                              // Somebody may change their mind up to twice, by other controls too;
                              // only the last colour counts.
                              for (int thoughts = wish.Number(1, 3); thoughts > 0; --thoughts) {
                                  // The typed ways use this colour, while mouse and arrows replace
                                  // it with the one that they hit.
                                  wanted = PickColor(wish);
                                  switch (wish.Number(1, 4)) {
                                      case 1:
                                          wanted = ChooseByMouse(wish);
                                          break;
                                      case 2:
                                          wanted = ChooseByArrows(wish);
                                          break;
                                      case 3:
                                          TypeParts(wish, wanted);
                                          break;
                                      default:
                                          TypeCode(wish, wanted);
                                  }
                              }
                              const CWnd& button = *dialog.GetDlgItem(IDOK);
                              // Enter is pressed wherever the last choice left the focus, so a
                              // number or code just typed must count without leaving its field.
                              wish.Maybe() ? wish.Keys({VK_RETURN}) : wish.Click(button, user::MiddleOf(button), "OK");
                          }});
            EXPECT_EQ(answer, IDOK);
            EXPECT_EQ(colors.GetColor(), wanted);
        },
        100);
}

}  // namespace
