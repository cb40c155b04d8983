#pragma once

#include "platform/app/frames/ReBar.h"

class CZavuReBar : public CReBar {
    DECLARE_DYNAMIC(CZavuReBar)
};
