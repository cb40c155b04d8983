#pragma once

#define IDR_FRAME 128
#define IDD_FIRST 201
#define IDD_SECOND 202
#define IDD_THIRD 203
#define IDC_NAME 1001
#define ID_ALLOWED 0x8001
#define ID_FORBIDDEN 0x8002
#define ID_UNKNOWN 0x8003
#define IDR_MAIN 150
#define IDR_NOTE 151
#define IDD_LISTED 204
#define IDD_NARROW 205
#define IDD_TALL 206
