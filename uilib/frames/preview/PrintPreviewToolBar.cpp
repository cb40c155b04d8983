#include "uilib/frames/preview/PrintPreviewToolBar.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"

IMPLEMENT_DYNAMIC(CZavuPrintPreviewToolBar, CZavuToolBar)

BEGIN_MESSAGE_MAP(CZavuPrintPreviewToolBar, CZavuToolBar)
ON_WM_DESTROY()
END_MESSAGE_MAP()

INT_PTR CZavuPrintPreviewToolBar::OnToolHitTest(CPoint point, TOOLINFO* tool) const {
    const CZavuLocalResource ownTexts;
    return CZavuToolBar::OnToolHitTest(point, tool);
}

void CZavuPrintPreviewToolBar::OnDestroy() {
    if (CZavuDockManager* const manager = CZavuGlobalUtils::GetDockManager(GetParentFrame())) {
        manager->RemoveControlBar(this, FALSE, FALSE);
    }
    CZavuToolBar::OnDestroy();
}
