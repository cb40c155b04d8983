#pragma once

#include "platform/app/core/Wnd.h"

/// What labels and buttons do alike: they show a picture, or the program draws them.
template <UINT kSetImage, UINT kGetImage>
class PictureCtrl : public CWnd {
public:
    /// The picture stays the caller's; answers the former one.
    HICON SetIcon(HICON icon) { return static_cast<HICON>(SetImage(IMAGE_ICON, icon)); }
    HICON GetIcon() const { return static_cast<HICON>(GetImage(IMAGE_ICON)); }
    HBITMAP SetBitmap(HBITMAP bitmap) { return static_cast<HBITMAP>(SetImage(IMAGE_BITMAP, bitmap)); }
    HBITMAP GetBitmap() const { return static_cast<HBITMAP>(GetImage(IMAGE_BITMAP)); }

    /// For those that the program draws.
    virtual void DrawItem(LPDRAWITEMSTRUCT) {}

protected:
    BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message != WM_DRAWITEM) {
            return CWnd::OnChildNotify(message, wParam, lParam, result);
        }
        DrawItem(reinterpret_cast<LPDRAWITEMSTRUCT>(lParam));
        return TRUE;
    }

private:
    HANDLE SetImage(UINT kind, HANDLE image) {
        return reinterpret_cast<HANDLE>(SendMessage(kSetImage, kind, reinterpret_cast<LPARAM>(image)));
    }
    HANDLE GetImage(UINT kind) const { return reinterpret_cast<HANDLE>(SendMessage(kGetImage, kind)); }
};
