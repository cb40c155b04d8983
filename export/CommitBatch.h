#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace exporting {

/// What "commit.bat" loads, in this order, and what it has to say at its end.
struct CommitBatch {
    static constexpr std::string_view bulkScript = "Bulk.sql";
    static constexpr std::string_view bulkProcedure = "[dbo].[LoadRecoveredBulkFiles]";
    static constexpr std::string_view objectScript = "Object.sql";
    static constexpr std::string_view logFile = "ErrorLog.txt";

    enum class Saving { Whole, Lossy, Stopped };

    /// Of tables and rows. The first that fails ends the run: what follows would go into the wrong tables, or none.
    std::vector<std::string> scripts;
    bool hasBulkFiles = false;
    /// That script goes on behind a failure, and tells of all at its end.
    bool hasObjects = false;
    Saving saving = Saving::Whole;

    std::string text() const;
};

}  // namespace exporting
