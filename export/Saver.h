#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "export/ErrorLog.h"
#include "export/Expression.h"
#include "export/ScriptTarget.h"

namespace exporting {

/// Saves chosen objects of a database, each with what it needs to exist: schemas, types, functions of its columns
/// and what these are bound to.
///
/// Types and tables are written at once; everything else waits for `finish`, since only then it is known in which
/// order each finds what it refers to. A failure costs one object and is logged, as is all that the database remarks.
class Saver {
public:
    Saver(const engine::Database& database, ScriptTarget& target, ErrorLog& log, ScriptOptions options,
          KeepGoing keepGoing);

    /// A server makes its own tables and views itself: these are never saved.
    static bool isSaved(const engine::Object& object);

    void save(const engine::UserType& type);
    void save(const engine::Object& object);
    /// All objects that people see in the database's tree.
    void saveEverything();
    void finish();

    /// The target takes nothing more (full disk, lost connection), and the log says why.
    bool isTargetLost() const { return isTargetLost_; }
    /// The target has taken something.
    bool hasSaved() const { return hasSaved_; }

private:
    bool isEnded() const { return isTargetLost_ || log_.isStopped(); }
    std::u16string shownName(const engine::Object& object) const;
    std::u16string shownName(const engine::UserType& type) const;

    void saveTable(const engine::Object& table);
    void tellCondition(const engine::Object& table);
    void needSchema(engine::SchemaId schema);
    void needType(const engine::UserType& type, bool isChosen = false);
    void needTypesOf(const engine::Object& object);
    std::vector<const engine::Object*> neededBy(const engine::Object& object) const;
    /// The view or function of this name, or nothing.
    const engine::Object* readable(std::u16string_view schema, std::u16string_view name) const;
    const engine::Object* functionCalled(const NameInExpression& name) const;
    bool isComputable(const engine::Column& column, const std::vector<engine::Column>& columns) const;
    bool create(const engine::Object& table);
    void saveWaiting(const engine::Object& object, std::vector<const engine::Object*>& sleeping);
    void tellRemarks();
    void tellNotSaved();
    bool run(ScriptTarget::Part part, const Made& made, const Script& script);
    /// All texts are read to find the order, which takes long on a slow disk. Throws `Stopped`.
    std::u16string textOf(const engine::Object& object) const;
    bool runsCode(const engine::Object& object) const;
    std::vector<const engine::Object*> readBy(const engine::Object& object) const;
    std::vector<const engine::Object*> inOrder() const;

    /// Runs the work unless all has ended.
    template <class Work>
    void guarded(const std::u16string& name, Work work);
    /// Notes what goes wrong, and what ends it all.
    template <class Work>
    void attempt(const std::u16string& name, Work work);

    const engine::Database& database_;
    const engine::Catalogue& catalogue_;
    ScriptTarget& target_;
    ErrorLog& log_;
    ObjectScripts scripts_;
    KeepGoing keepGoing_;
    /// Views and functions, by their quoted names and by these without case.
    std::unordered_map<std::u16string, const engine::Object*> readable_;
    /// User types have one name in several schemas, or differ by nothing but the case.
    std::unordered_multimap<std::u16string, std::int32_t> typesByName_;
    std::vector<const engine::Object*> waiting_;
    std::set<engine::SchemaId> schemas_;
    std::set<std::int32_t> types_;
    std::unordered_map<engine::ObjectId, bool> created_;  // what was tried, and whether it worked
    std::unordered_set<engine::ObjectId> filled_;
    std::set<std::u16string> told_;         // lines that the log gets once
    std::vector<std::u16string> notSaved_;  // what came when all had ended already
    bool isTargetLost_ = false;
    bool hasSaved_ = false;
};

}  // namespace exporting
