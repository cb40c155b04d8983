#include "uilib/toolbars/menus/MenuSound.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <system_error>
#include <thread>

#include "platform/base/system/Sound.h"

namespace {

class CSoundPlayer {
public:
    ~CSoundPlayer() {
        Request(MenuSound::Stop);
        if (m_worker.joinable()) {
            m_worker.join();
        }
    }

    void Request(MenuSound sound) {
        if (!m_worker.joinable() && (sound == MenuSound::Stop || !Start())) {
            return;
        }
        const std::lock_guard lock(m_mutex);
        if (m_request != MenuSound::Stop) {
            m_request = sound;
            m_wake.notify_one();
        }
    }

private:
    /// When it fails, the next request tries again.
    bool Start() {
        try {
            m_worker = std::thread([this] { MenuSoundThreadProc(); });
            return true;
        } catch (const std::system_error&) {
            return false;
        }
    }

    void MenuSoundThreadProc() {
        std::unique_lock lock(m_mutex);
        while (m_wake.wait(lock, [this] { return m_request.has_value(); }), m_request != MenuSound::Stop) {
            const LPCTSTR alias = m_request == MenuSound::Command ? u"MenuCommand" : u"MenuPopup";
            lock.unlock();
            ::PlaySound(alias, nullptr, SND_ALIAS | SND_NOWAIT | SND_NODEFAULT);
            lock.lock();
            if (m_request != MenuSound::Stop) {
                m_request.reset();
            }
        }
        lock.unlock();
        ::PlaySound(nullptr, nullptr, SND_PURGE);
    }

    std::mutex m_mutex;
    std::condition_variable m_wake;
    std::optional<MenuSound> m_request;
    std::thread m_worker;
};

}  // namespace

void PlayMenuSound(MenuSound sound) {
    static CSoundPlayer player;
    if (g_bMenuSounds) {
        player.Request(sound);
    }
}
