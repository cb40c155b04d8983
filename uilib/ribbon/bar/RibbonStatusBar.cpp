/*
 * Owns its elements in two lists and lays them out from both ends: extended ones from the right,
 * then ordinary ones from the left in what remains. Adding, removing or showing elements and
 * setting the information text all lead to RecalcLayout, which gives an element that does not show
 * an empty rectangle. Drawing and hit testing go by these rectangles. The isVisible flag of a pane
 * is separate: it holds the choice that the context menu changes and that SaveState and LoadState
 * keep, even while the pane has no room.
 */
#include "uilib/ribbon/bar/RibbonStatusBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Menu.h"
#include "platform/app/drawing/Dc.h"
#include "platform/base/objects/Archive.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/ribbon/Redraw.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/elements/Search.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonStatusBar, CZavuRibbonBar)

BEGIN_MESSAGE_MAP(CZavuRibbonStatusBar, CZavuRibbonBar)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

namespace {

constexpr CZavuStateNames kStatusBarState{u"ZAVURibbonStatusBars", u"ZAVURibbonStatusBar"};
constexpr LPCTSTR kHiddenElements = u"HiddenElements";

int Padding() {
    return GlobalData().Scale(3);
}

/// Not the one whose menu has the command.
template <class Panes>
auto FindPane(Panes& panes, UINT id) {
    return std::ranges::find(panes, id, [](const auto& pane) { return pane.element->GetID(); });
}

/// In the saved state: a label is another one when the program speaks another language.
template <class Pane>
CString SavedName(const Pane& pane) {
    // A pane with command 120 is saved as "120"; one without a command has nothing but its label
    // to go by.
    return pane.element->HasCommand() ? CString(std::to_string(pane.element->nID).c_str()) : pane.label;
}

}  // namespace

CZavuRibbonStatusBar::CZavuRibbonStatusBar() : CZavuRibbonBar(FALSE) {
    arExtraElements.clear();
}

CZavuRibbonStatusBar::~CZavuRibbonStatusBar() {
    // While the elements are still there: closing the window tells them.
    DestroyOwnWindow();
}

BOOL CZavuRibbonStatusBar::Create(CWnd* parent, DWORD style, UINT id) {
    return CZavuRibbonBar::Create(parent, style, id);
}

// ---- elements ----

CZavuRibbonStatusBar::Pane CZavuRibbonStatusBar::MakePane(std::unique_ptr<CZavuBaseRibbonElement> element,
                                                          LPCTSTR label, BOOL visible) {
    // Panes added without a label get an empty one, which keeps them out of the context menu and
    // the saved state.
    element->Attach({.bar = this});
    element->SetInitialMode(TRUE);
    return {std::move(element), label, visible != FALSE};
}

CZavuBaseRibbonElement* CZavuRibbonStatusBar::AddElement(std::unique_ptr<CZavuBaseRibbonElement> element, LPCTSTR label,
                                                         BOOL visible) {
    m_elements.push_back(MakePane(std::move(element), label, visible));
    OnElementsChanged();
    // The bar keeps ownership. The pointer outlives a growing list, since the vector moves the
    // owning pointers and not the elements, but it ends with the removal of the element.
    return m_elements.back().element.get();
}

CZavuBaseRibbonElement* CZavuRibbonStatusBar::AddExtendedElement(std::unique_ptr<CZavuBaseRibbonElement> element,
                                                                 LPCTSTR label, BOOL visible) {
    m_extendedElements.push_back(MakePane(std::move(element), label, visible));
    OnElementsChanged();
    return m_extendedElements.back().element.get();
}

void CZavuRibbonStatusBar::AddSeparator() {
    // With no ordinary element yet, a line would have nothing to its left to divide off, so none
    // is added.
    if (!m_elements.empty()) {
        AddElement(std::make_unique<CZavuRibbonSeparator>());
    }
}

void CZavuRibbonStatusBar::OnElementsChanged() {
    // Elements may be added before the window exists. RecalcLayout checks that itself, while
    // Invalidate needs the check here.
    RecalcLayout();
    if (GetSafeHwnd()) {
        Invalidate();
    }
}

