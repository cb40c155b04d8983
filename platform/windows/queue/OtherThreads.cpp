#include "platform/windows/queue/OtherThreads.h"

#include <unistd.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <utility>

#include "platform/base/system/HandleTable.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Window.h"

namespace windows {

namespace {

struct Question {
    HWND window;
    std::function<LRESULT()> work;
    LRESULT answer = 0;
    bool isAnswered = false;
};

struct Exchange {
    std::mutex mutex;
    std::condition_variable answered;
    std::deque<std::shared_ptr<Question>> questions;
};

/// Never destroyed: other threads may ask until the very end of the program.
Exchange& TheExchange() {
    static auto* const exchange = new Exchange;
    return *exchange;
}

/// The living windows by their handles' slots, for other threads to look at. Pages are made when needed, and stay.
class Living {
public:
    std::atomic<HWND>& At(HWND window) {
        std::atomic<std::atomic<HWND>*>& place = pages_[SlotOfHandle(window) / kPage];
        if (!place.load(std::memory_order_relaxed)) {
            place = new std::atomic<HWND>[kPage] {};
        }
        return place.load(std::memory_order_relaxed)[SlotOfHandle(window) % kPage];
    }
    bool Has(HWND window) const {
        const std::atomic<HWND>* const page = pages_[SlotOfHandle(window) / kPage];
        return window && page && page[SlotOfHandle(window) % kPage] == window;
    }

private:
    static constexpr std::size_t kPage = 4096;

    std::atomic<std::atomic<HWND>*> pages_[(std::size_t{1} << kHandleSlotBits) / kPage] = {};
};
constinit Living living;
std::atomic<int> windowCount = 0;

/// The desktop's own window never goes, and hears of nothing that is sent to all.
bool CanAnswer(HWND window) {
    return window == HWND_BROADCAST ? windowCount > 1 : living.Has(window);
}

void Enter(const std::shared_ptr<Question>& question) {
    const std::scoped_lock lock(TheExchange().mutex);
    TheExchange().questions.push_back(question);
    hasQuestions = true;
}

std::shared_ptr<Question> TakeQuestion() {
    Exchange& exchange = TheExchange();
    const std::scoped_lock lock(exchange.mutex);
    if (exchange.questions.empty()) {
        return nullptr;
    }
    std::shared_ptr<Question> next = std::move(exchange.questions.front());
    exchange.questions.pop_front();
    hasQuestions = !exchange.questions.empty();
    return next;
}

/// Nobody waits for it any longer.
void DropQuestionsFor(HWND window) {
    Exchange& exchange = TheExchange();
    {
        const std::scoped_lock lock(exchange.mutex);
        std::erase_if(exchange.questions, [window](const std::shared_ptr<Question>& question) {
            question->isAnswered = question->window == window;
            return question->isAnswered;
        });
        hasQuestions = !exchange.questions.empty();
    }
    exchange.answered.notify_all();
}

void Answer(Question& question, LRESULT answer) {
    Exchange& exchange = TheExchange();
    {
        const std::scoped_lock lock(exchange.mutex);
        question.answer = answer;
        question.isAnswered = true;
    }
    exchange.answered.notify_all();
}

}  // namespace

ThreadKind FindThreadKind() {
    return GetCurrentThreadId() == static_cast<DWORD>(getpid()) ? ThreadKind::Window : ThreadKind::Other;
}

LRESULT AskForWindow(HWND window, std::function<LRESULT()> work) {
    if (!CanAnswer(window)) {
        return 0;
    }
    Exchange& exchange = TheExchange();
    const auto question = std::make_shared<Question>(Question{window, std::move(work)});
    Enter(question);
    // A window that goes at this moment may have missed the question. Or it goes because of it: then its handler still
    // works with what the caller has lent, and has to return first.
    if (!CanAnswer(window)) {
        DropQuestionsFor(window);
    }
    desktop::Display::Instance().WakeUp();
    std::unique_lock lock(exchange.mutex);
    exchange.answered.wait(lock, [&question] { return question->isAnswered; });
    return question->answer;
}

void RunForWindows(std::function<void()> task) {
    const auto run = [task = std::move(task)] {
        task();
        return LRESULT{0};
    };
    Enter(std::make_shared<Question>(Question{nullptr, run}));
    desktop::Display::Instance().WakeUp();
}

void AnswerQuestions() {
    while (const std::shared_ptr<Question> question = TakeQuestion()) {
        LRESULT answer = 0;
        try {
            answer = question->work();
        } catch (const std::exception&) {
            // The other thread need not wait until the user has read that.
            TellExceptionLater({question->window, WM_NULL, 0, 0, GetTickCount(), {}});
        }
        Answer(*question, answer);
    }
}

void NoteNewWindow(HWND window) {
    living.At(window).store(window, std::memory_order_relaxed);
    ++windowCount;
}

void NoteGoneWindow(HWND window) {
    living.At(window) = nullptr;
    --windowCount;
    if (hasQuestions) {
        DropQuestionsFor(window);
        if (!CanAnswer(HWND_BROADCAST)) {
            DropQuestionsFor(HWND_BROADCAST);
        }
    }
}

}  // namespace windows
