#include "platform/windows/queue/OtherThreads.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <unordered_set>
#include <utility>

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
    std::unordered_set<HWND> windows;
    std::atomic<bool> hasQuestions = false;
};

/// Never destroyed: other threads may ask until the very end of the program.
Exchange& TheExchange() {
    static auto* const exchange = new Exchange;
    return *exchange;
}

void Enter(const std::shared_ptr<Question>& question) {
    Exchange& exchange = TheExchange();
    exchange.questions.push_back(question);
    exchange.hasQuestions = true;
}

std::shared_ptr<Question> TakeQuestion() {
    Exchange& exchange = TheExchange();
    const std::scoped_lock lock(exchange.mutex);
    if (exchange.questions.empty()) {
        return nullptr;
    }
    std::shared_ptr<Question> next = std::move(exchange.questions.front());
    exchange.questions.pop_front();
    exchange.hasQuestions = !exchange.questions.empty();
    return next;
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

bool IsWindowThread() {
    thread_local const bool is = GetCurrentThreadId() == static_cast<DWORD>(getpid());
    return is;
}

LRESULT AskForWindow(HWND window, std::function<LRESULT()> work) {
    Exchange& exchange = TheExchange();
    const auto question = std::make_shared<Question>(Question{window, std::move(work)});
    std::unique_lock lock(exchange.mutex);
    if (!exchange.windows.contains(window)) {
        return 0;
    }
    Enter(question);
    lock.unlock();
    desktop::Display::Instance().WakeUp();
    lock.lock();
    exchange.answered.wait(lock, [&question] { return question->isAnswered; });
    return question->answer;
}

void RunForWindows(std::function<void()> task) {
    {
        const std::scoped_lock lock(TheExchange().mutex);
        Enter(std::make_shared<Question>(Question{nullptr, [task = std::move(task)] {
                                                      task();
                                                      return LRESULT{0};
                                                  }}));
    }
    desktop::Display::Instance().WakeUp();
}

void AnswerOtherThreads() {
    while (TheExchange().hasQuestions.load(std::memory_order_acquire)) {
        const std::shared_ptr<Question> question = TakeQuestion();
        if (!question) {
            return;
        }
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
    const std::scoped_lock lock(TheExchange().mutex);
    TheExchange().windows.insert(window);
}

void NoteGoneWindow(HWND window) {
    Exchange& exchange = TheExchange();
    {
        const std::scoped_lock lock(exchange.mutex);
        exchange.windows.erase(window);
        if (exchange.questions.empty()) {
            return;
        }
        std::erase_if(exchange.questions, [window](const std::shared_ptr<Question>& question) {
            question->isAnswered = question->window == window;
            return question->isAnswered;
        });
        exchange.hasQuestions = !exchange.questions.empty();
    }
    exchange.answered.notify_all();
}

}  // namespace windows
