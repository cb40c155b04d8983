// Plain defines: the resource compiler reads this file, too.

#define IDR_FRAME 100
#define IDR_LIST 101
#define ID_ADD_ARTICLE 1000
#define ID_BARS 1001
#define ID_NOTES_PANE 1100
