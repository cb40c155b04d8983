#pragma once

#include "uilib/controls/buttons/Button.h"

/// A scroll button that looks like the end of the page button that it lies on. After a click the page has the keyboard.
class CZavuOutlookSrcrollButton : public CZavuButton {
public:
    CZavuOutlookSrcrollButton();

protected:
    void OnFillBackground(CDC* dc, const CRect& rect) override;
    void OnDrawBorder(CDC* dc, CRect& rect, UINT itemState) override;
    void OnLButtonUp(UINT keys, CPoint point);
    DECLARE_MESSAGE_MAP()
};
