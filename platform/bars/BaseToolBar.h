#pragma once

#include <vector>

#include "platform/bars/BasePane.h"
#include "platform/bars/ToolBarButton.h"

/// What menu bars and toolbars share: a row of items that follow mouse, keyboard and screen readers.
class CMFCBaseToolBar : public CBasePane {
    DECLARE_DYNAMIC(CMFCBaseToolBar)

public:
    int GetCount() const { return static_cast<int>(m_buttons.size()); }
    CMFCToolBarButton* GetButton(int index) { return &m_buttons[static_cast<std::size_t>(index)]; }
    /// -1 for none; separators are none.
    int HitTest(CPoint point) const;
    int GetHot() const { return m_nHot; }
    void SetHot(int index);
    /// What a click on the item does.
    virtual void PressButton(int index) = 0;
    /// Takes or gives back the keyboard; the focus stays where it is.
    void BeginKeyboard(int index);
    void EndKeyboard();
    BOOL IsKeyboardActive() const { return m_bKeyboard; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    int Next(int from, int direction) const;
    virtual void OnHotChanged() {}

    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    std::vector<CMFCToolBarButton> m_buttons;
    int m_nHot = -1;
    int m_nPressed = -1;
    BOOL m_bKeyboard = FALSE;
};
