#include "uilib/customize/pages/MousePage.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/base/resources/Resource.h"
#include "platform/graphics/images/Icons.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Entries.h"
#include "uilib/customize/pages/MouseManager.h"
#include "uilib/customize/pages/Questions.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNCREATE(CZavuMousePage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuMousePage, CPropertyPage)
ON_NOTIFY(LVN_ITEMCHANGED, IDC_ZAVU_VIEWS, OnViewChanged)
ON_BN_CLICKED(IDC_ZAVU_NO_DOUBLE_CLICK, OnNoDblClickClicked)
ON_BN_CLICKED(IDC_ZAVU_ASSOCIATE, OnAssociateClicked)
ON_LBN_SELCHANGE(IDC_ZAVU_VIEW_COMMANDS, OnCommandChanged)
END_MESSAGE_MAP()

CZavuMousePage::CZavuMousePage() : CPropertyPage(IDD_ZAVU_MOUSE_PAGE) {}

void CZavuMousePage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_VIEWS, m_wndViews);
    DDX_Control(exchange, IDC_ZAVU_VIEW_COMMANDS, m_wndCommands);
    DDX_Control(exchange, IDC_ZAVU_PAGE_DESCRIPTION, m_wndDescription);
    DDX_Text(exchange, IDC_ZAVU_PAGE_DESCRIPTION, m_strDescription);
}

BOOL CZavuMousePage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    CStringList names;
    g_pMouseManager->ListViewNames(names);
    m_images.Create(GlobalData().cxSmallIcon, GlobalData().cySmallIcon, ILC_COLOR32 | ILC_MASK,
                    static_cast<int>(names.GetCount()), 1);
    m_wndViews.InsertColumn(0, u"");
    int widest = 0;
    // They come in the order of their names.
    for (POSITION position = names.GetHeadPosition(); position;) {
        widest = std::max(widest, AddView(names.GetNext(position)));
    }
    if (m_images.GetImageCount() > 0) {
        // From now on all rows keep room for an icon, whether they have one or not.
        m_wndViews.SetImageList(&m_images, LVSIL_SMALL);
        widest += GlobalData().cxSmallIcon;
    }
    constexpr int kMargins = 10;
    CRect client;
    m_wndViews.GetClientRect(&client);
    m_wndViews.SetColumnWidth(0, std::max(client.Width() - 1, widest + GlobalData().Scale(kMargins)));
    ListCommands();
    m_wndViews.SetItemState(0, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
    m_wndViews.EnsureVisible(0, FALSE);
    return TRUE;
}

void CZavuMousePage::ListCommands() {
    if (const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet())) {
        sheet->FillCommandsListBox(m_wndCommands);
    }
}

void CZavuMousePage::ListAgain() {
    if (m_hWnd && !FillAgain(m_wndCommands, [this] { ListCommands(); })) {
        Describe(0);
    }
}

/// Answers the width of the name.
int CZavuMousePage::AddView(const CString& name) {
    const int view = g_pMouseManager->FindViewId(name);
    int image = -1;
    if (const UINT icon = g_pMouseManager->GetViewIcon(view)) {
        if (const HICON loaded = ::LoadIcon(AfxGetResourceHandle(), MAKEINTRESOURCE(icon))) {
            image = m_images.Add(loaded);
        }
    }
    const int row = m_wndViews.InsertItem(m_wndViews.GetItemCount(), name, image);
    m_wndViews.SetItemData(row, static_cast<DWORD_PTR>(view));
    return m_wndViews.GetStringWidth(name);
}

void CZavuMousePage::OnViewChanged(NMHDR* header, LRESULT* result) {
    *result = 0;
    const int row = m_wndViews.GetNextItem(-1, LVNI_SELECTED);
    if (reinterpret_cast<const NMLISTVIEW*>(header)->uChanged != LVIF_STATE || row < 0) {
        return;
    }
    m_nSelectedView = static_cast<int>(m_wndViews.GetItemData(row));
    const UINT command = g_pMouseManager->GetDblClickCommand(m_nSelectedView);
    CheckDlgButton(IDC_ZAVU_ASSOCIATE, command != 0);
    CheckDlgButton(IDC_ZAVU_NO_DOUBLE_CLICK, command == 0);
    EnableCommandsList(command != 0);
    if (command != 0) {
        SelectCommand(command);
    }
}

void CZavuMousePage::OnNoDblClickClicked() {
    g_pMouseManager->SetDblClickCommand(m_nSelectedView, 0);
    EnableCommandsList(FALSE);
}

void CZavuMousePage::OnAssociateClicked() {
    EnableCommandsList(TRUE);
    if (m_nSelectedView == -1) {
        BeepSimply();
    } else if (m_wndCommands.GetCurSel() < 0) {
        g_pMouseManager->SetDblClickCommand(m_nSelectedView, 0);
    }
}

void CZavuMousePage::OnCommandChanged() {
    if (m_nSelectedView == -1) {
        BeepSimply();
        return;
    }
    const auto command = static_cast<UINT>(m_wndCommands.GetItemData(m_wndCommands.GetCurSel()));
    g_pMouseManager->SetDblClickCommand(m_nSelectedView, command);
    Describe(command);
}

void CZavuMousePage::Describe(UINT command) {
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    m_strDescription = sheet ? sheet->GetCommandDescription(command) : CString();
    UpdateData(FALSE);
}

void CZavuMousePage::EnableCommandsList(BOOL enable) {
    m_wndCommands.EnableWindow(enable);
    m_wndDescription.EnableWindow(enable);
    if (!enable) {
        m_wndCommands.SetCurSel(-1);
        Describe(0);
    }
}

BOOL CZavuMousePage::SelectCommand(UINT command) {
    Describe(command);
    return SelectEntry(m_wndCommands, command);
}