BOOL CZavuRibbonStatusBar::RemoveElement(UINT id) {
    for (auto* const panes : {&m_elements, &m_extendedElements}) {
        if (const auto found = FindPane(*panes, id); found != panes->end()) {
            // Keeps the element alive until the layout has been redone without it; it is destroyed
            // on return. Only the first match goes, and the ordinary elements are searched first.
            const Pane gone = std::move(*found);
            panes->erase(found);
            OnElementsChanged();
            return TRUE;
        }
    }
    return FALSE;
}

void CZavuRibbonStatusBar::RemoveAll() {
    // Both lists are emptied before the layout runs, and the old panes are destroyed when the
    // method returns, so the layout does not meet elements on their way out.
    const std::vector<Pane> gone[] = {std::exchange(m_elements, {}), std::exchange(m_extendedElements, {})};
    OnElementsChanged();
}

CZavuRibbonElements CZavuRibbonStatusBar::GetAll() const {
    // A list of its own, ordinary elements first: callers can go through it while the panes
    // change, but it does not keep the elements alive.
    CZavuRibbonElements elements;
    for (const auto* const panes : {&m_elements, &m_extendedElements}) {
        for (const Pane& pane : *panes) {
            elements.push_back(pane.element.get());
        }
    }
    return elements;
}

BOOL CZavuRibbonStatusBar::IsExtendedElement(const CZavuBaseRibbonElement* element) const {
    // Find looks inside a pane as well, so a part of an extended element counts as extended.
    return std::ranges::any_of(m_extendedElements,
                               [element](const Pane& pane) { return pane.element->Find(element) != nullptr; });
}

CZavuBaseRibbonElement* CZavuRibbonStatusBar::FindElement(UINT id) const {
    const CZavuRibbonElements elements = GetAll();
    // The panes' own IDs go first, over both lists. Only then are the elements searched within, so
    // that a button whose menu has the command does not hide a later pane that is the command
    // itself.
    const auto own = std::ranges::find(elements, id, &CZavuBaseRibbonElement::GetID);
    return own != elements.end() ? *own : FirstOf(elements, [id](auto& element) { return element.FindByID(id); });
}

void CZavuRibbonStatusBar::ShowElement(UINT id, BOOL show) {
    // Goes on after a match, so a command that has a pane in both lists is shown or hidden in
    // both.
    for (auto* const panes : {&m_elements, &m_extendedElements}) {
        if (const auto found = FindPane(*panes, id); found != panes->end()) {
            found->isVisible = show != FALSE;
        }
    }
    RecalcLayout();
    if (GetSafeHwnd()) {
        RedrawWindow(nullptr, nullptr, kRedrawNow);
    }
}

void CZavuRibbonStatusBar::SetInformation(LPCTSTR text) {
    // Programs may set the same text again and again; this spares the layout and the immediate
    // redraw.
    if (strInformation == text) {
        return;
    }
    strInformation = text;
    RecalcLayout();
    if (GetSafeHwnd()) {
        RedrawWindow(nullptr, nullptr, kRedrawNow);
    }
}

BOOL CZavuRibbonStatusBar::GetExtendedArea(CRect& area) const {
    area = rectExtended;
    // FALSE while no extended element has a place, as PlaceExtended then leaves the rectangle
    // empty.
    return !area.IsRectEmpty();
}

// ---- layout ----

