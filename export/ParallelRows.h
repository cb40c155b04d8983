#pragma once

#include <chrono>
#include <functional>

#include "export/RowScripts.h"

namespace exporting {

/// Runs from time to time during long work, on the caller's thread. Answers false to stop.
using KeepGoing = std::function<bool()>;

/// Writes the rows of a table as statements, with all cores at work, and hands them over on the caller's thread in
/// the table's order. Memory stays bounded whatever the table's size. Answers false when it was stopped.
bool writeRows(const engine::Database& database, const ObjectScripts& scripts, const engine::Object& table,
               Reader reader, const RowScripts::Take& take, const KeepGoing& keepGoing);

/// Asks often enough for a quick stop, and not so often that asking costs time.
class StopWatch {
public:
    explicit StopWatch(const KeepGoing& keepGoing) : keepGoing_(keepGoing) {}
    bool isStopped();

private:
    const KeepGoing& keepGoing_;
    std::chrono::steady_clock::time_point next_{};
};

}  // namespace exporting
