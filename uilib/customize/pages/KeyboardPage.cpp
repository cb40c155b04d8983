/*
 * Edits shortcuts by working on a vector copy of one accelerator table, that of a document
 * template or of the frame. Choices flow downwards: the target fills `m_entries`, the category
 * fills the command list, the command picks its keys out of `m_entries`, and a chosen key gives an
 * index into it. The handlers refresh what lies below them. Assigning and removing build a changed
 * copy and hand it to `Install`, which takes it over into `m_entries` once the live table handle
 * has changed.
 */
#include "uilib/customize/pages/KeyboardPage.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/base/resources/Resource.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/display/Metrics.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Entries.h"
#include "uilib/customize/pages/Questions.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/KeyHelper.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/ToolbarMessages.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/KeyboardManager.h"
#include "uilib/toolbars/commands/Templates.h"

IMPLEMENT_DYNCREATE(CZavuKeyboardPage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuKeyboardPage, CPropertyPage)
ON_CBN_SELCHANGE(IDC_ZAVU_CATEGORY, OnCategoryChanged)
ON_LBN_SELCHANGE(IDC_ZAVU_KEY_COMMANDS, OnCommandChanged)
ON_LBN_SELCHANGE(IDC_ZAVU_CURRENT_KEYS, OnCurrentKeyChanged)
ON_CBN_SELCHANGE(IDC_ZAVU_KEY_TARGET, OnTargetChanged)
ON_EN_UPDATE(IDC_ZAVU_NEW_KEY, OnShortcutKeyUpdate)
ON_BN_CLICKED(IDC_ZAVU_KEY_ASSIGN, OnAssignClicked)
ON_BN_CLICKED(IDC_ZAVU_KEY_REMOVE, OnRemoveClicked)
ON_BN_CLICKED(IDC_ZAVU_KEY_RESET_ALL, OnResetAllClicked)
END_MESSAGE_MAP()

namespace {

// The command and the FNOINVERT bit take no part. An entry with FVIRTKEY | FNOINVERT | FCONTROL
// (0x0B) and a typed key with FVIRTKEY | FCONTROL (0x09) both mask to 0x09 and count as the same
// key.
bool IsSameKey(const ACCEL& left, const ACCEL& right) {
    constexpr int kCompared = FVIRTKEY | FSHIFT | FCONTROL | FALT;
    return left.key == right.key && (left.fVirt & kCompared) == (right.fVirt & kCompared);
}

auto FindKey(std::vector<ACCEL>& entries, const ACCEL& key) {
    return std::ranges::find_if(entries, [&key](const ACCEL& entry) { return IsSameKey(entry, key); });
}

}  // namespace

CZavuKeyboardPage::CZavuKeyboardPage(CFrameWnd* frame, BOOL autoFromMenus)
    : CPropertyPage(IDD_ZAVU_KEYBOARD_PAGE), m_pFrame(frame), m_bAutoFromMenus(autoFromMenus) {}

void CZavuKeyboardPage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_KEY_OWNER_LABEL, m_wndOwnerLabel);
    DDX_Control(exchange, IDC_ZAVU_NEW_KEY, m_wndNewKey);
    DDX_Control(exchange, IDC_ZAVU_KEY_TARGET, m_wndTargets);
    DDX_Control(exchange, IDC_ZAVU_KEY_ICON, m_wndIcon);
    DDX_Control(exchange, IDC_ZAVU_KEY_REMOVE, m_btnRemove);
    DDX_Control(exchange, IDC_ZAVU_CURRENT_KEYS, m_wndCurrentKeys);
    DDX_Control(exchange, IDC_ZAVU_KEY_COMMANDS, m_wndCommands);
    DDX_Control(exchange, IDC_ZAVU_CATEGORY, m_wndCategories);
    DDX_Control(exchange, IDC_ZAVU_KEY_ASSIGN, m_btnAssign);
    DDX_Text(exchange, IDC_ZAVU_PAGE_DESCRIPTION, m_strDescription);
    DDX_Text(exchange, IDC_ZAVU_KEY_OWNER, m_strOwner);
}

