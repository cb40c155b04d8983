// The controls by which the user chooses a property sheet's pages.

#include "platform/app/controls/TabCtrl.h"
#include "platform/base/text/Ampersands.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/ScopedValue.h"

CString CZavuPropertySheet::GetPageCaption(int index) const {
    if (!m_hWnd) {
        return GetPage(index)->Title();
    }
    WCHAR text[256] = {};
    TCITEM item{};
    item.mask = TCIF_TEXT;
    item.pszText = text;
    item.cchTextMax = static_cast<int>(std::size(text));
    GetTabControl()->GetItem(index, &item);
    return text;
}

CWnd* CZavuPropertySheet::GetNavigationControl() {
    for (CWnd* const control : std::initializer_list<CWnd*>{m_pOutlookBar.get(), &m_wndTree, &m_wndList, &m_wndTab}) {
        if (control && control->m_hWnd) {
            return control;
        }
    }
    return nullptr;
}

// ---- making and filling ----

CWnd* CZavuPropertySheet::CreateNavigationControls() {
    if (IsWizard()) {
        return nullptr;
    }
    CWnd* control = nullptr;
    if (m_nLook == LookOutlookBar) {
        control = CreateOutlookBar();
    } else if (m_nLook == LookTree) {
        control = CreateTree();
    } else if (m_nLook == LookList) {
        control = CreateList();
    } else if (HasTabWnd()) {
        control = CreateTabWnd();
    } else if (m_PageImages.GetSafeHandle()) {
        GetTabControl()->SetImageList(&m_PageImages);
    }
    if (control) {
        control->ModifyStyle(0, WS_GROUP);  // arrows stay among the buttons before it
    }
    for (int index = 0; index < GetPageCount(); ++index) {
        AddPageToNavigation(index);
    }
    return control;
}

CWnd* CZavuPropertySheet::CreateTree() {
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_TABSTOP | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT |
                             TVS_SHOWSELALWAYS | TVS_TRACKSELECT;
    m_wndTree.m_bLookStyle = IsVisualManagerStyle();
    if (!m_wndTree.Create(kStyle, CRect(), this, kTreeId)) {
        return nullptr;
    }
    m_wndTree.SetIndent(static_cast<UINT>(GetTreeIndent()));
    if (!IsVisualManagerStyle()) {
        m_wndTree.ModifyStyleEx(0, WS_EX_CLIENTEDGE, SWP_FRAMECHANGED);
    }
    if (m_PageImages.GetSafeHandle()) {
        m_wndTree.SetImageList(&m_PageImages, TVSIL_NORMAL);
        m_wndTree.SetImageList(&m_PageImages, TVSIL_STATE);
    }
    for (const auto& category : m_Categories) {
        AddCategoryToTree(category.get());
    }
    return &m_wndTree;
}

CWnd* CZavuPropertySheet::CreateList() {
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_TABSTOP | LBS_NOINTEGRALHEIGHT | LBS_HASSTRINGS |
                             LBS_OWNERDRAWFIXED | LBS_NOTIFY;
    m_wndList.m_bLookStyle = TRUE;
    m_wndList.m_bTallRows = TRUE;
    m_wndList.m_bBackstage = m_bBackstage;
    if (!m_wndList.Create(kStyle, CRect(), this, kListId)) {
        return nullptr;
    }
    if (!IsChildSheet()) {
        m_wndList.ModifyStyleEx(0, WS_EX_CLIENTEDGE, SWP_FRAMECHANGED);
    }
    if (m_PageImages.GetSafeHandle()) {
        m_wndList.SetImageList(m_PageImages.GetSafeHandle());
    }
    return &m_wndList;
}

int CZavuPropertySheet::GetTabStyle() const {
    return m_nLook == LookLabelTabs     ? CZavuTabWnd::StyleLabelOnly
           : m_nLook == LookSlantedTabs ? CZavuTabWnd::StyleSlantOverlap
           : m_bScrolledTabs            ? CZavuTabWnd::Style3DScrolled
                                        : CZavuTabWnd::Style3D;
}

