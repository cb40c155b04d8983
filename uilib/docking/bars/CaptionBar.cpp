#include "uilib/docking/bars/CaptionBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/menus/ClosingPress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/tips/ToolTipCtrl.h"
#include "uilib/docking/CaptionButtons.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/ClosingPress.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/tabs/res/resource.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

constexpr UINT kToolTipType = 0x400;
enum Tool { kCloseTool = 1, kTextTool, kImageTool, kButtonTool };
constexpr TCHAR kBoldMark = u'\b';
constexpr TCHAR kLinkMark = u'\a';
constexpr UINT kOneLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS;

/// Of the arrow, and at each side of a message bar's button.
int ButtonPadding() {
    return GlobalData().Scale(10);
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuCaptionBar, CZavuControlBar)

BEGIN_MESSAGE_MAP(CZavuCaptionBar, CZavuControlBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_LBUTTONUP()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_SETCURSOR()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(WM_GETFONT, OnGetFont)
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedTipText)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
END_MESSAGE_MAP()

// ---- life ----

BOOL CZavuCaptionBar::Create(DWORD style, CWnd* parent, UINT id, int height, BOOL isMessageBar) {
    m_nFixedHeight = height;
    m_bMessageBar = isMessageBar;
    if (!Create(nullptr, style | CBRS_ALIGN_TOP, CRect(), parent, id, isMessageBar ? kBarClose : 0)) {
        return FALSE;
    }
    AddBarToDockSite(this);
    return TRUE;
}

int CZavuCaptionBar::OnCreate(LPCREATESTRUCT) {
    if (Default() == -1) {
        return -1;
    }
    OnUpdateToolTips(kToolTipType, 0);
    SetWindowText(u"Caption Bar");
    return 0;
}

void CZavuCaptionBar::OnDestroy() {
    CZavuToolTipManager::DeleteToolTip(m_pToolTip);
    CZavuControlBar::OnDestroy();
}

// ---- content ----

void CZavuCaptionBar::SetText(const CString& text, Alignment alignment) {
    m_textAlignment = alignment;
    m_strText.Empty();
    m_pieces.assign(1, {CString(), 0});
    for (int index = 0; index < text.GetLength(); ++index) {
        if (const TCHAR letter = text[index]; letter == kBoldMark || letter == kLinkMark) {
            m_pieces.push_back({CString(), m_pieces.back().mark == letter ? TCHAR{0} : letter});
        } else {
            m_pieces.back().text += letter;
            m_strText += letter;
        }
    }
    OnContentChanged();
}

void CZavuCaptionBar::SetImage(HICON icon, Alignment alignment) {
    m_hIcon = icon;
    m_bitmap.Clear();
    m_imageAlignment = alignment;
    OnContentChanged();
}

void CZavuCaptionBar::SetImage(UINT bitmapId, COLORREF transparent, BOOL stretch, Alignment alignment) {
    m_hIcon = nullptr;
    m_bitmap.Clear();
    m_bitmap.LoadFromResourceId(bitmapId);
    m_bitmap.SetSingleImage();
    m_bitmap.SetTransparentColor(transparent);
    m_bStretchImage = stretch;
    m_imageAlignment = alignment;
    OnContentChanged();
}

void CZavuCaptionBar::SetImageToolTip(const CString& tip, const CString& description) {
    m_strImageTip = tip;
    m_strImageDescription = description;
    UpdateToolRects();
}

void CZavuCaptionBar::SetButton(const CString& label, UINT command, Alignment alignment, BOOL hasArrow) {
    m_strButton = label;
    m_nCommand = command;
    m_buttonAlignment = alignment;
    m_bArrow = hasArrow;
    OnContentChanged();
}

void CZavuCaptionBar::SetButtonToolTip(const CString& tip, const CString& description) {
    m_strButtonTip = tip;
    m_strButtonDescription = description;
    UpdateToolRects();
}

void CZavuCaptionBar::EnableButton(BOOL enable) {
    m_bButtonEnabled = enable;
    OnContentChanged();
}

LRESULT CZavuCaptionBar::OnSetFont(WPARAM font, LPARAM) {
    m_hFont = reinterpret_cast<HFONT>(font);
    OnContentChanged();
    return 0;
}

