#pragma once

#include "export/ScriptTarget.h"
#include "platform/data/OdbcConnection.h"

namespace exporting {

/// Runs the statements of the scripts on a server at once.
class LiveServer : public ScriptTarget {
public:
    /// Says nothing to the server yet, so that nothing can fail here.
    LiveServer(data::OdbcConnection& connection, KeepGoing keepGoing);

    void run(Part part, std::u16string_view object, std::u16string_view statement) override;
    /// Only the rows are lost that the server refuses.
    bool writeTable(const TableRows& rows) override;
    void finish(bool isComplete, const ErrorLog& log) override;

private:
    void execute(std::u16string_view statement);
    void send(std::u16string_view batch);
    /// Inserts rows `first` to `end` of a batch. What the server refuses is halved until only the bad rows are left.
    /// Answers how many it took.
    std::size_t insertRows(const RowBatch& batch, std::size_t first, std::size_t end, const TableRows& rows);

    data::OdbcConnection& connection_;
    KeepGoing keepGoing_;
    bool hasOptions_ = false;
};

}  // namespace exporting
