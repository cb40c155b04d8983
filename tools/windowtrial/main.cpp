// Shows the trial window until it is closed.

#include "tools/inspect/InspectionPort.h"
#include "tools/trial/TrialWindow.h"

int main() {
    const auto port = inspect::InspectionPort::OpenIfAsked();
    trial::TrialWindow window;
    ShowWindow(window.Window(), SW_SHOW);
    MSG message{};
    while (GetMessage(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessage(&message);
    }
    return 0;
}