void CZavuCaptionBar::OnContentChanged() {
    if (m_hWnd) {
        RecalcLayout();
        Invalidate();
    }
}

// ---- layout ----

CSize CZavuCaptionBar::GetImageSize() const {
    return m_bitmap.IsValid() ? m_bitmap.GetImageSize() : m_hIcon ? CZavuPixels::FromIcon(m_hIcon).GetSize() : CSize();
}

CFont* CZavuCaptionBar::GetFontOf(const Piece& piece, CDC* dc) const {
    return piece.mark == kBoldMark   ? &GlobalData().fontBold
           : piece.mark == kLinkMark ? &GlobalData().fontUnderline
                                     : dc->GetCurrentFont();
}

CSize CZavuCaptionBar::GetTextSize(CDC* dc, const CString&) {
    CSize size;
    for (const Piece& piece : m_pieces) {
        CFont* const former = dc->SelectObject(GetFontOf(piece, dc));
        const CSize extent = dc->GetTextExtent(piece.text);
        size = CSize(size.cx + extent.cx, std::max(size.cy, extent.cy));
        dc->SelectObject(former);
    }
    return size;
}

CSize CZavuCaptionBar::CalcFixedLayout(BOOL, BOOL) {
    AdjustLayout();
    return {kUnlimitedLength, m_nHeight};
}

void CZavuCaptionBar::RecalcLayout() {
    const int former = m_nHeight;
    AdjustLayout();
    if (m_nHeight != former) {
        AdjustDockingLayout();
    }
}

void CZavuCaptionBar::AdjustLayout() {
    if (!m_hWnd) {
        return;
    }
    CClientDC dc(this);
    CFont* const former = SelectDefaultFont(&dc);
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    const CSize text = GetTextSize(&dc, m_strText);
    const int button = dc.GetTextExtent(m_strButton).cx + 2 * m_nSpacing + (m_bMessageBar ? 2 * ButtonPadding() : 0) +
                       (HasArrow() ? ButtonPadding() : 0);
    dc.SelectObject(former);

    const int around = m_bMessageBar ? 2 * Look()->GetCaptionBarMargin() : 0;
    // A message bar's button is as high as others, also in looks that leave no room around it.
    const int inButton = m_strButton.IsEmpty() ? 0 : m_bMessageBar ? std::max(around, GlobalData().Scale(8)) : 0;
    const int line = metrics.tmHeight + GlobalData().Scale(2) + inButton;
    m_nHeight = around + (m_nFixedHeight != -1 ? m_nFixedHeight
                                               : std::max<int>(line, GetImageSize().cy) + 2 * m_nMargin + GetBorder());
    CRect area = ClientRectOf(this);
    if (area.IsRectEmpty()) {
        return;
    }
    if (m_bMessageBar) {
        const int edge = GlobalData().Scale(4);
        const CSize close = CZavuMenuImages::Size() + CSize(2 * edge, 2 * edge);
        m_rectClose = CRect(CPoint(area.right - close.cx, area.CenterPoint().y - close.cy / 2), close - CSize(1, 0));
        area.DeflateRect(edge, edge, edge + close.cx, edge);
    }
    PlaceElements(area, text, m_strButton.IsEmpty() ? 0 : button);
    UpdateToolRects();
}

