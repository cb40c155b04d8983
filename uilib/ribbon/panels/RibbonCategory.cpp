/*
 * Keeps one page of the ribbon: its panels, its hidden elements, its tab and two scroll buttons,
 * which all point back to this category. Changing the panels, their collapse order or the reading
 * direction sets nLastLayoutWidth to -1, so the width of the last layout no longer counts. Mouse
 * events go to the panel under the point, or else to the pointer object of the host window. Arrow
 * keys and Tab pick the next element, scroll if needed and move the focus there. CopyFrom builds a
 * second category with panels of its own under the same bar.
 */
#include "uilib/ribbon/panels/RibbonCategory.h"

#include "platform/app/frames/FrameWnd.h"
#include "platform/base/time/Clock.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/ribbon/Redraw.h"
#include "uilib/ribbon/RibbonPointer.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/keys/ChosenElement.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonCategory, CZavuBaseAccessibleObject)

namespace {

/// A strip of the usual size follows the screen's scale.
void SetUpImages(CZavuToolBarImages& images, UINT resource, CSize size, CSize usualSize) {
    // A size of 0 by 0 leaves the size of the images as it is, and such a strip is not scaled
    // below either.
    if (size != CSize(0, 0)) {
        images.SetImageSize(size);
    }
    if (resource != 0) {
        images.LoadFromResourceId(resource);
    }
    // At a scale of 1.5 a small strip given as 16 by 16 is resized by 1.5, while one given as 20
    // by 20 keeps its size.
    if (const double scale = GlobalData().GetDPIScale(); scale != 1.0 && size == usualSize) {
        images.SmoothResize(scale);
    }
}

void SetKeyboardFocus(CZavuBaseRibbonElement& element, bool focused) {
    // Gaining the focus doesn't switch a highlight on, it only lets an existing one stay; losing
    // the focus clears it.
    element.bHighlighted = element.bHighlighted && focused;
    GiveKeys(element, focused);
}

}  // namespace

CZavuRibbonCategory::CZavuRibbonCategory() {
    CommonInit(nullptr, nullptr, 0, 0, {0, 0}, {0, 0});
}

CZavuRibbonCategory::CZavuRibbonCategory(CZavuRibbonBar* bar, LPCTSTR name, UINT smallImages, UINT largeImages,
                                         CSize smallSize, CSize largeSize) {
    CommonInit(bar, name, smallImages, largeImages, smallSize, largeSize);
}

CZavuRibbonCategory::~CZavuRibbonCategory() = default;

void CZavuRibbonCategory::OnGone() {
    windows::Life::Leave(tab);
    windows::Life::Leave(scrollLeft);
    windows::Life::Leave(scrollRight);
    windows::Life::LeaveAll(arPanels);
    windows::Life::LeaveAll(arHiddenElements);
}

void CZavuRibbonCategory::CommonInit(CZavuRibbonBar* bar, LPCTSTR name, UINT smallImages, UINT largeImages,
                                     CSize smallSize, CSize largeSize) {
    pParentRibbonBar = bar;
    SetUpImages(imagesSmall, smallImages, smallSize, {16, 16});
    SetUpImages(imagesLarge, largeImages, largeSize, {32, 32});
    tab.Attach({.category = this});
    scrollLeft.Attach({.category = this});
    scrollRight.Attach({.category = this});
    scrollLeft.bIsLeft = TRUE;
    // Comes last because it sets the keys of the tab and requests its layout, and by now the tab
    // is attached to this category.
    SetName(name);
}

// ---- panels ----

CZavuRibbonPanel* CZavuRibbonCategory::AddPanel(LPCTSTR name, HICON icon, CRuntimeClass* panelClass) {
    std::unique_ptr<CZavuRibbonPanel> panel;
    if (panelClass) {
        std::unique_ptr<CObject> object(panelClass->CreateObject());
        // An object of another class stays with `object`, is deleted there, and the caller gets a
        // null pointer.
        if (auto* const made = dynamic_cast<CZavuRibbonPanel*>(object.get())) {
            // From here on `panel` is the owner; without the release both pointers would delete
            // the same object.
            object.release();
            panel.reset(made);
            panel->SetName(name, icon);
        }
    } else {
        panel = std::make_unique<CZavuRibbonPanel>(name, icon);
    }
    return panel ? AddPanel(std::move(panel)) : nullptr;
}

CZavuRibbonPanel* CZavuRibbonCategory::AddPanel(std::unique_ptr<CZavuRibbonPanel> panel) {
    panel->SetParentCategory(this);
    arPanels.push_back(std::move(panel));
    nLastLayoutWidth = nMinWidth = -1;
    // Requested only when the panel has its category, stands in the list and the stored widths are
    // reset.
    arPanels.back()->RequestLayout();
    return arPanels.back().get();
}

