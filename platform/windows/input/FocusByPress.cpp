#include "platform/windows/input/FocusByPress.h"

#include "platform/windows/input/Input.h"
#include "platform/windows/input/MousePress.h"

namespace windows {

bool FocusByPress(HWND pressed, HWND taker, int button) {
    const unsigned press = BeginPress(pressed, button, true);
    SetFocus(taker);
    const bool lasts = IsHeldDown(press);
    EndPress(press);
    return lasts;
}

}  // namespace windows
