#include "uilib/tabs/panes/outlook/OutlookBarPane.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/base/objects/Archive.h"
#include "platform/windows/input/HeldKeys.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookButton.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_SERIAL(CZavuOutlookBarPane, CZavuToolBar, 1)

BEGIN_MESSAGE_MAP(CZavuOutlookBarPane, CZavuToolBar)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_NCCALCSIZE()
ON_WM_SYSCOLORCHANGE()
ON_WM_TIMER()
ON_WM_LBUTTONUP()
ON_WM_MOUSEWHEEL()
ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

namespace {

constexpr COLORREF kUsualTransparentColor = RGB(255, 0, 255);
constexpr UINT kScrollPeriod = 200;
/// Between a scroll button and the page's edges.
int ScrollButtonMargin() {
    return GlobalData().Scale(5);
}

CSize ScrollButtonSize() {
    return CZavuMenuImages::Size() + CSize(GlobalData().Scale(6), GlobalData().Scale(6));
}

CSize BitmapSizeOf(HBITMAP bitmap) {
    BITMAP description{};
    ::GetObject(bitmap, sizeof description, &description);
    return {description.bmWidth, description.bmHeight};
}

}  // namespace

CZavuOutlookBarPane::CZavuOutlookBarPane() {
    bLocked = TRUE;
    bDisableIfNoHandler = FALSE;
    m_OwnImages.SetTransparentColor(kUsualTransparentColor);
    m_SharedImages.SetTransparentColor(kUsualTransparentColor);
    for (CZavuButton* button : {&m_btnUp, &m_btnDown}) {
        button->m_bDrawFocus = FALSE;
        button->m_bVisualManagerStyle = TRUE;
    }
}

CZavuOutlookBarPane::~CZavuOutlookBarPane() {
    DestroyOwnWindow();
}

BOOL CZavuOutlookBarPane::Create(CWnd* parent, DWORD style, UINT id, DWORD controlBarStyle) {
    if (!CZavuToolBar::Create(parent, style | WS_CLIPCHILDREN, id)) {
        return FALSE;
    }
    SetControlBarStyle(controlBarStyle);
    return TRUE;
}

int CZavuOutlookBarPane::OnCreate(LPCREATESTRUCT create) {
    if (CZavuToolBar::OnCreate(create) == -1) {
        return -1;
    }
    EnableVerticalPan(m_hWnd);
    SetBarStyle(GetBarStyle() & ~(CBRS_GRIPPER | CBRS_BORDER_ANY));
    SetBorders(0, 0, 0, 0);
    SetWindowPos(&wndBottom, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    for (CZavuButton* button : {&m_btnUp, &m_btnDown}) {
        button->Create(u"", WS_CHILD, CRect(CPoint(), ScrollButtonSize()), this, kNoBarId);
    }
    m_btnUp.SetStdImage(CZavuMenuImages::kLargeArrowUp);
    m_btnDown.SetStdImage(CZavuMenuImages::kLargeArrowDown);
    return 0;
}

// ---- buttons ----

CZavuToolBarImages& CZavuOutlookBarPane::GetImagesFor(CSize size) {
    if (!GetImages().IsValid()) {
        GetImages().SetImageSize(size);
    }
    return GetImages();
}

BOOL CZavuOutlookBarPane::AddButton(HICON icon, LPCTSTR label, UINT command, int position, BOOL alpha) {
    return InternalAddButton(icon ? GetImagesFor(IconSizeOf(icon)).AddIcon(icon, alpha) : -1, label, command, position);
}

int CZavuOutlookBarPane::AddBitmapImage(HBITMAP bitmap) {
    return GetImagesFor(BitmapSizeOf(bitmap)).AddImage(bitmap);
}

BOOL CZavuOutlookBarPane::InternalAddButton(int image, LPCTSTR label, UINT command, int position) {
    auto button = std::make_unique<CZavuOutlookButton>();
    button->nCommandId = command;
    button->strText = label;
    button->SetImage(image);
    button->bTextBelow = bTextLabels;
    if (InsertButton(std::move(button), position) < 0) {
        return FALSE;
    }
    RecalcLayout();
    return TRUE;
}

void CZavuOutlookBarPane::RemoveAllButtons() {
    CZavuToolBar::RemoveAllButtons();
    ScrollToTop();
}

void CZavuOutlookBarPane::EnableLocalImages(BOOL enable) {
    if (buttons.empty()) {
        m_bLocalImages = enable;
    }
}

// ---- layout ----

CSize CZavuOutlookBarPane::CalcFixedLayout(BOOL, BOOL) {
    CRect client;
    GetClientRect(&client);
    return client.Size();
}

void CZavuOutlookBarPane::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* sizes) {
    CRect margins;
    CalcInsideRect(margins, FALSE);
    RECT& client = sizes->rgrc[0];
    client = {client.left + margins.left, client.top + margins.top, client.right + margins.right,
              client.bottom + margins.bottom};
}