CSize CZavuRibbonStatusBar::CalcFixedLayout(BOOL, BOOL) {
    if (!GetSafeHwnd()) {
        // Without a window there is no device context to measure with.
        return {kUnlimitedLength, 0};
    }
    CClientDC dc(this);
    const CZavuSelectedFont font(&dc, *this);
    // The least height is a line of text with padding, even for a bar without elements. With a
    // text height of 15 and a padding of 3 that is 21, and the outer padding added at the end
    // makes it 27.
    int height = dc.GetTextExtent(u"A").cy + 2 * Padding();
    // Hidden panes are measured too, so the bar's height does not change when the user shows or
    // hides one.
    for (const auto* const panes : {&m_elements, &m_extendedElements}) {
        for (const Pane& pane : *panes) {
            pane.element->OnCalcTextSize(&dc);
            // A separator takes its height from the bar, as RecalcLayout stretches it over the
            // area, so it must not set that height.
            height = std::max<int>(height, pane.element->IsSeparator() ? 0 : pane.element->GetSize(&dc).cy);
        }
    }
    // In the frame's border it takes that over.
    return {kUnlimitedLength, height + 2 * Padding() + (bBottomFrame ? ::GetSystemMetrics(SM_CYSIZEFRAME) : 0)};
}

void CZavuRibbonStatusBar::RecalcLayout() {
    if (!GetSafeHwnd()) {
        return;
    }
    CRect area;
    GetClientRect(&area);
    // With no area to share out, the elements keep the rectangles they had.
    if (area.IsRectEmpty()) {
        return;
    }
    CClientDC dc(this);
    const CZavuSelectedFont font(&dc, *this);
    area.bottom -= bBottomFrame ? ::GetSystemMetrics(SM_CYSIZEFRAME) / 2 : 0;
    const CWnd* const frame = GetParent();
    // A frame that can be resized and is not maximized has its size grip in this corner, so the
    // width of a scroll bar is kept free there instead of the usual padding.
    const bool hasGrip = frame && (frame->GetStyle() & WS_THICKFRAME) && !frame->IsZoomed();
    area.DeflateRect(Padding(), 1, hasGrip ? ::GetSystemMetrics(SM_CXVSCROLL) : Padding(), 1);
    // Has to come before the ordinary elements: it uses up the right end, and they get what is
    // left of the answer.
    area.right = PlaceExtended(&dc, area);

    // The first ones stay; what has no room is not shown.
    rectInformation = strInformation.IsEmpty() ? CRect() : area;
    int x = area.left;
    // An information text counts as a full row from the start, so no ordinary element shows beside
    // it. The extended ones are already placed and stay.
    bool isFull = !strInformation.IsEmpty();
    for (const Pane& pane : m_elements) {
        pane.element->OnCalcTextSize(&dc);
        const CSize size = pane.element->GetSize(&dc);
        // Once one visible element does not fit, those after it are left out too, even narrower
        // ones, so that the row has no holes. In an area from 0 to 100 with widths 60, 50 and 20,
        // the second would end at 110, so just the first shows. A pane switched off by the user
        // does not make the row full.
        isFull = isFull || (pane.isVisible && x + size.cx > area.right);
        const bool isShown = pane.isVisible && !isFull && size.cx > 0;
        // The rectangle is set before the element is told. Hidden elements are told as well, so
        // that they can adjust to the empty one.
        pane.element->rect = isShown ? CRect(x, area.top, x + size.cx, area.bottom) : CRect();
        pane.element->OnShow(isShown);
        pane.element->OnAfterChangeRect(&dc);
        x += isShown ? size.cx : 0;
    }
}

/// From the end on, so that the last ones stay. Answers where they begin.
int CZavuRibbonStatusBar::PlaceExtended(CDC* dc, CRect area) {
    int right = area.right;
    for (const Pane& pane : m_extendedElements | std::views::reverse) {
        pane.element->OnCalcTextSize(dc);
        const CSize size = pane.element->GetSize(dc);
        // Unlike in the ordinary row, one that does not fit does not stop the others. With an area
        // from 0 to 100 and widths 30, 80 and 40 in list order, the last gets 60 to 100, the
        // middle one is left out, and the first gets 30 to 60.
        const bool isShown = pane.isVisible && size.cx > 0 && right - size.cx >= area.left;
        pane.element->rect = isShown ? CRect(right - size.cx, area.top, right, area.bottom) : CRect();
        pane.element->OnShow(isShown);
        pane.element->OnAfterChangeRect(dc);
        right -= isShown ? size.cx : 0;
    }
    // An unchanged right edge means that nothing was placed. Otherwise the area is widened by a
    // padding to the left and by the pixel above and below that RecalcLayout had taken off.
    rectExtended = right == area.right ? CRect() : CRect(right - Padding(), area.top - 1, area.right, area.bottom + 1);
    // Leaves one padding between the extended area and the ordinary elements: with a padding of 3
    // and the first extended element at 60, the area begins at 57 and the ordinary row ends at 54.
    return right - (rectExtended.IsRectEmpty() ? 0 : 2 * Padding());
}

