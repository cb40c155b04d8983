/*
 * Turns mouse positions, presses and timer ticks into highlighted, pressed and focused marks on
 * ribbon elements. Move finds the element under the mouse, Press takes the one that is hot at that
 * moment, and Release hands the click to the hot one and ends the press. The handlers of elements
 * may destroy the window and this object with it, so after such calls a weak pointer to the object
 * is tested before members are touched again.
 */
#include "uilib/ribbon/RibbonPointer.h"

#include "uilib/foundation/Cursor.h"
#include "uilib/ribbon/Redraw.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/keys/ChosenElement.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

void MarkHot(CZavuBaseRibbonElement& element, bool isHot) {
    element.bHighlighted = isHot;
    element.OnHighlight(isHot);
    element.Redraw();
}

void MarkPressed(CZavuBaseRibbonElement& element, bool isPressed) {
    element.bPressed = isPressed;
    element.Redraw();
}

/// The part of a button that opens a menu shows that by itself.
bool LooksPressed(const CZavuBaseRibbonElement& element, CPoint point) {
    // A plain button looks pressed wherever it is hit; one with a menu or a split area does so
    // just inside its command part.
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&element);
    return !button || !(button->HasMenu() || button->HasSplitArea()) || button->rectCommand.PtInRect(point);
}

}  // namespace

RibbonPointer* RibbonPointer::In(CWnd* window) {
    if (auto* const popup = dynamic_cast<CZavuRibbonPanelMenuBar*>(window)) {
        return &popup->pointer;
    }
    auto* const bar = dynamic_cast<CZavuRibbonBar*>(window);
    return bar ? &bar->pointer : nullptr;
}

// ---- what is under it ----

void RibbonPointer::Move(CPoint point) {
    const CZavuWeakPtr alive(this);
    const bool isInside = point != kNowhere;
    CZavuRibbonPanel* const panel = isInside ? m_host.GetPanelAt(point) : nullptr;
    // When the mouse has left all panels, the one it was in still decides whether this is a menu.
    // It has to be read before LightPanel replaces m_panel.
    const CZavuRibbonPanel* const around = panel ? panel : m_panel.Get();
    const bool isInMenu = around && around->bMenuMode;
    LightPanel(panel);
    CZavuBaseRibbonElement* const hit = isInside ? m_host.GetElementAt(point) : nullptr;
    // While something is pressed, nothing else lights up. In a menu, one stroke may lead over many items.
    const bool canBeHot = hit && (isInMenu || !m_press.IsHeldDown() || hit->IsPressed());
    if (canBeHot) {
        hit->OnMouseMove(point);
    }
    if (!alive) {
        return;
    }
    if (CZavuBaseRibbonElement* const former = m_hot; hit != former) {
        // An element that may not light up leaves m_hot empty, and the host is then told null
        // rather than the element that was hit.
        SetHot(canBeHot ? hit : nullptr);
        if (!alive) {
            return;
        }
        // Keys follow the mouse in menus alone, and just when the former element had them.
        if (isInMenu && former && former->IsFocused()) {
            GiveKeys(*former, false);
            if (m_hot) {
                GiveKeys(*m_hot, true);
            }
        }
        m_host.OnChangeHighlighted(m_hot);
    } else if (hit && !hit->IsHighlighted()) {
        // Same element as before, but its mark has been taken away in the meantime.
        MarkHot(*hit, true);
    }
}

void RibbonPointer::SetHot(CZavuBaseRibbonElement* element) {
    const CZavuWeakPtr alive(this);
    // Who hears that the former one is left may ask what comes next.
    if (CZavuBaseRibbonElement* const former = std::exchange(m_hot, element)) {
        MarkHot(*former, false);
    }
    // The handler of the former element may have ended this object or emptied m_hot, so both are
    // tested again.
    if (alive && m_hot) {
        MarkHot(*m_hot, true);
    }
}

