#include "export/Saver.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/Errors.h"
#include "engine/values/Unicode.h"

namespace exporting {

using engine::Object;
using Part = ScriptTarget::Part;

namespace {

/// Kinds of objects in the order in which they are created when nothing else is known.
int rankOf(const Object& object, bool isClustered) {
    if (object.is("PK") || object.is("UQ")) {
        return isClustered ? 0 : 1;  // a clustered key that comes later would build the others twice
    }
    static constexpr std::array<std::string_view, 10> order = {"C ", "D ", "R ", "FN", "IF",
                                                               "TF", "V ", "P ", "RF", "X "};
    const auto* place = std::find_if(order.begin(), order.end(), [&](auto code) { return object.is(code); });
    const bool isConstraint = object.parent != 0 && !object.is("TR");
    return isConstraint ? 2 : 3 + static_cast<int>(place - order.begin());
}

bool isModule(const Object& object) {
    return object.is("FN") || object.is("IF") || object.is("TF");
}

}  // namespace

Saver::Saver(const engine::Database& database, ScriptTarget& target, ErrorLog& log, ScriptOptions options,
             KeepGoing keepGoing)
    : database_(database),
      catalogue_(database.catalogue()),
      target_(target),
      log_(log),
      scripts_(database, options),
      keepGoing_(std::move(keepGoing)) {}

std::u16string Saver::shownName(const Object& object) const {
    return std::u16string(catalogue_.schemaName(object.schema)) + u'.' + std::u16string(scripts_.names().name(object));
}

template <class Work>
void Saver::guarded(const std::u16string& name, Work work) {
    if (isEnded()) {
        return;
    }
    if (keepGoing_ && !keepGoing_()) {
        log_.addStop();
        return;
    }
    try {
        work();
    } catch (const TargetLost& lost) {
        isTargetLost_ = true;
        log_.add(name, engine::toUtf16(lost.what()));
    } catch (const engine::Stopped&) {
        log_.addStop();
    } catch (const std::exception& error) {
        log_.add(name, engine::toUtf16(error.what()));
    }
}

bool Saver::run(Part part, const std::u16string& name, const Script& script) {
    for (const std::u16string& problem : script.problems) {
        log_.add(name, problem);
    }
    for (const std::u16string& batch : script.batches) {
        try {
            target_.run(part, batch);
        } catch (const StatementFailed& failure) {
            log_.add(name, engine::toUtf16(failure.what()));
            if (script.restoresOptions) {
                target_.run(part, script.batches.back());
            }
            return false;
        }
    }
    return true;
}

void Saver::needSchema(engine::SchemaId schema) {
    if (schemas_.insert(schema).second) {
        run(Part::Schema, std::u16string(catalogue_.schemaName(schema)), scripts_.schema(schema));
    }
}

void Saver::save(const engine::UserType& type) {
    const std::u16string name = std::u16string(catalogue_.schemaName(type.schema)) + u'.' + type.name;
    guarded(name, [&] {
        needSchema(type.schema);
        if (types_.insert(type.id).second) {
            run(Part::Schema, name, scripts_.userType(type));
        }
    });
}

void Saver::save(const Object& object) {
    if (object.is("U ") || object.is("S ")) {
        saveTable(object);
    } else {
        waiting_.push_back(&object);
    }
}

/// A computed column can call functions, which then must be there before the table.
void Saver::needFunctions(const Object& table) {
    std::vector<const Object*> found{&table};
    for (std::size_t i = 0; i < found.size(); ++i) {
        const auto references = catalogue_.references.find(found[i]->id);
        if (references == catalogue_.references.end()) {
            continue;
        }
        for (const engine::ObjectId id : references->second) {
            const Object* object = catalogue_.find(id);
            if (object && isModule(*object) && saved_.insert(id).second) {
                found.push_back(object);
            }
        }
    }
    for (std::size_t i = found.size(); i-- > 1;) {
        needSchema(found[i]->schema);
        run(Part::Schema, shownName(*found[i]), scripts_.object(*found[i]));
    }
}

void Saver::saveTable(const Object& table) {
    const std::u16string name = shownName(table);
    const std::vector<engine::Column>& columns = catalogue_.columnsOf(table.id);
    for (const engine::Column& column : columns) {
        if (const engine::UserType* type = column.userType == 0 ? nullptr : catalogue_.userType(column.userType)) {
            save(*type);
        }
    }
    guarded(name, [&] {
        if (!saved_.insert(table.id).second) {
            return;
        }
        needSchema(table.schema);
        needFunctions(table);
        if (!run(Part::Schema, name, scripts_.object(table)) || columns.empty()) {
            return;
        }
        if (!database_.unreadable(table.id).empty()) {
            tellCondition(table);
            return;
        }
        const bool hasIdentity = std::any_of(columns.begin(), columns.end(),
                                             [&](const auto& column) { return scripts_.isIdentityKept(column); });
        const std::function<void(std::u16string_view)> report = [&](std::u16string_view problem) {
            log_.add(name, problem);
        };
        if (!target_.writeTable({database_, scripts_, table, hasIdentity, report, keepGoing_})) {
            log_.addStop();
            return;
        }
        tellCondition(table);
    });
}

/// Rows that are not there can't report themselves.
void Saver::tellCondition(const Object& table) {
    engine::TableCondition condition = database_.condition(table.id, engine::Database::Look::Whole);
    condition.incompleteRows = 0;  // each of these has a line of its own
    const std::u16string text = engine::toUtf16(condition.text());
    if (condition.hasLoss()) {
        log_.add(shownName(table), text);
    } else if (!text.empty()) {
        log_.note(shownName(table), text);
    }
}

void Saver::saveEverything() {
    for (const engine::UserType& type : catalogue_.userTypes) {
        save(type);
    }
    for (const ObjectNames::Entry& entry : scripts_.names().entries()) {
        if (!entry.object->is("S ")) {
            save(*entry.object);
        }
    }
}

std::vector<const Object*> Saver::inOrder() const {
    std::unordered_set<engine::ObjectId> clustered;
    for (const engine::Key& key : catalogue_.keys) {
        if (key.isClustered) {
            clustered.insert(key.id);
        }
    }
    std::vector<const Object*> chosen = waiting_;
    std::stable_sort(chosen.begin(), chosen.end(), [&](const Object* left, const Object* right) {
        return rankOf(*left, clustered.contains(left->id)) < rankOf(*right, clustered.contains(right->id));
    });

    // Depth first: what an object refers to comes before it. A circle is cut where it was entered.
    std::unordered_map<engine::ObjectId, const Object*> open;
    for (const Object* object : chosen) {
        open.emplace(object->id, object);
    }
    struct Step {
        const Object* object;
        std::vector<engine::ObjectId> needs;
    };
    const auto enter = [&](const Object* object) {
        open.erase(object->id);
        Step step{object, {object->parent}};
        if (const auto references = catalogue_.references.find(object->id); references != catalogue_.references.end()) {
            step.needs.insert(step.needs.end(), references->second.begin(), references->second.end());
        }
        return step;
    };
    std::vector<const Object*> ordered;
    std::vector<Step> path;
    for (const Object* object : chosen) {
        if (!open.contains(object->id)) {
            continue;
        }
        path.push_back(enter(object));
        while (!path.empty()) {
            if (path.back().needs.empty()) {
                ordered.push_back(path.back().object);
                path.pop_back();
                continue;
            }
            const auto next = open.find(path.back().needs.back());
            path.back().needs.pop_back();
            if (next != open.end()) {
                path.push_back(enter(next->second));
            }
        }
    }
    return ordered;
}

void Saver::finish() {
    for (const Object* object : inOrder()) {
        const std::u16string name = shownName(*object);
        guarded(name, [&] {
            if (!saved_.insert(object->id).second) {
                return;
            }
            needSchema(object->schema);
            run(Part::Objects, name, scripts_.object(*object));
        });
    }
    waiting_.clear();
    const bool isComplete = !isEnded();
    try {
        target_.finish(isComplete);
    } catch (const TargetLost& lost) {
        if (!isTargetLost_) {
            log_.add(u"commit.bat", engine::toUtf16(lost.what()));
        }
        isTargetLost_ = true;
    }
}

}  // namespace exporting
