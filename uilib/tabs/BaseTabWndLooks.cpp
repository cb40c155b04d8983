// What tabs show: labels, images, colours and fonts.

#include <algorithm>
#include <array>

#include "platform/windows/tree/WindowText.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/TextMargins.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabHost.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr std::array<COLORREF, 5> kFewAutoColors = {0x00FF00, 0xFFFF00, 0xFF00FF, 0xC0C0C0, 0x00FFFF};
constexpr std::array<COLORREF, 16> kAutoColors = {0xF2D4C5, 0x78DCFF, 0xA1CEBE, 0xA1A0F0, 0xE1A8BC, 0xB6C19C,
                                                  0x86B8F7, 0xC2ADD9, 0xD7C2A5, 0xBEA6B3, 0xA3D6EA, 0x7DFAF6,
                                                  0x9DE9B5, 0xCFC35F, 0x8383C1, 0xD5CACA};

/// Above and below the image or the text, together.
constexpr int kStripPadding = 7;

UINT ColorFlagOf(int bitsPerPixel) {
    switch (bitsPerPixel) {
        case 8:
            return ILC_COLOR8;
        case 16:
            return ILC_COLOR16;
        case 24:
            return ILC_COLOR24;
        case 32:
            return ILC_COLOR32;
        default:
            return ILC_COLOR4;
    }
}

bool WantsGrayImages() {
    return CZavuVisualManager::GetInstance()->GetImageDrawStateOption();
}

template <class Field, class Value>
BOOL SetField(CZavuTabInfo* tab, Field CZavuTabInfo::*field, Value value) {
    if (tab) {
        tab->*field = value;
    }
    return tab != nullptr;
}

}  // namespace

void CZavuBaseTabWnd::RedrawNow(const RECT* rect) {
    if (m_hWnd) {
        RedrawWindow(rect);
    }
}

// ---- one tab ----

BOOL CZavuBaseTabWnd::GetTabLabel(int tab, CString& label) const {
    const CZavuTabInfo* const info = InfoOf(tab);
    if (info) {
        label = info->m_bIconOnly ? CString() : info->GetLabel();
    }
    return info != nullptr;
}

BOOL CZavuBaseTabWnd::SetTabLabel(int tab, const CString& label) {
    CZavuTabInfo* const info = InfoOf(tab);
    if (!info || label.IsEmpty()) {
        return FALSE;
    }
    info->SetLabel(label);
    UpdateToolText(*info);
    // What the user has written in a text that fills the page is not its name.
    if (info->HasWindow() && windows::TextOf(*info->m_pWnd) != label &&
        !(info->m_pWnd->SendMessage(WM_GETDLGCODE) & DLGC_HASSETSEL)) {
        info->m_pWnd->SetWindowText(label);
    }
    RecalcLayout();
    if (CZavuTabHost* const host = GetHost(); host && tab == m_nActiveTab) {
        host->OnActiveTabLabel(label, false);
    }
    return TRUE;
}

int CZavuBaseTabWnd::GetTabIcon(int tab) const {
    return InfoOf(tab) ? InfoOf(tab)->m_nImage : -1;
}

BOOL CZavuBaseTabWnd::SetTabIcon(int tab, int image) {
    if (InfoOf(tab)) {
        InfoOf(tab)->SetIcon(nullptr);
    }
    return SetField(InfoOf(tab), &CZavuTabInfo::m_nImage, image);
}

HICON CZavuBaseTabWnd::GetTabHicon(int tab) const {
    CZavuTabInfo* const info = InfoOf(tab);
    if (!info || !info->GetIcon()) {
        return nullptr;
    }
    return WantsGrayImages() ? info->GetGrayIcon() : info->GetIcon();
}

BOOL CZavuBaseTabWnd::SetTabHicon(int tab, HICON icon) {
    CZavuTabInfo* const info = InfoOf(tab);
    if (!info) {
        return FALSE;
    }
    info->SetIcon(icon);
    info->m_nImage = -1;
    m_sizeImage.cx = std::max<int>(m_sizeImage.cx, GlobalData().cxSmallIcon);
    m_sizeImage.cy = std::max<int>(m_sizeImage.cy, GlobalData().cySmallIcon);
    SetTabsHeight();
    return TRUE;
}

