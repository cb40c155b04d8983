/*
 * Opens the application menu or the backstage view and draws the button as a picture or as a tab.
 * Mouse and key tip both lead to ShowMainMenu, which picks a panel with FindPanel, measures it in
 * PreparePanel and passes it to OpenMenu or OpenBackstage. The ribbon bar holds the state that
 * decides: its two categories, its modes and the tab style. Owner code may run between these
 * steps, so the panel is looked up again after them.
 */
#include "uilib/ribbon/menu/RibbonMainButton.h"

#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/ribbon/backstage/RibbonBackstageView.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewPanel.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/ElementAnswers.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonMainButton, CZavuRibbonButton)

namespace {

// Only the first panel of a category counts. A null or empty category, or a first panel of another
// class, gives null.
CZavuRibbonMainPanel* MainPanelOf(const CZavuRibbonCategory* category) {
    return category && category->GetPanelCount() > 0 ? dynamic_cast<CZavuRibbonMainPanel*>(category->GetPanel(0))
                                                     : nullptr;
}

void Load(CZavuToolBarImages& images, UINT id, HINSTANCE module) {
    // The old picture and its size go first, so that neither affects the new one. Scaling comes
    // last, as it works on what was loaded.
    images.Clear();
    images.SetImageSize(CSize(0, 0));
    images.LoadFromResourceId(id, module);
    images.SmoothResize(GlobalData().GetDPIScale());
}

}  // namespace

void CZavuRibbonMainButton::SetImage(UINT id, HINSTANCE module) {
    Load(imagesMain, id, module);
}

void CZavuRibbonMainButton::SetTabStyleImage(UINT id, HINSTANCE module) {
    Load(imagesTabStyle, id, module);
}

BOOL CZavuRibbonMainButton::IsTabStyle() const {
    return pRibbonBar && pRibbonBar->IsMainButtonTabStyle();
}

// ---- opening ----

bool CZavuRibbonMainButton::HasMainMenu() const {
    // Wider than FindPanel: in print preview a bar with nothing but a backstage panel still gives
    // true here, while FindPanel gives null.
    return pRibbonBar &&
           (MainPanelOf(pRibbonBar->pMainCategory.get()) || MainPanelOf(pRibbonBar->pBackstageCategory.get()));
}

CZavuRibbonMainPanel* CZavuRibbonMainButton::FindPanel() const {
    if (!pRibbonBar) {
        return nullptr;
    }
    CZavuRibbonMainPanel* const menu = MainPanelOf(pRibbonBar->pMainCategory.get());
    CZavuRibbonMainPanel* const backstage = MainPanelOf(pRibbonBar->pBackstageCategory.get());
    // The menu is taken if there is no backstage panel, or if both exist and the bar is not in
    // backstage mode. A backstage panel alone is used whatever that mode says, but not during
    // print preview.
    if (!backstage || (menu && !pRibbonBar->bBackstageMode)) {
        return menu;
    }
    return pRibbonBar->bPrintPreviewMode ? nullptr : backstage;
}

BOOL CZavuRibbonMainButton::ShowMainMenu() {
    if (!FindPanel() || pRibbonBar->bBackstageViewActive) {
        return FALSE;
    }
    // Handlers of this notice may change the ribbon, so the panel found before it is not reused.
    CZavuBaseRibbonElement::OnShowPopupMenu();
    CZavuRibbonMainPanel* const panel = FindPanel();
    if (!panel || !pRibbonBar->m_hWnd) {
        return FALSE;
    }
    PreparePanel(*panel);
    // The panel's controls come into being there, and tell the ribbon's owner.
    if (FindPanel() != panel || !pRibbonBar->m_hWnd) {
        return FALSE;
    }
    const BOOL isOpen = panel->IsBackstageViewPanel() ? OpenBackstage(*panel) : OpenMenu(*panel);
    bPopupNotified = FALSE;
    return isOpen;
}

void CZavuRibbonMainButton::PreparePanel(CZavuRibbonMainPanel& panel) {
    constexpr int kBackstageOffset = 6;
    // Where the commands begin must match where OpenMenu puts the window. A plain button has the
    // menu start at its middle, so its lower half needs room. For a tab with nTabsHeight 24 and
    // its bottom at 100 on the screen, the menu starts at 75 and the offset of 23 leads to 98,
    // just above the button's lower edge.
    panel.nTopOffset = panel.IsBackstageViewPanel() ? Scaled(kBackstageOffset)
                       : IsTabStyle()               ? pRibbonBar->nTabsHeight - 1
                                                    : rect.Height() / 2 - Scaled(2);
    panel.nHorzMargin =
        GlobalData().Scale(CZavuVisualManager::GetInstance()->GetRibbonCategoryPanelGap(panel.pParentCategory));
    panel.pMainButton = this;
    constexpr int kAnyHeight = 32767;
    CClientDC dc(pRibbonBar);
    // Text is measured in the ribbon's font. Declared after the DC, it is taken out again before
    // the DC is released.
    const CZavuSelectedFont font(&dc, *pRibbonBar);
    panel.RecalcWidths(&dc, kAnyHeight);
}

