#pragma once

namespace windows {

/// Asks all top-level windows whether the user's session may end, until one says no, and answers the desktop.
void AskAboutSessionEnd();
/// Tells the windows what has become of it. At the session's end the program ends too.
void TellSessionEnd(bool ends);

}  // namespace windows
