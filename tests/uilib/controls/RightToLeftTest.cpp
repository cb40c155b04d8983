// Controls in a layout from right to left, as they are seen on the screen.

#include "tests/uilib/controls/Host.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/edits/ComboBox.h"
#include "uilib/controls/labels/Static.h"
#include "uilib/controls/ranges/SliderCtrl.h"

namespace {

constexpr int kWidth = 200;
constexpr int kHeight = 24;
constexpr DWORD kShown = WS_CHILD | WS_VISIBLE;

/// Above 0 when more is drawn in the left quarter than in the right one.
int LeftOverRight(CWnd& control) {
    const std::vector<COLORREF> pixels = SeenOf(control);
    int balance = 0;
    for (size_t index = 1; index < pixels.size(); ++index) {
        const int x = static_cast<int>(index % kWidth);
        if (x > 0 && pixels[index] != pixels[index - 1]) {
            balance += x < kWidth / 4 ? 1 : x >= kWidth * 3 / 4 ? -1 : 0;
        }
    }
    return balance;
}

void ExpectOtherSide(CWnd& control) {
    control.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    const int plain = LeftOverRight(control);
    control.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    EXPECT_LT(plain * LeftOverRight(control), -100) << plain;
}

class RightToLeftTest : public testing::Test {
protected:
    Host host;
    const CRect place{10, 10, 10 + kWidth, 10 + kHeight};
};

TEST_F(RightToLeftTest, CheckBox) {
    CZavuButton box;
    box.Create(u"On", kShown | BS_AUTOCHECKBOX, place, &host, 1);
    ExpectOtherSide(box);
}

TEST_F(RightToLeftTest, Static) {
    CZavuStatic label;
    label.Create(u"Name", kShown, place, &host, 1);
    ExpectOtherSide(label);
}

TEST_F(RightToLeftTest, ComboBox) {
    CZavuComboBox box;
    box.Create(kShown | CBS_DROPDOWNLIST, place, &host, 1);
    ExpectOtherSide(box);
}

TEST_F(RightToLeftTest, Slider) {
    CZavuSliderCtrl slider;
    slider.Create(kShown, place, &host, 1);
    ExpectOtherSide(slider);
}

}  // namespace