BOOL CZavuRibbonMainButton::OpenBackstage(CZavuRibbonMainPanel& panel) {
    // The bar can refuse, and what it runs can replace the panel, hence the second look.
    if (!pRibbonBar->OnBeforeShowBackstageView() || FindPanel() != &panel) {
        return FALSE;
    }
    // The cast relies on ShowMainMenu, which comes here only if IsBackstageViewPanel is true.
    auto* const view = new CZavuRibbonBackstageView(pRibbonBar, &static_cast<CZavuRibbonBackstageViewPanel&>(panel));
    if (!view->Create()) {
        return FALSE;
    }
    bDroppedDown = TRUE;
    return TRUE;
}

BOOL CZavuRibbonMainButton::OpenMenu(CZavuRibbonMainPanel& panel) {
    CRect screen = rect;
    pRibbonBar->ClientToScreen(&screen);
    const bool rightToLeft = (pRibbonBar->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    // In a mirrored layout the menu hangs from the button's right edge.
    const int x = rightToLeft ? screen.right : screen.left;
    const int y = IsTabStyle() ? screen.bottom - pRibbonBar->nTabsHeight - 1 : screen.CenterPoint().y;

    auto* const menu = new CZavuRibbonPanelMenu(&panel);
    menu->SetParentRibbonElement(this);
    return menu->Create(pRibbonBar, x, y, nullptr);
}

// ---- the mouse and the keyboard ----

void CZavuRibbonMainButton::OnLButtonDown(CPoint point) {
    if (HasMainMenu()) {
        // Calls the element's handler past the button's own, which gets its turn only if nothing
        // opens, as when the backstage view is active already.
        CZavuBaseRibbonElement::OnLButtonDown(point);
        if (ShowMainMenu()) {
            return;
        }
    }
    CZavuRibbonButton::OnLButtonDown(point);
}

void CZavuRibbonMainButton::OnLButtonDblClk(CPoint) {
    // A double click closes the frame's window, as on a system menu icon; a button that looks like
    // a tab does not do this.
    CWnd* const frame = pRibbonBar && !IsTabStyle() ? pRibbonBar->GetParent() : nullptr;
    if (frame) {
        frame->PostMessage(WM_SYSCOMMAND, SC_CLOSE);
    }
}

BOOL CZavuRibbonMainButton::OnKeyTip(BOOL menu) {
    if (pRibbonBar && pRibbonBar->nKeyTipsLevel == 0) {
        pRibbonBar->DestroyKeyTips();
        pRibbonBar->chKeyTipsPrefix = 0;
    }
    if (!HasMainMenu()) {
        return CZavuRibbonButton::OnKeyTip(menu);
    }
    // Nothing was opened, so no popup takes over the key tips.
    if (!ShowMainMenu()) {
        return TRUE;
    }
    CZavuRibbonPanelMenu::ChooseFirstItem(pPopupMenu);
    // The popup goes on with key tips of its own.
    return FALSE;
}

// ---- sizes and drawing ----

void CZavuRibbonMainButton::OnCalcTextSize(CDC* dc) {
    // The zero size matters: GetImageSize reads it as a sign that there is no text to show.
    sizeText = IsTabStyle() && !strTabText.IsEmpty() ? dc->GetTextExtent(strTabText) : CSize(0, 0);
}

CSize CZavuRibbonMainButton::GetImageSize(ImageKind) const {
    // The text takes the place of the picture, so OnCalcTextSize has to run before this gives the
    // right answer.
    if (sizeText.cx > 0) {
        return sizeText;
    }
    return (IsTabStyle() && imagesTabStyle.IsValid() ? imagesTabStyle : imagesMain).GetImageSize();
}

void CZavuRibbonMainButton::DrawImage(CDC* dc, ImageKind, CRect place) {
    using enum CZavuToolBarImages::Align;
    if (IsTabStyle()) {
        strTabText.IsEmpty() ? DrawTabImage(dc, place) : DrawTabText(dc, place);
        return;
    }
    constexpr int kLarge = 32;
    const CSize size = imagesMain.GetImageSize();
    // Only a scaled screen needs a choice. There a picture of 48 by 48 is centred at its own size,
    // and one of 24 by 24 is stretched to fill the place.
    const auto align = GlobalData().GetDPIScale() == 1.0        ? Near
                       : size.cx >= kLarge && size.cy >= kLarge ? Center
                                                                : Stretch;
    imagesMain.DrawInRect(dc, place, 0, align, align);
}

void CZavuRibbonMainButton::DrawTabText(CDC* dc, const CRect& place) {
    constexpr UINT kFormat = DT_CENTER | DT_VCENTER | DT_SINGLELINE;
    const CZavuSavedDC saved(dc);
    dc->SetBkMode(TRANSPARENT);
    // The width is that of the whole button, not of the picture's place, so the text has all the
    // room there is.
    CRect line(rect.left + 1, place.top + 1, rect.right - 1, place.bottom + 1);
    CString text = strTabText;
    if (CZavuVisualManager::GetInstance()->IsRibbonTextUpperCase()) {
        text.MakeUpper();
    }
    if (GlobalData().IsHighContrast()) {
        DoDrawText(dc, text, line, kFormat, GlobalData().clrWindowText);
        return;
    }
    // Looks whose application button is round by themselves give this form a light ground.
    constexpr int kLight = 140;
    // Reads back what has been painted, so the background has to be there before. If the pixel
    // lies outside the clip region, GetPixel gives CLR_INVALID and the text is drawn white with
    // its shadow.
    if (const COLORREF ground = dc->GetPixel(rect.left + 3, rect.CenterPoint().y);
        ground != CLR_INVALID && CZavuPixels::GrayOf(ground) > kLight) {
        DoDrawText(dc, text, line, kFormat, GlobalData().clrBarText);
        return;
    }
    // The shadow goes first, one pixel lower and to the right, so that the white text covers it.
    DoDrawText(dc, text, line + CPoint(1, 1), kFormat, RGB(100, 100, 100));
    DoDrawText(dc, text, line, kFormat, RGB(255, 255, 255));
}

void CZavuRibbonMainButton::DrawTabImage(CDC* dc, CRect place) {
    using enum CZavuToolBarImages::Align;
    constexpr int kSide = 16;
    const CZavuToolBarImages& images = imagesTabStyle.IsValid() ? imagesTabStyle : imagesMain;
    const int side = GlobalData().Scale(kSide);
    const CSize size = images.GetImageSize();
    CRect image(CPoint(place.left + (place.Width() - side) / 2, place.top + (place.Height() - side) / 2),
                CSize(side, side));

    const CSize glyph = CZavuMenuImages::Size();
    // Placed from the picture's centred position, before that is shifted. With the picture's right
    // edge at 28, a glyph 8 wide and a gap of 2, the arrow starts at 26; the picture then moves
    // left by 4 to end at 24, which leaves the gap and keeps the pair about centred.
    const CRect arrow(CPoint(image.right - glyph.cx / 2 + Scaled(2), image.top + (side - glyph.cy) / 2), glyph);
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, arrow + CPoint(0, 1), CZavuMenuImages::kBlack);
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, arrow,
                                  bDisabled ? CZavuMenuImages::kGray : CZavuMenuImages::kWhite);

    image.OffsetRect(-glyph.cx / 2, 0);
    // Each direction is stretched only if its size differs from the wanted one.
    images.DrawInRect(dc, image, 0, size.cx == side ? Center : Stretch, size.cy == side ? Center : Stretch);
}

