#pragma once

#include "platform/base/Types.h"

struct EDITBALLOONTIP;

namespace controls {

/// A balloon that tells at an input what is wrong with it. Goes by itself after a while.
class BalloonTip {
public:
    BalloonTip() = default;
    ~BalloonTip();
    BalloonTip(const BalloonTip&) = delete;
    BalloonTip& operator=(const BalloonTip&) = delete;

    /// `target`: where the stem points, below the owner (a screen position).
    bool Show(HWND owner, POINT target, const EDITBALLOONTIP& contents);
    void Hide();
    bool Is(HWND window) const { return window_ && window == window_; }

private:
    HWND window_ = nullptr;
};

}  // namespace controls
