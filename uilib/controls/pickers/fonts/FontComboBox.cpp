#include "uilib/controls/pickers/fonts/FontComboBox.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "uilib/controls/pickers/fonts/ToolbarFontCombo.h"
#include "uilib/controls/pickers/fonts/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/controls/HostedEdit.h"

namespace {

constexpr int kImageHeight = 15;
constexpr int kImageColumn = 22;

void CreateSample(CFont& sample, const CZavuFontDesc& font) {
    const int larger = GlobalData().Scale(4);
    LOGFONT shape{};
    GlobalData().fontRegular.GetLogFont(&shape);
    shape.lfFaceName[std::u16string_view(font.m_strName).copy(shape.lfFaceName, LF_FACESIZE - 1)] = 0;
    shape.lfCharSet = font.m_nCharSet == DEFAULT_CHARSET ? shape.lfCharSet : font.m_nCharSet;
    shape.lfHeight += shape.lfHeight < 0 ? -larger : larger;
    sample.CreateFontIndirect(&shape);
}

}  // namespace

IMPLEMENT_DYNAMIC(CZavuFontComboBox, CZavuComboBox)

BEGIN_MESSAGE_MAP(CZavuFontComboBox, CZavuComboBox)
ON_WM_CREATE()
ON_WM_DESTROY()
END_MESSAGE_MAP()

// ---- its items ----

CZavuFontComboBox::~CZavuFontComboBox() {
    DestroyWindow();
}

void CZavuFontComboBox::PreSubclassWindow() {
    CZavuComboBox::PreSubclassWindow();
    // A box that is still being made has no list yet.
    COMBOBOXINFO info{};
    info.cbSize = sizeof info;
    if (GetComboBoxInfo(&info) && info.hwndList) {
        Setup();
    }
}

int CZavuFontComboBox::OnCreate(LPCREATESTRUCT create) {
    if (CZavuComboBox::OnCreate(create) == -1) {
        return -1;
    }
    Setup();
    return 0;
}

void CZavuFontComboBox::OnDestroy() {
    ClearFonts();
    CZavuComboBox::OnDestroy();
}

bool CZavuFontComboBox::IsOnToolbar() const {
    return dynamic_cast<CZavuToolBar*>(GetParent()) != nullptr;
}

void CZavuFontComboBox::ClearFonts() {
    if (!IsOnToolbar()) {
        ResetContent();
        m_fonts.clear();
    }
}

BOOL CZavuFontComboBox::Setup(int fontTypes, BYTE charSet, BYTE pitchAndFamily) {
    if (!m_hWnd || IsOnToolbar()) {
        return FALSE;
    }
    ClearFonts();
    const CZavuToolbarFontCombo list(0, -1, fontTypes, charSet, CBS_DROPDOWN, 0, pitchAndFamily);
    for (int index = 0; index < list.GetCount(); ++index) {
        if (FindStringExact(-1, list.GetItemText(index)) < 0) {
            m_fonts.push_back(std::make_unique<CZavuFontDesc>(*list.GetFontDesc(index)));
            SetItemDataPtr(AddString(list.GetItemText(index)), m_fonts.back().get());
        }
    }
    return TRUE;
}

int CZavuFontComboBox::CompareItem(LPCOMPAREITEMSTRUCT items) {
    CString first;
    CString second;
    GetLBText(static_cast<int>(items->itemID1), first);
    GetLBText(static_cast<int>(items->itemID2), second);
    return std::clamp(first.Collate(second), -1, 1);
}

// ---- drawing ----

void CZavuFontComboBox::MeasureItem(LPMEASUREITEMSTRUCT item) {
    CRect window;
    GetWindowRect(&window);
    item->itemWidth = static_cast<UINT>(window.Width());
    item->itemHeight =
        static_cast<UINT>(std::max({GlobalData().nTextHeightHorz, MinItemHeight, GlobalData().Scale(kImageHeight)}));
}

void CZavuFontComboBox::DrawItem(LPDRAWITEMSTRUCT item) {
    CDC* const dc = CDC::FromHandle(item->hDC);
    const CZavuSavedDC saved(dc);
    dc->SetTextColor(FillItem(dc, *item));
    dc->SetBkMode(TRANSPARENT);
    const auto index = static_cast<int>(item->itemID);
    if (index >= 0) {
        CRect line = item->rcItem;
        CFont sample;
        if (const auto* const font = static_cast<const CZavuFontDesc*>(GetItemDataPtr(index))) {
            DrawType(dc, line, *font);
            line.left += GlobalData().Scale(kImageColumn);
            if (DrawUsingFont && font->m_nCharSet != SYMBOL_CHARSET) {
                CreateSample(sample, *font);
            }
        }
        const CZavuSelected selected(dc, sample.m_hObject);
        CString name;
        GetLBText(index, name);
        dc->DrawText(name, &line, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
    if (item->itemState & ODS_FOCUS) {
        dc->DrawFocusRect(&item->rcItem);
    }
}

/// Answers the colour of the text.
COLORREF CZavuFontComboBox::FillItem(CDC* dc, const DRAWITEMSTRUCT& item) {
    const bool isSelected = (item.itemState & ODS_SELECTED) != 0;
    if (IsVisualManagerStyle()) {
        return CZavuVisualManager::GetInstance()->OnFillComboBoxItem(dc, this, static_cast<int>(item.itemID),
                                                                     item.rcItem, FALSE, isSelected);
    }
    // On a toolbar the look has filled the face.
    if (isSelected || !IsOnToolbar() || !(item.itemState & ODS_COMBOBOXEDIT) || IsWindowVisible()) {
        dc->FillSolidRect(&item.rcItem, isSelected ? GlobalData().clrHilite : dc->GetBkColor());
    }
    return isSelected ? GlobalData().clrTextHilite : dc->GetTextColor();
}

void CZavuFontComboBox::DrawType(CDC* dc, const CRect& place, const CZavuFontDesc& font) {
    if (!m_images.IsValid()) {
        m_images.LoadFromResourceId(IDB_ZAVU_FONT_TYPES, ZavuModule());
        m_images.SmoothResize(GlobalData().GetDPIScale());
    }
    m_images.DrawInRect(dc, place, font.GetImageIndex(), CZavuToolBarImages::Align::Near,
                        CZavuToolBarImages::Align::Center);
}

// ---- keys ----

BOOL CZavuFontComboBox::PreTranslateMessage(MSG* message) {
    if (message->message == WM_KEYDOWN && IsOnToolbar() && !CZavuToolbarComboBoxButton::bFlatLook) {
        const bool isArrow = message->wParam == VK_UP || message->wParam == VK_DOWN;
        if (isArrow && ::GetKeyState(VK_MENU) >= 0 && ::GetKeyState(VK_CONTROL) >= 0 && !GetDroppedState()) {
            ShowDropDown();
            return TRUE;
        }
    }
    return CZavuComboBox::PreTranslateMessage(message);
}
