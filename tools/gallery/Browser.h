#pragma once

#include <map>
#include <memory>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/frames/FrameWnd.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

/// The gallery's window: all pages as a tree on the left, above the menu of looks; the chosen page on the right.
class Browser : public CFrameWnd {
public:
    BOOL Create();
    /// Makes the page anew, also when it is the one that is shown.
    Page& Show(const ShownPage& page);
    Page* ShownNow() const { return page_.get(); }
    void ChooseLook(const ShownLook& look);
    const ShownLook* ChosenLook() const { return look_; }
    /// While it is, the window can't be closed.
    void KeepOpen(bool isKept) { isKeptOpen_ = isKept; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnGetMinMaxInfo(MINMAXINFO* info);
    void OnActivate(UINT state, CWnd* other, BOOL isMinimized);
    void OnSetFocus(CWnd* former);
    void OnSelectionChanged(NMHDR* header, LRESULT* result);
    void OnLookMenu();
    LRESULT OnLookChanged(WPARAM, LPARAM);
    void OnClose();
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    CRect PageArea() const;
    void Fill(const ShownPage& page);

    CTreeCtrl tree_;
    CButton lookButton_;
    HWND lastFocus_ = nullptr;  ///< had the keyboard when another window took it
    bool isKeptOpen_ = false;
    const ShownLook* look_ = nullptr;
    std::map<const ShownPage*, HTREEITEM> items_;
    std::unique_ptr<Page> page_;
};

}  // namespace gallery
