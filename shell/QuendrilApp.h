#pragma once

#include "platform/app/WinAppEx.h"

class CquendrilApp : public CWinAppEx {
    DECLARE_DYNAMIC(CquendrilApp)

public:
    CquendrilApp();
    BOOL InitInstance() override;

protected:
    void OnAppAbout();
    DECLARE_MESSAGE_MAP()
};
