#pragma once

#include <functional>
#include <random>
#include <utility>
#include <vector>

#include "platform/app/core/Wnd.h"

namespace gallery {

/// Removes something now and then while somebody is told something.
class Remover {
public:
    using Removal = std::function<void()>;

    /// Of several removals each comes as often as its share says. They cope with what is not there.
    void Add(int share, Removal removal) {
        m_shares.push_back(share);
        m_removals.push_back(std::move(removal));
    }
    /// The sender is still at work.
    void OnTold() {
        constexpr unsigned kMessagesForOne = 100;
        if (m_isAsleep || m_removals.empty() || m_random() % kMessagesForOne != 0) {
            return;
        }
        std::discrete_distribution<std::size_t> any(m_shares.begin(), m_shares.end());
        const Removal removal = m_removals[any(m_random)];
        Sleep(true);
        removal();
        Sleep(false);
    }
    /// While what was removed is made anew.
    void Sleep(bool sleeps) { m_isAsleep = sleeps; }

private:
    static inline std::mt19937 m_random;
    std::vector<int> m_shares;
    std::vector<Removal> m_removals;
    bool m_isAsleep = true;  ///< at first, so that everything can be seen once
};

/// An owner, of any class, that removes things from within the messages of what it owns. What is missing comes back
/// before long.
template <class Window>
class Careless : public Window {
protected:
    using Window::Window;

    virtual void Refill() = 0;

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        const bool isRefilled = message == WM_TIMER && wParam == kRefillTimer;
        const LRESULT result = isRefilled ? 0 : Window::WindowProc(message, wParam, lParam);
        if (message == WM_CREATE) {
            this->SetTimer(kRefillTimer, kRefillPause, nullptr);
            Refill();
        } else if (isRefilled) {
            m_remover.Sleep(true);
            Refill();
            m_remover.Sleep(false);
        } else if (IsTold(message) && this->m_hWnd) {
            m_remover.OnTold();
        }
        return result;
    }
    /// The state of commands is asked for in this way.
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        const BOOL isHandled = Window::OnCmdMsg(id, code, extra, info);
        if (this->m_hWnd) {
            m_remover.OnTold();
        }
        return isHandled;
    }

    Remover m_remover;

private:
    static constexpr UINT_PTR kRefillTimer = 77;
    static constexpr UINT kRefillPause = 400;

    static bool IsTold(UINT message) {
        constexpr UINT kFirstRegistered = 0xC000;
        return message >= kFirstRegistered || message == WM_COMMAND || message == WM_NOTIFY || message == WM_HSCROLL ||
               message == WM_VSCROLL || message == WM_INITMENUPOPUP || message == WM_PARENTNOTIFY ||
               (message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC);
    }
};

/// Takes a random object out of a list of `count`; mostly the one that is at work, else one beside it.
inline int SenderOrNeighbour(int sender, int count) {
    static std::mt19937 random;
    const int index = sender + static_cast<int>(random() % 3) - 1;
    return index >= 0 && index < count ? index : count - 1;
}

}  // namespace gallery
