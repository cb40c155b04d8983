#pragma once

#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/drawing/ImageList.h"
#include "platform/app/frames/View.h"

class CTreeCtrlCustom : public CTreeCtrl {
    DECLARE_DYNAMIC(CTreeCtrlCustom)
};

/// Opens every item above this one.
void ExpandItemAncestors(CTreeCtrl& tree, HTREEITEM item);

/// The left pane: the tree of what the opened sets hold, with a check box for what is to be saved.
class CMorlithLeftTreeView : public CView {
    DECLARE_DYNCREATE(CMorlithLeftTreeView)

public:
    /// The width of the pane at which the texts of everything in the folder can be read; null is the top level. The
    /// first item is in sight.
    int WidthFor(HTREEITEM folder);
    /// Of everything below the item.
    void SetChildrenCheck(HTREEITEM item, BOOL check);

protected:
    void OnDraw(CDC* dc) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnSetFocus(CWnd* former);
    void OnTreeClick(NMHDR* header, LRESULT* result);
    void OnTreeRightClick(NMHDR* header, LRESULT* result);
    void OnTreeKeyDown(NMHDR* header, LRESULT* result);
    void OnTreeItemGone(NMHDR* header, LRESULT* result);
    void OnRefresh();
    LRESULT OnGetTreeCtrl(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(&m_wndTree); }
    LRESULT OnChecked(WPARAM item, LPARAM before);
    DECLARE_MESSAGE_MAP()

private:
    /// Lets the frame show the item, and keeps the keyboard here.
    void Show(HTREEITEM item);
    /// Where the click that is being handled has met the tree. The pointer may be elsewhere by now.
    HTREEITEM ClickedItem(UINT& flags) const;
    /// What lies below the item follows its box if that changes in answer to the present message.
    void WatchCheck(HTREEITEM item);

    CTreeCtrlCustom m_wndTree;
    CImageList m_images;
    HTREEITEM m_hShown = nullptr;  ///< in the right pane. What is selected need not be
};
