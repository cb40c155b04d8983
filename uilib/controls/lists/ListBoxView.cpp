// How the list box is drawn.

#include <algorithm>

#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/dialogs/Dialog.h"
#include "uilib/controls/dialogs/PageHost.h"
#include "uilib/controls/labels/Static.h"
#include "uilib/controls/lists/CheckMark.h"
#include "uilib/controls/lists/ListBox.h"
#include "uilib/controls/lists/ListMetrics.h"
#include "uilib/controls/lists/LookBorder.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

int RowInset() {
    return GlobalData().Scale(2);
}

constexpr UINT kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;

bool IsLight(COLORREF color) {
    constexpr int kLight = 192;
    return color != CLR_NONE && GetRValue(color) > kLight && GetGValue(color) > kLight && GetBValue(color) > kLight;
}

}  // namespace

BOOL CZavuListBox::OnEraseBkgnd(CDC*) {
    return GetHorizontalExtent() <= 0 || Default();
}

void CZavuListBox::OnPaint() {
    CPaintDC dc(this);
    CZavuMemDC buffer(dc, this);
    Draw(buffer.GetDC());
}

LRESULT CZavuListBox::OnPrintClient(WPARAM dc, LPARAM parts) {
    if (parts & PRF_CLIENT) {
        Draw(*CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    }
    return 0;
}

void CZavuListBox::OnNcPaint() {
    Default();
    if (m_bLookStyle) {
        lists::PaintLookBorder(*this);
    }
}

void CZavuListBox::Draw(CDC& dc) {
    if (m_hFont && ::GetObjectType(m_hFont) != OBJ_FONT) {
        m_hFont = nullptr;
        m_nTextHeight = -1;
    }
    CRect client;
    GetClientRect(&client);
    COLORREF plainText = GlobalData().clrWindowText;
    if (m_bLookStyle) {
        plainText = Look()->OnFillListBox(&dc, this, client);
    } else {
        dc.FillRect(&client, &GlobalData().brWindow);
    }
    if (m_bBackstage && m_bTallRows) {
        DrawSheetEdge(dc, client);
    }
    dc.SetBkMode(TRANSPARENT);
    const HGDIOBJ former = ::SelectObject(dc, m_hFont ? m_hFont : GlobalData().fontRegular.GetSafeHandle());
    CRect rect;
    for (int index = GetTopIndex(); GetItemRect(index, &rect) != LB_ERR && rect.top < client.bottom; ++index) {
        rect.DeflateRect(RowInset(), 0);
        DrawRow(dc, rect, index, plainText);
    }
    ::SelectObject(dc, former);
}

void CZavuListBox::DrawSheetEdge(CDC& dc, const CRect& client) {
    if (auto* const sheet = dynamic_cast<CZavuPageHost*>(GetParent())) {
        sheet->DrawActivePageBackground(&dc, this);
    }
    CZavuStatic line;
    line.m_bBackstageMode = TRUE;
    Look()->OnDrawControlFrameExtra(&dc, &line, CRect(client.right - 3, client.top, client.right - 2, client.bottom),
                                    FALSE);
}

void CZavuListBox::DrawRow(CDC& dc, CRect rect, int index, COLORREF plainText) {
    const bool canBeMarked = !IsCaptionItem(index) && !HasStyle(LBS_NOSEL);
    CRect pin;
    if (m_bPinArea && !IsCaptionItem(index)) {
        pin = rect;
        pin.left = rect.right -= lists::PinAreaWidth();
    }
    const bool isSelected = GetSel(index) > 0;
    const bool isHot = m_bHighlightHot && (index == m_nHotItem || (isSelected && GetFocus() == this));
    COLORREF text = CLR_NONE;
    bool hasFocusMark = false;
    if (canBeMarked && ((isHot && !m_bHotOnPin) || isSelected)) {
        if (m_bLookStyle) {
            text = Look()->OnFillListBoxItem(&dc, this, index, rect, isHot, isSelected);
        } else {
            dc.FillRect(&rect, &GlobalData().brHilite);
            text = GlobalData().clrTextHilite;
            if (isHot) {
                dc.DrawFocusRect(&rect);
            }
        }
        hasFocusMark = isHot;
    }
    const bool isDisabled = !IsWindowEnabled() || !IsItemEnabled(index);
    // Grey on the highlight is nothing for those who need strong contrasts.
    const bool isGray = isDisabled && (text == CLR_NONE || !GlobalData().IsHighContrast());
    dc.SetTextColor(isGray ? Look()->GetDisabledTextColor() : text == CLR_NONE ? plainText : text);
    OnDrawItem(&dc, rect, index);
    if (canBeMarked && !hasFocusMark && HasCaretMark(index)) {
        dc.DrawFocusRect(&rect);
    }
    if (!pin.IsRectEmpty()) {
        DrawPin(dc, pin, index, isDisabled);
    }
}

bool CZavuListBox::HasCaretMark(int index) const {
    if (GetFocus() != this) {
        return false;
    }
    if (HasStyle(LBS_EXTENDEDSEL) && !m_bHighlightHot && ::GetAsyncKeyState(VK_LBUTTON) < 0) {
        return index == m_nHotItem;
    }
    // Where the keys would act, unless the selection shows that.
    return index == std::max(GetCaretIndex(), 0) && (HasStyle(LBS_MULTIPLESEL) || GetSel(index) <= 0);
}

void CZavuListBox::DrawPin(CDC& dc, const CRect& area, int index, bool isDisabled) {
    const bool isHot = index == m_nHotItem && m_bHotOnPin;
    // The colour that text would have on this ground; the pin is as dark.
    COLORREF text = CLR_NONE;
    if (isHot && m_bLookStyle) {
        text = Look()->OnFillListBoxItem(&dc, this, index, area, TRUE, FALSE);
    } else if (isHot) {
        dc.FillRect(&area, &GlobalData().brHilite);
        text = GlobalData().clrTextHilite;
    }
    const CSize size = Look()->GetMenuImageSize(IsItemPinned(index));
    const CPoint corner(area.left + (area.Width() - size.cx) / 2, area.top + (area.Height() - size.cy) / 2);
    Look()->OnDrawMenuArrow(&dc, CRect(corner, size), IsItemPinned(index), !IsLight(text), isHot, FALSE, isDisabled);
}

// ---- what is in a row ----

void CZavuListBox::OnDrawItem(CDC* dc, CRect rect, int index) {
    CString text;
    GetText(index, text);
    if (IsCaptionItem(index)) {
        DrawCaptionRow(dc, rect, index, text);
        return;
    }
    const int itemLeft = rect.left;
    if (m_bShowChecks) {
        DrawCheck(dc, rect, index);
    }
    if (m_hImageList && GetItemImage(index) >= 0) {
        DrawImage(dc, rect, index);
    } else {
        rect.DeflateRect(lists::RowMargin(), 0);
    }
    if (HasDescriptions()) {
        DrawDescribed(dc, itemLeft, rect, index, text);
    } else {
        OnDrawItemText(dc, itemLeft, rect, index, text, kLine);
    }
}

void CZavuListBox::DrawCaptionRow(CDC* dc, const CRect& rect, int index, const CString& text) {
    CFont* const former = dc->SelectObject(&GlobalData().fontLarge);
    CRect line = rect;
    line.DeflateRect(lists::RowMargin(), 0);
    const int height = text.IsEmpty() ? 0 : OnDrawItemText(dc, rect.left, line, index, text, kLine);
    dc->SelectObject(former);
    const int y = std::min<int>((rect.top + rect.bottom) / 2 + height / 2, rect.bottom - 1);
    const CRect place(line.left, y, line.right - 1, y + 1);
    CZavuStatic separator;
    separator.m_bBackstageMode = m_bBackstage;
    if (!GlobalData().IsHighContrast() && Look()->IsStaticControlThemed(&separator)) {
        Look()->OnDrawControlFrameExtra(dc, &separator, place, TRUE);
    } else {
        dc->FillSolidRect(&place, GlobalData().clrBtnShadow);
    }
}

CRect CZavuListBox::TitleLine(CRect row) const {
    row.DeflateRect(0, TextHeight() / 3);
    row.bottom = row.top + row.Height() / (m_nDescriptionLines + 1);
    return row;
}

void CZavuListBox::DrawCheck(CDC* dc, CRect& rect, int index) {
    const CSize size = Look()->GetCheckRadioDefaultSize();
    CRect box = rect;
    box.right = box.left + size.cx + lists::RowMargin();
    if (m_nDescriptionLines > 0) {
        box = TitleLine(box);
    }
    rect.left = lists::DrawCheck(dc, box, GetCheck(index), m_bHotOnCheck && index == m_nHotItem,
                                 IsWindowEnabled() && IsItemEnabled(index))
                    .right;
}

int CZavuListBox::IndentFor(int imageWidth) {
    return imageWidth + std::max<int>(2 * lists::RowMargin(), imageWidth / 3);
}

int CZavuListBox::GetWidthBesideText(int imageWidth) {
    return (imageWidth > 0 ? IndentFor(imageWidth) : 0) + 2 * (lists::RowMargin() + RowInset());
}

void CZavuListBox::DrawImage(CDC* dc, CRect& rect, int index) {
    const int margin = lists::RowMargin();
    CRect area = rect;
    if (HasDescriptions() && m_sizeImage.cy < rect.Height() / 2) {
        area = TitleLine(rect);
    }
    ::ImageList_Draw(m_hImageList, GetItemImage(index), *dc, area.left + margin,
                     area.top + std::max<int>(0, (area.Height() - m_sizeImage.cy) / 2), ILD_TRANSPARENT);
    rect.left += IndentFor(m_sizeImage.cx);
    rect.right -= 2 * margin;
}

void CZavuListBox::DrawDescribed(CDC* dc, int itemLeft, CRect rect, int index, const CString& text) {
    const CRect title = TitleLine(rect);
    rect = CRect(rect.left, title.bottom, rect.right, rect.bottom - TextHeight() / 3);
    const HGDIOBJ former = ::SelectObject(*dc, m_hFont ? m_hFont : GlobalData().fontBold.GetSafeHandle());
    OnDrawItemText(dc, itemLeft, title, index, text, kLine);
    ::SelectObject(*dc, former);
    dc->DrawText(RowOf(index).strDescription, &rect, DT_WORDBREAK | DT_NOPREFIX | DT_END_ELLIPSIS);
}

int CZavuListBox::OnDrawItemText(CDC* dc, int itemLeft, CRect rect, int, const CString& text, UINT format) {
    // What `DrawText` answers for a centred line is its lower edge.
    const auto draw = [&](const CString& part, CRect place) {
        const int bottom = dc->DrawText(part, &place, format);
        return format & DT_SINGLELINE ? dc->GetTextExtent(part).cy : bottom;
    };
    if (!HasStyle(LBS_USETABSTOPS)) {
        return draw(text, rect);
    }
    constexpr int kLeastGap = 5;
    const int left = rect.left;
    const int step = m_tabStops.size() == 1 ? TabStopPixels(m_tabStops.front()) : 0;
    int height = 0;
    for (int start = 0, column = 0;; ++column) {
        const int end = text.Find(u'\t', start);
        const CString part = end < 0 ? text.Mid(start) : text.Mid(start, end - start);
        height = std::max<int>(height, draw(part, rect));
        if (end < 0) {
            return height;
        }
        const bool hasOwnStop = step <= 0 && column < std::ssize(m_tabStops);
        const int stop = hasOwnStop ? TabStopPixels(m_tabStops[static_cast<std::size_t>(column)])
                                    : left + std::max(0, (column + 1) * step);
        rect.left =
            std::max<int>(rect.left + dc->GetTextExtent(part).cx + GlobalData().Scale(kLeastGap), stop + itemLeft);
        start = end + 1;
    }
}

int CZavuListBox::TabStopPixels(int dialogUnits) const {
    CRect rect(dialogUnits, 0, 0, 0);
    if (::MapDialogRect(::GetParent(m_hWnd), &rect)) {
        return rect.left;
    }
    return ::MulDiv(dialogUnits, LOWORD(static_cast<DWORD>(::GetDialogBaseUnits())), 4);
}
