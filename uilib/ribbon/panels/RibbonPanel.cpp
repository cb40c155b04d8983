#include "uilib/ribbon/panels/RibbonPanel.h"

#include "platform/base/objects/Archive.h"
#include "platform/base/text/Ampersands.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"

IMPLEMENT_DYNCREATE(CZavuRibbonPanel, CZavuBaseAccessibleObject)

namespace {

/// The buttons of collapsed panels have commands of their own, which go down from -10. Seven of them mean something
/// else to the ribbon.
UINT NextCollapsedButtonId() {
    constexpr int kFirst = -10;
    constexpr int kFirstTaken = -102;
    constexpr int kLastTaken = -108;
    static int next = kFirst;
    if (next <= kFirstTaken && next >= kLastTaken) {
        next = kLastTaken - 1;
    }
    return static_cast<UINT>(next--);
}

}  // namespace

CZavuRibbonPanel::CZavuRibbonPanel(LPCTSTR name, HICON icon, BOOL autoDestroyIcon) {
    CommonInit(name, icon, autoDestroyIcon);
}

CZavuRibbonPanel::CZavuRibbonPanel(CZavuRibbonPaletteButton* gallery) : pPaletteButton(gallery) {
    CommonInit(nullptr, nullptr, TRUE);
}

CZavuRibbonPanel::~CZavuRibbonPanel() {
    ClosePopup();
}

void CZavuRibbonPanel::OnGone() {
    ClosePopup();
    windows::Life::Leave(collapsedButton);
    windows::Life::Leave(launchButton);
    windows::Life::LeaveAll(arElements);
}

void CZavuRibbonPanel::ClosePopup() {
    if (CZavuBaseRibbonElement* const open = GetDroppedDown()) {
        open->ClosePopupMenu();
    }
}

void CZavuRibbonPanel::CommonInit(LPCTSTR name, HICON icon, BOOL autoDestroyIcon) {
    nHorzMargin = GlobalData().Scale(nHorzMargin);
    nVertMargin = GlobalData().Scale(nVertMargin);
    SetName(name, icon, autoDestroyIcon);
    collapsedButton.SetID(NextCollapsedButtonId());
}

void CZavuRibbonPanel::SetName(LPCTSTR name, HICON icon, BOOL autoDestroyIcon) {
    strName = name;
    if (const int lineEnd = strName.Find(u'\n'); lineEnd >= 0) {
        collapsedButton.SetKeys(strName.Mid(lineEnd + 1));
        strName = strName.Left(lineEnd);
    }
    collapsedButton.hIcon = CZavuSharedIcon(icon, autoDestroyIcon);
    collapsedButton.SetText(AsLabel(strName));
    RequestLayout();
}

void CZavuRibbonPanel::SetParentCategory(CZavuRibbonCategory* category) {
    pParentCategory = category;
    AttachElements();
}

CZavuRibbonHosts CZavuRibbonPanel::GetHosts() const {
    return {pParentMenuBar ? pParentMenuBar->GetRibbonBar() : nullptr, pParentCategory, pParentMenuBar};
}

void CZavuRibbonPanel::AttachElements() {
    const CZavuRibbonHosts hosts = GetHosts();
    collapsedButton.Attach(hosts);
    launchButton.Attach(hosts);
    launchButton.pParentPanel = this;
    for (const auto& element : arElements) {
        element->Attach(hosts);
    }
}

// ---- elements ----

void CZavuRibbonPanel::Add(std::unique_ptr<CZavuBaseRibbonElement> element) {
    Insert(std::move(element));
}

void CZavuRibbonPanel::AddSeparator() {
    InsertSeparator(GetCount());
}

BOOL CZavuRibbonPanel::Insert(std::unique_ptr<CZavuBaseRibbonElement> element, int index) {
    const int place = index == -1 ? GetCount() : index;
    if (!element || place < 0 || place > GetCount()) {
        return FALSE;
    }
    element->Attach(GetHosts());
    element->bPanelOption = bPanelOption;
    // One row of small buttons can stand in a column; two are rows of a toolbar.
    const auto isRow = [](const auto& other) { return !other->IsColumnAlignable(); };
    if (isRow(element) && std::ranges::any_of(arElements, isRow)) {
        bColumnsAllowed = FALSE;
    }
    arElements.insert(arElements.begin() + place, std::move(element));
    RequestLayout();
    return TRUE;
}

BOOL CZavuRibbonPanel::InsertSeparator(int index) {
    return index >= 0 && Insert(std::make_unique<CZavuRibbonSeparator>(), index);
}

