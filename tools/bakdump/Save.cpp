#include <cstdio>

#include "engine/Database.h"
#include "engine/Errors.h"
#include "engine/values/Unicode.h"
#include "export/Saver.h"
#include "export/ScriptFolder.h"
#include "tools/bakdump/Commands.h"

int saveScripts(const Arguments& arguments) {
    const std::filesystem::path& parent = arguments.files.front();
    engine::OpenOptions options;
    options.advanced = arguments.isAdvanced;
    std::uint64_t failures = 0;
    for (auto path = arguments.files.begin() + 1; path != arguments.files.end(); ++path) {
        const engine::BackupFile file = arguments.open(*path);
        if (file.sets().empty()) {
            throw engine::Refused("There is no backup set in the file.");
        }
        const auto database = engine::Database::open(file, file.sets().size() - 1, options);

        exporting::ScriptFolder folder(parent, *path,
                                       {.asOf = file.sets().size() > 1 ? database->set().date : engine::DateTime()});
        exporting::ErrorLog log(folder.path() / "ErrorLog.txt");
        exporting::Saver saver(*database, folder, log, {}, {});
        saver.saveEverything();
        saver.finish();
        std::printf("%s\n", folder.path().c_str());
        std::fputs(engine::toUtf8(log.text()).c_str(), stderr);
        failures += log.failures();
    }
    return failures == 0 ? 0 : 1;
}
