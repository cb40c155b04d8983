#include "uilib/controls/lists/EditListBase.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/common/TypeAhead.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/lists/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/KeyHelper.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuEditListBase, CStatic)

BEGIN_MESSAGE_MAP(CZavuEditListBase, CStatic)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_WM_ENABLE()
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(WM_GETFONT, OnGetFont)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetLookStyle)
ON_WM_NCHITTEST()
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
END_MESSAGE_MAP()

namespace {

enum Command { kNew = -11, kDelete = -12, kUp = -13, kDown = -14 };

constexpr struct {
    UINT flag;
    Command command;
    UINT image;
    UINT plainImage;  ///< for high contrast
    UINT tooltip;
    WORD key;
    BYTE modifiers;
    LPCTSTR text;
} kStandardButtons[] = {
    {CZavuEditListBase::kButtonNew, kNew, IDB_ZAVU_NEW, IDB_ZAVU_NEW_PLAIN, IDS_ZAVU_NEW, VK_INSERT, 0, u"New"},
    {CZavuEditListBase::kButtonDelete, kDelete, IDB_ZAVU_DELETE, IDB_ZAVU_DELETE_PLAIN, IDS_ZAVU_DELETE, VK_DELETE, 0,
     u"Delete"},
    {CZavuEditListBase::kButtonUp, kUp, IDB_ZAVU_UP, IDB_ZAVU_UP_PLAIN, IDS_ZAVU_MOVE_UP, VK_UP, FALT, u"Up"},
    {CZavuEditListBase::kButtonDown, kDown, IDB_ZAVU_DOWN, IDB_ZAVU_DOWN_PLAIN, IDS_ZAVU_MOVE_DOWN, VK_DOWN, FALT,
     u"Down"}};

constexpr UINT kFirstButtonId = 2;

}  // namespace

CZavuEditListBase::CZavuEditListBase() = default;
CZavuEditListBase::~CZavuEditListBase() = default;

// ---- making ----

int CZavuEditListBase::OnCreate(LPCREATESTRUCT create) {
    if (CStatic::OnCreate(create) == -1) {
        return -1;
    }
    Init();
    return 0;
}

void CZavuEditListBase::PreSubclassWindow() {
    CStatic::PreSubclassWindow();
    Init();
}

void CZavuEditListBase::Init() {
    ModifyStyle(0, SS_USERITEM | WS_CLIPCHILDREN);
    CreateList();
    AdjustLayout();
}

void CZavuEditListBase::OnDestroy() {
    m_buttons.clear();
    m_standardButtons = 0;
    CStatic::OnDestroy();
}

BOOL CZavuEditListBase::CreateStandardButtons(UINT buttons) {
    if (!m_hWnd) {
        return FALSE;
    }
    const CZavuLocalResource resources;
    for (const auto& button : kStandardButtons) {
        if (buttons & button.flag) {
            CString tooltip;
            tooltip.LoadString(button.tooltip);
            AddCaptionButton(GlobalData().HasHighColorImages() ? button.image : button.plainImage, tooltip, button.key,
                             button.modifiers, button.command, button.text);
        }
    }
    m_standardButtons |= buttons;
    return TRUE;
}

BOOL CZavuEditListBase::AddCaptionButton(UINT imageId, LPCTSTR tooltip, WORD key, BYTE modifiers, int command,
                                         LPCTSTR windowText) {
    auto button = std::make_unique<CZavuButton>();
    if (!m_hWnd || !button->Create(windowText, WS_CHILD | WS_VISIBLE | BS_OWNERDRAW, CRect(), this,
                                   kFirstButtonId + static_cast<UINT>(m_buttons.size()))) {
        return FALSE;
    }
    button->m_nBorderStyle = CZavuButton::BorderFlat;
    button->m_bDrawFocus = FALSE;
    button->m_bGrayDisabled = m_bGreyButtonImages || !IsWindowEnabled();
    button->EnableWindow(IsWindowEnabled());
    button->SendMessage(ROVA_ONSETCONTROLVMMODE, static_cast<WPARAM>(m_bLookStyle));
    button->SetDrawText(FALSE);
    button->SetImage(imageId);
    if (tooltip) {
        const ACCEL shortcut{static_cast<BYTE>(FVIRTKEY | modifiers), key, 0};
        CString name;
        CZavuKeyHelper(key ? &shortcut : nullptr).Format(name);
        button->SetTooltip(key ? CString(tooltip) + u" (" + name + u")" : CString(tooltip));
    }
    const CSize size = button->SizeToContent();
    m_sizeButton = m_buttons.empty() ? size : m_sizeButton;
    m_buttons.push_back({std::move(button), key, modifiers, command});
    AdjustLayout();
    return TRUE;
}

// ---- layout ----

