/*
 * Runs the in-place session of a document. ActivateInPlace makes the frame, the hook on the host
 * and the wrapper for the bars, then starts the first layout. Later layouts come back through
 * OnResizeBorder, which bargains for the edges. DeactivateInPlace destroys the frame, whose
 * OnDestroy calls OnInPlaceFrameGone to drop the frame pointer and the hook.
 */
#include "platform/app/inplace/OleServerDoc.h"

IMPLEMENT_DYNAMIC(COleServerDoc, CDocument)

COleServerDoc::~COleServerDoc() {
    DeactivateInPlace();
}

void COleServerDoc::OnGone() {
    DeactivateInPlace();
    CDocument::OnGone();
}

COleServerDoc* COleServerDoc::ActiveIn(const CWnd* host) {
    const CFrameWnd* const frame = host ? host->GetTopLevelFrame() : nullptr;
    return frame && frame->m_pNotifyHook ? &frame->m_pNotifyHook->GetServer() : nullptr;
}

BOOL COleServerDoc::ActivateInPlace(CWnd* hostView, const RECT& place, UINT resourceId, CRuntimeClass* frameClass,
                                    CRuntimeClass* viewClass) {
    CFrameWnd* const host = hostView->GetTopLevelFrame();
    if (!host || host->m_pNotifyHook || IsInPlaceActive()) {
        return FALSE;
    }
    CCreateContext context;
    context.m_pCurrentDoc = this;
    context.m_pNewViewClass = viewClass;
    auto* const frame = static_cast<COleIPFrameWnd*>(frameClass->CreateObject());
    // A frame whose window can't be made has deleted itself.
    if (!frame->LoadFrame(resourceId, WS_CHILD | WS_BORDER | WS_CLIPSIBLINGS, hostView, &context)) {
        return FALSE;
    }
    // ReplaceMainFrame takes its first window from m_lpFrame, so the hook must exist and be linked
    // before that call.
    hook_ = std::make_unique<COleFrameHook>(*host, *this);
    m_pInPlaceFrame = frame;
    frame->m_pServerDoc = this;
    frame->m_lpFrame = hook_.get();
    frame->ReplaceMainFrame(std::make_unique<COleCntrFrameWnd>(frame));
    if (!frame->OnCreateControlBars(frame->m_pMainFrame.get(), nullptr)) {
        DeactivateInPlace();
        return FALSE;
    }
    frame->MoveWindow(&place);
    host->RecalcLayout();
    frame->InitialUpdateFrame(this, TRUE);
    // A child hears of no activation by itself.
    frame->SendMessage(WM_ACTIVATE, WA_ACTIVE);
    return TRUE;
}

void COleServerDoc::DeactivateInPlace() {
    // The destroyed frame clears m_pInPlaceFrame on its way out, so a second call, as from the
    // destructor after OnGone, does nothing.
    if (m_pInPlaceFrame) {
        m_pInPlaceFrame->SendMessage(WM_ACTIVATE, WA_INACTIVE);
        m_pInPlaceFrame->DestroyWindow();
    }
}

void COleServerDoc::OnInPlaceFrameGone() {
    m_pInPlaceFrame = nullptr;
    hook_.reset();
}

void COleServerDoc::OnResizeBorder(const RECT* room, COleFrameHook* host, BOOL) {
    COleCntrFrameWnd* const bars = m_pInPlaceFrame ? m_pInPlaceFrame->m_pMainFrame.get() : nullptr;
    if (!bars || !host) {
        return;
    }
    CRect all;
    bars->GetClientRect(&all);
    if (room) {
        all &= *room;
    }
    CRect rest;
    bars->NegotiateBorderSpace(CFrameWnd::borderGet, &rest);
    // The room left over is turned into a thickness for each side: all of 0,0,800,600 with a rest
    // of 0,28,800,580 needs 0,28,0,20.
    const CRect needed(rest.left - all.left, rest.top - all.top, all.right - rest.right, all.bottom - rest.bottom);
    if (host->SetBorderSpace(&needed)) {
        bars->RepositionBars(AFX_IDW_CONTROLBAR_FIRST, AFX_IDW_CONTROLBAR_LAST, AFX_IDW_PANE_FIRST, CWnd::reposDefault,
                             nullptr, &all);
    }
}
