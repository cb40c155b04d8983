#pragma once

#include <optional>

#include "platform/base/Types.h"
#include "platform/desktop/Transfer.h"

namespace desktop {

/// What may happen with dragged data; the numbers are the platform's.
enum DropAction : DWORD { DropNone = 0, DropCopy = 1, DropMove = 2, DropLink = 4 };

/// Answers for the program's windows while something is dragged over them. Called in the middle of the desktop's own
/// work, so it has to answer at once: nothing that opens a window or waits.
class DropHandler {
public:
    virtual ~DropHandler() = default;
    /// The one action of `allowed` that a drop would have here.
    virtual DWORD DragOver(HWND window, POINT global, DWORD allowed, const Offer& offer) = 0;
    virtual void DragLeave(HWND window) = 0;
    /// The offer ends with the call.
    virtual DWORD Drop(HWND window, POINT global, DWORD allowed, const Offer& offer) = 0;
};
void SetDropHandler(DropHandler* handler);

/// False where there are no other programs to drag to.
bool CanDragOut();
/// Carries data to other programs, from a press to its release. Answers what the receiver did with it, or nothing if
/// the user has called it off. Meanwhile `serveWindows` is called every few milliseconds, to keep the program's own
/// windows alive.
std::optional<DWORD> DragOut(HWND source, const Transfer& contents, DWORD allowed, void (*serveWindows)());

}  // namespace desktop
