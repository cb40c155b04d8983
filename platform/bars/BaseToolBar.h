#pragma once

#include <vector>

#include "platform/bars/BasePane.h"
#include "platform/bars/ToolBarButton.h"
#include "platform/windows/input/MousePress.h"

/// What menu bars and toolbars share: a row of items that follow mouse, keyboard and screen readers.
class CMFCBaseToolBar : public CBasePane {
    DECLARE_DYNAMIC(CMFCBaseToolBar)

public:
    int GetCount() const { return static_cast<int>(m_buttons.size()); }
    const CMFCToolBarButton& GetButton(int index) const { return m_buttons[static_cast<std::size_t>(index)]; }
    /// -1 for none; separators are none.
    int HitTest(CPoint point) const;
    /// The item under the pointer, or the one that the keyboard is at.
    int GetHot() const { return m_nHot; }
    /// What a click on the item does.
    virtual void PressButton(int index) = 0;

    // The keyboard works the bar while the focus stays where it is: the frame hands the keys over.
    void BeginKeyboard(int index);
    void EndKeyboard();
    BOOL IsKeyboardActive() const { return m_bKeyboard; }
    /// TRUE: taken.
    BOOL HandleKey(const MSG& message);

    int ItemCount() const override { return GetCount(); }
    controls::AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return m_bKeyboard ? m_nHot : -1; }
    void FocusItem(int item) override { BeginKeyboard(item); }
    void ActOnItem(int item) override;

protected:
    /// The next item that can be pressed, round the end; -1 when there is none.
    int Next(int from, int direction) const;
    void SetHot(int index);
    virtual void OnHotChanged() {}
    /// The item whose underlined letter was typed; -1 for none.
    int FindByLetter(WCHAR typed) const;

    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCaptureChanged(CWnd* next);
    int OnMouseActivate(CWnd* desktop, UINT hit, UINT message);
    DECLARE_MESSAGE_MAP()

    std::vector<CMFCToolBarButton> m_buttons;
    int m_nHot = -1;
    int m_nPressed = -1;
    MousePress<int> m_press;
    BOOL m_bKeyboard = FALSE;
};
