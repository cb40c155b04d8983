/*
 * Declares a window that owns its sample parts, a popup that comes and goes, and a disc. The
 * constructor fills it, and the numbers in Id lead back to the child windows.
 */
#pragma once

#include <memory>
#include <vector>

#include "tools/trial/Parts.h"

namespace trial {

/// One window with everything that the window layer has to get right on a real display.
class TrialWindow : public Part {
public:
    enum Id : int {
        kField = 100,
        kChip,
        kLeftPanel,
        kRightPanel,
        kInnerPanel,
        kDialogButton,
        kPopupButton,
        kMenuButton,
        kAnswer = 110,
        kTicker
    };
    enum Command : UINT { kCopy = 1, kPaste, kSmall, kLarge };

    TrialWindow();

    HWND Child(int id) const;

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context, const CRect& client) override;

    // Creates a part in place and keeps it until the window goes; being members, the parts are
    // destroyed before the Part base.
    template <class Kind, class... Values>
    void Add(Values&&... values) {
        parts_.push_back(std::make_unique<Kind>(std::forward<Values>(values)...));
    }
    bool Ask(LPCTSTR question);
    void RunDialog();
    void TogglePopup();
    void ShowMenu();
    void Answer(const CString& text);

    std::vector<std::unique_ptr<Part>> parts_;
    // Null while no popup is shown; TogglePopup goes by this.
    std::unique_ptr<Part> popup_;
    std::unique_ptr<Disc> disc_;
};

}  // namespace trial
