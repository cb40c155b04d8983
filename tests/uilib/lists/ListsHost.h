#pragma once

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "tests/uilib/controls/Host.h"

/// A host that also writes down the codes of commands.
class ListsHost : public Host {
public:
    ListsHost() {
        controls::RegisterStandardControls();
        SetActiveWindow();
    }

    std::vector<int> codes;
    std::function<void()> onCommand;

protected:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message != WM_COMMAND) {
            return Host::OnWndMsg(message, wParam, lParam, result);
        }
        // As a parent's own handler sees them: after the control has had its say.
        const bool isFocusNews = HIWORD(wParam) == 4 || HIWORD(wParam) == 5;
        if (!CWnd::OnWndMsg(message, wParam, lParam, result) && !isFocusNews) {
            codes.push_back(HIWORD(wParam));
            if (onCommand) {
                onCommand();
            }
        }
        return TRUE;
    }

private:
    CWinApp m_program{u"Lists"};
};
