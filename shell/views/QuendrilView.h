#pragma once

#include "platform/app/frames/View.h"

/// Stands for a view in the document's template; the frame shows its two panes instead.
class CquendrilView : public CView {
    DECLARE_DYNCREATE(CquendrilView)

protected:
    void OnDraw(CDC*) override {}
    DECLARE_MESSAGE_MAP()
};
