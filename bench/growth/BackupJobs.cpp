#include "bench/ProcessorTime.h"
#include "bench/growth/Growth.h"
#include "export/Saver.h"
#include "export/ScriptFolder.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/base/text/HostText.h"
#include "shell/views/DataViewer.h"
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

/// With a key, a default and a check each.
support::Database ManyTables(int count) {
    support::Database database;
    for (int number = 0; number < count; ++number) {
        const std::string name = "Table" + std::to_string(number);
        database.tables.push_back({
            .name = name,
            .columns = {{.name = "Id", .type = "int", .isNullable = false},
                        {.name = "Price", .type = "int", .defaultValue = "((1))", .check = "([Price]>(0))"}},
            .keys = {{.name = "PK_" + name, .columns = {"Id"}}},
        });
        database.tables.back().rows = support::rowsOf({{std::int64_t{number}, std::int64_t{5}}});
    }
    return database;
}

support::Database ManyTypes(int count) {
    support::Database database;
    for (int number = 0; number < count; ++number) {
        const std::string name = std::to_string(number);
        database.userTypes.push_back({.name = "Type" + name, .type = "int"});
        database.tables.push_back({.name = "Table" + name, .columns = {{.name = "Id", .type = "Type" + name}}});
    }
    return database;
}

double FillTree(int size) {
    const support::TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "tables.bak";
    support::BackupWriter(file).addFull(ManyTables(size));
    CMorlithSQLParser parser;
    openFirstSet(parser, file, u"Tables");
    CWnd parent;
    parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 300, 700), nullptr, 0);
    CTreeCtrl tree;
    tree.Create(WS_CHILD | WS_VISIBLE | TVS_HASBUTTONS | TVS_HASLINES | TVS_CHECKBOXES, CRect(0, 0, 300, 700), &parent,
                1);
    const double time = ProcessorTime([&] {
        CDataViewer().FillObjectTree(&parser, tree);
        tree.UpdateWindow();
    });
    parent.DestroyWindow();
    return time;
}

double OpenAllSets(int size) {
    const support::TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "sets.bak";
    support::BackupWriter writer(file);
    for (int set = 0; set < size; ++set) {
        writer.addFull(ManyTables(1));
    }
    const CString path = FromHostPath(file.string());
    const CDatabaseInfo info(path);
    CWnd parent;
    parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 300, 700), nullptr, 0);
    CTreeCtrl tree;
    tree.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 300, 700), &parent, 1);
    const double time = ProcessorTime([&] {
        for (const CSetName* set : *info.m_pSetList) {
            CMorlithSQLParser parser;
            parser.SetSourceOptions(set->m_nDataOffset, u"Set");
            parser.ReadDatabaseStructure(path, *info.m_pFile);
            CDataViewer().FillObjectTree(&parser, tree);
        }
        tree.UpdateWindow();
    });
    parent.DestroyWindow();
    DeleteSetList(info.m_pSetList);
    return time;
}

double Save(const support::Database& content) {
    const support::TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "content.bak";
    support::BackupWriter(file).addFull(content);
    const auto database = engine::Database::open(engine::BackupFile(file), 0, {});
    return ProcessorTime([&] {
        exporting::ScriptFolder target(folder.path(), file);
        exporting::ErrorLog log(folder.path() / "ErrorLog.txt");
        exporting::Saver saver(*database, target, log, {}, {});
        saver.saveEverything();
        saver.finish();
    });
}

}  // namespace

std::vector<Job> BackupJobs() {
    return {
        {"a page of rows in Russian", 1'000, [](int length) { return ShowPage(Russian, length); }},
        {"a page of rows in Hebrew", 1'000, [](int length) { return ShowPage(Hebrew, length); }},
        {"a page of rows in Arabic", 1'000, [](int length) { return ShowPage(Arabic, length); }},
        {"a page of rows in Thai", 1'000, [](int length) { return ShowPage(Thai, length); }},
        {"a page of rows in Hindi", 1'000, [](int length) { return ShowPage(Hindi, length); }},
        {"the tree of a backup with many tables", 2'000, FillTree},
        {"all sets of a file opened, each with the same caption", 200, OpenAllSets},
        {"many tables saved", 4'000, [](int size) { return Save(ManyTables(size)); }},
        {"many user types and their tables saved", 2'000, [](int size) { return Save(ManyTypes(size)); }},
    };
}
