#pragma once

#include "platform/app/Wnd.h"
#include "platform/controls/StaticMessages.h"

/// Labels, lines, frames and pictures.
class CStatic : public CWnd {
    DECLARE_DYNAMIC(CStatic)

public:
    virtual BOOL Create(LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id = 0xFFFF) {
        return CWnd::Create(u"Static", text, style, rect, parent, id);
    }

    /// The picture stays the caller's; answers the former one.
    HICON SetIcon(HICON icon) { return static_cast<HICON>(SetImage(IMAGE_ICON, icon)); }
    HICON GetIcon() const { return static_cast<HICON>(GetImage(IMAGE_ICON)); }
    HBITMAP SetBitmap(HBITMAP bitmap) { return static_cast<HBITMAP>(SetImage(IMAGE_BITMAP, bitmap)); }
    HBITMAP GetBitmap() const { return static_cast<HBITMAP>(GetImage(IMAGE_BITMAP)); }

    /// For labels that the program draws.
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
        return reinterpret_cast<HANDLE>(SendMessage(STM_SETIMAGE, kind, reinterpret_cast<LPARAM>(image)));
    }
    HANDLE GetImage(UINT kind) const { return reinterpret_cast<HANDLE>(SendMessage(STM_GETIMAGE, kind)); }
};