void CZavuCaptionBar::PlaceElements(CRect area, CSize text, int buttonWidth) {
    struct Element {
        CRect* rect;
        Alignment alignment;
        CSize size;
    };
    // The image is served first, then the button; the text gets what they leave.
    area.DeflateRect(m_nMargin, 0);
    CSize image = GetImageSize();
    image =
        image.cx > area.Width() ? CSize() : CSize(image.cx, m_bStretchImage ? area.Height() - 2 * m_nMargin : image.cy);
    buttonWidth = buttonWidth + image.cx > area.Width() ? 0 : buttonWidth;
    const auto withGap = [this](int width) { return width > 0 ? width + m_nSpacing : 0; };
    const int textWidth = std::max(std::min<int>(text.cx, area.Width() - withGap(image.cx) - withGap(buttonWidth)), 0);
    m_bTextCut = textWidth < text.cx;
    Element elements[] = {{&m_rectImage, m_imageAlignment, image},
                          {&m_rectButton, m_buttonAlignment,
                           CSize(buttonWidth, area.Height() - (m_bMessageBar ? 2 * Look()->GetCaptionBarMargin() : 0))},
                          {&m_rectText, m_textAlignment, CSize(textWidth, text.cy)}};
    if (m_bMessageBar && m_buttonAlignment == AlignLeft) {
        std::swap(elements[1], elements[2]);
    }
    int widths[AlignCentre + 1] = {};
    for (const Element& element : elements) {
        widths[element.alignment] += withGap(element.size.cx);
    }
    int left = area.left;
    int right = area.right;
    int centre = std::max(
        std::min<int>(area.CenterPoint().x - widths[AlignCentre] / 2, right - widths[AlignRight] - widths[AlignCentre]),
        left + widths[AlignLeft]);
    for (const auto& [rect, alignment, size] : elements) {
        int& next = alignment == AlignLeft ? left : alignment == AlignRight ? right : centre;
        const CPoint corner(alignment == AlignRight ? next - size.cx : next, area.CenterPoint().y - size.cy / 2);
        *rect = size.cx > 0 ? CRect(corner, size) : CRect();
        next += (alignment == AlignRight ? -1 : 1) * withGap(size.cx);
    }
}

void CZavuCaptionBar::OnSize(UINT kind, int width, int height) {
    CZavuControlBar::OnSize(kind, width, height);
    AdjustLayout();
    Invalidate();
}

void CZavuCaptionBar::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* parameters) {
    ::InflateRect(&parameters->rgrc[0], 0, -GetBorder());
}

// ---- painting ----

void CZavuCaptionBar::OnNcPaint() {
    CWindowDC dc(this);
    DoNcPaint(&dc);
}

void CZavuCaptionBar::DoNcPaint(CDC* dc) {
    for (const DWORD side : {CBRS_ALIGN_BOTTOM, CBRS_ALIGN_TOP}) {
        if (GetBorder() > 0) {
            OnDrawBorder(dc, StripAt(CRect(CPoint(), ScreenRectOf(this).Size()), side, GetBorder()));
        }
    }
}

void CZavuCaptionBar::OnDrawBorder(CDC* dc, CRect rect) {
    rect.InflateRect(2, 0);
    Look()->OnFillCaptionBarBackground(dc, this, rect, m_clrBorder, m_bFlatBorder);
}

void CZavuCaptionBar::DoPaint(CDC* target) {
    CZavuMemDC buffer(*target, this);
    CDC* const dc = &buffer.GetDC();
    const int state = dc->SaveDC();
    OnDrawBackground(dc, ClientRectOf(this));
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(m_clrText != CLR_NONE ? m_clrText : Look()->GetCaptionBarTextColor(this));
    SelectDefaultFont(dc);
    OnDrawText(dc, m_rectText, m_strText);
    CRect inside = ClientRectOf(this);
    inside.DeflateRect(0, 1);
    if (const CRect button = m_rectButton & inside; !button.IsRectEmpty()) {
        OnDrawButton(dc, button, m_strButton, m_bButtonEnabled);
    }
    if (!m_rectImage.IsRectEmpty()) {
        OnDrawImage(dc, m_rectImage);
    }
    if (!m_rectClose.IsRectEmpty()) {
        const COLORREF color =
            Look()->OnFillCaptionBarButton(dc, this, m_rectClose, IsDown(kClose), m_nHot == kClose, FALSE, FALSE, TRUE);
        Look()->OnDrawCaptionBarCloseButton(dc, this, m_rectClose, IsDown(kClose), m_nHot == kClose, color);
        Look()->OnDrawCaptionBarButtonBorder(dc, this, m_rectClose, IsDown(kClose), m_nHot == kClose, FALSE, FALSE,
                                             TRUE);
    }
    dc->RestoreDC(state);
}

void CZavuCaptionBar::OnDrawBackground(CDC* dc, CRect rect) {
    Look()->OnFillBarBackground(dc, this, rect, rect, FALSE);
    if (m_bMessageBar) {
        const int margin = Look()->GetCaptionBarMargin();
        rect.DeflateRect(margin, margin, margin + m_rectClose.Width(), margin);
        Look()->OnDrawCaptionBarInfoArea(dc, this, rect);
    }
}

