#include "uilib/frames/WinApp.h"

IMPLEMENT_DYNAMIC(CZavuWinApp, CWinApp)