BOOL CZavuKeyboardPage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    if (auto* const sheet = dynamic_cast<CZavuToolbarCustomize*>(GetParentSheet())) {
        sheet->FillCategoryCombo(m_wndCategories, FALSE);
        m_wndCategories.SetCurSel(0);
    }
    // The entries have to be read before a category is listed, since choosing its first command
    // looks up that command's keys in `m_entries`. OnTargetChanged meets a list without commands
    // and just clears the details.
    ListTargets();
    OnTargetChanged();
    OnCategoryChanged();
    return TRUE;
}

void CZavuKeyboardPage::ListAgain() {
    // Before the page has its window there is nothing to refill. The refill itself selects the
    // first command, so the details are derived again from the selection that stands afterwards.
    if (m_hWnd && FillAgain(m_wndCommands, [this] { OnCategoryChanged(); })) {
        OnCommandChanged();
    }
}

// ---- whose shortcuts ----

void CZavuKeyboardPage::ListTargets() {
    std::vector<UINT> listed;
    for (CMultiDocTemplate* const documents :
         m_bAutoFromMenus ? GetMultiDocTemplates() : std::vector<CMultiDocTemplate*>()) {
        if (HasShortcuts(documents, nullptr) && std::ranges::find(listed, documents->m_nIDResource) == listed.end()) {
            listed.push_back(documents->m_nIDResource);
            CString name;
            documents->GetDocString(name, CDocTemplate::fileNewName);
            m_wndTargets.SetItemDataPtr(m_wndTargets.AddString(name), documents);
        }
    }
    int chosen = 0;
    // The frame's line carries 0 and reads back as a null template, which GetTable takes to mean
    // the frame. Without that line the first template is chosen; in an empty box selecting 0
    // fails, and OnTargetChanged then sees -1.
    if (HasShortcuts(nullptr, GetFrame())) {
        chosen = m_wndTargets.AddString(LibraryString(IDS_ZAVU_DEFAULT_KEYS));
        m_wndTargets.SetItemData(chosen, 0);
    }
    m_wndTargets.SetCurSel(chosen);
}

CFrameWnd* CZavuKeyboardPage::GetFrame() const {
    return dynamic_cast<CFrameWnd*>(m_pFrame.Get());
}

HACCEL CZavuKeyboardPage::GetTable() const {
    const CFrameWnd* const frame = GetFrame();
    return m_pTarget ? m_pTarget->m_hAccelTable : frame ? frame->m_hAccelTable : nullptr;
}

void CZavuKeyboardPage::ReadTable() {
    const HACCEL table = GetTable();
    m_entries.resize(static_cast<std::size_t>(::CopyAcceleratorTable(table, nullptr, 0)));
    ::CopyAcceleratorTable(table, m_entries.data(), static_cast<int>(m_entries.size()));
}

void CZavuKeyboardPage::OnTargetChanged() {
    m_pTarget = nullptr;
    m_entries.clear();
    const int target = m_wndTargets.GetCurSel();
    if (target < 0) {
        m_wndIcon.SetIcon(nullptr);
        return;
    }
    m_pTarget = static_cast<CMultiDocTemplate*>(m_wndTargets.GetItemDataPtr(target));
    HICON icon = nullptr;
    if (m_pTarget) {
        icon = ::LoadIcon(AfxGetResourceHandle(), MAKEINTRESOURCE(m_pTarget->m_nIDResource));
    } else if (m_pFrame) {
        icon = reinterpret_cast<HICON>(::GetClassLongPtr(m_pFrame->m_hWnd, GCLP_HICON));
    }
    m_wndIcon.SetIcon(icon ? icon : ::LoadIcon(nullptr, IDI_APPLICATION));
    ReadTable();
    OnCommandChanged();
}