void CZavuCaptionBar::OnDrawText(CDC* dc, CRect rect, const CString&) {
    m_links.clear();
    // The spaces between the pieces stand at their ends.
    const UINT format = kOneLine | DT_NOPREFIX | (IsMirrored(this) ? DT_RTLREADING : 0);
    for (const Piece& piece : m_pieces) {
        const bool isHotLink = piece.mark == kLinkMark && m_nHot == std::ssize(m_links);
        CFont* const former = dc->SelectObject(isHotLink ? dc->GetCurrentFont() : GetFontOf(piece, dc));
        const int end = std::min(rect.left + dc->GetTextExtent(piece.text).cx, rect.right);
        if (end > rect.left) {
            dc->DrawText(piece.text, &rect, format);
        }
        dc->SelectObject(former);
        if (piece.mark == kLinkMark) {
            m_links.emplace_back(rect.left, rect.top, end, rect.bottom);
        }
        rect.left = end;
    }
}

void CZavuCaptionBar::OnDrawImage(CDC* dc, CRect rect) {
    if (m_hIcon) {
        ::DrawIconEx(dc->m_hDC, rect.left, rect.top, m_hIcon, rect.Width(), rect.Height(), 0, nullptr, DI_NORMAL);
    } else {
        m_bitmap.DrawInRect(dc, rect, 0, CZavuToolBarImages::Align::Stretch, CZavuToolBarImages::Align::Stretch);
    }
}

void CZavuCaptionBar::OnDrawButton(CDC* dc, CRect rect, const CString& label, BOOL enabled) {
    const COLORREF color =
        Look()->OnFillCaptionBarButton(dc, this, rect, IsDown(kButton), m_nHot == kButton, !enabled, m_bArrow, FALSE);
    if (color != CLR_NONE) {
        dc->SetTextColor(color);
    }
    CRect text = rect;
    text.DeflateRect(m_nSpacing + (m_bMessageBar ? ButtonPadding() : 0), 0);
    text.right -= HasArrow() ? ButtonPadding() : 0;
    dc->DrawText(label, &text, kOneLine);
    if (HasArrow()) {
        DrawArrow(dc, CRect(text.right, rect.top, rect.right, rect.bottom));
    }
    if (m_nCommand != 0 && enabled) {
        Look()->OnDrawCaptionBarButtonBorder(dc, this, rect, IsDown(kButton), m_nHot == kButton, FALSE, m_bArrow,
                                             FALSE);
    }
}

void CZavuCaptionBar::DrawArrow(CDC* dc, const CRect& rect) const {
    const int half = GlobalData().Scale(3);
    const CPoint middle = rect.CenterPoint();
    const POINT corners[] = {{middle.x - half, middle.y - half / 3},
                             {middle.x + half, middle.y - half / 3},
                             {middle.x, middle.y + half * 2 / 3}};
    CBrush brush(GlobalData().IsHighContrast() ? GlobalData().clrWindowText : dc->GetTextColor());
    const int state = dc->SaveDC();
    dc->SelectObject(&brush);
    dc->SelectStockObject(NULL_PEN);
    dc->Polygon(corners, 3);
    dc->RestoreDC(state);
}

// ---- the mouse ----

int CZavuCaptionBar::HitTestLink(CPoint point) const {
    const auto link = std::ranges::find_if(m_links, [point](const CRect& rect) { return rect.PtInRect(point); });
    return link == m_links.end() ? kNothing : static_cast<int>(link - m_links.begin());
}

void CZavuCaptionBar::SetHot(int part) {
    if (std::exchange(m_nHot, part) != part) {
        Invalidate();
    }
}

void CZavuCaptionBar::OnMouseMove(UINT keys, CPoint point) {
    CZavuControlBar::OnMouseMove(keys, point);
    Track(point);
}

void CZavuCaptionBar::Track(CPoint point) {
    const bool isOnButton = m_nCommand != 0 && m_bButtonEnabled && m_rectButton.PtInRect(point);
    SetHot(isOnButton ? kButton : m_rectClose.PtInRect(point) ? kClose : HitTestLink(point));
    TrackMouseLeave(this);
}

void CZavuCaptionBar::OnMouseLeave() {
    m_press.End();
    SetHot(kNothing);
}