BOOL CZavuRibbonCategory::RemovePanel(int index) {
    if (index < 0 || index >= GetPanelCount()) {
        return FALSE;
    }
    // Taken out of the list but kept alive until the return, as its RequestLayout is still called
    // below. After that, pointers to the panel are no longer valid.
    const std::unique_ptr<CZavuRibbonPanel> panel = std::move(arPanels[index]);
    arPanels.erase(arPanels.begin() + index);
    nLastLayoutWidth = nMinWidth = -1;
    panel->RequestLayout();
    return TRUE;
}

int CZavuRibbonCategory::GetPanelIndex(const CZavuRibbonPanel* panel) const {
    const auto found = std::ranges::find(arPanels, panel, [](const auto& own) { return own.get(); });
    return found == arPanels.end() ? -1 : static_cast<int>(found - arPanels.begin());
}

CZavuRibbonMainPanel* CZavuRibbonCategory::GetMainPanel() const {
    // A main panel counts only when it is the sole panel of the category.
    return GetPanelCount() == 1 ? dynamic_cast<CZavuRibbonMainPanel*>(arPanels.front().get()) : nullptr;
}

void CZavuRibbonCategory::AddHidden(std::unique_ptr<CZavuBaseRibbonElement> element) {
    element->Attach({.category = this});
    arHiddenElements.push_back(std::move(element));
}

void CZavuRibbonCategory::SetCollapseOrder(const std::vector<int>& order) {
    arCollapseOrder = order;
    nLastLayoutWidth = -1;
}

// ---- names ----

void CZavuRibbonCategory::SetName(LPCTSTR name) {
    const CString text = name;
    // The text may hold the keys after a line break: "&Home\nHM" gives the name Home and the keys
    // HM. Without the second part the keys are the characters marked by an ampersand, so "&Home"
    // gives H.
    const int lineEnd = text.Find(u'\n');
    const CString label = lineEnd < 0 ? text : text.Left(lineEnd);
    CString keys;
    strName.Empty();
    for (int i = 0; i < label.GetLength(); i++) {
        if (label[i] == u'&' && i + 1 < label.GetLength()) {
            // The index moves on to the marked character, which goes into the keys here and into
            // the name below.
            keys += label[++i];
        } else if (label[i] == u'&') {
            // An ampersand at the very end marks nothing and is dropped.
            continue;
        }
        strName += label[i];
    }
    tab.SetKeys(lineEnd < 0 ? keys : text.Mid(lineEnd + 1));
    tab.RequestLayout();
}

CString CZavuRibbonCategory::GetDisplayName(BOOL forTab) const {
    CString name;
    // A name from the bar's customization goes before the category's own one.
    if (!pParentRibbonBar || !pParentRibbonBar->customizeState.GetCategoryName(this, name)) {
        name = strName;
    }
    if (name.IsEmpty()) {
        // Callers never get an empty text, but at least one space.
        return u" ";
    }
    if (forTab && CZavuVisualManager::GetInstance()->IsRibbonTextUpperCase()) {
        name.MakeUpper();
    }
    return name;
}

// ---- showing ----

void CZavuRibbonCategory::SetActive(BOOL active) {
    if (active == bIsActive) {
        return;
    }
    // Kept even while the bar is minimized; only the showing of the panels is left out then.
    bIsActive = active;
    if (pParentRibbonBar && pParentRibbonBar->IsMinimized()) {
        return;
    }
    for (auto* const panel : PointersTo(arPanels)) {
        panel->OnShow(active);
    }
}

void CZavuRibbonCategory::ShowPanels(BOOL show) {
    if (!pParentRibbonBar) {
        return;
    }
    const DWORD former = pParentRibbonBar->dwHideFlags;
    // Only the minimized bit changes, the other reasons for hiding stay. It is set before the
    // panels and the frame are told, so that both already find the new state.
    pParentRibbonBar->dwHideFlags = (former & ~CZavuRibbonBar::kMinimized) | (show ? 0 : CZavuRibbonBar::kMinimized);
    for (auto* const panel : PointersTo(arPanels)) {
        panel->OnShow(show);
    }
    if (CFrameWnd* const frame = pParentRibbonBar->GetSafeHwnd() ? pParentRibbonBar->GetParentFrame() : nullptr) {
        frame->RecalcLayout(TRUE);
    }
}

