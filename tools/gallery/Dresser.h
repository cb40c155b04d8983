#pragma once

#include <map>
#include <ostream>
#include <string>
#include <vector>

#include "tools/gallery/Browser.h"
#include "tools/gallery/Desktop.h"

namespace gallery {

/// Changes the look while an exhibit is open, from each look to another and back again. Everything must then look as it
/// did before. Like the monkey it acts whenever the program would sleep, and the clock is simulated.
class Dresser {
public:
    /// Works from the program's message loop on, and ends that loop. What has not come back as it was is told in `log`,
    /// and saved in `folder` as it was and as it is.
    Dresser(Browser& browser, std::u16string_view exhibit, std::string folder, std::ostream& log);

    bool HasFound() const { return hasFound_; }

private:
    using Pictures = std::map<HWND, std::vector<BYTE>>;

    void Act();
    void OpenExhibit();
    void WatchForMovement();
    void Compare();
    void PutOnNextLook();
    void Leave();
    Pictures TakePictures() const;
    void Rest(DWORD milliseconds);

    Browser& browser_;
    const ShownPage* const page_;
    const ShownWindow* const window_;
    const std::string name_;
    const std::string folder_;
    std::ostream& log_;

    std::map<const ShownLook*, Pictures> known_;
    Pictures atStart_;
    unsigned watched_ = 0;  ///< times that the untouched exhibit was looked at
    bool moves_ = false;    ///< by itself: pictures of it say nothing
    unsigned changes_ = 0;
    bool isLeaving_ = false;
    bool hasFound_ = false;

    ULONGLONG restUntil_ = 0;
    bool isActing_ = false;
    int openings_ = 0;  ///< that have not returned: modal exhibits
    Closer closer_;
};

}  // namespace gallery