void CZavuCaptionBar::OnLButtonDown(UINT keys, CPoint point) {
    CZavuControlBar::OnLButtonDown(keys, point);
    Track(point);
    if (m_nHot == kButton && m_bArrow) {
        // The menu takes the mouse.
        m_press.Note(*this, m_nHot);
        RedrawWindow();
        const CZavuWeakPtr alive(this);
        GetOwner()->SendMessage(WM_COMMAND, m_nCommand);
        // The press is over when a menu has opened and closed again, perhaps by a second click on the button.
        if (alive && !m_press) {
            CRect button = m_rectButton;
            ClientToScreen(&button);
            ForgetClosingPress(button);
        }
    } else if (m_nHot != kNothing) {
        m_press.Begin(*this, m_nHot);
        RedrawWindow();
    }
}

void CZavuCaptionBar::OnLButtonUp(UINT keys, CPoint point) {
    CZavuControlBar::OnLButtonUp(keys, point);
    const int part = m_press.Release(m_nHot) ? m_nHot : kNothing;
    Invalidate();
    if (part == kButton && !m_bArrow) {
        GetOwner()->SendMessage(WM_COMMAND, m_nCommand);
    } else if (part == kClose && CanHideOnClose()) {
        ShowControlBar(FALSE);
    } else if (part >= 0) {
        GetOwner()->SendMessage(ROVA_ON_CLICK_CAPTIONBAR_HYPERLINK, static_cast<WPARAM>(part));
    }
}

BOOL CZavuCaptionBar::OnSetCursor(CWnd*, UINT, UINT) {
    if (m_nHot < 0) {
        return static_cast<BOOL>(Default());
    }
    ::SetCursor(GlobalData().GetHandCursor());
    return TRUE;
}

// ---- tooltips ----

LRESULT CZavuCaptionBar::OnUpdateToolTips(WPARAM types, LPARAM) {
    if ((types & kToolTipType) && CZavuToolTipManager::CreateToolTip(m_pToolTip, this, kToolTipType)) {
        m_pToolTip->SetMaxTipWidth(GlobalData().Scale(640));
        for (const UINT_PTR tool : {kCloseTool, kTextTool, kImageTool, kButtonTool}) {
            m_pToolTip->AddTool(this, LPSTR_TEXTCALLBACK, CRect(), tool);
        }
        UpdateToolRects();
    }
    return 0;
}

void CZavuCaptionBar::UpdateToolRects() {
    if (m_pToolTip && m_pToolTip->m_hWnd) {
        m_pToolTip->SetToolRect(this, kCloseTool, m_rectClose);
        m_pToolTip->SetToolRect(this, kTextTool, m_bTextCut ? m_rectText : CRect());
        m_pToolTip->SetToolRect(this, kImageTool, m_strImageTip.IsEmpty() ? CRect() : m_rectImage);
        m_pToolTip->SetToolRect(this, kButtonTool, m_strButtonTip.IsEmpty() ? CRect() : m_rectButton);
    }
}

BOOL CZavuCaptionBar::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    const UINT_PTR tool = header->idFrom;
    if (!m_pToolTip || header->hwndFrom != m_pToolTip->m_hWnd || CZavuPopupMenus::GetActiveMenu() ||
        tool < kCloseTool || tool > kButtonTool) {
        return FALSE;
    }
    const CString tips[] = {LibraryString(IDS_ZAVU_CLOSE), m_strText, m_strImageTip, m_strButtonTip};
    if (auto* const rich = dynamic_cast<CZavuToolTipCtrl*>(m_pToolTip); rich && tool >= kImageTool) {
        rich->SetDescription(tool == kImageTool ? m_strImageDescription : m_strButtonDescription);
    }
    CZavuCaptionButtons::AnswerToolTip(header, tips[tool - kCloseTool]);
    return TRUE;
}

BOOL CZavuCaptionBar::PreTranslateMessage(MSG* message) {
    RelayInputToToolTip(m_pToolTip, message);
    if (windows::PressOf(message->message) == WM_LBUTTONDOWN && message->hwnd == m_hWnd &&
        m_rectClose.PtInRect(CPoint(message->lParam)) && IsLateClosingPress(*message, true)) {
        return TRUE;
    }
    return CZavuControlBar::PreTranslateMessage(message);
}