void CZavuOutlookBarPane::AdjustLocations() {
    if (!m_btnDown.m_hWnd) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    CClientDC dc(this);
    const CZavuSavedDC saved(&dc);
    dc.SelectObject(&GlobalData().fontRegular);
    const CSize image = GetImages().IsValid() ? GetImages().GetImageSize() : CSize();
    CSize usual(client.Width() - 2, image.cy);
    if (IsButtonExtraSizeAvailable()) {
        usual += CZavuVisualManager::GetInstance()->GetButtonExtraBorder();
    }

    int y = client.top + m_nButtonSpacing - m_nScrollOffset;
    for (const auto& button : buttons) {
        button->bTextBelow = bTextLabels;
        if (auto* const own = dynamic_cast<CZavuOutlookButton*>(button.get())) {
            own->m_sizeImage = image;
        }
        CSize size = button->OnCalculateSize(&dc, usual, FALSE);
        size.cx = std::min<int>(size.cx, client.Width() - 1);
        button->SetRect({CPoint(client.left + (client.Width() - 1 - size.cx) / 2, y), size});
        y += size.cy + m_nButtonSpacing;
    }
    m_nBelow = buttons.empty() ? 0 : std::max<int>(y - client.bottom, 0);

    PlaceScrollButton(m_btnUp, m_nFirstVisible >= 1, client);
    PlaceScrollButton(m_btnDown, m_nBelow > 0, client);
    OnMouseLeave();
    UpdateTooltips();
}

void CZavuOutlookBarPane::PlaceScrollButton(CZavuButton& button, bool wanted, const CRect& client) {
    const CSize room = ScrollButtonSize() + CSize(ScrollButtonMargin(), ScrollButtonMargin());
    if (!wanted || client.Width() < room.cx || client.Height() < room.cy) {
        button.ShowWindow(SW_HIDE);
        return;
    }
    const int top = &button == &m_btnUp ? client.top + ScrollButtonMargin() : client.bottom - room.cy;
    button.SetWindowPos(nullptr, client.right - room.cx, top, 0, 0, kMoveOnly | SWP_SHOWWINDOW);
    button.Invalidate();
}

void CZavuOutlookBarPane::OnSize(UINT kind, int width, int height) {
    CZavuToolBar::OnSize(kind, width, height);
    if (m_bOnlyPlaceOnSize) {
        AdjustLocations();
    } else {
        RecalcLayout();
    }
    // No room stays empty below while buttons are scrolled out above.
    for (int former = -1; m_nScrollOffset > 0 && m_nScrollOffset != former && !buttons.empty() &&
                          buttons.back()->rect.bottom < height;) {
        former = m_nScrollOffset;
        ScrollUp();
    }
}

// ---- scrolling ----

void CZavuOutlookBarPane::ScrollTo(int offset, int firstVisible) {
    m_nScrollOffset = offset;
    m_nFirstVisible = firstVisible;
    if (m_hWnd) {
        AdjustLocations();
        RedrawAll();
    }
}

