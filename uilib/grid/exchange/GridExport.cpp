#include "uilib/grid/exchange/GridExport.h"

#include <ranges>

#include "uilib/grid/GridCtrl.h"

namespace {

bool NeedsEscaping(std::u16string_view text) {
    return std::ranges::any_of(text, [](WCHAR c) { return c == u'<' || c == u'>'; });
}

bool NeedsQuotes(std::u16string_view text) {
    return std::ranges::any_of(text,
                               [](WCHAR c) { return c == u';' || c == u',' || c == u'"' || c == u'\n' || c == u'\r'; });
}

CString StringOf(std::u16string_view text) {
    return {text.data(), static_cast<int>(text.size())};
}

void Append(CString& target, std::u16string_view text) {
    target.Append(text.data(), static_cast<int>(text.size()));
}

}  // namespace

// ---- HTML ----

template <class Columns>
void CZavuGridExport::AppendHTMLRow(std::u16string& html, const CZavuGridRow& row, const Columns& columns,
                                    CString& room) const {
    const bool isHooked = !m_Grid.IsLibraryClass();
    bool isOpen = false;
    for (const int column : columns) {
        CZavuGridItem* item = row.GetItem(column);
        if (!item) {
            continue;
        }
        html += std::exchange(isOpen, true) ? u"  <TD>" : u" <TR>\r\n  <TD>";
        std::u16string_view text = item->PeekLabel(room);
        text = text.empty() ? u"&nbsp;" : text;
        if (isHooked || NeedsEscaping(text)) {
            CString escaped = StringOf(text);
            EscapeHTML(escaped);
            html += escaped.View();
        } else {
            html += text;
        }
        html += u"</TD>\r\n";
    }
    html += isOpen ? u" </TR>\r\n" : u"";
}

void CZavuGridExport::ExportRangeToHTML(CString& html, const CZavuGridRange& range, DWORD) {
    const auto columns = m_Grid.GetColumnsInfoConst().GetColumnsBetween(range.m_nLeft, range.m_nRight);
    std::u16string table = u"<TABLE BORDER=1>\r\n <TR>\r\n";
    for (const int column : columns) {
        CString caption = m_Grid.GetColumnName(column);
        EscapeHTML(caption);
        table.append(u"  <TH>").append(caption.View()).append(u"</TH>\r\n");
    }
    table += u"</TR>\r\n";
    CString room;
    const CZavuGridRange rows = range.Normalized();
    m_Grid.ForEachRow(rows.m_nTop, rows.m_nBottom, [&](const CZavuGridRow& row) {
        AppendHTMLRow(table, row, columns, room);
        return true;
    });
    Append(html, table.append(u"</TABLE>\r\n"));
}

CZavuGridRange CZavuGridExport::GetShownRange() const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    return {columns.GetFirstVisibleColumn(), 0, columns.GetLastVisibleColumn(), m_Grid.CountShownRows() - 1};
}

void CZavuGridExport::ExportToHTML(CString& html, DWORD reserved) {
    ExportRangeToHTML(html, GetShownRange(), reserved);
}

void CZavuGridExport::ExportHTMLRow(CZavuGridRow* row, CString& html, DWORD) {
    std::u16string cells;
    CString room;
    AppendHTMLRow(cells, *row, std::views::iota(0, row->GetItemCount()), room);
    Append(html, cells);
}

void CZavuGridExport::EscapeHTML(CString& text) const {
    text.Replace(u"<", u"&lt;");
    text.Replace(u">", u"&gt;");
}

// ---- delimited text ----

void CZavuGridExport::ExportRangeToText(CString& text, const CZavuGridRange& range, DWORD flags) {
    constexpr std::u16string_view kLineBreak = u"\r\n";
    const auto columns = m_Grid.GetColumnsInfoConst().GetColumnsBetween(range.m_nLeft, range.m_nRight);
    const bool isHooked = !m_Grid.IsLibraryClass();
    CString separator;
    GetTextSeparator(separator, flags);
    CString room;
    std::u16string lines;
    const auto appendField = [&](std::u16string_view field) {
        if (isHooked || ((flags & ExportSeparated) && NeedsQuotes(field))) {
            CString quoted = StringOf(field);
            QuoteTextField(quoted, flags);
            lines += quoted.View();
        } else {
            lines += field;
        }
    };
    const CZavuGridRange rows = range.Normalized();
    m_Grid.ForEachRow(rows.m_nTop, rows.m_nBottom, [&](const CZavuGridRow& row) {
        const std::size_t before = lines.size();
        lines += before > 0 || !text.IsEmpty() ? kLineBreak : u"";
        const std::size_t start = lines.size();
        bool isFirst = true;
        for (const int column : columns) {
            if (CZavuGridItem* item = row.GetItem(column)) {
                lines += std::exchange(isFirst, false) ? u"" : separator.View();
                appendField(item->PeekLabel(room));
            }
        }
        if (lines.size() == start) {
            lines.resize(before);
        }
        return true;
    });
    Append(text, lines);
}

void CZavuGridExport::ExportToText(CString& text, DWORD flags) {
    CString separator;
    GetTextSeparator(separator, flags);
    CString before = text.IsEmpty() ? u"" : u"\r\n";
    for (const int column : m_Grid.GetColumnsInfoConst().GetShownColumns()) {
        CString name = m_Grid.GetColumnName(column);
        QuoteTextField(name, flags);
        text += before + name;
        before = separator;
    }
    ExportRangeToText(text, GetShownRange(), flags);
}

void CZavuGridExport::QuoteTextField(CString& text, DWORD flags) const {
    if ((flags & ExportSeparated) && NeedsQuotes(text.View())) {
        text.Replace(u"\"", u"\"\"");
        text = u'"' + text + u'"';
    }
}

void CZavuGridExport::GetTextSeparator(CString& separator, DWORD flags) const {
    separator =
        (flags & ExportSeparated) ? m_Grid.m_Options.exportSeparator : CString((flags & ExportTabbed) ? u"\t" : u"");
}
