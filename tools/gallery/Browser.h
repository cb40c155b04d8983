#pragma once

#include <memory>

#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/frames/FrameWnd.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

/// The gallery's window: all pages as a tree on the left, the chosen one on the right.
class Browser : public CFrameWnd {
public:
    BOOL Create();
    Page& Show(const ShownPage& page);

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnGetMinMaxInfo(MINMAXINFO* info);
    void OnSetFocus(CWnd* former);
    void OnSelectionChanged(NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

private:
    CRect PageArea() const;

    CTreeCtrl tree_;
    std::unique_ptr<Page> page_;
};

}  // namespace gallery
