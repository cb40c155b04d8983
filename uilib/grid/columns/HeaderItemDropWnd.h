#pragma once

#include "platform/app/core/Wnd.h"

/// Two red arrows, above and below a header, that mark where a dragged column would land. It deletes itself after its
/// window, also when that could not be made.
class CZavuHeaderItemDropWnd : public CWnd {
    DECLARE_DYNAMIC(CZavuHeaderItemDropWnd)

public:
    using CWnd::Create;
    BOOL Create(int headerHeight, CWnd* owner = nullptr);
    /// Shows it centred on the point.
    void MoveTo(CPoint screen);

protected:
    void PostNcDestroy() override { delete this; }

    BOOL OnEraseBkgnd(CDC* dc);
    DECLARE_MESSAGE_MAP()
};
