#include "uilib/customize/pages/ToolbarsPage.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Questions.h"
#include "uilib/customize/pages/ToolbarNameDlg.h"
#include "uilib/customize/res/resource.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/controls/DropDownToolBar.h"
#include "uilib/toolbars/res/resource.h"

namespace {

/// New bars float in the middle of the screen. A sheet that stands there would hide them with the next click.
void PutBeside(const CWnd& sheet, const CZavuToolBar& bar) {
    CZavuMiniFrameWnd* const miniFrame = bar.GetParentMiniFrame();
    if (!miniFrame) {
        return;
    }
    CRect taken;
    CRect place;
    sheet.GetWindowRect(&taken);
    miniFrame->GetWindowRect(&place);
    if ((place & taken).IsRectEmpty()) {
        return;
    }
    constexpr int kGap = 8;
    const CRect screen = CZavuGlobalUtils::GetWorkArea(taken.CenterPoint());
    const int after = taken.right + GlobalData().Scale(kGap);
    const int before = std::max<int>(taken.left - GlobalData().Scale(kGap) - place.Width(), screen.left);
    miniFrame->SetWindowPos(nullptr, after + place.Width() <= screen.right ? after : before, taken.top, 0, 0,
                            SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuToolbarsPage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuToolbarsPage, CPropertyPage)
ON_LBN_SELCHANGE(IDC_ZAVU_TOOLBAR_LIST, OnToolbarChanged)
ON_LBN_DBLCLK(IDC_ZAVU_TOOLBAR_LIST, OnToolbarDblClk)
ON_BN_CLICKED(IDC_ZAVU_TOOLBAR_RESET, OnResetClicked)
ON_BN_CLICKED(IDC_ZAVU_TOOLBAR_RESET_ALL, OnResetAllClicked)
ON_BN_CLICKED(IDC_ZAVU_TOOLBAR_NEW, OnNewClicked)
ON_BN_CLICKED(IDC_ZAVU_TOOLBAR_RENAME, OnRenameClicked)
ON_BN_CLICKED(IDC_ZAVU_TOOLBAR_DELETE, OnDeleteClicked)
ON_BN_CLICKED(IDC_ZAVU_TEXT_LABELS, OnTextLabelsClicked)
END_MESSAGE_MAP()

CZavuToolbarsPage::CZavuToolbarsPage(CFrameWnd* frame) : CPropertyPage(IDD_ZAVU_TOOLBARS_PAGE), m_pFrame(frame) {}

void CZavuToolbarsPage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_TEXT_LABELS, m_btnTextLabels);
    DDX_Control(exchange, IDC_ZAVU_TOOLBAR_RENAME, m_btnRename);
    DDX_Control(exchange, IDC_ZAVU_TOOLBAR_NEW, m_btnNew);
    DDX_Control(exchange, IDC_ZAVU_TOOLBAR_DELETE, m_btnDelete);
    DDX_Control(exchange, IDC_ZAVU_TOOLBAR_RESET, m_btnReset);
    DDX_Control(exchange, IDC_ZAVU_TOOLBAR_LIST, m_wndToolbars);
    DDX_Check(exchange, IDC_ZAVU_TEXT_LABELS, m_bTextLabels);
}

BOOL CZavuToolbarsPage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    if (!m_bUserToolbarsAllowed) {
        m_btnNew.EnableWindow(FALSE);
        for (CButton* const button : {&m_btnNew, &m_btnDelete, &m_btnRename}) {
            button->ShowWindow(SW_HIDE);
        }
    }
    ListToolBars();
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    if (!sheet || !(sheet->GetFlags() & CZavuToolbarCustomize::kTextLabels)) {
        m_btnTextLabels.ShowWindow(SW_HIDE);
    }
    if (m_wndToolbars.GetCount() > 0) {
        m_wndToolbars.SetCurSel(0);
        OnToolbarChanged();
    }
    return TRUE;
}

// ---- the list ----

