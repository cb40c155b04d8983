#pragma once

#include "uilib/ribbon/elements/RibbonLabel.h"

/// The caption above the recent files of the application menu.
class CZavuRecentFileLabel : public CZavuRibbonLabel {
    DECLARE_DYNCREATE(CZavuRecentFileLabel)

public:
    explicit CZavuRecentFileLabel(LPCTSTR text = nullptr);

    CSize GetRegularSize(CDC* dc) override;
    void OnDraw(CDC* dc) override;
};