BOOL CZavuOutlookBarPane::ScrollButtons(int delta, CSize& overPan) {
    const int wanted = m_nScrollOffset - delta;
    const int offset = std::clamp(wanted, 0, m_nScrollOffset + m_nBelow);
    if (offset != wanted) {
        overPan.cy = offset - wanted;
    }
    const int moved = m_nScrollOffset - offset;
    if (moved == 0) {
        return offset != wanted;
    }
    const auto cut = std::ranges::count_if(buttons, [&](const auto& button) { return button->rect.top + moved < -1; });
    ScrollTo(offset, offset > 0 ? std::min(static_cast<int>(cut), GetCount() - 1) : 0);
    return TRUE;
}

void CZavuOutlookBarPane::ScrollUp() {
    const CZavuToolbarButton* const first = GetButton(m_nFirstVisible);
    if (first && m_nFirstVisible > 1 && m_nScrollOffset > first->rect.Height()) {
        ScrollTo(m_nScrollOffset - first->rect.Height(), m_nFirstVisible - 1);
        return;
    }
    if (m_hWnd) {
        KillTimer(kScrollUpTimer);
    }
    if (m_nScrollOffset != 0 || m_nFirstVisible != 0) {
        ScrollToTop();
    }
}

void CZavuOutlookBarPane::ScrollDown() {
    if (m_nBelow > 0 && GetButton(m_nFirstVisible + 1)) {
        ScrollTo(m_nScrollOffset + GetButton(m_nFirstVisible)->rect.Height(), m_nFirstVisible + 1);
    } else if (m_hWnd) {
        KillTimer(kScrollDownTimer);
    }
}

void CZavuOutlookBarPane::ScrollByPage(void (CZavuOutlookBarPane::*step)()) {
    const CZavuToolbarButton* const first = GetButton(m_nFirstVisible);
    const int pitch = first ? first->rect.Height() + m_nButtonSpacing : 0;
    for (int steps = pitch > 0 ? std::max<int>(CalcFixedLayout(FALSE, FALSE).cy / pitch, 1) : 1; steps > 0; --steps) {
        (this->*step)();
    }
}

void CZavuOutlookBarPane::EnsureVisible(int index) {
    const CZavuToolbarButton* const button = m_hWnd ? GetButton(index) : nullptr;
    const int height = button ? CalcFixedLayout(FALSE, FALSE).cy : 0;
    if (!button || button->rect.Height() >= height) {
        return;
    }
    const bool isAbove = button->rect.top < 0;
    for (int former = -1;
         m_nScrollOffset != former && (isAbove ? button->rect.top < 0 : button->rect.bottom > height);) {
        former = m_nScrollOffset;
        isAbove ? ScrollUp() : ScrollDown();
    }
}

void CZavuOutlookBarPane::ScrollByTimer(UINT_PTR timer) {
    if (timer == kScrollUpTimer) {
        m_bPageScrolling ? ScrollPageUp() : ScrollUp();
    } else {
        m_bPageScrolling ? ScrollPageDown() : ScrollDown();
    }
}

void CZavuOutlookBarPane::OnTimer(UINT_PTR id) {
    if (id != kScrollUpTimer && id != kScrollDownTimer) {
        Default();
        return;
    }
    const CZavuButton& button = id == kScrollUpTimer ? m_btnUp : m_btnDown;
    if (button.IsPushed() && button.IsHighlighted()) {
        ScrollByTimer(id);
    }
}

BOOL CZavuOutlookBarPane::OnMouseWheel(UINT, short delta, CPoint) {
    CSize overPan;
    return ScrollButtons(GetRowHeight() * delta / WHEEL_DELTA, overPan);
}

BOOL CZavuOutlookBarPane::OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) {
    return ScrollButtons(to.y - from.y, overPan);
}

// ---- mouse and keys ----

