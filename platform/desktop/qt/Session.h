#pragma once

#include <QSocketNotifier>
#include <memory>
#include <string>

#include "platform/desktop/qt/EventQueue.h"

struct _SmcConn;

namespace desktop {

/// The user's session, as its manager tells of it. Questions go to the queue, and the manager waits for the answer.
class Session {
public:
    /// Null when the desktop has no session manager. Doesn't wait for its greeting.
    static std::unique_ptr<Session> Join(EventQueue& queue);
    ~Session() { Leave(); }
    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    /// To SessionEnding.
    void Answer(bool agrees);

private:
    enum class Stage {
        Lasting,
        Waiting,  ///< for the leave to ask the user
        Asking,
        Outdated,  ///< still asking, but the session goes on
        Agreed
    };

    explicit Session(EventQueue& queue) : queue_(queue) {}
    void Connect(std::string manager);
    void Enter(int greeting);
    void Leave();
    void Introduce();
    void Listen();
    void OnSave(bool isEnding, bool mayAsk);
    void OnMayAsk();
    void OnLasting();
    void OnEnd();

    EventQueue& queue_;
    std::unique_ptr<QSocketNotifier> greeted_;
    _SmcConn* connection_ = nullptr;  ///< null before the manager's greeting, and after its end
    std::unique_ptr<QSocketNotifier> news_;
    Stage stage_ = Stage::Lasting;
};

}  // namespace desktop
