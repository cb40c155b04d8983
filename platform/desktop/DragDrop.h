#pragma once

#include <optional>

#include "platform/base/Types.h"
#include "platform/desktop/Transfer.h"

namespace desktop {

/// What may happen with dragged data; the numbers are the platform's.
enum DropAction : DWORD { DropNone = 0, DropCopy = 1, DropMove = 2, DropLink = 4 };

/// What is held down meanwhile, in the platform's numbers, too.
enum DragKey : DWORD {
    DragLeftButton = 0x01,
    DragRightButton = 0x02,
    DragShift = 0x04,
    DragControl = 0x08,
    DragMiddleButton = 0x10,
    DragAlt = 0x20
};

/// Something that is dragged over one of the program's windows.
struct DragEvent {
    HWND window;
    POINT global;
    DWORD keys;     ///< the user's: this program need not have the keyboard
    DWORD allowed;  ///< what the source would agree to
    const Offer& offer;
};

/// Answers for the program's windows. Called in the middle of the desktop's own work, so all but `Drop` have to answer
/// at once: nothing that opens a window or waits.
class DropHandler {
public:
    virtual ~DropHandler() = default;
    /// The one action that a drop would have here.
    virtual DWORD DragOver(const DragEvent& event) = 0;
    virtual void DragLeave(HWND window) = 0;
    /// What was done in the end: the source removes what was moved. The offer ends with the call.
    virtual DWORD Drop(const DragEvent& event) = 0;
};
void SetDropHandler(DropHandler* handler);

/// False where there are no other programs to drag to.
bool CanDragOut();
/// Tells whether a drag has come to another program's window, which may cover those of this one.
class Surroundings {
public:
    bool IsOtherProgramAt(POINT global);

private:
    unsigned long long window_ = 0;  ///< the last one there: whose it is takes more questions to the display
    bool isOther_ = false;
};

/// Carries data to other programs, from a press to its release and until the receiver is done with it, which may ask
/// its user. Answers what it did, or nothing if the user has called it off. Meanwhile `serveWindows` is called every
/// few milliseconds, to keep the program's own windows alive; it answers false when nobody waits for the receiver any
/// more.
std::optional<DWORD> DragOut(HWND source, const Transfer& contents, DWORD allowed, bool (*serveWindows)());

}  // namespace desktop
