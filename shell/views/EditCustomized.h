#pragma once

#include "platform/app/controls/Edit.h"

/// The script box: white although it can't be written in.
class CEditCustomized : public CEdit {
    DECLARE_DYNAMIC(CEditCustomized)

public:
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    HBRUSH CtlColor(CDC* dc, UINT kind);
    DECLARE_MESSAGE_MAP()
};
