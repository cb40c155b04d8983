#include "uilib/tabs/panes/tasks/TasksPaneToolBar.h"

#include <algorithm>

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/tabs/panes/res/resource.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/tabs/panes/tasks/TasksPaneButtons.h"

IMPLEMENT_SERIAL(CZavuTasksPaneToolBar, CZavuToolBar, 1)

void CZavuTasksPaneToolBar::UpdateMenuButtonText(const CString& text) {
    for (int index = 0; index < GetCount(); ++index) {
        if (dynamic_cast<CZavuTasksPaneMenuButton*>(GetButton(index))) {
            GetButton(index)->strText = text;
            InvalidateButton(index);
        }
    }
}

void CZavuTasksPaneToolBar::RebuildHistoryMenus() {
    for (const auto& button : buttons) {
        if (auto* const history = dynamic_cast<CZavuTasksPaneHistoryButton*>(button.get())) {
            history->RebuildMenu();
        }
    }
}

void CZavuTasksPaneToolBar::AdjustLocations() {
    if (!m_hWnd) {
        return;
    }
    CZavuToolBar::AdjustLocations();
    CRect client;
    GetClientRect(&client);
    for (const auto& button : buttons) {
        if (dynamic_cast<CZavuTasksPaneMenuButton*>(button.get())) {
            CRect place = button->rect;
            place.right = std::max<int>(client.right - 1, place.left + 3 * place.Height());
            button->SetRect(place);
        } else if (button->nCommandId == ID_ZAVU_NAVIGATE_CLOSE) {
            button->Show(FALSE);
            button->SetRect({});
        }
    }
    UpdateTooltips();
}

void CZavuTasksPaneToolBar::RecalcLayout() {
    CZavuToolBar::RecalcLayout();
    if (auto* const pane = m_hWnd ? dynamic_cast<CZavuTasksPane*>(GetParent()) : nullptr) {
        pane->RecalcLayout(TRUE);
    }
}

BOOL CZavuTasksPaneToolBar::OnUserToolTip(CZavuToolbarButton* button, CString& text) const {
    if (dynamic_cast<CZavuTasksPaneMenuButton*>(button)) {
        text = LibraryString(ID_ZAVU_NAVIGATE_OTHER);
        return TRUE;
    }
    if (dynamic_cast<CZavuTasksPaneNavigateButton*>(button) || dynamic_cast<CZavuTasksPaneHistoryButton*>(button)) {
        text = button->strText;
        return TRUE;
    }
    return CZavuToolBar::OnUserToolTip(button, text);
}
