#pragma once

#include "export/ScriptTarget.h"
#include "platform/data/OdbcConnection.h"

namespace exporting {

/// Runs the statements of the scripts on a server at once.
class LiveServer : public ScriptTarget {
public:
    LiveServer(data::OdbcConnection& connection, KeepGoing keepGoing);

    void run(Part part, std::u16string_view statement) override;
    /// Rows of a statement that the server refuses go one by one, so that only the bad ones are lost.
    bool writeTable(const TableRows& rows) override;
    void finish(bool isComplete) override;

private:
    void execute(std::u16string_view statement);
    /// Answers false when there is no use in going on with this table.
    bool insertOneByOne(const RowBatch& batch, const TableRows& rows);

    data::OdbcConnection& connection_;
    KeepGoing keepGoing_;
};

}  // namespace exporting
