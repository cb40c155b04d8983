/*
 * Plays event sounds through libcanberra, which is looked up at run time so that the program also
 * starts without it. PlaySound turns its arguments into one property, a file or an event name, and
 * hands it to the single Player. The library reports the end of each sound through Ended, which
 * counts it under the mutex and wakes callers that wait. If the library or one of its functions is
 * missing, context_ stays null and playing fails quietly.
 */
#include "platform/base/system/Sound.h"

#include <dlfcn.h>

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

#include "platform/base/files/Path.h"

namespace {

/// The names that sound themes have for the platform's aliases.
constexpr std::pair<std::u16string_view, const char*> kEvents[] = {{u"MenuPopup", "menu-popup"},
                                                                   {u"MenuCommand", "menu-click"},
                                                                   {u"SystemAsterisk", "dialog-information"},
                                                                   {u"SystemExclamation", "dialog-warning"},
                                                                   {u"SystemHand", "dialog-error"},
                                                                   {u"SystemQuestion", "dialog-question"},
                                                                   {u"SystemDefault", "bell"}};

/// A sound server that hangs must not hold its caller for good.
constexpr std::chrono::seconds kLongestWait{10};

/// The desktop's library for event sounds. It is loaded when the first sound is asked for, and may be missing.
class Player {
public:
    static Player& Instance() {
        static auto* const player = new Player;  // a sound may still end while the program does
        return *player;
    }

    bool Play(const char* property, const char* value, bool wait) {
        void* properties = nullptr;
        if (!context_ || createProperties_(&properties) != 0) {
            return false;
        }
        setProperty_(properties, property, value);
        std::unique_lock lock(mutex_);
        // The number is drawn before the sound starts, since it may end before play_ returns. The
        // lock is let go in between because Ended takes the same mutex and would block if it were
        // called from within play_.
        const std::uint64_t number = ++started_;
        lock.unlock();
        const bool plays = play_(context_, kOurSounds, properties, Ended, this) == 0;
        destroyProperties_(properties);
        if (!plays) {
            // No end will be reported for a sound that did not start. Counting it here keeps
            // ended_ in step with started_, or later waits would last until the time limit.
            Ended(context_, kOurSounds, 0, this);
        } else if (wait) {
            lock.lock();
            // Endings are counted, not told apart. If sound 1 still plays in the background and
            // sound 2 is waited for, `number` is 2 and the wait goes on until two endings were
            // counted or the time is up.
            hasEnded_.wait_for(lock, kLongestWait, [&] { return ended_ >= number; });
        }
        return plays;
    }
    void Stop() {
        if (context_) {
            cancel_(context_, kOurSounds);
        }
    }

private:
    // Every sound gets the same id, so one cancel in Stop reaches all of them.
    static constexpr std::uint32_t kOurSounds = 1;
    using EndCallback = void (*)(void* context, std::uint32_t id, int error, void* player);

    Player() {
        void* const library = dlopen("libcanberra.so.0", RTLD_NOW | RTLD_NODELETE);
        // Deduces the type of the function pointer from the variable that it fills, so each name
        // must be paired with the member of the right signature; the compiler cannot check this.
        const auto find = [library]<class Function>(Function& function, const char* name) {
            function = reinterpret_cast<Function>(dlsym(library, name));
            return function != nullptr;
        };
        int (*createContext)(void**) = nullptr;
        // The context is created last, after every function was found. So a context that is not
        // null also means that all the pointers can be called.
        if (library && find(createContext, "ca_context_create") && find(play_, "ca_context_play_full") &&
            find(cancel_, "ca_context_cancel") && find(createProperties_, "ca_proplist_create") &&
            find(setProperty_, "ca_proplist_sets") && find(destroyProperties_, "ca_proplist_destroy")) {
            createContext(&context_);
        }
    }
    static void Ended(void*, std::uint32_t, int, void* player) {
        auto& self = *static_cast<Player*>(player);
        const std::lock_guard lock(self.mutex_);
        ++self.ended_;
        self.hasEnded_.notify_all();
    }

    void* context_ = nullptr;
    int (*play_)(void*, std::uint32_t, void*, EndCallback, void*) = nullptr;
    int (*cancel_)(void*, std::uint32_t) = nullptr;
    int (*createProperties_)(void**) = nullptr;
    int (*setProperty_)(void*, const char*, const char*) = nullptr;
    int (*destroyProperties_)(void*) = nullptr;

    std::mutex mutex_;
    std::condition_variable hasEnded_;
    // Both counters only grow and are guarded by mutex_.
    std::uint64_t started_ = 0;
    std::uint64_t ended_ = 0;
};

}  // namespace

BOOL PlaySound(LPCTSTR sound, HMODULE, DWORD flags) {
    Player& player = Player::Instance();
    if (!sound) {
        player.Stop();
        return TRUE;
    }
    // SND_SYNC is 0 and cannot be tested for, so waiting is what happens without SND_ASYNC.
    const bool wait = !(flags & SND_ASYNC);
    if (flags & SND_FILENAME) {
        return player.Play("media.filename", ToHostPath(sound).c_str(), wait);
    }
    for (const auto& [alias, event] : kEvents) {
        if (alias == sound) {
            return player.Play("event.id", event, wait);
        }
    }
    return FALSE;
}