LRESULT CZavuRibbonStatusBar::OnChangeVisualManager(WPARAM, LPARAM) {
    // Before the layout, as sizes measured under the former look may no longer hold.
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        element->OnChangeVisualManager();
        element->CleanUpSizes();
    }
    RecalcLayout();
    Invalidate();
    return 0;
}

CZavuBaseRibbonElement* CZavuRibbonStatusBar::HitTest(CPoint point, BOOL, BOOL) {
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        // Elements without a place have an empty rectangle and cannot be hit. The first pane that
        // contains the point decides, even if it answers null itself.
        if (!element->rect.IsRectEmpty() && element->rect.PtInRect(point)) {
            return element->HitTest(point);
        }
    }
    return nullptr;
}

CZavuBaseRibbonElement* CZavuRibbonStatusBar::GetDroppedDown() {
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        if (CZavuBaseRibbonElement* const open = element->GetDroppedDown()) {
            return open;
        }
    }
    return nullptr;
}

CZavuBaseRibbonElement* CZavuRibbonStatusBar::GetFocused() {
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        if (CZavuBaseRibbonElement* const focused = element->GetFocused()) {
            return focused;
        }
    }
    return nullptr;
}

std::vector<CZavuBaseAccessibleObject*> CZavuRibbonStatusBar::GetAccessibleChildren() {
    CZavuRibbonElements shown;
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        // A pane is asked for the elements it shows, so one made of several parts can contribute
        // more than one child.
        element->GetVisibleElements(shown);
    }
    return {shown.begin(), shown.end()};
}

// ---- drawing and commands ----

void CZavuRibbonStatusBar::DoPaint(CDC* windowDC) {
    CRect clip;
    windowDC->GetClipBox(&clip);
    CRect client;
    GetClientRect(&client);
    CZavuMemDC buffer(*windowDC, clip);
    CDC* const dc = &buffer.GetDC();
    // Declared after the buffer and therefore destroyed before it, while the device context that
    // the font was selected into still exists.
    const CZavuSelectedFont font(dc, *this);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnFillBarBackground(dc, this, client, clip, FALSE);
    const int formerMode = dc->SetBkMode(TRANSPARENT);
    const COLORREF formerColor = dc->SetTextColor(look->GetRibbonBarTextColor(this));
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        // The intersection is empty for hidden elements as well as for those outside the part to
        // be repainted, so both are skipped.
        if (CRect shown; shown.IntersectRect(&element->rect, &clip)) {
            element->OnDraw(dc);
        }
    }
    if (!rectInformation.IsRectEmpty()) {
        // DT_NOPREFIX shows an ampersand in the text as it is, and a text that is too long ends in
        // an ellipsis.
        dc->DrawText(strInformation, &rectInformation, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    }
    dc->SetTextColor(formerColor);
    dc->SetBkMode(formerMode);
}

void CZavuRibbonStatusBar::OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) {
    CZavuRibbonCmdUI cmdUI;
    cmdUI.m_pOther = this;
    // A handler may remove any of them.
    for (CZavuBaseRibbonElement* const element : GetAll()) {
        if (!element->m_life.IsGone()) {
            element->OnUpdateCmdUI(&cmdUI, target, disableIfNoHandler);
        }
    }
}

