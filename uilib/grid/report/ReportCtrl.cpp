/*
 * Turns a grid into a report by fixing its options and deriving two heights from the normal row
 * height: that of group rows and the most that a description may add to a row. Rows ask
 * `MeasurePreview` how much they grow, and its answer is cut to the limit that `SetRowHeight`
 * stored, so that has to run first. The limits for screen and printer are kept apart, so a print
 * job leaves the screen's layout as it was.
 */
#include "uilib/grid/report/ReportCtrl.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kGroupPadding = 16;
constexpr int kPreviewPadding = 2;

}  // namespace

IMPLEMENT_DYNCREATE(CZavuReportCtrl, CZavuGridCtrl)

BEGIN_MESSAGE_MAP(CZavuReportCtrl, CZavuGridCtrl)
ON_WM_PAINT()
END_MESSAGE_MAP()

CZavuReportCtrl::CZavuReportCtrl() {
    SetReportOptions();
}

void CZavuReportCtrl::SetReportOptions() {
    m_Options.focusRectOnRow = m_Options.wholeRowSelection = m_Options.variableRowHeights = true;
    m_Options.gridLines = m_Options.itemsDrawLines = false;
}

void CZavuReportCtrl::SetDefaultSettings() {
    CZavuGridCtrl::SetDefaultSettings();
    SetReportOptions();
}

void CZavuReportCtrl::OnPaint() {
    SetGroupFillColor(CZavuVisualManager::GetInstance()->GetReportCtrlGroupTextColor());
    CZavuGridCtrl::OnPaint();
}

int CZavuReportCtrl::GetExtraHierarchyOffset() const {
    // The first group level needs no room of its own: at a row height of 20, three group columns
    // give 40, and one or none gives 0.
    return std::max(0, GetColumnsInfoConst().GetGroupColumnCount() - 1) * GetRowHeight();
}

void CZavuReportCtrl::SetRowHeight() {
    CZavuGridCtrl::SetRowHeight();
    if (m_hWnd || IsPrinting()) {
        SetDeviceLargeRowHeight(GetDeviceRowHeight() + ToDeviceY(GlobalData().Scale(kGroupPadding)));
        (IsPrinting() ? m_nPrintedPreviewHeight : m_nPreviewHeight) =
            IsPreviewRowEnabled()
                ? m_nPreviewLines * GetDeviceTextHeight() + ToDeviceY(GlobalData().Scale(kPreviewPadding))
                : 0;
    }
}

// ---- the preview ----

void CZavuReportCtrl::EnablePreviewRow(BOOL enable, int lines) {
    m_bPreview = enable != FALSE;
    m_nPreviewLines = std::max(1, lines);
    // A row keeps the height it once measured, so each has to forget it before the new layout, or
    // the new number of lines would not show.
    for (CZavuGridRow* row : GetAllRows()) {
        if (auto* reportRow = dynamic_cast<CZavuReportRow*>(row)) {
            reportRow->ForgetPreviewHeight();
        }
    }
    AdjustLayout();
}

void CZavuReportCtrl::SetPreviewMargins(int left, int right) {
    m_nPreviewLeft = left;
    m_nPreviewRight = right;
}

void CZavuReportCtrl::OnUpdateHeader() {
    CZavuGridCtrl::OnUpdateHeader();
    if (m_bAlignPreview) {
        m_nPreviewLeft = GetColumnsInfoConst().GetFirstMarkedColumnOffset() + CZavuGridItem::GetTextMargin();
    }
}

CRect CZavuReportCtrl::GetPreviewTextMargins(const CZavuGridRow* row) const {
    const int height = GetRowHeight();
    // Four margins, not a place: the top one is the height of the values or the caption, so that
    // the text begins below them.
    return {m_nPreviewLeft < 0 ? height / 2 : m_nPreviewLeft, row->IsGroup() ? GetDeviceLargeRowHeight() : height,
            m_nPreviewRight < 0 ? height / 2 : m_nPreviewRight, GlobalData().Scale(kPreviewPadding)};
}

int CZavuReportCtrl::MeasurePreview(const CString& text, int width) {
    if (text.IsEmpty() || (!m_dcMeasure.m_hDC && !m_dcMeasure.CreateCompatibleDC(nullptr))) {
        return 0;
    }
    const CZavuObjectScope font(&m_dcMeasure, GetTextFont());
    CRect room(0, 0, width, m_nPreviewHeight);
    const int height = m_dcMeasure.DrawText(text, &room, kPreviewFormat | DT_CALCRECT);
    // With a limit of 41, a text 30 high and a padding of 2 give 32, while one 60 high gives 41
    // and is cut.
    return height > 0 ? std::min(height + GlobalData().Scale(kPreviewPadding), m_nPreviewHeight) : 0;
}
