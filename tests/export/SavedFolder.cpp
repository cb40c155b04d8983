/*
 * Carries a described database through the whole round trip: it is written as a backup into a
 * temporary folder, damaged if a test asks for it, opened, and saved as scripts. The other
 * functions read those scripts back and cut them into batches, so that a test can look for a
 * statement or compare the places of two in the order of loading. Texts are read as UTF-16 in the
 * byte order of the machine.
 */
#include "tests/export/SavedFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>

#include "engine/values/Unicode.h"
#include "export/Saver.h"
#include "tests/support/Encoding.h"

namespace saved {

Backup::Backup(const support::Database& description, const std::function<void(support::Damage& damage)>& spoil,
               engine::Progress* progress)
    : file_(folder_ / "Shop & more.bak") {
    const support::WrittenSet set = support::BackupWriter(file_).addFull(description);
    if (spoil) {
        support::Damage damage(file_, set);
        spoil(damage);
    }
    // Opening comes last, so that it meets the file as spoil has left it.
    database_ = engine::Database::open(engine::BackupFile(file_), 0, {.progress = progress});
}

std::u16string readText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    // Two bytes make one character; an odd byte at the end is dropped.
    std::u16string text(bytes.size() / 2, u'\0');
    std::memcpy(text.data(), bytes.data(), text.size() * 2);
    return text;
}

std::vector<std::u16string> batches(const std::filesystem::path& script) {
    const std::u16string text = readText(script);
    std::vector<std::u16string> found;
    constexpr std::u16string_view end = u"\r\nGO\r\n";
    // Begins behind the first "GO", which passes over the options at the head of the script.
    for (std::size_t start = text.find(end) + end.size(); start < text.size();) {
        const std::size_t stop = text.find(end, start);
        std::u16string batch = text.substr(start, stop - start);
        const auto has = [&](std::u16string_view word) { return batch.find(word) != batch.npos; };
        if (!has(u"[RecoverySteps]") && !has(u"SET NOEXEC") && !has(u"@@ERROR")) {
            found.push_back(std::move(batch));
        }
        // A last batch without a closing "GO" counts too: the search then finds nothing, substr
        // takes all that is left, and the loop ends.
        start = stop == std::u16string::npos ? text.size() : stop + end.size();
    }
    return found;
}

std::vector<std::u16string> allBatches(const std::filesystem::path& folder) {
    std::vector<std::u16string> all;
    // The order matters to placeOf: an index in the joined list tells what is loaded first.
    for (const char* name : {"Schema.sql", "Data0.sql", "Data1.sql", "Data2.sql", "Object.sql"}) {
        if (std::filesystem::exists(folder / name)) {
            const std::vector<std::u16string> one = batches(folder / name);
            all.insert(all.end(), one.begin(), one.end());
        }
    }
    return all;
}

std::u16string statementOf(const std::u16string& batch) {
    constexpr std::u16string_view start = u"DECLARE @statement nvarchar(max);\r\nSET @statement = ";
    if (!batch.starts_with(start)) {
        return batch;
    }
    std::string hex = "0x";
    for (std::size_t at = batch.find(u"0x") + 2; batch[at] != u')'; ++at) {
        if (batch[at] >= u'0' && batch[at] != u'\\') {
            hex += static_cast<char>(batch[at]);
        }
    }
    return engine::fromStored(support::unhex(hex));
}

std::vector<std::string> fileNames(const std::filesystem::path& folder) {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        names.push_back(entry.path().filename().string());
    }
    // A directory is listed in no certain order.
    std::sort(names.begin(), names.end());
    return names;
}

std::string Result::bytes(const char* name) const {
    std::ifstream file(folder / name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

Result save(const Backup& backup, const exporting::KeepGoing& keepGoing, exporting::ScriptFolder::Options options,
            exporting::ScriptOptions scripts) {
    exporting::ScriptFolder folder(backup.folder(), backup.file(), options);
    const std::filesystem::path log = backup.folder() / "Log.txt";
    // Several tests save one backup twice, and the log of the save before must not be there.
    std::filesystem::remove(log);
    exporting::ErrorLog errors(log);
    exporting::Saver saver(backup.database(), folder, errors, scripts, keepGoing);
    saver.saveEverything();
    // The counts and the log are read after finish(), which can still add to them.
    saver.finish();
    return {folder.path(),        errors.failures(), errors.isStopped(),
            saver.isTargetLost(), saver.hasSaved(),  errors.text()};
}

std::size_t placeOf(const std::vector<std::u16string>& batches, std::u16string_view start) {
    for (std::size_t i = 0; i < batches.size(); ++i) {
        if (batches[i].starts_with(start)) {
            return i;
        }
    }
    ADD_FAILURE() << "a statement is missing: " << engine::toUtf8(start);
    // One past the end, so the caller must not use it as an index. The failure added above is what
    // fails the test.
    return batches.size();
}

support::Table table(std::string name, std::vector<support::Column> columns, std::vector<support::Row> rows) {
    support::Table made{.name = std::move(name)};
    made.columns = std::move(columns);
    made.rows = support::rowsOf(std::move(rows));
    return made;
}

}  // namespace saved
