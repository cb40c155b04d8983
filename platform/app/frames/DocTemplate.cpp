/*
 * Creates documents with their frames and keeps the list of the open ones. OpenInNewFrame makes
 * the document, then the frame, then lets Fill load or initialise the contents, and only then runs
 * the initial update. CSingleDocTemplate reuses its one document and the main frame where it can,
 * and falls back to that path otherwise. Saving and closing run over copies of the list, since
 * asking the user or closing a document can change it.
 */
#include "platform/app/frames/DocTemplate.h"

#include <memory>

#include <algorithm>
#include "platform/app/core/VectorPosition.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/queue/Exceptions.h"

IMPLEMENT_DYNAMIC(CDocTemplate, CCmdTarget)
IMPLEMENT_DYNAMIC(CSingleDocTemplate, CDocTemplate)

CDocTemplate::~CDocTemplate() {
    // Documents that never had a view. Each takes itself off the list.
    while (!m_documents.empty()) {
        delete m_documents.back();
    }
}

// With three parts a, b and c divided by newlines, index 1 moves the start to 2, finds the next
// newline at 3 and takes one character, b. The last part needs no newline after it. Too few parts
// give FALSE and an empty text.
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
    // The cast is unchecked: the class given to the template must derive from CDocument.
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

void CDocTemplate::InitialUpdateFrame(CFrameWnd* frame, CDocument* document, BOOL makeVisible) {
    frame->InitialUpdateFrame(document, makeVisible);
}

void CDocTemplate::AddDocument(CDocument* document) {
    document->m_pDocTemplate = this;
    m_documents.push_back(document);
}

void CDocTemplate::RemoveDocument(CDocument* document) {
    document->m_pDocTemplate = nullptr;
    // Only takes it off the list; the document itself lives on.
    std::erase(m_documents, document);
}

POSITION CDocTemplate::GetFirstDocPosition() const {
    return FirstPosition(m_documents);
}

CDocument* CDocTemplate::GetNextDoc(POSITION& position) const {
    return NextAt(m_documents, position);
}

BOOL CDocTemplate::SaveAllModified() {
    // While the user is asked, documents may come and go.
    return std::ranges::all_of(std::vector(m_documents), [this](CDocument* document) {
        // Compares addresses only, so a document deleted meanwhile is not touched.
        const auto isOpen = [&] { return std::ranges::count(m_documents, document) != 0; };
        const bool mayGoOn = !isOpen() || document->SaveModified();
        if (isOpen()) {
            // One that is still modified after the question is marked false, so SaveChangedSince
            // won't ask about it again.
            document->m_wasSaved = !document->IsModified();
        }
        return mayGoOn;
    });
}

BOOL CDocTemplate::SaveChangedSince() {
    // Asks only about open documents that SaveAllModified left unmodified and that have changed
    // since.
    return std::ranges::all_of(std::vector(m_documents), [this](CDocument* document) {
        return std::ranges::count(m_documents, document) == 0 || !document->m_wasSaved || !document->IsModified() ||
               document->SaveModified();
    });
}

void CDocTemplate::CloseAllDocuments(BOOL) {
    for (CDocument* const document : std::vector(m_documents)) {
        if (std::ranges::count(m_documents, document) != 0) {
            document->OnCloseDocument();
        }
    }
}

void CDocTemplate::SetDefaultTitle(CDocument* document) {
    CString name;
    GetDocString(name, docName);
    document->SetTitle(name.IsEmpty() ? u"Untitled" : name.GetString());
}

BOOL CDocTemplate::Fill(CDocument& document, LPCTSTR path) {
    try {
        if (!path || !*path) {
            SetDefaultTitle(&document);
            return document.OnNewDocument();
        }
        const CWaitCursor wait;
        // Kept to see whether OnOpenDocument notes the file itself; if nothing has changed by
        // then, it is noted here.
        const CDocument::KnownFile known = document.m_knownFile;
        if (!document.OnOpenDocument(path)) {
            return FALSE;
        }
        if (document.m_knownFile == known) {
            // The class has read it by its own means.
            document.NoteFile(path);
        }
        document.SetPathName(path);
        return TRUE;
    } catch (const std::exception&) {
        // A class of the program has thrown it. What to do with the document is the same as after any failure.
        windows::TellException({nullptr, WM_NULL, 0, 0, ::GetTickCount(), {}});
        return FALSE;
    }
}

CDocument* CDocTemplate::OpenInNewFrame(LPCTSTR path, BOOL makeVisible) {
    CDocument* const document = CreateNewDocument();
    // Not before its frame is there: the last view of a frame that fails would take the document along.
    const BOOL deletesItself = std::exchange(document->m_bAutoDelete, FALSE);
    CFrameWnd* const frame = CreateNewFrame(document, nullptr);
    // Put back before Fill, so that destroying the frame after a failed load takes the document
    // along.
    document->m_bAutoDelete = deletesItself;
    if (!frame) {
        delete document;
        return nullptr;
    }
    if (!Fill(*document, path)) {
        // Nobody has seen it yet. The document goes with its views.
        frame->DestroyWindow();
        return nullptr;
    }
    // The first frame of a thread becomes its main window, but only once its contents are loaded.
    if (CWinThread* const thread = AfxGetThread(); thread && !thread->m_pMainWnd) {
        thread->m_pMainWnd = frame;
    }
    InitialUpdateFrame(frame, document, makeVisible);
    return IfOpen(document);
}

CDocument* CDocTemplate::IfOpen(CDocument* document) {
    return document->m_life.IsGone() ? nullptr : document;
}

CDocument* CSingleDocTemplate::OpenDocumentFile(LPCTSTR path, BOOL makeVisible) {
    if (m_documents.empty()) {
        return OpenInNewFrame(path, makeVisible);
    }
    CDocument* const document = m_documents.front();
    auto* const frame = dynamic_cast<CFrameWnd*>(AfxGetMainWnd());
    // A refusal ends the call here, before anything of the open document is replaced.
    if (!FinishTyping() || !document->SaveModified()) {
        return nullptr;
    }
    if (document->m_life.IsGone()) {
        return OpenInNewFrame(path, makeVisible);  // he has closed it before he answered
    }
    if (!frame) {
        document->OnCloseDocument();
        return OpenInNewFrame(path, makeVisible);
    }
    // Cleared so that a set flag after Fill can only come from this attempt. A failed load with
    // the flag set counts as having left the former contents alone, so neither a refill nor an
    // update follows.
    document->m_isAsBefore = false;
    const BOOL isFilled = Fill(*document, path);
    if (document->m_life.IsGone() || (!isFilled && document->m_isAsBefore)) {
        return nullptr;
    }
    if (!isFilled) {
        // The former file's name must not stay on what is left.
        Fill(*document, nullptr);
    }
    // Runs after a failed load too, as the views must show the emptied document; the answer is
    // null all the same.
    InitialUpdateFrame(frame, document, makeVisible);
    return isFilled ? IfOpen(document) : nullptr;
}
