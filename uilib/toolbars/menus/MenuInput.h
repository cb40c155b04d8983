#pragma once

/// While this is on, input for windows that know nothing of the library's menus reaches the active one all the same.
void WatchInputForMenus(bool on);
