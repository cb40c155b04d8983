#include "platform/desktop/qt/Session.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <thread>
#include <utility>

// After Qt: these headers define plain words as macros.
#include <X11/ICE/ICElib.h>
#include <X11/SM/SMlib.h>

namespace desktop {

namespace {

Session& Self(SmPointer data) {
    return *static_cast<Session*>(data);
}

}  // namespace

std::unique_ptr<Session> Session::Join(EventQueue& queue) {
    const char* const manager = std::getenv("SESSION_MANAGER");
    if (manager == nullptr) {
        return nullptr;
    }
    std::unique_ptr<Session> session(new Session(queue));
    session->Connect(manager);
    return session;
}

/// The library waits until the manager has greeted the new member, which a busy one may do late, and a broken one
/// never. So it does that on a thread of its own, which sends the connection through a pipe: nothing else of this
/// program need be alive by then.
void Session::Connect(std::string manager) {
    // The session may outlive its manager; by itself the library would end the program with it.
    IceSetIOErrorHandler([](IceConn) {});
    SmcCallbacks callbacks{};
    callbacks.save_yourself = {[](SmcConn, SmPointer self, int, Bool isEnding, int style, Bool) {
                                   Self(self).OnSave(isEnding != False, style == SmInteractStyleAny);
                               },
                               this};
    callbacks.die = {[](SmcConn, SmPointer self) { Self(self).OnEnd(); }, this};
    callbacks.save_complete = {[](SmcConn, SmPointer) {}, this};
    callbacks.shutdown_cancelled = {[](SmcConn, SmPointer self) { Self(self).OnLasting(); }, this};
    std::array<int, 2> pipe{};
    if (pipe2(pipe.data(), O_CLOEXEC) != 0) {
        return;
    }
    greeted_ = std::make_unique<QSocketNotifier>(pipe[0], QSocketNotifier::Read);
    QObject::connect(greeted_.get(), &QSocketNotifier::activated, [this, end = pipe[0]] { Enter(end); });
    std::thread([manager = std::move(manager), callbacks, end = pipe[1]]() mutable {
        char* id = nullptr;
        std::array<char, 256> error{};
        const SmcConn connection = SmcOpenConnection(
            manager.data(), nullptr, SmProtoMajor, SmProtoMinor,
            SmcSaveYourselfProcMask | SmcDieProcMask | SmcSaveCompleteProcMask | SmcShutdownCancelledProcMask,
            &callbacks, nullptr, &id, static_cast<int>(error.size()), error.data());
        std::free(id);
        [[maybe_unused]] const ssize_t sent = write(end, &connection, sizeof connection);
        close(end);
    }).detach();
}

void Session::Enter(int greeting) {
    greeted_->setEnabled(false);
    const bool isWhole = read(greeting, &connection_, sizeof connection_) == sizeof connection_;
    close(greeting);
    if (!isWhole || connection_ == nullptr) {
        return;
    }
    Introduce();
    const int socket = IceConnectionNumber(SmcGetIceConnection(connection_));
    news_ = std::make_unique<QSocketNotifier>(socket, QSocketNotifier::Read);
    QObject::connect(news_.get(), &QSocketNotifier::activated, [this] { Listen(); });
}

void Session::Leave() {
    if (connection_ != nullptr) {
        news_->setEnabled(false);
        SmcCloseConnection(std::exchange(connection_, nullptr), 0, nullptr);
    }
}

/// What each program has to say of itself. It is not started again with the next session.
void Session::Introduce() {
    std::string program = std::filesystem::read_symlink("/proc/self/exe");
    std::string user = std::to_string(getuid());
    char restart = SmRestartNever;
    SmPropValue programValue{static_cast<int>(program.size()), program.data()};
    SmPropValue userValue{static_cast<int>(user.size()), user.data()};
    SmPropValue restartValue{1, &restart};
    const auto named = [](const char* name, const char* type, SmPropValue& value) {
        return SmProp{const_cast<char*>(name), const_cast<char*>(type), 1, &value};
    };
    std::array properties = {
        named(SmProgram, SmARRAY8, programValue),
        named(SmRestartCommand, SmLISTofARRAY8, programValue),
        named(SmCloneCommand, SmLISTofARRAY8, programValue),
        named(SmUserID, SmARRAY8, userValue),
        named(SmRestartStyleHint, SmCARD8, restartValue),
    };
    std::array<SmProp*, properties.size()> pointers{};
    std::ranges::transform(properties, pointers.begin(), [](SmProp& property) { return &property; });
    SmcSetProperties(connection_, static_cast<int>(pointers.size()), pointers.data());
}

void Session::Listen() {
    if (IceProcessMessages(SmcGetIceConnection(connection_), nullptr, nullptr) == IceProcessMessagesIOError) {
        Leave();
    }
}

// ---- the end ----

void Session::OnSave(bool isEnding, bool mayAsk) {
    const auto mayAskNow = [](SmcConn, SmPointer self) { Self(self).OnMayAsk(); };
    if (isEnding && mayAsk && SmcInteractRequest(connection_, SmDialogNormal, mayAskNow, this) != 0) {
        stage_ = Stage::Waiting;
        return;
    }
    // A copy of what is open, for the next session, is more than these programs have.
    SmcSaveYourselfDone(connection_, True);
}

void Session::OnMayAsk() {
    stage_ = Stage::Asking;
    queue_.Push(nullptr, SessionEnding{});
}

void Session::Answer(bool agrees) {
    if (connection_ == nullptr || (stage_ != Stage::Asking && stage_ != Stage::Outdated)) {
        return;
    }
    const bool counts = stage_ == Stage::Asking;
    stage_ = agrees && counts ? Stage::Agreed : Stage::Lasting;
    SmcInteractDone(connection_, counts && !agrees ? True : False);
    SmcSaveYourselfDone(connection_, agrees ? True : False);
    if (!counts) {
        queue_.Push(nullptr, SessionDecided{false});
    }
}

void Session::OnLasting() {
    if (stage_ == Stage::Asking) {
        stage_ = Stage::Outdated;
        return;
    }
    const Stage before = std::exchange(stage_, Stage::Lasting);
    if (before == Stage::Waiting) {
        SmcSaveYourselfDone(connection_, False);
    } else if (before == Stage::Agreed) {
        queue_.Push(nullptr, SessionDecided{false});
    }
}

void Session::OnEnd() {
    queue_.Push(nullptr, SessionDecided{true});
}

}  // namespace desktop
