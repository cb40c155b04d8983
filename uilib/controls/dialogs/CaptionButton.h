#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"
#include "platform/graphics/gdi/GdiTypes.h"

class CDC;

/// A button in a caption that the look draws. It is no window: whoever owns the caption places it and follows the
/// mouse.
class CZavuCaptionButton : public CObject {
public:
    explicit CZavuCaptionButton(UINT hitCode = 0, BOOL fromLeft = FALSE) : m_nHitCode(hitCode), m_bFromLeft(fromLeft) {}

    /// That of all buttons of panes and floating frames.
    static CSize GetSize();
    /// Counted from the window's corner; without a size while it is hidden.
    virtual CRect GetRect() const { return {m_ptOrigin, m_bInvisible ? CSize() : GetSize()}; }
    virtual void OnDraw(CDC* dc, BOOL active, BOOL horizontal = TRUE, BOOL maximized = TRUE, BOOL disabled = FALSE);
    /// The sign for its hit code, one of `CZavuMenuImages`; -1: none.
    virtual int GetIconID(BOOL horizontal, BOOL maximized = FALSE) const;
    /// TRUE: this is its tooltip, in place of its owner's text for it.
    virtual BOOL GetCustomToolTip(CString& /*text*/) const { return FALSE; }

    UINT m_nHitCode;
    BOOL m_bFromLeft;  ///< it is placed from the caption's left end
    BOOL m_bPressed = FALSE;
    BOOL m_bHasFocus = FALSE;  ///< the mouse is over it
    BOOL m_bInvisible = FALSE;
    BOOL m_bButtonEnabled = TRUE;
    BOOL m_bMenuDropped = FALSE;
    COLORREF m_clrGlyph = CLR_NONE;  ///< the sign's, as the caption's text has it; CLR_NONE: the look's
    CPoint m_ptOrigin;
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

/// In the border of a pane whose content scrolls.
class CZavuDockingBarScrollButton : public CZavuCaptionButton {
public:
    explicit CZavuDockingBarScrollButton(UINT hitCode) : CZavuCaptionButton(hitCode) {}

    CRect GetRect() const override { return m_rectButton; }
    void OnDraw(CDC* dc, BOOL active = FALSE, BOOL horizontal = TRUE, BOOL maximized = TRUE,
                BOOL disabled = FALSE) override;
    int GetIconID(BOOL horizontal, BOOL maximized = FALSE) const override;

    CRect m_rectButton;
};
