#pragma once

#include "platform/app/core/Wnd.h"

/// Posted to the frame after a click on a document's tab in the task bar. wParam: the frame was minimized.
inline const UINT ROVA_ON_AFTER_TASKBAR_ACTIVATE = ::RegisterWindowMessage(u"ROVA_ON_AFTER_TASKBAR_ACTIVATE");

/// A task bar that gives each tabbed document a tab of its own, with a picture. No desktop of this platform has one; a
/// program that can reach one implements this, and makes one object of it before it opens documents.
///
/// A tab is named by its proxy window. Pictures stay the caller's.
class CZavuTaskbar {
public:
    /// Null when there is none, or the workspace has switched it off.
    static CZavuTaskbar* Get();

    CZavuTaskbar() { m_pInstance = this; }
    virtual ~CZavuTaskbar() { m_pInstance = m_pInstance == this ? nullptr : m_pInstance; }
    CZavuTaskbar(const CZavuTaskbar&) = delete;
    CZavuTaskbar& operator=(const CZavuTaskbar&) = delete;

    virtual BOOL TaskbarRegisterTab(HWND tab, HWND frame) = 0;
    virtual void TaskbarUnregisterTab(HWND tab) = 0;
    /// Null is the end.
    virtual BOOL TaskbarSetTabOrder(HWND tab, HWND before) = 0;
    virtual void TaskbarSetTabActive(HWND tab, HWND frame) = 0;
    virtual void TaskbarSetTabProperties(HWND tab, DWORD flags) = 0;
    /// In the frame's client area; null: all of it.
    virtual void TaskbarSetThumbnailClip(HWND frame, const RECT* clip) = 0;

    virtual void DwmInvalidateIconicBitmaps(HWND tab) = 0;
    virtual void DwmSetIconicThumbnail(HWND tab, HBITMAP picture) = 0;
    /// `offset`: where it lies in the frame.
    virtual void DwmSetIconicLivePreviewBitmap(HWND tab, HBITMAP picture, POINT offset) = 0;

private:
    static inline CZavuTaskbar* m_pInstance = nullptr;
};
