#pragma once

/// While this is on, the user's input is for the active menu before it is for any window.
void WatchInputForMenus(bool on);
