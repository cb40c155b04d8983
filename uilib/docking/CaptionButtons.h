#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/dialogs/CaptionButton.h"

class CToolTipCtrl;
class CZavuBaseControlBar;

/// The buttons in the non-client area of a pane or a floating frame: which one is hot or pressed, and their tooltips.
/// The owner places and draws them. Points are on the screen.
class CZavuCaptionButtons {
public:
    using List = std::vector<std::unique_ptr<CZavuCaptionButton>>;

    CZavuCaptionButtons(CWnd& owner, UINT toolTipType) : m_owner(owner), m_nToolTipType(toolTipType) {}
    ~CZavuCaptionButtons() { DeleteToolTip(); }

    CZavuCaptionButton* Find(UINT hitCode) const;
    CZavuCaptionButton* FindAtPoint(CPoint point) const;

    // ---- the mouse; the owner holds it only while a button is pressed ----

    void Track(CPoint point);
    /// For WM_MOUSELEAVE and WM_NCMOUSELEAVE.
    void OnMouseLeave();
    /// Presses the hot button. False: there is none.
    bool Press();
    void StopTracking();
    UINT GetHot() const { return m_nHot; }
    /// 0: none.
    UINT GetPressed() const { return m_press ? m_press.GetPart() : 0; }

    // ---- painting ----

    /// Has the owner paint its non-client area, but only this button.
    void Redraw(const CZavuCaptionButton* button);
    /// Keeps a window's context out of its client area, and to the one button while that is redrawn.
    void ClipNonClient(CDC* dc) const;

    // ---- tooltips; the tool with id n belongs to the nth button ----

    void CreateToolTip();
    void DeleteToolTip();
    CToolTipCtrl* GetToolTip() const { return m_pToolTip; }
    /// Makes the tools anew when their number is not that of the buttons.
    void UpdateTools(bool force = false);
    void UpdateToolRects();
    void RelayToToolTip(MSG* message) const;
    /// The button whose text a TTN_NEEDTEXT asks for. Null for other tooltips, and while a menu is open.
    CZavuCaptionButton* GetAskedButton(const NMHDR* header) const;
    /// FALSE for an empty text.
    static BOOL AnswerToolTip(NMHDR* header, const CString& text);

    List m_buttons;
    List m_scrollButtons;  ///< they have no tooltips

private:
    /// Null: none.
    void SetHot(CZavuCaptionButton* button);

    CWnd& m_owner;
    const UINT m_nToolTipType;
    CToolTipCtrl* m_pToolTip = nullptr;
    UINT m_nHot = 0;
    MousePress<UINT> m_press;  ///< by the hit code
    CRect m_rectRedrawn;
};

/// Gives a tooltip the mouse and key messages that it follows.
void RelayInputToToolTip(CToolTipCtrl* toolTip, MSG* message);
/// The title of a pane or a floating frame, in this font unless the look wants the large one.
void DrawCaptionText(CDC* dc, CZavuBaseControlBar* pane, BOOL active, CString title, const CRect& rect, COLORREF color,
                     CFont& font);
