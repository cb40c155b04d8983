#pragma once

#include <memory>
#include <vector>

#include "platform/windows/mdi/Mdi.h"

namespace windows {

/// What stands behind a client window. Whoever sends messages holds it by a shared pointer: any of them may end it.
class MdiClient {
public:
    MdiClient(HWND window, const CLIENTCREATESTRUCT& create)
        : window_(window), menu_(create.hWindowMenu), firstId_(create.idFirstChild) {}

    /// Null for another kind of window.
    static std::shared_ptr<MdiClient> Of(HWND window);

    void Add(HWND child);
    void Remove(HWND child);
    HWND Active() const { return active_; }
    HWND ChildOfCommand(UINT command) const;

    /// Null: none. The new child takes over a maximized state.
    void Activate(HWND child);
    /// When the active child goes, hides or is minimized.
    void ActivateAnother(HWND leaving);
    void ActivateNeighbour(HWND from, bool backwards);
    void GiveFocusToActive() const;
    /// Frames show the buttons of a maximized child, and look for it when their own frame changes.
    void TellFrameOfMaximizing();

    void FitMaximized() const;
    void Cascade();
    void Tile(bool oneAboveAnother);
    void ArrangeMinimized() const;
    RECT NextPlace();

    /// Null leaves a menu as it is. Answers the frame's former one.
    HMENU SetMenus(HMENU frameMenu, HMENU windowMenu);
    void RefreshList();

private:
    /// The visible ones, from the top down.
    std::vector<HWND> Shown() const;
    /// Those that are not minimized, from the top down; none is maximized afterwards.
    std::vector<HWND> RestoreForArranging();
    RECT CascadePlace(int step) const;
    void RemoveList() const;
    bool IsEnding() const;

    HWND window_;
    HMENU menu_;
    UINT firstId_;
    std::vector<HWND> children_;  ///< in the order of their numbers
    HWND active_ = nullptr;
    HWND toldMaximized_ = nullptr;
    int placed_ = 0;
};

}  // namespace windows
