#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "export/ErrorLog.h"
#include "export/ParallelRows.h"

namespace exporting {

/// The target refused a statement. UTF-8; only this statement is lost.
class StatementFailed : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Nothing more can be written: the disk is full, the connection is gone. UTF-8.
class TargetLost : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// A file has come to the size beyond which its disk takes none. Others may still be written.
class FileTooLarge : public TargetLost {
public:
    using TargetLost::TargetLost;
};

/// What one table's rows need to be written.
struct TableRows {
    const engine::Database& database;
    const ObjectScripts& scripts;
    const engine::Object& table;
    bool hasIdentity = false;
    /// Hears what could not be read or written.
    const std::function<void(std::u16string_view problem)>& report;
    const KeepGoing& keepGoing;
};

/// What a script makes.
struct Made {
    /// By which people know it.
    std::u16string_view name;
    /// Nothing for schemas and types.
    const engine::Object* object = nullptr;
    /// For what nobody has asked for, and may be there already: a condition that is true then. What needs it tells when
    /// it is not.
    std::u16string_view isThere{};
};

/// Triggers of the whole database, which have no schema: "Audit, Guard".
std::u16string namesOf(const std::vector<const engine::Object*>& triggers);

/// What the user has to know about a table that did not get all of its rows: "Only 3 of its rows are saved".
std::u16string shownCount(std::uint64_t savedRows);

/// Where statements go: script files, or a server that runs them at once.
class ScriptTarget {
public:
    enum class Part {
        Schema,
        Numbers,  // completes a table that has all of its rows
        Objects,
    };

    virtual ~ScriptTarget() = default;

    /// Before anything else: tells what is saved.
    virtual void begin(const engine::Database&) {}

    /// Runs all of a script. Answers false when a statement was refused, which `log` then tells; what follows it is not
    /// run. Throws `TargetLost`.
    virtual bool make(Part part, const Made& made, const Script& script, ErrorLog& log);

    /// `object` is the name by which people know what the statement makes. Throws `StatementFailed` or `TargetLost`.
    virtual void run(Part part, std::u16string_view object, std::u16string_view statement) = 0;

    /// Writes all rows of a table that exists. Answers false when it was stopped. Throws `TargetLost`.
    virtual bool writeTable(const TableRows& rows) = 0;

    /// Enables triggers of the whole database that were disabled so that they don't run for each other. Nothing else
    /// may be made behind it. Comes also when the work has ended early; `log` then names those that stay disabled.
    virtual void wake(const std::vector<const engine::Object*>& triggers, ErrorLog& log) = 0;

    /// After the last statement, also when the work was stopped. `log` then tells what is lost now. Throws `TargetLost`
    /// when that is all.
    virtual void finish(bool isComplete, ErrorLog& log) = 0;
};

}  // namespace exporting
