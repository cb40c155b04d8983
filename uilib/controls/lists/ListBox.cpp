#include "uilib/controls/lists/ListBox.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/controls/lists/ListMetrics.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/TextMargins.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuListBox, CListBox)

BEGIN_MESSAGE_MAP(CZavuListBox, CListBox)
ON_WM_CREATE()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(LB_SETTABSTOPS, OnSetTabStops)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROBACKSTAGEMMODE, OnSetBackstageMode)
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_TIMER()
ON_WM_KEYDOWN()
ON_WM_CHAR()
ON_CONTROL_REFLECT_EX(LBN_SELCHANGE, OnSelectionChanged)
ON_MESSAGE(WM_MOUSEWHEEL, OnScroll)
ON_MESSAGE(WM_HSCROLL, OnScroll)
ON_MESSAGE(WM_VSCROLL, OnScroll)
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_WM_NCPAINT()
END_MESSAGE_MAP()

// ---- making ----

int CZavuListBox::OnCreate(LPCREATESTRUCT create) {
    if (CListBox::OnCreate(create) == -1) {
        return -1;
    }
    ModifyStyle(0, LBS_HASSTRINGS | (HasStyle(LBS_OWNERDRAWVARIABLE) ? 0 : LBS_OWNERDRAWFIXED));
    FitRowsToFont();
    return 0;
}

void CZavuListBox::PreSubclassWindow() {
    CListBox::PreSubclassWindow();
    ModifyStyle(0, LBS_HASSTRINGS);
    // A dialog has given its font before.
    UseFont(reinterpret_cast<HFONT>(SendMessage(WM_GETFONT)));
}

LRESULT CZavuListBox::OnSetFont(WPARAM font, LPARAM) {
    UseFont(reinterpret_cast<HFONT>(font));
    return Default();
}

void CZavuListBox::UseFont(HFONT font) {
    m_hFont = font;
    m_nTextHeight = -1;
    if (font) {
        CClientDC dc(this);
        const HGDIOBJ former = ::SelectObject(dc, font);
        TEXTMETRIC metrics{};
        dc.GetTextMetrics(&metrics);
        ::SelectObject(dc, former);
        m_nTextHeight = metrics.tmHeight + TextMarginsOf(metrics.tmHeight);
    }
    FitRowsToFont();
}

LRESULT CZavuListBox::OnSetTabStops(WPARAM count, LPARAM stops) {
    const auto* const first = reinterpret_cast<const int*>(stops);
    const bool areGiven = static_cast<int>(count) > 0 && first;
    m_tabStops = areGiven ? std::vector(first, first + static_cast<int>(count)) : std::vector{kDefaultTabStop};
    return DefWindowProc(LB_SETTABSTOPS, m_tabStops.size(), reinterpret_cast<LPARAM>(m_tabStops.data()));
}

LRESULT CZavuListBox::OnSetBackstageMode(WPARAM, LPARAM) {
    m_bBackstage = TRUE;
    return 0;
}

// ---- heights ----

void CZavuListBox::FitRowsToFont() {
    if (HasStyle(LBS_OWNERDRAWFIXED | LBS_HASSTRINGS)) {
        SetItemHeight(0, static_cast<UINT>(CalcItemHeight()));
    }
}

int CZavuListBox::TextHeight() const {
    return m_nTextHeight == -1 ? GlobalData().nTextHeightHorz : m_nTextHeight;
}

int CZavuListBox::CalcItemHeight() {
    const int margin = lists::RowMargin();
    const int check =
        m_bShowChecks ? CZavuVisualManager::GetInstance()->GetCheckRadioDefaultSize().cy + GlobalData().Scale(4) : 0;
    const int image = m_sizeImage.cy > 0 ? m_sizeImage.cy + margin : 0;
    int text = (TextHeight() + margin) * (m_nDescriptionLines + 1);
    if (m_bTallRows) {
        text = TextHeight() * 9 / 5;
    } else if (m_nDescriptionLines == 0 || m_bAddingCaption) {
        text = TextHeight() + margin +
               (m_hWnd && HasStyle(LBS_OWNERDRAWFIXED | LBS_HASSTRINGS) ? 0 : GlobalData().Scale(2));
    }
    return std::max({check, image, text});
}

void CZavuListBox::MeasureItem(LPMEASUREITEMSTRUCT item) {
    const auto index = static_cast<int>(item->itemID);
    int height = CalcItemHeight();
    // While a row is inserted, its number still leads to the record of the row that was there.
    if (HasStyle(LBS_OWNERDRAWVARIABLE) && (m_bInserting ? m_bAddingCaption : IsCaptionItem(index))) {
        height = GlobalData().ScaleRounded(10) + (GetTextLen(index) > 0 ? height : 0);
    }
    item->itemHeight = static_cast<UINT>(height);
}

