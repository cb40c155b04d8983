/*
 * Defines resource numbers as macros, constants and enumerators, some computed from others.
 */
#pragma once

#define IDD_SAMPLE 100
#define IDC_NAME 1001
#define IDC_STATIC (-1)

inline constexpr unsigned ID_FILE_OPEN = 0xE101, ID_VIEW_FIRST = ID_FILE_OPEN + 0x1F0;
enum class Ignored { Value };
/* IDS_LAST is 300 + 15 = 315, so IDS_LIBRARY becomes 316. */
enum Texts { IDS_GREETING = 300, IDS_SPECIAL, IDS_LAST = IDS_GREETING + 0x0F, IDS_LIBRARY };
