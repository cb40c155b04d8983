#include "platform/app/frames/DocTemplate.h"

#include <memory>

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FrameWnd.h"

IMPLEMENT_DYNAMIC(CDocTemplate, CCmdTarget)
IMPLEMENT_DYNAMIC(CSingleDocTemplate, CDocTemplate)

BOOL CDocTemplate::GetDocString(CString& text, DocStringIndex index) const {
    text.Empty();
    CString all;
    if (!all.LoadString(m_nIDResource)) {
        return FALSE;
    }
    int start = 0;
    for (int part = 0; part < index; ++part) {
        const int end = all.Find(u'\n', start);
        if (end < 0) {
            return FALSE;
        }
        start = end + 1;
    }
    const int end = all.Find(u'\n', start);
    text = end < 0 ? all.Mid(start) : all.Mid(start, end - start);
    return TRUE;
}

CDocument* CDocTemplate::CreateNewDocument() {
    auto* const document = static_cast<CDocument*>(m_pDocClass->CreateObject());
    AddDocument(document);
    return document;
}

CFrameWnd* CDocTemplate::CreateNewFrame(CDocument* document, CFrameWnd* other) {
    CCreateContext context;
    context.m_pCurrentFrame = other;
    context.m_pCurrentDoc = document;
    context.m_pNewViewClass = m_pViewClass;
    context.m_pNewDocTemplate = this;
    auto* const frame = static_cast<CFrameWnd*>(m_pFrameClass->CreateObject());
    // A frame whose window can't be made has deleted itself.
    return frame->LoadFrame(m_nIDResource, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, nullptr, &context) ? frame : nullptr;
}

void CDocTemplate::AddDocument(CDocument* document) {
    document->m_pDocTemplate = this;
}

void CDocTemplate::RemoveDocument(CDocument* document) {
    document->m_pDocTemplate = nullptr;
}

void CDocTemplate::InitialUpdateFrame(CFrameWnd* frame, CDocument* document, BOOL makeVisible) {
    frame->InitialUpdateFrame(document, makeVisible);
}

CSingleDocTemplate::~CSingleDocTemplate() {
    // A document that never had a view.
    delete m_pOnlyDoc;
}

void CSingleDocTemplate::AddDocument(CDocument* document) {
    CDocTemplate::AddDocument(document);
    m_pOnlyDoc = document;
}

void CSingleDocTemplate::RemoveDocument(CDocument* document) {
    CDocTemplate::RemoveDocument(document);
    m_pOnlyDoc = nullptr;
}

BOOL CSingleDocTemplate::Fill(CDocument& document, LPCTSTR path) const {
    if (!path || !*path) {
        if (!document.OnNewDocument()) {
            return FALSE;
        }
        CString name;
        GetDocString(name, docName);
        document.SetTitle(name.IsEmpty() ? u"Untitled" : name.GetString());
        return TRUE;
    }
    const CWaitCursor wait;
    if (!document.OnOpenDocument(path)) {
        return FALSE;
    }
    document.SetPathName(path);
    return TRUE;
}

CDocument* CSingleDocTemplate::OpenDocumentFile(LPCTSTR path, BOOL makeVisible) {
    CDocument* document = m_pOnlyDoc;
    CFrameWnd* frame = nullptr;
    if (document) {
        if (!document->SaveModified()) {
            return nullptr;
        }
        frame = dynamic_cast<CFrameWnd*>(AfxGetMainWnd());
    } else {
        document = CreateNewDocument();
    }
    const bool isNewFrame = !frame;
    if (isNewFrame) {
        // Not before its frame is there: the last view of a frame that fails would take the document along.
        document->m_bAutoDelete = FALSE;
        frame = CreateNewFrame(document, nullptr);
        document->m_bAutoDelete = TRUE;
        if (!frame) {
            delete document;
            return nullptr;
        }
    }

    if (!Fill(*document, path)) {
        if (isNewFrame) {
            // Nobody has seen it yet. The document goes with its views.
            frame->DestroyWindow();
        }
        return nullptr;
    }
    if (CWinThread* const thread = AfxGetThread(); thread && !thread->m_pMainWnd) {
        thread->m_pMainWnd = frame;
    }
    InitialUpdateFrame(frame, document, makeVisible);
    return document;
}

BOOL CSingleDocTemplate::SaveAllModified() {
    return !m_pOnlyDoc || m_pOnlyDoc->SaveModified();
}

void CSingleDocTemplate::CloseAllDocuments(BOOL) {
    if (m_pOnlyDoc) {
        m_pOnlyDoc->OnCloseDocument();
    }
}
