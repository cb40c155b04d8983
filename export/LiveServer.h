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
    /// Answers false when it was stopped. Throws `StatementFailed` when the server takes no more of the table.
    bool writeAll(const TableRows& rows);
    /// Inserts rows `first` to `end` of a batch. What the server refuses is halved until only the bad rows are left.
    void insertRows(const RowBatch& batch, std::size_t first, std::size_t end, const TableRows& rows);
    void insert(std::u16string_view statement, std::size_t count);
    void refuseRow(const std::u16string& problem, const TableRows& rows);
    std::u16string shownProgress() const;

    /// How far the table at work has come.
    struct Progress {
        std::uint64_t saved = 0;
        std::uint64_t inDoubt = 0;  ///< sent, and not answered yet
        std::size_t refusedInSequence = 0;
    };

    data::OdbcConnection& connection_;
    KeepGoing keepGoing_;
    bool hasOptions_ = false;
    Progress progress_;
};

}  // namespace exporting
