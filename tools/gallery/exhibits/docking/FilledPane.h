/*
 * Keeps one content window stretched over the whole client area of a docking pane by moving it
 * after the base class has dealt with WM_SIZE.
 */
#pragma once

#include "uilib/docking/panes/DockingControlBar.h"

namespace gallery {

/// A pane that is filled by one window.
class FilledPane : public CZavuDockingControlBar {
public:
    explicit FilledPane(CWnd& content) : m_content(content) {}

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        const LRESULT result = CZavuDockingControlBar::WindowProc(message, wParam, lParam);
        // Sizes can arrive before the content has a window of its own; those are passed over.
        if (message == WM_SIZE && m_content.m_hWnd) {
            CRect client;
            GetClientRect(&client);
            m_content.MoveWindow(client);
        }
        return result;
    }

private:
    CWnd& m_content;
};

}  // namespace gallery
