#pragma once

#include <vector>

#include "platform/base/text/String.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that writes the rows that are shown as an HTML table or as delimited text. All of it appends. A
/// text that is being typed in the grid is stored first.
class CZavuGridExport {
public:
    enum ExportFlags : DWORD {
        ExportSeparated = 0x01,  ///< by the separator of the options, with quoted fields
        ExportTabbed = 0x02,
        ExportHTML = 0x10,
    };

    virtual void ExportRangeToHTML(CString& html, const CZavuGridRange& range, DWORD reserved = 0);
    /// One table with the rows and columns that any of the ranges covers. What none covers is empty.
    void ExportRangesToHTML(CString& html, const std::vector<CZavuGridRange>& ranges);
    virtual void ExportToHTML(CString& html, DWORD reserved = 0);
    /// All its items, by index.
    virtual void ExportHTMLRow(CZavuGridRow* row, CString& html, DWORD reserved = 0);
    /// Text that looks like a tag or an entity arrives as it stands in the cell.
    virtual void EscapeHTML(CString& text) const;

    /// Without a line break at the end. An empty cell keeps its line.
    virtual void ExportRangeToText(CString& text, const CZavuGridRange& range, DWORD flags);
    /// The same table as text.
    void ExportRangesToText(CString& text, const std::vector<CZavuGridRange>& ranges, DWORD flags);
    /// All rows and columns that are shown, below a line with the names of the columns.
    void ExportToText(CString& text, DWORD flags);
    /// Whether the ranges hold any cell. Headings of groups have none.
    bool HasItemsIn(const std::vector<CZavuGridRange>& ranges) const;
    virtual void QuoteTextField(CString& text, DWORD flags) const;
    virtual void GetTextSeparator(CString& separator, DWORD flags) const;

protected:
    explicit CZavuGridExport(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridExport() = default;

private:
    /// Neighbouring rows of which the same columns are exported.
    struct Band {
        int top = 0;
        int bottom = 0;
        std::vector<int> columns;  ///< those of the table; -1: left empty here
    };
    struct Table {
        std::vector<int> columns;
        std::vector<Band> bands;
    };
    Table TableOf(const CZavuGridRange& range) const;
    Table TableOf(const std::vector<CZavuGridRange>& ranges) const;

    void StoreTyped();
    void AppendHTML(CString& html, const Table& table) const;
    template <class Columns>
    void AppendHTMLRow(std::u16string& html, const CZavuGridRow& row, const Columns& columns, CString& room) const;
    void AppendText(CString& text, const Table& table, DWORD flags) const;

    CZavuGridRange GetShownRange() const;

    CZavuGridCtrl& m_Grid;
};
