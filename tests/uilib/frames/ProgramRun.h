#pragma once

#include "platform/app/core/WinApp.h"
#include "tests/hands/User.h"
#include "uilib/foundation/settings/AppWorkspace.h"

/// A program with one frame, from its start until the user closes it. Each user has settings of their own, none at the
/// first start. The frame makes its bars in `OnCreate`, and stays when its window has gone.
template <class Frame, class Workspace = CZavuAppWorkspace>
class ProgramRun {
public:
    ProgramRun(const CString& user, UINT frameResource) {
        program.SetRegistryKey(user);
        program.m_pMainWnd = &frame;
        frame.LoadFrame(frameResource, WS_OVERLAPPEDWINDOW);
        frame.ShowWindow(SW_SHOW);
        frame.SetActiveWindow();
        user::Pump();
    }
    ~ProgramRun() {
        frame.SendMessage(WM_CLOSE);
        user::Pump();
    }

private:
    CWinApp program{u"Program"};
    Workspace workspace;

public:
    Frame frame;
};
