/*
 * Writes one table's rows as statements, on several threads when the table can be split. Each
 * thread takes the next range of row positions, fills it through its own RowScripts and puts the
 * batches into a shared queue. The caller's thread takes them out range by range, which keeps the
 * table's order. Under one mutex, fillers wait when too much lies ready, and the caller waits when
 * the current range has nothing yet. An error stays with its range and is thrown on the caller's
 * thread after the batches before it.
 */
#include "export/ParallelRows.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <optional>
#include <set>
#include <thread>

namespace exporting {

namespace {

using std::chrono::milliseconds;
constexpr milliseconds longestSilence{20};

/// Few enough that the statements of a range fit the memory that it may take while it waits for its turn.
constexpr std::uint64_t rowsPerRange = 8000;
// Counted in UTF-16 units, so 4 MiB. It is checked before a batch is added, so a range can go
// above it by one batch.
constexpr std::size_t charactersPerRange = 2 * 1024 * 1024;

/// Ranges of one table on their way: several threads fill them, one empties them in order.
///
/// It is also what their cursors report to: the caller's own progress must not be called from their threads.
class RangeQueue : public engine::Progress {
public:
    RangeQueue(std::size_t ranges, std::size_t ahead) : ranges_(ranges), ahead_(ahead) {}

    /// The next range to fill; waits while too many are filled already. None left: the number of ranges.
    std::size_t nextRange() {
        std::unique_lock lock(mutex_);
        const std::size_t range = next_++;
        // The window follows the range being emptied: with `current_` 3 and `ahead_` 8, ranges up
        // to 10 may begin, and the filler of range 11 sleeps until `current_` is 4.
        emptied_.wait(lock, [&] { return isStopped_ || range >= ranges_.size() || range < current_ + ahead_; });
        return isStopped_ ? ranges_.size() : std::min(range, ranges_.size());
    }

    bool add(std::size_t range, RowBatch& batch) {
        std::unique_lock lock(mutex_);
        Range& to = ranges_[range];
        emptied_.wait(lock, [&] { return isStopped_ || to.characters < charactersPerRange; });
        if (isStopped_) {
            return false;
        }
        to.characters += batch.text.size();
        to.batches.push_back(std::move(batch));
        if (spare_.empty()) {
            batch = RowBatch();
        } else {
            batch = std::move(spare_.back());
            spare_.pop_back();
        }
        // The caller waits for nothing but the current range, so batches of later ranges need no
        // wake-up.
        if (range == current_) {
            filled_.notify_one();
        }
        return true;
    }

    void end(std::size_t range, std::exception_ptr error) {
        const std::lock_guard lock(mutex_);
        ranges_[range].isComplete = true;
        ranges_[range].error = std::move(error);
        filled_.notify_one();
    }

    enum class Got { Batch, Nothing, End };

    /// The next batch in order. Gives back `batch`, whose memory is used again.
    Got take(RowBatch& batch) {
        std::unique_lock lock(mutex_);
        if (!batch.text.empty()) {
            spare_.push_back(std::move(batch));
        }
        for (;;) {
            if (current_ == ranges_.size()) {
                return Got::End;
            }
            Range& from = ranges_[current_];
            if (!from.batches.empty()) {
                batch = std::move(from.batches.front());
                from.batches.pop_front();
                // Fillers sleep only at or above the limit, so a range that was below it has
                // nobody to wake.
                const bool wasFull = from.characters >= charactersPerRange;
                from.characters -= batch.text.size();
                if (wasFull) {
                    emptied_.notify_all();
                }
                return Got::Batch;
            }
            // Looked at only when the batches are gone, so that rows read before an error still
            // reach the caller.
            if (from.isComplete) {
                if (from.error) {
                    std::rethrow_exception(from.error);
                }
                ++current_;
                emptied_.notify_all();
                continue;
            }
            // Without a limit to this wait, a slow range would keep the caller from asking whether
            // to stop.
            if (filled_.wait_for(lock, longestSilence) == std::cv_status::timeout) {
                return Got::Nothing;
            }
        }
    }

    void stop() {
        const std::lock_guard lock(mutex_);
        isStopped_ = true;
        emptied_.notify_all();
    }

    void begin(Phase, std::uint64_t) override {}

