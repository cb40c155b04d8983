#pragma once

#include "platform/base/text/String.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that writes the rows that are shown as an HTML table or as delimited text. All of it appends.
class CZavuGridExport {
public:
    enum ExportFlags : DWORD {
        ExportSeparated = 0x01,  ///< by the separator of the options, with quoted fields
        ExportTabbed = 0x02,
        ExportHTML = 0x10,
    };

    virtual void ExportRangeToHTML(CString& html, const CZavuGridRange& range, DWORD reserved = 0);
    virtual void ExportToHTML(CString& html, DWORD reserved = 0);
    /// All its items, by index.
    virtual void ExportHTMLRow(CZavuGridRow* row, CString& html, DWORD reserved = 0);
    /// Only the angle brackets: entities in a text stay what they are.
    virtual void EscapeHTML(CString& text) const;

    /// Without a line break at the end. A row that would be an empty line is left out.
    virtual void ExportRangeToText(CString& text, const CZavuGridRange& range, DWORD flags);
    /// All rows and columns that are shown, below a line with the names of the columns.
    void ExportToText(CString& text, DWORD flags);
    virtual void QuoteTextField(CString& text, DWORD flags) const;
    virtual void GetTextSeparator(CString& separator, DWORD flags) const;

protected:
    explicit CZavuGridExport(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridExport() = default;

private:
    template <class Columns>
    void AppendHTMLRow(std::u16string& html, const CZavuGridRow& row, const Columns& columns, CString& room) const;

    CZavuGridRange GetShownRange() const;

    CZavuGridCtrl& m_Grid;
};
