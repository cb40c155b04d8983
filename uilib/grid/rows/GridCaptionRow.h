/*
 * Makes a row of nothing but a title: it has no value field, refuses selection, and turns down
 * both ways into editing, by `OnEdit` and by a typed character.
 */
#pragma once

#include "uilib/grid/rows/GridRow.h"

/// A title among the rows. It cannot be edited, and the keyboard steps over it.
class CZavuGridCaptionRow : public CZavuGridRow {
    DECLARE_SERIAL(CZavuGridCaptionRow)

public:
    // The number picks the base constructor for a plain row; passing the caption there would make
    // this a group.
    explicit CZavuGridCaptionRow(const CString& caption = CString(), DWORD_PTR data = 0)
        : CZavuGridRow(0, data), m_strCaption(caption) {}

    CString GetName() override { return m_strCaption; }
    BOOL HasValueField() const override { return FALSE; }
    BOOL IsSelectable() const override { return FALSE; }
    void OnDrawName(CDC* dc, CRect rect) override;
    void OnPrintName(CDC* dc, CRect rect) override { PrintName(dc, m_strCaption, rect); }
    BOOL OnEdit(const CPoint*) override { return FALSE; }
    BOOL PushChar(UINT) override { return FALSE; }
    BOOL ReadFromArchive(CArchive& archive, BOOL testOnly) override;
    void WriteToArchive(CArchive& archive) override;

private:
    CString m_strCaption;
};
