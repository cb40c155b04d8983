#pragma once

#include <memory>

#include "platform/app/frames/FrameWnd.h"

class COleIPFrameWnd;
class COleServerDoc;

/// Stands for the host's frame while a document is edited in place: the document's bars are its children. How much room
/// they need is read from its `NegotiateBorderSpace`. The in-place frame owns it; the window is the host's.
class COleCntrFrameWnd : public CFrameWnd {
    DECLARE_DYNAMIC(COleCntrFrameWnd)

public:
    explicit COleCntrFrameWnd(COleIPFrameWnd* inPlaceFrame) : m_pInPlaceFrame(inPlaceFrame) {}
    ~COleCntrFrameWnd() override;
    void OnGone() override { UnsubclassWindow(); }

    /// Bargains with the host anew.
    void RecalcLayout(BOOL notify = TRUE) override;
    /// The bars' commands are the in-place frame's.
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

protected:
    void PostNcDestroy() override {}

    COleIPFrameWnd* m_pInPlaceFrame;
};

/// The frame of a document that is edited inside another one's view: a child of that view.
class COleIPFrameWnd : public CFrameWnd {
    DECLARE_DYNCREATE(COleIPFrameWnd)

public:
    /// The place to make the bars, as children of `frame`. There is no second frame for `document`: it is null.
    virtual BOOL OnCreateControlBars(CWnd* frame, CWnd* document);
    /// Puts an object of another class in the place of `m_pMainFrame`, on the same window.
    void ReplaceMainFrame(std::unique_ptr<COleCntrFrameWnd> wrapper);

    std::unique_ptr<COleCntrFrameWnd> m_pMainFrame;
    COleFrameHook* m_lpFrame = nullptr;
    COleServerDoc* m_pServerDoc = nullptr;

protected:
    void OnDestroy();
    DECLARE_MESSAGE_MAP()
};

/// The same for a document that takes the whole of its host's view.
class COleDocIPFrameWnd : public COleIPFrameWnd {
    DECLARE_DYNCREATE(COleDocIPFrameWnd)
};