BOOL CZavuBaseTabWnd::HasImage(int tab) const {
    const CZavuTabInfo* const info = InfoOf(tab);
    return info && (info->GetIcon() || (info->m_nImage != -1 && GetImageList()));
}

BOOL CZavuBaseTabWnd::IsTabIconOnly(int tab) const {
    return InfoOf(tab) && InfoOf(tab)->m_bIconOnly;
}

BOOL CZavuBaseTabWnd::SetTabIconOnly(int tab, BOOL iconOnly, BOOL alwaysToolTip) {
    CZavuTabInfo* const info = InfoOf(tab);
    if (!info) {
        return FALSE;
    }
    info->m_bIconOnly = iconOnly;
    info->m_bAlwaysToolTip = alwaysToolTip;
    RecalcLayout();
    return TRUE;
}

BOOL CZavuBaseTabWnd::IsTabDetachable(int tab) const {
    return InfoOf(tab) && InfoOf(tab)->m_bDetachable;
}

BOOL CZavuBaseTabWnd::SetTabDetachable(int tab, BOOL detachable) {
    return SetField(InfoOf(tab), &CZavuTabInfo::m_bDetachable, detachable != FALSE);
}

BOOL CZavuBaseTabWnd::IsTabVisible(int tab) const {
    return InfoOf(tab) && InfoOf(tab)->m_bVisible;
}

BOOL CZavuBaseTabWnd::GetTabRect(int tab, CRect& rect) const {
    const CZavuTabInfo* const info = InfoOf(tab);
    if (info) {
        rect = info->m_bVisible ? info->m_rect : CRect();
    }
    return info && info->m_bVisible;
}

BOOL CZavuBaseTabWnd::GetTabCloseButton(int tab, CRect& rect, BOOL* highlighted, BOOL* pressed) const {
    const CZavuTabInfo* const info = InfoOf(tab);
    if (!info) {
        return FALSE;
    }
    rect = info->m_bVisible ? info->m_rectClose : CRect();
    if (highlighted) {
        *highlighted = info->m_bVisible && info->m_bCloseHighlighted;
    }
    if (pressed) {
        *pressed = info->m_bVisible && info->m_bClosePressed;
    }
    return info->m_bVisible;
}

int CZavuBaseTabWnd::GetTabFullWidth(int tab) const {
    return InfoOf(tab) ? InfoOf(tab)->m_nFullWidth : 0;
}

void CZavuBaseTabWnd::InvalidateTab(int tab) {
    CRect rect;
    if (GetTabRect(tab, rect)) {
        RedrawNow(&rect);
    }
}

// ---- colours ----

COLORREF CZavuBaseTabWnd::GetTabBkColor(int tab) const {
    CZavuTabInfo* const info = InfoOf(tab);
    if (!info) {
        return CLR_NONE;
    }
    if (info->m_clrBack == CLR_NONE && m_bAutoColors && !m_AutoColors.empty()) {
        info->m_clrBack = m_AutoColors[static_cast<std::size_t>(tab) % m_AutoColors.size()];
    }
    return info->m_clrBack;
}

BOOL CZavuBaseTabWnd::SetTabBkColor(int tab, COLORREF color) {
    return SetField(InfoOf(tab), &CZavuTabInfo::m_clrBack, color);
}

COLORREF CZavuBaseTabWnd::GetTabTextColor(int tab) const {
    return InfoOf(tab) ? InfoOf(tab)->m_clrText : CLR_NONE;
}

BOOL CZavuBaseTabWnd::SetTabTextColor(int tab, COLORREF color) {
    return SetField(InfoOf(tab), &CZavuTabInfo::m_clrText, color);
}

BOOL CZavuBaseTabWnd::HasTabColors() const {
    for (int tab = 0; InfoOf(tab); ++tab) {
        if (GetTabBkColor(tab) != CLR_NONE) {
            return TRUE;
        }
    }
    return FALSE;
}

COLORREF CZavuBaseTabWnd::GetActiveTabColor() const {
    return m_clrActiveTab == CLR_NONE ? GlobalData().clrWindow : m_clrActiveTab;
}

