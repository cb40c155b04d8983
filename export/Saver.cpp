#include "export/Saver.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/Errors.h"
#include "engine/values/Unicode.h"
#include "export/Expression.h"
#include "export/LoadingSteps.h"
#include "export/SqlText.h"

namespace exporting {

using engine::Object;
using engine::ObjectType;
using Part = ScriptTarget::Part;

namespace {

/// A trigger that runs whenever an object is made.
bool isOfDatabase(const Object& object) {
    return object.type == ObjectType::Trigger && object.parent == 0;
}

/// Kinds of objects in the order in which they are created when nothing else is known.
int rankOf(const Object& object, bool isClustered, bool runsCode) {
    if (isKey(object.type)) {
        return isClustered ? 0 : 1;  // a clustered key that comes later would build the others twice
    }
    static constexpr std::array order = {ObjectType::Check,
                                         ObjectType::Default,
                                         ObjectType::Rule,
                                         ObjectType::ScalarFunction,
                                         ObjectType::InlineFunction,
                                         ObjectType::TableFunction,
                                         ObjectType::View,
                                         ObjectType::Procedure,
                                         ObjectType::ReplicationFilter,
                                         ObjectType::ExtendedProcedure};
    constexpr int last = 4 + static_cast<int>(order.size());
    if (isOfDatabase(object)) {
        return last + 1;
    }
    if (runsCode) {
        return last;
    }
    return object.isPartOfTable() ? 2 : 3 + static_cast<int>(std::ranges::find(order, object.type) - order.begin());
}

/// Whether anything is, or may be, missing, and not only wrong.
bool lacksAnything(engine::DatabaseCondition condition) {
    using Kind = engine::Loss::Kind;
    std::erase_if(condition.catalogueLosses,
                  [](const engine::Loss& loss) { return loss.kind == Kind::Doubtful || loss.kind == Kind::Freed; });
    condition.objectsWithoutSchema = 0;
    return condition.hasLoss();
}

bool mentions(std::u16string_view text, std::u16string_view word) {
    for (std::size_t at = 0; at + word.size() <= text.size(); ++at) {
        if (isSameWord(text.substr(at, word.size()), word)) {
            return true;
        }
    }
    return false;
}

using Objects = std::vector<const Object*>;

/// Depth first: each object once, after what it needs. A circle is cut where it was entered.
Objects withNeedsFirst(const Objects& objects, const std::function<Objects(const Object&)>& needsOf) {
    struct Step {
        const Object* object;
        Objects needs;
    };
    Objects ordered;
    std::unordered_set<const Object*> entered;
    std::vector<Step> path{{nullptr, {objects.rbegin(), objects.rend()}}};
    while (path.size() > 1 || !path.back().needs.empty()) {
        if (path.back().needs.empty()) {
            ordered.push_back(path.back().object);
            path.pop_back();
            continue;
        }
        const Object* const next = path.back().needs.back();
        path.back().needs.pop_back();
        if (entered.insert(next).second) {
            path.push_back({next, needsOf(*next)});
        }
    }
    return ordered;
}

/// The objects that the text of this one names, or the computed columns of a table.
Objects namedBy(const engine::Catalogue& catalogue, const Object& object) {
    Objects named;
    if (const auto references = catalogue.references.find(object.id); references != catalogue.references.end()) {
        for (const engine::ObjectId id : references->second) {
            named.push_back(catalogue.find(id));
        }
    }
    std::erase(named, nullptr);
    return named;
}

}  // namespace

Saver::Saver(const engine::Database& database, ScriptTarget& target, ErrorLog& log, ScriptOptions options,
             KeepGoing keepGoing)
    : database_(database),
      catalogue_(database.catalogue()),
      target_(target),
      log_(log),
      scripts_(database, options),
      keepGoing_(std::move(keepGoing)) {
    // In some databases several names differ by nothing but the case.
    for (const bool isExact : {true, false}) {
        for (const Object& object : catalogue_.objects) {
            if (isFunction(object.type) || object.type == ObjectType::View) {
                const std::u16string name = quotedName(catalogue_.schemaName(object.schema), object.name);
                readable_.emplace(isExact ? name : withoutCase(name), &object);
            }
        }
    }
    for (const engine::UserType& type : catalogue_.userTypes) {
        typesByName_.emplace(withoutCase(type.name), type.id);
    }
    target_.begin(database);
    tellRemarks();
}

void Saver::tellRemarks() {
    const std::u16string& database = database_.set().databaseName;
    const engine::DatabaseCondition condition = database_.condition();
    const auto tell = lacksAnything(condition) ? &ErrorLog::add
                      : condition.hasLoss()    ? &ErrorLog::doubt
                                               : &ErrorLog::note;
    for (const std::string& remark : condition.sentences()) {
        const std::u16string line = engine::toUtf16(remark);
        if (told_.insert(line).second) {
            (log_.*tell)(database.empty() ? u"Database" : database, line);
        }
    }
}

std::u16string Saver::shownName(const Object& object) const {
    return std::u16string(catalogue_.schemaName(object.schema)) + u'.' + std::u16string(scripts_.names().name(object));
}

std::u16string Saver::shownName(const engine::UserType& type) const {
    return std::u16string(catalogue_.schemaName(type.schema)) + u'.' + type.name;
}

template <class Work>
void Saver::guarded(const std::u16string& name, Work work) {
    if (isEnded()) {
        notSaved_.push_back(name);
        return;
    }
    if (keepGoing_ && !keepGoing_()) {
        log_.addStop();
        notSaved_.push_back(name);
        return;
    }
    attempt(name, work);
}

template <class Work>
void Saver::attempt(const std::u16string& name, Work work) {
    try {
        work();
    } catch (const TargetLost& lost) {
        isTargetLost_ = true;
        log_.add(name, engine::toUtf16(lost.what()));
    } catch (const engine::Stopped&) {
        log_.addStop();
        notSaved_.push_back(name);
    } catch (const std::exception& error) {
        log_.add(name, engine::toUtf16(engine::sentenceOf(error)));
    }
}

bool Saver::run(Part part, const Made& made, const Script& script) {
    for (const std::u16string& problem : script.problems) {
        log_.add(made.name, problem);
    }
    for (const std::u16string& note : script.notes) {
        if (told_.insert(note).second) {
            log_.note(made.name, note);
        }
    }
    const bool isMade = target_.make(part, made, script, log_);
    hasSaved_ = hasSaved_ || (isMade && !script.batches.empty());
    return isMade && !script.isLeftOut;
}

void Saver::needSchema(engine::SchemaId schema) {
    if (schemas_.insert(schema).second) {
        run(Part::Schema, {catalogue_.schemaName(schema)}, scripts_.schema(schema));
    }
}

void Saver::needType(const engine::UserType& type, bool isChosen) {
    if (!types_.insert(type.id).second) {
        return;
    }
    if (const Object* const table = catalogue_.find(type.table)) {
        needTypesOf(*table);
    }
    needSchema(type.schema);
    const std::u16string isThere =
        u"TYPE_ID(" + quotedText(quotedName(catalogue_.schemaName(type.schema), type.name)) + u") IS NOT NULL";
    run(Part::Schema, {.name = shownName(type), .isThere = isChosen ? std::u16string_view() : isThere},
        scripts_.userType(type));
}

std::u16string Saver::textOf(const Object& object) const {
    if (keepGoing_ && !keepGoing_()) {
        throw engine::Stopped();
    }
    return database_.text(object.id).text;
}

void Saver::needTypesOf(const Object& object) {
    if (types_.size() == catalogue_.userTypes.size()) {
        return;
    }
    std::set<std::int32_t> needed;
    for (const engine::Column& column : catalogue_.columnsOf(object.id)) {
        const engine::UserType* const type = catalogue_.userType(column.userType);
        if (type != nullptr && type->table == 0) {
            needed.insert(type->id);
        }
    }
    // Nothing but its text tells the types of its parameters and variables.
    const bool hasVariables = isFunction(object.type) || object.type == ObjectType::Procedure ||
                              object.type == ObjectType::ReplicationFilter || object.type == ObjectType::Trigger;
    if (hasVariables) {
        for (const NameInExpression& name : namesIn(textOf(object))) {
            const auto [first, last] = typesByName_.equal_range(withoutCase(name.parts.back()));
            for (auto type = first; type != last; ++type) {
                needed.insert(type->second);
            }
        }
    }
    for (const std::int32_t id : needed) {
        needType(*catalogue_.userType(id));
    }
}

void Saver::save(const engine::UserType& type) {
    guarded(shownName(type), [&] { needType(type, true); });
}

bool Saver::isSaved(const Object& object) {
    return object.type != ObjectType::SystemTable && (object.type != ObjectType::View || !object.isSystem);
}

void Saver::save(const Object& object) {
    if (!isSaved(object) || LoadingSteps::isLeftBehind(catalogue_, object.parent)) {
        return;
    }
    if (LoadingSteps::isLeftBehind(catalogue_, object.id)) {
        log_.note(shownName(object),
                  u"Left out: it only remembers a load of saved scripts that didn't come to its end.");
        return;
    }
    if (object.type == ObjectType::Table) {
        saveTable(object);
    } else {
        waiting_.push_back(&object);
    }
}

/// What must be there when a table is created, or something that it needs. A computed column can call functions. Most
/// of these find their tables and views when they run; those that are bound to them, when they are created.
Objects Saver::neededBy(const Object& object) const {
    Objects needs = namedBy(catalogue_, object);
    for (const engine::Column& column : catalogue_.columnsOf(object.id)) {
        for (const NameInExpression& name : namesIn(scripts_.computed(column))) {
            needs.push_back(functionCalled(name));
        }
    }
    std::erase(needs, nullptr);
    const bool isBound = object.type == ObjectType::View || object.type == ObjectType::InlineFunction ||
                         (isFunction(object.type) && !needs.empty() && mentions(textOf(object), u"SCHEMABINDING"));
    std::erase_if(needs, [&](const Object* named) {
        // An inline function is checked against its tables like a view, so it waits as long as it can.
        const bool givesRows = named->type == ObjectType::Table || named->type == ObjectType::View ||
                               named->type == ObjectType::InlineFunction;
        return created_.contains(named->id) || !(givesRows ? isBound : isFunction(named->type));
    });
    return needs;
}

const Object* Saver::readable(std::u16string_view schema, std::u16string_view name) const {
    const std::u16string quoted = quotedName(schema, name);
    const auto exact = readable_.find(quoted);
    const auto found = exact != readable_.end() ? exact : readable_.find(withoutCase(quoted));
    return found == readable_.end() ? nullptr : found->second;
}

/// Nothing where it is none of this database.
const Object* Saver::functionCalled(const NameInExpression& name) const {
    const Object* const called =
        name.isCalled && name.parts.size() == 2 ? readable(name.parts[0], name.parts[1]) : nullptr;
    return called != nullptr && isFunction(called->type) ? called : nullptr;
}

/// A computed column can only be created where all is there that it names.
bool Saver::isComputable(const engine::Column& column, const std::vector<engine::Column>& columns) const {
    const std::vector<NameInExpression> names = namesIn(scripts_.computed(column));
    if (names.empty()) {
        return true;
    }
    const auto isColumn = [&](std::u16string_view name) {
        return std::ranges::any_of(columns, [&](const engine::Column& one) { return isSameName(one.name, name); });
    };
    const bool isNameLost = std::ranges::any_of(columns, &engine::Column::hasMadeName);
    return std::ranges::all_of(names, [&](const NameInExpression& name) {
        if (name.isCalled && name.parts.size() == 2) {
            const Object* const function = functionCalled(name);
            return function != nullptr ? created_.contains(function->id) && created_.at(function->id)
                                       : isSameWord(name.parts[0], u"sys") || isColumn(name.parts[0]);
        }
        // A type may stand there as well, so this is only asked where a name is known to be lost.
        return !isNameLost || !name.isQuoted || name.isCalled || isColumn(name.parts[0]);
    });
}

/// Answers whether the table is there. One that is only needed gets no rows by that.
bool Saver::create(const Object& table) {
    for (const Object* object : withNeedsFirst({&table}, [this](const Object& one) { return neededBy(one); })) {
        if (created_.emplace(object->id, false).second) {
            needTypesOf(*object);
            needSchema(object->schema);
            for (const engine::Column& column : catalogue_.columnsOf(object->id)) {
                if (!isComputable(column, catalogue_.columnsOf(object->id))) {
                    scripts_.giveUpComputing(column);
                }
            }
            created_[object->id] = run(Part::Schema, {shownName(*object), object}, scripts_.object(*object));
        }
    }
    return created_[table.id];
}

void Saver::saveTable(const Object& table) {
    const std::u16string name = shownName(table);
    const std::vector<engine::Column>& columns = catalogue_.columnsOf(table.id);
    guarded(name, [&] {
        if (!filled_.insert(table.id).second) {
            return;
        }
        if (!create(table)) {
            if (database_.rows(table.id)->next()) {
                log_.add(name, u"Its rows are not saved.");
            }
            return;
        }
        if (columns.empty() || !database_.unreadable(table.id).empty()) {
            tellCondition(table);
            return;
        }
        const auto isInserted = [this](const engine::Column* column) { return scripts_.isInserted(*column); };
        if (const auto rows = database_.rows(table.id); std::ranges::none_of(rows->columns(), isInserted)) {
            if (rows->next()) {
                log_.add(name, u"Its rows are missing: they have no column that takes a value.");
            }
            tellCondition(table);
            return;
        }
        const bool hasIdentity = std::any_of(columns.begin(), columns.end(),
                                             [&](const auto& column) { return scripts_.isIdentityKept(column); });
        const std::function<void(std::u16string_view)> report = [&](std::u16string_view problem) {
            log_.add(name, problem);
        };
        if (!target_.writeTable({database_, scripts_, table, hasIdentity, report, keepGoing_})) {
            throw engine::Stopped();
        }
        const std::u16string number = name + u", its next number";
        attempt(number, [&] { run(Part::Numbers, {number}, scripts_.lastIdentity(table)); });
        tellCondition(table);
    });
}

/// Rows that are not there can't report themselves.
void Saver::tellCondition(const Object& table) {
    engine::TableCondition condition = database_.condition(table.id, engine::Database::Look::Whole);
    condition.incompleteRows = 0;        // each of these has a line of its own
    condition.lacksLaterValues = false;  // and so has each of these columns
    const std::u16string text = engine::toUtf16(condition.text());
    if (condition.lacksAnything()) {
        log_.add(shownName(table), text);
    } else if (condition.hasLoss()) {
        log_.doubt(shownName(table), text);
    } else if (!text.empty()) {
        log_.note(shownName(table), text);
    }
}

void Saver::saveEverything() {
    for (const engine::UserType& type : catalogue_.userTypes) {
        save(type);
    }
    for (const ObjectNames::Entry& entry : scripts_.names().entries()) {
        save(*entry.object);
    }
}

/// A check is held against all rows as soon as it is made, and so runs the functions that it calls. (One behind a
/// column that is computed and stored runs with each row; but there the server takes only what does nothing but
/// compute.)
bool Saver::runsCode(const Object& object) const {
    return object.type == ObjectType::Check && object.parent != 0 &&
           std::ranges::any_of(namesIn(textOf(object)),
                               [this](const NameInExpression& name) { return functionCalled(name) != nullptr; });
}

/// The views and functions that a view or function reads. The server forgets this of one that is dropped and made anew,
/// but the text still tells.
Objects Saver::readBy(const Object& object) const {
    Objects read;
    if (object.type != ObjectType::View && !isFunction(object.type)) {
        return read;  // all others are made without a look at what they read
    }
    std::unordered_set<const Object*> known{&object, nullptr};
    for (const NameInExpression& name : namesIn(textOf(object))) {
        const bool hasSchema = name.parts.size() > 1;
        const Object* other = readable(
            hasSchema ? std::u16string_view(name.parts[name.parts.size() - 2]) : catalogue_.schemaName(object.schema),
            name.parts.back());
        if (other == nullptr && !hasSchema) {
            other = readable(u"dbo", name.parts.back());
        }
        // One that reads this object can't be read by it: there the name is another thing's.
        if (known.insert(other).second && std::ranges::count(namedBy(catalogue_, *other), &object) == 0) {
            read.push_back(other);
        }
    }
    return read;
}

std::vector<const Object*> Saver::inOrder() const {
    std::unordered_set<engine::ObjectId> clustered;
    for (const engine::Key& key : catalogue_.keys) {
        if (key.isClustered) {
            clustered.insert(key.id);
        }
    }
    std::vector<std::pair<int, const Object*>> ranked;
    for (const Object* object : waiting_) {
        ranked.emplace_back(rankOf(*object, clustered.contains(object->id), runsCode(*object)), object);
    }
    std::ranges::stable_sort(ranked, {}, &std::pair<int, const Object*>::first);
    std::vector<const Object*> chosen;
    std::ranges::transform(ranked, std::back_inserter(chosen), &std::pair<int, const Object*>::second);

    const std::unordered_set<const Object*> isChosen(chosen.begin(), chosen.end());
    return withNeedsFirst(chosen, [&](const Object& object) {
        Objects needs = namedBy(catalogue_, object);
        std::ranges::copy(readBy(object), std::back_inserter(needs));
        needs.push_back(catalogue_.find(object.parent));
        std::erase_if(needs, [&](const Object* named) { return !isChosen.contains(named); });
        return needs;
    });
}

void Saver::saveWaiting(const Object& object, Objects& sleeping) {
    if (!created_.emplace(object.id, true).second) {
        return;
    }
    // One of that name may be there, but it is another's.
    if (const auto table = created_.find(object.parent); table != created_.end() && !table->second) {
        log_.add(shownName(object), u"This belongs to a table that could not be created, and is left out.");
        return;
    }
    needTypesOf(object);
    needSchema(object.schema);
    Script script = scripts_.object(object);
    if (log_.isStopped()) {
        throw engine::Stopped();  // meanwhile: what could not be read any more is not lost
    }
    const bool mustSleep = isOfDatabase(object) && !object.isDisabled && !script.isLeftOut;
    if (mustSleep) {
        script.batches.insert(script.batches.end() - (script.restoresOptions ? 1 : 0),
                              ObjectScripts::switchTriggers(u"DISABLE", {&object}));
    }
    if (run(Part::Objects, {shownName(object), &object}, script) && mustSleep) {
        sleeping.push_back(&object);
    }
}

/// The line about the loss of the target names one object only, that about a stop none.
void Saver::tellNotSaved() {
    if (notSaved_.empty()) {
        return;
    }
    std::u16string names;
    for (const std::u16string& name : notSaved_) {
        appendToList(names, name);
    }
    log_.note(
        (isTargetLost_ ? u"Not saved either (" : u"Not saved, or only in part (") + decimal(notSaved_.size()) + u")",
        names);
}

void Saver::finish() {
    // Triggers of the database would run for each object that comes after them, so they sleep until all are there.
    Objects sleeping;
    // Who has stopped only wants to know what is missing.
    if (!isEnded()) {
        try {
            waiting_ = inOrder();
        } catch (const engine::Stopped&) {
            log_.addStop();
        }
    }
    for (const Object* object : waiting_) {
        guarded(shownName(*object), [&] { saveWaiting(*object, sleeping); });
    }
    if (!sleeping.empty()) {
        target_.wake(sleeping, log_);
    }
    waiting_.clear();
    tellNotSaved();
    tellRemarks();  // reading may have added some
    const bool isComplete = !isEnded();
    try {
        target_.finish(isComplete, log_);
    } catch (const TargetLost& lost) {
        log_.add(u"commit.bat", engine::toUtf16(lost.what()) + u" Without it nothing of this folder can be loaded.");
        isTargetLost_ = true;
        hasSaved_ = false;
    }
}

}  // namespace exporting
