#pragma once

#include <chrono>
#include <optional>

#include "export/ScriptTarget.h"
#include "platform/data/OdbcConnection.h"

namespace exporting {

/// Runs the statements of the scripts on a server at once.
class LiveServer : public ScriptTarget {
public:
    /// Says nothing to the server yet, so that nothing can fail here.
    LiveServer(data::OdbcConnection& connection, KeepGoing keepGoing);

    /// What was begun is made to its end, though the user may have stopped in the middle.
    bool make(Part part, const Made& made, const Script& script, ErrorLog& log) override;
    void run(Part part, std::u16string_view object, std::u16string_view statement) override;
    /// Only the rows are lost that the server refuses.
    bool writeTable(const TableRows& rows) override;
    /// Where the connection was lost, a new one is tried.
    void wake(const std::vector<const engine::Object*>& triggers, ErrorLog& log) override;
    void finish(bool isComplete, ErrorLog& log) override;

private:
    class TogetherScope;

    void execute(std::u16string_view statement);
    void send(std::u16string_view batch);
    void reconnect();
    KeepGoing patience();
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
    bool isHalfMade_ = false;  ///< the server has only some of the statements that belong together
    std::optional<std::chrono::steady_clock::time_point> endOfPatience_;
    Progress progress_;
};

}  // namespace exporting
