#pragma once

#include "platform/windows/input/MousePress.h"
#include "uilib/foundation/LifeToken.h"

class CZavuBaseRibbonElement;
class CZavuRibbonPanel;

/// The mouse in a window that shows elements of the ribbon: the bar, or a popup. It knows the element under it and the
/// one that it has pressed, and marks them so. In a popup, keys that choose an element put it there.
class RibbonPointer {
public:
    static constexpr CPoint kNowhere{-1, -1};

    /// What the window answers.
    class Host {
    public:
        /// Null: there is none.
        virtual CZavuBaseRibbonElement* GetElementAt(CPoint point) = 0;
        virtual CZavuRibbonPanel* GetPanelAt(CPoint point) = 0;
        /// The mouse has come to another element; null: to none.
        virtual void OnChangeHighlighted(CZavuBaseRibbonElement* element) = 0;

    protected:
        ~Host() = default;
    };

    /// `timer`: a number of the window's, which passes it on to `OnTimer`. `holdsMouse`: while something is pressed.
    RibbonPointer(CWnd& window, Host& host, UINT_PTR timer, bool holdsMouse)
        : m_window(window), m_host(host), m_timer(timer), m_holdsMouse(holdsMouse) {}
    /// That of the window; null: it shows no elements.
    static RibbonPointer* In(CWnd* window);

    /// `kNowhere`: it has left the window.
    void Move(CPoint point);
    /// Answers what is pressed; null: nothing, or that is over already.
    CZavuBaseRibbonElement* Press(CPoint point);
    void Release(CPoint point);
    /// What was pressed does nothing, and nothing is highlighted until the mouse moves.
    void CallOff();
    /// The panels that it may be in go.
    void LeavePanel();
    /// Repeats what repeats while it is pressed, and finds out when no release will come.
    void OnTimer();

    /// As if the mouse were there; null: nowhere.
    void SetHot(CZavuBaseRibbonElement* element);
    /// The same by keys, which the element gets from now on.
    void Choose(CZavuBaseRibbonElement* element);
    const CZavuWeakPtr<CZavuBaseRibbonElement>& GetHot() const { return m_hot; }
    const CZavuWeakPtr<CZavuBaseRibbonElement>& GetPressed() const { return m_pressed; }

    /// What elements do may end the window, and the pointer with it.
    CZavuLifeToken m_life;

private:
    void LightPanel(CZavuRibbonPanel* panel);
    void EndPress();

    CWnd& m_window;
    Host& m_host;
    UINT_PTR m_timer;
    bool m_holdsMouse;
    bool m_repeats = false;
    MousePress<int> m_press;
    CZavuWeakPtr<CZavuBaseRibbonElement> m_hot;
    CZavuWeakPtr<CZavuBaseRibbonElement> m_pressed;
    CZavuWeakPtr<CZavuRibbonPanel> m_panel;
};
