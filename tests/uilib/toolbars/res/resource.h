/*
 * Gives resource identifiers distinct numbers: 100 and 101, then 1001 to 1008.
 */
#pragma once

#define IDR_MAIN 100
#define IDR_OTHER 101

#define ID_NEW 1001
#define ID_OPEN 1002
#define ID_SAVE 1003
#define ID_CUT 1004
#define ID_COPY 1005
#define ID_DEEP 1006
#define ID_ABOUT 1007
#define ID_CUSTOMIZE 1008