void CZavuToolbarsPage::ListToolBars() {
    const CFrameWnd* const top = m_pFrame ? m_pFrame->GetTopLevelFrame() : nullptr;
    for (const CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
        if (CWnd::FromHandlePermanent(bar->m_hWnd) && !dynamic_cast<const CZavuDropDownToolBar*>(bar) &&
            bar->GetTopLevelFrame() == top && bar->IsShownInToolbarsList()) {
            CString name;
            bar->GetWindowText(name);
            AddToolBar(*bar, name.IsEmpty() ? LibraryString(IDS_ZAVU_UNTITLED_TOOLBAR) : name);
        }
    }
}

int CZavuToolbarsPage::AddToolBar(const CZavuToolBar& bar, const CString& name) {
    const int index = m_wndToolbars.AddString(name);
    m_wndToolbars.SetItemData(index, reinterpret_cast<DWORD_PTR>(&bar));
    m_wndToolbars.SetCheck(index, (bar.GetStyle() & WS_VISIBLE) != 0);
    m_wndToolbars.SetItemCheckable(index, bar.CanBeClosed());
    return index;
}

CZavuToolBar* CZavuToolbarsPage::GetToolBar(int index) const {
    return index < 0 ? nullptr : reinterpret_cast<CZavuToolBar*>(m_wndToolbars.GetItemData(index));
}

int CZavuToolbarsPage::FindToolBar(const CZavuToolBar* bar) const {
    const int count = m_wndToolbars.m_hWnd ? m_wndToolbars.GetCount() : 0;
    for (int index = 0; index < count; ++index) {
        if (GetToolBar(index) == bar) {
            return index;
        }
    }
    return -1;
}

void CZavuToolbarsPage::SetToolBarCheck(const CZavuToolBar* bar, BOOL visible) {
    if (const int index = FindToolBar(bar); index >= 0) {
        m_wndToolbars.SetCheck(index, visible);
    }
}

void CZavuToolbarsPage::RemoveToolBar(const CZavuToolBar* bar) {
    const int index = FindToolBar(bar);
    if (index < 0) {
        return;
    }
    m_wndToolbars.DeleteString(static_cast<UINT>(index));
    if (bar == m_pSelectedToolbar) {
        m_wndToolbars.SetCurSel(m_wndToolbars.GetCount() > 0 ? 0 : -1);
        OnToolbarChanged();
    }
}

void CZavuToolbarsPage::Show(int index) {
    m_wndToolbars.SetCurSel(index);
    m_wndToolbars.SetTopIndex(index);
    OnToolbarChanged();
}

void CZavuToolbarsPage::OnToolbarChanged() {
    m_pSelectedToolbar = GetToolBar(m_wndToolbars.GetCurSel());
    const CZavuToolBar* const bar = m_pSelectedToolbar;
    m_btnReset.EnableWindow(bar && bar->CanBeRestored());
    m_btnDelete.EnableWindow(bar && bar->IsUserDefined());
    m_btnRename.EnableWindow(bar && bar->IsUserDefined());
    m_btnTextLabels.EnableWindow(bar && bar->AllowShowTextLabels());
    if (bar) {
        m_bTextLabels = bar->bTextLabels;
        UpdateData(FALSE);
    }
}

// ---- showing and hiding ----

BOOL CZavuToolbarsPage::OnCommand(WPARAM wParam, LPARAM lParam) {
    if (HIWORD(wParam) == CLBN_CHKCHANGE && LOWORD(wParam) == IDC_ZAVU_TOOLBAR_LIST) {
        OnCheckChanged();
    }
    return CPropertyPage::OnCommand(wParam, lParam);
}

void CZavuToolbarsPage::OnCheckChanged() {
    const int index = m_wndToolbars.GetCurSel();
    CZavuToolBar* const bar = GetToolBar(index);
    if (!bar) {
        return;
    }
    const BOOL isChecked = m_wndToolbars.GetCheck(index) != BST_UNCHECKED;
    if (bar->CanBeClosed()) {
        bar->ShowControlBar(isChecked, FALSE, TRUE);
    } else if (!isChecked) {
        if (!bar->IsHiddenUntilAlt()) {
            m_wndToolbars.SetCheck(index, BST_CHECKED);
        }
        BeepSimply();
    }
}

