#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/base/objects/List.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/dialogs/CaptionButton.h"

/// Caption and borders of a top-level window while the look draws them: the caption's buttons, and what the mouse does
/// with them. The window passes the messages of its frame on.
class CZavuDrawnFrame {
public:
    explicit CZavuDrawnFrame(CWnd& owner) : m_owner(owner) {}
    CZavuDrawnFrame(const CZavuDrawnFrame&) = delete;
    CZavuDrawnFrame& operator=(const CZavuDrawnFrame&) = delete;

    /// Takes the frame over from the system, or gives it back.
    void Use(bool isDrawn);
    bool IsInUse() const { return m_bInUse; }
    /// The window is gone.
    void Forget();

    /// 0 for a window without a caption.
    int GetCaptionHeight() const;
    /// Counted from the window's corner, in its layout.
    CRect GetCaptionRect() const;
    /// Cuts the window to the look's shape. To be called for each new size.
    void UpdateShape();
    /// Brings the buttons in line with the style and the system menu, places them, and tells the window with
    /// ROVA_ONAFTERUPDATECAPTION.
    void LayoutButtons();
    CZavuFrameCaptionButton* FindButton(UINT hitCode) const;
    /// The maximized window fills the work area, and leaves a way to bars of the desktop that hide themselves.
    void LimitToWorkArea(MINMAXINFO& limits) const;

    /// TRUE: the look has painted the frame.
    BOOL OnNcPaint();
    void Redraw();
    /// Null is nothing to paint.
    void Repaint(const CZavuFrameCaptionButton* button);
    void OnNcActivate(BOOL active);
    /// HTNOWHERE outside of the caption.
    LRESULT OnNcHitTest(CPoint screen) const;

    // The window holds the mouse only while a button is pressed.
    void OnMouseMove(CPoint screen);
    /// For WM_NCMOUSELEAVE.
    void OnMouseLeave();
    /// Also for double clicks. False: not on a button that can be pressed.
    bool OnLButtonDown(CPoint screen);
    void OnLButtonUp();
    /// Whatever was pressed is so no longer.
    void ReleaseButtons();

private:
    void MakeButtons();
    void RemoveButtons();
    void PlaceButtons();
    CPoint InWindow(CPoint screen) const;
    CZavuFrameCaptionButton* ButtonAt(CPoint screen) const;
    /// Null: none.
    void SetHot(CZavuFrameCaptionButton* button);

    CWnd& m_owner;
    bool m_bInUse = false;
    bool m_bHasShape = false;
    bool m_bShaping = false;
    std::vector<std::unique_ptr<CZavuFrameCaptionButton>> m_buttons;  ///< from the right
    CObList m_list;                                                   ///< the same buttons, as the look takes them
    CZavuFrameCaptionButton* m_hot = nullptr;
    MousePress<CZavuFrameCaptionButton*> m_press;
    CRect m_limit;  ///< all that needs painting; empty: the whole frame
};