// ---- rows ----

LRESULT CZavuListBox::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == LB_ADDSTRING || message == LB_INSERTSTRING) {
        const CZavuScopedValue inserting(m_bInserting, true);
        const LRESULT index = CListBox::DefWindowProc(message, wParam, lParam);
        if (index >= 0 && index < std::ssize(m_rows)) {
            m_rows.insert(m_rows.begin() + index, nullptr);
        }
        return index;
    }
    // A caption is no more chosen by two clicks than by one.
    if (message == WM_LBUTTONDBLCLK && m_nCaptions > 0 && !HasStyle(LBS_NOSEL) && HitTest(CPoint(lParam)) < 0) {
        return 0;
    }
    if (message != LB_DELETESTRING && message != LB_RESETCONTENT && message != WM_DESTROY) {
        return CListBox::DefWindowProc(message, wParam, lParam);
    }
    const CZavuWeakPtr alive(this);
    const LRESULT result = CListBox::DefWindowProc(message, wParam, lParam);
    if (!alive || result == LB_ERR) {
        return result;
    }
    m_nHotItem = m_nPressedItem = -1;
    if (message != LB_DELETESTRING) {
        m_rows.clear();
        m_nCaptions = 0;
    } else if (wParam < m_rows.size()) {
        m_nCaptions -= IsCaptionItem(static_cast<int>(wParam));
        m_rows.erase(m_rows.begin() + static_cast<std::ptrdiff_t>(wParam));
    }
    return result;
}

const ZAVU_LISTBOX_ITEM_DATA& CZavuListBox::RowOf(int index) const {
    static const ZAVU_LISTBOX_ITEM_DATA plain;
    const auto row = static_cast<std::size_t>(index);
    return row < m_rows.size() && m_rows[row] ? *m_rows[row] : plain;
}

ZAVU_LISTBOX_ITEM_DATA* CZavuListBox::RowToChange(int index) {
    if (index < 0 || index >= GetCount()) {
        return nullptr;
    }
    const auto row = static_cast<std::size_t>(index);
    m_rows.resize(std::max(m_rows.size(), row + 1));
    if (!m_rows[row]) {
        m_rows[row] = std::make_unique<ZAVU_LISTBOX_ITEM_DATA>();
    }
    return m_rows[row].get();
}

void CZavuListBox::AddGroupCaption(LPCTSTR text) {
    const CZavuScopedValue adding(m_bAddingCaption, true);
    if (ZAVU_LISTBOX_ITEM_DATA* const row = RowToChange(AddString(text ? text : u""))) {
        row->bCaption = true;
        ++m_nCaptions;
    }
}

BOOL CZavuListBox::SetImageList(HIMAGELIST list, int verticalMargin) {
    m_hImageList = nullptr;
    m_sizeImage = CSize();
    int width = 0;
    int height = 0;
    if (!::ImageList_GetIconSize(list, &width, &height)) {
        return FALSE;
    }
    m_hImageList = list;
    m_sizeImage = CSize(width, height);
    if (m_hWnd) {
        SetItemHeight(-1, static_cast<UINT>(std::max(GetItemHeight(-1), height + 2 * verticalMargin)));
    }
    return TRUE;
}

void CZavuListBox::SetItemImage(int index, int image) {
    if (ZAVU_LISTBOX_ITEM_DATA* const row = RowToChange(index)) {
        row->nImage = image;
    }
}

void CZavuListBox::SetRowDescription(int index, LPCTSTR description) {
    if (ZAVU_LISTBOX_ITEM_DATA* const row = RowToChange(index)) {
        row->strDescription = description;
        InvalidateRow(index);
    }
}

LPCTSTR CZavuListBox::GetRowDescription(int index) const {
    const auto row = static_cast<std::size_t>(index);
    return row < m_rows.size() && m_rows[row] ? m_rows[row]->strDescription.GetString() : nullptr;
}

void CZavuListBox::ShowPins(BOOL enable) {
    m_bPinArea = enable;
    if (m_hWnd) {
        RedrawAll();
    }
}

void CZavuListBox::SetItemPinned(int index, BOOL pinned, BOOL redraw) {
    if (ZAVU_LISTBOX_ITEM_DATA* const row = RowToChange(index)) {
        row->bPinned = pinned;
        RedrawRow(redraw ? index : -1);
    }
}