void CZavuBaseTabWnd::SetActiveTabColor(COLORREF color) {
    m_clrActiveTab = color;
    m_brActiveTab.DeleteObject();
}

CBrush* CZavuBaseTabWnd::GetActiveTabBrush() {
    if (!m_brActiveTab.GetSafeHandle()) {
        m_brActiveTab.CreateSolidBrush(GetActiveTabColor());
    }
    return &m_brActiveTab;
}

COLORREF CZavuBaseTabWnd::GetActiveTabTextColor() const {
    return m_clrActiveTabText == CLR_NONE ? GlobalData().clrWindowText : m_clrActiveTabText;
}

void CZavuBaseTabWnd::ForgetTabColors() {
    for (const auto& tab : m_Tabs) {
        tab->m_clrBack = CLR_NONE;
    }
}

void CZavuBaseTabWnd::EnableAutoColor(BOOL enable) {
    if (m_bAutoColors && !enable) {
        ForgetTabColors();
    }
    m_bAutoColors = enable;
    InitAutoColors();
    RedrawNow();
}

void CZavuBaseTabWnd::SetAutoColors(const CArray<COLORREF, COLORREF>& colors) {
    ForgetTabColors();
    m_AutoColors.assign(colors.begin(), colors.end());
    m_bUsualAutoColors = m_AutoColors.empty();
    InitAutoColors();
    RedrawNow();
}

void CZavuBaseTabWnd::InitAutoColors() {
    if (!m_bUsualAutoColors) {
        return;
    }
    if (GlobalData().nBitsPerPixel <= 8) {
        m_AutoColors.assign(kFewAutoColors.begin(), kFewAutoColors.end());
    } else {
        m_AutoColors.assign(kAutoColors.begin(), kAutoColors.end());
    }
}

void CZavuBaseTabWnd::OnSysColorChange() {
    CZavuWnd::OnSysColorChange();
    InitAutoColors();
}

// ---- images ----

BOOL CZavuBaseTabWnd::SetImageList(HIMAGELIST list) {
    m_OwnImages.DeleteImageList();
    m_GrayImages.DeleteImageList();
    if (!list) {
        return FALSE;
    }
    m_ExternalImages.Detach();
    m_ExternalImages.Attach(list);
    m_sizeImage = m_ExternalImages.GetImageSize();
    SetTabsHeight();
    return TRUE;
}

BOOL CZavuBaseTabWnd::SetImageListFromResource(UINT bitmapId, int width, COLORREF transparent) {
    CBitmap bitmap;
    BITMAP format{};
    if (!bitmap.LoadBitmap(bitmapId) || !bitmap.GetBitmap(&format)) {
        return FALSE;
    }
    m_GrayImages.DeleteImageList();
    const UINT mask = transparent == CLR_NONE ? 0 : ILC_MASK;
    m_OwnImages.Create(width, format.bmHeight, mask | ColorFlagOf(format.bmBitsPixel), 0, 0);
    m_OwnImages.Add(&bitmap, transparent);
    m_sizeImage = CSize(width, format.bmHeight);
    SetTabsHeight();
    return TRUE;
}

CImageList* CZavuBaseTabWnd::GetImageList() const {
    if (!m_OwnImages.m_hImageList) {
        return m_ExternalImages.m_hImageList ? &m_ExternalImages : nullptr;
    }
    if (!WantsGrayImages()) {
        return &m_OwnImages;
    }
    if (CZavuToolBarImages images; !m_GrayImages.m_hImageList && images.CreateFromImageList(m_OwnImages)) {
        images.ConvertToGrayScale(1.0);
        images.ExportToImageList(m_GrayImages);
    }
    return m_GrayImages.m_hImageList ? &m_GrayImages : &m_OwnImages;
}

void CZavuBaseTabWnd::ClearImageList() {
    m_OwnImages.DeleteImageList();
    m_GrayImages.DeleteImageList();
    m_sizeImage = CSize(0, 0);
    SetTabsHeight();
}

void CZavuBaseTabWnd::ResetImageList() {
    ClearImageList();
    m_ExternalImages.Detach();
    m_mapIconImages.clear();
}

