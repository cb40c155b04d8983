/*
 * Prints what is known to be wrong with a database, first as a whole and then table by table, on
 * standard error, and folds the losses into one answer.
 */
#include <cstdio>

#include "engine/values/Unicode.h"
#include "tools/bakdump/Commands.h"

using namespace engine;

bool tellCondition(const Database& database, const std::vector<const Object*>& tables) {
    const DatabaseCondition whole = database.condition();
    for (const std::string& sentence : whole.sentences()) {
        std::fprintf(stderr, "%s\n", sentence.c_str());
    }
    bool isWhole = !whole.hasLoss();
    for (const Object* const table : tables) {
        const TableCondition condition = database.condition(table->id, Database::Look::Whole);
        isWhole = isWhole && !condition.hasLoss();
        // The text is printed whether or not it means a loss, and an earlier loss silences no
        // later table.
        if (const std::string text = condition.text(); !text.empty()) {
            const std::string schema = toUtf8(database.catalogue().schemaName(table->schema));
            std::fprintf(stderr, "%s.%s: %s\n", schema.c_str(), toUtf8(table->name).c_str(), text.c_str());
        }
    }
    return isWhole;
}
