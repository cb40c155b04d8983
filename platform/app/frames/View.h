#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/windows/transfer/DragDrop.h"

class CDocument;
class CDocTemplate;
class COleDataObject;
class CPreviewView;
struct CPrintInfo;
struct CPrintPreviewState;

/// What a frame's inner windows are made from.
struct CCreateContext {
    CRuntimeClass* m_pNewViewClass = nullptr;
    CDocument* m_pCurrentDoc = nullptr;
    CDocTemplate* m_pNewDocTemplate = nullptr;
    class CView* m_pLastView = nullptr;
    CFrameWnd* m_pCurrentFrame = nullptr;
};

/// Shows a document, or a part of it. The object lives as long as its window.
class CView : public CWnd {
    DECLARE_DYNAMIC(CView)

public:
    ~CView() override;
    void OnGone() override;

    CDocument* GetDocument() const { return m_pDocument; }
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

    /// Once, before the view is first seen, and after a new document came.
    virtual void OnInitialUpdate() { OnUpdate(nullptr, 0, nullptr); }
    /// Before drawing, and before each page. While the number of pages is unknown, it says whether there is another.
    virtual void OnPrepareDC(CDC* dc, CPrintInfo* info = nullptr);

    // ---- printing, in the order of the calls ----

    /// Sets the number of pages where it is known, and answers `DoPreparePrinting`.
    virtual BOOL OnPreparePrinting(CPrintInfo* info);
    /// Lets the user choose printer and pages, unless it is for a preview or for direct printing. FALSE: cancelled.
    BOOL DoPreparePrinting(CPrintInfo* info);
    virtual void OnBeginPrinting(CDC*, CPrintInfo*) {}
    /// One page; here, what `OnDraw` draws.
    virtual void OnPrint(CDC* dc, CPrintInfo*) { OnDraw(dc); }
    virtual void OnEndPrinting(CDC*, CPrintInfo*) {}
    /// Puts a preview of this class in the place of the frame's view. It owns `state` if it answers TRUE.
    BOOL DoPrintPreview(UINT barId, CView* printView, CRuntimeClass* previewClass, CPrintPreviewState* state);
    /// Handlers for ID_FILE_PRINT, ID_FILE_PRINT_DIRECT and ID_FILE_PRINT_PREVIEW, for the maps of views that print.
    void OnFilePrint();
    void OnFilePrintPreview();

    // ---- drops, once a `COleDropTarget` is registered for the view; all bits set: the usual handling ----

    virtual DROPEFFECT OnDragEnter(COleDataObject*, DWORD, CPoint) { return DROPEFFECT_NONE; }
    virtual DROPEFFECT OnDragOver(COleDataObject*, DWORD, CPoint) { return DROPEFFECT_NONE; }
    virtual void OnDragLeave() {}
    virtual BOOL OnDrop(COleDataObject*, DROPEFFECT, CPoint) { return FALSE; }
    virtual DROPEFFECT OnDropEx(COleDataObject*, DROPEFFECT, DROPEFFECT, CPoint) { return ~DROPEFFECT{}; }
    virtual DROPEFFECT OnDragScroll(DWORD, CPoint) { return ~DROPEFFECT{}; }

    virtual void OnDraw(CDC* dc) = 0;

protected:
    friend class CDocument;
    friend class CFrameWnd;
    friend class CMDIChildWnd;
    friend class CMDIFrameWnd;
    friend class CPreviewView;

    /// The preview is over: the frame gets its view back.
    virtual void OnEndPrintPreview(CDC* dc, CPrintInfo* info, POINT point, CPreviewView* preview);
    /// The document has changed; `sender` is the view that did it, or null.
    virtual void OnUpdate(CView* sender, LPARAM hint, CObject* hintObject);
    virtual void OnActivateView(BOOL activated, CView* activeView, CView* formerView);
    virtual void OnActivateFrame(UINT, CFrameWnd*) {}
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    void PostNcDestroy() override { delete this; }

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnPaint();
    void OnSetFocus(CWnd* former);
    int OnMouseActivate(CWnd* desktop, UINT hit, UINT message);
    LRESULT HandleInitialUpdate(WPARAM wParam, LPARAM lParam);
    LRESULT OnPrintClient(WPARAM wParam, LPARAM lParam);
    BOOL OnNextPane(UINT id);
    void OnUpdateNextPane(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

    CDocument* m_pDocument = nullptr;

private:
    void LeaveDocument();
};
