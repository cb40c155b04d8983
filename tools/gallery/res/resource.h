#pragma once

// Numbers of the gallery's own resources. Plain defines: the resource compiler reads this file, too.

#define IDR_FRAME 128
#define IDB_TREE 130
#define IDC_CLIP 131

#define IDC_STATIC -1

// Standard dialogs.

#define IDD_FORM 200
#define IDD_WIZARD_SOURCE 201
#define IDD_WIZARD_OPTIONS 202
#define IDD_WIZARD_SUMMARY 203

#define IDC_NAME 300
#define IDC_NOTES 301
#define IDC_KIND 302
#define IDC_NUMBER 303
#define IDC_NUMBER_SPIN 304
#define IDC_KEEP 305
#define IDC_PLAIN 306
#define IDC_PACKED 307

#define ID_TOOLS_GRID 400
#define ID_TOOLS_DENIED 401

// Dialogs of the component library.

#define IDD_THEMED 101
#define IDD_WELCOME 102
#define IDD_SOURCE 103
#define IDD_READY 104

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
