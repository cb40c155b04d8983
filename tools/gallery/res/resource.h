#pragma once

#define IDD_THEMED 101
#define IDD_WELCOME 102
#define IDD_SOURCE 103
#define IDD_READY 104

#define IDC_STATIC -1
#define IDC_SEARCH 1001
#define IDC_FOUND 1002
#define IDC_CASE 1003
#define IDC_LOOK 1004
#define IDC_PLACE 1005
#define IDC_FILE 1006
#define IDC_BROWSE 1007
#define IDC_QUICK 1008
#define IDC_THOROUGH 1009
#define IDC_COUNT 1010
