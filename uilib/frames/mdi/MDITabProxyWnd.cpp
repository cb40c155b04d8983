/*
 * Answers the task bar on behalf of a document's child window: it supplies the thumbnail and the
 * live preview, and passes on commands, activation and closing. A picture that the child makes
 * itself comes first; otherwise GetThumbnailBitmap draws the preview window in full size and
 * shrinks the result. The handlers delete each picture once the task bar has been given it. All of
 * this needs the child set by SetRelatedMDIChildFrame; while there is none, no picture is made and
 * nothing is forwarded.
 */
#include "uilib/frames/mdi/MDITabProxyWnd.h"

#include <algorithm>
#include <span>

#include "platform/app/core/Handlers.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/Taskbar.h"

using namespace docking;

IMPLEMENT_DYNCREATE(CZavuMDITabProxyWnd, CWnd)

BEGIN_MESSAGE_MAP(CZavuMDITabProxyWnd, CWnd)
ON_WM_SYSCOMMAND()
ON_WM_ACTIVATE()
ON_WM_MOUSEACTIVATE()
ON_WM_CLOSE()
ON_MESSAGE(WM_DWMSENDICONICTHUMBNAIL, OnSendIconicThumbnail)
ON_MESSAGE(WM_DWMSENDICONICLIVEPREVIEWBITMAP, OnSendIconicLivePreviewBitmap)
END_MESSAGE_MAP()

namespace {

// Keeps both sides above zero, since the fitting below divides by the window's width or height.
constexpr CSize kSmallest(5, 5);

/// A 32-bit picture, and a context that draws into it.
struct Canvas {
    explicit Canvas(CSize wanted) : size(wanted) {
        bitmap.Attach(CZavuDrawManager::CreateBitmap32(size, &bits));
        dc.CreateCompatibleDC(nullptr);
        former = ::SelectObject(dc.m_hDC, bitmap.m_hObject);
    }
    // The bitmap has to leave the context before it can be deleted. This also frees a detached
    // bitmap for its new owner, as it runs on the way out of the function that returns it.
    ~Canvas() { ::SelectObject(dc.m_hDC, former); }

    void MakeOpaque() const {
        for (DWORD& pixel : std::span(static_cast<DWORD*>(bits), static_cast<std::size_t>(size.cx) * size.cy)) {
            // GDI mostly leaves the alpha byte at 0, and such pixels would show as transparent.
            pixel |= 0xFF000000;
        }
    }

    CSize size;
    void* bits = nullptr;
    CBitmap bitmap;
    CDC dc;
    HGDIOBJ former;
};

void DrawWindow(CWnd& window, CDC& dc) {
    const int saved = dc.SaveDC();
    // A view without child windows draws itself straight into the context; anything else is asked
    // to print itself with its children.
    if (auto* const view = window.GetTopWindow() ? nullptr : dynamic_cast<CView*>(&window)) {
        view->OnPrepareDC(&dc);
        view->OnDraw(&dc);
    } else {
        window.Print(&dc, PRF_NONCLIENT | PRF_CLIENT | PRF_ERASEBKGND | PRF_CHILDREN);
    }
    // Undoes the mapping that OnPrepareDC may have set, as the later stretching counts in pixels.
    dc.RestoreDC(saved);
}

}  // namespace

BOOL CZavuMDITabProxyWnd::IsMDIChildActive() const {
    const CMDIFrameWnd* const frame = m_pChild ? m_pChild->GetMDIFrame() : nullptr;
    return frame && !frame->IsIconic() && frame->MDIGetActive() == m_pChild;
}

// ---- pictures ----

