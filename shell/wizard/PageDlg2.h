#pragma once

#include "platform/app/dialogs/PropertyPage.h"

/// The single page in which a source was chosen before there was the wizard. Its window is never made.
class CPageDlg2 : public CPropertyPage {
public:
    CPageDlg2() : CPropertyPage(kTemplate) {}

private:
    static constexpr UINT kTemplate = 311;
};