// The list reports the changed check right after this.
void CZavuToolbarsPage::OnToolbarDblClk() {
    const int index = m_wndToolbars.GetCurSel();
    const CZavuToolBar* const bar = GetToolBar(index);
    if (!bar) {
        return;
    }
    if (bar->CanBeClosed()) {
        m_wndToolbars.SetCheck(index, m_wndToolbars.GetCheck(index) == BST_UNCHECKED ? BST_CHECKED : BST_UNCHECKED);
    } else {
        BeepSimply();
    }
    OnToolbarChanged();
}

void CZavuToolbarsPage::OnTextLabelsClicked() {
    UpdateData(TRUE);
    if (m_pSelectedToolbar) {
        m_pSelectedToolbar->EnableTextLabels(m_bTextLabels);
    }
}

// ---- resetting ----

void CZavuToolbarsPage::OnResetClicked() {
    if (CZavuToolBar* const bar = m_pSelectedToolbar) {
        CString name;
        bar->GetWindowText(name);
        if (IsConfirmedFor(*this, IDS_ZAVU_RESET_TOOLBAR_PROMPT, name) && bar == m_pSelectedToolbar) {
            bar->RestoreOriginalState();
        }
    }
}

void CZavuToolbarsPage::OnResetAllClicked() {
    if (!IsConfirmed(*this, LibraryString(IDS_ZAVU_RESET_ALL_TOOLBARS_PROMPT))) {
        return;
    }
    GetCommandManager()->ClearAllImages();
    for (const auto& [command, image] : CZavuToolBar::defaultImages) {
        GetCommandManager()->SetCommandImage(command, image, FALSE);
    }
    CZavuToolBar::ForEachToolbar([this](CZavuToolBar& bar) {
        if (FindToolBar(&bar) >= 0 && bar.CanBeRestored()) {
            bar.RestoreOriginalState();
        }
    });
}

// ---- the user's own toolbars, which the frame makes and deletes ----

void CZavuToolbarsPage::OnNewClicked() {
    CToolbarNameDlg dialog(this);
    if (dialog.DoModal() != IDOK) {
        return;
    }
    if (!m_pFrame) {
        ::MessageBeep(MB_ICONASTERISK);
        return;
    }
    const LRESULT made =
        m_pFrame->SendMessage(DOVAVUDAVE_CREATE, 0, reinterpret_cast<LPARAM>(dialog.m_strName.GetString()));
    if (const auto* const bar = reinterpret_cast<const CZavuToolBar*>(made)) {
        PutBeside(*GetParentSheet(), *bar);
        const int index = AddToolBar(*bar, dialog.m_strName);
        m_wndToolbars.SetCheck(index, BST_CHECKED);
        Show(index);
    }
}

void CZavuToolbarsPage::OnRenameClicked() {
    CZavuToolBar* const bar = m_pSelectedToolbar;
    CToolbarNameDlg dialog(this);
    if (bar) {
        bar->GetWindowText(dialog.m_strName);
    }
    if (!bar || dialog.DoModal() != IDOK || bar != m_pSelectedToolbar) {
        return;
    }
    bar->SetWindowText(dialog.m_strName);
    if (CZavuMiniFrameWnd* const miniFrame = bar->IsFloating() ? bar->GetParentMiniFrame() : nullptr) {
        miniFrame->SetWindowText(dialog.m_strName);
        miniFrame->RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE);
    }
    m_wndToolbars.DeleteString(static_cast<UINT>(FindToolBar(bar)));
    Show(AddToolBar(*bar, dialog.m_strName));
}

void CZavuToolbarsPage::OnDeleteClicked() {
    CZavuToolBar* const bar = m_pSelectedToolbar;
    if (!m_pFrame || !bar) {
        ::MessageBeep(MB_ICONASTERISK);
        return;
    }
    CString name;
    bar->GetWindowText(name);
    if (!IsConfirmedFor(*this, IDS_ZAVU_DELETE_TOOLBAR_PROMPT, name) || bar != m_pSelectedToolbar) {
        return;
    }
    if (m_pFrame->SendMessage(DOVAVUDAVE_DELETE, 0, reinterpret_cast<LPARAM>(bar)) == 0) {
        ::MessageBeep(MB_ICONASTERISK);
        return;
    }
    // Its window took it off the list, unless the frame has kept that.
    RemoveToolBar(bar);
}
