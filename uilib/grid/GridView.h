#pragma once

#include <memory>

#include "platform/app/frames/View.h"

class CZavuGridCtrl;

/// A view that is filled by a grid, and prints it. A derived view maps the print commands that it wants.
class CZavuGridView : public CView {
    DECLARE_DYNCREATE(CZavuGridView)

public:
    CZavuGridView();
    ~CZavuGridView() override;

    /// Null while the view has no window.
    CZavuGridCtrl* GetGridCtrl() const { return m_pGrid.get(); }

    void OnDraw(CDC*) override {}
    void OnPrepareDC(CDC* dc, CPrintInfo* job = nullptr) override;
    BOOL OnPreparePrinting(CPrintInfo* job) override;
    void OnBeginPrinting(CDC* dc, CPrintInfo* job) override;
    void OnPrint(CDC* dc, CPrintInfo* job) override;
    void OnEndPrinting(CDC* dc, CPrintInfo* job) override;

protected:
    /// The view owns it.
    virtual CZavuGridCtrl* CreateGrid();

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnSetFocus(CWnd* former);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    void PrepareGrid(CPrintInfo* job);

    std::unique_ptr<CZavuGridCtrl> m_pGrid;
};
