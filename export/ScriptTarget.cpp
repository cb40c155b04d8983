/*
 * Sends a script's statements one after another through `run`, which the target supplies, and logs
 * why one was refused, whereas `TargetLost` passes through to the caller. A refused batch ends the
 * script unless a plain form takes its place; the bindings come after all batches.
 */
#include "export/ScriptTarget.h"

#include <algorithm>
#include <functional>

#include "engine/values/Unicode.h"
#include "export/SqlText.h"

namespace exporting {

std::u16string namesOf(const std::vector<const engine::Object*>& triggers) {
    std::u16string names;
    for (const engine::Object* trigger : triggers) {
        appendToList(names, trigger->name);
    }
    return names;
}

std::u16string shownCount(std::uint64_t savedRows) {
    return savedRows == 0 ? u"None of its rows is saved" : u"Only " + decimal(savedRows) + u" of its rows are saved";
}

bool ScriptTarget::make(Part part, const Made& made, const Script& script, ErrorLog& log) {
    std::string told;  // one reason may stop several statements
    const auto isRun = [&](std::u16string_view statement) {
        try {
            run(part, made.name, statement);
            return true;
        } catch (const StatementFailed& failure) {
            if (told != failure.what()) {
                told = failure.what();
                if (!made.isThere.empty()) {
                    log.note(made.name,
                             engine::toUtf16(told) + u" Where it is there already, what needs it uses that one.");
                } else {
                    log.add(made.name, engine::toUtf16(told));
                }
            }
            return false;
        }
    };
    for (const std::u16string& batch : script.batches) {
        if (isRun(batch)) {
            continue;
        }
        // Compares addresses, so that only the first batch, and no later one with the same text,
        // can give way to the plain form. The batches behind it then still run.
        if (&batch == &script.batches.front() && !script.plainForm.empty() && isRun(script.plainForm)) {
            log.add(made.name, u"Not created: " + script.lostByPlainForm);
            continue;
        }
        // The last batch has to run even now, or the options set by earlier batches would stay on
        // for the next script.
        if (script.restoresOptions) {
            run(part, made.name, script.batches.back());
        }
        return false;
    }
    // Counting visits every binding, where a search would stop at the first refusal and leave the
    // rest untried.
    return std::ranges::count_if(script.bindings, std::not_fn(isRun)) == 0;
}

}  // namespace exporting