// ---- the strip ----

void CZavuBaseTabWnd::SetLocation(int location) {
    m_nLocation = location;
    RecalcLayout();
    if (CWnd* const parent = m_hWnd ? GetParent() : nullptr) {
        parent->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}

void CZavuBaseTabWnd::SetTabBorderSize(int size, BOOL repaint) {
    if (size == -1) {
        size = GetUsualBorderSize();
    }
    if (std::exchange(m_nBorderSize, size) == size) {
        return;
    }
    RecalcLayout();
    if (repaint) {
        RedrawNow();
    }
}

CSize CZavuBaseTabWnd::GetMaxWindowSize() const {
    const CZavuTabHost* const host = GetHost();
    CSize largest;
    for (const auto& tab : m_Tabs) {
        if (!tab->HasWindow()) {
            continue;
        }
        CSize size;
        if (!host || !host->GetBarSize(tab->m_pWnd, size)) {
            CRect rect;
            tab->m_pWnd->GetWindowRect(&rect);
            size = rect.Size();
        }
        largest = CSize(std::max(largest.cx, size.cx), std::max(largest.cy, size.cy));
    }
    return largest;
}

void CZavuBaseTabWnd::HideSingleTab(BOOL hide) {
    if (std::exchange(m_bHideSingleTab, hide != FALSE) != (hide != FALSE) && m_hWnd) {
        RecalcLayout();
    }
}

void CZavuBaseTabWnd::SetDrawNoPrefix(BOOL noPrefix, BOOL redraw) {
    m_bNoPrefix = noPrefix;
    if (redraw) {
        RedrawNow();
    }
}

// ---- fonts and heights ----

void CZavuBaseTabWnd::SetLargeFont(BOOL large) {
    m_bLargeFont = large;
    if (m_hWnd) {
        SetTabsHeight();
        RecalcLayout();
        RedrawNow();
    }
}

LRESULT CZavuBaseTabWnd::OnSetFont(WPARAM font, LPARAM redraw) {
    m_hCustomFont = reinterpret_cast<HFONT>(font);
    if (LOWORD(redraw) != 0) {
        SetTabsHeight();
        RecalcLayout();
        RedrawNow();
    }
    OnTabFontChanged();
    return 0;
}

LRESULT CZavuBaseTabWnd::OnGetFont(WPARAM, LPARAM) {
    return reinterpret_cast<LRESULT>(m_hCustomFont);
}

CFont* CZavuBaseTabWnd::GetCustomFont() {
    if (m_hCustomFont && ::GetObjectType(m_hCustomFont) != OBJ_FONT) {
        m_hCustomFont = nullptr;
    }
    return m_hCustomFont ? CFont::FromHandle(m_hCustomFont) : nullptr;
}

CFont* CZavuBaseTabWnd::GetTabFont() {
    if (CFont* const font = GetCustomFont()) {
        return font;
    }
    return IsLabelOnlyStyle() ? &GlobalData().fontVertCaption : &GlobalData().fontRegular;
}

int CZavuBaseTabWnd::GetTabTextHeight(int& margin) {
    if (CFont* const font = GetCustomFont()) {
        CClientDC dc(nullptr);
        CFont* const former = dc.SelectObject(font);
        TEXTMETRIC metrics{};
        dc.GetTextMetrics(&metrics);
        dc.SelectObject(former);
        margin = TextMarginsOf(metrics.tmHeight);
        return metrics.tmHeight + margin;
    }
    const CZavuGlobalData& data = GlobalData();
    margin = m_bLargeFont ? data.nTextHeightLarge / 5 : data.nTextMarginsHorz;
    return m_bLargeFont ? data.nTextHeightLarge : data.nTextHeightHorz;
}

int CZavuBaseTabWnd::GetHeightForImages() const {
    return m_sizeImage.cy > 0 ? m_sizeImage.cy + GlobalData().Scale(kStripPadding) : 0;
}

void CZavuBaseTabWnd::SetTabsHeight() {
    int margin = 0;
    const int text = GetTabTextHeight(margin);
    m_nTabsHeight = std::max(GetHeightForImages(), text - margin + GlobalData().Scale(kStripPadding));
}