// ---- commands and their keys ----

void CZavuKeyboardPage::OnCategoryChanged() {
    UpdateData(TRUE);
    const int category = m_wndCategories.GetCurSel();
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    if (category < 0 || !sheet) {
        return;
    }
    m_wndCommands.ResetContent();
    m_wndCurrentKeys.ResetContent();
    CClientDC dc(&m_wndCommands);
    const CFont* const font = m_wndCommands.GetFont();
    const CZavuSelected selected(&dc, font ? font->m_hObject : nullptr);
    int widest = 0;
    if (const auto* const buttons = static_cast<const CZavuButtonList*>(m_wndCategories.GetItemDataPtr(category))) {
        for (const auto& button : *buttons) {
            if (IsRealCommand(button->nCommandId)) {
                const CString name = sheet->GetNameInList(*button, *buttons);
                m_wndCommands.SetItemDataPtr(m_wndCommands.AddString(name), button.get());
                widest = std::max<int>(widest, dc.GetTextExtent(name).cx);
            }
        }
    }
    // A list box does not work out its horizontal range from its lines. With a widest name of 180
    // pixels and a scroll bar arrow of 17 the range becomes 197.
    m_wndCommands.SetHorizontalExtent(widest + ::GetSystemMetrics(SM_CXHSCROLL));
    m_wndNewKey.EnableWindow(FALSE);
    // Selecting by code sends no LBN_SELCHANGE, hence the direct call that follows.
    m_wndCommands.SetCurSel(0);
    OnCommandChanged();
}

void CZavuKeyboardPage::OnCommandChanged() {
    m_strDescription.Empty();
    m_wndCurrentKeys.ResetContent();
    // The emptied list has no selection, so this sets `m_nSelectedEntry` to -1 and disables
    // Remove. An index kept from the former command could otherwise remove another command's
    // entry.
    OnCurrentKeyChanged();
    const int command = m_wndCommands.GetCurSel();
    m_pSelectedCommand =
        command < 0 ? nullptr : static_cast<const CZavuToolbarButton*>(m_wndCommands.GetItemDataPtr(command));
    if (m_pSelectedCommand) {
        if (const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet())) {
            m_strDescription = sheet->GetCommandDescription(m_pSelectedCommand->nCommandId);
        }
        // The reference matters: AddKeyEntry derives the index from the entry's address inside
        // `m_entries`, which a copy would not have.
        for (const ACCEL& entry : m_entries) {
            if (entry.cmd == m_pSelectedCommand->nCommandId) {
                AddKeyEntry(&entry);
            }
        }
    }
    m_wndNewKey.EnableWindow(m_pSelectedCommand && m_wndTargets.GetCurSel() >= 0);
    OnShortcutKeyUpdate();  // shows the description too
}

// `entry` must point into `m_entries`: its place is the distance from the start, for instance 2
// for the third entry. The item data keep this place because the line's own position counts just
// this command's keys.
void CZavuKeyboardPage::AddKeyEntry(const ACCEL* entry) {
    CString name;
    CZavuKeyHelper(entry).Format(name);
    m_wndCurrentKeys.SetItemData(m_wndCurrentKeys.AddString(name), static_cast<DWORD_PTR>(entry - m_entries.data()));
}

void CZavuKeyboardPage::OnCurrentKeyChanged() {
    const int key = m_wndCurrentKeys.GetCurSel();
    m_nSelectedEntry = key < 0 ? -1 : static_cast<int>(m_wndCurrentKeys.GetItemData(key));
    m_btnRemove.EnableWindow(m_nSelectedEntry >= 0);
}

// ---- a new key ----