void CZavuListBox::ResetPins() {
    for (const auto& row : m_rows) {
        if (row) {
            row->bPinned = false;
        }
    }
}

void CZavuListBox::EnableItem(int index, BOOL enable, BOOL redraw) {
    if (ZAVU_LISTBOX_ITEM_DATA* const row = RowToChange(index)) {
        row->bEnabled = enable;
        RedrawRow(redraw ? index : -1);
    }
}

void CZavuListBox::InvalidateRow(int index) {
    if (CRect rect; GetItemRect(index, &rect) != LB_ERR) {
        InvalidateRect(&rect);
    }
}

void CZavuListBox::RedrawRow(int index) {
    if (CRect rect; GetItemRect(index, &rect) != LB_ERR) {
        RedrawWindow(&rect, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}

void CZavuListBox::NotifyParent(int code) const {
    ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), code), reinterpret_cast<LPARAM>(m_hWnd));
}

// ---- mouse ----

int CZavuListBox::HitTest(CPoint point, BOOL* onPin, BOOL* onCheck) const {
    CRect rect;
    int index = HasStyle(LBS_NOSEL) ? -1 : GetTopIndex();
    while (GetItemRect(index, &rect) != LB_ERR && rect.bottom <= point.y) {
        ++index;
    }
    const bool isHit = index >= 0 && index < GetCount() && rect.PtInRect(point) && !IsCaptionItem(index);
    const bool isLive = isHit && IsItemEnabled(index);
    if (onPin) {
        *onPin = isLive && m_bPinArea && point.x > rect.right - lists::PinAreaWidth();
    }
    if (onCheck) {
        *onCheck = isLive && m_bShowChecks && point.x < rect.left + rect.Height();
    }
    return isHit ? index : -1;
}

void CZavuListBox::OnMouseMove(UINT, CPoint point) {
    const CZavuWeakPtr alive(this);
    Default();
    if (!alive || HasStyle(LBS_NOSEL)) {
        return;
    }
    LeaveCaption();
    BOOL onPin = FALSE;
    BOOL onCheck = FALSE;
    const int index = HitTest(point, &onPin, &onCheck);
    if (!std::exchange(m_bTracking, true)) {
        TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, m_hWnd, 0};
        ::TrackMouseEvent(&request);
    }
    if (index == m_nHotItem && onPin == m_bHotOnPin && onCheck == m_bHotOnCheck) {
        return;
    }
    InvalidateRow(std::exchange(m_nHotItem, index));
    m_bHotOnPin = onPin;
    m_bHotOnCheck = onCheck;
    InvalidateRow(index);
    UpdateWindow();
}

void CZavuListBox::OnMouseLeave() {
    m_bTracking = false;
    m_bHotOnPin = m_bHotOnCheck = FALSE;
    RedrawRow(std::exchange(m_nHotItem, -1));
}

void CZavuListBox::OnLButtonDown(UINT, CPoint point) {
    const int index = HitTest(point);
    if (index < 0 && m_nCaptions > 0 && !HasStyle(LBS_NOSEL)) {
        return;
    }
    const CZavuWeakPtr alive(this);
    m_nSelectionBefore = index;
    m_bMovingForward = true;
    Default();
    if (alive) {
        m_nPressedItem = controls::HasPressMoved(*this) ? -1 : index;
    }
}

void CZavuListBox::OnLButtonUp(UINT, CPoint point) {
    const CZavuWeakPtr alive(this);
    Default();
    if (!alive) {
        return;
    }
    LeaveCaption();
    const int pressed = std::exchange(m_nPressedItem, -1);
    BOOL onPin = FALSE;
    if (pressed < 0 || HitTest(point, &onPin) != pressed) {
        return;
    }
    if (onPin) {
        OnClickPin(pressed);
    } else {
        OnClickItem(pressed);
    }
}

void CZavuListBox::OnClickPin(int index) {
    if (CWnd* const owner = GetOwner()) {
        owner->SendMessage(ROVA_ON_CLICK_LISTBOX_PIN, static_cast<WPARAM>(GetDlgCtrlID()), index);
    }
}

void CZavuListBox::OnCancelMode() {
    Default();
    m_nPressedItem = -1;
}

/// A drag beyond the edge goes on by the system's timer.
void CZavuListBox::OnTimer(UINT_PTR) {
    const CZavuWeakPtr alive(this);
    Default();
    if (alive) {
        LeaveCaption();
    }
}

