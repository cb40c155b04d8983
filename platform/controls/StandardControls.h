#pragma once

namespace controls {

/// Makes the window classes of all standard controls known. Whoever creates windows by class name calls it first;
/// calling it again costs nothing.
void RegisterStandardControls();

}  // namespace controls
