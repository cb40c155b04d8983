#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/windows/menus/MenuWindow.h"
#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// Runs a popup menu with its submenus until the user has chosen or dismissed it. Timers, paints and posted messages of
/// all windows go on meanwhile, and any of them may destroy the owner or the menu.
class MenuTracker {
public:
    MenuTracker(HWND owner, UINT flags) : owner_(owner), flags_(flags) {}

    /// The chosen command; none when it was dismissed.
    std::optional<UINT> Run(HMENU menu, const MenuAnchor& anchor);
    /// Something took the mouse, as a question does, or a window or menu is gone. Nothing of it shows any more, though
    /// `Run` may have to wait for the end of that question.
    bool IsInterrupted() const;

private:
    MenuWindow& Last() { return *levels_.back(); }
    void Open(HMENU menu, const MenuAnchor& anchor);
    void Hide();
    void CloseAbove(std::size_t level);
    void OpenSubMenu(std::size_t level);
    void Select(std::size_t level, int item, UINT how);
    void Execute(const MenuItem& item);

    bool Handle(const MSG& message);
    void HandlePress(POINT point);
    void HandleMove(POINT point);
    void HandleRelease(POINT point);
    void HandleKey(WPARAM key);
    void HandleCharacter(WCHAR character);
    void HandleDelay();
    void HandleArrow();
    void HandleWheel(int delta);
    void Step(int direction);
    int FindMnemonic(WCHAR character, int& count);

    void Tell(UINT message, WPARAM wParam, LPARAM lParam);

    HWND owner_;
    UINT flags_;
    std::vector<std::unique_ptr<MenuWindow>> levels_;
    std::optional<UINT> chosen_;
    POINT pointer_{};
    bool ended_ = false;
    bool pressedInside_ = false;
};

}  // namespace windows
