#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"

/// A button in a caption that the look draws. It is no window: whoever owns the caption places it and follows the
/// mouse.
class CZavuCaptionButton : public CObject {
public:
    explicit CZavuCaptionButton(UINT hitCode) : m_nHitCode(hitCode) {}

    /// Counted from the window's corner.
    virtual CRect GetRect() const = 0;

    UINT m_nHitCode;
    BOOL m_bPressed = FALSE;
    BOOL m_bHasFocus = FALSE;  ///< the mouse is over it
    BOOL m_bButtonEnabled = TRUE;
};

/// In the caption of a frame or a dialog.
class CZavuFrameCaptionButton : public CZavuCaptionButton {
public:
    // Hit codes of the library's own. Those of the system would press the system's buttons.
    static constexpr UINT kClose = 19;
    static constexpr UINT kMaximize = 26;
    static constexpr UINT kMinimize = 27;
    static constexpr UINT kHelp = 28;

    using CZavuCaptionButton::CZavuCaptionButton;
    CRect GetRect() const override { return m_rectButton; }

    CRect m_rectButton;
};
