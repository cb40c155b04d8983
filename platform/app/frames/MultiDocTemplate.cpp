#include "platform/app/frames/MultiDocTemplate.h"

#include "platform/app/frames/Document.h"
#include "platform/app/frames/FindDocument.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/input/Accelerator.h"

IMPLEMENT_DYNAMIC(CMultiDocTemplate, CDocTemplate)

CMultiDocTemplate::CMultiDocTemplate(UINT resourceId, CRuntimeClass* document, CRuntimeClass* frame,
                                     CRuntimeClass* view)
    : CDocTemplate(resourceId, document, frame, view) {
    const LPCTSTR name = MAKEINTRESOURCE(resourceId);
    m_hMenuShared = ::LoadMenu(AfxFindResourceHandle(name, RT_MENU), name);
    m_hAccelTable = ::LoadAccelerators(AfxFindResourceHandle(name, RT_ACCELERATOR), name);
}

CMultiDocTemplate::~CMultiDocTemplate() {
    ::DestroyMenu(m_hMenuShared);
}

CDocument* CMultiDocTemplate::OpenDocumentFile(LPCTSTR path, BOOL makeVisible) {
    if (CDocument* const document = FindDocument(*this, path)) {
        CFrameWnd* const frame = document->GetViews().empty() ? nullptr : document->GetViews()[0]->GetParentFrame();
        if (frame && makeVisible) {
            frame->ActivateFrame();
        }
        return IfOpen(document);
    }
    return OpenInNewFrame(path, makeVisible);
}

void CMultiDocTemplate::SetDefaultTitle(CDocument* document) {
    CString name;
    GetDocString(name, docName);
    if (name.IsEmpty()) {
        name = u"Untitled";
    }
    name.AppendFormat(u"%u", ++m_nUntitledCount);
    document->SetTitle(name);
}