bool CZavuOutlookBarPane::IsOverScrollButton(const CZavuButton& button, CPoint point) const {
    CRect rect;
    button.GetWindowRect(&rect);
    ScreenToClient(&rect);
    return button.IsWindowVisible() && rect.PtInRect(point);
}

BOOL CZavuOutlookBarPane::PreTranslateMessage(MSG* message) {
    HWND tab = nullptr;
    auto* const tabs = dynamic_cast<CZavuOutlookWnd*>(GetParentTabWnd(tab));
    if (tabs && tabs->IsLatePress(*message)) {
        return TRUE;
    }
    if (message->message == WM_LBUTTONUP) {
        KillTimer(kScrollUpTimer);
        KillTimer(kScrollDownTimer);
    }
    const bool isPress = message->message == WM_LBUTTONDOWN || message->message == WM_LBUTTONDBLCLK;
    if (isPress && (message->hwnd == m_btnUp.m_hWnd || message->hwnd == m_btnDown.m_hWnd)) {
        // The button is pressed first, since scrolling may hide it.
        const UINT_PTR timer = message->hwnd == m_btnUp.m_hWnd ? kScrollUpTimer : kScrollDownTimer;
        ::DispatchMessage(message);
        SetTimer(timer, kScrollPeriod, nullptr);
        ScrollByTimer(timer);
        return TRUE;
    }
    if (CZavuPopupMenu::GetActiveMenu()) {
        return CZavuToolBar::PreTranslateMessage(message);  // the keys are the menu's
    }
    const bool isOwnKey = message->message == WM_KEYDOWN && message->hwnd == m_hWnd;
    if (isOwnKey && !windows::IsSpent(*message) && TranslateKey(message->wParam)) {
        return TRUE;
    }
    return (tabs && tabs->TranslatePageKey(*message)) || CZavuToolBar::PreTranslateMessage(message);
}

void CZavuOutlookBarPane::OnContextMenu(CWnd* window, CPoint screen) {
    // The keyboard has no other way to the options.
    HWND tab = nullptr;
    auto* const tabs = dynamic_cast<CZavuOutlookWnd*>(GetParentTabWnd(tab));
    if (bCustomizeMode || screen != CPoint(-1, -1) || !tabs || !tabs->OpenOptionsMenu()) {
        CZavuToolBar::OnContextMenu(window, screen);
    }
}

BOOL CZavuOutlookBarPane::OnSetAccData(LONG child) {
    const BOOL isKnown = CZavuToolBar::OnSetAccData(child);
    if (isKnown && ::GetFocus() == m_hWnd && GetAccessibleButton(child) == GetHighlightedButton()) {
        m_AccData.state |= STATE_SYSTEM_FOCUSED;
    }
    return isKnown;
}

HRESULT CZavuOutlookBarPane::get_accFocus(VARIANT* child) {
    return ::GetFocus() == m_hWnd ? AnswerNumber(GetAccessibleChildId(iHighlighted), child)
                                  : CZavuToolBar::get_accFocus(child);
}

HRESULT CZavuOutlookBarPane::get_accName(VARIANT child, BSTR* name) {
    HWND tab = nullptr;
    const CZavuBaseTabWnd* const tabs = GetParentTabWnd(tab);
    CString label;
    return !IsNumbered(child) && tabs && tabs->GetTabLabel(tabs->GetTabFromHwnd(tab), label)
               ? AnswerName(label, name)
               : CZavuToolBar::get_accName(child, name);
}

bool CZavuOutlookBarPane::TranslateKey(WPARAM key) {
    CZavuToolbarButton* const button = GetHighlightedButton();
    if ((key == VK_RETURN || key == VK_SPACE) && button && !button->IsDisabled()) {
        if (!OnClick(button)) {
            ProcessCommand(button);
        }
        return true;
    }
    if ((key != VK_UP && key != VK_DOWN) || buttons.empty()) {
        return false;
    }
    const int next = std::clamp(iHighlighted + (key == VK_UP ? -1 : 1), 0, GetCount() - 1);
    EnsureVisible(next);
    iHighlighted = next;
    Invalidate();
    NotifyAccessibilityFocus(next);
    return true;
}

