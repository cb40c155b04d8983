#include "uilib/toolbars/buttons/ShowAllButton.h"

#include "platform/base/objects/Archive.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/KeyHelper.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_SERIAL(CZavuShowAllButton, CZavuToolbarMenuButton, 1)

CSize CZavuShowAllButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL) {
    return {GlobalData().Scale(50), CZavuVisualManager::GetInstance()->GetShowAllMenuItemHeight(dc, defaultSize)};
}

void CZavuShowAllButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL, BOOL, BOOL highlighted, BOOL,
                                BOOL) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    CRect face = place;
    face.DeflateRect(1, 1);
    FillInterior(dc, face, highlighted);
    look->OnDrawShowAllMenuItem(dc, face, DrawState(highlighted));
    if (IsDown() || highlighted) {
        look->OnDrawButtonBorder(dc, this, face, IsDown() ? kPressed : kHighlighted);
    }
}

BOOL CZavuShowAllButton::OnClick(CWnd*, BOOL delayed) {
    auto* const bar = dynamic_cast<CZavuPopupMenuBar*>(pParentWnd);
    if (!bar) {
        return FALSE;
    }
    if (delayed) {
        if (CZavuMenuBar::bShowAllMenusDelay) {
            bar->OpenSubMenuDelayed(this, 2);
        }
        return TRUE;
    }
    CZavuPopupMenu* const popup = bar->GetPopup();
    if (popup) {
        popup->ExpandAllItems();  // which deletes this item
    }
    return popup != nullptr;
}

BOOL CZavuShowAllButton::OnToolHitTest(const CWnd*, TOOLINFO* tool) {
    if (!tool) {
        return FALSE;
    }
    const ACCEL expand = {FVIRTKEY | FCONTROL, VK_DOWN, 0};
    CString key;
    CZavuKeyHelper(&expand).Format(key);
    CString text;
    text.Format(LibraryString(IDS_ZAVU_EXPAND_MENU), key);
    CZavuToolTipManager::SetToolTipText(tool, nullptr, CZavuToolBar::kToolTipType, text);
    tool->uId = 0;
    return TRUE;
}
