#pragma once

#include "platform/app/frames/Document.h"
#include "uilib/grid/GridView.h"
#include "uilib/planner/PlannerManagerView.h"

class CZavuCalendar;

namespace gallery {

class Secretary;

/// A document that lives in the workbench only: its path is its name.
class WorkbenchDocument : public CDocument {
    DECLARE_DYNCREATE(WorkbenchDocument)

public:
    BOOL OnOpenDocument(LPCTSTR) override { return TRUE; }
    void SetPathName(LPCTSTR path, BOOL) override { CDocument::SetPathName(path, FALSE); }
};

/// A merchant's orders in a grid.
class OrdersView : public CZavuGridView {
    DECLARE_DYNCREATE(OrdersView)

public:
    void OnInitialUpdate() override;

protected:
    void OnEdit(UINT command);
    void OnAdd();
    void OnDelete();
    void OnPreview();
    void OnUpdateSelection(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

private:
    int m_nOrders = 0;
};

/// The diary of somebody in an office.
class DiaryView : public CZavuPlannerManagerView {
    DECLARE_DYNCREATE(DiaryView)

public:
    DiaryView();
    ~DiaryView() override;

    void OnInitialUpdate() override;
    /// While this diary is the active one, the planner and the calendar follow each other.
    void Link(CZavuCalendar& calendar);

protected:
    void OnActivateView(BOOL activate, CView* activated, CView* deactivated) override;
    void OnAdd();
    void OnDelete();
    void OnToday();
    void OnPreview();
    void OnUpdateSelection(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

private:
    std::unique_ptr<Secretary> m_pSecretary;
    CZavuCalendar* m_pCalendar = nullptr;
};

}  // namespace gallery
