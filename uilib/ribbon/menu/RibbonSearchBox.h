#pragma once

#include "uilib/ribbon/edits/RibbonEdit.h"

/// In the bottom row of the application menu: finds commands of the ribbon by their text.
class CZavuRibbonSearchBox : public CZavuRibbonEdit {
    DECLARE_DYNCREATE(CZavuRibbonSearchBox)

public:
    CZavuRibbonSearchBox();

    BOOL OnNavigateKey(UINT key) override;
    BOOL OnEditChange() override;
};
