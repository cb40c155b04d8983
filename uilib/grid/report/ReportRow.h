#pragma once

#include "uilib/grid/rows/GridRow.h"

/// A row of a report: values with a description under them, or a group with a name.
class CZavuReportRow : public CZavuGridRow {
    DECLARE_SERIAL(CZavuReportRow)

public:
    CZavuReportRow() = default;
    /// Allows sub-rows.
    explicit CZavuReportRow(const CString& name, DWORD_PTR data = 0) : CZavuGridRow(name, data), m_strName(name) {}

    CString GetName() override { return m_strName; }
    void SetName(const CString& name) override { m_strName = name; }
    CString GetDescription() const override { return m_strDescription; }
    /// A row that was laid out keeps its height, until `ForgetPreviewHeight`.
    void SetDescription(const CString& description) { m_strDescription = description; }
    void ForgetPreviewHeight() { m_nPreviewHeight = -1; }

    BOOL HasValueField() const override { return GetItemCount() > 0; }
    int GetHierarchyLevel() const override;
    void OnAdjustRowRect(CRect& rect) const override;
    CRect GetNameTooltipRect() override;
    void OnDrawName(CDC* dc, CRect rect) override;
    void OnDrawPreview(CDC* dc, CRect rect) override;
    void OnDrawExpandBox(CDC* dc, CRect rect) override;
    void OnPrintName(CDC* dc, CRect rect) override;
    BOOL ReadFromArchive(CArchive& archive, BOOL testOnly) override;
    void WriteToArchive(CArchive& archive) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;

private:
    /// How far below the top of a group row its name and expand box begin.
    int GetGroupDrop() const;
    /// Without the line above, and without the indent.
    CRect GetPreviewRect(CRect row) const;
    int MeasurePreview(const CRect& row) const;
    /// Answers the colour of the text.
    COLORREF FillCaption(CDC* dc, CRect rect) const;
    void FillPrintedCaption(CDC* dc, CRect rect) const;

    CString m_strName;
    CString m_strDescription;
    mutable int m_nPreviewHeight = -1;
};