LRESULT CZavuListBox::OnScroll(WPARAM, LPARAM) {
    const CZavuWeakPtr alive(this);
    const LRESULT result = Default();
    if (alive) {
        RedrawAll();
    }
    return result;
}

// ---- keyboard and selection ----

BOOL CZavuListBox::PreTranslateMessage(MSG* message) {
    const bool isReturn = message->message == WM_KEYDOWN && message->wParam == VK_RETURN && GetFocus() == this;
    const CZavuWeakPtr alive(this);
    return (isReturn && OnReturnKey()) || !alive || CListBox::PreTranslateMessage(message);
}

void CZavuListBox::OnKeyDown(UINT key, UINT, UINT) {
    key = InReadingDirection(*this, key);
    MoveSelection(key == VK_NEXT || key == VK_HOME || key == VK_DOWN || key == VK_RIGHT);
}

void CZavuListBox::OnChar(UINT, UINT, UINT) {
    MoveSelection(true);
}

void CZavuListBox::MoveSelection(bool isForward) {
    const CZavuWeakPtr alive(this);
    m_nSelectionBefore = GetCurSel();
    m_bMovingForward = isForward;
    Default();
    if (alive && LeaveCaption()) {
        RedrawAll();
    }
}

bool CZavuListBox::LeaveCaption() {
    const int caption = GetCurSel();
    if (!IsCaptionItem(caption) || HasStyle(LBS_NOSEL)) {
        return false;
    }
    int next = caption;
    while (IsCaptionItem(next)) {
        next += m_bMovingForward ? 1 : -1;
    }
    next = next >= 0 && next < GetCount() ? next : m_nSelectionBefore;
    if (!IsMultipleSelection()) {
        SetCurSel(next);
    } else if (next >= 0) {
        if (GetSel(caption) > 0) {
            SetSel(caption, FALSE);
            SetSel(next);
        }
        SetCaretIndex(next);
    }
    return true;
}

/// The parent hears of the row that is selected in the end, never of a caption.
BOOL CZavuListBox::OnSelectionChanged() {
    const bool isBack = LeaveCaption() && GetCurSel() == m_nSelectionBefore && m_nPressedItem < 0;
    RedrawAll();
    return isBack;
}

// ---- screen readers ----

LRESULT CZavuListBox::OnGetObject(WPARAM, LPARAM object) {
    return object == OBJID_CLIENT ? AnswerWithItems(m_hWnd) : Default();
}

controls::AccessibleItem CZavuListBox::DescribeItem(int item) {
    controls::AccessibleItem told;
    if (item == kSelf) {
        return told;
    }
    GetText(item, told.name);
    GetItemRect(item, &told.place);
    CRect client;
    GetClientRect(&client);
    told.state = (client & told.place).IsRectEmpty() ? STATE_SYSTEM_OFFSCREEN : 0;
    if (IsCaptionItem(item)) {
        told.role = told.name.IsEmpty() ? ROLE_SYSTEM_SEPARATOR : ROLE_SYSTEM_STATICTEXT;
        return told;
    }
    told.role = m_bShowChecks ? ROLE_SYSTEM_CHECKBUTTON : ROLE_SYSTEM_LISTITEM;
    told.value = RowOf(item).strDescription;
    told.action = HasStyle(LBS_NOSEL) ? u"" : m_bShowChecks ? u"Toggle" : u"Select";
    told.state |= STATE_SYSTEM_SELECTABLE | STATE_SYSTEM_FOCUSABLE | (GetSel(item) > 0 ? STATE_SYSTEM_SELECTED : 0) |
                  (item == GetCaretIndex() && GetFocus() == this ? STATE_SYSTEM_FOCUSED : 0) |
                  (GetCheck(item) == 1 ? STATE_SYSTEM_CHECKED : 0) | (GetCheck(item) == 2 ? STATE_SYSTEM_MIXED : 0) |
                  (IsItemEnabled(item) ? 0 : STATE_SYSTEM_UNAVAILABLE);
    return told;
}

void CZavuListBox::FocusItem(int item) {
    if (item == kSelf || IsCaptionItem(item) || HasStyle(LBS_NOSEL)) {
        return;
    }
    if (IsMultipleSelection()) {
        SetSel(-1, FALSE);
        SetSel(item);
    } else {
        SetCurSel(item);
    }
    if (HasStyle(LBS_NOTIFY)) {
        NotifyParent(LBN_SELCHANGE);
    }
}

void CZavuListBox::ActOnItem(int item) {
    const CZavuWeakPtr alive(this);
    FocusItem(item);
    if (alive && item != kSelf && GetSel(item) > 0) {
        OnClickItem(item);
    }
}
