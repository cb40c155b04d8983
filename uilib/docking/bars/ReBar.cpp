#include "uilib/docking/bars/ReBar.h"

IMPLEMENT_DYNAMIC(CZavuReBar, CReBar)
