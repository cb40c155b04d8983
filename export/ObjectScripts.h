#pragma once

#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/Database.h"
#include "export/ModuleHeader.h"
#include "export/ObjectNames.h"

namespace exporting {

/// What creates one object: statements, each a batch of its own.
struct Script {
    std::vector<std::u16string> batches;
    /// Binds it to columns and types, each of which may be refused for itself.
    std::vector<std::u16string> bindings;
    /// What is missing or different from the original, one line each.
    std::vector<std::u16string> problems;
    /// What the user should know, though nothing is lost. The same line may come with many objects.
    std::vector<std::u16string> notes;
    /// Takes the place of the first batch where a server refuses that: it needs nothing else in the database.
    std::u16string plainForm;
    /// What is not created then.
    std::u16string lostByPlainForm;
    /// The last batch brings back options of the session: it must run, whatever fails before.
    bool restoresOptions = false;
    /// Nothing is made, and `problems` says why.
    bool isLeftOut = false;
};

struct ScriptOptions {
    /// Columns are created without their IDENTITY, so that they take any value.
    bool noIdentity = false;
};

/// Finds one of a catalogue's many entries by its id; of several the first.
template <class Entry>
class ById {
public:
    explicit ById(const std::vector<Entry>& entries) {
        entries_.reserve(entries.size());
        for (const Entry& entry : entries) {
            entries_.emplace(entry.id, &entry);
        }
    }
    const Entry* find(engine::ObjectId id) const {
        const auto found = entries_.find(id);
        return found == entries_.end() ? nullptr : found->second;
    }

private:
    std::unordered_map<engine::ObjectId, const Entry*> entries_;
};

/// Creation scripts of the objects of one database.
class ObjectScripts {
public:
    explicit ObjectScripts(const engine::Database& database, ScriptOptions options = {});

    /// Nothing for "dbo", which every database has.
    Script schema(engine::SchemaId schema) const;
    Script userType(const engine::UserType& type) const;
    /// Any object of the catalogue: table, key, constraint, view, procedure, function, trigger, default or rule.
    Script object(const engine::Object& object) const;

    /// Lets the next number of an identity column follow the last one given out, not the highest one in the rows.
    Script lastIdentity(const engine::Object& table) const;
    /// "ENABLE" or "DISABLE", for triggers of the whole database.
    static std::u16string switchTriggers(std::u16string_view action,
                                         const std::vector<const engine::Object*>& triggers);

    /// As a person reads it: one text, all lines ending alike.
    static std::u16string shown(const Script& script);

    /// The column can't be computed in a new database: it becomes an ordinary one, with the values that are stored.
    void giveUpComputing(const engine::Column& column) { uncomputed_.insert(&column); }
    /// What the column is computed from, as a script can hold it. Empty for an ordinary one.
    std::u16string computed(const engine::Column& column) const;
    /// Whether rows carry the column in a script: not computed, and not numbered by the server itself.
    bool isInserted(const engine::Column& column) const;
    bool isIdentityKept(const engine::Column& column) const { return column.identity && !options_.noIdentity; }

    std::u16string quotedName(const engine::Object& object) const;
    const ObjectNames& names() const { return names_; }

private:
    Script table(const engine::Object& table) const;
    Script tableType(const engine::UserType& type) const;
    enum class Form : std::uint8_t {
        Usual,
        Plain,  // without anything that is computed, or made by the database's own objects
    };
    std::u16string column(const engine::Column& column, bool mayHaveIdentity, Script& script,
                          Form form = Form::Usual) const;
    void keepCharacters(const engine::UserType& type, std::u16string_view name, Script& script) const;
    void noteCollation(const engine::UserType& type, Script& script) const;
    const engine::UserType* aliasOf(const engine::Column& column) const;
    std::u16string keyClause(const engine::Key& key) const;
    void appendColumnType(std::u16string& out, const engine::Column& column, Script& script, Form form) const;
    Script key(const engine::Object& object) const;
    Script check(const engine::Object& object) const;
    Script columnDefault(const engine::Object& object) const;
    Script module(const engine::Object& object) const;
    void appendModuleText(Script& script, std::u16string text, const engine::Object& object) const;
    void rename(std::u16string& text, const NameInText& place, const engine::Object& object) const;
    void appendBindings(Script& script, const engine::Object& object) const;
    std::u16string expression(const engine::Object& object, Script& script) const;

    const engine::Database& database_;
    const engine::Catalogue& catalogue_;
    ObjectNames names_;
    ById<engine::Key> keys_;
    ById<engine::Constraint> checks_;
    ById<engine::Constraint> defaults_;
    ScriptOptions options_;
    std::unordered_set<const engine::Column*> uncomputed_;
};

/// The type as a column declaration has it: "nvarchar(30)", "decimal(10,2)".
void appendType(std::u16string& out, const engine::ColumnType& type);

}  // namespace exporting