HFONT CZavuEditListBase::CaptionFont() const {
    const auto font = m_ownFont.m_hObject
                          ? static_cast<HFONT>(m_ownFont.m_hObject)
                          : reinterpret_cast<HFONT>(::SendMessage(::GetParent(m_hWnd), WM_GETFONT, 0, 0));
    return font ? font : static_cast<HFONT>(::GetStockObject(DEFAULT_GUI_FONT));
}

void CZavuEditListBase::AdjustLayout() {
    const HWND list = GetListHwnd();
    if (!m_hWnd || !list) {
        return;
    }
    ::SendMessage(list, WM_SETFONT, reinterpret_cast<WPARAM>(CaptionFont()), FALSE);
    CClientDC dc(this);
    const HGDIOBJ former = ::SelectObject(dc, CaptionFont());
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    ::SelectObject(dc, former);

    CRect client;
    GetClientRect(&client);
    const int height = std::max<int>(m_sizeButton.cy, metrics.tmHeight * 4 / 3);
    m_rectCaption.SetRect(0, 0, client.right, height);
    int x = client.right - 1 - m_sizeButton.cx * static_cast<int>(m_buttons.size());
    for (const Button& button : m_buttons) {
        button.window->MoveWindow(std::exchange(x, x + m_sizeButton.cx), 1, m_sizeButton.cx, height - 2);
    }
    ::MoveWindow(list, 0, height, client.Width(), std::max(0, client.Height() - height), TRUE);
    AdjustColumnWidth();
    Invalidate();
}

void CZavuEditListBase::OnSize(UINT, int, int) {
    Default();
    AdjustLayout();
}

// ---- commands ----

BOOL CZavuEditListBase::OnCommand(WPARAM wParam, LPARAM lParam) {
    const auto button = std::ranges::find_if(
        m_buttons, [lParam](const Button& each) { return each.window->m_hWnd == reinterpret_cast<HWND>(lParam); });
    if (button == m_buttons.end()) {
        return CStatic::OnCommand(wParam, lParam);
    }
    const auto index = static_cast<int>(button - m_buttons.begin());
    ::SetFocus(GetListHwnd());
    OnClickButton(index);
    return TRUE;
}

void CZavuEditListBase::HandleKey(UINT key) {
    const auto held = [](int modifier, BYTE flag) { return ::GetKeyState(modifier) < 0 ? flag : 0; };
    const auto modifiers = static_cast<UINT>(held(VK_CONTROL, FCONTROL) | held(VK_MENU, FALT) | held(VK_SHIFT, FSHIFT));
    const auto button = std::ranges::find_if(
        m_buttons, [&](const Button& each) { return each.key != 0 && each.key == key && each.modifiers == modifiers; });
    if (button != m_buttons.end()) {
        OnClickButton(static_cast<int>(button - m_buttons.begin()));
    } else {
        OnKey(key, modifiers);
    }
}

void CZavuEditListBase::OnClickButton(int button) {
    if (m_standardButtons == 0 || button < 0 || button >= std::ssize(m_buttons)) {
        return;
    }
    const int command = m_buttons[static_cast<std::size_t>(button)].command;
    const int selected = GetSelItem();
    const CZavuWeakPtr alive(this);
    if (command == kNew) {
        CreateNewItem();
    } else if (command == kUp || command == kDown) {
        MoveSelectedItem(command == kUp ? -1 : 1);
    } else if (command == kDelete && selected >= 0 && OnBeforeRemoveItem(selected) && alive) {
        RemoveItem(selected);
    }
}

void CZavuEditListBase::MoveSelectedItem(int by) {
    const int from = GetSelItem();
    const int to = from + by;
    if (from < 0 || to < 0 || to >= GetCount()) {
        return;
    }
    SetRedraw(FALSE);
    const CString text = GetItemText(from);
    const DWORD_PTR data = GetItemData(from);
    RemoveItem(from);
    AddItem(text, data, to);
    SelectItem(to);
    SetRedraw(TRUE);
    ::InvalidateRect(GetListHwnd(), nullptr, TRUE);
    if (by < 0) {
        OnAfterMoveItemUp(to);
    } else {
        OnAfterMoveItemDown(to);
    }
}

UINT CZavuEditListBase::OnKey(UINT key, UINT modifiers) {
    const UINT character = ::MapVirtualKey(key, MAPVK_VK_TO_CHAR);
    const bool isEditKey = key == VK_F2 || (character == u' ' && !controls::IsBlankSought(GetListHwnd()));
    if (modifiers == 0 && GetSelItem() >= 0 && isEditKey) {
        return static_cast<UINT>(EditItem(GetSelItem()));
    }
    return character;
}

// ---- editing ----

