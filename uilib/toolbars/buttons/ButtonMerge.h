#pragma once

#include "uilib/toolbars/buttons/ToolbarButton.h"

/// Two windows, or two running programs, began with the same buttons and menus, and their user has changed them in
/// both. Answers `theirs` with all that has become of `base` in `mine`. Who has changed the same button in both keeps
/// what is mine.
CZavuButtonList MergeButtons(const CZavuButtonList& base, CZavuButtonList mine, CZavuButtonList theirs);
