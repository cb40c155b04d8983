#pragma once

// Buttons and bars that stand for one command show one value.

#include "uilib/toolbars/ToolBar.h"

/// Those of this class on all toolbars, but for one.
template <class Button>
std::vector<Button*> ButtonsOfCommand(UINT command, const CZavuToolbarButton* except = nullptr) {
    std::vector<CZavuToolbarButton*> all;
    CZavuToolBar::GetCommandButtons(command, all);
    std::vector<Button*> found;
    for (CZavuToolbarButton* const button : all) {
        if (auto* const peer = dynamic_cast<Button*>(button); peer && button != except) {
            found.push_back(peer);
        }
    }
    return found;
}

template <class Bar>
std::vector<Bar*> BarsOfCommand(UINT command) {
    std::vector<Bar*> found;
    for (CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
        if (auto* const peer = dynamic_cast<Bar*>(bar); peer && peer->GetCommandID() == command) {
            found.push_back(peer);
        }
    }
    return found;
}
