#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/base/objects/List.h"
#include "uilib/controls/dialogs/CaptionButton.h"

/// Caption and borders of a top-level window while the look draws them: the caption's buttons, and what the mouse does
/// with them. The window passes the messages of its frame on.
class CZavuDrawnFrame {
public:
    explicit CZavuDrawnFrame(CWnd& owner) : owner_(owner) {}
    CZavuDrawnFrame(const CZavuDrawnFrame&) = delete;
    CZavuDrawnFrame& operator=(const CZavuDrawnFrame&) = delete;

    /// Takes the frame over from the system, or gives it back.
    void Use(bool isDrawn);
    bool IsInUse() const { return isInUse_; }

    /// Places the buttons and cuts the window to the look's shape. For each new size.
    void Arrange();
    /// TRUE: the look has painted the frame.
    BOOL OnNcPaint();
    void OnNcActivate(BOOL active);
    /// HTNOWHERE outside of the caption.
    LRESULT OnNcHitTest(CPoint screen) const;

    // While the mouse is over a button, the window holds it.
    void OnMouseMove(CPoint screen);
    void OnLButtonDown();
    void OnLButtonUp();
    void OnCaptureLost();

private:
    CRect CaptionRect() const;
    void MakeButtons();
    CZavuFrameCaptionButton* ButtonAt(CPoint screen) const;
    void Repaint(const CZavuFrameCaptionButton& button);
    void Redraw();

    CWnd& owner_;
    bool isInUse_ = false;
    bool hasShape_ = false;
    std::vector<std::unique_ptr<CZavuFrameCaptionButton>> buttons_;  ///< from the right
    CObList list_;                                                   ///< the same for the look
    CZavuFrameCaptionButton* hot_ = nullptr;
    CZavuFrameCaptionButton* pressed_ = nullptr;
    CRect limit_;  ///< all that needs painting; empty: the whole frame
};