// ---- screen readers ----

BOOL CZavuRibbonMainButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButton::SetACCData(parent, data);
    data.name = strText.IsEmpty() ? CString(u"Application menu") : strText;
    data.role = ROLE_SYSTEM_BUTTONDROPDOWNGRID;
    // Assigned, not added: the states that the base class has set are dropped.
    data.state = STATE_SYSTEM_HASPOPUP | STATE_SYSTEM_FOCUSABLE;
    if (IsHighlighted() || IsFocused()) {
        data.state |= STATE_SYSTEM_FOCUSED;
    }
    return TRUE;
}

HRESULT CZavuRibbonMainButton::get_accParent(IDispatch** parent) {
    return AnswerObject(parent, [this] { return pRibbonBar ? pRibbonBar->GetStdAccessible() : nullptr; });
}

HRESULT CZavuRibbonMainButton::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end) {
        return E_INVALIDARG;
    }
    // Set before the other checks, so that the caller finds a valid VARIANT on every later return.
    end->vt = VT_EMPTY;
    if (start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    const bool isForward = direction == NAVDIR_RIGHT || direction == NAVDIR_NEXT;
    // The only neighbour is the quick access toolbar, ahead of the button and only while visible.
    // Other directions give S_FALSE, which means that nothing lies there.
    if (!pRibbonBar || !pRibbonBar->m_hWnd || start.lVal != CHILDID_SELF || !isForward ||
        !pRibbonBar->quickAccessToolbar.bVisible) {
        return S_FALSE;
    }
    end->vt = VT_DISPATCH;
    end->pdispVal = pRibbonBar->quickAccessToolbar.GetAccessible();
    return S_OK;
}