void CZavuEditListBase::CreateNewItem() {
    const int index = AddItem(CString());
    SelectItem(index);
    m_bEditingNewItem = TRUE;
    if (!EditItem(index)) {
        m_bEditingNewItem = FALSE;
        RemoveItem(index);
    }
}

void CZavuEditListBase::EndEditing(int index, LPCTSTR text) {
    const CZavuWeakPtr alive(this);
    m_nEndedItem = index;
    OnEndEditLabel(text);
    if (alive) {
        m_nEndedItem = -1;
        EnableButtons(IsWindowEnabled());
    }
}

void CZavuEditListBase::OnEndEditLabel(LPCTSTR text) {
    const int index = m_nEndedItem >= 0 ? m_nEndedItem : GetSelItem();
    const BOOL isNew = std::exchange(m_bEditingNewItem, FALSE);
    if (index < 0) {
        return;
    }
    if (!text || !*text) {
        if (isNew) {
            RemoveItem(index);
        }
        return;
    }
    SetItemText(index, text);
    if (isNew) {
        OnAfterAddItem(index);
    } else {
        OnAfterRenameItem(index);
    }
}

// ---- state ----

void CZavuEditListBase::EnableButtons(bool enable) {
    for (const Button& button : m_buttons) {
        button.window->m_bGrayDisabled = m_bGreyButtonImages || !IsWindowEnabled();
        button.window->EnableWindow(enable);
    }
}

void CZavuEditListBase::OnEnable(BOOL enable) {
    Default();
    EnableButtons(enable);
    ::EnableWindow(GetListHwnd(), enable);
    RedrawWindow();
}

void CZavuEditListBase::OnSetFocus(CWnd*) {
    ::SetFocus(GetListHwnd());
}

/// A label lets the mouse through, to what lies under it.
LRESULT CZavuEditListBase::OnNcHitTest(CPoint) {
    return HTCLIENT;
}

LRESULT CZavuEditListBase::OnSetText(WPARAM, LPARAM text) {
    const LRESULT result = Default();
    // Screen readers name the list by it.
    ::SetWindowText(GetListHwnd(), text ? reinterpret_cast<LPCTSTR>(text) : u"");
    RedrawWindow();
    return result;
}

LRESULT CZavuEditListBase::OnSetFont(WPARAM font, LPARAM redraw) {
    const LRESULT result = Default();
    LOGFONT description{};
    const bool isFont = ::GetObject(reinterpret_cast<HFONT>(font), sizeof description, &description) != 0;
    m_ownFont.DeleteObject();
    if (isFont) {
        m_ownFont.CreateFontIndirect(&description);
    }
    AdjustLayout();
    if (redraw) {
        RedrawWindow();
    }
    return result;
}

LRESULT CZavuEditListBase::OnGetFont(WPARAM, LPARAM) {
    return reinterpret_cast<LRESULT>(m_ownFont.m_hObject);
}

LRESULT CZavuEditListBase::OnSetLookStyle(WPARAM on, LPARAM) {
    m_bLookStyle = static_cast<BOOL>(on);
    SendMessageToDescendants(ROVA_ONSETCONTROLVMMODE, on, 0, FALSE);
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    return 0;
}

// ---- picture ----

BOOL CZavuEditListBase::OnEraseBkgnd(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    dc->FillRect(&client, m_bLookStyle ? CZavuVisualManager::GetInstance()->GetDialogBackgroundBrush(GetParent())
                                       : &GlobalData().brBtnFace);
    return TRUE;
}

void CZavuEditListBase::OnPaint() {
    CPaintDC dc(this);
    OnDrawCaption(&dc);
}

LRESULT CZavuEditListBase::OnPrintClient(WPARAM dc, LPARAM parts) {
    if (!(parts & PRF_CLIENT)) {
        return Default();
    }
    OnDrawCaption(CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    return 0;
}

void CZavuEditListBase::OnDrawCaption(CDC* dc) {
    const CZavuGlobalData& colors = GlobalData();
    dc->Draw3dRect(&m_rectCaption, m_bLookStyle ? colors.clrBarShadow : colors.clrBtnShadow,
                   m_bLookStyle ? colors.clrBarHilite : colors.clrBtnHilite);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(!IsWindowEnabled() ? colors.clrGrayedText : m_bLookStyle ? colors.clrBarText : colors.clrBtnText);
    CRect place = m_rectCaption;
    for (const Button& button : m_buttons) {
        CRect taken;
        button.window->GetWindowRect(&taken);
        ScreenToClient(&taken);
        place.right = std::min(place.right, taken.left);
    }
    place.DeflateRect(colors.ScaleRounded(5), 0);
    CString text;
    GetWindowText(text);
    const HGDIOBJ former = ::SelectObject(*dc, CaptionFont());
    dc->DrawText(text, &place, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
    ::SelectObject(*dc, former);
}
