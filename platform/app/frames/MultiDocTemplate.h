#pragma once

#include "platform/app/frames/DocTemplate.h"

/// Any number of documents, each in child frames of its own. The frames share the menu and the shortcuts that have the
/// template's number.
class CMultiDocTemplate : public CDocTemplate {
    DECLARE_DYNAMIC(CMultiDocTemplate)

public:
    CMultiDocTemplate(UINT resourceId, CRuntimeClass* document, CRuntimeClass* frame, CRuntimeClass* view);
    ~CMultiDocTemplate() override;

    /// A file that is open already is only brought to the front.
    CDocument* OpenDocumentFile(LPCTSTR path, BOOL makeVisible = TRUE) override;
    /// The document's name with a running number.
    void SetDefaultTitle(CDocument* document) override;

    HMENU m_hMenuShared = nullptr;
    HACCEL m_hAccelTable = nullptr;

protected:
    UINT m_nUntitledCount = 0;
};