void CZavuRibbonPanel::RemoveAll() {
    arElements.clear();
    bColumnsAllowed = TRUE;
    RequestLayout();
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetElement(int index) const {
    return index >= 0 && index < GetCount() ? arElements[index].get() : nullptr;
}

int CZavuRibbonPanel::GetIndex(const CZavuBaseRibbonElement* element) const {
    const auto found = std::ranges::find(arElements, element, [](const auto& own) { return own.get(); });
    return found == arElements.end() ? -1 : static_cast<int>(found - arElements.begin());
}

void CZavuRibbonPanel::EnableLaunchButton(UINT id, int image, LPCTSTR keys) {
    launchButton.SetID(id);
    launchButton.nSmallImageIndex = image;
    launchButton.SetKeys(keys);
    RequestLayout();
}

void CZavuRibbonPanel::CopyFrom(const CZavuRibbonPanel& source) {
    strName = source.strName;
    nKey = source.nKey;
    pParentCategory = source.pParentCategory;
    nHorzMargin = source.nHorzMargin;
    nVertMargin = source.nVertMargin;
    bCaptionShown = source.bCaptionShown;
    bColumnsAllowed = source.bColumnsAllowed;
    nMaxRows = source.nMaxRows;
    bNeverCollapse = source.bNeverCollapse;
    bAlwaysCollapsed = source.bAlwaysCollapsed;
    arWidths = source.arWidths;
    mapTrialWidths = source.mapTrialWidths;
    for (const auto& element : source.arElements) {
        if (auto copy = element->Clone()) {
            copy->SetOriginal(element.get());
            arElements.push_back(std::move(copy));
        }
    }
    launchButton.CopyFrom(source.launchButton);
    launchButton.SetOriginal(const_cast<CZavuRibbonLaunchButton*>(&source.launchButton));
}

// ---- what it is ----

BOOL CZavuRibbonPanel::IsNonCollapsible() {
    const auto isPlain = [](const auto& element) { return element->IsPlainCommandItem(); };
    bNeverCollapse = bNeverCollapse && std::ranges::all_of(arElements, isPlain);
    return bNeverCollapse;
}

BOOL CZavuRibbonPanel::IsMainButtonTabStyle() const {
    return pParentCategory && pParentCategory->IsMainButtonTabStyle();
}

CString CZavuRibbonPanel::GetDisplayName() const {
    const CZavuRibbonBar* const bar = pParentCategory ? pParentCategory->pParentRibbonBar : nullptr;
    CString name;
    return bar && bar->customizeState.GetPanelName(this, name) ? name : strName;
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetPopupOwner() const {
    const CZavuPopupMenu* const popup = pParentMenuBar ? pParentMenuBar->GetPopup() : nullptr;
    return popup ? dynamic_cast<CZavuBaseRibbonElement*>(popup->pParentRibbonElement) : nullptr;
}

// ---- told by the category ----

void CZavuRibbonPanel::OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) {
    // A handler may remove any of them.
    for (CZavuBaseRibbonElement* const element : PointersTo(arElements)) {
        if (!element->m_life.IsGone()) {
            element->OnUpdateCmdUI(cmdUI, target, disableIfNoHandler);
        }
    }
    launchButton.OnUpdateCmdUI(cmdUI, target, disableIfNoHandler);
}

BOOL CZavuRibbonPanel::NotifyControlCommand(UINT code, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    return std::ranges::any_of(
        arElements, [&](const auto& element) { return element->OnReservedQuery(code, wParam, lParam, result) != 0; });
}

void CZavuRibbonPanel::OnAfterChangeRect(CDC* dc) {
    const auto place = [dc](CZavuBaseRibbonElement& element) {
        element.OnShow(!element.rect.IsRectEmpty());
        element.OnAfterChangeRect(dc);
    };
    for (const auto& element : arElements) {
        place(*element);
    }
    place(collapsedButton);
    launchButton.OnAfterChangeRect(dc);
}

void CZavuRibbonPanel::OnShow(BOOL show) {
    for (auto* const element : PointersTo(arElements)) {
        element->OnShow(show && !element->rect.IsRectEmpty());
    }
}

void CZavuRibbonPanel::OnRTLChanged(BOOL rightToLeft) {
    for (auto* const element : PointersTo(arElements)) {
        element->OnRTLChanged(rightToLeft);
    }
    collapsedButton.OnRTLChanged(rightToLeft);
    launchButton.OnRTLChanged(rightToLeft);
}

void CZavuRibbonPanel::RedrawElement(CZavuBaseRibbonElement* element) {
    CWnd* const window = GetParentWnd();
    if (!element->rect.IsRectEmpty() && window && window->GetSafeHwnd()) {
        window->InvalidateRect(&element->rect, TRUE);
        window->UpdateWindow();
    }
}
