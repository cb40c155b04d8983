#pragma once

#include "uilib/toolbars/ToolBar.h"

/// The buttons above a `CZavuPrintPreviewView`.
class CZavuPrintPreviewToolBar : public CZavuToolBar {
    DECLARE_DYNAMIC(CZavuPrintPreviewToolBar)

public:
    ~CZavuPrintPreviewToolBar() override { DestroyWindow(); }

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* tool) const override;

protected:
    void OnDestroy();
    DECLARE_MESSAGE_MAP()
};