HBITMAP CZavuMDITabProxyWnd::GetThumbnailBitmap(int width, int height, BOOL thumbnail) {
    CWnd* const window = m_pChild ? m_pChild->GetTaskbarPreviewWnd() : nullptr;
    if (!window) {
        return nullptr;
    }
    const CSize room = AtLeast(CSize(width, height), kSmallest);
    const CSize full = AtLeast(ScreenRectOf(window).Size(), kSmallest);
    // Compares the two scales by cross-multiplying, in 64 bits against overflow. A window of 800
    // by 600 in a room of 200 by 120 gives 120000 against 96000, so the height is the limit and
    // the picture becomes 160 by 120.
    const bool fillsWidth = LONGLONG{room.cx} * full.cy <= LONGLONG{room.cy} * full.cx;
    const CSize fitted = fillsWidth ? CSize(room.cx, static_cast<int>(LONGLONG{full.cy} * room.cx / full.cx))
                                    : CSize(static_cast<int>(LONGLONG{full.cx} * room.cy / full.cy), room.cy);
    // A very thin window can round down to nothing: 5 by 2000 in 100 by 100 gives a width of 0,
    // which becomes 1.
    const CSize size = AtLeast(fitted, CSize(1, 1));
    Canvas whole(full);
    Canvas target(size);
    if (!whole.bits || !target.bits) {
        return nullptr;
    }
    CZavuTaskbarPreviewRequest request{thumbnail, CRect(CPoint(), full), FALSE, size};
    whole.dc.FillRect(&request.m_rectWindow, &GlobalData().brWindow);
    if (!window->SendMessage(ROVA_ON_PREPARE_TASKBAR_PREVIEW, reinterpret_cast<WPARAM>(&whole.dc),
                             reinterpret_cast<LPARAM>(&request))) {
        // The window did not draw, so whatever it left in the flag must not count: DrawWindow
        // fills the full size.
        request.m_bDrawnToSize = FALSE;
        DrawWindow(*window, whole.dc);
    }
    // A window that drew in the target's size has used only that corner of the canvas, which is
    // then copied one to one.
    const CSize drawn = request.m_bDrawnToSize ? size : full;
    target.dc.SetStretchBltMode(HALFTONE);
    target.dc.StretchBlt(0, 0, size.cx, size.cy, &whole.dc, 0, 0, drawn.cx, drawn.cy, SRCCOPY);
    target.MakeOpaque();
    return static_cast<HBITMAP>(target.bitmap.Detach());
}

LRESULT CZavuMDITabProxyWnd::OnSendIconicThumbnail(WPARAM, LPARAM size) {
    if (CZavuTaskbar* const taskbar = m_pChild ? CZavuTaskbar::Get() : nullptr) {
        // The message packs the width into the high word and the height into the low one.
        HBITMAP picture = m_pChild->OnGetIconicThumbnail(HIWORD(size), LOWORD(size));
        picture = picture ? picture : GetThumbnailBitmap(HIWORD(size), LOWORD(size), TRUE);
        if (picture) {
            taskbar->DwmSetIconicThumbnail(m_hWnd, picture);
            ::DeleteObject(picture);
        }
    }
    return Default();
}

LRESULT CZavuMDITabProxyWnd::OnSendIconicLivePreviewBitmap(WPARAM, LPARAM) {
    CZavuTaskbar* const taskbar = m_pChild ? CZavuTaskbar::Get() : nullptr;
    if (!taskbar) {
        return Default();
    }
    CPoint offset;
    HBITMAP picture = m_pChild->OnGetIconicLivePreviewBitmap(IsMDIChildActive(), offset);
    if (const CWnd* const window = picture ? nullptr : m_pChild->GetTaskbarPreviewWnd()) {
        // The preview's offset is counted from the frame's outer corner, not from the screen's.
        const CRect place = ScreenRectOf(window) - ScreenRectOf(m_pChild->GetMDIFrame()).TopLeft();
        offset = place.TopLeft();
        picture = GetThumbnailBitmap(place.Width(), place.Height(), FALSE);
    }
    if (!picture) {
        return 1;
    }
    taskbar->DwmSetIconicLivePreviewBitmap(m_hWnd, picture, offset);
    ::DeleteObject(picture);
    CZavuPopupMenus::CloseActiveMenu();
    return 0;
}

// ---- the user ----

void CZavuMDITabProxyWnd::OnSysCommand(UINT command, LPARAM lParam) {
    // Closing stays with this window, where the default handling turns it into WM_CLOSE and so
    // leads to OnClose. Other commands are meant for the frame, and all but minimizing bring the
    // document to the front first.
    if (!m_pChild || command == SC_CLOSE) {
        CWnd::OnSysCommand(command, lParam);
        return;
    }
    if (command != SC_MINIMIZE) {
        m_pChild->OnTaskbarTabActivate();
    }
    m_pChild->GetMDIFrame()->SendMessage(WM_SYSCOMMAND, command, lParam);
}

void CZavuMDITabProxyWnd::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    if (m_pChild) {
        m_pChild->OnTaskbarTabActivateMessage(state, other, minimized);
    }
}

int CZavuMDITabProxyWnd::OnMouseActivate(CWnd* top, UINT hitCode, UINT message) {
    return m_pChild ? m_pChild->OnTaskbarTabMouseActivate(top, hitCode, message) : 0;
}

// The base is not called, so this window is not destroyed here; the child decides what closing
// means.
void CZavuMDITabProxyWnd::OnClose() {
    if (m_pChild) {
        m_pChild->OnTaskbarTabClose();
    }
}
