#include "uilib/themes/looks/RibbonFacts.h"

#include <algorithm>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/panels/RibbonCategory.h"

RibbonTabFacts FactsOf(CZavuRibbonTab& tab, BOOL active) {
    const CZavuRibbonBar* const bar = tab.GetBar();
    const bool isMinimized = bar && bar->IsMinimized();
    return {.isActive = active && (!isMinimized || tab.GetDroppedDown()),
            .isHot = (tab.IsHighlighted() || (tab.IsFocused() && isMinimized)) && !tab.IsDroppedDown(),
            .color = tab.nTabColor,
            .compression = bar ? bar->nTabCompression : 0};
}

std::array<CPoint, 8> RibbonTabOutline(const CRect& rect) {
    const auto [left, top, right, bottom] = static_cast<const RECT&>(rect);
    const int corner = GlobalData().Scale(2);
    return {{{left, bottom},
             {left + 1, bottom - 1},
             {left + 1, top + corner},
             {left + 1 + corner, top},
             {right - 1 - corner, top},
             {right - 1, top + corner},
             {right - 1, bottom - 1},
             {right, bottom}}};
}

bool IsCommandOfShownPage(const CZavuBaseRibbonElement& element) {
    return element.IsBackstageMode() && element.IsChecked() && !element.IsDisabled() && !element.bQuickAccessCopy &&
           element.GetBackstageSubItem();
}

RibbonButtonFacts FactsOf(CZavuBaseRibbonElement& element) {
    RibbonButtonFacts is;
    is.isMenuItem = element.IsMenuMode() && !element.IsMenuModeExempt() && !IsCommandOfShownPage(element);
    is.isHot = ((element.IsHighlighted() || element.IsDroppedDown()) && !element.IsDisabled()) || element.IsFocused();
    is.isChecked = element.IsChecked();
    is.isPressed = (element.IsPressed() || element.IsDroppedDown()) && !is.isMenuItem;
    if (const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&element)) {
        is.isSplit = !button->rectMenu.IsRectEmpty();
        is.isCommandHot = button->IsCommandAreaHighlighted();
        is.isMenuHot = button->IsMenuAreaHighlighted();
    }
    return is;
}

CRect GetContextTabs(const CZavuRibbonContextCaption& caption) {
    const CZavuRibbonBar* const bar = caption.GetRibbonBar();
    const CZavuRibbonCategory* const category = bar ? bar->GetActiveCategory() : nullptr;
    if (!category || caption.GetRightTabX() <= 0) {
        return {0, 0, 0, 0};
    }
    const CRect& tab = category->tab.rect;
    return {caption.rect.left, tab.top, caption.GetRightTabX(), tab.bottom};
}

CRect GetEditBox(const CZavuRibbonButton& edit) {
    return {edit.rectCommand.left, edit.rect.top, edit.rect.right, edit.rect.bottom};
}

std::array<CPoint, 2> GetSplitLine(const CZavuRibbonButton& button) {
    const CRect& menu = button.rectMenu;
    return {{menu.TopLeft(), button.bMenuOnBottom ? CPoint(menu.right, menu.top) : CPoint(menu.left, menu.bottom)}};
}

void DrawRibbonCaptionIcon(CDC* dc, const CZavuRibbonBar& ribbonBar, const CRect& caption, CRect& textArea) {
    if (!(ribbonBar.dwHideFlags & CZavuRibbonBar::kFrameTooSmall) && !ribbonBar.IsMainButtonTabStyle()) {
        return;
    }
    BOOL isOwn = FALSE;
    const HICON icon = CZavuGlobalUtils::GetWndIcon(ribbonBar.GetParent(), &isOwn, FALSE);
    if (!icon) {
        return;
    }
    const CSize size(::GetSystemMetrics(SM_CXSMICON), ::GetSystemMetrics(SM_CYSMICON));
    const int x = caption.left + GlobalData().Scale(ribbonBar.sizeMainButton.cx / 2 + 2);
    ::DrawIconEx(*dc, x, caption.top + std::max<int>(0, (caption.Height() - size.cy) / 2), icon, size.cx, size.cy, 0,
                 nullptr, DI_NORMAL);
    textArea.left = std::max<int>(textArea.left, x + size.cx + GlobalData().Scale(4));
    if (isOwn) {
        ::DestroyIcon(icon);
    }
}

int GlyphOfSysCommand(UINT sysCommand) {
    switch (sysCommand) {
        case SC_CLOSE:
            return CZavuMenuImages::kClose;
        case SC_MINIMIZE:
            return CZavuMenuImages::kMinimize;
        case SC_MAXIMIZE:
            return CZavuMenuImages::kMaximize;
        case SC_RESTORE:
            return CZavuMenuImages::kRestore;
        default:
            return -1;
    }
}

int ScrollGlyph(const CDC& dc, bool isLeft) {
    return isLeft != CZavuDrawManager::IsMirrored(dc) ? CZavuMenuImages::kLargeArrowLeft
                                                      : CZavuMenuImages::kLargeArrowRight;
}
