#pragma once

#include <vector>

#include "platform/app/core/CmdTarget.h"
#include "platform/app/frames/View.h"
#include "platform/base/objects/List.h"
#include "platform/base/text/String.h"

/// A kind of document with the frame and view that show it.
class CDocTemplate : public CCmdTarget {
    DECLARE_DYNAMIC(CDocTemplate)

public:
    /// Parts of the string with the template's number, between line feeds.
    enum DocStringIndex { windowTitle, docName, fileNewName, filterName, filterExt, regFileTypeId, regFileTypeName };

    CDocTemplate(UINT resourceId, CRuntimeClass* document, CRuntimeClass* frame, CRuntimeClass* view)
        : m_nIDResource(resourceId), m_pDocClass(document), m_pFrameClass(frame), m_pViewClass(view) {}
    ~CDocTemplate() override;

    BOOL GetDocString(CString& text, DocStringIndex index) const;
    /// The path is null or empty for a new document. Null when it can't be opened.
    virtual CDocument* OpenDocumentFile(LPCTSTR path, BOOL makeVisible = TRUE) = 0;
    virtual CDocument* CreateNewDocument();
    virtual CFrameWnd* CreateNewFrame(CDocument* document, CFrameWnd* other);
    virtual void InitialUpdateFrame(CFrameWnd* frame, CDocument* document, BOOL makeVisible = TRUE);
    virtual void AddDocument(CDocument* document);
    virtual void RemoveDocument(CDocument* document);
    POSITION GetFirstDocPosition() const;
    CDocument* GetNextDoc(POSITION& position) const;
    virtual BOOL SaveAllModified();
    /// After it: those that it left without changes, and that have some now.
    BOOL SaveChangedSince();
    virtual void CloseAllDocuments(BOOL endSession);
    /// Names a new document.
    virtual void SetDefaultTitle(CDocument* document);

    UINT m_nIDResource;
    CRuntimeClass* m_pDocClass;
    CRuntimeClass* m_pFrameClass;
    CRuntimeClass* m_pViewClass;

protected:
    /// A new document in a new frame, filled and shown. Null when one of the steps fails; nothing is left then.
    CDocument* OpenInNewFrame(LPCTSTR path, BOOL makeVisible);
    /// With what the path names, or as a new one.
    BOOL Fill(CDocument& document, LPCTSTR path);
    /// Null when whoever was told of it has closed it.
    static CDocument* IfOpen(CDocument* document);

    std::vector<CDocument*> m_documents;
};

/// One document at a time: opening another one replaces it in the same frame.
class CSingleDocTemplate : public CDocTemplate {
    DECLARE_DYNAMIC(CSingleDocTemplate)

public:
    using CDocTemplate::CDocTemplate;

    CDocument* OpenDocumentFile(LPCTSTR path, BOOL makeVisible = TRUE) override;
};
