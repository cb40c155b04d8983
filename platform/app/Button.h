#pragma once

#include "platform/app/Wnd.h"
#include "platform/controls/ButtonMessages.h"

/// Push buttons, check boxes, radio buttons and group boxes.
class CButton : public CWnd {
    DECLARE_DYNAMIC(CButton)

public:
    virtual BOOL Create(LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(u"Button", text, style, rect, parent, id);
    }

    int GetCheck() const { return static_cast<int>(SendMessage(BM_GETCHECK)); }
    void SetCheck(int check) { SendMessage(BM_SETCHECK, static_cast<WPARAM>(check)); }
    UINT GetState() const { return static_cast<UINT>(SendMessage(BM_GETSTATE)); }
    void SetState(BOOL pressed) { SendMessage(BM_SETSTATE, static_cast<WPARAM>(pressed)); }
    UINT GetButtonStyle() const { return GetStyle() & 0xFFFF; }
    void SetButtonStyle(UINT style, BOOL redraw = TRUE) { SendMessage(BM_SETSTYLE, style, redraw); }
    /// The picture stays the caller's; answers the former one.
    HICON SetIcon(HICON icon) { return static_cast<HICON>(SetImage(IMAGE_ICON, icon)); }
    HICON GetIcon() const { return static_cast<HICON>(GetImage(IMAGE_ICON)); }
    HBITMAP SetBitmap(HBITMAP bitmap) { return static_cast<HBITMAP>(SetImage(IMAGE_BITMAP, bitmap)); }
    HBITMAP GetBitmap() const { return static_cast<HBITMAP>(GetImage(IMAGE_BITMAP)); }

    /// For buttons that the program draws.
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
        return reinterpret_cast<HANDLE>(SendMessage(BM_SETIMAGE, kind, reinterpret_cast<LPARAM>(image)));
    }
    HANDLE GetImage(UINT kind) const { return reinterpret_cast<HANDLE>(SendMessage(BM_GETIMAGE, kind)); }
};
