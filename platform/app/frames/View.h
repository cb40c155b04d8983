#pragma once

#include "platform/app/core/Wnd.h"

class CDocument;
class CDocTemplate;
struct CPrintInfo;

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

    CDocument* GetDocument() const { return m_pDocument; }
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

    /// Once, before the view is first seen, and after a new document came.
    virtual void OnInitialUpdate() { OnUpdate(nullptr, 0, nullptr); }
    virtual void OnPrepareDC(CDC*, CPrintInfo* = nullptr) {}
    virtual BOOL OnPreparePrinting(CPrintInfo*) { return TRUE; }

protected:
    friend class CDocument;
    friend class CFrameWnd;

    virtual void OnDraw(CDC* dc) = 0;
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
};
