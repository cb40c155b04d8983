#pragma once

#include "platform/app/frames/FrameWnd.h"

/// Looks active together with its owner, and follows it when that is shown, hidden, enabled or disabled.
inline constexpr DWORD MFS_SYNCACTIVE = 0x0100;
inline constexpr DWORD MFS_SYNCACTIVATE = MFS_SYNCACTIVE;
/// Both give a sizing border.
inline constexpr DWORD MFS_4THICKFRAME = 0x0200;
inline constexpr DWORD MFS_THICKFRAME = 0x0400;
/// The border moves the window instead of sizing it.
inline constexpr DWORD MFS_MOVEFRAME = 0x0800;
/// No system menu opens; the close button stays.
inline constexpr DWORD MFS_BLOCKSYSMENU = 0x1000;

/// A small frame beside the main one. With a caption it is a floating tool window, without one a popup like a menu.
/// The object deletes itself after its window, also when that could not be made.
class CMiniFrameWnd : public CFrameWnd {
    DECLARE_DYNCREATE(CMiniFrameWnd)

public:
    /// `rect` is on the screen, `parent` the owner.
    virtual BOOL Create(LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent, UINT id);
    BOOL Create(LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent = nullptr,
                LPCTSTR menuName = nullptr, DWORD exStyle = 0, CCreateContext* context = nullptr) override;
    virtual BOOL CreateEx(DWORD exStyle, LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect,
                          CWnd* parent = nullptr, UINT id = 0);
    BOOL PreCreateWindow(CREATESTRUCT& create) override;

protected:
    BOOL OnNcCreate(LPCREATESTRUCT create);
    LRESULT OnNcHitTest(CPoint point);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnSysCommand(UINT command, LPARAM lParam);
    LRESULT OnFloatStatus(WPARAM flags, LPARAM);
    DECLARE_MESSAGE_MAP()
};

/// What a window that floats with its frame does on WM_FLOATSTATUS, whatever its class; answers the message.
LRESULT AfxHandleFloatStatus(CWnd& window, WPARAM flags);
