#include "uilib/controls/tips/ToolTipCtrl.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/display/Metrics.h"
#include "uilib/controls/SafeHwnd.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/VisualManager.h"

namespace {

COLORREF OrInfoText(COLORREF color) {
    return color == CLR_NONE ? ::GetSysColor(COLOR_INFOTEXT) : color;
}

CString WithoutTabs(CString text) {
    text.Replace(u"\t", u"    ");
    return text;
}

bool HasDelays(const ToolTipParams& params) {
    return params.automaticDelay || params.autoPopDelay || params.initialDelay || params.reshowDelay;
}

CSize DrawBlock(CDC* dc, const CString& text, CRect rect, UINT format, BOOL calculateOnly) {
    const int height = dc->DrawText(text, &rect, format | (calculateOnly ? DT_CALCRECT : 0));
    return {rect.Width(), height};
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuToolTipCtrl, CToolTipCtrl)

BEGIN_MESSAGE_MAP(CZavuToolTipCtrl, CToolTipCtrl)
ON_WM_CREATE()
ON_NOTIFY_REFLECT(TTN_SHOW, OnShow)
ON_NOTIFY_REFLECT(TTN_POP, OnPop)
END_MESSAGE_MAP()

// ---- parameters ----

void CZavuToolTipCtrl::SetParams(const ToolTipParams* params) {
    const ToolTipParams former = m_Params;
    m_Params = params ? *params : ToolTipParams();
    m_bResetDelays = HasDelays(former) && !HasDelays(m_Params);
    if (m_hWnd) {
        ModifyStyle(TTS_BALLOON, m_Params.isBalloon ? TTS_BALLOON : 0);
        ApplyDelayTimes();
    }
}

int CZavuToolTipCtrl::OnCreate(LPCREATESTRUCT create) {
    const int result = CZavuDrawnControl::OnCreate(create);
    if (result != -1) {
        m_hwndParent = create->hwndParent;
        ModifyStyle(TTS_BALLOON, m_Params.isBalloon ? TTS_BALLOON : 0);
        // With any width the control breaks lines where the text does, and first places what is as wide as our tip.
        constexpr int kAnyWidth = 0x7FFF;
        SetMaxTipWidth(kAnyWidth);
        ApplyDelayTimes();
    }
    return result;
}

void CZavuToolTipCtrl::ApplyDelayTimes() {
    if (m_bResetDelays) {
        SetDelayTime(TTDT_AUTOMATIC, -1);
        m_bResetDelays = false;
    } else if (m_Params.automaticDelay) {
        SetDelayTime(TTDT_AUTOMATIC, m_Params.automaticDelay);
    } else {
        const std::pair<DWORD, int> delays[] = {{TTDT_AUTOPOP, m_Params.autoPopDelay},
                                                {TTDT_INITIAL, m_Params.initialDelay},
                                                {TTDT_RESHOW, m_Params.reshowDelay}};
        for (const auto& [kind, delay] : delays) {
            if (delay) {
                SetDelayTime(kind, delay);
            }
        }
    }
}

void CZavuToolTipCtrl::SetDescription(const CString& text) {
    m_strDescription = WithoutTabs(text);
}

CString CZavuToolTipCtrl::GetLabel() const {
    CString text;
    GetWindowText(text);
    return text;
}

void CZavuToolTipCtrl::SetLocation(CPoint location) {
    m_Location = location == CPoint(-1, -1) ? std::nullopt : std::optional(location);
}

void CZavuToolTipCtrl::SetHotRibbonButton(CWnd* window, UINT command, LPCTSTR footer) {
    m_hwndRibbon = SafeHwnd(window);
    const bool isCommand = m_hwndRibbon && command != 0 && command != static_cast<UINT>(-1);
    m_strFooter = isCommand ? footer : nullptr;
}

// ---- the picture ----

CZavuToolTipSource* CZavuToolTipCtrl::GetSource() const {
    return dynamic_cast<CZavuToolTipSource*>(FromHandlePermanent(m_hwndRibbon ? m_hwndRibbon : m_hwndParent));
}

CSize CZavuToolTipCtrl::GetIconSize() {
    CZavuToolTipSource* const source = GetSource();
    return source ? source->GetTipImageSize() : CSize(0, 0);
}

BOOL CZavuToolTipCtrl::OnDrawIcon(CDC* dc, CRect rect) {
    CZavuToolTipSource* const source = GetSource();
    return source && source->DrawTipImage(dc, rect);
}

// ---- size and place ----

bool CZavuToolTipCtrl::HasLargeImage() const {
    constexpr int kSmallImage = 32;
    return m_sizeImage.cx > GlobalData().Scale(kSmallImage);
}

CSize CZavuToolTipCtrl::Measure() {
    CClientDC dc(this);
    CRect client;
    GetClientRect(&client);
    const int horzMargin = GetHorzMargin();
    const int vertMargin = GetVertMargin();

    m_sizeImage = m_Params.drawIcon ? GetIconSize() : CSize(0, 0);
    CSize size = OnDrawLabel(&dc, client, TRUE);
    if (HasDescription()) {
        const CSize description = OnDrawDescription(&dc, client, TRUE);
        size = {std::max(size.cx, description.cx), size.cy + 2 * vertMargin + description.cy};
    }
    size.cy = std::max(size.cy, m_sizeImage.cy);
    if (!m_strFooter.IsEmpty()) {
        const CSize footer = OnDrawFooter(&dc, client, TRUE);
        size = {std::max(size.cx, footer.cx), size.cy + footer.cy + vertMargin};
    }
    if (m_sizeImage.cx > 0) {
        size.cx += m_sizeImage.cx + horzMargin;
    }
    CRect margin;
    GetMargin(&margin);
    size += CSize(2 * horzMargin + margin.left + margin.right, 2 * vertMargin + margin.top + margin.bottom);
    if (HasDescription()) {
        size.cx = std::max<LONG>(size.cx, GetFixedWidth());
    }
    return size;
}

/// The tip has its text and a first place. The answer says whether it stands where it shall.
void CZavuToolTipCtrl::OnShow(NMHDR*, LRESULT* result) {
    *result = FALSE;
    if (m_Params.followsVisualManager) {
        ToolTipParams params;
        CZavuVisualManager::GetInstance()->GetToolTipParams(params, static_cast<UINT>(-1));
        params.followsVisualManager = TRUE;
        SetParams(&params);
    }
    if (m_Params.isBalloon) {
        return;
    }
    const CSize size = Measure();
    const CPoint cursor = CursorPosition();
    CRect window;
    GetWindowRect(&window);
    CPoint place = m_Location.value_or(window.TopLeft());
    bool isPlaced = m_Location.has_value();

    const CRect work = CZavuGlobalUtils::GetWorkArea(window.TopLeft());
    constexpr int kGap = 2;
    const int lowest =
        std::max(place.y + GlobalData().Scale(kGap), cursor.y + ::GetSystemMetrics(SM_CYCURSOR)) + size.cy;
    if (lowest > work.bottom) {
        // Above the ribbon, so that it covers none of it.
        CRect ribbon;
        const bool isByRibbon = m_Location && m_hwndRibbon && ::GetWindowRect(m_hwndRibbon, &ribbon);
        place.y = std::max(work.top, (isByRibbon ? ribbon.top : cursor.y - 1) - size.cy);
        isPlaced = true;
    }
    if (place.x + GlobalData().Scale(kGap) + size.cx > work.right) {
        place.x = std::max(work.left, (isPlaced ? cursor.x : work.right) - size.cx - 1);
        isPlaced = true;
    }
    SetWindowPos(&wndTop, place.x, place.y, size.cx, size.cy,
                 SWP_NOOWNERZORDER | SWP_NOACTIVATE | (isPlaced ? 0 : SWP_NOMOVE));
    *result = isPlaced;
}

void CZavuToolTipCtrl::OnPop(NMHDR*, LRESULT* result) {
    if (CZavuToolTipSource* const source = GetSource(); source && m_hwndRibbon) {
        source->OnTipGone();
    }
    m_hwndRibbon = nullptr;
    m_strFooter.Empty();
    m_strDescription.Empty();
    m_Location.reset();
    *result = 0;
}

// ---- painting ----

void CZavuToolTipCtrl::OnDraw(CDC* dc) {
    const int horzMargin = GetHorzMargin();
    const int vertMargin = GetVertMargin();
    CRect client;
    GetClientRect(&client);
    CRect margin;
    GetMargin(&margin);
    CRect rect = client;
    rect.DeflateRect(margin.left + horzMargin, margin.top + vertMargin, margin.right + horzMargin,
                     margin.bottom + vertMargin);

    COLORREF lineColor = OrInfoText(m_Params.borderColor);
    COLORREF textColor = OrInfoText(m_Params.textColor);
    OnFillBackground(dc, client, textColor, lineColor);
    CPen pen(PS_SOLID, 1, lineColor);
    CPen* const formerPen = dc->SelectObject(&pen);
    OnDrawBorder(dc, client, lineColor);

    int belowIcon = 0;
    if (m_sizeImage.cx > 0 && m_sizeImage.cy > 0) {
        OnDrawIcon(dc, CRect(rect.TopLeft(), m_sizeImage));
        belowIcon = rect.top + m_sizeImage.cy + vertMargin;
        rect.left += m_sizeImage.cx + horzMargin;
    }
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(textColor);
    int y = rect.top + OnDrawLabel(dc, rect, FALSE).cy + vertMargin * 3 / 2;
    if (HasDescription()) {
        if (m_Params.drawSeparator) {
            OnDrawSeparator(dc, rect.left, rect.right, y - vertMargin / 2);
        }
        y += OnDrawDescription(dc, CRect(rect.left, y, rect.right, rect.bottom), FALSE).cy + vertMargin;
    }
    if (!m_strFooter.IsEmpty()) {
        y = std::max(y, belowIcon);
        const COLORREF color = m_Params.borderColor == CLR_NONE
                                   ? CZavuVisualManager::GetInstance()->GetToolTipFrameColor()
                                   : m_Params.borderColor;
        CZavuDrawManager(*dc).DrawLine(client.left + 1, y, client.right - 2, y, color);
        OnDrawFooter(dc, CRect(client.left + horzMargin, y, client.right - horzMargin, client.bottom), FALSE);
    }
    dc->SelectObject(formerPen);
}

void CZavuToolTipCtrl::OnFillBackground(CDC* dc, CRect rect, COLORREF& textColor, COLORREF& lineColor) {
    if (m_Params.fillColor == CLR_NONE) {
        CZavuVisualManager::GetInstance()->OnFillToolTip(dc, this, rect, textColor, lineColor);
    } else if (m_Params.gradientColor == CLR_NONE) {
        CZavuDrawManager(*dc).DrawRect(rect, m_Params.fillColor, CLR_NONE);
    } else {
        constexpr int kDownwards = 90;
        CZavuDrawManager(*dc).FillGradientAngle(rect, m_Params.gradientColor, m_Params.fillColor,
                                                m_Params.gradientAngle == -1 ? kDownwards : m_Params.gradientAngle);
    }
}

void CZavuToolTipCtrl::OnDrawBorder(CDC* dc, CRect rect, COLORREF lineColor) {
    const CSize corner = CZavuVisualManager::GetInstance()->GetToolTipBorderSize(this);
    const int across = corner.cx / 2;
    const int along = corner.cy / 2;
    if (across == 0 || along == 0) {
        dc->Draw3dRect(&rect, lineColor, lineColor);
        return;
    }
    const int right = rect.right - 1;
    const int bottom = rect.bottom - 1;
    const POINT outline[] = {
        {rect.left + across, rect.top}, {right - across, rect.top},    {right, rect.top + along},
        {right, bottom - along},        {right - across, bottom},      {rect.left + across, bottom},
        {rect.left, bottom - along},    {rect.left, rect.top + along}, {rect.left + across, rect.top}};
    dc->Polyline(outline, static_cast<int>(std::size(outline)));
}

CSize CZavuToolTipCtrl::OnDrawLabel(CDC* dc, CRect rect, BOOL calculateOnly) {
    const CString label = WithoutTabs(GetLabel());
    CFont& font = m_Params.boldLabel && HasDescription() ? GlobalData().fontBold : GlobalData().fontTooltip;
    CFont* const former = dc->SelectObject(&font);
    const bool hasLines = label.Find(u'\n') >= 0;
    // A single line is often the text of a menu item, with the mark of its key.
    UINT format = hasLines || m_hwndRibbon ? DT_NOPREFIX : 0;
    if (!hasLines) {
        const bool isAlone = !HasDescription() && m_strFooter.IsEmpty();
        format |= DT_SINGLELINE | DT_NOCLIP | (isAlone && !calculateOnly ? DT_VCENTER : 0);
    }
    const CSize size = DrawBlock(dc, label, rect, format, calculateOnly);
    dc->SelectObject(former);
    return size;
}

CSize CZavuToolTipCtrl::OnDrawDescription(CDC* dc, CRect rect, BOOL calculateOnly) {
    if (!m_Params.drawDescription) {
        return {0, 0};
    }
    int width = GlobalData().Scale(m_Params.maxDescriptionWidth);
    if (m_nFixedWidthRegular > 0 && !HasLargeImage()) {
        width = m_nFixedWidthRegular - (m_sizeImage.cx > 0 ? m_sizeImage.cx + GetHorzMargin() : 0);
    }
    rect.right = rect.left + width;
    CFont* const former = dc->SelectObject(&GlobalData().fontTooltip);
    const CSize size = DrawBlock(dc, m_strDescription, rect, DT_WORDBREAK | DT_NOPREFIX, calculateOnly);
    dc->SelectObject(former);
    return size;
}

CSize CZavuToolTipCtrl::OnDrawFooter(CDC* dc, CRect rect, BOOL calculateOnly) {
    CFont* const former = dc->SelectObject(&GlobalData().fontTooltip);
    const CSize size = DrawBlock(dc, m_strFooter, rect, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX, calculateOnly);
    dc->SelectObject(former);
    return size;
}

void CZavuToolTipCtrl::OnDrawSeparator(CDC* dc, int left, int right, int y) {
    dc->MoveTo(left, y);
    dc->LineTo(right, y);
}