void CZavuRibbonCategory::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnDrawRibbonCategory(dc, this, rect);
    const bool isScrolling = !scrollLeft.rect.IsRectEmpty() || !scrollRight.rect.IsRectEmpty();
    const int saved = isScrolling ? dc->SaveDC() : 0;
    // Panels that are scrolled partly out of the category must not paint over its border.
    if (isScrolling) {
        CRect inside = rect;
        inside.DeflateRect(GlobalData().Scale(2), GetPanelSpacing(), GlobalData().Scale(2), GlobalData().Scale(4));
        dc->IntersectClipRect(&inside);
    }
    for (const auto& panel : arPanels) {
        panel->DoPaint(dc);
    }
    if (isScrolling) {
        // The scroll buttons are drawn after this, so they are neither clipped nor covered by the
        // panels.
        dc->RestoreDC(saved);
    }
    scrollLeft.OnDraw(dc);
    scrollRight.OnDraw(dc);
}

BOOL CZavuRibbonCategory::OnDrawImage(CDC* dc, CRect place, CZavuBaseRibbonElement* element, BOOL large, int image,
                                      BOOL center) {
    CZavuToolBarImages& images = large ? imagesLarge : imagesSmall;
    if (image < 0 || image >= images.GetCount()) {
        return FALSE;
    }
    const CSize size = images.GetImageSize();
    CPoint corner = place.TopLeft();
    if (center) {
        // An image of 32 in a place of 40 moves in by 4. One that is larger than the place starts
        // at its corner instead of at a negative offset.
        corner.Offset(std::max<int>(0, (place.Width() - size.cx) / 2),
                      std::max<int>(0, (place.Height() - size.cy) / 2));
    }
    images.PrepareDrawImage(size);
    images.Draw(dc, corner.x, corner.y, image, FALSE, element && element->IsDisabled());
    images.EndDrawImage();
    return TRUE;
}

CSize CZavuRibbonCategory::GetImageSize(BOOL large) const {
    return (large ? imagesLarge : imagesSmall).GetImageSize();
}

void CZavuRibbonCategory::OnRTLChanged(BOOL rightToLeft) {
    for (auto* const panel : PointersTo(arPanels)) {
        panel->OnRTLChanged(rightToLeft);
    }
    for (auto* const element : PointersTo(arHiddenElements)) {
        element->OnRTLChanged(rightToLeft);
    }
    nLastLayoutWidth = -1;
}

// ---- the mouse ----

void CZavuRibbonCategory::OnCancelMode() {
    if (RibbonPointer* const pointer = RibbonPointer::In(GetHostWnd())) {
        pointer->LeavePanel();
    }
}

CZavuBaseRibbonElement* CZavuRibbonCategory::OnLButtonDown(CPoint point) {
    if (CZavuRibbonPanel* const panel = GetPanelFromPoint(point)) {
        return panel->MouseButtonDown(point);
    }
    RibbonPointer* const pointer = RibbonPointer::In(GetHostWnd());
    return pointer ? pointer->Press(point) : nullptr;
}

void CZavuRibbonCategory::OnLButtonUp(CPoint point) {
    if (CZavuRibbonPanel* const panel = GetPanelFromPoint(point)) {
        panel->MouseButtonUp(point);
    } else if (RibbonPointer* const pointer = RibbonPointer::In(GetHostWnd())) {
        pointer->Release(point);
    }
}

void CZavuRibbonCategory::OnMouseMove(CPoint point) {
    if (CZavuRibbonPanel* const panel = GetPanelFromPoint(point)) {
        panel->Highlight(TRUE, point);
    } else if (RibbonPointer* const pointer = RibbonPointer::In(GetHostWnd())) {
        pointer->Move(point);
    }
}

// ---- the keyboard ----

BOOL CZavuRibbonCategory::OnKey(UINT key) {
    switch (key) {
        case VK_TAB:
        case VK_LEFT:
        case VK_RIGHT:
        case VK_UP:
        case VK_DOWN:
            return MoveFocus(key);
        case VK_RETURN:
        case VK_SPACE:
            if (CZavuBaseRibbonElement* const focused = GetFocused()) {
                // Enter and Space act like the key tip of the focused element. The key counts as
                // used whatever that call returns; without a focused element it is left to the
                // caller.
                focused->OnKeyTip(FALSE);
                return TRUE;
            }
            return FALSE;
        default:
            return FALSE;
    }
}

