#pragma once

#include "uilib/controls/edits/Edit.h"

class CZavuControlButton;

/// The edit box of a toolbar button, which owns it. It lights the button's frame.
class CZavuHostedEdit : public CZavuEdit {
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