/// The user chooses what shows.
BOOL CZavuRibbonStatusBar::ShowElementContextMenu(CWnd* window, int x, int y, CZavuBaseRibbonElement*) {
    CMenu menu;
    menu.CreatePopupMenu();
    CZavuRibbonElements listed;
    for (auto* const panes : {&m_elements, &m_extendedElements}) {
        for (const Pane& pane : *panes) {
            if (!pane.label.IsEmpty()) {
                listed.push_back(pane.element.get());
                // The element is already in the list, so its size serves as the menu ID, counted
                // from 1. That leaves 0 to mean that nothing was chosen: the third entry has ID 3
                // and is found again at listed[2].
                menu.AppendMenu(MF_STRING | (pane.isVisible ? MF_CHECKED : MF_UNCHECKED), listed.size(), pane.label);
            }
        }
    }
    if (listed.empty()) {
        // No pane has a label, so there is nothing to choose from and no menu is opened.
        return FALSE;
    }
    // Messages are handled while the menu is open, and one of them may destroy the bar. If that
    // happened, no member may be touched after the call.
    const CZavuWeakPtr alive(this);
    const UINT command = CZavuPopupMenus::TrackMenu(menu, x, y, window);
    if (!alive || command == 0) {
        return TRUE;
    }
    for (auto* const panes : {&m_elements, &m_extendedElements}) {
        for (Pane& pane : *panes) {
            // Flips the chosen pane and leaves the others: comparing with true inverts the flag,
            // comparing with false keeps it. The entries of the list are merely compared here, not
            // followed.
            pane.isVisible = pane.isVisible != (listed[command - 1] == pane.element.get());
        }
    }
    RecalcLayout();
    RedrawWindow(nullptr, nullptr, kRedrawNow);
    return TRUE;
}

// ---- saved state ----

bool CZavuRibbonStatusBar::WriteTo(CZavuRegistry& store) const {
    bool isWritten = true;
    for (const auto* const panes : {&m_elements, &m_extendedElements}) {
        for (const Pane& pane : *panes) {
            if (!pane.label.IsEmpty()) {
                // The write stands before the &&, so that one failure does not keep the remaining
                // panes from being written. The value is the reverse of the flag: 1 means hidden.
                isWritten = store.WriteInt(SavedName(pane), !pane.isVisible) && isWritten;
            }
        }
    }
    return isWritten;
}

BOOL CZavuRibbonStatusBar::SaveState(LPCTSTR profile, int index, UINT extraId) {
    const CZavuSettingsSection store(GetStateSection(kStatusBarState, profile, index, extraId),
                                     CZavuSettingsSection::kWrite, m_knownPanes);
    return store && WriteTo(*store);
}

BOOL CZavuRibbonStatusBar::LoadState(LPCTSTR profile, int index, UINT extraId) {
    const CZavuSettingsSection store(GetStateSection(kStatusBarState, profile, index, extraId),
                                     CZavuSettingsSection::kRead, m_knownPanes);
    CString hidden;  // in earlier versions, a list of commands or labels
    const bool hasList = store && store->ReadString(kHiddenElements, hidden);
    bool isThere = hasList;
    // Names are searched with a line break on both sides, so that "12" is not found within "112".
    // The one added here lets the first entry match as well.
    hidden = u"\n" + hidden;
    for (auto* const panes : {&m_elements, &m_extendedElements}) {
        for (Pane& pane : *panes) {
            const auto isListed = [&hidden](const CString& name) { return hidden.Find(u"\n" + name + u"\n") >= 0; };
            // The starting value: what the list says if there is one, under the saved name or the
            // label, or else the pane's present state. A value stored for the pane itself is read
            // after this and takes precedence.
            int isHidden = hasList ? isListed(SavedName(pane)) || isListed(pane.label) : !pane.isVisible;
            if (!pane.label.IsEmpty()) {
                // Read before the ||, as otherwise the first value found would stop the reading
                // for all later panes.
                isThere = (store && store->ReadInt(SavedName(pane), isHidden)) || isThere;
                pane.isVisible = !isHidden;
            }
        }
    }
    WriteTo(*store);
    RecalcLayout();
    // TRUE if the list or the value of at least one pane was found.
    return isThere;
}
