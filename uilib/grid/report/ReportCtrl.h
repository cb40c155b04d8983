#pragma once

#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/report/ReportRow.h"

/// A grid as a list to read: whole rows without lines, groups as captions, and a few lines of each row's description
/// under its values. Its rows are `CZavuReportRow`s. The user changes nothing in it, check boxes included, unless a
/// derived class answers TRUE in `IsEditable`.
class CZavuReportCtrl : public CZavuGridCtrl {
    DECLARE_DYNCREATE(CZavuReportCtrl)

public:
    static constexpr UINT kPreviewFormat = DT_WORDBREAK | DT_NOPREFIX | DT_END_ELLIPSIS;

    CZavuReportCtrl();

    // ---- the preview of descriptions ----

    /// Measures all rows anew.
    void EnablePreviewRow(BOOL enable = TRUE, int lines = 3);
    BOOL IsPreviewRowEnabled() const override { return m_bPreview; }
    /// -1: half a row's height.
    void SetPreviewMargins(int left, int right);
    /// The text begins under the first marked column.
    bool m_bAlignPreview = false;
    CRect GetPreviewTextMargins(const CZavuGridRow* row) const override;
    /// The most that a row grows by, on the device; 0 without previews.
    int GetPreviewHeight() const { return IsPrinting() ? m_nPrintedPreviewHeight : m_nPreviewHeight; }
    /// What a row with this description grows by.
    int MeasurePreview(const CString& text, int width);

    void SetDefaultSettings() override;
    CZavuGridRow* CreateRowObject() override { return new CZavuReportRow; }
    CZavuGridRow* CreateGroupRow(const CString& caption) override { return new CZavuReportRow(caption); }
    int GetHierarchyLevelOffset() const override { return 0; }
    int GetExtraHierarchyOffset() const override;
    void SetRowHeight() override;
    void OnUpdateHeader() override;
    BOOL IsReport() const override { return TRUE; }
    BOOL IsRowExtraLinesAllowed() const override { return FALSE; }
    bool IsLibraryClass() const override { return typeid(*this) == typeid(CZavuReportCtrl); }
    BOOL IsEditable() const override { return FALSE; }
    /// No line shows where the columns end.
    BOOL CanResizeColumnsInRowsArea() const override { return FALSE; }
    BOOL IsSelectionFrameEnabled() const override { return FALSE; }

protected:
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    void SetReportOptions();

    bool m_bPreview = false;
    int m_nPreviewLines = 3;
    int m_nPreviewHeight = 0;
    int m_nPrintedPreviewHeight = 0;
    int m_nPreviewLeft = -1;
    int m_nPreviewRight = -1;
    CDC m_dcMeasure;  ///< made when it is first needed
};