void CZavuKeyboardPage::OnShortcutKeyUpdate() {
    if (!m_wndNewKey.m_hWnd) {
        return;  // edits report their first text before the page is whole
    }
    m_strOwner.Empty();
    bool canAssign = false;
    if (m_wndNewKey.IsKeyDefined()) {
        if (const auto owner = FindKey(m_entries, m_wndNewKey.GetKey()); owner == m_entries.end()) {
            m_strOwner = LibraryString(IDS_ZAVU_UNASSIGNED);
            canAssign = true;
        } else {
            const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
            const LPCTSTR name = sheet ? sheet->GetCommandName(owner->cmd) : nullptr;
            m_strOwner = name ? name : u"????";
            // A taken key can change hands if reassigning is allowed, but not to the command that
            // has it already.
            canAssign = g_pKeyboardManager && CZavuKeyboardManager::ReassignAllowed && m_pSelectedCommand &&
                        owner->cmd != m_pSelectedCommand->nCommandId;
        }
    }
    m_btnAssign.EnableWindow(canAssign);
    m_wndOwnerLabel.ShowWindow(m_wndNewKey.IsKeyDefined() ? SW_SHOW : SW_HIDE);
    UpdateData(FALSE);
}

// Success shows in the table handle, read before and after the replacement. If it is the same,
// `m_entries` keeps its contents and goes on matching the live table.
bool CZavuKeyboardPage::Install(const Entries& entries) {
    const HACCEL former = GetTable();
    SetAcceleratorTableCopy(m_pTarget, entries.data(), static_cast<int>(entries.size()), GetFrame());
    const bool isInstalled = GetTable() != former;
    if (isInstalled) {
        m_entries = entries;
    } else {
        BeepSimply();
    }
    return isInstalled;
}

void CZavuKeyboardPage::OnAssignClicked() {
    if (!m_pSelectedCommand) {
        return;
    }
    // FindKey ignores the command, but the new or reassigned entry takes it from this key. ACCEL
    // holds 16 bits of the ID.
    m_wndNewKey.SetCommand(static_cast<WORD>(m_pSelectedCommand->nCommandId));
    ACCEL key = m_wndNewKey.GetKey();
    // The sheet can refuse the key, and as it gets a pointer it may also alter it. So the search
    // for an owner has to come after this call.
    if (auto* const sheet = dynamic_cast<CZavuToolbarCustomize*>(GetParentSheet());
        sheet && !sheet->OnAssignKey(&key)) {
        return;
    }
    Entries entries = m_entries;
    const auto owner = FindKey(entries, key);
    if (owner == entries.end()) {
        entries.push_back(key);
    } else if (CZavuKeyboardManager::ReassignAllowed) {
        // The entry changes its command in place, so the key does not occur twice: a table of 20
        // entries stays at 20, while a free key makes it 21.
        owner->cmd = key.cmd;
    } else {
        BeepSimply();
        return;
    }
    Install(entries);
    OnCommandChanged();
    m_wndNewKey.ClearKey();
    OnShortcutKeyUpdate();
    m_wndCommands.SetFocus();
}

void CZavuKeyboardPage::OnRemoveClicked() {
    if (m_nSelectedEntry < 0) {
        return;
    }
    Entries entries = m_entries;
    // The copy has the order of `m_entries`, so the index fits. Once entry 2 is gone the former
    // entry 3 becomes 2, which is why the key list must then be rebuilt with new indices.
    entries.erase(entries.begin() + m_nSelectedEntry);
    Install(entries);
    OnCommandChanged();
    m_wndCommands.SetFocus();
}

void CZavuKeyboardPage::OnResetAllClicked() {
    if (!IsConfirmed(*this, LibraryString(IDS_ZAVU_RESET_KEYS_PROMPT))) {
        return;
    }
    if (g_pKeyboardManager) {
        g_pKeyboardManager->ResetAll();
    }
    if (m_pFrame) {
        m_pFrame->SendMessage(DOVAVUDAVE_RESETKEYBAORD);
    }
    // The manager and the frame's handler may have replaced the tables, so the entries are read
    // again after both have run.
    OnTargetChanged();
}