CWnd* CZavuPropertySheet::CreateTabWnd() {
    m_wndTab.RemoveAllTabs();
    if (!m_wndTab.Create(GetTabStyle(), CRect(), this, kTabWndId, CZavuTabWnd::LocationTop)) {
        return nullptr;
    }
    m_wndTab.InheritVisualManagerStyle(this);
    m_wndTab.SetWindowPos(&wndBottom, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    if (m_PageImages.GetSafeHandle()) {
        m_wndTab.SetImageList(m_PageImages.GetSafeHandle());
    }
    return &m_wndTab;
}

void CZavuPropertySheet::AddPageToNavigation(int index) {
    const CString caption = GetPageCaption(index);
    const int image = m_PageImages.GetSafeHandle() ? index : -1;
    if (GetTabControl()->GetImageList()) {
        TCITEM item{};
        item.mask = TCIF_IMAGE;
        item.iImage = image;
        GetTabControl()->SetItem(index, &item);
    }
    AddOutlookButton(index, caption);

    CPropertyPage* const page = GetPage(index);
    if (m_wndTree.m_hWnd) {
        auto* const own = dynamic_cast<CZavuPropertyPage*>(page);
        const HTREEITEM item = m_TreeItems[page] =
            InsertTreeItem(WithoutMnemonics(caption), own ? own->m_pCategory : nullptr, page);
        if (own) {
            own->m_hTreeItem = item;
        }
    }
    if (m_wndList.m_hWnd) {
        for (const auto& [before, text] : m_ListCaptions) {
            if (before == index) {
                m_wndList.AddGroupCaption(text);
            }
        }
        const int row = m_wndList.AddString(WithoutMnemonics(caption));
        m_wndList.SetItemDataPtr(row, page);
        m_wndList.SetItemImage(row, image);
    }
    if (m_wndTab.m_hWnd) {
        m_wndTab.AddPage(page, caption, image);
    }
}

void CZavuPropertySheet::OnPageRemoved(const CPropertyPage* page, int index) {
    OnRemoveTreePage(page);
    RemoveOutlookButton(index);
    if (GetListRowOfPage(page) >= 0) {
        m_wndList.DeleteString(static_cast<UINT>(GetListRowOfPage(page)));
    }
    if (m_wndTab.m_hWnd && m_wndTab.RemoveTab(m_wndTab.GetTabOfPage(page), FALSE)) {
        m_wndTab.RecalcLayout();
    }
    if (m_hWnd) {
        ShowInNavigation(GetActivePage());
    }
}

// ---- following the active page ----

void CZavuPropertySheet::ShowInNavigation(CPropertyPage* page) {
    if (!page) {
        return;
    }
    if (m_wndTree.m_hWnd) {
        SelectInTree(*page);
    }
    if (m_wndList.m_hWnd) {
        m_wndList.SetCurSel(GetListRowOfPage(page));
    }
    if (m_wndTab.m_hWnd) {
        m_wndTab.ShowActivePage(page);
    }
    if (m_pOutlookPane || m_wndList.m_hWnd) {
        PostMessage(kMarkPageMessage);
    }
}

LRESULT CZavuPropertySheet::OnMarkPage(WPARAM, LPARAM) {
    MarkOutlookButton();
    if (m_wndList.m_hWnd) {
        m_wndList.Invalidate();
    }
    return 0;
}

bool CZavuPropertySheet::IsOnEmptyNavigation(const MSG& message) {
    const CPoint point(message.lParam);
    return (message.hwnd == m_wndTree.m_hWnd && !m_wndTree.HitTest(point)) ||
           (message.hwnd == m_wndList.m_hWnd && m_wndList.HitTest(point) < 0) ||
           (message.hwnd == m_wndTab.m_hWnd && m_wndTab.GetTabFromPoint(point) < 0) ||
           (m_pOutlookPane && message.hwnd == m_pOutlookPane->m_hWnd && !IsOnOutlookButton(point));
}

// ---- the list ----

int CZavuPropertySheet::GetListRowOfPage(const CPropertyPage* page) const {
    for (int row = 0; page && m_wndList.m_hWnd && row < m_wndList.GetCount(); ++row) {
        if (m_wndList.GetItemDataPtr(row) == page) {
            return row;
        }
    }
    return -1;
}

void CZavuPropertySheet::OnSelectListPage() {
    const int row = m_wndList.GetCurSel();
    if (row >= 0 && !m_wndList.IsCaptionItem(row)) {
        OnUserChoosesPage(GetPageIndex(static_cast<CPropertyPage*>(m_wndList.GetItemDataPtr(row))));
    }
}

// ---- the tree ----

CZavuPropSheetCategory* CZavuPropertySheet::AddTreeCategory(LPCTSTR name, int image, int expandedImage,
                                                            CZavuPropSheetCategory* parent) {
    auto& siblings = parent ? parent->m_SubCategories : m_Categories;
    CZavuPropSheetCategory* const category = siblings
                                                 .emplace_back(std::make_unique<CZavuPropSheetCategory>(
                                                     name, image, expandedImage < 0 ? image : expandedImage, parent))
                                                 .get();
    if (m_wndTree.m_hWnd) {
        AddCategoryToTree(category);
    }
    return category;
}

void CZavuPropertySheet::AddPageToTree(CZavuPropSheetCategory* category, CZavuPropertyPage* page, int image,
                                       int selectedImage) {
    page->m_pCategory = category;
    page->m_nImage = image;
    page->m_nSelectedImage = selectedImage < 0 ? image : selectedImage;
    if (category) {
        category->m_Pages.push_back(page);
    }
    AddPage(page);
}

HTREEITEM CZavuPropertySheet::InsertTreeItem(const CString& text, const CZavuPropSheetCategory* parent, CObject* data) {
    return m_wndTree.InsertItem(TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE | TVIF_PARAM, text, I_IMAGECALLBACK,
                                I_IMAGECALLBACK, 0, 0, reinterpret_cast<LPARAM>(data),
                                parent ? parent->m_hTreeItem : TVI_ROOT, TVI_LAST);
}

CObject* CZavuPropertySheet::GetTreeObject(HTREEITEM item) const {
    return item ? reinterpret_cast<CObject*>(m_wndTree.GetItemData(item)) : nullptr;
}

void CZavuPropertySheet::AddCategoryToTree(CZavuPropSheetCategory* category) {
    category->m_hTreeItem = InsertTreeItem(category->m_strName, category->m_pParent, category);
    category->m_hLastSelected = nullptr;
    for (const auto& below : category->m_SubCategories) {
        AddCategoryToTree(below.get());
    }
}

BOOL CZavuPropertySheet::OnRemoveTreePage(const CPropertyPage* page) {
    const auto entry = m_TreeItems.extract(page);
    const HTREEITEM item = entry ? entry.mapped() : nullptr;
    const CZavuScopedValue selecting(m_bTreeSelecting, true);
    bool wasThere = item && m_wndTree.DeleteItem(item);
    for (const auto& category : m_Categories) {
        wasThere = category->RemovePage(page, item) || wasThere;
    }
    return wasThere;
}

void CZavuPropertySheet::SelectInTree(const CPropertyPage& page) {
    const auto entry = m_TreeItems.find(&page);
    if (entry == m_TreeItems.end()) {
        return;
    }
    const HTREEITEM item = entry->second;
    const auto* const own = dynamic_cast<const CZavuPropertyPage*>(&page);
    const bool followsUser = std::exchange(m_bTreeSelecting, true);
    bool isCategorySelected = false;
    HTREEITEM below = item;
    for (CZavuPropSheetCategory* category = own ? own->m_pCategory : nullptr; category;
         category = category->m_pParent) {
        category->m_hLastSelected = std::exchange(below, category->m_hTreeItem);
        isCategorySelected = isCategorySelected || m_wndTree.GetSelectedItem() == category->m_hTreeItem;
        m_wndTree.Expand(category->m_hTreeItem, TVE_EXPAND);
    }
    // A category that the user has chosen keeps the selection, or the keys could never get above it.
    if (!isCategorySelected || !(followsUser || GetFocus() == &m_wndTree)) {
        m_wndTree.SelectItem(item);
    }
    m_wndTree.EnsureVisible(item);
    m_wndTree.Invalidate();
    m_bTreeSelecting = followsUser;
}

/// The one that was last open below it, else its first; null when it has none.
CPropertyPage* CZavuPropertySheet::FindPageToOpen(CZavuPropSheetCategory* category) const {
    CObject* const last = GetTreeObject(category->m_hLastSelected);
    if (auto* const page = dynamic_cast<CPropertyPage*>(last)) {
        return page;
    }
    auto* below = dynamic_cast<CZavuPropSheetCategory*>(last);
    if (!below && !category->m_SubCategories.empty()) {
        below = category->m_SubCategories.front().get();
    }
    CPropertyPage* const page = below ? FindPageToOpen(below) : nullptr;
    return page || category->m_Pages.empty() ? page : category->m_Pages.front();
}

void CZavuPropertySheet::OnSelectTreeItem(NMHDR*, LRESULT* result) {
    *result = 0;
    if (m_bTreeSelecting || !m_bLayoutReady) {
        return;
    }
    CObject* const chosen = GetTreeObject(m_wndTree.GetSelectedItem());
    auto* const category = dynamic_cast<CZavuPropSheetCategory*>(chosen);
    const CPropertyPage* const page = category ? FindPageToOpen(category) : dynamic_cast<CPropertyPage*>(chosen);
    if (!page) {
        return;
    }
    const CZavuWeakPtr alive(this);
    m_bTreeSelecting = true;
    OnUserChoosesPage(GetPageIndex(page));
    if (alive) {
        m_bTreeSelecting = false;
    }
}

void CZavuPropertySheet::OnGetTreeImages(NMHDR* header, LRESULT* result) {
    *result = 0;
    TVITEM& item = reinterpret_cast<NMTVDISPINFO*>(header)->item;
    item.iImage = -1;
    CObject* const object = GetTreeObject(item.hItem);
    if (const auto* const page = dynamic_cast<CZavuPropertyPage*>(object)) {
        item.iImage = page == GetActivePage() ? page->m_nSelectedImage : page->m_nImage;
    } else if (const auto* const category = dynamic_cast<CZavuPropSheetCategory*>(object)) {
        const bool isExpanded = (m_wndTree.GetItemState(item.hItem, TVIS_EXPANDED) & TVIS_EXPANDED) != 0;
        item.iImage = isExpanded ? category->m_nExpandedImage : category->m_nImage;
    }
    item.iSelectedImage = item.iImage;
}
