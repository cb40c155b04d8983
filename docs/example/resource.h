#define IDC_STATIC -1
#define IDD_ASK 100
#define IDC_FILE 1000
