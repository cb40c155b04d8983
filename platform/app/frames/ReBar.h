#pragma once

#include "platform/app/core/Wnd.h"

/// A strip that holds other bars. Programs ask whether a bar lies in one; none is ever made here.
class CReBar : public CWnd {
    DECLARE_DYNAMIC(CReBar)
};
