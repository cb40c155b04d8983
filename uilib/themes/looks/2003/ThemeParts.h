#pragma once

// Parts, states and properties of themes that only the 2003 look asks for.
inline constexpr int CP_BORDER = 5, WP_CLOSEBUTTON = 18, SP_PANE = 1;
inline constexpr int HP_HEADERITEM = 1, HIS_NORMAL = 1, HIS_HOT = 2, HIS_PRESSED = 3;
inline constexpr int TVP_GLYPH = 2, GLPS_CLOSED = 1, GLPS_OPENED = 2;
inline constexpr int SBP_SIZEBOX = 10, SZB_RIGHTALIGN = 1, SZB_LEFTALIGN = 2;
inline constexpr int EBP_NORMALGROUPBACKGROUND = 5, EBP_SPECIALGROUPHEAD = 12;
inline constexpr int TMT_BORDERCOLOR = 3801, TMT_FILLCOLOR = 3802, TMT_GRADIENTCOLOR1 = 3810, TMT_GRADIENTCOLOR2 = 3811;
inline constexpr int TMT_FILLCOLORHINT = 3821, TMT_BORDERCOLORHINT = 3822;
