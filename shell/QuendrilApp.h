#pragma once

#include "platform/bars/WinAppEx.h"

class CquendrilApp : public CWinAppEx {
    DECLARE_DYNAMIC(CquendrilApp)

public:
    CquendrilApp();
    BOOL InitInstance() override;
    int ExitInstance() override;
    void PreLoadState() override;

protected:
    void OnAppAbout();
    DECLARE_MESSAGE_MAP()
};
