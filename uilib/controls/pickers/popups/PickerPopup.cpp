#include "uilib/controls/pickers/popups/PickerPopup.h"

#include "uilib/toolbars/MenuSite.h"

BOOL CZavuPickerPopup::InitMenuBar() {
    const CZavuWeakPtr alive(this);
    if (ActivatePopupMenu(TopLevelFrameOf(this), this)) {
        RecalcLayout();
    }
    return static_cast<bool>(alive);
}

CZavuToolBar* CZavuPickerPopup::CreateFloatingCopy(std::unique_ptr<CZavuToolBar> bar, CWnd* frame, UINT id,
                                                   LPCTSTR name, DWORD dockSides) {
    if (!bar->Create(frame, CZavuToolBar::kDefaultStyle, id)) {
        return nullptr;
    }
    bar->SetWindowText(name);
    bar->SetBarStyle(bar->GetBarStyle() | CBRS_TOOLTIPS | CBRS_FLYBY);
    bar->EnableDocking(dockSides);
    return bar.release();
}