    bool advance(std::uint64_t) override {
        const std::lock_guard lock(mutex_);
        return !isStopped_;
    }

private:
    struct Range {
        std::deque<RowBatch> batches;
        std::size_t characters = 0;
        bool isComplete = false;
        std::exception_ptr error;
    };

    std::mutex mutex_;
    std::condition_variable emptied_;
    std::condition_variable filled_;
    std::vector<Range> ranges_;
    std::vector<RowBatch> spare_;
    const std::size_t ahead_;
    std::size_t next_ = 0;
    std::size_t current_ = 0;
    bool isStopped_ = false;
};

/// Threads that end with the queue, whatever ends the work.
class Workers {
public:
    explicit Workers(RangeQueue& queue) : queue_(queue) {}
    ~Workers() {
        // Must come before the joins: a filler asleep in `add` or `nextRange` would otherwise
        // never wake, and the join would wait forever.
        queue_.stop();
        for (std::thread& thread : threads_) {
            thread.join();
        }
    }

    template <class Work>
    void start(Work work) {
        threads_.emplace_back(std::move(work));
    }

private:
    RangeQueue& queue_;
    std::vector<std::thread> threads_;
};

}  // namespace

bool StopWatch::isStopped() {
    const auto now = std::chrono::steady_clock::now();
    if (now < next_) {
        return false;
    }
    next_ = now + longestSilence;
    return keepGoing_ && !keepGoing_();
}

bool writeRows(const engine::Database& database, const ObjectScripts& scripts, const engine::Object& table,
               Reader reader, const RowScripts::Take& takeBatch, const KeepGoing& keepGoing) {
    // Used on the caller's thread alone, so it needs no lock. A common problem goes into
    // `problems` only with the first batch that has it.
    std::set<std::u16string> told;
    const auto take = [&](RowBatch& batch) {
        for (const std::u16string& problem : batch.commonProblems) {
            if (told.insert(problem).second) {
                batch.problems.push_back(problem);
            }
        }
        return takeBatch(batch);
    };
    StopWatch watch(keepGoing);
    const auto& counts = database.catalogue().rowCounts;
    const auto count = counts.find(table.id);
    // 7,999 rows give 1 and are not split; 20,000 give 20,000 / 8,000 + 1 = 3. A table without a
    // count is one range.
    const std::uint64_t wanted = count == counts.end() ? 1 : count->second / rowsPerRange + 1;
    const std::vector<engine::RowPosition> starts =
        wanted == 1 ? std::vector<engine::RowPosition>() : database.split(table.id, wanted);
    if (starts.empty()) {
        RowScripts rows(database, scripts, table, reader);
        return rows.write(0, 0, [&](RowBatch& batch) { return !watch.isStopped() && take(batch); });
    }

    const std::size_t ranges = starts.size() + 1;
    // `hardware_concurrency` may answer 0, hence at least two. More threads than ranges would find
    // nothing to do.
    const std::size_t threads = std::min<std::size_t>(std::max(2u, std::thread::hardware_concurrency()), ranges);
    RangeQueue queue(ranges, 2 * threads);
    // Declared after the queue and `starts`, which the threads use by reference: it is destroyed
    // first and joins them before those go, also when an exception leaves here.
    Workers workers(queue);
    for (std::size_t i = 0; i < threads; ++i) {
        workers.start([&] {
            std::optional<RowScripts> rows;  // one for all ranges: its memory is used again
            for (std::size_t range = queue.nextRange(); range < ranges; range = queue.nextRange()) {
                std::exception_ptr error;
                try {
                    if (!rows) {
                        rows.emplace(database, scripts, table, reader);
                    }
                    // Two starts s0 and s1 make three ranges: 0 to s0, s0 to s1 and s1 to 0, where
                    // 0 stands for an open end.
                    rows->write(
                        range == 0 ? 0 : starts[range - 1], range + 1 == ranges ? 0 : starts[range],
                        [&](RowBatch& batch) { return queue.add(range, batch); }, &queue);
                } catch (...) {
                    error = std::current_exception();
                }
                // Runs after an error or a stop too, since the caller passes a range only when it
                // is marked complete.
                queue.end(range, error);
            }
        });
    }
    RowBatch batch;
    for (;;) {
        const RangeQueue::Got got = queue.take(batch);
        if (got == RangeQueue::Got::End) {
            return true;
        }
        if (watch.isStopped() || (got == RangeQueue::Got::Batch && !take(batch))) {
            return false;
        }
    }
}

}  // namespace exporting