void RibbonPointer::LightPanel(CZavuRibbonPanel* panel) {
    CZavuRibbonPanel* const former = std::exchange(m_panel, panel);
    if (former == panel) {
        return;
    }
    for (CZavuRibbonPanel* const changed : {former, panel}) {
        if (changed) {
            changed->bPanelHot = changed == panel;
            m_window.RedrawWindow(&changed->rect, nullptr, kRedrawNow);
        }
    }
}

void RibbonPointer::LeavePanel() {
    // Without a panel nothing is cleared, so a hot element outside the panels stays lit.
    if (m_panel) {
        LightPanel(nullptr);
        SetHot(nullptr);
    }
}

void RibbonPointer::Choose(CZavuBaseRibbonElement* element) {
    CZavuBaseRibbonElement* const former = m_hot;
    SetHot(element);
    if (former && former->IsFocused()) {
        GiveKeys(*former, false);
    }
    if (element) {
        GiveKeys(*element, true);
        ReportChosen(*element);
    }
}

// ---- what it has pressed ----

CZavuBaseRibbonElement* RibbonPointer::Press(CPoint point) {
    // Ends an earlier press whose release never arrived, so that two elements are not marked at
    // once.
    EndPress();
    m_press.Note(m_window);
    m_pressed = m_hot;
    if (!m_pressed) {
        return nullptr;
    }
    if (LooksPressed(*m_pressed, point)) {
        MarkPressed(*m_pressed, true);
    }
    const CZavuWeakPtr alive(this);
    m_pressed->OnLButtonDown(point);
    if (!alive) {
        return nullptr;
    }
    // A menu that has opened gets the mouse, so that one stroke opens it and chooses.
    if (!m_pressed || !m_press.IsHeldDown() || (m_holdsMouse && CZavuPopupMenu::GetActiveMenu())) {
        // Also reached when the handler made the pressed element vanish or the button is up again
        // by now; the mark and the timer must not outlast that.
        EndPress();
        return nullptr;
    }
    if (m_holdsMouse) {
        m_press.Begin(m_window);
    }
    // The element may replace the 100 milliseconds. The timer runs even for elements that do not
    // repeat, since OnTimer also notices that the button is no longer down.
    int delay = 100;
    m_repeats = m_pressed->IsAutoRepeatMode(delay);
    m_window.SetTimer(m_timer, static_cast<UINT>(delay));
    return m_pressed;
}

void RibbonPointer::OnTimer() {
    if (!m_press.IsHeldDown()) {
        CallOff();
    } else if (m_repeats && m_pressed && m_pressed->rect.PtInRect(CursorIn(m_window))) {
        // Outside the element's rectangle the repeats merely pause, and they resume when the
        // cursor comes back. The answer stays in a local until it is known that this object still
        // exists.
        const CZavuWeakPtr alive(this);
        const bool goesOn = m_pressed->OnAutoRepeat();
        if (alive) {
            m_repeats = goesOn;
        }
    }
}

void RibbonPointer::Release(CPoint point) {
    const CZavuWeakPtr alive(this);
    if (m_pressed && !m_press) {
        CallOff();
    } else if (m_hot) {
        // The click goes to the hot element, not to the pressed one, so a stroke in a menu can end
        // on another item than it began on.
        m_hot->OnLButtonUp(point);
    }
    if (!alive) {
        return;
    }
    EndPress();
    // The click may have destroyed the window while the pointer lives on. Otherwise the real
    // cursor position is looked up again, as the click may have changed what lies there.
    if (m_window.m_hWnd) {
        Move(CursorIn(m_window));
    }
}

void RibbonPointer::CallOff() {
    EndPress();
    LightPanel(nullptr);
    Choose(nullptr);
}

void RibbonPointer::EndPress() {
    m_window.KillTimer(m_timer);
    m_press.End();
    // The member is emptied before the redraw, so a repeated call finds nothing to unmark.
    if (CZavuBaseRibbonElement* const pressed = std::exchange(m_pressed, {}); pressed && pressed->IsPressed()) {
        MarkPressed(*pressed, false);
    }
}
