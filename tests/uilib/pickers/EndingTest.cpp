// Controls whose owner removes them in the middle of what the program itself has called.

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/User.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "uilib/controls/edits/ComboBox.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/pickers/colors/ColorButton.h"
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"
#include "uilib/controls/pickers/dates/DateTimeCtrl.h"

namespace {

constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_TABSTOP;
constexpr RECT kPlace = {10, 10, 210, 160};

template <class Control>
struct Scene {
    ~Scene() {
        control.reset();
        user::Pump();
        for (HWND left = nullptr; (left = ::FindWindowEx(nullptr, left, nullptr, nullptr));) {
            EXPECT_EQ(left, owner.m_hWnd) << "what drops down from a control goes with it";
        }
    }
    void Show() {
        owner.SetActiveWindow();
        control->SetFocus();
        user::Pump();
    }
    void Remove() { control.reset(); }

    ListeningOwner owner;
    std::unique_ptr<Control> control = std::make_unique<Control>();
};

struct DateScene : Scene<CZavuDateTimeCtrl> {
    DateScene() {
        control->Create(u"", kStyle, kPlace, &owner, 7);
        Show();
    }
};

struct BoxScene : Scene<CZavuComboBox> {
    BoxScene() {
        control->Create(kStyle | CBS_DROPDOWN, kPlace, &owner, 7);
        Show();
    }
};

class HookedEdit : public CZavuEdit {
public:
    std::function<void()> hook = [] {};

protected:
    void RecalcLayout() override { CZavuEdit::RecalcLayout(), hook(); }
};

struct EditScene : Scene<HookedEdit> {
    EditScene() {
        control->Create(kStyle, kPlace, &owner, 7);
        Show();
        control->hook = [this] { owner.Tell(); };
    }
};

struct HexagonScene : Scene<CZavuColorPickerCtrl> {
    HexagonScene() {
        control->SetType(CZavuColorPickerCtrl::HEXAGON);
        control->Create(u"", kStyle, kPlace, &owner, 7);
        Show();
    }
};

struct ColorScene : Scene<CZavuColorButton> {
    ColorScene() {
        control->Create(u"", kStyle, kPlace, &owner, 7);
        Show();
        control->ShowPalette();
    }
};

TEST(PickerEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    CWinApp program{u"Pickers"};
    controls::RegisterStandardControls();
    RemoveAtEachMessage<DateScene>({
        [](DateScene& scene) { scene.control->ToggleCalendarPopup(); },
        [](DateScene& scene) { scene.control->DestroyWindow(); },
    });
    EXPECT_FALSE(::GetWindow(::GetDesktopWindow(), GW_CHILD)) << "a calendar has stayed open";
    RemoveAtEachMessage<BoxScene>({
        [](BoxScene& scene) { scene.control->SetPrompt(u"Prompt"); },
        [](BoxScene& scene) { scene.control->SetErrorText(u"Error"); },
    });
    RemoveAtEachMessage<EditScene>({
        [](EditScene& scene) { scene.control->EnableSearchMode(TRUE, u"Search"); },
    });
    RemoveAtEachMessage<HexagonScene>({
        [](HexagonScene& scene) { scene.control->FocusItem(3); },
    });
    RemoveAtEachMessage<ColorScene>({
        [](ColorScene& scene) { scene.control->ShowPalette(); },
    });
}

}  // namespace
