#pragma once

#include "platform/app/core/Wnd.h"

class CZavuMDIChildWnd;

/// To the window that the task bar wants a picture of. wParam: a `CDC*`, lParam: a `CZavuTaskbarPreviewRequest*`. An
/// answer other than 0: the window has drawn itself.
inline const UINT ROVA_ON_PREPARE_TASKBAR_PREVIEW = ::RegisterWindowMessage(u"ROVA_ON_PREPARE_TASKBAR_PREVIEW");
struct CZavuTaskbarPreviewRequest {
    BOOL m_bThumbnail = TRUE;  ///< else a preview in full size
    CRect m_rectWindow;
    BOOL m_bDrawnToSize = FALSE;  ///< for the window to set, when it has drawn in the size of the picture
    CSize m_sizeTarget;
};

/// A hidden top-level window that stands for a tabbed document in the task bar, which knows no child windows.
class CZavuMDITabProxyWnd : public CWnd {
    DECLARE_DYNCREATE(CZavuMDITabProxyWnd)

public:
    void SetRelatedMDIChildFrame(CZavuMDIChildWnd* child) { m_pChild = child; }
    BOOL IsMDIChildActive() const;
    /// The document's view, as large as fits into the size. The caller deletes it. Null: there is nothing to show.
    HBITMAP GetThumbnailBitmap(int width, int height, BOOL thumbnail);

protected:
    void OnSysCommand(UINT command, LPARAM lParam);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    int OnMouseActivate(CWnd* top, UINT hitCode, UINT message);
    void OnClose();
    LRESULT OnSendIconicThumbnail(WPARAM, LPARAM size);
    LRESULT OnSendIconicLivePreviewBitmap(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    CZavuMDIChildWnd* m_pChild = nullptr;
};
