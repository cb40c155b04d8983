#pragma once

#include "shell/wizard/WhitePage.h"

/// Page 3: what Finish will open.
class CWPSETSummary : public CWhitePage {
    DECLARE_DYNAMIC(CWPSETSummary)

public:
    CWPSETSummary();

    BOOL OnSetActive() override;
};
