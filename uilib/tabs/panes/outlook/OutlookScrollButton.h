#pragma once

#include "uilib/controls/buttons/Button.h"

/// A scroll button that looks like the end of the page button that it lies on.
class CZavuOutlookSrcrollButton : public CZavuButton {
public:
    CZavuOutlookSrcrollButton();

protected:
    void OnFillBackground(CDC* dc, const CRect& rect) override;
    void OnDrawBorder(CDC* dc, CRect& rect, UINT itemState) override;
};