void CZavuOutlookBarPane::OnLButtonUp(UINT keys, CPoint point) {
    CZavuToolBar::OnLButtonUp(keys, point);
    OnMouseLeave();
}

// ---- painting ----

void CZavuOutlookBarPane::SetBackImage(UINT bitmapId) {
    if (bitmapId == m_nBackImageId) {
        return;
    }
    m_BackImage.Clear();
    m_BackImage.SetImageSize({0, 0});
    m_nBackImageId = bitmapId != 0 && m_BackImage.LoadFromResourceId(bitmapId) ? bitmapId : 0;
    m_bHighColorBackground = bitmapId != 0 && GlobalData().IsHighColor();
    if (m_hWnd) {
        RedrawAll();
    }
}

void CZavuOutlookBarPane::OnSysColorChange() {
    CZavuToolBar::OnSysColorChange();
    SetBackImage(std::exchange(m_nBackImageId, 0));
    Invalidate();
}

void CZavuOutlookBarPane::FillBackground(CDC* dc, const CRect& client) {
    if (m_clrBackground != CLR_NONE) {
        dc->FillSolidRect(&client, m_clrBackground);
    } else {
        CZavuVisualManager::GetInstance()->OnFillBarBackground(dc, this, client, client, FALSE);
    }
    // The picture may be transparent in places.
    const CSize tile = m_BackImage.GetImageSize();
    if (HasBackImage() && tile.cx > 0 && tile.cy > 0) {
        for (int y = client.top; y < client.bottom; y += tile.cy) {
            for (int x = client.left; x < client.right; x += tile.cx) {
                m_BackImage.Draw(dc, x, y, 0);
            }
        }
    }
}

void CZavuOutlookBarPane::DoPaint(CDC* target) {
    CRect client;
    GetClientRect(&client);
    CZavuMemDC buffer(*target, this);
    CDC* const dc = &buffer.GetDC();
    const CZavuSavedDC saved(dc);
    FillBackground(dc, client);
    OnDrawWorkArea(dc, client);

    dc->SetTextColor(GlobalData().clrBtnText);
    dc->SetBkMode(TRANSPARENT);
    dc->SelectObject(&GlobalData().fontRegular);
    CZavuToolBarImages* const images = GetImages().IsValid() ? &GetImages() : nullptr;
    const CZavuImagePass pass(images, {});
    for (int index = 0; index < GetCount(); ++index) {
        CZavuToolbarButton& button = *GetButton(index);
        const bool highlighted = !IsBeingCustomized() && index == (iPressed >= 0 ? iPressed : iHighlighted);
        if (button.rect.bottom > client.top && button.rect.top < client.bottom) {
            button.OnDraw(dc, button.rect, images, FALSE, IsBeingCustomized(), highlighted);
        }
    }
    if (iSelected >= GetCount()) {
        iSelected = -1;
    }
    if (IsBeingCustomized()) {
        DrawCustomizing(dc);
    }
}

void CZavuOutlookBarPane::DrawCustomizing(CDC* dc) {
    const CZavuToolbarButton* const selected = GetButton(iSelected);
    if (selected && selected->CanBeStored()) {
        CRect frame = selected->rect;
        frame.InflateRect(0, selected->HasControlWindow() ? 1 : 0);
        const CSize width(GlobalData().Scale(2), GlobalData().Scale(2));
        dc->DrawDragRect(&frame, width, nullptr, width);
    }
    if (iDragMarker >= 0) {
        DrawDragMarker(dc);
    }
}

// ---- customizing ----

DROPEFFECT CZavuOutlookBarPane::OnDragOver(COleDataObject* data, DWORD keys, CPoint point) {
    if (!dynamic_cast<CZavuOutlookButton*>(CZavuToolbarButton::CreateFromOleData(data).get())) {
        return DROPEFFECT_NONE;
    }
    if (IsOverScrollButton(m_btnUp, point)) {
        ScrollUp();
    } else if (IsOverScrollButton(m_btnDown, point)) {
        ScrollDown();
    } else {
        return CZavuToolBar::OnDragOver(data, keys, point);
    }
    return DROPEFFECT_NONE;
}

