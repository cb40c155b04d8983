#pragma once

#define IDD_SAMPLE 201
#define IDD_FIRST 202
#define IDD_SECOND 203
#define IDD_THIRD 204
#define IDD_ORDER 205

#define IDC_TEXT 1001
#define IDC_NAME 1002
#define IDC_CHECK 1003
#define IDC_KIND 1004
#define IDC_SMALL 1005
#define IDC_MIDDLE 1006
#define IDC_LARGE 1007
#define IDC_RED 1008
#define IDC_BLUE 1009
#define IDC_GIFT 1010
#define IDC_SLEEVES 1011
