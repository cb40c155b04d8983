#include "bench/ProcessorTime.h"
#include "bench/growth/Growth.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/base/text/HostText.h"
#include "tests/shell/OpenFirstSet.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/TemporaryFolder.h"

namespace {

/// Shows one page of a table whose texts have so many characters.
double ShowPage(std::u16string (*textOf)(int length, unsigned seed), int length) {
    const support::TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "letters.bak";
    support::Database letters;
    letters.tables = {{.name = "Letters", .columns = {{.name = "Text", .type = "nvarchar(4000)"}}}};
    std::vector<support::Row> rows;
    for (unsigned row = 0; row < 500; ++row) {
        rows.push_back({ToUtf8(textOf(length, row))});
    }
    letters.tables[0].rows = support::rowsOf(rows);
    support::BackupWriter(file).addFull(letters);

    CWnd parent;
    parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0);
    CListCtrl list;
    list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT, CRect(0, 0, 900, 700), &parent, 1);
    CEdit script;
    script.Create(WS_CHILD, CRect(0, 0, 900, 700), &parent, 2);
    CMorlithSQLParser parser;
    openFirstSet(parser, file, u"Letters");
    const double time = ProcessorTime([&] {
        parser.ProcessObject(parser.GetCatalogue().find(u"dbo", u"Letters")->id, &list, &script);
        list.UpdateWindow();
    });
    parent.DestroyWindow();
    return time;
}

}  // namespace

std::vector<Job> BackupJobs() {
    return {
        {"a page of rows in Russian", 500, [](int length) { return ShowPage(Russian, length); }},
        {"a page of rows in Hebrew", 500, [](int length) { return ShowPage(Hebrew, length); }},
        {"a page of rows in Arabic", 500, [](int length) { return ShowPage(Arabic, length); }},
        {"a page of rows in Thai", 500, [](int length) { return ShowPage(Thai, length); }},
        {"a page of rows in Hindi", 500, [](int length) { return ShowPage(Hindi, length); }},
    };
}
