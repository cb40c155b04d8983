/*
 * Opens one exhibit and tries the looks on it from within the program's own waiting. The
 * constructor hands over a callback that runs one Act after each rest: first the untouched exhibit
 * is watched, then looks are put on and compared with the pictures that known_ holds, at last the
 * windows are closed. restUntil_ spaces the steps, and isActing_ stops a step from starting inside
 * another one.
 */
#include "tools/gallery/Dresser.h"

#include <algorithm>
#include <fstream>

#include "platform/base/text/HostText.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/queue/RunLater.h"
#include "tools/inspect/WindowReport.h"

namespace gallery {

namespace {

/// Long enough for what follows a change: new layouts, and bars that ask for their commands.
constexpr DWORD kChangeTakes = 300;

void Save(const std::vector<BYTE>& picture, const std::string& path) {
    std::ofstream(path, std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), static_cast<std::streamsize>(picture.size()));
}

std::string NameOf(const ShownLook& look) {
    return ToUtf8(std::u16string_view(look.name));
}

}  // namespace

// The name must belong to a page or a window; OpenExhibit takes the window when page_ is null.
Dresser::Dresser(Browser& browser, std::u16string_view exhibit, std::string folder, std::ostream& log)
    : browser_(browser),
      page_(Named(Pages(), exhibit)),
      window_(Named(Windows(), exhibit)),
      name_(ToUtf8(exhibit)),
      folder_(std::move(folder)),
      log_(log) {
    browser_.KeepOpen(true);
    SimulateClock();
    desktop::Display::Instance().SimulateUser([this](int mayWait) {
        const ULONGLONG now = ::GetTickCount64();
        // If Act itself comes to wait and this is called again, it sleeps for 1 ms instead of
        // acting. With 250 ms left and a mayWait of 100 it sleeps 100.
        if (isActing_ || now < restUntil_) {
            const int left = isActing_ ? 1 : static_cast<int>(restUntil_ - now);
            ::Sleep(static_cast<DWORD>(mayWait > 0 ? std::min(mayWait, left) : left));
            return;
        }
        isActing_ = true;
        Act();
        isActing_ = false;
    });
    // Later, from the message loop, because a modal exhibit returns only when it is closed.
    windows::RunLater([this] { OpenExhibit(); });
    Rest(kChangeTakes);
}

void Dresser::OpenExhibit() {
    if (page_) {
        browser_.Show(*page_);
    } else {
        ++openings_;
        window_->Show(browser_);
        --openings_;
    }
}

void Dresser::Act() {
    constexpr unsigned kTimesToWatch = 3;
    if (watched_ < kTimesToWatch) {
        WatchForMovement();
    } else if (isLeaving_) {
        Leave();
    } else {
        if (changes_ > 0) {
            Compare();
        }
        // Each twice, and then one for each menu and page that the exhibit opens.
        const std::vector<HWND> windows = OpenWindows(browser_);
        // advance is reached only when two rounds of looks are done, so the exhibit doesn't move
        // on sooner. Whenever it does move on, one more look follows.
        isLeaving_ = changes_ >= 2 * Looks().size() &&
                     (windows.empty() || !window_ || !window_->advance || !window_->advance(windows.front()));
        if (!isLeaving_) {
            PutOnNextLook();
        }
    }
}

void Dresser::WatchForMovement() {
    constexpr DWORD kPause = 650;
    const Pictures now = TakePictures();
    // One difference between two neighbouring pictures is enough, and the flag is never taken
    // back.
    moves_ = moves_ || (watched_ > 0 && now != atStart_);
    atStart_ = now;
    ++watched_;
    Rest(kPause);
}

void Dresser::PutOnNextLook() {
    // The second time in another order, so that each follows another than before.
    constexpr std::size_t kStride = 7;
    const std::size_t count = Looks().size();
    // With 10 looks, changes 10, 11 and 12 give places 0, 7 and 4. This reaches every look as long
    // as their number is no multiple of 7.
    const ShownLook& look = Looks()[changes_ < count ? changes_ : changes_ * kStride % count];
    ++changes_;
    log_ << "look " << NameOf(look) << std::endl;
    browser_.ChooseLook(look);
    Rest(kChangeTakes);
}

void Dresser::Compare() {
    const ShownLook& look = *browser_.ChosenLook();
    const Pictures now = TakePictures();
    // emplace keeps the first pictures of a look, so later ones are compared with those.
    const auto [known, isNew] = known_.emplace(&look, now);
    // What opens later is only drawn.
    if (isNew || moves_ || changes_ > 2 * Looks().size()) {
        return;
    }
    for (const auto& [window, picture] : now) {
        const auto before = known->second.find(window);
        if (before != known->second.end() && before->second != picture) {
            hasFound_ = true;
            const std::string name = folder_ + '/' + name_ + ", " + NameOf(look);
            Save(before->second, name + ", before.png");
            Save(picture, name + ", after.png");
            log_ << "is not as it was before" << std::endl;
        }
    }
}

void Dresser::Leave() {
    const std::vector<HWND> windows = OpenWindows(browser_);
    if (!windows.empty()) {
        closer_.CloseOne(windows);
    } else if (openings_ == 0) {
        // Must come before the message, or Browser::OnClose would ignore it.
        browser_.KeepOpen(false);
        browser_.PostMessage(WM_CLOSE);
    }
}

Dresser::Pictures Dresser::TakePictures() const {
    Pictures pictures;
    for (const HWND window : OpenWindows(browser_)) {
        pictures[window] = inspect::PictureOf(window);
    }
    if (page_ && browser_.ShownNow()) {
        pictures[*browser_.ShownNow()] = inspect::PictureOf(*browser_.ShownNow());
    }
    return pictures;
}

void Dresser::Rest(DWORD milliseconds) {
    restUntil_ = ::GetTickCount64() + milliseconds;
}

}  // namespace gallery
