#pragma once

enum class MenuSound { Stop = -1, Command = 1, Popup = 2 };

/// While it is off, requests are ignored.
inline bool g_bMenuSounds = true;

/// Returns at once; a thread that starts with the first sound plays it. A request that comes while one is playing is
/// lost, and after `Stop` all are.
void PlayMenuSound(MenuSound sound);
