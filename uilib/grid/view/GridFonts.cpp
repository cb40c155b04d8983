#include "uilib/grid/view/GridFonts.h"

#include <cmath>

#include "platform/app/controls/Edit.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/GridCtrl.h"

void CreateDerivedFont(CFont& font, HFONT model, double scale, int weight) {
    LOGFONT record{};
    ::GetObject(model, sizeof record, &record);
    // A height of 0 would stand for the usual one.
    const auto height = static_cast<LONG>(record.lfHeight * scale);
    record.lfHeight = height != 0 || record.lfHeight == 0 ? height : -1;
    record.lfWidth = static_cast<LONG>(record.lfWidth * scale);
    record.lfWeight = weight != 0 ? weight : record.lfWeight;
    font.DeleteObject();
    font.CreateFontIndirect(&record);
}

HFONT CZavuGridFonts::GetBaseFont() const {
    if (::GetObjectType(m_hBaseFont) == OBJ_FONT) {
        return m_hBaseFont;
    }
    return m_bUseSystemFont ? static_cast<HFONT>(::GetStockObject(DEFAULT_GUI_FONT)) : HFONT(GlobalData().fontRegular);
}

HFONT CZavuGridFonts::GetTextFont() const {
    const HFONT printed = m_Grid.GetPrinterFont(false);
    return printed ? printed : GetScreenFont();
}

HFONT CZavuGridFonts::GetScreenFont() const {
    return m_fontScaled.m_hObject ? HFONT(m_fontScaled) : GetBaseFont();
}

HFONT CZavuGridFonts::GetBoldFont(BOOL scaled) const {
    if (const HFONT printed = m_Grid.GetPrinterFont(true)) {
        return printed;
    }
    return scaled && m_fontScaledBold.m_hObject ? m_fontScaledBold : m_fontBold;
}

HFONT CZavuGridFonts::GetUnderlineFont(BOOL scaled) const {
    if (scaled && m_fontScaledUnderline.m_hObject) {
        return m_fontScaledUnderline;
    }
    return m_bUseSystemFont ? GlobalData().fontDefaultGUIUnderline : GlobalData().fontUnderline;
}

void CZavuGridFonts::CreateFonts() {
    CleanUpFonts();
    CreateDerivedFont(m_fontBold, GetBaseFont(), 1.0, FW_BOLD);
}

void CZavuGridFonts::CreateScaledFonts() {
    for (CFont* font : {&m_fontScaled, &m_fontScaledBold, &m_fontScaledUnderline}) {
        font->DeleteObject();
    }
    if (m_dblScale != 1.0) {
        CreateDerivedFont(m_fontScaled, GetBaseFont(), m_dblScale);
        CreateDerivedFont(m_fontScaledBold, GetBaseFont(), m_dblScale, FW_BOLD);
        CreateDerivedFont(m_fontScaledUnderline, GetUnderlineFont(FALSE), m_dblScale);
    }
}

void CZavuGridFonts::CleanUpFonts() {
    m_fontBold.DeleteObject();
}

void CZavuGridFonts::CalcEditMargins() {
    constexpr int kAnyWidth = 100;
    const int rowHeight = m_Grid.GetRowHeight();
    CEdit edit;
    if (!m_Grid.m_hWnd ||
        !edit.Create(WS_CHILD, CRect(0, 0, kAnyWidth, rowHeight + 2), &m_Grid, CZavuGridCtrl::kNoId)) {
        return;
    }
    edit.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(GetTextFont()));
    const auto margins = static_cast<DWORD_PTR>(edit.SendMessage(EM_GETMARGINS));
    CRect client;
    edit.GetClientRect(&client);
    m_rectEditMargins.SetRect(LOWORD(margins), std::max(0, (rowHeight - client.Height() + 3) / 2), HIWORD(margins), 0);
}

void CZavuGridFonts::UpdateFonts() {
    CreateFonts();
    CreateScaledFonts();
    m_Grid.SetRowHeight();
    CalcEditMargins();
    m_Grid.UpdateFilterBarFonts();
    m_Grid.AdjustLayout();
}

// ---- zoom ----

int CZavuGridFonts::Zoomed(int pixels) const {
    // Products such as 1.1 * 100 lie a hair above the whole number.
    constexpr double kHair = 1e-9;
    return m_dblScale == 1.0 ? pixels : static_cast<int>(std::ceil(m_dblScale * pixels - kHair));
}

void CZavuGridFonts::SetScale(double scale, BOOL notify, CPoint anchor) {
    const CZavuGridOptions& options = m_Grid.m_Options;
    scale = scale < options.minScale ? options.minScale : std::min(scale, options.maxScale);
    if (scale == m_dblScale || !(scale > 0)) {
        return;
    }
    const double ratio = scale / m_dblScale;
    const int formerRowHeight = m_Grid.GetRowHeight();
    m_dblScale = scale;
    if (anchor != CPoint(0, 0) && formerRowHeight > 0) {
        // Rows grow less than their text, since the space around it stays: after thousands of rows that counts.
        CreateScaledFonts();
        m_Grid.SetRowHeight();
        m_Grid.ScaleScrollPositions(ratio, static_cast<double>(m_Grid.GetRowHeight()) / formerRowHeight, anchor);
    }
    UpdateFonts();
    if (notify) {
        m_Grid.TellOwner(ROVA_GRID_SCALE_CHANGED, 0, reinterpret_cast<LPARAM>(&m_Grid));
    }
}