std::unique_ptr<CZavuToolbarButton> CZavuOutlookBarPane::CreateDroppedButton(COleDataObject* data) {
    auto button = CZavuToolBar::CreateDroppedButton(data);
    return dynamic_cast<CZavuOutlookButton*>(button.get()) ? std::move(button) : nullptr;
}

BOOL CZavuOutlookBarPane::EnableContextMenuItems(CZavuToolbarButton* button, CMenu* menu) {
    for (const UINT item :
         {ID_ZAVU_BUTTON_RESET, ID_ZAVU_BUTTON_COPY_IMAGE, ID_ZAVU_BUTTON_APPEARANCE, ID_ZAVU_BUTTON_IMAGE,
          ID_ZAVU_BUTTON_TEXT, ID_ZAVU_BUTTON_IMAGE_AND_TEXT, ID_ZAVU_BUTTON_START_GROUP}) {
        if (bCustomizeMode) {
            menu->EnableMenuItem(item, MF_GRAYED);
        }
    }
    CZavuToolBar::EnableContextMenuItems(button, menu);
    return TRUE;
}

BOOL CZavuOutlookBarPane::RestoreOriginalState() {
    if (originalItems.empty()) {
        return FALSE;
    }
    RemoveAllButtons();
    for (const auto& original : originalItems) {
        InsertButtonCopy(*original);
    }
    RecalcLayout();
    return TRUE;
}

BOOL CZavuOutlookBarPane::MergeWithOriginalItems(const CZavuButtonList& saved) {
    if (saved.empty()) {
        return FALSE;
    }
    bUpdatedFromResource = FALSE;
    if (std::ranges::equal(saved, originalItems, [](const auto& a, const auto& b) { return a->CompareWith(*b); })) {
        return FALSE;
    }
    RestoreOriginalState();
    return TRUE;
}

// ---- docking ----

BOOL CZavuOutlookBarPane::OnBeforeFloat(CRect&, int method) {
    if (method != kDockByMouse) {
        return TRUE;
    }
    const CPoint cursor = CursorPosition();
    CWnd* const parent = GetParent();
    CRect around;
    parent->GetWindowRect(&around);
    if (around.PtInRect(cursor)) {
        return FALSE;
    }
    m_hRecentBar = dynamic_cast<CZavuOutlookBar*>(parent) ? parent->m_hWnd : ::GetParent(parent->m_hWnd);
    return TRUE;
}

int CZavuOutlookBarPane::TestDockStateChange(int, CZavuBaseControlBar*& target) const {
    const CPoint cursor = CursorPosition();
    target = ControlBarFromPoint(cursor, 0, FALSE, RUNTIME_CLASS(CZavuOutlookBar));
    return target ? kStatusDockBar : kStatusNone;
}

BOOL CZavuOutlookBarPane::Dock(CZavuBaseControlBar* target, const RECT*, int method) {
    CWnd* const wanted = method == kDockToRecent  ? CWnd::FromHandlePermanent(m_hRecentBar)
                         : method == kDockByMouse ? target
                                                  : nullptr;
    auto* const bar = dynamic_cast<CZavuOutlookBar*>(wanted);
    if (!bar || !bar->GetTabWnd()) {
        return FALSE;
    }
    if (CZavuMiniFrameWnd* const frame = GetParentMiniFrame()) {
        frame->RemoveControlBar(this);
    }
    CString label;
    GetWindowText(label);
    bar->AddTab(this);
    bar->GetTabWnd()->SetTabLabel(bar->GetTabsNum() - 1, label);
    bar->GetTabWnd()->SetActiveTab(bar->GetTabsNum() - 1);
    return TRUE;
}
