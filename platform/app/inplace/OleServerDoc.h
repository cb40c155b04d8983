#pragma once

#include <memory>

#include "platform/app/frames/Document.h"
#include "platform/app/inplace/OleFrameHook.h"
#include "platform/app/inplace/OleIPFrameWnd.h"

/// A document that can be edited inside a view of another one, in the same process.
class COleServerDoc : public CDocument {
    DECLARE_DYNAMIC(COleServerDoc)

public:
    /// It stays when its frame goes.
    COleServerDoc() { m_bAutoDelete = FALSE; }
    ~COleServerDoc() override;
    void OnGone() override;

    /// The document that is being edited in a frame, or in the frame of a view; null when there is none.
    static COleServerDoc* ActiveIn(const CWnd* host);

    /// Makes a `COleIPFrameWnd` of this class, with a view of that one, at a place in the host's view; its bars go to
    /// the host's top-level frame. FALSE when that has another guest, or a window can't be made.
    BOOL ActivateInPlace(CWnd* hostView, const RECT& place, UINT resourceId, CRuntimeClass* frameClass,
                         CRuntimeClass* viewClass);
    void DeactivateInPlace();
    BOOL IsInPlaceActive() const { return m_pInPlaceFrame != nullptr; }
    /// Asks the host for as much room as the bars need, and lays them out. `room` null: all that it can lend.
    virtual void OnResizeBorder(const RECT* room, COleFrameHook* host, BOOL isFrame);

    COleIPFrameWnd* m_pInPlaceFrame = nullptr;

private:
    friend class COleIPFrameWnd;

    void OnInPlaceFrameGone();

    std::unique_ptr<COleFrameHook> hook_;
};
