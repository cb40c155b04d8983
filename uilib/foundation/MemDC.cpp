#include "uilib/foundation/MemDC.h"

namespace {

CRect ClientRectOf(CWnd* window) {
    CRect rect;
    window->GetClientRect(&rect);
    return rect;
}

}  // namespace

CZavuMemDC::CZavuMemDC(CDC& dc, CWnd* window) : CZavuMemDC(dc, ClientRectOf(window)) {}

CZavuMemDC::CZavuMemDC(CDC& dc, const CRect& rect) : dc_(dc) {
    // What would not be seen needs no room.
    CRect visible;
    dc.GetClipBox(&visible);
    if (!rect_.IntersectRect(&rect, &visible) || !buffer_.CreateCompatibleDC(&dc) ||
        !bitmap_.CreateCompatibleBitmap(&dc, rect_.Width(), rect_.Height())) {
        return;
    }
    formerBitmap_ = buffer_.SelectObject(&bitmap_);
    buffer_.SetViewportOrg(-rect_.left, -rect_.top);
    buffer_.SetBrushOrg(-rect_.left, -rect_.top);
    isBuffered_ = true;
}

CZavuMemDC::~CZavuMemDC() {
    if (isBuffered_) {
        dc_.BitBlt(rect_.left, rect_.top, rect_.Width(), rect_.Height(), &buffer_, rect_.left, rect_.top, SRCCOPY);
        buffer_.SelectObject(formerBitmap_);
    }
}