BOOL CZavuRibbonCategory::MoveFocus(UINT key) {
    CZavuRibbonElements elements;
    GetElements(elements);
    if (elements.empty()) {
        return FALSE;
    }
    CZavuBaseRibbonElement* const former = GetFocused();
    CZavuBaseRibbonElement* next = former;
    if (!former) {
        // With no focus yet, any of the keys goes to the first tab stop that has a place on the
        // screen.
        const auto isStop = [](const auto* element) { return element->IsTabStop() && !element->rect.IsRectEmpty(); };
        const auto first = std::ranges::find_if(elements, isStop);
        next = first == elements.end() ? nullptr : *first;
    } else {
        // Set by the search below: 1 and -1 ask for one scroll step, with -1 passing TRUE to
        // ScrollHorz, while 2 and -2 replace the found element by the last or first visible one.
        int scroll = 0;
        next = CZavuRibbonBar::FindNextFocusedElement(key, elements, rect, former, !scrollLeft.rect.IsRectEmpty(),
                                                      !scrollRight.rect.IsRectEmpty(), scroll);
        switch (scroll) {
            case 1:
            case -1:
                ScrollHorz(scroll == -1);
                break;
            case 2:
                next = GetLastVisibleElement();
                break;
            case -2:
                next = GetFirstVisibleElement();
                break;
            default:
                break;
        }
    }
    if (!next || next == former) {
        // The key is used up even if the focus stays where it was; only a category without
        // elements passes it on.
        return TRUE;
    }
    if (pParentRibbonBar) {
        // The bar lets go of its keyboard focus first, so that SetFocused has the last word.
        pParentRibbonBar->DeactivateKeyboardFocus(FALSE);
    }
    SetFocused(*next);
    return TRUE;
}

void CZavuRibbonCategory::SetFocused(CZavuBaseRibbonElement& element) {
    if (CZavuBaseRibbonElement* const former = GetFocused()) {
        SetKeyboardFocus(*former, false);
    }
    // The former element has lost the focus by now, so two never have it at once. The new one is
    // brought into view before it gets the focus and is reported.
    EnsureVisible(&element);
    SetKeyboardFocus(element, true);
    ReportChosen(element);
}

// ---- commands ----

void CZavuRibbonCategory::OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) {
    // A handler may remove any of them.
    for (CZavuRibbonPanel* const panel : PointersTo(arPanels)) {
        if (!panel->m_life.IsGone()) {
            panel->OnUpdateCmdUI(cmdUI, target, disableIfNoHandler);
        }
    }
}

BOOL CZavuRibbonCategory::NotifyControlCommand(UINT code, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    // Stops at the first panel that handles the notification, so `result` comes from that one and
    // later panels don't hear of it.
    return std::ranges::any_of(
        arPanels, [&](const auto& panel) { return panel->NotifyControlCommand(code, wParam, lParam, result); });
}

// ---- copies ----

void CZavuRibbonCategory::CopyFrom(const CZavuRibbonCategory& source) {
    // Copied directly: SetName would look for ampersands in a name that has already lost its
    // markers, and leave the tab without keys.
    strName = source.strName;
    bIsActive = source.bIsActive;
    bIsVisible = source.bIsVisible;
    bReserved = source.bReserved;
    nKey = source.nKey;
    bFixedPanelOrder = source.bFixedPanelOrder;
    bIsUserCategory = source.bIsUserCategory;
    pParentRibbonBar = source.pParentRibbonBar;
    // Before the panels: their elements take images from their category.
    source.imagesSmall.CopyTo(imagesSmall);
    source.imagesLarge.CopyTo(imagesLarge);
    for (const auto& panel : source.arPanels) {
        // Made through its runtime class, so that a derived panel, such as the main panel, keeps
        // its type in the copy.
        std::unique_ptr<CObject> object(panel->GetRuntimeClass()->CreateObject());
        auto* const copy = dynamic_cast<CZavuRibbonPanel*>(object.get());
        if (!copy) {
            // A panel whose class can't be created this way is left out, so indexes in the copy
            // may differ from those in the source.
            continue;
        }
        object.release();
        copy->CopyFrom(*panel);
        copy->collapsedButton.CopyFrom(panel->collapsedButton);
        // The copied button keeps a link to the one it was made from, but its parent is the new
        // panel.
        copy->collapsedButton.SetOriginal(&panel->collapsedButton);
        copy->collapsedButton.pParentPanel = copy;
        copy->SetParentCategory(this);
        // The list takes ownership here. Copies are appended, so panels that this category already
        // had would stay in front of them.
        arPanels.emplace_back(copy);
    }
    rect = source.rect;
    nReserved0 = source.nReserved0;
    nContextID = source.nContextID;
    pParentMenuBar = source.pParentMenuBar;
    arCollapseOrder = source.arCollapseOrder;
    tab.CopyFrom(source.tab);
    scrollLeft.CopyFrom(source.scrollLeft);
    scrollRight.CopyFrom(source.scrollRight);
    // Attached again after the copying, so that whatever CopyFrom brought along, these three
    // belong to this category and not to the source.
    tab.Attach({.category = this});
    scrollLeft.Attach({.category = this});
    scrollRight.Attach({.category = this});
}
