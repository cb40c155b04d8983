#pragma once

#include "uilib/frames/LibraryFrame.h"
#include "uilib/frames/inplace/OleCntrFrameWnd.h"

/// The frame of a document that is edited inside another one's view, in the same process. While it is active it stands
/// in for the top-level frame. Its bars are made in `OnCreateControlBars`, after the base's, on `GetContainerFrame`:
/// the `frame` that was passed is gone by then.
template <class Base>
class CZavuInPlaceFrame : public CZavuLibraryFrame<Base> {
public:
    BOOL OnCreateControlBars(CWnd* frame, CWnd* document) override;
    /// Null before that.
    CZavuOleCntrFrameWnd* GetContainerFrame() const {
        return dynamic_cast<CZavuOleCntrFrameWnd*>(this->m_pMainFrame.get());
    }
    /// Also those in the host's frame.
    CZavuBaseControlBar* GetControlBar(UINT id) override;

    // Its place is the host's choice, and is neither saved nor restored.
    BOOL LoadFrame(UINT id, DWORD style = WS_CHILD | WS_BORDER | WS_CLIPSIBLINGS, CWnd* parent = nullptr,
                   CCreateContext* context = nullptr) override;
    BOOL PreCreateWindow(CREATESTRUCT& create) override { return CZavuDockingFrame<Base>::PreCreateWindow(create); }
    BOOL OnShowPopupMenu(CZavuPopupMenu*) override { return TRUE; }

protected:
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnDestroy();
    LRESULT OnIdleUpdate(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    void GiveUpLead();

    CZavuWeakPtr<CFrameWnd> m_pFormerTopLevelFrame;
};

extern template class CZavuDockingFrame<COleIPFrameWnd>;
extern template class CZavuLibraryFrame<COleIPFrameWnd>;
extern template class CZavuInPlaceFrame<COleIPFrameWnd>;
extern template class CZavuDockingFrame<COleDocIPFrameWnd>;
extern template class CZavuLibraryFrame<COleDocIPFrameWnd>;
extern template class CZavuInPlaceFrame<COleDocIPFrameWnd>;

class CZavuOleIPFrameWnd : public CZavuInPlaceFrame<COleIPFrameWnd> {
    DECLARE_DYNCREATE(CZavuOleIPFrameWnd)
};

/// For a document that takes the whole of its host's view.
class CZavuOleDocIPFrameWnd : public CZavuInPlaceFrame<COleDocIPFrameWnd> {
    DECLARE_DYNCREATE(CZavuOleDocIPFrameWnd)
};
