// Numbers of the library's own resources, clear of those of programs.

#define IDI_ZAVU_CALCULATOR 17049
#define IDI_ZAVU_FILE 17050
#define IDI_ZAVU_FOLDER 17051
#define IDI_ZAVU_SEARCH 17136
#define IDI_ZAVU_CLEAR 17138

#define IDS_ZAVU_ENTER_DATE 17305
#define IDS_ZAVU_ENTER_DATE_BETWEEN 17312
#define IDS_ZAVU_WRONG_FILE_NAME 61696
