#pragma once

#include "uilib/controls/edits/Edit.h"

class CZavuControlButton;

/// The edit box of a toolbar button, which owns it. It lights the button's frame; Tab and Escape leave it.
class CZavuHostedEdit : public CZavuEdit {
public:
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    explicit CZavuHostedEdit(CZavuControlButton& button) : m_button(button) {}

    BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnContextMenu(CWnd* window, CPoint screen);
    DECLARE_MESSAGE_MAP()

private:
    CZavuControlButton& m_button;
    bool m_bTracked = false;
};

/// Tab goes to the bar's next control, Escape back to the frame. False for other keys.
bool LeaveToolbarControl(CWnd& control, WPARAM key);
