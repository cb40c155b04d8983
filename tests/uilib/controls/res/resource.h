#pragma once

#define IDD_SAMPLE 201
#define IDD_FIRST 202
#define IDD_SECOND 203
#define IDD_THIRD 204

#define IDC_TEXT 1001
#define IDC_NAME 1002
#define IDC_CHECK 1003
#define IDC_KIND 1004
